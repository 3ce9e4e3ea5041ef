/*
 * Holds the control ids, the codes of the hidden edits and the group types for the flow pages.
 * Pages for transmitters with mass and volume flow ask IConfigFlow about entrained gas and the
 * frequency output; those for one flow ask IConfigOneFlow whose damping it is. All groups share
 * one kind and differ in interface and implementation.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace FlowDialog {
// Ids need to be unique within one dialog, not across tabs: 1062 is GasCutoff here and a unit
// label on the density tab.
enum Id : int {
    Direction = 1219,
    Damping = 1049,
    CalFactor = 1052,
    MassCutoff = 1029,
    MassCutoffUnit = 1031,
    MassUnits = 1220,
    MassFactor = 1037,
    DensityFactor = 1041,
    VolumeFactor = 1038,
    SwitchVariable = 1502,
    SwitchSetpoint = 1284,
    SwitchUnit = 1317,
    VolumeCutoff = 1034,
    VolumeCutoffUnit = 1035,
    VolumeUnits = 1221,
    VolumeType = 1222,
    GasCutoff = 1062,
    GasCutoffUnit = 1063,
    GasUnits = 1223,
    GasDensity = 1058,
    GasDensityUnit = 1059,
    GasWizard = 2387,
    GasWizardNote = 2388,
    EntrainedGas = 2264,
    EntrainedGasNote = 2265,
    // Hidden: what the box for entrained gas writes
    PrimaryFaultAction = 2266,
    SecondaryFaultAction = 1043,
    FrequencyFaultAction = 1045,
    DigitalFaultAction = 1044,
    UpdateRate = 1475,
    FastVariable = 1046,
    // Of the models that measure one flow
    Cutoff = 1486,
    CutoffUnit = 1487,
    FlowUnits = 1488,
};
/// What those hidden edits hold.
enum : int { kDownscale = 1, kNoFaultAction = 4, kNoDigitalFaultAction = 5, kNormalRate = 20, kSpecialRate = 100 };
}  // namespace FlowDialog

struct IConfigFlow : GroupInterface {
    // The page ticks its box from this answer, so a group that does not override it shows the box
    // cleared.
    virtual bool IsEntrainedGasHandlingConfigured() { return false; }
    virtual bool HasFrequencyOutput() { return false; }
};
struct IConfigOneFlow : GroupInterface {
    // The default of true leaves damping open for editing; a group whose transmitter can have
    // another primary variable has to override it.
    virtual bool IsFlowPrimary() { return true; }  ///< such a transmitter damps its primary variable
};
inline constexpr KindFacts kConfigFlowKind{L"CONFIG_FLOW"};
using ConfigFlowGroup = GroupOf<kConfigFlowKind, IConfigFlow, class QorGroupConfigFlow, class HartQorGroupConfigFlow>;
using ConfigFlowSornGroup = GroupOf<kConfigFlowKind, IConfigOneFlow, class HartQorGroupConfigFlowSorn>;
using ConfigFlowWendGroup = GroupOf<kConfigFlowKind, IConfigOneFlow, class HartQorGroupConfigFlowWend>;
