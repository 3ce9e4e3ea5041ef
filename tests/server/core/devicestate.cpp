/*
 * Tests when a device counts as unavailable after failures, and how a read on one thread gives way
 * to a client on another. The states whose time matters get a clock that moves through Pass, so
 * suspensions of days take no time. The last test waits 20 ms of real time to see that the scan is
 * still blocked.
 */
#include "server/core/devicestate.h"
#include <atomic>
#include <future>
#include <gtest/gtest.h>
#include <optional>

using namespace std::chrono_literals;

namespace {
// Atomic, because the scan's thread may read it while the test moves it.
std::atomic<CDeviceState::Clock::time_point> g_now{};
void Pass(CDeviceState::Clock::duration time) { g_now = g_now.load() + time; }
void Fail(CDeviceState& state, int times) {
    while (times--) state.ReportResult(true);
}
}  // namespace

TEST(DeviceState, FailuresInARowSuspendForAWhile) {
    CDeviceState state(3, 60000, [] { return g_now.load(); });
    Fail(state, 2);
    state.ReportResult(false);
    Fail(state, 2);
    EXPECT_TRUE(state.IsAvailable());
    Fail(state, 1);
    EXPECT_FALSE(state.IsAvailable());
    Pass(59999ms);
    EXPECT_FALSE(state.IsAvailable());
    Pass(1ms);
    EXPECT_TRUE(state.IsAvailable());
    Fail(state, 2);  // counts from 0 again
    EXPECT_TRUE(state.IsAvailable());
    Fail(state, 1);
    state.ReportResult(false);
    EXPECT_TRUE(state.IsAvailable()) << "it has answered";
}

TEST(DeviceState, ASuspensionThatIsLiftedReturnsWithOneFailure) {
    CDeviceState state(3, 60000, [] { return g_now.load(); });
    // Resume leaves the count just below the limit: 3 failures suspend at first, then 1 is enough.
    for (const int failures : {3, 1}) {
        Fail(state, failures);
        EXPECT_FALSE(state.IsAvailable());
        state.Resume();
        EXPECT_TRUE(state.IsAvailable());
    }
    state.ReportResult(false);
    Fail(state, 2);
    EXPECT_TRUE(state.IsAvailable()) << "it has answered";
}

TEST(DeviceState, ExtremeSettings) {
    // 0xFFFFFFFF ms are about 49.7 days, so 49 days are too few and 50 enough.
    CDeviceState never(3, 0), longest(0, 0xFFFFFFFF, [] { return g_now.load(); });
    Fail(never, 10);
    EXPECT_TRUE(never.IsAvailable());
    Fail(longest, 1);
    Pass(24h * 49);
    EXPECT_FALSE(longest.IsAvailable());
    Pass(24h);
    EXPECT_TRUE(longest.IsAvailable());
}

TEST(DeviceState, AReadThatGivesWayLetsAClientPassUntilItIsAwaitedButNotForEver) {
    CDeviceState state(3, 60000, [] { return g_now.load(); });
    std::stop_source givesWay;
    std::optional<CDeviceState::Operation> client;
    std::future<void> scan;
    const auto begin = [&] {
        client.emplace(state, std::stop_token());
        scan = std::async(std::launch::async, [&] { CDeviceState::Operation(state, givesWay.get_token()).GiveWay(); });
        EXPECT_EQ(scan.wait_for(20ms), std::future_status::timeout);
    };
    const auto transact = [&] { const CSingleLock one(state); };

    begin();
    client.reset();
    scan.get();

    begin();
    transact();
    // The client is still there, but once kMostWaiting is over, a further transaction doesn't hold
    // the scan back.
    Pass(CDeviceState::kMostWaiting);
    transact();
    scan.get();

    begin();
    for (const bool needsLine : {false, true}) {
        // Checked again before the second round: operations that pass without using the line don't
        // count towards the limit.
        EXPECT_EQ(scan.wait_for(20ms), std::future_status::timeout);
        for (unsigned i = 0; i < CDeviceState::kMostPassing; ++i) {
            const CDeviceState::Operation passing(state, std::stop_token());
            if (needsLine) transact();
        }
    }
    scan.get();

    begin();
    givesWay.request_stop();
    scan.get();
}
