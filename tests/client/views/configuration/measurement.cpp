// Of the pages for measurement, what the sweep can't know.
#include "catalogue/variables.h"
#include "client/shell/app/commands.h"
#include "client/views/configuration/installedoptions.h"
#include "client/views/configuration/measurement/density.h"
#include "client/views/configuration/measurement/flow.h"
#include "client/views/configuration/measurement/polledvariables.h"
#include "client/views/configuration/measurement/pressure.h"
#include "client/views/configuration/measurement/rtdconverter.h"
#include "client/views/configuration/measurement/sensor.h"
#include "client/views/configuration/measurement/sensorsimulation.h"
#include "client/views/configuration/measurement/specialunits.h"
#include "client/views/configuration/measurement/temperature.h"
#include "client/views/configuration/measurement/totallabels.h"
#include "client/views/configuration/measurement/variablemapping.h"
#include "client/views/monitoring/processvars.h"
#include "platform/ui/readout.h"
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qorcombo.h"
#include "tests/client/views/configuration/configtest.h"
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
// Registers that recur in the presets below. Some are also expected as the result of a write, so
// the names must stay exactly as the transmitter knows them.
constexpr const char *kCore = "w31202_CoreProcessorDeviceType", *kGas = "b00078_EnableGasStdVolCalcs",
                     *kCompensates = "b00082_EnableCoriolisPressureComp", *kPolling = "wnc40302_PollingControlCode1",
                     *kExternalTemperature = "b00086_EnableUseExternalTempForCalcs",
                     *kTemperatureFactor = "str40080_TemperatureCalSlopeAndOffset_Str16";
// A label known here by its bare number. Nothing ties the number to the dialog, so the two have to
// be kept in step by hand.
constexpr int kExternalLabel = 1754;
using Measurement = ConfigTest;

// Greyed means visible but disabled. Absent means not visible, whatever the control's enabled
// state may be.
enum State { Usable, Greyed, Absent };
struct Rule {
    const wchar_t* tab;
    int control;
    State state;
};
// The presets are in the transmitter before the window opens, and the rules only look. Unlike a
// choice in a box, this tests what the pages make of the values they read.
struct Case {
    const char* name;
    int type, revision;
    Presets presets;
    std::vector<Rule> rules;
};
// Cases differ in one condition where that shows what a control depends on. The external pressure
// can be typed with a polling control of 0, is greyed on Fjorda with 5, and can be typed again on
// Nickel with 1.
const Case kCases[] = {
    {"GasWithEarlierCore",
     DeviceType::Kavikc,
     50,
     {{kCore, DeviceType::Cobalt}, {kGas, 1}, {kFeatureKey, 0}, {kCompensates, 1}, {kPolling, 0}},
     {{L"ConfigFlow", FlowDialog::GasCutoff, Absent},
      {L"ConfigFlow", FlowDialog::GasWizard, Usable},
      {L"ConfigFlow", FlowDialog::VolumeCutoff, Absent},
      {L"ConfigFlow", FlowDialog::EntrainedGas, Usable},
      {L"ConfigPressure", PressureDialog::External, Usable},
      {L"ConfigSpecialUnits", SpecialUnitsDialog::VolumeBase, Absent},
      {L"ConfigSpecialUnits", SpecialUnitsDialog::GasBase, Usable},
      {L"ConfigSpecialUnits", SpecialUnitsDialog::GasConfigurator, Absent}}},
    {"GasWithApiAndPolledPressure",
     DeviceType::Fjorda,
     20,
     {{kGas, 1}, {kFeatureKey, 8}, {kCompensates, 1}, {kPolling, 5}},
     {{L"ConfigFlow", FlowDialog::EntrainedGas, Absent},
      {L"ConfigTemperature", TemperatureDialog::External, Greyed},
      {L"ConfigPressure", PressureDialog::External, Greyed},
      {L"ConfigSensor", SensorDialog::SensorModel, Greyed},
      {L"ConfigSpecialUnits", SpecialUnitsDialog::GasBase, Absent},
      {L"ConfigVariableMapping", VariableMappingDialog::PrimaryNote, Absent},
      {L"ConfigVariableMapping", VariableMappingDialog::TertiaryNote, Absent}}},
    {"PressureThatNoOutputPolls",
     DeviceType::Nickel,
     30,
     {{kCompensates, 1}, {kPolling, 1}},
     {{L"ConfigPressure", PressureDialog::External, Usable}}},
    {"BrentThatFills",
     DeviceType::Brent,
     44,
     {{kCore, DeviceType::Cobalt}, {kFeatureKey, 32}},
     {{L"ConfigFlow", FlowDialog::VolumeType, Absent},
      {L"ConfigFlow", FlowDialog::SwitchVariable, Absent},
      {L"ConfigFlow", FlowDialog::EntrainedGas, Absent},
      {L"ConfigSpecialUnits", SpecialUnitsDialog::GasConfigurator, Usable},
      {L"ConfigVariableMapping", VariableMappingDialog::Secondary, Greyed},
      {L"ConfigVariableMapping", VariableMappingDialog::Tertiary, Greyed},
      {L"ConfigVariableMapping", VariableMappingDialog::SecondaryNote, Absent},
      {L"ConfigVariableMapping", VariableMappingDialog::TertiaryNote, Usable}}},
    {"NothingExternalNothingSimulated",
     DeviceType::Kavikc,
     50,
     {{kCompensates, 0}, {kExternalTemperature, 0}, {kPolling, 1}},
     {{L"ConfigPolledVars", PolledVariablesDialog::Note2, Usable},
      {L"ConfigPolledVars", PolledVariablesDialog::Control1, Absent},
      {L"ConfigPolledVars", PolledVariablesDialog::Tag1, Absent},
      {L"ConfigSensorSimulation", SensorSimulationDialog::kDensity.form, Greyed},
      {L"ConfigSensorSimulation", SensorSimulationDialog::kMassFlow.fixed, Greyed}}},
    {"OnePollingControlAndASimulation",
     DeviceType::Fjorda,
     30,
     {{kExternalTemperature, 1},
      {kPolling, 1},
      {"wnc41144_PollingControlCode2", 0},
      {"wnc41145_PolledVariableCode1", 251},
      {"b00255_EnableSimulationMode", 1},
      {"wnc43171_MassFlowWaveformCode", 1},
      {"wnc43173_DensityWaveformCode", 3}},
     {{L"ConfigPolledVars", PolledVariablesDialog::Value1, Absent},
      {L"ConfigPolledVars", PolledVariablesDialog::Control2, Absent},
      {L"ConfigPolledVars", PolledVariablesDialog::Value2, Usable},
      {L"ConfigSensorSimulation", SensorSimulationDialog::kMassFlow.fixed, Usable},
      {L"ConfigSensorSimulation", SensorSimulationDialog::kMassFlow.period, Greyed},
      {L"ConfigSensorSimulation", SensorSimulationDialog::kDensity.fixed, Greyed},
      {L"ConfigSensorSimulation", SensorSimulationDialog::kDensity.maximum, Usable}}},
    {"PollingBeforeRevision25",
     DeviceType::Kavikc,
     24,
     {{kExternalTemperature, 1}, {kPolling, 0}, {"wnc41144_PollingControlCode2", 1}},
     {{L"ConfigPolledVars", PolledVariablesDialog::Tag1, Absent},
      {L"ConfigPolledVars", PolledVariablesDialog::Control2, Absent},
      {L"ConfigPolledVars", PolledVariablesDialog::Tag2, Usable}}},
    {"TarnWithMilliampInput",
     DeviceType::Tarn,
     35,
     {{kPolling, 6}},
     {{L"ConfigPolledVars", PolledVariablesDialog::Tag1, Absent}}},
    {"Tarn",
     DeviceType::Tarn,
     35,
     {{kPolling, 0}},
     {{L"ConfigDensity", DensityDialog::Cutoff, Absent},
      {L"ConfigTemperature", kExternalLabel, Greyed},
      {L"ConfigPressure", PressureDialog::PressureAt4mA, Greyed},
      {L"ConfigSensor", SensorDialog::SensorModel, Absent}}},
};
struct ControlRules : ConfigTest, testing::WithParamInterface<Case> {};
}  // namespace

