/*
 * Turns values into the text of a configuration file and back. FileTextOf writes an item, as a
 * float where it has one and otherwise as the item's own text. RegisterValue goes the other way
 * and picks parser and range by the start of the register's name. Numbers pass through Print and
 * Parse, whose standard conversions ignore the locale.
 */
#include "client/transfer/values.h"
#include "catalogue/modbuscatalogue.h"
#include "client/device/group/item.h"
#include "shared/qortools/numbers.h"
#include <bit>
#include <charconv>
#include <cmath>

namespace {
constexpr std::wstring_view kNan = L"NAN";
constexpr DWORD kNanBits = 0x7FA00000;  // what transmitters take for "not used"

// The whole text has to be the number, apart from blanks around it: " +12 " gives 12, "12a" and a
// blank text give nothing. from_chars takes no plus sign, so one is dropped, but "+-5" keeps its
// plus and fails. It does read "inf" and "nan", which isfinite turns away.
template <class T>
std::optional<T> Parse(std::wstring_view wide) {
    std::string text = ToUtf8(wide);
    text.erase(text.find_last_not_of(' ') + 1);
    text.erase(0, text.find_first_not_of(' '));
    if (text.starts_with('+') && !text.starts_with("+-")) text.erase(0, 1);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value)) return {};
    return value;
}
template <class... Form>
CString Print(Form... form) {
    // The largest double in fixed form has 309 digits before the point; with a sign and five
    // decimals that makes 316 characters.
    char text[400];
    const auto [end, error] = std::to_chars(text, std::end(text), form...);
    return error == std::errc() ? CString(text, end) : CString();
}
template <class T>
std::optional<VARIANT> WholeAs(const CString& text, std::int64_t lowest, std::int64_t highest) {
    const auto number = ParseWhole(text, lowest, highest);
    return number ? std::optional(VARIANT(T(*number))) : std::nullopt;
}
}  // namespace

CString FixedText(double value, int decimals) { return Print(value, std::chars_format::fixed, decimals); }
CString FloatText(float value) {
    if (std::isnan(value)) return CString(kNan);
    const CString text = FixedText(value, 5);
    // 0.1 gives "0.10000", which reads back as the same float and stays. 0.0000012 would give
    // "0.00000", so the shortest exact form is written instead.
    return Parse<float>(text) == value ? text : Print(value, std::chars_format::fixed);
}
std::optional<CString> FileTextOf(const ClientSideItem& item) {
    // GetFloatValue returns 0 when it has delivered a number.
    if (float number = 0; !item.GetFloatValue(number)) return FloatText(number);
    CString text;
    if (item.GetValue().vt == VT_EMPTY || item.GetValueText(text, false)) return {};
    return text;
}

std::optional<double> ParseDecimal(std::wstring_view text) { return Parse<double>(text); }
std::optional<float> ParseFloat(std::wstring_view text) {
    return text == kNan ? std::bit_cast<float>(kNanBits) : Parse<float>(text);
}
std::optional<std::int64_t> ParseWhole(std::wstring_view text, std::int64_t lowest, std::int64_t highest) {
    const auto number = Parse<std::int64_t>(text);
    return number && *number >= lowest && *number <= highest ? number : std::nullopt;
}

bool IsSameValue(const CString& one, const CString& other) {
    constexpr double kRounding = 1e-6;
    const auto a = ParseDecimal(one), b = ParseDecimal(other);
    // The tolerance is relative to the second value: 100.00005 matches 100, 100.001 doesn't, and
    // against 0 only 0 does.
    if (a && b) return std::abs(*a - *b) <= kRounding * std::abs(*b);
    CString first = one, second = other;
    QorUtility::TrimRight(first);
    QorUtility::TrimRight(second);
    return first == second;
}

bool IsTextRegister(std::wstring_view name) { return name.starts_with(L"str"); }
std::optional<VARIANT> RegisterValue(const CString& name, const CString& text) {
    if (IsTextRegister(name))
        return std::ssize(text) <= registerFacts(ToUtf8(name)).length ? std::optional(VARIANT(text)) : std::nullopt;
    if (name.starts_with(L"sfp")) return ParseFloat(text);
    if (name.starts_with(L"dw")) return WholeAs<DWORD>(text, 0, UINT32_MAX);
    if (name.starts_with(L"ns")) return WholeAs<LONG>(text, INT16_MIN, INT16_MAX);
    // A name with "b" holds 0 or 1, and any name not matched above holds 0 to 65535.
    return WholeAs<LONG>(text, 0, name.starts_with(L"b") ? 1 : UINT16_MAX);
}
