/*
 * Runs a function on a std::thread and signals an event at its end, because join itself knows no
 * time limit.
 */
#include "client/logging/run/thread.h"
#include <system_error>

bool CThread::Start(std::function<void()> run) try {
    m_thread = std::thread([this, run = std::move(run)] {
        run();
        m_ended.SetEvent();
    });
    return true;
} catch (const std::system_error&) {
    return false;
}
bool CThread::Wait(DWORD ms) {
    if (!m_thread.joinable()) return true;
    if (!m_ended.Lock(ms)) return false;
    m_thread.join();
    return true;
}