INSTANTIATE_TEST_SUITE_P(, ControlRules, testing::ValuesIn(kCases), [](auto& c) { return c.param.name; });
// A number may arrive one scan before its unit. Until the unit has been read, the label must not
// pass for a live one, or the user would take 3.969 for a value in whatever unit happens to stand
// there.
TEST_F(Measurement, AUnitThatIsStillToBeReadDoesNotLookLive) {
    using namespace FlowDialog;
    Connect({.type = 36, .revision = 45}, ModbusRtu);
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .address = 78});  // so the next scan is put off
    // The test opens the window itself, since the misbehaviour has to be in place before the first
    // read.
    Choose(ID_CONFIGURATION);
    Screen page = Open(L"ConfigFlow");
    // Takes the one message that opening under these conditions raises, so that it isn't left
    // over.
    EXPECT_EQ(TakeMessages().size(), 1u);
    ASSERT_EQ(page.text(SwitchSetpoint), L"3.96900");
    const CWnd& unit = *page.w.GetDlgItem(SwitchUnit);
    // The unit may already have come, or the label looks stale; either is right. Only a wrong unit
    // that looks live fails.
    EXPECT_TRUE(page.text(SwitchUnit) == L"g/s" || IsStale(unit)) << "3.969 Hz";
    // In the end the unit must come and lose its stale look, so being stale for ever doesn't pass
    // either.
    EXPECT_TRUE(Wait([&] { return page.text(SwitchUnit) == L"g/s" && !IsStale(unit); }));
}

TEST_P(ControlRules, FollowTheTransmitter) {
    const Case& c = GetParam();
    ASSERT_NO_FATAL_FAILURE(Configure({.type = c.type, .revision = c.revision}, ModbusRtu, c.presets));
    for (const Rule& r : c.rules) {
        Screen s = Open(r.tab);
        // Visibility is asked first, because a hidden control may still count as enabled and would
        // otherwise be taken for a usable one.
        EXPECT_EQ(!s.shown(r.control) ? Absent : s.enabled(r.control) ? Usable : Greyed, r.state) << r.control;
    }
}

// A cutoff and its unit must not go out in the same write, since the number would then be read in
// either unit. On a fieldbus transmitter, a new unit also raises a warning about the AI blocks
// before anything is written.
TEST_F(Measurement, AUnitNeverGoesWithItsCutoffAndFieldbusBlocksAreWarnedOf) {
    using namespace FlowDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Kavikf, .revision = 40}, ServicePort));
    Screen s = Open(L"ConfigFlow");
    s.type(MassCutoff, L"3");
    s.pick(VolumeUnits, L"l/min");
    // The lock works both ways: the typed mass cutoff locks its unit, and the picked volume unit
    // locks its cutoff.
    EXPECT_FALSE(s.enabled(MassUnits) || s.enabled(VolumeCutoff));
    // The first answer goes to the warning and the second to the usual question. Cancelling the
    // first gives up the unit only; the cutoff is still written.
    AnswerMessages({IDCANCEL, IDOK});
    EXPECT_THAT(Apply(s), ElementsAre("sfp40195_MassFlowCutoffForDigitalOutputs"));
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"AI blocks"), testing::_));
    EXPECT_TRUE(s.enabled(MassUnits) && s.enabled(VolumeCutoff));
    // The unit that was given up is no edit any more, so the page doesn't stay marked as unsaved.
    EXPECT_FALSE(IsYellow(L"ConfigFlow"));

    Screen temperature = Open(L"ConfigTemperature");
    temperature.pick(TemperatureDialog::TemperatureUnits, L"degF");
    temperature.type(TemperatureDialog::ResistanceAt100, L"139");
    AnswerMessages({IDCANCEL, IDOK});
    // The resistance has no register of its own. It is written as part of the temperature factor,
    // while the cancelled degF is left out.
    EXPECT_THAT(Apply(temperature), ElementsAre(kTemperatureFactor));
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"AI blocks"), testing::_));
}

