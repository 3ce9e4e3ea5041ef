#pragma once

/// An option that the connected transmitter has installed or switched on.
enum class Option {
    CustodyTransfer,  ///< from here to MeterVerification in the order of the feature key's bits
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
