// What the server reported, on its way to the screens, and the token that lets one batch through at a time.
#pragma once
#include "platform/base/sync.h"
#include "platform/base/message.h"
#include "platform/com/opctypes.h"
#include <atomic>
#include <deque>
#include <memory>
#include <mutex>
#include <vector>

class ServerRequestQueue;

/// Whoever holds it may hand new values to a window, or stop a window from receiving them. It travels in messages
/// (`On(m, this).Message(WM_DATA_ARRIVED, &View::OnDataArrived)` with a third parameter of this type) and gives itself
/// back when it dies.
class ProcessingToken {
public:
    ProcessingToken() = default;
    ProcessingToken(ProcessingToken&& o) noexcept : m_queue(std::exchange(o.m_queue, nullptr)) {}
    ProcessingToken& operator=(ProcessingToken&&) noexcept;
    ~ProcessingToken() { Release(); }
    void Release();
    explicit operator bool() const { return m_queue != nullptr; }

private:
    friend class ServerRequestQueue;
    explicit ProcessingToken(ServerRequestQueue* queue) : m_queue(queue) {}
    ServerRequestQueue* m_queue = nullptr;
};

/// One call of the server's, copied.
struct ServerData {
    struct Item {
        OPCHANDLE clientHandle;
        VARIANT value;
        WORD quality;
        FILETIME timeStamp;
        HRESULT error;
    };
    bool isRead = false;  ///< the answer to an asynchronous read, else a data change
    int group = 0;        ///< number of the group whose sink was called
    HWND window;
    std::vector<Item> items;
};

class ServerRequestQueue {
public:
    void Push(std::unique_ptr<ServerData>);
    /// The token first, then the oldest record, if there is one.
    ProcessingToken PopFront(std::unique_ptr<ServerData>& out);
    /// Empty when the time is over or the queue closed. A token that waits in a message of the calling thread counts as
    /// free: it is taken out, and the message is posted again as soon as the token is given back.
    ProcessingToken LockProcessing(DWORD ms = INFINITE);
    /// For good: nobody gets the token any more, whoever waits for it goes on without.
    void Close();

private:
    friend class ProcessingToken;
    class Gate : public CSyncObject {
    public:
        void Open();
        void Close();
        bool IsClosed() const { return m_closed; }

    private:
        bool TryTake() override;
        bool m_free = true;
        std::atomic<bool> m_closed = false;
    };
    Gate m_gate;
    MSG m_postponed;  // the message that lent the token; only the token's holder touches it
    std::mutex m_lock;
    std::deque<std::unique_ptr<ServerData>> m_records;
};
