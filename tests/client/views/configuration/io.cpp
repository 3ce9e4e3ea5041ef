// The tabs for outputs, inputs and channels: their rules, and the writes that carry more than one value.
#include "catalogue/variables.h"
#include "client/views/configuration/applications/batcher.h"
#include "client/views/configuration/applications/events.h"
#include "client/views/configuration/io/analogoutput.h"
#include "client/views/configuration/io/channel.h"
#include "client/views/configuration/io/codes.h"
#include "client/views/configuration/io/discreteio.h"
#include "client/views/configuration/io/frequency.h"
#include "client/views/configuration/io/inputmap.h"
#include "client/views/configuration/measurement/density.h"
#include "client/views/configuration/measurement/flow.h"
#include "client/views/configuration/measurement/pressure.h"
#include "client/views/configuration/measurement/temperature.h"
#include "platform/ui/readout.h"
#include "shared/qorwidgets/qorcombo.h"
#include "tests/client/views/configuration/configtest.h"
#include <algorithm>
#include <cmath>
#include <future>
#include <gmock/gmock.h>

namespace {
using AnalogOutputDialog::kPrimary;
using AnalogOutputDialog::kSecondary;
namespace Analog = AnalogOutputDialog;
namespace Channel = ChannelDialog;
namespace Discrete = DiscreteIODialog;
namespace Frequency = FrequencyDialog;
namespace Map = InputMapDialog;
using Names = std::vector<std::string>;
// These names do double duty: as presets they set up the simulated transmitter, and in the
// expectations they are compared with the names that a write reports as changed.
constexpr const char *kChannelB = "wnc41167_OutputChannelBTypeAssignment",
                     *kChannelC = "wnc41168_OutputChannelCTypeAssignment", *kPowerB = "wnc41174_ChannelBPower";

// Base of the fixtures here. It adds a write that accounts for its own question, so a test can go
// on to check later messages from an empty list.
class Outputs : public ConfigTest {
protected:
    // Queues OK for the question, applies the page, then takes the messages and expects exactly
    // one. A second message, such as a refusal or a notice, fails the test here, while the changed
    // names are still returned for the caller's own check. Where messages matter in themselves, a
    // test calls Apply and TakeMessages instead.
    Names Write(Screen s) {
        AnswerMessages({IDOK});
        const Names changed = Apply(s);
        EXPECT_EQ(TakeMessages().size(), 1u);
        return changed;
    }
    // Reads the selected code and not the text, so the expectation doesn't hang on wording. The
    // box has to be a QorCodeCombo.
    static int CodeOf(Screen s, int box) { return s.w.Item<QorCodeCombo>(box)->GetSelectedCode(); }
};

// ---- Rules

struct Rule {
    // The same tab may stand in several rules of one transmitter, each with its own choices.
    const wchar_t* tab;
    std::vector<std::pair<int, int>> choices;  ///< box and code
    // An id under enabled or disabled must also be visible; one under hidden is checked for
    // visibility alone. Since hidden has a default, a row may leave it out.
    std::vector<int> enabled, disabled, hidden = {};
};
// One transmitter, the line it is reached by, and the registers to preset before the window opens.
// Its rules run one after another in that same window, so a rule must not count on what an earlier
// one picked.
struct RulesOf {
    const char* name;
    int type, revision;
    Technician::Line line;
    Presets presets;
    std::vector<Rule> rules;
};
constexpr const wchar_t *kAnalog = L"ConfigAnalogOutput", *kFrequency = L"ConfigFrequency", *kMap = L"ConfigDIMap",
                        *kDiscrete = L"ConfigDiscreteIO", *kChannel = L"ConfigChannel";
// clang-format off
const RulesOf kRules[] = {
    {"Kavik", DeviceType::Kavikc, 44, Technician::ModbusRtu, {{kChannelB, 1}, {kChannelC, 5}}, {
        {kAnalog, {{kPrimary.variable, Variable::Density}}, {kPrimary.damping.value},
         {kPrimary.lower.value, kPrimary.upper.value, kPrimary.cutoff.value}, {Analog::FaultNote}},
        {kAnalog, {{kPrimary.faultAction, 3}}, {}, {}, {kPrimary.faultLevel.value, Analog::FaultNote}},
        {kAnalog, {{kPrimary.faultAction, 4}}, {Analog::FaultNote}, {}, {kPrimary.faultLevel.value}},
        {kFrequency, {{Frequency::Scaling, 1}}, {Frequency::PulsesPerUnit, Frequency::FaultLevel},
         {Frequency::RateFactor, Frequency::UnitsPerPulse, Frequency::Mode}},
        {kFrequency, {{Frequency::Fault, 1}}, {Frequency::RateFactor}, {}, {Frequency::FaultLevel, Frequency::FaultNote}},
        {kDiscrete, {}, {Discrete::InputAssignment}, {Discrete::Assignment1, Discrete::Assignment2}, {Discrete::Fault1}},
        {kChannel, {{Channel::TypeB, 3}}, {Channel::PowerC}, {Channel::PowerA, Channel::TypeA, Channel::PowerB}}}},
    {"KavikOverHart", DeviceType::Kavikc, 50, Technician::HartRs485, {{kChannelB, 1}, {kChannelC, 1}}, {
        {kAnalog, {}, {kPrimary.lower.value}, {kSecondary.variable, kSecondary.lower.value, kSecondary.faultAction}},
        {kFrequency, {{Frequency::Scaling, 2}}, {Frequency::Polarity}, {Frequency::UnitsPerPulse, Frequency::Mode}},
        {kFrequency, {{Frequency::Mode, 2}}, {}, {Frequency::Scaling, Frequency::RateFactor}},
        {kDiscrete, {}, {}, {}, {Discrete::InputAssignment}},
        {kMap, {}, {Map::ResetVolume, Map::ResetApiVolume}, {Map::ResetGasVolume, Map::Polarity1}}}},
    {"KavikWithDiscreteOutput", DeviceType::Kaviki, 50, Technician::ModbusRtu, {{kChannelB, 4}}, {
        {kFrequency, {}, {Frequency::DiscreteBox, Frequency::DiscreteAssignment},
         {Frequency::FrequencyBox, Frequency::Tertiary, Frequency::Scaling}}}},
    {"KavikWithEarlyPolarity", DeviceType::Kavika, 34, Technician::ModbusRtu, {{kChannelB, 4}}, {
        {kFrequency, {{Frequency::DiscretePolarity, 0}}, {Frequency::DiscretePolarity}, {}, {Frequency::DiscreteFault}}}},
    {"KavikWithoutPolarity", DeviceType::Kavika, 33, Technician::ModbusRtu, {{kChannelB, 4}}, {
        {kFrequency, {}, {Frequency::DiscreteAssignment}, {}, {Frequency::DiscretePolarity}}}},
    {"KavikWithEarlyPolarityOverHart", DeviceType::Kaviki, 44, Technician::HartRs485, {{kChannelB, 4}}, {
        {kFrequency, {}, {Frequency::DiscreteAssignment}, {}, {Frequency::DiscretePolarity}}}},
    {"BrentValve", DeviceType::Brent, 44, Technician::ModbusRtu,
     {{"wnc40012_PrimaryMAOVariableCode", 110}, {"b00112_Enable3PositionAnalogValve", 0}}, {
        {kAnalog, {}, {Analog::ValveClosed}, {Analog::ValveSetpoint, kPrimary.damping.value, kPrimary.faultAction}},
        {kAnalog, {{kPrimary.variable, 0}}, {kPrimary.faultAction}, {Analog::ThreePositions, Analog::ValveClosed}}}},
    {"BrentOverHart", DeviceType::Brent, 45, Technician::HartRs485, {{kChannelB, 1}}, {
        {kChannel, {}, {Channel::PowerB, Channel::PowerC}, {Channel::PowerA}}}},
    {"Fjorda", DeviceType::Fjorda, 20, Technician::ModbusRtu,
     {{kChannelB, 5}, {"sfp40207_FlowCutoffForPrimaryMaOutput", NAN}}, {
        {kAnalog, {}, {kPrimary.lower.value}, {kPrimary.cutoff.value}},
        {kFrequency, {}, {}, {Frequency::Tertiary, Frequency::Scaling, Frequency::PulseWidth}},
        {kDiscrete, {}, {}, {Discrete::Assignment1}},
        {kMap, {}, {Map::Polarity1}, {}},
        {kChannel, {}, {Channel::PowerA}, {}, {Channel::TypeC}}}},
    {"PikeWithoutSensor", DeviceType::Pike, 60, Technician::ModbusRtu,
     {{kFeatureKey, 0x81}, {"wnc41470_WorldAreaCode", 0}}, {
        {kAnalog, {}, {}, {}, {Analog::FaultTimeout}},
        {L"ConfigFI", {{Frequency::Scaling, 2}}, {Frequency::UnitsPerPulse, Frequency::KFactor}, {Frequency::InputRateFactor}},
        {kDiscrete, {}, {Discrete::Polarity3}, {}, {Discrete::Fault3}},
        {kMap, {}, {Map::ResetAll}, {Map::StartZero, Map::ResetVolume, Map::EndBatch, Map::PrintScreen, Map::Transfer}}}},
};
// clang-format on

class Rules : public Outputs, public testing::WithParamInterface<RulesOf> {};
// Nothing is applied in this test: the controls have to react to the choices alone, before any
// write.
TEST_P(Rules, EnableAndShow) {
    const RulesOf& of = GetParam();
    // Configure can fail fatally inside itself, which would only leave that function. The macro
    // ends this test too, so the loop never runs on a window that wasn't set up.
    ASSERT_NO_FATAL_FAILURE(Configure({.type = of.type, .revision = of.revision}, of.line, of.presets));
    for (const Rule& rule : of.rules) {
        SCOPED_TRACE(ToUtf8(rule.tab));
        Screen s = Open(rule.tab);
        // All choices are made, in their listed order, before the first check, so the checks see
        // their joint effect.
        for (const auto& [box, code] : rule.choices) PickCode(s, box, code);
        for (const int id : rule.enabled) EXPECT_TRUE(s.shown(id) && s.enabled(id)) << id;
        // A hidden control fails here as well. Greyed and hidden are different outcomes, and a
        // rule has to name the right one.
        for (const int id : rule.disabled) EXPECT_TRUE(s.shown(id) && !s.enabled(id)) << id;
        for (const int id : rule.hidden) EXPECT_FALSE(s.shown(id)) << id;
        // Drops the choices, so that the next rule for this tab starts from the transmitter's
        // values. Kavik, for example, picks Density on the analog tab and then fault action 3 in a
        // rule of its own; without this line the second would be checked with Density still
        // picked.
        Page(rule.tab).RestoreEditedFields();
    }
}
// The name becomes part of the test's name, so it must be unique within the table and made of
// letters and digits; GoogleTest rejects duplicates and other punctuation.
INSTANTIATE_TEST_SUITE_P(, Rules, testing::ValuesIn(kRules), [](auto& p) { return p.param.name; });

// ---- Over both protocols

class OutputsOver : public Outputs, public testing::WithParamInterface<Technician::Line> {};
// Channel B is shared by several outputs, so its type decides which controls on the other tabs can
// be used. The test changes it twice and looks at those tabs after each write.
TEST_P(OutputsOver, AChangedChannelShowsOnTheOtherTabs) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Kavikc, .revision = 50}, GetParam(), {{kPowerB, 0}}));
    EXPECT_FALSE(Open(kAnalog).enabled(kSecondary.variable));
    Screen s = Open(kChannel);
    PickCode(s, Channel::TypeB, ChannelType::MilliampOutput);
    // Picking the milliamp output moves the power box along, though the user hasn't touched it.
    EXPECT_EQ(CodeOf(s, Channel::PowerB), ChannelPower::Internal);
    PickCode(s, Channel::TypeB, ChannelType::DiscreteOutput);
    // Going on to a discrete output puts the box back to the preset 0, so the power is no longer
    // an edit and the write below reports the type only.
    EXPECT_EQ(CodeOf(s, Channel::PowerB), ChannelPower::External) << "as the transmitter has it";
    EXPECT_EQ(Write(s), Names{kChannelB});
    EXPECT_TRUE(Open(kDiscrete).enabled(Discrete::Assignment1));
    EXPECT_FALSE(Open(kFrequency).enabled(Frequency::Scaling));

    PickCode(Open(kChannel), Channel::TypeB, ChannelType::MilliampOutput);
    // The type is now changed for good, and the power it brings along differs from what the
    // transmitter holds. Over HART both registers change; over Modbus only the type does.
    EXPECT_EQ(Write(s), IsHartProtocol() ? (Names{kChannelB, kPowerB}) : Names{kChannelB});
    EXPECT_TRUE(Open(kAnalog).enabled(kSecondary.variable));
    EXPECT_FALSE(Open(kDiscrete).enabled(Discrete::Assignment1));
}
// The two analog outputs and the frequency output each have a variable of their own. Changing one
// must move that output's labels and limits and leave the others as they were.
TEST_P(OutputsOver, UnitsAndLimitsFollowEachOutputsVariable) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Pike, .revision = 70}, GetParam()));
    Screen s = Open(kAnalog);
    EXPECT_EQ(s.text(kSecondary.lower.unit), L"g/cm3");
    PickCode(s, kSecondary.variable, Variable::Temperature);
    Write(s);
    EXPECT_EQ(s.text(kSecondary.lower.unit), L"degC");
    EXPECT_EQ(s.text(kSecondary.upperLimit.value), L"450.00000");
    // The primary output still measures mass flow, so its unit must not have followed the
    // secondary one.
    EXPECT_EQ(s.text(kPrimary.lower.unit), L"g/s");
    PickCode(s, kSecondary.variable, Variable::DriveGain);  // no register holds its unit and limits
    Write(s);
    EXPECT_EQ(s.text(kSecondary.lower.unit), L"%");
    // The unit and limit of drive gain come from the program itself, so no later reading would
    // clear a stale look; they must look live at once.
    for (const int id : {kSecondary.lower.unit, kSecondary.upperLimit.value})
        EXPECT_FALSE(IsStale(*s.w.GetDlgItem(id)));

    Screen frequency = Open(kFrequency);
    PickCode(frequency, Frequency::Tertiary, Variable::MassFlow);
    // Sends the button's command straight to the page and returns when it has been handled. The
    // labels below must therefore be right from the write alone, without help from a later scan.
    SendMessage(frequency.w.GetSafeHwnd(), WM_COMMAND, ConfigPage::ApplyButton);  // no scan is waited for
    frequency.w.ReleaseCapture();
    TakeMessages();
    EXPECT_EQ(frequency.text(Frequency::RateUnit), L"g/s");
    EXPECT_EQ(frequency.text(Frequency::PulsesPerUnitLabel), L"Pulses Per g");
    // The frequency input has its own unit: its label still counts litres although the output next
    // to it has just gone over to grams.
    EXPECT_EQ(Open(L"ConfigFI").text(Frequency::UnitsPerPulseLabel), L"l Per Pulse");
}
// Opening the tab keeps the test's thread busy, so a second thread has to look for the notice
// meanwhile. It looks by way of RunOnUi, because the windows are to be touched on the user
// interface's thread only.
TEST_P(OutputsOver, AtASlowRateANoticeStandsWhileTheInputMapIsRead) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Pike, .revision = 60}, GetParam()));
    ConfigPage& page = *Window().FindPage(kMap);
    CString seen;
    std::atomic<bool> isOpen = false;
    app.baudRate = 2400;
    // Each answer comes 20 ms late, which stretches the reading so that the watcher gets a chance
    // to see the notice.
    transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = std::chrono::milliseconds(20)});
    auto watcher = std::async(std::launch::async, [&] {
        // Ends on either event: the notice was seen, or the tab finished opening without one.
        // Without the second condition a notice that never came would leave the watcher running.
        while (!isOpen && seen.empty())
            RunOnUi([&] {
                for (const CWnd* notice : OwnedBy(page))
                    if (const CString text = notice->Items()[0]->GetWindowText(); text.starts_with(L"Downloading data"))
                        seen = text;
            });
    });
    Open(kMap);
    isOpen = true;
    // Asks the future again and again inside Wait and doesn't block on it. The watcher may still
    // be inside RunOnUi, which needs this thread to get its work done.
    ASSERT_TRUE(Wait([&] { return watcher.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }));
    EXPECT_NE(seen, L"");
    EXPECT_TRUE(OwnedBy(page).empty());
}
// The unit changes while the question is open, between the user's typing and the write. A 600
// typed as g/s would then be stored as 600 kg/h, so the number must be dropped and the user told.
TEST_P(OutputsOver, NoNumberIsWrittenInAUnitThatHasChangedBehindTheQuestion) {
    constexpr const char* kUnit = "wnc40039_StdOrSpclMassFlowRateUnitCode";
    constexpr int kGramsPerSecond = 70, kKilogramsPerHour = 75;
    const struct {
        const wchar_t* tab;
        int edit;
    } cases[] = {{kAnalog, kPrimary.upper.value},
                 {kAnalog, kPrimary.cutoff.value},
                 {kFrequency, Frequency::RateFactor},
                 {kFrequency, Frequency::PulsesPerUnit},
                 {L"ConfigEvents", EventsDialog::Setpoint1},
                 {L"ConfigFlow", FlowDialog::SwitchSetpoint}};
    // The analog output, the frequency output and the first event are all assigned to mass flow,
    // so a single unit register governs the numbers in these cases.
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Kavikc, .revision = 40}, GetParam(),
                                      {{"wnc40012_PrimaryMAOVariableCode", Variable::MassFlow},
                                       {"wnc40014_FreqPulseOutputVariableCode", Variable::MassFlow},
                                       {"wnc40137_Event1VariableAssignment", Variable::MassFlow}}));
    for (const auto& c : cases) {
        SCOPED_TRACE(c.edit);
        // The case before left the unit at kg/h, so each one starts by going back to g/s.
        transmitter->Set(kUnit, kGramsPerSecond);
        // The comparison gives 1 for PulsesPerUnit and 0 for the other edits, which selects the
        // scaling method under which the edit in question can be typed.
        transmitter->Set("wnc41108_FrequencyOutputScalingMethod", c.edit == Frequency::PulsesPerUnit);
        // Goes to another tab first, so that the tab under test is entered anew with the unit and
        // scaling just set.
        Open(L"ConfigSensor");
        Screen s = Open(c.tab);
        s.type(c.edit, L"600");
        EXPECT_TRUE(IsHot(s, c.edit));
        // Taken before the unit changes, so the list of changes holds the test's own change. That
        // entry alone means that the page wrote nothing.
        const Snapshot before = transmitter->snapshot();
        // Has to be arranged before the click, since the question comes up and is answered within
        // it.
        DuringQuestion([&] { transmitter->Set(kUnit, kKilogramsPerHour); });
        s.click(ConfigPage::ApplyButton);
        EXPECT_THAT(NamesOf(transmitter->ChangesSince(before)), testing::ElementsAre(kUnit));
        EXPECT_FALSE(IsHot(s, c.edit));
        EXPECT_THAT(TakeMessages(), testing::ElementsAre(testing::HasSubstr(L"another one now")));
    }
}
// Pulses and batch targets count amounts, not rates, so their labels need the total that belongs
// to the flow unit.
TEST_P(OutputsOver, PulsesAndBatchesAreCountedInTheTotalsUnit) {
    constexpr int kMillionGallonsPerDay = 23, kSpecial = 253;
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Pike, .revision = 70}, GetParam(),
                                      {{"wnc40014_FreqPulseOutputVariableCode", Variable::VolumeFlow},
                                       {"wnc41251_DiscreteBatchFlowSource", Variable::VolumeFlow}}));
    // A special unit has separate texts for rate and total. The labels must show "drum", not
    // "drum/h".
    transmitter->Set("str40060_SpecialVolumeFlowUnit_Str8", "drum/h");
    transmitter->Set("str40064_SpecialVolumeTotalOrInventUnit_Str8", "drum");
    // For millions of gallons per day the total is plain gallons; for the special unit it is the
    // text set above.
    for (const auto& [unit, total] : {std::pair(kMillionGallonsPerDay, L"gal"), {kSpecial, L"drum"}}) {
        transmitter->Set("wnc40042_StdOrSpclVolumeFlowRateUnitCode", unit);
        Open(L"ConfigSensor");
        EXPECT_EQ(Open(kFrequency).text(Frequency::PulsesPerUnitLabel), CString(L"Pulses Per ") + total);
        EXPECT_EQ(Open(L"ConfigBatcher").text(BatcherDialog::TargetUnit), total);
    }
}
TEST_P(OutputsOver, UlmesPulseWidthHasItsUnit) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Ulme, .revision = 38}, GetParam()));
    Screen s = Open(kFrequency);
    // Both lines describe one pulse width: 0.25 s × 1000 = 250 ms. Joining number and unit in one
    // comparison keeps a right number beside the wrong unit from passing.
    EXPECT_EQ(s.text(Frequency::PulseWidth) + s.text(Frequency::PulseWidthUnit),
              IsHartProtocol() ? L"0.25000Sec" : L"250.00000mSec");
}
INSTANTIATE_TEST_SUITE_P(, OutputsOver, testing::Values(Technician::ModbusRtu, Technician::HartRs485));

