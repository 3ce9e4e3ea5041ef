// How large the requests to a device may be, and how its 32-bit values are ordered.
#pragma once
#include "platform/base/types.h"
#include <array>

class COPCRecord;

class CDeviceParameters {
public:
    /// The most that one request may ask for, at these places; nobody reads the others.
    using RequestSizes = std::array<LONG, 14>;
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

    const RequestSizes& GetRequestSizes() const { return m_sizes; }
    bool SwapsWords() const { return m_swapsWords; }      ///< the 16-bit halves of 32-bit values
    bool ReversesBits() const { return m_reversesBits; }  ///< of what is read from a register

private:
    RequestSizes m_sizes{};
    bool m_swapsWords = false, m_reversesBits = false;
};
