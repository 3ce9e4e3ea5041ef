/*
 * Gives the numbers of the controls on the wizards' first page and declares the device group that
 * reads and writes the low density cutoff. The group type joins one interface to two
 * implementations, one of them for HART. A caller works through the interface and must be ready
 * for kNotOffered.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

struct Loan;

/// The first page of both wizards.
namespace MeterDialog {
// clang-format off
enum : int {
    // Label, value and unit have numbers of their own where a row must be renamed or hidden as a
    // whole. A number must stay unique within the dialog, since controls are looked up by it.
    Tag = 1022, TransmitterModel = 1020, SensorSerial = 1019, FlowDamping = 1049, FlowCal = 1052,
    TransmitterSerialLabel = 2648, TransmitterSerial = 1021,
    CoreIdLabel = 1622, CoreId = 1621,
    SensorModelLabel = 2352, SensorModel = 1018,
    MassFactorLabel = 1036, MassFactor = 1037,
    DensityFactorLabel = 2637, DensityFactor = 1026,
    VolumeFactorLabel = 2638, VolumeFactor = 1025,
    DensityDampingLabel = 2639, DensityDamping = 1028, DensityDampingUnit = 2640,
    K1Label = 1056, K1 = 1055, K1Unit = 2641,
    K2Label = 1058, K2 = 1057, K2Unit = 2642,
    D1Label = 1079, D1 = 1077, D1Unit = 2643,
    D2Label = 1080, D2 = 1078, D2Unit = 2644,
    DensityCalLabel = 1489, DensityCal = 1490,
    ZeroBox = 2646,
    CurrentZeroLabel = 2598, CurrentZero = 1027, CurrentZeroUnit = 2551,
    FactoryZeroLabel = 2550, FactoryZero = 1029, FactoryZeroUnit = 2552,
    PreviousZeroLabel = 2599, PreviousZero = 1030, PreviousZeroUnit = 2553,
    ViewResults = 2537,
};
// clang-format on
}  // namespace MeterDialog

// Meter verification. Numbers in texts have "C" form; a float that isn't live is not a number.
struct IFcfvP1DeviceCfg : GroupInterface {
    // These defaults answer for a device without the cutoff; an implementation overrides what it
    // supports. The output arguments stay untouched here, so check the result before using them.
    virtual DWORD WriteLowDensityCutoff(const CString& /*value*/) { return kNotOffered; }
    virtual DWORD GetLowDensityCutoff(CString*) { return kNotOffered; }
    virtual DWORD DescribeCutoffLoan(const CString& /*former*/, Loan&) { return kNotOffered; }
    // The default -1 stands for no unit.
    virtual int GetLowDensityCutoffUnit() { return -1; }  ///< of these texts
};
inline constexpr KindFacts kFcfvP1DeviceConfigKind{L"FCFV_P1_DEVICE_CONFIG", Modbus};
using FcfvP1DeviceConfigGroup = GroupOf<kFcfvP1DeviceConfigKind, IFcfvP1DeviceCfg, class QorGroupFcfvP1DeviceConfig,
                                        class HartQorGroupFcfvP1DeviceConfig>;
