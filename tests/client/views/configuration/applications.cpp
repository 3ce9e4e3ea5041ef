// What the sweep can't know about the pages for applications: their indexes, rules and refusals.
#include "catalogue/variables.h"
#include "client/shell/app/commands.h"
#include "client/views/configuration/applications/batcher.h"
#include "client/views/configuration/applications/carousel.h"
#include "client/views/configuration/applications/comparators.h"
#include "client/views/configuration/applications/display.h"
#include "client/views/configuration/applications/events.h"
#include "client/views/configuration/applications/filling.h"
#include "client/views/configuration/applications/functionblocks.h"
#include "client/views/configuration/applications/printer.h"
#include "client/views/configuration/applications/system.h"
#include "client/views/configuration/tools/alarm.h"
#include "shared/qorwidgets/qorcombo.h"
#include "tests/client/views/configuration/configtest.h"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <unistd.h>

namespace {
using Names = std::vector<std::string>;
using Ids = std::vector<int>;
// Bits of the feature key: 0x878 | 1 gives 0x879, and without the bit 8 it is 0x871.
constexpr int kUsualOptions = 0x878, kCustody = 1;
constexpr const char* kWorldArea = "wnc41470_WorldAreaCode";

class Applications : public ConfigTest {
protected:
    static TransmitterSettings Pike(int revision = 70) { return {.type = DeviceType::Pike, .revision = revision}; }
    // Tests compare codes, not positions in the list. A result below 0 means that no entry is
    // shown.
    static int Code(Screen s, int box) { return s.w.Item<QorCodeCombo>(box)->GetSelectedCode(); }
    static bool Offers(Screen s, int box, int code) { return s.w.Item<QorCodeCombo>(box)->FindCode(code) >= 0; }
    // A hidden control counts as disabled. The order of the argument is kept, so an expected list
    // must name its ids in the same order.
    static Ids Enabled(Screen s, Ids ids) {
        std::erase_if(ids, [&](int id) { return !s.shown(id) || !s.enabled(id); });
        return ids;
    }
    // Gives a control another value, whatever its kind. A list moves on by one and wraps, so the
    // last of three goes from 2 to (2 + 1) % 3 = 0; it needs at least two entries for a real
    // change. An edit gets 7, so the transmitter should hold something else there.
    static void Change(Screen s, int id) {
        if (const auto* box = s.w.Item<QorCombo>(id))
            s.pick(id, box->GetText((box->GetCurSel() + 1) % box->GetCount()));
        else if (s.w.Item<CEdit>(id))
            s.type(id, L"7");
        else
            s.click(id);
    }
    // A test has to take the messages it causes. One that is left over fails the test here, except
    // for those about changing the configuration.
    void TearDown() override {
        for (const CString& text : TakeMessages()) EXPECT_TRUE(text.starts_with(L"Changing configuration")) << text;
        ConfigTest::TearDown();
    }
    // Goes by way of another tab, so that the page is really left and entered again. A Screen
    // taken earlier remains usable: several tests go on with theirs.
    Screen Reopen(const wchar_t* tab) {
        Open(L"ConfigSensor");
        return Open(tab);
    }
};

// ---- Indexes

struct IndexWindow {
    const wchar_t* tab;
    // box chooses the entry, first and second are two of its codes, and follower is a control
    // whose value belongs to the chosen entry.
    int box, first, second, follower;
    // How the choice reaches the transmitter: over HART within this command, over Modbus by a
    // write to this register.
    int hartCommand, indexRegister;
};
class Indexes : public Applications, public testing::WithParamInterface<Technician::Line> {
protected:
    // Takes one page through a choice that the user declines, one that the transmitter refuses and
    // one that succeeds. The edit must survive the first two and be dropped by the third. Each
    // stage starts from the state that the stage before has left, so their order matters.
    void Check(const IndexWindow& w) {
        SCOPED_TRACE(ToUtf8(w.tab));
        const bool isHart = GetParam() == HartRs485;
        Screen s = Open(w.tab);
        PickCode(s, w.box, w.first);
        // The edit comes after the choice of the first entry, so it belongs to that entry and is
        // at stake in the next choice.
        Change(s, w.follower);
        // Clears the log, so that the check for no writes below covers only the declined choice.
        transmitter->ForgetRequests();
        AnswerMessages({IDNO});
        PickCode(s, w.box, w.second);
        EXPECT_THAT(TakeMessages(), testing::ElementsAre(testing::HasSubstr(L"lost if you choose another")));
        // The index goes back without being marked as an edit itself: choosing an entry is no
        // change to apply.
        EXPECT_TRUE(Code(s, w.box) == w.first && IsHot(s, w.follower) && !IsHot(s, w.box));
        EXPECT_TRUE(transmitter->writes().empty());
        // The fault hits just the choice of the entry. HART is matched by command and Modbus by a
        // write to the index register; -1 stands in the field that doesn't apply.
        transmitter->Misbehave({.kind = Misbehaviour::Code,
                                .code = 2,
                                .command = isHart ? w.hartCommand : -1,
                                .writes = !isHart,
                                .address = isHart ? -1 : w.indexRegister});
        PickCode(s, w.box, w.second);
        transmitter->Behave();
        EXPECT_EQ(TakeMessages().size(), 2u) << "the question, and the failure";
        EXPECT_EQ(Code(s, w.box), w.first);
        EXPECT_TRUE(IsHot(s, w.follower)) << "it is still the same one";
        Reopen(w.tab);
        EXPECT_TRUE(Code(s, w.box) == w.first && IsHot(s, w.follower)) << "after a look at another tab";

        transmitter->ForgetRequests();
        PickCode(s, w.box, w.second);
        TakeMessages();
        EXPECT_EQ(Code(s, w.box), w.second);
        EXPECT_FALSE(IsYellow(w.tab));
        // Over Modbus the one write is the index itself. Over HART nothing is written, since the
        // entry's number travels with the requests.
        EXPECT_EQ(transmitter->writes().size(), isHart ? 0u : 1u) << "the plant's own preset, for one, stays";
        if (!isHart) return;
        // The request made for the choice itself is forgotten, so what is found below must come
        // from a later poll. It has to name the new entry in its first data byte, or the page
        // would go on showing the former one.
        transmitter->ForgetRequests();
        AdvanceClock(5000);
        EXPECT_TRUE(Wait([&] {
            return std::ranges::any_of(transmitter->requests(), [&](const ReceivedRequest& r) {
                return r.command == w.hartCommand && r.data.at(0) == w.second;
            });
        })) << "the poll";
    }
};
// Each row names the page, the index box, two codes, the dependent control, the HART command and
// the Modbus register. The batch page, for example, goes from preset 1 to 4 with command 228 or
// register 41263.
TEST_P(Indexes, AFailedChoiceGoesBackAndAnotherOneDropsTheEdits) {
    Configure(Pike(), GetParam());
    Check({L"ConfigBatcher", BatcherDialog::Preset, 1, 4, BatcherDialog::EnablePreset, 228, 41263});
    Check({L"ConfigEventsPike", ComparatorsDialog::Comparator, 1, 3, ComparatorsDialog::LowSetpoint, 240, 40609});
    Check({L"ConfigDisplay", DisplayDialog::PrecisionVariable, 1, 5, DisplayDialog::Decimals, 142, 41367});
    Check({L"ConfigAlarm", AlarmDialog::AlarmCode, 5, 45, AlarmDialog::Severity, 183, 41237});
}
INSTANTIATE_TEST_SUITE_P(, Indexes, testing::Values(Technician::ModbusRtu, Technician::HartRs485));

// Somebody else moves the index at three moments: before Apply, while the page is watching, and
// during the write itself.
TEST_F(Applications, AnIndexThatAnotherHasMovedTakesNoEditAlong) {
    using namespace BatcherDialog;
    constexpr const char* kIndex = "w41263_DiscreteBatchPresetConfigIndex";
    Configure(Pike(), ModbusRtu);
    Screen s = Open(L"ConfigBatcher");
    s.type(Target, L"123");
    transmitter->Set(kIndex, 3);
    // The loop also accepts an empty list. The edit may be dropped or may go to entry 0, where it
    // was typed, but it must not land in entry 3.
    for (const std::string& name : Apply(s)) EXPECT_EQ(name, "sfp41285_DiscreteBatchPresetXTarget[0]");
    TakeMessages();

    s.type(Target, L"456");
    // CountUp is a setting for all presets. It is edited beside the target to show that only the
    // target is lost when the index moves.
    s.click(CountUp);
    transmitter->Set(kIndex, 2);
    // Presets 1, 2 and 3 hold 6000, 7000 and 8000 in these tests, so 7000.00 shows that the values
    // have followed the index.
    EXPECT_TRUE(Wait([&] { return Code(s, Preset) == 2 && s.text(Target) == L"7000.00"; }));
    EXPECT_THAT(TakeMessages(), testing::ElementsAre(testing::HasSubstr(L"dropped")));
    EXPECT_EQ(Apply(s), Names{"b00203_EnableDiscreteBatchCountUp"}) << "it belongs to no preset";

    s.type(Target, L"789");
    // The index moves to 4 as the target is being written, too late for the page to hold the value
    // back. It can only tell the user that another entry has received it.
    transmitter->Tell(std::string("meanwhile ") + kIndex + " 4 sfp41285_DiscreteBatchPresetXTarget");
    TakeMessages();
    Apply(s);
    EXPECT_THAT(TakeMessages().back(), testing::HasSubstr(L"the other entry"));
    EXPECT_EQ(transmitter->Number("sfp41285_DiscreteBatchPresetXTarget[4]"), 789) << "where it has gone";
}

TEST_F(Applications, WhileNoEntryIsShownNothingCanBeTypedForOne) {
    using namespace BatcherDialog;
    TransmitterSettings pike = Pike();
    pike.link = registry.folder() / "line";
    Configure(pike, ModbusRtu, {{"w41263_DiscreteBatchPresetConfigIndex", 2}});
    Screen s = Open(L"ConfigBatcher");
    transmitter->Unplug();
    ASSERT_TRUE(Wait([&] { return Code(s, Preset) < 0; }));
    EXPECT_FALSE(s.enabled(Target));
    // A choice without a connection can't reach the transmitter, which still has preset 2
    // selected. After the line returns, the page shows that 2 and not the 4 picked here.
    PickCode(s, Preset, 4);
    TakeMessages();
    EXPECT_FALSE(s.enabled(Target)) << "it would go to the former preset";
    transmitter->Plug();
    EXPECT_TRUE(Wait([&] { return Code(s, Preset) == 2 && s.enabled(Target); }, 40));

    s.type(Target, L"123");
    transmitter->Unplug();
    // The wait looks at the name, because the index box keeps showing its preset as long as an
    // edit belongs to it.
    ASSERT_TRUE(Wait([&] { return s.text(PresetName).empty(); }));
    PickCode(s, Preset, 4);
    // Index 2 is called Preset 3, as the names count from one and the codes from zero.
    EXPECT_THAT(TakeMessages().at(0), testing::HasSubstr(L"changes to \"Preset 3\""));
    EXPECT_EQ(Code(s, Preset), 2) << "an edit goes on naming its preset";
}

// Here the index moves right after the page has written it and before the edit follows. The edit
// can still be held back, so Apply changes nothing and the other master's 3 stays.
TEST_F(Applications, AnEditGoesToNoEntryThatAnotherMasterSelectsJustBeforeIt) {
    const std::string index = "w41263_DiscreteBatchPresetConfigIndex";
    Configure(Pike(), ModbusRtu);
    Screen s = Open(L"ConfigBatcher");
    s.type(BatcherDialog::Target, L"123");
    transmitter->Tell("afterwards " + index + " 3 " + index);
    EXPECT_EQ(Apply(s), Names());
    EXPECT_EQ(transmitter->Number(index), 3);
    TakeMessages();
}

TEST_F(Applications, APageWithAnIndexSaysThatAnEditWasDropped) {
    using namespace ComparatorsDialog;
    Configure(Pike(), ModbusRtu);
    Screen s = Open(L"ConfigEventsPike");
    s.type(LowSetpoint, L"7");
    // With another variable the setpoint would mean another quantity, so the 7 must not stay as an
    // edit.
    transmitter->Set("wnc40615_ProcessComparatorXVarCode", Variable::Density);  // by somebody else
    ASSERT_TRUE(Wait([&] { return !IsHot(s, LowSetpoint); }));
    // The wait ends as soon as the edit is gone; this lets a message that follows it arrive.
    RunPending();
    EXPECT_THAT(TakeMessages(), testing::ElementsAre(testing::HasSubstr(L"Your change was dropped")));
}

// The page works on comparator 0, but the index starts at 2, so opening the page has to write it.
// If that fails, the comparator's fields are locked, because they would act on the wrong entry;
// Timeout doesn't depend on it.
TEST_F(Applications, TheCarouselEditsTheFirstComparatorOrNone) {
    using namespace CarouselDialog;
    constexpr const char* kIndex = "wnc40609_ProcessComparatorIndex";
    Configure({.type = DeviceType::Larka, .revision = 37}, ModbusRtu, {{"w45005_CEQNumber", 9692}, {kIndex, 2}});
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true});
    Screen s = Open(L"ConfigCarouselSafety");
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_EQ(Enabled(s, {LowVariable, LowType, LowSetpoint, Timeout}), Ids{Timeout});
    transmitter->Behave();
    Reopen(L"ConfigCarouselSafety");
    EXPECT_EQ(s.text(LowSetpoint), L"410.00000");
    s.type(LowSetpoint, L"5");
    EXPECT_EQ(Apply(s), Names{"sfp40611_ProcessComparatorXSetpointA[0]"});
}

