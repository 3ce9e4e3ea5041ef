#include "client/logging/run/chores.h"
#include "client/device/connection/session.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/messages.h"
#include "client/device/group/group.h"
#include "client/device/group/transmitterguard.h"

using namespace std::chrono_literals;

bool Chores::WouldDisturb(std::chrono::milliseconds period) { return !Session().IsHart() && period < 1s; }

static QorGroup* MonitorOf(const std::shared_ptr<QorTransmitter>& t) { return t ? t->GetMonitorGroup() : nullptr; }
Chores::Chores() : m_transmitter(Session().GetTransmitter()) {
    if (QorGroup* monitor = MonitorOf(m_transmitter)) monitor->SetActive(false);
}
Chores::~Chores() {
    if (QorGroup* monitor = MonitorOf(m_transmitter)) monitor->RestoreActiveState();
}
void Chores::Do() {
    if (std::exchange(m_isIdentitysTurn, !m_isIdentitysTurn))
        CurrentGuard()->Check();
    else
        PostMessage(Session().mainFrame, WM_REFRESH_PAUSE);
}
