// Of the pages for petroleum tables and enhanced density, what the sweep can't know.
#include "client/device/delivery/pause.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "client/views/configuration/curves/api.h"
#include "client/views/configuration/curves/curvesetup.h"
#include "client/views/configuration/curves/curvetable.h"
#include "client/views/monitoring/edprocessvars.h"
#include "platform/ui/readout.h"
#include "shared/qorwidgets/qorcombo.h"
#include "tests/client/transfer/scratch.h"
#include "tests/client/views/configuration/configtest.h"
#include <algorithm>
#include <gmock/gmock.h>
#include <thread>

using testing::_;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

// ---- Petroleum tables

namespace {
// The digits in a name are the register's address, which Misbehave takes as .address: 40041 below
// is kTemperatureUnit.
constexpr const char *kTable = "wnc40351_API2540CTLTableType", *kTemperatureUnit = "wnc40041_TemperatureUnitCode",
                     *kDensityUnit = "wnc40040_DensityUnitCode", *kReference = "sfp40319_APIReferenceTemp",
                     *kExpansion = "sfp40323_APIThermalExpansionCoeff";

// Runs each TEST_P twice, over Modbus and over HART, since the two lines need different writes for
// the same choice.
struct ApiTables : ConfigTest, testing::WithParamInterface<Technician::Line> {
    // Table, temperature unit, density unit, reference: the ElementsAre lists below depend on this
    // order.
    std::vector<double> Held() const {
        return {transmitter->Number(kTable), transmitter->Number(kTemperatureUnit), transmitter->Number(kDensityUnit),
                transmitter->Number(kReference)};
    }
    // Sets the values while another tab is in front, so that the page is opened anew with them.
    // With an empty list it is just a way out and back.
    Screen Reopen(Presets values) {
        Open(L"ConfigFlow");
        for (const auto& [name, value] : values) transmitter->Set(name, value);
        return Open(L"ConfigApi");
    }
};
}  // namespace
// The suffix comes from the index, so it must keep to the order in Values: 0 is Modbus, 1 is HART.
INSTANTIATE_TEST_SUITE_P(, ApiTables, testing::Values(Technician::ModbusRtu, Technician::HartRs485),
                         [](auto& line) { return line.index ? "Hart" : "Modbus"; });

// Goes through three families of four letters. The units change with the first letter of a family,
// so that Apply has one question more than the other three.
TEST_P(ApiTables, EachOfTheTwelveBringsItsUnitsAndReference) {
    using namespace ApiDialog;
    // The codes below follow this order, with C last: 17, 18, 19, then 36. The next family's codes
    // are 32 higher, as 49 is for A.
    constexpr Id kLetters[] = {LetterA, LetterB, LetterD, LetterC};
    // The warnings depend on the order of the rows. Coming from DegreesApi, RelativeDensity finds
    // the temperature unit at 33 already, so its warning names the density unit alone. The metric
    // reference is the same 60 degrees Fahrenheit: (60 - 32) / 1.8 = 15.555556 degrees Celsius.
    const struct {
        Id family;
        int codes[4], temperatureUnit, densityUnit;
        double reference;
        const wchar_t* warning;
    } kFamilies[] = {
        {DegreesApi, {17, 18, 19, 36}, 33, 104, 60, L"current temperature and density unit"},
        {RelativeDensity, {49, 50, 51, 68}, 33, 90, 60, L"current density unit"},
        {Metric, {81, 82, 83, 100}, 32, 92, 15.555556, L"current temperature and density unit"},
    };
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam(), {{kTable, 82}, {kTemperatureUnit, 32}, {kDensityUnit, 92}}));
    Screen s = Open(L"ConfigApi");
    for (const auto& f : kFamilies) {
        s.click(f.family);
        for (int i = 0; i < 4; ++i) {
            s.click(kLetters[i]);
            // Yes to the change of units, then OK to the change of configuration; from the second
            // letter on there is just the latter.
            AnswerMessages(i ? std::initializer_list<int>{IDOK} : std::initializer_list<int>{IDYES, IDOK});
            Apply(s);
            EXPECT_THAT(Held(), ElementsAre(f.codes[i], f.temperatureUnit, f.densityUnit,
                                            testing::DoubleNear(f.reference, 1e-5)));
            EXPECT_THAT(TakeMessages().at(0), HasSubstr(i ? L"Changing configuration" : f.warning));
            EXPECT_FALSE(IsYellow(L"ConfigApi"));
            // The coefficient can be typed with letter C alone, and the reference in the metric
            // family alone.
            EXPECT_EQ(s.enabled(Expansion), kLetters[i] == LetterC);
            EXPECT_EQ(s.enabled(Reference), f.family == Metric);
        }
    }
}

// Starts from metric C (100) and picks DegreesApi, then breaks the Apply off at each of its steps:
// at the first question, at the second, and at the write of the temperature unit.
TEST_P(ApiTables, AChoiceThatIsNotWrittenLeavesNothingBehind) {
    using namespace ApiDialog;
    ASSERT_NO_FATAL_FAILURE(
        Configure({}, GetParam(), {{kTable, 100}, {kTemperatureUnit, 32}, {kDensityUnit, 92}, {kReference, 15}}));
    Screen s = Open(L"ConfigApi");
    s.click(DegreesApi);
    EXPECT_EQ(s.text(Reference), L"60.00000");
    // The first Apply ends with No to the units. The second gets a Yes there and a Cancel at the
    // next question, and must not have written the units in between.
    AnswerMessages({IDNO, IDYES, IDCANCEL});
    EXPECT_THAT(Apply(s), IsEmpty());
    EXPECT_THAT(Apply(s), IsEmpty());

    // Without its unit, 60 degrees would be another temperature.
    transmitter->Misbehave(GetParam() == ModbusRtu
                               ? Misbehaviour{.kind = Misbehaviour::Code, .code = 4, .writes = true, .address = 40041}
                               : Misbehaviour{.kind = Misbehaviour::Code, .code = 7, .command = 53});
    // Both questions are agreed to now, so it is the refused unit that must hold back the table
    // and the reference.
    AnswerMessages({IDYES, IDOK});
    EXPECT_THAT(Apply(s), IsEmpty());
    transmitter->Behave();
    Reopen({});
    // The choice outlives the failure and a visit to another tab as an edit that is still to be
    // written.
    EXPECT_TRUE(IsHot(s, Families));

    // Metric is the family the transmitter holds, so this takes the choice back, and the
    // coefficient is the one change left.
    s.click(Metric);
    s.type(Expansion, L"0.002");
    EXPECT_THAT(Apply(s), ElementsAre("sfp40323_APIThermalExpansionCoeff"));
    TakeMessages();
}

// Table 100 is one with a coefficient. A unit code without a text is shown by its number, so the
// user still sees that the coefficient has a unit.
TEST_P(ApiTables, TheCoefficientIsNeverWithoutItsUnit) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam(), {{kTable, 100}, {kTemperatureUnit, 249}, {kDensityUnit, 92}}));
    EXPECT_EQ(Open(L"ConfigApi").text(ApiDialog::ExpansionUnit), L"Unit 249") << "that no table has";
}

// Goes from metric A (81) to metric B (82), which leaves the units alone. The first Apply fails in
// the silence, and the wait below lasts until the table's value no longer counts as good, so the
// second Apply can't rely on what was read before.
TEST_P(ApiTables, AnApplyAfterASilenceFirstReadsWhatItNeeds) {
    using namespace ApiDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam(), {{kTable, 81}, {kTemperatureUnit, 32}, {kDensityUnit, 92}}));
    Screen s = Open(L"ConfigApi");
    s.click(LetterB);
    transmitter->Misbehave({.kind = Misbehaviour::Silence});
    s.click(ConfigPage::ApplyButton);
    EXPECT_EQ(TakeMessages().size(), 2u) << "the question and the failure";
    const ClientSideItem& table = *Page(L"ConfigApi").GetGroup()->FindItemByControl(TableCode);
    EXPECT_TRUE(Wait([&] { return !table.HasGoodValue(); })) << "the next refresh finds it out";
    transmitter->Behave();
    // Clicked without the wait in ApplyAndSee: the number below must be in the transmitter when
    // the click returns.
    s.click(ConfigPage::ApplyButton);
    EXPECT_THAT(TakeMessages(), ElementsAre(StartsWith(L"Changing configuration")));
    EXPECT_EQ(transmitter->Number(kTable), 82);
}

