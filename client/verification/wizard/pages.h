// The later pages of both wizards. The two that show operating conditions are structs, so that one template binds both.
#pragma once
#include "client/device/kinds/groupbase.h"

// clang-format off
struct DefinitionDialog {
    // Controls are looked up by these numbers within one dialog only, so an id may return
    // elsewhere with another meaning: 1016 is TestFluid here and VolumeFlow in RunDialog. The
    // operating conditions must keep the enumerator names that RunDialog uses, because a template
    // that takes the struct finds each control by its name: Density gives 2540 here and 1004
    // there.
    enum : int {
        Owner = 1017, Company = 1028, Contact = 1018, Telephone = 1029, TestName = 1025, ProcessFluid = 1015,
        TestNote = 1027, TestFluid = 1016, Limit = 1021,
        MassFlowLabel = 2649, MassFlow = 1030, MassFlowUnit = 2539,
        VolumeFlowLabel = 2647, VolumeFlow = 1019, VolumeFlowUnit = 1024,
        Density = 2540, DensityUnit = 1023, Temperature = 2541, TemperatureUnit = 1031,
        PressureLabel = 2542, Pressure = 2543, PressureUnit = 1032,
        // Known density
        Expected = 2515, ExpectedUnit = 1020, ReferenceCount = 2516,
        KeepReference = 2544, FirstAsReference = 2545, LastAsReference = 2546,
    };
};

// RunPage derives from this struct, so its enumerators are in scope there without a qualifier.
// NameConditions<RunDialog> takes the same struct as a template argument, which a namespace could
// not be.
struct RunDialog {
    enum : int {
        TestName = 1011, TestFluid = 1009,
        MassFlowLabel = 1144, MassFlow = 1026, MassFlowUnit = 1022,
        VolumeFlowLabel = 1145, VolumeFlow = 1016, VolumeFlowUnit = 1021,
        Density = 1004, DensityUnit = 1018, Temperature = 1003, TemperatureUnit = 1019,
        PressureLabel = 2536, Pressure = 1041, PressureUnit = 1023,
        ConfigurationLight = 2526, ConfigurationText = 2535, ConfigurationDetails = 2375,
        ZeroLight = 2527, ZeroText = 2537, ZeroDetails = 2377, ComparisonNote = 1042,
        // Known density
        Expected = 1010, ExpectedUnit = 1024, UpperLimit = 2517, UpperLimitUnit = 1025,
        LowerLimit = 2519, LowerLimitUnit = 1027,
        StartStop = 2374, Samples = 2373, Complete = 2524, ViewGraph = 2376, SlowLine = 3006,
    };
};

namespace DensityResultsDialog {
// A namespace is enough here, as no template is given these ids. They still overlap with those of
// other pages: 2527 is SpecText here but ZeroLight in RunDialog, so the qualifier matters wherever
// two sets are visible.
enum : int {
    SpecLight = 2532, SpecText = 2527, SpcLight = 2533, SpcText = 2531, SpcDetails = 2376,
    StabilityLight = 2411, StabilityText = 2525, StabilityDetails = 2377, Graph = 2534,
};
}
namespace StiffnessResultsDialog {
enum : int { VerdictLight = 2618, VerdictText = 1443, Graph = 2611 };
}
namespace ReportDialog {
// The report page brings these names in with a using directive. Both of its dialog templates are
// built from the same lines, so the ids hold for either wizard.
enum : int { Sheet = 2538, Print = 1031, Save = 1032 };
}

/// The stiffness test, in the wizard and in the window of its own.
namespace StiffnessDialog {
// One set serves two dialogs. Code that runs in the wizard can't count on the last group of ids
// having controls behind them.
enum : int {
    StartAbort = 2420, State = 2421, Percent = 2422, PercentSign = 2625, Progress = 2423, Counter = 2428,
    StatusLight = 2148, StatusText = 2426,
    // The window's alone
    SensorModel = 1018, SensorSerial = 1019, TransmitterModel = 1020, TransmitterSerial = 1021,
    AbortCode = 2431, AbortState = 2418, CloseWindow = 1873,
};
}
namespace OutputPromptDialog {
enum : int { Question = 2152, FaultOutputs = 2418, HoldOutputs = 2419 };
}
// clang-format on

