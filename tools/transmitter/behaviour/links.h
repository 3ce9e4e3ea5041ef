// One transmitter, two protocols: what a HART command writes shows in the registers, and the other way round.
#pragma once
#include "tools/transmitter/hart/hartcommands.h"
#include "tools/transmitter/modbus/registers.h"
#include <vector>

class Links {
public:
    Links(int type, HartCommands&, Registers&);
    void ToRegisters();
    void ToHart();

private:
    struct Link {
        std::string field;
        RegisterFacts where;
    };
    HartCommands& m_hart;
    Registers& m_registers;
    std::vector<Link> m_links;
};
