// The meter's fingerprint. A variable is selected at one tick and read at the next, round and round.
#include "client/views/monitoring/fingerprint.h"
#include "client/device/access/busy.h"
#include "client/device/connection/transmitter.h"
#include "client/shell/app/app.h"
#include "client/shell/screen/act.h"
#include "client/shell/screen/reasons.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/unconfirmed.h"
#include "client/shell/screen/winformview.h"
#include "client/texts/clienttexts.h"
#include "platform/ui/readout.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qoredit.h"
#include <utility>

namespace {
using namespace FingerPrintDialog;
const ClientText IDS_FINGERPRINT(10056, L"FingerPrint");
const ClientText IDS_SLOW_TIP(
    10365,
    L"Tip: Monitoring Fingerprint Data via older Lark/Kavik is very slow.  Connecting directly to the Core Processor "
    L"is about 20 times faster.\n");
const ClientText IDS_SAVING_FACTORY(
    L"The factory fingerprint is the data of the calibration lab.  The current data overwrite it for good.\n\nDo you "
    L"want to overwrite it?");
const ClientText IDS_COMPLETED(10366, L"Operation completed successfully");
const ClientText IDS_FINGERPRINT_TITLE(10743, L"FingerPrint - ");

// Builds one line of the table from the row at this place in kRows. The places in kLines must
// therefore follow the order of kRows, or a name would stand beside another variable's values.
constexpr Line Shows(int place, const wchar_t* name) {
    const VariableRow& r = kRows[place];
    // Hides the instantaneous, minimum and maximum boxes of the live zero but keeps their room, so
    // that its average and deviation stay in their columns.
    const unsigned single = r.variable == Variable::LiveZero ? Hidden | KeepsRoom : 0;  // it has only statistics
    return Row(Ctl<QorEdit>(r.name, name, ReadOnly), Value(r.values[0], single), Value(r.values[1]), Value(r.values[2]),
               Value(r.values[3], single), Value(r.values[4], single), {r.unit});
}
constexpr Line kLines[] = {
    Row({1248, L"Type"}, Ctl<QorCodeCombo>(Type, L"FingerPrintType")),
    Row({1468, L"Units"}, Ctl<QorCodeCombo>(UnitSet, L"FingerPrintUnits")),
    Column(),
    Box(-1, L"Types Of Fingerprints:"),
    Row({-1, L"Current:  Up-to-the-minute data from the sensor"}),
    Row({-1, L"Last Zero:  Snapshot of data when the last zero was taken"}),
    Row({-1, L"Installation:  Snapshot of data when the first zero was taken"}),
    Row({-1, L"Factory:  Snapshot of data when in flow cal lab"}),
    EndBox(),
    Below(),
    Row({}, {1133, L"Instantaneous Reading"}, {1134, L"5-Minute Running Average"},
        {1137, L"Running Standard Deviation"}, {1135, L"Recorded Minimum"}, {1136, L"Recorded Maximum"}),
    Shows(0, L"Mass Flow"),
    Shows(1, L"Vol Flow"),
    Shows(2, L"Line Temp"),
    Shows(3, L"Line Dens"),
    Shows(4, L"Tube Freq"),
    Shows(5, L"Drive curr"),
    Shows(6, L"LPO Amp"),
    Shows(7, L"RPO Amp"),
    Shows(8, L"Cobalt Board Temp"),
    Shows(9, L"Cobalt Input V"),
    Shows(10, L"Mech Zero"),
    Shows(11, L"Meter Temp"),
    Buttons(Ctl<CButton>(Zero, L"Perform Standard Flow Calibration (Zero)"),
            Ctl<CButton>(SaveFactory, L"Save Factory Fingerprint (Saves the current data in the factory fingerprint)"),
            Ctl<CButton>(ResetExtremes, L"Reset Current Fingerprint Recorded Min/Max Values")),
};
constexpr DialogTemplate kDialog{186, L"FingerPrint", kLines};

// Unit set 1 is English and any other value counts as metric. Mass flow in set 1, for example,
// looks up code 81 (lb/min), otherwise 75 (kg/h). Variables outside the switch have one unit for
// both sets and get it from the table of fixed units.
CString UnitName(int variable, int unitSet) {
    const bool isEnglish = unitSet == 1;
    const auto find = [&](const wchar_t* table, int english, int metric) {
        CString name;
        Session().Find(table, L"Name", isEnglish ? english : metric, name);
        return name;
    };
    switch (variable) {
        case Variable::MassFlow:
        case Variable::LiveZero:
            return find(L"MassFlowUnit", 81, 75);  // lb/min, kg/h
        case Variable::VolumeFlow:
            return find(L"VolFlowUnit", 16, 19);  // gal/min, m3/h
        case Variable::Density:
            return find(L"DensityUnit", 91, 92);  // g/cm3, kg/m3
        case Variable::Temperature:
        case Variable::BoardTemperature:
        case Variable::MeterTemperature:
            return find(L"TemperatureUnit", 33, 32);  // degF, degC
        case Variable::DriveGain:
            return L"mA";  // the fingerprint has the drive's current under this code
    }
    CString name;
    Session().Find(L"ProcVar_FixedUnits", L"UnitName", variable, name);
    return name;
}
}  // namespace

