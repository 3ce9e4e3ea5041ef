#pragma once

namespace SensorDialog {
enum Id : int {
    SerialNumber = 1214,
    Material = 1215,
    Liner = 1216,
    Flange = 1218,
    SensorModel = 1158,
};
}
