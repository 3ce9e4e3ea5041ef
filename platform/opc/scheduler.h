// Runs jobs on threads of the process: at once, however many others are under way.
#pragma once
#include "platform/base/types.h"
#include <functional>

class COPCWorkScheduler {
public:
    /// False when no thread could be had: the job doesn't run. Jobs may wait for one another.
    static bool Schedule(std::function<void()> job);
    /// Waits for all jobs and ends the threads. Call it before `main` returns.
    static void Stop();
};
