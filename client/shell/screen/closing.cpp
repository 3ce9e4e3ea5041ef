/*
 * Waits up to 100 ms for the processing token in silence, and after that with a message on the
 * screen.
 */
#include "client/shell/screen/closing.h"
#include "client/device/connection/session.h"
#include "client/shell/screen/modelessmessage.h"
#include "client/shell/screen/texts.h"

ProcessingToken TakeTokenToClose(CWnd* owner) {
    constexpr DWORD kUnnoticedMs = 100;
    if (ProcessingToken token = Session().requests.LockProcessing(kUnnoticedMs)) return token;
    const CWinModelessMessage message(LoadString(IDS_PROCESSING_SERVER_DATA), owner);
    return Session().requests.LockProcessing();
}