using ApiTableOverHart = ConfigTest;
// Moves from metric B to relative density B, which changes units, table and reference and so takes
// several commands.
TEST_F(ApiTableOverHart, NothingIsReadTwiceBetweenTwoWrites) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, HartRs485, {{kTable, 82}, {kTemperatureUnit, 32}, {kDensityUnit, 92}}));
    Screen s = Open(L"ConfigApi");
    s.click(ApiDialog::RelativeDensity);
    AnswerMessages({IDYES, IDOK});
    // Forgotten as late as possible, so that reads from opening the page don't count as repeats.
    // The click is bare for the same reason: the wait in Apply could let further reads into the
    // list.
    transmitter->ForgetRequests();
    s.click(ConfigPage::ApplyButton);
    EXPECT_THAT(GetRepeated(), IsEmpty());
    // The letter stays B while the family changes: 82 - 32 = 50.
    EXPECT_EQ(transmitter->Number(kTable), 50);
    TakeMessages();
}

// The status command is answered a second late. One is asked while the question is open; after the
// answer, the Apply must get through with its own commands and no status command among them.
TEST_F(ApiTableOverHart, TheStatusBarWaitsForTheUserAndHeDoesNotForTheBar) {
    constexpr int kVariables = 33, kStatus = 48, kApi = 216, kWriteApi = 217;
    ASSERT_NO_FATAL_FAILURE(Configure({}, HartRs485, {{kTable, 81}, {kTemperatureUnit, 32}, {kDensityUnit, 92}}));
    Screen s = Open(L"ConfigApi");
    s.click(ApiDialog::LetterB);
    constexpr std::chrono::milliseconds kLate(1000);
    transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = kLate, .command = kStatus});
    DuringQuestion([&] {
        const auto isAsked = [&] {
            const auto requests = transmitter->requests();
            return !requests.empty() && requests.back().command == kStatus;
        };
        // The lambda looks at the last request, so the list is emptied first; a status command
        // from before would end the wait too early.
        transmitter->ForgetRequests();
        Session().hartHelper.RequestStatus(app.GetMainFrame().GetSafeHwnd());
        EXPECT_TRUE(Wait(isAsked));
        // Drops the status command that was just asked on purpose. What is left to judge came
        // after the user's answer.
        transmitter->ForgetRequests();
    });
    s.click(ConfigPage::ApplyButton);
    const auto applied = std::chrono::steady_clock::now();
    std::vector<int> asked;
    // A status command inside the Apply would hold it up for 1000 ms and so have begun more than
    // 500 ms before its end; that one is listed and fails the test. One begun in the last 500 ms
    // is passed over, as it held nobody up.
    for (const ReceivedRequest& r : transmitter->requests())
        if (applied - r.begun > kLate / 2 || r.command != kStatus) asked.push_back(r.command);
    EXPECT_THAT(asked, testing::Contains(kWriteApi));
    EXPECT_THAT(asked, testing::Each(testing::AnyOf(kVariables, kApi, kWriteApi)));
}

// From API A in Fahrenheit to metric A. The Apply breaks off after the units, and the next one
// finds them right already; it must still write the reference along with the table.
TEST_P(ApiTables, TheReferenceOutlastsAnApplyThatChangedOnlyTheUnits) {
    using namespace ApiDialog;
    ASSERT_NO_FATAL_FAILURE(
        Configure({}, GetParam(), {{kTable, 17}, {kTemperatureUnit, 33}, {kDensityUnit, 104}, {kReference, 60}}));
    Screen s = Open(L"ConfigApi");
    s.click(Metric);
    // Both units go out in one write over Modbus and in two over HART, so this lets exactly them
    // through and keeps the table and the reference back.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .after = GetParam() == ModbusRtu ? 1 : 2, .writes = true});
    AnswerMessages({IDYES, IDOK});
    // OK applies as well. The window stays open because the write failed, otherwise Reopen below
    // would throw.
    s.click(IDOK);
    EXPECT_THAT(Held(), ElementsAre(17, 32, 92, 60));
    transmitter->Behave();
    Apply(Reopen({}));
    // Had the reference been tied to a change of unit, 60 would remain here and now mean 60
    // degrees Celsius.
    EXPECT_THAT(Held(), ElementsAre(81, 32, 92, testing::DoubleNear(15.555556, 1e-5)));
    TakeMessages();
}

// Metric C becomes API C, so the unit goes from 32 to 33 in the same Apply as the typed
// coefficient. The number was typed for the new unit and must arrive as it is.
TEST_P(ApiTables, ATypedCoefficientOutlastsTheUnitThatGoesBeforeIt) {
    using namespace ApiDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam(), {{kTable, 100}, {kTemperatureUnit, 32}, {kDensityUnit, 92}}));
    Screen s = Open(L"ConfigApi");
    s.click(DegreesApi);
    s.type(Expansion, L"0.5");
    AnswerMessages({IDYES, IDOK});
    Apply(s);
    EXPECT_EQ(transmitter->Number(kTemperatureUnit), 33);
    // A conversion along with the unit would have made 0.5 / 1.8 = 0.278 of it.
    EXPECT_EQ(transmitter->Number("sfp40323_APIThermalExpansionCoeff"), 0.5);
    EXPECT_FALSE(IsYellow(L"ConfigApi"));
    TakeMessages();
}

// A coefficient per degree Celsius is 1.8 times the one per degree Fahrenheit: 0.00081 / 1.8 =
// 0.00045. Nobody types it here, so the program must see to it that it fits the new unit.
TEST_P(ApiTables, TheCoefficientFollowsTheUnitThatItIsPer) {
    using namespace ApiDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam()));
    // The result must be the same in both modes of the simulated transmitter; the program can't
    // take for granted that the register changes with its unit, nor that it doesn't.
    for (const char* units : {"units keep", "units convert"}) {
        transmitter->Tell(units);
        // Puts the start values back for the second round, in which the tab is opened with them
        // again.
        Screen s = Reopen({{kTable, 100}, {kTemperatureUnit, 32}, {kDensityUnit, 92}, {kExpansion, 0.00081}});
        s.click(DegreesApi);
        AnswerMessages({IDYES, IDOK});
        Apply(s);
        EXPECT_EQ(transmitter->Number(kTemperatureUnit), 33);
        EXPECT_NEAR(transmitter->Number(kExpansion), 0.00045, 1e-9) << units;
        TakeMessages();

        // The way back, with the answers to writes lost. The unit has changed but the program
        // doesn't know it, so the second Apply must find out which unit the coefficient is in.
        // Converting twice would give 0.00081 * 1.8 = 0.001458.
        s.click(Metric);
        transmitter->Misbehave({.kind = Misbehaviour::Silence, .writes = true});
        AnswerMessages({IDYES, IDOK});
        Apply(s);
        EXPECT_EQ(transmitter->Number(kTemperatureUnit), 32) << "though its answer was lost";
        transmitter->Behave();
        Apply(s);
        EXPECT_FALSE(IsYellow(L"ConfigApi"));
        EXPECT_NEAR(transmitter->Number(kExpansion), 0.00081, 1e-9) << units;
        TakeMessages();
    }
}