// ---- HART commands with several values

TEST_F(Outputs, AnEditOutlastsAnOutageThatEmptiesTheBoxItDependsOn) {
    // The fault level depends on the fault box, which goes empty when contact is lost. An empty
    // box must not be taken for a choice that rules the level out, or the typed 123 would be lost.
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Larka, .link = registry.folder() / "line"}, ModbusRtu));
    Screen s = Open(L"ConfigFrequency");
    s.type(Frequency::FaultLevel, L"123");
    transmitter->Unplug();
    // Waits until the outage has reached the page. Plugging in again any earlier could pass
    // without the box ever having been empty.
    ASSERT_TRUE(Wait([&] { return s.text(Frequency::Fault).empty(); }));
    transmitter->Plug();
    ASSERT_TRUE(Wait([&] { return !s.text(Frequency::Fault).empty(); }, 60));
    EXPECT_TRUE(IsHot(s, Frequency::FaultLevel));
}

// In HART a number travels with its own unit code, which may differ from the unit set for the
// variable. Here the primary output's range is in kg/hr while its cutoff is in kg/min, so no label
// may borrow its neighbour's unit.
TEST_F(Outputs, OverHartANumberStandsBesideTheUnitThatCameWithIt) {
    const struct {
        const wchar_t* tab;
        int label;
        // A unit code followed by the name of the field that carries it, with a selector such as
        // byAnalogOutNumCode=1 in between where one command serves several outputs or cutoffs.
        const char* unit;
        const wchar_t* name;
    } cases[] = {
        {kAnalog, kPrimary.upper.unit, "75 byAnalogOutNumCode=1 byAnalogOutUprLwrRngValsUnitsCode", L"kg/hr"},
        {kAnalog, kPrimary.cutoff.unit, "74 byCutoffTypeCode=0 byLowFlowCutoffUnitsCode", L"kg/min"},
        {kFrequency, Frequency::RateUnit, "75 byFlowRateFactorUnitsCode", L"kg/hr"},
        {kFrequency, Frequency::PulsesUnit, "75 byFlowRateFactorUnitsCode", L"kg"},
        {L"ConfigFlow", FlowDialog::MassCutoffUnit, "75 byCutoffTypeCode=1 byLowFlowCutoffUnitsCode", L"kg/hr"},
        {L"ConfigDensity", DensityDialog::CutoffUnit, "92 byDensityCutoffUnitsCode", L"kg/m3"},
        {L"ConfigTemperature", TemperatureDialog::ExternalUnit, "33 byStaticTempUnitsCode", L"degF"},
        {L"ConfigPressure", PressureDialog::CalPressureUnit, "7 byZeroPressCorrPointPressUnits", L"bar"}};
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Kavikc, .revision = 40}, HartRs485,
                                      {{"wnc40012_PrimaryMAOVariableCode", Variable::MassFlow},
                                       {"wnc40014_FreqPulseOutputVariableCode", Variable::MassFlow}}));
    // A loop of its own, so that all the units are in place before the first tab is opened and
    // read.
    for (const auto& c : cases) transmitter->Tell(std::string("unit ") + c.unit);
    for (const auto& c : cases) EXPECT_EQ(Open(c.tab).text(c.label), c.name) << c.unit;
}

