// The transmitter's answers to HART commands, without frames: request data in, response code and data out.
#pragma once
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
class HartCommands {
public:
    struct Answer {
        std::uint8_t code = 0;  ///< the response code
        Bytes data = {};
    };
    explicit HartCommands(State&);
    Answer Execute(int command, ByteView request);
    bool Writes(int command, std::size_t size) const;  ///< or acts

private:
    const HartRow* FindRow(int command, std::size_t size) const;
    std::string SelectorOf(const HartRow&, const Fields& request) const;
    int Act(const HartRow&, const Fields& request, const std::string& selector);
    Answer ReadSeveral(int command, ByteView codes) const;

    State& m_state;
    std::multimap<int, const HartRow*> m_rows;  // by command; several where item sets differ
};
}  // namespace simulated
