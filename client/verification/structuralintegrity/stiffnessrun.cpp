/*
 * Drives the transmitter's own stiffness test for the screen that owns the StiffnessRun. StartRun
 * sends the command and notes the run counter; from then on OnValues has to be called whenever
 * values arrive, since progress and the end are noticed there. Flags for starting, running,
 * silence and seen progress carry the run from one call to the next, and the counter tells a new
 * result from one left by an earlier run. A completed verdict goes to the screen through
 * onOutcome. The screen calls MayClose before it closes and Leave before it turns away, so that a
 * running test gets aborted.
 */
#include "client/verification/structuralintegrity/stiffnessrun.h"
#include "client/device/access/busy.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/session.h"
#include "client/device/delivery/pause.h"
#include "client/shell/screen/act.h"
#include "client/shell/screen/reasons.h"
#include "client/verification/texts.h"
#include "client/verification/wizard/wizard.h"
#include "platform/com/recentanswers.h"
#include "platform/ui/dialog.h"
#include "platform/ui/ending.h"
#include "platform/ui/lights.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/messagebox.h"
#include <chrono>
#include <tuple>

using namespace StiffnessDialog;

namespace {
// Both 15 and 16 count as completed. Other codes above 1 get the bad light and their name from the
// table, and a negative one the unknown light.
enum StateAtAbort { NoTest = 0, InProgress = 1, Completed = 15, CompletedToo = 16 };
enum OutputState { HoldLastValue = 0, Fault = 1 };
constexpr int kPauseBeforeRerun = 1500;

constexpr Line kPromptLines[] = {
    Row({OutputPromptDialog::Question, L"", Note | Wide}),
    Buttons(Ctl<CButton>(OutputPromptDialog::FaultOutputs, L"Fault Configuration"),
            Ctl<CButton>(OutputPromptDialog::HoldOutputs, L"Hold Last Value"),
            Ctl<CButton>(IDCANCEL, L"Exit", Default)),
};
constexpr DialogTemplate kPrompt{330, L"Meter Verification", kPromptLines};

class FCFVStiffnessPrompt : public CDialog {
public:
    FCFVStiffnessPrompt() : CDialog(kPrompt) {}
    // Empty when the dialog is left without a choice, since m_choice is set by the two output
    // buttons alone. OnStartAbort then starts nothing.
    std::optional<OutputState> Run() {
        DoModal();
        return m_choice;
    }
    bool OnMessage(MSG& m) override {
        return On(m, this)
                   .Clicked(OutputPromptDialog::FaultOutputs, &FCFVStiffnessPrompt::Choose<Fault>)
                   .Clicked(OutputPromptDialog::HoldOutputs, &FCFVStiffnessPrompt::Choose<HoldLastValue>) ||
               CDialog::OnMessage(m);
    }

private:
    bool OnInitDialog() override {
        SetDlgItemText(OutputPromptDialog::Question, LoadString(IDS_CHOOSE_OUTPUT_SETTING));
        CDialog::OnInitDialog();
        GetDlgItem(IDCANCEL)->SetFocus();  // a row of Enters must not choose for the user
        return true;
    }
    template <OutputState state>
    void Choose() {
        m_choice = state;
        EndDialog(IDOK);
    }
    std::optional<OutputState> m_choice;
};

int Ask(const CWnd& screen, const CString& text, DWORD type) {
    return QorUtility::QorMessageBox(screen.GetSafeHwnd(), text, LoadString(IDS_METER_VERIFICATION), type);
}
CString VerdictText(bool passed) { return Trimmed(LoadString(passed ? IDS_METER_PASSED : IDS_METER_FAILED)); }
CString Lookup(const wchar_t* table, const wchar_t* field, int code, const CString& otherwise) {
    CString text;
    return Session().Find(table, field, code, text) ? text : otherwise;
}
}  // namespace

// ---- What the transmitter says

void StiffnessRun::OnValues() {
    // Zero means idle, above zero running, and below zero that the state couldn't be read.
    const int state = m_device.GetAlgorithmState(), progress = m_device.GetAlgorithmProgress();
    const bool advances = state > 0 && progress >= 1 && progress <= 100;
    m_screen.SetDlgItemText(StartAbort, LoadString(state ? IDS_ABORT_VERIFICATION : IDS_START_VERIFICATION));
    m_screen.ShowItems({Percent, PercentSign}, state != 0);
    // The bar follows the progress during a run. In the idle state it is full after a completed
    // test and otherwise empty.
    m_screen.Item<CProgressCtrl>(Progress)->SetPos(advances ? progress : !state && IsCompleted() ? 100 : 0);
    ShowRunState();
    // An unreadable state leaves the last known one in place, so a short gap in the connection
    // doesn't pass for the end of the run.
    if (state >= 0) m_wasRunning = state > 0;
    // Stays set until the next start, because ShowsRunBefore needs it when values arrive again.
    m_wasSilent |= state < 0 && m_sawProgress;
    if (state > 0) onOutcome({});
    // A run can begin and end between two readings. If the counter stood at 7 before the start and
    // an idle transmitter now shows 8, the run is over although no progress was seen.
    const bool hasEndedUnseen =
        m_isStarting && !state && m_counterBefore >= 0 && m_device.GetCounter() > m_counterBefore;
    m_isStarting &= !advances && !hasEndedUnseen;
    WatchAlarmsOnly(m_isStarting || m_wasRunning);
    m_sawProgress |= advances || hasEndedUnseen;
    if (!m_sawProgress || state) return;
    // While the closing question is open, the end isn't announced from here: MayClose sees it
    // after the question is withdrawn and calls OnValues again.
    if (m_closing.Stands()) return m_closing.Withdraw();  // MayClose goes on
    HandleRunEnd();
}

