#include "tools/transmitter/behaviour/links.h"

namespace {
constexpr struct {
    const char *field, *where;
} kLinks[] = {
    {"strTag_Pck8", "str40068_Tag_Str8"},
    {"strDescriptor_Pck16", "str40096_Description_Str16"},
    {"strMessage_Pck32", "str40104_UserMessage_Str32"},
    {"byDateDay", "w40050_DateDay"},
    {"byPollingAddress", "w40047_HARTSlaveAddressNickname"},
    {"dwFinalAssyNumber", "dw40048_FinalAssemblyNumber"},
    {"dwPVSensorSerialNumber", "dw40127_SensorSerialNumber"},
    {"wFeatureKeyBits", "wbf45000_FeatureKeyCode"},
    {"byOutputOptionBoardCode", "wnc31138_OutputOptionBoard"},
    {"byPVCode", "wnc40012_PrimaryMAOVariableCode"},
    {"bySVCode", "wnc40013_SecondaryVariableCodeHART"},
    {"byTVCode", "wnc40014_FreqPulseOutputVariableCode"},
    {"byQVCode", "wnc40015_QuaternaryVariableCodeHART"},
    {"byFlowDirectionConfigCode", "wnc40017_FlowDirectionCode"},
    {"strSensorFlowCalNumber_Str10", "str40072_FlowCalFactor_Str10"},
    {"byFlangeTypeCode", "ns40129_FlangeType"},
    {"bySensorMaterialCode", "ns40130_SensorMaterial"},
    {"byLinerMaterialCode", "ns40131_LinerMaterial"},
    {"bySensorTypeCode", "wnc41139_SensorTypeCode"},
    {"strSensorModel_Pck16", "str40425_SensorType_Str16"},
    {"byVarCode=0 sfpDampingValue", "sfp40189_FlowRateInternalDamping"},
    {"byVarCode=1 sfpDampingValue", "sfp40191_TemperatureInternalDamping"},
    {"byVarCode=3 sfpDampingValue", "sfp40193_DensityInternalDamping"},
    {"byCutoffTypeCode=0 sfpLowFlowCutoff", "sfp40207_FlowCutoffForPrimaryMaOutput"},
    {"sfpDensityHighLimit", "sfp40199_HighDensityLimit"},
    {"sfpDensityLowLimit", "sfp40201_LowDensityLimit"},
    {"sfpSlugDuration", "sfp40141_SlugDuration"},
    {"sfpDensityCutoff", "sfp40149_LowDensityCutoff"},
    {"sfpDensCalConstantD1", "sfp40155_Density1"},
    {"sfpDensCalConstantD2", "sfp40157_Density2"},
    {"sfpDensCalConstantK1", "sfp40159_DensityCalConstant1"},
    {"sfpDensCalConstantK2", "sfp40161_DensityCalConstant2"},
    {"sfpTempCorrFactorForDensity", "sfp40163_DensityTemperatureCoefficient"},
    {"sfpMassRateFlowFactor", "sfp40279_MassRateFactor"},
    {"sfpVolumeRateFlowFactor", "sfp40281_VolumeRateFactor"},
    {"sfpDensityFactor", "sfp40283_DensityFactor"},
    {"wMaxZeroingTime", "w40136_MaxZeroTime"},
    {"sfpZeroOffset", "sfp40233_FlowSignalOffsetAtZeroFlow"},
    {"sfpPVUpperRangeValue", "sfp40209_PrimaryVariableAt20mA"},
    {"sfpPVLowerRangeValue", "sfp40211_PrimaryVariableAt4mA"},
    {"byAnalogOutNumCode=2 sfpAnalogOutUpperRangeValue", "sfp40219_SecondaryVariableAt20mA"},
    {"byAnalogOutNumCode=2 sfpAnalogOutLowerRangeValue", "sfp40221_SecondaryVariableAt4mA"},
    {"byAnalogOutNumCode=1 sfpAnalogOutDampingValue", "sfp40205_AddedDampingOnPrimaryMaOutput"},
    {"byAnalogOutNumCode=2 sfpAnalogOutDampingValue", "sfp40215_AddedDampingOnSecondaryMaOutput"},
    {"byOutputTypeCode=0 byFaultSelectionCode", "wnc41113_PrimaryOutputFaultCode"},
    {"byOutputTypeCode=0 sfpAnalogFaultLevel", "sfp41109_PrimaryMaOutputFaultSetting"},
    {"byOutputTypeCode=1 byFaultSelectionCode", "wnc41107_FrequencyOutputFaultCode"},
    {"byOutputTypeCode=1 sfpAnalogFaultLevel", "sfp41105_FrequencyOutputFault"},
    {"byOutputTypeCode=2 byFaultSelectionCode", "wnc40124_DigitalCommFaultActionCode"},
    {"byOutputTypeCode=3 byFaultSelectionCode", "wnc41114_SecondaryOutputFaultCode"},
    {"byOutputTypeCode=3 sfpAnalogFaultLevel", "sfp41111_SecondaryMaOutputFaultSetting"},
    {"sfpFrequencySetpoint", "sfp40223_FrequencyOutputFrequency"},
    {"sfpFlowRateFactor", "sfp40225_FrequencyOutputFlowrate"},
    {"sfpMaxPulseWidth", "sfp40227_FreqOutputMaxPulseWidth"},
    {"byFrequencyScalingMethod", "wnc41108_FrequencyOutputScalingMethod"},
    {"sfpPulsesPerUnit", "sfp41101_FrequencyOutputPulsesPerUnit"},
    {"sfpUnitsPerPulse", "sfp41103_FrequencyOutputUnitsPerPulse"},
    {"byPolarityCode", "wnc41197_FrequencyOutputPolarity"},
    {"byModeCode", "wnc41181_FrequencyOutputMode"},
    {"byPowerSourceCode", "wnc41198_FrequencyOutputPower"},
    {"FrequencyInput byFrequencyScalingMethod", "wnc41222_FrequencyInputScalingMethod"},
    {"FrequencyInput sfpFrequencySetpoint", "sfp41223_FrequencyInputFrequency"},
    {"FrequencyInput sfpFlowRateFactor", "sfp41225_FrequencyInputFlowrate"},
    {"FrequencyInput sfpPulsesPerUnit", "sfp41453_FrequencyInputPulsesPerUnit"},
    {"FrequencyInput sfpUnitsPerPulse", "sfp41455_FrequencyInputUnitsPerPulse"},
    {"FrequencyInput sfpKFactor", "sfp41227_FrequencyInputKFactor"},
    {"byBaseMassFlowUnitsCode", "wnc40132_BaseMassUnit"},
    {"byBaseMassTimeUnitsCode", "wnc40133_BaseTimeUnitForSpecialMassUnit"},
    {"sfpSpecialMassFlowUnitsConversion", "sfp40237_SpecialMassUnitConversionFactor"},
    {"strSpecialMassFlowUnitsString_Str8", "str40052_SpecialMassFlowUnit_Str8"},
    {"strSpecialMassTotalString_Str8", "str40056_SpecialMassTotalOrInventUnit_Str8"},
    {"byBaseVolumeFlowUnitsCode", "wnc40134_BaseVolumeUnit"},
    {"byBaseVolumeTimeUnitsCode", "wnc40135_BaseTimeUnitForSpecialVolumeUnit"},
    {"sfpSpecialVolumeFlowUnitsConversion", "sfp40239_SpecialVolumeUnitConversionFactor"},
    {"strSpecialVolumeFlowUnitsString_Str8", "str40060_SpecialVolumeFlowUnit_Str8"},
    {"strSpecialVolumeTotalString_Str8", "str40064_SpecialVolumeTotalOrInventUnit_Str8"},
    {"byChanAssignCodeA", "wnc41166_OutputChannelATypeAssignment"},
    {"byChanAssignCodeB", "wnc41167_OutputChannelBTypeAssignment"},
    {"byChanAssignCodeC", "wnc41168_OutputChannelCTypeAssignment"},
    {"byPowerSourceCodeA", "wnc41173_ChannelAPower"},
    {"byPowerSourceCodeB", "wnc41174_ChannelBPower"},
    {"byPowerSourceCodeC", "wnc41175_ChannelCPower"},
    {"byDiscreteInputIndex=0 byDiscreteInputFunction", "wnc41176_DiscreteInput1Assignment"},
    {"byDiscreteInputIndex=0 byDiscreteInputPolarity", "wnc41178_DiscreteInput1Polarity"},
    {"byDiscreteInputIndex=1 byDiscreteInputPolarity", "wnc41179_DiscreteInput2Polarity"},
    {"byDiscreteOutputIndex=0 byDiscreteOutputFunction", "wnc41151_DiscreteOutput1Assignment"},
    {"byDiscreteOutputIndex=0 byDiscreteOutputPolarity", "wnc41152_DiscreteOutput1Polarity"},
    {"byDiscreteOutputIndex=0 byDiscreteOutputFaultIndication", "wnc42615_DO1FaultActionCode"},
    {"byDiscreteOutputIndex=1 byDiscreteOutputFunction", "wnc41153_DiscreteOutput2Assignment"},
    {"byDiscreteOutputIndex=1 byDiscreteOutputPolarity", "wnc41154_DiscreteOutput2Polarity"},
    {"byDiscreteOutputIndex=1 byDiscreteOutputFaultIndication", "wnc42616_DO2FaultActionCode"},
    {"byDiscreteOutputIndex=2 byDiscreteOutputFunction", "wnc41155_DiscreteOutput3Assignment"},
    {"byDiscreteOutputIndex=2 byDiscreteOutputPolarity", "wnc41156_DiscreteOutput3Polarity"},
    {"byDiscreteOutputIndex=2 byDiscreteOutputFaultIndication", "wnc42617_DO3FaultActionCode"},
    {"byEventNumberCode=0 byEventVarCode", "wnc40137_Event1VariableAssignment"},
    {"byEventNumberCode=0 byEventTypeCode", "wnc40139_Event1Type"},
    {"byEventNumberCode=0 sfpEventSetpoint", "sfp40241_Event1Setpoint"},
    {"byEventNumberCode=1 byEventVarCode", "wnc40138_Event2VariableAssignment"},
    {"byEventNumberCode=1 byEventTypeCode", "wnc40140_Event2Type"},
    {"byEventNumberCode=1 sfpEventSetpoint", "sfp40243_Event2Setpoint"},
    {"sfpFlowSwitchSetpoint", "sfp41159_FlowRateSwitchSetpoint"},
    {"byFlowSwitchVarAssignment", "wnc41161_FlowRateSwitchProcessVariable"},
    {"sfpFlowPressCorrFactor", "sfp40267_PressureCorrectionFactorForFlow"},
    {"sfpDensityPressCorrFactor", "sfp40269_PressureCorrectionFactorForDensity"},
    {"sfpZeroPressCorrPoint", "sfp40271_FlowCalibrationPressure"},
    {"sfp04MilliampPressure", "sfp40273_PressureInput4Ma_Tarn"},
    {"sfp20MilliampPressure", "sfp40275_PressureInput20Ma_Tarn"},
    {"byEnablePressCorrCode", "b00082_EnableCoriolisPressureComp"},
    {"sfpStaticPressValue", "sfp40451_External_PressureInput"},
    {"byEnableExternTempInput", "b00086_EnableUseExternalTempForCalcs"},
    {"sfpStaticTemp", "sfp40449_ExternalTemperatureInput"},
    {"byAPI2540CTLTableTypeCode", "wnc40351_API2540CTLTableType"},
    {"sfpAPIRefTemp", "sfp40319_APIReferenceTemp"},
    {"sfpAPIThermExpanCoeff", "sfp40323_APIThermalExpansionCoeff"},
    {"byEnableAPICalcs", "b00072_EnableAPI2540"},
    {"byEnableTotalizerReset", "b00094_EnableDisplayTotalizerReset"},
    {"byEnableAutoScroll", "b00095_EnableDisplayAutoScroll"},
    {"byEnableOfflineMenu", "b00096_EnableDisplayOfflineMenu"},
    {"byEnableOfflinePassword", "b00097_EnableDisplayOfflinePassword"},
    {"byEnableAlarmMenu", "b00098_EnableDisplayAlarmMenu"},
    {"byEnableAckAllAlarms", "b00099_EnableDisplayAckAllAlarms"},
    {"wOfflinePassword", "w41115_DisplayOfflinePassword"},
    {"byAutoScrollRate", "w41116_DisplayAutoScrollRate"},
    {"wUpdatePeriod", "w42621_DisplayUpdatePeriod"},
    {"byProtocolCode", "wnc41132_RS485ProtocolSetting"},
    {"byBaudRateCode", "wnc41133_RS485BaudRateSetting"},
    {"byParityCode", "wnc41134_RS485ParitySetting"},
    {"byStopBitsValue", "wnc41135_RS485StopBitsSetting"},
    {"sfpStiffnessLimitSetpoint", "sfp43147_StiffnessLimitSetpoint"},
};
bool IsPacked(const std::string& field) { return field.find("_Pck") != field.npos; }
}  // namespace

