#pragma once
#include "client/device/kinds/groupbase.h"

namespace PressureDialog {
enum Id : int {
    FlowFactor = 1166,
    DensityFactor = 1041,
    CalPressure = 1165,
    CalPressureUnit = 1775,
    PressureUnits = 1222,
    External = 1044,
    ExternalUnit = 1122,
    PressureAt4mA = 1484,
    PressureAt4mAUnit = 1123,
    PressureAt20mA = 1486,
    PressureAt20mAUnit = 1124,
};
inline constexpr int kFactorDecimals = 7;
}  // namespace PressureDialog

struct IConfigPressure : GroupInterface {
    virtual bool IsPressureCompensationEnabled() { return false; }
    virtual int GetPollingControlCode() { return -1; }
};
inline constexpr KindFacts kConfigPressureKind{L"PRESSURE"};
using ConfigPressureGroup =
    GroupOf<kConfigPressureKind, IConfigPressure, class QorGroupConfigPressure, class HartQorGroupConfigPressure>;
using ConfigPressureTarnGroup = GroupOf<kConfigPressureKind, IConfigPressure, class QorGroupConfigPressureTarn,
                                        class HartQorGroupConfigPressureTarn>;
using ConfigPressureFBus_PBus_CobaltGroup =
    GroupOf<kConfigPressureKind, IConfigPressure, class QorGroupConfigPressureFBus_PBus_Cobalt,
            class HartQorGroupConfigPressureFBus_PBus_Cobalt>;
using ConfigPressureRevLT20Group = GroupOf<kConfigPressureKind, IConfigPressure, class QorGroupConfigPressureRevLT20,
                                           class HartQorGroupConfigPressureRevLT20>;