// The 20 is typed while the page shows Celsius. The unit then changes behind its back, and 20
// degrees Fahrenheit would be another temperature.
TEST_P(ApiTables, NoTemperatureIsWrittenInAUnitThatSomebodyElseHasJustSet) {
    using namespace ApiDialog;
    ASSERT_NO_FATAL_FAILURE(
        Configure({}, GetParam(), {{kTable, 81}, {kTemperatureUnit, 32}, {kDensityUnit, 92}, {kReference, 15}}));
    Screen s = Open(L"ConfigApi");
    s.type(Reference, L"20");
    transmitter->Set(kTemperatureUnit, 33);
    AnswerMessages({IDOK, IDYES});
    Apply(s);
    // The unit is back at 32 and the reference is the typed 20, so the Apply has set the unit
    // again before the temperature.
    EXPECT_THAT(Held(), ElementsAre(81, 32, 92, 20));
    EXPECT_EQ(TakeMessages().size(), 2u);
    if (GetParam() == HartRs485) return;  // its command says the unit

    // This time the unit changes around the write of the reference itself, too late for a check
    // beforehand. What remains is to tell the user.
    transmitter->Tell(std::string("meanwhile ") + kTemperatureUnit + " 33 " + kReference);
    s.type(Reference, L"25");
    Apply(s);
    EXPECT_THAT(TakeMessages(), ElementsAre(_, HasSubstr(L"while your change was written")))
        << "it is 25 degrees Fahrenheit now";
}

// The option is asserted first, so that the missing tab is due to the line and not to a
// transmitter without API. FindPage is used because Page would throw.
TEST_F(ConfigTest, NoApiTabWhereHartHasNoCommandForIt) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Fjorda, .revision = 20}, HartRs485));
    ASSERT_TRUE(app.GetTransmitter()->Has(Option::API));
    EXPECT_FALSE(Window().FindPage(L"ConfigApi"));
}

// The metric table wants Celsius, whatever unit the transmitter is set to. All three values are 20
// degrees: 527.67 - 459.67 = 68 degrees Fahrenheit, and 293.15 - 273.15 = 20.
TEST_P(ApiTables, TheReferenceIsShownAndTypedInTheTablesUnit) {
    using namespace ApiDialog;
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam(), {{kTable, 81}, {kDensityUnit, 92}}));
    for (const auto& [unit, value] : {std::pair{34, 527.67}, {35, 293.15}, {33, 68.0}}) {
        Screen s = Reopen({{kTemperatureUnit, unit}, {kReference, value}});
        EXPECT_NEAR(std::stod(s.text(Reference)), 20, 1e-4) << unit;
        EXPECT_THAT(s.text(ReferenceUnit), HasSubstr(L"C"));
    }
    Screen s = Open(L"ConfigApi");
    // The loop has left the unit at 33. The coefficient as read is therefore per degree
    // Fahrenheit, and its label changes once something is typed.
    s.click(LetterC);
    EXPECT_THAT(s.text(ExpansionUnit), HasSubstr(L"F"));
    s.type(Expansion, L"0.001");
    EXPECT_THAT(s.text(ExpansionUnit), HasSubstr(L"C")) << "it would be written after the table's unit";
    s.click(LetterA);
    // An entry that is no number stops the whole Apply, including the change of units that was
    // agreed to.
    s.type(Reference, L"x");
    AnswerMessages({IDYES, IDOK});
    EXPECT_THAT(Apply(s), IsEmpty());
    TakeMessages();
    s.type(Reference, L"18");
    AnswerMessages({IDYES, IDOK});
    Apply(s);
    // The density unit is at 92 already, so the question speaks of the temperature unit alone.
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"current temperature unit"), _));
    EXPECT_THAT(Held(), ElementsAre(81, 32, 92, 18));

    // 7 is none of the twelve codes. The page then checks the two unknown buttons instead of
    // leaving a letter that isn't true.
    Reopen({{kTable, 7}});
    EXPECT_TRUE(s.w.Item<CButton>(UnknownLetter)->GetCheck() && s.w.Item<CButton>(UnknownFamily)->GetCheck());
    // A family without a known letter makes no code, so there is nothing that could be written.
    s.click(Metric);
    EXPECT_THAT(Apply(s), IsEmpty());
    EXPECT_THAT(TakeMessages(), ElementsAre(StartsWith(L"Only ")));
}

// ---- Enhanced density

namespace {
// kIndex says which curve the CurveN registers show, the other two say which row and column. A
// name without brackets reaches the element that is selected at the moment, one with brackets
// reaches it directly.
constexpr const char *kIndex = "wnc40527_CurveConfigurationIndex", *kMode = "wnc40524_EnhancedDensityMode",
                     *kLock = "b00085_EnableLockedEDCurves", *kUnit = "wnc40570_CurveNConcUnitsCode",
                     *kName = "str40557_CurveNName_Str12", *kDensity = "sfp40533_CurveN5x5DensityAtTempXConcY",
                     *kRowIndex = "wnc40528_CurveNTemperatureIndex",
                     *kColumnIndex = "wnc40529_CurveNConcentrationIndex";
constexpr const wchar_t *kSetup = L"ConfigEDTab1", *kCurveTable = L"ConfigEDTab2";

// Names one element of an indexed register, counted from 0: At(kDensity, {4, 0, 0}) ends in
// "[4,0,0]", which is the fifth curve, first temperature, first concentration. Needs at least one
// index.
std::string At(const char* name, std::initializer_list<int> indexes) {
    std::string list;
    for (const int index : indexes) list += (list.empty() ? "[" : ",") + std::to_string(index);
    return name + list + "]";
}

// Matches a request whose data holds both bytes, in whatever order. A float that begins with 7F A0
// is not a number, and that is what an empty cell is written as.
const auto kUnusedCell = testing::Field(&ReceivedRequest::data, testing::IsSupersetOf({0x7F, 0xA0}));

// The fixture for the two curve tabs. Its tests use two kinds of transmitter, whose tables have
// six temperatures each but five or six concentrations.
struct Curves : ConfigTest {
    // The core's type goes in after the caller's presets. Callers wrap this in
    // ASSERT_NO_FATAL_FAILURE, as a failure in here would not end the test by itself.
    void ConfigureStandard(Presets presets = {}) {
        presets.push_back({"w31202_CoreProcessorDeviceType", DeviceType::Cobalt});
        Configure({.revision = 44}, ModbusRtu, presets);
    }
    void ConfigureNickel(Presets presets = {}) {
        Configure({.type = DeviceType::Nickel, .revision = 30}, ModbusRtu, presets);
    }
    Screen Reopen(const wchar_t* tab, Presets values) {
        Open(L"ConfigFlow");
        for (const auto& [name, value] : values) transmitter->Set(name, value);
        return Open(tab);
    }
    // The index counts from 0 and the name from 1, as the lists do: index 0 is "Fluid 1".
    void NameFluids() {
        for (int i = 0; i < 6; ++i) transmitter->Set(At(kName, {i}), "Fluid " + std::to_string(i + 1));
    }
    // A name read too early or from the wrong curve would stand beside another's number, such as
    // "2 Fluid 1". Resets the pauses that some callers have turned on.
    static void ExpectFluids(Screen setup) {
        SetPauseScale(0);
        const auto& names = *setup.w.Item<CComboBox>(CurveSetupDialog::ActiveCurve);
        for (int i = 0; i < 6; ++i) EXPECT_EQ(names.GetText(i), Format(L"%d Fluid %d", i + 1, i + 1));
    }
    /// Presses the button, and answers what the program says in the end.
    CString Copy(int button, const CString& path) {
        // Comes before the click, because the click itself asks for the file.
        ExpectFile(path);
        Open(kSetup).click(button);
        std::vector<CString> said = TakeMessages();
        // The question before a load is dropped when one more message follows. After a No it is
        // the single message, and is then the answer.
        if (said.size() == 2 && said[0].starts_with(L"The file overwrites the curve")) said.erase(said.begin());
        return said.size() == 1 ? said[0] : L"not one message";
    }
    Scratch scratch;
};
}  // namespace

// To read a name, the program selects its curve and then reads. This transmitter goes on showing
// the former curve for a while, so reading at once would give the name of the curve before.
TEST_F(Curves, AnEarlyTransmitterShowsACurveLateAndItsNameStaysBesideItsNumber) {
    ASSERT_NO_FATAL_FAILURE(
        Configure({.revision = 33}, ModbusRtu, {{"w31202_CoreProcessorDeviceType", DeviceType::Cobalt}}));
    NameFluids();
    transmitter->Tell("curves 60");
    // Set after Configure, which turns the pauses off. With none at all the program would read too
    // early; at full length the test would take long.
    SetPauseScale(0.2);
    ExpectFluids(Open(kSetup));
}

