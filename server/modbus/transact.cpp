// A request, and what makes sure that its answer is its own. A reply to a read doesn't say which registers it holds,
// and a confirmation hardly says which values. What could be taken for the answer, and what helps:
//
//   an earlier answer that is owed       the request waits for it, or for a probe's answer     CatchUp
//   one that a gateway hands on later    the value is read until it is steady, then a probe    ReadUntilSteady
//   an earlier answer once more          the value is read again; what was written, too        MayBeCopy, IsHeld
//   the adapter's echo of a write        a probe shows first whether there are echoes          CatchUp
//   what begins before the request ends  a silence, then the request again                     exchange.cpp
//
// What is left: the first copy on a line, if it comes just when the true answer is due; and an answer that is later
// than five times the slave's longest answer time.
#include "server/modbus/serialio.h"
#include <algorithm>

using State = CBusgateRangeResponse::State;

namespace {
constexpr int kMostRounds = 3;

CBusgateRangeQuery SingleRead(RegisterClass table, BYTE slave) {
    CBusgateRangeQuery query({false, table, 1, 1});
    query.PackRead(slave);
    return query;
}
}  // namespace

HRESULT CBusgateSerialIO::Transact(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                   CBusgateRangeResponse& response) {
    if (FAILED(Reopen()) || FAILED(SetUpTimeouts(times))) {
        response.SetTransferError();
        return S_FALSE;
    }
    AwaitEndedRead();
    if (IsEnded()) {  // itself by now
        response.DecodeReply({}, m_mode, query.Pdu());
        return S_FALSE;
    }
    const AnswerKind kind(query.Pdu());
    for (int round = 0; round < (query.acts ? 1 : kMostRounds); ++round) {
        HRESULT h = CatchUp(query, times, response);
        if (response.GetState() != State::Present) return h;
        const int overdue = m_missing.CountOverdue(kind, Clock::now()), owed = m_missing.CountOwed(kind.slave);
        h = query.write ? Exchange(query, times, response) : ReadUntilSteady(query, overdue, times, response);
        const bool mayBeCopy = query.write && MayBeCopy(query, response);
        Remember(query, response);
        if (round > 0) DoubtBusy(query, response);
        if (response.GetState() != State::Present) return h;
        if (!overdue) {
            if (!mayBeCopy || query.acts || round > 0 || IsHeld(query, times)) return h;
            continue;
        }
        // If it was another request's answer, the true one comes before the probe's. Repetitions bring more of our own.
        const int ours = m_missing.CountAnswers(kind) + m_missing.CountOwed(kind.slave) - owed;
        m_missing.Expect(kind);
        h = Probe(query, times, response);
        if (response.GetState() != State::Present || m_missing.CountAnswers(kind) <= ours) return h;
    }
    response.DecodeReply({}, m_mode, query.Pdu());  // too many answers to believe any
    return S_OK;
}

/// The slave is still busy with it, and would answer the next request late. No longer than it usually takes.
void CBusgateSerialIO::AwaitEndedRead() {
    if (!m_line.endedRead) return;
    const CBusgateRangeQuery& read = *m_line.endedRead;
    const BYTE slave = read.Pdu()[0];
    CBusgateRangeResponse answer(read, {});
    const auto until = std::max(Clock::now(), m_line.sentBy + m_paces[slave].longest * 5 / 4);  // it may have come
    answer.DecodeReply(ReceiveReply(until), m_mode, read.Pdu());
    if (answer.GetState() == State::Present && !MayBeCopy(read, answer)) m_missing.TakeOff(slave);
    Remember(read, answer);
    if (!IsEnded()) m_line.endedRead.reset();
}

/// Sees to it that no answer that is owed can be taken for this request's: waits for them as long as the slave may
/// need, and sends a probe when a doubt remains.
HRESULT CBusgateSerialIO::CatchUp(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                  CBusgateRangeResponse& response) {
    const AnswerKind kind(query.Pdu());
    if (m_missing.IsOwed(kind)) {
        Bytes pdu;
        while (m_missing.CountOwed(kind.slave) > 0 && Clock::now() < m_missing.GetOwedUntil(kind.slave)) {
            const Bytes frame = ReceiveReply(m_missing.GetOwedUntil(kind.slave));
            if (frame.empty()) break;
            if (DecodeFrame(frame, m_mode, pdu) == FrameError::None && pdu[0] == kind.slave)
                m_missing.TakeOff(kind.slave);
        }
        if (m_missing.CountOwed(kind.slave) > 0) return Probe(query, times, response);
        m_missing.Settle(kind.slave);
    }
    if (!query.write) return S_OK;
    const bool mayComeTwice = query.acts && LastReplyWouldAnswer(query);  // it can't be read back
    if (mayComeTwice) m_missing.Expect(kind);
    const bool mayEcho = query.IsConfirmedByItself() && m_line.echo == Line::Echo::Unknown;
    return mayComeTwice || mayEcho ? Probe(query, times, response) : S_OK;
}

