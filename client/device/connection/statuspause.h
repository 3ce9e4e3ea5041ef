// For a window that makes several calls to the transmitter while its user waits.
#pragma once
#include "client/device/group/groupconnection.h"
#include "platform/base/fairmutex.h"
#include "platform/base/sync.h"
#include <atomic>

/// While it lives, the worker's reads end after their step, and the status bar's at once: those wait for its end.
class PauseOfStatus {
public:
    PauseOfStatus();
    PauseOfStatus(const PauseOfStatus&) = delete;
    ~PauseOfStatus();
    static bool IsUnderWay();
    static void AwaitEnd();

private:
    const CSingleLock<CFairMutex> m_lock;
};

/// While it lives, the status bar looks for alarms alone, and not at the transmitter's options: for a read that takes
/// minutes on a late line.
class AlarmsOnly {
public:
    AlarmsOnly() { ++s_count; }
    AlarmsOnly(const AlarmsOnly&) = delete;
    ~AlarmsOnly() { --s_count; }
    static bool IsWanted() { return s_count; }

private:
    static inline std::atomic<int> s_count = 0;
};

/// Makes a guard that lives until the window's thread is through with what it is doing, and looks at its messages.
template <class Guard>
void HoldUntilIdle() {
    struct Held : Cargo, Guard {};
    constexpr UINT kNoMessage = 0;  // only its cargo counts
    PostMessage(CurrentConnection().mainFrame, kNoMessage, 0, 0, std::make_unique<Held>());
}
