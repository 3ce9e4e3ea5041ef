// Requests and replies on the line. A reply to a read doesn't say which registers it holds: one that comes late must
// never be taken for the answer to the next request.
#include "server/core/settings.h"
#include "server/modbus/serialio.h"
#include <algorithm>
#include <thread>
#include <utility>

using std::chrono::milliseconds;
using State = CBusgateRangeResponse::State;

namespace {
constexpr int kEnoughAnswers = 16;  // to know that characters take their time on a line
constexpr int kMostRounds = 3;
// so many times the slave's longest answer time an answer given up for lost may still turn up
constexpr int kOverdue = 5;
constexpr milliseconds kLongestWait = std::chrono::seconds(3);  // before a request is repeated

/// Of a request or an answer; 0 for a function that is never asked for.
unsigned FunctionBit(const Bytes& pdu) {
    const int function = pdu.size() > 1 ? pdu[1] & ~kExceptionBit : 0;
    return function < 32 ? 1u << function : 0;
}
unsigned Bit(const CBusgateRangeQuery& query) { return FunctionBit(query.Pdu()); }
bool AnswerEqualsRequest(const CBusgateRangeQuery& query) { return query.Pdu()[1] == 5 || query.Pdu()[1] == 6; }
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
    BeginTimeouts();
    SetReadIntervalTimeout(MAXDWORD);  // a read takes what is there
    SetWriteTotalTimeoutMultiplier(0);
    SetWriteTotalTimeoutConstant(times.write);
    return EndTimeouts();
}

void CBusgateSerialIO::OnOpened() {  // it may be another adapter
    m_line = {};
    for (auto& [slave, owed] : m_owed) owed.until = {};
}

HRESULT CBusgateSerialIO::Transact(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                   CBusgateRangeResponse& response) {
    if (FAILED(Reopen()) || FAILED(SetUpTimeouts(times))) {
        response.SetTransferError();
        return S_FALSE;
    }
    for (int round = 0; round < (query.acts ? 1 : kMostRounds); ++round) {
        HRESULT h = CatchUp(query, times, response);
        if (response.GetState() != State::Present) return h;
        Owed& owed = m_owed[query.Pdu()[0]];
        Tally& tally = TallyOf(query.Pdu());
        if (Clock::now() >= tally.overdueUntil) tally.missing = tally.givenUp = 0;
        if (tally.missing > 0) tally.doubtUntil = tally.overdueUntil;
        const bool overdue = Clock::now() < tally.doubtUntil;
        const int answersOwed = owed.answers;
        h = query.write ? Exchange(query, times, response) : ReadUntilSteady(query, times, response);
        const bool mayBeCopy = query.write && MayBeCopy(query, response);
        Remember(query, response);
        if (response.GetState() != State::Present) return h;
        if (!overdue) {
            if (!mayBeCopy || query.acts || round > 0 || IsHeld(query, times)) return h;
            continue;
        }

        // If it was another request's answer, the true one comes before the probe's.
        const int withOurOwn = tally.answers + owed.answers - answersOwed;  // it may have been sent more than once
        owed.functions |= Bit(query);
        h = Probe(query, times, response);
        if (response.GetState() != State::Present || tally.answers <= withOurOwn) return h;
    }
    response.DecodeReply({}, m_mode, query.Pdu());  // too many answers to believe any
    return S_OK;
}

/// Overdue answers may come just when the true ones are lost, and be alike, since a request is repeated. So a value is
/// to be seen once more than they can bring it; one that may be a copy, twice. Of values that move the last one is
/// taken.
HRESULT CBusgateSerialIO::ReadUntilSteady(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                          CBusgateRangeResponse& response) {
    const Tally& tally = TallyOf(query.Pdu());
    int alike = Clock::now() < tally.doubtUntil ? std::clamp(tally.missing, 1, times.attempts) : 0;
    std::vector<Bytes> seen;
    for (;;) {
        const HRESULT h = Exchange(query, times, response);
        if (response.GetState() != State::Present) return h;
        if (seen.empty()) alike = std::max(alike, int(MayBeCopy(query, response)));
        if (std::ranges::count(seen, m_line.lastReply) >= alike) return h;
        const bool differs = !seen.empty() && seen.back() != m_line.lastReply;
        seen.push_back(m_line.lastReply);
        if (int(seen.size()) == alike + 2) return h;
        if (differs) AwaitSilence(times, true);
    }
}

bool CBusgateSerialIO::MayBeCopy(const CBusgateRangeQuery& query, const CBusgateRangeResponse& response) const {
    return response.GetResultCode() == kAnswered &&
           m_line.answers.MayBeCopy(query.Pdu()[0], query, m_line.lastReply, Clock::now());
}

void CBusgateSerialIO::Remember(const CBusgateRangeQuery& query, const CBusgateRangeResponse& response) {
    const bool answered = response.GetResultCode() == kAnswered;
    if (answered || query.write)
        m_line.answers.Add(query.Pdu()[0], query, answered ? m_line.lastReply : Bytes(), Clock::now());
}

