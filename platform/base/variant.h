// A value with its type. It owns what it holds: nothing to clear, nothing to free.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"
#include <tuple>
#include <vector>

enum VARTYPE : WORD {
    VT_EMPTY = 0,
    VT_NULL = 1,
    VT_I2 = 2,
    VT_I4 = 3,
    VT_R4 = 4,
    VT_R8 = 5,
    VT_CY = 6,
    VT_DATE = 7,
    VT_BSTR = 8,
    VT_ERROR = 10,
    VT_BOOL = 11,
    VT_I1 = 16,
    VT_UI1 = 17,
    VT_UI2 = 18,
    VT_UI4 = 19,
    VT_INT = 22,
    VT_UINT = 23,
    VT_ARRAY = 0x2000
};
constexpr VARTYPE operator|(VARTYPE a, VARTYPE b) { return VARTYPE(WORD(a) | WORD(b)); }

struct VARIANT {
    VARTYPE vt = VT_EMPTY;
    union {  // narrow whole numbers are stored widened: lVal is right for all of them
        std::uint64_t bits = 0;
        LONG lVal;
        ULONG ulVal;
        float fltVal;
        double dblVal;
        LONG lowerBound;  ///< of VT_ARRAY: the index of its first element
    };
    CString bstrVal;
    std::vector<VARIANT> elements;  ///< of VT_ARRAY: scalars of the type beside the flag

    VARIANT() = default;
    VARIANT(std::int8_t v) : vt(VT_I1) { lVal = v; }
    VARIANT(std::int16_t v) : vt(VT_I2) { lVal = v; }
    VARIANT(std::int32_t v) : vt(VT_I4) { lVal = v; }
    VARIANT(std::uint8_t v) : vt(VT_UI1) { ulVal = v; }
    VARIANT(std::uint16_t v) : vt(VT_UI2) { ulVal = v; }
    VARIANT(std::uint32_t v) : vt(VT_UI4) { ulVal = v; }
    VARIANT(float v) : vt(VT_R4) { fltVal = v; }
    VARIANT(double v) : vt(VT_R8) { dblVal = v; }
    VARIANT(bool v) : vt(VT_BOOL) { lVal = v ? -1 : 0; }
    VARIANT(CString v) : vt(VT_BSTR), bstrVal(std::move(v)) {}
    VARIANT(const wchar_t* v) : vt(VT_BSTR), bstrVal(v ? v : L"") {}
    template <class T>
    VARIANT(T*) = delete;  // a pointer would silently become VT_BOOL
    template <class T>
    requires(std::is_same_v<T, long> || std::is_same_v<T, unsigned long>) VARIANT(T)
    = delete;  // 64 bits here
    static VARIANT Date(double v);
    static VARIANT Array(VARTYPE of, std::vector<VARIANT> elements);

    auto fields() { return std::tie(vt, bits, bstrVal, elements); }  ///< what crosses a process border
    bool operator==(const VARIANT& o) const {                        // floats as bits: a NaN equals itself
        return vt == o.vt && bits == o.bits && bstrVal == o.bstrVal && elements == o.elements;
    }
};

/// Converts as the platform does: text by the rules of "C", halves to even, DISP_E_OVERFLOW out of range,
/// DISP_E_TYPEMISMATCH for text that isn't wholly a number. `to` is left alone on failure and may be `from`.
HRESULT VariantChangeType(VARIANT& to, const VARIANT& from, VARTYPE type);