// ---- Batches and events

TEST_F(Applications, TheBatchersRulesAndUnits) {
    using namespace BatcherDialog;
    Configure(Pike(), ModbusRtu);
    Screen s = Open(L"ConfigBatcher");
    // The fields whose state depends on other settings. Each check below compares the whole list,
    // so a field that is enabled by mistake shows up as well.
    const Ids ruled = {MaximumTarget, AlarmTimeout, EnablePreset, OpenPrimary, DensityCurve, EndWarning, Overrun};
    EXPECT_EQ(Enabled(s, ruled), (Ids{MaximumTarget, OpenPrimary}));
    EXPECT_EQ(s.text(TargetUnit), L"g");
    EXPECT_TRUE(s.shown(EndWarningPercent) && !s.shown(EndWarningUnit));
    // These clicks, with the stages and the preset below, reverse the state of each listed field
    // except DensityCurve.
    for (const int box : {LockoutTarget, IgnoreSourceAlarms, EnableEndWarning, EnableOverrun}) s.click(box);
    PickCode(s, Stages, 1);
    PickCode(s, Preset, 1);
    EXPECT_EQ(Enabled(s, ruled), (Ids{AlarmTimeout, EnablePreset, EndWarning, Overrun}));
    PickCode(s, FlowSource, Variable::EdNetMassFlow);
    EXPECT_EQ(Enabled(s, ruled), (Ids{AlarmTimeout, EnablePreset, DensityCurve})) << "the others would be in its unit";
    PickCode(s, FlowSource, Variable::None);
    EXPECT_EQ(s.text(EndWarningUnit), L"g");
    EXPECT_TRUE(s.shown(EndWarningUnit) && !s.shown(EndWarningPercent));
    // Preset 1 holds 6000, which one decimal turns into 6000.0 once Apply has gone through.
    s.type(Decimals, L"1");
    Apply(s);
    EXPECT_EQ(s.text(Target), L"6000.0");
}

