#pragma once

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
