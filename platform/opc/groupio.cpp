// A group's reads and writes on request.
#include "platform/opc/group.h"
#include <algorithm>

// Collects the items under the lock, then reads without it, so a slow device doesn't hold up calls
// that need the lock. An unknown handle leaves an empty item and OPC_E_INVALIDHANDLE at its place,
// which keeps the arrays in step with the handles.
HRESULT COPCGroup::Read(OPCDATASOURCE source, std::span<const OPCHANDLE> handles, std::vector<OPCITEMSTATE>& states,
                        std::vector<HRESULT>& errors) {
    const bool isCache = source == OPC_DS_CACHE;
    if (!isCache && source != OPC_DS_DEVICE) return E_INVALIDARG;
    std::vector<COPCItem> items(handles.size());
    // Places in the call, not handles: for handles 4, 7 and 9 with 7 inactive it holds 1. In an
    // inactive group every known item lands here.
    std::vector<std::size_t> unscanned;
    HRESULT h = ForEach(handles, errors, [&](Items::iterator at, std::size_t i) {
        items[i] = at->second.Get(isCache ? OPCSource::Cache : OPCSource::Device);
        if (!m_state.active || !at->second.definition.bActive) unscanned.push_back(i);
        return S_OK;
    });
    if (FAILED(h)) return h;
    if (!isCache) {
        const AnswersSince accepted(TakeAccepted());
        h = ReadDevice(m_component->GetScanner(), items, states, errors, GetEnd());
        if (SUCCEEDED(h)) ForgetToldWhereOtherwise(handles, states);
        return h;
    }
    h = ReadCache(items, states, errors);
    for (const std::size_t i : unscanned) {  // nobody keeps its cache up to date
        states[i].wQuality = OPC_QUALITY_OUT_OF_SERVICE;
        states[i].vDataValue = {};
    }
    return h;
}
/// The client now knows another value than it was told. Should the told one come back, that is news for it.
void COPCGroup::ForgetToldWhereOtherwise(std::span<const OPCHANDLE> handles, const std::vector<OPCITEMSTATE>& read) {
    std::vector<HRESULT> unused;
    ForEach(handles, unused, [&](Items::iterator at, std::size_t i) {
        COPCGroupItem& item = at->second;
        if (item.isTold && (item.quality != read[i].wQuality || !(item.value == read[i].vDataValue))) {
            item.isTold = false;
            // A scan that started at 10 s is older than a read that ends at 12 s; TellChanges then
            // skips the item, as refreshed is later than the scan's start.
            item.refreshed = Clock::now();
        }
        return S_OK;
    });
}
HRESULT COPCGroup::Write(std::span<const OPCHANDLE> handles, std::span<const VARIANT> values,
                         std::vector<HRESULT>& errors) {
    std::vector<COPCItem> items(handles.size());
    const HRESULT h = ForEach(handles, errors, [&](Items::iterator at, std::size_t i) {
        items[i] = at->second.Get(OPCSource::Device);
        return S_OK;
    });
    const AnswersSince accepted(TakeAccepted());
    return FAILED(h) ? h : WriteDevice(m_component->GetScanner(), items, values, errors, GetEnd());
}

// A read keeps the token it got here, even when EndReads replaces the source. After Close the
// token is already stopped.
std::stop_token COPCGroup::GetEnd() const {
    std::lock_guard held(m_lock);
    return m_end.get_token();
}
HRESULT COPCGroup::AcceptAnswers(std::int64_t since) {
    std::lock_guard held(m_lock);
    // The number counts ticks of the steady clock. The permission lasts one second at most.
    m_accepted = Clock::time_point(Clock::duration(since));
    m_acceptedUntil = Clock::now() + std::chrono::seconds(1);
    return S_OK;
}
COPCGroup::Clock::time_point COPCGroup::TakeAccepted() {
    std::lock_guard held(m_lock);
    // The exchange uses the permission up: granted at 5.0 s, it serves a call at 5.4 s, while the
    // one after that gets max(). Reads, writes and scans all draw on it.
    return Clock::now() < std::exchange(m_acceptedUntil, {}) ? m_accepted : Clock::time_point::max();
}
HRESULT COPCGroup::EndReads() {
    std::stop_source end;
    {
        std::lock_guard held(m_lock);
        end = m_end;
        // Reads that start later need a fresh source, since a stopped one can't be reset.
        if (!m_isClosed) m_end = {};
    }
    // request_stop runs the registered callbacks in this thread, so it's called without the lock.
    end.request_stop();
    return S_OK;
}