TEST_F(Applications, OverHartTheBatchPageBeginsWithThePresetThatRuns) {
    using namespace BatcherDialog;
    // No index is configured here: the page must take its first entry from the preset that is
    // running, 3, with its target of 8000.
    Configure(Pike(), HartRs485, {{"w41252_DiscreteBatchCurrentPresetNumber", 3}});
    Screen s = Open(L"ConfigBatcher");
    EXPECT_EQ(Code(s, Preset), 3);
    EXPECT_EQ(s.text(Target) + s.text(TargetUnit), L"8000.00000g");
}

struct Quantity {
    int type, revision;
    Technician::Line line;
    const wchar_t* tab;
    // Controls whose numbers depend on the mass flow unit. Each gets a round of its own.
    std::vector<int> edits;
};
struct Quantities : Applications, testing::WithParamInterface<Quantity> {};
// The user types 700 while the unit is g/s, and it becomes kg/s while Apply's question is open.
// Writing the 700 then would set a thousand times the intended value, so the page has to refuse.
TEST_P(Quantities, AreNotWrittenInAUnitThatHasJustChanged) {
    constexpr const char* kUnit = "wnc40039_StdOrSpclMassFlowRateUnitCode";
    constexpr int kGramsPerSecond = 70, kKilogramsPerSecond = 73;
    const Quantity& q = GetParam();
    // Sets the comparator to mass flow, so that its setpoints depend on the unit too. If the
    // configuration fails, the test ends here, as there would be no page to work with.
    ASSERT_NO_FATAL_FAILURE(Configure(
        {.type = q.type, .revision = q.revision}, q.line,
        {{"wnc40610_ProcessComparatorXAction", 2}, {"wnc40615_ProcessComparatorXVarCode", Variable::MassFlow}}));
    for (const int edit : q.edits) {
        SCOPED_TRACE(edit);
        // The round before has left kilograms behind, so each one starts with grams again and
        // reopens the page to show them.
        transmitter->Set(kUnit, kGramsPerSecond);
        Screen s = Reopen(q.tab);
        s.type(edit, L"700");
        // Makes sure that an edit is waiting; without one, Apply would write nothing for the wrong
        // reason.
        EXPECT_TRUE(IsHot(s, edit));
        const Snapshot before = transmitter->snapshot();
        DuringQuestion([&] { transmitter->Set(kUnit, kKilogramsPerSecond); });
        s.click(ConfigPage::ApplyButton);
        // The unit is in the list because the test itself has changed it. Nothing else may be.
        EXPECT_THAT(NamesOf(transmitter->ChangesSince(before)), testing::ElementsAre(kUnit));
        EXPECT_THAT(TakeMessages(), testing::ElementsAre(testing::HasSubstr(L"another one now")));
    }
}
INSTANTIATE_TEST_SUITE_P(
    , Quantities,
    testing::Values(Quantity{DeviceType::Pike,
                             70,
                             Technician::ModbusRtu,
                             L"ConfigBatcher",
                             {BatcherDialog::Target, BatcherDialog::MaximumTarget}},
                    Quantity{DeviceType::Pike, 70, Technician::HartRs485, L"ConfigBatcher", {BatcherDialog::Target}},
                    Quantity{DeviceType::Pike,
                             70,
                             Technician::ModbusRtu,
                             L"ConfigEventsPike",
                             {ComparatorsDialog::LowSetpoint, ComparatorsDialog::HighSetpoint}},
                    Quantity{DeviceType::Pike,
                             70,
                             Technician::HartRs485,
                             L"ConfigEventsPike",
                             {ComparatorsDialog::LowSetpoint, ComparatorsDialog::HighSetpoint}},
                    Quantity{DeviceType::Brent, 44, Technician::ModbusRtu, L"ConfigFilling", {FillingDialog::Target}}));

