/*
 * Takes the processing lock for a window that is closing, and shows a notice only if the wait
 * exceeds 100 ms.
 */
#include "client/shell/closing.h"
#include "client/device/session.h"
#include "client/shell/modelessmessage.h"
#include "client/texts/texts.h"

ProcessingToken TakeTokenToClose(CWnd* owner) {
    constexpr DWORD kUnnoticedMs = 100;
    if (ProcessingToken token = Session().requests.LockProcessing(kUnnoticedMs)) return token;
    // A local object, so it lasts through the untimed wait below.
    const CWinModelessMessage message(LoadString(IDS_PROCESSING_SERVER_DATA), owner);
    return Session().requests.LockProcessing();
}
