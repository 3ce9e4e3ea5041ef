// Runs a job on a thread of its own, at once. The program's end waits for it.
#pragma once
#include <functional>

struct COPCWorkScheduler {
    static bool Schedule(std::function<void()> job);  ///< false: no thread could be had, the job doesn't run
};
