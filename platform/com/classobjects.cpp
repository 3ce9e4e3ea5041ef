/*
 * Offers the classes registered in this process through root objects, a new one for each call of
 * MakeClassObjects. For a class that it finds, a root makes a new factory with its own copy of the
 * entry and a reference to the root. Server locks are counted in the module and in the root, so
 * that a root which goes can give back what its client still held. Enter and SuspendClasses use
 * one mutex, so no lock slips in between the check for zero and the suspension.
 */
#include "platform/com/classobjects.h"
#include <algorithm>
#include <mutex>

namespace com {
namespace {
struct {
    std::mutex lock;
    bool suspended = false;
    std::vector<ComClass> classes;
}& g_offer = *new std::remove_reference_t<decltype(g_offer)>;

bool Enter() {
    std::lock_guard lock(g_offer.lock);
    if (!g_offer.suspended) _Module.Lock();
    return !g_offer.suspended;
}
bool Find(const CLSID& clsid, ComClass& found) {
    std::lock_guard lock(g_offer.lock);
    const auto& all = g_offer.classes;
    // Searched from the end: the class registered last wins when an ID occurs twice. The entry is
    // copied under the mutex, since a later registration may move the vector's elements.
    const auto at = std::find_if(all.rbegin(), all.rend(), [&](const ComClass& c) { return c.clsid == clsid; });
    if (at != all.rend()) found = *at;
    return at != all.rend();
}

// Holding a class object doesn't keep its server alive; LockServer does.
struct Root final : ComCounted, IClassObjects {
    std::atomic<int> locks = 0;
    ~Root() override {
        // Factories hold the root, so this runs only after they have gone too. With two locks left
        // it unlocks the module twice.
        for (; locks > 0; --locks) _Module.Unlock();
    }
    HRESULT GetClassObject(const CLSID& clsid, OutInterface out) override;
};
struct ClassFactory final : ComCounted, IClassFactory {
    ClassFactory(Root* r, const ComClass& c) : root(r), offered(c) {}
    const CComPtr<Root> root;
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
        if (lock && !Enter()) return CO_E_SERVER_STOPPING;
        if (lock) {
            ++root->locks;
            return S_OK;
        }
        // Two threads that unlock while the count is 1 can't both succeed: one changes 1 to 0, the
        // other then reads 0 and gets E_UNEXPECTED, without touching the module's count.
        int held = root->locks;
        while (held > 0 && !root->locks.compare_exchange_weak(held, held - 1)) {
        }
        if (held <= 0) return E_UNEXPECTED;
        _Module.Unlock();
        return S_OK;
    }
};
HRESULT Root::GetClassObject(const CLSID& clsid, OutInterface out) {
    ComClass offered;
    if (!Find(clsid, offered)) return REGDB_E_CLASSNOTREG;
    CComPtr<ClassFactory> factory;
    CreateObject(&factory, this, offered);
    return out = factory.get();
}
}  // namespace

CComPtr<IClassObjects> MakeClassObjects() {
    CComPtr<Root> root;
    CreateObject(&root);
    return root;
}
bool IsOfferedHere(const CLSID& clsid) {
    ComClass found;
    return Find(clsid, found);
}
bool SuspendClasses() {
    std::lock_guard lock(g_offer.lock);
    return g_offer.suspended = _Module.GetLockCount() == 0;
}
}  // namespace com

void CoRegisterClasses(const std::vector<ComClass>& classes) {
    std::lock_guard lock(com::g_offer.lock);
    com::g_offer.classes.insert(com::g_offer.classes.end(), classes.begin(), classes.end());
}
