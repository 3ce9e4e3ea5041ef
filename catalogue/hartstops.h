#pragma once
#include "catalogue/hartcatalogue.h"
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

/// Whether a HART command resets, calibrates or starts something, and so might do it twice. `code`: its first field.
constexpr bool ActsOnEachWrite(const HartRow& command, std::uint8_t code) {
    constexpr std::string_view kActions[] = {"Perform", "Reset", "Set", "Trim", "TotalizerControl", "BatcherControl"};
    constexpr int kWriteMeterVerificationData = 245;  // begins with what starts it
    if (command.number() == kWriteMeterVerificationData) return code != 0;
    const std::string_view action = command.name.substr(command.name.find('_') + 1);
    return std::ranges::any_of(kActions, [&](std::string_view a) { return action.starts_with(a); }) &&
           !StopsSomething(command.number(), {&code, 1});
}
