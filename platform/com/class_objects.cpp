/*
 * Keeps this process's class objects in a list that only grows, and finds them by class ID behind
 * a single root object. Their reference counts are constants, so they don't show whether the
 * server is in use; the module's lock count does. CreateInstance and LockServer take a module lock
 * through Enter, under the same mutex under which SuspendClasses reads the count: either the lock
 * comes first and the suspension fails, or the caller gets CO_E_SERVER_STOPPING.
 */
#include "platform/com/class_objects.h"
#include <algorithm>
#include <list>
#include <mutex>

namespace com {
namespace {
struct Immortal : virtual IUnknown {  // holding a class object doesn't keep its server alive; LockServer does
    ULONG AddRef() override { return 2; }
    ULONG Release() override { return 1; }
    using IUnknown::operator new, IUnknown::operator delete;
};
std::mutex& g_lock = *new std::mutex;
bool g_suspended = false;

// On true the caller owes one _Module.Unlock; on false no lock was taken.
bool Enter() {
    std::lock_guard lock(g_lock);
    if (!g_suspended) _Module.Lock();
    return !g_suspended;
}

struct ClassFactory final : Immortal, IClassFactory {
    explicit ClassFactory(const ComClass& c) : offered(c) {}
    const ComClass offered;
    HRESULT CreateInstance(IUnknown* outer, OutInterface out) override {
        if (!out) return E_POINTER;
        out = nullptr;
        if (outer) return CLASS_E_NOAGGREGATION;
        if (!Enter()) return CO_E_SERVER_STOPPING;
        const HRESULT h = offered.create(out);
        _Module.Unlock();
        return h;
    }
    HRESULT LockServer(BOOL lock) override {
        if (!lock)
            _Module.Unlock();
        else if (!Enter())
            return CO_E_SERVER_STOPPING;
        return S_OK;
    }
};
// A list, since Find returns an address that is used after the mutex is released: adding entries
// doesn't move the others.
auto& g_factories = *new std::list<ClassFactory>;

ClassFactory* Find(const CLSID& clsid) {
    std::lock_guard lock(g_lock);
    const auto at = std::find_if(g_factories.begin(), g_factories.end(),
                                 [&](const ClassFactory& f) { return f.offered.clsid == clsid; });
    return at == g_factories.end() ? nullptr : &*at;
}
struct Root final : Immortal, IClassObjects {
    HRESULT GetClassObject(const CLSID& clsid, OutInterface out) override {
        ClassFactory* factory = Find(clsid);
        return factory ? out = factory : REGDB_E_CLASSNOTREG;
    }
};
}  // namespace

IClassObjects* ClassObjects() {
    static auto* root = new Root;
    return root;
}
bool IsOfferedHere(const CLSID& clsid) { return Find(clsid) != nullptr; }
bool SuspendClasses() {
    std::lock_guard lock(g_lock);
    return g_suspended = _Module.GetLockCount() == 0;
}
}  // namespace com

void CoRegisterClasses(const std::vector<ComClass>& classes) {
    std::lock_guard lock(com::g_lock);
    // Put in front, so that of two entries with the same class ID the later is found.
    for (const ComClass& c : classes) com::g_factories.emplace_front(c);
}
