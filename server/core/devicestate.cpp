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

void CDeviceState::Unlock() {
    m_transaction.Unlock();
    std::lock_guard held(m_guard);
    ++m_transactions;
    m_passed.notify_all();
}

CDeviceState::Turn::Turn(CDeviceState& state, bool isScan) : m_state(state), m_isScan(isScan) {
    std::lock_guard held(m_state.m_guard);
    if (!m_isScan) ++m_state.m_underWay;
}
CDeviceState::Turn::~Turn() {
    if (m_isScan) return;
    std::lock_guard held(m_state.m_guard);
    --m_state.m_underWay;
    ++m_state.m_ended;
    m_state.m_passed.notify_all();
}
void CDeviceState::Turn::Await(const std::stop_token& stop) {
    if (!m_isScan) return;
    std::unique_lock held(m_state.m_guard);
    m_state.m_passed.wait(held, stop, [&s = m_state, ended = m_state.m_ended, passed = m_state.m_transactions] {
        return s.m_underWay == 0 || s.m_ended != ended || s.m_transactions - passed >= kMostAhead;
    });
}
