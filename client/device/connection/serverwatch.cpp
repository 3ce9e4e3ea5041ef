/*
 * Polls the server on a thread of its own and publishes what it finds in two flags that outlive
 * the watch. While the server answers, its items for the line are read too. When it doesn't, the
 * thread sets the flag, tells the guard and the main window, and ends.
 */
#include "client/device/connection/serverwatch.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/lineflag.h"
#include "client/device/connection/session.h"
#include "platform/com/calllimit.h"
#include "platform/com/results.h"
#include <optional>

static std::atomic<bool> g_isGone = false, g_isShared = false;
bool IsServerGone() { return g_isGone; }
bool IsLineShared() { return g_isShared; }

// The thread starts in the initializer list and uses the other members at once, so m_thread must
// stay the last one declared.
ServerWatch::ServerWatch(CComPtr<IOPCServer> server, CString portBranch)
    : m_server(std::move(server)), m_portBranch(std::move(portBranch)), m_thread([this] { Run(); }) {}
ServerWatch::~ServerWatch() {
    m_stop.SetEvent();
    m_ended.Lock();
    m_thread.join();
    // Only after the join, or the thread could set it again.
    g_isGone = false;
}

void ServerWatch::Run() {
    constexpr DWORD kEveryMs = 500;
    std::optional<LineFlag> other, silence;
    g_isShared = false;
    for (bool isEnding = false; !isEnding;) {
        // A stop still gets one last round, so that IsLineShared keeps the state at the end. If
        // the server fails in that round, it isn't reported as gone.
        isEnding = m_stop.Lock(kEveryMs);
        const CallLimit limit(longestAnswer);
        OPCSERVERSTATUS status;
        const HRESULT h = m_server->GetStatus(status);
        // Only these two codes count as gone; after any other result the line's items are still
        // read.
        if (h != RPC_E_DISCONNECTED && h != RPC_E_TIMEOUT) {
            if (!other) other.emplace(m_server, m_portBranch + L"wHearsOtherMaster");
            if (!silence) silence.emplace(m_server, m_portBranch + L"wIsSilent");
            g_isShared = other->IsOn();
            if (silence->IsOn()) CurrentGuard()->NoteSilence();
            continue;
        }
        if (isEnding) break;
        g_isGone = true;
        CurrentGuard()->NoteSilence();
        PostMessage(Session().mainFrame, WM_DEVICE_STATUS_CHANGED);
        break;
    }
    m_ended.SetEvent();
}