// One HART command can carry several fields. When several of them are edited together, none may go
// out with the value it had before the edit.
TEST_F(Outputs, NoFieldOfAnApplyBringsBackAnOlderValue) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Pike, .revision = 70}, HartRs485));
    Screen s = Open(kAnalog);
    s.type(Analog::FaultTimeout, L"33");
    s.type(kSecondary.faultLevel.value, L"23");
    PickCode(s, kPrimary.faultAction, FaultAction::Upscale);
    // Three edits but four registers: the primary output's fault level follows from the chosen
    // action, and the check below finds it at 22 without anyone having typed it.
    EXPECT_EQ(Write(s).size(), 4u);
    EXPECT_EQ(transmitter->Number("w40314_LastMeasuredValueFaultTimeout"), 33);
    EXPECT_EQ(transmitter->Number("sfp41109_PrimaryMaOutputFaultSetting"), 22) << "the action's own level";

    Screen frequency = Open(kFrequency);
    PickCode(frequency, Frequency::Scaling, 2);
    PickCode(frequency, Frequency::Polarity, 0);
    // Both choices must arrive. If one write carried the other field's earlier value, that field
    // would drop out of the list of changes.
    EXPECT_EQ(Write(frequency), (Names{"wnc41108_FrequencyOutputScalingMethod", "wnc41197_FrequencyOutputPolarity"}));
}

