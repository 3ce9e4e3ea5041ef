// Every screen kind's group: its number in the table of groupkinds.cpp, what screens may ask of it, and its classes
// over Modbus and over HART (one name: the same class for both). A class lives in a file of its own, which nobody
// includes:
//
//     class QorGroupFixMa1Out : public FixMa1OutGroup { ... };      and at its end
//     static const OfferGroups<QorGroupFixMa1Out> offered;
//
// To copy from: monitoring/processvars.cpp in client/modbus and client/hart for what is read,
// configuration/preferences.cpp for what is written.
#pragma once
#include "client/device/kinds/groupbase.h"
#include "client/device/kinds/interfaces.h"

using ProcessVarsMossGroup = GroupBase<1, INothing, class QorGroupProcessVarsMoss, class HartQorGroupProcessVarsMoss>;
using ProcessVarsTarnGroup = GroupBase<1, INothing, class QorGroupProcessVarsTarn, class HartQorGroupProcessVarsTarn>;
using ProcessVarsVeyraGroup =
    GroupBase<1, INothing, class QorGroupProcessVarsVeyra, class HartQorGroupProcessVarsVeyra>;
using ProcessVarsSornGroup = GroupBase<1, INothing, class HartQorGroupProcessVarsSorn>;
using ProcessVarsWendGroup = GroupBase<1, INothing, class HartQorGroupProcessVarsWend>;
using OutputLevelsFjordaGroup =
    GroupBase<2, IOutputLevels, class QorGroupOutputLevelsFjorda, class HartQorGroupOutputLevelsFjorda>;
using OutputLevelsKavikcGroup =
    GroupBase<2, IOutputLevels, class QorGroupOutputLevelsKavikc, class HartQorGroupOutputLevelsKavikc>;
using OutputLevelsPikeGroup =
    GroupBase<2, IOutputLevels, class QorGroupOutputLevelsPike, class HartQorGroupOutputLevelsPike>;
using OutputLevelsTarnGroup =
    GroupBase<2, IOutputLevels, class QorGroupOutputLevelsTarn, class HartQorGroupOutputLevelsTarn>;
using OutputLevelsAnalogGroup =
    GroupBase<2, IOutputLevels, class QorGroupOutputLevelsAnalog, class HartQorGroupOutputLevelsAnalog>;
using OutputLevelsSornGroup = GroupBase<2, IOutputLevels, class HartQorGroupOutputLevelsSorn>;
using OutputLevelsWendGroup = GroupBase<2, IOutputLevels, class HartQorGroupOutputLevelsWend>;
using ConnectGroup = GroupBase<3, IConnect, class QorGroupConnect, class HartQorGroupConnect>;
using ConnectTarnGroup = GroupBase<4, IConnect, class QorGroupConnectTarn, class HartQorGroupConnectTarn>;
using PreConnectGroup = GroupBase<5, IPreConnect, class QorGroupPreConnect, class HartQorGroupPreConnect>;
using DiagnosticInfoGroup = GroupBase<6, INothing, class QorGroupDiagnosticInfo, class HartQorGroupDiagnosticInfo>;
using BatcherRunGroup = GroupBase<7, IBatcherRun, class QorGroupBatcherRun, class HartQorGroupBatcherRun>;
using RunFillerGroup = GroupBase<8, IRunFiller, class QorGroupRunFiller, class HartQorGroupRunFiller>;
using BatcherInventoryGroup =
    GroupBase<9, IBatcherInventory, class QorGroupBatcherInventory, class HartQorGroupBatcherInventory>;
using TotalizerControlGroup =
    GroupBase<10, ITotalizerControl, class QorGroupTotalizerControl, class HartQorGroupTotalizerControl>;
using TotalizerControlPikeGroup =
    GroupBase<10, ITotalizerControl, class QorGroupTotalizerControlPike, class HartQorGroupTotalizerControlPike>;
using TotalizerControlSornGroup = GroupBase<10, ITotalizerControl, class HartQorGroupTotalizerControlSorn>;
using TotalizerControlWendGroup = GroupBase<10, ITotalizerControl, class HartQorGroupTotalizerControlWend>;
using EDTotalizerControlGroup =
    GroupBase<11, ITotalizerControl, class QorGroupEDTotalizerControl, class HartQorGroupEDTotalizerControl>;
