// Servers that came with the program need no registration. One in the settings goes first.
#pragma once
#include "platform/base/guid.h"
#include "platform/base/text.h"

struct ShippedServer {
    CString progId;
    CLSID clsid;
    GUID appId;
    CString program;
};
void AddShippedServer(const ShippedServer&);
