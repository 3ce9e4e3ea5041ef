/*
 * Passes server records on one at a time, guarded by a single token. The token is either free in
 * the gate, held by a thread, or travelling as a message's cargo. A thread that needs it may take
 * it out of a message in its own queue; that message is postponed and gets the token back on
 * release. Closing the queue wakes all who wait, and they go on with an empty token.
 */
#include "client/device/delivery/requestqueue.h"
#include "client/device/delivery/lineuse.h"
#include "platform/base/queue.h"
#include <cassert>

ProcessingToken::ProcessingToken(ServerRequestQueue* queue) : m_queue(queue) {
    m_queue->m_holder = std::this_thread::get_id();
}
ProcessingToken& ProcessingToken::operator=(ProcessingToken&& o) noexcept {
    if (this != &o) {
        Release();
        m_queue = std::exchange(o.m_queue, nullptr);
        if (m_queue) m_queue->m_holder = std::this_thread::get_id();
    }
    return *this;
}
void ProcessingToken::Post(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    ServerRequestQueue* queue = m_queue;
    auto cargo = MakeCargo(std::move(*this));
    // Moving the token into the cargo named this thread as holder again. That is undone before
    // posting, since the receiver may take the token at once.
    if (queue) queue->m_holder = std::thread::id();
    PostMessage(window, message, wParam, lParam, std::move(cargo));
}
void ProcessingToken::Release() {
    if (!m_queue) return;
    // The gate opens only when no message is postponed; otherwise the oldest one gets the token
    // and the rest wait for later releases.
    if (m_queue->m_postponed.empty()) {
        m_queue->m_holder = std::thread::id();
        return std::exchange(m_queue, nullptr)->m_gate.Open();
    }
    const MSG m = std::move(m_queue->m_postponed.front());
    m_queue->m_postponed.pop_front();
    Post(m.hwnd, m.message, m.wParam, m.lParam);
}

void ServerRequestQueue::Gate::Open() {
    QueueLock lock(QueueMutex());
    m_free = true;
    Changed();
}
void ServerRequestQueue::Gate::Close() {
    QueueLock lock(QueueMutex());
    m_closed = true;
    Changed();
}
// Once closed, every wait succeeds without taking anything, and Take turns that into an empty
// token.
bool ServerRequestQueue::Gate::TryTake() { return m_closed || std::exchange(m_free, false); }

void ServerRequestQueue::Close() { m_gate.Close(); }

void ServerRequestQueue::Push(std::unique_ptr<ServerData> record) {
    std::lock_guard lock(m_lock);
    m_records.push_back(std::move(record));
}
ProcessingToken ServerRequestQueue::PopFront(std::unique_ptr<ServerData>& out) {
    ProcessingToken token = Take();
    std::lock_guard lock(m_lock);
    // With no record the token is still returned, and its owner gives it back.
    if (!token || m_records.empty()) return token;
    out = std::move(m_records.front());
    m_records.pop_front();
    return token;
}
ProcessingToken ServerRequestQueue::LockProcessing(DWORD ms) {
    const LineUse waiting(Need::Token);
    return Take(ms);
}
ProcessingToken ServerRequestQueue::Take(DWORD ms) {
    assert(!IsHeldHere() && "the thread would wait for itself");
    if (IsHeldHere()) return {};
    const auto carriesToken = [](const MSG& m) {
        return dynamic_cast<const CargoOf<ProcessingToken>*>(m.cargo.get()) != nullptr;
    };
    for (;;) {
        const auto how = m_gate.LockOrMessage(ms, carriesToken);
        if (how == CSyncObject::TimedOut || m_gate.IsClosed()) return {};
        if (how == CSyncObject::Taken) return ProcessingToken(this);
        MSG m;
        if (!PeekMessage(m, carriesToken)) continue;  // dropped meanwhile: the token is on its way back
        ProcessingToken token = m.Take<ProcessingToken>();
        if (!token) continue;
        // The emptied cargo goes; Release posts the message with a new one.
        m.cargo.reset();
        m_postponed.push_back(std::move(m));
        return token;
    }
}
