// A Modbus line: the serial port, its protocol, and one exchange at a time.
#pragma once
#include "server/core/serialport.h"
#include "server/modbus/modbusio.h"
#include "server/modbus/nodes.h"
#include "server/modbus/recentanswers.h"
#include <array>
#include <chrono>
#include <map>
#include <set>

/// Milliseconds.
struct ExchangeTimes {
    DWORD read, write;  ///< the last attempt waits so long for its answer; a request has so long to go out
    DWORD attempt;      ///< after so long without an answer the request is sent again
    DWORD late;         ///< the slave's longest answer time
    DWORD pause;        ///< RTU: silence after an answer
    int attempts = 5;

    static ExchangeTimes Of(DWORD baudRate, DWORD read, DWORD write);
};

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
    struct Outcome;
    void OnOpened() override;

    // ---- exchange.cpp
    HRESULT CatchUp(const CBusgateRangeQuery&, const ExchangeTimes&, CBusgateRangeResponse&);
    HRESULT Probe(const CBusgateRangeQuery&, const ExchangeTimes&, CBusgateRangeResponse&);
    HRESULT ReadUntilSteady(const CBusgateRangeQuery&, const ExchangeTimes&, CBusgateRangeResponse&);
    bool MayBeCopy(const CBusgateRangeQuery&, const CBusgateRangeResponse&) const;
    void Remember(const CBusgateRangeQuery&, const CBusgateRangeResponse&);
    bool IsHeld(const CBusgateRangeQuery& written, const ExchangeTimes&);
    HRESULT Exchange(const CBusgateRangeQuery&, const ExchangeTimes&, CBusgateRangeResponse&);
    bool AwaitAnswer(const CBusgateRangeQuery&, Clock::time_point until, Outcome&, CBusgateRangeResponse&);
    bool IsTooEarly(bool isUnmistakable);
    ExchangeTimes AtPaceOf(BYTE slave, ExchangeTimes) const;
    void LearnPace(BYTE slave, Clock::duration answerTime, bool isCertain);
    void TakeOffOwed(const Bytes& frame);
    bool LastReplyWouldAnswer(const CBusgateRangeQuery&) const;  ///< if it came once more

    // ---- receive.cpp
    DWORD SendQuery(const Bytes& frame);
    Bytes ReceiveReply(Clock::time_point until);  ///< the next frame that is no echo; empty when none begins in time
    Bytes ReceiveFrame(Clock::time_point until);
    bool Collect(Clock::duration wait);  ///< false when nothing has come
    void AwaitSilence(const ExchangeTimes&, bool afterSurplus = false);

    HRESULT SetUpTimeouts(const ExchangeTimes&);
    HRESULT ReadWords(BYTE slave, const ExchangeTimes&, WORD start, std::span<WORD> words);

    ModbusMode m_mode = ModbusMode::Rtu;
    BYTE m_slave = 0, m_lastScanned = 0;
    BYTE m_missed = 0;  ///< the last scan was in vain
    std::map<BYTE, Slave> m_slaves;
    std::map<BYTE, Clock::duration> m_paces;  ///< how long each slave takes to answer
    CModbusIO m_modbusIO;

    // Two accounts of answers that are missing. While the slave may need its time they are owed: the next request of
    // their function waits for them. Then they are only overdue: what is read meanwhile has to prove steady.
    struct Owed {
        unsigned functions = 0;  ///< a bit for each function code
        int answers = 0;
        Clock::time_point until;  ///< the slave's longest answer time
        RegisterClass lastProbe = RegisterClass::InputRegister;
    };
    std::map<BYTE, Owed> m_owed;  ///< by slave
    struct Tally {
        int answers = 0;                 ///< so far
        int missing = 0;                 ///< each answer that comes takes one off, whosever it was
        int givenUp = 0;                 ///< how many were missing after the last exchange
        Clock::duration patience{};      ///< how long one that was given up may still take
        Clock::time_point overdueUntil;  ///< a gateway may hand on a missing answer even after later ones
        Clock::time_point doubtUntil;    ///< once one is overtaken only time helps: a doubled answer upsets the count
    };
    Tally& TallyOf(const Bytes& pdu) { return m_tallies[{pdu[0], BYTE(pdu[1] & ~kExceptionBit)}]; }
    std::map<std::pair<BYTE, BYTE>, Tally> m_tallies;  ///< by slave and function
    Clock::time_point m_quietUntil;

    struct Line {                                                   // what is known of it since it was opened
        enum class Echo { Unknown, No, Yes } echo = Echo::Unknown;  ///< the adapter hands back what it sends
        int echoesDue = 0;
        int timelyAnswers = 0;                  ///< that began after their request had left
        bool instant = false;                   ///< no wire: characters take no time
        std::set<std::array<BYTE, 4>> written;  ///< slave, function and first register of all writes
        Bytes arrived;                          ///< not yet taken as a frame
        Clock::time_point arrivedSince, frameBegan;
        Bytes sent;
        Clock::time_point sentBy;  ///< when that can have left
        Bytes lastReply;           ///< the last sound one, whoever's
        bool repeated = false;     ///< it equals the one before it
        CRecentAnswers answers;
    } m_line;
};
