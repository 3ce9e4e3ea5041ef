/*
 * Converts values between numbered units and kelvin, pascal, kg/m3, kilograms and cubic metres.
 * Units that differ by a factor are looked up in tables or scaled by the shared density
 * conversion, while temperatures and hydrometer degrees have their own formulas. An unknown code
 * gives an empty optional, which callers must test before they use the number.
 */
#include "client/views/calibration/wizards/gasunits.h"
#include "shared/qortools/conversions.h"
#include <span>

namespace {
// The value is what one of the unit amounts to in the table's base unit, so converting to the base
// multiplies.
struct Factor {
    int unit;
    double value;
};
// clang-format off
constexpr Factor kPascals[] = {
    {1, 248.641}, {2, 3386.389}, {3, 2983.69}, {4, 9.78902}, {5, 133.3224},  // inH2O, inHg, ftH2O, mmH2O, mmHg
    {6, 6894.757}, {7, 1e5}, {8, 100}, {9, 98.0665}, {10, 98066.5},          // psi, bar, mbar, g/cm2, kg/cm2
    {11, 1}, {12, 1e3}, {13, 133.3224}, {14, 101325}, {237, 1e6},            // Pa, kPa, torr, atm, MPa
    {145, 248.843}, {238, 249.082}, {239, 9.80638},                          // water at 60 degF and at 4 degC
};
constexpr Factor kKilograms[] = {{60, 1e-3}, {61, 1}, {62, 1e3}, {63, 0.45359237}, {64, 907.18474}};
constexpr Factor kCubicMetres[] = {{166, 1}, {167, 1e-3}, {168, 0.028316846592}, {171, 1e-3}, {172, 1}};
// clang-format on

std::optional<double> Scale(double value, std::span<const Factor> factors, int unit) {
    for (const Factor& f : factors)
        if (f.unit == unit) return value * f.value;
    return {};
}

/// Degrees = modulus / specific gravity + offset: Baume heavy, Baume light, API.
constexpr struct {
    int unit;
    double modulus, offset;
} kHydrometers[] = {{102, -145, 145}, {103, 140, -130}, {104, 141.5, -131.5}};
// Density in kg/m3 that stands for a specific gravity of 1 on the hydrometer scales.
constexpr double kWater = 999.012;
}  // namespace

namespace GasUnits {
std::optional<double> ToKelvin(double value, int unit) {
    constexpr int kCelsius = 32, kKelvin = 35;
    // The four temperature codes are consecutive, so a range check is enough to refuse all others.
    if (unit < kCelsius || unit > kKelvin) return {};
    return QorUtility::ConvertTemp2Celsius(float(value), unit) + 273.15;
}
std::optional<double> ToPascal(double value, int unit) { return Scale(value, kPascals, unit); }
std::optional<double> ToKgPerM3(double value, int unit) {
    for (const auto& h : kHydrometers)
        if (h.unit == unit) return h.modulus / (value - h.offset) * kWater;
    const double one = QorUtility::ConvertDensity2KgPerM3(1, unit);  // this direction has all its digits
    // These units are plain multiples, so converting 1 gives the factor. One that is not above
    // zero counts as an unknown unit.
    return one > 0 ? std::optional(value * one) : std::nullopt;
}
std::optional<double> FromKgPerM3(double value, int unit) {
    for (const auto& h : kHydrometers)
        if (h.unit == unit) return h.modulus * kWater / value + h.offset;
    const auto one = ToKgPerM3(1, unit);
    return one ? std::optional(value / *one) : std::nullopt;
}
std::optional<double> KilogramsOf(int unit) { return Scale(1, kKilograms, unit); }
std::optional<double> CubicMetresOf(int unit) { return Scale(1, kCubicMetres, unit); }
}  // namespace GasUnits
