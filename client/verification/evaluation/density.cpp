/*
 * Turns the transmitter's densities and temperatures into kg/m3 and Celsius and back, and derives
 * limits in the displayed unit. A unit is probed by converting 1, and a result of 0 marks it as
 * unknown. Such a unit yields kUnknown instead of a plausible wrong number.
 */
#include "client/verification/evaluation/density.h"
#include "shared/qortools/conversions.h"
#include <cmath>

namespace {
constexpr LONG kDegreesApi = 104;
constexpr float kApiOffset = 131.5f;
bool IsDensityUnit(LONG unit) { return QorUtility::ConvertDensity2KgPerM3(1, unit) != 0; }
}  // namespace

float ToKgPerM3(float density, LONG unit) {
    return IsDensityUnit(unit) ? QorUtility::ConvertDensity2KgPerM3(density, unit) : kUnknown;
}
float FromKgPerM3(float density, LONG unit) {
    return IsDensityUnit(unit) ? QorUtility::ConvertKgPerCuM2Density(density, unit) : kUnknown;
}
float ToCelsius(const Reading& t) {
    const bool isKnown = QorUtility::ConvertTemp2Celsius(1, t.unit) != 0;
    return isKnown ? QorUtility::ConvertTemp2Celsius(t.value, t.unit) : kUnknown;
}
// Degrees API fall as density rises, and not linearly, so the slope depends on where it is taken:
// at 10 degrees it is -141.5 / about 1000, or -0.14 degrees per kg/m3.
float UnitsPerKgPerM3(float density, LONG unit) {
    return unit == kDegreesApi ? -(density + kApiOffset) / ToKgPerM3(density, unit) : FromKgPerM3(1, unit);
}

float WaterDensity(float t) {
    constexpr float kByDegree[] = {999.868f, 999.927f, 999.968f, 999.992f, 1000.0f, 999.992f,
                                   999.968f, 999.93f,  999.877f, 999.809f, 999.728f};
    if (std::isnan(t)) return 1000;
    // Rounds to the nearest whole degree, so 9.6 reaches index 10, the table's last entry; below
    // freezing the entry for 0 is used.
    if (t < 10) return kByDegree[t < 0 ? 0 : int(t + 0.5f)];
    if (t > 100) return 958.384f;
    return float(1000 * (1.00038 - 7.05737e-6 * t - 5.46163e-6 * (t * t) + 1.34542e-8 * (t * t * t)));
}
// Scales 1.2 kg/m3 at 20 degrees by absolute temperature. A NaN fails the comparison and gives 0,
// so callers have to check the temperature themselves.
float AirDensity(float t) { return t > -273 ? 1.2f * 293 / (t + 273) : 0; }

DensityLimits LimitsAround(float expected, LONG unit, float uncertaintyLimit) {
    const float middle = ToKgPerM3(expected, unit), deviation = AllowedDeviation(uncertaintyLimit);
    const float light = middle > deviation ? FromKgPerM3(middle - deviation, unit) : 0;
    const float heavy = FromKgPerM3(middle + deviation, unit);
    // The heavier limit is the smaller number in degrees API, hence the swap; if the deviation
    // exceeds the density, there is no upper limit.
    if (unit == kDegreesApi) return {heavy, middle > deviation ? light : kUnknown};
    return {light, heavy};
}
