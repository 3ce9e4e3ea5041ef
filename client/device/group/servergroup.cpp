/*
 * Wraps one group of an OPC server: it is created or joined by name, and then item, read, write
 * and state calls are passed on to it under a lock that all these groups share. Create has to
 * succeed first; without `m_state` the other calls end in the error for E_FAIL. They go through
 * Call, which fetches the COM interface they need and turns a failed HRESULT into an error code, 0
 * being success. AllSharers counts our groups of one name on one server, so that only the last
 * destructor removes the server's group.
 */
#include "client/device/group/servergroup.h"
#include "client/device/group/groupconnection.h"
#include "platform/base/fairmutex.h"
#include "shared/qorfault/qorerror.h"
#include <map>

namespace {
CFairMutex& TheLock() {
    // Never deleted, so a group that is destroyed while the program exits still finds its lock.
    static auto* one = new CFairMutex;
    return *one;
}

// How many of our groups share a server's group; changed under the lock.
using Sharers = std::map<std::pair<const IOPCServer*, CString>, int>;
Sharers& AllSharers() {
    static auto* all = new Sharers;
    return *all;
}
}  // namespace

QorGroupLock::QorGroupLock() { TheLock().Lock(); }
QorGroupLock::~QorGroupLock() { TheLock().Unlock(); }

// Only a failed HRESULT counts as an error. S_FALSE gives 0, so callers that pass `errors` have to
// look there for items that were refused one by one. `part` is declared after `lock` and is
// therefore released while the lock is still held.
template <class I, class Method>
DWORD ServerGroup::Call(Method method) {
    QorGroupLock lock;
    CComPtr<I> part;
    HRESULT h = m_state ? m_state->QueryInterface(&part) : E_FAIL;
    if (SUCCEEDED(h)) h = method(*part.get());
    return FAILED(h) ? QorError::SetOpcError(h) : 0;
}

DWORD ServerGroup::Create(const CString& name, bool active, DWORD updateRate, OPCHANDLE number, bool& joined) {
    QorGroupLock lock;
    const auto server = CurrentConnection().GetServer();
    const float noDeadband = 0;
    const BOOL isActive = active;
    OPCHANDLE handle = 0;
    joined = false;
    HRESULT h = E_FAIL;
    if (server)
        h = server->AddGroup(name, isActive, updateRate, number, nullptr, &noDeadband, 0, &handle, nullptr, &m_state);
    if (h == OPC_E_DUPLICATENAME && SUCCEEDED(h = server->GetGroupByName(name, &m_state))) {
        joined = true;
        // Only the active state is passed on. A joined group keeps the update rate and the client
        // number it had, and the new state holds for all who share it.
        h = m_state->SetState(nullptr, nullptr, &isActive, nullptr, nullptr, nullptr, nullptr);
    }
    // Also reached when the group was joined but SetState failed. The pointer has to go, since the
    // destructor takes a group with `m_state` for a counted one.
    if (FAILED(h)) {
        m_state.Release();
        return QorError::SetOpcError(h);
    }
    m_server = server;
    m_name = name;
    // A new entry starts at 0, so the first group makes it 1 and a second one 2. The first
    // destructor then leaves 1 and stops there; the next reaches 0 and removes the group.
    ++AllSharers()[{m_server.get(), m_name}];
    return 0;
}
ServerGroup::~ServerGroup() {
    if (!m_state) return;
    QorGroupLock lock;
    if (m_point) m_point->Unadvise(m_cookie);
    m_point.Release();
    const auto sharers = AllSharers().find({m_server.get(), m_name});
    if (--sharers->second) return;
    AllSharers().erase(sharers);
    OPCHANDLE handle = 0;
    // RemoveGroup wants the server's handle, which Create doesn't keep. It is asked for while
    // `m_state` is still there, and our reference is dropped before the removal, which isn't
    // forced.
    const HRESULT h = m_state->GetState(nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, &handle);
    m_state.Release();
    if (SUCCEEDED(h)) m_server->RemoveGroup(handle, false);
}
DWORD ServerGroup::Advise(IOPCDataCallback* sink) {
    return Call<IConnectionPointContainer>([&](IConnectionPointContainer& container) {
        const HRESULT h = container.FindConnectionPoint(IOPCDataCallback::iid, &m_point);
        if (FAILED(h)) return h;
        const HRESULT advised = m_point->Advise(sink, m_cookie);
        if (FAILED(advised)) m_point.Release();
        return advised;
    });
}

