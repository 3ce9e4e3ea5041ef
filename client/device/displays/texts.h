// The texts of this folder by number, as language packs name them.
#pragma once
#include "platform/base/resource.h"

enum : DWORD {
    IDS_ABSOLUTE = 64018,
    IDS_UNKNOWN_ALGORITHM_STATE = 64028,
    IDS_DURATION = 64036,
};