using EDTotalizerControlNickelGroup = GroupBase<11, ITotalizerControl, class QorGroupEDTotalizerControlNickel,
                                                class HartQorGroupEDTotalizerControlNickel>;
using TotalizerControlAPIGroup =
    GroupBase<12, ITotalizerControl, class QorGroupTotalizerControlAPI, class HartQorGroupTotalizerControlAPI>;
using ConfigFlowGroup = GroupBase<37, IConfigFlow, class QorGroupConfigFlow, class HartQorGroupConfigFlow>;
using ConfigFlowSornGroup = GroupBase<37, INothing, class HartQorGroupConfigFlowSorn>;
using ConfigFlowWendGroup = GroupBase<37, INothing, class HartQorGroupConfigFlowWend>;
using ConfigSensorGroup = GroupBase<38, INothing, class QorGroupConfigSensor, class HartQorGroupConfigSensor>;
using ConfigSensorLimitsGroup = GroupBase<121, INothing, class QorGroupConfigSensorLimits>;
using ConfigQuartoCfgGroup = GroupBase<39, INothing, class QorGroupConfigQuartoCfg, class HartQorGroupConfigQuartoCfg>;
using ConfigSpecialUnitsGroup =
    GroupBase<40, INothing, class QorGroupConfigSpecialUnits, class HartQorGroupConfigSpecialUnits>;
using ConfigSpecialUnitsWendGroup = GroupBase<40, INothing, class HartQorGroupConfigSpecialUnitsWend>;
using ConfigEventsGroup = GroupBase<41, INothing, class QorGroupConfigEvents, class HartQorGroupConfigEvents>;
using ConfigEventsPikeGroup =
    GroupBase<42, IConfigEventsPike, class QorGroupConfigEventsPike, class HartQorGroupConfigEventsPike>;
using ConfigFIGroup = GroupBase<43, INothing, class QorGroupConfigFI, class HartQorGroupConfigFI>;
using ConfigDIMapGroup = GroupBase<44, IConfigDIMap, class QorGroupConfigDIMap, class HartQorGroupConfigDIMap>;
using ConfigDIMapFjordaGroup =
    GroupBase<44, IConfigDIMap, class QorGroupConfigDIMapFjorda, class HartQorGroupConfigDIMapFjorda>;
using ConfigPrinterGroup = GroupBase<45, INothing, class QorGroupConfigPrinter, class HartQorGroupConfigPrinter>;
using ConfigBatcherGroup = GroupBase<46, IConfigBatcher, class QorGroupConfigBatcher, class HartQorGroupConfigBatcher>;
using ConfigFillingGroup = GroupBase<47, INothing, class QorGroupConfigFilling, class HartQorGroupConfigFilling>;
using ConfigSystemGroup = GroupBase<48, IConfigSystem, class QorGroupConfigSystem, class HartQorGroupConfigSystem>;
using ConfigSystemFjordaGroup =
    GroupBase<48, IConfigSystem, class QorGroupConfigSystemFjorda, class HartQorGroupConfigSystemFjorda>;
using ConfigAlarmGroup = GroupBase<49, IConfigAlarm, class QorGroupConfigAlarm, class HartQorGroupConfigAlarm>;
using ConfigTemperatureGroup =
    GroupBase<50, IConfigTemperature, class QorGroupConfigTemperature, class HartQorGroupConfigTemperature>;
using ConfigTemperatureSornGroup = GroupBase<50, IConfigTemperature, class HartQorGroupConfigTemperatureSorn>;
using ConfigTemperatureWendGroup = GroupBase<50, IConfigTemperature, class HartQorGroupConfigTemperatureWend>;
using ConfigDensityGroup = GroupBase<51, INothing, class QorGroupConfigDensity, class HartQorGroupConfigDensity>;
using ConfigDensitySornGroup = GroupBase<51, INothing, class HartQorGroupConfigDensitySorn>;
using ConfigDensityWendGroup = GroupBase<51, INothing, class HartQorGroupConfigDensityWend>;
using ConfigAnalogOutputGroup =
    GroupBase<52, INothing, class QorGroupConfigAnalogOutput, class HartQorGroupConfigAnalogOutput>;
using ConfigAnalogOutputBrentGroup =
    GroupBase<52, INothing, class QorGroupConfigAnalogOutputBrent, class HartQorGroupConfigAnalogOutputBrent>;
using ConfigAnalogOutputTarnGroup =
    GroupBase<52, INothing, class QorGroupConfigAnalogOutputTarn, class HartQorGroupConfigAnalogOutputTarn>;
