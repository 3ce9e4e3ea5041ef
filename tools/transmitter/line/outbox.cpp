/*
 * Keeps answers with the time at which each is due. Adding one fixes that time, taking removes
 * what is due by now, and the next due time tells a caller how long it may wait. The last delaying
 * kind is remembered, since it also governs undelayed answers that follow.
 */
#include "tools/transmitter/line/outbox.h"

using namespace std::chrono_literals;

namespace {
constexpr auto kCharacter = 5ms, kHandOver = 16ms;  // of a slow line behind a USB adapter
constexpr auto kEarlier = [](const auto& a, const auto& b) { return a.due < b.due; };
}  // namespace

void Outbox::Add(const Bytes& answer, const Misbehaviour& m) {
    auto start = Clock::now();
    if (m.kind == Misbehaviour::Pieces) {
        std::size_t sent = 0;
        // The limit comes from the total time passed, so rounding doesn't add up: 10 characters
        // leave as 3, 3, 3 and 1 after 16, 32, 48 and 64 ms.
        for (auto passed = kHandOver; sent < answer.size(); passed += kHandOver) {
            const std::size_t end = std::min(answer.size(), std::size_t(passed / kCharacter));
            const auto from = answer.begin() + std::ptrdiff_t(sent);
            m_parts.push_back({start + passed, {from, from + std::ptrdiff_t(end - sent)}});
            sent = end;
        }
        return;
    }
    if (m.HasDelay()) m_kind = m.kind;
    if (m_kind == Misbehaviour::LatestOnly) m_parts.clear();
    if (m_kind == Misbehaviour::InTurn && !m_parts.empty())
        start = std::max(start, std::ranges::max_element(m_parts, kEarlier)->due);
    m_parts.push_back({m.HasDelay() ? start + m.delay : start, answer});
}

Bytes Outbox::TakeDue() {
    Bytes bytes;
    const auto now = Clock::now();
    for (const Part& p : m_parts)
        if (p.due <= now) Append(bytes, p.bytes);
    // Uses the same `now` as the loop above; a later one could erase a part that was never copied.
    std::erase_if(m_parts, [&](const Part& p) { return p.due <= now; });
    return bytes;
}

std::optional<Outbox::Clock::time_point> Outbox::NextDue() const {
    if (m_parts.empty()) return {};
    return std::ranges::min_element(m_parts, kEarlier)->due;
}
