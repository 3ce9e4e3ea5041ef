// Which objects one connection has handed out and received.
#pragma once
#include "platform/com/proxy.h"
#include <map>
#include <mutex>
#include <unordered_map>

namespace com {
class ObjectTable {
public:
    static constexpr std::uint64_t kRoot = 1;  ///< the one object that needs no introduction; never released
    explicit ObjectTable(Connection& link, IUnknown* root);

    // our objects
    struct Reference {
        std::uint64_t id;
        std::uint32_t interfaces;
    };
    Reference Export(IUnknown*);
    CComPtr<IUnknown> Find(std::uint64_t id);
    void Released(std::uint64_t id, std::uint32_t times);
    void Clear();  ///< the other side has gone: lets go of all that it held

    // theirs
    std::uint64_t HomeOf(IUnknown*) const;  ///< 0 unless the object lives on the other side
    /// The same object gives the same proxy.
    CComPtr<IUnknown> Import(std::uint64_t id, std::uint32_t interfaces);
    ULONG AddRef(RemoteObject&);
    ULONG Release(RemoteObject&);

private:
    struct Exported {
        CComPtr<IUnknown> object;
        std::uint32_t interfaces = 0, times = 0;
    };
    Connection& m_link;
    std::mutex m_lock;
    bool m_closed = false;
    std::unordered_map<std::uint64_t, Exported> m_exports;
    std::unordered_map<IUnknown*, std::uint64_t> m_ids;
    std::uint64_t m_next = kRoot + 1;
    std::unordered_map<std::uint64_t, RemoteObject*> m_proxies;
};
}  // namespace com
