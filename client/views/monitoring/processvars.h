// Controls of the process-variable screens, as the groups fill them.
#pragma once
#include "client/device/kinds/groupbase.h"

namespace ProcessVarsDialog {
// An id needs to be unique within its own dialog only: 1029 is a unit here but the flow in
// FrequencyInputDialog, and 1004 is the density here but the flow's unit there. A unit's id can't
// be worked out from its value's: GasFlow 1032 has its unit at 1033, while GasTotal 1035 has it at
// 1034.
enum Id : int {
    MassFlow = 1026,
    MassFlowUnit = 1003,
    MassTotal = 1027,
    MassTotalLabel = 1024,
    MassTotalUnit = 1293,
    MassInventory = 1028,
    MassInventoryLabel = 1025,
    MassInventoryUnit = 1294,
    VolumeBox = 1012,
    VolumeFlow = 1016,
    VolumeFlowUnit = 1019,
    VolumeTotal = 1017,
    VolumeTotalLabel = 1014,
    VolumeTotalUnit = 1020,
    VolumeInventory = 1018,
    VolumeInventoryLabel = 1015,
    VolumeInventoryUnit = 1021,
    GasFlow = 1032,
    GasFlowUnit = 1033,
    GasTotal = 1035,
    GasTotalUnit = 1034,
    GasInventory = 1038,
    GasInventoryUnit = 1037,
    Density = 1004,
    DensityUnit = 1009,
    Temperature = 1006,
    TemperatureUnit = 1010,
    PressureLabel = 1040,
    Pressure = 1041,
    PressureUnit = 1122,
    ViscosityLabel = 1042,
    Viscosity = 1043,
    ViscosityUnit = 1123,
    ExternalTemperatureLabel = 1754,
    ExternalTemperature = 1755,
    ExternalTemperatureUnit = 1029,
};
}
namespace FlowOnlyDialog {  // of the models with one flow and one total
enum Id : int {
    Flow = 1477,
    FlowUnit = 1478,
    Total = 1480,
    TotalUnit = 1481,
    // Density and temperature keep the four numbers they have in ProcessVarsDialog, so a change to
    // one of them belongs in both lists.
    Density = 1004,
    DensityUnit = 1009,
    Temperature = 1006,
    TemperatureUnit = 1010,
};
}
namespace FrequencyInputDialog {
// These numbers overlap with ProcessVarsDialog, so the two sets must not meet in one dialog.
enum Id : int {
    Flow = 1029,
    FlowUnit = 1004,
    Total = 1030,
    TotalLabel = 1073,
    TotalUnit = 1295,
    Inventory = 1031,
    InventoryLabel = 1346,
    InventoryUnit = 1296,
};
}

// The five group types below share this kind. Three of them name a plain and a Hart class, while
// those of Sorn and Wend name a Hart class alone.
inline constexpr KindFacts kProcessVarsKind{L"PROCESS_VARS", Modbus};
using ProcessVarsMossGroup =
    GroupOf<kProcessVarsKind, INothing, class QorGroupProcessVarsMoss, class HartQorGroupProcessVarsMoss>;
using ProcessVarsTarnGroup =
    GroupOf<kProcessVarsKind, INothing, class QorGroupProcessVarsTarn, class HartQorGroupProcessVarsTarn>;
using ProcessVarsVeyraGroup =
    GroupOf<kProcessVarsKind, INothing, class QorGroupProcessVarsVeyra, class HartQorGroupProcessVarsVeyra>;
using ProcessVarsSornGroup = GroupOf<kProcessVarsKind, INothing, class HartQorGroupProcessVarsSorn>;
using ProcessVarsWendGroup = GroupOf<kProcessVarsKind, INothing, class HartQorGroupProcessVarsWend>;
