/*
 * Loads bitmaps from files and draws them stretched. TakeFile splits the bytes where the pixels
 * begin, and Take checks the header before it copies palette and pixels. Draw gets its colours
 * from GetPixels, which has Expand undo run lengths and then turns each depth into one COLORREF
 * per pixel, top row first. Expand and GetPixels compute their offsets from m_info, so they rely
 * on the limits that Take enforces.
 */
#include "client/shell/app/dib.h"
#include "client/shell/app/texts.h"
#include "shared/qortools/messagebox.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>
#include <iterator>

namespace {
constexpr std::size_t kFileHeader = 14, kInfo = 40;
enum Compression : DWORD { None, Rle8, Rle4 };

// Returns false so that a caller can end with it, as in TakeFile(file) || Complain(text).
bool Complain(DWORD text) {
    QorUtility::QorMessageBox({}, text, {}, MB_ICONEXCLAMATION);
    return false;
}
// A palette entry read as a DWORD has red in its third byte, a COLORREF in its lowest: 0x00FF8000
// becomes 0x000080FF. The fourth byte is dropped.
COLORREF SwapRedAndBlue(COLORREF c) { return (c & 0xFF) << 16 | (c & 0xFF00) | (c >> 16 & 0xFF); }
// Copies because a position such as 10 isn't aligned for a DWORD. The caller must know that four
// bytes are there.
DWORD DwordAt(std::span<const BYTE> bytes, std::size_t at) {
    DWORD value = 0;
    std::memcpy(&value, bytes.data() + at, 4);
    return value;
}
}  // namespace

CPoint CDib::GetSize() const { return {m_info.width, std::abs(m_info.height)}; }

// ---- From outside: no size is believed

bool CDib::Take(std::span<const BYTE> head, std::span<const BYTE> bits) {
    // Emptied first, so that a refusal below doesn't leave the previous picture.
    Empty();
    Info info;
    if (head.size() < kInfo) return false;
    std::memcpy(&info, head.data(), kInfo);
    constexpr LONG kLargest = 0x7FFF;
    const auto isOneOf = [&](auto... counts) { return ((info.bitCount == counts) || ...); };
    // With both sides at most 32767, a 32-bit picture needs 131068 * 32767 bytes, which still fits
    // in 32 bits. The lower limit also keeps out the one height whose absolute value would
    // overflow.
    if (info.size != kInfo || !isOneOf(1, 4, 8, 16, 24, 32) || info.width <= 0 || info.width > kLargest ||
        info.height == 0 || info.height < -kLargest || info.height > kLargest)
        return false;
    const DWORD runs = info.bitCount == 8 ? Rle8 : info.bitCount == 4 ? Rle4 : None;
    // Runs go only with their own depth, and only with rows from the bottom: Expand uses the
    // height as a positive number.
    if (info.compression && (info.compression != runs || info.height < 0)) return false;

    // No count means a full table: 256 entries for 8 bits, none for 24. The test against 256 comes
    // first, so colors * 4 can't overflow.
    const DWORD colors = info.colorsUsed ? info.colorsUsed : info.bitCount <= 8 ? 1u << info.bitCount : 0;
    if (colors > 256 || kInfo + colors * 4 > head.size()) return false;
    // Set before the size is known, because RowSize reads it; a failure after this has to empty
    // the object again.
    m_info = info;
    const std::size_t size = info.compression ? info.imageSize : RowSize() * std::size_t(std::abs(info.height));
    if (size > bits.size()) return Empty(), false;
    for (DWORD i = 0; i < colors; ++i) m_palette.push_back(SwapRedAndBlue(DwordAt(head, kInfo + i * 4)));
    m_bits.assign(bits.begin(), bits.begin() + std::ptrdiff_t(size));
    return true;
}
bool CDib::TakeFile(std::span<const BYTE> file) {
    if (file.size() < kFileHeader || file[0] != 'B' || file[1] != 'M') return Empty(), false;
    // The file header holds the position of the pixels at byte 10. With a full 8-bit palette it is
    // 14 + 40 + 1024 = 1078.
    const std::size_t start = DwordAt(file, 10);
    if (start < kFileHeader || start > file.size()) return Empty(), false;
    return Take(file.subspan(kFileHeader, start - kFileHeader), file.subspan(start));
}
bool CDib::AttachMapFile(const std::filesystem::path& path) {
    std::ifstream in(path, std::ios::binary);
    const std::vector<BYTE> file{std::istreambuf_iterator<char>(in), {}};
    // A file that can't be opened gives no bytes either and gets the same message.
    if (file.empty()) return Empty(), Complain(IDS_BITMAP_FILE_EMPTY);
    return TakeFile(file) || Complain(IDS_BITMAP_FILE_INVALID);
}

