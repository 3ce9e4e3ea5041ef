#include "platform/base/sync.h"
#include "platform/base/wait.h"
#include <algorithm>

struct Waiter {
    std::condition_variable* cv;
    Waiter* next;
};

template <class Wanted>
CSyncObject::Woken CSyncObject::Wait(DWORD ms, Wanted wanted) {
    ThreadQueue& q = MyQueue();
    QueueLock lock(QueueMutex());
    Waiter me{&q.cv, m_waiters};
    m_waiters = &me;
    Woken how = TimedOut;
    WaitUntil(lock, ms, [&] {
        if (TryTake())
            how = Taken;
        else if (std::any_of(q.posted.begin(), q.posted.end(), wanted))
            how = Message;
        return how != TimedOut;
    });
    Waiter** link = &m_waiters;
    while (*link != &me) link = &(*link)->next;
    *link = me.next;
    return how;
}
bool CSyncObject::Lock(DWORD ms) {
    return Wait(ms, [](const MSG&) { return false; }) == Taken;
}
CSyncObject::Woken CSyncObject::LockOrMessage(DWORD ms, UINT first, UINT last) {
    return Wait(ms, [=](const MSG& m) { return m.message >= first && m.message <= last; });
}
CSyncObject::Woken CSyncObject::LockOrMessage(DWORD ms, bool (*wanted)(const MSG&)) { return Wait(ms, wanted); }
void CSyncObject::Changed() {
    for (Waiter* w = m_waiters; w; w = w->next) w->cv->notify_all();
}

bool CSemaphore::Unlock() {
    QueueLock lock(QueueMutex());
    if (m_count == m_max) return false;
    ++m_count;
    Changed();
    return true;
}
bool CMutex::TryTake() {
    if (m_depth && m_owner != std::this_thread::get_id()) return false;
    m_owner = std::this_thread::get_id();
    return ++m_depth;
}
void CMutex::Unlock() {
    QueueLock lock(QueueMutex());
    if (--m_depth == 0) Changed();
}
void CEvent::SetEvent() {
    QueueLock lock(QueueMutex());
    m_set = true;
    Changed();
}
void CEvent::ResetEvent() {
    QueueLock lock(QueueMutex());
    m_set = false;
}