using ConfigAnalogOutputISGroup =
    GroupBase<52, INothing, class QorGroupConfigAnalogOutputIS, class HartQorGroupConfigAnalogOutputIS>;
using ConfigAnalogOutputSornGroup = GroupBase<52, INothing, class HartQorGroupConfigAnalogOutputSorn>;
using ConfigAnalogOutputWendGroup = GroupBase<52, INothing, class HartQorGroupConfigAnalogOutputWend>;
using ConfigVariableMappingGroup =
    GroupBase<53, INothing, class QorGroupConfigVariableMapping, class HartQorGroupConfigVariableMapping>;
using ConfigVariableMappingTarnGroup =
    GroupBase<53, INothing, class QorGroupConfigVariableMappingTarn, class HartQorGroupConfigVariableMappingTarn>;
using ConfigDeviceGroup = GroupBase<54, IConfigDevice, class QorGroupConfigDevice, class HartQorGroupConfigDevice>;
using ConfigDeviceCobaltGroup =
    GroupBase<54, IConfigDevice, class QorGroupConfigDeviceCobalt, class HartQorGroupConfigDeviceCobalt>;
using ConfigDeviceFieldbusGroup =
    GroupBase<54, IConfigDevice, class QorGroupConfigDeviceFieldbus, class HartQorGroupConfigDeviceFieldbus>;
using ConfigDeviceTarnGroup =
    GroupBase<54, INothing, class QorGroupConfigDeviceTarn, class HartQorGroupConfigDeviceTarn>;
using ConfigDeviceProfibusGroup =
    GroupBase<54, INothing, class QorGroupConfigDeviceProfibus, class HartQorGroupConfigDeviceProfibus>;
using ConfigDeviceSornGroup = GroupBase<54, INothing, class HartQorGroupConfigDeviceSorn>;
using ConfigDeviceWendGroup = GroupBase<54, INothing, class HartQorGroupConfigDeviceWend>;
using ConfigDisplayGroup = GroupBase<55, IConfigDisplay, class QorGroupConfigDisplay, class HartQorGroupConfigDisplay>;
using ConfigDisplayPikeGroup =
    GroupBase<55, IConfigDisplay, class QorGroupConfigDisplayPike, class HartQorGroupConfigDisplayPike>;
using ConfigPressureGroup =
    GroupBase<56, IConfigPressure, class QorGroupConfigPressure, class HartQorGroupConfigPressure>;
using ConfigPressureTarnGroup =
    GroupBase<56, IConfigPressure, class QorGroupConfigPressureTarn, class HartQorGroupConfigPressureTarn>;
using ConfigPressureFBus_PBus_CobaltGroup = GroupBase<56, IConfigPressure, class QorGroupConfigPressureFBus_PBus_Cobalt,
                                                      class HartQorGroupConfigPressureFBus_PBus_Cobalt>;
using ConfigPressureRevLT20Group =
    GroupBase<56, IConfigPressure, class QorGroupConfigPressureRevLT20, class HartQorGroupConfigPressureRevLT20>;
using ConfigPolledVarsGroup =
    GroupBase<57, IConfigPolledVars, class QorGroupConfigPolledVars, class HartQorGroupConfigPolledVars>;
using ConfigPolledVarsTarnGroup =
    GroupBase<57, IConfigPolledVars, class QorGroupConfigPolledVarsTarn, class HartQorGroupConfigPolledVarsTarn>;
using ConfigCommGroup = GroupBase<58, INothing, class QorGroupConfigComm, class HartQorGroupConfigComm>;
using ConfigDiscreteIOGroup =
    GroupBase<59, IConfigDiscreteIO, class QorGroupConfigDiscreteIO, class HartQorGroupConfigDiscreteIO>;
using ConfigDiscreteIOFjordaGroup =
    GroupBase<59, IConfigDiscreteIO, class QorGroupConfigDiscreteIOFjorda, class HartQorGroupConfigDiscreteIOFjorda>;
using ConfigDiscreteIOPikeGroup =
    GroupBase<59, IConfigDiscreteIO, class QorGroupConfigDiscreteIOPike, class HartQorGroupConfigDiscreteIOPike>;
using ConfigChannelGroup = GroupBase<60, INothing, class QorGroupConfigChannel, class HartQorGroupConfigChannel>;
using ConfigViscosityTarnGroup =
    GroupBase<61, INothing, class QorGroupConfigViscosityTarn, class HartQorGroupConfigViscosityTarn>;
