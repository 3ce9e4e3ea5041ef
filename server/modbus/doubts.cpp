#include "server/modbus/ledger.h"
#include <utility>

namespace {
constexpr std::size_t kRemembered = 256;
constexpr std::chrono::seconds kLatestCopy{30}, kCopiesAgain{5};
constexpr std::chrono::milliseconds kLongestCopyDelay{500};
}  // namespace

void CModbusLedger::BeginRound(const CBusgateRangeQuery& query, int attempts, Time now) {
    Missing& missing = MissingOf(query.Pdu());
    if (now >= missing.overdueUntil) missing.count = missing.givenUp = 0;
    if (missing.count > 0) missing.doubtUntil = missing.overdueUntil;
    m_round = {};
    m_round.kind = Kind::Of(query.Pdu());
    m_round.isDoubtful = now < missing.doubtUntil;
    const int rivals = m_line.hasSurplus ? 2 * missing.count : missing.count;  // each may come twice
    m_round.others = m_round.isDoubtful ? std::clamp(rivals, 1, attempts) : 0;
    m_round.owed = missing.owed;
}

CModbusLedger::Doubt CModbusLedger::FindDoubt() {
    const CBusgateRangeQuery& query = m_latest.query;
    const bool isAnswered = !m_latest.answer.empty();
    m_line.isBehind |= isAnswered && !m_latest.HasValues() && m_line.isDoubled;  // the same refusal once more
    if (isAnswered && !query.write && !IsSteady()) return Doubt::AskAgain;
    const bool mayBeCopy = query.write && MayBeCopy();
    Remember();
    if (!isAnswered) return Doubt::None;
    if (!m_round.isDoubtful && !m_round.isMoving) return mayBeCopy && !query.acts ? Doubt::ReadBack : Doubt::None;
    const Missing& missing = m_missing[m_round.kind];
    m_round.expected = missing.come;
    if (!m_round.isMoving) m_round.expected += missing.owed - m_round.owed;  // repetitions bring more of the same
    return Doubt::Probe;
}

bool CModbusLedger::HasRivalCome() { return m_missing[m_round.kind].come > m_round.expected; }

/// Overdue answers may come just when the true ones are lost, and be alike, since a request is repeated. So a value is
/// to be seen once more than they can bring it; one that may be a copy, twice. Of values that move the last one is
/// taken.
bool CModbusLedger::IsSteady() {
    auto& seen = m_round.seen;
    if (seen.empty() && MayBeCopy()) {
        m_round.others = std::max(m_round.others, 1);
        if (m_line.isDoubled && !m_line.exchanges.empty())
            m_round.copyDelay = m_latest.came - m_line.exchanges.back().came;
    }
    if (std::ranges::count(seen, m_latest.answer) >= m_round.others) return true;
    if (!seen.empty() && seen.back() != m_latest.answer && m_round.copyDelay > Duration())  // so that was a copy
        ExpectCopies(std::exchange(m_round.copyDelay, {}), m_latest.came);
    m_line.isBehind |= seen.empty() || seen.back() != m_latest.answer;
    seen.push_back(m_latest.answer);
    return m_round.isMoving = int(seen.size()) == m_round.others + 2;
}

/// Where each answer comes twice, requests that don't wait for the copies would all get one of them.
void CModbusLedger::ExpectCopies(Duration delay, Time now) {
    if (delay > kLongestCopyDelay) return;
    m_line.copyDelay = DoublesAnswers() ? std::max(m_line.copyDelay, delay) : delay;
    m_line.doublesUntil = now + kCopiesAgain;
}

/// The answer could be an earlier one once more. Different registers often hold the same: when nothing else is odd
/// about it, that doesn't count.
bool CModbusLedger::MayBeCopy() {
    if (!m_latest.HasValues() || IsAsBefore()) return false;
    const Pace& pace = m_paces[m_latest.Slave()];
    const auto took = m_latest.began - m_latest.sentBy;
    const bool isUntimely = took < pace.shortest * 9 / 10 || took > pace.longest * 3 / 2;  // clearly off its pace
    const bool isOdd = isUntimely || m_line.isDoubled || m_line.hasSurplus;
    const auto isLike = [&](const Exchange& e) {
        return e.answer == m_latest.answer && m_latest.came - e.came < kLatestCopy;
    };
    return (isOdd && std::ranges::any_of(m_line.exchanges, isLike)) || MayLag();
}

void CModbusLedger::Remember() {
    if (!m_latest.HasValues() && !m_latest.query.write) return;
    if (m_line.exchanges.size() == kRemembered) m_line.exchanges.pop_front();
    m_line.exchanges.push_back(m_latest);
}

bool CModbusLedger::Exchange::IsOfSame(const Exchange& other) const {
    const CBusgateRangeData &a = query, &b = other.query;
    return Slave() == other.Slave() && a.write == b.write && a.registerClass == b.registerClass && a.start == b.start;
}

bool CModbusLedger::Exchange::Overlaps(const Exchange& other) const {
    const CBusgateRangeData &a = query, &b = other.query;
    return Slave() == other.Slave() && a.registerClass == b.registerClass && a.start < DWORD(b.start) + b.count &&
           b.start < DWORD(a.start) + a.count;
}

/// Most values stay as they are until they are written.
bool CModbusLedger::IsAsBefore() const {
    if (m_latest.query.write) return false;
    const auto& all = m_line.exchanges;
    const auto last = std::find_if(all.rbegin(), all.rend(), [&](const Exchange& e) {
        return e.query.write ? e.Overlaps(m_latest) : e.IsOfSame(m_latest);
    });
    return last != all.rend() && last->answer == m_latest.answer;
}

/// While the same is asked again and again, a copy among the answers does no harm. But then the next request may get
/// the last of them.
bool CModbusLedger::MayLag() const {
    const auto& all = m_line.exchanges;
    if (m_latest.query.write || all.empty()) return false;
    const Exchange& last = all.back();
    if (last.Slave() != m_latest.Slave() || last.query.registerClass != m_latest.query.registerClass ||
        last.answer.size() != m_latest.answer.size() || last.IsOfSame(m_latest))
        return false;
    for (auto e = all.rbegin(); e + 1 != all.rend() && (e + 1)->IsOfSame(last); ++e)
        if (e->answer == (e + 1)->answer) return true;
    return false;
}
