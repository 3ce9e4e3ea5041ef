// The texts of this folder by number, as language packs name them.
#pragma once
#include "platform/base/resource.h"

enum : DWORD {
    IDS_NO_RESPONSE = 10081,
    IDS_TRANSMITTER_NOT_CONNECTED = 10304,
    IDS_REV = 10305,
    IDS_NOT_YET_IMPLEMENTED = 10308,
    IDS_SELECTION_GONE = 10327,
    IDS_PROGRESS = 10340,
    IDS_PROCESSING_SERVER_DATA = 10396,
    IDS_CANCEL = 10436,
    IDS_PORT_GONE = 19107,
    IDS_TAG_SILENT = 19108,
    IDS_NO_VALUES = 19109,
};
