// The one wait that all others are made of. Includes the queues' inside: for the message core only.
#pragma once
#include "platform/base/queue.h"
#include <chrono>

/// Waits until `ready` holds, looking under the lock; serves messages sent to this thread meanwhile.
template <class Ready>
bool WaitUntil(QueueLock& lock, DWORD ms, Ready ready) {
    ThreadQueue& q = MyQueue();
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(ms);
    for (;;) {
        if (ready()) return true;
        if (ServeSent(q, lock)) continue;
        if (ms == INFINITE)
            q.cv.wait(lock);
        else if (q.cv.wait_until(lock, end) == std::cv_status::timeout)
            return ready();
    }
}
