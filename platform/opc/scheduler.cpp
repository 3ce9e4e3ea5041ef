#include "platform/opc/scheduler.h"
#include "platform/com/threads.h"

bool COPCWorkScheduler::Schedule(std::function<void()> job) { return com::Spawn(std::move(job)); }
