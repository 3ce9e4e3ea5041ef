#include "client/views/calibration/sensor/calibrationdialog.h"
#include "client/device/access/busy.h"
#include "client/device/alarms/alarmtable.h"
#include "client/device/alarms/statuslists.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/shell/screen/act.h"
#include "client/shell/screen/modelessmessage.h"
#include "platform/base/time.h"
#include "platform/ui/ending.h"
#include "shared/qorwidgets/qorcontrol.h"
#include <algorithm>
#include <tuple>

namespace {
using namespace CalibrationControls;
const ClientText IDS_RUNNING(L"The calibration is running. Keep the conditions steady.");
const ClientText IDS_DONE(L"The calibration is done.");
const ClientText IDS_FAILED(L"The calibration has failed: %s");
const ClientText IDS_STOPPED(L"The calibration was stopped.");
const ClientText IDS_SILENT(L"The transmitter went silent. How the calibration ended is not known.");
const ClientText IDS_CANNOT_TELL(
    L"The calibration was started. Without the register numbers of its status bits this screen can't tell the "
    L"outcome.");
const ClientText IDS_MAY_RUN(L"The start was not confirmed. The calibration may be running all the same.");
const ClientText IDS_NOT_STARTED(
    L"The start was not confirmed, and the factor is the same as before.  Start the calibration again.");
const ClientText IDS_CHANGED_NOTHING(
    L"The factor is the same as before.  If the transmitter restarted meanwhile, calibrate again.");
const ClientText IDS_NO_FAILURE(L"The calibration has ended, and the transmitter tells of no failure.");
const ClientText IDS_CLOSE_WHILE_RUNNING(
    L"The calibration is still running.  It goes on when this window is closed, and nobody tells how it ends.\nDo you "
    L"want to close the window?");
const ClientText IDS_WAITING(L"Waiting for the transmitter: this line is slow.");

constexpr UINT kSettleMs = 1000;  // until the status tells of the new calibration
constexpr UINT kPollMs = 200;
constexpr UINT kLostAnswerMs = 60000;  // on Bell 202 a poll waits behind the status bar's read
constexpr int kMostFinalPolls = 2;     // for the new constant; then the outcome is told without it
constexpr int kModemBaudRate = 1200;

bool IsWend() { return Session().GetDeviceTypeCode() == DeviceType::Wend; }
bool IsModem() { return IsHartProtocol() && Session().baudRate == kModemBaudRate; }
/// One lost answer is no silence. A modem loses more, and each spoils the values until the identity has been checked.
int MostSilentPolls() { return IsWend() ? 100 : Session().baudRate == kModemBaudRate ? 5 : 2; }

bool IsSince(const ClientSideItem* item, FILETIME time) { return item->GetTimeStamp().Value() >= time.Value(); }
bool IsGoodSince(const ClientSideItem* item, FILETIME time) { return item->HasGoodValue() && IsSince(item, time); }
}  // namespace

bool CalibrationDialog::OnMessage(MSG& m) {
    return On(m, this).Clicked(Calibrate, &CalibrationDialog::OnCalibrate).Timer(PollTimer, &CalibrationDialog::Poll) ||
           WinDialog::OnMessage(m);
}
bool CalibrationDialog::OnInitDialog() {
    // Scans would fill a modem's line, and leave no pause for the status bar: there the refresh reads everything.
    GetGroup()->SetInitialActive(!IsModem() || !GetGroup()->NeedsRefresh() || !CanTellOutcome());
    const auto notice = ExplainWait();
    WinDialog::OnInitDialog();
    UpdateButtons();
    return true;
}
void CalibrationDialog::OnCancel() {
    const bool asks = m_run && !IsAnotherTransmitter() && !IsProgramEnding();
    if (!asks || m_closing.Ask(*this, ClosingQuestionText())) WinDialog::OnCancel();
}
void CalibrationDialog::DoDataExchange(CDataExchange& dx) {
    float limit = 0;
    DDX_Edited(dx, ZeroDialog::DeviationLimit, limit);
}
/// A setting's box takes the text for "not a number", but nothing can be calibrated with that.
bool CalibrationDialog::DDX_Edited(CDataExchange& dx, int id, float& number) {
    const auto* box = Item<QorControl>(id);
    if (!box || !box->IsHot()) return false;
    DDX_Number(dx, id, number);
    return true;
}
void CalibrationDialog::OnValuesShown() {
    if (m_run && m_run->settledAt) OnProgressNews(*m_run);
    // Clear bits tell nothing: they may be those of a restart.
    if (m_hasStarted && !m_run && BitsOf(InProgress) & 1) m_wentSilent ? CalibrationDialog::Follow() : FollowAnother();
    // Its silence is no fault of the wiring, or the outcome tells of it.
    if (m_wentSilent || (m_run && IsWend())) ShowItems({::TemplateWithAdvice::Advice}, false);
    UpdateButtons();
}

// ---- The user's actions

