// Runs the transactions of one transmitter one after the other, and leaves it alone while it keeps failing.
#pragma once
#include "platform/base/types.h"
#include "server/core/fairlock.h"
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <stop_token>

class CDeviceState {
public:
    using Clock = std::chrono::steady_clock;

    /// That many failures in a row suspend it for a while, or until something is heard of it; with a period of 0
    /// nothing does.
    CDeviceState(LONG timeoutsToSuspend, DWORD suspendPeriod, Clock::time_point (*now)() = Clock::now)
        : m_timeoutsToSuspend(timeoutsToSuspend), m_suspendPeriod(suspendPeriod), m_now(now) {}

    void Lock() { m_transaction.Lock(); }  ///< before the port's lock, for a whole transaction
    void Unlock();

    /// Around the transactions of one operation, which are locked one by one. One that gives way lets the others' pass:
    /// before each of its own it waits until none is under way, or some that needed the line have ended.
    class Operation {
    public:
        Operation(CDeviceState&, const std::stop_token& givesWay);
        Operation(const Operation&) = delete;
        ~Operation();
        void GiveWay();

    private:
        CDeviceState& m_state;
        const std::stop_token m_givesWay;
        const bool m_mayGiveWay;
        unsigned m_transactions = 0;  ///< when it began
        Clock::duration m_waited{};
    };
    static constexpr unsigned kMostPassing = 3;                ///< before each transaction
    static constexpr std::chrono::milliseconds kNextStep{50};  ///< a client that reads step by step is back by then
    static constexpr std::chrono::seconds kMostWaiting{30};    ///< in a whole operation

    bool IsAvailable();  ///< also ends a suspension whose time is over
    void ReportResult(bool failed);
    /// After a change that the device may answer to. If it doesn't, it is left alone again after one failure.
    void Resume();

private:
    const LONG m_timeoutsToSuspend;
    const std::chrono::milliseconds m_suspendPeriod;
    Clock::time_point (*const m_now)();
    CFairLock m_transaction;
    std::mutex m_guard;  ///< all below
    std::condition_variable_any m_passed;
    int m_underWay = 0;                      ///< operations that give no way
    unsigned m_ended = 0, m_hadTheLine = 0;  ///< so many of them so far
    unsigned m_transactions = 0;             ///< of all
    bool m_suspended = false;
    LONG m_failures = 0;
    Clock::time_point m_resume;
};
