// The texts of this folder by number, as language packs name them.
#pragma once
#include "platform/base/resource.h"

enum : DWORD {
    IDS_INSTALLED_OPTIONS = 10058,
    IDS_PREFERENCES = 10059,
    IDS_PREFERENCES_TITLE = 10745,
};
