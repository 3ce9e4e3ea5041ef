// How one interface method crosses a process border, made by the compiler from the method's own type.
#pragma once
#include "platform/com/wire.h"
#include <array>

namespace com {
/// A parameter's road: the caller's side sends and takes back, the object's side loads, passes and replies.
template <class P>
struct Param {  // a value, or a reference to a constant one
    using V = std::remove_cvref_t<P>;
    V value{};
    static void Send(Writer& w, const V& a) { w.Put(a); }
    static void Back(Reader&, const V&) {}
    void Load(Reader& r) { r.Get(value); }
    P Pass() { return value; }
    void Reply(Writer&) {}
};
template <class T>
struct Param<const T&> : Param<T> {
    const T& Pass() { return this->value; }
};
template <class T>
struct Param<T&> {
    T value{};
    // Nothing travels; the caller's variable is emptied at once, so it holds no stale value if no
    // reply comes.
    static void Send(Writer&, T& a) { a = T{}; }
    static void Back(Reader& r, T& a) { r.Get(a); }
    void Load(Reader&) {}
    T& Pass() { return value; }
    void Reply(Writer& w) { w.Put(value); }
};
template <class T>
requires(!std::is_base_of_v<IUnknown, T>) struct Param<T*> {  // a result that the caller may leave out
    T value{};
    static void Send(Writer&, T* a) {
        if (a) *a = T{};
    }
    static void Back(Reader& r, T* a) {
        T unwanted{};
        // Reply writes the value whether or not the caller wants it, so it has to be read here
        // too, or the next result would be read from the wrong place.
        r.Get(a ? *a : unwanted);
    }
    void Load(Reader&) {}
    T* Pass() { return &value; }
    void Reply(Writer& w) { w.Put(value); }
};
template <class T>
struct Param<const T*> {  // a value that the caller may leave out
    T value{};
    bool given = false;
    static void Send(Writer& w, const T* a) {
        // The flag goes first and Load reads it first: null is sent as false with no value after
        // it.
        w.Put(a != nullptr);
        if (a) w.Put(*a);
    }
    static void Back(Reader&, const T*) {}
    void Load(Reader& r) {
        r.Get(given);
        if (given) r.Get(value);
    }
    const T* Pass() { return given ? &value : nullptr; }
    void Reply(Writer&) {}
};
template <class T>
struct Param<std::span<const T>> {
    // Owns the elements; the span from Pass points into it and holds as long as this Param does.
    std::vector<T> value;
    static void Send(Writer& w, std::span<const T> a) { w.Put(a); }
    static void Back(Reader&, std::span<const T>) {}
    void Load(Reader& r) { r.Get(value); }
    std::span<const T> Pass() { return value; }
    void Reply(Writer&) {}
};
template <class I>
requires std::is_base_of_v<IUnknown, I>
struct Param<I*> {
    CComPtr<I> value;
    static void Send(Writer& w, I* a) { w.Put(static_cast<IUnknown*>(a)); }
    static void Back(Reader&, I*) {}
    void Load(Reader& r) { r.Get(value); }
    I* Pass() { return value; }
    void Reply(Writer&) {}
};
bool Offers(IUnknown*, const IID&);
template <>
struct Param<OutInterface> {
    IID wanted;
    CComPtr<IUnknown> value;
    static void Send(Writer& w, OutInterface& a) {
        w.Put(a.GetIid());
        a = nullptr;
    }
    static void Back(Reader& r, OutInterface& a) {
        // What the assignment returns becomes the outcome; without an object the outcome is left
        // as it was.
        if (const auto object = r.Object()) r.outcome = a = object.get();
    }
    void Load(Reader& r) { r.Get(wanted); }
    // Leads the callee back to this Param through Set, so the Param must stay where it is until
    // the method has returned.
    OutInterface Pass() { return {this, &Set, wanted}; }
    static HRESULT Set(void* self, IUnknown* object) {
        auto* param = static_cast<Param*>(self);
        // A null object and one without the wanted interface are treated alike: the result becomes
        // empty and Set returns E_NOINTERFACE.
        param->value = object && Offers(object, param->wanted) ? object : nullptr;
        return param->value ? S_OK : E_NOINTERFACE;
    }
    void Reply(Writer& w) { w.Put(value); }
};

template <class P>
inline constexpr bool kIsArray = false;
template <class T>
inline constexpr bool kIsArray<std::span<const T>> = true;

/// The arrays of one call belong together: a callee may rely on their one length.
template <class... P>
bool SameLengths(std::tuple<Param<P>...>& params) {
    return std::apply(
        [](auto&... p) {
            // SIZE_MAX means that no array has been seen yet. With lengths 3, 3 and 2 the first
            // sets 3, the second matches, and the third gives false, which makes Serve refuse the
            // call. Parameters that aren't spans count as fitting.
            [[maybe_unused]] std::size_t length = SIZE_MAX;
            [[maybe_unused]] const auto fits = [&]<class One>(std::type_identity<One>, auto& param) {
                if constexpr (kIsArray<One>) {
                    if (length == SIZE_MAX) length = param.value.size();
                    return length == param.value.size();
                } else
                    return true;
            };
            return (fits(std::type_identity<P>{}, p) && ...);
        },
        params);
}
}  // namespace com

