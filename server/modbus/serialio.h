// A Modbus line: the serial port, its protocol, and one exchange at a time.
#pragma once
#include "server/core/serialport.h"
#include "server/modbus/exchangetimes.h"
#include "server/modbus/missinganswers.h"
#include "server/modbus/modbusio.h"
#include "server/modbus/nodes.h"
#include "server/modbus/recentanswers.h"
#include <array>
#include <chrono>
#include <map>
#include <optional>
#include <set>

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

    CModbusIO& GetModbusIO() { return m_modbusIO; }

private:
    using Clock = std::chrono::steady_clock;
    struct Slave {
        CString tag;
        BYTE deviceType;
    };
    struct Attempts;
    void OnOpened() override;

    // ---- transact.cpp
    void AwaitEndedRead();
    HRESULT CatchUp(const CBusgateRangeQuery&, const ExchangeTimes&, CBusgateRangeResponse&);
    HRESULT Probe(const CBusgateRangeQuery&, const ExchangeTimes&, CBusgateRangeResponse&);
    HRESULT ReadUntilSteady(const CBusgateRangeQuery&, int overdue, const ExchangeTimes&, CBusgateRangeResponse&);
    bool MayBeCopy(const CBusgateRangeQuery&, const CBusgateRangeResponse&) const;
    void Remember(const CBusgateRangeQuery&, const CBusgateRangeResponse&);
    bool LastReplyWouldAnswer(const CBusgateRangeQuery&) const;  ///< if it came once more
    bool IsHeld(const CBusgateRangeQuery& written, const ExchangeTimes&);

    // ---- exchange.cpp
    HRESULT Exchange(const CBusgateRangeQuery&, const ExchangeTimes&, CBusgateRangeResponse&);
    void DoubtBusy(const CBusgateRangeQuery&, CBusgateRangeResponse&) const;
    bool Ask(const CBusgateRangeQuery&, const ExchangeTimes&, Attempts&, CBusgateRangeResponse&);
    bool AwaitAnswer(const CBusgateRangeQuery&, Clock::time_point until, Attempts&, CBusgateRangeResponse&);
    bool IsTooEarly(bool isUnmistakable);
    void TakeOffOwed(const Bytes& frame);
    void LearnPace(BYTE slave, Clock::duration answerTime, bool isCertain);

    // ---- receive.cpp
    DWORD SendQuery(const Bytes& frame);
    Bytes ReceiveReply(Clock::time_point until);  ///< the next frame that is no echo; empty when none begins in time
    Bytes ReceiveFrame(Clock::time_point until);
    bool Collect(Clock::duration wait);  ///< false when nothing has come
    void AwaitSilence(const ExchangeTimes&, bool afterSurplus);

    HRESULT SetUpTimeouts(const ExchangeTimes&);
    HRESULT ReadWords(BYTE slave, const ExchangeTimes&, WORD start, std::span<WORD> words);

    ModbusMode m_mode = ModbusMode::Rtu;
    BYTE m_slave = 0, m_lastScanned = 0;
    std::map<BYTE, Slave> m_slaves;
    struct Pace {
        Clock::duration longest{}, shortest{};
    };
    std::map<BYTE, Pace> m_paces;  ///< how long each slave takes to answer
    CModbusIO m_modbusIO;

    CMissingAnswers m_missing;
    Clock::time_point m_quietUntil;

    struct Line {                                                   // what is known of it since it was opened
        enum class Echo { Unknown, No, Yes } echo = Echo::Unknown;  ///< the adapter hands back what it sends
        int echoesDue = 0;
        enum class Wire { Unknown, No, Yes } wire = Wire::Unknown;  ///< characters take their time
        int timelyAnswers = 0;                                      ///< that began after their request had left
        std::set<std::array<BYTE, 4>> written;  ///< slave, function and first register of all writes
        Bytes arrived;                          ///< not yet taken as a frame
        Clock::time_point arrivedSince, frameBegan;
        Bytes sent;
        Clock::time_point sentBy;  ///< when that can have left
        Bytes lastReply;           ///< the last sound one, whoever's
        bool repeated = false;     ///< it equals the one before it
        bool isBehind = false;     ///< the latest request may have got the answer to the one before it
        CRecentAnswers answers;
        std::optional<CBusgateRangeQuery> endedRead;  ///< the latest request, if its answer wasn't waited for
    } m_line;
};
