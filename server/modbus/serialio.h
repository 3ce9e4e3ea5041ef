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
    using Clock = std::chrono::steady_clock;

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
    bool HearsOtherMaster() const { return Clock::now() < m_surelySharedUntil.load(); }
    /// Likewise: a request went out so long ago that its answer should be here by now, however slow the slave, and
    /// nobody has answered anything since.
    bool IsSilent(Clock::time_point now = Clock::now()) const;

    /// What was asked for then has waited for the lock behind a long silence.
    bool MayBeAnotherSince(Clock::time_point asked) const { return m_silentUntil - asked >= kSameTransmitter; }
    /// Likewise, and more than one answer is missing: a read would wait as long again.
    bool IsSilentSince(Clock::time_point asked) const { return MayBeAnotherSince(asked) && m_unanswered > 1; }

    CModbusIO& GetModbusIO() { return m_modbusIO; }

private:
    struct Slave {
        CString tag;
        BYTE deviceType;
    };
    void OnOpened() override;

    // ---- exchange.cpp
    Bytes Ask(const CBusgateRangeQuery&, const ExchangeTimes&);
    Bytes Exchange(const Bytes& request, const ExchangeTimes&, Clock::time_point end, Clock::duration repeats);
    Bytes AwaitAnswer(Clock::time_point until);
    void AwaitLateAnswers(BYTE slave, Clock::time_point end);

    // ---- receive.cpp
    struct Heard {
        CModbusLedger::Owner owner;
        Bytes pdu = {};  ///< as far as it could be decoded
    };
    bool Send(const Bytes& request, Clock::time_point& leaves);  ///< the line, by then
    std::optional<Heard> Hear(Clock::time_point until);  ///< the next frame, or noise, unless none begins in time
    Bytes ReceiveFrame(Clock::time_point until, Clock::time_point& began);
    bool Collect(Clock::duration wait);                             ///< false when nothing has come
    bool IsShared() const { return Clock::now() < m_sharedUntil; }  ///< another master was heard a moment ago
    void NoteOtherMaster(const Bytes& pdu);
    bool AwaitSilence(const ExchangeTimes&);

    HRESULT ReadWords(BYTE slave, const ExchangeTimes&, WORD start, std::span<WORD> words);

    ModbusMode m_mode = ModbusMode::Rtu;
    BYTE m_slave = 0, m_lastScanned = 0;
    std::map<BYTE, Slave> m_slaves;
    CModbusIO m_modbusIO;

    CModbusLedger m_ledger;
    CModbusRest m_rest;
    Bytes m_arrived;              ///< not yet taken as a frame
    Clock::time_point m_heardAt;  ///< when the last of it came
    bool m_isHeard = false;       ///< the slave has said something to the request
    int m_unanswered = 0;         ///< so often was something sent since the slave was last heard
    Clock::time_point m_sharedUntil, m_othersAnswerBy, m_silentUntil;
    std::atomic<Clock::time_point> m_surelySharedUntil{};
    std::atomic<Clock::time_point> m_unansweredSince{};  ///< none: the slave has answered last
};