TEST_F(Measurement, NoValueGoesWithANewUnit) {  // it would mean one thing over HART and another over Modbus
    const struct {
        const wchar_t* tab;
        // Typing in value must lock unit. The switch setpoint stands twice, because both the mass
        // unit and the choice of variable decide what its number means.
        int value, unit;
    } kPairs[] = {
        {L"ConfigPressure", PressureDialog::CalPressure, PressureDialog::PressureUnits},
        {L"ConfigTemperature", TemperatureDialog::External, TemperatureDialog::TemperatureUnits},
        {L"ConfigFlow", FlowDialog::SwitchSetpoint, FlowDialog::MassUnits},
        {L"ConfigFlow", FlowDialog::SwitchSetpoint, FlowDialog::SwitchVariable},
    };
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu, {{"b00086_EnableUseExternalTempForCalcs", 1}}));
    for (const auto& [tab, value, unit] : kPairs) {
        Screen s = Open(tab);
        s.type(value, L"100");
        EXPECT_FALSE(s.enabled(unit)) << value;
        // Without its edit the value no longer depends on the box, which must become usable again.
        // This also clears the page for the next pair.
        Page(tab).RestoreEditedFields();
        EXPECT_TRUE(s.enabled(unit)) << value;
    }

    // The lock covers this page only. When the unit changes elsewhere, the edit has to be dropped
    // on return, and the user told about it.
    Screen s = Open(L"ConfigDensity");
    s.type(DensityDialog::Cutoff, L"0.3");
    Open(L"ConfigFlow");
    transmitter->Set("wnc40040_DensityUnitCode", 92);  // by another tab, or somebody else
    Open(L"ConfigDensity");
    EXPECT_FALSE(IsHot(s, DensityDialog::Cutoff));
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"dropped")));
}

// Over Modbus a unit can be written alone, but here the command needs a cutoff too. Sending the
// old number would change its meaning, so it has to be converted.
TEST_F(Measurement, OverHartANewGasUnitTakesItsCutoffAlong) {  // one command carries both
    ASSERT_NO_FATAL_FAILURE(
        Configure({}, HartRs485, {{kGas, 1}, {"wnc42601_GSVFlowRateUnitCode", 185}, {"sfp40461_GSVFlowCutOff", 600}}));
    Screen s = Open(L"ConfigFlow");
    PickCode(s, FlowDialog::GasUnits, 123);  // the same by the minute
    Apply(s);
    EXPECT_EQ(transmitter->Number("wnc42601_GSVFlowRateUnitCode"), 123);
    // 600 per hour is 600 / 60 = 10 per minute.
    EXPECT_FLOAT_EQ(transmitter->Number("sfp40461_GSVFlowCutOff"), 10);
    EXPECT_EQ(TakeMessages().size(), 1u);
}

// Clicks the button, cancels the wizard that comes up and tells whether one did. The handler is
// set before the click, because the dialog runs within it.
static bool OpensAWizard(Screen page, int button) {
    bool isOpened = false;
    ExpectDialog([&](CWnd& wizard) {
        isOpened = true;
        Screen{wizard}.click(IDCANCEL);
    });
    page.click(button);
    return isOpened;
}
// The wizard takes the place of the configuration window, so unsaved edits would go with it. The
// user is asked first and may stay.
TEST_F(Measurement, OverHartTheGasWizardClosesTheWindowButAsksAboutItsEdits) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, HartRs485, {{kFeatureKey, 0}, {kGas, 0}}));
    Screen s = Open(L"ConfigFlow");
    PickCode(s, FlowDialog::VolumeType, 1);
    // No answers the first click, which leaves window and edit alone; Yes answers the second, made
    // inside OpensAWizard.
    AnswerMessages({IDNO, IDYES});
    s.click(FlowDialog::GasWizard);
    ASSERT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"unsaved changes")));
    // The edit is still there, so the second click has something to ask about again.
    EXPECT_TRUE(IsYellow(L"ConfigFlow"));
    EXPECT_TRUE(OpensAWizard(s, FlowDialog::GasWizard));
    TakeMessages();
}

// On Wend one damping serves whichever variable is the primary one, so the page can show it as the
// flow's only when it knows the assignments. After a silence they may come later than the damping
// itself.
TEST_F(Measurement, WendsDampingComesBackAfterASilenceThoughItIsToldLastWhoseItIs) {
    using namespace FlowDialog;
    constexpr int kAssignments = 50;
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Wend, .revision = 30}, HartRs485));
    ConfigPage& page = Page(L"ConfigFlow");
    Screen s{page};
    ASSERT_NE(s.text(Damping), L"");
    transmitter->Misbehave({Misbehaviour::Silence});
    // Waits until the page has noticed the silence; otherwise the old text would still be there
    // and nothing would have to come back.
    ASSERT_TRUE(Wait([&] { return s.text(Damping).empty(); }));
    // Ends the silence for the other commands but keeps this one busy, which forces the awkward
    // order: the value first, its owner last.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = kAssignments});
    // Looks at the item behind the box, because the box may rightly stay empty while the value is
    // known and its owner isn't.
    const ClientSideItem& damping = *page.GetGroup()->FindItemByControl(Damping);
    ASSERT_TRUE(Wait([&] { return damping.HasGoodValue() && !damping.IsChanged(); }));
    transmitter->Behave();
    EXPECT_TRUE(Wait([&] { return !s.text(Damping).empty() && s.enabled(Damping); }, 20));
}

struct GasSwitch : Measurement, testing::WithParamInterface<Technician::Line> {};
INSTANTIATE_TEST_SUITE_P(, GasSwitch, testing::Values(Technician::ModbusRtu, Technician::HartRs485));

