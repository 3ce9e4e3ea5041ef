#include "server/modbus/ledger.h"

namespace {
constexpr int kEnoughAnswers = 16;  // to know that there is a wire
}

CModbusLedger::Kind CModbusLedger::Kind::Of(const Bytes& pdu) {
    return {pdu[0], pdu.size() > 1 ? BYTE(pdu[1] & ~kExceptionBit) : BYTE(0)};
}

void CModbusLedger::OnLineOpened() {
    m_line = {};
    m_latest.isGivenUp = false;
    for (auto& [kind, missing] : m_missing) missing.owedUntil = {};
}

void CModbusLedger::Begin(const CBusgateRangeQuery& query) {
    m_latest = {};
    m_latest.query = query;
}

void CModbusLedger::Enter(Time sentBy) {
    if (m_latest.sent == 0 || NeedsSilence()) m_line.echoesDue = 0;
    if (m_line.echo != Line::Echo::No) ++m_line.echoesDue;
    if (++m_latest.sent == 1) m_latest.firstSentBy = sentBy;
    m_latest.sentBy = sentBy;
    m_latest.isEchoed = m_latest.isDisturbed = m_line.isBehind = false;
    ++MissingOf(m_latest.query.Pdu()).count;
}

bool CModbusLedger::TakeEcho(const HeardFrame& frame) {
    const auto mayBeAnswer = [&] { return CheckReplyAgainstQuery(frame.pdu, frame.pdu) == Mismatch::None; };
    if (!frame.isSound || frame.pdu != m_latest.query.Pdu() || (!IsEchoDue() && mayBeAnswer())) return false;
    if (m_line.echo == Line::Echo::No && IsShared(frame.began)) return false;  // another master asks the same
    m_line.echo = Line::Echo::Yes;
    m_line.echoesDue = std::max(0, m_line.echoesDue - 1);
    return m_latest.isEchoed = true;
}

/// False when it says nothing.
bool CModbusLedger::Note(const HeardFrame& frame, Time now) {
    if (!frame.isSound) return false;
    m_line.isDoubled = frame.pdu == m_line.lastReply;
    m_line.lastReply = frame.pdu;
    if (frame.pdu.size() < 2) return false;
    Missing& missing = MissingOf(frame.pdu);
    ++missing.come;
    m_line.hasSurplus |= missing.count == 0;
    missing.count = std::max(0, missing.count - 1);
    if (missing.count >= missing.givenUp) return true;
    m_line.isLate = true;
    missing.givenUp = missing.count;  // such a one does come, so the next may take as long again
    if (missing.count > 0) missing.overdueUntil = now + missing.patience;
    if (m_line.hasSurplus) missing.doubtUntil = now + missing.patience;  // the count may be too low
    return true;
}

CModbusLedger::Owner CModbusLedger::Take(const HeardFrame& frame, Time now) {
    if (TakeOthers(frame, now)) return m_latest.isDisturbed ? Owner::Unclear : Owner::Earlier;
    const bool isNoted = Note(frame, now);
    const bool isScrap = frame.pdu.size() < 3;
    if (!frame.isSound && (isScrap || IsShared(now))) m_latest.isDisturbed = true;
    if (m_latest.isDisturbed) return Owner::Unclear;
    if (m_line.echo == Line::Echo::Yes && !m_latest.isEchoed) return Owner::Earlier;
    m_latest.began = frame.began;
    m_latest.came = now;
    m_latest.isHeard |= !frame.pdu.empty() && frame.pdu[0] == m_latest.Slave();
    const bool isLike = CheckReplyAgainstQuery(m_latest.query.Pdu(), frame.pdu) == Mismatch::None;
    if (!frame.isSound) {
        m_latest.damaged += isLike;
        m_line.isNoisy |= isLike;
        m_latest.isDisturbed = true;  // its end may follow
        return Owner::Damaged;
    }
    if (!isLike) {
        m_line.isLate = true;
        // One that equals the last may be that once more.
        if (isNoted && !m_line.isDoubled) MissingOf(frame.pdu).TakeOff();
        return Owner::Earlier;
    }
    if (IsTooEarly(frame.began)) {
        if (m_latest.surplusAt == 0 || m_latest.surplusAt == m_latest.sent) {
            m_latest.surplusAt = m_latest.sent;
            return Owner::Unclear;
        }
        m_line.wire = Line::Wire::No;  // after a silence it can only be the answer
    }
    if (m_line.echo == Line::Echo::Unknown) m_line.echo = Line::Echo::No;
    m_latest.answer = frame.pdu;
    return Owner::Latest;
}

/// Only a wire can tell: through a network or a pseudo-terminal every answer may be that fast.
bool CModbusLedger::IsTooEarly(Time began) {
    using enum Line::Wire;
    if (m_line.wire == No) return false;
    if (began >= m_latest.sentBy) {
        if (m_line.wire == Unknown && ++m_line.timelyAnswers == kEnoughAnswers) m_line.wire = Yes;
        return false;
    }
    const CBusgateRangeQuery& query = m_latest.query;
    const bool isUnmistakable = query.write && !query.IsConfirmedByItself() && m_latest.sent == 1 &&
                                !m_line.written.contains(Place(query));  // nothing before has such an answer
    if (m_line.wire == Yes && !isUnmistakable) return true;
    if (!m_line.isDoubled) m_line.wire = No;
    return false;
}

std::array<BYTE, 4> CModbusLedger::Place(const CBusgateRangeQuery& write) {
    const Bytes& pdu = write.Pdu();
    return {pdu[0], pdu[1], pdu[2], pdu[3]};
}

void CModbusLedger::End(Duration late, bool isGivenUp) {
    const bool isAnswered = !m_latest.answer.empty();
    const int missing = m_latest.sent - isAnswered;
    if (isAnswered) LearnPace();
    if (!isAnswered && m_line.echoesDue >= missing) m_line.echo = Line::Echo::Unknown;  // not one has come
    if (m_latest.query.write) m_line.written.insert(Place(m_latest.query));
    m_latest.isGivenUp = isGivenUp && m_latest.sent == 1 && missing == 1;
    CountMissing(missing, late);
    m_latest.surplusAt = 0;
    m_latest.isDisturbed = false;
}

/// After repetitions nobody knows which request was answered: the time since the first is the most that it can be. What
/// comes sooner than ever may be an earlier answer, and makes no slave faster.
void CModbusLedger::LearnPace() {
    constexpr int kSoon = 4, kSlowly = 32;  // one late answer says little about the shortest time, an early one much
    const bool isCertain = m_latest.sent == 1;
    const Duration took = std::max({}, m_latest.began - m_latest.firstSentBy);
    auto& [longest, shortest] = m_paces[m_latest.Slave()];
    const bool isEarly = took < shortest * 9 / 10;
    m_line.isBehind |= took < shortest / 2 && shortest > kAdapterDelay;  // which blurs what is shorter
    longest = std::max(took, isCertain && !isEarly ? (longest + took) / 2 : longest);
    if (!isCertain) return;
    if (shortest == shortest.zero()) shortest = took;
    shortest += took < shortest ? (took - shortest) / kSoon : std::min(took - shortest, shortest) / kSlowly;
}

CModbusLedger::Time CModbusLedger::GetRightAnswerTime() {
    const Time copy = DoublesAnswers() ? m_latest.came + m_line.copyDelay * 5 / 4 : Time();
    return m_line.isBehind ? std::max(copy, m_latest.sentBy + GetLongestAnswerTime(m_latest.Slave()) * 5 / 4) : copy;
}
