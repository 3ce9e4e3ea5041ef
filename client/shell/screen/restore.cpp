#include "client/shell/screen/restore.h"
#include "client/device/access/busy.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/serverwatch.h"
#include "client/device/connection/session.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/delivery/pause.h"
#include "client/shell/screen/devicescreen.h"
#include "client/shell/screen/modelessmessage.h"
#include "client/shell/screen/reasons.h"
#include "client/shell/screen/scansrest.h"
#include "client/texts/clienttexts.h"
#include "platform/ui/app.h"
#include "platform/ui/dialog.h"
#include "platform/ui/ending.h"
#include "platform/ui/keepdrawing.h"
#include "shared/qorfault/resultcodes.h"
#include <chrono>
#include <optional>
#include <thread>

DWORD restoreNoticeMs = 1000;

namespace {
constexpr int kTries = 3, kPauseMs = 400;  // one busy or lost answer must not leave anything behind
constexpr DWORD kShutdownMs = 15000;       // a signal ends the program, and perhaps nobody is there to give up
const ClientText IDS_AWAITS_ANSWER(
    L"The transmitter does not answer or is busy.  Corvane goes on trying: check the wiring and the power supply.");
const ClientText IDS_GIVE_UP(L"Give Up");

/// Busy or unheard: a refusal stays one.
bool IsPutOff(DWORD result) {
    return result == QOR_E_ALREADY_BUSY || result == QOR_E_SYNC_READ_FAILED || IsUnheard(result);
}

class Attempts {
public:
    Attempts(const CString& leftAsItWas, const std::function<DWORD()>& restore, Patience patience)
        : m_leftAsItWas(leftAsItWas), m_restore(restore), m_patience(patience) {}
    void Run(ProcessingToken token) {
        while (!TrySomeTimes() && m_mayStillWork && m_patience == Patience::UntilAnswered && !LendToken(token)) {
        }
        m_done.SetEvent();
        m_hasFailed.SetEvent();
        if (window) PostMessage({window}, WM_CLOSE);
    }
    bool AreDone(DWORD ms = 0) { return m_done.Lock(ms); }
    void AwaitFailure() { m_hasFailed.Lock(); }  ///< of a try, or the end of all
    void GiveUp() {                              ///< a write that is on the line ends first, and may still be confirmed
        m_giveUp.SetEvent();
        const LineUse end(Need::GivingUp);
        m_done.Lock();
    }
    bool IsRestored() const { return m_isRestored; }
    std::atomic<std::uint64_t> window = 0;  ///< is closed at the end

private:
    bool Pause() { return m_giveUp.Lock(DWORD(ScaledPause(kPauseMs))); }  // true: given up
    /// A pause in which other windows learn of the silence. Who gives up may have the token.
    bool LendToken(ProcessingToken& token) {
        if (!window) return Pause();  // the screens wait: a message to them would keep the token
        token.Release();
        bool isGivenUp = Pause();
        while (!isGivenUp && !(token = Session().requests.LockProcessing(kPauseMs))) isGivenUp = m_giveUp.Lock(0);
        return isGivenUp;
    }
    /// Once if it is silent: the others would only take as long again.
    bool TrySomeTimes() {
        m_mayStillWork = false;
        for (int i = 0; i < kTries && !m_isRestored; ++i) {
            if (i && (TransmitterGuard::HasAskedInVain() || Pause())) break;
            const bool mayRestore = MayRestore(m_leftAsItWas);
            NoteTrouble();  // at once: an answer to somebody else ends it, but doesn't restore anything
            const DWORD result = mayRestore ? m_restore() : 0;
            m_isRestored = !result;
            NoteTrouble(result);
        }
        return m_isRestored;
    }
    void NoteTrouble(DWORD result = 0) {
        m_mayStillWork |= (IsPutOff(result) || CurrentGuard()->HasLoss()) && !IsServerGone();
        if (m_mayStillWork) m_hasFailed.SetEvent();
    }
    const CString& m_leftAsItWas;
    const std::function<DWORD()>& m_restore;
    const Patience m_patience;
    CEvent m_done{true}, m_giveUp{true}, m_hasFailed{true};
    bool m_mayStillWork = false;
    std::atomic<bool> m_isRestored = false;
};

enum : int { Text = 11 };
constexpr Line kLines[] = {Row({Text, L"\n\n\n", Note | Wide}), Buttons(Ctl<CButton>(IDCANCEL))};
constexpr DialogTemplate kDialog{0, L"Corvane II", kLines};

class RestoreNotice : public CDialog {
public:
    RestoreNotice(Attempts& attempts, const CString& text) : CDialog(kDialog), m_attempts(attempts), m_text(text) {}

private:
    bool OnMessage(MSG& m) override {
        return On(m, this).Timer(kReasonTimer, &RestoreNotice::ShowReason) || CDialog::OnMessage(m);
    }
    void ShowReason() { SetDlgItemText(Text, m_text + L"\n" + LoadString(ReasonOfSilence(IDS_AWAITS_ANSWER))); }
    bool OnInitDialog() override {
        constexpr UINT kReasonMs = 1000;
        ShowReason();
        SetTimer(kReasonTimer, kReasonMs);
        SetDlgItemText(IDCANCEL, LoadString(IDS_GIVE_UP));
        m_attempts.window = GetSafeHwnd().id;
        if (m_attempts.AreDone()) EndDialog(IDCANCEL);
        return CDialog::OnInitDialog();
    }
    /// Whoever closes a window with Escape doesn't give up with the next one.
    bool PreTranslateMessage(MSG& m) override { return m.message == WM_KEYDOWN && m.wParam == VK_ESCAPE; }
    void OnCancel() override {
        const auto now = std::chrono::steady_clock::now();
        if (IsProgramEnding() && !m_attempts.AreDone()) {  // asks again and again
            if (!m_endingSince) m_endingSince = now;
            if (now - *m_endingSince < std::chrono::milliseconds(kShutdownMs)) return;
        }
        EndDialog(IDCANCEL);
    }
    static constexpr UINT kReasonTimer = 1;
    Attempts& m_attempts;
    const CString m_text;
    std::optional<std::chrono::steady_clock::time_point> m_endingSince;
};
}  // namespace

bool Restore(CWnd* screen, const RestoreTexts& texts, const std::function<DWORD()>& restore, Patience patience) {
    const CWaitCursor wait;
    const LineUse use(Need::Action);
    Attempts attempts(texts.leftAsItWas, restore, patience);
    ProcessingToken token = TakeToken(screen);
    std::thread thread([&] { attempts.Run(std::move(token)); });  // this thread may open windows meanwhile
    {
        const CKeepDrawing drawing;
        attempts.AreDone(IsProgramEnding() ? kShutdownMs : restoreNoticeMs);
    }
    if (!attempts.AreDone() && !IsProgramEnding()) {
        if (screen) SendMessage(screen->GetSafeHwnd(), WM_SCANS_REST);  // and a closing one gets nothing any more
        {
            const CWinModelessMessage notice(texts.underWay, screen);
            attempts.AwaitFailure();  // the line may only be slow
        }
        if (!attempts.AreDone()) RestoreNotice(attempts, texts.underWay).DoModal();
    }
    if (!attempts.AreDone()) attempts.GiveUp();
    thread.join();
    return attempts.IsRestored();
}
