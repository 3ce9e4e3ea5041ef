// The texts of the two pages for registers; they stand in rawregisters.cpp.
#pragma once
#include "platform/base/types.h"

enum : DWORD {
    IDS_CONFIG_MODBUS = 10036,
    IDS_NOT_HEX_CONVERSION = 10459,
    IDS_NOT_HEX_WRITE = 10460,
    IDS_NOT_FOUND = 10524,
};
