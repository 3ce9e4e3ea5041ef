/*
 * Runs the master as four states that share one timer and one context. A handler sets the timer
 * and returns the next state; SwitchState then calls that state's Enter, which may pass on at
 * once. A request leads from Idle to Watching, to Enabled when the line is free, and to Using once
 * it is sent. From there it goes back to Idle, or to Watching if another request is pending.
 */
#include "server/hart/master.h"

namespace {
constexpr DWORD kTraffic = 915, kReply = 305, kHold = 20;
constexpr DWORD kOthersTurn = 110;  // 75 in which it begins, and what it takes to hear that
using enum StateIndex;
}  // namespace

void CTimer::Start(DWORD ms) {
    m_interval = ms;
    m_deadline = m_now() + std::chrono::milliseconds(ms);
    m_running = true;
}

DWORD CTimer::GetRemaining() const {
    if (!m_running) return INFINITE;
    // Rounded up, so that 0.3 ms left gives 1 and a wait doesn't end early. Past the deadline the
    // count is negative and would become a huge DWORD, hence the 0.
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(m_deadline - m_now()).count();
    return left > 0 ? DWORD(left) : 0;
}

namespace {
/// Nothing to send. After an exchange the timer runs, and the next request waits for no more than that.
struct CIdleState final : CHartMasterState {
    using CHartMasterState::CHartMasterState;
    StateIndex OnTimeout() override { return Forget(); }
    StateIndex OnPreambleDetected() override { return Forget(); }
    StateIndex OnFrameReceived(const HartFrameRecord&) override { return Wait(m.RT1()); }

private:
    // With the timer stopped, GetRemaining gives INFINITE and Start waits a full RT1 instead of
    // the rest of an old period.
    StateIndex Forget() {
        m.timer.Stop();
        return Stay;
    }
};

/// A request is pending; others may be using the line.
struct CWatchingState final : CHartMasterState {
    using CHartMasterState::CHartMasterState;
    StateIndex Enter() override {
        // The request may have been withdrawn, or Using has come here with nothing more to send.
        if (m.link.GetPendingRequest()) return Stay;
        m.timer.Stop();
        return Idle;
    }
    StateIndex OnTimeout() override {
        // After a burst the counter is 4, so the primary master needs four silent periods of 305
        // ms, 1220 ms in all, before it may send. At 0 the first timeout is enough.
        if (m.BurstCounter > 0) --m.BurstCounter;
        return m.BurstCounter == 0 ? Enabled : Wait(m.RT1());
    }
    StateIndex OnRequestFrame() override { return Wait(m.RT1()); }
    StateIndex OnPreambleDetected() override { return Wait(kTraffic); }
    StateIndex OnFrameError() override { return Wait(kTraffic); }
    StateIndex OnBurstFrame(const HartFrameRecord& frame) override {
        m.BurstCounter = 4;
        // A burst frame's master bit tells whose turn it was: after one marked for the other
        // master, we may send.
        return m.IsOurs(frame) ? Wait(m.RT1()) : TakeTurn();
    }
    StateIndex OnFrameReceived(const HartFrameRecord& frame) override {
        const bool isOurTurn = !m.IsOurs(frame) && m.OtherMasterSeen && m.BurstCounter == 0;
        return isOurTurn ? TakeTurn() : Wait(m.RT1());
    }

private:
    StateIndex TakeTurn() {  // the other master has just had its own
        m.timer.Stop();
        return Enabled;
    }
};

struct CEnabledState final : CHartMasterState {
    using CHartMasterState::CHartMasterState;
    StateIndex Enter() override {
        if (!m.link.GetPendingRequest()) return Wait(kHold);
        m.timer.Stop();
        // Input is checked first, so that nothing is sent into a frame that is arriving. After
        // Transmit the request is no longer pending.
        return !m.link.IsInputWaiting() && m.link.Transmit() ? Wait(kReply, Using) : Wait(kTraffic, Watching);
    }
    // Twice RT1 for either master: 2 x 305 and 2 x 380.
    StateIndex OnTimeout() override { return Wait(m.ByMaster(610, 760), Watching); }
    StateIndex OnRequestFrame() override { return Watching; }
    StateIndex OnPreambleDetected() override { return Wait(kTraffic, Watching); }
    StateIndex OnFrameError() override { return Watching; }
    StateIndex OnBurstFrame(const HartFrameRecord&) override { return Wait(kTraffic); }
    StateIndex OnFrameReceived(const HartFrameRecord&) override { return Watching; }
};

/// The request was sent, the reply may come.
struct CUsingState final : CHartMasterState {
    using CHartMasterState::CHartMasterState;
    StateIndex OnTimeout() override {
        const bool goesOn = m.link.IsInputWaiting() || m.link.IsLongReplyExpected();
        // Watching goes to Idle at once unless a request is pending; if one is, the primary master
        // may try again after 1 ms, the secondary after 75.
        return goesOn ? Wait(kTraffic) : Wait(m.ByMaster(1, 75), Watching);
    }
    StateIndex OnRequestFrame() override { return Wait(m.RT1(), Watching); }
    StateIndex OnPreambleDetected() override { return Wait(kTraffic); }
    StateIndex OnFrameError() override { return Wait(kTraffic, Watching); }
    StateIndex OnBurstFrame(const HartFrameRecord&) override { return Wait(m.RT1(), Watching); }
    StateIndex OnFrameReceived(const HartFrameRecord& frame) override {
        if (!m.link.MatchResponse(frame)) return Wait(kReply);
        // The short wait is only for a line on which neither a burst nor another master has been
        // noticed.
        const DWORD turn = m.BurstCounter > 0 || m.OtherMasterSeen ? m.RT1() : kOthersTurn;
        return Wait(turn, m.link.GetPendingRequest() ? Watching : Idle);  // the one before may have been given up
    }
};
}  // namespace

