// The transmitter's answers to Modbus requests, without frames.
#pragma once
#include "tools/transmitter/state/memory.h"

namespace simulated {
/// What a request is about; addresses as in the registers' names.
struct ModbusRange {
    int first = 0, count = 0;
    bool bits = false, writes = false;
};
ModbusRange RangeOf(ByteView request);

/// Function code and data in, function code and data out; an exception for what can't be done.
Bytes ExecuteModbus(Memory&, ByteView request);
}  // namespace simulated