bool CBusgateSerialIO::IsHeld(const CBusgateRangeQuery& written, const ExchangeTimes& times) {
    CBusgateRangeQuery query({false, written.registerClass, written.start, written.count});
    query.PackRead(written.Pdu()[0]);
    query.EncodeQuery(m_mode);
    CBusgateRangeResponse held(query, {});
    Exchange(query, times, held);
    return written.IsHeldIn(held);
}

/// Sees to it that nothing can be taken for this request's answer: waits for the late ones as long as the slave may
/// need, and sends a probe when a doubt remains.
HRESULT CBusgateSerialIO::CatchUp(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                  CBusgateRangeResponse& response) {
    const BYTE slave = query.Pdu()[0];
    Owed& owed = m_owed[slave];
    Bytes pdu;
    if (owed.functions & Bit(query)) {
        while (owed.answers > 0 && Clock::now() < owed.until) {
            const Bytes frame = ReceiveReply(owed.until);
            if (frame.empty()) break;
            if (DecodeFrame(frame, m_mode, pdu) == FrameError::None && pdu[0] == slave) --owed.answers;
        }
        if (owed.answers > 0) return Probe(query, times, response);
        owed = {};
    }
    if (!query.write) return S_OK;
    const bool mayComeTwice = query.acts && LastReplyWouldAnswer(query);
    if (mayComeTwice) owed.functions |= Bit(query);
    const bool mayEcho = AnswerEqualsRequest(query) && m_line.echo == Line::Echo::Unknown;
    return mayComeTwice || mayEcho ? Probe(query, times, response) : S_OK;
}

/// An answer that was given up for lost has come in another request's time: the next of its function needn't wait for
/// it. One that equals the last may be that once more.
void CBusgateSerialIO::TakeOffOwed(const Bytes& frame) {
    Bytes pdu;
    if (m_line.repeated || DecodeFrame(frame, m_mode, pdu) != FrameError::None) return;
    Owed& owed = m_owed[pdu[0]];
    if (owed.functions & FunctionBit(pdu)) owed.answers = std::max(0, owed.answers - 1);
}

bool CBusgateSerialIO::LastReplyWouldAnswer(const CBusgateRangeQuery& query) const {
    Bytes pdu;
    DecodeFrame(m_line.lastReply, m_mode, pdu);
    return CheckReplyAgainstQuery(query.Pdu(), pdu) == Mismatch::None;
}

/// A read of another function. Slaves answer in order, so with its answer the earlier ones are over; and it shows
/// whether the line echoes. If it fails, so does the response.
HRESULT CBusgateSerialIO::Probe(const CBusgateRangeQuery& query, const ExchangeTimes& times,
                                CBusgateRangeResponse& response) {
    using enum RegisterClass;
    const BYTE slave = query.Pdu()[0];
    Owed& owed = m_owed[slave];
    // by preference a function that isn't owed; else the one asked last, after all that could be mistaken
    RegisterClass table = owed.lastProbe;
    for (const RegisterClass c : {HoldingRegister, DiscreteInput, Coil, InputRegister}) {
        const CBusgateRangeQuery other = ProbeOf(c, slave);
        if (!(owed.functions & Bit(other)) && !LastReplyWouldAnswer(other)) table = c;
    }
    CBusgateRangeQuery probe = ProbeOf(table, slave);
    probe.EncodeQuery(m_mode);
    CBusgateRangeResponse answer(probe, {});
    const Owed before = std::exchange(owed, {0, 0, {}, table});
    const HRESULT h = Exchange(probe, times, answer);
    const bool inOrder = answer.GetState() == State::Present;
    Remember(probe, answer);
    owed.functions |= inOrder ? before.functions & Bit(probe) : before.functions;
    if (owed.functions) owed.answers += std::max(before.answers, int(!inOrder));
    if (!inOrder) response.SetFailure(answer);
    return h;
}

/// A slave that is known to be slow has its time before it is asked again: behind a gateway each repetition brings one
/// more answer. It counts as silent no later.
ExchangeTimes CBusgateSerialIO::AtPaceOf(BYTE slave, ExchangeTimes times) const {
    const auto pace = m_paces.find(slave);
    if (pace == m_paces.end()) return times;
    const auto withReserve = std::chrono::ceil<milliseconds>(pace->second * 5 / 4);
    const DWORD wait = DWORD(std::min(withReserve, kLongestWait).count());
    if (wait <= times.attempt) return times;
    const DWORD patience = std::max(DWORD(times.attempts) * times.attempt + times.read, wait);
    times.attempts = std::min(times.attempts, int(patience / wait));
    times.attempt = wait;
    times.read = patience - DWORD(times.attempts) * wait;
    times.late = std::max(times.late, wait);
    return times;
}

/// After repetitions nobody knows which request was answered: the time since the first is the most that it can be.
void CBusgateSerialIO::LearnPace(BYTE slave, Clock::duration answerTime, bool isCertain) {
    Clock::duration& pace = m_paces[slave];
    pace = std::max(answerTime, isCertain ? (pace + answerTime) / 2 : pace);
}

