/*
 * Serves a table of item values through the OPC interfaces, so that client groups can add, read,
 * write and subscribe without a real server. AddGroup makes a FakeGroup, AddItems gives each
 * accepted id a handle, and later calls go from handle to id to the entry in m_device. Groups use
 * the server's lock, table, logs and handle counter, so m_lock guards their items too. Reports
 * copy what they need under that lock and call the sinks after releasing it.
 */
#include "tests/client/fakeserver.h"
#include "platform/base/time.h"
#include <algorithm>
#include <thread>

namespace {
/// Fields that only a request has.
bool IsWriteOnly(const CString& itemId) { return itemId.find(L".p_") != itemId.npos; }

// Keeps the sinks of one group under a mutex of its own, apart from the server's lock.
class Point : public ComObject, public IConnectionPoint {
public:
    HRESULT Advise(IUnknown* sink, DWORD& cookie) override {
        std::lock_guard lock(m_lock);
        CComPtr<IOPCDataCallback> callback;
        sink->QueryInterface(&callback);
        // Cookies count up from 1 and aren't given out again after Unadvise.
        m_sinks[cookie = ++m_last] = callback;
        return S_OK;
    }
    HRESULT Unadvise(DWORD cookie) override {
        std::lock_guard lock(m_lock);
        return m_sinks.erase(cookie) ? S_OK : CONNECT_E_NOCONNECTION;
    }
    // Hands out a copy, so a sink may call Advise or Unadvise while it is being called without
    // blocking on m_lock or upsetting the loop over the sinks.
    std::map<DWORD, CComPtr<IOPCDataCallback>> GetSinks() {
        std::lock_guard lock(m_lock);
        return m_sinks;
    }

private:
    std::mutex m_lock;
    std::map<DWORD, CComPtr<IOPCDataCallback>> m_sinks;
    DWORD m_last = 0;
};
class Enumerator : public ComObject, public IEnumOPCItemAttributes {
public:
    explicit Enumerator(std::vector<OPCITEMATTRIBUTES> items) : m_items(std::move(items)) {}
    HRESULT Next(DWORD count, std::vector<OPCITEMATTRIBUTES>& out) override {
        // Appends to out and counts down what is still wanted. With three items and count 2, the
        // first call gives two and S_OK; the second gives one, leaves count at 1 and returns
        // S_FALSE.
        for (; count && m_at < m_items.size(); --count) out.push_back(m_items[m_at++]);
        return count ? S_FALSE : S_OK;
    }

private:
    std::vector<OPCITEMATTRIBUTES> m_items;
    std::size_t m_at = 0;
};
}  // namespace

