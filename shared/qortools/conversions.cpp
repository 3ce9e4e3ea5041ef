/*
 * Converts temperatures, densities, mass flows and pressures between a unit given by its code and
 * a fixed reference unit. Scale looks the code up in a table and multiplies by the chosen factor;
 * temperatures and degrees API have offsets and are calculated by formula. Functions that take a
 * reference overwrite the value, the others return the result. An unknown code gives 0, and where
 * the result goes through Store the function also returns false.
 */
#include "shared/qortools/conversions.h"
#include <algorithm>
#include <iterator>
#include <optional>

namespace {
enum TemperatureUnit { Celsius = 32, Fahrenheit = 33, Rankine = 34, Kelvin = 35 };
constexpr float kRankineOffset = 459.69f;

// All factors are multipliers. Those for there and back are rounded separately, so 100 lb/gal
// become 11.983 g/cm3 and then about 100.003 lb/gal again.
struct DensityUnit {
    int code;
    float toGram, fromGram;    // g/cm3
    float toKilo;              // kg/m3
    float toPound, fromPound;  // lb/ft3
};
constexpr DensityUnit kDensity[] = {
    {90, 0.999012f, 1.00099f, 999.012f, 62.49151f, 0.016f},    // specific gravity
    {91, 1, 1, 1000, 62.42796f, 0.01602f},                     // g/cm3
    {92, 0.001f, 1000, 1, 0.06243f, 16.0185f},                 // kg/m3
    {93, 0.11983f, 8.3454f, 119.82643f, 7.480527f, 0.13368f},  // lb/gal
    {94, 0.01602f, 62.42796f, 16.018463f, 1, 1},               // lb/ft3
    {95, 1, 1, 1000, 62.42802f, 0.01602f},                     // g/mL
    {96, 1, 1, 1000, 62.42796f, 0.01602f},                     // kg/L
    {97, 0.001f, 1000, 1, 0.06243f, 16.01846f},                // g/L
    {98, 27.6799f, 0.03613f, 27679.904f, 1728, 0.00058f},      // lb/in3
    {99, 1.18655f, 0.84278f, 1186.5529f, 74.07408f, 0.0135f},  // short tons per cubic yard
};
// Degrees API aren't proportional to density, so no factor can express them; the density functions
// handle this code before they turn to the table.
constexpr int kDegreesApi = 104;
// Degrees = 141.3602 / density - 131.5, with the density in g/cm3. So 10 degrees are 141.3602 /
// 141.5 = 0.99901 g/cm3.
constexpr float kApi = 141.3602f, kApiOffset = 131.5f;

struct MassFlowUnit {
    int code;
    float toGramPerSecond;
};
constexpr MassFlowUnit kMassFlow[] = {
    {70, 1},          {71, 0.01667f},   {72, 0.00028f},                   // g/s, min, h
    {73, 1000},       {74, 16.6667f},   {75, 0.27778f},  {76, 0.01157f},  // kg/s, min, h, d
    {77, 16666.666f}, {78, 277.77777f}, {79, 11.57407f},                  // t/min, h, d
    {80, 453.59237f}, {81, 7.55987f},   {82, 0.126f},    {83, 0.00525f},  // lb/s, min, h, d
    {84, 15111.975f}, {85, 251.99576f}, {86, 10.49982f},                  // short tons/min, h, d
    {87, 282.23526f}, {88, 11.7598f},                                     // long tons/h, d
};

struct PressureUnit {
    int code;
    float toPsi, fromPsi;
};
// The codes have gaps, from 14 to 145 and on to 237, so a unit is searched by code and not used as
// an index.
constexpr PressureUnit kPressure[] = {
    {1, 0.03601f, 27.77292f},     // inches of water at 68 degF
    {2, 0.49115f, 2.03604f},      // inches of mercury
    {3, 0.43353f, 2.30665f},      // feet of water at 68 degF
    {4, 0.00142f, 704.22534f},    // millimetres of water at 68 degF
    {5, 0.01934f, 51.71433f},     // millimetres of mercury
    {6, 1, 1},                    // psi
    {7, 14.50378f, 0.06895f},     // bar
    {8, 0.014504f, 68.94757f},    // millibar
    {9, 0.01422f, 70.30865f},     // g/cm2
    {10, 14.22357f, 0.07031f},    // kg/cm2
    {11, 0.00015f, 6894.757f},    // pascal
    {12, 0.14504f, 6.89476f},     // kilopascal
    {13, 0.01934f, 51.71507f},    // torr
    {14, 14.69616f, 0.06805f},    // atmospheres
    {145, 0.03609f, 27.7076f},    // inches of water at 60 degF
    {237, 145.13788f, 0.00689f},  // megapascal
    {238, 0.03601f, 27.6799f},    // inches of water at 4 degC
    {239, 0.00142f, 704.22534f},  // millimetres of water at 4 degC
};

// The pointer to member picks the factor's column, so one template serves all three tables. It
// binds tighter than the multiplication. An empty result tells an unknown code from a product of
// 0.
template <class Unit, std::size_t N>
std::optional<float> Scale(float value, const Unit (&units)[N], int code, float Unit::*factor) {
    const auto unit = std::find_if(std::begin(units), std::end(units), [&](const Unit& u) { return u.code == code; });
    return unit == std::end(units) ? std::nullopt : std::optional(value * unit->*factor);
}
// A zero divisor gives 0 instead of infinity. FromApi meets it at -131.5 degrees,
// ConvertKgPerCuM2Density at an unknown code.
float Divide(float a, float b) { return b == 0 ? 0 : a / b; }
float FromApi(float value) { return Divide(kApi, value + kApiOffset); }  // to g/cm3
// The dividend must be in the unit of the density: 141.3602 for g/cm3, 141360.2 for kg/m3. Zero is
// tested here because Divide would lead to -131.5.
float ToApi(float dividend, float density) { return density == 0 ? 0 : dividend / density - kApiOffset; }

// The value is overwritten with 0 on failure too, so a caller that still needs the old one must
// keep a copy.
bool Store(float& value, std::optional<float> converted) {
    value = converted.value_or(0);
    return converted.has_value();
}
}  // namespace

