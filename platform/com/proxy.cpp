/*
 * Lets a proxy live by its local reference count, which the object table keeps, and sends its
 * calls through the link to the other process.
 */
#include "platform/com/proxy.h"
#include "platform/com/connection.h"

namespace com {
ULONG RemoteObject::AddRef() { return link->objects.AddRef(*this); }
ULONG RemoteObject::Release() {
    if (const ULONG left = link->objects.Release(*this)) return left;
    // This comes before the delete, since id and received lie in this object.
    link->SendRelease(id, received);
    delete this;
    return 0;
}
bool Offers(IUnknown* object, const IID& iid) {
    return iid == IUnknown::iid || (kInterfaces.of(object) & kInterfaces.bit(iid));
}
bool RemoteObject::Supports(const IID& iid) const { return interfaces & kInterfaces.bit(iid); }
HRESULT RemoteObject::CallRemote(const Method& method, void** arguments) {
    const auto held = link;  // the call may end in the last release of this object
    return held->Call(id, method, arguments);
}
}  // namespace com