using ConfigAPIGroup = GroupBase<62, IConfigAPI, class QorGroupConfigAPI, class HartQorGroupConfigAPI>;
using ConfigFrequencyLarkXXGroup =
    GroupBase<68, IConfigFrequency, class QorGroupConfigFrequencyLarkXX, class HartQorGroupConfigFrequencyLarkXX>;
using ConfigFrequencyKavikXXGroup =
    GroupBase<68, IConfigFrequency, class QorGroupConfigFrequencyKavikXX, class HartQorGroupConfigFrequencyKavikXX>;
using ConfigFrequencyPikeGroup =
    GroupBase<68, IConfigFrequency, class QorGroupConfigFrequencyPike, class HartQorGroupConfigFrequencyPike>;
using ConfigFrequencyCobaltGroup =
    GroupBase<68, IConfigFrequency, class QorGroupConfigFrequencyCobalt, class HartQorGroupConfigFrequencyCobalt>;
using ConfigFrequencyTarnGroup =
    GroupBase<68, IConfigFrequency, class QorGroupConfigFrequencyTarn, class HartQorGroupConfigFrequencyTarn>;
using ConfigFrequencyConfigIOGroup =
    GroupBase<68, IConfigFrequency, class QorGroupConfigFrequencyConfigIO, class HartQorGroupConfigFrequencyConfigIO>;
using ConfigFrequencySornGroup = GroupBase<68, IConfigFrequency, class HartQorGroupConfigFrequencySorn>;
using ConfigTransmitterOptionsGroup = GroupBase<69, IConfigTransmitterOptions, class QorGroupConfigTransmitterOptions,
                                                class HartQorGroupConfigTransmitterOptions>;
using ConfigFunctionBlocksGroup = GroupBase<63, INothing, class QorGroupConfigFunctionBlocks>;
using ConfigModbusGroup = GroupBase<66, INothing, class QorGroupConfigModbus>;  ///< its page brings the items
using ConfigModbus2Group = GroupBase<67, IRawRegisters, class QorGroupConfigModbus2>;
using ConfigCarouselSafetyGroup = GroupBase<70, INothing, class QorGroupConfigCarouselSafety>;
using FixFrequencyGroup = GroupBase<71, IFixMa, class QorGroupFixFrequency, class HartQorGroupFixFrequency>;
using FixFrequencyTarnGroup = GroupBase<71, IFixMa, class QorGroupFixFrequencyTarn, class HartQorGroupFixFrequencyTarn>;
using FixDOGroup = GroupBase<72, ICalFixDO, class QorGroupFixDO, class HartQorGroupFixDO>;
using FixDOPikeGroup = GroupBase<72, ICalFixDO, class QorGroupFixDOPike, class HartQorGroupFixDOPike>;
using FixMa1OutGroup = GroupBase<73, IFixMa, class QorGroupFixMa1Out, class HartQorGroupFixMa1Out>;
using FixMa1OutTarnGroup = GroupBase<73, IFixMa, class QorGroupFixMa1OutTarn, class HartQorGroupFixMa1OutTarn>;
using FixMa1Out_SornGroup = GroupBase<73, IFixMa, class HartQorGroupFixMa1Out_Sorn>;
using FixMa2OutGroup = GroupBase<74, IFixMa, class QorGroupFixMa2Out, class HartQorGroupFixMa2Out>;
using FixMa2OutTarnGroup = GroupBase<74, IFixMa, class QorGroupFixMa2OutTarn, class HartQorGroupFixMa2OutTarn>;
using CalAOCGroup = GroupBase<75, ICalAOC, class QorGroupCalAOC, class HartQorGroupCalAOC>;
using CalFlowGroup = GroupBase<76, ICalFlow, class QorGroupCalFlow, class HartQorGroupCalFlow>;
using CalFlowSornGroup = GroupBase<76, ICalFlow, class HartQorGroupCalFlowSorn>;
using CalFlowWendGroup = GroupBase<76, ICalFlow, class HartQorGroupCalFlowWend>;
using TrimMa1Group = GroupBase<77, ICalTrimMa, class QorGroupTrimMa1, class HartQorGroupTrimMa1>;
using TrimMa2Group = GroupBase<77, ICalTrimMa, class QorGroupTrimMa2, class HartQorGroupTrimMa2>;
using CalDensityPoint1Group = GroupBase<80, ICal, class QorGroupCalDensityPoint1, class HartQorGroupCalDensityPoint1>;
using CalDensityPoint1WendGroup = GroupBase<80, ICal, class HartQorGroupCalDensityPoint1Wend>;
using CalDensityPoint1SornGroup = GroupBase<80, ICalDensitySorn, class HartQorGroupCalDensityPoint1Sorn>;
using CalDensityPoint2Group =
    GroupBase<81, ICalDensitySorn, class QorGroupCalDensityPoint2, class HartQorGroupCalDensityPoint2>;
