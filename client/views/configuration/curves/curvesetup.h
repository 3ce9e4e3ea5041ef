/*
 * Gives the controls of the setup tab their dialog ids and names the two item groups on which its
 * pages are built. Both groups share the same facts of their kind, with Modbus as the protocol,
 * and differ in their class.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace CurveSetupDialog {
// One set for both dialogs. ResetAll and the four from DensityLow to TemperatureHigh have a
// control in the nickel dialog alone.
enum Id : int {
    ActiveCurve = 1514,
    Derived = 1537,
    Variables = 1515,
    Advanced = 1528,
    Locked = 2212,
    ResetAll = 1529,
    SelectedCurve = 1538,
    Name = 1516,
    Reference = 1431,
    ReferenceUnit = 1539,
    WaterTemperature = 1518,
    WaterTemperatureUnit = 1540,
    WaterDensity = 1520,
    WaterDensityUnit = 1541,
    AlarmLimit = 1519,
    DensityLow = 2214,
    DensityHigh = 2216,
    TemperatureLow = 2213,
    TemperatureHigh = 2217,
    Slope = 1521,
    Offset = 1522,
    ConcentrationUnits = 1542,
    SpecialUnit = 1524,
    ViewNote = 2328,
    Save = 1293,
    Load = 1294,
};
}  // namespace CurveSetupDialog

inline constexpr KindFacts kConfigEDKind{L"ED", Modbus};
using ConfigEDGroup = GroupOf<kConfigEDKind, INothing, class QorGroupConfigED>;
using ConfigEDNickelGroup = GroupOf<kConfigEDKind, INothing, class QorGroupConfigEDNickel>;
