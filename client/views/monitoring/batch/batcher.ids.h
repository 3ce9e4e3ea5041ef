/*
 * Gives the control numbers of the batcher pages alone, without pulling in the group classes. It
 * defines the same enumerations as batcher.h, so a source file can include one of the two but not
 * both, and a number changed in one has to change in the other.
 */
#pragma once

/// Of the batcher and the filler.
namespace BatchDialog {
enum Id : int {
    Total = 2139,
    TotalUnit = 2140,
    Target = 2014,
    TargetUnit = 2015,
    AocCalibrationActive = 2107,
    InfoMessage = 1302,
    ApplyButton = 1874,
};
}

namespace BatcherDialog {
enum Id : int {
    FlowUnit = 2037,
    Preset = 2137,
    InhibitBatch = 2143,
    InhibitTotalizer = 1999,
    InhibitFlow = 2000,
    ResetButton = 2134,
    StartButton = 2132,
    StopButton = 2133,
    ResumeButton = 2141,
    EndButton = 2135,
    Timeout = 2145,
    Batching = 2108,
    EndWarning = 2109,
    Overrun = 2110,
    Pump = 2111,
    PrimaryValve = 2112,
    SecondaryValve = 2113,
    BatchEnded = 2117,
    ReadyToStart = 2118,
    StartWithoutReset = 2119,
    StartWithoutResetLabel = 2153,
    CannotStart = 2120,
    CannotStartLabel = 2154,
};
}

namespace InventoryDialog {
// The same number as in BatcherDialog, though for a control of another dialog.
enum Id : int { FlowUnit = 2037 };
inline constexpr int kPresets = 6;
// By preset, from 0
constexpr Id InventoryOf(int preset) { return Id(2114 + 3 * preset); }
constexpr Id UnitOf(int preset) { return Id(2115 + 3 * preset); }
constexpr Id ResetButtonOf(int preset) { return Id(2131 + preset); }
}  // namespace InventoryDialog
