// The texts of this folder by number, as language packs name them.
#pragma once
#include "platform/base/resource.h"

enum : DWORD {
    IDS_PROCESS_VARS = 10004,
    IDS_VOLUME = 10537,
    IDS_GAS_VOLUME = 10538,
    IDS_PROCESS_VARS_TITLE = 10700,
};
