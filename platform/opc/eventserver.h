// The alarms and events server. It answers its status; events aren't reported.
#pragma once
#include "platform/opc/serverbase.h"

class COPCEventServer : public COPCServerBase, public IOPCEventServer {
public:
    explicit COPCEventServer(const CLSID& clsid) : COPCServerBase(clsid, OPCClient::AlarmsAndEvents) {}
    HRESULT GetStatus(OPCEVENTSERVERSTATUS& status) override {
        FillStatus(status);
        return S_OK;
    }
};
