#pragma once

/// An option that the connected transmitter has installed or switched on.
enum class Option {
    CustodyTransfer,
    FlowOnlyDevice,
    DensityOnlyDevice,
    API,
    EnhancedDensity,
    DiscreteBatcher,
    StandardCurves,
    FrequencyInputOnly,
    FunctionBlock,
    AdvancedDiagnosticBlock,
    NOC,
    MeterVerification,
    GSV,
    DeviceDataLogging,
    DIAssigned,
    Count
};
