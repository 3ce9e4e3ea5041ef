#include "platform/opc/scheduler.h"
#include "platform/com/threads.h"
#include <system_error>

bool COPCWorkScheduler::Schedule(std::function<void()> job) {
    try {
        com::Spawn(std::move(job));
        return true;
    } catch (const std::system_error&) {
        return false;
    }
}
