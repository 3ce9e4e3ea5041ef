/*
 * Converts text between bytes and wide characters and guesses which of three encodings a file is
 * in. The guess tries UTF-16, then UTF-8, and falls back to the code page, where any byte stands
 * for some character. Decode and Encode pick the converter, and one table serves both directions
 * of the code page.
 */
#include "platform/base/encodings.h"
#include "platform/base/file.h"
#include <algorithm>

namespace {
// Bytes 0x80 to 0x9F; all others are their own code point.
constexpr std::wstring_view kFrom0x80 = L"€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8DŽ\x8F\x90‘’“”•–—˜™š›œ\x9DžŸ";
// MultiByteToWide indexes by byte - 0x80, so a lost or added character would shift the others or
// lead past the end.
static_assert(kFrom0x80.size() == 32);
constexpr bool IsInTable(unsigned code) { return code >= 0x80 && code < 0xA0; }
constexpr unsigned kHighHalf = 0xD800, kLowHalf = 0xDC00, kPaired = 0x10000;

CString MultiByteToWide(std::string_view bytes) {
    CString text;
    // The unsigned type keeps bytes from 0x80 on positive for the lookup: 0x80 gives "€", while
    // 0xE9 stays U+00E9.
    for (unsigned char b : bytes) text += IsInTable(b) ? kFrom0x80[b - 0x80] : wchar_t(b);
    return text;
}
std::string WideToMultiByte(std::wstring_view text) {
    std::string bytes;
    for (wchar_t c : text) {
        const std::size_t at = kFrom0x80.find(c);
        bytes += at != kFrom0x80.npos ? char(0x80 + at) : unsigned(c) <= 0xFF ? char(c) : '#';
    }
    return bytes;
}
CString FromUtf16(std::string_view bytes) {
    // Yields 0 past the end, so a high half that comes last finds no partner. An odd last byte is
    // dropped by the loop below.
    auto unit = [&](std::size_t at) -> unsigned {
        return at + 1 < bytes.size() ? (bytes[at] & 0xFF) | (bytes[at + 1] & 0xFF) << 8 : 0;
    };
    CString text;
    for (std::size_t at = 0; at + 1 < bytes.size(); at += 2) {
        // 0xD83D and 0xDE00 make 0x10000 + (0x3D << 10 | 0x200) = 0x1F600, and the second is then
        // skipped. A half on its own becomes U+FFFD.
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

/// Also without a signature: the first character of a text is hardly beyond U+00FF.
bool IsUtf16(std::string_view text) { return text.starts_with("\xFF\xFE") || (text.size() > 1 && text[0] && !text[1]); }
/// A crash, or whoever looks at its start alone, may have cut its last character.
bool IsUtf8(std::string_view text) {
    const auto isWhole = [&] { return ToUtf8(FromUtf8(text)) == text; };
    if (isWhole()) return true;
    // A UTF-8 character has at most four bytes, so a cut one leaves at most three.
    for (int lost = 1; lost <= 3 && !text.empty() && text.back() & 0x80; ++lost) {
        text.remove_suffix(1);
        // Something beyond ASCII must remain as proof: "caf" with a last byte 0xE9 would shrink to
        // plain "caf", so it counts as code page text.
        if (isWhole()) return std::ranges::any_of(text, [](char c) { return c & 0x80; });
    }
    return false;
}
}  // namespace

Encoding EncodingOf(std::string_view text) {
    // Comes first because the zero bytes in UTF-16 text are valid UTF-8 too.
    if (IsUtf16(text)) return Encoding::Utf16;
    return IsUtf8(text) ? Encoding::Utf8 : Encoding::CodePage;
}
// Leaves the file's position behind what it has read, so whoever goes on with the file must Seek.
Encoding EncodingOf(CFile& file, Encoding ofNew) {
    constexpr std::size_t kTelling = 1 << 20, kCharacter = 2;
    std::string text(kCharacter, 0);
    file.Seek(0);
    if (file.Read(text.data(), kCharacter) < kCharacter) return ofNew;
    if (IsUtf16(text)) return Encoding::Utf16;  // a long log needn't be read
    text.resize(kTelling);
    text.resize(kCharacter + file.Read(text.data() + kCharacter, kTelling - kCharacter));
    return EncodingOf(text);
}

CString Decode(std::string_view bytes, Encoding encoding) {
    CString text = encoding == Encoding::Utf16  ? FromUtf16(bytes)
                   : encoding == Encoding::Utf8 ? FromUtf8(bytes)
                                                : MultiByteToWide(bytes);
    if (text.starts_with(kByteOrderMark)) text.erase(0, 1);
    return text;
}
std::string Encode(std::wstring_view text, Encoding encoding) {
    return encoding == Encoding::Utf16  ? ToUtf16(text)
           : encoding == Encoding::Utf8 ? ToUtf8(text)
                                        : WideToMultiByte(text);
}
std::wstring_view CutFirstLine(std::wstring_view& text) {
    const std::size_t end = std::min(text.find(L'\n'), text.size());
    std::wstring_view line = text.substr(0, end);
    // "a\r\nb" gives "a" and leaves "b"; a last line without an end leaves nothing.
    text.remove_prefix(std::min(end + 1, text.size()));
    if (line.ends_with(L'\r')) line.remove_suffix(1);
    return line;
}

CString ToLineText(CString text) {
    for (wchar_t& c : text)
        if (const std::size_t at = kFrom0x80.find(c); at != kFrom0x80.npos) c = wchar_t(0x80 + at);
    return text;
}
