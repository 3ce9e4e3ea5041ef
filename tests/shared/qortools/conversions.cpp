/*
 * Pins the unit conversions in three ways: single values, functions that change their argument in
 * place and report success, and a sweep of unit codes against the catalogue. The sweep brings both
 * kinds of function to one signature, in which 0 means that there is no conversion. It then
 * compares only the codes that both sides know.
 */
#include "shared/qortools/conversions.h"
#include "catalogue/units.h"
#include <cmath>
#include <gtest/gtest.h>

using namespace QorUtility;

TEST(Conversions, Values) {
    EXPECT_FLOAT_EQ(ConvertTemp2Celsius(212, 33), 100);
    EXPECT_EQ(ConvertTemp2Celsius(491.69f, 34), 0);
    EXPECT_EQ(ConvertTemp2Celsius(0, 36), 0);
    EXPECT_FLOAT_EQ(ConvertDensity2KgPerM3(1, 90), 999.012f);
    EXPECT_FLOAT_EQ(ConvertKgPerCuM2Density(999.012f, 90), 1);
    EXPECT_FLOAT_EQ(ConvertGPerCC2Density(1, 104), 9.8602f);
    // For unit 104 a density of 0 one way, and -131.5 the other way, are the points where the
    // formula would divide by zero. Both must give 0.
    EXPECT_EQ(ConvertGPerCC2Density(0, 104), 0) << "no division by zero";
    EXPECT_EQ(ConvertDensity2KgPerM3(-131.5f, 104), 0);
}

TEST(Conversions, InPlace) {
    // The number and the flag are checked separately because they don't go together: code 101
    // gives 0 from both density conversions, with true from one and false from the other.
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
        // The tolerance is relative, so an expected 0 must be met exactly.
        EXPECT_NEAR(value, c.out, 1e-4 * c.out) << c.in << " in " << c.code;
    }
}

// Wraps an in-place conversion so that it fits the table's function pointers. The conversion is a
// template argument since a plain function pointer can't carry it along.
template <bool (*Convert)(float&, int)>
static float Converted(float value, int code) {
    return Convert(value, code) ? value : 0;
}
/// Both tables have their own factors, these ones rounded to five decimals.
TEST(Conversions, AgreeWithTheCataloguesFactors) {
    constexpr struct {
        const char* name;
        float (*convert)(float, int);
        int unit;
        // True if the unit is what the conversion starts from and the tried code is the target;
        // the call to the catalogue then swaps its two codes.
        bool fromUnit = false;
    } kConversions[] = {
        {"to g/cm3", Converted<ConvertDensity2GramPerCm3>, 91},
        {"from g/cm3", ConvertGPerCC2Density, 91, true},
        {"to kg/m3", ConvertDensity2KgPerM3, 92},
        {"from kg/m3", ConvertKgPerCuM2Density, 92, true},
        {"to lb/ft3", Converted<ConvertDensity2LbPerCuFt>, 94},
        {"from lb/ft3", Converted<ConvertLbPerCuFt2Density>, 94, true},
        {"to g/s", Converted<ConvertMass2GPerSec>, 70},
        {"to psi", Converted<ConvertPressure2Psi>, 6},
        {"from psi", Converted<ConvertPsi2Pressure>, 6, true},
    };
    int compared = 0;
    for (const auto& c : kConversions)
        for (int code = 1; code < 250; ++code) {
            const double value = double(c.convert(1, code));
            const auto exact = c.fromUnit ? ConvertUnit(1, c.unit, code) : ConvertUnit(1, code, c.unit);
            if (value == 0 || !exact) continue;
            // Half a percent covers factors that differ a little. The fixed part covers small
            // ones: rounding to five decimals can be off by 5e-6, which is far more than half a
            // percent of a factor such as 0.0001.
            EXPECT_NEAR(value, *exact, 0.005 * std::abs(*exact) + 6e-6) << c.name << ", unit " << code;
            ++compared;
        }
    // Codes unknown to either side are skipped, so this makes sure that enough were really
    // compared.
    EXPECT_GT(compared, 100);
}
