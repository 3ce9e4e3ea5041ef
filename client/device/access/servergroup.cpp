/*
 * Makes the client's calls to the OPC server for its groups, one call at a time under a
 * process-wide lock. Call() fetches the interface needed from the group's state object and records
 * a failure; ending a group, switching it off and reading the cache do without the lock. Reads and
 * writes first ask the guard whether the same transmitter is still there, and report losses back
 * to it. Groups of one name share the server's group, which the last to leave removes. Retired
 * groups are deleted by whoever holds the lock.
 */
#include "client/device/access/servergroup.h"
#include "client/device/access/busy.h"
#include "client/device/access/itemanswer.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/delivery/logfeed.h"
#include "platform/base/fairmutex.h"
#include "platform/base/time.h"
#include "platform/com/recentanswers.h"
#include "shared/qorfault/qorerror.h"
#include <algorithm>
#include <set>

namespace {
CFairMutex& TheLock() {
    static auto* one = new CFairMutex;
    return *one;
}
std::atomic<int> g_lockers = 0;  // that have the lock or wait for it
thread_local int t_depth = 0;
int g_pauses = 0;  // under the lock

/// Our groups, by the server's group that they may share. Changed under QorGroupLock.
class Sharers {
public:
    using Key = std::pair<const IOPCServer*, CString>;
    void Join(const Key& key) {
        std::lock_guard lock(m_lock);
        m_groups.insert(key);
    }
    bool Leave(const Key& key) {  ///< true: it was the last
        std::lock_guard lock(m_lock);
        // Erased through an iterator, since erasing by key would drop the entries of all sharers.
        // With two groups under one key the first to leave gets false, the second true.
        m_groups.erase(m_groups.find(key));
        return !m_groups.contains(key);
    }
    bool IsAlone(const Key& key) {
        std::lock_guard lock(m_lock);
        return m_groups.count(key) == 1;
    }

private:
    std::mutex m_lock;
    std::multiset<Key> m_groups;
}& g_sharers = *new Sharers;
std::set<ServerGroup*>& Advised() {  // under the lock too
    static auto* all = new std::set<ServerGroup*>;
    return *all;
}

/// Groups without an owner. Whoever has the lock deletes them before he gives it back.
class Retired {
public:
    void Add(std::unique_ptr<ServerGroup> group) {
        std::lock_guard lock(m_lock);
        m_groups.push_back(std::move(group));
    }
    void Delete() {  ///< under QorGroupLock
        // Declared before the lock and so destroyed after it: the groups' destructors call the
        // server, and Add() needn't wait for that.
        std::vector<std::unique_ptr<ServerGroup>> groups;
        std::lock_guard lock(m_lock);
        groups.swap(m_groups);
    }
    bool AreThere() {
        std::lock_guard lock(m_lock);
        return !m_groups.empty();
    }

private:
    std::mutex m_lock;
    std::vector<std::unique_ptr<ServerGroup>> m_groups;
}& g_retired = *new Retired;

bool IsUnanswered(HRESULT result) {
    const ItemAnswer answer(result);
    return SUCCEEDED(result) && answer.hasFailed && !answer.code;
}
/// A Modbus exception about a register that the transmitter has: it is busy, for instance.
bool IsPutOff(HRESULT result) {
    constexpr int kNoSuchRegister = 2;
    const ItemAnswer answer(result);
    return !CurrentConnection().IsHart() && SUCCEEDED(result) && answer.hasFailed && answer.code != kNoSuchRegister;
}
}  // namespace

bool IsServerSetting(std::wstring_view itemId) {
    return itemId.starts_with(L"COM1.Control.") || itemId.starts_with(L"GenericPort.Control_");
}

