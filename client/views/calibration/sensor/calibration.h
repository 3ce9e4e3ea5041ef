// The controls of all calibration dialogs.
#pragma once
#include "client/device/kinds/groupbase.h"

namespace CalibrationControls {
// A number here both places a control in a template and finds its item through
// FindItemByControl(). A dialog uses these together with the enum of its own namespace, so the
// numbers of the two must not clash. The enums are unscoped so that they convert to int without a
// cast.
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
    // Constant() tries this one last, after Offset, K and Factor, so a group that binds one of
    // those is compared by that one.
    HiddenFactor = 1054,  ///< no control: the group binds what the calibration changes, so that the screen can compare
};
}

namespace ZeroDialog {
// Offset is what a zero calibration is judged by: the base notes its value at the start and
// compares it with the one read after the end.
enum Id : int {
    ZeroingTime = 1001,
    ZeroingTimeUnit = 1013,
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
    // Without a light: the outcome names them
    TooLow = 1340,
    // FailureText() finds this reason by its own light or in the failure's word, where the bits
    // follow in the order failure, TooLow, TooHigh, TooNoisy. If that word is 5 once the failure's
    // bit is the lowest, bits 0 and 2 are set: the failure and TooHigh are named, provided the
    // status page lists them.
    TooHigh = 1341,
    TooNoisy = 1342,
};
}

