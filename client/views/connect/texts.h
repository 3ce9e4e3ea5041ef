// The texts of this folder by number, as language packs name them.
#pragma once
#include "platform/base/resource.h"

enum : DWORD {
    IDS_NO_SERVER = 10077,
    IDS_NO_CLIENT_DATABASE = 10079,
    IDS_UNEXPECTED_CODE = 10082,
    IDS_NO_PORT = 10083,
    IDS_STOP = 10300,
    IDS_POLL = 10301,
    IDS_LOADING_PROCESS_VARS = 10397,
    IDS_CONNECTING = 10398,
    IDS_LOADING_DATABASE = 10399,
    IDS_NO_DEVICE_FOUND = 10421,
    IDS_CONNECT_TITLE = 10703,
    IDS_NO_REVISION = 12102,
    IDS_SIMULATED_NUMBERS = 12103,
};
