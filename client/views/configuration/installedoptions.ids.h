/*
 * Gives the control numbers of the installed options dialog without the group; installedoptions.h
 * defines the same enum, so one source can't include both.
 */
#pragma once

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
