// The texts of this folder by number, as language packs name them.
#pragma once
#include "platform/base/resource.h"

enum : DWORD {
    IDS_CANNOT_CONNECT = 10001,
    IDS_SECONDS = 10342,
    IDS_CYCLES = 10343,
    IDS_FD = 10344,
    IDS_K3 = 10345,
    IDS_MA1 = 10409,
    IDS_VAR1 = 10410,
    IDS_HERON = 10512,
    IDS_NOT_AVAILABLE = 10513,
    IDS_ANOTHER_TRANSMITTER = 19104,
    IDS_LEFT_AS_IT_WAS = 19105,
    IDS_SERVER_GONE = 19106,
};
