#include "client/device/connection/workerthreads.h"
#include "client/device/access/busy.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/session.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/group/group.h"
#include "client/device/group/groupinuse.h"
#include "client/device/group/selection.h"
#include "client/device/group/variableslots.h"
#include "platform/com/recentanswers.h"
#include <algorithm>

using namespace std::chrono;

namespace {
bool MayProceed(HWND window) { return IsWindow(window) && SendMessage(window, WM_QUERY_PROCEED) == kProceed; }
}  // namespace

bool DoServerRequestsThread::OnMessage(MSG& m) {
    if (m.message != TM_PROCESS_SERVER_DATA) return false;
    OnServerRequest();
    AskForMissedNews();
    return true;
}
void DoServerRequestsThread::OnServerRequest() {
    std::unique_ptr<ServerData> data;
    ProcessingToken token = Session().requests.PopFront(data);
    if (!token || !data || data->items.empty()) return;
    {
        const LineUse check(Need::Upkeep);
        CurrentGuard()->Screen(*data);
    }
    if (data->window && !MayProceed(data->window)) return;
    {
        const GroupInUse group(data->group);
        if (!group || !group->IsMeantToBeActive()) return;
        const bool isHeld = group->IsValueHeld(data->items[0].timeStamp);
        if (isHeld || std::erase_if(data->items, [this](auto& item) { return GoesAgain(item); })) {
            const milliseconds hold(group->GetDisplayHoldLeft());
            m_missedNews.try_emplace(data->group, steady_clock::now() + std::max(hold, 300ms));
        }
        if (isHeld || data->items.empty()) return;
        group->CopyToItems(*data);
    }
    if (data->window) token.Post(data->window, WM_DATA_ARRIVED, 0, data->group);
}
/// One scan that meets a busy transmitter greys nothing: the group is soon read again, and the value stays meanwhile.
bool DoServerRequestsThread::GoesAgain(const ServerData::Item& item) {
    constexpr int kTries = 5;
    if (IsNotYetRead(item.error)) return ++m_busyScans[item.clientHandle] <= kTries;
    m_busyScans.erase(item.clientHandle);
    return false;
}
/// The server reports a change once, so what was dropped has to be asked for. Waits until the next message comes.
void DoServerRequestsThread::AskForMissedNews() {
    DWORD wait = 0;
    do {
        wait = INFINITE;
        std::erase_if(m_missedNews, [&](const auto& missed) {
            const auto left = ceil<milliseconds>(missed.second - steady_clock::now()).count();
            if (left > 0) return wait = std::min(wait, DWORD(left)), false;
            if (const GroupInUse group(missed.first); group) group->Refresh();
            return true;
        });
    } while (wait != INFINITE && CEvent().LockOrMessage(wait, 0, ~0u) == CSyncObject::TimedOut);
}

ProcessingToken HartHelperThread::AcquireView(HWND window) {
    ProcessingToken token = Session().requests.Take();
    if (token && !MayProceed(window)) token.Release();
    return token;
}
bool HartHelperThread::OnMessage(MSG& m) {
    const HWND window{std::uint64_t(m.lParam)};
    if (m.message == TM_READ_STATUS)
        ReadStatus(m);
    else if (m.message == TM_CHECK_IDENTITY)
        CurrentGuard()->CheckAhead();
    else if (m.message != TM_REFRESH_GROUP)
        return false;
    else if (ProcessingToken token = AcquireView(window))
        OnRefreshGroup(int(m.wParam), window, std::move(token));
    return true;
}
/// Answers in any case, and with the token: who interrupted the read finds it in that message.
void HartHelperThread::OnRefreshGroup(int number, HWND window, ProcessingToken token) {
    bool isWhole = false, hasGivenWay = false;
    {
        const LineUse poll(Need::Refresh, [] { Session().hartHelper.ReadOverdueStatus(); });
        if (const GroupInUse group(number); group) {
            const bool fillsControls = group->IsHart();  // over Modbus the subscription does
            if (!fillsControls) token.Release();         // the other windows' values pass meanwhile
            const QorGroup::Items shown =
                Select(*group.get(), [&](ClientSideItem& item) { return fillsControls && !item.IsChanged(); });
            isWhole = group->ReadSpecialData() != QOR_S_READ_SUSPENDED;
            for (auto& item : shown) item->ForgetUnchangedRead();
        }
        hasGivenWay = poll.HasGivenWay();
    }
    if (!token && !(token = AcquireView(window))) return;
    if (!isWhole || hasGivenWay) return token.Post(window, WM_REFRESH_INTERRUPTED, hasGivenWay, number);
    token.Post(window, WM_DATA_ARRIVED, kAfterRefresh, number);
    PostMessage(Session().mainFrame, WM_REFRESH_PAUSE);
}

// ---- The status gives way to the screens for a while. With the frame's period and its own time on the slowest line
// it is then never older than 15 s.

constexpr std::chrono::seconds kScanned{5};  // what a status page has read in that time isn't asked for again

static WPARAM NowMs() { return WPARAM(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count()); }
static bool IsOverdueStatus(const MSG& m) {
    constexpr WPARAM kOverdueMs = 5000;
    return m.message == TM_READ_STATUS && NowMs() - m.wParam > kOverdueMs;
}
void HartHelperThread::RequestStatus(HWND frame) { PostThreadMessage(TM_READ_STATUS, NowMs(), LPARAM(frame.id)); }
/// Between two steps of a long refresh.
void HartHelperThread::ReadOverdueStatus() {
    if (MSG request; PeekMessage(request, IsOverdueStatus)) ReadStatus(request);
}
void HartHelperThread::ReadStatus(const MSG& request) {
    std::shared_ptr<QorTransmitter> t;
    DWORD result = QOR_E_TRANSMITTER_NOT_CONNECTED;
    {
        const LineUse read(IsOverdueStatus(request) ? Need::LateStatus : Need::Status);
        const bool isSlow = IsHartProtocol() && Session().baudRate < 4800;
        const std::chrono::milliseconds age(NowMs() - request.wParam), scanned = isSlow ? kScanned : kScanned * 0;
        const AnswersSince known(AnswersSince::Clock::now() - std::max(age, scanned));
        t = Session().GetTransmitter();
        EndSuspension();  // it may be back
        if (t) result = t->RefreshMonitorGroup();
        if (result && read.HasGivenWay()) {
            PostThreadMessage(TM_READ_STATUS, request.wParam, request.lParam);
            return;
        }
    }
    const LineUse upkeep(Need::Upkeep);
    if (!result) t->ReadDIAssigned();
    PostMessage({std::uint64_t(request.lParam)}, WM_DEVICE_STATUS_READ, result);
    if (!result) VariableSlots::GiveBack();
}
