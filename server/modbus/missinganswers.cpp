#include "server/modbus/missinganswers.h"
#include <algorithm>

namespace {
constexpr int kOverdue = 5;  // so many times the slave's longest answer time

/// 0 for a function that is never asked for.
unsigned Bit(const AnswerKind& kind) { return kind.function < 32 ? 1u << kind.function : 0; }
}  // namespace

void CMissingAnswers::OnAnswer(const AnswerKind& kind, Time now) {
    Tally& tally = m_tallies[kind];
    ++tally.answers;
    m_hasSurplus |= tally.missing == 0;
    tally.missing = std::max(0, tally.missing - 1);
    if (tally.missing >= tally.givenUp) return;
    tally.givenUp = tally.missing;  // such a one does come, so the next may take as long again
    if (tally.missing > 0) tally.overdueUntil = now + tally.patience;
}

void CMissingAnswers::EndExchange(const AnswerKind& kind, int missing, Time sentBy, Duration late) {
    Tally& tally = m_tallies[kind];
    tally.givenUp = tally.missing;
    if (missing == 0) return;
    Owed& owed = m_owed[kind.slave];
    owed.functions |= Bit(kind);
    owed.answers += missing;
    owed.until = std::max(owed.until, sentBy + late);
    if (late == Duration()) return;
    tally.patience = kOverdue * late;
    tally.overdueUntil = std::max(tally.overdueUntil, sentBy + tally.patience);
}

void CMissingAnswers::OnLineOpened() {
    m_hasSurplus = false;
    for (auto& [slave, owed] : m_owed) owed.until = {};
}

bool CMissingAnswers::IsOwed(const AnswerKind& kind) { return m_owed[kind.slave].functions & Bit(kind); }
void CMissingAnswers::TakeOff(BYTE slave) { m_owed[slave].answers = std::max(0, m_owed[slave].answers - 1); }
void CMissingAnswers::Expect(const AnswerKind& kind) { m_owed[kind.slave].functions |= Bit(kind); }
void CMissingAnswers::Settle(BYTE slave) { m_owed.erase(slave); }

void CMissingAnswers::EndProbe(const AnswerKind& probe, const Owed& before, bool answered) {
    Owed& owed = m_owed[probe.slave];
    owed.functions |= answered ? before.functions & Bit(probe) : before.functions;
    if (owed.functions) owed.answers += std::max(before.answers, int(!answered));
}

int CMissingAnswers::CountOverdue(const AnswerKind& kind, Time now) {
    Tally& tally = m_tallies[kind];
    if (now >= tally.overdueUntil) tally.missing = tally.givenUp = 0;
    if (tally.missing > 0) tally.doubtUntil = tally.overdueUntil;
    return now < tally.doubtUntil ? std::max(1, tally.missing) : 0;
}
