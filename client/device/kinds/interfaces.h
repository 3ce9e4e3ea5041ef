// What a screen can ask of its group, whatever the protocol. An operation that a group doesn't override answers as if
// it weren't offered; it never touches the device or an out-parameter. Codes are 0 for success.
#pragma once
#include <span>
#include "platform/base/message.h"
#include "platform/base/variant.h"
#include "shared/qorfault/resultcodes.h"
#include <vector>

class ClientSideItem;

struct GroupInterface {
    virtual ~GroupInterface() = default;
    static constexpr DWORD kNotOffered = QOR_E_NOT_SUPPORTED;
};

// ---- Connection and status: the transmitter object holds these.

struct IPreConnect : GroupInterface {
    virtual DWORD GetDeviceTypeCode(int*) { return kNotOffered; }
    /// Tenths and hundredths.
    virtual DWORD GetSoftwareRevision(int* /*revision*/, int* /*version*/) { return kNotOffered; }
    virtual DWORD GetAttachedCoreSoftwareRevision(int*) { return kNotOffered; }
    virtual DWORD GetCeqNumber(int*) { return kNotOffered; }
    /// Type and revision in one request, for a device that refuses the rest.
    virtual DWORD ReadDeviceIdentity() { return kNotOffered; }
};

struct IConnect : GroupInterface {
    virtual DWORD StartForDevice(int /*deviceType*/, int /*revision*/, HWND /*window*/, UINT /*message*/,
                                 bool /*readNow*/) {
        return kNotOffered;
    }
    virtual DWORD GetDeviceTypeCode(int*) { return kNotOffered; }
    /// Tenths and hundredths.
    virtual DWORD GetSoftwareRevision(int* /*revision*/, int* /*version*/) { return kNotOffered; }
    virtual DWORD GetAttachedCoreDeviceType(int*) { return kNotOffered; }
    virtual DWORD GetAttachedCoreSoftwareRevision(int*) { return kNotOffered; }
    virtual DWORD GetFeatureKeyBits(int*) { return kNotOffered; }
    virtual DWORD GetFloatingPointByteOrder(int*) { return kNotOffered; }
    virtual bool HasCustodyTransfer() { return false; }
    virtual bool IsFlowOnlyDevice() { return false; }
    virtual bool IsDensityOnlyDevice() { return false; }
    virtual bool HasApi() { return false; }
    virtual bool HasEnhancedDensity() { return false; }
    virtual bool HasDiscreteBatcher() { return false; }
    virtual bool HasStandardCurves() { return false; }
    virtual bool IsFrequencyInputOnly() { return false; }
    virtual bool HasFunctionBlock() { return false; }
    virtual bool HasAdvancedDiagnosticBlock() { return false; }
    virtual bool HasNoc() { return false; }
    virtual bool HasMeterVerification() { return false; }
    virtual bool HasGsv() { return false; }
    virtual bool HasDeviceDataLogging() { return false; }
    virtual bool IsDiscreteInputAssigned() { return false; }
    virtual DWORD GetOutputOptionBoard(int*) { return kNotOffered; }
};

struct IMonitor : GroupInterface {
    virtual DWORD ReadChannelBAssignment(int*) { return kNotOffered; }  ///< from the device
    virtual DWORD ReadChannelCAssignment(int*) { return kNotOffered; }
    virtual int GetChannelBAssignment() { return -1; }  ///< as last read; -1: not known
    virtual int GetChannelCAssignment() { return -1; }
    virtual int GetFaultStatus() { return 6; }  ///< 4 no alarm, 5 alarm, 6 undetermined
    virtual int GetFaultStatusFromStatusWords() { return 6; }
    virtual int GetConnectionStatus() { return 7; }  ///< 1 good, 3 communication error, 7 undetermined
    virtual DWORD GetFeatureKeyBits(int*) { return kNotOffered; }
    virtual DWORD HasGsv(bool*) { return kNotOffered; }
    virtual DWORD HasDeviceDataLogging(bool*) { return kNotOffered; }
    virtual DWORD IsDiscreteInputAssigned(bool*) { return kNotOffered; }
    virtual DWORD GetFloatingPointByteOrder(int*) { return kNotOffered; }
    virtual DWORD ReadFloatingPointByteOrder(int*) { return kNotOffered; }
    virtual int GetUpdateRateStatus() { return 8; }  ///< 8 not applicable, 9 normal, 10 special
};