// Switching gas volume on changes which special units apply. The tab must follow from the write
// itself, even if a status read before the write is still being handled.
TEST_P(GasSwitch, SpecialUnitsFollowItAtOnceThoughAnOlderStatusComes) {
    using namespace SpecialUnitsDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam(), {{kFeatureKey, 0}, {kGas, 0}}));
    // Leaves an edit of the liquid's unit waiting, which will lose its box when gas is switched
    // on.
    Open(L"ConfigSpecialUnits").type(VolumeFactor, L"7.5");
    Screen flow = Open(L"ConfigFlow");
    PickCode(flow, FlowDialog::VolumeType, 1);
    Apply(flow);
    EXPECT_TRUE(app.GetTransmitter()->ReadGasStdVolEnabled()) << "what the status bar does with its last value";
    Screen units = Open(L"ConfigSpecialUnits");
    EXPECT_TRUE(units.shown(GasBase) && !units.shown(VolumeBase));
    // The question of the apply is still in the list as well, so the notice is looked for among
    // the messages and not expected alone.
    EXPECT_THAT(TakeMessages(), testing::Contains(HasSubstr(L"no longer supports"))) << "the edit of the liquid's unit";
}
TEST_F(Measurement, TheGasUnitConfiguratorOpens) {
    // The button needs the earlier core: BrentThatFills shows it as usable with the same preset,
    // while GasWithEarlierCore hides it once gas volume is on.
    ASSERT_NO_FATAL_FAILURE(Configure({.revision = 44}, ModbusRtu, {{kCore, DeviceType::Cobalt}}));
    EXPECT_TRUE(OpensAWizard(Open(L"ConfigSpecialUnits"), SpecialUnitsDialog::GasConfigurator));
}

// The box has no register of its own. Ticking it edits several registers together, and its state
// has to be worked out from those edits while they wait and from the registers afterwards.
TEST_F(Measurement, TheBoxForEntrainedGasOutlastsNewValuesAndSetsSixRegisters) {
    using namespace FlowDialog;
    ASSERT_NO_FATAL_FAILURE(
        Configure({.type = DeviceType::Kaviki, .revision = 44}, ModbusRtu, {{kCore, DeviceType::Cobalt}}));
    // Reads the six registers in a fixed order: three output faults, the digital fault action, the
    // update rate and the variable for the fast rate. The lists below follow that order.
    const auto held = [&] {
        std::vector<double> values;
        for (const char* name : {"wnc41113_PrimaryOutputFaultCode", "wnc41114_SecondaryOutputFaultCode",
                                 "wnc41107_FrequencyOutputFaultCode", "wnc40124_DigitalCommFaultActionCode",
                                 "ns40366_DSPBasicCalcUpdateRate", "wnc41164_100HzUpdateRateVariableAssignment"})
            values.push_back(transmitter->Number(name));
        return values;
    };
    Screen s = Open(L"ConfigFlow");
    s.click(EntrainedGas);
    // The second click undoes the first, so no edit may remain.
    s.click(EntrainedGas);
    EXPECT_FALSE(IsYellow(L"ConfigFlow"));
    s.click(EntrainedGas);
    // Leaving the tab and coming back brings in fresh values, which must not clear a box whose
    // edits haven't been written.
    Open(L"ConfigDensity");
    Open(L"ConfigFlow");
    EXPECT_TRUE(s.w.Item<CButton>(EntrainedGas)->GetCheck()) << "as long as its edits wait";
    Apply(s);
    EXPECT_THAT(held(), ElementsAre(4, 4, 4, 5, 100, 0));
    EXPECT_TRUE(s.w.Item<CButton>(EntrainedGas)->GetCheck());
    // Toggles the box by keyboard, which has to work as a click does.
    s.key(EntrainedGas, ' ');
    Apply(s);
    // Clearing the box sets the three output faults back to 1 and the update rate to 20. The
    // digital fault action and the last register stay as they were.
    EXPECT_THAT(held(), ElementsAre(1, 1, 1, 5, 20, 0));
    EXPECT_EQ(TakeMessages().size(), 2u);

    s.click(EntrainedGas);
    // Refuses the write of the third register only. The remaining ones still go through, which
    // leaves the group half changed.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true, .address = 41107});
    Apply(s);
    transmitter->Behave();
    // The frequency fault is still 1 while its neighbours have their new values, so the registers
    // after the refused one were written too.
    EXPECT_THAT(held(), ElementsAre(4, 4, 1, 5, 100, 0));
    s.click(EntrainedGas);
    // The box is back where it began, yet the registers aren't. The page has to compare with what
    // the transmitter really holds and offer the change, or the half-written state would stay.
    EXPECT_TRUE(IsYellow(L"ConfigFlow")) << "half of it was written";
    Apply(s);
    EXPECT_THAT(held(), ElementsAre(1, 1, 1, 5, 20, 0));
    TakeMessages();
}

// Checks of typed text must not stand in the way of values that were there before. A transmitter
// may hold something the page wouldn't accept from the keyboard.
TEST_F(Measurement, WhatCannotBeMeantIsRefusedOnlyWhereTheUserTypedIt) {
    ASSERT_NO_FATAL_FAILURE(
        Configure({.type = DeviceType::Ulme, .revision = 36}, ModbusRtu, {{"dw40127_SensorSerialNumber", 20000000}}));
    // The serial number of 20000000 is above the 16777216 that is refused below, but nobody has
    // typed it, so the sensor model can still be written.
    Screen s = Open(L"ConfigSensor");
    s.type(SensorDialog::SensorModel, L"A");
    EXPECT_THAT(Apply(s), ElementsAre("str40425_SensorType_Str16"));
    const struct {
        const wchar_t* tab;
        int edit;
        const wchar_t *text, *refusal;
    } cases[] = {{L"ConfigSensor", SensorDialog::SerialNumber, L"16777216", L"enter"},
                 {L"ConfigSpecialUnits", SpecialUnitsDialog::MassFlowText, L"FIVES", L"enter"},
                 {L"ConfigFlow", FlowDialog::CalFactor, L"4,27155.13", L"character"},
                 {L"ConfigFlow", FlowDialog::CalFactor, L"abc", L"character"}};
    for (const auto& c : cases) {
        ConfigPage& page = Page(c.tab);
        Screen{page}.type(c.edit, c.text);
        // Nothing at all may be written once the text is refused.
        EXPECT_THAT(Apply({page}), IsEmpty());
        EXPECT_THAT(TakeMessages(), testing::Contains(HasSubstr(c.refusal)));
        // Removes the refused text, so that it doesn't spoil the next case; the calibration factor
        // is tried twice on the same page.
        page.RestoreEditedFields();
    }
}

