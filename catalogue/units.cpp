#include "catalogue/units.h"
#include <algorithm>
#include <iterator>

namespace {
enum Measure { Mass, MassFlow, Volume, VolumeFlow, GasVolume, GasVolumeFlow, Density, Temperature, Pressure };

/// In grams or litres, and the flow units that count it by the second, minute, hour and day.
constexpr struct Amount {
    int unit;
    Measure measure;
    double size;
    int flows[4];
} kAmounts[] = {
    {60, Mass, 1, {70, 71, 72, 0}},
    {61, Mass, 1e3, {73, 74, 75, 76}},
    {62, Mass, 1e6, {0, 77, 78, 79}},
    {63, Mass, 453.59237, {80, 81, 82, 83}},
    {64, Mass, 907184.74, {0, 84, 85, 86}},
    {65, Mass, 1016046.9088, {0, 0, 87, 88}},
    {40, Volume, 3.785411784, {22, 16, 136, 235}},
    {41, Volume, 1, {24, 17, 138, 0}},
    {42, Volume, 4.54609, {137, 18, 30, 31}},
    {43, Volume, 1e3, {28, 131, 19, 29}},
    {46, Volume, 158.987295, {132, 133, 134, 135}},
    {112, Volume, 28.3168466, {26, 15, 130, 27}},
    {166, GasVolume, 1e3, {183, 182, 121, 181}},
    {167, GasVolume, 1, {176, 175, 122, 174}},
    {168, GasVolume, 28.3168466, {186, 123, 185, 184}},
    {171, GasVolume, 1, {180, 179, 178, 177}},
    {172, GasVolume, 1e3, {190, 189, 188, 187}},
};
constexpr double kSeconds[] = {1, 60, 3600, 86400};
constexpr struct { int flow, total; } kMillionsADay[] = {{23, 40}, {25, 41}};

/// Degrees = modulus / specific gravity + offset: Baume heavy, Baume light, API.
constexpr struct Hydrometer {
    int unit;
    double modulus, offset;
} kHydrometers[] = {{102, -145, 145}, {103, 140, -130}, {104, 141.5, -131.5}};
constexpr double kWater = 0.999012;  // g/cm3 at 60 degF

/// `size` of them and `zero` are that in g/cm3, kelvins or pascals.
constexpr struct Plain {
    int code;
    Measure measure;
    double size, zero = 0;
} kPlain[] = {
    {90, Density, 0.999012},                   // specific gravity
    {91, Density, 1},                          // g/cm3
    {92, Density, 0.001},                      // kg/m3
    {93, Density, 0.119826427},                // lb/gal
    {94, Density, 0.0160184634},               // lb/ft3
    {95, Density, 1},                          // g/ml
    {96, Density, 1},                          // kg/l
    {97, Density, 0.001},                      // g/l
    {98, Density, 27.6799047},                 // lb/in3
    {99, Density, 1.18655284},                 // short tons per cubic yard
    {32, Temperature, 1, 273.15},              // Celsius
    {33, Temperature, 1 / 1.8, 459.67 / 1.8},  // Fahrenheit
    {34, Temperature, 1 / 1.8},                // Rankine
    {35, Temperature, 1},                      // Kelvin
    {1, Pressure, 248.641},                    // inches of water at 68 degF
    {2, Pressure, 3386.389},                   // inches of mercury
    {3, Pressure, 2983.69},                    // feet of water at 68 degF
    {4, Pressure, 9.78902},                    // millimetres of water at 68 degF
    {5, Pressure, 133.3224},                   // millimetres of mercury
    {6, Pressure, 6894.757},                   // psi
    {7, Pressure, 1e5},                        // bar
    {8, Pressure, 100},                        // millibar
    {9, Pressure, 98.0665},                    // g/cm2
    {10, Pressure, 98066.5},                   // kg/cm2
    {11, Pressure, 1},                         // pascal
    {12, Pressure, 1e3},                       // kilopascal
    {13, Pressure, 133.3224},                  // torr
    {14, Pressure, 101325},                    // atmospheres
    {145, Pressure, 248.843},                  // inches of water at 60 degF
    {237, Pressure, 1e6},                      // megapascal
    {238, Pressure, 249.082},                  // inches of water at 4 degC
    {239, Pressure, 9.80638},                  // millimetres of water at 4 degC
};

const Amount* FindAmount(int unit) {
    const auto* found = std::ranges::find(kAmounts, unit, &Amount::unit);
    return found == std::end(kAmounts) ? nullptr : found;
}
std::optional<Plain> Find(int code) {
    if (const Amount* total = FindAmount(code)) return Plain{code, total->measure, total->size};
    if (const auto flow = FindFlowUnit(code))
        return Plain{code, Measure(FindAmount(flow->total)->measure + 1), flow->size / flow->seconds};
    const auto* found = std::ranges::find(kPlain, code, &Plain::code);
    return found == std::end(kPlain) ? std::nullopt : std::optional(*found);
}
}  // namespace

std::optional<FlowUnit> FindFlowUnit(int code) {
    for (const auto& m : kMillionsADay)
        if (m.flow == code) return FlowUnit{m.total, FindAmount(m.total)->size, kSeconds[3] / 1e6};
    for (const Amount& a : kAmounts)
        for (int i = 0; i < 4; ++i)
            if (code && a.flows[i] == code) return FlowUnit{a.unit, a.size, kSeconds[i]};
    return {};
}

bool IsStandardUnit(int code) {
    const bool isElectrical = code >= 36 && code <= 39;
    const bool isOther = code >= 50 && code <= 59;  // times, viscosities, percent, volts
    return isElectrical || isOther || Find(code) || std::ranges::count(kHydrometers, code, &Hydrometer::unit);
}

std::optional<double> ConvertUnit(double value, int from, int to) {
    if (from == to) return value;
    for (const Hydrometer& h : kHydrometers) {
        if (h.unit == from)
            return value == h.offset ? std::nullopt
                                     : ConvertUnit(h.modulus / (value - h.offset) * kWater, kGramsPerCm3, to);
        if (h.unit != to) continue;
        const auto density = ConvertUnit(value, from, kGramsPerCm3);
        return density && *density != 0 ? std::optional(h.modulus * kWater / *density + h.offset) : std::nullopt;
    }
    const auto one = Find(from), other = Find(to);
    if (!one || !other || one->measure != other->measure) return {};
    return (value * one->size + one->zero - other->zero) / other->size;
}
std::optional<double> ConvertPerUnit(double value, int from, int to) {
    if (from == to) return value;
    const auto one = Find(from), other = Find(to);
    if (!one || !other || one->measure != other->measure) return {};
    return value * other->size / one->size;
}
