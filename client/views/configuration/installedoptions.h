/*
 * Numbers the controls of the installed options dialog and names the group behind it, with one
 * class for Modbus and one for HART.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace InstalledOptionsDialog {
enum Id : int {
    CustodyTransfer = 1747,
    FlowOnly = 1748,
    DensityOnly = 1749,
    ApiEnabled = 1750,
    EnhancedDensityEnabled = 1582,
    DiscreteBatcher = 1583,
    StandardCurves = 1585,
    FrequencyInputOnly = 1584,
    PidFunctionBlock = 1586,
    AdvancedDiagnostics = 1587,
    Noc = 1588,
    MeterVerification = 1589,
    DeviceName = 1752,
    Revision = 1753,
    FeatureKey = 2004,
};
}

/* The group is offered over both protocols, which is why the alias below names two classes. */
inline constexpr KindFacts kInstalledOptionsKind{L"INSTALLED_OPTIONS", Modbus | Hart};
using InstalledOptionsGroup =
    GroupOf<kInstalledOptionsKind, INothing, class QorGroupInstalledOptions, class HartQorGroupInstalledOptions>;
