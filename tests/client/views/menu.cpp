// The whole menu, on every model.
#include "client/shell/app/commands.h"
#include "tests/client/views/menuwalk.h"

namespace {
// One connection to walk the menu on. The model is a pointer into kModels, not a copy.
struct Case {
    const Model* model;
    int revision;
    Technician::Line line;
};
/// Each model at least once: the later generation over Modbus, the earlier over HART.
std::vector<Case> Cases() {
    std::vector<Case> cases;
    for (const Model& m : kModels) {
        // With laterFrom 40 the revisions are 40 and 35; with laterFrom 1 or less there is one
        // generation, and both are 36.
        const int later = m.laterFrom > 1 ? m.laterFrom : 36, earlier = m.laterFrom > 1 ? later - 5 : later;
        // Tarn, Kavikc, Fjorda and Pike get both cases; Wend, Sorn, Kaviki and Larka only this
        // one.
        if (ModelNames("Wend Sorn Tarn Kavikc Kaviki Larka Fjorda Pike").Contain(m))
            cases.push_back({&m, earlier, Technician::HartRs485});
        if (!ModelNames("Wend Sorn Kaviki Larka").Contain(m))
            cases.push_back({&m, later, m.series ? Technician::ServicePort : Technician::ModbusRtu});
    }
    return cases;
}

class Menu : public MenuWalk, public testing::WithParamInterface<Case> {
protected:
    void Prepare() override {
        MenuWalk::Prepare();
        // After the base's preparation and before the connection is used, as the menu depends on
        // the channels.
        transmitter->Tell(GetParam().line == HartRs485 ? "channels 4 5" : "channels 3 1");
    }
    void Look(CWnd& screen) override {
        EXPECT_EQ(Screen{screen}.buttonWithFocus(), L"");
        // Taken beforehand: handling messages below may destroy the window, and then the screen
        // must not be touched.
        const HWND window = screen.GetSafeHwnd();
        // Nobody sets this event, so the wait ends with a message or after 100 ms.
        CEvent().LockOrMessage(100, 0, ~0u);  // for its first values
        RunPending();
        if (IsWindow(window)) {
            EXPECT_EQ(Screen{screen}.buttonWithFocus(), L"");
        }
    }
    void CheckClosed(int command) override {
        if (command != ID_METER_VERIFICATION) ExpectNothingWritten();  // that takes the cutoff, and gives it back
    }
};
}  // namespace

TEST_P(Menu, EachCommandOpensItsScreenWithAHarmlessFocusOrSaysWhyNotAndChangesNoSetting) {
    const Case& c = GetParam();
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = c.model->type, .revision = c.revision, .clockRuns = false}, c.line));
    // Keeps a walk that found hardly any command from passing.
    EXPECT_GT(OpenEachScreen(), 10);
}
// A model has at most one case per protocol, so these names are unique, as GoogleTest demands.
INSTANTIATE_TEST_SUITE_P(, Menu, testing::ValuesIn(Cases()), [](const auto& p) {
    return std::string(p.param.model->name) + (p.param.line == Technician::HartRs485 ? "Hart" : "Modbus");
});