// Refines only a plain bad. A result of 0x40000000, with bit 30 set and code 0, makes it a
// communication failure; Modbus exception 6 (0x40048006) makes it last usable; exception 2 leaves
// it bad.
WORD QualityOfRead(WORD quality, HRESULT itemResult) {
    if (quality != OPC_QUALITY_BAD) return quality;
    if (IsUnanswered(itemResult)) return OPC_QUALITY_COMM_FAILURE;
    return IsPutOff(itemResult) ? OPC_QUALITY_LAST_USABLE : quality;
}

QorGroupLock::QorGroupLock() {
    // Counted before the wait, so that a waiting thread shows in IsInUse() and Retire() can leave
    // the deleting to it.
    ++g_lockers;
    TheLock().Lock();
    ++t_depth;
}
QorGroupLock::~QorGroupLock() {
    // Only the outermost lock deletes: ~ServerGroup takes the lock again, at depth 2, and so
    // doesn't come back here. The lock must still be held, as those destructors call the server.
    if (t_depth == 1) g_retired.Delete();
    --t_depth;
    TheLock().Unlock();
    if (!--g_lockers && g_retired.AreThere()) QorGroupLock();  // one came in between
}

bool QorGroupLock::IsInUse() { return g_lockers > 0; }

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
    g_retired.Delete();  // one may have this name
    const auto server = CurrentConnection().GetServer();
    const float noDeadband = 0;
    const BOOL isActive = active;
    joined = false;
    HRESULT h = E_FAIL;
    if (server)
        h = server->AddGroup(name, isActive, updateRate, number, nullptr, &noDeadband, 0, &m_handle, nullptr, &m_state);
    // An existing group is used as it stands, except that it is made active or inactive as asked.
    // A handle of 0 marks it as joined, so that FindEnd() doesn't offer to end reads that others
    // may have on it.
    if (h == OPC_E_DUPLICATENAME && SUCCEEDED(h = server->GetGroupByName(name, &m_state))) {
        joined = true;
        m_handle = 0;
        h = m_state->SetState(nullptr, nullptr, &isActive, nullptr, nullptr, nullptr, nullptr);
    }
    if (FAILED(h)) {
        // Without a state object the destructor returns at once; otherwise it would call Leave()
        // for a key that was never joined.
        m_state.Release();
        return QorError::SetOpcError(h);
    }
    m_server = server;
    m_name = name;
    m_number = number;
    g_sharers.Join({m_server.get(), m_name});
    return 0;
}
ServerGroup::ServerGroup(Guarding guarding) : m_guard(guarding == Guarded ? CurrentGuard() : nullptr) {}
ServerGroup::~ServerGroup() {
    if (!m_state) return;
    QorGroupLock lock;
    Advised().erase(this);
    if (m_point) m_point->Unadvise(m_cookie);
    m_point.Release();
    if (g_sharers.Leave({m_server.get(), m_name})) RemoveFromServer();
}
void ServerGroup::RemoveFromServer() {
    // Asked of the server, since m_handle is 0 in a group that joined, and that one may be the
    // last to leave.
    OPCHANDLE handle = 0;
    if (SUCCEEDED(m_state->GetState(nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, &handle)))
        m_server->RemoveGroup(handle, false);
}
void ServerGroup::End() {
    if (m_state && g_sharers.IsAlone({m_server.get(), m_name})) RemoveFromServer();
}
void ServerGroup::Retire(std::unique_ptr<ServerGroup> group) {
    // Adds first, then looks at the count; the lock's destructor lowers the count first, then
    // looks for groups. However two threads meet, one of them sees the group and deletes it.
    g_retired.Add(std::move(group));
    if (!g_lockers) QorGroupLock();
}
DWORD ServerGroup::Advise(IOPCDataCallback* sink) {
    return Call<IConnectionPointContainer>([&](IConnectionPointContainer& container) {
        const HRESULT h = container.FindConnectionPoint(IOPCDataCallback::iid, &m_point);
        if (FAILED(h)) return h;
        const HRESULT advised = m_point->Advise(sink, m_cookie);
        // Released so that the destructor doesn't call Unadvise() with a cookie that was never
        // given.
        if (FAILED(advised)) return m_point.Release(), advised;
        Advised().insert(this);
        return advised;
    });
}
void ServerGroup::RefreshAll() {
    QorGroupLock lock;
    // Goes over a copy and looks each pointer up again: a nested call of this thread may delete a
    // group while the server is being waited for.
    for (ServerGroup* group : std::set(Advised()))
        if (Advised().contains(group)) group->Refresh();  // an inactive one refuses
}
void ServerGroup::PauseAll(bool pause) {
    QorGroupLock lock;
    // Only the outermost pair acts. Two pauses take the count from 0 to 2, and the second returns
    // here; the first resume leaves 1 and returns, the second reaches 0 and wakes the groups.
    if (pause ? g_pauses++ : --g_pauses) return;
    for (ServerGroup* group : std::set(Advised()))
        if (Advised().contains(group) && (pause ? group->Rests() && group->IsActive() : group->m_isPaused.load())) {
            // Comes before m_isPaused is set, because SetActive(false) clears that mark: set
            // earlier it would be lost, and the group wouldn't go on after the pause.
            group->SetActive(!pause);
            group->m_isPaused = pause;
        }
}
static const auto kPauseScans = LineUse::pauseScans = ServerGroup::PauseAll;
/// The server's settings pass in any case: they may be what brings the transmitter back.
bool ServerGroup::ReachesTransmitter(Handles items) const {
    // An unguarded group answers false, so the guard's own reads don't ask the guard again. A
    // handle that isn't known counts as the transmitter's. So does wPerformRequest, though
    // GenericPort.Control_ModbusIO.wPerformRequest would pass for a setting by its beginning.
    return m_guard && std::ranges::any_of(items, [&](OPCHANDLE handle) {
               const auto item = m_items.find(handle);
               return item == m_items.end() || !IsServerSetting(item->second.id) ||
                      item->second.id.ends_with(L".Control_ModbusIO.wPerformRequest");
           });
}