TEST_F(Applications, TheFillersRules) {
    using namespace FillingDialog;
    Configure({.type = DeviceType::FjordFilling, .revision = 10}, ModbusRtu);
    Screen s = Open(L"ConfigFilling");
    // OpenFull is in the list although no step here enables it: it has to stay locked throughout.
    const Ids ruled = {CloseSecondary, FixedOvershoot, PurgeMode, PurgeDelay, OpenFull};
    EXPECT_EQ(Enabled(s, ruled), Ids{CloseSecondary});
    PickCode(s, FillType, 1);
    PickCode(s, AocAlgorithm, 2);
    s.click(EnablePurge);
    EXPECT_EQ(Enabled(s, ruled), (Ids{FixedOvershoot, PurgeMode, PurgeDelay}));
    // With purge mode 1 the delay has no use, so PurgeDelay is locked again while PurgeMode stays
    // open.
    PickCode(s, PurgeMode, 1);
    EXPECT_EQ(Enabled(s, ruled), (Ids{FixedOvershoot, PurgeMode}));
}

TEST_F(Applications, OverHartEachEventHasItsOwnUnitAndLock) {
    using namespace EventsDialog;
    Configure({}, HartRs485);
    Screen s = Open(L"ConfigEvents");
    EXPECT_EQ(s.text(Unit1) + L" " + s.text(Unit2), L"g/s g/cm3");
    PickCode(s, Variable2, Variable::Temperature);
    s.type(Setpoint1, L"3");
    // The lock works for each event by itself. Event 1 has a typed setpoint, so its variable is
    // locked and its type is not. Event 2 has a new variable, so its type and setpoint wait until
    // Apply has settled the unit.
    EXPECT_EQ(Enabled(s, {Variable1, Type1, Variable2, Type2, Setpoint2}), (Ids{Type1, Variable2}));
    Apply(s);
    EXPECT_EQ(s.text(Unit2), L"degC");
}

