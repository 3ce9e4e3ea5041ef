// Which request an answer belongs to. A reply to a read doesn't say which registers it holds, and a confirmation hardly
// says which values: all there is to go by is the function and the length, that a slave answers in order, how long it
// takes, and what has come before. No port, clock or thread inside.
#pragma once
#include "server/modbus/range.h"
#include <algorithm>
#include <array>
#include <chrono>
#include <deque>
#include <map>
#include <optional>
#include <set>

constexpr std::chrono::milliseconds kAdapterDelay{20};  // USB adapters hand on what they have every 16 ms

/// What has come from the line.
struct HeardFrame {
    Bytes bytes;
    Bytes pdu = {};        ///< as far as it could be decoded
    bool isSound = false;  ///< whole, and its check sum is right
    Bytes foreign = {};    ///< what it says in the other framing, if it is sound there
    std::chrono::steady_clock::time_point began = {};
};

class CModbusLedger {
public:
    using Time = std::chrono::steady_clock::time_point;
    using Duration = std::chrono::steady_clock::duration;

    void OnLineOpened();  ///< it may be another adapter, and nothing is worth waiting for

    // ---- ledger.cpp: one exchange, in which a request is sent until it is answered
    enum class Owner {
        Latest,   ///< the request that was sent last
        Earlier,  ///< or another slave: the right one may follow
        Unclear,  ///< it began before the request can have left, or may be another master's
        Damaged,  ///< the latest request's, but nobody knows what it said
    };
    void Begin(const CBusgateRangeQuery&);
    void Enter(Time sentBy);           ///< the request goes out, and has left the line by then
    bool TakeEcho(const HeardFrame&);  ///< false: it is none of ours
    Owner Take(const HeardFrame&, Time now);
    void End(Duration late, bool isGivenUp);  ///< answers take `late` at most; given up: nobody waits for this one

    const Bytes& GetSent() const { return m_latest.query.Frame(); }  ///< the latest request
    bool IsEchoDue() const { return m_line.echoesDue > 0; }
    bool IsHeard() const { return m_latest.isHeard; }      ///< the slave has said something
    bool IsRepeated() const { return m_latest.sent > 1; }  ///< the request went out more than once
    /// Answers may have changed places, or one has come too many: only a silence helps.
    bool NeedsSilence() const {
        return m_line.isBehind || m_latest.surplusAt || m_latest.isDisturbed || DoublesAnswers();
    }
    /// The answer that was taken may have been another's; the right one comes until then.
    Time GetRightAnswerTime();
    Duration GetLongestAnswerTime(BYTE slave) { return m_paces[slave].longest; }

    // ---- othermaster.cpp: a Modbus line has one master, but another may ask on it all the same
    bool IsDisturbed() const { return m_latest.isDisturbed; }  ///< the latest request's answer may be lost in it
    bool IsShared(Time now) const { return now < m_line.sharedUntil; }  ///< one was heard a moment ago
    /// One request may have been a damaged answer, two aren't.
    bool IsSurelyShared(Time now) const { return now < m_line.surelySharedUntil; }
    Time GetSurelySharedUntil() const { return m_line.surelySharedUntil; }
    /// Its answer may come until then.
    Time GetOthersAnswerTime(Duration late);

    // ---- missinganswers.cpp: answers that may yet come, when another request's is due
    /// The slave is still busy with a read that was given up, and would answer the next request late.
    std::optional<Time> FindGivenUpRead();
    void TakeGivenUp(const HeardFrame&, Time now);  ///< its answer; an empty frame when it didn't come

    /// Until when an answer is worth waiting for that could be taken for the request's.
    std::optional<Time> FindRival(const CBusgateRangeQuery&);
    /// One that came while no request was out. False: it may be an earlier one once more.
    bool TakeLate(const HeardFrame&, Time now, bool isAwaited);
    /// Slaves answer in order: with the answer to another function the earlier ones are over.
    bool NeedsProbe(const CBusgateRangeQuery&);
    CBusgateRangeQuery BeginProbe(const CBusgateRangeQuery&);  ///< that other request; it only reads
    void EndProbe();                                           ///< after its exchange

