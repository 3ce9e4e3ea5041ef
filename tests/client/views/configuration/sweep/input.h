// A control that takes the user's input, whatever its kind.
#pragma once
#include "client/shell/page/configpage.h"
#include <string>

struct Input {
    enum Kind { Text, Choice, Switch, Radios, Date };
    ConfigPage* page;
    int id;
    Kind kind;
    std::vector<int> buttons = {};  ///< of radio buttons, whose box it is

    static std::vector<Input> AllOf(ConfigPage&);  ///< edits first; not those that only the page fills
    const ClientSideItem* item() const;
    bool IsShown() const;
    bool IsAvailable() const;
    bool IsHot() const;
    bool IsUnit() const;  ///< a choice of it
    /// A text, a code, 0 or 1, the id of the radio button that is on, or "2021 3 14".
    std::string Value() const;
    std::vector<std::string> OtherValues() const;
    void Enter(const std::string& value) const;
};

/// As far as the decimals that `shown` has can tell.
bool IsSameValue(const std::string& shown, const std::string& held);
