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
    bool Writes(int command) const;  ///< or acts

private:
    const HartRow* FormOf(int command) const;  ///< null when this transmitter hasn't the command
    std::string SelectorOf(const HartRow&, const Fields& request) const;
    int Act(const HartRow&, const Fields& request, const std::string& selector);
    Answer ReadSeveral(int command, ByteView codes) const;

    State& m_state;
    std::map<int, const HartRow*> m_forms;
};
}  // namespace simulated
