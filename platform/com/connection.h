// Calls between two processes. Both ends are equal: each calls the other's objects, also during a call.
#pragma once
#include "platform/com/channel.h"
#include "platform/com/objecttable.h"
#include <atomic>
#include <functional>

namespace com {
class Connection : public std::enable_shared_from_this<Connection> {
public:
    /// Takes the socket over. Nothing when the other side isn't ours. `limit`: how long an answer may take.
    static std::shared_ptr<Connection> Open(int socket, IUnknown* root, DWORD limit);
    static void CloseAll();
    Connection(int socket, IUnknown* root, DWORD limit);  // for Open

    HRESULT Call(std::uint64_t object, const Method&, void** arguments);
    void SendRelease(std::uint64_t object, std::uint32_t times);
    void Close();  ///< calls under way end with RPC_E_DISCONNECTED
    bool IsOpen();
    ObjectTable objects;
    std::function<void()> onTimeout;  ///< set before the first call

private:
    enum Kind : std::uint32_t { kCall = 1, kReply, kRelease };
    struct Head {
        std::uint32_t size, kind, call;
    };
    struct Message {
        Head head;
        std::vector<char> data;
    };
    struct Waiting;
    bool StartThread();
    void Work();
    bool ReceiveCall(Message&);
    bool Receive(Message&);
    void Answered(Message&);
    void Serve(const Message&);
    bool Send(Writer&, Kind, std::uint32_t call);

    Channel m_channel;
    const DWORD m_limit;
    std::mutex m_lock, m_reading;
    bool m_closed = false;
    std::unordered_map<std::uint32_t, Waiting*> m_calls;
    std::uint32_t m_nextCall = 0;
    std::atomic<int> m_idle = 0, m_threads = 0;
};
/// Serves whoever is at the socket's other end, from a thread of its own.
void AcceptClient(int socket);
}  // namespace com
