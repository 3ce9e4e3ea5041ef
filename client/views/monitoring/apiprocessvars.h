/*
 * Numbers the controls of the API process variables page and names the group that supplies its
 * values. The page's layout uses these numbers, so value, unit and lamp are matched by them alone.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace ApiProcessVarsDialog {
enum Id : int {
    ReferenceTemperature = 1431,
    ReferenceTemperatureUnit = 1539,
    VolumeFlow = 1449,
    VolumeFlowUnit = 1019,
    VolumeTotal = 1450,
    VolumeTotalUnit = 1020,
    VolumeInventory = 1451,
    VolumeInventoryUnit = 1021,
    AverageDensity = 1447,
    AverageDensityUnit = 1009,
    AverageTemperature = 1448,
    AverageTemperatureUnit = 1010,
    ReferenceTemperature2 = 1432,
    ReferenceTemperature2Unit = 1540,
    ReferenceDensity = 1005,
    ReferenceDensityUnit = 1025,
    CtlFactor = 1011,
    DensityOutside = 1342,
    DensityOutsideText = 1879,
    TemperatureOutside = 1343,
    TemperatureOutsideText = 1880,
};
}

/* Lists both protocols; the group type below accordingly names one class for each. */
inline constexpr KindFacts kApiProcessVarsKind{L"API_PROCESS_VAR", Modbus | Hart};
using ApiProcessVarsGroup =
    GroupOf<kApiProcessVarsKind, INothing, class QorGroupApiProcessVars, class HartQorGroupApiProcessVars>;
