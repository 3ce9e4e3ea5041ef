/*
 * Lets transmissions of several senders pass character by character over one line and writes what
 * the other end hears to the terminal. Send queues bytes, Pass advances everything to the present,
 * and NextDue tells when the next character ends. Overlaps change the bytes in place, so ended
 * transmissions are returned as they were heard.
 */
#include "tools/transmitter/line/sharedline.h"

void SharedLine::Send(const void* sender, const Bytes& bytes, Clock::time_point begun, const PortSettings& port) {
    // More bytes from a sender still at work continue its transmission without a gap, at the pace
    // it began with.
    for (Transmission& t : m_transmissions)
        if (t.sender == sender && !t.IsOver()) return Append(t.bytes, bytes);
    const auto character = isPaced ? PseudoTerminal::CharacterTime(port.speed) : std::chrono::nanoseconds(0);
    m_transmissions.push_back({sender, begun, character, bytes, port});
}

/// True when the terminal's other end hears it.
bool SharedLine::PassCharacter(Transmission& t) {
    std::uint8_t& character = t.bytes[t.passed];
    const auto begin = t.EndOf(t.passed), end = t.EndOf(++t.passed);
    bool isHeard = t.sender || echoes;
    for (const Transmission& other : m_transmissions) {
        // Characters that merely touch, one ending as the other begins, don't collide.
        if (other.sender == t.sender || other.begun >= end || other.End() <= begin) continue;
        // The mask is 1 to 255, never 0, so a disturbed character is sure to differ.
        character ^= std::uint8_t(1 + m_random() % 255);
        if (!other.sender) isHeard = false;
    }
    return isHeard;
}

std::vector<Transmission> SharedLine::Pass() {
    std::vector<Transmission> ended;
    const auto now = Clock::now();
    for (Transmission& t : m_transmissions) {
        if (t.IsOver()) continue;
        Bytes heard;
        while (!t.IsOver() && t.EndOf(t.passed + 1) <= now)
            if (PassCharacter(t)) heard.push_back(t.bytes[t.passed - 1]);
        if (!heard.empty()) m_terminal.Write(HeardBy(otherEnd, heard, t.port));
        if (!t.IsOver()) continue;
        m_quietSince = std::max(m_quietSince, t.End());
        ended.push_back(t);
    }
    // Ended transmissions stay until all are over, because a slower one may still have characters
    // that overlapped them.
    if (IsIdle()) m_transmissions.clear();
    return ended;
}

std::optional<SharedLine::Clock::time_point> SharedLine::NextDue() const {
    std::optional<Clock::time_point> next;
    for (const Transmission& t : m_transmissions)
        if (!t.IsOver()) next = std::min(next.value_or(Clock::time_point::max()), t.EndOf(t.passed + 1));
    return next;
}

SharedLine::Clock::duration SharedLine::Silence() const {
    return IsIdle() ? Clock::now() - m_quietSince : Clock::duration(0);
}
