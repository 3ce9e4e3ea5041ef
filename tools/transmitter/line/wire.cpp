/*
 * Appends bytes and converts text to and from packed 6-bit characters, working through 24-bit
 * groups of four characters.
 */
#include "tools/transmitter/line/wire.h"

void Append(Bytes& to, ByteView more) {
    const std::size_t size = to.size();
    to.resize(size + more.size());
    std::copy(more.begin(), more.end(), to.begin() + std::ptrdiff_t(size));
}

Bytes PackText(std::string_view text, std::size_t size) {
    Bytes bytes;
    for (std::size_t i = 0; bytes.size() < size; i += 4) {
        std::uint32_t group = 0;
        // Text that is too short is filled with blanks: "AB" gives the codes 1, 2, 32, 32 and so
        // the bytes 04 28 20. A size that is no multiple of three is rounded up.
        for (std::size_t k = i; k < i + 4; ++k) {
            const char c = k < text.size() ? text[k] : ' ';
            group = group << 6 | (std::uint32_t(c >= 'a' && c <= 'z' ? c - 32 : c) & 0x3F);
        }
        Append(bytes, BytesOf(group, 3));
    }
    return bytes;
}
std::string UnpackText(ByteView bytes) {
    std::string text;
    for (std::size_t i = 0; i + 3 <= bytes.size(); i += 3) {
        const std::uint32_t group = WholeOf(bytes.subspan(i, 3));
        for (int shift = 18; shift >= 0; shift -= 6) {
            const char code = char(group >> shift & 0x3F);
            // Packing dropped bit 0x40 of the letters: code 1 becomes 0x41, 'A', while codes from
            // 0x20 are characters already.
            text += code < 0x20 ? char(code | 0x40) : code;
        }
    }
    return text.erase(text.find_last_not_of(' ') + 1);
}