// A new unit or variable normally rules out edits in the unit it replaces. The numbers here are
// not in that unit, so they have to be kept and written in the same apply.
TEST_F(Outputs, OverHartANewUnitOrVariableDropsNoNumberOfAnotherUnit) {
    const struct {
        const wchar_t* tab;
        // The choice box receives the code; number is the box whose edit has to survive it.
        int choice, code, number;
    } cases[] = {{kAnalog, kSecondary.variable, Variable::Temperature, kSecondary.damping.value},
                 {kFrequency, Frequency::Tertiary, Variable::MassFlow, Frequency::FrequencyFactor},
                 {L"ConfigFI", Frequency::InputUnits, 17, Frequency::KFactor}};
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Pike, .revision = 70}, HartRs485));
    for (const auto& c : cases) {
        SCOPED_TRACE(c.number);
        Screen s = Open(c.tab);
        PickCode(s, c.choice, c.code);
        s.type(c.number, L"3.5");
        EXPECT_TRUE(IsHot(s, c.number));
        Write(s);
        // Nothing is left waiting: choice and number were both written.
        EXPECT_FALSE(IsYellow(c.tab));
        EXPECT_EQ(s.text(c.number), L"3.50000");
    }
}

TEST_F(Outputs, TheInputMapAsksOnceForEachPolarityAndAction) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Pike, .revision = 60}, HartRs485));
    // Forgets the traffic of connecting and configuring, so that only what opening the tab asks
    // for is counted.
    transmitter->ForgetRequests();
    Open(kMap);
    std::map<int, std::vector<int>> asked;
    for (const ReceivedRequest& r : transmitter->requests())
        if (!r.data.empty()) asked[r.command].push_back(r.data[0]);
    // Compares the whole list, so a repeated or a swapped request would fail here.
    EXPECT_EQ(asked[147], (std::vector{0, 1}));
    EXPECT_EQ(asked[150].size(), 19u);
}

