// A serial line under the platform's serial interface (DCB, time-outs, purge), on termios and poll.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"
#include "server/core/fairlock.h"
#include <atomic>
#include <chrono>
#include <functional>
#include <mutex>
#include <span>
#include <stop_token>
#include <string>
#include <vector>

enum : DWORD { PURGE_TXABORT = 1, PURGE_RXABORT = 2, PURGE_TXCLEAR = 4, PURGE_RXCLEAR = 8 };
enum : DWORD { SETRTS = 3, CLRRTS = 4 };
enum : BYTE { RTS_CONTROL_ENABLE = 1, RTS_CONTROL_HANDSHAKE = 2, RTS_CONTROL_TOGGLE = 3 };
enum : BYTE { NOPARITY = 0, ODDPARITY = 1, EVENPARITY = 2, MARKPARITY = 3, SPACEPARITY = 4 };
enum : BYTE { ONESTOPBIT = 0, ONE5STOPBITS = 1, TWOSTOPBITS = 2 };
inline constexpr DWORD MAXDWORD = 0xFFFFFFFF;

struct DCB {
    DWORD BaudRate = 1200;
    BYTE ByteSize = 8, Parity = NOPARITY, StopBits = ONESTOPBIT;
    BYTE fRtsControl = 0;
    bool fParity = false, fOutxCtsFlow = false;
    bool operator==(const DCB&) const = default;
};

/// Which device file a port name (COM and a number, with or without a colon) opens; an empty one forgets it. It goes
/// before the settings: for tests.
void SetPortFile(const CString& port, const std::string& file);

class COPCSerialPort;

/// Every operation that fails answers E_FAIL and leaves the system's error number in GetLastError.
/// One thread may read while another writes. A line that is lost (its adapter pulled out, or not there yet) fails every
/// operation at once, and comes back by Reopen. Settings made meanwhile are kept for it.
class CSerialPort {
public:
    CSerialPort();
    CSerialPort(const CSerialPort&) = delete;
    virtual ~CSerialPort();

    /// Exclusive; only a terminal device under a port's name. One that can't be opened now is lost until Reopen.
    HRESULT Open(const CString& portName);
    virtual HRESULT Close();
    /// Opens the port under that name, with the node's settings. One that is open already stays so: its modem needn't
    /// settle again. An engine adds its own.
    virtual HRESULT Connect(const COPCSerialPort& node, const CString& portName);
    HRESULT Reopen();  ///< a lost line, under its kept name and settings; S_OK when it isn't lost
    bool IsOpen() const;
    bool IsLost() const { return Get(m_lost); }
    CString GetPortName() const;
    DWORD GetLastError() const;  ///< of the last call; 0 when it succeeded

    void Lock() { m_lock.Lock(); }  ///< held for a whole exchange, request and reply
    void Unlock() { m_lock.Unlock(); }

    /// An exchange that may be ended before its answer is there: a read. The caller holds the lock.
    class Endable {
    public:
        Endable(CSerialPort& port, const std::stop_token& stop);
        ~Endable() { m_port.m_mayEnd = false; }

    private:
        CSerialPort& m_port;
        std::stop_callback<std::function<void()>> m_onStop;
    };
    bool IsEnded() const { return m_mayEnd && (m_isClosing || m_stop.stop_requested()); }  ///< for the exchange
    void EndReads();  ///< from any thread, before Lock and Close: the one under way and those that wait for their turn

    void BeginDCB();  ///< nests; the outermost EndDCB applies what the setters changed
    HRESULT EndDCB();
    void SetBaudRate(DWORD v) { Set(m_dcb.edited.BaudRate, v); }
    void SetByteSize(BYTE v) { Set(m_dcb.edited.ByteSize, v); }
    void SetParityCheck(bool v) { Set(m_dcb.edited.fParity, v); }
    void SetParity(BYTE v) { Set(m_dcb.edited.Parity, v); }
    void SetStopBits(BYTE v) { Set(m_dcb.edited.StopBits, v); }
    void SetWriteTimeout(DWORD ms) { Set(m_writeTimeout, ms); }  ///< 0: by what the characters need

    DWORD GetBaudRate() const { return Get(m_dcb.inForce.BaudRate); }
    BYTE GetByteSize() const { return Get(m_dcb.inForce.ByteSize); }
    BYTE GetParity() const { return Get(m_dcb.inForce.Parity); }
    BYTE GetStopBits() const { return Get(m_dcb.inForce.StopBits); }
    double CharacterTime() const;  ///< seconds a character takes on the line, start, parity and stop bits included

    /// What is there, up to the buffer's size.
    HRESULT Read(std::span<BYTE> buffer, DWORD& count);
    HRESULT Write(std::span<const BYTE> bytes, DWORD& written);
    HRESULT Drain();  ///< waits until the last character has left the line
    HRESULT Purge(DWORD flags);
    HRESULT EscapeFunction(DWORD code);
    DWORD GetInQueueBytes(DWORD enough = MAXDWORD);  ///< no more is looked for than `enough`; 0 on failure
    /// Waits until that many bytes have arrived. S_FALSE when the time is over or somebody called Wake.
    HRESULT WaitForInput(DWORD bytes, DWORD ms);
    void Wake();  ///< ends the wait that runs, or the next one; from any thread

protected:
    virtual void OnEnded() { Wake(); }  ///< on another thread than the exchange's
    virtual void OnOpened() {}          ///< each time the line is there, after its settings

private:
    template <class T>
    void Set(T& member, T value) {
        std::lock_guard held(m_guard);
        member = value;
    }
    template <class T>
    T Get(const T& member) const {
        std::lock_guard held(m_guard);
        return member;
    }
    HRESULT OpenFile(const CString& portName);
    HRESULT Apply(const DCB&);  ///< all but the modem lines
    HRESULT SetModemLines();
    HRESULT Result(int error);         ///< keeps the error; E_FAIL for any but 0
    HRESULT Fill(std::size_t enough);  ///< takes over what has arrived, unless there is enough already

    mutable std::mutex m_guard;  ///< all below; never held while waiting for the line
    CFairLock m_lock;
    std::stop_token m_stop;  // both under that lock
    bool m_mayEnd = false;
    std::atomic<bool> m_isClosing = false;
    int m_file = -1, m_wake = -1;
    bool m_lost = false;
    CString m_name;
    DWORD m_error = 0;
    struct {
        DCB inForce, edited;
        int level = 0;
    } m_dcb;
    DWORD m_writeTimeout = 0;
    std::vector<BYTE> m_input;
    std::chrono::steady_clock::time_point m_lineFree;  ///< when what was written has passed the line
};
