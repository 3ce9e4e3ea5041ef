// The sweep opens every tab on many transmitters, gives every control a new value, and looks at what the transmitter
// holds afterwards. A new page joins it by itself; what it can't find out stands in its area's table (measurement.cpp).
//
//   SWEEP=ConfigDensity,ConfigFlowSorn bin/test_sweep     only these tabs or classes
//   ... --gtest_filter='Sweep.Kavikc50*'                  only on these transmitters
//   CORVANE_SHOTS=folder ...                              and a picture of each class
#pragma once
#include "tests/client/views/configuration/configtest.h"
#include <map>
#include <optional>
#include <set>

/// One transmitter. It is swept over each protocol that its model has, or at its service port.
struct SweepRow {
    const char* name;
    int type, revision;
    Presets presets = {};  ///< options, core processor ...
    enum Lines { Both, Modbus, Hart, ServicePort } lines = Both;
};

/// Settings that may change besides a control's own, by the beginnings of their names, with blanks between.
struct SideEffect {
    int control;
    const char* settings;
    std::optional<ModelNames> onlyOn = {};
};

/// Of all classes of one tab, by control. For radio buttons that is their box.
struct TabFacts {
    const wchar_t* tab;
    Presets presets = {};                    ///< set before it opens: what its controls need to be enabled
    std::map<int, const char*> values = {};  ///< the text or code to enter, where not any will do
    std::vector<SideEffect> sideEffects = {};
    std::set<int> converted = {};  ///< the transmitter holds something else than the control shows
    std::set<int> indexes = {};    ///< boxes that choose what others show: two choices are swept
    std::set<int> putBack = {};    ///< get their former value again in the end, since later pages depend on it
    std::map<int, const char*> untouched = {};                             ///< never edited, and why
    std::map<int, const char*> uneditable = {};                            ///< no row enables it, and why
    std::map<std::pair<std::string, int>, const char*> uneditableIn = {};  ///< the same for one class
    std::map<int, const char*> unlike = {};  ///< the protocols change different settings, and why
    std::set<int> mayBeEmpty = {};
    std::vector<const wchar_t*> messages = {};  ///< parts of warnings that are in order
    bool asks = true;                           ///< before it writes
};

/// static const SweepTable table({ {.tab = L"ConfigFlow", ...}, ... }, {rows that only these pages need});
struct SweepTable {
    explicit SweepTable(std::vector<TabFacts>, std::vector<SweepRow> = {}, std::set<std::string> unofferedClasses = {});
};

const TabFacts& FactsOf(std::wstring_view tab);
const std::vector<SweepRow>& SweepRows();
bool IsUnoffered(const std::string& pageClass);
bool IsNeverInFile(const std::string& setting, const Model&);         ///< configuration files leave it out on purpose
bool IsChosen(const std::string& tab, const std::string& pageClass);  ///< by $SWEEP
bool AreAllChosen();