// The map takes many reads, one for each action. An apply must not wait until a running poll has
// finished, nor read the whole map again after its write.
TEST_F(Outputs, AnApplyCutsThePollOfTheInputMapShortAndReadsOnlyItsOwnAction) {
    constexpr int kReadAction = 150;
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Pike, .revision = 70}, HartRs485));
    Screen s = Open(kMap);
    const auto reads = [&] {
        return std::ranges::count(transmitter->requests(), kReadAction, &ReceivedRequest::command);
    };
    // Takes whatever code the second entry of the list has, since the test needs a change and not
    // a particular input.
    PickCode(s, Map::ResetMass, s.w.Item<QorCombo>(Map::ResetMass)->GetItemData(1));
    // Slows down only this read, so that the poll is still under way when the apply begins: 22
    // reads at 60 ms each would take more than 1.3 seconds.
    transmitter->Misbehave(
        {.kind = Misbehaviour::Late, .delay = std::chrono::milliseconds(60), .command = kReadAction});
    transmitter->ForgetRequests();
    // Moves the clock on until the first read of a poll arrives. The requests were forgotten just
    // before, so a count above zero means that a new round has begun.
    ASSERT_TRUE(Wait([&] { return AdvanceClock(1000), reads() > 0; }));
    EXPECT_EQ(Write(s), Names{"wnc41316_DIAResetMassTotal"});
    // Counts the reads of the interrupted poll and those of the apply together; even their sum
    // must stay below one round.
    EXPECT_LT(reads(), 22) << "a whole round";
}

