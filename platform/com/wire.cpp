/*
 * Writes variants and object references as bytes and reads them back in the same order. An object
 * travels as a tag and an id: one that lives in the writer's process is exported with its
 * interface bits and imported by the reader, while one that came from the reader goes home under
 * its own id.
 */
#include "platform/com/wire.h"
#include "platform/com/objecttable.h"

namespace com {
void Writer::PutScalar(const VARIANT& v) {
    if (v.vt == VT_BSTR)
        Put(v.bstrVal);
    else
        Put(v.bits);
}
void Writer::Put(const VARIANT& v) {
    Put(v.vt);
    if (!(v.vt & VT_ARRAY)) return PutScalar(v);
    Put(v.lowerBound);
    Put(std::uint32_t(v.elements.size()));
    for (const VARIANT& e : v.elements) PutScalar(e);
}

void Reader::GetScalar(VARIANT& v) {
    if (v.vt == VT_BSTR)
        Get(v.bstrVal);
    else
        Get(v.bits);
}
void Reader::Get(VARIANT& v) {
    v = {};
    Get(v.vt);
    if (!(v.vt & VT_ARRAY)) return GetScalar(v);
    Get(v.lowerBound);
    std::uint32_t n = 0;
    Get(n);
    // The count isn't used to reserve memory: a huge one ends with the data and fails the read.
    for (; n && Check(!AtEnd()); --n) {
        VARIANT& e = v.elements.emplace_back();
        e.vt = VARTYPE(v.vt & ~VT_ARRAY);
        GetScalar(e);
    }
}

enum : std::uint8_t { kNothing, kReaders, kWriters };  // whose object it is
void Writer::Put(IUnknown* object) {
    if (!object) return Put(kNothing);
    if (const std::uint64_t id = m_objects->HomeOf(object)) {
        m_returned.emplace_back(object);
        Put(kReaders);
        return Put(id);
    }
    const auto [id, interfaces] = m_objects->Export(object);
    Put(kWriters);
    Put(id);
    Put(interfaces);
}
CComPtr<IUnknown> Reader::Object() {
    std::uint8_t whose = kNothing;
    std::uint64_t id = 0;
    std::uint32_t interfaces = 0;
    Get(whose);
    if (whose == kNothing) return {};
    Get(id);
    if (whose == kWriters) Get(interfaces);
    CComPtr<IUnknown> found;
    if (m_ok && whose == kWriters)
        found = m_objects->Import(id, interfaces);
    else if (m_ok && whose == kReaders)
        found = m_objects->Find(id);
    // A null object has returned above, so an empty pointer here means an unknown tag or an object
    // that couldn't be had.
    Check(found);
    return found;
}
}  // namespace com
