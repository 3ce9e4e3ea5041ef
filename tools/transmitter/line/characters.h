// What a port hears of another one that is set differently.
#pragma once
#include "tools/transmitter/line/wire.h"

struct PortSettings {
    int speed = 0;       ///< baud
    bool seven = false;  ///< data bits, and even parity; else eight without
    int Bits() const { return seven ? 7 : 8; }
    bool operator==(const PortSettings&) const = default;
};

/// A character whose parity or stop bit is wrong arrives as 0.
Bytes HeardBy(const PortSettings& listener, ByteView sent, const PortSettings& sender);