// ---- Display

TEST_F(Applications, AnEarlierDisplayChecksWhatIsTypedAndSwitchesItsLightAtOnce) {
    using namespace DisplayDialog;
    constexpr const char* kLight = "b00050_DisplayBacklightControl";
    // The intensity of 200 isn't typed by the user. It is there to show that a value nobody has
    // edited doesn't hold up Apply.
    Configure({.revision = 44}, ModbusRtu, {{"w42622_BacklightIntensity", 200}});
    Screen s = Open(L"ConfigDisplay");
    EXPECT_EQ(Enabled(s, {SlotOf(0), SlotOf(1), UpdatePeriod, PrecisionVariable, Language}), Ids{SlotOf(1)});
    EXPECT_FALSE(Offers(s, SlotOf(0), Variable::None));
    EXPECT_TRUE(Offers(s, SlotOf(1), Variable::None));
    EXPECT_FALSE(Offers(s, SlotOf(1), Variable::EdDensityBaume));
    for (const auto& [edit, text] : {std::pair{ScrollRate, L"11"}, {OfflinePassword, L"54321"}}) {
        s.type(edit, text);
        EXPECT_EQ(Apply(s), Names{});
        // The message must not repeat what was typed, since one of the two fields is a password.
        EXPECT_EQ(TakeMessages().back().find(text), CString::npos);
        // Without this the refused text would still be an edit, and the next Apply would fail on
        // it.
        Page(L"ConfigDisplay").RestoreEditedFields();
    }
    // 10 is the highest rate that this display takes, as 11 was refused above. The later one goes
    // up to 30.
    s.type(ScrollRate, L"10");
    EXPECT_EQ(Apply(s), Names{"w41116_DisplayAutoScrollRate"}) << "whatever the transmitter's intensity";
    TakeMessages();

    s.click(Backlight);
    // The light goes off without Apply. When the next click is refused, the box has to return to
    // unchecked and leave no edit behind.
    EXPECT_EQ(transmitter->Number(kLight), 0);
    transmitter->RefuseWrites();
    s.click(Backlight);
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_FALSE(s.w.Item<CButton>(Backlight)->GetCheck());
    EXPECT_FALSE(IsYellow(L"ConfigDisplay"));
}

