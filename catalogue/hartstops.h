#pragma once
#include <algorithm>
#include <cstdint>

/// Whether a HART request that writes may be sent again when no answer comes: it stops something, and a second one
/// changes nothing. `code`: its first byte.
constexpr bool StopsSomething(int command, std::uint8_t code) {
    constexpr struct {
        int command;
        std::uint8_t code;
    } kStops[] = {
        {146, 2},  // all totals
        {224, 1},  // the batch, which may be resumed
        {224, 2},  // the batch, for good
    };
    return std::ranges::any_of(kStops, [&](const auto& s) { return s.command == command && s.code == code; });
}
