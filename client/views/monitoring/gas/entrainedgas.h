/*
 * Names the controls of the gas screen and declares what it needs from the device: the live
 * readings with their units, the sensor's identity, and the trigger with its buffer. Whatever a
 * group doesn't override answers kNotOffered, which the screen treats as a missing value or a
 * failure. The kind covers Modbus and HART, with a group class for each.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace GasDialog {
enum Id : int {
    Graph = 2780,
    /* Numbered so that each tick box and its edit box are five apart: 2782 goes with 2787, and
       2786 with 2791. */
    UseLiquidDensity = 2782,
    UseLinePressure,
    UsePressureDrop,
    UseDiameter,
    UseVaporPressure,
    LiquidDensity = 2787,
    LinePressure,
    PressureDrop,
    Diameter,
    VaporPressure,
    GasLight = 2794,
    SeverityText = 2796,
    AdviceText = 2797,
    HistoryButton = 2800,
    TriggerButton = 1472,
};
}

struct IEntrainedGasAnalyst : GroupInterface {
    virtual DWORD GetDriveGain(float*) { return kNotOffered; }
    virtual DWORD GetTemperature(float*) { return kNotOffered; }
    virtual DWORD GetTemperatureUnit(int*) { return kNotOffered; }
    virtual DWORD GetLeftPickoffAmplitude(float*) { return kNotOffered; }
    virtual DWORD GetMassFlowRate(float*) { return kNotOffered; }
    virtual DWORD GetMassFlowUnit(int*) { return kNotOffered; }
    virtual DWORD GetTubeFrequency(float*) { return kNotOffered; }
    virtual DWORD GetDensity(float*) { return kNotOffered; }
    virtual DWORD GetDensityUnit(int*) { return kNotOffered; }
    virtual DWORD GetSensorType(CString*) { return kNotOffered; }
    virtual DWORD GetSensorSerialNumber(int*) { return kNotOffered; }
    virtual DWORD StartTrigger() { return kNotOffered; }
    /* Chooses which captured sample the buffer items hold, so it comes before reading them. */
    virtual DWORD SelectBufferSample(int /*index*/) { return kNotOffered; }
};
inline constexpr KindFacts kEntrainedGasAnalystKind{L"H_ENTRANED_GAS_ANALYST", Modbus | Hart};
using EntrainedGasAnalystGroup = GroupOf<kEntrainedGasAnalystKind, IEntrainedGasAnalyst,
                                         class QorGroupEntrainedGasAnalyst, class HartQorGroupEntrainedGasAnalyst>;
