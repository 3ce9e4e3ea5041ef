/*
 * Converts one value between Modbus registers and a VARIANT, in both directions. RegisterCount()
 * says how many words a format needs and both conversions ask it first, so an unknown type or too
 * short a span ends in E_FAIL before a word is touched. Reading builds the variant that suits the
 * register type and then changes it to the type asked for. Writing goes the other way: it changes
 * the variant to a plain type first and splits that into words. Nothing is kept between calls.
 */
#include "server/modbus/value.h"
#include <algorithm>
#include <bit>

WORD RegisterFormat::RegisterCount() const {
    switch (type) {
        case ModbusType::Bool:
        case ModbusType::Int16:
        case ModbusType::UInt16:
            return 1;
        case ModbusType::Int32:
        case ModbusType::UInt32:
        case ModbusType::Float:
            return 2;
        case ModbusType::String:
            // Two characters share a register and an odd length rounds up: 5 characters take (5 +
            // 1) / 2 = 3 registers. Even a length of 0 takes one.
            return WORD(std::max(1, (stringLength + 1) / 2));
    }
    return 0;
}

VARTYPE TypeOfValue(ModbusType type, bool inArray) {
    switch (type) {
        case ModbusType::Bool:
            return VT_BOOL;
        case ModbusType::Int16:
            return VT_I2;
        case ModbusType::Int32:
            return VT_I4;
        case ModbusType::UInt16:
            return inArray ? VT_UI2 : VT_I4;
        case ModbusType::UInt32:
            return inArray ? VT_UI4 : VT_R8;
        case ModbusType::Float:
            return VT_R4;
        case ModbusType::String:
            return VT_BSTR;
    }
    return VT_EMPTY;
}

namespace {
DWORD TwoWords(std::span<const WORD> words, bool swap) {
    // The words 0x5678, 0x1234 give 0x12345678 with `swap`, and 0x56781234 without it.
    return swap ? DWORD(words[1]) << 16 | words[0] : DWORD(words[0]) << 16 | words[1];
}
CString TextOf(std::span<const WORD> words, WORD length) {
    CString text;
    for (std::size_t i = 0; i < length && i / 2 < words.size(); ++i) {
        const wchar_t c = BYTE(i % 2 ? words[i / 2] : words[i / 2] >> 8);
        if (!c) break;
        text += c;
    }
    return text;
}
HRESULT TextToRegisters(CString text, std::size_t length, std::span<WORD> words) {
    text.erase(text.find_last_not_of(L' ') + 1);
    if (text.size() > length) return DISP_E_OVERFLOW;
    if (std::any_of(text.begin(), text.end(), [](wchar_t c) { return c > 0xFF; })) return DISP_E_TYPEMISMATCH;
    text.resize(2 * words.size(), L' ');
    // The high byte comes first and blanks fill the rest: "ABC" in two registers becomes 0x4142,
    // 0x4320.
    for (std::size_t i = 0; i < words.size(); ++i) words[i] = WORD(text[2 * i] << 8 | text[2 * i + 1]);
    return S_OK;
}
}  // namespace

HRESULT ValueFromRegisters(const RegisterFormat& f, VARTYPE type, std::span<const WORD> words, VARIANT& value) {
    if (const WORD count = f.RegisterCount(); !count || words.size() < count) return E_FAIL;
    WORD word = words[0];
    if (f.bitField) {
        word = f.bitOffset < 16 ? WORD(word >> f.bitOffset) : 0;
        // Offset 4 and count 3 make 0x00F0 into 0x000F and then, with the mask 7, into 7. A count
        // of 16 or more needs no mask.
        if (f.bitCount < 16) word &= WORD((1 << f.bitCount) - 1);
    }
    switch (f.type) {
        case ModbusType::Bool:
            value = VARIANT(word != 0);
            break;
        case ModbusType::Int16:
            value = VARIANT(std::int16_t(words[0]));
            break;
        case ModbusType::UInt16:
            value = VARIANT(word);
            break;
        case ModbusType::Int32:
            value = VARIANT(std::int32_t(TwoWords(words, f.wordSwap)));
            break;
        case ModbusType::UInt32:
            value = VARIANT(std::uint32_t(TwoWords(words, f.wordSwap)));
            break;
        case ModbusType::Float:
            value = VARIANT(std::bit_cast<float>(TwoWords(words, f.wordSwap)));
            break;
        case ModbusType::String:
            value = VARIANT(TextOf(words, f.stringLength));
            break;
    }
    return value.vt == type ? S_OK : VariantChangeType(value, value, type);
}

HRESULT ValueToRegisters(const RegisterFormat& f, const VARIANT& value, std::span<WORD> words) {
    if (const WORD count = f.RegisterCount(); !count || words.size() < count) return E_FAIL;
    // TypeOfValue() gives VT_I4 for a single UInt16, which would let 70000 through to be cut to
    // 4464 below. VT_UI2 makes the conversion fail instead.
    const auto plain = [&] {
        switch (f.type) {
            case ModbusType::UInt16:
                return VT_UI2;
            case ModbusType::UInt32:
                return VT_UI4;
            default:
                return TypeOfValue(f.type, false);
        }
    }();
    VARIANT v;
    if (const HRESULT h = VariantChangeType(v, value, plain); FAILED(h)) return h;
    if (f.type == ModbusType::String) return TextToRegisters(v.bstrVal, f.stringLength, words);
    if (f.RegisterCount() == 1) {
        words[0] = f.type == ModbusType::Bool ? WORD(v.lVal != 0) : WORD(v.lVal);
        return S_OK;
    }
    const DWORD bits = DWORD(v.bits);  // of a float too
    // The flag serves as the index: unswapped, the high word goes to words[0], as TwoWords()
    // expects it.
    words[f.wordSwap] = WORD(bits >> 16);
    words[!f.wordSwap] = WORD(bits);
    return S_OK;
}
