// The stand-in for one object of another process.
#pragma once
#include "platform/com/method.h"

namespace com {
class Connection;

struct RemoteObject : virtual IUnknown {
    std::shared_ptr<Connection> link;
    std::uint64_t id = 0;
    std::uint32_t interfaces = 0;  ///< a bit for each interface of the list below
    std::uint32_t received = 0;    ///< how often the other side sent it; guarded with `references` by the object table
    ULONG references = 0;

    ULONG AddRef() override;
    ULONG Release() override;
    bool Supports(const IID&) const override;
    HRESULT CallRemote(const Method&, void** arguments) override;
};

/// All interfaces that cross process borders; see interfaces.cpp.
struct InterfaceList {
    RemoteObject* (*make)();
    std::uint32_t (*of)(IUnknown*);
    std::uint32_t (*bit)(const IID&);
};
extern const InterfaceList kInterfaces;

template <class... I>
struct ProxyOf final : RemoteObject, I... {
    static_assert(sizeof...(I) <= 32);
    static RemoteObject* Make() { return new ProxyOf; }
    static std::uint32_t Of(IUnknown* o) {
        std::uint32_t all = 0, bit = 1;
        ((all |= dynamic_cast<I*>(o) && o->Supports(I::iid) ? bit : 0, bit <<= 1), ...);
        return all;
    }
    static std::uint32_t Bit(const IID& iid) {
        std::uint32_t found = 0, bit = 1;
        ((found |= I::iid == iid ? bit : 0, bit <<= 1), ...);
        return found;
    }
};
}  // namespace com
