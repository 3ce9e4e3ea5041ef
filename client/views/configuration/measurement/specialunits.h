#pragma once
#include "client/device/kinds/groupbase.h"

namespace SpecialUnitsDialog {
enum Id : int {
    MassBase = 1224,
    MassTime = 1225,
    MassFactor = 1203,
    MassFlowText = 1204,
    MassTotalText = 1205,
    VolumeBase = 1226,
    VolumeTime = 1227,
    VolumeFactor = 1211,
    VolumeFlowText = 1212,
    VolumeTotalText = 1213,
    GasBase = 1228,
    GasTime = 1229,
    GasFactor = 1218,
    GasFlowText = 1220,
    GasTotalText = 1222,
    GasHelp = 1214,
    GasConfigurator = 1299,
};
}

inline constexpr KindFacts kConfigSpecialUnitsKind{L"CONFIG_SPECIAL_UNITS"};
using ConfigSpecialUnitsGroup =
    GroupOf<kConfigSpecialUnitsKind, INothing, class QorGroupConfigSpecialUnits, class HartQorGroupConfigSpecialUnits>;
using ConfigSpecialUnitsWendGroup =
    GroupOf<kConfigSpecialUnitsKind, INothing, class HartQorGroupConfigSpecialUnitsWend>;
