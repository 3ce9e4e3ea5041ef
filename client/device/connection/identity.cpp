#include "client/device/connection/identity.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/group/transmitterguard.h"

bool IsAnotherTransmitter() { return CurrentGuard()->IsExchanged(); }
bool FindsAnotherTransmitter() {
    const auto guard = CurrentGuard();
    if (!IsHartProtocol()) guard->NoteLoss();
    return guard->Check() == TransmitterGuard::Another;
}

bool MayRestore(const CString& leftAsItWas) {
    const auto guard = CurrentGuard();
    if (guard->CheckBeforeWrite() != TransmitterGuard::Another) return true;
    guard->NoteLeft(leftAsItWas);
    return false;
}

OwnIdentityChange::OwnIdentityChange() : m_guard(CurrentGuard()) {
    if (!m_guard->BeginOwnChange()) m_guard.reset();
}
OwnIdentityChange::~OwnIdentityChange() {
    if (m_guard) m_guard->EndOwnChange();
}
