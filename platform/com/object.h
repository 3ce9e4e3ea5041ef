// Writing a component: derive from ComObject and from its interfaces, make it with CreateObject.
#pragma once
#include "platform/com/unknown.h"
#include <atomic>

/// Counts what keeps a server process alive: its objects, and locks by hand.
class CComModule {
public:
    void Lock() { ++m_locks; }
    void Unlock() {
        if (--m_locks == 0)
            if (auto f = onIdle.load()) f();
    }
    LONG GetLockCount() const { return m_locks; }
    std::atomic<void (*)()> onIdle = nullptr;

private:
    std::atomic<LONG> m_locks = 0;
};
extern CComModule _Module;

/// Counts its references and ends with the last.
class ComCounted : public virtual IUnknown {
public:
    ComCounted() = default;
    ComCounted(const ComCounted&) = delete;
    ULONG AddRef() override { return ++m_references; }
    ULONG Release() override {
        const ULONG left = --m_references;
        if (left) return left;
        m_references = 1u << 30;  // a pointer taken inside the destructor must not delete again
        delete this;
        return 0;
    }

private:
    std::atomic<ULONG> m_references = 0;
};

/// Keeps its server's process alive as well.
class ComObject : public ComCounted {
public:
    ComObject() { _Module.Lock(); }

protected:
    ~ComObject() override { _Module.Unlock(); }
};

/// The only way to make a component. Runs its `HRESULT FinalConstruct()` when it has one.
template <class T>
HRESULT CreateObject(CComPtr<T>* out, auto&&... arguments) {
    CComPtr<T> object(new T(std::forward<decltype(arguments)>(arguments)...));
    if constexpr (requires { object->FinalConstruct(); })
        if (const HRESULT h = object->FinalConstruct(); FAILED(h)) return h;
    *out = std::move(object);
    return S_OK;
}
