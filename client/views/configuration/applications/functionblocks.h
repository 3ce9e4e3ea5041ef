/*
 * Numbers the controls of the function block page and names its group, which the page reads and
 * writes through ScaleUnits and the others.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace FunctionBlocksDialog {
enum Id : int {
    Block = 2263,
    TargetMode = 2212,
    ActualMode = 2214,
    Channel = 2229,
    ScaleUnits = 2216,
    LType = 2206,
    IntegratorType = 2208,
};
}  // namespace FunctionBlocksDialog

inline constexpr KindFacts kConfigFunctionBlocksKind{L"FNBLK", Modbus};
using ConfigFunctionBlocksGroup = GroupOf<kConfigFunctionBlocksKind, INothing, class QorGroupConfigFunctionBlocks>;
