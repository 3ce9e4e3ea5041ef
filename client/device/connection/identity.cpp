/*
 * Answers for the screens whether the line still leads to the same transmitter, and words the
 * message for when it doesn't. The knowledge lies in the current guard; the proxy server is called
 * only to lift a suspension.
 */
#include "client/device/connection/identity.h"
#include "client/device/access/groupconnection.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/texts.h"

bool IsAnotherTransmitter() { return CurrentGuard()->IsExchanged(); }
bool FindsAnotherTransmitter() {
    const auto guard = CurrentGuard();
    if (!IsHartProtocol()) guard->NoteLoss();
    return guard->Check() == TransmitterGuard::Another;
}

void EndSuspension() {
    if (CurrentGuard()->HasLoss()) GetProxyServer().LiftSuspension();
}
bool MayRestore(const CString& leftAsItWas) {
    const auto guard = CurrentGuard();
    if (!TransmitterGuard::HasAskedInVain())
        GetProxyServer().LiftSuspension();  // else the scans would only fill the line again
    // Only a definite Another refuses. Any other outcome of the check lets the screen restore its
    // values.
    if (guard->CheckBeforeWrite() != TransmitterGuard::Another) return true;
    guard->NoteLeft(leftAsItWas);
    return false;
}
CString GetExchangeText(const TransmitterGuard& guard) {
    const std::vector<CString> left = guard.GetLeft();
    CString text = LoadString(IDS_ANOTHER_TRANSMITTER);
    if (!left.empty()) text += L"\n\n" + LoadString(IDS_LEFT_AS_IT_WAS);
    for (const CString& sentence : left) text += L"\n" + sentence;
    return text;
}

OwnIdentityChange::OwnIdentityChange() : m_guard(CurrentGuard()) {
    // If the guard doesn't begin a change, the pointer is dropped, so that the destructor can't
    // end one that this object didn't begin.
    if (!m_guard->BeginOwnChange()) m_guard.reset();
}
OwnIdentityChange::~OwnIdentityChange() {
    if (m_guard) m_guard->EndOwnChange();
}
