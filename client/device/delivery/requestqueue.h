// What the server reported, on its way to the screens, and the token that lets one batch through at a time.
#pragma once
#include "platform/base/message.h"
#include "platform/base/sync.h"
#include "platform/com/opctypes.h"
#include <atomic>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

class ServerRequestQueue;

/// Whoever holds it may hand new values to a window, or stop a window from receiving them. It travels in messages
/// (`MSG::Take`) and gives itself back when it dies.
class ProcessingToken {
public:
    ProcessingToken() = default;
    ProcessingToken(ProcessingToken&& o) noexcept { *this = std::move(o); }
    ProcessingToken& operator=(ProcessingToken&&) noexcept;
    ~ProcessingToken() { Release(); }
    void Release();
    void Post(HWND, UINT message, WPARAM, LPARAM);  ///< it goes with the message
    explicit operator bool() const { return m_queue != nullptr; }

private:
    friend class ServerRequestQueue;
    explicit ProcessingToken(ServerRequestQueue*);
    ServerRequestQueue* m_queue = nullptr;
};

inline constexpr OPCHANDLE kAllSubscribed = 0;  ///< in place of one item's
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
    /// free: it is taken out, and the message is posted again as soon as the token is given back. A poll under way ends
    /// after its step. Taking it twice is a fault of the caller: empty, and an assertion.
    ProcessingToken LockProcessing(DWORD ms = INFINITE);
    ProcessingToken Take(DWORD ms = INFINITE);  ///< the same for the workers, who cut nobody short
    bool IsHeldHere() const { return m_holder == std::this_thread::get_id(); }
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
    std::atomic<std::thread::id> m_holder;  // nobody while it is free or in a message
    std::deque<MSG> m_postponed;            // the messages that lent the token; only its holder touches them
    std::mutex m_lock;
    std::deque<std::unique_ptr<ServerData>> m_records;
};
