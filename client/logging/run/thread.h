#pragma once
#include "platform/base/sync.h"
#include <functional>

/// A thread whose end the user-interface thread may wait for.
class CThread {
public:
    ~CThread() { Wait(); }
    bool Start(std::function<void()> run);  ///< false: the system gave none
    bool Wait(DWORD ms = INFINITE);         ///< false: it is still running

private:
    CEvent m_ended;
    std::thread m_thread;
};