TEST_F(Outputs, AnEditOutlastsASilence) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Pike, .revision = 70}, HartRs485));
    Screen s = Open(kFrequency);
    s.type(Frequency::FrequencyFactor, L"123");
    // The advice that covers the page serves as the sign that the silence has been noticed, and
    // its going away as the sign that contact is back.
    const auto isTold = [&] { return s.shown(TemplateWithAdvice::Advice); };
    transmitter->Misbehave({Misbehaviour::Silence});
    ASSERT_TRUE(Wait(isTold));
    transmitter->Behave();
    // The advice may go before the values are in, so the test also waits for a box that is filled
    // from the transmitter.
    ASSERT_TRUE(Wait([&] { return !isTold() && !s.text(Frequency::Scaling).empty(); }));
    EXPECT_EQ(s.text(Frequency::FrequencyFactor), L"123");
    EXPECT_TRUE(IsHot(s, Frequency::FrequencyFactor));
}

// One command assigns four variables at once. Picking the primary one therefore has to decide the
// other three as well.
TEST_F(Outputs, WendsOtherVariablesFollowTheNewPrimaryOne) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Wend, .revision = 30}, HartRs485));
    Screen s = Open(kAnalog);
    EXPECT_TRUE(s.enabled(kPrimary.cutoff.value));
    // Each row is the data expected in the command; its first byte is also the code to pick.
    // Picking 3, for instance, must send 3, 1, 2, 0.
    for (const std::vector<std::uint8_t>& request :
         {std::vector<std::uint8_t>{1, 0, 2, 3}, {3, 1, 2, 0}, {5, 1, 2, 0}, {0, 1, 2, 3}}) {
        PickCode(s, kPrimary.variable, request[0]);
        Write(s);
        // Looks at the last request itself, so the order of the bytes counts as well as their
        // values.
        EXPECT_EQ(transmitter->writes().back().data, request);
        EXPECT_EQ(s.enabled(kPrimary.cutoff.value), request[0] == Variable::MassFlow);
    }
    // The loop ended on 0, 1, 2, 3, and this check relies on that assignment.
    Screen frequency = Open(kFrequency);
    EXPECT_EQ(frequency.text(Frequency::FrequencyUnit), L"Pulses") << "its tertiary variable is a total";

    PickCode(Open(kAnalog), kPrimary.variable, Variable::Density);
    Write(Open(kAnalog));
    Screen flow = Open(L"ConfigFlow");
    EXPECT_FALSE(flow.enabled(FlowDialog::Damping)) << "it would be the density's";
    EXPECT_EQ(flow.text(FlowDialog::Damping), L"");
}

