#pragma once
#include <bit>
#include <cstdint>

/// Between a float as a server reads it and its number, by the code of the transmitter's order of bytes. Works both
/// ways.
constexpr float InByteOrder(float value, int order) {
    const auto v = std::bit_cast<std::uint32_t>(value);
    const auto swapHalves = [](std::uint32_t u) { return u << 16 | u >> 16; };
    const std::uint32_t bytesSwapped = (v & 0x00FF00FF) << 8 | (v >> 8 & 0x00FF00FF);
    switch (order) {
        case 0:
            return std::bit_cast<float>(swapHalves(v));
        case 2:
            return std::bit_cast<float>(swapHalves(bytesSwapped));
        case 3:
            return std::bit_cast<float>(bytesSwapped);
        default:
            return value;
    }
}