// ---- Screens without operations.

struct INothing : GroupInterface {};

// ---- Monitoring.

struct IOutputLevels : GroupInterface {
    virtual int GetChannelBAssignment() { return kNotOffered; }
    virtual int GetChannelCAssignment() { return kNotOffered; }
};

struct ITotalizerControl : GroupInterface {
    virtual DWORD ResetMassTotal() { return kNotOffered; }
    virtual DWORD ResetAllTotals() { return kNotOffered; }
    virtual DWORD ResetAllInventories() { return kNotOffered; }
    virtual DWORD ResetVolumeTotal() { return kNotOffered; }
    virtual DWORD ResetGasStdVolTotal() { return kNotOffered; }
    virtual DWORD ResetMassInventory() { return kNotOffered; }
    virtual DWORD ResetVolumeInventory() { return kNotOffered; }
    virtual DWORD ResetApiGsvInventory() { return kNotOffered; }
    virtual DWORD ResetFrequencyInputTotal() { return kNotOffered; }
    virtual DWORD StartTotalizers() { return kNotOffered; }
    virtual DWORD StopTotalizers() { return kNotOffered; }
    virtual bool CanResetInventories() { return false; }
    virtual int GetEnhancedDensityMode() { return -1; }
    virtual DWORD ResetEdReferenceVolumeTotal() { return kNotOffered; }
    virtual DWORD ResetEdVolumeInventory() { return kNotOffered; }
    virtual DWORD ResetEdNetMassInventory() { return kNotOffered; }
    virtual DWORD ResetEdNetVolumeInventory() { return kNotOffered; }
};

struct IPpiVars : GroupInterface {
    virtual int GetDisplayVariableCode(int /*variable*/) { return -1; }  ///< 1 to 20; a screen has four of them
};

struct LoggedAlarm {
    int code;
    bool isActive = false, isAcknowledged = true;
};
struct LoggedAlarms {
    std::vector<LoggedAlarm> rows;
    bool isOutdated = false;  ///< the last pass failed: these are the rows of the one before
};
struct IAlarmLog : GroupInterface {
    virtual DWORD ReadAllAlarms() { return kNotOffered; }
    virtual LoggedAlarms GetListedAlarms() { return {}; }
    virtual DWORD Acknowledge(int /*code*/) { return kNotOffered; }  ///< its row stays until the next pass
};

struct IBatcherRun : GroupInterface {
    virtual DWORD ResetBatchTotal() { return kNotOffered; }
    virtual DWORD StartBatch() { return kNotOffered; }
    virtual DWORD StopBatch() { return kNotOffered; }
    virtual DWORD ResumeBatch() { return kNotOffered; }
    virtual DWORD EndBatch() { return kNotOffered; }
    virtual DWORD GetBatchState(int*) { return kNotOffered; }
    virtual DWORD GetBatchFlowSource(int*) { return kNotOffered; }
    virtual DWORD AreStageOutputsAssigned(bool*) { return kNotOffered; }
    virtual DWORD IsEndBatchSet(bool*) { return kNotOffered; }
    virtual DWORD IsResetOnStartEnabled(bool*) { return kNotOffered; }
    virtual DWORD IsReadyToStart(bool*) { return kNotOffered; }
    virtual DWORD ConfirmSelectedPreset() { return 0; }
};

struct IBatcherInventory : GroupInterface {
    virtual DWORD ResetPresetInventory(int /*preset*/) { return kNotOffered; }  ///< 1 to 6
};

