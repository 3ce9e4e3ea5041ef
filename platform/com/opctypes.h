// What the OPC interfaces pass around. Texts and arrays are values: nothing to free.
#pragma once
#include "platform/base/variant.h"
#include "platform/com/unknown.h"

using OPCHANDLE = DWORD;
// The OPC standard fixes the numbers of these enums, and the DWORD base fixes their size.
enum OPCDATASOURCE : DWORD { OPC_DS_CACHE = 1, OPC_DS_DEVICE = 2 };
enum OPCBROWSETYPE : DWORD { OPC_BRANCH = 1, OPC_LEAF = 2, OPC_FLAT = 3 };
enum OPCBROWSEDIRECTION : DWORD { OPC_BROWSE_UP = 1, OPC_BROWSE_DOWN = 2, OPC_BROWSE_TO = 3 };
enum OPCNAMESPACETYPE : DWORD { OPC_NS_HIERARCHIAL = 1, OPC_NS_FLAT = 2 };
enum OPCENUMSCOPE : DWORD {
    OPC_ENUM_PRIVATE_CONNECTIONS = 1,
    OPC_ENUM_PUBLIC_CONNECTIONS = 2,
    OPC_ENUM_ALL_CONNECTIONS = 3,
    OPC_ENUM_PRIVATE = 4,
    OPC_ENUM_PUBLIC = 5,
    OPC_ENUM_ALL = 6
};
enum OPCSERVERSTATE : DWORD {
    OPC_STATUS_RUNNING = 1,
    OPC_STATUS_FAILED = 2,
    OPC_STATUS_NOCONFIG = 3,
    OPC_STATUS_SUSPENDED = 4,
    OPC_STATUS_TEST = 5
};
// Bits to be combined: 3 means both.
inline constexpr DWORD OPC_READABLE = 1, OPC_WRITEABLE = 2;

/// Two bits quality, four bits reason, two bits limit.
inline constexpr WORD OPC_QUALITY_MASK = 0xC0, OPC_QUALITY_BAD = 0, OPC_QUALITY_UNCERTAIN = 0x40,
                      OPC_QUALITY_GOOD = 0xC0, OPC_QUALITY_CONFIG_ERROR = 0x04, OPC_QUALITY_NOT_CONNECTED = 0x08,
                      OPC_QUALITY_DEVICE_FAILURE = 0x0C, OPC_QUALITY_SENSOR_FAILURE = 0x10,
                      OPC_QUALITY_LAST_KNOWN = 0x14, OPC_QUALITY_COMM_FAILURE = 0x18, OPC_QUALITY_OUT_OF_SERVICE = 0x1C,
                      OPC_QUALITY_LAST_USABLE = 0x44, OPC_QUALITY_LOCAL_OVERRIDE = 0xD8;

// The E codes have the top bit set and the S codes don't: FAILED is false for 0x0004000E, so
// OPC_S_CLAMP passes for success and has to be compared for by name.
inline constexpr HRESULT OPC_E_INVALIDHANDLE = HR(0xC0040001), OPC_E_BADTYPE = HR(0xC0040004),
                         OPC_E_PUBLIC = HR(0xC0040005), OPC_E_BADRIGHTS = HR(0xC0040006),
                         OPC_E_UNKNOWNITEMID = HR(0xC0040007), OPC_E_INVALIDITEMID = HR(0xC0040008),
                         OPC_E_INVALIDFILTER = HR(0xC0040009), OPC_E_UNKNOWNPATH = HR(0xC004000A),
                         OPC_E_RANGE = HR(0xC004000B), OPC_E_DUPLICATENAME = HR(0xC004000C),
                         OPC_S_UNSUPPORTEDRATE = HR(0x0004000D), OPC_S_CLAMP = HR(0x0004000E),
                         OPC_S_INUSE = HR(0x0004000F), OPC_E_INVALIDCONFIGFILE = HR(0xC0040010),
                         OPC_E_NOTFOUND = HR(0xC0040011), OPC_E_INVALID_PID = HR(0xC0040203);

// What a client asks for. hClient is a number of its own choosing that comes back with the item's
// values.
struct OPCITEMDEF {
    CString szAccessPath, szItemID;
    BOOL bActive = 1;
    OPCHANDLE hClient = 0;
    VARTYPE vtRequestedDataType = VT_EMPTY;  ///< VT_EMPTY: the server's own type
    // References to the members, not copies, so writing through the tuple fills the struct; a
    // member missing here is missed by code that goes through fields().
    auto fields() { return std::tie(szAccessPath, szItemID, bActive, hClient, vtRequestedDataType); }
};
// hServer is the handle that later calls for this item take; it means nothing where the matching
// error is a failure.
struct OPCITEMRESULT {
    OPCHANDLE hServer = 0;
    VARTYPE vtCanonicalDataType = VT_EMPTY;
    DWORD dwAccessRights = 0;
    auto fields() { return std::tie(hServer, vtCanonicalDataType, dwAccessRights); }
};
struct OPCITEMSTATE {
    // The client's own handle, so an answer can be matched without knowing the server's.
    OPCHANDLE hClient = 0;
    FILETIME ftTimeStamp;
    // Compare it through OPC_QUALITY_MASK, since reason bits may be set too: 0xD8 & 0xC0 is 0xC0,
    // good, while 0x18 & 0xC0 is 0, bad.
    WORD wQuality = 0;
    VARIANT vDataValue;
    auto fields() { return std::tie(hClient, ftTimeStamp, wQuality, vDataValue); }
};
struct OPCITEMATTRIBUTES {
    CString szAccessPath, szItemID;
    // Starts as 0, whereas an OPCITEMDEF is active unless told otherwise.
    BOOL bActive = 0;
    OPCHANDLE hClient = 0, hServer = 0;
    DWORD dwAccessRights = 0;
    // The type asked for and the item's own type; VT_EMPTY in the first means that the second is
    // used.
    VARTYPE vtRequestedDataType = VT_EMPTY, vtCanonicalDataType = VT_EMPTY;
    auto fields() {
        return std::tie(szAccessPath, szItemID, bActive, hClient, hServer, dwAccessRights, vtRequestedDataType,
                        vtCanonicalDataType);
    }
};
struct OPCSERVERSTATUS {
    FILETIME ftStartTime, ftCurrentTime, ftLastUpdateTime;
    OPCSERVERSTATE dwServerState = OPC_STATUS_RUNNING;
    DWORD dwGroupCount = 0;
    WORD wMajorVersion = 0, wMinorVersion = 0, wBuildNumber = 0;
    CString szVendorInfo;
    // The order matters to whoever walks the tuple: dwGroupCount comes fifth, between the state
    // and the version numbers.
    auto fields() {
        return std::tie(ftStartTime, ftCurrentTime, ftLastUpdateTime, dwServerState, dwGroupCount, wMajorVersion,
                        wMinorVersion, wBuildNumber, szVendorInfo);
    }
};
