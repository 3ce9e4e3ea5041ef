// Characters to and from a Modbus line: frames are put together, the adapter's echo is taken out.
#include "server/core/settings.h"
#include "server/modbus/serialio.h"
#include <algorithm>
#include <thread>
#include <utility>

using namespace std::chrono_literals;
using std::chrono::milliseconds;

namespace {
constexpr std::size_t kShortestRtu = 5, kShortestAscii = 11;
constexpr auto kLongestAsciiGap = 1s;
constexpr auto kAdapterDelay = 20ms;  // USB adapters hand on what they have every 16 ms

std::chrono::nanoseconds Seconds(double s) { return std::chrono::nanoseconds(std::int64_t(s * 1e9)); }
}  // namespace

DWORD CBusgateSerialIO::SendQuery(const Bytes& frame) {
    m_line.sentBy = Clock::now() + Seconds(CharacterTime() * double(frame.size()));
    DWORD written;
    if (FAILED(Write(frame, written))) return GetLastError();
    m_line.sent = frame;
    if (m_line.echo != Line::Echo::No) ++m_line.echoesDue;
    return 0;
}

bool CBusgateSerialIO::Collect(Clock::duration wait) {
    const auto end = Clock::now() + wait;
    for (HRESULT h = S_FALSE; h != S_OK;) {
        const auto left = std::max(end - Clock::now(), {});
        h = WaitForInput(1, DWORD(std::chrono::ceil<milliseconds>(left).count()));
        if (FAILED(h) || (h == S_FALSE && (left.count() == 0 || IsEnded()))) return false;
    }
    const std::size_t have = m_line.arrived.size();
    if (have == 0) m_line.arrivedSince = Clock::now();
    m_line.arrived.resize(have + GetInQueueBytes(1));
    DWORD count = 0;
    Read(std::span(m_line.arrived).subspan(have), count);
    m_line.arrived.resize(have + count);
    return count > 0;
}

Bytes CBusgateSerialIO::ReceiveFrame(Clock::time_point until) {
    const bool rtu = m_mode == ModbusMode::Rtu;
    const double character = CharacterTime();
    const auto gap = rtu ? Seconds(std::max(character * 256, double(GetMinimumRTUFrameTimeout()))) : kLongestAsciiGap;
    const auto latest = until + gap + Seconds(character * kLongestAsciiFrame);  // also for a line that never stops
    for (;;) {
        m_line.frameBegan = m_line.arrivedSince;
        Bytes frame = TakeFrame(m_line.arrived, m_mode, m_line.sent, m_line.echoesDue > 0);
        if (!frame.empty()) {
            m_line.arrivedSince = Clock::now();
            return frame;
        }
        const auto now = Clock::now();
        const bool begun = !m_line.arrived.empty();
        const bool isFrame = m_line.arrived.size() >= (rtu ? kShortestRtu : kShortestAscii);
        const auto wait = !begun ? until - now : isFrame ? gap : std::max(gap, until - now);
        if (now < latest && Collect(wait)) continue;
        if (IsEnded()) return {};
        frame = std::exchange(m_line.arrived, {});  // cut off
        return isFrame ? frame : Bytes();
    }
}

Bytes CBusgateSerialIO::ReceiveReply(Clock::time_point until) {
    for (Bytes pdu;;) {
        Bytes frame = ReceiveFrame(until);
        if (DecodeFrame(frame, m_mode, pdu) != FrameError::None) return frame;
        const auto mayBeAnswer = [&] { return CheckReplyAgainstQuery(pdu, pdu) == Mismatch::None; };
        if (frame == m_line.sent && (m_line.echoesDue > 0 || !mayBeAnswer())) {
            m_line.echo = Line::Echo::Yes;
            m_line.echoesDue = std::max(0, m_line.echoesDue - 1);
            if (Clock::now() > until + 1s) return {};
            continue;
        }
        m_line.repeated = frame == m_line.lastReply;
        m_line.lastReply = frame;
        if (pdu.size() > 1) m_missing.OnAnswer(AnswerKind(pdu), Clock::now());
        return frame;
    }
}

/// Whatever has come since the last answer belongs to no request, and more of it may follow.
void CBusgateSerialIO::AwaitSilence(const ExchangeTimes& times, bool afterSurplus) {
    std::this_thread::sleep_until(afterSurplus ? m_line.sentBy : m_quietUntil);
    const auto silence = kAdapterDelay + Seconds(4 * CharacterTime());
    const auto end = Clock::now() + milliseconds(times.late);
    Collect(0s);
    const bool stray = m_line.arrived.size() == 1 && (m_line.arrived[0] == 0x00 || m_line.arrived[0] == 0xFF);
    if (afterSurplus || (!m_line.arrived.empty() && !stray))
        for (Bytes frame; !(frame = ReceiveReply(Clock::now() + silence)).empty() && Clock::now() < end;)
            if (!afterSurplus) TakeOffOwed(frame);
    m_line.arrived.clear();
    m_line.echoesDue = 0;
}
