/*
 * Pins down the arithmetic of conversions and simulated signals with values worked out by hand.
 * The conversions share a helper that maps device values 4 to 20 onto 0 to 200, with clamp limits
 * of 10 and 150. The signals share one that fixes position, amplitude and period.
 */
#include "platform/opc/conversion.h"
#include "platform/opc/simulation.h"
#include <gtest/gtest.h>

namespace {
COPCConversionBase Conversion(LONG type, LONG clampMode = COPCConversionBase::NoClamp) {
    COPCConversionBase c;
    c.SetConversion(type, clampMode);
    EXPECT_EQ(c.SetRanges({0, 200}, {4, 20}), S_OK);
    EXPECT_EQ(c.SetClampLimits({10, 150}), S_OK);
    return c;
}

TEST(Conversion, ScalesBothWays) {
    const auto linear = Conversion(COPCConversionBase::Linear), root = Conversion(COPCConversionBase::SquareRoot),
               none = Conversion(7);
    // 8 lies a quarter of the way from 4 to 20, which gives 50 of 200; the root of 0.25 is 0.5 and
    // gives 100.
    EXPECT_DOUBLE_EQ(linear.FromDevice(8), 50);
    EXPECT_DOUBLE_EQ(linear.ToDevice(50), 8);
    EXPECT_DOUBLE_EQ(root.FromDevice(8), 100);
    EXPECT_DOUBLE_EQ(root.ToDevice(100), 8);
    EXPECT_DOUBLE_EQ(none.FromDevice(8), 8);
}

TEST(Conversion, ClampsWhatComesFromTheDeviceOnly) {
    const auto units = Conversion(COPCConversionBase::Linear, 1), limits = Conversion(COPCConversionBase::Linear, 2);
    // 24 scales to 250, which mode 1 cuts to 200 and mode 2 to 150.
    EXPECT_DOUBLE_EQ(units.FromDevice(24), 200);
    EXPECT_DOUBLE_EQ(limits.FromDevice(24), 150);
    EXPECT_DOUBLE_EQ(limits.FromDevice(4), 10);
    EXPECT_DOUBLE_EQ(limits.ToDevice(250), 24);
}

TEST(Conversion, RefusesRangesWithoutWidth) {
    COPCConversionBase c;
    EXPECT_EQ(c.SetRanges({1, 1}, {4, 20}), E_INVALIDARG);
    EXPECT_EQ(c.SetRanges({0, 1}, {4, 4}), E_INVALIDARG);
    EXPECT_EQ(c.SetClampLimits({0, 0}), E_INVALIDARG);
}

TEST(Signal, StaysBetweenItsEnds) {
    const auto at = [](auto signal, double seconds) {
        signal.position = 10;
        signal.amplitude = 2;
        signal.period = 4;
        return signal.GetValue({seconds, 0, 0});
    };
    EXPECT_DOUBLE_EQ(at(COPCRampSignal(), 0), 8);
    // Position 10 and amplitude 2 span 8 to 12. With a period of 4, 6 seconds is halfway through
    // the second one, so the ramp is at 10.
    EXPECT_DOUBLE_EQ(at(COPCRampSignal(), 6), 10);
    EXPECT_DOUBLE_EQ(at(COPCSineSignal(), 1), 12);
    EXPECT_DOUBLE_EQ(at(COPCSquareSignal(), 1), 12);
    EXPECT_DOUBLE_EQ(at(COPCSquareSignal(), 3), 8);
    EXPECT_DOUBLE_EQ(at(COPCTriangleSignal(), 2), 12);
    EXPECT_DOUBLE_EQ(at(COPCTriangleSignal(), 3), 10);
    EXPECT_DOUBLE_EQ(at(COPCStepSignal(), 1), 8);
    EXPECT_DOUBLE_EQ(at(COPCStepSignal(), 2), 12);
    COPCSineSignal still;  // no period
    still.position = 3;
    EXPECT_DOUBLE_EQ(still.GetValue({9, 0, 0}), 3);
}
}  // namespace
