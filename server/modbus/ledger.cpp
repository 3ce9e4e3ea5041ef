#include "server/modbus/ledger.h"
#include <algorithm>

namespace {
constexpr std::chrono::seconds kLost{20};
constexpr std::chrono::milliseconds kSlowest{2400};

bool Answers(const Bytes& pdu, const CBusgateRangeQuery& query) {
    return CheckReplyAgainstQuery(query.Pdu(), pdu) == Mismatch::None;
}
bool IsAnsweredByItself(const CBusgateRangeQuery& query) { return Answers(query.Pdu(), query); }
bool IsWrite(const Bytes& pdu) { return (pdu[1] & ~kExceptionBit) > ModbusFunction::ReadInputRegisters; }
bool IsOfKind(const CBusgateRangeQuery& a, const CBusgateRangeQuery& b) {
    return std::ranges::equal(std::span(a.Pdu()).first(2), std::span(b.Pdu()).first(2));
}
}  // namespace

void CModbusLedger::OnLineOpened() {
    m_echoes.reset();
    m_latest = CBusgateRangeQuery(CBusgateRangeData());  // its echo got lost
}

bool CModbusLedger::MayGo(const CBusgateRangeQuery& query, Time now) {
    std::erase_if(m_open, [now](const Request& r) { return now - std::max(r.sentBy, r.begun) >= kLost; });
    const auto rival = std::ranges::find_if(m_open, [&](const Request& r) { return IsOfKind(r.query, query); });
    if (rival != m_open.end() && IsAnsweredByItself(rival->query)) m_echoes.reset();  // that may be why it is open
    if (!m_echoes && IsAnsweredByItself(query)) return false;
    if (rival == m_open.end()) return true;
    return !query.write && FindLast(query.Pdu()[0])->query.Pdu() == query.Pdu();  // either answer is right
}

CBusgateRangeQuery CModbusLedger::MakeFence(BYTE slave) const {
    const auto make = [&](RegisterClass table, WORD count) {
        CBusgateRangeQuery fence({false, table, 1, count});
        fence.PackRead(slave);
        return fence;
    };
    const auto isOpen = [&](const CBusgateRangeQuery& fence) {
        return std::ranges::any_of(m_open, [&](const Request& r) {
            return IsOfKind(r.query, fence) && (fence.count == 1 || r.query.count == fence.count);
        });
    };
    for (const auto table : {RegisterClass::InputRegister, RegisterClass::Coil, RegisterClass::DiscreteInput,
                             RegisterClass::HoldingRegister})
        if (const auto fence = make(table, 1); !isOpen(fence)) return fence;
    if (const Request* last = FindLast(slave); !last->query.write) return last->query;  // its answer ends the others
    WORD count = 2;  // an answer of another length is another's, too
    while (isOpen(make(RegisterClass::InputRegister, count))) ++count;
    return make(RegisterClass::InputRegister, count);
}

void CModbusLedger::Enter(const CBusgateRangeQuery& query, Time sentBy) {
    const auto same = std::ranges::find_if(m_open, [&](const Request& r) { return r.query.Pdu() == query.Pdu(); });
    if (same == m_open.end()) {
        m_open.push_back({query, 1, sentBy, sentBy});
    } else {
        ++same->answers;
        same->sentBy = sentBy;
        if (m_isDisturbed) same->firstSentBy = sentBy;  // the one before had no chance
    }
    m_latest = query;
    m_isEchoed = m_isDisturbed = false;
}

const CModbusLedger::Request* CModbusLedger::FindLast(BYTE slave) const {
    const auto last =
        std::find_if(m_open.rbegin(), m_open.rend(), [=](const Request& r) { return r.Slave() == slave; });
    return last == m_open.rend() ? nullptr : &*last;
}

std::optional<CModbusLedger::Time> CModbusLedger::GetAnswerBy(BYTE slave) const {
    const Request* last = FindLast(slave);
    if (!last) return {};
    return std::max(last->sentBy, last->begun) + GetAnswerTime(last->query.Pdu());
}

CModbusLedger::Duration CModbusLedger::GetAnswerTime(const Bytes& pdu) const {
    const auto of = [&](bool write) {
        const auto pace = m_paces.find({pdu[0], write});
        return pace == m_paces.end() ? Duration() : pace->second * 5 / 4;
    };
    return IsWrite(pdu) ? std::max(of(true), of(false)) : of(false);
}

CModbusLedger::Owner CModbusLedger::End(const Bytes& pdu, Time began) {
    if (!pdu.empty() && pdu == m_latest.Pdu() && !m_isEchoed && m_echoes.value_or(true)) {
        m_isEchoed = true;
        if (!IsAnsweredByItself(m_latest)) m_echoes = true;
        return Owner::Echo;
    }
    const auto answered = std::ranges::find_if(m_open, [&](const Request& r) { return Answers(pdu, r.query); });
    if (m_isDisturbed || answered == m_open.end()) {
        m_isDisturbed = true;
        if (pdu == m_latest.Pdu()) m_echoes.reset();  // another master asks the same, or it does echo
        return Owner::Nobody;
    }
    for (Request& r : m_open)
        if (r.Slave() == pdu[0]) r.begun = began;
    if (IsGatewaysWord(pdu)) return Owner::Ours;
    const bool isLatest = answered->query.Pdu() == m_latest.Pdu();
    // A slave answers in order, and each request once at most.
    const bool isOver = --answered->answers == 0;
    // Behind the answer to an earlier sending the echo may come yet.
    if (isLatest && isOver) m_echoes = m_isEchoed || m_echoes.value_or(false);
    const BYTE slave = pdu[0];
    // What comes later than usual after the last sending is the answer to the first, unless that was too long ago.
    Duration& pace = m_paces[{slave, IsWrite(pdu)}];
    const Duration sinceFirst = began - answered->firstSentBy, sinceLast = began - answered->sentBy;
    const Duration took = sinceLast > pace && sinceFirst <= kSlowest ? sinceFirst : sinceLast;
    pace = std::clamp<Duration>(std::max(took, (pace + took) / 2), std::chrono::milliseconds(1), kSlowest);
    const auto isEarlier = [&](const Request& r) { return r.Slave() == slave; };
    const auto end = answered + isOver;
    m_open.erase(std::remove_if(m_open.begin(), end, isEarlier), end);
    return isLatest ? Owner::Latest : Owner::Ours;
}