struct IRunFiller : GroupInterface {
    virtual DWORD StartBatch() { return kNotOffered; }
    virtual DWORD PauseBatch() { return kNotOffered; }
    virtual DWORD ResumeBatch() { return kNotOffered; }
    virtual DWORD StopBatch() { return kNotOffered; }
    virtual DWORD StartClearCycle() { return kNotOffered; }
    virtual DWORD StopClearCycle() { return kNotOffered; }
    virtual DWORD ResetBatchCounter() { return kNotOffered; }
    virtual DWORD OverrideBlockedStart() { return kNotOffered; }
    virtual DWORD StartCleaning() { return kNotOffered; }
    virtual DWORD StopCleaning() { return kNotOffered; }
    virtual DWORD ResetBatchStatistics() { return kNotOffered; }
    virtual DWORD ResetBatchTotal() { return kNotOffered; }
    virtual DWORD ResetAocFlowRate() { return kNotOffered; }
    virtual DWORD StartAocCalibration() { return kNotOffered; }
    virtual DWORD SaveAocCalibration() { return kNotOffered; }
    virtual DWORD GetBatchState(int*) { return kNotOffered; }
    virtual DWORD GetBatchFlowSource(int*) { return kNotOffered; }
    virtual DWORD IsBlowoutEnabled(bool*) { return kNotOffered; }
    virtual DWORD IsTwoStageValveAssigned(bool*) { return kNotOffered; }
    virtual DWORD IsReadyToStart(bool*) { return kNotOffered; }
    virtual DWORD IsClearCycleMode(bool*) { return kNotOffered; }
    virtual DWORD GetNumberOfStages(int*) { return kNotOffered; }
    virtual DWORD IsAocEnabled(bool*) { return kNotOffered; }
    virtual DWORD IsAocTraining(bool*) { return kNotOffered; }
    virtual DWORD GetAocMethod(int*) { return kNotOffered; }
};

struct IEntrainedGasAnalyst : GroupInterface {
    virtual DWORD GetDriveGain(float*) { return kNotOffered; }
    virtual DWORD GetTemperature(float*) { return kNotOffered; }
    virtual DWORD GetTemperatureUnit(int*) { return kNotOffered; }
    virtual DWORD GetLeftPickoffAmplitude(float*) { return kNotOffered; }
    virtual DWORD GetMassFlowRate(float*) { return kNotOffered; }
    virtual DWORD GetMassFlowUnit(int*) { return kNotOffered; }
    virtual DWORD GetTubeFrequency(float*) { return kNotOffered; }
    virtual DWORD GetDensity(float*) { return kNotOffered; }
    virtual DWORD GetDensityUnit(int*) { return kNotOffered; }
    virtual DWORD GetSensorType(CString*) { return kNotOffered; }
    virtual DWORD GetSensorSerialNumber(int*) { return kNotOffered; }
    virtual DWORD StartTrigger() { return kNotOffered; }
    virtual DWORD SelectBufferSample(int /*index*/) { return kNotOffered; }
};

// ---- Configuration. "Select" and "Write" reach the transmitter at once, before the page applies.

struct IConfigDevice : GroupInterface {
    virtual DWORD RestoreFactoryConfiguration() { return kNotOffered; }
    virtual int GetResponseTimeIndex() { return 0; }  ///< 0 or 1
};

struct IConfigFlow : GroupInterface {
    virtual int GetChannelBAssignment() { return -1; }
    virtual int GetChannelCAssignment() { return -1; }
    virtual bool IsEntrainedGasHandlingConfigured() { return false; }
    virtual bool HasFrequencyOutput() { return false; }
};

struct IConfigTemperature : GroupInterface {
    virtual bool IsExternalTemperatureEnabled() { return false; }
};

struct IConfigPressure : GroupInterface {
    virtual bool IsPressureCompensationEnabled() { return false; }
    virtual int GetPollingControlCode() { return -1; }
};

struct IConfigPolledVars : GroupInterface {
    virtual bool IsPressureCompensationEnabled() { return false; }
    virtual bool IsExternalTemperatureEnabled() { return false; }
};

struct IConfigDiscreteIO : GroupInterface {
    virtual int GetChannelBAssignment() { return -1; }
    virtual int GetChannelCAssignment() { return -1; }
};

