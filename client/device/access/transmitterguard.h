// Knows who the connected transmitter is. After a loss of communication no value and no write passes until it has
// told its identity again; if that is another one, none ever does.
#pragma once
#include "client/device/delivery/requestqueue.h"
#include "platform/base/text.h"
#include <chrono>
#include <functional>
#include <optional>
#include <span>

struct LoanField;

/// One for each connection. A group keeps the one that it began with.
class TransmitterGuard {
public:
    enum Verdict { Same, NoAnswer, Busy, Another };

    /// Begins to guard. `told` answers what the transmitter has just told of an item; where that's empty, the item is
    /// not compared.
    void Remember(const std::function<VARIANT(const CString& itemId)>& told);
    bool IsIdentified() const { return !m_facts.empty(); }        ///< under QorGroupLock
    std::vector<LoanField> GetOwner() const;                      ///< likewise: what no other transmitter tells
    void NoteLoss() { ++m_losses; }                               ///< from any thread, without waiting
    bool HasLoss() const { return m_losses != m_checkedLosses; }  ///< and the transmitter hasn't been recognised since
    unsigned CountLosses() const { return m_losses; }
    /// These ask the transmitter when there is a doubt, and note it when that is silent.
    Verdict Check();
    Verdict CheckBeforeWrite();
    Verdict CheckInPassing();  ///< nobody waits for it, so it asks sooner
    /// Asks before a check falls due, so that none does at a click; in a silence the status bar's reads do. While the
    /// user is asked about a write, every kAheadMs: after his answer the write needn't wait for a check, nor go into a
    /// silence, where it would be repeated until the next transmitter is on the line.
    void CheckAhead();
    void NoteQuestion(bool stands) { m_isQuestionOpen = stands; }
    bool IsSilent() const { return m_isSilent; }  ///< each screen looks for itself
    void NoteSilence();  ///< from any thread, without waiting; the status bar and logs are told
    static constexpr unsigned kAheadMs = 250;
    void Screen(ServerData&);  ///< values that may be another's become failures

    void NoteWrite(const CString& itemId, const VARIANT&);  ///< an own tag or number is no other transmitter
    bool BeginOwnChange();  ///< false: the transmitter isn't there, so no change is ours
    void EndOwnChange();

    /// This thread, a moment ago: the steps that follow fail at once, and don't each wait for the same silence.
    static bool HasAskedInVain();
    static void NoteNewWay();  ///< to the transmitter: it may answer now

    bool IsExchanged() const { return m_isExchanged; }
    void NoteLeft(const CString& sentence);
    std::vector<CString> GetLeft() const;

    static void AdvanceClock(std::chrono::milliseconds by);  ///< for tests: a transmitter is trusted for a while

private:
    using Clock = std::chrono::steady_clock;
    static Clock::time_point Now();
    struct Fact {
        CString itemId, value;
        std::vector<CString> written = {};  ///< by us since, confirmed or not
    };
    using Answers = std::vector<std::optional<CString>>;
    bool HasDoubt(Clock::duration modbusTrust) const;
    Clock::duration TrustInPassing() const;
    Verdict AskAfter(Clock::duration modbusTrust);
    Verdict Ask();
    Verdict Trust(Clock::time_point since);  ///< it is the same
    static Answers ReadFacts(std::span<const Fact>, bool& isSilent, bool& isBusy);
    /// The device ID, which no other transmitter has; where there is none, all. Enough while nothing was lost.
    std::span<const Fact> FactsAtAGlance() const;
    Verdict Compare(const Answers&);

    std::atomic<unsigned> m_losses = 0, m_checkedLosses = 0;
    std::atomic<Clock::time_point> m_checked = Clock::time_point::max();
    std::atomic<Clock::duration> m_answerTime = Clock::duration();
    std::atomic<bool> m_isExchanged = false, m_isQuestionOpen = false, m_isSilent = false, m_hasWithheld = false;

    // Under QorGroupLock
    std::vector<Fact> m_facts;  // the type first
    bool m_adoptsNext = false;
    int m_ownChanges = 0;
    std::vector<CString> m_left;
};

constexpr bool IsLoss(WORD quality) { return (quality & ~3) == OPC_QUALITY_COMM_FAILURE; }

std::shared_ptr<TransmitterGuard> CurrentGuard();
void RenewGuard();  ///< when a connection has ended
