/*
 * Gives the events server its shutdown connection point, attaches it to the module, and answers
 * its status from the component's data.
 */
#include "platform/opc/eventserver.h"
#include "platform/base/time.h"

HRESULT COPCEventServer::FinalConstruct() {
    // Comes first, so a failure here leaves nothing attached.
    const HRESULT h = CreateObject(&m_shutdown);
    return FAILED(h) ? h : COPCModule::Get()->Attach(OPCClient::AlarmsAndEvents, m_component);
}

HRESULT COPCEventServer::GetStatus(OPCEVENTSERVERSTATUS& status) {
    status = {};
    status.ftStartTime = m_component->GetStartTime();
    status.ftCurrentTime = CoFileTimeNow();
    status.szVendorInfo = m_component->GetVendorName();
    return S_OK;
}

HRESULT COPCEventServer::FindConnectionPoint(const IID& sinkInterface, OutInterface point) {
    return sinkInterface == IOPCShutdown::iid ? point = m_shutdown.get() : CONNECT_E_NOCONNECTION;
}
