// What the core processor tells of itself, and the few of its settings that may be changed there.
#include "client/device/connection/transmitter.h"
#include "client/device/displays/numberdisplays.h"
#include "client/device/displays/statedisplays.h"
#include "client/device/group/itemsource.h"
#include "client/modbus/monitoring/monitoringgroup.h"
#include "client/views/monitoring/corediagnostics.h"

namespace {
using namespace CoreDiagnosticsDialog;

struct Reading {
    Register where;
    Id control;
    std::optional<Register> inUsersUnit = {};  ///< tells the same, in place of a temperature without a number
};
constexpr Reading kOfAllCores[] = {
    {"sfp30285_TubeFrequency", TubeFrequency},
    {"sfp30291_DriveGain", DriveGain},
    {"sfp30379_LeftPickoff", LeftPickoff},
    {Open("sfp30289_RightPickoff"), RightPickoff},
    {Open("sfp3xxxx_CoreDriveDac"), DriveDac},
    {Open("sfp3xxxx_CoreDriveCurrent"), DriveCurrent},
    {Open("sfp3xxxx_CoreInputVoltage"), InputVoltage},
    {Open("sfp3xxxx_CoreActualAmplitude"), ActualAmplitude},
    {Open("sfp3xxxx_CoreLineRTDResistance"), LineResistance},
    {Open("sfp3xxxx_CoreMeterRTDResistance"), MeterResistance},
    {Open("sfp3xxxx_CoreWireResistance"), WireResistance},
    {Open("sfp3xxxx_CoreFixedResistance"), FixedResistance},
    {Open("w3xxxx_CorePowerCycles"), PowerCycles},
    {Open("w3xxxx_CoreBadConfigurations"), BadConfigurations},
    {Open("w3xxxx_CoreBadPowerdowns"), BadPowerdowns},
    {Open("w3xxxx_CoreWatchdogs"), Watchdogs},
};
constexpr Reading kTemperatures[] = {
    {Open("sfp3xxxx_CoreMeterTemperature"), MeterTemperature, Open("sfp3xxxx_MeterTemperature")},
    {Open("sfp3xxxx_CoreBoardTemperature"), BoardTemperature, Open("sfp3xxxx_BoardTemperature")},
    {Open("sfp3xxxx_CoreBoardTemperatureMin"), BoardMin},
    {Open("sfp3xxxx_CoreBoardTemperatureMax"), BoardMax},
    {Open("sfp3xxxx_CoreBoardTemperatureAverage"), BoardAverage},
    {Open("sfp3xxxx_CoreSensorTemperatureMin"), SensorMin},
    {Open("sfp3xxxx_CoreSensorTemperatureMax"), SensorMax},
    {Open("sfp3xxxx_CoreSensorTemperatureAverage"), SensorAverage},
};
constexpr Reading kOfStandardCore[] = {
    {Open("sfp3xxxx_CoreActualFrequency"), ActualFrequency},
    {Open("b1xxxx_CoreLowAmplitude"), LowAmplitude},
    {Open("b1xxxx_CoreClipping"), Clipping},
    {Open("b1xxxx_CoreAmplitudeMismatch"), AmplitudeMismatch},
    {Open("b1xxxx_CorePhaseOutOfRange"), PhaseOutOfRange},
    {Open("b1xxxx_CoreFrequencyOutOfRange"), FrequencyOutOfRange},
};
constexpr Reading kOfEnhancedCore[] = {
    {Open("sfp3xxxx_CoreLeftPickoffPeak"), LeftPickoffPeak},
    {Open("sfp3xxxx_CoreRightPickoffPeak"), RightPickoffPeak},
    {Open("sfp3xxxx_CoreActualDriveP"), DriveP},
    {Open("sfp3xxxx_CoreActualDriveI"), DriveI},
};
constexpr Reading kLineOfStandardCore[] = {
    {Open("sfp3xxxx_CoreLineTemperature"), LineTemperature, Register("sfp30251_Temperature")},
};
constexpr Reading kFurtherTemperatures[] = {
    {Open("sfp3xxxx_CoreLineTemperature"), LineTemperature},
    {Open("sfp3xxxx_CoreBoardTemperatureMaxEver"), BoardMaxEver},
    {Open("sfp3xxxx_CoreSensorTemperatureMaxEver"), SensorMaxEver},
};

template <class Kind>
class CoreReadings : public Kind {
protected:
    using Kind::bind;
    CoreReadings(Register uniqueId, std::span<const Reading> own) {
        bind("w31137_ModelCobaltSoftwareRevision", {Revision}, ShowRevision{});
        bind(uniqueId, {UniqueId}, ShowWordSwappedLong{});
        bind(Open("sfp3xxxx_CoreDeltaT"), {DeltaT}, ShowTimesMillion{});
        bind(Open("dw3xxxx_CorePoweredOnTime"), {PoweredOnTime}, ShowDuration{});
        for (const Reading& r : kOfAllCores) bind(r.where, {r.control});
        for (const Reading& r : own) bind(r.where, {r.control});
        BindTemperatures(kTemperatures);
    }
    void BindTemperatures(std::span<const Reading> temperatures) {
        for (const Reading& r : temperatures) {
            const bool isReplaced = r.inUsersUnit && LacksNumber(FromUtf8(r.where.name));
            bind(isReplaced ? *r.inUsersUnit : r.where, {r.control});
            bind("wnc40041_TemperatureUnitCode", {UnitOf(r.control)},
                 isReplaced ? DisplayPtr(ShowUnitCode{L"TemperatureUnit"}) : DisplayPtr(ShowTemperatureUnit{}));
        }
    }
};

constexpr Register kResetStatistics = "b00062_ResetLifetimeTempStats";
template <class Kind>
class CoreSettings : public MonitoringGroup<Kind> {
public:
    DWORD ResetLifetimeStats() override { return this->Switch(kResetStatistics); }

protected:
    CoreSettings() {
        this->bind("ns40366_DSPBasicCalcUpdateRate", {UpdateRate});
        this->bind(Open("sfp4xxxx_CoreAmplitudeOverride"), {AmplitudeOverride});
        this->bind(Open("sfp4xxxx_CoreElectronicOffset"), {ElectronicOffset});
        this->bind(Open("w4xxxx_CoreSensorFailureTimeout"), {FailureTimeout}, ShowSixteenths{});
        this->BindForWriting(kResetStatistics, {ResetStatistics});
    }
};
}  // namespace

