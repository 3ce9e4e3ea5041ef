// The HART server's description.
#pragma once
#include "catalogue/servers.h"
#include "server/core/program.h"
#include "server/hart/tag.h"

// Parsed from the catalogue's entry, so the class ID is written down only there.
inline constexpr GUID CLSID_LoopgateServer = GUID::Parse(kLoopgate.classId);
inline constexpr GUID CLSID_LoopgateEventServer{"EE9FEEAE-4424-4E1C-AC14-1B91EFCF0E82"};

struct Loopgate {
    static constexpr const wchar_t *componentName = L"Loopgate", *protocol = L"Hart";
    static constexpr GUID appID = GUID::Parse(kLoopgate.appId), classID = CLSID_LoopgateServer;
    static constexpr GUID eventClassID = CLSID_LoopgateEventServer;
    // The order matters: each table after the first gives the index of the one above it, Devices 0
    // for Ports, Commands 1, DataItems 2. Inserting or moving a table means renumbering these.
    static constexpr AddressTable tables[] = {
        TableOf<CLoopgatePort>(L"Ports", AddressTable::Root, 14), TableOf<CLoopgateDevice>(L"Devices", 0, 14),
        TableOf<CLoopgateCommand>(L"Commands", 1, 10), TableOf<CLoopgateDataItem>(L"DataItems", 2, 38)};
    using Tag = CLoopgateTag;
    using Scanner = CLoopgateScanner;
};
using CLoopgateConfiguration = CConfigurationOf<Loopgate>;
using CLoopgateModule = CModuleOf<Loopgate>;
