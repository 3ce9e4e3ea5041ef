#include "server/core/devicestate.h"

bool CDeviceState::IsAvailable() {
    std::lock_guard held(m_guard);
    if (m_suspended && m_now() >= m_resume) {
        m_suspended = false;
        m_failures = 0;
    }
    return !m_suspended;
}

void CDeviceState::Resume() {
    std::lock_guard held(m_guard);
    m_suspended = false;
    m_failures = 0;
}

void CDeviceState::ReportResult(bool failed) {
    std::lock_guard held(m_guard);
    if (!failed) {
        m_suspended = false;
        m_failures = 0;
    } else if (m_suspendPeriod.count() != 0 && ++m_failures >= m_timeoutsToSuspend) {
        m_resume = m_now() + m_suspendPeriod;
        m_suspended = true;
    }
}
