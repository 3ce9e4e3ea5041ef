// The alarms and events server. It answers its status; alarms aren't reported.
#pragma once
#include "platform/com/opc_event.h"
#include "platform/opc/common.h"
#include "platform/opc/connectionpoint.h"
#include "platform/opc/module.h"

class COPCEventServer : public ComObject, public IOPCEventServer, public COPCCommon, public IConnectionPointContainer {
public:
    HRESULT FinalConstruct();  ///< attaches to the process's component
    HRESULT GetStatus(OPCEVENTSERVERSTATUS&) override;
    HRESULT FindConnectionPoint(const IID& sinkInterface, OutInterface point) override;

private:
    std::shared_ptr<COPCComponent> m_component;
    CComPtr<COPCConnectionPoint<IOPCShutdown>> m_shutdown;
};