/// A read of another function. Slaves answer in order, so with its answer the earlier ones are over; and it shows
/// whether the line echoes. If it fails, so does the response.
HRESULT CBusgateSerialIO::Probe(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                CBusgateRangeResponse& response) {
    using enum RegisterClass;
    const BYTE slave = query.Pdu()[0];
    // by preference a function that isn't owed; else the one asked last, after all that could be mistaken
    RegisterClass table = m_missing.GetLastProbe(slave);
    for (const RegisterClass c : {HoldingRegister, DiscreteInput, Coil, InputRegister}) {
        const CBusgateRangeQuery other = SingleRead(c, slave);
        if (!m_missing.IsOwed(AnswerKind(other.Pdu())) && !LastReplyWouldAnswer(other)) table = c;
    }
    CBusgateRangeQuery probe = SingleRead(table, slave);
    probe.EncodeQuery(m_mode);
    CBusgateRangeResponse answer(probe, {});
    const auto before = m_missing.BeginProbe(slave, table);
    const HRESULT h = Exchange(probe, times, answer);
    Remember(probe, answer);
    const bool inOrder = answer.GetState() == State::Present;
    m_missing.EndProbe(AnswerKind(probe.Pdu()), before, inOrder);
    if (!inOrder) response.SetFailure(answer);
    return h;
}

/// Overdue answers may come just when the true ones are lost, and be alike, since a request is repeated. So a value is
/// to be seen once more than they can bring it; one that may be a copy, twice. Of values that move the last one is
/// taken.
HRESULT CBusgateSerialIO::ReadUntilSteady(const CBusgateRangeQuery& query, int overdue, const ExchangeTimes& times,
                                          CBusgateRangeResponse& response) {
    int others = std::min(overdue, times.attempts);
    for (std::vector<Bytes> seen;;) {
        const HRESULT h = Exchange(query, times, response);
        if (response.GetState() != State::Present) return h;
        if (seen.empty() && MayBeCopy(query, response)) others = std::max(others, 1);
        if (std::ranges::count(seen, m_line.lastReply) >= others) return h;
        m_line.isBehind = !seen.empty() && seen.back() != m_line.lastReply;
        seen.push_back(m_line.lastReply);
        if (int(seen.size()) == others + 2) return h;
    }
}

bool CBusgateSerialIO::MayBeCopy(const CBusgateRangeQuery& query, const CBusgateRangeResponse& response) const {
    if (response.GetResultCode() != kAnswered) return false;
    const BYTE slave = query.Pdu()[0];
    const Pace& pace = m_paces.at(slave);
    const auto took = m_line.frameBegan - m_line.sentBy;
    const bool isUntimely = took < pace.shortest * 9 / 10 || took > pace.longest * 3 / 2;  // clearly off its pace
    const bool isOdd = isUntimely || m_line.repeated || m_missing.HasSurplus();
    return m_line.answers.MayBeCopy(slave, query, m_line.lastReply, Clock::now(), isOdd);
}

void CBusgateSerialIO::Remember(const CBusgateRangeQuery& query, const CBusgateRangeResponse& response) {
    const bool answered = response.GetResultCode() == kAnswered;
    if (answered || query.write)
        m_line.answers.Add(query.Pdu()[0], query, answered ? m_line.lastReply : Bytes(), Clock::now());
}

bool CBusgateSerialIO::LastReplyWouldAnswer(const CBusgateRangeQuery& query) const {
    Bytes pdu;
    DecodeFrame(m_line.lastReply, m_mode, pdu);
    return CheckReplyAgainstQuery(query.Pdu(), pdu) == Mismatch::None;
}

/// Whether the slave's registers hold what was written.
bool CBusgateSerialIO::IsHeld(const CBusgateRangeQuery& written, const ExchangeTimes& times) {
    CBusgateRangeQuery query({false, written.registerClass, written.start, written.count});
    query.PackRead(written.Pdu()[0]);
    query.EncodeQuery(m_mode);
    CBusgateRangeResponse held(query, {});
    Exchange(query, times, held);
    return written.IsHeldIn(held);
}