// One group of the client. The server holds it by counted pointer while the group points back with
// a plain one, so the two don't keep each other alive. Methods take the server's lock themselves;
// it isn't recursive, so none of them may be called with it held.
class FakeGroup : public ComObject,
                  public IOPCGroupStateMgt,
                  public IOPCItemMgt,
                  public IOPCSyncIO,
                  public IOPCAsyncIO2,
                  public IConnectionPointContainer {
public:
    using IOPCAsyncIO2::Write;  // as it is
    FakeGroup(FakeServer* server, CString name, bool isActive, OPCHANDLE client, OPCHANDLE handle)
        : server(server), name(std::move(name)), active(isActive), hClient(client), hServer(handle) {
        CreateObject(&point);
    }
    FakeServer* const server;  // it owns the group
    const CString name;
    BOOL active;
    const OPCHANDLE hClient, hServer;
    std::map<OPCHANDLE, OPCITEMATTRIBUTES> items;
    CComPtr<Point> point;

    // Fills in the active flag and the server handle only; other outputs stay as the caller left
    // them.
    HRESULT GetState(DWORD*, BOOL* isActive, CString*, LONG*, float*, LCID*, OPCHANDLE*, OPCHANDLE* handle) override {
        std::lock_guard lock(server->m_lock);
        if (isActive) *isActive = active;
        if (handle) *handle = hServer;
        return S_OK;
    }
    HRESULT SetState(const DWORD*, DWORD*, const BOOL* isActive, const LONG*, const float*, const LCID*,
                     const OPCHANDLE*) override {
        std::lock_guard lock(server->m_lock);
        // A null pointer means that the state stays as it is.
        if (isActive) active = *isActive;
        return S_OK;
    }
    HRESULT AddItems(std::span<const OPCITEMDEF> defs, std::vector<OPCITEMRESULT>& results,
                     std::vector<HRESULT>& errors) override {
        std::lock_guard lock(server->m_lock);
        for (auto& def : defs) {
            const auto& refused = server->m_refused;
            if (std::find(refused.begin(), refused.end(), def.szItemID) != refused.end()) {
                // The empty result keeps results and errors in step with defs, so index i means
                // the same item in all three.
                results.emplace_back();
                errors.push_back(OPC_E_UNKNOWNITEMID);
                continue;
            }
            // Items and groups draw from the same counter, so a handle is unique across the whole
            // server.
            const OPCHANDLE handle = server->m_nextHandle++;
            // Looking up an id that no test has set creates it with the value 0. Only ids given to
            // Refuse are therefore unknown to this server.
            const VARTYPE type = server->m_device[def.szItemID].value.vt;
            const DWORD rights = IsWriteOnly(def.szItemID) ? OPC_WRITEABLE : OPC_READABLE | OPC_WRITEABLE;
            items[handle] = {L"", def.szItemID, def.bActive, def.hClient, handle, rights, VT_EMPTY, type};
            results.push_back({handle, type, rights});
            errors.push_back(S_OK);
        }
        // One refusal among three items gives 2 against 3, hence S_FALSE: the call worked, but the
        // caller has to look at errors.
        return std::count(errors.begin(), errors.end(), S_OK) == std::ptrdiff_t(errors.size()) ? S_OK : S_FALSE;
    }
    HRESULT RemoveItems(std::span<const OPCHANDLE> handles, std::vector<HRESULT>& errors) override {
        std::lock_guard lock(server->m_lock);
        // An unknown handle shows up in errors only; the call itself still succeeds.
        for (OPCHANDLE h : handles) errors.push_back(items.erase(h) ? S_OK : OPC_E_INVALIDHANDLE);
        return S_OK;
    }
    HRESULT SetActiveState(std::span<const OPCHANDLE> handles, BOOL on, std::vector<HRESULT>& errors) override {
        std::lock_guard lock(server->m_lock);
        for (OPCHANDLE h : handles) {
            errors.push_back(items.count(h) ? S_OK : OPC_E_INVALIDHANDLE);
            // The check comes first because operator[] would add an empty item for an unknown
            // handle.
            if (items.count(h)) items[h].bActive = on;
        }
        return S_OK;
    }
    HRESULT CreateEnumerator(OutInterface out) override {
        std::vector<OPCITEMATTRIBUTES> all;
        std::lock_guard lock(server->m_lock);
        // The enumerator gets a copy of the items, so later changes to the group don't reach it.
        for (auto& item : items) all.push_back(item.second);
        CComPtr<Enumerator> enumerator;
        CreateObject(&enumerator, all);
        return out = enumerator.get();
    }
    HRESULT Read(OPCDATASOURCE, std::span<const OPCHANDLE> handles, std::vector<OPCITEMSTATE>& states,
                 std::vector<HRESULT>& errors) override {
        // Runs before the lock is taken, so the hook can call Set or other server methods without
        // a deadlock, and this read already sees what it changed.
        if (server->duringRead) server->duringRead();
        std::lock_guard lock(server->m_lock);
        // A failed call leaves the outputs alone and isn't logged in m_reads.
        if (FAILED(server->callResult)) return server->callResult;
        states.clear();
        errors.clear();
        auto& read = server->m_reads.emplace_back();
        for (OPCHANDLE h : handles) {
            const auto& value = server->m_device[items[h].szItemID];
            // A write-only field fails on its own with quality 0 and OPC_E_BADRIGHTS, while the
            // others in the same call are read normally.
            const bool isRefused = IsWriteOnly(items[h].szItemID);
            states.push_back({items[h].hClient, CoFileTimeNow(), isRefused ? WORD(0) : value.quality, value.value});
            errors.push_back(isRefused ? OPC_E_BADRIGHTS : value.readResult);
            read.push_back(items[h].szItemID);
        }
        return S_OK;
    }
    HRESULT Write(std::span<const OPCHANDLE> handles, std::span<const VARIANT> values,
                  std::vector<HRESULT>& errors) override {
        // Also outside the lock. What the hook sets is in the table before this write, which then
        // replaces it for the items it stores.
        if (server->beforeWrite) server->beforeWrite();
        std::lock_guard lock(server->m_lock);
        if (FAILED(server->callResult)) return server->callResult;
        auto& write = server->m_writes.emplace_back();
        for (std::size_t i = 0; i < handles.size(); ++i) {
            auto& value = server->m_device[items[handles[i]].szItemID];
            // The result is reported before it moves on to the next one. After SetResults(id,
            // S_OK, E_FAIL, S_OK) the first write gets E_FAIL and leaves the value alone; the
            // second gets S_OK and stores.
            errors.push_back(value.writeResult);
            // Logged even when the item's write fails, so TakeWrites shows what the client sent,
            // not what the device took.
            write[items[handles[i]].szItemID] = values[i];
            if (value.writeResult == S_OK) value.value = values[i];
            value.writeResult = value.nextWriteResult.value_or(value.writeResult);
        }
        return S_OK;
    }
    // The asynchronous read: OnReadComplete has already run when this returns, so a caller must be
    // ready for it before calling. Errors of single items come through the callback, and the call
    // isn't logged in m_reads.
    HRESULT Read(std::span<const OPCHANDLE> handles, DWORD transaction, DWORD&, std::vector<HRESULT>& errors) override {
        errors.assign(handles.size(), S_OK);
        Report(std::vector<OPCHANDLE>(handles.begin(), handles.end()), transaction, true);
        return S_OK;
    }
    HRESULT Refresh2(OPCDATASOURCE, DWORD transaction, DWORD&) override {
        // An inactive group refuses, and the attempt isn't counted in refreshes.
        if (!active) return E_FAIL;
        ++server->refreshes;
        Report(ActiveItems(), transaction, false);
        return S_OK;
    }
    HRESULT FindConnectionPoint(const IID&, OutInterface out) override { return out = point.get(); }

    // An item counts only if both it and its group are active.
    std::vector<OPCHANDLE> ActiveItems() {
        std::lock_guard lock(server->m_lock);
        std::vector<OPCHANDLE> handles;
        for (auto& item : items)
            if (active && item.second.bActive) handles.push_back(item.first);
        return handles;
    }
    /// Calls the sinks on a thread of its own, as the component layer does.
    void Report(const std::vector<OPCHANDLE>& handles, DWORD transaction, bool isRead) {
        // Sinks may come back to the server from the new thread while this one waits in join, so
        // m_lock must be free by then. Hence the copies.
        std::vector<OPCHANDLE> clients;
        std::vector<VARIANT> values;
        std::vector<WORD> qualities;
        std::vector<FILETIME> stamps;
        std::vector<HRESULT> errors;
        {
            std::lock_guard lock(server->m_lock);
            for (OPCHANDLE h : handles) {
                const auto& value = server->m_device[items[h].szItemID];
                clients.push_back(items[h].hClient);
                values.push_back(value.value);
                qualities.push_back(value.quality);
                stamps.push_back(CoFileTimeNow());
                errors.push_back(value.readResult);
            }
        }
        // Without items there is no callback at all, not an empty one.
        if (clients.empty()) return;
        // Capturing by reference works because join ends the thread before the locals go. A caller
        // must not hold a lock that a sink needs.
        std::thread([&] {
            for (auto& [cookie, sink] : point->GetSinks())
                if (isRead)
                    sink->OnReadComplete(transaction, hClient, S_OK, S_OK, clients, values, qualities, stamps, errors);
                else
                    sink->OnDataChange(transaction, hClient, S_OK, S_OK, clients, values, qualities, stamps, errors);
        }).join();
    }
};

