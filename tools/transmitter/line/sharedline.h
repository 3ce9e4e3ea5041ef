// One line for all who are on it. Who sends hears nothing meanwhile, and what overlaps is noise to all others.
#pragma once
#include "tools/transmitter/line/characters.h"
#include "tools/transmitter/line/line.h"
#include <deque>
#include <optional>
#include <random>

struct Transmission {
    using Clock = std::chrono::steady_clock;
    const void* sender;  ///< null for the master at the terminal's other end
    Clock::time_point begun;
    Clock::duration character;
    Bytes bytes;             ///< as the others hear them
    PortSettings port;       ///< of the sender; the transmitter understands any
    std::size_t passed = 0;  ///< so many characters by now

    Clock::time_point EndOf(std::size_t count) const { return begun + character * int(count); }
    Clock::time_point End() const { return EndOf(bytes.size()); }
    bool IsOver() const { return passed == bytes.size(); }
};

class SharedLine {
public:
    using Clock = Transmission::Clock;
    explicit SharedLine(PseudoTerminal& terminal) : m_terminal(terminal) {}

    PortSettings otherEnd;  ///< of the terminal
    bool isPaced = false;   ///< characters take their time; else everything arrives at once
    bool echoes = false;    ///< the terminal's other end hears itself
    void Send(const void* sender, const Bytes&, Clock::time_point begun, const PortSettings&);
    std::vector<Transmission> Pass();  ///< lets the time pass; gives what has ended since the last call
    std::optional<Clock::time_point> NextDue() const;
    Clock::duration Silence() const;  ///< so far; 0 while anybody sends
    int Speed() const { return m_terminal.Speed(); }

private:
    bool PassCharacter(Transmission&);
    bool IsIdle() const { return std::ranges::all_of(m_transmissions, &Transmission::IsOver); }

    PseudoTerminal& m_terminal;
    std::deque<Transmission> m_transmissions;  ///< since the last silence
    Clock::time_point m_quietSince = Clock::now();
    std::minstd_rand m_random;
};