void CalibrationDialog::OnCalibrate() {
    if (IsBusy() || !UpdateData(true) || !AskBeforeWrite()) return;
    if (!UpdateData(true)) return;  // behind the question a new unit may have dropped what was typed
    Say(L"");
    if (const auto notice = ExplainWait(); !Apply(false)) return;
    std::optional<LineUse> line(Need::Table);  // a status read that the start ends begins again right after it
    m_constantAtStart = {};
    const bool hadFailed = BitsOf(Failure) & 1;
    const DWORD result = Command([this] {
        if (const DWORD outdated = CheckUnits()) return outdated;
        ClientSideItem* constant = Constant();
        if (constant && !constant->HasGoodValue())
            std::ignore = GetGroup()->ReadItems({&constant, 1});  // without it no end can be judged
        NoteConstant();
        const DWORD started = StartCalibration();
        if (started == QOR_E_UNIT_CHANGED) CheckUnits();  // drops what was typed
        return started;
    });
    const bool isUnanswered = IsUnheard(result);  // it may run all the same, or be over by now
    const bool isSeen = isUnanswered && !ReadAndShow(InProgress) && IsBusy();
    m_isStartDoubtful = isUnanswered && !isSeen;
    if (!result || isSeen || (isUnanswered && !hadFailed && m_constantAtStart != VARIANT())) Follow();
    if (m_isStartDoubtful) Say(LoadString(IDS_MAY_RUN));
    line.reset();
    UpdateButtons();
    Report(result);
}
bool CalibrationDialog::Perform(const std::function<DWORD()>& operation, int changed) {
    Say(L"");
    const DWORD result = Command(operation);
    if (!result) ReadAndShow(changed);  // it stands, whatever becomes of this
    Report(result);
    return !result;
}
DWORD CalibrationDialog::Command(const std::function<DWORD()>& operation) {
    return Act(*this, [&] { return Undisturbed(operation); });
}
DWORD CalibrationDialog::Undisturbed(const std::function<DWORD()>& operation) {
    const auto notice = ExplainWait();
    const DeviceAccess access;  // the status bar doesn't get the line between the steps
    return operation();
}
std::unique_ptr<CWnd> CalibrationDialog::ExplainWait() {
    return IsModem() ? std::make_unique<CWinModelessMessage>(LoadString(IDS_WAITING), this) : nullptr;
}

// ---- The wait. Polls don't hold up the screen, since a transmitter may be silent for long.

void CalibrationDialog::Follow() {
    if (!CanTellOutcome()) return Say(LoadString(IDS_CANNOT_TELL));
    ShowRunning();
    SetTimer(PollTimer, kSettleMs);
}
/// It shows late, or somebody else has started it.
void CalibrationDialog::FollowAnother() {
    NoteConstant();
    m_isStartDoubtful = false;
    Follow();
}
void CalibrationDialog::Poll() {
    if (m_run->askedAt && CountSilence()) return;  // the server never came back with the last one
    m_run->askedAt = CoFileTimeNow();
    if (!m_run->settledAt) m_run->settledAt = m_run->askedAt;
    SetTimer(PollTimer, kLostAnswerMs);
    if (!GetGroup()->IsMeantToBeActive()) {
        PostRefreshRequest();
    } else if (m_run->endedAt ? GetGroup()->RequestReadAllItems() : GetGroup()->RequestItemRead(Polled())) {
        EndInSilence();
    }
}
/// Of a poll or of the subscription. The failure bit and the new constant count only when they were read after the end.
void CalibrationDialog::OnProgressNews(Run& run) {
    const bool endsNow = !run.endedAt && IsGoodSince(Polled(), *run.settledAt) && !(BitsOf(InProgress) & 1);
    if (endsNow) run.endedAt = Polled()->GetTimeStamp();
    const ClientSideItem* status = run.endedAt ? GetGroup()->FindItemByControl(Failure) : Polled();
    const ClientSideItem* constant = run.endedAt ? Constant() : nullptr;
    if (run.endedAt && IsGoodSince(status, *run.endedAt)) {
        if (BitsOf(Failure) & 1) return End(FailureText(), true);
        if (!constant || IsGoodSince(constant, *run.endedAt) || run.finalPolls >= kMostFinalPolls)
            return End(GoodOutcome());
    }
    if (endsNow) {
        run.askedAt.reset();
        Poll();
    } else if (run.askedAt && IsSince(status, *run.askedAt) && (!constant || IsSince(constant, *run.askedAt))) {
        OnPollAnswered(*status);
    }
}
void CalibrationDialog::OnPollAnswered(const ClientSideItem& status) {
    m_run->askedAt.reset();
    SetTimer(PollTimer, kPollMs);
    if (m_run->endedAt) ++m_run->finalPolls;
    const bool isBusy = (status.GetQuality() & OPC_QUALITY_MASK) == OPC_QUALITY_UNCERTAIN;
    if (status.HasGoodValue() || isBusy)
        m_run->silentPolls = 0;
    else
        CountSilence();
}
bool CalibrationDialog::CountSilence() {
    if (++m_run->silentPolls >= MostSilentPolls()) EndInSilence();
    return !m_run;
}
void CalibrationDialog::EndInSilence() {
    m_wentSilent = true;
    End(LoadString(IDS_SILENT));
}
DWORD CalibrationDialog::ReadAndShow(int control) {
    return Command([&] {
        ClientSideItem* item = GetGroup()->FindItemByControl(control);
        const DWORD result = GetGroup()->ReadItems({&item, 1});
        ShowValues(*GetGroup(), true);
        return result;
    });
}

