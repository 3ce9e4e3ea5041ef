// The one wait that all others are made of. Includes the queues' inside: for the message core only.
#pragma once
#include "platform/base/queue.h"
#include <algorithm>
#include <chrono>

/// Waits until `ready` holds, looking under the lock; serves messages sent to this thread meanwhile.
template <class Ready>
bool WaitUntil(QueueLock& lock, DWORD ms, Ready ready) {
    ThreadQueue& q = MyQueue();
    using Clock = std::chrono::steady_clock;
    const auto end = ms == INFINITE ? Clock::time_point::max() : Clock::now() + std::chrono::milliseconds(ms);
    for (;;) {
        if (ready()) return true;
        if (ServeSent(q, lock)) continue;
        const auto now = Clock::now();
        if (now >= end) return false;
        if (q.whileWaiting && now >= q.nextWhileWaiting) {
            q.nextWhileWaiting = now + std::chrono::milliseconds(100);
            lock.unlock();
            q.whileWaiting();
            lock.lock();
        } else if (q.whileWaiting)
            q.cv.wait_until(lock, std::min(end, q.nextWhileWaiting));
        else if (ms == INFINITE)
            q.cv.wait(lock);
        else
            q.cv.wait_until(lock, end);
    }
}
