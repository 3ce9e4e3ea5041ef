/*
 * Describes the core processor's diagnostics as two sets of groups: one for readings, and one for
 * settings that can be written and that also resets the lifetime statistics. A screen pairs a
 * group from each set and finds its controls by the ids here. Label and unit ids are computed from
 * the value's id, so the enum lists values, edits, lights and buttons only. Some ids belong to one
 * kind of core, and the same number may mean something else on the other.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace CoreDiagnosticsDialog {
enum Id : int {
    Revision = 1101,
    UniqueId = 1103,
    DeltaT = 1007,
    TubeFrequency = 1009,
    DriveGain = 1024,
    DriveDac = 1019,
    DriveCurrent = 1028,
    LeftPickoff = 1020,
    RightPickoff = 1021,
    InputVoltage = 1027,
    // The four names after this one count up from it, to Watchdogs at 1406. A name inserted among
    // them would shift the rest, and 1407 is already taken.
    PoweredOnTime = 1402,
    PowerCycles,
    BadConfigurations,
    BadPowerdowns,
    Watchdogs,
    LineResistance = 1413,
    MeterResistance = 1417,
    WireResistance = 1407,
    FixedResistance = 1418,
    LineTemperature = 1013,
    MeterTemperature = 1012,
    BoardTemperature = 1026,
    BoardMin = 1399,
    BoardMax,
    BoardAverage,
    // Runs to 1416, directly below MeterResistance at 1417.
    SensorMin = 1414,
    SensorMax,
    SensorAverage,
    UpdateRate = 1005,
    ElectronicOffset = 1408,
    DriveI = 1409,  // a standard core's can be changed; an enhanced core has overrides for them
    DriveP = 1410,
    AmplitudeOverride = 1411,
    FailureTimeout = 1412,
    ActualAmplitude = 1421,
    ResetStatistics = 1558,
    RestoreButton = 1292,
    ApplyButton = 1874,

    // Of a standard core
    FrequencyOverride = 1419,
    // Shares 1422 with SensorMaxEver. No dialog may hold both: the standard layout uses this one
    // and the enhanced layout the other.
    ActualFrequency = 1422,
    LowAmplitude = 2153,
    Clipping = 2146,
    AmplitudeMismatch,
    PhaseOutOfRange,
    FrequencyOutOfRange,

    // Of an enhanced core
    Checksum = 2620,
    LeftPickoffPeak = 1030,
    RightPickoffPeak = 1032,
    BoardMaxEver = 1420,
    SensorMaxEver = 1422,
    DrivePOverride = 2415,
    DriveIOverride,
};
// The position is the bit number and the value is the light's id, so the unsorted order has to
// stay. Some of these numbers are also named lights of a standard core.
inline constexpr int kSensorStatus[] = {2146, 2369, 2365, 2367, 2371, 2154, 2150, 2155,
                                        2152, 2151, 2156, 2153, 2158, 2157, 2159, 2160};  // lights, by bit
// The offsets keep the ranges apart as long as control ids stay below 5000: labels then end before
// 15000, where units begin.
constexpr Id LabelOf(int control) { return Id(10000 + control); }
constexpr Id UnitOf(int control) { return Id(15000 + control); }
}  // namespace CoreDiagnosticsDialog

inline constexpr KindFacts kCPDiagnosticsKind{L"CP_DIAGNOSTICS", Modbus};
using CPDiagnosticsGroup = GroupOf<kCPDiagnosticsKind, INothing, class QorGroupCPDiagnostics>;
using CPDiagnosticsCobaltGroup = GroupOf<kCPDiagnosticsKind, INothing, class QorGroupCPDiagnosticsCobalt>;
using CPDiagnosticsFjordaGroup = GroupOf<kCPDiagnosticsKind, INothing, class QorGroupCPDiagnosticsFjorda>;

// A group that can't reset the statistics inherits the refusal, which the page reports.
struct IChangeableCPDiagnostics : GroupInterface {
    virtual DWORD ResetLifetimeStats() { return kNotOffered; }
};
inline constexpr KindFacts kChangeableCPDiagnosticsKind{L"CHANGEABLE_CP_DIAGNOSTICS", Modbus};
using ChangeableCPDiagnosticsGroup =
    GroupOf<kChangeableCPDiagnosticsKind, IChangeableCPDiagnostics, class QorGroupChangeableCPDiagnostics>;
using ChangeableCPDiagnosticsFjordaGroup =
    GroupOf<kChangeableCPDiagnosticsKind, IChangeableCPDiagnostics, class QorGroupChangeableCPDiagnosticsFjorda>;
