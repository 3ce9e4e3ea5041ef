// What is kept of a meter verification. The members are named as the database's columns are.
#pragma once
#include "platform/data/dbvariant.h"
#include <array>
#include <limits>

inline constexpr float kUnknown = std::numeric_limits<float>::quiet_NaN();  ///< stored as an empty column
inline constexpr LONG kNoUnit = -1;

/// The meter as the first page of both wizards shows it.
struct MeterSetup {
    CString txtCPHartDeviceID, txtTransTag, txtTransModel, txtTransSerial, txtSensorSerial, txtSensorModel, txtFlowCal;
    float dfpMassFlowDamping = 0, dfpDensityDamping = 0;  ///< s
    float dfpMassFactor = 0, dfpDensityFactor = 0, dfpVolFactor = 0;
    float dfpK1 = 0, dfpK2 = 0, dfpCurrentZero = 0, dfpFactoryZero = 0;  ///< µs
    float dfpD1 = 0, dfpD2 = 0;                                          ///< g/cm3
};

/// What the user types, and finds again at the sensor's next test.
struct CustomerTexts {
    CString txtInstrOwner, txtCompany, txtContact, txtPhone, txtTestName, txtOpProcFluid, txtTestNote;
};

struct Reading {
    float value = kUnknown;
    LONG unit = kNoUnit;   ///< a HART unit code
    float deviation = 0;   ///< where the value is a mean
    CString special = {};  ///< the user's name of a special unit, while the transmitter is connected
};
struct Conditions {
    Reading massFlow, volumeFlow, density, temperature, pressure;
};

/// What both methods record.
struct TestRecord : MeterSetup, CustomerTexts, Conditions {
    LONG idTestInfoRec = 0;  ///< given by the database
    TIMESTAMP dtsTestDate;
    CString txtTestFluid;
    float dfpExpectedDensity = kUnknown;  ///< in the unit of `density`
    float dfpUncertaintyLimit = 0;        ///< %
    bool bConfigChanged = false, bZeroChanged = false;
};

/// Which tests of a sensor and fluid are the yardstick of statistical process control.
enum class SpcReference { Keep, FirstN, LastN };

struct KnownDensityTest : TestRecord {
    LONG nlSPCRefNumRecs = 3;  ///< N
    bool bSPCRef = false, bStabilityWarning = false;
};

template <std::size_t N>
constexpr std::array<float, N> Unknowns() {
    std::array<float, N> values;
    values.fill(kUnknown);
    return values;
}

/// One of the transmitter's sets of stiffness data.
struct DataSet {
    enum Number { CurrentMean, CurrentDeviation, FactoryAir, FactoryWater, kSets = 6 };
    enum Quantity { StiffnessLPO, StiffnessRPO, kQuantities = 23 };
    std::array<float, kQuantities> values = Unknowns<kQuantities>();
};

struct StructuralIntegrityTest : TestRecord {
    LONG idMVCount = 0, idMVCalType = 1;
    float dfpDensityTempCoef = 0, dfpFD = 0, dfpDensityForFDCal = 0, dfpMassFlowCutoff = 0, dfpTempDamping = 0;
    float dfpPressCompFlowFactor = 0, dfpPressCompDensityFactor = 0, dfpPressFlowCal = 0;
    bool bPressureCompEnabled = false;
    bool bMVState = false;  ///< passed
    LONG idStiffnessOutOfLimitsLPO = -1, idStiffnessOutOfLimitsRPO = -1;
    std::array<DataSet, DataSet::kSets> dataSets;
    std::array<float, 36> frequencyResponse = Unknowns<36>();
};
