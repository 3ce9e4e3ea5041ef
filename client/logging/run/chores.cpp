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
    constexpr auto kEvery = 3s;  // before the main frame's own timer
    const auto now = std::chrono::steady_clock::now();
    if (std::exchange(m_isStatusNext, false))
        PostMessage(Session().mainFrame, WM_DEVICE_STATUS_CHANGED);
    else if (now >= m_due) {
        CurrentGuard()->CheckInPassing();
        m_isStatusNext = true;
        m_due = now + kEvery;
    }
}
