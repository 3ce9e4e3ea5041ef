/*
 * Fills port and device nodes from their rows in the configuration. The values that the nodes hold
 * as atomics are read into plain variables first and stored from there.
 */
#include "server/core/nodes.h"
#include "platform/opc/addressspace.h"
#include "platform/opc/tableloader.h"
#include "server/core/configuration.h"

void CServerPort::LoadRecord(COPCRecord& row, COPCConfiguration& configuration) {
    DWORD transmissionMode = 0;
    row.Read(transmissionMode, m_portName, m_baudRate, m_byteSize, m_outxCtsFlow, m_parityChecking, m_parityScheme,
             m_rtsControl, m_stopBits);
    m_transmissionMode = transmissionMode;
    configuration.GetAddressSpace()->SetNodeClass(*this, L"Port");
}

void CServerDevice::LoadRecord(COPCRecord& row, COPCConfiguration& configuration) {
    BYTE address = 0;
    LONG parameters = 0;
    row.Read(address, m_type, parameters, m_readTimeout, m_writeTimeout, m_timeoutsToSuspend, m_suspendPeriod,
             m_maxMergeBits, m_maxMergeWords);
    m_address = address;
    // Needs m_type, which the Read above has just filled in.
    ChooseParameters(static_cast<CServerConfiguration&>(configuration).FindDeviceParameters(parameters).get());
}

void CServerDevice::ChooseParameters(const CDeviceParameters* ofRow) {
    // The row's parameters count only for type 0, and only if they were found; a device of type 3
    // gets the built-in ones of its type in either case.
    m_parameters = m_type == 0 && ofRow ? *ofRow : CDeviceParameters::BuiltinDeviceParameters(m_type);
}
