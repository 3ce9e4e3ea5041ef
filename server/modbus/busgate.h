// What makes a Modbus server of the code that both servers share.
#pragma once
#include "catalogue/servers.h"
#include "platform/base/guid.h"
#include "server/core/program.h"
#include "server/modbus/operation.h"
#include "server/modbus/tag.h"

// Parsed at compile time, so a text that Parse can't evaluate there stops the build.
inline constexpr GUID CLSID_BusgateServer = GUID::Parse(kBusgate.classId);
inline constexpr GUID CLSID_BusgateEventServer{"8C726AD6-1F3C-4635-A6D8-7743BF2C177C"};

// Handed as a template argument to CModuleOf and CServerOf, so everything in it is static or a
// type. The number after a table's name is the index of its parent in the same array: Devices
// points to 0, Ports, and DataItems4 to 4, Folders3. Whoever inserts or moves a table has to
// renumber those that hang below it.
struct Busgate {
    static constexpr const wchar_t *componentName = L"Busgate", *protocol = L"Modbus";
    static constexpr GUID appID = GUID::Parse(kBusgate.appId), classID = CLSID_BusgateServer;
    static constexpr GUID eventClassID = CLSID_BusgateEventServer;

    /// Items hang under a device, or under folders up to three levels deep.
    static constexpr AddressTable tables[] = {
        TableOf<CBusgatePort>(L"Ports", AddressTable::Root, 14),
        TableOf<CBusgateDevice>(L"Devices", 0, 14),
        TableOf<COPCMemoryFolder>(L"Folders1", 1, 5),
        TableOf<COPCMemoryFolder>(L"Folders2", 2, 5),
        TableOf<COPCMemoryFolder>(L"Folders3", 3, 5),
        TableOf<CBusgateDataItem>(L"DataItems1", 1, 37, CBusgateDataItem::HasNumber),
        TableOf<CBusgateDataItem>(L"DataItems2", 2, 37),
        TableOf<CBusgateDataItem>(L"DataItems3", 3, 37),
        TableOf<CBusgateDataItem>(L"DataItems4", 4, 37),
    };
    using Tag = CBusgateTag;
    using Scanner = CBusgateScanner;
};
using CBusgateModule = CModuleOf<Busgate>;
using CBusgateServer = CServerOf<Busgate>;
