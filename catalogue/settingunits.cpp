#include "catalogue/settingunits.h"
#include "catalogue/variables.h"
#include <algorithm>

using namespace Variable;
using Unit = SettingWithUnit::Unit;

static constexpr Unit kPrimary{None, "wnc40012_PrimaryMAOVariableCode"},
    kSecondary{None, "wnc40013_SecondaryVariableCodeHART"}, kPulses{None, "wnc40014_FreqPulseOutputVariableCode"},
    kBatch{None, "wnc41251_DiscreteBatchFlowSource", Unit::Total},
    kComparator{None, "wnc40615_ProcessComparatorXVarCode"};

static constexpr SettingWithUnit kSettings[] = {
    {"sfp40195_MassFlowCutoffForDigitalOutputs", {MassFlow}},
    {"sfp40197_VolumeFlowCutoffForDigitalOutputs", {VolumeFlow}},
    {"sfp40461_GSVFlowCutOff", {GasVolumeFlow}},
    {"sfp40453_GSVDensityForCalculation", {Density}},
    {"sfp40149_LowDensityCutoff", {Density}},
    {"sfp40319_APIReferenceTemp", {Temperature}},
    {"sfp40323_APIThermalExpansionCoeff", {Temperature, {}, Unit::PerUnit}},
    {"sfp40449_ExternalTemperatureInput", {Temperature}, 1, true},
    {"sfp40451_External_PressureInput", {Pressure}, 1, true},
    {"sfp40271_FlowCalibrationPressure", {Pressure}},
    {"sfp40273_PressureInput4Ma_Tarn", {Pressure}},
    {"sfp40275_PressureInput20Ma_Tarn", {Pressure}},
    {"sfp40209_PrimaryVariableAt20mA", kPrimary},
    {"sfp40211_PrimaryVariableAt4mA", kPrimary},
    {"sfp40207_FlowCutoffForPrimaryMaOutput", kPrimary},
    {"sfp40219_SecondaryVariableAt20mA", kSecondary},
    {"sfp40221_SecondaryVariableAt4mA", kSecondary},
    {"sfp40217_FlowCutoffForSecondaryMaOutput", kSecondary},
    {"sfp40225_FrequencyOutputFlowrate", kPulses},
    {"sfp41101_FrequencyOutputPulsesPerUnit", {None, kPulses.chosenBy, Unit::PerTotal}},
    {"sfp41103_FrequencyOutputUnitsPerPulse", {None, kPulses.chosenBy, Unit::Total}},
    {"sfp41225_FrequencyInputFlowrate", {FrequencyInputFlow}},
    {"sfp41453_FrequencyInputPulsesPerUnit", {FrequencyInputFlow, {}, Unit::PerTotal}},
    {"sfp41455_FrequencyInputUnitsPerPulse", {FrequencyInputFlow, {}, Unit::Total}},
    {"sfp40241_Event1Setpoint", {None, "wnc40137_Event1VariableAssignment"}},
    {"sfp40243_Event2Setpoint", {None, "wnc40138_Event2VariableAssignment"}},
    {"sfp40611_ProcessComparatorXSetpointA", kComparator, 5},
    {"sfp40613_ProcessComparatorXSetpointB", kComparator, 5},
    {"sfp41261_DiscreteBatchMaximumTarget", kBatch},
    {"sfp41285_DiscreteBatchPresetXTarget", kBatch, 6},
    {"sfp41289_DiscreteBatchCurrentTarget", kBatch},
    {"sfp41159_FlowRateSwitchSetpoint", {None, "wnc41161_FlowRateSwitchProcessVariable"}},
    {"sfp43175_SimModeFixedValue_MassFlow", {MassFlow}},
    {"sfp43177_MinSineTriWaveAmp_MassFlow", {MassFlow}},
    {"sfp43179_MaxSineTriWaveAmp_MassFlow", {MassFlow}},
    {"sfp43183_SimModeFixedValue_LineTemp", {Temperature}},
    {"sfp43185_MinSineTriWaveAmp_LineTemp", {Temperature}},
    {"sfp43187_MaxSineTriWaveAmp_LineTemp", {Temperature}},
    {"sfp43191_SimModeFixedValue_Density", {Density}},
    {"sfp43193_MinSineTriWaveAmp_Density", {Density}},
    {"sfp43195_MaxSineTriWaveAmp_Density", {Density}},
};

