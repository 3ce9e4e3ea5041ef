#pragma once
#include "client/device/kinds/groupbase.h"

namespace VariableMappingDialog {
enum Id : int {
    Primary = 1232,
    Secondary = 1234,
    Tertiary = 1228,
    Quaternary = 1235,
    PrimaryNote = 2417,
    SecondaryNote = 1309,
    TertiaryNote = 1311,
};
}

inline constexpr KindFacts kConfigVariableMappingKind{L"VARIABLE_MAPPING"};
using ConfigVariableMappingGroup = GroupOf<kConfigVariableMappingKind, INothing, class QorGroupConfigVariableMapping,
                                           class HartQorGroupConfigVariableMapping>;
using ConfigVariableMappingTarnGroup =
    GroupOf<kConfigVariableMappingKind, INothing, class QorGroupConfigVariableMappingTarn,
            class HartQorGroupConfigVariableMappingTarn>;
