#include "tools/transmitter/line/characters.h"
#include <bit>
#include <cmath>

namespace {
std::vector<bool> LevelsOf(ByteView sent, const PortSettings& port) {
    std::vector<bool> levels;
    for (const std::uint8_t character : sent) {
        levels.push_back(false);
        for (int bit = 0; bit < port.Bits(); ++bit) levels.push_back(character >> bit & 1);
        if (port.seven) levels.push_back(std::popcount(character & 0x7Fu) % 2);
        levels.push_back(true);
    }
    return levels;
}
}  // namespace

Bytes HeardBy(const PortSettings& listener, ByteView sent, const PortSettings& sender) {
    if (listener == sender || !listener.speed) return {sent.begin(), sent.end()};
    const std::vector<bool> levels = LevelsOf(sent, sender);
    const double step = double(sender.speed) / listener.speed;
    Bytes heard;
    for (double now = 0; now < double(levels.size());) {
        if (levels[std::size_t(now)]) {  // no start bit yet
            now = std::floor(now) + 1;
            continue;
        }
        now += step / 2;
        const auto next = [&] {
            now += step;
            return now >= double(levels.size()) || levels[std::size_t(now)];
        };
        unsigned character = 0;
        for (int bit = 0; bit < listener.Bits(); ++bit) character |= unsigned(next()) << bit;
        const bool isWrong = listener.seven && next() != bool(std::popcount(character) % 2);
        heard.push_back(std::uint8_t(next() && !isWrong ? character : 0));
    }
    return heard;
}
