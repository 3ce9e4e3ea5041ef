#include "platform/opc/scheduler.h"
#include <system_error>
#include <thread>

bool COPCWorkScheduler::Schedule(std::function<void()> job) {
    try {
        std::thread(std::move(job)).detach();
        return true;
    } catch (const std::system_error&) {
        return false;
    }
}