struct IFcfvP2TestDef : GroupInterface {
    // The bodies are what a caller gets from a protocol's class that doesn't override a getter. A
    // unit of -1 marks that case; a quantity of 0 doesn't, since it looks like a measured zero, so
    // the unit is the one to test.
    virtual float GetMassFlowRate() { return 0; }
    virtual int GetMassFlowUnit() { return -1; }
    virtual float GetVolumeFlowRate() { return 0; }
    virtual int GetVolumeFlowUnit() { return -1; }
    virtual float GetDensity() { return 0; }
    virtual int GetDensityUnit() { return -1; }
    virtual float GetTemperature() { return 0; }
    virtual int GetTemperatureUnit() { return -1; }
    virtual float GetPressure() { return 0; }
    virtual int GetPressureUnit() { return -1; }
};
// Being inline, the constant is one object for all source files that include this header, and
// GroupOf instantiated with it is the same type in each of them. The alias below also declares the
// two protocol classes in passing, through the word class in its arguments, so their headers
// aren't needed here.
inline constexpr KindFacts kFcfvP2TestDefKind{.name = L"FCFV_P2_TEST_DEF", .active = Modbus, .hartRate = 1000};
using FcfvP2TestDefGroup =
    GroupOf<kFcfvP2TestDefKind, IFcfvP2TestDef, class QorGroupFcfvP2TestDef, class HartQorGroupFcfvP2TestDef>;

// Adds to the operating conditions what the stiffness test needs to know of the configuration. A
// group of this kind can be passed wherever the plain conditions are expected.
struct IFcfvP2TestDefSI : IFcfvP2TestDef {
    virtual float GetDensityTemperatureCoefficient() { return 0; }
    virtual float GetTemperatureDamping() { return 0; }
    virtual float GetLowFlowCutoff() { return 0; }
    virtual float GetFlowPressureCorrectionFactor() { return 0; }
    virtual float GetDensityPressureCorrectionFactor() { return 0; }
    virtual float GetFlowCalibrationPressure() { return 0; }
    virtual bool IsPressureCompensationEnabled() { return false; }
    virtual float GetFdCalDensity() { return 0; }
    virtual float GetFlowingDensityFactor() { return 0; }
    virtual float GetStiffnessLimitSetpoint() { return 0; }
    // The one write among the getters. A class that doesn't override it answers kNotOffered and
    // not 0, so the caller learns that the limit has not been written.
    virtual DWORD WriteStiffnessLimitSetpoint(const CString& /*value*/) { return kNotOffered; }
};
inline constexpr KindFacts kFcfvP2TestDefSIKind{.name = L"FCFV_P2_TEST_DEF_SI", .active = Modbus, .hartRate = 1000};
using FcfvP2TestDefSIGroup =
    GroupOf<kFcfvP2TestDefSIKind, IFcfvP2TestDefSI, class QorGroupFcfvP2TestDefSI, class HartQorGroupFcfvP2TestDefSI>;

// Takes over the conditions with their defaults unchanged, so code that shows conditions works on
// this group too.
struct IFcfvP3DataCollect : IFcfvP2TestDef {
    virtual float GetFlowCalFactor() { return 0; }
};
inline constexpr KindFacts kFcfvP3DataCollectKind{.name = L"FCFV_P3_DATA_COLLECT", .active = Modbus, .hartRate = 1000};
using FcfvP3DataCollectGroup = GroupOf<kFcfvP3DataCollectKind, IFcfvP3DataCollect, class QorGroupFcfvP3DataCollect,
                                       class HartQorGroupFcfvP3DataCollect>;

