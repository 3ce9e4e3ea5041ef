#pragma once
#include "platform/base/sync.h"
#include <atomic>

/// A CMutex that its owner can't take back at once while another thread waits for it.
class CFairMutex {
public:
    void Lock() {
        if (m_owner != std::this_thread::get_id()) {
            const CSingleLock next(m_next);
            m_mutex.Lock();
            m_owner = std::this_thread::get_id();
        }
        ++m_depth;
    }
    void Unlock() {
        if (--m_depth) return;
        m_owner = std::thread::id();
        m_mutex.Unlock();
    }

private:
    CMutex m_next, m_mutex;
    std::atomic<std::thread::id> m_owner;
    int m_depth = 0;
};
