#pragma once

namespace DiagnosticsDialog {  // also of the transmitter's own data logger
enum Id : int {
    SensorModel = 1158,
    LeftPickoff = 1204,
    LiveZero = 1285,
    TubeFrequency = 1331,
    RightPickoff = 1332,
    DriveGain = 1333,
    PickoffUnit = 1343,
    MassFlowUnit = 1344,
};
}