class QorGroupCPDiagnostics : public CoreReadings<CPDiagnosticsGroup> {
public:
    QorGroupCPDiagnostics() : CoreReadings("dw31187_CobaltHartDevID", kOfStandardCore) {
        BindTemperatures(kLineOfStandardCore);
    }
};
class QorGroupCPDiagnosticsCobalt : public CoreReadings<CPDiagnosticsCobaltGroup> {
public:
    QorGroupCPDiagnosticsCobalt() : CoreReadings("dw40122_CobaltHartDevID_Cobalt", kOfStandardCore) {
        BindTemperatures(kLineOfStandardCore);
    }
};
class QorGroupCPDiagnosticsFjorda : public CoreReadings<CPDiagnosticsFjordaGroup> {
public:
    QorGroupCPDiagnosticsFjorda() : CoreReadings("dw31187_CobaltHartDevID", kOfEnhancedCore) {
        bind("dw30315_CoreProcessorFirmwareChecksum", {Checksum}, ShowWordSwappedHex{});
        BindTemperatures(kFurtherTemperatures);
        for (int bit = 0; bit < 16; ++bit)
            bind(Open("w3xxxx_CoreSensorStatus"), {Id(kSensorStatus[bit])}, ShowStatusBit{1u << bit});
    }
};

class QorGroupChangeableCPDiagnostics : public CoreSettings<ChangeableCPDiagnosticsGroup> {
public:
    QorGroupChangeableCPDiagnostics() {
        if (Session().GetTransmitter()->HasStandardCore())
            bind("sfp40403_Target_Frequency_Override", {FrequencyOverride});
        else  // an enhanced core has no such setting
            hide({FrequencyOverride, LabelOf(FrequencyOverride), UnitOf(FrequencyOverride)});
        bind(Open("sfp4xxxx_CoreDriveP"), {DriveP});
        bind(Open("sfp4xxxx_CoreDriveI"), {DriveI});
    }
};
class QorGroupChangeableCPDiagnosticsFjorda : public CoreSettings<ChangeableCPDiagnosticsFjordaGroup> {
public:
    QorGroupChangeableCPDiagnosticsFjorda() {
        bind("sfp41043_OverrideDrivePCoefficient", {DrivePOverride});
        bind("sfp41045_OverrideDriveICoefficient", {DriveIOverride});
    }
};

static const OfferGroups<QorGroupCPDiagnostics, QorGroupCPDiagnosticsCobalt, QorGroupCPDiagnosticsFjorda,
                         QorGroupChangeableCPDiagnostics, QorGroupChangeableCPDiagnosticsFjorda>
    offered;
