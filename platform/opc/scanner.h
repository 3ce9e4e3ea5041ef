// The way to the devices: starts and stops the communication and makes the operations.
#pragma once
#include "platform/opc/operation.h"

class COPCConfiguration;
class COPCMemoryAS;

class COPCScanner {
public:
    COPCScanner() = default;
    COPCScanner(const COPCScanner&) = delete;
    virtual ~COPCScanner() = default;

    /// Reads and writes of devices start the communication themselves; it ends with the component.
    HRESULT Start();
    HRESULT Stop();

    /// ENGINE: its own operations.
    virtual std::unique_ptr<COPCReadOperation> CreateReadOperation();
    virtual std::unique_ptr<COPCWriteOperation> CreateWriteOperation();

    void SetConfiguration(COPCConfiguration&);  ///< keeps its address space

protected:
    /// ENGINE: opens the ports that the address space names. Called from stopped only, under the scanner's lock.
    virtual HRESULT StartCommunication() { return S_OK; }
    /// ENGINE: closes them. No operation begins afterwards; one under way may still end.
    virtual HRESULT StopCommunication() { return S_OK; }
    COPCMemoryAS* GetAddressSpace() const { return m_addressSpace.get(); }

private:
    std::mutex m_lock;
    bool m_started = false;
    std::shared_ptr<COPCMemoryAS> m_addressSpace;
};
