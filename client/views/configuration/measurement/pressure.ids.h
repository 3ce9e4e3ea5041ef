#pragma once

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
