#pragma once
#include "client/device/kinds/groupbase.h"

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
    PulsesUnit = 1145,  ///< hidden: what pulses count, for the labels of these two
    PulseUnit = 3001,

    // Of the output
    Tertiary = 1228,
    RateFactor = 1091,
    RateUnit = 1092,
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

inline constexpr KindFacts kConfigFIKind{L"CONFIG_FI", Modbus};
using ConfigFIGroup = GroupOf<kConfigFIKind, INothing, class QorGroupConfigFI, class HartQorGroupConfigFI>;

struct IConfigFrequency : GroupInterface {
    virtual int GetChannelAAssignment() { return -1; }
    virtual int GetChannelBAssignment() { return -1; }
    virtual int GetChannelCAssignment() { return -1; }
};
inline constexpr KindFacts kConfigFrequencyKind{L"FREQUENCY"};
using ConfigFrequencyLarkXXGroup = GroupOf<kConfigFrequencyKind, IConfigFrequency, class QorGroupConfigFrequencyLarkXX,
                                           class HartQorGroupConfigFrequencyLarkXX>;
using ConfigFrequencyKavikXXGroup =
    GroupOf<kConfigFrequencyKind, IConfigFrequency, class QorGroupConfigFrequencyKavikXX,
            class HartQorGroupConfigFrequencyKavikXX>;
using ConfigFrequencyPikeGroup = GroupOf<kConfigFrequencyKind, IConfigFrequency, class QorGroupConfigFrequencyPike,
                                         class HartQorGroupConfigFrequencyPike>;
using ConfigFrequencyCobaltGroup =
    GroupOf<kConfigFrequencyKind, IConfigFrequency, class QorGroupConfigFrequencyCobalt, NoGroup>;
using ConfigFrequencyTarnGroup = GroupOf<kConfigFrequencyKind, IConfigFrequency, class QorGroupConfigFrequencyTarn,
                                         class HartQorGroupConfigFrequencyTarn>;
using ConfigFrequencyConfigIOGroup =
    GroupOf<kConfigFrequencyKind, IConfigFrequency, class QorGroupConfigFrequencyConfigIO,
            class HartQorGroupConfigFrequencyConfigIO>;
using ConfigFrequencySornGroup = GroupOf<kConfigFrequencyKind, IConfigFrequency, class HartQorGroupConfigFrequencySorn>;