// ---- The state

ClientSideItem* CalibrationDialog::Polled() const {
    return GetGroup()->FindItemByControl(IsWend() ? Failure : InProgress);
}
ClientSideItem* CalibrationDialog::Constant() const {
    for (const int id : {+ZeroDialog::Offset, +DensityPointDialog::K, +FlowingDensityDialog::Factor, +HiddenFactor})
        if (ClientSideItem* item = GetGroup()->FindItemByControl(id)) return item;
    return nullptr;
}
void CalibrationDialog::NoteConstant() {
    const ClientSideItem* constant = Constant();
    m_constantAtStart = constant && constant->HasGoodValue() ? constant->GetValue() : VARIANT();
}
const ClientSideItem* CalibrationDialog::NewConstant() const {
    const ClientSideItem* constant = Constant();
    return constant && m_run && m_run->endedAt && IsGoodSince(constant, *m_run->endedAt) ? constant : nullptr;
}
/// After a restart the status looks as after a calibration that went well.
CString CalibrationDialog::GoodOutcome() const {
    const ClientSideItem* constant = NewConstant();
    if (!constant || m_constantAtStart == VARIANT()) return LoadString(IDS_NO_FAILURE);
    if (constant->GetValue() != m_constantAtStart) return DoneText();
    return LoadString(m_isStartDoubtful ? IDS_NOT_STARTED : IDS_CHANGED_NOTHING);
}
/// The light's bit as the lowest one; 0 when it isn't known.
DWORD CalibrationDialog::BitsOf(int light) const {
    const ClientSideItem* item = GetGroup()->FindItemByControl(light);
    if (!item || !item->HasGoodValue()) return 0;
    const auto* bit = item->ShownBy<ShowStatusBit>();
    return DWORD(QorGroup::ValueOf(item, 0)) / (bit ? bit->mask : 1);
}
/// The failure and a zero's reasons, named as on the transmitter's status page. Where they share a word with the
/// failure, their bits follow its own.
CString CalibrationDialog::FailureText() const {
    constexpr struct {
        Alarm coded, ofOstra;
        int light;
    } kReasons[] = {{Alarm::A010, Alarm::CalibrationFailure, Failure},
                    {Alarm::A011, Alarm::ZeroTooLow, ZeroDialog::TooLow},
                    {Alarm::A012, Alarm::ZeroTooHigh, ZeroDialog::TooHigh},
                    {Alarm::A013, Alarm::ZeroTooNoisy, ZeroDialog::TooNoisy}};
    const auto t = Session().GetTransmitter();
    const StatusColumns page = GetStatusColumns(Severity::Critical);
    DWORD bits = BitsOf(Failure);
    CString all;
    for (const auto& r : kReasons) {
        const Alarm alarm = t && t->IsOstra() ? r.ofOstra : r.coded;
        const bool isShown = std::ranges::count(page.left, alarm) || std::ranges::count(page.right, alarm);
        if (isShown && (bits | BitsOf(r.light)) & 1) all += (all.empty() ? L"" : L", ") + GetAlarmText(alarm);
        bits >>= 1;
    }
    return FillText(LoadString(IDS_FAILED), {all});
}
bool CalibrationDialog::IsBusy() const { return m_run || BitsOf(InProgress) & 1; }
bool CalibrationDialog::CanTellOutcome() const { return Polled() && GetGroup()->FindItemByControl(Failure); }

void CalibrationDialog::ShowRunning() {
    m_run.emplace();
    m_wentSilent = false;
    m_hasStarted = true;
    if (auto* lamp = Item<QorOnOffPic>(InProgress); lamp && !GetGroup()->FindItemByControl(InProgress))
        lamp->Display(L"1");
    Say(LoadString(IDS_RUNNING));
}
void CalibrationDialog::End(const CString& outcome, bool isFailure) {
    KillTimer(PollTimer);
    m_run.reset();
    m_closing.Withdraw();
    if (auto* lamp = Item<QorOnOffPic>(InProgress); lamp && !GetGroup()->FindItemByControl(InProgress))
        lamp->Display(m_wentSilent ? L"" : L"0");
    Say(outcome, isFailure);
    UpdateButtons();
    OnEnded();
}
void CalibrationDialog::Say(const CString& text, bool isFailure) {
    Item<CNotice>(Outcome)->SetFailure(isFailure);
    SetDlgItemText(Outcome, text);
    ShowItems({Outcome}, !text.empty());
}
DWORD CalibrationDialog::ClosingQuestionText() const { return IDS_CLOSE_WHILE_RUNNING; }
CString CalibrationDialog::DoneText() { return LoadString(IDS_DONE); }
CString CalibrationDialog::StoppedText() { return LoadString(IDS_STOPPED); }
void CalibrationDialog::Offer(int button, bool offered) {
    EnableItems({button}, offered && !std::ranges::count(GetGroup()->GetDisabledControls(), button));
}