using CalDensityPoint2WendGroup = GroupBase<81, ICal, class HartQorGroupCalDensityPoint2Wend>;
using CalDensityPoint2SornGroup = GroupBase<81, ICalDensitySorn, class HartQorGroupCalDensityPoint2Sorn>;
using CalDensityPoint3Group = GroupBase<82, ICal, class QorGroupCalDensityPoint3, class HartQorGroupCalDensityPoint3>;
using CalDensityPoint4Group = GroupBase<83, ICal, class QorGroupCalDensityPoint4, class HartQorGroupCalDensityPoint4>;
using CalDensityFDGroup = GroupBase<84, ICal2, class QorGroupCalDensityFD, class HartQorGroupCalDensityFD>;
using CalTemperatureOffsetGroup =
    GroupBase<85, ICal2, class QorGroupCalTemperatureOffset, class HartQorGroupCalTemperatureOffset>;
using CalTemperatureSlopeGroup =
    GroupBase<86, ICal2, class QorGroupCalTemperatureSlope, class HartQorGroupCalTemperatureSlope>;
using CalViscosityOffsetGroup =
    GroupBase<87, ICal2, class QorGroupCalViscosityOffset, class HartQorGroupCalViscosityOffset>;
using CalViscositySlopeGroup =
    GroupBase<88, ICal2, class QorGroupCalViscositySlope, class HartQorGroupCalViscositySlope>;
using ApiProcessVarsGroup = GroupBase<90, INothing, class QorGroupApiProcessVars, class HartQorGroupApiProcessVars>;
using InstalledOptionsGroup =
    GroupBase<93, INothing, class QorGroupInstalledOptions, class HartQorGroupInstalledOptions>;
using PreferencesGroup = GroupBase<93, IPreferences, class QorGroupPreferences, class HartQorGroupPreferences>;
using ReadDiGroup = GroupBase<96, INothing, class QorGroupReadDi, class HartQorGroupReadDi>;
using ReadDiPikeGroup = GroupBase<96, INothing, class QorGroupReadDiPike, class HartQorGroupReadDiPike>;
using ReadFiPikeGroup = GroupBase<97, IReadFi, class QorGroupReadFiPike, class HartQorGroupReadFiPike>;
using GasStartGroup = GroupBase<99, INothing, class QorGroupGasStart, class HartQorGroupGasStart>;
using GasSummaryGroup = GroupBase<100, IGasSummary, class QorGroupGasSummary, class HartQorGroupGasSummary>;
using GasCfgGasPropGroup = GroupBase<101, INothing, class QorGroupGasCfgGasProp, class HartQorGroupGasCfgGasProp>;
using GasCfgSummaryGroup = GroupBase<102, IGasCfgSummary, class QorGroupGasCfgSummary, class HartQorGroupGasCfgSummary>;
using MonitorGroup = GroupBase<103, IMonitor, class QorGroupMonitor, class HartQorGroupMonitor>;
using PpiVarsScreen1PikeGroup =
    GroupBase<104, IPpiVars, class QorGroupPpiVarsScreen1Pike, class HartQorGroupPpiVarsScreen1Pike>;
using PpiVarsScreen2PikeGroup =
    GroupBase<105, IPpiVars, class QorGroupPpiVarsScreen2Pike, class HartQorGroupPpiVarsScreen2Pike>;
using PpiVarsScreen3PikeGroup =
    GroupBase<106, IPpiVars, class QorGroupPpiVarsScreen3Pike, class HartQorGroupPpiVarsScreen3Pike>;
using PpiVarsScreen4PikeGroup =
    GroupBase<107, IPpiVars, class QorGroupPpiVarsScreen4Pike, class HartQorGroupPpiVarsScreen4Pike>;