TEST_F(Measurement, TheVariablesHaveTheUsersNamesAndNoBaumeDensityForALaterCore) {
    using namespace VariableMappingDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Pike, .revision = 70}, ModbusRtu));
    // Set before the tab is opened, so the list has to be filled with the transmitter's own label
    // for the mass total.
    transmitter->Set("str43221_MassTotalLabel_Str22", "Syrup");
    Screen s = Open(L"ConfigVariableMapping");
    EXPECT_GE(s.w.Item<QorCodeCombo>(Quaternary)->FindStringExact(L"Syrup"), 0);
    EXPECT_GE(s.w.Item<QorCodeCombo>(Quaternary)->FindCode(Variable::EdDensityBaume), 0);
    // A negative result means that the code isn't in the list. The same variable is found for the
    // quaternary one, so what is offered depends on the place.
    EXPECT_LT(s.w.Item<QorCodeCombo>(Primary)->FindCode(Variable::EdDensityBaume), 0);
}

// The chosen variable needs the concentration option. When that goes, the choice can't be kept,
// but an edit must not vanish without a word.
TEST_F(Measurement, AChoiceThatGoesWithItsOptionIsNotDroppedInSilence) {
    using namespace VariableMappingDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu));
    Screen s = Open(L"ConfigVariableMapping");
    PickCode(s, Secondary, Variable::EdConcentration);
    transmitter->Set(kFeatureKey, 0);
    // Tells the main frame to look at the transmitter again. The message is posted, so the test
    // has to wait for its effect.
    PostMessage(app.mainFrame, WM_DEVICE_STATUS_CHANGED);
    ASSERT_TRUE(Wait([&] { return !IsHot(s, Secondary); }));
    // Lets the work that is still queued run, so that the notice has been raised before the
    // messages are taken.
    RunPending();
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"no longer supports")));
}

// The process variables are opened first and stay open, so a new label or volume type has to reach
// a screen that was filled before the change.
TEST_F(Measurement, OpenScreensFollowTheNamesOfTotalsAndTheGasVolume) {
    ASSERT_NO_FATAL_FAILURE(Connect({.type = DeviceType::Pike, .revision = 70}, ModbusRtu,
                                    {{kGas, 0}, {"b00072_EnableAPI2540", 0}, {"b00073_EnableEnhancedDensity", 0}}));
    Choose(ID_PROCESS_VARIABLES);
    Screen values = See();
    Choose(ID_CONFIGURATION);
    Screen s = Open(L"ConfigTotInvLabel");
    s.type(TotalLabelsDialog::MassTotal, L"Tank 7");
    Apply(s);
    EXPECT_TRUE(Wait([&] { return values.text(ProcessVarsDialog::MassTotalLabel) == L"Tank 7"; }));
    transmitter->Set(kGas, 1);
    // Moves the clock on at each try, because the change is made in the transmitter and the screen
    // learns of it only by reading again.
    EXPECT_TRUE(Wait([&] { return AdvanceClock(5000), values.text(ProcessVarsDialog::VolumeBox) == L"Gas Volume"; }));
    TakeMessages();
}

struct CalibrationText : ConfigTest, testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(, CalibrationText, testing::Values(DeviceType::Sorn, DeviceType::Wend));
// The factor is text with a fixed shape and must be written with a point, whatever the user's
// language. It is refused first for its comma, then for being one digit short, and then accepted.
TEST_P(CalibrationText, OfTheDensityHasAPointInAnyLanguage) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = GetParam(), .revision = 40}, HartRs485));
    Screen s = Open(L"ConfigDensity");
    s.type(DensityDialog::CalFactor, L"12500142864,44");
    EXPECT_THAT(Apply(s), IsEmpty());
    EXPECT_THAT(TakeMessages(), testing::Contains(HasSubstr(L"character")));
    s.type(DensityDialog::CalFactor, L"2500142864.45");
    // Without the leading 1 the text has 13 characters where the accepted one has 14, so this
    // message asks for the whole of it.
    EXPECT_THAT(Apply(s), IsEmpty());
    EXPECT_THAT(TakeMessages(), testing::Contains(HasSubstr(L"whole")));
    s.type(DensityDialog::CalFactor, L"12500142864.45");
    EXPECT_THAT(Apply(s), testing::SizeIs(1));
    // The text must arrive character for character; passing through a number could change its
    // digits.
    EXPECT_EQ(transmitter->Text("strSensorDensityCalNumber_Str14"), "12500142864.45");
    TakeMessages();
}

struct FlowingFactor : ConfigTest, testing::WithParamInterface<int> {};
// The two revisions on either side of the change: 35 still has K3, 36 has FD.
INSTANTIATE_TEST_SUITE_P(, FlowingFactor, testing::Values(35, 36));
TEST_P(FlowingFactor, OfUlmeIsCalledWhatItIs) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Ulme, .revision = GetParam()}, ModbusRtu));
    Screen s = Open(L"ConfigDensity");
    EXPECT_EQ(s.text(DensityDialog::FlowingFactorLabel), GetParam() < 36 ? L"K3" : L"FD");
    s.type(DensityDialog::FlowingFactor, L"0.5");
    // The label and the register have to change together, or the number would be stored under a
    // name the user didn't see.
    EXPECT_THAT(Apply(s), ElementsAre(GetParam() < 36 ? "sfp40277_DensityK3" : "sfp40303_DensityFDCalibration"));
    TakeMessages();
}

