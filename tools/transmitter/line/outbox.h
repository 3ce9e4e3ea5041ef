// Answers on their way to the other end of a line that makes them late.
#pragma once
#include "tools/transmitter/line/misbehaviour.h"
#include "tools/transmitter/line/wire.h"

class Outbox {
public:
    using Clock = std::chrono::steady_clock;
    /// Behind a gateway what isn't late itself waits for the answers before it.
    bool Takes(const Misbehaviour& m) const {
        return m.HasDelay() || m.kind == Misbehaviour::Pieces || (!m_parts.empty() && m_kind != Misbehaviour::Late);
    }
    bool IsDeaf() const { return m_kind == Misbehaviour::Slow && !m_parts.empty(); }  ///< until the answer has gone
    void Add(const Bytes& answer, const Misbehaviour&);
    Bytes TakeDue();
    std::optional<Clock::time_point> NextDue() const;
    void Clear() { m_parts.clear(); }

private:
    struct Part {
        Clock::time_point due;
        Bytes bytes;
    };
    std::vector<Part> m_parts;
    Misbehaviour::Kind m_kind = Misbehaviour::Late;  ///< that made them late
};
