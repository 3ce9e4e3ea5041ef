#include "client/device/delivery/requestqueue.h"
#include "platform/base/queue.h"

ProcessingToken& ProcessingToken::operator=(ProcessingToken&& o) noexcept {
    if (this != &o) {
        Release();
        m_queue = std::exchange(o.m_queue, nullptr);
    }
    return *this;
}
void ProcessingToken::Release() {
    ServerRequestQueue* queue = std::exchange(m_queue, nullptr);
    if (!queue) return;
    if (MSG m = std::exchange(queue->m_postponed, {}); m.message)
        PostMessage(m.hwnd, m.message, m.wParam, m.lParam, MakeCargo(ProcessingToken(queue)));
    else
        queue->m_gate.Open();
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
bool ServerRequestQueue::Gate::TryTake() { return m_closed || std::exchange(m_free, false); }

void ServerRequestQueue::Close() { m_gate.Close(); }

void ServerRequestQueue::Push(std::unique_ptr<ServerData> record) {
    std::lock_guard lock(m_lock);
    m_records.push_back(std::move(record));
}
ProcessingToken ServerRequestQueue::PopFront(std::unique_ptr<ServerData>& out) {
    ProcessingToken token = LockProcessing();
    std::lock_guard lock(m_lock);
    if (!token || m_records.empty()) return token;
    out = std::move(m_records.front());
    m_records.pop_front();
    return token;
}
ProcessingToken ServerRequestQueue::LockProcessing(DWORD ms) {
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
        m.cargo.reset();
        m_postponed = std::move(m);
        return token;
    }
}
