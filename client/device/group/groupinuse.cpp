/*
 * Gives groups numbers and lets a worker hold a group that another thread may want to delete. The
 * map, under its own lock, leads from number to a shared entry, and the entry's semaphore `free`
 * admits one holder at a time. UnregisterGroup waits for that holder and then empties the entry;
 * RetireGroup does not wait but marks it, and whoever gets `free` last deletes the group.
 */
#include "client/device/group/groupinuse.h"
#include "client/device/group/group.h"
#include "client/device/group/screengroup.h"
#include "platform/base/sync.h"
#include <map>
#include <mutex>

struct GroupEntry {
    QorGroup* group;  // under `free`
    CSemaphore free;
    std::atomic<bool> isRetired = false;
    explicit GroupEntry(QorGroup* g) : group(g) {}
    /// The screen tries when it goes, a worker when he has done: one of them is the last.
    void DeleteIfFree() {
        if (!free.Lock(0)) return;
        // Emptied under `free`, so of two callers only one gets the pointer; the other deletes
        // null, which does nothing.
        QorGroup* const last = std::exchange(group, nullptr);
        free.Unlock();
        delete last;
    }
};

namespace {
struct {
    std::mutex lock;
    std::map<int, std::shared_ptr<GroupEntry>> entries;
    int next = 2;
} g_groups;

std::shared_ptr<GroupEntry> Find(int number) {
    std::lock_guard lock(g_groups.lock);
    const auto it = g_groups.entries.find(number);
    return it == g_groups.entries.end() ? nullptr : it->second;
}
std::shared_ptr<GroupEntry> Forget(int number) {
    std::lock_guard lock(g_groups.lock);
    const auto entry = g_groups.entries.extract(number);
    return entry ? entry.mapped() : nullptr;
}
}  // namespace

int RegisterGroup(QorGroup& group) {
    std::lock_guard lock(g_groups.lock);
    g_groups.entries[g_groups.next] = std::make_shared<GroupEntry>(&group);
    return g_groups.next++;
}
void UnregisterGroup(int number) {
    const auto entry = Forget(number);
    if (!entry) return;  // retired
    entry->free.Lock();
    entry->group = nullptr;
    entry->free.Unlock();
}
void RetireGroup::operator()(QorGroup* group) const {
    const auto entry = Forget(group->GetNumber());
    group->End();
    // Set before the attempt to delete: if a worker holds `free`, the attempt fails, and his
    // Release sees the mark.
    entry->isRetired = true;
    entry->DeleteIfFree();
}

QorGroup* FindGroup(int number) {
    const auto entry = Find(number);
    return entry ? entry->group : nullptr;
}

GroupInUse::GroupInUse(int number) : m_entry(Find(number)) {
    if (!m_entry) return;
    m_entry->free.Lock();
    // The group may have gone during the wait; Release then leaves this object empty.
    if (!m_entry->group || m_entry->isRetired) Release();
}
void GroupInUse::Release() {
    m_entry->free.Unlock();
    if (m_entry->isRetired) m_entry->DeleteIfFree();
    m_entry.reset();
}
GroupInUse::~GroupInUse() {
    if (m_entry) Release();
}
QorGroup* GroupInUse::get() const { return m_entry ? m_entry->group : nullptr; }
