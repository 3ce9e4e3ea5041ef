// Requests and replies on the line. A reply to a read doesn't say which registers it holds: one that comes late must
// never be taken for the answer to the next request.
#include "server/core/settings.h"
#include "server/modbus/serialio.h"
#include <algorithm>
#include <thread>
#include <utility>

using std::chrono::milliseconds;

namespace {
constexpr std::size_t kShortestRtu = 5, kShortestAscii = 11;
constexpr DWORD kLongestGap = 1000;       // ms between the characters of an ASCII frame
constexpr std::size_t kMostNoise = 1024;  // characters read in search of an ASCII frame

unsigned Bit(const CBusgateRangeQuery& query) { return 1u << query.Pdu()[1]; }
CBusgateRangeQuery ProbeOf(RegisterClass table, BYTE slave) {
    CBusgateRangeQuery query({false, table, 1, 1});
    query.PackRead(slave);
    return query;
}
}  // namespace

ExchangeTimes ExchangeTimes::Of(DWORD baudRate, DWORD read, DWORD write) {
    const DWORD attempt = baudRate == 1200 ? 1600 : baudRate == 2400 ? 800 : baudRate == 4800 ? 500 : 400;
    const float pause = std::max(4.0f * (10.0f / float(baudRate)), GetMinimumRTUFrameTimeout());
    return {read, write, attempt, std::max(read, attempt), DWORD(pause * 1000.0f + 1.0f)};
}

HRESULT CBusgateSerialIO::SetUpTimeouts(const ExchangeTimes& times) {
    const float character = float(CharacterTime());
    const float silence =
        m_mode == ModbusMode::Rtu ? std::max(character * 256, GetMinimumRTUFrameTimeout()) : kLongestGap / 1000.0f;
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
    const HRESULT h = CatchUp(query, times, response);
    return response.GetState() == CBusgateRangeResponse::State::Present ? Exchange(query, times, response) : h;
}

/// Waits for the late answers that could be taken for this one's, as long as the slave may need. When some are still
/// missing, a request of another function goes first: slaves answer in order, so with its answer they are over. If that
/// one fails, so does the response.
HRESULT CBusgateSerialIO::CatchUp(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                  CBusgateRangeResponse& response) {
    using enum RegisterClass;
    const BYTE slave = query.Pdu()[0];
    Owed& owed = m_owed[slave];
    if (!(owed.functions & Bit(query))) return S_OK;
    for (Bytes pdu; owed.answers > 0 && Clock::now() < owed.until;) {
        const auto left = std::chrono::ceil<milliseconds>(owed.until - Clock::now());
        if (WaitForInput(1, DWORD(left.count())) != S_OK) break;
        if (DecodeFrame(ReceiveReply(), m_mode, pdu) == FrameError::None && pdu[0] == slave) --owed.answers;
    }
    if (owed.answers == 0) {
        owed = {};
        return S_OK;
    }
    // by preference a function that isn't owed; else the one asked last, after all that could be mistaken
    RegisterClass table = owed.lastProbe;
    for (const RegisterClass c : {HoldingRegister, DiscreteInput, Coil, InputRegister})
        if (!(owed.functions & Bit(ProbeOf(c, slave)))) table = c;
    CBusgateRangeQuery probe = ProbeOf(table, slave);
    probe.EncodeQuery(m_mode);
    CBusgateRangeResponse answer(probe, {});
    const Owed before = std::exchange(owed, {0, 0, {}, table});
    const HRESULT h = Exchange(probe, times, answer);
    const bool inOrder = answer.GetState() == CBusgateRangeResponse::State::Present;
    owed.functions |= inOrder ? before.functions & Bit(probe) : before.functions;
    if (owed.functions) owed.answers += before.answers;
    if (!inOrder) response.SetFailure(answer);
    return h;
}

HRESULT CBusgateSerialIO::Exchange(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                   CBusgateRangeResponse& response) {
    std::this_thread::sleep_until(m_quietUntil);
    const DWORD shortest = m_mode == ModbusMode::Rtu ? kShortestRtu : kShortestAscii;
    Owed& owed = m_owed[query.Pdu()[0]];
    const auto onLine = milliseconds(DWORD(CharacterTime() * 1000.0 * double(query.Frame().size())));
    DWORD error = 0;
    int sent = 0;
    Clock::time_point lastSent;
    for (int attempt = 0; attempt < times.attempts; ++attempt) {
        error = SendQuery(query.Frame());
        if (error) continue;
        ++sent;
        lastSent = Clock::now() + onLine;
        const HRESULT arrived = WaitForInput(shortest, times.attempt + DWORD(onLine.count()));
        if (arrived == S_OK) break;
        if (FAILED(arrived)) error = GetLastError();
    }
    bool answered = false, damaged = false;
    const auto end = Clock::now() + milliseconds(times.read);
    while (!error) {
        const Bytes reply = ReceiveReply();
        if (reply.empty()) error = GetLastError();
        if (reply.empty() && answered) break;
        damaged = response.DecodeReply(reply, m_mode, query.Pdu());
        answered = !reply.empty();
        // another's answer, or one to an earlier request: the right one may follow
        if (response.GetState() != CBusgateRangeResponse::State::Foreign || Clock::now() > end) break;
    }
    if (m_mode == ModbusMode::Rtu) m_quietUntil = Clock::now() + milliseconds(times.pause);
    if (error) response.SetTransferError(error);
    if (response.GetState() == CBusgateRangeResponse::State::Present) {
        damaged = false;
        --sent;
    }
    if (sent > 0) {
        owed.functions |= Bit(query);
        owed.answers += sent;
        // the only answer, damaged, needn't be waited for; but noise may look like it
        const auto wait = milliseconds(damaged && sent == 1 ? 0 : times.late);
        owed.until = std::max(owed.until, lastSent + wait);
    }
    return answered ? S_OK : S_FALSE;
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
        if (!frame.empty() && WaitForInput(1, kLongestGap) != S_OK) break;
        if (FAILED(Read({&c, 1}, count)) || count == 0) break;
        if (frame.empty() && c != ':') continue;
        frame.push_back(c);
        if (c == '\n') break;
    }
    return frame;
}
