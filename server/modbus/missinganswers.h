// Answers that are missing and may yet come, when another request's is due. They go through two states:
//
//   owed      as long as the slave may need. The next request that such an answer could be taken for waits for it, or
//             for the answer to a probe: slaves answer in order.
//   overdue   five times as long. A gateway may hand it on even after later ones, so what is read has to prove steady.
//
// No port, clock or thread inside.
#pragma once
#include "server/modbus/frame.h"
#include <chrono>
#include <map>
#include <utility>

/// Answers that can be taken for each other, from the first two bytes of a request or an answer.
struct AnswerKind {
    BYTE slave, function;
    explicit AnswerKind(const Bytes& pdu)
        : slave(pdu[0]), function(pdu.size() > 1 ? BYTE(pdu[1] & ~kExceptionBit) : BYTE(0)) {}
    auto operator<=>(const AnswerKind&) const = default;
};

class CMissingAnswers {
public:
    using Time = std::chrono::steady_clock::time_point;
    using Duration = std::chrono::steady_clock::duration;

    void OnSent(const AnswerKind& kind) { ++m_tallies[kind].missing; }
    void OnAnswer(const AnswerKind&, Time now);  ///< whichever request it belongs to
    /// So many answers of the kind weren't waited for any longer. The slave needs `late` at most; 0 when they can't
    /// come any more.
    void EndExchange(const AnswerKind&, int missing, Time sentBy, Duration late);
    void OnLineOpened();                              ///< nothing is worth waiting for
    bool HasSurplus() const { return m_hasSurplus; }  ///< more answers have come than were asked for

    // ---- owed
    bool IsOwed(const AnswerKind&);
    int CountOwed(BYTE slave) { return m_owed[slave].answers; }
    Time GetOwedUntil(BYTE slave) { return m_owed[slave].until; }
    void TakeOff(BYTE slave);        ///< one of those has come
    void Expect(const AnswerKind&);  ///< an answer of the kind may come without being counted
    void Settle(BYTE slave);         ///< none is owed any longer

    /// What is owed when a probe goes out. With its answer all but those of its own kind are over.
    struct Owed {
        unsigned functions = 0;  ///< a bit for each function code
        int answers = 0;
        Time until{};
        RegisterClass lastProbe = RegisterClass::InputRegister;
    };
    Owed BeginProbe(BYTE slave, RegisterClass table) { return std::exchange(m_owed[slave], {.lastProbe = table}); }
    RegisterClass GetLastProbe(BYTE slave) { return m_owed[slave].lastProbe; }
    void EndProbe(const AnswerKind& probe, const Owed& before, bool answered);

    // ---- overdue
    /// How many answers of the kind a gateway may still hand on; at least 1 while there is any doubt.
    int CountOverdue(const AnswerKind&, Time now);
    int CountAnswers(const AnswerKind& kind) { return m_tallies[kind].answers; }  ///< that have come so far

private:
    struct Tally {
        int answers = 0;
        int missing = 0;      ///< each answer that comes takes one off, whosever it was
        int givenUp = 0;      ///< so many were missing after the last exchange
        Duration patience{};  ///< how long one that was given up may still take
        Time overdueUntil;
        Time doubtUntil;  ///< once one is overtaken only time helps: a doubled answer upsets the count
    };
    std::map<BYTE, Owed> m_owed;  ///< by slave
    std::map<AnswerKind, Tally> m_tallies;
    bool m_hasSurplus = false;
};
