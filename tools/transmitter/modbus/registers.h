// The transmitter's Modbus registers, coils and inputs, and its answers to requests without frames.
#pragma once
#include "catalogue/modbuscatalogue.h"
#include "tools/transmitter/modbus/banks.h"
#include "tools/transmitter/behaviour/process.h"
#include "tools/transmitter/line/wire.h"
#include <array>
#include <bitset>

class Registers {
public:
    Registers(int type, int revision, Process&);
    /// Function code and data in, function code and data out; an exception for what can't be done.
    Bytes Execute(ByteView request);

    Bytes Load(const RegisterFacts&) const;  ///< most significant byte first, whatever the order on the wire
    void Store(const RegisterFacts&, ByteView value);
    Bytes Initial(std::string_view name) const;
    void Refresh();  ///< what the process changes

private:
    enum Table { Coils = 0, Discretes = 1, Inputs = 3, Holdings = 4 };
    void Write(ByteView request, int first, int count);
    void SetFloatOrder(int code);
    void Act(int firstWritten, int count, bool coils);
    std::uint16_t& Word(int table, int number) { return m_words[table == Holdings][std::size_t(number)]; }
    std::uint16_t Word(int table, int number) const { return m_words[table == Holdings][std::size_t(number)]; }

    Process& m_process;
    const int m_type, m_revision;
    int m_floatOrder = 1;                                         ///< as register 40521 names it: the low word first
    std::array<std::array<std::uint16_t, 0x10001>, 2> m_words{};  // input and holding registers, from number 1
    std::array<std::bitset<0x10001>, 2> m_bits{};                 // coils and discrete inputs
    Banks m_banks;
};