/// Its progress is what the user waits for.
void StiffnessRun::WatchAlarmsOnly(bool on) {
    // Acts only on a change. OnValues calls this with each new set of values, and a line use that
    // is already held must not be taken anew.
    if (on != m_line.has_value()) on ? void(m_line.emplace(Need::Table)) : m_line.reset();
}

/// After a restart a transmitter may remember that one.
bool StiffnessRun::ShowsRunBefore() const {
    // With a counter of 7 before the start and still 7 after a silence, the results on display are
    // those of the earlier run.
    return m_wasSilent && m_counterBefore >= 0 && m_device.GetCounter() == m_counterBefore;
}
// A negative out-of-limits value hasn't been read yet, so the verdict waits for it. The abort code
// must be exactly 0; an unread one doesn't pass either.
bool StiffnessRun::IsCompleted() const {
    const int at = m_device.GetStateAtAbort();
    return !m_device.GetAbortCode() && !ShowsRunBefore() && (at == Completed || at == CompletedToo) &&
           m_device.GetLpoStiffnessOutOfLimits() >= 0 && m_device.GetRpoStiffnessOutOfLimits() >= 0;
}
CString StiffnessRun::AbortMessage() const {
    return Lookup(L"FCFVAbortCode", L"AbortMessage", m_device.GetAbortCode(), LoadString(IDS_UNKNOWN_ABORT_CODE));
}

// An abort code takes precedence over a missing result, and that over a verdict. When none of them
// applies, the name and the light of the state itself remain.
void StiffnessRun::ShowRunState() {
    const int code = m_device.GetAbortCode(), at = m_device.GetStateAtAbort();
    CString text = Lookup(L"FCFVAbortState", L"Name", at, LoadString(IDS_UNKNOWN_VERIFICATION_STATE));
    int light = at == NoTest ? m_idleLight : at == InProgress ? LightWarning : at < 0 ? LightUnknown : LightBad;
    if (code > 0) {
        text = AbortMessage();
        light = LightBad;
    } else if (m_sawProgress && !IsRunning() && (at == NoTest || ShowsRunBefore())) {
        text = LoadString(IDS_NO_VERDICT);
        light = LightWarning;
    } else if (IsCompleted()) {
        const bool passed = m_device.IsStiffnessWithinLimits();
        text += L"\n" + VerdictText(passed);
        light = passed ? LightGood : LightBad;
    }
    m_screen.SetDlgItemText(StatusText, text);
    m_screen.Item<CPicture>(StatusLight)->SetPicture(light);
}

void StiffnessRun::HandleRunEnd() {
    const int code = m_device.GetAbortCode();
    // Neither aborted nor complete yet: m_sawProgress stays set, so the next values try again.
    if (code <= 0 && !IsCompleted()) return;
    m_sawProgress = false;  // first: values go on arriving under a message box
    if (code > 0) {
        Ask(m_screen, AbortMessage() + L"\n\n" + Lookup(L"FCFVAbortCode", L"CorrectionMessage", code, L""),
            MB_ICONEXCLAMATION);
        return;
    }
    const bool passed = m_device.IsStiffnessWithinLimits();
    // Told before the message box opens, so the screen already holds the verdict while the user
    // reads it.
    onOutcome(Outcome{passed, m_device.GetLpoStiffnessOutOfLimits(), m_device.GetRpoStiffnessOutOfLimits()});
    if (passed) {
        Ask(m_screen, VerdictText(true), MB_ICONINFORMATION);
    } else if (Ask(m_screen, VerdictText(false) + LoadString(IDS_ASK_RERUN), MB_YESNO | MB_ICONQUESTION) == IDYES) {
        const CWaitCursor wait;
        PauseForDevice(kPauseBeforeRerun);
        // No output state is passed: the rerun keeps the one that was set for the run before.
        StartRun();
    }
}

// ---- What the user does

