/*
 * Gives the client one interface to a transmitter's data logger, along with the numbers of the
 * capture screen's controls. DeviceDataLoggerGroup ties the interface to two implementing classes,
 * for a kind marked for both Modbus and HART. Buffered values take two steps: SelectBufferSample
 * picks a sample, then GetBufferValue answers for one slot of it, so the order of these calls
 * matters.
 */
#pragma once
#include "client/device/kinds/groupbase.h"
#include <functional>

namespace CaptureDialog {
// An A and its B have no fixed distance, 1 for ValueA and ValueB but 2 for LimitA and LimitB, so
// neither number can be computed from the other.
enum Id : int {
    Add = 1011,
    Remove = 1016,
    SourceList = 1025,
    SelectedList = 1026,
    TriggerNumber = 1030,
    KindA = 1220,
    VariableA = 1221,
    KindB = 1222,
    VariableB = 1223,
    Operator = 1224,
    ClearAll = 1470,
    SaveToFile = 1471,
    ResetTrigger = 1472,
    CloseWindow = 1873,
    ApplyButton = 1874,
    SampleEvery = 2571,
    SampleCount = 2573,
    PercentAfter = 2575,
    OnlyOnce = 2577,
    SlotNotice = 2578,
    CompleteLamp = 2579,
    TakingDataLamp = 2582,
    AwaitingLamp = 2584,
    ValueA = 2586,
    ValueB = 2587,
    ValueLabelA = 2588,
    ValueLabelB = 2589,
    VariableLabelA = 2590,
    VariableLabelB = 2591,
    UnitsLabelA = 2596,
    UnitsLabelB = 2597,
    FreeMemory = 2601,
    NoMemoryLamp = 2604,
    TotalMemory = 2605,
    LimitA = 2607,
    LimitLabelA = 2608,
    LimitB = 2609,
    LimitLabelB = 2610,
    LimitUnitA = 3005,
    LimitUnitB = 3006,
};
}

// What an implementation doesn't override answers kNotOffered, a count of zero or an empty text,
// so a loop over the samples simply does nothing.
struct IDeviceDataLogger : GroupInterface {
    virtual DWORD SelectTriggerIndex(int /*code*/) { return kNotOffered; }
    virtual DWORD StartTrigger() { return kNotOffered; }
    virtual DWORD SelectStorageType(int /*index*/) { return kNotOffered; }
    virtual DWORD WriteStorageTypeValue(int /*value*/) { return kNotOffered; }
    virtual DWORD SelectBufferSample(int /*index*/) { return kNotOffered; }
    virtual int GetSampleCount() { return 0; }
    virtual CString GetBufferValue(int /*slot*/) { return {}; }
    /// For the helper thread, with each refresh until there is none. It may outlast the screen.
    virtual void SetLongWork(std::function<DWORD()>) {}
};
inline constexpr KindFacts kDeviceDataLoggerKind{L"DEVICE_DATALOGGER", Modbus | Hart};
using DeviceDataLoggerGroup = GroupOf<kDeviceDataLoggerKind, IDeviceDataLogger, class QorGroupDeviceDataLogger,
                                      class HartQorGroupDeviceDataLogger>;
