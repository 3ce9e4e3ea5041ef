/*
 * Carries calls in both directions over one socket. Call registers a Waiting under a fresh number,
 * sends the request and sleeps; a reading thread matches the reply to that number and wakes it.
 * Threads take turns at reading: the one that receives a call lets another read and then serves
 * it, so replies keep arriving while methods run. A failure to read or send leads to Close, which
 * wakes the waiting calls with an empty reply and shuts the channel. m_lock guards m_closed and
 * m_calls, m_reading the receiving side.
 */
#include "platform/com/connection.h"
#include "platform/base/sync.h"
#include "platform/com/calllimit.h"
#include "platform/com/classobjects.h"
#include "platform/com/threads.h"
#include <algorithm>
#include <new>
#include <unistd.h>
#include <utility>

static thread_local DWORD t_limit = INFINITE;
// Limits nest: each object puts back the value it found, and they apply to the calls of its own
// thread only.
CallLimit::CallLimit(DWORD ms) : m_former(std::exchange(t_limit, ms)) {}
CallLimit::~CallLimit() { t_limit = m_former; }

namespace com {
static constexpr std::size_t kMaxMessage = 16 << 20;
static constexpr int kMaxThreads = 64, kSpareThreads = 4;

// Lives on the stack of Call. Other threads find it through m_calls, under m_lock, so its entry
// has to be gone before Call returns.
struct Connection::Waiting {
    CEvent done;
    std::vector<char> reply;
};

static struct {
    std::mutex lock;
    std::vector<std::weak_ptr<Connection>> all;
}& g_open = *new std::remove_reference_t<decltype(g_open)>;

Connection::Connection(int socket, IUnknown* root, DWORD limit)
    : objects(*this, root), m_channel(socket), m_limit(limit) {}

std::shared_ptr<Connection> Connection::Open(int socket, IUnknown* root, DWORD limit) {
    auto c = std::make_shared<Connection>(socket, root, limit);
    if (!c->m_channel.Greet(Method::Fingerprint())) return {};
    {
        std::lock_guard lock(g_open.lock);
        std::erase_if(g_open.all, [](auto& w) { return w.expired(); });
        g_open.all.push_back(c);
    }
    return c->StartThread() ? c : nullptr;
}
void Connection::CloseAll() {
    decltype(g_open.all) all;
    {
        std::lock_guard lock(g_open.lock);
        all.swap(g_open.all);
    }
    for (auto& w : all)
        if (const auto c = w.lock()) c->Close();
}
void Connection::Close() {
    {
        std::lock_guard lock(m_lock);
        m_closed = true;
        for (auto& [id, waiting] : m_calls) waiting->done.SetEvent();
        m_calls.clear();
    }
    m_channel.Shutdown();  // the reading thread finds the end and lets go of the objects
}
bool Connection::IsOpen() {
    std::lock_guard lock(m_lock);
    return !m_closed;
}

// One thread reads. Whoever receives a call hands the reading on before serving it, so a call back never waits.
bool Connection::StartThread() {
    ++m_threads;
    // The thread's shared pointer keeps the connection alive until Work returns, even if the
    // caller of Open drops its own at once.
    const bool ok = Spawn([self = shared_from_this()] { self->Work(); });
    if (!ok) --m_threads;
    return ok;
}
// m_idle counts the threads queued for m_reading. A reader with nobody queued behind it starts
// another thread, up to 64 in all; after serving, a thread queues again only if fewer than 4
// others do.
void Connection::Work() {
    do {
        Message m;
        ++m_idle;
        std::unique_lock reading(m_reading);
        --m_idle;
        if (!ReceiveCall(m)) {
            reading.unlock();
            Close();
            objects.Clear();
            break;
        }
        if (m_idle == 0 && m_threads < kMaxThreads) StartThread();
        reading.unlock();
        Serve(m);
    } while (m_idle < kSpareThreads);
    --m_threads;
}
bool Connection::Receive(Message& m) {
    if (!m_channel.Receive(&m.head, sizeof m.head) || m.head.size > kMaxMessage) return false;
    constexpr std::size_t kFirstPiece = 64 * 1024;
    m.data.clear();
    for (std::size_t have = 0; have < m.head.size; have = m.data.size()) {
        try {  // room grows with what has arrived: the size is only the peer's word
            // For a size of 200000 the buffer is 65536, then 131072, then 200000 bytes long, and
            // is filled each time before it grows.
            m.data.resize(std::min<std::size_t>(m.head.size, std::max(kFirstPiece, 2 * have)));
        } catch (const std::bad_alloc&) {
            return false;
        }
        if (!m_channel.Receive(m.data.data() + have, m.data.size() - have)) return false;
    }
    return true;
}
bool Connection::ReceiveCall(Message& m) {
    // Replies and releases are dealt with here, in order of arrival and still under m_reading;
    // only a call is handed out. An unknown kind ends the connection, because false makes Work
    // close it.
    while (Receive(m)) {
        if (m.head.kind == kCall) return true;
        if (m.head.kind == kReply)
            Answered(m);
        else if (m.head.kind == kRelease) {
            Reader r(m.data, &objects);
            std::uint64_t id = 0;
            std::uint32_t times = 0;
            r.Get(id);
            r.Get(times);
            objects.Released(id, times);
        } else
            return false;
    }
    return false;
}
void Connection::Answered(Message& m) {
    std::lock_guard lock(m_lock);
    const auto at = m_calls.find(m.head.call);
    if (at == m_calls.end()) return;
    at->second->reply = std::move(m.data);
    at->second->done.SetEvent();
    m_calls.erase(at);
}

void Connection::Serve(const Message& m) {
    // The reply begins with room for the head and the result. An exception cuts it back to that
    // length, so the caller gets the code alone, which Call recognises by finding nothing behind
    // it.
    constexpr std::size_t kResultEnd = sizeof(Head) + sizeof(HRESULT);
    Reader r(m.data, &objects);
    Writer w(&objects, kResultEnd);
    std::uint64_t object = 0, id = 0;
    r.Get(object);
    r.Get(id);
    const Method* method = Method::Find(id);
    HRESULT h = RPC_E_INVALID_DATA;
    try {
        const CComPtr<IUnknown> target = objects.Find(object);
        if (r.Ok() && method) h = target ? method->serve(target, r, w) : RPC_E_DISCONNECTED;
        if (w.data.size() > kMaxMessage) throw std::bad_alloc();
    } catch (const std::bad_alloc&) {
        h = E_OUTOFMEMORY;
        w.data.resize(kResultEnd);
    } catch (...) {
        h = RPC_E_FAULT;
        w.data.resize(kResultEnd);
    }
    std::memcpy(w.data.data() + sizeof(Head), &h, sizeof h);
    Send(w, kReply, m.head.call);
}
bool Connection::Send(Writer& w, Kind kind, std::uint32_t call) {
    const Head head{std::uint32_t(w.data.size() - sizeof(Head)), kind, call};
    std::memcpy(w.data.data(), &head, sizeof head);
    if (m_channel.Send(w.data)) return true;
    Close();
    return false;
}
void Connection::SendRelease(std::uint64_t object, std::uint32_t times) {
    Writer w(&objects, sizeof(Head));
    w.Put(object);
    w.Put(times);
    if (IsOpen()) Send(w, kRelease, 0);
}

HRESULT Connection::Call(std::uint64_t object, const Method& method, void** arguments) {
    Writer w(&objects, sizeof(Head));
    w.Put(object);
    w.Put(method.id);
    method.send(w, arguments);
    if (w.data.size() > kMaxMessage) return E_OUTOFMEMORY;
    Waiting waiting;
    std::uint32_t call;
    {
        std::lock_guard lock(m_lock);
        if (m_closed) return RPC_E_DISCONNECTED;
        // Registered before the request is sent, since the reply may be read before Send returns.
        m_calls[call = ++m_nextCall] = &waiting;
    }
    Send(w, kCall, call);  // a failure closes the connection, and that ends the wait
    if (!waiting.done.Lock(std::min(m_limit, t_limit))) {
        std::unique_lock lock(m_lock);
        // Erasing nothing means that a reply or Close came just after the wait ran out; then the
        // call goes on as if woken in time. Otherwise the lock is released first, because Close
        // takes it.
        if (m_calls.erase(call)) {
            lock.unlock();
            if (onTimeout) onTimeout();
            Close();
            return RPC_E_TIMEOUT;
        }
    }
    // Serve's replies hold at least the result code, so an empty one here is the mark of Close.
    if (waiting.reply.empty()) return RPC_E_DISCONNECTED;
    Reader r(waiting.reply, &objects);
    HRESULT h = RPC_E_INVALID_DATA;
    r.Get(h);
    if (FAILED(h) && r.AtEnd()) return h;  // the call never reached the method
    method.back(r, arguments);
    if (r.Ok() && r.AtEnd()) return SUCCEEDED(h) && FAILED(r.outcome) ? r.outcome : h;
    Close();
    return RPC_E_INVALID_DATA;
}

void AcceptClient(int socket) {
    constexpr DWORD kCallbackLimit = 30000;  // a client that takes longer to answer is cut off
    // Opening includes the greeting with the other side, so it runs on a new thread and the caller
    // needn't wait for a slow client.
    if (!Spawn([socket] { Connection::Open(socket, MakeClassObjects(), kCallbackLimit); })) close(socket);
}
}  // namespace com