// ---- Run lengths

/// The pixels as they stand without compression. Runs that lead out of the picture are cut.
std::vector<BYTE> CDib::Expand() const {
    if (!m_info.compression) return m_bits;
    const bool wide = m_info.bitCount == 8;
    // Starts as zeros, so pixels that no run reaches have colour index 0.
    std::vector<BYTE> out(RowSize() * std::size_t(m_info.height));
    int x = 0, y = 0;
    // At the right edge x stops and further pixels are dropped; they don't wrap into the next row.
    // With 4 bits the even x is the high half: x = 3 goes to the low half of byte 1.
    const auto put = [&](int value) {
        if (x >= m_info.width || y >= m_info.height) return;
        BYTE& byte = out[std::size_t(y) * RowSize() + std::size_t(wide ? x : x / 2)];
        byte = BYTE(wide ? value : x % 2 ? (byte & 0xF0) | value : (byte & 15) | value << 4);
        ++x;
    };
    // A 4-bit run alternates between the two halves of its byte: count 3 with 0x5A gives 5, 10, 5.
    const auto nibble = [&](BYTE byte, int i) { return wide ? byte : i % 2 ? byte & 15 : byte >> 4; };
    for (std::size_t at = 0; at + 1 < m_bits.size();) {
        const BYTE count = m_bits[at], value = m_bits[at + 1];
        at += 2;
        if (count)
            for (int i = 0; i < count; ++i) put(nibble(value, i));
        else if (value == 0)
            x = 0, ++y;
        else if (value == 1)
            break;
        else if (value == 2) {
            if (at + 1 >= m_bits.size()) break;
            x = std::min(x + m_bits[at], m_info.width);  // no sum of them overflows
            y = std::min(y + m_bits[at + 1], m_info.height);
            at += 2;
        } else {  // as many single pixels, in whole words
            // Five 4-bit pixels take 3 bytes, and the position moves on by 4.
            const std::size_t bytes = wide ? value : (value + 1u) / 2;
            if (at + bytes > m_bits.size()) break;
            for (int i = 0; i < value; ++i) put(nibble(m_bits[at + std::size_t(wide ? i : i / 2)], i));
            at += (bytes + 1) / 2 * 2;
        }
    }
    return out;
}

// ---- Drawing

std::vector<COLORREF> CDib::GetPixels() const {
    const std::vector<BYTE> bits = Expand();
    const CPoint size = GetSize();
    std::vector<COLORREF> pixels;
    pixels.reserve(std::size_t(size.x) * std::size_t(size.y));
    for (int y = 0; y < size.y; ++y) {
        // With a positive height the bottom row is stored first: of 3 rows, y = 0 reads row 2.
        const BYTE* row = &bits[std::size_t(m_info.height < 0 ? y : size.y - 1 - y) * RowSize()];
        for (int x = 0; x < size.x; ++x) {
            const int perByte = m_info.bitCount <= 8 ? 8 / m_info.bitCount : 1;
            const BYTE* p = row + (m_info.bitCount <= 8 ? x / perByte : x * m_info.bitCount / 8);
            if (m_info.bitCount <= 8) {
                // The leftmost pixel is in the highest bits. With 4 bits, x = 5 is in byte 2 with
                // a shift of 0; with 1 bit, x = 0 is shifted by 7.
                const auto index =
                    std::size_t(*p >> (perByte - 1 - x % perByte) * m_info.bitCount & ((1 << m_info.bitCount) - 1));
                // A palette may be shorter than the depth allows; an index past its end is black.
                pixels.push_back(index < m_palette.size() ? m_palette[index] : 0);
            } else if (m_info.bitCount == 16) {
                const int c = p[0] | p[1] << 8;
                // Widens 5 bits to 8: 31 becomes 255, 16 becomes 131.
                const auto part = [&](int shift) { return COLORREF((c >> shift & 31) * 255 / 31); };
                pixels.push_back(part(10) | part(5) << 8 | part(0) << 16);
            } else
                pixels.push_back(COLORREF(p[2] | p[1] << 8 | p[0] << 16));
        }
    }
    return pixels;
}
bool CDib::Draw(CDC& dc, const CRect& r) const {
    if (!m_info.width) return false;
    dc.StretchPixels(r, GetPixels(), GetSize());
    return true;
}