struct Method {
    const char* name;
    std::uint64_t id;  ///< from the name and the whole type
    void (*send)(com::Writer&, void** arguments);
    void (*back)(com::Reader&, void** arguments);
    HRESULT (*serve)(IUnknown*, com::Reader&, com::Writer&);
    Method(const char* name, decltype(send), decltype(back), decltype(serve));  // enters itself into the table
    static const Method* Find(std::uint64_t id);
    static std::uint64_t Fingerprint();  ///< of all methods: two builds understand each other when it is the same
};

namespace com {
template <auto M, class T = decltype(M)>
struct MethodOf;
// Takes the method pointer's type apart into interface and parameters; a const method, or one that
// doesn't return HRESULT, doesn't match.
template <auto M, class I, class... P>
struct MethodOf<M, HRESULT (I::*)(P...)> {
    // The comma fold runs from left to right, so arguments are written, and results read, in
    // declared order.
    template <class F, std::size_t... K>
    static void Each([[maybe_unused]] F f, std::index_sequence<K...>) {
        (f(std::type_identity<P>{}, K), ...);
    }
    // a[k] is the address of the k-th argument; the cast restores the type that Call dropped, so
    // the arguments must agree with P in position and type.
    static void Send(Writer& w, void** a) {
        Each([&]<class One>(std::type_identity<One>,
                            std::size_t k) { Param<One>::Send(w, *static_cast<std::remove_reference_t<One>*>(a[k])); },
             std::index_sequence_for<P...>{});
    }
    static void Back(Reader& r, void** a) {
        Each([&]<class One>(std::type_identity<One>,
                            std::size_t k) { Param<One>::Back(r, *static_cast<std::remove_reference_t<One>*>(a[k])); },
             std::index_sequence_for<P...>{});
    }
    static HRESULT Serve(IUnknown* object, Reader& r, Writer& w) {
        CComPtr<I> target;
        if (FAILED(object->QueryInterface(&target))) return E_NOINTERFACE;
        std::tuple<Param<P>...> params;
        std::apply([&](auto&... p) { (p.Load(r), ...); }, params);
        // Checked before the method runs: a broken request, one with data left over or one with
        // unequal arrays doesn't reach it.
        if (!r.Ok() || !r.AtEnd() || !SameLengths<P...>(params)) return RPC_E_INVALID_DATA;
        return std::apply(
            [&](auto&... p) {
                // The results are written after the method has filled them, even when h is a
                // failure.
                const HRESULT h = (target->*M)(p.Pass()...);
                (p.Reply(w), ...);
                return h;
            },
            params);
    }
    // The text contains M itself, so it differs from method to method; the id and the fingerprint
    // are made from it.
    static const char* Name() { return __PRETTY_FUNCTION__; }
    // Call refers to it and so brings it into being; its constructor registers the method during
    // static initialization.
    static inline const Method info{Name(), &Send, &Back, &Serve};
};
}  // namespace com

template <auto M, class... A>
HRESULT IUnknown::Call(A&... a) {
    // Reduces the arguments to addresses. The closing null keeps the array from being empty for a
    // method without parameters.
    void* arguments[] = {const_cast<void*>(static_cast<const void*>(std::addressof(a)))..., nullptr};
    return CallRemote(com::MethodOf<M>::info, arguments);
}