HRESULT COPCGroup::Read(std::span<const OPCHANDLE> handles, DWORD transaction, DWORD& cancelId,
                        std::vector<HRESULT>& errors) {
    Request request{Request::Read, transaction, 0, OPC_DS_DEVICE, {}, {}, {}};
    // Unknown handles get their error at once and aren't queued: of three handles with one
    // unknown, two go on and the call returns S_FALSE.
    const HRESULT h = ForEach(handles, errors, [&](Items::iterator at, std::size_t i) {
        request.items.push_back(at->second.Get(OPCSource::Device));
        request.handles.push_back(handles[i]);
        return S_OK;
    });
    const HRESULT queued = FAILED(h) ? h : Enqueue(std::move(request), cancelId);
    return FAILED(queued) ? queued : h;
}
HRESULT COPCGroup::Write(std::span<const OPCHANDLE> handles, std::span<const VARIANT> values, DWORD transaction,
                         DWORD& cancelId, std::vector<HRESULT>& errors) {
    Request request{Request::Write, transaction, 0, OPC_DS_DEVICE, {}, {}, {}};
    const HRESULT h = ForEach(handles, errors, [&](Items::iterator at, std::size_t i) {
        request.items.push_back(at->second.Get(OPCSource::Device));
        // There must be a value for each handle.
        request.values.push_back(values[i]);
        return S_OK;
    });
    const HRESULT queued = FAILED(h) ? h : Enqueue(std::move(request), cancelId);
    return FAILED(queued) ? queued : h;
}
HRESULT COPCGroup::Refresh2(OPCDATASOURCE source, DWORD transaction, DWORD& cancelId) {
    if (source != OPC_DS_CACHE && source != OPC_DS_DEVICE) return E_INVALIDARG;
    Request request{Request::Refresh, transaction, 0, source, {}, {}, {}};
    {
        std::lock_guard held(m_lock);
        if (!m_state.active) return E_FAIL;
        request.items = GetActiveItems(source == OPC_DS_CACHE ? OPCSource::Cache : OPCSource::Device, request.handles);
    }
    return request.items.empty() ? E_FAIL : Enqueue(std::move(request), cancelId);
}
HRESULT COPCGroup::Cancel2(DWORD cancelId) {
    std::lock_guard held(m_lock);
    const auto at =
        std::find_if(m_requests.begin(), m_requests.end(), [&](const Request& r) { return r.id == cancelId; });
    if (at == m_requests.end() || at->kind == Request::Cancelled) return E_FAIL;  // what has begun is carried out
    // The request stays in the queue, so the answering thread reports the cancellation when its
    // turn comes.
    at->kind = Request::Cancelled;
    return S_OK;
}
HRESULT COPCGroup::SetEnable(BOOL enable) {
    if (!m_point->HasSinks()) return CONNECT_E_NOCONNECTION;
    std::lock_guard held(m_lock);
    // Silences TellChanges alone; reads, writes and refreshes are still answered.
    m_isEnabled = enable;
    return S_OK;
}
HRESULT COPCGroup::GetEnable(BOOL& enable) {
    std::lock_guard held(m_lock);
    enable = m_isEnabled;
    return S_OK;
}

HRESULT COPCGroup::Enqueue(Request request, DWORD& cancelId) {
    if (!m_point->HasSinks()) return CONNECT_E_NOCONNECTION;
    std::lock_guard held(m_lock);
    if (m_isClosed) return E_FAIL;
    if (request.items.empty()) return S_FALSE;  // nothing to do, and nothing to report later
    // Comes before the push, so a failure leaves no request behind. The thread it wakes can't look
    // at the queue until the lock is free, and by then the request is in.
    if (!WakeUp(m_isAnswering, &COPCGroup::AnswerRequests)) return E_OUTOFMEMORY;
    request.id = cancelId = ++m_lastRequest;
    m_requests.push_back(std::move(request));
    return S_OK;
}