TEST_F(Applications, ALaterDisplaysLightWaitsForApply) {
    using namespace DisplayDialog;
    Configure({}, HartRs485);
    Screen s = Open(L"ConfigDisplay");
    s.click(Backlight);
    // One invalid field holds back the whole page: the click on the light isn't written either
    // until the rate is corrected.
    s.type(ScrollRate, L"31");
    EXPECT_EQ(Apply(s), Names{});
    EXPECT_EQ(TakeMessages().back(), L"Please enter a whole number from 1 to 30.");
    s.type(ScrollRate, L"30");
    EXPECT_EQ(Apply(s), (Names{"b00050_DisplayBacklightControl", "w41116_DisplayAutoScrollRate"}));
}

TEST_F(Applications, NoSlotOfPikeBringsTheFormerLanguageBack) {
    using namespace DisplayDialog;
    Configure(Pike(), HartRs485);
    Screen s = Open(L"ConfigDisplay");
    PickCode(s, Language, 2);
    EXPECT_EQ(Apply(s), Names{"wnc41359_PPILanguageSelectCode"});
    // Slots count from 0 and registers from 1, so slot 17 is DisplayProcessVariable18. If an
    // outdated language were sent along with it, its register would be a second name in the list.
    PickCode(s, SlotOf(17), Variable::None);
    EXPECT_EQ(Apply(s), Names{"wnc41364_DisplayProcessVariable18"});
}

// ---- Passwords and approval

class Passwords : public Applications {
protected:
    // Returns the bytes of a PNG of the page. The process id in the name keeps test runs in
    // parallel from overwriting each other's file.
    std::string Picture(const wchar_t* tab) {
        const std::filesystem::path folder = testing::TempDir();
        const std::string name = "passwords" + std::to_string(getpid());
        Screen s = Reopen(tab);
        s.w.GetDlgItem(IDOK)->SetFocus();  // no cursor blinks
        setenv("CORVANE_SHOTS", folder.c_str(), true);
        s.shot(name.c_str());
        unsetenv("CORVANE_SHOTS");
        std::ifstream file(folder / (name + ".png"), std::ios::binary);
        // The stream is already open, and on Unix an open file can still be read after its name is
        // removed. Nothing is left behind even if a check fails later.
        std::filesystem::remove(folder / (name + ".png"));
        return {std::istreambuf_iterator<char>(file), {}};
    }
};
TEST_F(Passwords, LookTheSameWhateverTheyAre) {
    Configure(Pike(), ModbusRtu);
    Screen system = Open(L"ConfigSystem");
    const std::string keys = Picture(L"ConfigSystem");
    const CString first = system.text(SystemDialog::Maintenance1);
    for (int key = 41347; key <= 41358; ++key) {
        const std::string name = "wnc" + std::to_string(key);
        // Each of the twelve keys gets another value from 0 to 3; a 3, for example, becomes 0.
        transmitter->Set(name, (int(transmitter->Number(name)) + 1) % 4);
    }
    EXPECT_TRUE(Picture(L"ConfigSystem") == keys);
    // The text behind the field has changed although the picture hasn't, so the new keys did
    // arrive.
    EXPECT_NE(system.text(SystemDialog::Maintenance1), first);
    // The counter-check: a visible change must alter the picture. Otherwise two empty files would
    // also count as equal.
    transmitter->Set("w41220_RTCYear", 2011);
    EXPECT_FALSE(Picture(L"ConfigSystem") == keys);
}

TEST_F(Applications, AClockThatGoesOnHoldsWhatItWasSetTo) {
    Configure(Pike(), ModbusRtu);
    Screen s = Open(L"ConfigSystem");
    transmitter->Tell("clock");
    // 30 leaves the running clock room before it wraps at 60, so the value read back can be
    // larger. Apply must not take that for a failed write, and the question remains the only
    // message.
    s.type(SystemDialog::Second, L"30");
    Apply(s);
    EXPECT_THAT(TakeMessages(), testing::SizeIs(1)) << "the question";
    EXPECT_GT(transmitter->Number("w41215_RTCSecond"), 30);
}

