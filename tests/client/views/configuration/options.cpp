/*
 * Drives two configuration screens against a fake server and checks what they show and write. Each
 * test sets registers after connecting, opens its screen, and calls Publish before reading any
 * control. Checked turns the ticked buttons into a list of ids for comparison.
 */
#include "client/shell/screen/screens.h"
#include "client/shell/screen/windialog.h"
#include "client/shell/screen/winformview.h"
#include "client/views/configuration/installedoptions.h"
#include "client/views/configuration/preferences.h"
#include "shared/qorwidgets/qorbutton.h"
#include "tests/client/shell/program.h"
#include <algorithm>

namespace {
class Options : public ProgramTest {
protected:
    // Sorting makes the result independent of the order of the window's children, so expected
    // lists must be written in ascending id order.
    static std::vector<int> Checked(CWnd& w) {
        std::vector<int> on;
        for (CWnd* control : w.Items())
            if (auto* box = dynamic_cast<QorButton*>(control); box && box->GetCheck())
                on.push_back(box->GetDlgCtrlID());
        std::sort(on.begin(), on.end());
        return on;
    }
};
}  // namespace

TEST_F(Options, InstalledOnesComeFromTheFeatureKey) {
    using namespace InstalledOptionsDialog;
    SetDevice(36, 45);
    ASSERT_EQ(CompleteConnection(), 0u);
    // Bits 0, 4 and 11 give 1 + 16 + 2048 = 2065. They account for three of the four ticks
    // expected below; the fourth comes from the separate API register.
    SetRegister(L"wbf45000_FeatureKeyCode", 1 | 1 << 4 | 1 << 11);
    SetRegister(L"b00072_EnableAPI2540", 1);
    std::unique_ptr<WinDialog> dialog;
    ASSERT_EQ(CreateScreenObject(L"InstalledOptions", dialog), 0u);
    ASSERT_TRUE(dialog->Create());
    dialog->ShowWindow(SW_SHOW);
    Publish();
    EXPECT_EQ(Checked(*dialog),
              (std::vector<int>{EnhancedDensityEnabled, MeterVerification, CustodyTransfer, ApiEnabled}));
    Screen s{*dialog};
    EXPECT_EQ(s.text(DeviceName), L"Kavik C");
    s.click(Noc);
    // The click must leave the box clear, since this screen only displays the options.
    EXPECT_FALSE(dialog->Item<QorButton>(Noc)->GetCheck());
    s.shot("options");
    // Bad quality on a single item is enough to bring up the advice.
    server->Set(L"GenericPort.GenericVeyra.b00072_EnableAPI2540", VARIANT(), OPC_QUALITY_COMM_FAILURE);
    Publish();
    EXPECT_TRUE(s.shown(TemplateWithAdvice::Advice));
    s.click(IDOK);
}

TEST_F(Options, AVariableThatIsNoLongerUsedIsNoLongerPolled) {
    using namespace PreferencesDialog;
    SetDevice(36, 45);
    ASSERT_EQ(CompleteConnection(), 0u);
    for (const wchar_t* on : {L"b00082_EnableCoriolisPressureComp", L"b00086_EnableUseExternalTempForCalcs"})
        SetRegister(on, 1);
    // The second slot, holding 53, is the one given up below; the first must stay as it is.
    SetRegister(L"wnc41145_PolledVariableCode1", 55);
    SetRegister(L"wnc41146_PolledVariableCode2", 53);
    OpenScreen(L"Preferences");
    Publish();
    Screen s{*app.GetMainFrame().GetActiveView()};
    EXPECT_EQ(Checked(s.w), (std::vector<int>{PressureCompensation, ExternalTemperature}));
    EXPECT_TRUE(s.enabled(CopperRTD));
    s.shot("preferences");

    const CString item = L"GenericPort.GenericVeyra.b00082_EnableCoriolisPressureComp";
    server->SetResults(item, S_OK, HR(0x40000003));
    // Discards earlier writes so that the count after Apply covers this attempt alone.
    server->TakeWrites();
    s.click(PressureCompensation);
    s.click(Apply);
    EXPECT_EQ(TakeMessages().size(), 2u) << "the question and the failure";
    EXPECT_EQ(server->TakeWrites().size(), 1u) << "still in use";

    // With both results good, the pending change goes out again: first the enable register, then
    // 251 in place of 53. InventoryReset adds no write and shows up only in the application's
    // flag.
    server->SetResults(item, S_OK, S_OK);
    s.click(InventoryReset);
    s.click(Apply);
    EXPECT_EQ(TakeMessages().size(), 1u);
    const auto writes = server->TakeWrites();
    ASSERT_EQ(writes.size(), 2u);
    EXPECT_EQ(writes[0].begin()->first, item);
    EXPECT_EQ(
        writes[1],
        (FakeServer::Written{{L"GenericPort.GenericVeyra.wnc41146_PolledVariableCode2", VARIANT(std::int16_t(251))}}));
    EXPECT_TRUE(app.offersInventoryReset);
}
