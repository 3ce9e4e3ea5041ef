// Locks that whole exchanges are held by; CSingleLock holds them for a scope.
#pragma once
#include "platform/base/sync.h"
#include <condition_variable>
#include <cstdint>
#include <mutex>

/// Serves its waiters in the order in which they came, so that a subscription, which takes it again and again, doesn't
/// keep a write waiting.
class CFairLock {
public:
    void Lock() {
        std::unique_lock held(m_guard);
        const std::uint64_t mine = m_tickets++;
        m_turn.wait(held, [&] { return m_serving == mine; });
    }
    void Unlock() {
        std::lock_guard held(m_guard);
        ++m_serving;
        m_turn.notify_all();
    }

private:
    std::mutex m_guard;
    std::condition_variable m_turn;
    std::uint64_t m_tickets = 0, m_serving = 0;
};
