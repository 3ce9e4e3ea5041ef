#include "client/views/calibration/sensor/calibrationdialog.h"
#include "client/device/alarms/alarmtable.h"
#include "client/device/displays/displays.h"
#include "client/shell/screen/act.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qorcontrol.h"
#include <algorithm>

namespace {
using namespace CalibrationControls;
enum : DWORD { IDS_RUNNING = 13400, IDS_DONE, IDS_FAILED, IDS_STOPPED, IDS_SILENT, IDS_CANNOT_TELL, IDS_MAY_RUN };
constexpr ResourceText kTexts[] = {
    {IDS_RUNNING, L"The calibration is running. Keep the conditions steady."},
    {IDS_DONE, L"The calibration is done."},
    {IDS_FAILED, L"The calibration has failed: %s"},
    {IDS_STOPPED, L"The calibration was stopped."},
    {IDS_SILENT, L"The transmitter went silent. How the calibration ended is not known."},
    {IDS_CANNOT_TELL,
     L"The calibration was started. Without the register numbers of its status bits this screen can't tell the "
     L"outcome."},
    {IDS_MAY_RUN, L"The start was not confirmed. The calibration may be running all the same."},
};
const TextTable texts(ClientTexts, kTexts);

constexpr UINT kSettleMs = 1000;  // until the status tells of the new calibration
constexpr UINT kPollMs = 200, kLostAnswerMs = 15000;
constexpr int kMostIncompleteReads = 3;

bool IsWend() { return Session().GetDeviceTypeCode() == DeviceType::Wend; }
int MostSilentPolls() { return IsWend() ? 100 : 2; }  // one lost answer is no silence

/// `bits`: that of the failure, and above it those of a zero's reasons.
CString FailureText(DWORD bits) {
    CString all = GetAlarmText(Alarm::A010);
    for (const Alarm reason : {Alarm::A011, Alarm::A012, Alarm::A013})
        if ((bits >>= 1) & 1) all += L", " + GetAlarmText(reason);
    return FillText(LoadString(IDS_FAILED), {all});
}
}  // namespace

bool CalibrationDialog::OnMessage(MSG& m) {
    return On(m, this).Clicked(Calibrate, &CalibrationDialog::OnCalibrate).Timer(PollTimer, &CalibrationDialog::Poll) ||
           WinDialog::OnMessage(m);
}
bool CalibrationDialog::OnInitDialog() {
    GetGroup()->SetInitialActive(true);
    WinDialog::OnInitDialog();
    UpdateButtons();
    return true;
}
/// A setting's box takes the text for "not a number", but nothing can be calibrated with that.
void CalibrationDialog::DoDataExchange(CDataExchange& dx) {
    float number = 0;
    for (const int id : {+DensityPointDialog::D, +ZeroDialog::DeviationLimit})
        if (const auto* box = dynamic_cast<QorControl*>(GetDlgItem(id)); box && box->IsHot())
            DDX_Number(dx, id, number);
}
void CalibrationDialog::OnValuesShown() {
    if (m_lastSeen) OnPollAnswered();
    if (m_isRunning && IsWend()) ShowItems({::TemplateWithAdvice::Advice}, false);  // no fault of the wiring
    UpdateButtons();
}

// ---- The user's actions

void CalibrationDialog::OnCalibrate() {
    if (IsBusy() || !UpdateData(true) || !Confirm()) return;
    Say(L"");
    if (!Apply(false)) return;
    const DWORD result = Act(*this, [this] { return StartCalibration(); });
    // It may run although the answer was lost; over Modbus the start is then repeated, and that is refused.
    const bool isUnanswered = result == QOR_S_NO_RESPONSE || result == QOR_S_COMM_ERROR;
    if (!result || ((isUnanswered || result == QOR_S_VALUE_REJECTED) && !ReadAndShow() && IsBusy()))
        Follow();
    else if (isUnanswered)
        Say(LoadString(IDS_MAY_RUN));
    UpdateButtons();
    Report(result);
}
bool CalibrationDialog::Confirm() { return QorUtility::DeathByStupidity() && GetSafeHwnd() && !IsClosing(); }
bool CalibrationDialog::Perform(const std::function<DWORD()>& operation) {
    Say(L"");
    const DWORD result = Act(*this, operation);
    if (!result) ReadAndShow();  // it stands, whatever becomes of this
    Report(result);
    return !result;
}

