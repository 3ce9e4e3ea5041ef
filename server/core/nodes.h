// The nodes that both servers have: serial ports, and the devices on them.
#pragma once
#include "platform/opc/node.h"
#include "server/core/deviceparameters.h"
#include <atomic>

class CServerPort : public COPCSerialPort {
public:
    void LoadRecord(COPCRecord&, COPCConfiguration&) override;

protected:
    std::atomic<DWORD> m_transmissionMode = 0;  ///< from the row at first; the engine says what it means
};

class CServerDevice : public COPCMemoryFolder {
public:
    void LoadRecord(COPCRecord&, COPCConfiguration&) override;

    BYTE GetAddress() const { return m_address; }
    LONG GetType() const { return m_type; }
    DWORD GetReadTimeout() const { return m_readTimeout; }    ///< ms
    DWORD GetWriteTimeout() const { return m_writeTimeout; }  ///< ms
    LONG GetTimeoutsToSuspend() const { return m_timeoutsToSuspend; }
    DWORD GetSuspendPeriod() const { return m_suspendPeriod; }  ///< ms; 0: never suspended
    bool GetParameterC() const { return m_parameters.GetParameterC(); }
    bool GetParameterD() const { return m_parameters.GetParameterD(); }

protected:
    std::atomic<BYTE> m_address = 0;
    WORD m_maxMergeBits = 0, m_maxMergeWords = 0;
    CDeviceParameters m_parameters;

private:
    void ChooseParameters(const CDeviceParameters* ofRow);
    LONG m_type = 0, m_timeoutsToSuspend = 0;
    DWORD m_readTimeout = 0, m_writeTimeout = 0, m_suspendPeriod = 0;
};
