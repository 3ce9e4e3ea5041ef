/*
 * Translates between the raw bytes of a field and a VARIANT. Numbers travel with the high byte
 * first; texts are one byte a character or packed into six bits each, and are filled up with
 * blanks when written. Reading tolerates a field longer than its number, while writing wants the
 * exact length.
 */
#include "server/hart/value.h"
#include "platform/com/opctypes.h"
#include "server/hart/frame.h"
#include <algorithm>
#include <bit>
#include <cmath>

using Item = CLoopgateDataItem;

namespace {
constexpr DWORD kNotANumber = 0x7FA00000;  // HART's own

// A numeric type's own value is its length in bytes; 0 marks a text or an unknown type.
std::size_t NumberLength(LONG dataType) {
    return dataType >= Item::Byte && dataType <= Item::Float ? std::size_t(dataType) : 0;
}

/// Whole numbers are unsigned on the line; a client may still mean the same bits as a signed one.
bool Fits(LONG value, std::size_t length) {
    // One byte takes -128 to 255, two take -32768 to 65535. Floats must not get here: with four
    // bytes the shift would leave the LONG.
    const LONG range = 1 << 8 * length;
    return value >= -range / 2 && value < range;
}
}  // namespace

std::string ToCharacters(std::wstring_view text) {
    std::string characters;
    for (wchar_t c : text) characters.push_back(c <= 0xFF ? char(c) : '?');
    return characters;
}

HRESULT ValueFromField(LONG dataType, std::span<const BYTE> field, bool swapWords, VARIANT& value) {
    if (dataType == Item::Text || dataType == Item::PackedText) {
        // Four characters take three bytes, so 6 bytes hold 8. Of 4 bytes only 5 whole characters
        // count, and the rest is cut off.
        std::string text = dataType == Item::PackedText ? UnpackAscii(field).substr(0, field.size() * 8 / 6)
                                                        : std::string(field.begin(), field.end());
        text.resize(std::min(text.size(), text.find('\0')));
        CString wide;
        // Without the cast a signed char such as 0xE9 would widen to 0xFFE9.
        for (char c : text) wide.push_back(BYTE(c));
        value = wide;
        return S_OK;
    }
    const std::size_t length = NumberLength(dataType);
    if (length == 0 || field.size() < length) return E_FAIL;
    DWORD bits = 0;
    for (std::size_t i = 0; i < length; ++i) bits = bits << 8 | field[i];
    // With swapped words the bytes 00 00 41 20 become 0x41200000, which is 10.0.
    if (dataType == Item::Float)
        value = std::bit_cast<float>(swapWords ? std::rotl(bits, 16) : bits);
    else
        value = LONG(bits);
    return S_OK;
}

VARIANT Placeholder(LONG dataType) {
    if (dataType == Item::Float) return 0.0f;
    return NumberLength(dataType) ? VARIANT(LONG(0)) : VARIANT(L"0");
}

HRESULT ValueToField(LONG dataType, const VARIANT& value, std::span<BYTE> field) {
    if (dataType == Item::Text || dataType == Item::PackedText) {
        std::string text = ToCharacters(value.bstrVal);
        // Cuts a long text as well as padding a short one: "FT-101" in a packed field of 6 bytes
        // gets two blanks.
        text.resize(dataType == Item::Text ? field.size() : field.size() * 8 / 6, ' ');
        const Bytes packed = dataType == Item::Text ? Bytes(text.begin(), text.end()) : PackAscii(text);
        std::copy_n(packed.begin(), std::min(packed.size(), field.size()), field.begin());
        return S_OK;
    }
    const std::size_t length = NumberLength(dataType);
    if (length == 0 || field.size() != length) return E_FAIL;
    if (dataType != Item::Float && !Fits(value.lVal, length)) return OPC_E_RANGE;
    // Every NaN goes out as the same pattern. Other values are taken as raw bits through ulVal, so
    // -1 in one byte is sent as 0xFF.
    const DWORD bits = dataType == Item::Float && std::isnan(value.fltVal) ? kNotANumber : value.ulVal;
    for (std::size_t i = 0; i < length; ++i) field[i] = BYTE(bits >> 8 * (length - 1 - i));
    return S_OK;
}
