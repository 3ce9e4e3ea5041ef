// Which screens and commands there are for the connected transmitter.
#include "client/device/connection/availability.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/transmitter.h"
#include "shared/qorstore/clientdatabase.h"

// The row in Screens gives the usual class, and the code below swaps it for some devices. An empty
// name means that there is no such screen: no transmitter, no open database, no fitting row, or an
// exception made here. IsScreenAvailable tests just that, so a path that denies a screen has to
// return an empty string.
CString GetScreenClassName(const CString& screen) {
    const auto transmitter = Session().GetTransmitter();
    const ClientDatabase* database = Session().GetClientDatabase();
    CString name;
    if (!transmitter || !database || !database->IsOpen()) return name;
    // The flag of the protocol that is not in use has to be 0: over HART a row with bModbusOnly
    // set is passed over, over Modbus one with bHartOnly set.
    const std::wstring_view forOtherProtocol = IsHartProtocol() ? L"bModbusOnly" : L"bHartOnly";
    database->GetFieldValue(L"Screens", L"Name", name, {{L"CategoryName", screen}, {forOtherProtocol, L"0"}});
    if (name.empty()) return name;

    const int core = transmitter->GetAttachedCoreDeviceType();
    if (core == DeviceType::Cobalt && name == L"ConfigSensorSimulation") return {};
    if (core == DeviceType::Nickel) {
        if (name == L"CoreProcessorDiagnostics") return L"CoreProcessorDiagnosticsFjorda";
        if (name == L"ConfigEDTab1") return L"ConfigEDTabPlover";
        if (name == L"EDProcessVars") return L"EDProcessVarsNickel";
    }
    // Unlike the tests above, these look at the screen asked for and not at the class found, so
    // they hold whatever name the row gave. A row must still exist, since an empty name has
    // returned before.
    if (transmitter->Is("Fjorda") && transmitter->HasSafeOutputs()) {
        if (screen == L"ConfigAnalogOutput") return L"ConfigAnalogOutputIS";
        if (screen == L"OutputLevels") return L"OutputLevelsPike";
    }
    return name;
}
// The lookup asks the session's transmitter, not this object. The answer is right only once the
// session holds this one; with no transmitter there, it is false.
bool QorTransmitter::IsScreenAvailable(const wchar_t* screen) const { return !GetScreenClassName(screen).empty(); }

// ---- Live values

bool QorTransmitter::CanShowApiProcessVars() const { return Has(Option::API) && IsScreenAvailable(L"ApiProcessVars"); }
bool QorTransmitter::CanShowEDProcessVars() const {
    return Has(Option::EnhancedDensity) && !IsHartProtocol() && IsScreenAvailable(L"EDProcessVars");
}
bool QorTransmitter::CanShowAlarmLogView() const {
    // One of four conditions is enough. Version 380 with number 9692 has the log by the third;
    // with another number it needs a model from the first list.
    const bool hasLog = Is("Fjorda Fjordf Fjordd Fjordp FjordFilling Nickel Pike") || m_softwareVersion >= 410 ||
                        (m_softwareVersion >= 361 && m_ceqNumber == 9692) || (Is("Kavikf") && m_softwareVersion >= 35);
    return hasLog && IsScreenAvailable(L"AlarmLogView");
}
bool QorTransmitter::CanShowDiagnosticInfo() const {
    return !Has(Option::FrequencyInputOnly) && IsScreenAvailable(L"DiagnosticInfo");
}
bool QorTransmitter::CanShowFingerPrint() const {
    return !Has(Option::FrequencyInputOnly) && !HasEnhancedCore() && m_coreDeviceType != DeviceType::Nickel &&
           IsScreenAvailable(L"FingerPrint");
}
bool QorTransmitter::CanShowEDTotalizerControl() const {
    return Has(Option::EnhancedDensity) && !IsHartProtocol() && IsScreenAvailable(L"EDTotalizerControl");
}
bool QorTransmitter::CanShowAPITotalizerControl() const {
    return Has(Option::API) && IsScreenAvailable(L"APITotalizerControl");
}
bool QorTransmitter::CanShowRunFiller() const {
    // A Brent at revision 43 with the batcher fills, at 42 it doesn't. FjordFilling needs neither
    // revision nor option.
    const bool fills = Is("FjordFilling") || (Is("Brent") && m_softwareRevision >= 43 && Has(Option::DiscreteBatcher));
    return fills && IsScreenAvailable(L"RunFiller");
}

