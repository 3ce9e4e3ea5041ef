#pragma once
#include "client/device/kinds/groupbase.h"

namespace TotalLabelsDialog {
enum Id : int {
    MassTotal = 1027,
    MassInventory = 2654,
    VolumeTotal = 1017,
    VolumeInventory = 2655,
    InputTotal = 2657,
    InputInventory = 2659,
};
}

inline constexpr KindFacts kConfigTotInvLabelKind{L"CONFIG_TOT_INV_LABEL"};
using ConfigTotInvLabelGroup = GroupOf<kConfigTotInvLabelKind, INothing, class QorGroupConfigTotInvLabel, NoGroup>;
