#pragma once
#include "client/device/access/groupconnection.h"

/// The transmitter's answer, as the servers put it into the result of an item: one that doesn't say FAILED itself.
struct ItemAnswer {
    explicit ItemAnswer(HRESULT itemResult)
        : hasFailed(itemResult & 1 << 30),
          code(CurrentConnection().IsHart() ? itemResult >> 8 & 0x7F : itemResult & 0xFF) {}
    bool hasFailed;  ///< the communication; over Modbus also when the transmitter has refused
    int code;        ///< HART's response code, Modbus's exception; 0: none
};
