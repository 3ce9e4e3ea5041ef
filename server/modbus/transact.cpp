// A request, and what makes sure that its answer is its own. What could be taken for the answer, and what helps:
//
//   an earlier answer that is owed       the request waits for it, or for a probe's answer   CatchUp
//   one that a gateway hands on later    the value is read until it is steady, then a probe  AskAgain, Probe
//   an earlier answer once more          the value is read again; what was written, too      AskAgain, ReadBack
//   each answer once more                a silence until its copy has come                   ExpectCopies
//   the answer to the request before     a silence as long as the slave may take             GetRightAnswerTime
//   the adapter's echo of a write        a probe shows first whether there are echoes        CatchUp
//   what begins before the request ends  a silence, then the request again                   Unclear
//
// What is left: the first copy on a line, if it comes just when the true answer is due or missing; the first answer
// that comes late where noise has taken others; and one that is later than five times the slave's longest answer time.
#include "server/modbus/serialio.h"
#include <algorithm>
#include <thread>

using State = CBusgateRangeResponse::State;

namespace {
constexpr int kMostRounds = 3, kMostBusyAnswers = 8;
constexpr std::chrono::milliseconds kBusyPause{200};
}  // namespace

HRESULT CBusgateSerialIO::Transact(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                   CBusgateRangeResponse& response) {
    using Doubt = CModbusLedger::Doubt;
    if (FAILED(Reopen()) || FAILED(SetUpTimeouts(times))) {
        response.SetTransferError();
        return S_FALSE;
    }
    AwaitGivenUpRead();
    if (IsEnded()) {  // itself by now
        response.DecodeReply({}, m_mode, query.Pdu());
        return S_FALSE;
    }
    for (int round = 0; round < (query.acts ? 1 : kMostRounds); ++round) {
        HRESULT h = CatchUp(query, times, response);
        if (response.GetState() != State::Present) return h;
        m_ledger.BeginRound(query, times.attempts, Clock::now());
        Doubt doubt;
        do {
            h = Exchange(query, times, response);
            doubt = m_ledger.FindDoubt();
        } while (doubt == Doubt::AskAgain);
        // "Busy" answers the last request alone: an earlier one may have been carried out, and then nobody knows.
        if (query.write && response.GetResultCode() == kBusy && (round > 0 || m_ledger.IsRepeated())) break;
        if (response.GetState() != State::Present || doubt == Doubt::None) return h;
        if (doubt == Doubt::ReadBack) {
            if (round > 0 || IsHeld(query, times)) return h;
            continue;
        }
        h = Probe(query, times, response);
        if (response.GetState() != State::Present || !m_ledger.HasRivalCome()) return h;
    }
    response.DecodeReply({}, m_mode, query.Pdu());  // too many answers to believe any
    return S_OK;
}

void CBusgateSerialIO::AwaitGivenUpRead() {
    const auto until = m_ledger.FindGivenUpRead();
    if (!until) return;
    const HeardFrame frame = ReceiveReply(std::max(Clock::now(), *until));  // it may have come
    if (!frame.bytes.empty() || !IsEnded()) m_ledger.TakeGivenUp(frame, Clock::now());
}

/// Sees to it that no answer that is owed can be taken for this request's. If that fails, so does the response.
HRESULT CBusgateSerialIO::CatchUp(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                  CBusgateRangeResponse& response) {
    bool isSure = true;
    for (auto until = m_ledger.FindRival(query); until && Clock::now() < *until; until = m_ledger.FindRival(query)) {
        const HeardFrame frame = ReceiveReply(*until);
        if (frame.bytes.empty()) break;
        isSure &= m_ledger.TakeLate(frame, Clock::now(), true);
    }
    return !isSure || m_ledger.NeedsProbe(query) ? Probe(query, times, response) : S_OK;
}

/// Its answer also shows whether the line echoes. If it fails, so does the response.
HRESULT CBusgateSerialIO::Probe(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                CBusgateRangeResponse& response) {
    CBusgateRangeQuery probe = m_ledger.BeginProbe(query);
    probe.EncodeQuery(m_mode);
    CBusgateRangeResponse answer(probe, {});
    const HRESULT h = Exchange(probe, times, answer);
    m_ledger.EndProbe();
    if (answer.GetState() != State::Present) response.SetFailure(answer);
    return h;
}

/// Whether the slave's registers hold what was written. It may be busy with that for a while.
bool CBusgateSerialIO::IsHeld(const CBusgateRangeQuery& written, const ExchangeTimes& times) {
    CBusgateRangeQuery query({false, written.registerClass, written.start, written.count});
    query.PackRead(written.Pdu()[0]);
    query.EncodeQuery(m_mode);
    CBusgateRangeResponse held(query, {});
    for (int tries = kMostBusyAnswers; tries > 0 && !IsEnded(); --tries) {
        Exchange(query, times, held);
        if (held.GetResultCode() != kBusy) break;
        std::this_thread::sleep_for(kBusyPause);
    }
    return written.IsHeldIn(held);
}
