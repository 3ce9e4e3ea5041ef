#include "server/modbus/ledger.h"
#include <algorithm>

namespace {
constexpr std::chrono::seconds kLost{20};
constexpr std::chrono::milliseconds kSlowest{2400};

bool Answers(const Bytes& pdu, const Bytes& request) { return CheckReplyAgainstQuery(request, pdu) == Mismatch::None; }
bool IsAnsweredByItself(const Bytes& request) { return Answers(request, request); }
/// Of one slave, with one function.
bool AreAlike(const Bytes& a, const Bytes& b) { return a[0] == b[0] && a[1] == b[1]; }
}  // namespace

void CModbusLedger::OnLineOpened() {
    m_echoes.reset();
    m_latest.clear();  // its echo got lost
}

bool CModbusLedger::MayGo(const Bytes& request, Time now) {
    std::erase_if(m_open, [now](const Request& r) { return now - std::max(r.sentBy, r.begun) >= kLost; });
    const auto rival = std::ranges::find_if(m_open, [&](const Request& r) { return AreAlike(r.pdu, request); });
    if (rival != m_open.end() && IsAnsweredByItself(rival->pdu)) m_echoes.reset();  // that may be why it is open
    if (!m_echoes && IsAnsweredByItself(request)) return false;
    if (rival == m_open.end()) return true;
    return !IsWrite(request) && FindLast(request[0])->pdu == request;  // either answer is right
}

Bytes CModbusLedger::MakeFence(BYTE slave) const {
    using namespace ModbusFunction;
    const auto isOpen = [&](const Bytes& fence) {
        return std::ranges::any_of(m_open, [&](const Request& r) {
            return AreAlike(r.pdu, fence) && (fence[5] == 1 || r.pdu[5] == fence[5]);
        });
    };
    for (const BYTE function : {ReadInputRegisters, ReadCoils, ReadDiscreteInputs, ReadHoldingRegisters})
        if (const Bytes one{slave, function, 0, 0, 0, 1}; !isOpen(one)) return one;
    if (const Request* last = FindLast(slave); !IsWrite(last->pdu)) return last->pdu;  // its answer ends the others
    Bytes several{slave, ReadInputRegisters, 0, 0, 0, 2};  // an answer of another length is another's, too
    while (isOpen(several)) ++several[5];
    return several;
}

void CModbusLedger::Enter(const Bytes& request, Time sentBy) {
    const auto same = std::ranges::find_if(m_open, [&](const Request& r) { return r.pdu == request; });
    if (same == m_open.end()) {
        m_open.push_back({request, 1, sentBy, sentBy});
    } else {
        ++same->answers;
        same->sentBy = sentBy;
        if (m_isDisturbed) same->firstSentBy = sentBy;  // the one before had no chance
    }
    m_latest = request;
    m_isEchoed = m_isDisturbed = false;
}

const CModbusLedger::Request* CModbusLedger::FindLast(BYTE slave) const {
    const auto last = std::find_if(m_open.rbegin(), m_open.rend(), [=](const Request& r) { return r.pdu[0] == slave; });
    return last == m_open.rend() ? nullptr : &*last;
}

std::optional<CModbusLedger::Time> CModbusLedger::GetAnswerBy(BYTE slave) const {
    const Request* last = FindLast(slave);
    if (!last) return {};
    return std::max(last->sentBy, last->begun) + GetAnswerTime(last->pdu);
}

CModbusLedger::Duration CModbusLedger::GetAnswerTime(const Bytes& pdu) const {
    const auto of = [&](bool write) {
        const auto pace = m_paces.find({pdu[0], write});
        return pace == m_paces.end() ? Duration() : pace->second * 5 / 4;
    };
    return IsWrite(pdu) ? std::max(of(true), of(false)) : of(false);
}

CModbusLedger::Owner CModbusLedger::End(const Bytes& pdu, Time began) {
    if (!pdu.empty() && pdu == m_latest && !m_isEchoed && m_echoes.value_or(true)) {
        m_isEchoed = true;
        if (!IsAnsweredByItself(m_latest)) m_echoes = true;
        return Owner::Echo;
    }
    const auto answered = std::ranges::find_if(m_open, [&](const Request& r) { return Answers(pdu, r.pdu); });
    if (m_isDisturbed || answered == m_open.end()) {
        m_isDisturbed = true;
        if (pdu == m_latest) m_echoes.reset();  // another master asks the same, or it does echo
        return Owner::Nobody;
    }
    for (Request& r : m_open)
        if (r.pdu[0] == pdu[0]) r.begun = began;
    if (IsGatewaysWord(pdu)) return Owner::Ours;
    const bool isLatest = answered->pdu == m_latest;
    // A slave answers in order, and each request once at most.
    const bool isOver = --answered->answers == 0;
    // Behind the answer to an earlier sending the echo may come yet, and of one that is its own answer nobody can tell.
    if (isLatest && isOver && !IsAnsweredByItself(m_latest)) m_echoes = m_echoes.value_or(false);
    const BYTE slave = pdu[0];
    // What comes later than usual after the last sending is the answer to the first, unless that was too long ago.
    Duration& pace = m_paces[{slave, IsWrite(pdu)}];
    const Duration sinceFirst = began - answered->firstSentBy, sinceLast = began - answered->sentBy;
    const Duration took = sinceLast > pace && sinceFirst <= kSlowest ? sinceFirst : sinceLast;
    pace = std::clamp<Duration>(std::max(took, (pace + took) / 2), std::chrono::milliseconds(1), kSlowest);
    const auto isEarlier = [&](const Request& r) { return r.pdu[0] == slave; };
    const auto end = answered + isOver;
    m_open.erase(std::remove_if(m_open.begin(), end, isEarlier), end);
    return isLatest ? Owner::Latest : Owner::Ours;
}
