// The rules by which all on a HART modem's line take their turns.
#pragma once
#include <chrono>
#include <cstdint>

namespace simulated {
inline constexpr int kModemSpeed = 1200;
inline constexpr std::uint8_t kToPrimary = 0x80;  ///< of the first address byte: from or to the primary master

inline constexpr std::chrono::milliseconds kTurn{75};  ///< of silence, in which the one whose turn it is begins
inline constexpr std::chrono::milliseconds kHold{20};  ///< before it does
inline constexpr std::chrono::milliseconds kPrimaryWaits{305}, kSecondaryWaits{380};  ///< then anybody may
}  // namespace simulated
