/*
 * Names the controls and the group types for the density pages, full and short. All three group
 * types share one kind, and their interface is INothing because the pages put no questions of
 * their own to the group.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace DensityDialog {
enum Id : int {
    DensityUnits = 1231,
    Damping = 1065,
    SlugHigh = 1068,
    SlugLow = 1069,
    SlugDuration = 1070,
    Cutoff = 1085,
    CutoffUnit = 1087,
    K1 = 1055,
    K2 = 1057,
    FlowingFactor = 1059,
    FlowingFactorLabel = 1060,
    D1 = 1077,
    D2 = 1078,
    TemperatureCoefficient = 1081,
    CalFactor = 1490,
};
}

inline constexpr KindFacts kConfigDensityKind{L"CONFIG_DENSITY"};
using ConfigDensityGroup =
    GroupOf<kConfigDensityKind, INothing, class QorGroupConfigDensity, class HartQorGroupConfigDensity>;
using ConfigDensitySornGroup = GroupOf<kConfigDensityKind, INothing, class HartQorGroupConfigDensitySorn>;
using ConfigDensityWendGroup = GroupOf<kConfigDensityKind, INothing, class HartQorGroupConfigDensityWend>;
