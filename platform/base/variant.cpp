/*
 * Converts a VARIANT to another type. Arrays are converted element by element, and ChangeScalar
 * does the work for one value. Some pairs with text have a direct way; the others pass through a
 * double, which holds 32-bit whole numbers exactly, and are then checked against the range of the
 * target. Results are built in a local value and moved to the destination on success, so a failure
 * leaves it alone.
 */
#include "platform/base/variant.h"
#include <bit>
#include <charconv>
#include <cmath>
#include <optional>

VARIANT VARIANT::Date(double v) {
    VARIANT date(v);
    date.vt = VT_DATE;
    return date;
}
VARIANT VARIANT::Array(VARTYPE of, std::vector<VARIANT> elements) {
    VARIANT array;
    array.vt = VT_ARRAY | of;
    array.elements = std::move(elements);
    return array;
}

namespace {
// VT_BOOL and VT_ERROR count as whole numbers too, so True read as a number is -1.
bool IsWhole(VARTYPE t) {
    return t == VT_I1 || t == VT_I2 || t == VT_I4 || t == VT_INT || t == VT_ERROR || t == VT_BOOL || t == VT_UI1 ||
           t == VT_UI2 || t == VT_UI4 || t == VT_UINT;
}
// Tells which union member to read: a VT_UI4 of 4294967295 would be -1 through lVal.
bool IsUnsigned(VARTYPE t) { return t == VT_UI1 || t == VT_UI2 || t == VT_UI4 || t == VT_UINT; }

// from_chars keeps to the rules of "C" whatever the locale, but takes neither leading blanks nor a
// plus sign, so both are removed first.
template <class T = double>
std::optional<T> ParseNumber(std::wstring_view wide) {
    std::string text = ToUtf8(wide);
    const auto first = text.find_first_not_of(" \t"), last = text.find_last_not_of(" \t\r\n");
    if (first == text.npos) return {};
    text = text.substr(first, last - first + 1);
    if (text[0] == '+') text.erase(0, 1);
    T value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Text must be used up to its end, so "12abc" is no number. from_chars also accepts "inf" and
    // "nan", which the last test refuses.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return {};
    return value;
}
// An empty variant counts as 0, but empty text has no number. VT_NULL and other types without a
// case give nothing, which ChangeScalar reports as a type mismatch.
std::optional<double> NumberOf(const VARIANT& v) {
    switch (v.vt) {
        case VT_EMPTY:
            return 0;
        case VT_R4:
            return v.fltVal;
        case VT_R8:
        case VT_DATE:
        case VT_CY:
            return v.dblVal;
        case VT_BSTR:
            return ParseNumber(v.bstrVal);
        default:
            if (!IsWhole(v.vt)) return {};
            return IsUnsigned(v.vt) ? double(v.ulVal) : double(v.lVal);
    }
}
// Writes the float's bits in hexadecimal, so that ParseBits can restore them: 0x7FC00000 becomes
// nan(7FC00000).
CString NameOfBits(const VARIANT& f) { return (std::isnan(f.fltVal) ? L"nan" : L"inf") + Format(L"(%X)", f.ulVal); }
/// As many digits as tell the value from its neighbours; with an exponent only where there would be many zeros.
template <class T>
CString Shortest(T value) {
    char text[40];
    char* const last = text + sizeof text;
    if constexpr (std::is_floating_point_v<T>) {
        const T size = std::abs(value);
        // The fixed form is asked for by name, because plain to_chars takes whichever is shorter
        // and would write 100000 as 1e+05. NaN and infinity fail these comparisons and go to the
        // plain call.
        if (size == 0 || (size >= T(1e-5) && size < T(1e15)))
            return CString(text, std::to_chars(text, last, value, std::chars_format::fixed).ptr);
    }
    return CString(text, std::to_chars(text, last, value).ptr);
}
HRESULT ToText(const VARIANT& from, VARIANT& to) {
    switch (from.vt) {
        case VT_EMPTY:
            to = VARIANT(L"");
            return S_OK;
        case VT_BOOL:
            to = VARIANT(from.lVal ? L"True" : L"False");
            return S_OK;
        case VT_R4:
            // Shortened as a float: 0.1f gives 0.1, where its value as a double would give
            // 0.10000000149011612.
            to = VARIANT(std::isfinite(from.fltVal) ? Shortest(from.fltVal) : NameOfBits(from));
            return S_OK;
        case VT_R8:
        case VT_DATE:
        case VT_CY:
            to = VARIANT(Shortest(from.dblVal));
            return S_OK;
        default:
            if (!IsWhole(from.vt)) return DISP_E_TYPEMISMATCH;
            to = VARIANT(IsUnsigned(from.vt) ? Shortest(from.ulVal) : Shortest(from.lVal));
            return S_OK;
    }
}
/// Text that a float without a value became. It keeps the bits: they may be those of a number in another byte order.
bool ParseBits(const CString& wide, VARIANT& to) {
    const std::string text = ToUtf8(wide);
    if (!(text.starts_with("nan(") || text.starts_with("inf(")) || !text.ends_with(')')) return false;
    const char* const last = text.data() + text.size() - 1;
    std::uint32_t bits = 0;
    const auto [end, error] = std::from_chars(text.data() + 4, last, bits, 16);
    // Written even when the text is then refused, so the caller must pass a scratch value. Bits of
    // an ordinary number, as in nan(3F800000), are refused.
    to = VARIANT(std::bit_cast<float>(bits));
    return error == std::errc() && end == last && !std::isfinite(to.fltVal);
}
HRESULT ToWhole(double number, VARTYPE type, VARIANT& to) {
    double low = -2147483648.0, high = 2147483647.0;
    switch (type) {
        case VT_I1:
            low = -128, high = 127;
            break;
        case VT_I2:
            low = -32768, high = 32767;
            break;
        case VT_UI1:
            low = 0, high = 255;
            break;
        case VT_UI2:
            low = 0, high = 65535;
            break;
        case VT_UI4:
        case VT_UINT:
            low = 0, high = 4294967295.0;
            break;
        default:
            break;
    }
    // With the default rounding mode 2.5 becomes 2 and 3.5 becomes 4. The range is tested after
    // rounding: for VT_UI1, 255.4 fits as 255 and 255.5 overflows as 256.
    const double whole = std::nearbyint(number);
    // The negation also refuses NaN, whose conversion to a whole number would be undefined.
    if (!(whole >= low && whole <= high)) return DISP_E_OVERFLOW;
    // Clears all 64 bits before the 32-bit store, because operator== compares the whole of `bits`.
    to = VARIANT();
    to.vt = type;
    if (IsUnsigned(type))
        to.ulVal = ULONG(whole);
    else
        to.lVal = LONG(whole);
    return S_OK;
}
HRESULT ChangeScalar(VARIANT& to, const VARIANT& from, VARTYPE type) {
    if (from.vt == type) {
        to = VARIANT(from);
        return S_OK;
    }
    VARIANT out;
    if (type == VT_BSTR) {
        const HRESULT h = ToText(from, out);
        if (SUCCEEDED(h)) to = std::move(out);
        return h;
    }
    // Just these two spellings are words for a truth value. Other text must be a number: "0" gives
    // false, and "true" is a type mismatch.
    if (type == VT_BOOL && from.vt == VT_BSTR && (from.bstrVal == L"True" || from.bstrVal == L"False")) {
        to = VARIANT(from.bstrVal == L"True");
        return S_OK;
    }
    if (type == VT_R4 && from.vt == VT_BSTR) {
        const std::optional<float> single = ParseNumber<float>(from.bstrVal);  // a double between would round twice
        if (single || ParseBits(from.bstrVal, out)) {
            to = single ? VARIANT(*single) : std::move(out);
            return S_OK;
        }
    }
    // Text outside a float's range comes here as well: "1e39" is a valid double and then overflows
    // below, while "1e-50" becomes 0.
    const std::optional<double> number = NumberOf(from);
    if (!number) return DISP_E_TYPEMISMATCH;
    switch (type) {
        case VT_EMPTY:
            break;
        case VT_BOOL:
            out = VARIANT(*number != 0);
            break;
        case VT_R4:
            // The limit is the largest finite float. Infinity and NaN pass, since a float can hold
            // them.
            if (std::isfinite(*number) && std::abs(*number) > 3.4028234663852886e38) return DISP_E_OVERFLOW;
            out = VARIANT(float(*number));
            break;
        case VT_R8:
        case VT_DATE:
        case VT_CY:
            out = VARIANT(*number);
            out.vt = type;
            break;
        default:
            if (!IsWhole(type)) return DISP_E_TYPEMISMATCH;
            if (const HRESULT h = ToWhole(*number, type, out); FAILED(h)) return h;
    }
    to = std::move(out);
    return S_OK;
}
}  // namespace

HRESULT VariantChangeType(VARIANT& to, const VARIANT& from, VARTYPE type) {
    if (!(from.vt & VT_ARRAY) && !(type & VT_ARRAY)) return ChangeScalar(to, from, type);
    if (!(from.vt & VT_ARRAY) || !(type & VT_ARRAY)) return DISP_E_TYPEMISMATCH;
    // The elements still have their old types at this point; the loop converts them in place,
    // which works because ChangeScalar allows `to` and `from` to be the same. One failing element
    // drops the whole copy.
    VARIANT out = VARIANT::Array(VARTYPE(type & ~VT_ARRAY), from.elements);
    out.lowerBound = from.lowerBound;
    for (VARIANT& e : out.elements)
        if (const HRESULT h = ChangeScalar(e, e, VARTYPE(type & ~VT_ARRAY)); FAILED(h)) return h;
    to = std::move(out);
    return S_OK;
}
