/*
 * Converts text between wide characters, which hold a whole code point here, and the bytes of code
 * page 1252 or UTF-16LE. The 8-bit functions share one table for the range where the code page
 * differs from Unicode; the UTF-16 ones split and join surrogate pairs.
 */
#include "client/transfer/text/encodings.h"

namespace {
// Bytes 0x80 to 0x9F; all others are their own code point.
constexpr std::wstring_view kFrom0x80 = L"€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8DŽ\x8F\x90‘’“”•–—˜™š›œ\x9DžŸ";
// The lookups subtract 0x80 from a byte and index without a further check, so the table must cover
// the whole range.
static_assert(kFrom0x80.size() == 32);
constexpr bool IsInTable(unsigned code) { return code >= 0x80 && code < 0xA0; }
constexpr unsigned kHighHalf = 0xD800, kLowHalf = 0xDC00, kPaired = 0x10000;
}  // namespace

CString MultiByteToWide(std::string_view bytes) {
    CString text;
    for (unsigned char b : bytes) text += IsInTable(b) ? kFrom0x80[b - 0x80] : wchar_t(b);
    return text;
}
std::string WideToMultiByte(std::wstring_view text) {
    std::string bytes;
    for (wchar_t c : text) {
        const std::size_t at = kFrom0x80.find(c);
        // A character from the table gets its place there, so the euro sign becomes 0x80; others
        // up to 0xFF keep their number.
        bytes += at != kFrom0x80.npos ? char(0x80 + at) : unsigned(c) <= 0xFF ? char(c) : '#';
    }
    return bytes;
}
CString ToLineText(CString text) {
    for (wchar_t& c : text)
        if (const std::size_t at = kFrom0x80.find(c); at != kFrom0x80.npos) c = wchar_t(0x80 + at);
    return text;
}

CString FromUtf16(std::string_view bytes) {
    auto unit = [&](std::size_t at) -> unsigned {
        // Past the end the unit is 0, so a high half at the very end finds no partner. The masks
        // undo the sign extension of char.
        return at + 1 < bytes.size() ? (bytes[at] & 0xFF) | (bytes[at + 1] & 0xFF) << 8 : 0;
    };
    CString text;
    for (std::size_t at = 0; at + 1 < bytes.size(); at += 2) {
        // D83D and DE00 give 0x10000 + (0x3D << 10 | 0x200), which is 0x1F600; the second unit is
        // then skipped.
        const unsigned first = unit(at), second = unit(at + 2);
        if ((first & 0xFC00) == kHighHalf && (second & 0xFC00) == kLowHalf)
            text += wchar_t(kPaired + ((first & 0x3FF) << 10 | (second & 0x3FF))), at += 2;
        else
            text += (first & 0xF800) == kHighHalf ? L'\uFFFD' : wchar_t(first);
    }
    return text;
}
std::string ToUtf16(std::wstring_view text) {
    std::string bytes;
    auto put = [&](unsigned unit) { bytes += {char(unit), char(unit >> 8)}; };
    for (unsigned c : text)
        if (c < kPaired)
            put(c);
        else
            put(kHighHalf + ((c - kPaired) >> 10 & 0x3FF)), put(kLowHalf + (c & 0x3FF));
    return bytes;
}
