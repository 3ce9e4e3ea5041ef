// What the sweep has to be told about the pages for outputs, inputs and channels.
#include "client/views/configuration/io/analogoutput.h"
#include "client/views/configuration/io/channel.h"
#include "client/views/configuration/io/frequency.h"
#include "tests/client/views/configuration/sweep/tables.h"

namespace {
// The pages below want channel B in different states: they preset it to 3 for the analog output, 1
// for frequency, 4 for discrete I/O and 5 for the input map.
constexpr const char *kChannelB = "wnc41167_OutputChannelBTypeAssignment",
                     *kChannelC = "wnc41168_OutputChannelCTypeAssignment";

TabFacts AnalogOutput() {
    using namespace AnalogOutputDialog;
    // SideEffectsOf joins the rows that fit both the control and the model. A new primary variable
    // may thus change three more settings on Wend, just wnc40014 on Brent, Larki and Larka, and
    // none on other models.
    return {.tab = L"ConfigAnalogOutput",
            .presets = {{kChannelB, 3}},
            .sideEffects = {{kPrimary.variable, "wnc40013 wnc40014 wnc40015", ModelNames("Wend")},
                            {kPrimary.variable, "wnc40014", ModelNames("Brent Larki Larka")},
                            {kPrimary.faultAction, "sfp41109"},
                            {kSecondary.faultAction, "sfp41111"}},
            .putBack = {kPrimary.variable, kSecondary.variable}};
}
TabFacts Frequency() {
    using namespace FrequencyDialog;
    // A change of sfp41105 along with Fault is expected on Fjorda alone; elsewhere it counts as
    // one nobody asked for.
    return {.tab = L"ConfigFrequency",
            .presets = {{kChannelB, 1}},
            .sideEffects = {{Fault, "sfp41105", ModelNames("Fjorda")}},
            .converted = {PulseWidth},
            .untouched = {{FixedFrequency, "it is no setting; see io.cpp"}},
            .uneditableIn = {{{"ConfigFrequencyBrent", Tertiary}, "it is the primary variable"}}};
}
TabFacts FrequencyInput() {
    constexpr int kLabelThatSaysUnits = 1246;
    // CheckOpened fails on an enabled label that reads Units. This one may, and its entry in
    // mayBeEmpty makes the check skip it.
    return {.tab = L"ConfigFI", .mayBeEmpty = {kLabelThatSaysUnits}};
}
TabFacts Channel() {
    using namespace ChannelDialog;
    // Having a side effect, TypeB goes alone in its round, so a change of wnc41174 can't be
    // mistaken for another control's.
    return {.tab = L"ConfigChannel",
            .sideEffects = {{TypeB, "wnc41174"}},
            .uneditable = {{TypeA, "channel A is always the first milliamp output"}}};
}
TabFacts DiscreteIO() { return {.tab = L"ConfigDiscreteIO", .presets = {{kChannelB, 4}}}; }

TabFacts InputMap() { return {.tab = L"ConfigDIMap", .presets = {{kChannelB, 5}}}; }

const Presets kValve = {{"wnc40012_PrimaryMAOVariableCode", 110}, {"b00112_Enable3PositionAnalogValve", 1}};
const Presets kTickets = {{kFeatureKey, 0x879},
                          {"wnc41470_WorldAreaCode", 1},
                          {"wnc41132_RS485ProtocolSetting", 4},
                          {"b00078_EnableGasStdVolCalcs", 1}};
const Presets kSpecialUnits = {
    {kChannelC, 1}, {"wnc40039_StdOrSpclMassFlowRateUnitCode", 253}, {"wnc40042_StdOrSpclVolumeFlowRateUnitCode", 253}};
// The first row names no line and takes the default; the others name HART, Modbus or the service
// port.
const SweepTable table(
    {AnalogOutput(), Frequency(), FrequencyInput(), Channel(), DiscreteIO(), InputMap()},
    {{"KavikcWithTwoFrequencies", DeviceType::Kavikc, 50, kSpecialUnits},
     {"KavikaByUnitsPerPulse", DeviceType::Kavika, 33, {{"wnc41108_FrequencyOutputScalingMethod", 2}}, SweepRow::Hart},
     {"BrentWithValve", DeviceType::Brent, 50, kValve, SweepRow::Modbus},
     {"PikeWithTickets", DeviceType::Pike, 70, kTickets, SweepRow::ServicePort}});
}  // namespace
