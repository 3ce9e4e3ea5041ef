// The units of settings. When one changes, a transmitter may keep the numbers that are in it, or convert them.
#include "tools/transmitter/behaviour/behaviour.h"
#include <set>
#include <utility>

namespace simulated {
namespace {
using namespace Variable;

/// A variable has the unit, or the register that names one. `PerUnit`: pulses per gram, for instance.
struct Kind {
    int variable = None;
    std::string_view chosenBy = {};
    enum { Flow, Total, PerTotal, PerUnit } form = Flow;
};
constexpr Kind kPrimary{None, "wnc40012_PrimaryMAOVariableCode"},
    kSecondary{None, "wnc40013_SecondaryVariableCodeHART"}, kPulses{None, "wnc40014_FreqPulseOutputVariableCode"},
    kBatch{None, "wnc41251_DiscreteBatchFlowSource", Kind::Total};

constexpr struct {
    std::string_view setting;  // its register
    Kind kind;
    int count = 1;  // of those behind an index
} kSettings[] = {
    {"sfp40195_MassFlowCutoffForDigitalOutputs", {MassFlow}},
    {"sfp40197_VolumeFlowCutoffForDigitalOutputs", {VolumeFlow}},
    {"sfp40461_GSVFlowCutOff", {GasVolumeFlow}},
    {"sfp40453_GSVDensityForCalculation", {Density}},
    {"sfp40149_LowDensityCutoff", {Density}},
    {"sfp40319_APIReferenceTemp", {Temperature}},
    {"sfp40323_APIThermalExpansionCoeff", {Temperature, {}, Kind::PerUnit}},
    {"sfp40449_ExternalTemperatureInput", {Temperature}},
    {"sfp40451_External_PressureInput", {Pressure}},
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
    {"sfp41101_FrequencyOutputPulsesPerUnit", {None, kPulses.chosenBy, Kind::PerTotal}},
    {"sfp41103_FrequencyOutputUnitsPerPulse", {None, kPulses.chosenBy, Kind::Total}},
    {"sfp41225_FrequencyInputFlowrate", {FrequencyInputFlow}},
    {"sfp41453_FrequencyInputPulsesPerUnit", {FrequencyInputFlow, {}, Kind::PerTotal}},
    {"sfp41455_FrequencyInputUnitsPerPulse", {FrequencyInputFlow, {}, Kind::Total}},
    {"sfp40241_Event1Setpoint", {None, "wnc40137_Event1VariableAssignment"}},
    {"sfp40243_Event2Setpoint", {None, "wnc40138_Event2VariableAssignment"}},
    {"sfp40611_ProcessComparatorXSetpointA", {None, "wnc40615_ProcessComparatorXVarCode"}, 5},
    {"sfp40613_ProcessComparatorXSetpointB", {None, "wnc40615_ProcessComparatorXVarCode"}, 5},
    {"sfp41261_DiscreteBatchMaximumTarget", kBatch},
    {"sfp41285_DiscreteBatchPresetXTarget", kBatch, 6},
    {"sfp41289_DiscreteBatchCurrentTarget", kBatch},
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

class SettingUnits : public Behaviour {
public:
    explicit SettingUnits(State& s) : Behaviour(s) {
        for (const auto& row : kSettings)
            for (int i = 0; i < row.count; ++i)
                Add(row.setting, row.kind, row.count > 1 ? "[" + std::to_string(i) + "]" : "");
        const Kind bySwitch{None, "wnc41161_FlowRateSwitchProcessVariable"};
        Add("sfp41159_FlowRateSwitchSetpoint", state.model.later ? bySwitch : Kind{MassFlow}, "");
        OnOrder("units", "keep|convert: what a change of unit does to the settings", [this](std::istream& words) {
            std::string what;
            words >> what;
            m_converts = what == "convert";
            for (const auto& [name, unit] : state.units) m_units[name] = unit();
            return m_converts || what == "keep";
        });
    }
    /// What came with the new unit stays as it is; so does what measures something else now.
    void Pass(double) override {
        if (!m_converts) return;
        for (auto& [name, unit] : m_units) {
            const SettingUnit before = std::exchange(unit, state.units[name]());
            if (before.code == unit.code || m_written.contains(name)) continue;
            if (const auto value = unit.Convert(memory.Number(name), before)) memory.Set(name, *value);
        }
        m_written.clear();
    }

private:
    void Add(std::string_view setting, Kind kind, const std::string& index) {
        const std::string name = std::string(setting) + index;
        state.units[name] =
            [=, this, chosenBy = kind.chosenBy.empty() ? "" : std::string(kind.chosenBy) + IndexOf(kind, index)] {
                const int variable = chosenBy.empty() ? kind.variable : memory.Whole(chosenBy);
                const bool isOfTotal = kind.form == Kind::Total || kind.form == Kind::PerTotal;
                return SettingUnit{isOfTotal ? variables.TotalUnit(variable) : variables.Unit(variable),
                                   kind.form >= Kind::PerTotal};
            };
        if (index.empty() || index == "[0]")
            memory.OnWrite(setting, [this, family = std::string(setting), isOne = index.empty()](double, int which) {
                m_written.insert(isOne ? family : family + "[" + std::to_string(which) + "]");
                return true;
            });
    }
    /// A comparator has a variable of its own; all batches count the same.
    static std::string IndexOf(Kind kind, const std::string& index) { return kind.form == Kind::Flow ? index : ""; }

    bool m_converts = false;
    std::map<std::string, SettingUnit> m_units;
    std::set<std::string> m_written;  // since the last look
};
const Offer<SettingUnits> offered;
}  // namespace
}  // namespace simulated