float QorUtility::ConvertTemp2Celsius(float value, int code) {
    switch (code) {
        case Celsius:
            return value;
        case Fahrenheit:
            // 212 degF give 180 / 1.8 = 100 degC.
            return (value - 32) / 1.8f;
        case Rankine:
            return (value - kRankineOffset - 32) / 1.8f;
        case Kelvin:
            return value - 273.15f;
        default:
            return 0;
    }
}
bool QorUtility::ConvertTemp2Fahrenheit(float& value, int code) {
    switch (code) {
        case Celsius:
            // The new value is calculated before Store is entered, so reading and writing the same
            // variable doesn't clash.
            return Store(value, value * 1.8f + 32);
        case Fahrenheit:
            return true;
        case Rankine:
            return Store(value, value - kRankineOffset);
        case Kelvin:
            return Store(value, (value - 273.15f) * 1.8f + 32);
        default:
            return Store(value, {});
    }
}
bool QorUtility::ConvertFahrenheit2Temp(float& value, int code) {
    switch (code) {
        case Celsius:
            return Store(value, (value - 32) * 0.5555f);
        case Fahrenheit:
            return true;
        case Rankine:
            return Store(value, value + kRankineOffset);
        case Kelvin:
            // 255.3722 K is 0 degF, so 32 degF give 17.776 + 255.3722 = 273.148 K.
            return Store(value, value * 0.5555f + 255.3722f);
        default:
            return Store(value, {});
    }
}

bool QorUtility::ConvertDensity2GramPerCm3(float& value, int code) {
    value = code == kDegreesApi ? FromApi(value) : Scale(value, kDensity, code, &DensityUnit::toGram).value_or(0);
    return true;
}
float QorUtility::ConvertGPerCC2Density(float value, int code) {
    if (code == kDegreesApi) return ToApi(kApi, value);
    return Scale(value, kDensity, code, &DensityUnit::fromGram).value_or(0);
}
float QorUtility::ConvertDensity2KgPerM3(float value, int code) {
    // FromApi gives g/cm3, hence the 1000.
    if (code == kDegreesApi) return FromApi(value) * 1000;
    return Scale(value, kDensity, code, &DensityUnit::toKilo).value_or(0);
}
float QorUtility::ConvertKgPerCuM2Density(float value, int code) {
    if (code == kDegreesApi) return ToApi(141360.2f, value);
    // The table has no factor back from kg/m3, so it is derived: converting 1 yields the forward
    // factor. 1000 kg/m3 in lb/gal are 1000 / 119.82643 = 8.3454.
    return Divide(value, ConvertDensity2KgPerM3(1, code));
}
bool QorUtility::ConvertDensity2LbPerCuFt(float& value, int code) {
    if (code == kDegreesApi) return Store(value, FromApi(value) * 62.42796f);
    return Store(value, Scale(value, kDensity, code, &DensityUnit::toPound));
}
bool QorUtility::ConvertLbPerCuFt2Density(float& value, int code) {
    // 0.01602 first brings lb/ft3 to g/cm3, the unit that kApi needs.
    if (code == kDegreesApi) return Store(value, ToApi(kApi, value * 0.01602f));
    return Store(value, Scale(value, kDensity, code, &DensityUnit::fromPound));
}

// 2 kg/min, code 74, give 2 * 16.6667 = 33.3334 g/s.
bool QorUtility::ConvertMass2GPerSec(float& value, int code) {
    return Store(value, Scale(value, kMassFlow, code, &MassFlowUnit::toGramPerSecond));
}
bool QorUtility::ConvertPressure2Psi(float& value, int code) {
    return Store(value, Scale(value, kPressure, code, &PressureUnit::toPsi));
}
bool QorUtility::ConvertPsi2Pressure(float& value, int code) {
    return Store(value, Scale(value, kPressure, code, &PressureUnit::fromPsi));
}
