/*
 * Keeps the state that every kind of server object needs and a process-wide list of shutdown
 * connection points. FinalConstruct enters an object's point in that list, the destructor takes it
 * out, and RequestShutdown notifies those listed at that moment. One mutex guards the list.
 */
#include "platform/opc/serverbase.h"
#include "platform/com/errortext.h"
#include <algorithm>

// The texts are English, whatever the caller's own language is.
static constexpr LCID kLocales[] = {0x409, 0, 0x400, 0x800};  // English, neutral, the user's and the system's default

// Allocated once and never deleted, so a server object destroyed during static destruction still
// finds a live mutex and list.
static struct {
    std::mutex lock;
    std::vector<CComPtr<COPCConnectionPoint<IOPCShutdown>>> all;
}& g_clients = *new std::remove_reference_t<decltype(g_clients)>;

COPCServerBase::~COPCServerBase() {
    std::lock_guard held(g_clients.lock);
    std::erase(g_clients.all, m_shutdown);
}
void COPCServerBase::RequestShutdown() {
    decltype(g_clients.all) all;
    {
        // Copy under the lock, notify without it: a client that releases its server inside the
        // callback runs the destructor, which takes this same non-recursive mutex. The copied
        // pointers keep the points alive meanwhile.
        std::lock_guard held(g_clients.lock);
        all = g_clients.all;
    }
    for (auto& client : all) client->Notify([](auto& sink) { return sink.ShutdownRequest(L"The server is ending."); });
}

HRESULT COPCServerBase::FinalConstruct() {
    if (const HRESULT h = CreateObject(&m_shutdown); FAILED(h)) return h;
    {
        std::lock_guard held(g_clients.lock);
        g_clients.all.push_back(m_shutdown);
    }
    COPCModule* module = COPCModule::Get();
    // If attaching fails, the point is already listed; the destructor removes it.
    return module ? module->Attach(m_kind, m_component) : E_UNEXPECTED;
}

HRESULT COPCServerBase::SetLocaleID(LCID lcid) {
    if (std::find(std::begin(kLocales), std::end(kLocales), lcid) == std::end(kLocales)) return E_INVALIDARG;
    m_lcid = lcid;
    return S_OK;
}
HRESULT COPCServerBase::GetLocaleID(LCID& lcid) {
    lcid = m_lcid;
    return S_OK;
}
HRESULT COPCServerBase::QueryAvailableLocaleIDs(std::vector<LCID>& ids) {
    ids.assign(std::begin(kLocales), std::end(kLocales));
    return S_OK;
}
HRESULT COPCServerBase::GetErrorString(HRESULT error, CString& text) { return GetErrorText(error, text); }

HRESULT COPCServerBase::GetClassID(CLSID& clsid) {
    clsid = m_clsid;
    return S_OK;
}
HRESULT COPCServerBase::FindConnectionPoint(const IID& iid, OutInterface out) {
    return iid == IOPCShutdown::iid ? out = m_shutdown.get() : CONNECT_E_NOCONNECTION;
}