using PpiVarsScreen5PikeGroup =
    GroupBase<108, IPpiVars, class QorGroupPpiVarsScreen5Pike, class HartQorGroupPpiVarsScreen5Pike>;
using AlarmLogLowGroup = GroupBase<109, IAlarmLog, class QorGroupAlarmLogLow>;
using AlarmLogHighGroup = GroupBase<110, IAlarmLog, class QorGroupAlarmLogHigh>;
using FcfvP1DeviceConfigGroup =
    GroupBase<111, IFcfvP1DeviceCfg, class QorGroupFcfvP1DeviceConfig, class HartQorGroupFcfvP1DeviceConfig>;
using FcfvP2TestDefGroup = GroupBase<112, IFcfvP2TestDef, class QorGroupFcfvP2TestDef, class HartQorGroupFcfvP2TestDef>;
using FcfvP2TestDefSIGroup =
    GroupBase<113, IFcfvP2TestDefSI, class QorGroupFcfvP2TestDefSI, class HartQorGroupFcfvP2TestDefSI>;
using FcfvP3DataCollectGroup =
    GroupBase<114, IFcfvP3DataCollect, class QorGroupFcfvP3DataCollect, class HartQorGroupFcfvP3DataCollect>;
using FcfvP4DataCollectGroup =
    GroupBase<115, IFcfvP4DataCollect, class QorGroupFcfvP4DataCollect, class HartQorGroupFcfvP4DataCollect>;
using FcfvP5DataCollectGroup =
    GroupBase<116, IFcfvP5DataCollect, class QorGroupFcfvP5DataCollect, class HartQorGroupFcfvP5DataCollect>;
using FCFVStiffnessGroup = GroupBase<117, IFCFVStiffness, class QorGroupFCFVStiffness, class HartQorGroupFCFVStiffness>;
using ConfigSensorSimulationGroup =
    GroupBase<119, INothing, class QorGroupConfigSensorSimulation, class HartQorGroupConfigSensorSimulation>;
using ConfigStatusSimulationGroup =
    GroupBase<120, INothing, class QorGroupConfigStatusSimulation, class HartQorGroupConfigStatusSimulation>;
using DeviceDataLoggerGroup =
    GroupBase<122, IDeviceDataLogger, class QorGroupDeviceDataLogger, class HartQorGroupDeviceDataLogger>;
using FcfvP3VerifyGroup = GroupBase<123, IFcfvP3Verify, class QorGroupFcfvP3Verify, class HartQorGroupFcfvP3Verify>;
using ConfigTotInvLabelGroup =
    GroupBase<124, INothing, class QorGroupConfigTotInvLabel, class HartQorGroupConfigTotInvLabel>;
using CWPropertyPage1Group =
    GroupBase<129, ICWProperty, class QorGroupCWPropertyPage1, class HartQorGroupCWPropertyPage1>;
using CWChannelPropertyPage1Group =
    GroupBase<130, ICWChannel, class QorGroupCWChannelPropertyPage1, class HartQorGroupCWChannelPropertyPage1>;
using CWChannelPropertyPage2Group =
    GroupBase<131, ICWChannel, class QorGroupCWChannelPropertyPage2, class HartQorGroupCWChannelPropertyPage2>;
using CWChannelPropertyPage3Group =
    GroupBase<132, ICWChannel, class QorGroupCWChannelPropertyPage3, class HartQorGroupCWChannelPropertyPage3>;
using CWChannelPropertyPage4Group =
    GroupBase<133, ICWChannel, class QorGroupCWChannelPropertyPage4, class HartQorGroupCWChannelPropertyPage4>;
using CWChannelPropertyPage5Group =
    GroupBase<134, ICWChannel, class QorGroupCWChannelPropertyPage5, class HartQorGroupCWChannelPropertyPage5>;
using CWChannelPropertyPage6Group =
    GroupBase<135, ICWChannel, class QorGroupCWChannelPropertyPage6, class HartQorGroupCWChannelPropertyPage6>;
using CWChannelPropertyPage7Group =
    GroupBase<136, ICWChannel, class QorGroupCWChannelPropertyPage7, class HartQorGroupCWChannelPropertyPage7>;
using EntrainedGasAnalystGroup =
    GroupBase<137, IEntrainedGasAnalyst, class QorGroupEntrainedGasAnalyst, class HartQorGroupEntrainedGasAnalyst>;

/// The flow page's group for the connected model.
std::unique_ptr<QorGroup> CreateFlowConfigGroup();
