#include "server/hart/master.h"

namespace {
constexpr DWORD kTraffic = 915, kReply = 305, kHold = 20;
using enum StateIndex;
}  // namespace

void CTimer::Start(DWORD ms) {
    m_interval = ms;
    m_deadline = m_now() + std::chrono::milliseconds(ms);
    m_running = true;
}

DWORD CTimer::GetRemaining() const {
    if (!m_running) return INFINITE;
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(m_deadline - m_now()).count();
    return left > 0 ? DWORD(left) : 0;
}

namespace {
struct CIdleState final : CHartMasterState {
    using CHartMasterState::CHartMasterState;
    StateIndex Enter() override {
        m.OtherMasterSeen = false;
        m.timer.Stop();
        return Stay;
    }
};

/// A request is pending; others may be using the line.
struct CWatchingState final : CHartMasterState {
    using CHartMasterState::CHartMasterState;
    StateIndex Enter() override { return m.link.GetPendingRequest() ? Stay : Idle; }
    StateIndex OnTimeout() override {
        if (m.BurstCounter > 0) --m.BurstCounter;
        return m.BurstCounter == 0 ? Enabled : Wait(m.RT1());
    }
    StateIndex OnRequestFrame() override { return Wait(m.RT1()); }
    StateIndex OnPreambleDetected() override { return Wait(kTraffic); }
    StateIndex OnFrameError() override { return Wait(kTraffic); }
    StateIndex OnBurstFrame(const HartFrameRecord& frame) override {
        m.BurstCounter = 4;
        m.OtherMasterSeen = true;
        return IsOurs(frame) ? Wait(m.RT1()) : TakeTurn();
    }
    StateIndex OnFrameReceived(const HartFrameRecord& frame) override {
        if (!IsOurs(frame) && m.BurstCounter == 0) {
            if (m.OtherMasterSeen) return TakeTurn();
            m.OtherMasterSeen = true;
        }
        return Wait(m.RT1());
    }

private:
    bool IsOurs(const HartFrameRecord& frame) const { return frame.FromPrimary() == m.primary; }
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
        return !m.link.IsInputWaiting() && m.link.Transmit() ? Wait(kReply, Using) : Wait(kTraffic, Watching);
    }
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
        return goesOn ? Wait(kTraffic) : Wait(m.ByMaster(1, 75), Watching);
    }
    StateIndex OnRequestFrame() override { return Wait(m.RT1(), Watching); }
    StateIndex OnPreambleDetected() override { return Wait(kTraffic); }
    StateIndex OnFrameError() override { return Wait(kTraffic, Watching); }
    StateIndex OnBurstFrame(const HartFrameRecord&) override { return Wait(m.RT1(), Watching); }
    StateIndex OnFrameReceived(const HartFrameRecord& frame) override {
        if (!m.link.MatchResponse(frame)) return Wait(kReply);
        return Wait(m.BurstCounter > 0 ? m.ByMaster(295, 370) : 65, Watching);
    }
};
}  // namespace

CHartMasterStateMachine::CHartMasterStateMachine(IHartLink& link, CTimer& timer)
    : m_context{link, timer},
      m_states{std::make_unique<CIdleState>(m_context), std::make_unique<CWatchingState>(m_context),
               std::make_unique<CEnabledState>(m_context), std::make_unique<CUsingState>(m_context)} {}

void CHartMasterStateMachine::Start() {
    m_context.primary = m_context.link.GetPendingRequest()->FromPrimary();
    m_context.timer.Start(m_context.RT1());
    SwitchState(Watching);
}

void CHartMasterStateMachine::SwitchState(StateIndex next) {
    while (next != Stay && next != m_current) {
        m_current = next;
        next = State().Enter();
    }
}

void CHartMasterStateMachine::DispatchFrame(const HartFrameRecord& frame) {
    if (frame.address[0] & kBurstMode) m_context.BurstCounter = 4;
    if (frame.GetType() == HartFrameRecord::Reply)
        SwitchState(State().OnFrameReceived(frame));
    else if (frame.GetType() == HartFrameRecord::Burst)
        SwitchState(State().OnBurstFrame(frame));
    else if (frame.GetType() == HartFrameRecord::Request)
        SwitchState(State().OnRequestFrame());
}