class FingerPrint : public PageOf<FingerPrintGroup, WinFormView> {
public:
    FingerPrint() : PageOf(kDialog, IDS_FINGERPRINT, IDS_FINGERPRINT_TITLE, false) {}
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Timer(Tick, &FingerPrint::OnTimer)
                   .Selected({Type, UnitSet}, &FingerPrint::OnChoice)
                   .Clicked(Zero, &FingerPrint::OnZero)
                   .Clicked(SaveFactory, &FingerPrint::OnSaveFactoryFingerprint)
                   .Clicked(ResetExtremes, &FingerPrint::OnResetStatistics)
                   .Message(WM_ZERO_CAL_DONE, &FingerPrint::ClearRows) ||
               WinFormView::OnMessage(m);
    }

protected:
    void OnInitialUpdate() override;

private:
    // Waits in milliseconds. With a transmitter delay of 200, the next tick comes after 200, after
    // 1000 if others were kept waiting, and after 5000 if there was no answer. A delay of 1500
    // stays 1500 in the busy case, because the larger of the two is taken.
    enum : UINT { Tick = 1, kFirstTickMs = 500, kUsualTickMs = 200, kBusyTickMs = 1000, kSilentTickMs = 5000 };
    void OnTimer();
    DWORD RefreshNext();
    void ShowRow(const VariableRow&, const IFingerPrint::Statistics*);
    void ClearRows();
    void OnChoice();
    void OnZero();
    // Asks first because the factory data can't be brought back. Resetting the minimum and maximum
    // goes ahead without a question.
    void OnSaveFactoryFingerprint() {
        if (QorUtility::QorMessageBox(GetSafeHwnd(), IDS_SAVING_FACTORY, {}, MB_YESNO | MB_ICONEXCLAMATION) == IDYES)
            Run(&IFingerPrint::SaveFactoryFingerprint);
    }
    void OnResetStatistics() { Run(&IFingerPrint::ResetStatistics); }
    void Run(DWORD (IFingerPrint::*)());

    // Read once as the view is built, so the session must already have a transmitter by then.
    const UINT m_tickMs = UINT(Session().GetTransmitter()->GetFingerPrintDelay());
    static inline std::size_t s_row = 0;  // the next view goes on there
    // While this is false, a tick only selects and reads nothing.
    bool m_isSelected = false;            // the row's variable, in the transmitter
    // No type seen yet. The first successful read then normally counts as a change and clears the
    // rows.
    int m_shownType = -1;
};

void FingerPrint::OnInitialUpdate() {
    WinFormView::OnInitialUpdate();
    App().fingerPrintView = GetSafeHwnd();
    SetTimer(Tick, kFirstTickMs);
    // A delay above the usual 200 ms is taken as the sign of a slow connection.
    if (m_tickMs > kUsualTickMs) QorUtility::QorMessageBox(GetSafeHwnd(), IDS_SLOW_TIP);
}

