// Requests and replies on the line. A reply doesn't say which registers it holds, so none may be taken for the answer
// to a later request: before each one, the line is rid of every reply that is still owed.
#include "server/core/settings.h"
#include "server/modbus/serialio.h"
#include <algorithm>
#include <thread>

using std::chrono::milliseconds;

namespace {
constexpr std::size_t kShortestRtu = 5, kShortestAscii = 11;
constexpr std::size_t kMostNoise = 1024;  // characters read in search of an ASCII frame
}  // namespace

ExchangeTimes ExchangeTimes::Of(DWORD baudRate, DWORD read, DWORD write) {
    ExchangeTimes t{read, write};
    t.attempt = baudRate == 1200 ? 1600 : baudRate == 2400 ? 800 : baudRate == 4800 ? 500 : 400;
    t.pause = DWORD(std::max(4.0f * (10.0f / float(baudRate)), GetMinimumRTUFrameTimeout()) * 1000.0f + 1.0f);
    return t;
}

HRESULT CBusgateSerialIO::SetUpTimeouts(const ExchangeTimes& times) {
    const float character = float(CharacterTime());
    const float silence = m_mode == ModbusMode::Rtu ? std::max(character * 256, GetMinimumRTUFrameTimeout()) : 1.0f;
    BeginTimeouts();
    SetReadIntervalTimeout(DWORD((character + silence) * 1000.0f) + 1);
    SetReadTotalTimeoutMultiplier(DWORD(character * 1000.0f) + 1);  // a long answer takes its time
    SetReadTotalTimeoutConstant(times.read);
    SetWriteTotalTimeoutMultiplier(0);
    SetWriteTotalTimeoutConstant(times.write);
    return EndTimeouts();
}

DWORD CBusgateSerialIO::SendQuery(std::span<const BYTE> frame) {
    Purge(PURGE_RXCLEAR);
    DWORD written;
    return SUCCEEDED(Write(frame, written)) ? 0 : GetLastError();
}

HRESULT CBusgateSerialIO::Transact(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                   CBusgateRangeResponse& response) {
    Reopen();
    if (FAILED(SetUpTimeouts(times))) {
        response.SetTransferError(GetLastError());
        return S_FALSE;
    }
    DiscardLateReplies(times);
    std::this_thread::sleep_until(m_quietUntil);

    const DWORD shortest = m_mode == ModbusMode::Rtu ? kShortestRtu : kShortestAscii;
    DWORD error = 0;
    for (int attempt = 0; attempt < times.attempts; ++attempt) {
        error = SendQuery(query.Frame());
        if (error) continue;
        ++m_owed;
        m_lateUntil = Clock::now() + milliseconds(std::max(times.read, times.attempt));
        const HRESULT arrived = WaitForInput(shortest, times.attempt);
        if (arrived == S_OK) break;
        if (FAILED(arrived)) error = GetLastError();
    }
    const Bytes reply = error ? Bytes() : ReceiveReply();
    if (reply.empty() && !error) error = GetLastError();
    if (m_mode == ModbusMode::Rtu) m_quietUntil = Clock::now() + milliseconds(times.pause);
    if (error)
        response.SetTransferError(error);
    else if (response.DecodeReply(reply, m_mode, query.Pdu()))
        --m_owed;
    return reply.empty() ? S_FALSE : S_OK;
}

/// Waits for them as long as the slave may take, not longer.
void CBusgateSerialIO::DiscardLateReplies(const ExchangeTimes& times) {
    while (m_owed > 0) {
        const auto left = std::chrono::ceil<milliseconds>(m_lateUntil - Clock::now()).count();
        if (WaitForInput(1, DWORD(std::max<long long>(left, 0))) != S_OK) break;
        Bytes pdu;
        if (DecodeFrame(ReceiveReply(), m_mode, pdu) == FrameError::None) {
            --m_owed;
            m_lateUntil = Clock::now() + milliseconds(times.read);
        }
    }
    m_owed = 0;
}

Bytes CBusgateSerialIO::ReceiveReply() { return m_mode == ModbusMode::Rtu ? ReceiveRtu() : ReceiveAscii(); }

Bytes CBusgateSerialIO::ReceiveRtu() {
    Bytes frame(kLongestRtuFrame);
    DWORD count = 0, more = 0;
    if (FAILED(Read(std::span(frame).first(3), count)) || count < 3) {
        frame.resize(count);
        return frame;
    }
    // a function code that was never asked for: all that comes, to be refused as a whole
    std::size_t length = RtuReplyLength(frame[1], frame[2]);
    if (length == 0 || length > frame.size()) length = frame.size();
    Read(std::span(frame).subspan(3, length - 3), more);
    frame.resize(3 + more);
    return frame;
}

Bytes CBusgateSerialIO::ReceiveAscii() {
    Bytes frame;
    BYTE c;
    DWORD count;
    for (std::size_t read = 0; read < kMostNoise && frame.size() < kLongestAsciiFrame; ++read) {
        if (FAILED(Read({&c, 1}, count)) || count == 0) break;
        if (frame.empty() && c != ':') continue;
        frame.push_back(c);
        if (c == '\n') break;
    }
    return frame;
}
