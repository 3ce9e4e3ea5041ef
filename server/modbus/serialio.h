// A Modbus line: the serial port, its protocol, and one exchange at a time.
#pragma once
#include "server/core/serialport.h"
#include "server/modbus/exchangetimes.h"
#include "server/modbus/ledger.h"
#include "server/modbus/modbusio.h"
#include "server/modbus/nodes.h"
#include <atomic>
#include <chrono>
#include <map>

/// The caller holds the lock.
class CBusgateSerialIO : public CSerialPort {
public:
    HRESULT Connect(const COPCSerialPort& node, const CString& portName) override;

    HRESULT SetProtocolMode(DWORD mode);  ///< E_FAIL for an unknown one
    ModbusMode GetProtocolMode() const { return m_mode; }
    /// The slave that all requests on this line go to; 0: each device's own address.
    HRESULT SetSlaveAddress(LONG address);  ///< E_FAIL unless 1 to 247
    BYTE GetSlaveAddress() const { return m_slave; }

    /// Sends the request and fills the response, whatever comes of it. S_FALSE when the slave didn't answer at all.
    HRESULT Transact(const CBusgateRangeQuery&, const ExchangeTimes&, CBusgateRangeResponse&);

    /// Asks the slave for its tag and device type. E_FAIL when it doesn't answer.
    HRESULT ScanSlave(LONG address);
    /// Scans the slave when that wasn't done yet.
    HRESULT IdentifyDevice(CBusgateDevice&);
    CString GetScanResult() const;  ///< of the last scan: address, tag, device type

    /// One asked on this line a moment ago. Without the lock: who wants to know has no answer to wait for.
    bool HearsOtherMaster() const { return Clock::now() < m_sharedUntil.load(); }

    CModbusIO& GetModbusIO() { return m_modbusIO; }

private:
    using Clock = std::chrono::steady_clock;
    struct Slave {
        CString tag;
        BYTE deviceType;
    };
    void OnOpened() override;

    // ---- transact.cpp
    void AwaitGivenUpRead();
    HRESULT CatchUp(const CBusgateRangeQuery&, const ExchangeTimes&, CBusgateRangeResponse&);
    HRESULT Probe(const CBusgateRangeQuery&, const ExchangeTimes&, CBusgateRangeResponse&);
    bool IsHeld(const CBusgateRangeQuery& written, const ExchangeTimes&);

    // ---- exchange.cpp
    HRESULT Exchange(const CBusgateRangeQuery&, const ExchangeTimes&, CBusgateRangeResponse&);
    Bytes Ask(const CBusgateRangeQuery&, const ExchangeTimes&, DWORD& error);
    Bytes AwaitAnswer(const CBusgateRangeQuery&, Clock::time_point until);

    // ---- receive.cpp
    DWORD SendQuery(const Bytes& frame);               ///< the system's error number
    HeardFrame ReceiveReply(Clock::time_point until);  ///< the next one that is no echo; empty when none begins in time
    HeardFrame ReceiveFrame(Clock::time_point until);
    bool Collect(Clock::duration wait);  ///< false when nothing has come
    void AwaitOtherMaster();
    bool AwaitSilence(const ExchangeTimes&);

    HRESULT SetUpTimeouts(const ExchangeTimes&);
    HRESULT ReadWords(BYTE slave, const ExchangeTimes&, WORD start, std::span<WORD> words);

    ModbusMode m_mode = ModbusMode::Rtu;
    BYTE m_slave = 0, m_lastScanned = 0;
    std::map<BYTE, Slave> m_slaves;
    CModbusIO m_modbusIO;

    CModbusLedger m_ledger;
    Clock::time_point m_sentBy;      ///< when the latest request can have left
    Clock::time_point m_pauseUntil;  ///< RTU: after its answer
    Bytes m_arrived;                 ///< not yet taken as a frame
    Clock::time_point m_arrivedSince;
    std::atomic<Clock::time_point> m_sharedUntil{};
};