// ---- Options and records

bool QorTransmitter::CanShowPreferences() const { return !Is("Sorn") && IsScreenAvailable(L"Preferences"); }
// No row in Screens is asked for here, so the database can't hide this one.
bool QorTransmitter::CanShowGasUnitConfigurator() const {
    return !Has(Option::FrequencyInputOnly) && !IsLaterGeneration() && !Is("Wend Sorn");
}
bool QorTransmitter::CanShowDataLogger() const {
    return !Has(Option::FrequencyInputOnly) && Session().hasDataLogger && IsScreenAvailable(L"DataLogger");
}
bool QorTransmitter::CanShowDeviceDataLogger() const {
    return Has(Option::DeviceDataLogging) && IsScreenAvailable(L"DeviceDataLogger");
}
bool QorTransmitter::CanShowCustodyTransfer() const {
    const bool mayHaveIt = Is("Quilla Fjorda Fjordf Fjordd Fjordp FjordFilling Kavikc Kaviki Larki Brent") ||
                           (Is("Larka Kavika") && m_softwareRevision >= 12);
    // The model is tested first, so the feature key is read only where it can matter. Bit 0
    // decides: a code of 5 passes, 4 doesn't.
    return mayHaveIt && (ReadFeatureKeyCode() & 1);
}

// ---- Calibrations and tests

bool QorTransmitter::CanCalFlowingDensity() const { return !Has(Option::FrequencyInputOnly) && !Is("Wend Sorn"); }
bool QorTransmitter::CanCalDensityPoint1() const { return !Has(Option::FrequencyInputOnly); }
bool QorTransmitter::CanCalDensityPoint2() const { return !Has(Option::FrequencyInputOnly); }
// Points 3 and 4 share this rule, which also rules out Ostra; points 1 and 2 don't ask about it.
bool QorTransmitter::CanCalDensityPoint3() const { return !Has(Option::FrequencyInputOnly) && !IsOstra(); }
bool QorTransmitter::CanCalDensityPoint4() const { return CanCalDensityPoint3(); }
bool QorTransmitter::CanCalTempOffset() const { return !Has(Option::FrequencyInputOnly) && !Is("Wend Sorn"); }
bool QorTransmitter::CanCalTempSlope() const { return CanCalTempOffset(); }
bool QorTransmitter::CanCalAOC() const {
    if (IsHartProtocol()) return false;
    return Is("FjordFilling") || (Is("Brent Pike") && Has(Option::DiscreteBatcher));
}
bool QorTransmitter::CanTrimMa1() const { return !Is("Fjordf Fjordd Fjordp Cobalt Nickel Kavikf Kavikp"); }
bool QorTransmitter::CanTrimMa2() const {
    constexpr int kMilliamps = 3;
    // On these two models the second output depends on what channel B is assigned to, so the
    // answer can change with the configuration. For the others the model alone decides.
    if (Is("Fjorda Kavikc")) return GetChannelBAssignment() == kMilliamps;
    return IsOstra() || Is("Kaviki Pike");
}
bool QorTransmitter::CanShowStructuralIntegrity() const {
    const bool isHart = IsHartProtocol();
    const bool isRecent = IsLaterGeneration() || (Is("Brent") && m_softwareRevision >= 43);
    // Two ways lead here, both only for recent devices. Over HART, a Fjorda at revision 14 passes
    // without the option; at 13 it needs the option and must not have an enhanced core. Over
    // Modbus the option alone counts.
    return isRecent && ((Has(Option::MeterVerification) && (!isHart || !HasEnhancedCore())) ||
                        (isHart && Is("Fjorda FjordFilling") && m_softwareRevision > 13));
}