TEST_F(Curves, ATransmitterThatIsBusyAfterEachWriteTellsAllNames) {
    ASSERT_NO_FATAL_FAILURE(ConfigureStandard({{kIndex, 2}}));
    NameFluids();
    transmitter->Tell("storing 0.1");
    SetPauseScale(0.2);
    ExpectFluids(Open(kSetup));
    // Reading the names moves the index through the curves; it must end where it was.
    EXPECT_EQ(transmitter->Number(kIndex), 2);
}

// The screen of process variables reads the names in the same way. The active curve (2, shown as
// 3) and the selected one (4) differ, so mixing them up would show.
TEST_F(Curves, TheScreenOfTheirVariablesPutsTheSelectionBackThoughEachWriteKeepsTheTransmitterBusy) {
    ASSERT_NO_FATAL_FAILURE(ConfigureStandard({{kIndex, 4}, {"wnc40523_ActiveCalculationCurve", 2}}));
    NameFluids();
    transmitter->Tell("storing 0.1");
    SetPauseScale(0.2);
    Choose(ID_ED_PROCESS_VARIABLES);
    EXPECT_TRUE(Wait([&] { return See().text(EdProcessVarsDialog::ActiveCurve) == L"3. Fluid 3"; }));
    EXPECT_EQ(transmitter->Number(kIndex), 4);
    // ExpectFluids does this in the tests above; here nobody else would.
    SetPauseScale(0);
}

// The message makes the pages adapt to the options. SendMessage returns when that is done, so a
// list that was emptied and not filled again is seen at once.
TEST_F(Curves, TheirNamesOutlastNewOptions) {
    ASSERT_NO_FATAL_FAILURE(ConfigureStandard());
    NameFluids();
    const Screen s = Open(kSetup);
    SendMessage(s.w.GetSafeHwnd(), WM_SYNC_CONFIG_PAGES);
    ExpectFluids(s);
}

// Each case sets mode, unit and lock, and lists which of seven controls are then enabled and how
// many variables the list has.
TEST_F(Curves, ControlsFollowTheDerivedVariableAndTheLock) {
    using namespace CurveSetupDialog;
    const struct {
        int mode, unit, lock;
        std::vector<int> enabled;
        int variables;
    } kCases[] = {
        {1, 253, 0, {Name, Derived, Load}, 4},
        {2, 57, 0, {Name, Derived, Load, WaterDensity, ConcentrationUnits}, 6},
        {3, 253, 0, {Name, Derived, Load, ConcentrationUnits, SpecialUnit}, 8},
        {8, 255, 0, {Name, Derived, Load, WaterDensity, ConcentrationUnits, SpecialUnit}, 7},
        {4, 253, 1, {}, 10},
    };
    ASSERT_NO_FATAL_FAILURE(ConfigureStandard());
    for (const auto& c : kCases) {
        Screen s = Reopen(kSetup, {{kMode, c.mode}, {kUnit, c.unit}, {kLock, c.lock}});
        std::vector<int> enabled;
        // The order must be that of the lists above, as the vectors are compared element by
        // element. Slope is in none of them, since it takes a click on Advanced first.
        for (const int id : {Name, Derived, Load, WaterDensity, ConcentrationUnits, SpecialUnit, Slope})
            if (s.enabled(id)) enabled.push_back(id);
        EXPECT_EQ(enabled, c.enabled) << c.mode;
        // The lock of the last case disables editing but not the choice of a curve.
        EXPECT_TRUE(s.enabled(ActiveCurve) && s.enabled(SelectedCurve));
        EXPECT_EQ(s.w.Item<CListBox>(Variables)->GetCount(), c.variables) << c.mode;

        using namespace CurveTableDialog;
        Screen table = Open(kCurveTable);
        // The sixth reference density belongs to modes above 2, the accuracy's density unit to
        // mode 1. A locked table can't be edited, yet still shows its values.
        EXPECT_EQ(table.shown(kReferenceDensities[5]), c.mode > 2) << c.mode;
        EXPECT_EQ(table.shown(AccuracyDensityUnit), c.mode == 1);
        EXPECT_EQ(table.enabled(kDensities[0][0]), !c.lock);
        EXPECT_NE(table.text(kDensities[0][0]), L"");
    }
}

// The table has to become stale in a silence like other values, and recover by itself.
TEST_F(Curves, InASilenceTheirTableIsAsGreyAsTheRest) {
    ASSERT_NO_FATAL_FAILURE(ConfigureStandard());
    Screen s = Open(kCurveTable);
    const auto isGrey = [&] { return IsStale(*s.w.GetDlgItem(CurveTableDialog::kDensities[0][0])); };
    ASSERT_TRUE(Wait([&] { return !isGrey(); }));
    transmitter->Misbehave({Misbehaviour::Silence});
    EXPECT_TRUE(Wait(isGrey));
    transmitter->Behave();
    // Each look moves the clock on by 500, so that whatever waits for time to pass gets its turn.
    EXPECT_TRUE(Wait([&] { return AdvanceClock(500), !isGrey(); }));
}

// Follows edits through changes of the curve: made by the user with a No, with a Yes, with a
// Cancel at the Apply, and finally by somebody else. In none of them may an edit for one curve
// reach another.
TEST_F(Curves, EditsStayWithTheCurveThatTheyWereMadeFor) {
    using namespace CurveSetupDialog;
    ASSERT_NO_FATAL_FAILURE(ConfigureStandard({{kIndex, 1}}));
    transmitter->Set(At(kName, {4}), "Syrup");
    Screen s = Open(kSetup);
    s.click(Advanced);
    s.type(Name, L"Juice");
    s.type(Slope, L"1.5");
    s.type(Offset, L"0.25");
    // The brackets prove the place: all three went to curve 1, whose name is listed as number 2.
    EXPECT_THAT(Apply(s), ElementsAre("sfp40551_CurveNSlopeTrim[1]", "sfp40553_CurveNOffsetTrim[1]", At(kName, {1})));
    EXPECT_EQ(transmitter->Number("sfp40551_CurveNSlopeTrim[1]"), 1.5);
    EXPECT_EQ(s.text(SelectedCurve), L"2 Juice");
    TakeMessages();

    // Edits on both tabs, as the question about another curve has to speak for both.
    Open(kCurveTable).type(CurveTableDialog::kDensities[0][0], L"7");
    Open(kSetup).type(Name, L"Cider");
    AnswerMessages({IDNO});
    s.pick(SelectedCurve, L"5 Syrup");
    // After the No the list jumps back to the former curve, and the edit is still there.
    EXPECT_TRUE(IsHot(s, Name) && !IsHot(s, SelectedCurve));
    EXPECT_EQ(s.text(SelectedCurve), L"2 Juice");
    // Agreed to this time. The edits on both tabs are dropped, although the new curve itself is
    // written by the next Apply.
    s.pick(SelectedCurve, L"5 Syrup");
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"changes to \"2 Juice\""), _));
    EXPECT_FALSE(IsYellow(kCurveTable));
    Reopen(kSetup, {});
    EXPECT_FALSE(s.enabled(Save) || s.enabled(Name)) << "they show the former curve";
    AnswerMessages({IDCANCEL});
    Apply(s);
    EXPECT_TRUE(IsHot(s, SelectedCurve));
    // The index is not among the changes that a snapshot shows, so the list is empty even though
    // this Apply selects curve 4. That is why the register is checked by itself.
    EXPECT_THAT(Apply(s), IsEmpty());
    EXPECT_EQ(transmitter->Number(kIndex), 4);
    EXPECT_EQ(s.text(Name), L"Syrup");
    // The 7 typed for curve 1 must not turn up in curve 4.
    EXPECT_THAT(Apply(Open(kCurveTable)), IsEmpty());
    TakeMessages();

    Screen table = Open(kCurveTable);
    table.type(CurveTableDialog::kDensities[0][0], L"7");
    transmitter->Set(kIndex, 1);  // by somebody else
    // The cell was typed for curve 4 and the transmitter is at 1 by now, so the edit is not
    // written and the tab shows the curve that is really selected.
    EXPECT_THAT(Apply(table), IsEmpty());
    EXPECT_EQ(table.text(CurveTableDialog::SelectedCurve), L"2 Juice");
    TakeMessages();
}

