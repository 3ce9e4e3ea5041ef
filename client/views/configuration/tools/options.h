#pragma once
#include "client/device/kinds/groupbase.h"

namespace OptionsDialog {
enum Id : int {
    VolumeFlow = 1137,
    Fingerprinting = 1140,
    Cryogenic = 1165,
    Api = 1138,
    EnhancedDensity = 1139,
    PressureBox = 1040,
    PressureCompensation = 1166,
    DrivePower = 1144,
    PulseOutput = 1143,
    ViscosityBox = 1041,
    Viscosity = 1141,
    // The hidden word of the options, and the boxes that only it serves
    FeatureKey = 2004,
    Batcher = 1145,
    BatcherBox = 1440,
    PidBlock = 1146,
    PidBlockBox = 1441,
    NetOil = 1147,
    NetOilBox = 1442,
    Verification = 1148,
    VerificationBox = 1443,
};
}  // namespace OptionsDialog

struct IConfigTransmitterOptions : GroupInterface {
    virtual DWORD WriteFeatureKeyBit(int /*mask*/, bool /*set*/) { return kNotOffered; }
};
inline constexpr KindFacts kConfigTransmitterOptionsKind{L"TRANSMITTER_OPTIONS"};
using ConfigTransmitterOptionsGroup =
    GroupOf<kConfigTransmitterOptionsKind, IConfigTransmitterOptions, class QorGroupConfigTransmitterOptions,
            class HartQorGroupConfigTransmitterOptions>;
