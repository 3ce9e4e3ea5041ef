#include "server/core/devicestate.h"
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {
CDeviceState::Clock::time_point g_now;
void Fail(CDeviceState& state, int times) {
    while (times--) state.ReportResult(true);
}
}  // namespace

TEST(DeviceState, FailuresInARowSuspendForAWhile) {
    CDeviceState state(3, 60000, [] { return g_now; });
    Fail(state, 2);
    state.ReportResult(false);
    Fail(state, 2);
    EXPECT_TRUE(state.IsAvailable());
    Fail(state, 1);
    EXPECT_FALSE(state.IsAvailable());
    g_now += 59999ms;
    EXPECT_FALSE(state.IsAvailable());
    g_now += 1ms;
    EXPECT_TRUE(state.IsAvailable());
    Fail(state, 2);  // counts from 0 again
    EXPECT_TRUE(state.IsAvailable());
    Fail(state, 1);
    state.ReportResult(false);
    EXPECT_TRUE(state.IsAvailable()) << "it has answered";
}

TEST(DeviceState, ExtremeSettings) {
    CDeviceState never(3, 0), longest(0, 0xFFFFFFFF, [] { return g_now; });
    Fail(never, 10);
    EXPECT_TRUE(never.IsAvailable());
    Fail(longest, 1);
    g_now += 24h * 49;
    EXPECT_FALSE(longest.IsAvailable());
    g_now += 24h;
    EXPECT_TRUE(longest.IsAvailable());
}
