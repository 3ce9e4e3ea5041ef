#include "client/device/group/groupinuse.h"
#include "platform/base/sync.h"
#include <map>
#include <mutex>

struct GroupEntry {
    QorGroup* group;
    CSemaphore free;
    explicit GroupEntry(QorGroup* g) : group(g) {}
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
}  // namespace

int RegisterGroup(QorGroup& group) {
    std::lock_guard lock(g_groups.lock);
    g_groups.entries[g_groups.next] = std::make_shared<GroupEntry>(&group);
    return g_groups.next++;
}
void UnregisterGroup(int number) {
    const auto entry = Find(number);
    entry->free.Lock();
    entry->group = nullptr;
    entry->free.Unlock();
    std::lock_guard lock(g_groups.lock);
    g_groups.entries.erase(number);
}

QorGroup* FindGroup(int number) {
    const auto entry = Find(number);
    return entry ? entry->group : nullptr;
}

GroupInUse::GroupInUse(int number) : m_entry(Find(number)) {
    if (!m_entry) return;
    m_entry->free.Lock();
    if (m_entry->group) return;
    m_entry->free.Unlock();
    m_entry.reset();
}
GroupInUse::~GroupInUse() {
    if (m_entry) m_entry->free.Unlock();
}
QorGroup* GroupInUse::get() const { return m_entry ? m_entry->group : nullptr; }
