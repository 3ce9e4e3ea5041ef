// What the sweep has to be told about the pages for measurement.
#include "catalogue/variables.h"
#include "client/views/configuration/measurement/density.h"
#include "client/views/configuration/measurement/flow.h"
#include "client/views/configuration/measurement/polledvariables.h"
#include "client/views/configuration/measurement/sensorsimulation.h"
#include "client/views/configuration/measurement/temperature.h"
#include "client/views/configuration/measurement/variablemapping.h"
#include "tests/client/views/configuration/sweep/tables.h"

namespace {
TabFacts Flow() {
    using namespace FlowDialog;
    // 123.454.75 has two points and so is no number: IsSameValue compares it as text, without
    // outer blanks and quotes. EntrainedGas may change six more settings, so it goes alone in a
    // round.
    return {.tab = L"ConfigFlow",
            .values = {{CalFactor, "123.454.75"}},
            .sideEffects = {{EntrainedGas, "wnc41113 wnc41114 wnc41107 wnc40124 ns40366 wnc41164"}},
            .putBack = {VolumeType}};
}
TabFacts Density() {
    using namespace DensityDialog;
    // The factor may arrive as other settings, none of which need hold what was entered. As it is
    // listed as converted, TakeOwnChange is content if at least one of the three has changed, and
    // answers their names.
    return {.tab = L"ConfigDensity",
            .values = {{CalFactor, "12345143214.25"}},
            .sideEffects = {{CalFactor, "sfp40159 sfp40161 sfp40163"}},
            .converted = {CalFactor},
            .uneditableIn = {{{"ConfigDensitySorn", DensityUnits}, "it is only told"}}};
}
TabFacts Temperature() {
    using namespace TemperatureDialog;
    // The T makes this factor a text, too, so no rounding is allowed for when it is compared.
    return {.tab = L"ConfigTemperature",
            .presets = {{"b00086_EnableUseExternalTempForCalcs", 1}},
            .values = {{CalFactor, "1.01000T0.5000"}},
            .untouched = {{ResistanceAt0, "the converter has its own test"}, {ResistanceAt100, "likewise"}},
            .uneditableIn = {{{"ConfigTemperatureSorn", TemperatureUnits}, "it is only told"}}};
}
TabFacts Pressure() { return {.tab = L"ConfigPressure", .presets = {{"b00082_EnableCoriolisPressureComp", 1}}}; }
TabFacts PolledVariables() {
    // wnc41144 is preset here as the second control code, yet on Fjorda an edit of Control1 may
    // change it as well. Without the side effect that would count as a change nobody asked for.
    return {.tab = L"ConfigPolledVars",
            .presets = {{"b00082_EnableCoriolisPressureComp", 1},
                        {"wnc40302_PollingControlCode1", 1},
                        {"wnc41144_PollingControlCode2", 1}},
            .sideEffects = {{PolledVariablesDialog::Control1, "wnc41144", ModelNames("Fjorda")}},
            .unlike = {{PolledVariablesDialog::Control1, "over HART it sets Fjord A's second one, too"}}};
}
TabFacts SensorSimulation() {
    // Simulate is edited like other inputs, and EditAll enters its former value again at the end.
    return {.tab = L"ConfigSensorSimulation", .putBack = {SensorSimulationDialog::Simulate}};
}
TabFacts VariableMapping() {
    using namespace VariableMappingDialog;  // the tertiary variable follows the primary one
    return {.tab = L"ConfigVariableMapping", .sideEffects = {{Primary, "wnc40014", ModelNames("Brent Larki Larka")}}};
}
TabFacts TotalLabels() {
    // These edits are given by their bare ids, so if the dialog is renumbered, this list has to
    // follow.
    TabFacts facts{.tab = L"ConfigTotInvLabel"};
    for (const int edit : {2661, 2663, 1058, 1062, 1063, 1065, 1067, 1069, 1071, 1073})
        facts.uneditable[edit] = "no register is known";
    return facts;
}

const Presets kGas = {{kFeatureKey, 0},
                      {"b00078_EnableGasStdVolCalcs", 1},
                      {"wnc40014_FreqPulseOutputVariableCode", Variable::GasVolumeFlow}};
// ConfigSensor asks nothing before a write, so CheckDeclineAndRefusal skips the decline there and
// tests just the refusal.
const SweepTable table({Flow(),
                        Density(),
                        Temperature(),
                        Pressure(),
                        PolledVariables(),
                        SensorSimulation(),
                        VariableMapping(),
                        TotalLabels(),
                        {.tab = L"ConfigSensor", .asks = false}},
                       {{"TarnWithPressureInput", DeviceType::Tarn, 36, {{"wnc40302_PollingControlCode1", 5}}},
                        {"FjordaForGas", DeviceType::Fjorda, 20, kGas}});
}  // namespace