// Over HART the field is shorter than the sixteen characters in the register's name. "NINE LONG"
// has nine with its space and is refused whole, not cut off; "AB 123-4" has exactly eight.
TEST_F(Measurement, OverHartTarnHasASensorModelOfEightLetters) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Tarn, .revision = 29}, HartRs485));
    Screen s = Open(L"ConfigSensor");
    s.type(SensorDialog::SensorModel, L"NINE LONG");
    EXPECT_THAT(Apply(s), IsEmpty());
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"8 characters")));
    s.type(SensorDialog::SensorModel, L"AB 123-4");
    EXPECT_THAT(Apply(s), ElementsAre("str40425_SensorType_Str16"));
}

namespace {
struct Offered {
    const char* name;
    int type, revision;
    Technician::Line line;
    bool hasPolling, hasViscosity;
};
// Tarn at revision 29 stands here twice because the line alone decides about polling: over Modbus
// the tab is left out, over HART it is there.
const Offered kOffers[] = {
    {"Tarn29OverModbus", DeviceType::Tarn, 29, Technician::ModbusRtu, false, true},
    {"Tarn29OverHart", DeviceType::Tarn, 29, Technician::HartRs485, true, true},
    {"Tarn38", DeviceType::Tarn, 38, Technician::ModbusRtu, true, false},
    {"UlmeOverHart", DeviceType::Ulme, 36, Technician::HartRs485, true, false},
    {"BrentThatFills", DeviceType::Brent, 44, Technician::HartRs485, false, false},
};
struct Tabs : ConfigTest, testing::WithParamInterface<Offered> {};
}  // namespace
INSTANTIATE_TEST_SUITE_P(, Tabs, testing::ValuesIn(kOffers), [](auto& c) { return c.param.name; });
TEST_P(Tabs, AreThereOnlyWhereTheyWork) {
    const auto& c = GetParam();
    ASSERT_NO_FATAL_FAILURE(Configure({.type = c.type, .revision = c.revision}, c.line));
    // FindPage gives a null pointer for a tab that the window doesn't have, so this compares
    // presence and not visibility.
    EXPECT_EQ(Window().FindPage(L"ConfigPolledVars") != nullptr, c.hasPolling);
    EXPECT_EQ(Window().FindPage(L"ConfigViscosity") != nullptr, c.hasViscosity);
}

// The simulated mass flow is typed in the unit that the flow tab sets. Once that unit has changed,
// the typed number would mean something else, while the density beside it is not affected.
TEST_F(Measurement, AValueDoesNotOutlastItsUnitOnAnotherTab) {
    using namespace SensorSimulationDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu,
                                      {{"b00255_EnableSimulationMode", 1},
                                       {"wnc43171_MassFlowWaveformCode", 1},
                                       {"wnc43173_DensityWaveformCode", 1},
                                       {"wnc40039_StdOrSpclMassFlowRateUnitCode", 70}}));
    Screen s = Open(L"ConfigSensorSimulation");
    s.type(kMassFlow.fixed, L"12");
    s.type(kDensity.fixed, L"0.8");
    Screen flow = Open(L"ConfigFlow");
    // Goes from code 70, preset above, to 75, so the 12 typed before no longer holds.
    PickCode(flow, FlowDialog::MassUnits, 75);
    Apply(flow);
    // Takes the question of the apply away, so that the list below holds nothing but the notice
    // about the dropped edit.
    TakeMessages();
    Open(L"ConfigSensorSimulation");
    EXPECT_FALSE(IsHot(s, kMassFlow.fixed));
    EXPECT_TRUE(IsHot(s, kDensity.fixed));
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"unit")));
}
TEST_F(Measurement, ATagGoesWithItsPolling) {
    using namespace PolledVariablesDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu, {{kCompensates, 1}, {kPolling, 1}}));
    Screen s = Open(L"ConfigPolledVars");
    s.type(Tag1, L"PT-7");
    PickCode(s, Control1, kNotPolled);
    // The tag was edited first and then hidden with its polling. Its edit must not be written, so
    // only the polling control appears.
    EXPECT_THAT(Apply(s), ElementsAre(kPolling)) << "what is out of sight isn't written";
    TakeMessages();
}
// Over HART this model has one control for both polled variables, while the transmitter keeps two
// registers. The page has to bring them together.
TEST_F(Measurement, OverHartFjordsOneControlPollsBothVariables) {
    using namespace PolledVariablesDialog;
    constexpr const char *kSecond = "wnc41144_PollingControlCode2", *kTag = "str41140_PollingTag2_Str8";
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Fjorda, .revision = 20}, HartRs485,
                                      {{kCompensates, 1}, {kPolling, 1}, {kSecond, kNotPolled}}));
    Screen s = Open(L"ConfigPolledVars");
    s.type(Tag2, L"TT-7");
    // Only the tag was typed, yet the second control is written as well: it was preset to not
    // polled and has to take over the first one's value.
    EXPECT_THAT(Apply(s), testing::UnorderedElementsAre(kTag, kSecond));
    PickCode(s, Control1, 2);
    EXPECT_THAT(Apply(s), testing::UnorderedElementsAre(kPolling, kSecond));
    // Only the first control was picked; the second register must hold the same 2.
    EXPECT_EQ(transmitter->Number(kSecond), 2);
    TakeMessages();
}
// Over Modbus the same model shows this box at revision 50, as in GasWithEarlierCore. Here there
// is no command to carry the value, so the box is hidden and not merely greyed.
TEST_F(Measurement, AnExternalPressureThatNoCommandHasIsNotShown) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Kavikc, .revision = 29}, HartRs485));
    EXPECT_FALSE(Open(L"ConfigPressure").shown(PressureDialog::External));
}
TEST_F(Measurement, OverHartTheInstalledOptionsFindApiInTheFeatureKey) {
    ASSERT_NO_FATAL_FAILURE(
        Connect({.type = DeviceType::Fjorda, .revision = 20}, HartRs485, {{kFeatureKey, 1 << int(Option::API)}}));
    // Has to be set before the menu command, which runs the dialog until the handler closes it
    // with OK.
    ExpectDialog([](CWnd& dialog) {
        using namespace InstalledOptionsDialog;
        // The box is filled only after the transmitter has answered, so its state is waited for.
        EXPECT_TRUE(Wait([&] { return dialog.Item<QorButton>(ApiEnabled)->GetCheck() == 1; }));
        Screen{dialog}.shot("options-fjorda-hart");
        Screen{dialog}.click(IDOK);
    });
    Choose(ID_INSTALLED_OPTIONS);
}
// With no contact the control box is empty. That must not be read as polling being off, which
// would bring up the note and hide the tag with its edit.
TEST_F(Measurement, ALostTransmitterIsNotSaidToHaveNothingToPoll) {
    using namespace PolledVariablesDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu, {{kCompensates, 1}, {kPolling, 1}}));
    Screen s = Open(L"ConfigPolledVars");
    s.type(Tag1, L"PT-7");
    transmitter->Unplug();
    ASSERT_TRUE(Wait([&] { return s.text(Control1).empty(); }));
    EXPECT_FALSE(s.shown(Note1));
    EXPECT_TRUE(s.shown(Tag1) && IsHot(s, Tag1));
}

