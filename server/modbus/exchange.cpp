// One request, repeated until an answer comes that can be its own.
#include "server/modbus/serialio.h"

using std::chrono::milliseconds;

HRESULT CBusgateSerialIO::Exchange(const CBusgateRangeQuery& query, const ExchangeTimes& usual,
                                   CBusgateRangeResponse& response) {
    const ExchangeTimes times = usual.AtPace(m_ledger.GetLongestAnswerTime(query.Pdu()[0]));
    if (query.acts && m_ledger.IsShared(Clock::now())) AwaitOtherMaster();
    const bool isFree = AwaitSilence(times);
    m_ledger.Begin(query);
    DWORD error = 0;
    response.DecodeReply(isFree ? Ask(query, times, error) : Bytes(), m_mode, query.Pdu());
    if (error) response.SetTransferError();
    if (m_mode == ModbusMode::Rtu) m_pauseUntil = Clock::now() + milliseconds(times.pause);
    m_ledger.End(milliseconds(times.late), IsEnded());
    m_sharedUntil = m_ledger.GetSurelySharedUntil();
    return m_ledger.IsHeard() ? S_OK : S_FALSE;
}

/// Empty when no answer came.
Bytes CBusgateSerialIO::Ask(const CBusgateRangeQuery& query, const ExchangeTimes& times, DWORD& error) {
    const int attempts = query.acts ? 1 : times.attempts;
    const auto patience = Clock::now() + milliseconds(times.attempts * times.attempt + times.read);
    for (int attempt = 1; attempt <= attempts && !IsEnded(); ++attempt) {
        error = SendQuery(query.Frame());
        if (error) continue;
        // The last one waits as long as those that are left out would have.
        const DWORD rest = DWORD(times.attempts - attempts) * times.attempt + times.read;
        const milliseconds wait(times.attempt + (attempt == attempts ? rest : 0));
        Bytes answer = AwaitAnswer(query, m_sentBy + wait);
        if (!answer.empty()) return answer;
        error = GetLastError();
        const bool isShared = m_ledger.IsShared(Clock::now()), isSpoilt = isShared && m_ledger.IsDisturbed();
        if ((m_ledger.NeedsSilence() || isShared) && !AwaitSilence(times)) break;
        if (isSpoilt && !query.write && Clock::now() < patience) --attempt;  // the slave had no chance
    }
    return {};
}

Bytes CBusgateSerialIO::AwaitAnswer(const CBusgateRangeQuery& query, Clock::time_point until) {
    using Owner = CModbusLedger::Owner;
    do {
        HeardFrame frame = ReceiveReply(until);
        if (frame.bytes.empty()) break;
        const Owner owner = m_ledger.Take(frame, Clock::now());
        if (owner == Owner::Latest) return std::move(frame.bytes);
        if (owner == Owner::Damaged) break;
        if (owner == Owner::Unclear && !query.write) break;  // a write isn't sent twice without need
    } while (Clock::now() < until);
    return {};
}
