/*
 * Holds the control numbers of the batcher pages and the interfaces through which these pages
 * command the device. A page calls its interface without knowing the protocol, and the group types
 * tie each interface to the classes that carry it out. The interfaces have default answers, so
 * such a class overrides only what its device can do.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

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
// BatchView reads this register after a command, to learn early whether the batch runs.
inline constexpr Register kBatchState = "wnc31256_DiscreteBatchState";  // over HART nothing tells it

namespace BatcherDialog {
// Some of these numbers return in the inventory dialog, such as 2132 for its second reset button.
// That works because they are controls of different dialogs.
enum Id : int {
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
// Has no names of its own; the fixed underlying type lets the functions below turn a computed
// number into an Id.
enum Id : int {};
inline constexpr int kPresets = 6;
// By preset, from 0
constexpr Id InventoryOf(int preset) { return Id(2114 + 3 * preset); }
// Preset 5, the last, has its value at 2129 and its unit at 2130, just below the first reset
// button at 2131. A seventh preset would need new numbers, as its value would fall on 2132.
constexpr Id UnitOf(int preset) { return Id(2115 + 3 * preset); }
constexpr Id ResetButtonOf(int preset) { return Id(2131 + preset); }
}  // namespace InventoryDialog

struct IBatcherRun : GroupInterface {
    virtual DWORD ResetBatchTotal() { return kNotOffered; }
    virtual DWORD StartBatch() { return kNotOffered; }
    virtual DWORD StopBatch() { return kNotOffered; }
    virtual DWORD ResumeBatch() { return kNotOffered; }
    virtual DWORD EndBatch() { return kNotOffered; }
    // The default leaves the target of the pointer untouched, so the caller has to initialise it.
    virtual DWORD GetBatchState(int*) { return kNotOffered; }
    virtual DWORD GetBatchFlowSource(int*) { return kNotOffered; }
    virtual DWORD AreStageOutputsAssigned(bool*) { return kNotOffered; }
    virtual DWORD IsEndBatchSet(bool*) { return kNotOffered; }
    virtual DWORD IsResetOnStartEnabled(bool*) { return kNotOffered; }
    virtual DWORD IsReadyToStart(bool*) { return kNotOffered; }
    // Succeeds by default, unlike the others, because applying calls it even where there is
    // nothing to confirm.
    virtual DWORD ConfirmSelectedPreset() { return 0; }
};
inline constexpr KindFacts kBatcherRunKind{L"BATCHER_RUN", Modbus};
using BatcherRunGroup = GroupOf<kBatcherRunKind, IBatcherRun, class QorGroupBatcherRun, class HartQorGroupBatcherRun>;

struct IBatcherInventory : GroupInterface {
    // Counts from 1, whereas the control numbers above are computed from 0.
    virtual DWORD ResetPresetInventory(int /*preset*/) { return kNotOffered; }  ///< 1 to 6
};
inline constexpr KindFacts kBatcherInventoryKind{L"BATCHER_INVENTORY", Modbus};
using BatcherInventoryGroup = GroupOf<kBatcherInventoryKind, IBatcherInventory, class QorGroupBatcherInventory,
                                      class HartQorGroupBatcherInventory>;
