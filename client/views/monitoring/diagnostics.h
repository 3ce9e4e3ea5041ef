/*
 * Numbers the controls of the diagnostic page and declares its group, which adds no operations and
 * has one implementation each for Modbus and HART.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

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

inline constexpr KindFacts kDiagnosticInfoKind{L"DIAGNOSTIC_INFO", Modbus | Hart};
using DiagnosticInfoGroup =
    GroupOf<kDiagnosticInfoKind, INothing, class QorGroupDiagnosticInfo, class HartQorGroupDiagnosticInfo>;
