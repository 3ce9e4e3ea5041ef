/*
 * Keeps the books of one connection in both directions. Local objects get an id through Export,
 * and their entry holds a reference until Released has taken back as many sendings as Export
 * counted, or Clear drops the lot. Ids from the other side become proxies through Import, one per
 * id for as long as it is referenced. One mutex guards both halves, and after Clear nothing more
 * is exported.
 */
#include "platform/com/objecttable.h"
#include "platform/com/connection.h"
#include <algorithm>

// References are dropped outside the lock: an object's end may use the connection.
namespace com {
ObjectTable::ObjectTable(Connection& link, IUnknown* root) : m_link(link) {
    if (root) m_exports[kRoot] = {root, 0, 1};
}

ObjectTable::Reference ObjectTable::Export(IUnknown* object) {
    CComPtr<IUnknown> held(object);
    std::lock_guard lock(m_lock);
    if (m_closed) return {};
    const auto [at, isNew] = m_ids.try_emplace(object, m_next);
    Exported& e = m_exports[at->second];
    if (isNew) {
        ++m_next;
        e.interfaces = kInterfaces.of(object);
        e.object = std::move(held);
    }
    ++e.times;
    return {at->second, e.interfaces};
}
CComPtr<IUnknown> ObjectTable::Find(std::uint64_t id) {
    std::lock_guard lock(m_lock);
    const auto at = m_exports.find(id);
    return at == m_exports.end() ? nullptr : at->second.object;
}
void ObjectTable::Released(std::uint64_t id, std::uint32_t times) {
    // Declared before the lock, so it is destroyed after the lock has been released.
    CComPtr<IUnknown> gone;
    std::lock_guard lock(m_lock);
    const auto at = m_exports.find(id);
    if (id == kRoot || at == m_exports.end()) return;
    // After 3 exports a release of 2 leaves 1, and the object stays. The minimum makes a release
    // of 5 against 3 end at 0 instead of wrapping around.
    at->second.times -= std::min(times, at->second.times);
    if (at->second.times) return;
    gone = std::move(at->second.object);
    m_ids.erase(gone.get());
    m_exports.erase(at);
}
void ObjectTable::Clear() {
    decltype(m_exports) gone;
    std::lock_guard lock(m_lock);
    m_closed = true;
    gone.swap(m_exports);
    m_ids.clear();
}

std::uint64_t ObjectTable::HomeOf(IUnknown* object) const {
    const auto* remote = dynamic_cast<RemoteObject*>(object);
    return remote && remote->link.get() == &m_link ? remote->id : 0;
}
CComPtr<IUnknown> ObjectTable::Import(std::uint64_t id, std::uint32_t interfaces) {
    CComPtr<IUnknown> out;
    std::lock_guard lock(m_lock);
    RemoteObject*& proxy = m_proxies[id];
    if (!proxy) {
        proxy = kInterfaces.make();
        proxy->link = m_link.shared_from_this();
        proxy->id = id;
        proxy->interfaces = interfaces;
    }
    ++proxy->received;
    ++proxy->references;
    // Takes over the reference counted above; ObjectTable::AddRef would lock m_lock a second time.
    out.Attach(proxy);
    return out;
}
ULONG ObjectTable::AddRef(RemoteObject& proxy) {
    std::lock_guard lock(m_lock);
    return ++proxy.references;
}
ULONG ObjectTable::Release(RemoteObject& proxy) {
    std::lock_guard lock(m_lock);
    if (--proxy.references) return proxy.references;
    m_proxies.erase(proxy.id);
    return 0;
}
}  // namespace com