TEST_F(Applications, WhatAnApprovalOpens) {
    Configure(Pike(), ModbusRtu, {{kFeatureKey, (kUsualOptions & ~8) | kCustody}});
    // Opens both pages anew on each call, because the approval is given on a third one. The
    // display's field is added last, so it also comes last in the expected list.
    const auto opened = [&] {
        Ids ids = Enabled(Open(L"ConfigPrinter"), {PrinterDialog::PreHeader, PrinterDialog::Line3,
                                                   PrinterDialog::TransferStart, PrinterDialog::FormFeed});
        if (!Enabled(Open(L"ConfigDisplay"), {DisplayDialog::Approved}).empty()) ids.push_back(DisplayDialog::Approved);
        return ids;
    };
    EXPECT_EQ(opened(), Ids{PrinterDialog::Line3});

    using namespace SystemDialog;
    Screen s = Open(L"ConfigSystem");
    const Ids ruled = {PanelZero, Approval, ApiApproval, DensityApproval, Alarm4, ResetOption};
    EXPECT_EQ(Enabled(s, ruled), (Ids{Approval, ResetOption}));
    // Only the approval is edited. The other fields open after Apply has written it.
    PickCode(s, Approval, 1);
    EXPECT_EQ(Apply(s), Names{kWorldArea});
    EXPECT_EQ(Enabled(s, ruled), (Ids{Approval, DensityApproval, Alarm4, ResetOption}));
    EXPECT_EQ(opened(), (Ids{PrinterDialog::Line3, PrinterDialog::TransferStart, PrinterDialog::FormFeed,
                             DisplayDialog::Approved}));
}

// ---- Printer

TEST_F(Applications, ThePrinterKeepsBitsWithoutABoxAndTakesControlCodesWithoutBlanks) {
    using namespace PrinterDialog;
    constexpr const char* kRequests = "wbf41442_DIPrintRequestConfigFlags";
    Configure(Pike(), ModbusRtu, {{kRequests, 0xD001}});
    Screen s = Open(L"ConfigPrinter");
    // Two clicks bring the box back to the transmitter's state, so the page has no edit. The third
    // makes one.
    s.click(Screen3);
    s.click(Screen3);
    EXPECT_FALSE(IsYellow(L"ConfigPrinter"));
    s.click(Screen3);
    s.click(AlarmEvents);
    s.type(PreHeader, L"1B 40");
    Apply(s);
    // Starting from 0xD001, Screen3 sets 0x0200 and AlarmEvents clears 0x8000. The remaining
    // 0x5001 must come through untouched, since all the boxes share one word.
    EXPECT_EQ(transmitter->Number(kRequests), 0x5201);
    EXPECT_EQ(s.text(PreHeader), L"1B40");
    // The types follow one another on the same page, so each must also undo what the one before
    // has enabled or locked.
    for (const auto& [type, enabled] : {std::pair{3, Ids{DataBits, BufferSize}}, {4, Ids{}}, {1, Ids{DataBits}}}) {
        PickCode(s, PrinterType, type);
        EXPECT_EQ(Enabled(s, {DataBits, BufferSize}), enabled);
    }
}

TEST_F(Applications, TheLargestPagesFitALaptopAndLessRoomCutsNoBox) {
    constexpr CRect kLaptop{0, 0, 1366, 768 - 60};  // beside a title and a task bar
    Connect(Pike(), ModbusRtu);
    // The frame gets its size before the configuration opens, so the pages are laid out for a
    // laptop from the start.
    app.GetMainFrame().MoveWindow(kLaptop);
    Choose(ID_CONFIGURATION);
    for (const wchar_t* tab : {L"ConfigSystem", L"ConfigDisplay", L"ConfigPrinter"}) {
        const CRect page = Page(tab).GetWindowRect(), frame = Window().GetParentFrame()->GetWindowRect();
        EXPECT_TRUE(page.right <= frame.right && page.bottom <= frame.bottom) << tab;
    }
    const CWnd& box = *Page(L"ConfigPrinter").GetDlgItem(PrinterDialog::PrinterType);
    const int width = box.GetWindowRect().Width();
    // Too small for the page on purpose: the box must keep its width instead of shrinking with the
    // window.
    Window().GetParentFrame()->MoveWindow({0, 0, 600, 400});
    RunPending();
    EXPECT_EQ(box.GetWindowRect().Width(), width);
}

TEST_F(Applications, AnEditedBitOutlastsTheLossOfItsWord) {
    using namespace PrinterDialog;
    constexpr const char* kRequests = "wbf41442_DIPrintRequestConfigFlags";
    Configure(Pike(), ModbusRtu, {{kRequests, 0x5001}});
    Screen s = Open(L"ConfigPrinter");
    s.click(Screen3);
    s.click(BatchTicket);
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .command = 3, .address = 41442});  // its reads
    // Screen1 has no edit, so it is locked when its word can't be read. The edited boxes remain
    // usable, which the second click on BatchTicket relies on.
    ASSERT_TRUE(Wait([&] { return !s.enabled(Screen1); }));
    EXPECT_EQ(Apply(s), std::vector<std::string>()) << "the other bits may have changed since";
    TakeMessages();
    ASSERT_TRUE(IsHot(s, Screen3));
    // Takes back one of the two edits while the word is unknown. What remains is Screen3, so
    // 0x5001 becomes 0x5201 after the reads work again.
    s.click(BatchTicket);
    transmitter->Behave();
    ASSERT_TRUE(Wait([&] { return s.enabled(Screen1); }));
    Apply(s);
    EXPECT_EQ(transmitter->Number(kRequests), 0x5201);
}

