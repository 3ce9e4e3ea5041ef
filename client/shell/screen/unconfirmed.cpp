/*
 * Sends a button's command through Act and decides what the user hears when no usable answer came.
 * Commands that stop something may be repeated, since stopping twice does no harm that starting
 * twice could; others go out once and end in TellIfUnconfirmed.
 */
#include "client/shell/screen/unconfirmed.h"
#include "client/device/access/busy.h"
#include "client/shell/screen/act.h"
#include "client/texts/clienttexts.h"
#include "shared/qorfault/resultcodes.h"
#include "shared/qortools/messagebox.h"
#include <chrono>

namespace {
const ClientText IDS_UNCONFIRMED(
    L"The transmitter did not confirm the command.  It may have carried it out all the same: look at its values "
    L"before you send it again.");
const ClientText IDS_STOP_AGAIN(L"The transmitter did not confirm the command, and may go on.  Press \"%s\" again.");
}  // namespace

bool TellIfUnconfirmed(HWND owner, DWORD result) {
    if (!IsUnheard(result)) return false;
    QorUtility::QorMessageBox(owner, IDS_UNCONFIRMED, {}, MB_ICONEXCLAMATION);
    return true;
}

// Zero means success or that the user has already been told, so the caller must not report again.
DWORD ActAndTell(CWnd& screen, int button, bool stops, const std::function<DWORD()>& command) {
    using namespace std::chrono;
    // Limits when a repeat may start, counted from before the first attempt. If each attempt fails
    // after 0.3 s, both repeats are sent; if the first takes 1.2 s, none is.
    const auto soon = steady_clock::now() + 1s;
    DWORD result = Act(screen, command);
    // Its answer came damaged. What gets none the server has repeated.
    for (int tries = 2; tries && stops && IsUnheard(result) && steady_clock::now() < soon; --tries)
        result = Act(screen, command);
    // A busy result is not repeated above, but the stop has not gone through either, so the user
    // is asked to press again.
    if (stops && (IsUnheard(result) || result == QOR_E_ALREADY_BUSY)) {
        const CString text = FillText(LoadString(IDS_STOP_AGAIN), {screen.GetDlgItemText(button)});
        QorUtility::QorMessageBox(screen.GetSafeHwnd(), text, {}, MB_ICONEXCLAMATION);
        return 0;
    }
    return TellIfUnconfirmed(screen.GetSafeHwnd(), result) ? 0 : result;
}
