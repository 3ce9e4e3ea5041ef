#include "platform/com/threads.h"
#include "platform/base/sync.h"
#include <mutex>
#include <system_error>
#include <thread>

namespace com {
namespace {
struct Count {
    std::mutex lock;
    int running = 0;
    CEvent none{true};
};
Count& All() {  // never destroyed: a thread may outlast the wait
    static auto* all = new Count;
    return *all;
}
void Change(int by) {
    std::lock_guard lock(All().lock);
    if ((All().running += by) == 0)
        All().none.SetEvent();
    else
        All().none.ResetEvent();
}
}  // namespace

bool Spawn(std::function<void()> f) {
    Change(+1);
    try {
        std::thread([f = std::move(f)]() mutable {
            f();
            f = nullptr;  // what it held ends before the thread counts as ended
            Change(-1);
        }).detach();
        return true;
    } catch (const std::system_error&) {
        Change(-1);
        return false;
    }
}
bool WaitForThreads(DWORD ms) {
    {
        std::lock_guard lock(All().lock);
        if (!All().running) return true;
    }
    return All().none.Lock(ms);
}
}  // namespace com