// Somebody selects another curve at the worst moments: while a question is open, just before a
// file is loaded or saved, and during the write of a name.
TEST_F(Curves, NeitherCellsNorAFileGoToACurveThatWasSelectedMeanwhile) {
    using namespace CurveTableDialog;
    ASSERT_NO_FATAL_FAILURE(ConfigureNickel({{kIndex, 1}}));
    transmitter->Set(At(kDensity, {4, 0, 0}), 1.2345678);
    Screen table = Open(kCurveTable);
    table.type(kDensities[0][0], L"7");
    // Brings up the question, which cells alone would not. It also shows what may go on: the fit
    // order isn't bound to a curve and is written, the cell is not.
    table.type(FitOrder, L"2");
    DuringQuestion([&] {
        transmitter->Set(kIndex, 4);
        // Waits until the page has read the other curve. So the Apply must remember which curve
        // the 7 was typed for, and not go by what the page shows now.
        EXPECT_TRUE(Wait([&] { return table.text(kDensities[0][0]) == L"1.23457"; }));
    });
    EXPECT_THAT(Apply(table), ElementsAre("wnc40564_MaxCurveFitOrder"));
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"another curve")));

    Copy(CurveSetupDialog::Save, scratch.Path("a.edf"));
    const Snapshot before = transmitter->snapshot();
    Screen setup = Open(kSetup);
    for (const auto& [button, file] : {std::pair{CurveSetupDialog::Load, "a.edf"}, {CurveSetupDialog::Save, "b.edf"}}) {
        ExpectFile(scratch.Path(file));
        // The index changes right before the click, so the page still shows the former curve. 2
        // and 3 each differ from the value before, which was 4 and then 2.
        transmitter->Set(kIndex, button == CurveSetupDialog::Load ? 2 : 3);
        setup.click(button);
        EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"another curve")));
    }
    EXPECT_THAT(transmitter->ChangesSince(before), IsEmpty());
    EXPECT_FALSE(scratch.Has("b.edf"));

    setup.type(CurveSetupDialog::Name, L"Cider");
    // The index moves around the write of the name, after the checks, so the user can only be told
    // that it may have hit the other entry.
    transmitter->Tell(std::string("meanwhile ") + kIndex + " 4 " + kName);
    Apply(setup);
    EXPECT_THAT(TakeMessages(), ElementsAre(_, HasSubstr(L"the other entry")));
}

// A copy takes many writes, as cells are reached through their index registers even for reading.
// Another thread selects a different curve in the middle of it.
TEST_F(Curves, NoCopyGoesOnWithACurveThatSomebodyElseSelects) {
    using namespace CurveSetupDialog;
    ASSERT_NO_FATAL_FAILURE(ConfigureNickel({{kIndex, 1}}));
    const auto copyDuring = [&](int button, int curve) {
        // Emptied first, so that the 20 writes counted by the thread are the copy's own. The copy
        // must make that many, or the thread would not end, and the jthread is joined when this
        // lambda returns.
        transmitter->ForgetRequests();
        std::jthread other([&] {
            while (transmitter->writes().size() < 20) std::this_thread::yield();
            transmitter->Set(kIndex, curve);
        });
        return Copy(button, scratch.Path("a.edf"));
    };
    EXPECT_THAT(copyDuring(Save, 4), StartsWith(L"One or more"));
    // A file mixed from two curves must not stay behind.
    EXPECT_FALSE(scratch.Has("a.edf"));

    Reopen(kSetup, {{kIndex, 1}});
    EXPECT_THAT(Copy(Save, scratch.Path("a.edf")), HasSubstr(L"successfully"));
    Reopen(kSetup, {{kIndex, 2}});
    const Snapshot before = transmitter->snapshot();
    EXPECT_THAT(copyDuring(Load, 4), HasSubstr(L"Writing stopped"));
    const std::vector<std::string> changes = NamesOf(transmitter->ChangesSince(before));
    // The program notices the change by its next check, so at most one value may have landed in
    // curve 4.
    EXPECT_LE(std::ranges::count_if(changes, [](auto& name) { return name.find("[4") != name.npos; }), 1)
        << "only what was on its way";
}

// While the user edits one field, somebody else changes a name and a value. Apply must bring both
// to the screen.
TEST_F(Curves, EveryApplyReadsNamesAndValuesAnewAtOnce) {
    using namespace CurveSetupDialog;
    ASSERT_NO_FATAL_FAILURE(ConfigureNickel({{kIndex, 1}}));
    Screen s = Open(kSetup);
    s.type(Reference, L"31");
    transmitter->Set(At(kName, {4}), "Must");
    transmitter->Set("sfp40547_CurveNSGWaterRefTemp[1]", 7);
    // A bare click without the wait in ApplyAndSee, which would hide values that come in late.
    s.click(ConfigPage::ApplyButton);
    EXPECT_FALSE(Page(kSetup).IsAwaitingValues());
    EXPECT_EQ(s.text(WaterTemperature), L"7.00000");
    for (const int box : {SelectedCurve, ActiveCurve})
        EXPECT_GE(s.w.Item<QorCodeCombo>(box)->FindStringExact(L"5 Must"), 0);
    TakeMessages();
}

// A number means nothing without its unit. When the unit changes after an edit, the edit is
// dropped and the user told, instead of writing 7 in a unit he didn't mean.
TEST_F(Curves, ValuesKeepTheUnitTheyWereReadOrTypedIn) {
    ASSERT_NO_FATAL_FAILURE(ConfigureNickel({{kIndex, 1}, {kDensityUnit, 91}, {kTemperatureUnit, 32}}));
    Screen table = Open(kCurveTable);
    transmitter->Set(At(kDensity, {1, 0, 0}), 1234);
    transmitter->Set(kDensityUnit, 92);
    const int cell = CurveTableDialog::kDensities[0][0];
    // The value and its unit were both changed from outside, so the 7 below is typed under unit
    // 92.
    EXPECT_TRUE(Wait([&] { return table.text(cell) == L"1234.00000"; }));
    table.type(cell, L"7");
    Open(kSetup);
    Open(kCurveTable);
    EXPECT_TRUE(IsHot(table, cell) && table.text(cell) == L"7") << "a look at the other tab";
    transmitter->Set(kDensityUnit, 91);
    EXPECT_THAT(Apply(table), IsEmpty()) << "the page has seen the former unit last";
    EXPECT_TRUE(Wait([&] { return !IsHot(table, cell); }));
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"dropped")));

    Screen s = Open(kSetup);
    s.type(CurveSetupDialog::Reference, L"31");
    // The same for the temperature, noticed when the tab is opened again and not at an Apply.
    Reopen(kSetup, {{kTemperatureUnit, 33}});
    EXPECT_FALSE(IsHot(s, CurveSetupDialog::Reference));
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"dropped")));
}

// The mode is written, but reading it back meets a busy transmitter. The write counts as done: the
// user is told about the 60 seconds and the tab isn't marked.
TEST_F(Curves, BeingBusyAfterANewDerivedVariableIsNoFailure) {
    using namespace CurveSetupDialog;
    ASSERT_NO_FATAL_FAILURE(ConfigureNickel({{kMode, 4}}));
    Screen s = Open(kSetup);
    PickCode(s, Derived, 6);
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = 3, .address = 40524});
    EXPECT_THAT(Apply(s), ElementsAre(kMode));
    EXPECT_THAT(TakeMessages().at(0), HasSubstr(L"60 seconds"));
    EXPECT_FALSE(IsYellow(kSetup));
}

