#include "platform/opc/scanner.h"
#include "platform/opc/configuration.h"
#include "platform/opc/addressspace.h"

void COPCScanner::SetConfiguration(COPCConfiguration& configuration) {
    std::lock_guard held(m_lock);
    m_addressSpace = configuration.GetAddressSpace();
}

HRESULT COPCScanner::Start() {
    std::lock_guard held(m_lock);
    if (m_started) return S_OK;
    const HRESULT h = StartCommunication();
    m_started = SUCCEEDED(h);
    return h;
}

HRESULT COPCScanner::Stop() {
    std::lock_guard held(m_lock);
    if (!m_started) return S_OK;
    m_started = false;
    return StopCommunication();
}

std::unique_ptr<COPCReadOperation> COPCScanner::CreateReadOperation() {
    return std::make_unique<COPCReadOperation>(*this);
}
std::unique_ptr<COPCWriteOperation> COPCScanner::CreateWriteOperation() {
    return std::make_unique<COPCWriteOperation>(*this);
}
