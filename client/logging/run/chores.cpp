/*
 * Alternates two chores over successive calls: a check through the guard, then, on the next call,
 * the status message.
 */
#include "client/logging/run/chores.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/session.h"
#include "client/device/delivery/messages.h"

using namespace std::chrono_literals;

bool Chores::WouldDisturb(std::chrono::milliseconds period) { return !Session().IsHart() && period < 1s; }

void Chores::Do() {
    constexpr auto kEvery = 3s;  // before the main frame's own timer
    const auto now = std::chrono::steady_clock::now();
    if (std::exchange(m_isStatusNext, false))
        PostMessage(Session().mainFrame, WM_DEVICE_STATUS_CHANGED);
    else if (now >= m_due) {
        // With a call each 0.5 s, the check runs at 0, the message follows at 0.5, and the next
        // check at 3.
        CurrentGuard()->CheckInPassing();
        m_isStatusNext = true;
        m_due = now + kEvery;
    }
}