// The states must stand in the order of StateIndex, which State() uses as the index. They keep a
// reference to m_context, so it has to be declared before them.
CHartMasterStateMachine::CHartMasterStateMachine(IHartLink& link, CTimer& timer)
    : m_context{link, timer},
      m_states{std::make_unique<CIdleState>(m_context), std::make_unique<CWatchingState>(m_context),
               std::make_unique<CEnabledState>(m_context), std::make_unique<CUsingState>(m_context)} {}

void CHartMasterStateMachine::Start() {
    // There must be a pending request: the pointer isn't checked. Its address says which master we
    // are, and so which waits apply.
    m_context.primary = m_context.link.GetPendingRequest()->FromPrimary();
    if (m_context.timer.GetRemaining() == INFINITE) m_context.timer.Start(m_context.RT1());
    SwitchState(Watching);
}

void CHartMasterStateMachine::SwitchState(StateIndex next) {
    // Ends at Stay or at the current state, whose Enter isn't run again.
    while (next != Stay && next != m_current) {
        m_current = next;
        next = State().Enter();
    }
}

void CHartMasterStateMachine::DispatchFrame(const HartFrameRecord& frame) {
    // Set before the handlers run, as they already decide by it.
    if (frame.address[0] & kBurstMode) m_context.BurstCounter = 4;
    if (frame.GetType() == HartFrameRecord::Reply) {
        SwitchState(State().OnFrameReceived(frame));
        // Set only after the handler, so the first reply to another master doesn't yet give us the
        // turn in Watching; the next one can.
        m_context.OtherMasterSeen |= !m_context.IsOurs(frame);
    } else if (frame.GetType() == HartFrameRecord::Burst) {
        SwitchState(State().OnBurstFrame(frame));
    } else if (frame.GetType() == HartFrameRecord::Request) {
        SwitchState(State().OnRequestFrame());
    }
}