// Tests what the choice does and not which code is stored: the output must stay off until there is
// an alarm, and go on with it.
TEST_F(Outputs, ADiscreteOutputDoesWhatItsAssignmentIsCalled) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Pike, .revision = 70}, ModbusRtu));
    Screen s = Open(kDiscrete);
    const QorCombo& box = *s.w.Item<QorCombo>(Discrete::Assignment1);
    for (int i = 0; i < box.GetCount(); ++i)
        if (box.GetText(i).starts_with(L"Fault")) s.pick(Discrete::Assignment1, box.GetText(i));
    Write(s);
    const auto isOn = [&] { return transmitter->Number("b1xxxx_DiscreteOutput1State") != 0; };
    EXPECT_FALSE(isOn());
    transmitter->Tell("alarm 3");
    EXPECT_TRUE(Wait(isOn, 5));
}

// The register still names the liquid's volume flow after gas volume has been switched on. The box
// must go on showing what the output really does, with its unit, and not fall empty.
TEST_F(Outputs, AVariableThatGasHasTakenOffTheListKeepsItsNameAndUnit) {
    ASSERT_NO_FATAL_FAILURE(Configure(
        {}, ModbusRtu,
        {{"b00078_EnableGasStdVolCalcs", 1}, {"wnc40014_FreqPulseOutputVariableCode", Variable::VolumeFlow}}));
    Screen s = Open(kFrequency);
    EXPECT_EQ(s.text(Frequency::Tertiary), L"Volume Flow Rate");
    EXPECT_EQ(s.text(Frequency::RateUnit), L"l/s");
}