struct CBusgateSerialIO::Outcome {
    bool answered = false;        ///< the slave has said something
    bool damaged = false;         ///< the answer came, but its check sum is wrong
    bool surplus = false;         ///< a frame came that can't be the answer, though it looks so
    bool isUnmistakable = false;  ///< nothing was asked before that has such an answer
};

HRESULT CBusgateSerialIO::Exchange(const CBusgateRangeQuery& query, const ExchangeTimes& usual,
                                   CBusgateRangeResponse& response) {
    const BYTE slave = query.Pdu()[0];
    const ExchangeTimes times = AtPaceOf(slave, usual);
    AwaitSilence(times);
    Outcome outcome;
    DWORD error = 0;
    int sent = 0;
    Clock::time_point firstSent;
    bool ended = false;
    const int attempts = query.acts ? 1 : times.attempts;
    const Bytes& pdu = query.Pdu();
    Tally& tally = TallyOf(pdu);
    const bool isNewWrite = query.write && m_line.written.insert({pdu[0], pdu[1], pdu[2], pdu[3]}).second;
    for (int attempt = 1; attempt <= attempts && !ended && !IsEnded(); ++attempt) {
        outcome.isUnmistakable = isNewWrite && attempt == 1 && !AnswerEqualsRequest(query);
        error = SendQuery(query.Frame());
        if (error) continue;
        if (++sent == 1) firstSent = m_line.sentBy;
        ++tally.missing;
        // The last one waits as long as those that are left out would have.
        const DWORD rest = DWORD(times.attempts - attempts) * times.attempt + times.read;
        const milliseconds wait(times.attempt + (attempt == attempts ? rest : 0));
        ended = AwaitAnswer(query, m_line.sentBy + wait, outcome, response);
        if (!ended) error = GetLastError();
        if (!ended && outcome.surplus) AwaitSilence(times, true);
    }
    if (m_mode == ModbusMode::Rtu) m_quietUntil = Clock::now() + milliseconds(times.pause);
    if (!ended && response.GetState() == State::Present) response.DecodeReply({}, m_mode, query.Pdu());
    if (error) response.SetTransferError();
    if (response.GetState() == State::Present) {
        outcome.damaged = false;
        LearnPace(slave, std::max({}, m_line.frameBegan - firstSent), sent == 1);
        --sent;
    }
    if (!ended && m_line.echoesDue >= sent) m_line.echo = Line::Echo::Unknown;  // not one has come
    if (sent > 0) {
        Owed& owed = m_owed[slave];
        owed.functions |= Bit(query);
        owed.answers += sent + outcome.surplus;  // after a surplus frame counting won't do
        // the only answer, damaged, needn't be waited for; but noise may look like it
        const bool over = (outcome.damaged && sent == 1) || outcome.surplus;
        owed.until = std::max(owed.until, m_line.sentBy + milliseconds(over ? 0 : times.late));
        if (!over) {
            tally.patience = kOverdue * milliseconds(times.late);
            tally.overdueUntil = std::max(tally.overdueUntil, m_line.sentBy + tally.patience);
        }
    }
    tally.givenUp = tally.missing;
    return outcome.answered ? S_OK : S_FALSE;
}

/// True when the exchange is over, well or not; false: ask again.
bool CBusgateSerialIO::AwaitAnswer(const CBusgateRangeQuery& query, Clock::time_point until, Outcome& outcome,
                                   CBusgateRangeResponse& response) {
    const int due = m_line.echoesDue;
    const bool afterSilence = outcome.surplus;
    do {
        const Bytes reply = ReceiveReply(until);
        if (reply.empty()) break;
        const bool beforeEcho = m_line.echo == Line::Echo::Yes && m_line.echoesDue == due;
        if (beforeEcho) continue;
        outcome.damaged = response.DecodeReply(reply, m_mode, query.Pdu());
        outcome.answered |= response.IsFrom(query.Pdu()[0]);
        if (response.GetState() == State::Foreign) {  // another's, or a late one: the right one may follow
            TakeOffOwed(reply);
            continue;
        }
        if (response.GetState() != State::Present) return true;
        if (IsTooEarly(outcome.isUnmistakable)) {
            if (afterSilence) {
                m_line.instant = true;  // after a silence it can only be the answer
            } else {
                outcome.surplus = true;
                if (query.write) continue;  // isn't sent twice without need
                return false;
            }
        }
        if (m_line.echo == Line::Echo::Unknown) m_line.echo = Line::Echo::No;
        return true;
    } while (Clock::now() < until);
    return false;
}

/// Whether the frame just taken began before the request can have left the line. Only a wire can tell: through a
/// network or a pseudo-terminal every answer may be that fast.
bool CBusgateSerialIO::IsTooEarly(bool isUnmistakable) {
    if (m_line.instant) return false;
    if (m_line.frameBegan >= m_line.sentBy) {
        m_line.timelyAnswers = std::min(m_line.timelyAnswers + 1, kEnoughAnswers);
        return false;
    }
    if (m_line.timelyAnswers == kEnoughAnswers && !isUnmistakable) return true;
    m_line.instant = !m_line.repeated;
    return false;
}
