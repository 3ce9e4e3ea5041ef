// Densities are judged in kg/m3, whatever the transmitter shows: degrees API aren't proportional to them.
#pragma once
#include "client/verification/records/tests.h"

// Not a number for a unit that can't be converted
float ToKgPerM3(float density, LONG unit);
float FromKgPerM3(float density, LONG unit);
float ToCelsius(const Reading& temperature);
/// By how much a density in that unit changes for 1 kg/m3, near the given one.
float UnitsPerKgPerM3(float density, LONG unit);

// In kg/m3, at one atmosphere
float WaterDensity(float celsius);
float AirDensity(float celsius);

/// How far the density may shift, in kg/m3, before the mass flow is off by that many per cent.
inline float AllowedDeviation(float uncertaintyLimit) { return uncertaintyLimit / 0.06f; }

struct DensityLimits {
    float lower, upper;
};
DensityLimits LimitsAround(float expected, LONG unit, float uncertaintyLimit);  ///< in that unit
