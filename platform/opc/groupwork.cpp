// What a group does by itself: its subscription, and the requests that are answered later.
#include "platform/base/time.h"
#include "platform/opc/group.h"
#include "platform/opc/scheduler.h"
#include <algorithm>
#include <cmath>

namespace {
/// The arrays of one callback.
struct Data {
    // Entry i of each array belongs to the same item; Add keeps them equally long.
    std::vector<OPCHANDLE> clients;
    std::vector<VARIANT> values;
    std::vector<WORD> qualities;
    std::vector<FILETIME> stamps;
    std::vector<HRESULT> errors;
    void Add(const OPCITEMSTATE& s, HRESULT error) {
        clients.push_back(s.hClient);
        values.push_back(s.vDataValue);
        qualities.push_back(s.wQuality);
        stamps.push_back(s.ftTimeStamp == FILETIME() ? CoFileTimeNow() : s.ftTimeStamp);  // a failed item has none
        errors.push_back(error);
    }
};
HRESULT MasterQuality(const Data& d) {
    const auto isGood = [](WORD q) { return (q & OPC_QUALITY_MASK) == OPC_QUALITY_GOOD; };
    return std::all_of(d.qualities.begin(), d.qualities.end(), isGood) ? S_OK : S_FALSE;
}
HRESULT MasterError(const std::vector<HRESULT>& errors) {
    return std::all_of(errors.begin(), errors.end(), [](HRESULT h) { return h == S_OK; }) ? S_OK : S_FALSE;
}

double ToNumber(const VARIANT& v) {
    VARIANT number;
    // Text isn't a number here, even if it reads like one. NAN makes the comparison in
    // IsInDeadband false, so such a change is told.
    return v.vt != VT_BSTR && SUCCEEDED(VariantChangeType(number, v, VT_R8)) ? number.dblVal : NAN;
}
/// The dead band counts in per cent of the item's engineering range. An item without one has no dead band.
bool IsInDeadband(const COPCTag& tag, const VARIANT& before, const VARIANT& now, float percent) {
    constexpr DWORD kHighEU = 102, kLowEU = 103;
    VARIANT high, low;
    if (percent <= 0 || tag.GetProperty(kHighEU, high) != S_OK || tag.GetProperty(kLowEU, low) != S_OK) return false;
    // With limits of 0 and 200 and 5 per cent the band is 10: after 50, a 60 stays untold and a 61
    // is told.
    return std::abs(ToNumber(now) - ToNumber(before)) <= percent / 100 * std::abs(ToNumber(high) - ToNumber(low));
}
}  // namespace

void COPCGroup::Answer::Fail(HRESULT h, std::size_t items) {
    // Gives each item a state, so the loops over states report a failed read too. The client
    // handles of 0 are replaced before the callback.
    states.assign(items, {0, {}, OPC_QUALITY_COMM_FAILURE, {}});
    errors.assign(items, h);
}
FILETIME COPCGroup::GetLastUpdate() const {
    std::lock_guard held(m_lock);
    return m_lastUpdate;
}
// Takes the lock itself, so the caller must not hold it. The sinks are called without it, as a
// client may call the group from its callback.
template <class F>
void COPCGroup::Notify(F f) {
    OPCHANDLE group;
    {
        std::lock_guard held(m_lock);
        if (m_isClosed) return;
        group = m_state.hClient;
        m_lastUpdate = CoFileTimeNow();
    }
    m_point->Notify([&](IOPCDataCallback& sink) { return f(sink, group); });
}