    // ---- doubts.cpp: whether the answer that was taken may be another's all the same
    enum class Doubt {
        None,
        AskAgain,  ///< what is read has to prove steady
        ReadBack,  ///< the confirmation may be an earlier one once more
        Probe,     ///< if it was another's, the true one comes before a probe's
    };
    void BeginRound(const CBusgateRangeQuery&, int attempts, Time now);  ///< before the request's first exchange
    Doubt FindDoubt();                                                   ///< after each
    bool HasRivalCome();                                                 ///< after the probe

private:
    /// Answers that can be taken for each other.
    struct Kind {
        BYTE slave = 0, function = 0;
        static Kind Of(const Bytes& pdu);
        auto operator<=>(const Kind&) const = default;
    };
    struct Exchange {
        CBusgateRangeQuery query{CBusgateRangeData()};
        int sent = 0;
        Time firstSentBy, sentBy;
        Time began, came;       ///< the last frame
        Bytes answer;           ///< empty without a sound one
        int surplusAt = 0;      ///< what `sent` was when an unclear frame came; 0: none has
        int damaged = 0;        ///< answers that came, but with a wrong check sum
        bool isEchoed = false;  ///< since the last request
        bool isHeard = false;
        bool isGivenUp = false;
        bool isDisturbed = false;  ///< more was heard since the last request than can be told apart from its answer

        BYTE Slave() const { return query.Pdu().empty() ? BYTE(0) : query.Pdu()[0]; }  ///< 0 before the first
        bool HasValues() const { return !answer.empty() && !(answer[1] & kExceptionBit); }
        bool IsOfSame(const Exchange& other) const;  ///< the same registers, if the answers are as long
        bool Overlaps(const Exchange& other) const;  ///< they share a register
    };
    /// Answers of one kind that haven't come. First they are owed: the slave may be about to give them, and the next
    /// request that they could be taken for waits. Then they are overdue: a gateway may hand one on even after later
    /// ones.
    struct Missing {
        int owed = 0;
        Time owedSince, owedUntil;

        int count = 0;        ///< each answer that comes takes one off, whosever it was
        int givenUp = 0;      ///< so many were missing after the last exchange
        Duration patience{};  ///< how long one that was given up may still take
        Time overdueUntil;
        Time doubtUntil;  ///< once one is overtaken only time helps: a doubled answer upsets the count

        int come = 0;  ///< answers that did
        void TakeOff() { owed = std::max(0, owed - 1); }
    };
    struct Pace {
        Duration longest{}, shortest{};
    };

    bool Note(const HeardFrame&, Time now);
    bool TakeOthers(const HeardFrame&, Time now);
    bool IsTooEarly(Time began);
    static std::array<BYTE, 4> Place(const CBusgateRangeQuery& write);
    void LearnPace();

    Missing& MissingOf(const Bytes& pdu) { return m_missing[Kind::Of(pdu)]; }
    void CountMissing(int missing, Duration late);
    void KeepMissing();
    bool IsLossy(Duration patience) const;
    bool LastWouldAnswer(const CBusgateRangeQuery&) const;

    bool DoublesAnswers() const { return m_latest.sentBy < m_line.doublesUntil; }
    void ExpectCopies(Duration delay, Time now);
    bool IsSteady();
    bool MayBeCopy();
    bool IsAsBefore() const;
    bool MayLag() const;
    void Remember();

    Exchange m_latest;
    std::map<BYTE, Pace> m_paces;  ///< how long each slave takes to answer
    std::map<Kind, Missing> m_missing;

    struct Line {                                                   // what is known of it since it was opened
        enum class Echo { Unknown, No, Yes } echo = Echo::Unknown;  ///< the adapter hands back what it sends
        int echoesDue = 0;
        enum class Wire { Unknown, No, Yes } wire = Wire::Unknown;  ///< characters take their time
        int timelyAnswers = 0;                                      ///< that began after their request had left
        std::set<std::array<BYTE, 4>> written;  ///< slave, function and first register of all writes
        Bytes lastReply;                        ///< the last sound one, whoever's
        bool isDoubled = false;                 ///< it equals the one before it
        Duration copyDelay{};                   ///< so long after an answer it has come once more
        Time doublesUntil;                      ///< till then others may, too
        bool isBehind = false;                  ///< the latest request may have got the answer to the one before it
        bool hasSurplus = false;                ///< more answers have come than were asked for
        bool isNoisy = false;                   ///< answers have come damaged
        bool isLate = false;                    ///< and some after their time, as from a gateway
        std::optional<Time> losesSince;         ///< the first answer that didn't come
        std::deque<Exchange> exchanges;         ///< the last ones, oldest first
        Time sharedUntil, surelySharedUntil, othersAskedAt;  ///< of another master
        Bytes othersRequest;                                 ///< that hasn't been answered
    } m_line;

    struct Round {
        Kind kind;
        bool isDoubtful = false;  ///< an overdue answer may come
        int others = 0;           ///< so many more answers must be alike
        bool isMoving = false;    ///< no two answers were alike
        int owed = 0;             ///< at the beginning
        int expected = 0;         ///< answers that will have come, unless there is one too many
        Duration copyDelay{};     ///< if the first answer was the one before it once more
        std::vector<Bytes> seen;
    } m_round;
};
