#include "shared/qortools/conversions.h"
#include <gtest/gtest.h>

using namespace QorUtility;

TEST(Conversions, Values) {
    EXPECT_FLOAT_EQ(ConvertTemp2Celsius(212, 33), 100);
    EXPECT_EQ(ConvertTemp2Celsius(491.69f, 34), 0);
    EXPECT_EQ(ConvertTemp2Celsius(0, 36), 0);
    EXPECT_FLOAT_EQ(ConvertDensity2KgPerM3(1, 90), 999.012f);
    EXPECT_FLOAT_EQ(ConvertKgPerCuM2Density(999.012f, 90), 1);
    EXPECT_FLOAT_EQ(ConvertGPerCC2Density(1, 104), 9.8602f);
    EXPECT_EQ(ConvertGPerCC2Density(0, 104), 0) << "no division by zero";
    EXPECT_EQ(ConvertDensity2KgPerM3(-131.5f, 104), 0);
}

TEST(Conversions, InPlace) {
    struct {
        bool (*convert)(float&, int);
        float in;
        int code;
        bool good;
        float out;
    } cases[] = {
        {ConvertFahrenheit2Temp, 212, 32, true, 99.99f}, {ConvertFahrenheit2Temp, 32, 35, true, 273.1482f},
        {ConvertTemp2Fahrenheit, 500, 34, true, 40.31f}, {ConvertDensity2GramPerCm3, 5, 101, true, 0},
        {ConvertDensity2LbPerCuFt, 5, 101, false, 0},    {ConvertLbPerCuFt2Density, 62.42796f, 104, true, 9.84692f},
        {ConvertMass2GPerSec, 2, 80, true, 907.18474f},  {ConvertMass2GPerSec, 2, 89, false, 0},
        {ConvertPsi2Pressure, 1, 145, true, 27.7076f},   {ConvertPressure2Psi, 5, 0, false, 0},
        {ConvertPressure2Psi, 5, 240, false, 0},
    };
    for (const auto& c : cases) {
        float value = c.in;
        EXPECT_EQ(c.convert(value, c.code), c.good) << c.in << " in " << c.code;
        EXPECT_NEAR(value, c.out, 1e-4 * c.out) << c.in << " in " << c.code;
    }
}
