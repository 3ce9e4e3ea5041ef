// The controls of all calibration dialogs.
#pragma once

namespace CalibrationControls {
enum Id : int {
    Instruction = 1000,
    Calibrate = 1031,
    InProgress = 1334,
    Failure = 1335,
    Outcome = 1336,
    Density = 1883,
    DensityUnit = 1884,
    Reference = 1051,  ///< typed by the user
    ReferenceUnit = 1053,
};
}

namespace ZeroDialog {
// The numbers agree with calibration.h. Change them in both, or the same name would stand for
// different controls depending on the header.
enum Id : int {
    ZeroingTime = 1001,
    DeviationLimit = 1002,
    DeviationLimitLabel = 1034,
    DeviationLimitUnit = 1017,
    Offset = 1003,
    Deviation = 1004,
    FactoryOffset = 1006,
    FactoryOffsetLabel = 1015,
    FactoryOffsetUnit = 1019,
    Flow = 1005,
    FlowUnit = 1030,
    DriveGain = 1333,
    DriveGainUnit = 1343,
    Stop = 1465,
    RestoreFactory = 1222,
    RestorePrior = 2215,
};
}

namespace DensityPointDialog {
enum Id : int { D = 1024, K = 1027, CalNumber = 1028 };
}

namespace FlowingDensityDialog {
enum Id : int { Factor = 1041, LeastFlow = 1037, LeastFlowUnit = 1029, MassFlow = 1467, MassFlowUnit = 1246 };
}

namespace TemperatureCalDialog {
enum Id : int { Temperature = 1050, TemperatureUnit = 1052 };
}

namespace ViscosityCalDialog {
enum Id : int { Viscosity = 1786, ViscosityUnit = 1787, Pressure = 1789, PressureUnit = 1790 };
}

namespace AocDialog {
enum Id : int { Training = 2107, Save = 2163 };
}
