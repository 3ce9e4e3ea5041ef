/*
 * Receives a group's values on the server's thread, copies them and passes them on. Both callbacks
 * build a ServerData and end in Pass(), which marks it with the group and window, tells the guard
 * of losses, and offers it to the log feed before the connection's queue. A global set of attached
 * sinks decides whether a sink may still deliver.
 */
#include "client/device/access/datacallback.h"
#include "client/device/access/groupconnection.h"
#include "client/device/access/servergroup.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/delivery/logfeed.h"
#include <algorithm>
#include <set>

namespace {
struct Attached {
    std::mutex lock;
    std::set<OPCDataCallback*> sinks;
}& g_attached = *new Attached;
}  // namespace

void WholeNumberFromDouble(VARIANT& v) {
    if (v.vt == VT_R8) VariantChangeType(v, v, VT_UI4);  // a number that doesn't fit stays what it is
}

static std::unique_ptr<ServerData> Copy(std::span<const OPCHANDLE> items, std::span<const VARIANT> values,
                                        std::span<const WORD> qualities, std::span<const FILETIME> timeStamps,
                                        std::span<const HRESULT> errors) {
    auto data = std::make_unique<ServerData>();
    // Bounded by the shortest list, so that lists of unequal length aren't read past their end.
    const std::size_t count =
        std::min({items.size(), values.size(), qualities.size(), timeStamps.size(), errors.size()});
    data->items.reserve(count);
    for (std::size_t i = 0; i < count; ++i) {
        // The item's error refines its quality, so that a value without an answer counts as a loss
        // in Pass().
        data->items.push_back({items[i], values[i], QualityOfRead(qualities[i], errors[i]), timeStamps[i], errors[i]});
        WholeNumberFromDouble(data->items.back().value);
    }
    return data;
}

OPCDataCallback::OPCDataCallback(int group, HWND window) : m_group(group), m_window(window) {
    const std::lock_guard lock(g_attached.lock);
    g_attached.sinks.insert(this);
}
HRESULT OPCDataCallback::OnDataChange(DWORD, OPCHANDLE, HRESULT, HRESULT, std::span<const OPCHANDLE> items,
                                      std::span<const VARIANT> values, std::span<const WORD> qualities,
                                      std::span<const FILETIME> timeStamps, std::span<const HRESULT> errors) {
    // A sink without a window passes its values on; one whose window has been destroyed drops
    // them.
    if (!m_window || IsWindow(m_window)) Pass(Copy(items, values, qualities, timeStamps, errors));
    return S_OK;
}
HRESULT OPCDataCallback::OnReadComplete(DWORD, OPCHANDLE, HRESULT, HRESULT, std::span<const OPCHANDLE> items,
                                        std::span<const VARIANT> values, std::span<const WORD> qualities,
                                        std::span<const FILETIME> timeStamps, std::span<const HRESULT> errors) {
    if (!IsWindow(m_window)) return S_OK;
    auto data = Copy(items, values, qualities, timeStamps, errors);
    data->isRead = true;
    Pass(std::move(data));
    return S_OK;
}
void OPCDataCallback::Pass(std::unique_ptr<ServerData> data) {
    data->group = m_group;  // not the server's number of the group, which is its founder's
    data->window = m_window;
    // Held until the data is handed over, so that Detach() waits for a delivery under way and none
    // follows it.
    const std::lock_guard lock(g_attached.lock);
    if (!g_attached.sinks.contains(this)) return;
    if (std::ranges::any_of(data->items, IsLoss, &ServerData::Item::quality)) CurrentGuard()->NoteLoss();
    if (!LogFeed::Take(data)) CurrentConnection().Queue(std::move(data));
}
void OPCDataCallback::Detach() {
    const std::lock_guard lock(g_attached.lock);
    g_attached.sinks.erase(this);
}
