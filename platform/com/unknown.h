// Interfaces and counted pointers.
#pragma once
#include "platform/base/guid.h"
#include "platform/com/results.h"
#include <memory>
#include <type_traits>
#include <utility>

template <class I>
class CComPtr;
struct Method;  // one method as it crosses a process border; see method.h

/// An interface derives from this one virtually and has an `iid`. A method whose default body is
/// `Call<&Interface::Method>(its parameters)` can be called across processes; a pure one stays inside its own.
struct IUnknown {
    static constexpr IID iid{"00000000-0000-0000-C000-000000000046"};
    virtual ULONG AddRef() = 0;
    virtual ULONG Release() = 0;  ///< answers the references left; a remote object counts this process's only
    /// Any interface the object has; within the process also its class.
    template <class I>
    HRESULT QueryInterface(CComPtr<I>* out);

    virtual bool Supports(const IID&) const { return true; }  ///< a remote object asks its list
    virtual HRESULT CallRemote(const Method&, void** /*arguments*/) { return E_NOTIMPL; }

protected:
    virtual ~IUnknown() = default;
    template <class T>
    friend HRESULT CreateObject(CComPtr<T>* out, auto&&... arguments);
    static void* operator new(std::size_t size) { return ::operator new(size); }
    static void operator delete(void* p) { ::operator delete(p); }  // keeps "delete pointer" from compiling elsewhere
    template <auto M, class... A>
    [[gnu::noinline]] HRESULT Call(A&... arguments);  // its code lies in platform_com alone, so it must stay a symbol
};

template <class I>
class CComPtr {
public:
    CComPtr() = default;
    CComPtr(I* p) : m_p(p) {
        if (m_p) m_p->AddRef();
    }
    CComPtr(const CComPtr& o) : CComPtr(o.m_p) {}
    CComPtr(CComPtr&& o) noexcept : m_p(std::exchange(o.m_p, nullptr)) {}
    template <class D>
    requires std::is_convertible_v<D*, I*> CComPtr(const CComPtr<D>& o) : CComPtr(static_cast<I*>(o.get())) {}
    ~CComPtr() { Release(); }
    CComPtr& operator=(CComPtr o) noexcept {
        std::swap(m_p, o.m_p);
        return *this;
    }
    /// Takes over a reference that was counted already.
    void Attach(I* p) {
        if (I* before = std::exchange(m_p, p)) before->Release();
    }
    /// Answers the references left, 0 for an empty pointer.
    ULONG Release() {
        I* p = std::exchange(m_p, nullptr);
        return p ? p->Release() : 0;
    }
    I* get() const { return m_p; }
    I* operator->() const { return m_p; }
    operator I*() const { return m_p; }

private:
    I* m_p = nullptr;
};

template <class I>
HRESULT IUnknown::QueryInterface(CComPtr<I>* out) {
    if (!out) return E_POINTER;
    I* found = dynamic_cast<I*>(this);
    if constexpr (requires { I::iid; })
        if (found && !std::is_same_v<I, IUnknown> && !Supports(I::iid)) found = nullptr;
    *out = CComPtr<I>(found);
    return found ? S_OK : E_NOINTERFACE;
}

/// Takes the address of any counted interface pointer: "riid, ppv" in one safe parameter. Whoever fills it assigns an
/// object and returns the outcome: `return out = object.get();`
class OutInterface {
public:
    using Fill = HRESULT (*)(void* slot, IUnknown* object);
    template <class I>
    OutInterface(CComPtr<I>* out) : OutInterface(out, &Set<I>, I::iid) {}
    OutInterface(void* slot, Fill fill, const IID& iid) : m_slot(slot), m_fill(fill), m_iid(iid) {}
    HRESULT operator=(IUnknown* object) const { return m_slot ? m_fill(m_slot, object) : E_POINTER; }
    explicit operator bool() const { return m_slot != nullptr; }
    const IID& GetIid() const { return m_iid; }

private:
    template <class I>
    static HRESULT Set(void* slot, IUnknown* object) {
        auto* out = static_cast<CComPtr<I>*>(slot);
        if (object) return object->QueryInterface(out);
        *out = {};
        return E_NOINTERFACE;
    }
    void* m_slot;
    Fill m_fill;
    IID m_iid;
};
