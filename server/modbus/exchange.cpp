// One request, repeated until an answer comes that is its own.
#include "server/modbus/serialio.h"
#include <algorithm>
#include <thread>

using namespace std::chrono_literals;
using std::chrono::milliseconds;

HRESULT CBusgateSerialIO::Transact(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                   CBusgateRangeResponse& response) {
    response.DecodeReply({}, m_mode, query.Pdu());  // until there is one
    m_isHeard = false;
    SetWriteTimeout(times.write);
    if (FAILED(Reopen())) {
        response.SetTransferError();
        return S_FALSE;
    }
    const BYTE slave = query.Pdu()[0];
    const Clock::time_point unansweredSince = m_unansweredSince;
    const auto end = Clock::now() + times.Patience();
    for (bool isFence = true; isFence;) {
        AwaitLateAnswers(slave, end);
        isFence = !m_ledger.MayGo(query, Clock::now());
        if (isFence && Clock::now() >= end) break;
        CBusgateRangeQuery request = isFence ? m_ledger.MakeFence(slave) : query;
        request.EncodeQuery(m_mode);
        const Bytes answer = Exchange(request, times, end, query.write);
        if (answer.empty() && GetLastError()) response.SetTransferError();
        if (answer.empty()) break;
        if (!isFence) response.DecodeReply(answer, m_mode, query.Pdu());
    }
    if (IsEnded() && m_unansweredSince.load() != unansweredSince)
        m_unansweredSince = Clock::time_point();  // nobody waits for this one's answer
    return m_isHeard ? S_OK : S_FALSE;
}

/// A slave that is slow, or whose read was given up, may be about to answer: it wouldn't hear the next request. Behind
/// a gateway its answers come one by one. What another master says is none of them.
void CBusgateSerialIO::AwaitLateAnswers(BYTE slave, Clock::time_point end) {
    const auto begun = Clock::now();  // what has come by now is heard in any case
    while (const auto until = m_ledger.GetAnswerBy(slave)) {
        const HeardFrame frame = ReceiveFrame(std::max(begun, std::min(*until, end)));
        if (frame.bytes.empty()) return;
        Take(frame);
    }
}

/// Empty when no answer came. What goes out last keeps the time of one attempt.
Bytes CBusgateSerialIO::Exchange(const CBusgateRangeQuery& query, const ExchangeTimes& times, Clock::time_point end,
                                 bool isForWrite) {
    constexpr int kDamaged = 4;  // answers that use up no attempt: somebody is there
    // A slow slave has its time before it is asked again: behind a gateway each repetition brings one more answer.
    const auto wait = std::max<Clock::duration>(milliseconds(times.attempt), m_ledger.GetAnswerTime(query.Pdu()));
    if (query.acts && IsShared()) AwaitOtherMaster();
    Sendings sendings;
    const auto noteSilence = [&](Clock::time_point until) {
        if (sendings.count > 0 && until - sendings.first >= kSameTransmitter) m_silentUntil = until;
    };
    auto repeatUntil = end;
    int damaged = 0;
    for (int left = query.acts ? 1 : times.attempts; left > 0 && AwaitSilence(times) && !IsEnded(); --left) {
        if (sendings.count > 0 && Clock::now() >= repeatUntil) break;
        if (!Send(query, sendings)) continue;
        if (isForWrite && sendings.count == 1) repeatUntil = std::min(end, sendings.last + kSameTransmitter);
        const bool isLast = left == 1 || sendings.last + wait >= repeatUntil;
        const HeardFrame answer = AwaitAnswer(std::max(sendings.last + wait, isLast ? end : sendings.last));
        if (!answer.bytes.empty()) {
            noteSilence(sendings.last);
            if (!sendings.isDisturbed) m_rest.Note(sendings.count == 1, sendings.rested);
            // "Busy" answers the last sending alone: an earlier one may have been carried out.
            const bool isDoubtful = query.write && sendings.count > 1 && IsException(answer.pdu, {SlaveBusy});
            return isDoubtful ? Bytes() : answer.bytes;
        }
        sendings.isDisturbed |= m_ledger.IsDisturbed();
        std::this_thread::sleep_until(sendings.last);  // it may still be on the line
        const bool hadNoChance = IsShared() && !query.write;
        if (m_ledger.IsDisturbed() && !query.acts && (hadNoChance || ++damaged <= kDamaged)) ++left;
    }
    noteSilence(Clock::now());
    return {};
}

HeardFrame CBusgateSerialIO::AwaitAnswer(Clock::time_point until) {
    do {
        HeardFrame frame = ReceiveFrame(until);
        if (frame.bytes.empty()) break;
        if (Take(frame) == CModbusLedger::Owner::Latest) return frame;
    } while (!m_ledger.IsDisturbed() && Clock::now() < until);
    return {};
}
