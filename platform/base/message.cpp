#include "platform/base/queue.h"
#include "platform/base/wait.h"
#include <algorithm>
#include <atomic>
#include <exception>
#include <unordered_map>
#include <vector>

void (*HandlerFailed)() = std::terminate;

UINT NewMessage() {
    static std::atomic<UINT> next = 0xC000;  // above all that are counted from WM_USER and WM_APP
    return next++;
}

namespace {
// Never destroyed: threads may still end while the program does.
auto& Windows() {
    static auto* all = new std::unordered_map<std::uint64_t, ThreadQueue*>;
    return *all;
}
std::uint64_t g_nextWindow = 1;
thread_local std::shared_ptr<ThreadQueue> t_queue;

void Deliver(ThreadQueue& q, MSG& m) {  // nothing thrown may leave a sender waiting
    try {
        if (m.message == WM_CALL) {
            reinterpret_cast<void (*)(void*)>(m.wParam)(reinterpret_cast<void*>(m.lParam));
            m.result = 1;
        } else if (q.dispatch)
            q.dispatch(m);
    } catch (...) {
        HandlerFailed();
    }
}
void Poke(ThreadQueue& q) {
    q.cv.notify_all();
    if (q.wake && !q.wakePending) {
        q.wakePending = true;
        q.wake();
    }
}
void Finish(Sent* s) {
    s->done = true;
    s->from->cv.notify_all();
}
MSG TakeFirst(ThreadQueue& q) {
    MSG m = std::move(q.posted.front());
    q.posted.pop_front();
    return m;
}
}  // namespace

std::mutex& QueueMutex() {
    static auto* one = new std::mutex;
    return *one;
}
ThreadQueue& MyQueue() {
    if (!t_queue) t_queue = std::make_shared<ThreadQueue>();
    return *t_queue;
}
ThreadRef CurrentThread() { return MyQueue(), ThreadRef(t_queue); }

ThreadQueue::~ThreadQueue() {
    QueueLock lock(QueueMutex());
    for (Sent* s : sent) Finish(s);
    std::erase_if(Windows(), [&](auto& w) { return w.second == this; });
    lock.unlock();  // cargo is given back after the lock, with `posted`
}

bool ServeSent(ThreadQueue& q, QueueLock& lock) {
    if (q.sent.empty()) return false;
    Sent* s = q.sent.front();
    q.sent.pop_front();
    lock.unlock();
    Deliver(q, s->msg);
    lock.lock();
    Finish(s);
    return true;
}

HWND RegisterWindow() {
    ThreadQueue& q = MyQueue();
    QueueLock lock(QueueMutex());
    Windows()[g_nextWindow] = &q;
    return {g_nextWindow++};
}
void UnregisterWindow(HWND h) {
    std::vector<MSG> dropped;  // dies after the lock is free: cargo may take it
    ThreadQueue& q = MyQueue();
    QueueLock lock(QueueMutex());
    Windows().erase(h.id);
    const auto first = std::stable_partition(q.posted.begin(), q.posted.end(), [&](MSG& m) { return m.hwnd != h; });
    std::move(first, q.posted.end(), std::back_inserter(dropped));
    q.posted.erase(first, q.posted.end());
    std::erase_if(q.sent, [&](Sent* s) { return s->msg.hwnd == h && (Finish(s), true); });
    lock.unlock();
}
bool IsWindow(HWND h) {
    QueueLock lock(QueueMutex());
    return Windows().count(h.id) != 0;
}

LRESULT SendMessage(HWND h, UINT m, WPARAM w, LPARAM l) {
    Sent s{{.hwnd = h, .message = m, .wParam = w, .lParam = l}, &MyQueue()};
    QueueLock lock(QueueMutex());
    const auto it = Windows().find(h.id);
    if (it == Windows().end()) return 0;
    if (it->second == s.from) {
        lock.unlock();
        Deliver(*s.from, s.msg);
        return s.msg.result;
    }
    it->second->sent.push_back(&s);
    Poke(*it->second);
    WaitUntil(lock, INFINITE, [&] { return s.done; });
    return s.msg.result;
}

static bool Post(ThreadQueue* q, MSG m, QueueLock& lock) {
    if (q) {
        q->posted.push_back(std::move(m));
        Poke(*q);
    }
    lock.unlock();  // before an undeliverable message gives its cargo back
    return q != nullptr;
}
bool PostMessage(HWND h, UINT m, WPARAM w, LPARAM l, std::unique_ptr<Cargo> cargo) {
    MSG msg{.hwnd = h, .message = m, .wParam = w, .lParam = l, .cargo = std::move(cargo)};
    QueueLock lock(QueueMutex());
    const auto it = Windows().find(h.id);
    return Post(it == Windows().end() ? nullptr : it->second, std::move(msg), lock);
}
bool PostThreadMessage(const ThreadRef& thread, UINT m, WPARAM w, LPARAM l, std::unique_ptr<Cargo> cargo) {
    MSG msg{.message = m, .wParam = w, .lParam = l, .cargo = std::move(cargo)};
    const auto q = thread.lock();
    QueueLock lock(QueueMutex());
    return Post(q.get(), std::move(msg), lock);
}

template <class Wanted>
static bool Peek(MSG* found, bool remove, Wanted wanted) {
    ThreadQueue& q = MyQueue();
    QueueLock lock(QueueMutex());
    while (ServeSent(q, lock)) {
    }
    const auto it = std::find_if(q.posted.begin(), q.posted.end(), wanted);
    if (it == q.posted.end()) return false;
    if (!remove) return true;
    MSG m = std::move(*it);
    q.posted.erase(it);
    lock.unlock();
    if (found) *found = std::move(m);
    return true;
}
bool PeekMessage(MSG* found, HWND h, UINT first, UINT last, bool remove) {
    return Peek(found, remove,
                [&](const MSG& m) { return (!h || m.hwnd == h) && m.message >= first && m.message <= last; });
}
bool PeekMessage(MSG& found, WantedMessage wanted) { return Peek(&found, true, wanted); }
bool GetMessage(MSG& out) {
    ThreadQueue& q = MyQueue();
    QueueLock lock(QueueMutex());
    WaitUntil(lock, INFINITE, [&] { return !q.posted.empty(); });
    MSG m = TakeFirst(q);
    lock.unlock();
    out = std::move(m);
    return out.message != WM_QUIT;
}
void DispatchMessage(MSG& m) { Deliver(MyQueue(), m); }

bool RunOne() {
    ThreadQueue& q = MyQueue();
    QueueLock lock(QueueMutex());
    q.wakePending = false;
    while (ServeSent(q, lock)) {
    }
    if (q.posted.empty()) return false;
    MSG m = TakeFirst(q);
    if (!q.posted.empty()) Poke(q);  // before dispatch: the handler may run a loop of its own
    lock.unlock();
    Deliver(q, m);
    return true;
}