// Opening the tab selects the curves one after another for their names and then puts the index
// back. The seventh write is the one that fails here, first once and later for good.
TEST_F(Curves, AnIndexThatIsNotPutBackIsToldAndTakesNoEditAlong) {
    using namespace CurveSetupDialog;
    constexpr int kNames = 6;  // each is read after a write of the index
    ASSERT_NO_FATAL_FAILURE(ConfigureNickel({{kIndex, 1}}));
    Open(kSetup).type(Reference, L"31");
    // Busy a single time, so a second try succeeds and the edit still belongs to the selected
    // curve.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .times = 1, .after = kNames, .writes = true});
    Screen s = Reopen(kSetup, {});
    EXPECT_THAT(Apply(s), ElementsAre("sfp40545_CurveNRefTemp[1]"));
    TakeMessages();
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = 3, .address = 40545});
    Reopen(kSetup, {});
    transmitter->Behave();
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"read error"))) << "but the index is back";

    s.type(Reference, L"32");
    // Without .times the failure lasts. The index stays at another curve, so the edit must not be
    // written, and the message has to say so.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .after = kNames, .writes = true});
    Reopen(kSetup, {});
    transmitter->Behave();
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"former curve")));
    EXPECT_THAT(Apply(s), IsEmpty());
    EXPECT_THAT(TakeMessages(), ElementsAre(_, HasSubstr(L"another curve")));
    EXPECT_FALSE(IsYellow(kSetup));
}

// While the process variables are open, the setup tab can't be edited. An unsaved edit therefore
// leads to a question before they open: No keeps the edit and the view closed, Yes opens it.
TEST_F(Curves, TheOpenVariablesLockTheCurve) {
    using namespace CurveSetupDialog;
    ASSERT_NO_FATAL_FAILURE(ConfigureStandard());
    Screen s = Open(kSetup);
    s.type(Name, L"Wort");
    AnswerMessages({IDNO, IDYES});
    Choose(ID_ED_PROCESS_VARIABLES);
    EXPECT_TRUE(IsHot(s, Name) && !app.enhancedDensityViewOpen);
    Choose(ID_ED_PROCESS_VARIABLES);
    EXPECT_EQ(TakeMessages().size(), 2u);
    EXPECT_TRUE(s.shown(ViewNote));
    EXPECT_FALSE(s.enabled(Name) || s.enabled(SelectedCurve) || s.enabled(Load));
    transmitter->Set(kName, "Must");
    CloseViewsOfTemplate(*FindTemplateByViewName(L"EDProcessVars"));
    RunPending();
    EXPECT_TRUE(!s.shown(ViewNote) && s.enabled(Name));
    // The unlocked page shows what the transmitter holds by now, and not the edit "Wort".
    EXPECT_EQ(s.text(Name), L"Must");
}

// This core needs the active curve (40523) and the index (40527) written again after a change to a
// curve. A declined Apply must leave out these two as well.
TEST_F(Curves, TheEarlierCoreIsToldBothNumbersAgainButNotAfterADecline) {
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Cobalt, .revision = 25}, ModbusRtu,
                                      {{"w31202_CoreProcessorDeviceType", DeviceType::Cobalt}}));
    Screen s = Open(kSetup);
    s.type(CurveSetupDialog::Reference, L"21");
    transmitter->ForgetRequests();
    AnswerMessages({IDCANCEL});
    Apply(s);
    EXPECT_THAT(transmitter->writes(), IsEmpty());
    Apply(s);
    std::vector<int> written;
    for (const ReceivedRequest& write : transmitter->writes()) written.push_back(write.first);
    // Cuts off the writes that follow, such as those for reading the names. Were there fewer than
    // three, zeros would fill up the list and the match would fail.
    written.resize(3);
    EXPECT_THAT(written, ElementsAre(40545, 40523, 40527));
    TakeMessages();
}

// The reset takes effect by its button, without Apply. A refusal is certain to have done nothing,
// but after a lost answer the message must leave both open.
TEST_F(Curves, ResettingAllIsOneWriteAndItsRefusalIsTold) {
    ASSERT_NO_FATAL_FAILURE(ConfigureNickel());
    Screen s = Open(kSetup);
    transmitter->RefuseWrites();
    s.click(CurveSetupDialog::ResetAll);
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"Configuration - ED")));
    transmitter->RefuseWrites(false);
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .writes = true});
    s.click(CurveSetupDialog::ResetAll);
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"may have carried it out")));
    transmitter->Behave();
    s.click(CurveSetupDialog::ResetAll);
    EXPECT_EQ(transmitter->Number("b00249_ResetAllEDCurveInformation"), 1);
}

// Every cell gets its own control's number as its value, so two cells that were swapped, or read
// with the wrong row or column, show at once.
TEST_F(Curves, EveryCellHasItsOwnPlace) {
    using namespace CurveTableDialog;
    std::map<int, std::string> places;
    for (int i = 0; i < 6; ++i) {
        places[kTemperatures[i]] = At("sfp40531_CurveN5x5TemperatureXValue", {2, i});
        places[kConcentrations[i]] = At("sfp40537_CurveN5x5ConcYValue", {2, i});
        places[kReferenceConcentrations[i]] = At("sfp40543_CurveN5x1ConcYValue", {2, i});
        places[kReferenceDensities[i]] = At("sfp40539_CurveN5x1DensityAtConcY", {2, i});
        places[kSpecialDensities[i]] = At("sfp42783_CurveNSpecialDensityAtConcY", {2, i});
        for (int column = 0; column < 6; ++column) places[kDensities[i][column]] = At(kDensity, {2, i, column});
    }
    // The row and column start at values other than 0, so that the checks at the end prove they
    // were put back and not just cleared.
    ASSERT_NO_FATAL_FAILURE(ConfigureNickel({{kIndex, 2}, {kRowIndex, 3}, {kColumnIndex, 1}}));
    for (const auto& [cell, place] : places) transmitter->Set(place, cell);
    // Special densities can be edited only when the curve has them turned on.
    EXPECT_FALSE(Reopen(kCurveTable, {{"w42788_CurveNEnableSpecialDensityCurve", 0}}).enabled(kSpecialDensities[0]));
    Screen s = Reopen(kCurveTable, {{"w42788_CurveNEnableSpecialDensityCurve", 1}});
    for (const auto& [cell, place] : places) {
        EXPECT_EQ(s.text(cell), std::to_wstring(cell) + L".00000") << place;
        s.type(cell, std::to_wstring(-cell));
    }
    // Five lists of 6 and a table of 6 by 6: 30 + 36 = 66. A negated number differs from the old
    // one in each case, so each cell counts as a change.
    EXPECT_EQ(Apply(s).size(), 66u);
    for (const auto& [cell, place] : places) EXPECT_EQ(transmitter->Number(place), -cell) << place;
    EXPECT_THAT(TakeMessages(), IsEmpty()) << "cells alone are written without a question";
    EXPECT_FALSE(IsYellow(kCurveTable));
    EXPECT_EQ(transmitter->Number(kRowIndex), 3);
    EXPECT_EQ(transmitter->Number(kColumnIndex), 1);
}