TEST_F(Applications, ATransferNumberThatIsCancelledShowsTheTransmittersAgain) {
    using namespace PrinterDialog;
    Configure(Pike(), ModbusRtu,
              {{kFeatureKey, kUsualOptions | kCustody}, {kWorldArea, 1}, {"dw41513_WM_BOL_StartNumber", 80000}});
    Screen s = Open(L"ConfigPrinter");
    s.type(TransferStart, L"5");
    // Typed twice, so that a cancelled edit can't fall back to the 5 unnoticed: the field must
    // show the transmitter's 80000.
    s.type(TransferStart, L"6");
    s.type(Tickets, L"4");
    // The first question, about the transfer number, is cancelled and the next is accepted, so the
    // tickets are written all the same.
    AnswerMessages({IDCANCEL, IDOK});
    EXPECT_EQ(Apply(s), Names{"w41437_NumberOfTickets"});
    EXPECT_EQ(s.text(TransferStart), L"80000");
    EXPECT_TRUE(TakeMessages().at(0).starts_with(L"If the Transfer Start"));
}

TEST_F(Applications, OverHartAStartNumberMustHaveThirtyTwoBits) {
    using namespace PrinterDialog;
    Configure(Pike(), HartRs485);
    Screen s = Open(L"ConfigPrinter");
    // 70000 is more than 16 bits can hold, so a number cut to 65535 or less would be noticed.
    EXPECT_EQ(s.text(StartNumber), L"70000");
    // 4294967296 is 2 to the power of 32, one more than the largest number that fits. Each refused
    // text stays in the field as an edit, so the user can correct it.
    for (const wchar_t* text : {L"4294967296", L"-1", L"12x", L""}) {
        s.type(StartNumber, text);
        EXPECT_EQ(Apply(s), Names{}) << text;
        EXPECT_EQ(TakeMessages().size(), 1u);
        EXPECT_TRUE(IsHot(s, StartNumber));
    }
}

// ---- Function blocks

TEST_F(Applications, AFunctionBlocksUnitFollowsItsChannel) {
    using namespace FunctionBlocksDialog;
    constexpr int kFixedChannel = 17, kPercent = 57;
    constexpr const char* kUnits = "w41509_FieldbusAIXDScaleUnits[1]";
    Configure({.type = DeviceType::Kavikf, .revision = 40}, ServicePort);
    Screen s = Open(L"ConfigFunctionBlocks");
    PickCode(s, LType, 2);
    EXPECT_EQ(TakeMessages(), std::vector<CString>{L"Only Direct can written to the transmitter"});
    // The choice is undone at once, so it can't wait as an edit for Apply.
    EXPECT_EQ(Code(s, LType), 1);

    PickCode(s, TargetMode, 16);
    PickCode(s, Block, 1);
    EXPECT_EQ(s.text(ScaleUnits), L"degC");
    PickCode(s, ScaleUnits, kPercent);
    PickCode(s, LType, 1);
    Reopen(L"ConfigFunctionBlocks");
    // The channel decides the unit, so it is locked while an edit of the unit is waiting. Both
    // edits have outlasted the visit to another tab and go to entry 1, the block chosen above.
    EXPECT_FALSE(s.enabled(Channel));
    EXPECT_EQ(Apply(s), (Names{kUnits, "w41510_FieldbusAILType[1]"}));

    PickCode(s, Channel, kFixedChannel);
    AnswerMessages({IDCANCEL});
    EXPECT_EQ(Apply(s), Names{});
    // The channel is written before its unit. If the channel is refused, the unit must not be
    // written either.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true, .address = 41508});
    EXPECT_EQ(Apply(s), Names{});
    // Now the channel gets through and the unit doesn't. The unit has to remain due, or the block
    // would keep the percent unit with its new channel.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true, .address = 41509});
    EXPECT_EQ(Apply(s), Names{"w41508_FieldbusAIChannel[1]"});
    transmitter->Behave();
    EXPECT_EQ(Apply(s), Names{kUnits}) << "the unit's own box is disabled";
    // For this channel the unit's code is the same number as the channel, 17; it replaces the 57
    // written before.
    EXPECT_EQ(transmitter->Number(kUnits), kFixedChannel);
    EXPECT_FALSE(s.enabled(ScaleUnits));
    TakeMessages();
}
}  // namespace
