#include "client/device/connection/identity.h"
#include "client/device/connection/transmitterguard.h"

bool IsAnotherTransmitter() { return CurrentGuard()->IsExchanged(); }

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