// Takes one cell through the ways in which a write can fail, with a temperature beside it that can
// be written. The cell may lose its mark only when it was written and read back.
TEST_F(Curves, ACellThatIsNotWrittenStaysHot) {
    using namespace CurveTableDialog;
    ASSERT_NO_FATAL_FAILURE(ConfigureStandard());
    Screen s = Open(kCurveTable);
    const int cell = kDensities[4][3];
    s.type(kTemperatures[0], L"5");
    // An entry that can't be read holds back the valid temperature too.
    s.type(cell, L"1.2x");
    EXPECT_THAT(Apply(s), IsEmpty());
    EXPECT_EQ(TakeMessages().size(), 1u);

    // A blank is a valid entry and means that the cell is unused. The fit order is there to bring
    // up the question that is then cancelled.
    s.type(cell, L" ");
    s.type(FitOrder, L"2");
    AnswerMessages({IDCANCEL});
    EXPECT_THAT(Apply(s), IsEmpty());
    TakeMessages();

    // The column can't be selected, so the density is out of reach. The temperature needs the row
    // alone and the fit order no index, so both get through.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 3, .writes = true, .address = 40529});
    EXPECT_THAT(Apply(s), ElementsAre("sfp40531_CurveN5x5TemperatureXValue[0,0]", "wnc40564_MaxCurveFitOrder"));
    EXPECT_THAT(TakeMessages(), ElementsAre(_, StartsWith(L"Transmitter rejected value: ")));
    EXPECT_TRUE(IsHot(s, cell) && !IsHot(s, kTemperatures[0]));

    // Now the write works and reading the densities back fails.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = 3, .address = 40533});
    Apply(s);
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_TRUE(IsHot(s, cell)) << "it wasn't read back";

    transmitter->Behave();
    transmitter->ForgetRequests();
    // OK writes the cell and closes the window, so it has to be opened again to see what was
    // stored.
    s.click(IDOK);
    EXPECT_THAT(transmitter->writes(), testing::Contains(kUnusedCell));
    Choose(ID_CONFIGURATION);
    EXPECT_EQ(Open(kCurveTable).text(cell), L"");

    // With no row selected, the densities would come from whichever row is still set and are left
    // empty. Concentrations need just the column and are shown.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 3, .writes = true, .address = 40528});
    Screen unread = Reopen(kCurveTable, {});
    EXPECT_EQ(unread.text(kDensities[1][1]), L"") << "it would be another row's";
    EXPECT_NE(unread.text(kConcentrations[1]), L"");
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"read error"))) << "an empty cell looks like an unused one";

    transmitter->Unplug();
    ASSERT_TRUE(Wait([&] { return unread.text(SelectedCurve).empty(); }));
    EXPECT_EQ(Reopen(kCurveTable, {}).text(kConcentrations[1]), L"") << "it may be another curve's";
    TakeMessages();
}

// Saves curve 1, loads it into curve 3 and saves that again; both files must be the same byte for
// byte.
TEST_F(Curves, AFileCarriesACurveToAnother) {
    using namespace CurveSetupDialog;
    ASSERT_NO_FATAL_FAILURE(ConfigureStandard({{kIndex, 1}}));
    transmitter->Set(kName, "Brine\x96");                   // a dash
    // Has more digits than the five decimals of the other values, and must still come back equal
    // below.
    transmitter->Set(At(kDensity, {1, 0, 0}), 0.03612729);  // water, in lb/in3
    transmitter->Set(At(kDensity, {1, 0, 1}), NAN);
    // Each cell holds its own count along the rows of five: 22 lies in row 22 / 5 = 4, column 22 %
    // 5 = 2, where it is looked for after the load.
    for (int cell = 2; cell < 30; ++cell) transmitter->Set(At(kDensity, {1, cell / 5, cell % 5}), cell);
    EXPECT_THAT(Copy(Save, scratch.Path("a.edf")), HasSubstr(L"successfully"));
    const std::string file = scratch.Get("a.edf");
    EXPECT_EQ(std::ranges::count(file, '\n'), 65);
    EXPECT_THAT(file, StartsWith("[Address=0557][Name=CurveNName_Str12][Value=Brine\x96]\r\n[Address=0547]"));
    // An empty cell is saved in the spelling that earlier Microsoft runtimes give to a quiet NaN,
    // and loading must understand it.
    EXPECT_THAT(file, HasSubstr("[Value=1.#QNAN]\r\n[Address=0533][Name=CurveN5x5DensityAtTempXConcY][Value=2.00000]"));
    EXPECT_THAT(file, HasSubstr("[Value=29.00000]\r\n[Address=0531]"));

    Screen s = Reopen(kSetup, {{kIndex, 3}});
    const Snapshot before = transmitter->snapshot();
    // A file may have been saved with decimal commas, also in the notation with an exponent. Both
    // must load as 22 and 23.
    std::string german = file;
    german[german.find("22.00000") + 2] = ',';
    german.replace(german.find("23.00000"), 8, "2,300000000e+01");
    transmitter->ForgetRequests();
    EXPECT_THAT(Copy(Load, scratch.Put("german.edf", german)), HasSubstr(L"successfully"));
    EXPECT_THAT(transmitter->writes(), testing::Contains(kUnusedCell));
    // Nothing outside curve 3 may change.
    EXPECT_THAT(NamesOf(transmitter->ChangesSince(before)), testing::Each(testing::ContainsRegex("\\[3")));
    EXPECT_EQ(transmitter->Number(At(kDensity, {3, 4, 2})), 22);
    EXPECT_EQ(transmitter->Number(At(kDensity, {3, 0, 0})), transmitter->Number(At(kDensity, {1, 0, 0})));
    EXPECT_EQ(s.text(SelectedCurve), L"4 Brine\x96");
    Copy(Save, scratch.Path("b.edf"));
    EXPECT_EQ(scratch.Get("b.edf"), file);
}

// Saving takes the transmitter's values and loading overwrites them. In both cases unsaved edits
// on either tab are named in the message.
TEST_F(Curves, NeitherALoadedNorASavedCurveLosesAnEditSilently) {
    using namespace CurveSetupDialog;
    ASSERT_NO_FATAL_FAILURE(ConfigureStandard({{kIndex, 1}}));
    transmitter->Set(At(kName, {1}), "Juice");
    Open(kCurveTable).type(CurveTableDialog::kDensities[0][0], L"1.25");
    Screen s = Open(kSetup);
    s.type(Name, L"Cider");
    const auto namesEdits = testing::AllOf(HasSubstr(L"ED Setup: \"Cider\""), HasSubstr(L"ED Curve: \"1.25\""));
    EXPECT_THAT(Copy(Save, scratch.Path("a.edf")), testing::AllOf(HasSubstr(L"successfully"), namesEdits));
    // The file has the stored name and not the typed one.
    EXPECT_THAT(scratch.Get("a.edf"), HasSubstr("Juice"));

    const Snapshot before = transmitter->snapshot();
    AnswerMessages({IDNO});
    // The question names the curve that would be overwritten. After the No, transmitter and edits
    // are as before.
    EXPECT_THAT(Copy(Load, scratch.Path("a.edf")), testing::AllOf(HasSubstr(L"\"2 Juice\""), namesEdits));
    EXPECT_THAT(transmitter->ChangesSince(before), IsEmpty());
    EXPECT_TRUE(IsHot(s, Name) && IsYellow(kCurveTable));
    EXPECT_THAT(Copy(Load, scratch.Path("a.edf")), testing::EndsWith(L"successfully."));
    EXPECT_FALSE(IsYellow(kSetup) || IsYellow(kCurveTable)) << "the next Apply would write them over it";
}

// The file holds the units of its values, and loading converts into those that are set by then:
// 0.998 becomes 998, and 20 degrees Celsius 20 * 1.8 + 32 = 68.
TEST_F(Curves, AFileCarriesItsUnitsAlong) {
    using namespace CurveSetupDialog;
    const char *density = "wnc40040_DensityUnitCode", *temperature = "wnc40041_TemperatureUnitCode";
    ASSERT_NO_FATAL_FAILURE(ConfigureStandard({{kIndex, 1}, {density, 91}, {temperature, 32}}));
    transmitter->Set("sfp40549_CurveNSGWaterRefDensity[1]", 0.998);
    transmitter->Set("sfp40545_CurveNRefTemp[1]", 20);
    Copy(Save, scratch.Path("a.edf"));
    const std::string file = scratch.Get("a.edf");

    Reopen(kSetup, {{kIndex, 2}, {density, 92}, {temperature, 33}});
    EXPECT_THAT(Copy(Load, scratch.Path("a.edf")), HasSubstr(L"successfully"));
    EXPECT_NEAR(transmitter->Number("sfp40549_CurveNSGWaterRefDensity[2]"), 998, 1e-3);
    EXPECT_NEAR(transmitter->Number("sfp40545_CurveNRefTemp[2]"), 68, 1e-4);

    const Snapshot before = transmitter->snapshot();
    AnswerMessages({IDNO});
    // Without its lines for the units, the file can't be converted. The question therefore says in
    // which units the numbers would be taken.
    const std::string older = file.substr(0, file.find("[Address=0040"));
    EXPECT_THAT(Copy(Load, scratch.Put("older.edf", older)),
                HasSubstr(L"densities in kg/m3 and its temperatures in degF"));
    EXPECT_THAT(transmitter->ChangesSince(before), IsEmpty());
}