// Constructor and destructor are defined here, where FakeGroup is complete, since m_groups has to
// release its groups.
FakeServer::FakeServer() = default;
FakeServer::~FakeServer() = default;
// Leaves the item's read and write results as SetResults put them.
void FakeServer::Set(const CString& id, VARIANT value, WORD quality) {
    std::lock_guard lock(m_lock);
    m_device[id].value = std::move(value);
    m_device[id].quality = quality;
}
// Leaving out nextWrite clears an earlier one, so the write result then stays the same for all
// writes.
void FakeServer::SetResults(const CString& id, HRESULT read, HRESULT write, std::optional<HRESULT> nextWrite) {
    std::lock_guard lock(m_lock);
    m_device[id].readResult = read;
    m_device[id].writeResult = write;
    m_device[id].nextWriteResult = nextWrite;
}
// Affects later AddItems calls; items already in a group stay.
void FakeServer::Refuse(const CString& id) {
    std::lock_guard lock(m_lock);
    m_refused.push_back(id);
}
VARIANT FakeServer::Get(const CString& id) {
    std::lock_guard lock(m_lock);
    return m_device[id].value;
}
void FakeServer::Publish() {
    std::vector<CComPtr<FakeGroup>> groups;
    {
        std::lock_guard lock(m_lock);
        // The copied pointers keep the groups alive, and the lock is released because ActiveItems
        // and Report take it again.
        groups = m_groups;
    }
    for (auto& group : groups) group->Report(group->ActiveItems(), 0, false);
}
std::vector<FakeServer::Written> FakeServer::TakeWrites() {
    std::lock_guard lock(m_lock);
    // Taking empties the log, so the next call returns only what was written since.
    return std::exchange(m_writes, {});
}
std::vector<std::vector<CString>> FakeServer::TakeReads() {
    std::lock_guard lock(m_lock);
    return std::exchange(m_reads, {});
}
std::vector<CString> FakeServer::GetGroups() {
    std::lock_guard lock(m_lock);
    std::vector<CString> names;
    for (auto& group : m_groups) names.push_back(group->name);
    return names;
}
std::vector<CString> FakeServer::GetActiveItems(const CString& name) {
    std::lock_guard lock(m_lock);
    std::vector<CString> ids;
    for (auto& group : m_groups)
        for (auto& item : group->items)
            if (group->name == name && group->active && item.second.bActive) ids.push_back(item.second.szItemID);
    return ids;
}