/// When no answer comes, the transmitter's state tells whether it was the request that got lost: that goes once more.
/// A start may take a moment to show there, and a damaged answer comes at once.
DWORD StiffnessRun::SendStart(std::optional<int> outputs, bool& isSent) {
    using namespace std::chrono;
    // Each try waits until two seconds after its command went out. If the failure came back after
    // 500 ms, the pause takes the other 1500 ms.
    constexpr int kTries = 3, kShowsWithinMs = 2000;
    const AnswersSince begun;
    for (int i = 1;; ++i) {
        DWORD result = outputs ? m_device.SetOutputStateDuringVerification(*outputs) : 0;
        if (!result) std::ignore = m_device.ReadRun();  // its counter is compared
        // Noted directly before the command, since the end of a run is recognised by a counter
        // above this value.
        m_counterBefore = m_device.GetCounter();
        // Set before the command goes out, because a start whose answer is lost may still have
        // arrived. When setting the outputs failed, no start is sent in this try.
        isSent |= !result;
        const auto sent = steady_clock::now();
        if (!result) result = m_device.StartVerification();
        if (!result || IsRefusal(result)) return result;
        PauseForDevice(kShowsWithinMs - int((steady_clock::now() - sent) / 1ms));
        // Without a readable state it stays open whether the run began. isSent is left as it is,
        // and StartRun then treats a sent start as one that may be running.
        if (m_device.ReadRun()) return result;
        // The test is running, so the answer was lost and not the request: this counts as success.
        if (m_device.GetAlgorithmState() > 0) return 0;
        // The state could be read after the last try and shows no run, so the start counts as not
        // sent.
        if (i == kTries) return isSent = false, result;
    }
}
/// Only a refusal tells that nothing was started: it may be the answer that got lost.
void StiffnessRun::StartRun(std::optional<int> outputs) {
    bool isSent = false;
    m_sawProgress = m_wasSilent = false;
    WatchAlarmsOnly(true);
    const DWORD result = Act(m_screen, [&] { return SendStart(outputs, isSent); });
    if (result) CreateQorError(result, ReasonOfFailure(result, IDS_VERIFICATION_CONTEXT))->ReportError();
    // This start brought no run. Whether the line stays reserved depends again on what the
    // transmitter last told.
    if (!isSent || IsRefusal(result)) return WatchAlarmsOnly(m_wasRunning);
    m_isStarting = true;
    m_screen.SetFocus();  // off the button, which aborts now
    onOutcome({});
    if (result) Ask(m_screen, LoadString(IDS_MAY_BE_RUNNING), MB_ICONEXCLAMATION);
}
void StiffnessRun::AbortRun(Patience patience) {
    if (!m_screen.GetSafeHwnd()) return;
    const bool isUnderWay = m_isStarting || m_wasRunning;
    if (!isUnderWay && IsAnotherTransmitter()) return;
    const CString warning = LoadString(IDS_MAY_BE_RUNNING);
    // Begins as a missing answer, so the error report below has a cause even if no attempt was
    // made.
    DWORD result = QOR_S_NO_RESPONSE;
    const auto abort = [&] { return result = m_device.AbortVerification(); };
    if (Restore(&m_screen, {LoadString(IDS_ABORTING), warning}, abort, isUnderWay ? patience : Patience::FewTries)) {
        // Cleared on success alone. After a failed abort the run still counts as under way, and
        // MayClose deals with it again.
        m_isStarting = m_wasRunning = false;
        WatchAlarmsOnly(false);
        return;
    }
    CreateQorError(result, IDS_VERIFICATION_CONTEXT)->ReportError();
    if (isUnderWay) Ask(m_screen, warning, MB_ICONEXCLAMATION);
}

// One button serves both ways. An unreadable state counts as running, so the click then aborts and
// can't start a second test.
void StiffnessRun::OnStartAbort() {
    if (IsRunning()) return AbortRun(Patience::FewTries);
    const std::optional<OutputState> outputs = FCFVStiffnessPrompt().Run();
    // The screen may have been closed while the prompt was open; its window is checked before it
    // is used again.
    if (!outputs || !m_screen.GetSafeHwnd()) return;
    const CString question = LoadString(*outputs == Fault ? IDS_CONFIRM_FAULT_OUTPUTS : IDS_CONFIRM_HELD_OUTPUTS);
    if (Ask(m_screen, question, MB_OKCANCEL | MB_ICONQUESTION) == IDOK) StartRun(*outputs);
}

bool StiffnessRun::MayClose() {
    if (!IsRunning() && !m_isStarting) return true;
    // With another transmitter, or when the program ends, the user isn't asked and the abort
    // follows directly.
    if (!IsAnotherTransmitter() && !IsProgramEnding()) {
        const bool mayAbort = m_closing.Ask(m_screen, IDS_CLOSING_ABORTS, LoadString(IDS_METER_VERIFICATION));
        // The run can end while the question is open. Its result is shown then, and the window
        // stays, whatever the answer was.
        if (m_screen.GetSafeHwnd() && m_sawProgress && !IsRunning()) return OnValues(), false;  // ended meanwhile
        if (!mayAbort) return false;
    }
    // Cleared before the abort, so values that arrive meanwhile don't announce the end of a run
    // that the user has given up. Closing goes ahead even if the abort fails; AbortRun has
    // reported that.
    m_sawProgress = false;
    AbortRun(Patience::UntilAnswered);
    return true;
}
// The progress flag is taken and cleared in one step, so the abort itself isn't announced as an
// end. An unreadable state after seen progress counts as running and is aborted too.
void StiffnessRun::Leave() {
    m_line.reset();
    const bool isSeenRunning = std::exchange(m_sawProgress, false) && IsRunning();
    if (isSeenRunning || m_isStarting) AbortRun(Patience::FewTries);
}
