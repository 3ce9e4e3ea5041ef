/*
 * Leads from a class id to a live class object and runs a call on it. WithClassObject asks Reach
 * for a connection; Reach lets another thread run Connect, which reuses an open link, joins this
 * process to itself, or reaches a server program and starts it if need be. Links are shared
 * through g_servers under its lock. CoUninitialize closes them and then waits for the threads.
 */
#include "platform/com/activation.h"
#include "platform/base/registry.h"
#include "platform/base/sync.h"
#include "platform/com/classobjects.h"
#include "platform/com/connection.h"
#include "platform/com/launch.h"
#include "platform/com/localserver.h"
#include "platform/com/place.h"
#include "platform/com/shipped.h"
#include "platform/com/threads.h"
#include <chrono>
#include <sys/socket.h>
#include <unistd.h>

// Allocated and not deleted, so that threads still running while the process exits don't meet a
// destroyed mutex or map. g_servers is made the same way.
static struct {
    std::mutex lock;
    std::map<CString, ShippedServer> byProgId;
}& g_shipped = *new std::remove_reference_t<decltype(g_shipped)>;

void AddShippedServer(const ShippedServer& server) {
    std::lock_guard lock(g_shipped.lock);
    g_shipped.byProgId[server.progId] = server;
}
template <class Key>
static std::optional<ShippedServer> FindShipped(Key ShippedServer::*key, const Key& wanted) {
    // The result is a copy, so it stays valid after the lock is released, even if AddShippedServer
    // replaces the entry.
    std::lock_guard lock(g_shipped.lock);
    for (const auto& [progId, server] : g_shipped.byProgId)
        if (server.*key == wanted) return server;
    return {};
}

HRESULT CLSIDFromProgID(const CString& progId, CLSID* out) {
    // The registry goes before the shipped list. On failure `out` isn't written.
    const auto text = CRegKey(L"HKEY_CLASSES_ROOT\\" + progId + L"\\CLSID").GetText(L"");
    const auto shipped = FindShipped(&ShippedServer::progId, progId);
    if (!text && !shipped) return CO_E_CLASSSTRING;
    *out = text ? GUID::Parse(ToUtf8(*text)) : shipped->clsid;
    return S_OK;
}

namespace com {
static constexpr DWORD kAnswerLimit = 300000;          // longer than the longest exchange with a transmitter
// Just under the 10 seconds that Channel::Greet waits for an answer, so a greeting refused at once
// isn't taken for silence.
static constexpr std::chrono::seconds kHangUpTime{9};  // a greeting that fails later has met with silence

static struct {
    std::mutex lock;
    std::map<GUID, std::shared_ptr<Connection>> links;  // by server program; this process's own under the empty id
}& g_servers = *new std::remove_reference_t<decltype(g_servers)>;

/// Both ends in this process: the same road as between two.
static int ConnectHere() {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends)) return -1;
    AcceptClient(ends[1]);
    return ends[0];
}
static HRESULT ConnectTo(const GUID& application, const CString& program, int& socket, std::function<void()>& kill) {
    const Place place(application);
    if (!place) return E_ACCESSDENIED;
    // A running server is tried first. Only without one is a listening socket made and handed to a
    // new program.
    socket = place.Connect();
    if (socket >= 0) return S_OK;
    const int listening = place.Listen();
    if (listening < 0) return CO_E_SERVER_EXEC_FAILURE;
    kill = Launch(program, listening);
    if (kill) socket = place.Connect();
    // Closes this process's own descriptor whether or not the launch worked. After a failed launch
    // `socket` is still negative.
    close(listening);
    return socket < 0 ? CO_E_SERVER_EXEC_FAILURE : S_OK;
}
static HRESULT Connect(const CLSID& clsid, std::shared_ptr<Connection>& link) {
    const bool here = IsOfferedHere(clsid);
    const CString key = ClassKey(clsid);
    const auto application = CRegKey(key).GetText(L"AppID");
    const auto program = CRegKey(key + L"\\LocalServer32").GetText(L"");
    // A registry entry counts when it has both the AppID and the program; with one of them missing
    // the shipped list decides.
    const auto server = application && program ? ShippedServer{{}, clsid, GUID::Parse(ToUtf8(*application)), *program}
                                               : FindShipped(&ShippedServer::clsid, clsid);
    if (!here && !server) return REGDB_E_CLASSNOTREG;
    const GUID id = here ? GUID() : server->appId;

    // Held during launch and greeting too, so that two threads asking for one server don't start
    // it twice. Requests for other servers wait as well.
    std::lock_guard lock(g_servers.lock);
    // A reference into the map: assigning to `known` below replaces a closed link for later
    // callers as well.
    std::shared_ptr<Connection>& known = g_servers.links[id];
    if (!known || !known->IsOpen()) {
        int socket = -1;
        std::function<void()> kill;
        if (here)
            socket = ConnectHere();
        else if (const HRESULT h = ConnectTo(id, server->program, socket, kill); FAILED(h))
            return h;
        const auto begun = std::chrono::steady_clock::now();
        known = socket < 0 ? nullptr : Connection::Open(socket, nullptr, kAnswerLimit);
        // `kill` is empty unless this call started the program, so a timeout doesn't end a server
        // found running.
        if (known) known->onTimeout = kill;
        // Another client's, which stands still: it isn't ours to end, and a second one couldn't have its port.
        if (!known && !kill && std::chrono::steady_clock::now() - begun > kHangUpTime) return RPC_E_TIMEOUT;
    }
    link = known;
    return link ? S_OK : CO_E_SERVER_EXEC_FAILURE;
}

