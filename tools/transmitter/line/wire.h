// Numbers and texts as both protocols send them: most significant byte first.
#pragma once
#include <algorithm>
#include <bit>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<std::uint8_t>;
using ByteView = std::span<const std::uint8_t>;

void Append(Bytes& to, ByteView more);
inline std::uint32_t WholeOf(ByteView bytes) {
    std::uint32_t value = 0;
    for (const std::uint8_t b : bytes) value = value << 8 | b;
    return value;
}
inline Bytes BytesOf(std::uint32_t value, std::size_t size) {
    Bytes bytes(size);
    for (std::size_t i = size; i > 0; value >>= 8) bytes[--i] = std::uint8_t(value);
    return bytes;
}
inline Bytes BytesOfFloat(double value) { return BytesOf(std::bit_cast<std::uint32_t>(float(value)), 4); }
inline double FloatOf(ByteView bytes) { return double(std::bit_cast<float>(WholeOf(bytes))); }

inline Bytes BytesOfText(std::string_view text, std::size_t size) {
    Bytes bytes(text.begin(), text.begin() + std::ptrdiff_t(std::min(text.size(), size)));
    bytes.resize(size, ' ');
    return bytes;
}
inline std::string TextOf(ByteView bytes) {  // without the blanks at its end
    std::string text(bytes.begin(), bytes.end());
    return text.erase(text.find_last_not_of(' ') + 1);
}

/// HART's packed characters: four 6-bit codes in three bytes.
Bytes PackText(std::string_view text, std::size_t size);
std::string UnpackText(ByteView);
