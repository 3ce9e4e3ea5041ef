// All who talk on a transmitter's line: the master at its other end, the transmitter itself, and its neighbours.
#pragma once
#include "tools/transmitter/device.h"
#include "tools/transmitter/line/outbox.h"

namespace simulated {
class Conversation {
public:
    using Clock = SharedLine::Clock;
    explicit Conversation(Device& device) : m_device(device) {}
    const PseudoTerminal& terminal() const { return m_terminal; }

    Bytes Listen();
    Clock::time_point NextDue() const;  ///< when to go on at the latest
    void GoOn(const Bytes& heard, Clock::time_point now);

private:
    void Send(const void* sender, Bytes, Clock::time_point begun, const PortSettings&);
    void Hear(const Transmission&);
    void TakeRequests(Bytes& from, const Transmission& last, bool silence);
    void Answer(const Request&, const Transmission& last, std::size_t length);

    Device& m_device;
    PseudoTerminal m_terminal;
    SharedLine m_line{m_terminal};
    bool m_hasNeighbours = false;
    Bytes m_request;        ///< that isn't whole yet
    Transmission m_last{};  ///< of the master's
    Outbox m_late;
    Clock::time_point m_caughtUp;
};
}  // namespace simulated
