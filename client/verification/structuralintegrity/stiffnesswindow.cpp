// The stiffness test without the wizard: nothing is stored. It works over Modbus only, and no menu opens it.
#include "client/device/connection/identity.h"
#include "client/device/connection/transmitter.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/windialog.h"
#include "client/verification/structuralintegrity/stiffnessrun.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/pages.h"
#include "platform/ui/ending.h"
#include "platform/ui/lights.h"

using namespace StiffnessDialog;

namespace {
constexpr Control ReadOnlyEdit(int id, unsigned style = 0) { return Ctl<CEdit>(id, L"", ReadOnly | style); }
constexpr Line kLines[] = {
    Box(-1, L"Transmitter Information"),
    Row({3001, L"Model"}, ReadOnlyEdit(TransmitterModel)),
    Row({-1, L"Serial Number"}, ReadOnlyEdit(TransmitterSerial)),
    EndBox(),
    Column(),
    Box(-1, L"Sensor Information"),
    Row({-1, L"Model"}, ReadOnlyEdit(SensorModel)),
    Row({-1, L"Serial Number"}, ReadOnlyEdit(SensorSerial)),
    EndBox(),
    Column(),
    Box(-1, L"Core Processor Information"),
    Row({-1, L"Unique ID"}, ReadOnlyEdit(1022)),
    EndBox(),
    Below(),
    Box(1443, L"Meter Verification"),
    Box(2432, L"Verification Initiation"),
    Use(StiffnessRun::kStartRows),
    EndBox(),
    Box(2424, L"Verification Status"),
    Use(StiffnessRun::kStatusRows),
    Below(),
    Row({2429, L"Abort Code", Hidden}, ReadOnlyEdit(AbortCode, Hidden), {2430, L"Abort State", Hidden},
        ReadOnlyEdit(AbortState, Hidden)),
    EndBox(),
    EndBox(),
    Buttons(Ctl<CButton>(CloseWindow, L"Close Window")),
};
constexpr DialogTemplate kDialog{329, L"Meter Verification - Structural Integrity Method,", kLines};

// Uses the same StiffnessRun as the wizard's page but leaves onOutcome at its empty default. The
// verdict therefore appears in the status row and in message boxes and is recorded nowhere.
class FCFVStiffness : public PageOf<FCFVStiffnessGroup, WinDialog> {
public:
    FCFVStiffness() : PageOf(kDialog, IDS_VERIFICATION_CONTEXT) {}
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Clicked(StartAbort, &FCFVStiffness::OnStartAbort)
                   .Clicked(CloseWindow, &FCFVStiffness::OnCloseWindow) ||
               WinDialog::OnMessage(m);
    }
    // Enter starts a test but can't abort one: while IsRunning holds, which includes an unreadable
    // state, it does nothing. Returning true for each key press keeps it from the controls, so a
    // focused button doesn't act on the same Enter again.
    bool PreTranslateMessage(MSG& m) override {
        if (m.message == WM_KEYDOWN && m.wParam == VK_RETURN && !m_test.IsRunning()) OnStartAbort();
        return m.message == WM_KEYDOWN;
    }

private:
    bool OnInitDialog() override {
        SetFrame(false, false);
        WinDialog::OnInitDialog();
        // Stands until the first values arrive; from then on ShowRunState sets the light.
        Item<CPicture>(StatusLight)->SetPicture(LightUnknown);
        if (const auto t = Session().GetTransmitter()) SetDlgItemText(TransmitterModel, t->GetModelName());
        return true;
    }
    void OnValuesShown() override { m_test.OnValues(); }
    void OnStartAbort() { m_test.OnStartAbort(); }
    // MayClose may ask and abort first. If it returns false, the window stays open.
    void OnCloseWindow() {
        if (m_test.MayClose()) EndDialog(IDCANCEL);
    }
    // Other ways of cancelling are ignored during a test, without a question. When another
    // transmitter is connected or the program ends, the window can't insist on staying: MayClose
    // asks nothing in these cases, aborts the test and lets it close.
    void OnCancel() override {
        if (IsAnotherTransmitter() || IsProgramEnding() ? m_test.MayClose() : !m_test.IsRunning())
            WinDialog::OnCancel();
    }

    // A transmitter that knows of no test gets the bad light here, whereas the wizard's page shows
    // its idle light.
    StiffnessRun m_test{*this, group(), LightBad};
};
const OfferScreen<FCFVStiffness> offered("FCFVStiffness");
}  // namespace