// Both read from the device, in the order of the record's columns. What the protocol lacks is left alone.
struct IFcfvP4DataCollect : GroupInterface {
    // The caller owns the storage and decides by the span's length how much there is room for. The
    // default writes nothing to it, so whatever the caller put there beforehand is still there
    // afterwards.
    virtual DWORD ReadDataSet(int /*index*/, std::span<float> /*quantities*/) { return kNotOffered; }
};
// Without designators the values go by position: name first, then the active protocol. The members
// after these, hartRate among them, keep their defaults.
inline constexpr KindFacts kFcfvP4DataCollectKind{L"FCFV_P4_DATA_COLLECT", Modbus};
using FcfvP4DataCollectGroup = GroupOf<kFcfvP4DataCollectKind, IFcfvP4DataCollect, class QorGroupFcfvP4DataCollect,
                                       class HartQorGroupFcfvP4DataCollect>;

struct IFcfvP5DataCollect : GroupInterface {
    // The default returns 0 and leaves the span as it was. Fill the span before the call if
    // untouched elements must be recognised afterwards.
    virtual DWORD ReadFrfValues(std::span<float>) { return 0; }
};
// NoGroup stands in the place of the HART class: this kind has a Modbus class alone, while the
// data sets of the kind before have one for each protocol.
inline constexpr KindFacts kFcfvP5DataCollectKind{L"FCFV_P5_DATA_COLLECT", Modbus};
using FcfvP5DataCollectGroup =
    GroupOf<kFcfvP5DataCollectKind, IFcfvP5DataCollect, class QorGroupFcfvP5DataCollect, NoGroup>;

// The run is followed by polling: ReadRun fetches the state and the counter, and the getters after
// it tell what is known. A -1 from a getter comes from the default body and means that no class
// has supplied the value.
struct IFCFVStiffness : GroupInterface {
    virtual DWORD ReadRun() { return kNotOffered; }  ///< its state and the counter, now
    virtual int GetAlgorithmState() { return -1; }
    // Compare it with the count taken before the start: if it was 7 and is now 8, one more run has
    // been completed. The number alone says nothing about the present run.
    virtual int GetCounter() { return -1; }  ///< of completed runs
    virtual int GetAbortCode() { return -1; }
    virtual int GetStateAtAbort() { return -1; }
    virtual int GetAlgorithmProgress() { return -1; }
    virtual int GetLpoStiffnessOutOfLimits() { return -1; }
    virtual int GetRpoStiffnessOutOfLimits() { return -1; }
    // Unlike its neighbours it defaults to 0 and not -1, so a class that doesn't override it
    // reports a stiffness that is not within limits, never a pass.
    virtual int IsStiffnessWithinLimits() { return 0; }  ///< 1 or 0
    virtual DWORD SetOutputStateDuringVerification(int /*state*/) { return kNotOffered; }
    // Start and abort return a result code, and the default is kNotOffered. A caller that ignores
    // it would wait for a run that was never begun.
    virtual DWORD StartVerification() { return kNotOffered; }
    virtual DWORD AbortVerification() { return kNotOffered; }
};
inline constexpr KindFacts kFCFVStiffnessKind{L"FCFV_STIFFNESS", Modbus};
using FCFVStiffnessGroup = GroupOf<kFCFVStiffnessKind, IFCFVStiffness, class QorGroupFCFVStiffness, NoGroup>;

// Joins the conditions and the run in one group. Each base brings a GroupInterface of its own,
// since neither derives from it virtually, so a conversion from this type to GroupInterface is
// ambiguous unless it goes through one of the two.
struct IFcfvP3Verify : IFcfvP3DataCollect, IFCFVStiffness {
    // A separate virtual function, not an override: the getter of the same name in
    // IFcfvP2TestDefSI is on another branch, which this type doesn't derive from.
    virtual float GetStiffnessLimitSetpoint() { return 0; }
};
// Here HART has a class although the stiffness kind by itself has none. Whatever that class
// doesn't override falls back to the defaults above, so its callers must be ready for -1 and
// kNotOffered.
inline constexpr KindFacts kFcfvP3VerifyKind{L"FCFV_VERIFY", Modbus};
using FcfvP3VerifyGroup =
    GroupOf<kFcfvP3VerifyKind, IFcfvP3Verify, class QorGroupFcfvP3Verify, class HartQorGroupFcfvP3Verify>;
