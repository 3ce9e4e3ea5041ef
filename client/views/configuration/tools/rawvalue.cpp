#include "client/views/configuration/tools/rawvalue.h"
#include "platform/base/locale.h"
#include "platform/base/variant.h"
#include "shared/qortools/numbers.h"
#include <array>
#include <bit>
#include <charconv>
#include <utility>

namespace {
DWORD SwapHalves(DWORD v) { return std::rotl(v, 16); }

/// Each order undoes itself. The float travels as its bits, also where they look like no number.
VARIANT ReorderFloatBytes(const VARIANT& value, int order) {
    const auto b = std::bit_cast<std::array<BYTE, 4>>(value.ulVal);
    const std::array<BYTE, 4> orders[] = {
        {b[2], b[3], b[0], b[1]}, b, {b[3], b[2], b[1], b[0]}, {b[1], b[0], b[3], b[2]}};
    return order >= 0 && order < 4 ? VARIANT(std::bit_cast<float>(orders[order])) : value;
}
std::optional<CString> ReorderFloat(const CString& text, int order) {
    VARIANT number, reordered;
    if (VariantChangeType(number, VARIANT(text), VT_R4) != S_OK) return {};
    VariantChangeType(reordered, ReorderFloatBytes(number, order), VT_BSTR);
    return reordered.bstrVal;
}

/// Works both ways.
std::optional<CString> ReorderWhole(std::optional<std::int64_t> n, ModbusType type) {
    if (!n) return {};
    if (type == ModbusType::Bool) return std::to_wstring(*n != 0);
    if (type == ModbusType::Int16 && std::in_range<std::int16_t>(*n)) return std::to_wstring(*n);
    if (type == ModbusType::UInt16 && std::in_range<std::uint16_t>(*n)) return std::to_wstring(*n);
    if (type == ModbusType::Int32 && std::in_range<std::int32_t>(*n))
        return std::to_wstring(std::int32_t(SwapHalves(DWORD(*n))));
    if (type == ModbusType::UInt32 && std::in_range<std::uint32_t>(*n)) return std::to_wstring(SwapHalves(DWORD(*n)));
    return {};
}
}  // namespace

std::optional<std::int64_t> ParseWholeNumber(CString text, int base) {
    QorUtility::TrimRight(text);
    const std::string digits = ToUtf8(text);
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, base);
    if (error != std::errc() || end != digits.data() + digits.size()) return {};
    return number;
}

int CountBytes(ModbusType type, int textLength) {
    if (type == ModbusType::String) return textLength;
    return type == ModbusType::Bool ? 1 : type == ModbusType::Int16 || type == ModbusType::UInt16 ? 2 : 4;
}

std::optional<CString> ToServerText(const CString& typed, RawFormat format) {
    if (format.type == ModbusType::String) return typed;
    if (format.type != ModbusType::Float)
        return ReorderWhole(ParseWholeNumber(typed, format.isHex ? 16 : 10), format.type);
    if (QorUtility::IsAmbiguousNumber(typed)) return {};
    return ReorderFloat(QorUtility::GetWriteFormatString(typed), format.byteOrder);
}
CString ToShownText(const CString& servers, RawFormat format) {
    if (format.type == ModbusType::String) return servers;
    if (format.type == ModbusType::Float) {
        CString text = ReorderFloat(servers, format.byteOrder).value_or(L"");
        const std::size_t point = text.find(L'.');
        return point == text.npos ? text : text.replace(point, 1, UserLocale().numbers.decimal);
    }
    const CString text = ReorderWhole(ParseWholeNumber(servers), format.type).value_or(L"");
    return format.isHex ? ValueDecimalToHex(text, format.type) : text;
}

bool IsHexText(const CString& text) { return text.find_first_not_of(L"0123456789ABCDEFabcdef") == text.npos; }
CString ValueHexToDecimal(const CString& text) {
    const auto number = ParseWholeNumber(text, 16);
    return number ? std::to_wstring(*number) : text;
}
CString ValueDecimalToHex(const CString& text, ModbusType type) {
    const auto number = ParseWholeNumber(text);
    if (!number || !std::in_range<DWORD>(*number)) return text;
    return type == ModbusType::UInt32 ? Format(L"%08X", DWORD(*number)) : Format(L"%04X", DWORD(*number));
}
