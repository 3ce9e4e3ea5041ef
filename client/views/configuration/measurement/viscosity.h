#pragma once
#include "client/device/kinds/groupbase.h"

namespace ViscosityDialog {
enum Id : int {
    ViscosityUnits = 1781,
    CalFactor = 1776,
};
}

inline constexpr KindFacts kConfigViscosityTarnKind{L"VISCOSITY"};
using ConfigViscosityTarnGroup = GroupOf<kConfigViscosityTarnKind, INothing, class QorGroupConfigViscosityTarn,
                                         class HartQorGroupConfigViscosityTarn>;
