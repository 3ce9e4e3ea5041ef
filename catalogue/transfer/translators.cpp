// Which HART command carries which register, and what else its request needs.
#include "catalogue/transfer/notation.h"
#include "catalogue/variables.h"

// clang-format off
namespace {
using enum HartSet;

constexpr Where kTarn = Only("Tarn Ulme"), kWendSorn = Only("Wend Sorn"), kOstra = Only("Wend Sorn Tarn Ulme"),
                kFjorda = Only("Fjorda FjordFilling"), kPike = Only("Pike");

constexpr Register kMassFlowUnit = "wnc40039_StdOrSpclMassFlowRateUnitCode",
                   kDensityUnit = "wnc40040_DensityUnitCode",
                   kTemperatureUnit = "wnc40041_TemperatureUnitCode",
                   kVolumeFlowUnit = "wnc40042_StdOrSpclVolumeFlowRateUnitCode",
                   kViscosityUnit = "wnc40043_ViscosityUnitCode",
                   kPressureUnit = "wnc40044_PressureUnitCode",
                   kMassUnit = "wnc40132_BaseMassUnit",
                   kVolumeUnit = "wnc40134_BaseVolumeUnit",
                   kInputUnit = "wnc41221_FrequencyInputUnitCode",
                   kGasFlowUnit = "wnc42601_GSVFlowRateUnitCode",
                   kPrimary = "wnc40012_PrimaryMAOVariableCode",
                   kSecondary = "wnc40013_SecondaryVariableCodeHART",
                   kTertiary = "wnc40014_FreqPulseOutputVariableCode",
                   kSwitchVariable = "wnc41161_FlowRateSwitchProcessVariable",
                   kFaultTimeout = "w40314_LastMeasuredValueFaultTimeout",
                   kSlugDuration = "sfp40141_SlugDuration",
                   kPolling1 = "wnc40302_PollingControlCode1",
                   kPollingTag1 = "str40298_PollingTag1_Str8";
/// Units and other codes that no register holds, as a file would have them.
constexpr std::string_view kNotUsed = "250", kNone = "251", kSpecificGravity = "90", kBaume = "102";

// ---- The unit that goes with a variable. A variable that a rule doesn't name can't be sent.
namespace V = Variable;
constexpr UnitOfVariable kOutputUnits[] = {
    {V::MassFlow, kMassFlowUnit.name}, {V::EdNetMassFlow, kMassFlowUnit.name},
    {V::Temperature, kTemperatureUnit.name}, {V::ApiAverageTemperature, kTemperatureUnit.name},
    {V::Density, kDensityUnit.name}, {V::ApiDensity, kDensityUnit.name},
    {V::ApiAverageDensity, kDensityUnit.name}, {V::EdDensityAtReference, kDensityUnit.name},
    {V::VolumeFlow, kVolumeFlowUnit.name}, {V::ApiVolumeFlow, kVolumeFlowUnit.name},
    {V::EdStandardVolumeFlow, kVolumeFlowUnit.name}, {V::EdNetVolumeFlow, kVolumeFlowUnit.name},
    {V::EdDensitySG, {}, kSpecificGravity}, {V::EdConcentration, {}, kNone}, {V::DriveGain, {}, kNone},
    {V::EdDensityBaume, {}, kBaume}, {V::GasVolumeFlow, kGasFlowUnit.name}, {V::FrequencyInputFlow, kInputUnit.name}};
constexpr UnitOfVariable kOstraOutputUnits[] = {
    {V::MassFlow, kMassFlowUnit.name}, {V::Temperature, kTemperatureUnit.name}, {V::Density, kDensityUnit.name},
    {V::VolumeFlow, kVolumeFlowUnit.name}, {V::Pressure, kPressureUnit.name},
    {V::Event1, {}, kNone}, {V::Event2, {}, kNone}};
consteval UnitOfVariable Total(int variable, Register unitOfFlow) { return {variable, unitOfFlow.name, {}, true}; }
constexpr UnitOfVariable kEventUnits[] = {
    {V::MassFlow, kMassFlowUnit.name}, {V::Temperature, kTemperatureUnit.name}, Total(V::MassTotal, kMassFlowUnit),
    {V::Density, kDensityUnit.name}, Total(V::MassInventory, kMassFlowUnit), {V::VolumeFlow, kVolumeFlowUnit.name},
    Total(V::VolumeTotal, kVolumeFlowUnit), Total(V::VolumeInventory, kVolumeFlowUnit)};
constexpr UnitOfVariable kTarnFrequencyUnits[] = {
    {V::MassFlow, kMassFlowUnit.name}, Total(V::MassTotal, kMassFlowUnit), {V::VolumeFlow, kVolumeFlowUnit.name},
    Total(V::VolumeTotal, kVolumeFlowUnit), {V::Viscosity, kViscosityUnit.name}};

// ---- Commands that serve several of a kind
consteval Translator Unit(Where where, int variable, Register unit) {
    return Via(where, C053_WriteTransmitterVarUnits, C033T1_ReadTransmitterVars,
               {Select("byVarCode", variable), Line("byUnitsCode", unit).ReadAs("byUnitsCode0")});
}
consteval Translator Damping(int variable, Register damping) {
    return Via(C055_WriteTransmitterVarDampingValue, C054_ReadTransmitterVarInfo,
               {Select("byVarCode", variable), Line("sfpDampingValue", damping)});
}
consteval Translator AddedDamping(int output, Register damping) {
    return Via(C064_WriteAnalogOutAddlDampingValue, C063_ReadAnalogOutInfo,
               {Select("byAnalogOutNumCode", output), Line("sfpAnalogOutDampingValue", damping)});
}
consteval Translator FlowCutoff(int type, int typeOnTarn, Register unit, Register cutoff) {
    return Via(C196_WriteSpecifiedLowFlowCutoff, C195_ReadSpecifiedLowFlowCutoff,
               {Select("byCutoffTypeCode", type), Select("byCutoffTypeCode", typeOnTarn).On(kTarn),
                From("byLowFlowCutoffUnitsCode", unit), Line("sfpLowFlowCutoff", cutoff)});
}
consteval Translator OutputCutoff(int type, int typeOnTarn, Register variable, Register cutoff) {
    return Via(C196_WriteSpecifiedLowFlowCutoff, C195_ReadSpecifiedLowFlowCutoff,
               {Select("byCutoffTypeCode", type), Select("byCutoffTypeCode", typeOnTarn).On(kTarn),
                UnitOf("byLowFlowCutoffUnitsCode", variable, kOutputUnits),
                UnitOf("byLowFlowCutoffUnitsCode", variable, kOstraOutputUnits).On(kTarn),
                Line("sfpLowFlowCutoff", cutoff)});
}
constexpr Where kWithCurrentOutput = Only("Kavikc Brent Kaviki Larki Larka Kavika Pike Quilla Fjorda");
consteval Translator Fault(int output, Register action, Field level, Where where = {}) {
    return Via(where, C180_WriteFaultOutputParameters, C181_ReadFaultOutputParameters,
               {Select("byOutputTypeCode", output), Line("byFaultSelectionCode", action), level,
                Line("byLastMeasValFaultTimeout", kFaultTimeout)});
}
consteval Translator EventVariable(int event, Register variable) {
    return Via(C202_WriteEventVarAssignment, C203_ReadEventVarAssignment,
               {Select("byEventNumberCode", event), Line("byEventVarCode", variable)});
}
consteval Translator Event(int event, Register variable, Register type, Register setpoint) {
    return Via(C201_WriteEventParameters, C200_ReadEventParameters,
               {Select("byEventNumberCode", event), Line("byEventTypeCode", type),
                UnitOf("byEventSetpointUnitsCode", variable, kEventUnits),
                Fixed("byEventSetpointUnitsCode", "39").On(Only("Tarn")), Line("sfpEventSetpoint", setpoint)});
}
consteval Translator DiscreteOutput(int index, Register function, Register polarity, Register fault) {
    return Via(C172_WriteDiscreteOutputAssignment, C173_ReadDiscreteOutputAssignment,
               {Select("byDiscreteOutputIndex", index), Line("byDiscreteOutputFunction", function),
                Line("byDiscreteOutputPolarity", polarity), Line("byDiscreteOutputFaultIndication", fault)});
}
consteval Translator InputPolarity(int index, Register polarity) {
    return Via(C148_WriteDiscreteInputPolarity, C147_ReadDiscreteInputPolarity,
               {Select("byDiscreteInputIndex", index), Line("byDiscreteInputPolarity", polarity)});
}
constexpr Where kKavikOrPike = Only("Kavikc Kaviki Kavika Pike"),
                kWithActions = Only("Kavikc Kaviki Kavika Pike Fjorda FjordFilling");
consteval Translator InputAction(Where where, int action, Register input) {
    return Via(where, C151_WriteDiscreteInputActionAssignment, C150_ReadDiscreteInputActionAssignment,
               {Select("byDiscreteInputActionCode", action), Line("byDiscreteInputAssignment", input)});
}
consteval Translator MonitorVariable(int number, Register variable) {
    return Via(kPike, C234_WriteProcessMonitorSetup, C233_ReadProcessMonitorSetup,
               {Select("byProcessMonitorVariableNumber", number), Line("byProcessVariableCode", variable).OrKept(),
                Line("wUpdatePeriod", "w42621_DisplayUpdatePeriod").OrKept(),
                Line("byLanguageCode", "wnc41359_PPILanguageSelectCode").OrKept(),
                Line("byEnableAlarmScreenPassword", "b00236_EnableLDOAlarmScreenPassword").OrKept()});
}

constinit const Translator kTranslators[] = {
    // ---- Wend and Sorn keep several settings elsewhere
    Via(kWendSorn, C137_WriteMeasurementLowFlowCutoff, C131_ReadStaticDataSetupParameters, {
        Line("byMeasuredLowFlowCutoffUnits", kMassFlowUnit),
        Line("sfpMeasuredLowFlowCutoff", "sfp40195_MassFlowCutoffForDigitalOutputs")}),
    Via(kWendSorn, C135_WriteFrequencyOutputFactors, C131_ReadStaticDataSetupParameters, {
        Line("sfpFrequencySetpoint", "sfp40223_FrequencyOutputFrequency"),
        Line("byFlowRateFactorUnitsCode", kVolumeFlowUnit),
        Line("sfpFlowRateFactor", "sfp40225_FrequencyOutputFlowrate")}),
    Via(kWendSorn, C034_WritePVDampingValue, C015_ReadPVOutputInfo, {
        Line("sfpPVDampingValue", "sfp40189_FlowRateInternalDamping")}),
    Via(kWendSorn, C154_WriteSensorDensityCalNumber, C153_ReadSensorDensityCalNumber, {  // one text for all three
        Line("strSensorDensityCalNumber_Str14", "sfp40159_DensityCalConstant1"),
        Line("strSensorDensityCalNumber_Str14", "sfp40161_DensityCalConstant2"),
        Line("strSensorDensityCalNumber_Str14", "sfp40163_DensityTemperatureCoefficient")}),
    Via(kWendSorn, C139_WriteAnalogOut1LowFlowCutoff, C138_ReadAnalogOut1LowFlowCutoff, {
        UnitOf("byLowFlowCutoffUnitsCode", kPrimary, kOstraOutputUnits),
        From("byLowFlowCutoffUnitsCode", kMassFlowUnit).On(Only("Sorn")),
        Line("sfpLowFlowCutoff", "sfp40207_FlowCutoffForPrimaryMaOutput")}),

    // ---- Units
    Unit(kAll, V::MassFlow, kMassFlowUnit),
    Unit(kAll, V::Temperature, kTemperatureUnit),
    Unit(kAll, V::Density, kDensityUnit),
    Unit(kAll, V::VolumeFlow, kVolumeFlowUnit),
    Unit(kAll, V::Viscosity, kViscosityUnit),
    Unit(Only("Tarn"), V::Pressure, kPressureUnit),
    Unit(kAll, V::ExternalPressure, kPressureUnit),
    Via(C133_WriteStaticDataSpecialMassUnits, C130_ReadStaticDataSpecialMassUnits, {
        Line("byBaseMassFlowUnitsCode", kMassUnit),
        Line("byBaseMassTimeUnitsCode", "wnc40133_BaseTimeUnitForSpecialMassUnit"),
        Line("sfpSpecialMassFlowUnitsConversion", "sfp40237_SpecialMassUnitConversionFactor"),
        Line("strSpecialMassFlowUnitsString_Str4", "str40052_SpecialMassFlowUnit_Str8"),
        Line("strSpecialMassFlowUnitsString_Str8", "str40052_SpecialMassFlowUnit_Str8"),
        Line("strSpecialMassTotalString_Str4", "str40056_SpecialMassTotalOrInventUnit_Str8"),
        Line("strSpecialMassTotalString_Str8", "str40056_SpecialMassTotalOrInventUnit_Str8")}),
    Via(C141_WriteStaticDataSpecialVolumeUnits, C140_ReadStaticDataSpecialVolumeUnits, {
        Line("byBaseVolumeFlowUnitsCode", kVolumeUnit),
        Line("byBaseVolumeTimeUnitsCode", "wnc40135_BaseTimeUnitForSpecialVolumeUnit"),
        Line("sfpSpecialVolumeFlowUnitsConversion", "sfp40239_SpecialVolumeUnitConversionFactor"),
        Line("strSpecialVolumeFlowUnitsString_Str4", "str40060_SpecialVolumeFlowUnit_Str8"),
        Line("strSpecialVolumeFlowUnitsString_Str8", "str40060_SpecialVolumeFlowUnit_Str8"),
        Line("strSpecialVolumeTotalString_Str4", "str40064_SpecialVolumeTotalOrInventUnit_Str8"),
        Line("strSpecialVolumeTotalString_Str8", "str40064_SpecialVolumeTotalOrInventUnit_Str8")}),
    Via(C213_WriteGSVParameters, C212_ReadGSVParameters, {
        Line("byEnableGSV", "b00078_EnableGasStdVolCalcs"),
        Line("sfpGSVGasDensity", "sfp40453_GSVDensityForCalculation").Apart(),
        Line("byGSVFlowUnitsCode", kGasFlowUnit),
        Line("byBaseGSVFlowUnitsCode", "wnc42603_BaseGSVUnit"),
        Line("byBaseGSVTimeUnitsCode", "wnc42604_BaseTimeUnitForSpecialGSVUnit"),
        Line("sfpSpecialGSVFlowUnitsConversion", "sfp42605_SpecialGSVUnitConversionFactor"),
        Line("strSpecialGSVFlowUnitsString_Str8", "str42607_SpecialGSVFlowUnit_Str8"),
        Line("strSpecialGSVTotalString_Str8", "str42611_SpecialGSVTotalOrInventUnit_Str8"),
        Line("sfpGasStandardVolumeCutoff", "sfp40461_GSVFlowCutOff")}),

    // ---- Measurement
    Damping(V::MassFlow, "sfp40189_FlowRateInternalDamping"),
    Damping(V::Temperature, "sfp40191_TemperatureInternalDamping"),
    Damping(V::Density, "sfp40193_DensityInternalDamping"),
    FlowCutoff(1, 2, kMassFlowUnit, "sfp40195_MassFlowCutoffForDigitalOutputs"),
    FlowCutoff(2, 3, kVolumeFlowUnit, "sfp40197_VolumeFlowCutoffForDigitalOutputs"),
    Via(C134_WriteDirectionConfig, C131_ReadStaticDataSetupParameters, {
        Line("byFlowDirectionConfigCode", "wnc40017_FlowDirectionCode"),
        Line("byCustTransTotalizerResetOption", "wnc42619_TotalizerResetOptionCode_CT").OrKept()}),
    Via(C157_WriteDensityLimits, C131_ReadStaticDataSetupParameters, {
        Line("sfpDensityHighLimit", "sfp40199_HighDensityLimit"),
        Line("sfpDensityLowLimit", "sfp40201_LowDensityLimit"),
        Line("sfpSlugDuration", kSlugDuration),
        Line("sfpDensityCutoff", "sfp40149_LowDensityCutoff"),
        From("byDensityCutoffUnitsCode", kDensityUnit)}),
    Via(kTarn, C180_WriteFaultOutputParameters, C181_ReadFaultOutputParameters, {
        Line("byFaultSelectionCode", "wnc40124_DigitalCommFaultActionCode"),
        Fixed("byFaultSelectionCode", kNotUsed),
        Line("sfpFaultOutputDuration", kSlugDuration)}),
    Via(C204_WritePressCompFactors, C205_ReadPressCompFactors, {
        Line("sfpFlowPressCorrFactor", "sfp40267_PressureCorrectionFactorForFlow"),
        Line("sfpDensityPressCorrFactor", "sfp40269_PressureCorrectionFactorForDensity"),
        From("byZeroPressCorrPointPressUnits", kPressureUnit),
        Line("sfpZeroPressCorrPoint", "sfp40271_FlowCalibrationPressure"),
        Line("sfp04MilliampPressure", "sfp40273_PressureInput4Ma_Tarn"),
        Line("sfp20MilliampPressure", "sfp40275_PressureInput20Ma_Tarn"),
        Line("byEnablePressCorrCode", "b00082_EnableCoriolisPressureComp"),
        Line("sfpStaticPressValue", "sfp40451_External_PressureInput"),
        From("byStaticPressUnitsCode", kPressureUnit)}),
    Via(C219_WriteExternTempConfiguration, C218_ReadExternTempConfiguration, {
        Line("byEnableExternTempInput", "b00086_EnableUseExternalTempForCalcs"),
        Line("sfpStaticTemp", "sfp40449_ExternalTemperatureInput"),
        From("byStaticTempUnitsCode", kTemperatureUnit)}),
    Via(C217_WriteAPIConfiguration, C216_ReadAPIConfiguration, {
        Line("byAPI2540CTLTableTypeCode", "wnc40351_API2540CTLTableType"),
        Line("sfpAPIThermExpanCoeff", "sfp40323_APIThermalExpansionCoeff"),
        Line("sfpAPIRefTemp", "sfp40319_APIReferenceTemp"),
        From("byAPIRefTempUnitsCode", kTemperatureUnit),
        Line("byEnableAPICalcs", "b00072_EnableAPI2540"),
        Kept("byEnableAPICalcs").On(Only("Tarn"))}),  // no file has its switch
    Via(C207_WriteUpdateRateSettings, C206_ReadUpdateRateSettings, {
        Line("byProcessVarUpdateRateCode", "ns40366_DSPBasicCalcUpdateRate"),
        Line("byTransmitterVarCode", "wnc41164_100HzUpdateRateVariableAssignment")}),

    // ---- The sensor and its calibration
    Via(C129_WriteStaticDataMaterialAndSensor, C128_ReadStaticDataMaterialAndSensor, {
        Line("byFlangeTypeCode", "ns40129_FlangeType"),
        Fixed("byReserved1", kNotUsed), Fixed("byReserved2", kNotUsed), Fixed("byReserved3", kNotUsed),
        Line("byLinerMaterialCode", "ns40131_LinerMaterial"),
        Line("strSensorModel_Pck8", "str40425_SensorType_Str16"),
        Kept("strSensorModel_Pck8").On(kTarn),
        Line("strSensorModel_Pck16", "str40425_SensorType_Str16"),
        Line("bySensorMaterialCode", "ns40130_SensorMaterial"),
        Line("bySensorTypeCode", "wnc41139_SensorTypeCode")}),
    Via(C049_WritePVSensorSerialNumber, C014_ReadPVSensorInfo, {
        Line("dwPVSensorSerialNumber", "dw40127_SensorSerialNumber")}),
    Via(C155_WriteSensorFlowCalNumber, C132_ReadSensorFlowCalNumber, {
        Line("strSensorFlowCalNumber_Str10", "str40072_FlowCalFactor_Str10")}),
    Via(C176_WriteSensorTempCalFactor, C175_ReadSensorTempCalFactor, {
        Line("strSensorTempCalFactor_Str14", "str40080_TemperatureCalSlopeAndOffset_Str16")}),
    Via(C199_WriteDensityParameters, C198_ReadDensityParameters, {
        Line("sfpDensCalConstantD1", "sfp40155_Density1"),
        Line("sfpDensCalConstantK1", "sfp40159_DensityCalConstant1"),
        Line("sfpDensCalConstantD2", "sfp40157_Density2"),
        Line("sfpDensCalConstantK2", "sfp40161_DensityCalConstant2"),
        Line("sfpTempCorrFactorForDensity", "sfp40163_DensityTemperatureCoefficient")}),
    Via(C191_WriteAddlDensityParameters, C190_ReadAddlDensityParameters, {
        Line("sfpDensCalConstantD3", "sfp40509_QuartoD3"),
        Line("sfpDensCalConstantK3", "sfp40503_QuartoK3"),
        Line("sfpDensCalConstantD4", "sfp40511_QuartoD4"),
        Line("sfpDensCalConstantK4", "sfp40519_QuartoK4")}),
    Via(C165_WriteQuartoParameters, C164_ReadQuartoParameters, {
        Line("sfpDensityTempGradientCoeff", "sfp40513_QuartoDTG"),
        Line("sfpDensityFrequencyCoeff1", "sfp40515_QuartoDFQ1"),
        Line("sfpDensityFrequencyCoeff2", "sfp40517_QuartoDFQ2"),
        Line("sfpFlowTempGradientCoeff", "sfp40505_QuartoFTG"),
        Line("sfpFlowFrequencyCoeff", "sfp40507_QuartoFFQ")}),
    Via(C206_WriteDensityCoefForHighFlow, C207_ReadDensityCoefForHighFlow, {
        Line("sfpFlowEffectOnDensCorrFactor", "sfp40277_DensityK3")}),
    Via(C206_WriteDensityCoefForHighFlow, C207_ReadDensityCoefForHighFlow, {
        Fixed("sfpReserved", "0"), Line("sfpFlowEffectOnDensCorrFactor", "sfp40303_DensityFDCalibration")}),
    Via(C189_WriteFlowingDensityParameters, C188_ReadFlowingDensityParameters, {
        Fixed("sfpReserved", "0"), Line("sfpFlowEffectOnDensCorrFactor", "sfp40303_DensityFDCalibration")}),
    Via(C208_WriteMeterFactors, C209_ReadMeterFactors, {
        Line("sfpMassRateFlowFactor", "sfp40279_MassRateFactor"),
        Line("sfpDensityFactor", "sfp40283_DensityFactor"),
        Line("sfpVolumeRateFlowFactor", "sfp40281_VolumeRateFactor")}),
    Via(C208_WriteMassFlowMeterFactor, C211_ReadMassRateFlowFactor, {
        Line("sfpMassRateFlowFactor", "sfp40279_MassRateFactor")}),
    Via(C209_WriteVolumeFlowMeterFactor, C212_ReadVolumeFlowMeterFactor, {
        Line("sfpVolumeRateFlowFactor", "sfp40281_VolumeRateFactor")}),
    Via(C210_WriteDensityMeterFactor, C213_ReadDensityMeterFactor, {
        Line("sfpDensityFactor", "sfp40283_DensityFactor")}),
    Via(C178_WriteCurrentZeroingInfo, C179_ReadCurrentZeroingInfo, {
        Fixed("byZeroOffsetUnitsCode", kNotUsed), Line("sfpZeroOffset", "sfp40233_FlowSignalOffsetAtZeroFlow")}),
    Via(C168_WriteZeroingTime, C167_ReadZeroingTime, {Line("wMaxZeroingTime", "w40136_MaxZeroTime")}),

    // ---- Milliamp and frequency outputs
    Via(C211_WriteOutputChannelSetup, C210_ReadOutputChannelSetup, {
        Line("byChanAssignCodeA", "wnc41166_OutputChannelATypeAssignment"),
        Line("byChanAssignCodeB", "wnc41167_OutputChannelBTypeAssignment"),
        Line("byChanAssignCodeC", "wnc41168_OutputChannelCTypeAssignment"),
        Line("byPowerSourceCodeA", "wnc41173_ChannelAPower").OrKept().On(Only("Kavikc Fjorda")),
        Line("byPowerSourceCodeB", "wnc41174_ChannelBPower").OrKept(),
        Line("byPowerSourceCodeC", "wnc41175_ChannelCPower").OrKept(),
        Fixed("byChanAssignReserved252", "252"), Fixed("byPowerSourceReserved252", "252")}),
    Via(C051_WriteDynVarAssignments, C050_ReadDynVarAssignments, {
        Line("byPVCode", kPrimary), Line("bySVCode", kSecondary), Line("byTVCode", kTertiary),
        Line("byQVCode", "wnc40015_QuaternaryVariableCodeHART"),
        From("byQVCode", "wnc40015_QuaternaryVariableCodeHART").OrKept().On(Only("Tarn"))}),  // it has no such register
    Via(C035_WritePVRangeValues, C015_ReadPVOutputInfo, {
        UnitOf("byPVRngValUnitsCode", kPrimary, kOutputUnits),
        UnitOf("byPVRngValUnitsCode", kPrimary, kOstraOutputUnits).On(kOstra),
        From("byPVRngValUnitsCode", kMassFlowUnit).On(Only("Sorn")),
        Line("sfpPVUpperRangeValue", "sfp40209_PrimaryVariableAt20mA"),
        Line("sfpPVLowerRangeValue", "sfp40211_PrimaryVariableAt4mA")}),
    Via(C065_WriteAnalogOutRangeVals, C063_ReadAnalogOutInfo, {
        Select("byAnalogOutNumCode", 2),
        UnitOf("byAnalogOutUprLwrRngValsUnitsCode", kSecondary, kOutputUnits),
        UnitOf("byAnalogOutUprLwrRngValsUnitsCode", kSecondary, kOstraOutputUnits).On(kOstra),
        Line("sfpAnalogOutUpperRangeValue", "sfp40219_SecondaryVariableAt20mA"),
        Line("sfpAnalogOutLowerRangeValue", "sfp40221_SecondaryVariableAt4mA")}),
    AddedDamping(1, "sfp40205_AddedDampingOnPrimaryMaOutput"),
    AddedDamping(2, "sfp40215_AddedDampingOnSecondaryMaOutput"),
    OutputCutoff(0, 0, kPrimary, "sfp40207_FlowCutoffForPrimaryMaOutput"),
    OutputCutoff(3, 1, kSecondary, "sfp40217_FlowCutoffForSecondaryMaOutput"),
    Via(kTarn, C135_WriteFrequencyOutputFactors, C131_ReadStaticDataSetupParameters, {
        Line("sfpFrequencySetpoint", "sfp40223_FrequencyOutputFrequency"),
        UnitOf("byFlowRateFactorUnitsCode", kTertiary, kTarnFrequencyUnits),
        Line("sfpFlowRateFactor", "sfp40225_FrequencyOutputFlowrate")}),
    Via(C135_WriteFrequencyOutputFactors, C136_ReadFrequencyOutputFactors, {
        Line("byFrequencyScalingMethod", "wnc41108_FrequencyOutputScalingMethod"),
        Line("sfpFrequencySetpoint", "sfp40223_FrequencyOutputFrequency"),
        UnitOf("byFlowRateFactorUnitsCode", kTertiary, kOutputUnits),
        Line("sfpFlowRateFactor", "sfp40225_FrequencyOutputFlowrate"),
        Line("sfpPulsesPerUnit", "sfp41101_FrequencyOutputPulsesPerUnit"),
        Line("sfpUnitsPerPulse", "sfp41103_FrequencyOutputUnitsPerPulse"),
        Line("byPolarityCode", "wnc41197_FrequencyOutputPolarity"),
        Line("byModeCode", "wnc41181_FrequencyOutputMode"),
        Fixed("byModeCode", "0").On(Only("Brent")),
        Line("byPowerSourceCode", "wnc41198_FrequencyOutputPower")}),
    Via(C169_WriteMaxPulseWidth, C170_ReadMaxPulseWidth, {
        Line("sfpMaxPulseWidth", "sfp40227_FreqOutputMaxPulseWidth")}),
    // The first that a transmitter has carries the timeout, too
    Fault(0, "wnc41113_PrimaryOutputFaultCode", Line("sfpAnalogFaultLevel", "sfp41109_PrimaryMaOutputFaultSetting"),
          kWithCurrentOutput),
    Fault(2, "wnc40124_DigitalCommFaultActionCode", Fixed("sfpAnalogFaultLevel", "NAN")),
    Fault(1, "wnc41107_FrequencyOutputFaultCode", Line("sfpAnalogFaultLevel", "sfp41105_FrequencyOutputFault")),
    Fault(3, "wnc41114_SecondaryOutputFaultCode",
          Line("sfpAnalogFaultLevel", "sfp41111_SecondaryMaOutputFaultSetting")),

    // ---- Events, discrete outputs
    EventVariable(0, "wnc40137_Event1VariableAssignment"),
    EventVariable(1, "wnc40138_Event2VariableAssignment"),
    Event(0, "wnc40137_Event1VariableAssignment", "wnc40139_Event1Type", "sfp40241_Event1Setpoint"),
    Event(1, "wnc40138_Event2VariableAssignment", "wnc40140_Event2Type", "sfp40243_Event2Setpoint"),
    Via(C139_WriteFlowSwitchSetpoint, C138_ReadFlowSwitchSetpoint, {
        Line("sfpFlowSwitchSetpoint", "sfp41159_FlowRateSwitchSetpoint"),
        From("byFlowSwitchUnitsCode", kMassFlowUnit),
        UnitOf("byFlowSwitchUnitsCode", kSwitchVariable, kOutputUnits).On(kLater),
        Line("byFlowSwitchVarAssignment", kSwitchVariable)}),
    DiscreteOutput(0, "wnc41151_DiscreteOutput1Assignment", "wnc41152_DiscreteOutput1Polarity",
                   "wnc42615_DO1FaultActionCode"),
    DiscreteOutput(1, "wnc41153_DiscreteOutput2Assignment", "wnc41154_DiscreteOutput2Polarity",
                   "wnc42616_DO2FaultActionCode"),
    DiscreteOutput(2, "wnc41155_DiscreteOutput3Assignment", "wnc41156_DiscreteOutput3Polarity",
                   "wnc42617_DO3FaultActionCode"),
    Via(C172_WriteControlOutputFunction, C173_ReadControlOutputFunction, {
        Line("byControlOutputFunctionCode", "wnc40015_ControlOutput_Tarn")}),

    // ---- Inputs
    Via(C148_WriteDiscreteInputAssignment, C147_ReadDiscreteInputAssignment, {
        Select("byDiscreteInputIndex", 0),
        Line("byDiscreteInputFunction", "wnc41176_DiscreteInput1Assignment"),
        Line("byDiscreteInputPolarity", "wnc41178_DiscreteInput1Polarity")}),
    InputPolarity(0, "wnc41178_DiscreteInput1Polarity"),
    InputPolarity(1, "wnc41179_DiscreteInput2Polarity"),
    InputAction(kWithActions, 1, "wnc41315_DIAStartSensorZero"),
    InputAction(kWithActions, 2, "wnc41316_DIAResetMassTotal"),
    InputAction(kWithActions, 3, "wnc41317_DIAResetVolumeTotal"),
    InputAction(kKavikOrPike, 4, "wnc41318_DIAResetAPIRefStdVolumeTotal"),
    InputAction(kFjorda, 4, "wnc41335_DIAResetGasStdVolumeTotal"),
    InputAction(kWithActions, 5, "wnc41322_DIAResetAllTotals"),
    InputAction(kKavikOrPike, 6, "wnc41319_DIAResetEDRefCorrectedVolumeTotal"),
    InputAction(kFjorda, 6, "wnc41323_DIAStartStopAllTotalization"),
    InputAction(kKavikOrPike, 7, "wnc41320_DIAResetEDNetMassTotal"),
    InputAction(kKavikOrPike, 8, "wnc41321_DIAResetEDNetVolumeTotal"),
    InputAction(kKavikOrPike, 9, "wnc41323_DIAStartStopAllTotalization"),
    InputAction(kPike, 10, "wnc41324_DIAEndDiscreteBatch"),
    InputAction(kPike, 11, "wnc41325_DIAInhibitDiscreteBatch"),
    InputAction(kPike, 12, "wnc41326_DIAInhibitDiscreteBatchTotalizer"),
    InputAction(kPike, 13, "wnc41327_DIAResetDiscreteBatch"),
    InputAction(kPike, 14, "wnc41328_DIAResumeDiscreteBatch"),
    InputAction(kPike, 15, "wnc41329_DIAStartDiscreteBatch"),
    InputAction(kPike, 16, "wnc41330_DIAStopDiscreteBatch"),
    InputAction(kPike, 17, "wnc41331_DIAIncrementCurrentBatchPreset"),
    InputAction(kKavikOrPike, 18, "wnc41332_DIAIncrementCurrentEDCurve"),
    InputAction(kPike, 19, "wnc41333_DIAPrintScreen"),
    InputAction(kPike, 20, "wnc41334_DIAPrintWMTransferScreen"),
    InputAction(kKavikOrPike, 21, "wnc41335_DIAResetGasStdVolumeTotal"),
    InputAction(kPike, 22, "wnc41340_DIAInhibitDiscreteBatchFlow"),
    Via(C153_WriteFrequencyInputFactors, C152_ReadFrequencyInputFactors, {
        Line("byFrequencyScalingMethod", "wnc41222_FrequencyInputScalingMethod"),
        Line("sfpFrequencySetpoint", "sfp41223_FrequencyInputFrequency"),
        Line("byFlowRateFactorUnitsCode", kInputUnit),
        Line("sfpFlowRateFactor", "sfp41225_FrequencyInputFlowrate"),
        Line("sfpPulsesPerUnit", "sfp41453_FrequencyInputPulsesPerUnit"),
        Line("sfpUnitsPerPulse", "sfp41455_FrequencyInputUnitsPerPulse"),
        Line("sfpKFactor", "sfp41227_FrequencyInputKFactor")}),
    Via(C192_WriteViscosityInfo, C193_ReadViscosityInfo, {
        Line("byDPXPollControlCode", kPolling1).OrKept(),
        Line("strViscosityCalFactor_Str14", "str40088_ViscosityCalFactor_Str14"),
        Kept("strViscosityCalFactor_Str14").On(Only("Tarn", 38)),
        Line("strDPXTag_Pck8", kPollingTag1).OrKept()}),
    Via(C192_WritePollingInfo, C193_ReadPollingInfo, {
        Line("byPollingControlCode1", kPolling1),
        Line("byPolledVarCode1", "wnc41145_PolledVariableCode1"),
        Line("strTransmitter1Tag_Pck8", kPollingTag1),
        Line("byPollingControlCode2", "wnc41144_PollingControlCode2").OrKept(),
        From("byPollingControlCode2", kPolling1).On(kFjorda),
        Line("byPolledVarCode2", "wnc41146_PolledVariableCode2"),
        Line("strTransmitter2Tag_Pck8", "str41140_PollingTag2_Str8"),
        Fixed("byReserved252", "252")}),
    Via(C249_WriteViscosityInfo, C250_ReadViscosityInfo, {
        From("byDPXPollControlCode", kPolling1),
        Line("strViscosityCalFactor_Str14", "str40088_ViscosityCalFactor_Str14"),
        From("strDPXTag_Pck8", kPollingTag1)}),

    // ---- Display
    MonitorVariable(0, "wnc41117_DisplayProcessVariable1"),
    MonitorVariable(1, "wnc41118_DisplayProcessVariable2"),
    MonitorVariable(2, "wnc41119_DisplayProcessVariable3"),
    MonitorVariable(3, "wnc41120_DisplayProcessVariable4"),
    MonitorVariable(4, "wnc41121_DisplayProcessVariable5"),
    MonitorVariable(5, "wnc41122_DisplayProcessVariable6"),
    MonitorVariable(6, "wnc41123_DisplayProcessVariable7"),
    MonitorVariable(7, "wnc41124_DisplayProcessVariable8"),
    MonitorVariable(8, "wnc41125_DisplayProcessVariable9"),
    MonitorVariable(9, "wnc41126_DisplayProcessVariable10"),
    MonitorVariable(10, "wnc41127_DisplayProcessVariable11"),
    MonitorVariable(11, "wnc41128_DisplayProcessVariable12"),
    MonitorVariable(12, "wnc41129_DisplayProcessVariable13"),
    MonitorVariable(13, "wnc41130_DisplayProcessVariable14"),
    MonitorVariable(14, "wnc41131_DisplayProcessVariable15"),
    MonitorVariable(15, "wnc41362_DisplayProcessVariable16"),
    MonitorVariable(16, "wnc41363_DisplayProcessVariable17"),
    MonitorVariable(17, "wnc41364_DisplayProcessVariable18"),
    MonitorVariable(18, "wnc41365_DisplayProcessVariable19"),
    MonitorVariable(19, "wnc41366_DisplayProcessVariable20"),
    Via(C221_WriteLocalDisplayOptionSetup, C220_ReadLocalDisplayOptionSetup, {
        Line("byEnableTotalizerReset", "b00094_EnableDisplayTotalizerReset"),
        Line("byEnableAutoScroll", "b00095_EnableDisplayAutoScroll"),
        Line("byEnableOfflineMenu", "b00096_EnableDisplayOfflineMenu"),
        Line("byEnableAlarmMenu", "b00098_EnableDisplayAlarmMenu"),
        Line("byEnableAckAllAlarms", "b00099_EnableDisplayAckAllAlarms"),
        Line("byEnableOfflinePassword", "b00097_EnableDisplayOfflinePassword"),
        Line("wOfflinePassword", "w41115_DisplayOfflinePassword"),
        Line("byAutoScrollRate", "w41116_DisplayAutoScrollRate"),
        Line("byProcVar01", "wnc41117_DisplayProcessVariable1"),
        From("byProcVar01", kPrimary),
        Kept("byProcVar01").On(kLater),                 // there it can be chosen
        Kept("byProcVar01").On(Only("Kavikf Kavikp")),  // without an output they have no such register
        Line("byProcVar02", "wnc41118_DisplayProcessVariable2"),
        Line("byProcVar03", "wnc41119_DisplayProcessVariable3"),
        Line("byProcVar04", "wnc41120_DisplayProcessVariable4"),
        Line("byProcVar05", "wnc41121_DisplayProcessVariable5"),
        Line("byProcVar06", "wnc41122_DisplayProcessVariable6"),
        Line("byProcVar07", "wnc41123_DisplayProcessVariable7"),
        Line("byProcVar08", "wnc41124_DisplayProcessVariable8"),
        Line("byProcVar09", "wnc41125_DisplayProcessVariable9"),
        Line("byProcVar10", "wnc41126_DisplayProcessVariable10"),
        Line("byProcVar11", "wnc41127_DisplayProcessVariable11"),
        Line("byProcVar12", "wnc41128_DisplayProcessVariable12"),
        Line("byProcVar13", "wnc41129_DisplayProcessVariable13"),
        Line("byProcVar14", "wnc41130_DisplayProcessVariable14"),
        Line("byProcVar15", "wnc41131_DisplayProcessVariable15"),
        Line("wUpdatePeriod", "w42621_DisplayUpdatePeriod"),
        Line("byBacklightIntensity", "w42622_BacklightIntensity").OrKept(),
        Line("byBacklightControl", "b00050_DisplayBacklightControl"),
        Line("byEnableTotalizerStartStop", "b00091_EnableDisplayTotalizerStartStop"),
        Line("byLanguageCode", "wnc41359_PPILanguageSelectCode"),
        Line("byEnableLEDBlink", "b00235_EnableLDOStatusLEDBlinking"),
        Line("byEnableAlarmScreenPassword", "b00236_EnableLDOAlarmScreenPassword")}),

    // ---- Batcher and printer
    Via(C232_WriteBatchSetupData, C231_ReadBatchSetupData, {
        Line("byFlowSourceCode", "wnc41251_DiscreteBatchFlowSource"),
        Line("byEnableResetOnStart", "b00202_EnableDiscreteBatchResetOnStart"),
        Line("byEnableCountUp", "b00203_EnableDiscreteBatchCountUp"),
        Line("byEnableIgnoreSourceAlarms", "b00208_EnableDiscreteBatchIgnoreSourceAlarms"),
        Line("sfpAlarmTimeout", "sfp41259_DiscreteBatchAlarmTimeout"),
        Line("sfpBatchNoFlowTimeout", "sfp41257_DiscreteBatchNoFlowTimeout")}),
    Via(C161_WritePrinterSetup, C160_ReadPrinterSetup, {
        Line("byPrinterTypeCode", "wnc41441_PrinterTypeCode"),
        Line("byDataBits", "w41438_NumberOfDataBits"),
        Line("byLinesPerPage", "w41436_LinesPerPage"),
        Line("byNumberOfTickets", "w41437_NumberOfTickets"),
        Line("wStartNumber_HiWord", "dw41439_StartNumberBOL").Bits(16),
        Line("wStartNumber_LoWord", "dw41439_StartNumberBOL").Bits(0),
        Line("byPaperCheckEnable", "wnc41444_DisablePaperOutDetection"),
        Line("byCharsPerSecond", "w41445_PrinterCharsPerSecond"),
        Line("byPrinterBufferSize", "w41446_PrinterBufferSize")}),
    Via(C159_WritePrintScreenAssignment, C158_ReadPrintScreenAssignment, {
        Line("wPrintScreenAssignmentBits", "wbf41442_DIPrintRequestConfigFlags")}),

    // ---- The device and its port
    Via(C018_WriteTagDescriptorDate, C013_ReadTagDescriptorDate, {
        Line("strTag_Pck8", "str40068_Tag_Str8"),
        Line("strDescriptor_Pck16", "str40096_Description_Str16"),
        Line("byDateDay", "w40050_DateDay"),
        Line("byDateMonth", "w40051_DateMonthYear").Bits(8),
        Line("byDateYear", "w40051_DateMonthYear").Bits(0)}),
    Via(C017_WriteMessage, C012_ReadMessage, {Line("strMessage_Pck32", "str40104_UserMessage_Str32")}),
    Via(C019_WriteFinalAssyNumber, C016_ReadFinalAssyNumber, {
        Line("dwFinalAssyNumber", "dw40048_FinalAssemblyNumber")}),
    Via(C223_WriteModbusSetupParameters, C222_ReadModbusSetupParameters, {
        Line("byModbusSlaveAddress", "w40313_ModbusSlaveAddress"),
        Line("byModbusModeCode", "b00256_DisableModbusASCIISupport").OrKept()}),
    Via(C223_WriteRS485DigitalCommSetupParameters, C222_ReadRS485DigitalCommSetupParameters, {
        Line("byProtocolCode", "wnc41132_RS485ProtocolSetting"),
        Line("byBaudRateCode", "wnc41133_RS485BaudRateSetting"),
        Line("byParityCode", "wnc41134_RS485ParitySetting"),
        Line("byStopBitsValue", "wnc41135_RS485StopBitsSetting"),
        Line("byModbusSlaveAddress", "w40313_ModbusSlaveAddress")}),
};
}  // namespace
// clang-format on

std::span<const Translator> AllTranslators() { return kTranslators; }
