#include "catalogue/units.h"
#include <gtest/gtest.h>

TEST(Units, AreConvertedWhereTheyMeasureTheSame) {
    constexpr struct {
        double value;
        int from, to;
        double result;
    } kCases[] = {
        {600, 70, 75, 2160},                             // g/s, kg/h
        {2, 183, 121, 7200},                             // Nm3/s, Nm3/h
        {1, 23, 16, 694.4444},                           // million gallons a day, gal/min
        {5000, 60, 61, 5},                               // g, kg
        {25, 32, 33, 77},                                // Celsius, Fahrenheit
        {60, 33, 32, 15.555556}, {1, 91, 94, 62.42796},  // g/cm3, lb/ft3
        {10, 103, 104, 10},                              // light degrees Baume, API
        {10, 104, 92, 999.012},                          // degrees API, kg/m3
        {1, 7, 6, 14.503774},                            // bar, psi
    };
    for (const auto& c : kCases) {
        const auto result = ConvertUnit(c.value, c.from, c.to);
        ASSERT_TRUE(result) << c.from << " to " << c.to;
        EXPECT_NEAR(*result, c.result, 1e-6 * c.result) << c.from << " to " << c.to;
        EXPECT_NEAR(*ConvertUnit(*result, c.to, c.from), c.value, 1e-9 * c.value);
    }
    EXPECT_NEAR(*ConvertPerUnit(0.00045, 33, 32), 0.00081, 1e-12);  // per degree
    EXPECT_FALSE(ConvertUnit(1, 70, 24));                           // g/s, l/s
    EXPECT_FALSE(ConvertUnit(1, 253, 70));                          // a special unit
}
