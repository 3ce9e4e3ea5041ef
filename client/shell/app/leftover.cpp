/*
 * Finds what is still changed in the transmitter and offers to undo it, one message box at a time.
 * The loan book is reached through WithToken, which holds the processing token for a single piece
 * of work.
 */
#include "client/shell/app/leftover.h"
#include "client/device/access/groupconnection.h"
#include "client/device/loans/loanbook.h"
#include "client/shell/screen/devicescreen.h"
#include "client/texts/clienttexts.h"
#include "platform/ui/app.h"
#include "shared/qortools/messagebox.h"

static const ClientText IDS_OTHER_PROTOCOL(L"If that is still so, connect over %s to undo it.");
static const ClientText IDS_NOT_GIVEN_BACK(
    L"The transmitter has not confirmed it.  You will be asked again at the next connection.");

template <class Work>
static auto WithToken(Work work) {
    const CWaitCursor wait;
    const ProcessingToken token = TakeToken(nullptr);
    return work(TheLoans());
}
void GiveBackWhatWasLeft() {
    // The list is returned by value and the token ends with the call, so none is held while the
    // user thinks.
    for (const auto& [number, report, question] : WithToken([](LoanBook& loans) { return loans.FindLeft(); })) {
        const auto ask = [](const CString& text, DWORD style) {
            return QorUtility::QorMessageBox({}, text, {}, style);
        };
        // Number 0 marks something that can't be undone over the present protocol: it is reported
        // with the other protocol's name, and GiveBack isn't called.
        if (!number) {
            const CString other = IsHartProtocol() ? L"Modbus" : L"HART";
            ask(report + L"  " + FillText(LoadString(IDS_OTHER_PROTOCOL), {other}), MB_ICONEXCLAMATION);
            continue;
        }
        const bool isWanted = ask(report + L"  " + question, MB_YESNO | MB_ICONQUESTION) == IDYES;
        if (isWanted && !WithToken([n = number](LoanBook& loans) { return loans.GiveBack(n); }))
            ask(LoadString(IDS_NOT_GIVEN_BACK), MB_ICONEXCLAMATION);
    }
}