// The factor is a text of fourteen characters: slope, T, offset. The expected offsets agree with
// (100 - ohms at 0) × 2.564, so 100.5 ohms gives -1.282. A minus sign takes the place of one
// decimal, which keeps the length.
TEST(RtdConverter, GoesBothWaysAndRefusesWhatHasNoAnswer) {
    EXPECT_EQ(CalFactorOf({100, 138.5}), L"1.00000T0.0000");
    EXPECT_EQ(CalFactorOf({100.5, 139}), L"0.99966T-1.282");
    const auto r = ResistancesOf(L"0.99966T-1.282");
    ASSERT_TRUE(r);
    // The text holds rounded numbers, so the way back can only come near the resistances it was
    // made from.
    EXPECT_NEAR(r->at0, 100.5, 1e-3);
    EXPECT_NEAR(r->at100, 139, 1e-3);
    // In turn: an offset one digit short, a slope of zero, a letter among the digits, no T, and
    // characters after the end.
    for (const wchar_t* factor :
         {L"1.00000T0.000", L"0.00000T0.0000", L"1.0000xT0.0000", L"1.0000000.0000", L"1.00000T0.0000xx"})
        EXPECT_FALSE(ResistancesOf(factor)) << ToUtf8(factor);
    // This resistance at 100 degrees is 100 / 2.632 ohms below the standard 138.5, so both points
    // come out at the same temperature and the slope would be a division by zero.
    EXPECT_FALSE(CalFactorOf({100, 138.5 - 100 / 2.632})) << "no finite slope";
    EXPECT_FALSE(CalFactorOf({138.5, 100})) << "one in the place of the other";
    // An offset in the millions doesn't fit the few characters that the text has for it.
    EXPECT_FALSE(CalFactorOf({1e6, 1e6})) << "its offset would lose digits";
}

// Resistances and factor are two views of one register. Editing either must recalculate the other
// and lock it, so that they can't be edited against each other.
TEST_F(Measurement, ResistancesAndTemperatureFactorFollowEachOther) {
    using namespace TemperatureDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({}, HartRs485));
    Screen s = Open(L"ConfigTemperature");
    const CString factor = s.text(CalFactor), ohms = s.text(ResistanceAt0);
    s.type(ResistanceAt0, L"100.5");
    // The factor counts as edited, because it is what will be written, but it is locked while it
    // follows from the resistances.
    EXPECT_TRUE(IsHot(s, CalFactor) && !s.enabled(CalFactor));
    // A resistance that can't be read gives no factor, so the apply is refused and nothing is
    // written.
    s.type(ResistanceAt0, L"100.5x");
    EXPECT_THAT(Apply(s), IsEmpty());
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"give no")));
    // Typing the first value again must bring back the first factor exactly; a rounding difference
    // would leave the page marked as edited.
    s.type(ResistanceAt0, ohms);
    EXPECT_EQ(s.text(CalFactor), factor);
    EXPECT_FALSE(IsYellow(L"ConfigTemperature"));

    s.type(ResistanceAt0, L"100.5");
    s.type(ResistanceAt100, L"139");
    s.type(Damping, L"3");  // shown anew after the write, which runs the rules
    Apply(s);
    EXPECT_EQ(TakeMessages().size(), 1u) << "the question only";
    // The same pair as in the converter's test above: 100.5 and 139 ohms.
    EXPECT_EQ(transmitter->Text(kTemperatureFactor), "0.99966T-1.282");
    EXPECT_TRUE(s.enabled(CalFactor) && !IsYellow(L"ConfigTemperature"));

    transmitter->Set(kTemperatureFactor, "1.00000T2.5640");
    Open(L"ConfigFlow");
    Open(L"ConfigTemperature");
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"just changed")));
    // An offset of 2.5640 stands for 2.564 / 2.564 = 1 ohm below the standard 100, so 99.
    EXPECT_EQ(s.text(ResistanceAt0), L"99.000000");
    s.type(CalFactor, L"1.00000T0.0000");
    EXPECT_EQ(s.text(ResistanceAt0), L"100.000000");
    // Now the factor is the one being typed, and the lock has moved to the resistances.
    EXPECT_FALSE(s.enabled(ResistanceAt0));

    // Nothing at all, commas in place of points, and a slope of zero. None of them describes a
    // sensor, so each is refused before any write.
    for (const wchar_t* garbled : {L"", L"1,01000T0,5000", L"0.00000T0.0000"}) {
        s.type(CalFactor, garbled);
        EXPECT_THAT(Apply(s), IsEmpty());
        EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"slope")));
    }
    // A factor without an answer has no resistances; the former 100 must not be left standing
    // beside it.
    EXPECT_EQ(s.text(ResistanceAt0), L"");
}

