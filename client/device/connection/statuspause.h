// For a window that makes several calls to the transmitter while its user waits.
#pragma once
#include "platform/base/fairmutex.h"
#include "platform/base/sync.h"

/// While it lives, the worker's reads end after their step, and the status bar's wait for its end.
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
