#include "server/modbus/ledger.h"
#include <algorithm>

namespace {
constexpr std::chrono::seconds kLost{10};
constexpr std::chrono::milliseconds kSlowest{2400}, kSlowestEcho{100};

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

std::optional<CBusgateRangeQuery> CModbusLedger::MakeFence(BYTE slave) const {
    for (const auto table : {RegisterClass::InputRegister, RegisterClass::Coil, RegisterClass::DiscreteInput,
                             RegisterClass::HoldingRegister}) {
        CBusgateRangeQuery fence({false, table, 1, 1});
        fence.PackRead(slave);
        const auto isRival = [&](const Request& r) { return IsOfKind(r.query, fence); };
        if (std::ranges::none_of(m_open, isRival)) return fence;
    }
    const Request* last = FindLast(slave);  // its answer ends the others
    return last && !last->query.write ? std::optional(last->query) : std::nullopt;
}

void CModbusLedger::Enter(const CBusgateRangeQuery& query, Time sentBy) {
    const auto same = std::ranges::find_if(m_open, [&](const Request& r) { return r.query.Pdu() == query.Pdu(); });
    const bool isRepeated = same != m_open.end() && query.Pdu() == m_latest.Pdu();
    const bool isMissed = isRepeated && !m_isDisturbed && sentBy - same->sentBy > kSlowestEcho;
    m_isEchoMissed = !m_isEchoed && (isMissed || (isRepeated && m_isEchoMissed));
    m_latest = query;
    m_isEchoed = m_isDisturbed = false;
    if (same == m_open.end()) {
        m_open.push_back({query, 1, sentBy});
    } else {
        ++same->answers;
        same->sentBy = sentBy;
    }
}

const CModbusLedger::Request* CModbusLedger::FindLast(BYTE slave) const {
    const auto last =
        std::find_if(m_open.rbegin(), m_open.rend(), [=](const Request& r) { return r.Slave() == slave; });
    return last == m_open.rend() ? nullptr : &*last;
}

std::optional<CModbusLedger::Time> CModbusLedger::GetAnswerBy(BYTE slave) const {
    const Request* last = FindLast(slave);
    if (!last) return {};
    return std::max(last->sentBy, last->begun) + GetAnswerTime(last->query.Pdu()) * 5 / 4;
}

CModbusLedger::Duration CModbusLedger::GetAnswerTime(const Bytes& pdu) const {
    const auto of = [&](bool write) {
        const auto pace = m_paces.find({pdu[0], write});
        return pace == m_paces.end() ? Duration() : pace->second;
    };
    return IsWrite(pdu) ? std::max(of(true), of(false)) : of(false);
}

CModbusLedger::Owner CModbusLedger::End(const Bytes& pdu, Time began) {
    if (!pdu.empty() && pdu == m_latest.Pdu() && IsEchoDue()) {
        m_isEchoed = true;
        return Owner::Ours;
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
    // Behind the answer to an earlier sending the echo may come yet, unless that one had none either.
    if (isLatest && (isOver || m_isEchoMissed)) m_echoes = m_isEchoed || m_echoes.value_or(false);
    const BYTE slave = pdu[0];
    // The last answer is that to the last sending. With an earlier one the slave takes at least so long.
    Duration& pace = m_paces[{slave, IsWrite(pdu)}];
    const Duration took = std::clamp<Duration>(began - answered->sentBy, std::chrono::milliseconds(1), kSlowest);
    pace = std::max(took, isOver ? (pace + took) / 2 : pace);
    const auto isEarlier = [&](const Request& r) { return r.Slave() == slave; };
    const auto end = answered + isOver;
    m_open.erase(std::remove_if(m_open.begin(), end, isEarlier), end);
    return isLatest ? Owner::Latest : Owner::Ours;
}
