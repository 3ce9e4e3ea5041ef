// Characters to and from a Modbus line: frames are put together, and other masters recognised.
#include "server/core/settings.h"
#include "server/modbus/serialio.h"
#include <algorithm>
#include <thread>
#include <utility>

using namespace std::chrono_literals;
using std::chrono::milliseconds;

namespace {
constexpr auto kLongestAsciiGap = 1s;
constexpr int kPause = 4;                                            // characters between two frames
constexpr auto kOthersAskAgain = 30s;                                // longer than a silent slave is left alone
constexpr auto kOthersAnswer = 300ms, kOthersLatestAnswer = 1000ms;  // then that master asks again

// Takes fractional seconds, the unit of CharacterTime, and cuts off what is left below a
// nanosecond.
std::chrono::nanoseconds Seconds(double s) { return std::chrono::nanoseconds(std::int64_t(s * 1e9)); }
}  // namespace

// The time in leaves is an estimate made before Write: at 1 ms a character, a frame of 8 gets now
// plus 8 ms. Ledger and counts change only after Write has succeeded, so a request that failed
// here owes no answer. m_unansweredSince keeps the oldest request without an answer; if later ones
// moved it, steady asking would put off IsSilent.
bool CBusgateSerialIO::Send(const Bytes& request, Clock::time_point& leaves) {
    const Bytes frame = EncodeFrame(request, m_mode);
    leaves = Clock::now() + Seconds(CharacterTime() * double(frame.size()));
    DWORD written;
    if (FAILED(Write(frame, written))) return false;
    m_ledger.Enter(request, leaves);
    ++m_unanswered;
    if (m_unansweredSince.load() == Clock::time_point()) m_unansweredSince = leaves;
    return true;
}

bool CBusgateSerialIO::Collect(Clock::duration wait) {
    const auto end = Clock::now() + wait;
    for (HRESULT h = S_FALSE; h != S_OK;) {
        const auto left = std::max(end - Clock::now(), {});
        // Rounding up keeps a rest of 0.4 ms from becoming a wait of 0, which would spin. A wait
        // of 0 or less still looks at the line once, as the end is judged after the call.
        h = WaitForInput(1, DWORD(std::chrono::ceil<milliseconds>(left).count()));
        if (FAILED(h) || (h == S_FALSE && (left.count() == 0 || IsEnded()))) return false;
    }
    const std::size_t have = m_arrived.size();
    m_arrived.resize(have + GetInQueueBytes(1));
    DWORD count = 0;
    Read(std::span(m_arrived).subspan(have), count);
    // Cut to what Read delivered, or filler zeros would pass for characters.
    m_arrived.resize(have + count);
    m_heardAt = Clock::now();
    return count > 0;
}

Bytes CBusgateSerialIO::ReceiveFrame(Clock::time_point until, Clock::time_point& began) {
    const bool rtu = m_mode == ModbusMode::Rtu;
    const double character = CharacterTime();
    const auto pause = kAdapterDelay + Seconds(character * kPause);
    const Clock::duration gap = IsShared() ? 3 * pause  // or the next frame would join a cut one
                                : rtu      ? Seconds(std::max(character * 256, double(GetMinimumRTUFrameTimeout())))
                                           : kLongestAsciiGap;
    const auto latest = until + gap + Seconds(character * kLongestAsciiFrame);  // also for a line that never stops
    const Bytes& sent = m_ledger.GetLatest();
    for (;;) {
        // Characters left over by an earlier call keep the time at which they were collected,
        // which may lie before this call.
        if (!m_arrived.empty() && began == Clock::time_point()) began = m_heardAt;
        const Bytes frame = TakeFrame(m_arrived, m_mode, sent);
        if (!frame.empty()) return frame;
        const auto now = Clock::now();
        // The limit in until holds for the first character alone. After that, a beginning that
        // fits the expected answer gets the long gap, and anything else just a pause.
        const auto wait = m_arrived.empty() ? until - now : IsExpected(m_arrived, m_mode, sent) ? gap : pause;
        if (now < latest && Collect(wait)) continue;
        return IsEnded() ? Bytes() : std::exchange(m_arrived, {});  // cut off
    }
}

std::optional<CBusgateSerialIO::Heard> CBusgateSerialIO::Hear(Clock::time_point until) {
    using enum CModbusLedger::Owner;
    Clock::time_point began;
    const Bytes frame = ReceiveFrame(until, began);
    if (frame.empty()) return {};
    Heard heard{Ours};
    auto& [owner, pdu] = heard;
    const bool isSound = DecodeFrame(frame, m_mode, pdu);
    // A few characters that make no frame bypass the ledger and can't count as another master.
    if (!isSound && frame.size() <= kMostStrays) return heard;
    owner = m_ledger.End(isSound ? pdu : Bytes(), began);
    const Bytes& asked = m_ledger.GetLatest();
    // The first byte is the slave's address. A damaged frame counts too if that much was decoded:
    // the slave is there, even if its answer is of no use.
    if (owner != Echo && !pdu.empty() && !asked.empty() && pdu[0] == asked[0] && !IsGatewaysWord(pdu)) {
        m_isHeard = true;
        m_unansweredSince = Clock::time_point();
        m_unanswered = 0;
    }
    if (owner == Nobody) NoteOtherMaster(isSound ? pdu : DecodeForeignFrame(frame, m_mode));
    return heard;
}

void CBusgateSerialIO::NoteOtherMaster(const Bytes& pdu) {
    m_othersAnswerBy = {};
    if (!IsRequest(pdu) || pdu == m_ledger.GetLatest()) return;
    const auto now = Clock::now();
    // Must come before m_sharedUntil is set, or the first foreign request would already count as
    // the second. With requests heard at 0 s and 10 s, the second makes HearsOtherMaster true
    // until 40 s; had it come at 31 s, the count would start over.
    if (IsShared()) m_surelySharedUntil = now + kOthersAskAgain;  // one may have been a damaged answer, two aren't
    m_sharedUntil = now + kOthersAskAgain;
    // An answer time of 50 ms gives 300 ms, 200 ms gives 600 ms, and 500 ms gives 1000 ms.
    m_othersAnswerBy =
        now + std::clamp<Clock::duration>(3 * m_ledger.GetAnswerTime(pdu), kOthersAnswer, kOthersLatestAnswer);
}

/// Whatever has come since the last answer belongs to no request, and more of it may follow. False: another master
/// leaves no pause.
bool CBusgateSerialIO::AwaitSilence(const ExchangeTimes& times) {
    const bool isPauseNeeded = m_mode == ModbusMode::Rtu || GetMinimumRTUFrameTimeout() > 0;  // ASCII marks its frames
    const auto pause = std::max(milliseconds(isPauseNeeded ? times.pause : 0), m_rest.Get());
    const auto silence = std::max<Clock::duration>(pause, kAdapterDelay + Seconds(kPause * CharacterTime()));
    const auto end = Clock::now() + milliseconds(times.late);
    std::this_thread::sleep_until(m_heardAt + pause);
    Collect(0s);
    // Few or no characters on an undisturbed line of our own need no further listening; otherwise
    // the loop takes frames until none begins within the silence, or until times.late has passed.
    bool isSilent = !m_ledger.IsDisturbed() && !IsShared() && m_arrived.size() <= kMostStrays;
    while (!isSilent && Clock::now() < end) isSilent = !Hear(std::max(Clock::now() + silence, m_othersAnswerBy));
    m_arrived.clear();
    // Noise that outlasts the time doesn't hold back a request unless the line is shared.
    return isSilent || !IsShared();
}
