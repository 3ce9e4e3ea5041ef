// How much gas disturbs the measurement, and what to do about it.
#pragma once
#include "platform/base/text.h"
#include <optional>

struct GasReadings {
    float massFlow;     ///< lb/min
    float density;      ///< g/cm3
    float temperature;  ///< degC
    float driveGain, leftPickoff, tubeFrequency;
};
/// What the user knows and wants to be used.
struct GasInputs {
    std::optional<float> liquidDensity = {};  ///< g/cm3
    std::optional<float> linePressure = {};   ///< psig
    std::optional<float> pressureDrop = {};   ///< psi
    std::optional<float> diameter = {};       ///< inches
    std::optional<float> vaporPressure = {};  ///< psig
};
struct GasVerdict {
    enum Level { SinglePhase, Minor, Significant, Severe } level;
    CString severity, advice;
};
GasVerdict JudgeGas(const GasReadings&, const GasInputs&);
