// A pseudo-terminal seen from the transmitter's end.
#pragma once
#include "tools/transmitter/line/wire.h"
#include <chrono>
#include <string>

class PseudoTerminal {
public:
    PseudoTerminal();  ///< throws std::system_error
    PseudoTerminal(const PseudoTerminal&) = delete;
    ~PseudoTerminal();
    int descriptor() const { return m_master; }
    const std::string& name() const { return m_name; }
    bool Read(Bytes& into);  ///< what is there, appended; false when nothing was
    int Speed() const;       ///< in baud, as the other end has set it; 0 for an odd one
    /// With a start, a parity and a stop bit.
    static std::chrono::nanoseconds CharacterTime(int speed);
    void Write(ByteView);

private:
    int m_master, m_slave;  // ours stays open, so that the terminal keeps its settings
    std::string m_name;
};
