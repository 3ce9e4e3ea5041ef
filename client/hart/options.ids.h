// Controls that the groups fill. The screens' tables use the same names.
#pragma once

namespace InstalledOptionsDialog {
enum Id { ApiEnabled = 1750, EnhancedDensityEnabled = 1582, FeatureKey = 2004 };
}
namespace PreferencesDialog {
enum Id {
    CopperRTD = 1163,
    PressureCompensation = 1583,
    InventoryReset = 1584,
    ExternalTemperature = 1585,
};
}
namespace DeviceDataLoggerDialog {
enum Id {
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