DWORD ServerGroup::AddItems(std::span<const OPCITEMDEF> items, std::vector<OPCITEMRESULT>& results, Results& errors) {
    return Call<IOPCItemMgt>([&](IOPCItemMgt& i) { return i.AddItems(items, results, errors); });
}
DWORD ServerGroup::GetItems(std::vector<OPCITEMATTRIBUTES>& all) {
    return Call<IOPCItemMgt>([&](IOPCItemMgt& i) {
        CComPtr<IEnumOPCItemAttributes> enumerator;
        HRESULT h = i.CreateEnumerator(&enumerator);
        // S_OK means that a full batch came, S_FALSE that it was the last one. With 250 items the
        // batches are 100, 100 and 50; with 200 the third is empty and ends the loop.
        while (h == S_OK) {
            std::vector<OPCITEMATTRIBUTES> some;
            h = enumerator->Next(100, some);
            if (some.empty()) break;
            all.insert(all.end(), some.begin(), some.end());
        }
        return h;
    });
}
DWORD ServerGroup::RemoveItems(Handles items, Results& errors) {
    return Call<IOPCItemMgt>([&](IOPCItemMgt& i) { return i.RemoveItems(items, errors); });
}
DWORD ServerGroup::SetItemsActive(Handles items, bool active, Results& errors) {
    return Call<IOPCItemMgt>([&](IOPCItemMgt& i) { return i.SetActiveState(items, active, errors); });
}
DWORD ServerGroup::SetActive(bool active) {
    return Call<IOPCGroupStateMgt>([&](IOPCGroupStateMgt& g) {
        BOOL now = false;
        const BOOL wanted = active;
        const HRESULT h = g.GetState(nullptr, &now, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
        // Compared by truth, since a BOOL may be any number but 0. A group that is already in the
        // wanted state isn't written to.
        if (FAILED(h) || !now == !wanted) return h;
        return g.SetState(nullptr, nullptr, &wanted, nullptr, nullptr, nullptr, nullptr);
    });
}
DWORD ServerGroup::SetUpdateRate(DWORD ms) {
    return Call<IOPCGroupStateMgt>(
        [&](IOPCGroupStateMgt& g) { return g.SetState(&ms, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr); });
}
DWORD ServerGroup::Refresh(OPCDATASOURCE source, DWORD transaction) {
    return Call<IOPCAsyncIO2>([&](IOPCAsyncIO2& io) {
        DWORD cancelId = 0;
        return io.Refresh2(source, transaction, cancelId);
    });
}
DWORD ServerGroup::Read(Handles items, std::vector<OPCITEMSTATE>& states, Results& errors) {
    return Call<IOPCSyncIO>([&](IOPCSyncIO& io) {
        const HRESULT h = io.Read(OPC_DS_DEVICE, items, states, errors);
        // Callers match states and errors to their items by position, so a success with other
        // counts is turned into a failure.
        return SUCCEEDED(h) && (states.size() != items.size() || errors.size() != items.size()) ? E_UNEXPECTED : h;
    });
}
DWORD ServerGroup::RequestRead(Handles items) {
    return Call<IOPCAsyncIO2>([&](IOPCAsyncIO2& io) {
        DWORD cancelId = 0;
        Results errors;
        return io.Read(items, 0, cancelId, errors);
    });
}
DWORD ServerGroup::Write(Handles items, std::span<const VARIANT> values, Results& errors) {
    return Call<IOPCSyncIO>([&](IOPCSyncIO& io) {
        const HRESULT h = io.Write(items, values, errors);
        return SUCCEEDED(h) && errors.size() != items.size() ? E_UNEXPECTED : h;
    });
}
