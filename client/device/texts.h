// Texts of the client that the connected transmitter decides over.
#pragma once
#include "platform/base/resource.h"

enum : DWORD {
    IDS_CANNOT_CONNECT = 10001,
    IDS_SECONDS = 10342,
    IDS_CYCLES,
    IDS_FD,
    IDS_K3,
    IDS_MA1 = 10409,
    IDS_VAR1,
    IDS_HERON = 10512,
    IDS_NOT_AVAILABLE = 10513,
};
