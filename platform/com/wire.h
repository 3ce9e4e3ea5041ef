// Values as bytes. Both ends run the same build on the same machine, so numbers travel as they lie in memory.
#pragma once
#include "platform/base/time.h"
#include "platform/base/variant.h"
#include "platform/com/unknown.h"
#include <cstring>
#include <span>
#include <string>
#include <tuple>
#include <vector>

namespace com {
class ObjectTable;

// The tuple from fields() has to hold references, because Get writes through it. Its order is the
// order on the wire in both directions.
template <class T>
concept Record = requires(T& v) {
    v.fields();
};
// Types that may be copied byte by byte. The exceptions have their own overloads: a pointer means
// nothing in another process, a bool must not receive arbitrary bytes, and FILETIME is converted
// to a shared time.
template <class T>
concept Flat = std::is_trivially_copyable_v<T> && !std::is_pointer_v<T> && !Record<T> && !std::is_same_v<T, bool> &&
               !std::is_same_v<T, FILETIME>;

class Writer {
public:
    // The first head bytes are zero and lie before all values, so that a header can be filled in
    // later without moving anything.
    explicit Writer(ObjectTable* objects, std::size_t head) : m_objects(objects) {
        data.reserve(256);
        data.resize(head);
    }
    std::vector<char> data;

    void Raw(const void* p, std::size_t n) {
        const std::size_t at = data.size();
        data.resize(at + n);
        // An empty array may have a null data pointer, which memcpy doesn't allow even for 0
        // bytes.
        if (n) std::memcpy(data.data() + at, p, n);
    }
    template <Flat T>
    void Put(const T& v) {
        Raw(&v, sizeof v);
    }
    void Put(bool v) { Put(std::uint8_t(v)); }
    void Put(FILETIME t) { Put(ToSharedTime(t)); }
    void Put(const CString& text) { PutArray(std::span(text)); }
    void Put(const VARIANT&);
    void Put(IUnknown* object);
    template <class I>
    void Put(const CComPtr<I>& object) {
        Put(static_cast<IUnknown*>(object.get()));
    }
    template <Record T>
    void Put(const T& v) {
        std::apply([&](const auto&... f) { (Put(f), ...); }, const_cast<T&>(v).fields());
    }
    template <class T>
    void Put(const std::vector<T>& v) {
        PutArray(std::span(v));
    }
    template <class T>
    void Put(std::span<const T> v) {
        PutArray(v);
    }

private:
    template <class T, std::size_t N>
    void PutArray(std::span<T, N> v) {
        // The count goes first, in 32 bits, then the elements: flat ones as one block, others one
        // by one. Three 32-bit numbers take 4 + 12 = 16 bytes.
        Put(std::uint32_t(v.size()));
        if constexpr (Flat<std::remove_const_t<T>>)
            Raw(v.data(), v.size_bytes());
        else
            for (const auto& e : v) Put(e);
    }
    void PutScalar(const VARIANT&);
    ObjectTable* m_objects;
    std::vector<CComPtr<IUnknown>> m_returned;  // alive until the other side has its own reference again
};

/// Reads what may be nonsense: everything is checked, and nothing grows before its data has come.
class Reader {
public:
    Reader(std::span<const char> data, ObjectTable* objects) : m_left(data), m_objects(objects) {}
    bool Ok() const { return m_ok; }
    bool AtEnd() const { return m_left.empty(); }
    void Fail() { m_ok = false; }
    HRESULT outcome = S_OK;  ///< why an object that came back didn't suit the caller

    template <Flat T>
    void Get(T& v) {
        Raw(&v, sizeof v);
    }
    void Get(bool& v) {
        std::uint8_t byte = 0;
        Get(byte);
        v = byte != 0;
    }
    void Get(FILETIME& t) {
        std::uint64_t shared = 0;
        Get(shared);
        t = FromSharedTime(shared);
    }
    void Get(CString& text) { GetFlatArray(text); }
    void Get(VARIANT&);
    template <class I>
    void Get(CComPtr<I>& object) {
        const CComPtr<IUnknown> found = Object();
        // A null object is no failure and leaves the caller's pointer as it was. One without the
        // wanted interface fails the whole read.
        if (found && FAILED(found->QueryInterface(&object))) Fail();
    }
    template <Record T>
    void Get(T& v) {
        std::apply([&](auto&... f) { (Get(f), ...); }, v.fields());
    }
    template <class T>
    void Get(std::vector<T>& v) {
        if constexpr (Flat<T>)
            GetFlatArray(v);
        else {
            std::uint32_t n = 0;
            Get(n);
            v.clear();
            for (; n && Check(!AtEnd()); --n) Get(v.emplace_back());
        }
    }
    CComPtr<IUnknown> Object();

private:
    // Once false, m_ok stays false and later reads copy nothing. So a caller can read a whole row
    // of values and ask Ok() once at the end.
    bool Check(bool fine) { return m_ok = m_ok && fine; }
    void Raw(void* to, std::size_t n) {
        if (!n || !Check(n <= m_left.size())) return;
        std::memcpy(to, m_left.data(), n);
        m_left = m_left.subspan(n);
    }
    template <class Array>
    void GetFlatArray(Array& v) {
        std::uint32_t n = 0;
        Get(n);
        // Dividing avoids the overflow that a multiplication by a huge count could bring, and the
        // check comes before the resize. With 20 bytes left and 4-byte elements at most 5 fit, so
        // a count of 1000 fails without taking memory.
        if (!Check(n <= m_left.size() / sizeof v[0])) return;
        v.resize(n);
        Raw(v.data(), n * sizeof v[0]);
    }
    void GetScalar(VARIANT&);
    std::span<const char> m_left;
    ObjectTable* m_objects;
    bool m_ok = true;
};
}  // namespace com