DWORD ServerGroup::AddItems(std::span<const OPCITEMDEF> items, std::vector<OPCITEMRESULT>& results, Results& errors) {
    return Call<IOPCItemMgt>([&](IOPCItemMgt& i) {
        const HRESULT h = i.AddItems(items, results, errors);
        for (std::size_t k = 0; SUCCEEDED(h) && k < std::min({items.size(), results.size(), errors.size()}); ++k)
            if (SUCCEEDED(errors[k])) m_items[results[k].hServer] = {items[k].szItemID, bool(items[k].bActive)};
        return h;
    });
}
DWORD ServerGroup::GetItems(std::vector<OPCITEMATTRIBUTES>& all) {
    return Call<IOPCItemMgt>([&](IOPCItemMgt& i) {
        CComPtr<IEnumOPCItemAttributes> enumerator;
        HRESULT h = i.CreateEnumerator(&enumerator);
        // Takes up to 100 at a time: 250 items arrive as 100, 100 and 50, the last with S_FALSE,
        // which ends the loop and isn't a failure. A joined group learns here of items that it
        // hasn't added.
        while (h == S_OK) {
            std::vector<OPCITEMATTRIBUTES> some;
            h = enumerator->Next(100, some);
            if (some.empty()) break;
            all.insert(all.end(), some.begin(), some.end());
        }
        for (const OPCITEMATTRIBUTES& a : all) m_items[a.hServer] = {a.szItemID, bool(a.bActive)};
        return h;
    });
}
DWORD ServerGroup::RemoveItems(Handles items, Results& errors) {
    return Call<IOPCItemMgt>([&](IOPCItemMgt& i) {
        for (const OPCHANDLE handle : items) m_items.erase(handle);
        return i.RemoveItems(items, errors);
    });
}
DWORD ServerGroup::SetItemsActive(Handles items, bool active, Results& errors) {
    return Call<IOPCItemMgt>([&](IOPCItemMgt& i) {
        for (const OPCHANDLE handle : items)
            if (const auto item = m_items.find(handle); item != m_items.end()) item->second.isActive = active;
        return i.SetActiveState(items, active, errors);
    });
}
/// To the guard's own questions only a new answer is one.
void ServerGroup::AcceptAnswers() {
    CComPtr<IRecentAnswers> part;
    if (m_guard && AnswersSince::IsGiven() && CurrentConnection().IsHart() && SUCCEEDED(m_state->QueryInterface(&part)))
        part->AcceptAnswers(AnswersSince::Get().time_since_epoch().count());
}
bool ServerGroup::IsActive() {
    BOOL active = false;
    m_state->GetState(nullptr, &active, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
    return active;
}
bool ServerGroup::Rests() const { return !LogFeed::IsOf(int(m_number)); }
DWORD ServerGroup::SetActive(bool active) {
    // Switching off goes past Call(), which would wait for the lock. The mark is cleared first, so
    // that the end of a pause doesn't switch the group on again.
    if (const BOOL no = false; !active && m_state) {
        m_isPaused = false;
        const HRESULT h = m_state->SetState(nullptr, nullptr, &no, nullptr, nullptr, nullptr, nullptr);
        return FAILED(h) ? QorError::SetOpcError(h) : 0;
    }
    return Call<IOPCGroupStateMgt>([&](IOPCGroupStateMgt& g) {
        m_isPaused = active && g_pauses && Rests();  // goes on with the others
        BOOL now = false;
        const BOOL wanted = active && !m_isPaused;
        const HRESULT h = g.GetState(nullptr, &now, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
        if (FAILED(h) || !now == !wanted) return h;
        // Without a scan the next read would get them, though it may be a later click's.
        if (wanted && std::ranges::any_of(m_items, [](auto& item) { return item.second.isActive; })) AcceptAnswers();
        return g.SetState(nullptr, nullptr, &wanted, nullptr, nullptr, nullptr, nullptr);
    });
}
DWORD ServerGroup::SetUpdateRate(DWORD ms) {
    return Call<IOPCGroupStateMgt>(
        [&](IOPCGroupStateMgt& g) { return g.SetState(&ms, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr); });
}
DWORD ServerGroup::Refresh() {
    return Call<IOPCAsyncIO2>([&](IOPCAsyncIO2& io) {
        DWORD cancelId = 0;
        return io.Refresh2(OPC_DS_DEVICE, 1, cancelId);
    });
}
/// Of a group that is shared it would end others' reads, too.
CComPtr<IEndOfReads> ServerGroup::FindEnd() const {
    CComPtr<IEndOfReads> end;
    if (m_handle) m_state->QueryInterface(&end);
    return end;
}
DWORD ServerGroup::Read(Handles items, std::vector<OPCITEMSTATE>& states, Results& errors) {
    DWORD unread = 0;
    const DWORD result = Call<IOPCSyncIO>([&](IOPCSyncIO& io) {
        const bool isGuarded = ReachesTransmitter(items);
        const auto verdict = isGuarded ? m_guard->Check() : TransmitterGuard::Same;
        if (verdict != TransmitterGuard::Same) {
            // The read itself succeeds, with each item marked as a communication failure and, if
            // the transmitter is busy, with that as its error. The caller has to look at the
            // qualities.
            states.assign(items.size(), {0, CoFileTimeNow(), OPC_QUALITY_COMM_FAILURE, {}});
            errors.assign(items.size(), verdict == TransmitterGuard::Busy ? BusyAnswer() : S_OK);
            return S_OK;
        }
        const LineRequest request(FindEnd());
        AcceptAnswers();
        const HRESULT h = request.IsEnded() ? E_ABORT : io.Read(OPC_DS_DEVICE, items, states, errors);
        // Ended on purpose, not failed. Call() turns E_ABORT into a server failure, so the outcome
        // is carried past it in `unread`.
        if (h == E_ABORT && request.IsEnded()) unread = QOR_S_READ_SUSPENDED;
        for (std::size_t i = 0; i < std::min(states.size(), errors.size()); ++i)
            states[i].wQuality = QualityOfRead(states[i].wQuality, errors[i]);
        if (isGuarded && std::ranges::any_of(states, IsLoss, &OPCITEMSTATE::wQuality)) m_guard->NoteLoss();
        // A success with too few or too many answers is made a failure, so that after a result of
        // 0 states and errors can be indexed like the items.
        return SUCCEEDED(h) && (states.size() != items.size() || errors.size() != items.size()) ? E_UNEXPECTED : h;
    });
    return unread ? unread : result;
}
std::vector<OPCITEMSTATE> ServerGroup::ReadCache(Handles items) {
    CComPtr<IOPCSyncIO> io;
    std::vector<OPCITEMSTATE> states;
    Results errors;
    if (m_state && SUCCEEDED(m_state->QueryInterface(&io)) && FAILED(io->Read(OPC_DS_CACHE, items, states, errors)))
        states.clear();
    return states;
}
DWORD ServerGroup::RequestRead(Handles items) {
    return Call<IOPCAsyncIO2>([&](IOPCAsyncIO2& io) {
        DWORD cancelId = 0;
        Results errors;
        return io.Read(items, 0, cancelId, errors);
    });
}
/// An index says which entry is read next, and changes none.
bool ServerGroup::OnlySelects(Handles items) const {
    return std::ranges::all_of(items, [this](OPCHANDLE handle) {
        const auto item = m_items.find(handle);
        return item != m_items.end() && item->second.id.ends_with(L"Index");
    });
}
DWORD ServerGroup::Write(Handles items, std::span<const VARIANT> values, Results& errors) {
    // Held from the question to the write, so that no other call of the client comes between;
    // Call() takes it again within.
    QorGroupLock lock;
    const bool isGuarded = ReachesTransmitter(items);
    if (isGuarded) {
        const auto verdict = OnlySelects(items) ? m_guard->CheckInPassing() : m_guard->CheckBeforeWrite();
        if (verdict == TransmitterGuard::Busy) {
            errors.assign(items.size(), BusyAnswer());
            return 0;
        }
        if (verdict != TransmitterGuard::Same) {
            // Asks the server for nothing but an answer, to see whether it still gives one. If it
            // doesn't, its failure is returned rather than a verdict on the transmitter.
            const DWORD serverFailure = Call<IOPCGroupStateMgt>([](IOPCGroupStateMgt& g) {
                return g.GetState(nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
            });
            if (serverFailure) return serverFailure;  // the silence is the server's
            return verdict == TransmitterGuard::Another ? QOR_E_TRANSMITTER_NOT_CONNECTED : QOR_S_NO_RESPONSE;
        }
        // Noted before the write, not after: the value may arrive though its answer is lost, and
        // the guard must then know it as this program's own.
        for (std::size_t i = 0; i < items.size(); ++i)
            if (const auto item = m_items.find(items[i]); item != m_items.end())
                m_guard->NoteWrite(item->second.id, values[i]);
    } else {
        // The write may set another port or address, so the next question is asked at once, even
        // if this thread has just asked in vain.
        TransmitterGuard::NoteNewWay();
    }
    bool isEnded = false;
    const DWORD result = Call<IOPCSyncIO>([&](IOPCSyncIO& io) {
        std::optional<LineRequest> question;  // with which a read begins
        if (CurrentConnection().IsHart()) question.emplace(FindEnd());
        AcceptAnswers();
        const HRESULT h = question && question->IsEnded() ? E_ABORT : io.Write(items, values, errors);
        isEnded = h == E_ABORT && question && question->IsEnded();
        if (isGuarded && std::ranges::any_of(errors, IsUnanswered)) m_guard->NoteLoss();
        return SUCCEEDED(h) && errors.size() != items.size() ? E_UNEXPECTED : h;
    });
    return isEnded ? QOR_S_READ_SUSPENDED : result;
}