// Call it with the lock held. The job holds a reference, so the group lives until the loop sees
// m_isClosed. If scheduling fails, isRunning stays false and the next call tries again.
bool COPCGroup::WakeUp(bool& isRunning, void (COPCGroup::*work)()) {
    if (!isRunning)
        isRunning = COPCWorkScheduler::Schedule([self = CComPtr<COPCGroup>(this), work] { (self.get()->*work)(); });
    m_changed.notify_all();
    return isRunning;
}
void COPCGroup::ScanNow() {
    m_due = Clock::now();
    m_givesWay.request_stop();
    m_hasNewSubscriber = false;  // learns it from the scan
    if (m_state.active && !m_items.empty()) WakeUp(m_isScanning, &COPCGroup::Subscribe);
}
void COPCGroup::ForgetTold() {
    for (auto& [handle, item] : m_items) item.isTold = false;
}
void COPCGroup::TellNewSubscriber() {
    std::lock_guard held(m_lock);
    ForgetTold();
    m_givesWay.request_stop();
    m_hasNewSubscriber = true;
    m_changed.notify_all();
}
void COPCGroup::Subscribe() {
    Held held(m_lock);
    while (!m_isClosed) {
        if (!m_state.active || m_items.empty())
            m_changed.wait(held);
        else if (Clock::now() < m_due && !m_hasNewSubscriber)
            m_changed.wait_until(held, m_due);
        else {
            // A new subscriber is served from the latest scan. ScanNow clears the flag, so after a
            // change a real scan comes first.
            if (!std::exchange(m_hasNewSubscriber, false)) Scan(held);
            held.unlock();
            if (m_point->HasSinks()) TellChanges();
            held.lock();
        }
    }
}
void COPCGroup::AnswerRequests() {
    Held held(m_lock);
    while (!m_isClosed) {
        if (m_requests.empty()) {
            m_changed.wait(held);
            continue;
        }
        // Once it's off the queue, Cancel2 can't find it any more. The lock is released while it's
        // served, so new requests can queue up.
        const Request request = std::move(m_requests.front());
        m_requests.pop_front();
        held.unlock();
        Serve(request);
        held.lock();
    }
}

void COPCGroup::Serve(const Request& request) {
    if (request.kind == Request::Cancelled)
        Notify([&](auto& sink, OPCHANDLE group) { return sink.OnCancelComplete(request.transaction, group); });
    else if (request.kind == Request::Write)
        ServeWrite(request);
    else
        ServeRead(request);
}
void COPCGroup::ServeWrite(const Request& request) {
    std::vector<OPCHANDLE> clients;
    for (const COPCItem& item : request.items) clients.push_back(item.hClient);
    std::vector<HRESULT> errors;
    const HRESULT h = WriteDevice(m_component->GetScanner(), request.items, request.values, errors);
    if (FAILED(h)) errors.assign(clients.size(), h);
    Notify([&](auto& sink, OPCHANDLE group) {
        return sink.OnWriteComplete(request.transaction, group, MasterError(errors), clients, errors);
    });
}
void COPCGroup::ServeRead(const Request& request) {
    Answer a;
    const HRESULT h = request.source == OPC_DS_CACHE
                          ? ReadCache(request.items, a.states, a.errors)
                          : ReadDevice(m_component->GetScanner(), request.items, a.states, a.errors, GetEnd());
    if (FAILED(h)) a.Fail(h, request.items.size());
    Data d;
    for (std::size_t i = 0; i < a.states.size(); ++i) {
        a.states[i].hClient = request.items[i].hClient;
        d.Add(a.states[i], a.errors[i]);
    }
    const bool isRefresh = request.kind == Request::Refresh;
    const auto tell = isRefresh ? &IOPCDataCallback::OnDataChange : &IOPCDataCallback::OnReadComplete;
    // A refresh holds this until the callback is done. Otherwise TellChanges could tell a newer
    // value between SetTold and Notify, and the client would end up with the older one while the
    // item remembers the newer.
    std::unique_lock telling(m_telling, std::defer_lock);
    if (isRefresh) {
        telling.lock();
        SetTold(request, a);
    } else {
        ForgetToldWhereOtherwise(request.handles, a.states);
    }
    Notify([&](auto& sink, OPCHANDLE group) {
        return (sink.*tell)(request.transaction, group, MasterQuality(d), MasterError(d.errors), d.clients, d.values,
                            d.qualities, d.stamps, d.errors);
    });
}

void COPCGroup::SetTold(const Request& refresh, const Answer& answer) {
    std::lock_guard held(m_lock);
    for (std::size_t i = 0; i < answer.states.size(); ++i) {
        const auto at = m_items.find(refresh.handles[i]);
        if (at == m_items.end()) continue;
        at->second.SetTold(answer.states[i]);
        // A cached value may be older than a scan under way, so it doesn't hold that scan's value
        // back.
        if (refresh.source == OPC_DS_DEVICE) at->second.refreshed = Clock::now();
    }
}

