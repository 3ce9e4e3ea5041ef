#include "server/modbus/ledger.h"

namespace {
constexpr int kOverdue = 5;  // so many times the slave's longest answer time
}

void CModbusLedger::CountMissing(int count, Duration late) {
    Missing& missing = MissingOf(m_latest.query.Pdu());
    missing.count = std::max(0, missing.count - m_latest.damaged);
    missing.givenUp = missing.count;
    if (count == 0) return;
    if (missing.owed == 0) missing.owedSince = m_latest.firstSentBy;
    missing.owed += count + (m_latest.surplusAt > 0);
    // Damaged answers needn't be waited for; but noise may look like one. Where another master asks a request is lost,
    // not late; so it is where noise takes an answer now and then, but seldom two in a row.
    const int unheard = count - m_latest.damaged;
    if (unheard <= 0) return;
    if (!m_line.losesSince) m_line.losesSince = m_latest.sentBy;
    if (IsSurelyShared(m_latest.sentBy) || (unheard == 1 && IsLossy(kOverdue * late))) return;
    missing.owedUntil = std::max(missing.owedUntil, m_latest.sentBy + late);
    missing.patience = kOverdue * late;
    missing.overdueUntil = std::max(missing.overdueUntil, m_latest.sentBy + missing.patience);
    if (m_latest.answer.empty()) KeepMissing();
}

/// While the line is silent, nothing that is missing can have come.
void CModbusLedger::KeepMissing() {
    for (auto& [kind, missing] : m_missing)
        for (Time* until : {&missing.overdueUntil, &missing.doubtUntil})
            if (*until > m_latest.firstSentBy) *until = std::max(*until, m_latest.sentBy + missing.patience);
}

/// There is noise, and none that was missing before has come late, though it had the time.
bool CModbusLedger::IsLossy(Duration patience) const {
    const bool isLate = m_line.isLate || m_line.hasSurplus;
    return m_line.isNoisy && !isLate && m_line.losesSince && m_latest.sentBy - *m_line.losesSince > patience;
}

std::optional<CModbusLedger::Time> CModbusLedger::FindGivenUpRead() {
    if (!m_latest.isGivenUp) return {};
    return m_latest.sentBy + GetLongestAnswerTime(m_latest.Slave()) * 5 / 4;
}

void CModbusLedger::TakeGivenUp(const HeardFrame& frame, Time now) {
    m_latest.isGivenUp = false;
    if (!Note(frame, now) || CheckReplyAgainstQuery(m_latest.query.Pdu(), frame.pdu) != Mismatch::None) return;
    m_latest.answer = frame.pdu;
    m_latest.began = frame.began;
    m_latest.came = now;
    if (!MayBeCopy()) MissingOf(frame.pdu).TakeOff();
    Remember();
}

std::optional<CModbusLedger::Time> CModbusLedger::FindRival(const CBusgateRangeQuery& query) {
    const Missing& missing = MissingOf(query.Pdu());
    return missing.owed ? std::optional(missing.owedUntil) : std::nullopt;
}

bool CModbusLedger::TakeLate(const HeardFrame& frame, Time now, bool isAwaited) {
    if (TakeOthers(frame, now)) return true;
    m_line.isLate |= frame.isSound;
    if (!Note(frame, now)) return true;
    if (m_line.isDoubled && DoublesAnswers()) ExpectCopies({}, now);
    if (isAwaited || (!NeedsSilence() && !m_line.isDoubled)) MissingOf(frame.pdu).TakeOff();
    return !m_line.isDoubled;
}

bool CModbusLedger::NeedsProbe(const CBusgateRangeQuery& query) {
    if (FindRival(query)) return true;
    const bool mayComeTwice = query.acts && LastWouldAnswer(query);  // it can't be read back
    const bool mayEcho = query.IsConfirmedByItself() && m_line.echo == Line::Echo::Unknown;
    return mayComeTwice || mayEcho;
}

/// If it came once more.
bool CModbusLedger::LastWouldAnswer(const CBusgateRangeQuery& query) const {
    return CheckReplyAgainstQuery(query.Pdu(), m_line.lastReply) == Mismatch::None;
}

CBusgateRangeQuery CModbusLedger::BeginProbe(const CBusgateRangeQuery& query) {
    Missing& rivals = MissingOf(query.Pdu());
    rivals.owed = std::max(1, rivals.owed);  // until the probe is answered
    std::vector<CBusgateRangeQuery> probes;
    for (const auto table : {RegisterClass::InputRegister, RegisterClass::Coil, RegisterClass::DiscreteInput,
                             RegisterClass::HoldingRegister})
        probes.emplace_back(CBusgateRangeData{false, table, 1, 1}).PackRead(query.Pdu()[0]);
    // Without a function that can't be mistaken, the one that was asked last: with its answer all before it are over.
    return *std::ranges::max_element(probes, {}, [this](const CBusgateRangeQuery& probe) {
        const Missing& missing = MissingOf(probe.Pdu());
        return missing.owed ? missing.owedSince : LastWouldAnswer(probe) ? Time() : Time::max();
    });
}

void CModbusLedger::EndProbe() {
    Remember();
    if (m_latest.answer.empty()) return;
    const Kind probe = Kind::Of(m_latest.query.Pdu());
    for (auto& [kind, missing] : m_missing)
        if (kind.slave == probe.slave && kind != probe) missing.owed = 0;
}
