// Modbus's address space: port, device (one slave), folders, data item (one value in registers).
#pragma once
#include "platform/opc/dataitem.h"
#include "server/core/nodes.h"
#include "server/modbus/range.h"
#include "server/modbus/value.h"
#include <map>
#include <mutex>

class CBusgateDevice;

class CBusgatePort : public CServerPort {
public:
    static constexpr bool hasOneTransmitter = false;
    DWORD GetCookie() const { return m_transmissionMode; }  ///< the line's protocol: 0 ASCII, 1 RTU
    void SetCookie(DWORD mode) { m_transmissionMode = mode; }
    std::vector<CBusgateDevice*> GetSlaves() const;  ///< all devices but the server's own item sets
};

/// The item sets that the server answers itself are devices of these types.
enum ServerItemSet : LONG { SerialPortItems = 256, DevicePollingItems = 257, ModbusIOItems = 258 };

class CBusgateDevice : public CServerDevice {
public:
    CBusgatePort* GetPort() const { return GetParent<CBusgatePort>(); }  ///< null for a device without a port
    void SetAddress(BYTE address) {
        if (m_address.exchange(address) != address) Forget();
    }
    void Forget();  ///< what is known of the slave: there may be another one now
    bool IsServerItemSet() const { return GetType() >= SerialPortItems && GetType() <= ModbusIOItems; }
    BYTE GetIdentityCode() const { return m_identityCode; }  ///< the slave's device type code; 0: not known
    void SetIdentityCode(BYTE code) { m_identityCode = code; }
    bool GetWordSwap() const { return GetParameterC(); }

    /// E_INVALIDARG for a table that can't be read or written.
    HRESULT GetReadBlockLimits(RegisterClass, BlockLimits&) const;
    HRESULT GetWriteBlockLimits(RegisterClass, BlockLimits&) const;
    /// The slave refused a read that ran across these registers: reads to come don't.
    void AddBorders(RegisterClass, std::initializer_list<DWORD> registers);
    /// For a slave that refuses gaps: no read runs across a register that none of its items has. To learn them one by
    /// one would take several requests each.
    void AvoidUnlistedRegisters();

private:
    std::atomic<BYTE> m_identityCode = 0;
    mutable std::mutex m_guard;
    std::map<RegisterClass, std::set<DWORD>> m_borders;
    bool m_avoidsUnlisted = false;
};

class CBusgateDataItem : public COPCMemoryDataItem {
public:
    static bool HasNumber(const CString& name);  ///< an open register is no item until the settings give it one
    void LoadRecord(COPCRecord&, COPCConfiguration&) override;

    RegisterClass GetRegisterClass() const { return m_class; }
    WORD GetRegisterNumber() const { return m_number; }          ///< counted from 1; of a server item: which one it is
    WORD GetRegisterCount() const { return m_elementCount; }     ///< registers (or bits) of one element
    WORD GetTotalRegisterCount() const { return m_totalCount; }  ///< 0: the row's type and table don't fit
    const RegisterFormat& GetFormat() const { return m_format; }

private:
    HRESULT SetDataType(DWORD code);
    HRESULT ComputeRegisterCount();
    RegisterClass m_class = RegisterClass::HoldingRegister;
    WORD m_number = 0, m_elementCount = 0, m_totalCount = 0;
    RegisterFormat m_format;
};
