#include "server/modbus/ledger.h"

namespace {
constexpr std::chrono::seconds kAsksAgain{30};  // longer than a silent slave is left alone
constexpr std::chrono::milliseconds kUsualAnswer{300};
}  // namespace

/// A request of another master, or the answer to it. Of two answers that are alike nobody knows which it is.
bool CModbusLedger::TakeOthers(const HeardFrame& frame, Time now) {
    const Bytes& pdu = frame.isSound ? frame.pdu : frame.foreign;
    if (IsRequest(pdu)) {
        m_line.othersRequest = pdu;
        m_line.othersAskedAt = now;
        if (IsShared(now)) m_line.surelySharedUntil = now + kAsksAgain;
        m_line.sharedUntil = now + kAsksAgain;
    } else if (CheckReplyAgainstQuery(m_line.othersRequest, pdu) == Mismatch::None) {
        m_line.othersRequest.clear();
        m_latest.isHeard |= pdu[0] == m_latest.Slave();
    } else {
        return false;
    }
    // What confirms a write is no answer to a read.
    if (!m_latest.query.write || pdu[1] > ModbusFunction::ReadInputRegisters) m_latest.isDisturbed = true;
    return true;
}

/// If it was lost, the other master asks again after a second or so, and we must be quicker.
CModbusLedger::Time CModbusLedger::GetOthersAnswerTime(Duration late) {
    if (m_line.othersRequest.empty()) return {};
    const Duration slowest = std::max<Duration>(kUsualAnswer, 4 * GetLongestAnswerTime(m_line.othersRequest[0]));
    return m_line.othersAskedAt + std::min(late, slowest);
}