// ---- The wait. Polls don't hold up the screen, since a transmitter may be silent for long.

void CalibrationDialog::Follow() {
    if (!CanTellOutcome()) return Say(LoadString(IDS_CANNOT_TELL));
    ShowRunning();
    SetTimer(PollTimer, kSettleMs);
}
void CalibrationDialog::Poll() {
    m_lastSeen = Polled()->GetTimeStamp();
    SetTimer(PollTimer, kLostAnswerMs);
    if (GetGroup()->RequestItemRead(Polled())) End(LoadString(IDS_SILENT));
}
void CalibrationDialog::OnPollAnswered() {
    SetTimer(PollTimer, kPollMs);
    if (Polled()->GetTimeStamp() == *m_lastSeen) return;  // other news, or a reply that the server had already
    m_lastSeen.reset();
    const bool isBusy = (Polled()->GetQuality() & OPC_QUALITY_MASK) == OPC_QUALITY_UNCERTAIN;
    if (Polled()->HasGoodValue() && !(BitsOf(InProgress) & 1))
        Conclude();
    else if (Polled()->HasGoodValue() || isBusy)
        m_silentPolls = 0;
    else
        ++m_silentPolls;
    if (m_isRunning && m_silentPolls >= MostSilentPolls()) End(LoadString(IDS_SILENT));
}
/// The failure bit and the new constants count only when they were read after the end.
void CalibrationDialog::Conclude() {
    if (ReadAndShow() && ++m_incompleteReads < kMostIncompleteReads) return;  // the next poll tells busy from silent
    if (GetGroup()->FindItemByControl(Failure)->IsReadFailed())
        ++m_silentPolls;
    else if (const DWORD failure = BitsOf(Failure); !(BitsOf(InProgress) & 1))
        End(failure & 1 ? FailureText(failure) : GoodOutcome());
}
DWORD CalibrationDialog::ReadAndShow() {
    return Act(*this, [this] {
        const DWORD result = GetGroup()->ReadActiveItems(true);
        m_updater.Update(*GetGroup(), true);
        return result;
    });
}

// ---- The state

ClientSideItem* CalibrationDialog::Polled() const {
    return GetGroup()->FindItemByControl(IsWend() ? Failure : InProgress);
}
/// The light's bit as the lowest one; 0 when it isn't known.
DWORD CalibrationDialog::BitsOf(int light) const {
    const ClientSideItem* item = GetGroup()->FindItemByControl(light);
    if (!item || !item->HasGoodValue()) return 0;
    const auto* bit = item->ShownBy<ShowStatusBit>();
    return DWORD(QorGroup::ValueOf(item, 0)) / (bit ? bit->mask : 1);
}
bool CalibrationDialog::IsBusy() const { return m_isRunning || BitsOf(InProgress) & 1; }
bool CalibrationDialog::CanTellOutcome() const { return Polled() && GetGroup()->FindItemByControl(Failure); }

void CalibrationDialog::ShowRunning() {
    m_isRunning = true;
    m_silentPolls = m_incompleteReads = 0;
    if (auto* lamp = Item<QorOnOffPic>(InProgress); lamp && !GetGroup()->FindItemByControl(InProgress))
        lamp->Display(L"1");
    Say(LoadString(IDS_RUNNING));
}
void CalibrationDialog::End(const CString& outcome) {
    KillTimer(PollTimer);
    m_lastSeen.reset();
    m_isRunning = false;
    if (auto* lamp = Item<QorOnOffPic>(InProgress); lamp && !GetGroup()->FindItemByControl(InProgress))
        lamp->Display(outcome == LoadString(IDS_SILENT) ? L"" : L"0");
    Say(outcome);
    UpdateButtons();
    OnEnded();
}
void CalibrationDialog::Say(const CString& text) {
    SetDlgItemText(Outcome, text);
    ShowItems({Outcome}, !text.empty());
}
CString CalibrationDialog::DoneText() { return LoadString(IDS_DONE); }
CString CalibrationDialog::StoppedText() { return LoadString(IDS_STOPPED); }
void CalibrationDialog::Offer(int button, bool offered) {
    EnableItems({button}, offered && !std::ranges::count(GetGroup()->GetDisabledControls(), button));
}
