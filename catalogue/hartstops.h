#pragma once
#include <algorithm>
#include <cstdint>
#include <span>

/// Whether a HART request that writes may be sent again when no answer comes: it stops something, and a second one
/// changes nothing. `data`: the request's.
constexpr bool StopsSomething(int command, std::span<const std::uint8_t> data) {
    constexpr int kNone = -1;
    constexpr struct {
        int command, code;  // its first byte
    } kStops[] = {
        {146, 2},      // all totals
        {184, kNone},  // a zero calibration
        {224, 1},      // the batch, which may be resumed
        {224, 2},      // the batch, for good
    };
    const int code = data.empty() ? kNone : data[0];
    return std::ranges::any_of(kStops, [&](const auto& s) { return s.command == command && s.code == code; });
}
