#pragma once

namespace FrequencyDialog {
enum Id : int {
    // Of the output and the input
    Scaling = 1141,
    FrequencyFactorLabel = 1086,
    FrequencyFactor = 1093,
    FrequencyUnit = 1094,
    RateFactorLabel = 1087,
    PulsesPerUnitLabel = 1462,
    PulsesPerUnit = 1140,
    UnitsPerPulseLabel = 1463,
    UnitsPerPulse = 1139,

    // Of the output
    Tertiary = 1228,
    RateFactor = 1091,
    RateUnit = 1092,
    TotalUnit = 1145,  // hidden
    PulseWidth = 1096,
    PulseWidthUnit = 1097,
    FixedFrequency = 1099,
    Polarity = 1624,
    Fault = 1152,
    FaultLevel = 1282,
    FaultTimeout = 1161,
    FaultNote = 2621,
    Mode = 1229,
    Power = 1626,
    ChannelCPower = 1577,

    // Of a channel that can be a discrete output instead
    ChannelUse = 1464,
    UseForFrequency = 1465,
    UseForDiscrete = 1466,
    FrequencyBox = 1468,
    DiscreteBox = 1467,
    DiscreteAssignment = 1229,
    DiscretePolarity = 1594,
    DiscreteFault = 2421,

    // Of the input
    InputRateFactor = 1905,
    InputRateUnit = 1906,
    InputUnits = 1469,
    KFactor = 1904,
};
}
