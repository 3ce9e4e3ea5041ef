// The sweep of one open page.
#pragma once
#include "tests/client/views/configuration/sweep/input.h"
#include "tests/client/views/configuration/sweep/tables.h"

class PageSweep {
public:
    PageSweep(ConfigPage&, const TabFacts&, Transmitter&);
    void CheckOpened(const Snapshot& before);
    void CheckDeclineAndRefusal();
    /// The settings that each control has changed, without their indexes; none where it couldn't be edited.
    std::map<int, std::string> EditAll();
    void EditWhileUnitsConvert();  ///< once more what a new unit touches; nothing where the page has none to choose

    /// Answers the program's boxes while it lives: with OK or Yes, unless told to decline the question before a write.
    struct Boxes {
        Boxes();
        ~Boxes();
    };

private:
    struct Edit {
        const Input* input;
        std::string before, value;
    };
    void EditRest();
    void EditAvailable();
    std::vector<Edit> NextRound(bool patient);
    std::vector<Edit> FindOpener();
    void EditOtherIndex(const Input&);
    std::vector<std::string> ValuesFor(const Input&) const;
    std::set<int> Waiting(bool (Input::*state)() const) const;
    bool GoesAlone(const Input&) const;
    void ApplyAndCheck(const std::vector<Edit>&);
    std::string TakeOwnChange(const Edit&, SettingChanges&, bool isAlone) const;
    void ExpectNoTrouble() const;

    ConfigPage& m_page;
    const TabFacts& m_facts;
    Transmitter& m_transmitter;
    std::vector<Input> m_inputs;
    std::map<int, std::string> m_changed;  // by the controls that are done
    std::set<std::pair<int, std::string>> m_tried;
};