TEST_F(Outputs, CobaltTakesAFixedFrequency) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Cobalt, .revision = 25}, ModbusRtu));
    Screen s = Open(kFrequency);
    s.type(Frequency::FixedFrequency, L"500");
    Write(s);
    EXPECT_EQ(transmitter->Number("sfp40147_FixedFrequency"), 500);
}

TEST_F(Outputs, ExternalPowerForTheHartLoopAsksFirst) {
    ASSERT_NO_FATAL_FAILURE(
        Configure({.type = DeviceType::Fjorda, .revision = 20}, HartRs485, {{"wnc31138_OutputOptionBoard", 9}}));
    Screen s = Open(kChannel);
    // A negative result means that the code isn't offered: with this option board, channel B can't
    // be made a milliamp output.
    EXPECT_LT(s.w.Item<QorCodeCombo>(Channel::TypeB)->FindCode(ChannelType::MilliampOutput), 0);
    // No comes first, because it takes the choice back and leaves the page without edits. The same
    // pick can then be made again, and Yes keeps it as an unsaved edit.
    for (const int answer : {IDNO, IDYES}) {
        // The question comes up during the pick itself, so its answer has to be queued beforehand.
        AnswerMessages({answer});
        PickCode(s, Channel::PowerA, ChannelPower::External);
        EXPECT_EQ(TakeMessages().size(), 1u);
        EXPECT_EQ(IsYellow(kChannel), answer == IDYES);
    }
}
}  // namespace