// Works as a one-shot: the timer is stopped on entry and set again at the end, so a slow exchange
// can't have a second tick start on top of it.
void FingerPrint::OnTimer() {
    KillTimer(Tick);
    const DWORD result = RefreshNext();
    // A refusal is an answer too, so only a failure of another kind clears the table and shows the
    // advice.
    const bool isSilent = result && !IsRefusal(result);
    if (isSilent) {
        ClearRows();
        SetDlgItemText(::TemplateWithAdvice::Advice, AdviceOn(result));
    }
    // Resizes only when the advice appears or goes, not at every tick.
    if (GetDlgItem(::TemplateWithAdvice::Advice)->IsShown() != isSilent) {
        ShowItems({::TemplateWithAdvice::Advice}, isSilent);
        ResizeParentToFit();
    }
    // The window waits for each answer that doesn't come, and others wait for a transmitter that this keeps busy.
    SetTimer(Tick, isSilent ? kSilentTickMs : TakeBusyNote() ? std::max<UINT>(kBusyTickMs, m_tickMs) : m_tickMs);
}
// One tick has two halves: read the variable that the previous tick selected, then select the next
// one. The pause between them gives the transmitter time to compute. The result is that of the
// selection; a failed read only empties its row.
DWORD FingerPrint::RefreshNext() {
    constexpr COLORREF kRed = 255;
    const ProcessingToken token = TakeToken(this);
    if (m_isSelected) {
        const VariableRow& row = kRows[s_row];
        // Only the row that was read last is marked, so the mark shows how far the round has come.
        for (const VariableRow& other : kRows) Item<QorEdit>(other.name)->ClearHot(false);
        Item<QorEdit>(row.name)->SetHotColor(kRed);
        Item<QorEdit>(row.name)->SetHot(true);

        IFingerPrint::Statistics statistics;
        const bool isRead = !group().ReadStatistics(&statistics);
        // Another fingerprint type makes the values in all the other rows stale, so they are
        // emptied and fill again during the next round. A failed read leaves the remembered type
        // alone.
        if (isRead && std::exchange(m_shownType, statistics.type) != statistics.type) ClearRows();
        if (isRead) ShowValues(*GetGroup(), true);
        ShowRow(row, isRead && statistics.variable == row.variable ? &statistics : nullptr);  // others select too
        // Moves on even after a failed read, so that one bad row can't hold up the others. After
        // place 11, the last of twelve, (11 + 1) % 12 gives 0.
        s_row = (s_row + 1) % std::size(kRows);
    }
    const DWORD result = group().SelectVariable(kRows[s_row].variable);
    m_isSelected = !result;
    // A variable that can't be selected has its row emptied and is passed over. If place 4 fails,
    // the next tick reads nothing and selects place 5.
    if (result) {
        ShowRow(kRows[s_row], nullptr);
        s_row = (s_row + 1) % std::size(kRows);
    }
    return result;
}
// Null empties the five values and the unit. The unit follows the set that came with the
// statistics, not the one chosen in the combo box.
void FingerPrint::ShowRow(const VariableRow& row, const IFingerPrint::Statistics* statistics) {
    for (std::size_t i = 0; i < std::size(row.values); ++i)
        SetDlgItemText(row.values[i], statistics ? statistics->values[i] : CString());
    SetDlgItemText(row.unit, statistics ? UnitName(row.variable, statistics->units) : CString());
}
void FingerPrint::ClearRows() {
    for (const VariableRow& row : kRows) ShowRow(row, nullptr);
}

// The handle is taken beforehand because applying the choice may end with this window destroyed;
// IsWindow then keeps the view from touching its controls. If applying failed, the combo boxes go
// back to their former values.
void FingerPrint::OnChoice() {
    const HWND window = GetSafeHwnd();
    if (ApplyChanges({.confirm = false}) == Applied::Failed && IsWindow(window)) RestoreEditedControls();
}
void FingerPrint::OnZero() {
    const HWND window = GetSafeHwnd();
    KillTimer(Tick);  // the calibration reads the fingerprint too
    RunDialogByName(L"CalFlow");
    // The view may have been closed while the dialog ran, and then no member may be used any more.
    if (!IsWindow(window)) return;
    // The calibration may have selected another variable, so the next tick selects again before it
    // reads.
    m_isSelected = false;
    SetTimer(Tick, m_tickMs);
}
// Ends in one of three ways: success is announced, an operation whose outcome is unconfirmed gets
// its own message, and any other failure is reported.
void FingerPrint::Run(DWORD (IFingerPrint::*operation)()) {
    const DWORD result = Act(*this, [&] { return (group().*operation)(); });
    if (!result)
        QorUtility::QorMessageBox(GetSafeHwnd(), IDS_COMPLETED);
    else if (!TellIfUnconfirmed(GetSafeHwnd(), result))
        Report(result);
}

static const OfferScreen<FingerPrint> kOffer("FingerPrint");
