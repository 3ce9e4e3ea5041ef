/*
 * Keeps one receiver per group and calls it directly on the thread that brings the data. A single
 * lock covers both the map and the calls, so a feed can't vanish during a call, and a receiver
 * must not call LogFeed itself.
 */
#include "client/device/delivery/logfeed.h"
#include "platform/base/time.h"
#include <map>

static std::mutex g_lock;
static std::map<int, LogFeed::Receiver> g_receivers;  // by group

LogFeed::LogFeed(int group, Receiver receiver) : m_group(group) {
    std::lock_guard lock(g_lock);
    g_receivers[group] = std::move(receiver);
}
LogFeed::~LogFeed() {
    std::lock_guard lock(g_lock);
    g_receivers.erase(m_group);
}
bool LogFeed::IsOf(int group) {
    std::lock_guard lock(g_lock);
    return g_receivers.contains(group);
}
bool LogFeed::Take(std::unique_ptr<ServerData>& data) {
    std::lock_guard lock(g_lock);
    const auto found = g_receivers.find(data->group);
    // The record is left untouched here, so the caller can still pass it on.
    if (found == g_receivers.end()) return false;
    found->second(std::move(data));
    return true;
}
void LogFeed::ReportSilence() {
    std::lock_guard lock(g_lock);
    for (const auto& [group, receiver] : g_receivers) {
        auto news = std::make_unique<ServerData>();
        news->group = group;
        news->items.push_back({kAllSubscribed, {}, OPC_QUALITY_COMM_FAILURE, CoFileTimeNow(), S_OK});
        receiver(std::move(news));
    }
}
