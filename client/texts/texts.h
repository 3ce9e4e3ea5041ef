// The texts of the client by number, as language packs name them.
#pragma once
#include "platform/base/resource.h"

extern const Module ClientTexts;

enum : DWORD {
    IDS_CANNOT_CONNECT = 10001,
    IDS_TRANSMITTER_NOT_CONNECTED = 10304,
    IDS_REV = 10305,
    IDS_SELECTION_GONE = 10327,
    IDS_SECONDS = 10342,
    IDS_CYCLES,
    IDS_FD,
    IDS_K3,
    IDS_PROCESSING_SERVER_DATA = 10396,
    IDS_MA1 = 10409,
    IDS_VAR1,
    IDS_HERON = 10512,
    IDS_NOT_AVAILABLE = 10513,
    IDS_ABSOLUTE = 64018,
    IDS_UNKNOWN_ALGORITHM_STATE = 64028,
    IDS_DURATION = 64036,
};
