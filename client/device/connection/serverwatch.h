// Notices a server that has gone or stands still, and a transmitter that owes it an answer: one that has nothing to
// report looks just the same.
#pragma once
#include "platform/base/sync.h"
#include "platform/com/opc.h"
#include <atomic>
#include <thread>

/// Asks for the server's status while it lives. Without an answer all calls to it end, and every group hears of a
/// failure of communication.
class ServerWatch {
public:
    ServerWatch(CComPtr<IOPCServer>, CString portBranch);  ///< of the server's items for its port
    ~ServerWatch();
    /// The status needs no transmitter, so this is far shorter than a call to the line may take.
    static inline std::atomic<DWORD> longestAnswer = 15000;  // ms

private:
    void Run();
    const CComPtr<IOPCServer> m_server;
    const CString m_portBranch;
    CEvent m_stop, m_ended;
    std::thread m_thread;
};

bool IsServerGone();  ///< until the connection has ended
bool IsLineShared();  ///< another master asks on it; after the end, what it was like then