// This core has a sixth concentration and the special densities. They must travel with the file,
// and older files without them must not leave the former fluid's values behind.
TEST_F(Curves, AFileHasAllThatTheCoresCurvesHave) {
    const int last = 5;
    const auto enabled = [](int curve) { return At("w42788_CurveNEnableSpecialDensityCurve", {curve}); };
    const auto special = [](int curve, int column) {
        return At("sfp42783_CurveNSpecialDensityAtConcY", {curve, column});
    };
    ASSERT_NO_FATAL_FAILURE(ConfigureNickel({{kIndex, 1}}));
    transmitter->Set(At("sfp40537_CurveN5x5ConcYValue", {1, last}), 66);
    for (int row = 0; row < 6; ++row) transmitter->Set(At(kDensity, {1, row, last}), 1.5 + row);
    transmitter->Set(enabled(1), 1);
    transmitter->Set(At("wnc42787_CurveNSpecialDensityUnitsCode", {1}), 92);
    for (int column = 0; column < 6; ++column) transmitter->Set(special(1, column), 1000 + column);
    Copy(CurveSetupDialog::Save, scratch.Path("a.edf"));
    // Ends after the line of the temperature unit, so that what follows it is missing.
    const std::string file = scratch.Get("a.edf"), older = file.substr(0, file.find('\n', file.find("=0041]")) + 1);

    // Marks curve 2 with 7 before each load. A 7 afterwards means that the load didn't touch the
    // place: right for a refused file, wrong for an accepted one.
    const auto load = [&](const std::string& text) {
        transmitter->Set(At(kDensity, {2, 3, last}), 7);
        transmitter->Set(enabled(2), 1);
        transmitter->Set(special(2, 5), 7);
        Reopen(kSetup, {{kIndex, 2}});
        return Copy(CurveSetupDialog::Load, scratch.Put("b.edf", text));
    };
    EXPECT_THAT(load(file), testing::EndsWith(L"successfully."));
    EXPECT_EQ(transmitter->Number(At("sfp40537_CurveN5x5ConcYValue", {2, last})), 66);
    EXPECT_EQ(transmitter->Number(At(kDensity, {2, 3, last})), 4.5);
    EXPECT_EQ(transmitter->Number(special(2, 5)), 1005);
    EXPECT_EQ(transmitter->Number(At("wnc42787_CurveNSpecialDensityUnitsCode", {2})), 92);
    // The cut falls inside a line. The file is refused as a whole, which the 7 below proves.
    EXPECT_THAT(load(file.substr(0, file.find("[Address=2788]") - 9)), HasSubstr(L"Line 72 ")) << "cut off";
    EXPECT_EQ(transmitter->Number(At(kDensity, {2, 3, last})), 7);
    EXPECT_THAT(load(older), HasSubstr(L"successfully"));
    // What the older file doesn't have is emptied or turned off, else the curve would be a mixture
    // of two.
    EXPECT_TRUE(std::isnan(transmitter->Number(At(kDensity, {2, 3, last})))) << "another fluid's";
    EXPECT_TRUE(std::isnan(transmitter->Number(special(2, 5))));
    EXPECT_EQ(transmitter->Number(enabled(2)), 0);

    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 42788});  // a core without them
    Copy(CurveSetupDialog::Save, scratch.Path("a.edf"));
    // Seven lines more than the 65 of the smaller core, which fits a sixth column of six densities
    // and its concentration.
    EXPECT_EQ(std::ranges::count(scratch.Get("a.edf"), '\n'), 72);
    EXPECT_THAT(load(file), HasSubstr(L"were left out"));
}

// Like the test with another curve, but it is the density unit that changes midway: half of the
// numbers would be in one unit and half in the other.
TEST_F(Curves, NoCopyGoesOnInAUnitThatSomebodyElseSets) {
    using namespace CurveSetupDialog;
    ASSERT_NO_FATAL_FAILURE(ConfigureStandard({{kIndex, 1}, {kDensityUnit, 91}}));
    const auto copyDuring = [&](int button, int unit) {
        transmitter->ForgetRequests();
        std::jthread other([&] {
            while (transmitter->writes().size() < 20) std::this_thread::yield();
            transmitter->Set(kDensityUnit, unit);
        });
        return Copy(button, scratch.Path("a.edf"));
    };
    EXPECT_THAT(copyDuring(Save, 92), StartsWith(L"One or more"));
    EXPECT_FALSE(scratch.Has("a.edf"));

    Reopen(kSetup, {{kDensityUnit, 91}});
    EXPECT_THAT(Copy(Save, scratch.Path("a.edf")), HasSubstr(L"successfully"));
    Reopen(kSetup, {{kIndex, 2}});
    EXPECT_THAT(copyDuring(Load, 92), HasSubstr(L"Writing stopped"));

    Reopen(kSetup, {{kDensityUnit, 91}});
    const std::string file = scratch.Get("a.edf");
    // Takes the units out of the file, so that the load has to ask. The unit changes while that
    // question is open, and the answer would be for the wrong one.
    scratch.Put("a.edf", file.substr(0, file.find("[Address=0040")));
    const Snapshot before = transmitter->snapshot();
    DuringQuestion([&] { transmitter->Set(kDensityUnit, 92); });
    Copy(Load, scratch.Path("a.edf"));
    // The one change is what was set during the question; nothing of the curve was written.
    EXPECT_THAT(NamesOf(transmitter->ChangesSince(before)), ElementsAre(kDensityUnit));
}

// A file is checked to its end before the first write, and a save replaces the old file only once
// it has succeeded.
TEST_F(Curves, ABadFileWritesNothingAndAFailedSaveKeepsTheOldOne) {
    using namespace CurveSetupDialog;
    ASSERT_NO_FATAL_FAILURE(ConfigureNickel());
    Copy(Save, scratch.Path("good"));
    const std::string good = scratch.Get("good");
    // Replaces the last occurrence in a copy, so "5x1DensityAtConcY" hits the last of its lines,
    // number 62.
    const auto with = [&](const std::string& old, const std::string& text) {
        return std::string(good).replace(good.rfind(old), old.size(), text);
    };
    // In turn: a last line that is missing, a wrong name, a value that is no number, one with two
    // separators, a fit order out of range, and a name longer than its 12 characters.
    const std::pair<std::string, const wchar_t*> kFiles[] = {
        {good.substr(0, good.rfind("[Address=0564")), L"Line 63 "},
        {with("CurveNSlopeTrim", "CurveNOffsetTrim"), L"Line 6 "},
        {with("5x1DensityAtConcY][Value=", "5x1DensityAtConcY][Value=x"), L"Line 62 "},
        {with("5x1DensityAtConcY][Value=", "5x1DensityAtConcY][Value=1,"), L"Line 62 "},
        {with("FitOrder][Value=", "FitOrder][Value=7000"), L"Line 63 "},
        {with("Str12][Value=", "Str12][Value=thirteen long"), L"Line 1 "},
    };
    transmitter->ForgetRequests();
    for (const auto& [file, line] : kFiles) EXPECT_THAT(Copy(Load, scratch.Put("bad", file)), HasSubstr(line));
    EXPECT_THAT(Copy(Load, scratch.Path("none")), testing::EndsWith(scratch.Path("none")));
    EXPECT_THAT(transmitter->writes(), IsEmpty());

    // Lets two writes of the row index through, so the load breaks off in the middle and can say
    // where. The fault stays on for the save after it.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 3, .after = 2, .writes = true, .address = 40528});
    EXPECT_THAT(Copy(Load, scratch.Path("good")), HasSubstr(L"stopped at line 22 "));
    EXPECT_THAT(Copy(Save, scratch.Path("good")), StartsWith(L"One or more"));
    EXPECT_EQ(scratch.Get("good"), good);
    // The unfinished file is removed as well.
    EXPECT_FALSE(scratch.Has("good.incomplete"));

    transmitter->Behave();
    // A value takes one line in the file, so a name with a line break can't be saved.
    transmitter->Set(kName, "two\nlines");
    Reopen(kSetup, {});
    EXPECT_THAT(Copy(Save, scratch.Path("good")), StartsWith(L"One or more")) << "it could never be loaded";
}