// Call it with the lock held. Handle i belongs to item i of the result.
std::vector<COPCItem> COPCGroup::GetActiveItems(OPCSource source, std::vector<OPCHANDLE>& handles) const {
    std::vector<COPCItem> items;
    handles.clear();
    for (auto& [handle, item] : m_items) {
        if (!item.definition.bActive) continue;
        items.push_back(item.Get(source));
        handles.push_back(handle);
    }
    return items;
}
void COPCGroup::Scan(Held& held) {
    m_scanStart = Clock::now();
    // Counted from the start: at 1000 ms a scan of 300 ms leaves a wait of 700, and one of 1200 is
    // followed by the next at once.
    m_due = m_scanStart + std::chrono::milliseconds(m_state.updateRate);
    // Cleared before the lock is released, so a change during the scan sets it again and isn't
    // lost.
    const bool isNew = std::exchange(m_scanIsOld, false);
    std::vector<COPCItem> items;
    if (isNew) items = GetActiveItems(OPCSource::Device, m_scanned);
    // A stopped source stays stopped; without a new one, a group activated again would end its
    // scans at once.
    if (m_scanEnd.stop_requested()) m_scanEnd = {};
    const bool isAwaited = std::ranges::any_of(
        m_items, [](auto& entry) { return entry.second.definition.bActive && !entry.second.isTold; });
    m_givesWay = isAwaited || m_isPaceChosen ? std::stop_source(std::nostopstate) : std::stop_source();
    const std::stop_token stop = m_scanEnd.get_token(), givesWay = m_givesWay.get_token();
    // From here on m_scan, m_scanned, m_latest and m_scanStart need no lock, as the subscription's
    // thread alone uses them. TakeAccepted takes the lock itself.
    held.unlock();
    m_latest = {};
    const AnswersSince accepted(TakeAccepted());
    HRESULT h = S_OK;
    if (isNew) {
        m_scan = {};
        h = m_scan.SetUp(m_component->GetScanner(), items);
    }
    if (SUCCEEDED(h) && !m_scanned.empty()) h = m_scan.Read(m_latest.states, m_latest.errors, stop, givesWay);
    // A stopped scan may be incomplete. With no states left, TellChanges has nothing to tell.
    if (stop.stop_requested())
        m_latest = {};
    else if (FAILED(h))
        m_latest.Fail(h, m_scanned.size());
    held.lock();
    if (FAILED(h)) m_scanIsOld = true;
}
void COPCGroup::TellChanges() {
    Data d;
    std::lock_guard telling(m_telling);
    Held held(m_lock);
    if (!m_isEnabled || !m_state.active) return;
    for (std::size_t i = 0; i < m_latest.states.size(); ++i) {
        const auto at = m_items.find(m_scanned[i]);
        if (at == m_items.end() || !at->second.definition.bActive) continue;
        COPCGroupItem& item = at->second;
        const OPCITEMSTATE& now = m_latest.states[i];
        if (item.refreshed > m_scanStart) continue;
        // Compares with the value last told, not the last one scanned, so slow drift adds up: with
        // a band of 2 after 50, 51 and 52 stay untold and 52.5 is told. A change of quality is
        // told whatever the value.
        if (item.isTold && item.quality == now.wQuality &&
            (item.value == now.vDataValue ||
             IsInDeadband(*item.tag, item.value, now.vDataValue, m_state.percentDeadband)))
            continue;
        item.SetTold(now);
        d.Add(now, m_latest.errors[i]);
        // The client may have changed its handle since the scan was set up.
        d.clients.back() = item.definition.hClient;
    }
    // Notify takes m_lock; m_telling stays held, which keeps a refresh from coming in between.
    held.unlock();
    if (d.clients.empty()) return;
    Notify([&](auto& sink, OPCHANDLE group) {
        return sink.OnDataChange(0, group, MasterQuality(d), MasterError(d.errors), d.clients, d.values, d.qualities,
                                 d.stamps, d.errors);
    });
}
