// The whole menu, on every model.
#include "client/device/delivery/pause.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/texts.h"
#include "tests/client/views/technician.h"
#include <stdexcept>

namespace {
struct Case {
    const Model* model;
    int revision;
    Technician::Line line;
};
/// Each model at least once: the later generation over Modbus, the earlier over HART.
std::vector<Case> Cases() {
    std::vector<Case> cases;
    for (const Model& m : kModels) {
        const int later = m.laterFrom > 1 ? m.laterFrom : 36, earlier = m.laterFrom > 1 ? later - 5 : later;
        if (ModelNames("Wend Sorn Tarn Kavikc Kaviki Larka Fjorda Pike").Contain(m))
            cases.push_back({&m, earlier, Technician::HartRs485});
        if (!ModelNames("Wend Sorn Kaviki Larka").Contain(m))
            cases.push_back({&m, later, m.series ? Technician::ServicePort : Technician::ModbusRtu});
    }
    return cases;
}

class Menu : public Technician, public testing::WithParamInterface<Case> {
protected:
    void Prepare() override {
        constexpr int kCustodyTransfer = 1;
        constexpr const char* kOptions = "wbf45000_FeatureKeyCode";
        transmitter->Set(kOptions, int(transmitter->Number(kOptions)) | kCustodyTransfer);
        transmitter->Tell(GetParam().line == HartRs485 ? "channels 4 5" : "channels 3 1");
        SetPauseScale(0);
    }
    bool IsEnabled(int command) try {
        return Screen{app.GetMainFrame()}.menuEnabled(command);
    } catch (const std::runtime_error&) {
        return false;  // not in this menu
    }
    void Look(CWnd& screen) {
        m_hasOpened = true;
        EXPECT_EQ(Screen{screen}.buttonWithFocus(), L"");
        const HWND window = screen.GetSafeHwnd();
        CEvent().LockOrMessage(100, 0, ~0u);  // for its first values
        RunPending();
        if (IsWindow(window)) {
            EXPECT_EQ(Screen{screen}.buttonWithFocus(), L"");
        }
    }
    void CloseEachDialog() {
        ExpectDialog([this](CWnd& dialog) {
            CloseEachDialog();
            Look(dialog);
            Screen{dialog}.close();
        });
    }
    /// Which entry is read next.
    static bool IsIndex(const ReceivedRequest& write) {
        return !write.hart && (write.first == 41237 || write.first == 42831);
    }
    bool m_hasOpened = false;
};
}  // namespace

TEST_P(Menu, EachCommandOpensItsScreenWithAHarmlessFocusOrSaysWhyNotAndChangesNoSetting) {
    const Case& c = GetParam();
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = c.model->type, .revision = c.revision, .clockRuns = false}, c.line));
    app.GetTransmitter()->RefreshMonitorGroup();  // the menu depends on the channels
    CloseEachDialog();
    CloseAllViews();
    int count = 0;
    for (const MenuItem& item : FindMenu(MenuFor(*app.GetTransmitter()))->items) {
        const int command = item.id;
        if (command <= 0 || command >= ID_APP_ABOUT || command == ID_DISCONNECT || !IsEnabled(command)) continue;
        SCOPED_TRACE(command);
        ++count;
        const Snapshot before = transmitter->snapshot();
        transmitter->ForgetRequests();
        m_hasOpened = false;
        if (command == ID_LOAD_CONFIGURATION || command == ID_SEND_CONFIGURATION) ExpectFile(L"/nowhere/configuration");
        Choose(command);
        if (View()) Look(*View());
        CloseAllViews();
        RunPending();
        const std::vector<CString> messages = TakeMessages();
        const std::string said = messages.empty() ? "" : ToUtf8(messages.back());
        EXPECT_EQ(messages.size(), m_hasOpened ? 0u : 1u) << said;
        EXPECT_NE(said, ToUtf8(LoadString(IDS_NOT_YET_IMPLEMENTED)));
        EXPECT_EQ(transmitter->ChangesSince(before), SettingChanges());
        if (command == ID_METER_VERIFICATION) continue;  // takes the cutoff, and gives it back
        for (const ReceivedRequest& write : transmitter->writes())
            EXPECT_TRUE(IsIndex(write)) << write.command << ' ' << write.first << " sent, though with its old value";
    }
    EXPECT_GT(count, 10);
}
INSTANTIATE_TEST_SUITE_P(, Menu, testing::ValuesIn(Cases()), [](const auto& p) {
    return std::string(p.param.model->name) + (p.param.line == Technician::HartRs485 ? "Hart" : "Modbus");
});
