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
constexpr int kPause = 4;  // characters between two frames

std::chrono::nanoseconds Seconds(double s) { return std::chrono::nanoseconds(std::int64_t(s * 1e9)); }
}  // namespace

DWORD CBusgateSerialIO::SendQuery(const Bytes& frame) {
    m_sentBy = Clock::now() + Seconds(CharacterTime() * double(frame.size()));
    DWORD written;
    if (FAILED(Write(frame, written))) return GetLastError();
    m_ledger.Enter(m_sentBy);
    return 0;
}

bool CBusgateSerialIO::Collect(Clock::duration wait) {
    const auto end = Clock::now() + wait;
    for (HRESULT h = S_FALSE; h != S_OK;) {
        const auto left = std::max(end - Clock::now(), {});
        h = WaitForInput(1, DWORD(std::chrono::ceil<milliseconds>(left).count()));
        if (FAILED(h) || (h == S_FALSE && (left.count() == 0 || IsEnded()))) return false;
    }
    const std::size_t have = m_arrived.size();
    if (have == 0) m_arrivedSince = Clock::now();
    m_arrived.resize(have + GetInQueueBytes(1));
    DWORD count = 0;
    Read(std::span(m_arrived).subspan(have), count);
    m_arrived.resize(have + count);
    return count > 0;
}

HeardFrame CBusgateSerialIO::ReceiveFrame(Clock::time_point until) {
    const bool rtu = m_mode == ModbusMode::Rtu;
    const double character = CharacterTime();
    const auto gap = rtu ? Seconds(std::max(character * 256, double(GetMinimumRTUFrameTimeout()))) : kLongestAsciiGap;
    const auto pause = kAdapterDelay + Seconds(character * kPause);
    const auto latest = until + gap + Seconds(character * kLongestAsciiFrame);  // also for a line that never stops
    for (;;) {
        const auto began = m_arrivedSince;
        Bytes frame = TakeFrame(m_arrived, m_mode, m_ledger.GetSent(), m_ledger.IsEchoDue());
        if (!frame.empty()) {
            m_arrivedSince = Clock::now();
            return {.bytes = std::move(frame), .began = began};
        }
        const auto now = Clock::now();
        const bool begun = !m_arrived.empty();
        const bool isFrame = m_arrived.size() >= (rtu ? kShortestRtu : kShortestAscii);
        const auto wait = !begun                                ? until - now
                          : MayBecomeRequest(m_arrived, m_mode) ? pause
                          : m_ledger.IsShared(now)              ? 3 * pause  // or the next frame would join a cut one
                          : !isFrame                            ? std::max(gap, until - now)
                                                                : gap;
        if (now < latest && Collect(wait)) continue;
        if (IsEnded()) return {};
        return {.bytes = std::exchange(m_arrived, {}), .began = began};  // cut off
    }
}

HeardFrame CBusgateSerialIO::ReceiveReply(Clock::time_point until) {
    for (;;) {
        HeardFrame frame = ReceiveFrame(until);
        frame.isSound = DecodeFrame(frame.bytes, m_mode, frame.pdu) == FrameError::None;
        if (!frame.isSound) frame.foreign = DecodeForeignFrame(frame.bytes, m_mode);
        if (!frame.foreign.empty()) frame.pdu.clear();
        if (!m_ledger.TakeEcho(frame)) return frame;
        if (Clock::now() > until + 1s) return {};
    }
}

/// What goes out only once does so when the other master has just asked, and leaves the line alone for a while.
void CBusgateSerialIO::AwaitOtherMaster() {
    constexpr auto kShortPeriod = 600ms;  // a PLC that asks less often is hardly in the way
    const HeardFrame frame = ReceiveReply(Clock::now() + kShortPeriod);
    if (!frame.bytes.empty()) m_ledger.TakeLate(frame, Clock::now(), false);
}

/// Whatever has come since the last answer belongs to no request, and more of it may follow. False: another master
/// leaves no pause.
bool CBusgateSerialIO::AwaitSilence(const ExchangeTimes& times) {
    const bool isNeeded = m_ledger.NeedsSilence() || m_ledger.IsShared(Clock::now());
    std::this_thread::sleep_until(isNeeded ? m_sentBy : m_pauseUntil);
    const auto silence = kAdapterDelay + Seconds(kPause * CharacterTime());
    const milliseconds late(times.late);
    const auto end = Clock::now() + late;
    bool isSilent = true;
    Collect(0s);
    const bool stray = m_arrived.size() == 1 && (m_arrived[0] == 0x00 || m_arrived[0] == 0xFF);
    if (isNeeded || (!m_arrived.empty() && !stray)) {
        do {
            const auto until =
                std::max({Clock::now() + silence, m_ledger.GetOthersAnswerTime(late), m_ledger.GetRightAnswerTime()});
            const HeardFrame frame = ReceiveReply(until);
            isSilent = frame.bytes.empty();
            if (!isSilent) m_ledger.TakeLate(frame, Clock::now(), false);
        } while (!isSilent && Clock::now() < end);
    }
    m_arrived.clear();
    return isSilent || !m_ledger.IsShared(Clock::now());
}