namespace {
struct Units : ConfigTest, testing::WithParamInterface<Technician::Line> {};
}  // namespace
INSTANTIATE_TEST_SUITE_P(, Units, testing::Values(Technician::ModbusRtu, Technician::HartRs485));
TEST_P(Units, EachValueStandsBesideItsOwn) {
    const struct {
        const wchar_t* tab;
        int label;
        const wchar_t* unit;
    } kLabels[] = {
        {L"ConfigFlow", FlowDialog::MassCutoffUnit, L"kg/hr"},
        {L"ConfigFlow", FlowDialog::VolumeCutoffUnit, L"m3/hr"},
        {L"ConfigFlow", FlowDialog::GasCutoffUnit, L"Sl/hr"},
        {L"ConfigFlow", FlowDialog::GasDensityUnit, L"kg/m3"},  // in which the gas wizard writes it
        {L"ConfigDensity", DensityDialog::CutoffUnit, L"kg/m3"},
        {L"ConfigPressure", PressureDialog::CalPressureUnit, L"bar"},
        {L"ConfigPressure", PressureDialog::ExternalUnit, L"bar"},
    };
    // Sets a unit for each quantity that differs from its neighbours', so a label that took the
    // wrong register would show it: 75 is kg/hr, 19 is m3/hr, 178 is Sl/hr.
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam(),
                                      {{"wnc40039_StdOrSpclMassFlowRateUnitCode", 75},
                                       {"wnc40042_StdOrSpclVolumeFlowRateUnitCode", 19},
                                       {"wnc42601_GSVFlowRateUnitCode", 178},
                                       {"wnc40040_DensityUnitCode", 92},
                                       {"wnc40044_PressureUnitCode", 7}}));
    for (const auto& [tab, label, unit] : kLabels) EXPECT_EQ(Open(tab).text(label), unit) << label;
}
// The polled value is shown for the variable chosen beside it. When the choice changes, the old
// number must go until the new variable has been written and read.
TEST_P(Units, APolledValueFollowsItsVariable) {
    using namespace PolledVariablesDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam(),
                                      {{kCompensates, 1},
                                       {kPolling, 1},
                                       {"wnc41145_PolledVariableCode1", Variable::ExternalPressure},
                                       {"wnc41146_PolledVariableCode2", 251},
                                       {"sfp40449_ExternalTemperatureInput", 31}}));
    Screen s = Open(L"ConfigPolledVars");
    EXPECT_EQ(s.text(Value1) + L" " + s.text(Unit1), L"43.50000 psi");
    const QorGroup& group = *Page(L"ConfigPolledVars").GetGroup();
    // Sent and not posted, so the page has dealt with it before the next line looks. The value has
    // to be good again by then.
    SendMessage(s.w.GetSafeHwnd(), WM_SYNC_CONFIG_PAGES);
    EXPECT_TRUE(group.FindItemByControl(Value1)->HasGoodValue()) << "shown anew";
    PickCode(s, Type1, Variable::ExternalTemperature);
    // 43.5 psi is no temperature, so the value is hidden as soon as the type is picked.
    EXPECT_FALSE(s.shown(Value1));
    // Nine characters are too many for a tag, so the apply writes nothing, not even the new type.
    // The type stays an edit and goes out with the shorter tag below.
    s.type(Tag1, L"NINE LONG");
    EXPECT_THAT(Apply(s), IsEmpty());
    s.type(Tag1, L"TT-7");
    Apply(s);
    EXPECT_EQ(s.text(Value1) + L" " + s.text(Unit1), L"31.00000 degC");
    TakeMessages();
}

namespace {
struct PressureUnit : ConfigTest, testing::WithParamInterface<int> {};
}  // namespace
INSTANTIATE_TEST_SUITE_P(, PressureUnit, testing::Values(DeviceType::Tarn, DeviceType::Ulme));
TEST_P(PressureUnit, IsWrittenForTheModelsOwnVariable) {  // the simulated transmitter takes either
    ASSERT_NO_FATAL_FAILURE(Configure({.type = GetParam(), .revision = 36}, HartRs485));
    Screen s = Open(L"ConfigPressure");
    PickCode(s, PressureDialog::PressureUnits, 7);
    Apply(s);
    // The two models keep the pressure unit under different variables, and the command has to name
    // the right one.
    const int variable = GetParam() == DeviceType::Tarn ? Variable::Pressure : Variable::ExternalPressure;
    // Exactly one write may be made. Its data are compared directly, because the simulated
    // transmitter's registers would look the same with either variable.
    EXPECT_THAT(transmitter->writes(), ElementsAre(testing::Field(&ReceivedRequest::data, ElementsAre(variable, 7))));
    TakeMessages();
}

namespace {
struct NearestNumber : ConfigTest, testing::WithParamInterface<Technician::Line> {};
}  // namespace
INSTANTIATE_TEST_SUITE_P(, NearestNumber, testing::Values(Technician::ModbusRtu, Technician::HartRs485));
// A transmitter may store the nearest number it can hold. That is a success: the page has to show
// the stored number and say so, and must not keep the edit as if it had been refused.
TEST_P(NearestNumber, IsShownAndToldAndNoRefusal) {
    constexpr int kSpanTooSmall = 14;  // a warning
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam()));
    Screen s = Open(L"ConfigTemperature");
    // Makes the transmitter keep two digits, so 3.1 is stored as typed while 3.141 becomes 3.1.
    transmitter->Tell("digits 2");
    // Over HART the answer to a write also carries a warning, which must not be taken for a
    // refusal.
    if (IsHartProtocol()) transmitter->Misbehave({.kind = Misbehaviour::Remark, .code = kSpanTooSmall, .writes = true});
    for (const wchar_t* damping : {L"3.1", L"3.141"}) {
        s.type(TemperatureDialog::Damping, damping);
        Apply(s);
        EXPECT_EQ(s.text(TemperatureDialog::Damping), L"3.10000");
        EXPECT_FALSE(IsHot(s, TemperatureDialog::Damping));
        // 3.1 comes back as typed and raises only the question; 3.141 comes back as 3.1 and raises
        // a notice besides. Comparing with a CString compares the characters, where two plain
        // pointers would be compared as addresses.
        EXPECT_EQ(TakeMessages().size(), damping == CString(L"3.1") ? 1u : 2u) << "the question, and a notice";
    }
}