namespace DensityPointDialog {
// D is typed and K is only shown. K is also the constant whose change tells a calibration that
// worked from one that did nothing.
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

// The default bodies answer kNotOffered, so a group overrides only what its transmitter can do.
// The dialogs take 0 as success. The same holds for the other interfaces below.
struct ICalAOC : GroupInterface {
    virtual DWORD StartAocCalibration() { return kNotOffered; }
    virtual DWORD SaveAocCalibration() { return kNotOffered; }
};
// In the alias below, the word "class" before a group's name declares it on the spot, so this
// header needs no include of the groups. They must be defined in the global namespace, or they
// would be other classes.
inline constexpr KindFacts kCalAOCKind{.name = L"AOC CAL", .active = Modbus, .hartName = L"AOC_CAL"};
using CalAOCGroup = GroupOf<kCalAOCKind, ICalAOC, class QorGroupCalAOC, NoGroup>;

struct ICalFlow : GroupInterface {
    virtual DWORD PerformAutoZero() { return kNotOffered; }
    virtual DWORD StopAutoZero() { return kNotOffered; }
    virtual DWORD RestoreFactoryZero() { return kNotOffered; }
    // The caller has to bring the earlier offset, since no call of this interface returns it.
    virtual DWORD RestorePriorZero(float /*zeroOffset*/) { return kNotOffered; }
};
// Three aliases share these facts, so a change here reaches the groups of all of them.
inline constexpr KindFacts kCalFlowKind{.name = L"FLOW CAL", .active = Modbus, .hartName = L"FLOW_CAL"};
using CalFlowGroup = GroupOf<kCalFlowKind, ICalFlow, class QorGroupCalFlow, class HartQorGroupCalFlow>;
using CalFlowSornGroup = GroupOf<kCalFlowKind, ICalFlow, class HartQorGroupCalFlowSorn>;
using CalFlowWendGroup = GroupOf<kCalFlowKind, ICalFlow, class HartQorGroupCalFlowWend>;

// The call carries no reference value. What the user edited must already be written, which the
// dialog does with Apply() before it starts.
struct ICal : GroupInterface {
    virtual DWORD PerformCalibration() { return kNotOffered; }
};
inline constexpr KindFacts kCalDensityPoint1Kind{L"DENSITY CAL - POINT 1", Modbus};
using CalDensityPoint1Group =
    GroupOf<kCalDensityPoint1Kind, ICal, class QorGroupCalDensityPoint1, class HartQorGroupCalDensityPoint1>;

// PerformCalibration() comes first, then the samples in rising order of step. The dialog stops at
// the first result other than 0. It passes an empty calNumber each time, so text in it means that
// the new number was computed, even if the result tells of a lost answer.
struct ICalDensitySorn : GroupInterface {
    virtual DWORD PerformCalibration() { return kNotOffered; }
    /// Step 1 begins; step 100 computes the sensor's new calibration number and writes it.
    virtual DWORD ProcessDensityCalSample(int /*step*/, float /*referenceDensity*/, CString* /*calNumber*/) {
        return kNotOffered;
    }
};
// The name is the same as in kCalDensityPoint1Kind and only the second field differs, so the name
// alone can't tell the two apart.
inline constexpr KindFacts kHartCalDensityPoint1Kind{L"DENSITY CAL - POINT 1", Hart};
using CalDensityPoint1WendGroup = GroupOf<kHartCalDensityPoint1Kind, ICal, class HartQorGroupCalDensityPoint1Wend>;
using CalDensityPoint1SornGroup =
    GroupOf<kHartCalDensityPoint1Kind, ICalDensitySorn, class HartQorGroupCalDensityPoint1Sorn>;

// This group has the interface with samples, while points 1, 3 and 4 have ICal under their Modbus
// facts. The dialog template CalDensityPoint fits both, because it calls nothing but
// PerformCalibration().
inline constexpr KindFacts kCalDensityPoint2Kind{L"DENSITY CAL - POINT 2", Modbus};
using CalDensityPoint2Group =
    GroupOf<kCalDensityPoint2Kind, ICalDensitySorn, class QorGroupCalDensityPoint2, class HartQorGroupCalDensityPoint2>;

inline constexpr KindFacts kHartCalDensityPoint2Kind{L"DENSITY CAL - POINT 2", Hart};
using CalDensityPoint2WendGroup = GroupOf<kHartCalDensityPoint2Kind, ICal, class HartQorGroupCalDensityPoint2Wend>;
using CalDensityPoint2SornGroup =
    GroupOf<kHartCalDensityPoint2Kind, ICalDensitySorn, class HartQorGroupCalDensityPoint2Sorn>;

inline constexpr KindFacts kCalDensityPoint3Kind{L"DENSITY CAL - POINT 3", Modbus};
using CalDensityPoint3Group =
    GroupOf<kCalDensityPoint3Kind, ICal, class QorGroupCalDensityPoint3, class HartQorGroupCalDensityPoint3>;

inline constexpr KindFacts kCalDensityPoint4Kind{L"DENSITY CAL - POINT 4", Modbus};
using CalDensityPoint4Group =
    GroupOf<kCalDensityPoint4Kind, ICal, class QorGroupCalDensityPoint4, class HartQorGroupCalDensityPoint4>;

// Here the reference travels with the call, so an override takes it from the argument and not from
// a register written before.
struct ICal2 : GroupInterface {
    virtual DWORD PerformCalibration(const VARIANT& /*reference*/) { return kNotOffered; }
};
inline constexpr KindFacts kCalDensityFDKind{L"DENSITY CAL - FLOWING DENSITY", Modbus};
using CalDensityFDGroup = GroupOf<kCalDensityFDKind, ICal2, class QorGroupCalDensityFD, class HartQorGroupCalDensityFD>;

inline constexpr KindFacts kCalTemperatureOffsetKind{L"TEMPERATURE OFFSET CAL", Modbus};
using CalTemperatureOffsetGroup = GroupOf<kCalTemperatureOffsetKind, ICal2, class QorGroupCalTemperatureOffset,
                                          class HartQorGroupCalTemperatureOffset>;

inline constexpr KindFacts kCalTemperatureSlopeKind{L"TEMPERATURE SLOPE CAL", Modbus};
using CalTemperatureSlopeGroup =
    GroupOf<kCalTemperatureSlopeKind, ICal2, class QorGroupCalTemperatureSlope, class HartQorGroupCalTemperatureSlope>;

inline constexpr KindFacts kCalViscosityOffsetKind{L"VISCOSITY OFFSET CAL", Modbus};
using CalViscosityOffsetGroup =
    GroupOf<kCalViscosityOffsetKind, ICal2, class QorGroupCalViscosityOffset, class HartQorGroupCalViscosityOffset>;

inline constexpr KindFacts kCalViscositySlopeKind{L"VISCOSITY SLOPE CAL", Modbus};
using CalViscositySlopeGroup =
    GroupOf<kCalViscositySlopeKind, ICal2, class QorGroupCalViscositySlope, class HartQorGroupCalViscositySlope>;
