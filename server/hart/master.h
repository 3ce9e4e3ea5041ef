// When a HART master may send on a line that it shares, and how long it waits for the reply.
#pragma once
#include "server/hart/frame.h"
#include <array>
#include <chrono>
#include <memory>

class CTimer {
public:
    using Clock = std::chrono::steady_clock;
    explicit CTimer(Clock::time_point (*now)() = Clock::now) : m_now(now) {}
    void Start(DWORD ms);
    void Restart() { Start(m_interval); }
    void Stop() { m_running = false; }
    bool IsExpired() const { return m_running && m_now() >= m_deadline; }
    DWORD GetRemaining() const;  ///< ms; INFINITE when it is stopped

private:
    Clock::time_point (*m_now)();
    Clock::time_point m_deadline;
    DWORD m_interval = 0;
    bool m_running = false;
};

/// What the master sees of its port.
class IHartLink {
public:
    virtual ~IHartLink() = default;
    virtual const HartFrameRecord* GetPendingRequest() const = 0;  ///< null when nothing waits to be sent
    virtual bool Transmit() = 0;  ///< the pending request, which then is no longer pending
    virtual bool IsInputWaiting() = 0;
    virtual bool IsLongReplyExpected() const = 0;
    virtual bool MatchResponse(const HartFrameRecord&) = 0;  ///< false: the reply is still to come
};

enum class StateIndex : BYTE { Idle, Watching, Enabled, Using, Stay = 255 };

struct HartMasterContext {
    IHartLink& link;
    CTimer& timer;
    int BurstCounter = 0;          ///< silent periods to wait while devices send by themselves
    bool OtherMasterSeen = false;  ///< it may still be there
    bool primary = true;

    DWORD ByMaster(DWORD ifPrimary, DWORD ifSecondary) const { return primary ? ifPrimary : ifSecondary; }
    DWORD RT1() const { return ByMaster(305, 380); }
    bool IsOurs(const HartFrameRecord& frame) const { return frame.FromPrimary() == primary; }
};

/// Each event answers the state to go to.
class CHartMasterState {
public:
    explicit CHartMasterState(HartMasterContext& context) : m(context) {}
    virtual ~CHartMasterState() = default;
    virtual StateIndex Enter() { return StateIndex::Stay; }
    virtual StateIndex OnTimeout() { return StateIndex::Stay; }
    virtual StateIndex OnRequestFrame() { return StateIndex::Stay; }  ///< another master's
    virtual StateIndex OnPreambleDetected() { return StateIndex::Stay; }
    virtual StateIndex OnFrameError() { return StateIndex::Stay; }
    virtual StateIndex OnBurstFrame(const HartFrameRecord&) { return StateIndex::Stay; }
    virtual StateIndex OnFrameReceived(const HartFrameRecord&) { return StateIndex::Stay; }  ///< a reply

protected:
    StateIndex Wait(DWORD ms, StateIndex next = StateIndex::Stay) {
        m.timer.Start(ms);
        return next;
    }
    HartMasterContext& m;
};

/// Not safe for threads: the port calls it under its own lock.
class CHartMasterStateMachine {
public:
    CHartMasterStateMachine(IHartLink& link, CTimer& timer);

    bool IsIdle() const { return m_current == StateIndex::Idle; }
    StateIndex GetState() const { return m_current; }
    void Start();                                                    ///< a request is pending and the master idle
    void ForgetOtherMaster() { m_context.OtherMasterSeen = false; }  ///< it may be another line

    void OnTimeout() { SwitchState(State().OnTimeout()); }
    void OnPreambleDetected() { SwitchState(State().OnPreambleDetected()); }
    void OnFrameError() { SwitchState(State().OnFrameError()); }
    void DispatchFrame(const HartFrameRecord&);

private:
    CHartMasterState& State() { return *m_states[std::size_t(m_current)]; }
    void SwitchState(StateIndex);
    HartMasterContext m_context;
    const std::array<std::unique_ptr<CHartMasterState>, 4> m_states;
    StateIndex m_current = StateIndex::Idle;
};
