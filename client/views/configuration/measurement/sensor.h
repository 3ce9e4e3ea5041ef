#pragma once
#include "client/device/kinds/groupbase.h"

namespace SensorDialog {
enum Id : int {
    SerialNumber = 1214,
    Material = 1215,
    Liner = 1216,
    Flange = 1218,
    SensorModel = 1158,
};
}

inline constexpr KindFacts kConfigSensorKind{L"CONFIG_SENSOR"};
using ConfigSensorGroup =
    GroupOf<kConfigSensorKind, INothing, class QorGroupConfigSensor, class HartQorGroupConfigSensor>;
