// How large the requests to a device may be, and how its 32-bit values are ordered.
#pragma once
#include "platform/base/types.h"
#include <array>

class COPCRecord;

class CDeviceParameters {
public:
    using BlockA = std::array<LONG, 14>;
    /// Places of block A; the others are only kept.
    enum {
        ReadCoils = 1,
        ReadInputs,
        ReadHoldingRegisters,
        ReadInputRegisters,
        WriteCoils = 9,
        WriteRegisters,
        PageSize = 13
    };

    static CDeviceParameters CreateFromRecord(COPCRecord&);  ///< the columns behind `Sequence`
    /// The built-in set of a device type. An unknown one gets the last.
    static CDeviceParameters BuiltinDeviceParameters(LONG deviceType);

    const BlockA& GetParameterBlockA() const { return m_a; }
    bool GetParameterC() const { return m_swapWords; }    ///< exchange the 16-bit halves of 32-bit values
    bool GetParameterD() const { return m_reverseBits; }  ///< of what is read from a register

private:
    BlockA m_a{};
    bool m_swapWords = false, m_reverseBits = false;
};
