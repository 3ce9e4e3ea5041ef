#include "platform/base/thread.h"
#include "platform/base/queue.h"
#include "platform/base/sync.h"
#include <exception>
#include <mutex>
#include <thread>

struct CWinThread::Run {
    CEvent ready, ended;
    ThreadRef queue;
    std::thread thread;
};
static thread_local CWinThread* t_thread = nullptr;
static std::mutex g_posting;  // other threads may still post while one is stopped

CWinThread::CWinThread() = default;
CWinThread::~CWinThread() {
    if (m_run) std::terminate();
}
void CWinThread::Start() {
    m_run = std::make_unique<Run>();
    m_run->thread = std::thread([this, run = m_run.get()] {
        t_thread = this;
        MyQueue().dispatch = [](MSG& m) { t_thread->OnMessage(m); };
        run->queue = CurrentThread();
        InitInstance();
        run->ready.SetEvent();
        for (MSG m; GetMessage(m);) DispatchMessage(m);
        ExitInstance();
        run->ended.SetEvent();
    });
    m_run->ready.Lock();
}
void CWinThread::Stop() {
    if (!m_run) return;
    PostThreadMessage(WM_QUIT);
    m_run->ended.Lock();  // a plain join would hang when the thread asks the caller something
    m_run->thread.join();
    std::lock_guard lock(g_posting);
    m_run.reset();
}
bool CWinThread::PostThreadMessage(UINT m, WPARAM w, LPARAM l, std::unique_ptr<Cargo> cargo) {
    std::unique_lock lock(g_posting);
    if (!m_run) return false;
    const ThreadRef queue = m_run->queue;
    lock.unlock();
    return ::PostThreadMessage(queue, m, w, l, std::move(cargo));
}
