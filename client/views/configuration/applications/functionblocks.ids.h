/*
 * Repeats the control numbers of functionblocks.h; a source can include just one of the two, since
 * both define Id.
 */
#pragma once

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
