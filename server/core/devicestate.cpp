/*
 * Suspends a transmitter after too many failures in a row, and lets operations that may give way
 * wait for those that don't. One mutex guards the state of both. Unlock and the start and end of
 * an operation that gives no way signal m_passed, on which GiveWay waits.
 */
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
    // One below the limit, so that the next failure suspends it again: with a limit of 3 the count
    // goes on from 2. If it wasn't suspended, the count stays as it is.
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

CDeviceState::Operation::Operation(CDeviceState& state, const std::stop_token& givesWay)
    : m_state(state), m_givesWay(givesWay), m_mayGiveWay(givesWay.stop_possible()) {
    std::lock_guard held(m_state.m_guard);
    if (m_mayGiveWay) return;
    ++m_state.m_underWay;
    m_transactions = m_state.m_transactions;
    m_state.m_passed.notify_all();
}
CDeviceState::Operation::~Operation() {
    if (m_mayGiveWay) return;
    std::lock_guard held(m_state.m_guard);
    --m_state.m_underWay;
    ++m_state.m_ended;
    // Adds 1 only if some transaction, of whichever operation, was unlocked since this one began.
    m_state.m_hadTheLine += m_state.m_transactions != m_transactions;
    m_state.m_passed.notify_all();
}
void CDeviceState::Operation::GiveWay() {
    if (!m_mayGiveWay) return;
    std::unique_lock held(m_state.m_guard);
    const Clock::time_point begun = m_state.m_now(), latest = begun + kMostWaiting - m_waited;
    const unsigned ended = m_state.m_ended, hadTheLine = m_state.m_hadTheLine;
    const auto isGivingWay = [&] {
        return m_state.m_hadTheLine - hadTheLine < kMostPassing && m_state.m_now() < latest &&
               !m_givesWay.stop_requested();
    };
    // Once none is under way and at least one has ended meanwhile, it waits up to kNextStep for
    // another; if one comes, it starts over.
    do m_state.m_passed.wait(held, m_givesWay, [&] { return m_state.m_underWay == 0 || !isGivingWay(); });
    while (isGivingWay() && m_state.m_ended != ended &&
           m_state.m_passed.wait_for(held, m_givesWay, kNextStep, [&] { return m_state.m_underWay > 0; }));
    m_waited += m_state.m_now() - begun;
}
