#include "server/core/devicestate.h"
#include <utility>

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
    if (std::exchange(m_suspended, false)) m_failures = m_timeoutsToSuspend - 1;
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

CDeviceState::Turn::Turn(CDeviceState& state, const std::stop_token& patience)
    : m_state(state), m_patience(patience), m_isPatient(patience.stop_possible()) {
    std::lock_guard held(m_state.m_guard);
    if (m_isPatient) return;
    ++m_state.m_underWay;
    m_transactions = m_state.m_transactions;
    m_state.m_passed.notify_all();
}
CDeviceState::Turn::~Turn() {
    if (m_isPatient) return;
    std::lock_guard held(m_state.m_guard);
    --m_state.m_underWay;
    ++m_state.m_ended;
    m_state.m_hadTheLine += m_state.m_transactions != m_transactions;
    m_state.m_passed.notify_all();
}
void CDeviceState::Turn::Await() {
    if (!m_isPatient) return;
    std::unique_lock held(m_state.m_guard);
    const Clock::time_point begun = m_state.m_now(), latest = begun + kMostPatience - m_waited;
    const unsigned ended = m_state.m_ended, hadTheLine = m_state.m_hadTheLine;
    const auto isPatient = [&] {
        return m_state.m_hadTheLine - hadTheLine < kMostPassing && m_state.m_now() < latest &&
               !m_patience.stop_requested();
    };
    do m_state.m_passed.wait(held, m_patience, [&] { return m_state.m_underWay == 0 || !isPatient(); });
    while (isPatient() && m_state.m_ended != ended &&
           m_state.m_passed.wait_for(held, m_patience, kNextStep, [&] { return m_state.m_underWay > 0; }));
    m_waited += m_state.m_now() - begun;
}