struct IConfigDIMap : GroupInterface {
    virtual bool IsDiscreteInputAssigned() { return false; }
    virtual bool IsPrinterProtocolSelected() { return false; }
};

struct IConfigFrequency : GroupInterface {
    virtual int GetChannelAAssignment() { return -1; }
    virtual int GetChannelBAssignment() { return -1; }
    virtual int GetChannelCAssignment() { return -1; }
};

struct IConfigDisplay : GroupInterface {
    virtual DWORD SetBacklight(int /*on*/) { return kNotOffered; }
    virtual DWORD SelectDisplayVariable(int /*code*/) { return kNotOffered; }
};

struct IConfigSystem : GroupInterface {
    virtual int GetWorldAreaCode() { return -1; }
};

struct IConfigAlarm : GroupInterface {
    virtual DWORD SelectAlarmIndex(int /*code*/) { return kNotOffered; }
};

struct IConfigBatcher : GroupInterface {
    virtual DWORD SelectPresetConfigIndex(int /*code*/) { return kNotOffered; }
};

struct IConfigEventsPike : GroupInterface {
    virtual DWORD SelectProcessComparator(int /*index*/) { return kNotOffered; }
};

struct IConfigAPI : GroupInterface {
    virtual int GetApiTableType() { return -1; }
    virtual int GetApiReferenceTemperatureUnit() { return -1; }
    virtual int GetDensityUnit() { return -1; }
    virtual float GetApiReferenceTemperature() { return -1; }
};

/// One transaction with the table, type, address and length that the server holds. Texts are the server's.
struct IRawRegisters : GroupInterface {
    virtual DWORD ReadByteOrder(int* /*out*/) { return kNotOffered; }  ///< a failure leaves `out` alone
    virtual DWORD ReadRaw(CString* /*out*/) { return kNotOffered; }
    virtual DWORD WriteRaw(const CString&) { return kNotOffered; }
};

struct IConfigTransmitterOptions : GroupInterface {
    virtual DWORD WriteFeatureKeyBit(int /*mask*/, bool /*set*/) { return kNotOffered; }
};

struct IPreferences : GroupInterface {
    virtual DWORD UnpollVariable(int /*code*/) { return kNotOffered; }
};

// ---- Calibration and tests.

struct ICalFlow : GroupInterface {
    virtual DWORD PerformAutoZero() { return kNotOffered; }
    virtual DWORD StopAutoZero() { return kNotOffered; }
    virtual DWORD RestoreFactoryZero() { return kNotOffered; }
    virtual DWORD RestorePriorZero(float /*zeroOffset*/) { return kNotOffered; }
};

struct ICal : GroupInterface {
    virtual DWORD PerformCalibration() { return kNotOffered; }
};

struct ICalDensitySorn : GroupInterface {
    virtual DWORD PerformCalibration() { return kNotOffered; }
    /// Step 1 begins; step 100 computes the sensor's new calibration number and writes it.
    virtual DWORD ProcessDensityCalSample(int /*step*/, float /*referenceDensity*/, CString* /*calNumber*/) {
        return kNotOffered;
    }
};

struct ICal2 : GroupInterface {
    virtual DWORD PerformCalibration(const VARIANT& /*reference*/) { return kNotOffered; }
};

struct ICalAOC : GroupInterface {
    virtual DWORD StartAocCalibration() { return kNotOffered; }
    virtual DWORD SaveAocCalibration() { return kNotOffered; }
};

struct ICalTrimMa : GroupInterface {
    virtual DWORD FixOutput(float /*milliamps*/) { return kNotOffered; }
    virtual DWORD UnfixOutput() { return kNotOffered; }
    virtual DWORD Trim4mA(float /*measured*/) { return kNotOffered; }
    virtual DWORD Trim20mA(float /*measured*/) { return kNotOffered; }
};

struct IFixMa : GroupInterface {
    virtual DWORD FixOutput(float /*value*/) { return kNotOffered; }
    virtual DWORD UnfixOutput() { return kNotOffered; }
};

