// The later pages of both wizards. The two that show operating conditions are structs, so that one template binds both.
#pragma once

// clang-format off
struct DefinitionDialog {
    // The header pages.h defines a struct of the same name, so a source file can include one of
    // the two headers but not both. A changed id has to be changed in both.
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

// The names of the conditions repeat those of DefinitionDialog with other numbers, such as
// Temperature: 2541 there and 1003 here. A name missing from either struct would stop a template
// that uses it from compiling.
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
        StartStop = 2374, Samples = 2373, Complete = 2524, ViewGraph = 2376,
    };
};

namespace DensityResultsDialog {
// The ids count within this dialog alone: 2376 opens the SPC details here, while in RunDialog it
// is ViewGraph.
enum : int {
    SpecLight = 2532, SpecText = 2527, SpcLight = 2533, SpcText = 2531, SpcDetails = 2376,
    StabilityLight = 2411, StabilityDetails = 2377, Graph = 2534,
};
}
namespace StiffnessResultsDialog {
// Two of the three belong together: the light and the text beside it state one verdict and have to
// be set together.
enum : int { VerdictLight = 2618, VerdictText = 1443, Graph = 2611 };
}
namespace ReportDialog {
enum : int { Sheet = 2538, Print = 1031, Save = 1032 };
}

/// The stiffness test, in the wizard and in the window of its own.
namespace StiffnessDialog {
// The enumerators convert to int without a cast, as functions that take a control's number expect.
enum : int {
    StartAbort = 2420, State = 2421, Percent = 2422, PercentSign = 2625, Progress = 2423, Counter = 2428,
    StatusLight = 2148, StatusText = 2426,
    // The window's alone
    SensorModel = 1018, SensorSerial = 1019, TransmitterModel = 1020, TransmitterSerial = 1021,
    AbortCode = 2431, AbortState = 2418, CloseWindow = 1873,
};
}
namespace OutputPromptDialog {
// FaultOutputs has the number that AbortState has in StiffnessDialog, so a handler must know which
// dialog a message came from before it looks at the id.
enum : int { Question = 2152, FaultOutputs = 2418, HoldOutputs = 2419 };
}
// clang-format on
