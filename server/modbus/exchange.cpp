// One request, repeated until an answer comes that is its own.
#include "server/modbus/serialio.h"
#include <algorithm>
#include <thread>

using namespace std::chrono_literals;
using std::chrono::milliseconds;

HRESULT CBusgateSerialIO::Transact(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                   CBusgateRangeResponse& response) {
    m_isHeard = false;
    SetWriteTimeout(times.write);
    if (FAILED(Reopen())) return S_FALSE;
    const Clock::time_point unansweredSince = m_unansweredSince;
    const Bytes answer = Ask(query, times);
    if (!answer.empty() || !GetLastError()) response.SetReply(answer);
    if (IsEnded() && m_unansweredSince.load() != unansweredSince)
        m_unansweredSince = Clock::time_point();  // nobody waits for this one's answer
    return m_isHeard ? S_OK : S_FALSE;
}

/// Empty when no answer came.
Bytes CBusgateSerialIO::Ask(const CBusgateRangeQuery& query, const ExchangeTimes& times) {
    const Bytes& request = query.Pdu();
    const auto end = Clock::now() + times.Patience();
    const Clock::duration repeats = query.write ? kSameTransmitter : times.Patience();
    for (;;) {
        AwaitLateAnswers(request[0], end);
        if (m_ledger.MayGo(request, Clock::now())) return Exchange(request, times, end, query.acts ? 0s : repeats);
        if (Clock::now() >= end || Exchange(m_ledger.MakeFence(request[0]), times, end, repeats).empty()) return {};
    }
}

/// A slave that is slow, or whose read was given up, may be about to answer: it wouldn't hear the next request. Behind
/// a gateway its answers come one by one. What another master says is none of them.
void CBusgateSerialIO::AwaitLateAnswers(BYTE slave, Clock::time_point end) {
    const auto begun = Clock::now();  // what has come by now is heard in any case
    while (const auto until = m_ledger.GetAnswerBy(slave))
        if (!Hear(std::max(begun, std::min(*until, end)))) return;
}

/// The request goes out again while it `repeats`, and its last sending keeps the time of one attempt.
Bytes CBusgateSerialIO::Exchange(const Bytes& request, const ExchangeTimes& times, Clock::time_point end,
                                 Clock::duration repeats) {
    constexpr int kDamaged = 4;           // answers that use up no attempt: somebody is there
    constexpr auto kShortPeriod = 600ms;  // a PLC that asks less often is hardly in the way
    constexpr auto kTwice = 150ms;        // some adapters and gateways hand on an answer again
    // A slow slave has its time before it is asked again: behind a gateway each repetition brings one more answer.
    const auto wait = std::max<Clock::duration>(milliseconds(times.attempt), m_ledger.GetAnswerTime(request));
    // What goes out only once does so when the other master has just asked, and leaves the line alone for a while.
    // Without one it waits until the last answer can't come again, and pass for its own.
    if (repeats == 0s) Hear(IsShared() ? Clock::now() + kShortPeriod : m_heardAt + kTwice);
    Bytes answer;
    int sendings = 0;
    bool wasDisturbed = false;
    Clock::duration rested{};
    Clock::time_point first, last, repeatUntil = Clock::time_point::max();
    for (int left = times.attempts; left > 0 && AwaitSilence(times) && !IsEnded(); --left) {
        const auto now = Clock::now();
        if (now >= repeatUntil) break;
        if (!Send(request, last)) continue;
        if (++sendings == 1) first = last, rested = now - m_heardAt, repeatUntil = std::min(end, first + repeats);
        const auto next = last + wait;
        const bool isLast = left == 1 || next >= repeatUntil;
        answer = AwaitAnswer(isLast ? std::max(next, end) : next);
        if (!answer.empty()) break;
        std::this_thread::sleep_until(last);  // it may still be on the line
        if (!m_ledger.IsDisturbed()) continue;
        wasDisturbed = true;
        if (sendings <= kDamaged) ++left;
    }
    const auto silentUntil = answer.empty() ? Clock::now() : last;
    if (sendings > 0 && silentUntil - first >= kSameTransmitter) m_silentUntil = silentUntil;
    if (!answer.empty() && !wasDisturbed) m_rest.Note(sendings == 1, rested);
    // "Busy" answers the last sending alone: an earlier one may have been carried out.
    const bool isDoubtful = IsWrite(request) && sendings > 1 && IsException(answer, {SlaveBusy});
    return isDoubtful ? Bytes() : answer;
}

Bytes CBusgateSerialIO::AwaitAnswer(Clock::time_point until) {
    do {
        const auto heard = Hear(until);
        if (!heard) break;
        if (heard->owner == CModbusLedger::Owner::Latest) return heard->pdu;
    } while (!m_ledger.IsDisturbed() && Clock::now() < until);
    return {};
}