HRESULT FakeServer::AddGroup(const CString& name, BOOL active, DWORD, OPCHANDLE hClient, const LONG*, const float*,
                             LCID, OPCHANDLE* hServer, DWORD*, OutInterface out) {
    CComPtr<FakeGroup> group;
    {
        std::lock_guard lock(m_lock);
        // The search and the insertion share one lock, so two threads can't both add the same
        // name.
        for (auto& there : m_groups)
            if (there->name == name) return OPC_E_DUPLICATENAME;
        CreateObject(&group, this, name, active != 0, hClient, m_nextHandle++);
        m_groups.push_back(group);
    }
    if (hServer) *hServer = group->hServer;
    return out = static_cast<IOPCGroupStateMgt*>(group.get());
}
HRESULT FakeServer::GetGroupByName(const CString& name, OutInterface out) {
    std::lock_guard lock(m_lock);
    for (auto& there : m_groups)
        if (there->name == name) return out = static_cast<IOPCGroupStateMgt*>(there.get());
    return E_INVALIDARG;
}
HRESULT FakeServer::RemoveGroup(OPCHANDLE handle, BOOL) {
    std::lock_guard lock(m_lock);
    // The group leaves the list and is no longer published, but the object lives on while a client
    // holds a pointer to it.
    return std::erase_if(m_groups, [&](auto& g) { return g->hServer == handle; }) ? S_OK : E_FAIL;
}
HRESULT FakeServer::GetErrorString(HRESULT, LCID, CString& text) {
    text = L"the server's text";
    return S_OK;
}
