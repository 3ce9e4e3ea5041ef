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

StateIndex CIdleState::Enter() {
    m.OtherMasterSeen = false;
    m.timer.Stop();
    return Stay;
}

StateIndex CWatchingState::Enter() { return m.link.GetPendingRequest() ? Stay : Idle; }
StateIndex CWatchingState::OnTimeout() {
    if (m.BurstCounter > 0) --m.BurstCounter;
    if (m.BurstCounter == 0) return Enabled;
    m.timer.Start(m.RT1());
    return Stay;
}
StateIndex CWatchingState::OnRequestFrame() {
    m.timer.Start(m.RT1());
    return Stay;
}
StateIndex CWatchingState::OnPreambleDetected() {
    m.timer.Start(kTraffic);
    return Stay;
}
StateIndex CWatchingState::OnFrameError() { return OnPreambleDetected(); }
StateIndex CWatchingState::OnBurstFrame(const HartFrameRecord& frame) {
    m.BurstCounter = 4;
    m.OtherMasterSeen = true;
    if (frame.FromPrimary() == m.primary) return OnRequestFrame();
    m.timer.Stop();  // the other master's burst: the next turn is ours
    return Enabled;
}
StateIndex CWatchingState::OnFrameReceived(const HartFrameRecord& frame) {
    if (frame.FromPrimary() == m.primary || m.BurstCounter > 0) return OnRequestFrame();
    if (m.OtherMasterSeen) {
        m.timer.Stop();
        return Enabled;
    }
    m.OtherMasterSeen = true;
    return OnRequestFrame();
}

StateIndex CEnabledState::Enter() {
    if (!m.link.GetPendingRequest()) {
        m.timer.Start(kHold);
        return Stay;
    }
    m.timer.Stop();
    if (m.link.IsInputWaiting() || !m.link.Transmit()) {
        m.timer.Start(kTraffic);
        return Watching;
    }
    m.timer.Start(kReply);
    return Using;
}
StateIndex CEnabledState::OnTimeout() {
    m.timer.Start(m.ByMaster(610, 760));
    return Watching;
}
StateIndex CEnabledState::OnRequestFrame() { return Watching; }
StateIndex CEnabledState::OnPreambleDetected() {
    m.timer.Start(kTraffic);
    return Watching;
}
StateIndex CEnabledState::OnFrameError() { return Watching; }
StateIndex CEnabledState::OnBurstFrame(const HartFrameRecord&) {
    m.timer.Start(kTraffic);
    return Stay;
}
StateIndex CEnabledState::OnFrameReceived(const HartFrameRecord&) { return Watching; }

StateIndex CUsingState::OnTimeout() {
    if (m.link.IsInputWaiting() || m.link.IsLongReplyExpected()) return OnPreambleDetected();
    m.timer.Start(m.ByMaster(1, 75));
    return Watching;
}
StateIndex CUsingState::OnRequestFrame() {
    m.timer.Start(m.RT1());
    return Watching;
}
StateIndex CUsingState::OnPreambleDetected() {
    m.timer.Start(kTraffic);
    return Stay;
}
StateIndex CUsingState::OnFrameError() {
    m.timer.Start(kTraffic);
    return Watching;
}
StateIndex CUsingState::OnBurstFrame(const HartFrameRecord&) { return OnRequestFrame(); }
StateIndex CUsingState::OnFrameReceived(const HartFrameRecord& frame) {
    m.timer.Start(m.BurstCounter > 0 ? m.ByMaster(295, 370) : 65);
    m.link.MatchResponse(frame);
    return Watching;
}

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
