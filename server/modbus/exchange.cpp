// One request, repeated until an answer comes that is its own.
#include "server/modbus/serialio.h"
#include <algorithm>
#include <thread>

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
    for (bool isFence = true; isFence;) {
        AwaitLateAnswers(slave);
        isFence = !m_ledger.MayGo(query, Clock::now());
        std::optional<CBusgateRangeQuery> request = isFence ? m_ledger.MakeFence(slave) : query;
        if (!request) break;
        request->EncodeQuery(m_mode);
        const Bytes answer = Exchange(*request, times);
        if (answer.empty() && GetLastError()) response.SetTransferError();
        if (answer.empty()) break;
        if (!isFence) response.DecodeReply(answer, m_mode, query.Pdu());
    }
    return m_isHeard ? S_OK : S_FALSE;
}

/// A slave that is slow, or whose read was given up, may be about to answer: it wouldn't hear the next request. Behind
/// a gateway its answers come one by one. What another master says is none of them.
void CBusgateSerialIO::AwaitLateAnswers(BYTE slave) {
    const auto begun = Clock::now();  // what has come by now is heard in any case
    while (const auto until = m_ledger.GetAnswerBy(slave)) {
        const HeardFrame frame = ReceiveFrame(std::max(begun, *until));
        if (frame.bytes.empty()) return;
        Take(frame);
    }
}

/// Empty when no answer came.
Bytes CBusgateSerialIO::Exchange(const CBusgateRangeQuery& query, const ExchangeTimes& usual) {
    const ExchangeTimes times = usual.AtPace(m_ledger.GetAnswerTime(query.Pdu()));
    const int attempts = query.acts ? 1 : times.attempts;
    const auto end = Clock::now() + milliseconds(times.attempts * times.attempt + times.read);
    if (query.acts && IsShared()) AwaitOtherMaster();
    Sendings sendings;
    for (int attempt = 1; attempt <= attempts && AwaitSilence(times) && !IsEnded(); ++attempt) {
        if (!Send(query, sendings)) continue;
        // The last one waits as long as those that are left out would have.
        const DWORD rest = DWORD(times.attempts - attempts) * times.attempt + times.read;
        const milliseconds wait(times.attempt + (attempt == attempts ? rest : 0));
        const HeardFrame answer = AwaitAnswer(sendings.last + wait);
        if (!answer.bytes.empty()) {
            if (!sendings.isDisturbed) m_rest.Note(sendings.count == 1, sendings.rested);
            // "Busy" answers the last sending alone: an earlier one may have been carried out.
            const bool isDoubtful = query.write && sendings.count > 1 && IsException(answer.pdu, {SlaveBusy});
            return isDoubtful ? Bytes() : answer.bytes;
        }
        sendings.isDisturbed |= m_ledger.IsDisturbed();
        std::this_thread::sleep_until(sendings.last);  // it may still be on the line
        if (m_ledger.IsDisturbed() && IsShared() && !query.write && Clock::now() < end) --attempt;  // it had no chance
    }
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
