// What of the interface of an alarms and events server is served.
#pragma once
#include "platform/com/opc_types.h"

struct OPCEVENTSERVERSTATUS {
    FILETIME ftStartTime, ftCurrentTime, ftLastUpdateTime;
    OPCSERVERSTATE dwServerState = OPC_STATUS_RUNNING;
    WORD wMajorVersion = 0, wMinorVersion = 0, wBuildNumber = 0;
    CString szVendorInfo;
    // Hands out references, so the same list serves to read a status and to fill one in; a new
    // member has to be added here as well.
    auto fields() {
        return std::tie(ftStartTime, ftCurrentTime, ftLastUpdateTime, dwServerState, wMajorVersion, wMinorVersion,
                        wBuildNumber, szVendorInfo);
    }
};

struct IOPCEventServer : virtual IUnknown {
    static constexpr IID iid{"65168851-5783-11D1-84A0-00608CB8A7E9"};
    // Runs for objects that don't override it and forwards the call, with status as its result.
    virtual HRESULT GetStatus(OPCEVENTSERVERSTATUS& status) { return Call<&IOPCEventServer::GetStatus>(status); }
};