struct ICalFixDOUpdate : GroupInterface {
    virtual DWORD ReadChannelBAssignment(int*) { return kNotOffered; }
    virtual DWORD ReadChannelCAssignment(int*) { return kNotOffered; }
    virtual int GetChannelBAssignment() { return kNotOffered; }
    virtual int GetChannelCAssignment() { return kNotOffered; }
};

struct ICalFixDO : ICalFixDOUpdate {
    /// State 0, 1, or 255 to release it.
    virtual DWORD FixDiscreteOutput(int /*output*/, int /*state*/) { return kNotOffered; }
};

struct IReadFi : GroupInterface {
    virtual DWORD ResetFrequencyInputTotal() { return kNotOffered; }
};

// ---- Wizards.

struct IGasSummary : GroupInterface {
    virtual DWORD WriteSpecialMassUnits(int /*baseMassUnit*/, double /*conversionFactor*/, int /*baseTimeUnit*/,
                                        const CString& /*totalLabel*/, const CString& /*flowLabel*/) {
        return kNotOffered;
    }
};

struct IGasCfgSummary : GroupInterface {
    virtual DWORD WriteGasDensity(float) { return kNotOffered; }  ///< in the transmitter's unit
};

struct ICWProperty : GroupInterface {};

struct ICWChannel : GroupInterface {
    virtual DWORD WriteChannelVariableCode(int /*code*/) { return 1; }  ///< 1: the page writes it later
};

// ---- Meter verification.

// Meter verification. Numbers in texts have "C" form; a float that isn't live is not a number.
struct IFcfvP1DeviceCfg : GroupInterface {
    virtual DWORD WriteLowDensityCutoff(const CString& /*value*/) { return kNotOffered; }
    virtual DWORD GetLowDensityCutoff(CString*) { return kNotOffered; }
};

struct IFCFVStiffness : GroupInterface {
    virtual int GetAlgorithmState() { return -1; }
    virtual int GetAbortCode() { return -1; }
    virtual int GetStateAtAbort() { return -1; }
    virtual int GetAlgorithmProgress() { return -1; }
    virtual int GetLpoStiffnessOutOfLimits() { return -1; }
    virtual int GetRpoStiffnessOutOfLimits() { return -1; }
    virtual int IsStiffnessWithinLimits() { return 0; }  ///< 1 or 0
    virtual DWORD SetOutputStateDuringVerification(int /*state*/) { return kNotOffered; }
    virtual DWORD EnableVerification(int /*on*/) { return kNotOffered; }
    virtual DWORD UpdateStatistics() { return kNotOffered; }
    virtual DWORD StartVerification() { return kNotOffered; }
    virtual DWORD AbortVerification() { return kNotOffered; }
};

struct IFcfvP2TestDef : GroupInterface {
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
    virtual DWORD WriteStiffnessLimitSetpoint(const CString& /*value*/) { return kNotOffered; }
};

struct IFcfvP3DataCollect : IFcfvP2TestDef {
    virtual float GetFlowCalFactor() { return 0; }
};

struct IFcfvP3Verify : IFcfvP3DataCollect, IFCFVStiffness {};

// Both read from the device, in the order of the record's columns. What the protocol lacks is left alone.
struct IFcfvP4DataCollect : GroupInterface {
    virtual DWORD ReadDataSet(int /*index*/, std::span<float> /*quantities*/) { return kNotOffered; }
};
struct IFcfvP5DataCollect : GroupInterface {
    virtual DWORD ReadFrfValues(std::span<float>) { return 0; }
};

// ---- Data logging.

struct IDeviceDataLogger : GroupInterface {
    virtual DWORD SelectTriggerIndex(int /*code*/) { return kNotOffered; }
    virtual DWORD StartTrigger() { return kNotOffered; }
    virtual DWORD SelectStorageType(int /*index*/) { return kNotOffered; }
    virtual DWORD WriteStorageTypeValue(int /*value*/) { return kNotOffered; }
    virtual int ReadStorageTypeValue() { return -1; }
    virtual DWORD SelectBufferSample(int /*index*/) { return kNotOffered; }
    virtual int GetSampleCount() { return 0; }
    virtual CString GetBufferValue(int /*slot*/) { return {}; }
};
