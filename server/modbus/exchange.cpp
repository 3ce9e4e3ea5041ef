// One request, repeated until an answer comes that can be its own.
#include "server/modbus/serialio.h"
#include <algorithm>
#include <utility>

using std::chrono::milliseconds;
using State = CBusgateRangeResponse::State;

namespace {
constexpr int kEnoughAnswers = 16;  // to know that there is a wire
}

struct CBusgateSerialIO::Attempts {
    int sent = 0;
    Clock::time_point firstSent;
    DWORD error = 0;              ///< of the last one; the system's number
    bool isHeard = false;         ///< the slave has said something
    bool isDamaged = false;       ///< the answer came, but its check sum is wrong
    bool hasSurplus = false;      ///< a frame came that can't be the answer, though it looks so
    bool isUnmistakable = false;  ///< nothing was asked before that has such an answer
};

HRESULT CBusgateSerialIO::Exchange(const CBusgateRangeQuery& query, const ExchangeTimes& usual,
                                   CBusgateRangeResponse& response) {
    const AnswerKind kind(query.Pdu());
    const ExchangeTimes times = usual.AtPace(m_paces[kind.slave].longest);
    AwaitSilence(times, std::exchange(m_line.isBehind, false));
    Attempts made;
    const bool isOver = Ask(query, times, made, response);
    if (m_mode == ModbusMode::Rtu) m_quietUntil = Clock::now() + milliseconds(times.pause);
    if (!isOver && response.GetState() == State::Present) response.DecodeReply({}, m_mode, query.Pdu());
    if (made.error) response.SetTransferError();

    const bool isAnswered = response.GetState() == State::Present;
    if (isAnswered) LearnPace(kind.slave, std::max({}, m_line.frameBegan - made.firstSent), made.sent == 1);
    const int missing = made.sent - isAnswered;
    if (IsEnded() && made.sent == 1 && missing) m_line.endedRead = query;
    if (!isOver && m_line.echoesDue >= missing) m_line.echo = Line::Echo::Unknown;  // not one has come
    // The only answer, damaged, needn't be waited for; but noise may look like it. After a surplus frame counting won't
    // do.
    const bool mayCome = !(made.isDamaged && !isAnswered && missing == 1) && !made.hasSurplus;
    m_missing.EndExchange(kind, missing > 0 ? missing + made.hasSurplus : 0, m_line.sentBy,
                          milliseconds(mayCome ? times.late : 0));
    if (made.sent > 1) DoubtBusy(query, response);
    return made.isHeard ? S_OK : S_FALSE;
}

/// "Busy" answers the last request alone: an earlier one may have been carried out, and then nobody knows.
void CBusgateSerialIO::DoubtBusy(const CBusgateRangeQuery& query, CBusgateRangeResponse& response) const {
    if (query.write && response.GetResultCode() == kBusy) response.DecodeReply({}, m_mode, query.Pdu());
}

/// Sends the request until the exchange is over, well or not; false when nothing came of it.
bool CBusgateSerialIO::Ask(const CBusgateRangeQuery& query, const ExchangeTimes& times, Attempts& made,
                           CBusgateRangeResponse& response) {
    const Bytes& pdu = query.Pdu();
    const bool isNewWrite = query.write && m_line.written.insert({pdu[0], pdu[1], pdu[2], pdu[3]}).second;
    const int attempts = query.acts ? 1 : times.attempts;
    for (int attempt = 1; attempt <= attempts && !IsEnded(); ++attempt) {
        made.isUnmistakable = isNewWrite && attempt == 1 && !query.IsConfirmedByItself();
        made.error = SendQuery(query.Frame());
        if (made.error) continue;
        if (++made.sent == 1) made.firstSent = m_line.sentBy;
        m_missing.OnSent(AnswerKind(pdu));
        // The last one waits as long as those that are left out would have.
        const DWORD rest = DWORD(times.attempts - attempts) * times.attempt + times.read;
        const milliseconds wait(times.attempt + (attempt == attempts ? rest : 0));
        if (AwaitAnswer(query, m_line.sentBy + wait, made, response)) return true;
        made.error = GetLastError();
        if (made.hasSurplus) AwaitSilence(times, true);
    }
    return false;
}

/// True when the exchange is over, well or not; false: ask again.
bool CBusgateSerialIO::AwaitAnswer(const CBusgateRangeQuery& query, Clock::time_point until, Attempts& made,
                                   CBusgateRangeResponse& response) {
    const int due = m_line.echoesDue;
    const bool afterSilence = made.hasSurplus;
    do {
        const Bytes reply = ReceiveReply(until);
        if (reply.empty()) break;
        const bool beforeEcho = m_line.echo == Line::Echo::Yes && m_line.echoesDue == due;
        if (beforeEcho) continue;
        made.isDamaged = response.DecodeReply(reply, m_mode, query.Pdu());
        made.isHeard |= response.IsFrom(query.Pdu()[0]);
        if (response.GetState() == State::Foreign) {  // another's, or a late one: the right one may follow
            TakeOffOwed(reply);
            continue;
        }
        if (response.GetState() != State::Present) return true;
        if (IsTooEarly(made.isUnmistakable)) {
            if (afterSilence) {
                m_line.wire = Line::Wire::No;  // after a silence it can only be the answer
            } else {
                made.hasSurplus = true;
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
    using enum Line::Wire;
    if (m_line.wire == No) return false;
    if (m_line.frameBegan >= m_line.sentBy) {
        if (m_line.wire == Unknown && ++m_line.timelyAnswers == kEnoughAnswers) m_line.wire = Yes;
        return false;
    }
    if (m_line.wire == Yes && !isUnmistakable) return true;
    if (!m_line.repeated) m_line.wire = No;
    return false;
}

/// An answer that was given up for lost has come in another request's time: the next of its function needn't wait for
/// it. One that equals the last may be that once more.
void CBusgateSerialIO::TakeOffOwed(const Bytes& frame) {
    Bytes pdu;
    if (m_line.repeated || DecodeFrame(frame, m_mode, pdu) != FrameError::None) return;
    if (m_missing.IsOwed(AnswerKind(pdu))) m_missing.TakeOff(pdu[0]);
}

/// After repetitions nobody knows which request was answered: the time since the first is the most that it can be.
void CBusgateSerialIO::LearnPace(BYTE slave, Clock::duration answerTime, bool isCertain) {
    constexpr int kSoon = 4, kSlowly = 32;  // one late answer says little about the shortest time, an early one much
    auto& [longest, shortest] = m_paces[slave];
    longest = std::max(answerTime, isCertain ? (longest + answerTime) / 2 : longest);
    if (!isCertain) return;
    if (shortest == shortest.zero()) shortest = answerTime;
    shortest += (answerTime - shortest) / (answerTime < shortest ? kSoon : kSlowly);
}
