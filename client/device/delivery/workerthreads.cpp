/*
 * Brings server records and screen requests to the windows under the processing token. A queued
 * record wakes DoServerRequestsThread, which takes the token, asks the window, copies the values
 * into the group's items and posts the token along with the window's message. HartHelperThread
 * does the same for a screen's own requests to read, start or stop a group. On an early return the
 * token's destructor gives it back, so the next batch isn't held up.
 */
#include "client/device/delivery/workerthreads.h"
#include "client/device/delivery/pause.h"
#include "client/device/group/group.h"
#include "client/device/group/groupinuse.h"
#include "client/device/kinds/groups.h"
#include "client/device/connection/session.h"
#include "client/device/connection/transmitter.h"

namespace {
// The worker waits here for the window's answer; anything but kProceed counts as a refusal.
bool MayProceed(HWND window) { return IsWindow(window) && SendMessage(window, WM_QUERY_PROCEED) == kProceed; }
}  // namespace

void QueueServerData(std::unique_ptr<ServerData> data) {
    // The record goes in before the message, or the thread could wake and find nothing.
    Session().requests.Push(std::move(data));
    Session().serverRequests.PostThreadMessage(TM_PROCESS_SERVER_DATA);
}

bool DoServerRequestsThread::OnMessage(MSG& m) {
    if (m.message != TM_PROCESS_SERVER_DATA) return false;
    OnServerRequest();
    return true;
}
void DoServerRequestsThread::OnServerRequest() {
    std::unique_ptr<ServerData> data;
    ProcessingToken token = Session().requests.PopFront(data);
    if (!token || !data) return;
    // A record without a window asks nobody; it ends in a message to the main frame.
    if (data->window && !MayProceed(data->window)) return;
    UINT message = 0;
    {
        const GroupInUse group(data->group);
        if (!group || !group->IsMeantToBeActive()) return;
        // A held record isn't copied; the device is asked again instead. A record without items is
        // tested with a zero time.
        if (group->IsValueHeld(data->items.empty() ? FILETIME{} : data->items[0].timeStamp)) {
            group->Refresh(OPC_DS_DEVICE);  // the server reports a change once
            return;
        }
        group->CopyToItems(*data);
        message = group->GetWindowMessage();
    }
    // Only a window's message carries the token. For the main frame it is given back when this
    // method returns.
    if (data->window)
        PostMessage(data->window, message, 0, data->group, MakeCargo(std::move(token)));
    else
        PostMessage(Session().mainFrame, WM_DEVICE_STATUS_CHANGED);
}

ProcessingToken HartHelperThread::AcquireView(HWND window) {
    // The token comes first, so a window that began to close during the wait is still noticed.
    ProcessingToken token = Session().requests.LockProcessing();
    if (token && !MayProceed(window)) token.Release();
    return token;
}
bool HartHelperThread::OnMessage(MSG& m) {
    if (m.message < TM_REFRESH_GROUP || m.message > TM_REFRESH_GROUP_RAW) return false;
    if (m.message == TM_REFRESH_FLOW_CONFIG)
        RefreshFlowConfig();
    else if (m.message == TM_READ_STATUS)
        ReadStatus({std::uint64_t(m.lParam)});
    else if (ProcessingToken token = AcquireView({std::uint64_t(m.lParam)}))
        DispatchRequest(m.message, m.wParam, m.lParam, std::move(token));
    return true;
}
// The token is held until the request is done: cases that don't pass it on give it back on return.
void HartHelperThread::DispatchRequest(UINT message, WPARAM wParam, LPARAM lParam, ProcessingToken token) {
    const HWND window{std::uint64_t(lParam)};
    const int number = int(wParam);
    switch (message) {
        case TM_REFRESH_GROUP:
        case TM_REFRESH_GROUP_RAW:
            return RefreshGroup(number, window, message == TM_REFRESH_GROUP, std::move(token));
        case TM_START_GROUP:
            // Start returns 0 on success, and only then is the group activated.
            if (const GroupInUse group(number); group && !group->Start(window, WM_DATA_ARRIVED, false))
                group->SetActive(true);
            break;
        case TM_STOP_GROUP:
            if (const GroupInUse group(number); group) group->SetActive(false);
            break;
        case TM_REOPEN_GROUP:
            if (const GroupInUse group(number); group && !group->Start({}, WM_DATA_ARRIVED, true))
                group->RestoreActiveState();
            break;
        case TM_REQUEST_WRITE:
            PostMessage(window, WM_WRITE_REQUEST, wParam, lParam, MakeCargo(std::move(token)));
            break;
        case TM_REFRESH_ED_VARS:
            // Sent, not posted, so the token stays here until the window has finished.
            SendMessage(window, TM_REFRESH_ED_VARS, wParam);
            break;
        case TM_REFRESH_FLOW_CONFIG:
            RefreshFlowConfig();
            break;
    }
}
void HartHelperThread::RefreshGroup(int number, HWND window, bool recompute, ProcessingToken token) {
    {
        const GroupInUse group(number);
        // A suspended read posts nothing. Any other result, a failure too, still goes on to the
        // window's message.
        if (!group || group->ReadSpecialData() == QOR_S_READ_SUSPENDED) return;
        if (recompute)
            for (auto& item : group->GetItems()) {
                item->SetChanged(false);
                item->ClearFreshRead();
                item->UpdateChangedFlag();
            }
    }
    PostMessage(window, WM_DATA_ARRIVED, 1, 0, MakeCargo(std::move(token)));
}
void HartHelperThread::RefreshFlowConfig() {
    if (!Session().GetTransmitter()) return;
    // The group lives only in this method, so the pause at the end keeps it active long enough to
    // be read.
    const std::unique_ptr<QorGroup> group = CreateFlowConfigGroup();
    if (group->Start({}, WM_DATA_ARRIVED, false)) return;
    group->SetActive(true);
    PauseForDevice(500);  // time for the server to read it once
}
void HartHelperThread::ReadStatus(HWND frame) {
    // Stays true without a transmitter, so the frame gets an answer in that case too. The DI read
    // doesn't affect the result.
    bool failed = true;
    if (const auto t = Session().GetTransmitter()) {
        failed = t->RefreshMonitorGroup() != 0;
        if (!failed) t->ReadDIAssigned();
    }
    PostMessage(frame, WM_DEVICE_STATUS_READ, failed);
}