static constexpr struct {
    std::string_view name;
    int variables[13];
} kUnits[] = {
    {"wnc40039_StdOrSpclMassFlowRateUnitCode",
     {MassFlow, MassTotal, MassInventory, EdNetMassFlow, EdNetMassTotal, EdNetMassInventory, LiveZero, None}},
    {"wnc40042_StdOrSpclVolumeFlowRateUnitCode",
     {VolumeFlow, VolumeTotal, VolumeInventory, ApiVolumeFlow, ApiVolumeTotal, ApiVolumeInventory, EdStandardVolumeFlow,
      EdStandardVolumeTotal, EdStandardVolumeInventory, EdNetVolumeFlow, EdNetVolumeTotal, EdNetVolumeInventory, None}},
    {"wnc42601_GSVFlowRateUnitCode", {GasVolumeFlow, GasVolumeTotal, GasVolumeInventory, None}},
    {"wnc41221_FrequencyInputUnitCode", {FrequencyInputFlow, FrequencyInputTotal, FrequencyInputInventory, None}},
    {"wnc40040_DensityUnitCode", {Density, ApiDensity, ApiAverageDensity, EdDensityAtReference, None}},
    {"wnc40041_TemperatureUnitCode",
     {Temperature, ApiAverageTemperature, MeterTemperature, BoardTemperature, ExternalTemperature, None}},
    {"wnc40044_PressureUnitCode", {Pressure, ExternalPressure, None}},
    {"wnc40043_ViscosityUnitCode", {Viscosity, None}},
};

static constexpr struct {
    std::string_view unit, definition[3];
} kSpecialUnits[] = {
    {"wnc40039_StdOrSpclMassFlowRateUnitCode",
     {"wnc40132_BaseMassUnit", "wnc40133_BaseTimeUnitForSpecialMassUnit", "sfp40237_SpecialMassUnitConversionFactor"}},
    {"wnc40042_StdOrSpclVolumeFlowRateUnitCode",
     {"wnc40134_BaseVolumeUnit", "wnc40135_BaseTimeUnitForSpecialVolumeUnit",
      "sfp40239_SpecialVolumeUnitConversionFactor"}},
    {"wnc42601_GSVFlowRateUnitCode",
     {"wnc42603_BaseGSVUnit", "wnc42604_BaseTimeUnitForSpecialGSVUnit", "sfp42605_SpecialGSVUnitConversionFactor"}},
};

std::span<const SettingWithUnit> SettingsWithUnits() { return kSettings; }
const SettingWithUnit* FindSettingWithUnit(std::string_view registerName) {
    const auto* found =
        std::ranges::find(kSettings, registerName, [](const SettingWithUnit& s) { return s.name.name; });
    return found == std::end(kSettings) ? nullptr : found;
}
std::string_view FindUnitRegister(int variable) {
    for (const auto& unit : kUnits)
        for (const int v : unit.variables) {
            if (v == None) break;
            if (v == variable) return unit.name;
        }
    return {};
}
std::span<const std::string_view> SpecialUnitOf(std::string_view unitRegister) {
    for (const auto& special : kSpecialUnits)
        if (special.unit == unitRegister) return special.definition;
    return {};
}
bool IsConvertedBy(std::string_view number, std::string_view other) {
    const SettingWithUnit* setting = FindSettingWithUnit(number);
    if (!setting) return false;
    const auto decides = [=](std::string_view unit) {
        return unit == other || std::ranges::count(SpecialUnitOf(unit), other) != 0;
    };
    const auto& [variable, chosenBy, form] = setting->unit;
    if (chosenBy.empty()) return decides(FindUnitRegister(variable));
    return chosenBy == other || std::ranges::any_of(kUnits, [&](const auto& unit) { return decides(unit.name); });
}
