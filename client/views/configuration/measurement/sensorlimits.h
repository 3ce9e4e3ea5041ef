#pragma once
#include "client/device/kinds/groupbase.h"

namespace SensorLimitsDialog {
/// Of each quantity the lower limit's value. Its label stands before it, its unit behind; then the next two rows.
enum Id : int { MassFlow = 2600, VolumeFlow = 2609, Density = 2618, Temperature = 2627 };
enum Limit : int { Lower = 0, Upper = 3, MinSpan = 6 };
constexpr Id LimitOf(Id quantity, Limit limit) { return Id(int(quantity) + int(limit)); }
constexpr Id UnitOf(Id quantity, Limit limit) { return Id(LimitOf(quantity, limit) + 1); }
}  // namespace SensorLimitsDialog

inline constexpr KindFacts kConfigSensorLimitsKind{L"SENSOR_LIMITS", Modbus};
using ConfigSensorLimitsGroup = GroupOf<kConfigSensorLimitsKind, INothing, class QorGroupConfigSensorLimits>;
