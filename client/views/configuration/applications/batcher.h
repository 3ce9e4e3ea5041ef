#pragma once
#include "client/device/kinds/groupbase.h"

namespace BatcherDialog {
enum Id : int {
    FlowSource = 1986,
    EnableBatch = 1987,
    ResetOnStart = 1994,
    CountUp = 1995,
    EnableEndWarning = 1996,
    EnableAoc = 1997,
    EnableOverrun = 1999,
    LockoutTarget = 1998,
    IgnoreSourceAlarms = 2000,
    AutoPrint = 2144,
    NoFlowTimeout = 1989,
    Stages = 1991,
    Decimals = 1993,
    MaximumTarget = 2031,
    MaximumTargetUnit = 2032,
    AlarmTimeout = 2028,
    ConfigureBy = 2002,
    Preset = 2006,
    // Of the chosen preset
    EnablePreset = 2007,
    PresetName = 2009,
    Target = 2011,
    TargetUnit = 2012,
    OpenPrimary = 2015,
    OpenPrimaryUnit = 2033,
    OpenPrimaryPercent = 2701,
    OpenSecondary = 2017,
    OpenSecondaryUnit = 2034,
    OpenSecondaryPercent = 2702,
    ClosePrimary = 2019,
    ClosePrimaryUnit = 2035,
    ClosePrimaryPercent = 2703,
    EndWarning = 2021,
    EndWarningUnit = 2036,
    EndWarningPercent = 2704,
    Overrun = 2023,
    OverrunUnit = 2024,
    DensityCurve = 2026,
};
}  // namespace BatcherDialog

struct IConfigBatcher : GroupInterface {
    virtual DWORD SelectPresetConfigIndex(int /*code*/) { return kNotOffered; }
};
inline constexpr KindFacts kConfigBatcherKind{L"CONFIG_BATCHER", Modbus};
using ConfigBatcherGroup =
    GroupOf<kConfigBatcherKind, IConfigBatcher, class QorGroupConfigBatcher, class HartQorGroupConfigBatcher>;