Links::Links(int type, HartCommands& hart, Registers& registers) : m_hart(hart), m_registers(registers) {
    for (const auto& link : kLinks) m_links.push_back({link.field, registerFacts(link.where)});
    const bool tarn = type == DeviceType::Tarn;  // numbers its cutoffs otherwise
    m_links.push_back({tarn ? "byCutoffTypeCode=2 sfpLowFlowCutoff" : "byCutoffTypeCode=1 sfpLowFlowCutoff",
                       registerFacts("sfp40195_MassFlowCutoffForDigitalOutputs")});
    m_links.push_back({tarn ? "byCutoffTypeCode=3 sfpLowFlowCutoff" : "byCutoffTypeCode=2 sfpLowFlowCutoff",
                       registerFacts("sfp40197_VolumeFlowCutoffForDigitalOutputs")});
    m_links.push_back({tarn ? "byCutoffTypeCode=1 sfpLowFlowCutoff" : "byCutoffTypeCode=3 sfpLowFlowCutoff",
                       registerFacts("sfp40217_FlowCutoffForSecondaryMaOutput")});
}
void Links::ToRegisters() {
    for (const Link& link : m_links) {
        const Bytes bytes = m_hart.Load(link.field);
        const std::size_t size = m_registers.Load(link.where).size();
        if (link.where.type == 16)
            m_registers.Store(link.where, BytesOfText(IsPacked(link.field) ? UnpackText(bytes) : TextOf(bytes), size));
        else
            m_registers.Store(link.where, BytesOf(WholeOf(bytes), size));
    }
}
void Links::ToHart() {
    for (const Link& link : m_links) {
        const Bytes bytes = m_registers.Load(link.where);
        const std::size_t size = m_hart.Load(link.field).size();
        if (link.where.type != 16)
            m_hart.Store(link.field, BytesOf(WholeOf(bytes), size));
        else if (IsPacked(link.field))
            m_hart.Store(link.field, PackText(TextOf(bytes), size));
        else
            m_hart.Store(link.field, BytesOfText(TextOf(bytes), size));
    }
}