static HRESULT Reach(const CLSID& clsid, std::shared_ptr<Connection>& link) {
    // This answer stands when no thread could be started. Otherwise `connect` overwrites it before
    // it sets the event.
    HRESULT h = E_OUTOFMEMORY;
    CEvent done;
    const auto connect = [&] {
        h = Connect(clsid, link);
        done.SetEvent();
    };
    // The thread uses `h`, `link` and `done` by reference, so this function mustn't return before
    // the event is set.
    if (Spawn(connect)) done.Lock();  // a program may take its time to start: the caller goes on serving messages
    return h;
}

/// Runs `f` with the class object. A server that is just ending is replaced by a new one.
template <class F>
static HRESULT WithClassObject(const CLSID& clsid, F f) {
    // Makes up to three attempts, so `f` may run more than once and must bear repeating. A failed
    // start, a stopping server and a lost connection lead to another attempt; any other result is
    // final.
    HRESULT h = S_OK;
    for (int attempt = 0; attempt < 3; ++attempt) {
        std::shared_ptr<Connection> link;
        h = Reach(clsid, link);
        if (h == CO_E_SERVER_EXEC_FAILURE) continue;
        if (FAILED(h)) return h;
        CComPtr<IClassObjects> root;
        CComPtr<IClassFactory> factory;
        link->objects.Import(ObjectTable::kRoot, kInterfaces.bit(IClassObjects::iid))->QueryInterface(&root);
        h = root->GetClassObject(clsid, &factory);
        if (SUCCEEDED(h)) h = f(*factory.get());
        // Closing the link makes the next Connect open a new one instead of handing out the same
        // stopping server.
        if (h == CO_E_SERVER_STOPPING)
            link->Close();
        else if (h != RPC_E_DISCONNECTED)
            return h;
    }
    return h;
}
}  // namespace com

HRESULT CoGetClassObject(const CLSID& clsid, OutInterface out) {
    return com::WithClassObject(clsid, [&](IClassFactory& factory) { return out = &factory; });
}
HRESULT CoCreateInstance(const CLSID& clsid, OutInterface out) {
    return com::WithClassObject(clsid, [&](IClassFactory& factory) { return factory.CreateInstance(nullptr, out); });
}
void CoUninitialize() {
    com::Connection::CloseAll();
    {
        // The lock is released before the wait below, because a thread still in Connect may need
        // it to finish.
        std::lock_guard lock(com::g_servers.lock);
        com::g_servers.links.clear();
    }
    com::WaitForThreads(5000);
}
