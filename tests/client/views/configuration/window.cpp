// What all pages share, tried on the flow page and on pages of the test's own.
#include "catalogue/variables.h"
#include "client/device/access/servergroup.h"
#include "client/device/delivery/pause.h"
#include "client/shell/app/commands.h"
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/applications/display.h"
#include "client/views/configuration/device/device.h"
#include "client/views/configuration/io/analogoutput.h"
#include "client/views/configuration/measurement/density.h"
#include "client/views/configuration/measurement/flow.h"
#include "client/views/configuration/measurement/sensor.h"
#include "client/views/configuration/measurement/temperature.h"
#include "client/views/configuration/measurement/viscosity.h"
#include "platform/ui/readout.h"
#include "tests/client/views/configuration/configtest.h"
#include <algorithm>
#include <gmock/gmock.h>

using namespace FlowDialog;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
// Names under which the tests preset a value through Configure, change it with Set and read it
// back with Number. The direction code is also the word whose bits TestPage splits into check
// boxes.
constexpr const char *kDamping = "sfp40189_FlowRateInternalDamping", *kDirection = "wnc40017_FlowDirectionCode";
constexpr int kPolled = 54, kReadRegisters = 3;  // a HART command of both pages, a Modbus function

// Shared base of the tests here. Its helpers look at the frames of the running program and at the
// log of requests the transmitter has received, so a test can judge both what the user sees and
// what went over the line.
class AnyPage : public ConfigTest {
protected:
    // The cast yields null for an active view of another kind, and for a frame that has none, so
    // such frames don't count as an open configuration.
    bool IsOpen() {
        const auto frames = app.GetMainFrame().GetFrames();
        return std::any_of(frames.begin(), frames.end(),
                           [](auto* f) { return dynamic_cast<ConfigView*>(f->GetActiveView()); });
    }
    // Counts over the log as it stands. A test that wants to know what happens from now on has to
    // call ForgetRequests first.
    auto Asked(int command) const {
        return std::ranges::count(transmitter->requests(), command, &ReceivedRequest::command);
    }
    /// Without a loss, and when the trust in the first transmitter is youngest.
    void ExchangeAfterACheck() {
        // The log is emptied before the wait. Otherwise a check from earlier in the test would
        // satisfy it at once, and the exchange would not follow a fresh one.
        constexpr int kDeviceId = 40122;
        transmitter->ForgetRequests();
        ASSERT_TRUE(
            Wait([&] { return std::ranges::count(transmitter->requests(), kDeviceId, &ReceivedRequest::first); }));
        // A request is logged while the check it belongs to may still be running. Taking the lock
        // waits for that check, and since the lock is held to the end of the function, the
        // exchange happens before another holder can have its turn.
        const QorGroupLock checkHasEnded;
        ExchangeUnnoticed();
    }
};
// Runs a test once per line, over Modbus RTU and over HART. The bodies compare GetParam() where
// the two differ in commands, registers or wording.
struct OverBoth : AnyPage, testing::WithParamInterface<Technician::Line> {};

/// Takes the place of a page of the program while it lives.
template <class Page>
struct Substitute {
    // The members are initialised in the order of their declaration, so the real maker is looked
    // up before the substitute is offered under the same name. The name is a view and isn't
    // copied, hence the literals. Create the object before the configuration opens, because the
    // pages are made then.
    explicit Substitute(const char* n) : name(n), real(FindViewClassByName(n)) { OfferScreen<Page>{n}; }
    // Puts the real page back at the end of the test body, also after a failed ASSERT, so that
    // later tests get the program's own page.
    ~Substitute() { Offer(name, real); }
    const std::string_view name;
    const ScreenMaker real;
};

// Control numbers of the test's dialog, counting up from 3001 to 3004.
enum : int { LowBit = 3001, HighBit, Unbound, Mine };
// The direction has a hidden edit that carries the whole word, while the two boxes below show
// single bits of it. Unbound has no value behind it, and Mine is declared by the page as its own.
constexpr Line kLines[] = {Row(edit(Damping), edit(Direction, Hidden), edit(Unbound), edit(Mine)),
                           Row(check(LowBit, L"1"), check(HighBit, L"4")), kPageButtons};
constexpr DialogTemplate kDialog{9001, L"Test", kLines};
// A page on the real flow group with rules made up for the tests: bits, contradicting conditions,
// a control without a value and an edit that the page itself answers for.
struct TestPage : PageOf<ConfigFlowGroup> {
    TestPage() : PageOf(kDialog, DWORD(0)) { Own({Mine}); }
    void UpdateControls() override {
        // The second number is the mask within the direction word. A word of 3 ticks LowBit and
        // leaves HighBit clear. Its bit of value 2 has no box and must survive a write.
        static constexpr Bit kBits[] = {{LowBit, 1}, {HighBit, 4}};
        Bits(Direction, kBits);
        EnableIf(true, {Unbound, Mine});
        // With HighBit ticked the first rule forbids Damping and the next one allows it. The
        // refusal has to win whatever the order, so a later true must not lift an earlier false.
        EnableIf(!IsChecked(HighBit), {Damping});
        EnableIf(true, {Damping});
    }
    // Counts the calls and leaves the work to ApplyChanges, so a test can tell whether OK reached
    // the page's own Apply.
    Applied Apply() override {
        ++applies;
        return ApplyChanges();
    }
    int applies = 0;
};
}  // namespace

// The prefix is left empty, so the test names carry none. A further line added here runs through
// each OverBoth test, where several treat whatever isn't HART as Modbus.
INSTANTIATE_TEST_SUITE_P(, OverBoth, testing::Values(Technician::ModbusRtu, Technician::HartRs485));

TEST_P(OverBoth, AnEditIsYellowUntilEnterHasWrittenIt) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam(), {{kDamping, 0.5}}));
    Screen s = Open(L"ConfigFlow");
    EXPECT_EQ(s.text(Damping), L"0.50000");
    // Without an edit Apply has nothing to write, so it returns an empty list and must not raise
    // the question either.
    EXPECT_THAT(Apply(s), IsEmpty());
    EXPECT_THAT(TakeMessages(), IsEmpty()) << "nothing to ask about";
    // Text that parses as a number in some libraries but is no usable value. The question still
    // comes, the refusal follows, and nothing counts as written.
    s.type(Damping, L"NAN");
    EXPECT_THAT(Apply(s), IsEmpty());
    EXPECT_EQ(TakeMessages().size(), 2u) << "the question and the refusal";
    s.type(Damping, L"1.25");
    EXPECT_TRUE(IsYellow(L"ConfigFlow"));
    Screen{Window()}.shot("configuration");
    // Leaving the page and coming back must keep the edit, since Enter then writes 1.25 without
    // its being typed again.
    Open(L"ConfigDensity");
    Open(L"ConfigFlow").key(Damping, VK_RETURN);
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_EQ(transmitter->Number(kDamping), 1.25);
    EXPECT_FALSE(IsYellow(L"ConfigFlow"));
}

TEST_P(OverBoth, NoFormerNumberStandsBesideAUnitThatSomebodyElseHasChosen) {
    ASSERT_NO_FATAL_FAILURE(Configure({.orders = {"units convert"}}, GetParam()));
    ConfigPage& page = Page(L"ConfigFlow");
    Screen s{page};
    const CString former = s.text(MassCutoff);
    s.type(MassCutoff, L"7");
    // The action is set up before the click and runs while the question is on the screen. Code 75
    // is kg/hr, so the number shown before belongs to a unit that no longer holds.
    DuringQuestion([&] { transmitter->Set("wnc40039_StdOrSpclMassFlowRateUnitCode", 75); });
    s.click(ConfigPage::ApplyButton);
    // Either answer is right at this moment: the number has been read anew, or it is still the old
    // one but marked stale. Wrong would be the old number looking current beside the new unit.
    EXPECT_TRUE(s.text(MassCutoff) != former || IsStale(*page.GetDlgItem(MassCutoff)));
    EXPECT_TRUE(Wait([&] {
        AdvanceClock(1000);
        return s.text(MassCutoff) != former && !IsStale(*page.GetDlgItem(MassCutoff));
    }));
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"unit")));
}

TEST_F(AnyPage, ATransmitterThatIsBusyAfterEachWriteTakesAllEdits) {
    ASSERT_NO_FATAL_FAILURE(Configure({.orders = {"storing 0.9"}}, ModbusRtu));
    SetPauseScale(1);
    Screen s = Open(L"ConfigDensity");
    // Two rounds with different values, so that the second finds three real changes again, right
    // after the writes of the first have kept the transmitter busy.
    for (const wchar_t* value : {L"0.21", L"0.31"}) {
        for (const int edit : {DensityDialog::Damping, DensityDialog::SlugLow, DensityDialog::Cutoff})
            s.type(edit, value);
        OutlastTrust();  // the identity is asked for, too
        EXPECT_THAT(Apply(s), testing::SizeIs(3));
        EXPECT_THAT(TakeMessages(), testing::SizeIs(1)) << "the question";
    }
}

TEST_P(OverBoth, OkClosesOnlyAfterItsOwnWriteHasSucceeded) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam()));
    // This edit on another page stays unsaved to the end. It is what OK asks about later, once the
    // flow page's own write has gone through.
    Open(L"ConfigDensity").type(DensityDialog::K1, L"7");
    Screen s = Open(L"ConfigFlow");
    s.type(Damping, L"1.25");
    // Cancelling the question must keep the window open and the edit alive, because the next OK
    // asks again. Together the two clicks give three messages: question, question, refusal.
    AnswerMessages({IDCANCEL});
    s.click(IDOK);
    transmitter->RefuseWrites();
    s.click(IDOK);
    transmitter->RefuseWrites(false);
    // HART tells why a write was refused, whereas over Modbus the message can say no more than
    // that it was rejected.
    const bool isReasonKnown = GetParam() != ModbusRtu;
    EXPECT_THAT(TakeMessages(),
                ElementsAre(testing::_, testing::_, HasSubstr(isReasonKnown ? L"write-protected" : L"rejected")));
    // The refused edit is still there and is written now. The list names the damping alone: Apply
    // serves its own page and leaves the density edit untouched.
    EXPECT_THAT(Apply(s), ElementsAre(kDamping));
    ASSERT_TRUE(IsOpen()) << "Apply is no OK";

    s.type(Damping, L"2");
    TakeMessages();
    // The first answer lets the damping be written. The second declines to close over the density
    // page's unsaved K1, so the window has to stay.
    AnswerMessages({IDOK, IDNO});
    s.click(IDOK);
    EXPECT_THAT(TakeMessages(), ElementsAre(testing::_, HasSubstr(L"unsaved changes")));
    ASSERT_TRUE(IsOpen());
    s.click(IDCANCEL);
    TakeMessages();
    EXPECT_FALSE(IsOpen());
}

TEST_P(OverBoth, APageThatCouldNotBeReadSaysSoAndIsReadAtItsNextActivation) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam()));
    transmitter->Misbehave({.kind = Misbehaviour::Busy});
    Screen s = Open(L"ConfigDensity");
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"read error")));
    EXPECT_EQ(s.text(DensityDialog::K1), L"");
    transmitter->Behave();
    // Changed after the failed read, so 3.00000 on the flow page proves a fresh read and no
    // remembered value.
    transmitter->Set(kDamping, 3);
    EXPECT_EQ(Open(L"ConfigFlow").text(Damping), L"3.00000");
    // Coming back is enough to fill K1: a failed read must not count as done.
    EXPECT_NE(Open(L"ConfigDensity").text(DensityDialog::K1), L"");
}

TEST_P(OverBoth, ANumberThatASilenceHidesFromTheFirstIsClosedUntilItsUnitIsSeen) {
    constexpr const AnalogOutputDialog::Output::Field& kUpper = AnalogOutputDialog::kPrimary.upper;
    constexpr int kVariables = 50, kMassFlowUnit = 40039;
    const bool isHart = GetParam() == HartRs485;
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam()));
    transmitter->Misbehave({Misbehaviour::Silence});
    ConfigPage& page = Page(L"ConfigAnalogOutput");
    Screen s{page};
    const ClientSideItem& upper = *page.GetGroup()->FindItemByControl(kUpper.value);
    // Waits for the state and not for a time: the upper limit has to be marked lost before the
    // transmitter is allowed to speak again.
    ASSERT_TRUE(Wait([&] { return upper.IsLost(); }));
    RunPending();
    EXPECT_FALSE(s.enabled(kUpper.value));
    // Now a single request fails, the one that brings the mass flow unit. HART picks it by its
    // command and Modbus by its register, with -1 in the place of the other. The limit itself can
    // arrive while its unit can't.
    transmitter->Misbehave(
        {.kind = Misbehaviour::Busy, .command = isHart ? kVariables : -1, .address = isHart ? -1 : kMassFlowUnit});
    ASSERT_TRUE(Wait([&] { return !s.text(kUpper.value).empty(); }));
    // A number whose unit isn't known could be edited in the wrong unit, so the text may show but
    // the box stays closed.
    EXPECT_FALSE(s.enabled(kUpper.value)) << "its unit is still to come";
    transmitter->Behave();
    ASSERT_TRUE(Wait([&] { return s.enabled(kUpper.value); }, 30));
    EXPECT_EQ(s.text(kUpper.unit), L"g/s");
    TakeMessages();
}

TEST_F(AnyPage, WhatIsOnlyShownCanNeverBeEdited) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu));
    transmitter->Misbehave({.kind = Misbehaviour::Busy});
    // The first read fails on purpose. The controls are thus enabled later, as their values
    // arrive, and that path must leave a display field closed even though it now has text.
    Screen s = Open(L"ConfigDevice");
    transmitter->Behave();
    EXPECT_TRUE(Wait([&] { return s.enabled(DeviceDialog::Tag) && !s.text(DeviceDialog::OptionBoard).empty(); }));
    EXPECT_FALSE(s.enabled(DeviceDialog::OptionBoard));
    TakeMessages();
}

TEST_F(AnyPage, ABoxThatIsTickedBeforeItsFirstValueIsWritten) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, HartRs485));
    // The silence lets the page open without values, so the box has no former state to compare the
    // tick with. The tick has to count as a change all the same.
    transmitter->Misbehave({Misbehaviour::Silence});
    Screen s = Open(L"ConfigDisplay");
    transmitter->Behave();
    TakeMessages();
    ASSERT_TRUE(Wait([&] { return s.enabled(DisplayDialog::UseAlarmPassword); }));
    s.click(DisplayDialog::UseAlarmPassword);
    EXPECT_THAT(Apply(s), testing::SizeIs(1));
    EXPECT_THAT(TakeMessages(), testing::SizeIs(1)) << "the question";
}

TEST_P(OverBoth, WhatCouldNotBeReadAnewIsGreyUntilItHasCome) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam()));
    for (const wchar_t* tab : {L"ConfigFlow", L"ConfigDevice"}) {
        ConfigPage& page = Page(tab);
        // Counts the controls marked stale, asked afresh at each call.
        const auto greys = [&] { return std::ranges::count_if(page.Items(), [](CWnd* c) { return IsStale(*c); }); };
        // The page has been read once and is now left, so it holds old values. The next activation
        // meets a busy transmitter and must grey them instead of passing them off as current.
        Open(L"ConfigDensity");
        transmitter->Misbehave({.kind = Misbehaviour::Busy});
        Window().GetSheet().SetActivePage(Window().GetSheet().GetPageIndex(page));  // no message is served after it
        transmitter->Behave();
        EXPECT_GT(greys(), 5);
        // The comma moves the clock on at each try and then returns the comparison, so scans keep
        // falling due while the test waits.
        EXPECT_TRUE(Wait([&] { return AdvanceClock(5000), greys() == 0; })) << ToUtf8(tab);
        EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"read error")));
    }
}

TEST_F(AnyPage, APageWhoseGroupDoesNotStartSaysSo) {
    // Start fails before any value is read, which a misbehaving transmitter alone would not bring
    // about. The page has to report that like a failed read and leave its fields blank.
    struct Unstartable : ConfigFlowGroup {
        DWORD Start(HWND, bool) override { return QOR_E_SYNC_READ_FAILED; }
    };
    struct Unstarted : ConfigPage {
        Unstarted() : ConfigPage(kDialog, 0, std::make_unique<Unstartable>()) {}
    };
    const Substitute<Unstarted> substitute("ConfigFlow");
    ASSERT_NO_FATAL_FAILURE(Connect({}, ModbusRtu));
    CloseAllViews();  // the first screen holds the mouse until it has values
    Choose(ID_CONFIGURATION);
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"read error")));
    EXPECT_EQ(Open(L"ConfigFlow").text(Damping), L"");
}

TEST_F(AnyPage, AnEditThatIsTakenBackShowsWhatTheTransmitterHoldsByNow) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu, {{kDamping, 0.5}}));
    Open(L"ConfigFlow").type(Damping, L"2");
    transmitter->Set(kDamping, 2);  // as after a write whose confirmation got lost
    // Leaving and returning reads the damping again beneath the edit. The edit began at 0.5 while
    // the transmitter now holds 2, so typing 0.50000 takes the edit back, and the field must show
    // 2.00000 and not the typed text.
    Open(L"ConfigDensity");
    Screen s = Open(L"ConfigFlow");
    s.type(Damping, L"0.50000");
    EXPECT_EQ(s.text(Damping), L"2.00000");
    EXPECT_FALSE(IsYellow(L"ConfigFlow"));
}

TEST_P(OverBoth, AfterAWriteWithoutAnAnswerTheFormerValueIsAChangeToo) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam(), {{kDamping, 0.5}}));
    ConfigPage& page = Page(L"ConfigFlow");
    Screen s{page};
    s.type(Damping, L"2");
    // The write is carried out but not answered, as the transmitter's number shows below. The
    // program can't know which of the two values holds.
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .writes = true});
    bool isStale = false;  // until it is read again, which begins at once
    DuringQuestion([&] { isStale = IsStale(*page.GetDlgItem(Damping)); }, 1);
    s.click(ConfigPage::ApplyButton);
    EXPECT_EQ(transmitter->Number(kDamping), 2);
    EXPECT_TRUE(isStale);
    transmitter->Behave();
    s.type(Damping, L"0.50000");
    // Normally 0.5 would take the edit back. After an unconfirmed write it has to remain a change,
    // or the transmitter would keep its 2 while the page showed 0.5.
    EXPECT_TRUE(IsHot(s, Damping));
    EXPECT_TRUE(Wait([&] { return AdvanceClock(5000), !IsStale(*page.GetDlgItem(Damping)); }));
    s.click(IDOK);
    EXPECT_EQ(transmitter->Number(kDamping), 0.5);
    EXPECT_FALSE(IsOpen());
    TakeMessages();
}

TEST_P(OverBoth, ARefusalOfOneEditHidesNoOtherThatMayHaveArrived) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam()));
    Screen s = Open(L"ConfigFlow");
    const CString former = s.text(MassCutoff);
    for (const int edit : {MassCutoff, MassFactor}) s.type(edit, L"2");
    transmitter->Tell("storing 60");  // it takes the first, and answers nothing more
    // The list names the cutoff though the Apply as a whole failed. The factor's refusal must not
    // let the page forget that the first write may have arrived.
    EXPECT_THAT(Apply(s), ElementsAre("sfp40195_MassFlowCutoffForDigitalOutputs"));
    EXPECT_THAT(TakeMessages(), ElementsAre(testing::_, HasSubstr(L"is busy")));
    s.type(MassCutoff, former);
    // The former cutoff is a change now, because the transmitter took the 2.
    EXPECT_TRUE(IsHot(s, MassCutoff));
}

TEST_P(OverBoth, AUnitThatIsTakenBackIsTheTransmittersByNow) {
    constexpr const char* kUnit = "wnc40039_StdOrSpclMassFlowRateUnitCode";
    constexpr int kGramsPerSecond = 70, kGramsPerMinute = 71, kKilogramsPerHour = 75;
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam(), {{kUnit, kGramsPerSecond}}));
    Screen s = Open(L"ConfigFlow");
    const auto awaitText = [&](int id, const wchar_t* text) {
        return Wait([&] { return AdvanceClock(5000), s.text(id) == text; });
    };
    PickCode(s, MassUnits, kGramsPerMinute);
    transmitter->Set(kUnit, kKilogramsPerHour);
    // The label beside the cutoff follows the transmitter, although the unit itself is covered by
    // an edit. That shows that the news has arrived beneath the edit.
    ASSERT_TRUE(awaitText(MassCutoffUnit, L"kg/hr"));
    // A second change, read after the unit's. The unit must still be remembered when newer news
    // without it has come in.
    transmitter->Set(kDamping, 3);
    ASSERT_TRUE(awaitText(Damping, L"3.00000")) << "later news";
    // Picks the unit from which the edit began. That ends the edit, and the box shows kg/hr, since
    // the transmitter has moved on in the meantime.
    PickCode(s, MassUnits, kGramsPerSecond);
    EXPECT_EQ(s.text(MassUnits), L"kg/hr");
    EXPECT_FALSE(IsYellow(L"ConfigFlow"));
}

TEST_P(OverBoth, ADisconnectUnderTheQuestionWritesNothing) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam()));
    Screen s = Open(L"ConfigFlow");
    s.type(Damping, L"1.25");
    // The view goes away beneath its own question. Apply has to notice that on return and write
    // nothing.
    DuringQuestion([&] { app.OnDisconnect(); });
    EXPECT_THAT(Apply(s), IsEmpty());
    EXPECT_FALSE(IsOpen());
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"unsaved changes")));
}

TEST_F(AnyPage, ARegisterThatTheTransmitterLacksDisablesOneControl) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu));
    // Code 2 is Modbus's answer to an address the device doesn't have. It hits K1 alone, so the
    // test can tell whether the loss spreads to K2 in the neighbouring registers.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 40159});
    Screen s = Open(L"ConfigDensity");
    EXPECT_FALSE(s.enabled(DensityDialog::K1));
    transmitter->Set("sfp40161_DensityCalConstant2", 7);
    EXPECT_TRUE(Wait([&] { return s.text(DensityDialog::K2) == L"7.00000"; })) << "its neighbour, by subscription";
}

TEST_F(AnyPage, OverHartARefusedCommandDisablesItsControls) {
    constexpr int kReadDensityParameters = 198, kNotImplemented = 64;
    ASSERT_NO_FATAL_FAILURE(Configure({}, HartRs485));
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = kNotImplemented, .command = kReadDensityParameters});
    Screen s = Open(L"ConfigDensity");
    // Both constants come with the refused command, while the damping arrives with another one and
    // stays usable.
    EXPECT_FALSE(s.enabled(DensityDialog::K1) || s.enabled(DensityDialog::D2));
    EXPECT_TRUE(s.enabled(DensityDialog::Damping));

    constexpr int kReadVariables = 33;  // with a request, so it isn't subscribed
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = kNotImplemented, .command = kReadVariables});
    // A new view reads its pages from the start, so the refusal of the units meets a page without
    // earlier values.
    CloseAllViews();
    Choose(ID_CONFIGURATION);
    Screen flow = Open(L"ConfigFlow");
    EXPECT_EQ(TakeMessages().size(), 1u) << "some fields remain blank";
    EXPECT_FALSE(flow.enabled(MassUnits) || flow.enabled(VolumeUnits));
    EXPECT_TRUE(flow.enabled(Damping));
    transmitter->Behave();
    EXPECT_TRUE(Wait([&] { return AdvanceClock(5000), flow.enabled(MassUnits); })) << "as soon as it is read";

    constexpr int kReadTemperatureFactor = 175;
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = kNotImplemented, .command = kReadTemperatureFactor});
    Screen temperature = Open(L"ConfigTemperature");
    EXPECT_FALSE(temperature.enabled(TemperatureDialog::ResistanceAt0)) << "it is worked out from the factor";
    EXPECT_TRUE(temperature.enabled(TemperatureDialog::Damping));
}

TEST_F(AnyPage, OnlyThePageInSightIsPolled) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, HartRs485));
    EXPECT_EQ(Asked(198), 0) << "of the second page";
    transmitter->Set(kDamping, 3);
    AdvanceClock(5000);
    // Opens the page at each try, so the change may be seen by the read at activation or by a
    // later scan.
    EXPECT_TRUE(Wait([&] { return Open(L"ConfigFlow").text(Damping) == L"3.00000"; }));

    Open(L"ConfigDensity");
    transmitter->ForgetRequests();
    AdvanceClock(5000);
    // This command belongs to both pages. Waiting for it proves that a poll has run, without which
    // the zero for the flow page's command would mean nothing.
    EXPECT_TRUE(Wait([&] { return Asked(kPolled) > 0; }));
    EXPECT_EQ(Asked(195), 0) << "of the first page";
}

TEST_P(OverBoth, TheScanOfAPageThatWasLeftEnds) {
    ASSERT_NO_FATAL_FAILURE(Connect({}, GetParam()));
    CloseAllViews();
    Choose(ID_CONFIGURATION);
    // A HART request is known by its command and a Modbus request by its first register, so
    // callers pass both and the request decides which is compared.
    const auto asked = [&](int command, int first) {
        return std::ranges::count_if(transmitter->requests(),
                                     [&](auto& r) { return r.hart ? r.command == command : r.first == first; });
    };
    Open(L"ConfigSensor");
    Open(L"ConfigFlow");
    // Slow answers make sure that the change of tabs falls into the middle of the flow page's
    // scan.
    transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = std::chrono::milliseconds(100)});
    transmitter->ForgetRequests();
    ASSERT_TRUE(Wait([&] { return asked(131, 40017) > 0; })) << "a scan begins";
    transmitter->ForgetRequests();
    Open(L"ConfigSensor");
    transmitter->Behave();
    ASSERT_TRUE(Wait([&] { return asked(128, 40425) > 2; })) << "the new page's read and two scans";
    // A later part of the flow page's scan. Had the scan run on after the tab was left, this
    // request would have turned up by now.
    EXPECT_EQ(asked(209, 42601), 0);
}

// The parameter is the value that the test changes to make the device a different one: its device
// id, or the serial number where the id is 0.
struct IdentifiedBy : AnyPage, testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(, IdentifiedBy,
                         testing::Values("dw40122_CobaltHartDevID_Cobalt", "dw40127_SensorSerialNumber"),
                         [](auto& p) { return p.index ? "Serial" : "Id"; });

TEST_P(IdentifiedBy, TheIdentityIsCheckedWhileTheQuestionStands) {
    const bool hasId = std::string_view(GetParam()).find("DevID") != std::string_view::npos;
    ASSERT_NO_FATAL_FAILURE(Connect({.deviceId = hasId ? 7u : 0}, ModbusRtu));
    CloseAllViews();  // values that arrive bring a check too
    Choose(ID_CONFIGURATION);
    Screen s = Open(L"ConfigFlow");
    s.type(Damping, L"1.25");
    DuringQuestion([&] {
        // Changing the identity straight after a check is the longest case: the next check has to
        // find it, and within the limit of the wait below.
        transmitter->ForgetRequests();
        const int last = hasId ? 40122 : 40068;
        ASSERT_TRUE(Wait([&] { return std::ranges::count(transmitter->requests(), last, &ReceivedRequest::first); }));
        transmitter->Set(GetParam(), 77);  // without a loss
        EXPECT_TRUE(Wait([&] { return !IsOpen(); }, 8)) << "sooner than a check with values would tell";
    });
    s.click(ConfigPage::ApplyButton);
    EXPECT_THAT(transmitter->writes(), IsEmpty());
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"Another transmitter")));
}

TEST_F(AnyPage, TheIdentityIsCheckedWithTheStatusBeforeAClickHasToWaitForIt) {
    // Values that stand still bring no news, so no check comes along with them and the one with
    // the status has to find the exchange.
    ASSERT_NO_FATAL_FAILURE(Connect({.moving = false}, ModbusRtu));
    CloseAllViews();
    ExchangeUnnoticed();
    EXPECT_TRUE(Wait([] { return !Session().GetTransmitter(); }, 13)) << "a read would check after 15 s";
    EXPECT_THAT(TakeMessages(), ElementsAre(HasSubstr(L"Another transmitter")));
}

TEST_F(AnyPage, ACableMovedJustBeforeTheAnswerGetsNoWrite) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu));
    Screen s = Open(L"ConfigFlow");
    s.type(Damping, L"1.25");
    DuringQuestion([&] {
        ExchangeAfterACheck();
        // The result is ignored on purpose. Whether the window closes in this second or not, the
        // write must fail to go out.
        Wait([&] { return !IsOpen(); }, 1);
    });
    s.click(ConfigPage::ApplyButton);
    EXPECT_THAT(transmitter->writes(), IsEmpty());
    TakeMessages();
}

TEST_P(OverBoth, ABitThatChangesWhileTheQuestionStandsIsNotWrittenBack) {
    const Substitute<TestPage> substitute("ConfigFlow");
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam(), {{kDirection, 0}}));
    Screen s = Open(L"ConfigFlow");
    s.click(LowBit);
    // The user set the bit of value 1 and the transmitter meanwhile the bit of value 2. The write
    // must put the edit onto the newest word, giving 3. Using the word from before the question
    // would give 1 and undo the other change.
    DuringQuestion([&] { transmitter->Set(kDirection, 2); });
    Apply(s);
    EXPECT_EQ(transmitter->Number(kDirection), 3);
}

TEST_F(AnyPage, ValuesStayLiveBehindTheQuestionAndBeneathAnEdit) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu, {{kDamping, 0.5}}));
    Screen s = Open(L"ConfigFlow");
    s.type(Damping, L"2");
    DuringQuestion([&] {
        transmitter->Set(kDamping, 3);
        for (const int cutoff : {7, 8, 9}) {  // the last comes with a later scan than the damping
            transmitter->Set("sfp40195_MassFlowCutoffForDigitalOutputs", cutoff);
            EXPECT_TRUE(Wait([&] { return s.text(MassCutoff) == std::to_wstring(cutoff) + L".00000"; }));
        }
        // Takes the edit back to the 0.5 it began from, still behind the question. The field must
        // then show the 3 that came in beneath it.
        s.type(Damping, L"0.50000");
        EXPECT_TRUE(Wait([&] { return s.text(Damping) == L"3.00000"; }, 5));
    });
    s.click(ConfigPage::ApplyButton);
}

TEST_F(AnyPage, ValuesStayLiveBehindTheReportOfAFailure) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu));
    Screen s = Open(L"ConfigSensor");  // writes without a question
    s.type(SensorDialog::SerialNumber, L"5");
    transmitter->RefuseWrites();
    DuringQuestion([&] {
        transmitter->Set("str40425_SensorType_Str16", "NEW");
        EXPECT_TRUE(Wait([&] { return s.text(SensorDialog::SensorModel) == L"NEW"; }, 8));
    });
    s.click(ConfigPage::ApplyButton);
    // The refused edit has to survive the report and the news that arrived behind it.
    EXPECT_TRUE(IsHot(s, SensorDialog::SerialNumber));
}

TEST_F(AnyPage, AfterANewUnitOtherValuesAreGreyAndNotReliedOnUntilTheyHaveComeAgain) {
    constexpr const char* kCutoff = "sfp40195_MassFlowCutoffForDigitalOutputs";
    constexpr int kGramsPerMinute = 71, kGramsPerHour = 72;
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu, {{kCutoff, 1}}));
    ConfigPage& page = Page(L"ConfigFlow");
    Screen s{page};
    const auto isGrey = [&](int id) { return IsStale(*page.GetDlgItem(id)); };
    const auto applyUnit = [&](int unit, int convertedCutoff) {
        PickCode(s, MassUnits, unit);
        // Plays the device's conversion: 1 per second is 60 per minute and 3600 per hour. The new
        // number is in place before the unit is written.
        DuringQuestion([&] { transmitter->Set(kCutoff, convertedCutoff); });
        SendMessage(page.GetSafeHwnd(), WM_COMMAND, ConfigPage::ApplyButton);  // no message is served after it
        page.ReleaseCapture();
    };
    applyUnit(kGramsPerMinute, 60);
    EXPECT_FALSE(IsYellow(L"ConfigFlow") || isGrey(MassUnits));
    // The damping is greyed too, though a mass flow unit doesn't touch it: after a new unit the
    // page doesn't judge which values depend on it.
    EXPECT_TRUE(isGrey(MassCutoff) && isGrey(Damping));
    EXPECT_TRUE(Wait([&] { return !isGrey(MassCutoff) && !isGrey(Damping); }));
    EXPECT_EQ(s.text(MassCutoff), L"60.00000");

    // Holds back the cutoff alone, so that the next Apply begins while its new value is still on
    // the way.
    transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = std::chrono::milliseconds(200), .address = 40195});
    applyUnit(kGramsPerHour, 3600);
    s.type(Damping, L"2");
    float known = 0;
    DuringQuestion([&] { page.GetGroup()->FindItemByControl(MassCutoff)->GetFloatValue(known); });
    s.click(ConfigPage::ApplyButton);
    // By the time the question stands the converted cutoff must be known. An answer of 60 would
    // mean that the program relied on a number in the former unit.
    EXPECT_EQ(known, 3600);
}

TEST_F(AnyPage, NotEvenAnIndexGoesToAnotherTransmitter) {
    ASSERT_NO_FATAL_FAILURE(Connect({.type = DeviceType::Pike, .revision = 70, .moving = false}, ModbusRtu));
    CloseAllViews();
    Choose(ID_CONFIGURATION);
    ConfigPage& page = Page(L"ConfigDisplay");
    page.GetGroup()->SetActive(false);  // no news would tell
    ExchangeUnnoticed();
    OutlastTrust();
    // Picking the variable sends an index by itself, without Apply. With the group inactive and
    // the trust used up, this step has to check the identity on its own.
    PickCode({page}, DisplayDialog::PrecisionVariable, Variable::Density);
    EXPECT_THAT(transmitter->writes(), IsEmpty());
    TakeMessages();
}

TEST_P(OverBoth, TabChangesApplyClosingAndUnpluggingMeetAPollUnderWay) {
    ASSERT_NO_FATAL_FAILURE(Configure({}, GetParam()));
    // Returns while a poll is under way: the clock makes one due, the slowed answer holds it up,
    // and the wait ends once its request has been logged. The step after each call therefore meets
    // a busy line.
    const auto awaitPoll = [&] {
        const bool isHart = GetParam() == HartRs485;
        transmitter->ForgetRequests();
        transmitter->Misbehave({.kind = Misbehaviour::Late,
                                .delay = std::chrono::milliseconds(100),
                                .command = isHart ? kPolled : kReadRegisters,
                                .times = 2});
        AdvanceClock(5000);
        EXPECT_TRUE(Wait([&] { return Asked(isHart ? kPolled : kReadRegisters) > 0; }));
    };
    awaitPoll();
    Screen s = Open(L"ConfigDensity");
    s.type(DensityDialog::K1, L"7");
    awaitPoll();
    EXPECT_THAT(Apply(s), ElementsAre("sfp40159_DensityCalConstant1"));
    EXPECT_EQ(TakeMessages().size(), 1u);
    awaitPoll();
    s.click(IDCANCEL);
    EXPECT_FALSE(IsOpen());

    Choose(ID_CONFIGURATION);
    Open(L"ConfigFlow").type(Damping, L"1.25");
    awaitPoll();
    transmitter->Unplug();
    // Nothing is written once the cable is out, and the edit stays so that the user can try again.
    EXPECT_THAT(Apply(Open(L"ConfigFlow")), IsEmpty());
    EXPECT_TRUE(IsYellow(L"ConfigFlow"));
    Open(L"ConfigDensity").click(IDCANCEL);
    EXPECT_FALSE(IsOpen());
    TakeMessages();
}

TEST_F(AnyPage, RulesBitsAndEditsOfThePagesOwn) {
    const Substitute<TestPage> substitute("ConfigFlow");
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu, {{kDirection, 3}}));
    auto& page = static_cast<TestPage&>(Page(L"ConfigFlow"));
    Screen s{page};
    EXPECT_FALSE(s.enabled(Unbound));
    s.type(Damping, L"9");
    s.click(HighBit);
    // Ticking HighBit closes Damping, and the 9 typed there is dropped with it, since a closed
    // field must not be written.
    EXPECT_FALSE(s.enabled(Damping) || IsHot(s, Damping));
    s.click(HighBit);
    // The bits are back at 3 and the dropped 9 doesn't return, so nothing is left to save.
    EXPECT_FALSE(IsYellow(L"ConfigFlow"));
    s.click(LowBit);
    Apply(s);
    EXPECT_EQ(transmitter->Number(kDirection), 2) << "the bit without a box stays";
    EXPECT_FALSE(IsYellow(L"ConfigFlow"));

    // No value of the group stands behind Mine, but as the page declared it as its own, typing
    // there makes OK call Apply. That is the second call after the one above.
    s.type(Mine, L"1");
    AnswerMessages({IDNO});
    s.click(IDOK);
    EXPECT_EQ(page.applies, 2);
    TakeMessages();
}

TEST_F(AnyPage, TabsFollowTheOptionsButNoPageGoesUnderItsQuestion) {
    const Substitute<TestPage> substitute("ConfigApi");
    ASSERT_NO_FATAL_FAILURE(Configure({}, ModbusRtu, {{kFeatureKey, 0}}));
    // Sets the feature value, tells the main frame that the status has changed and waits until the
    // program has taken the option over.
    const auto setApi = [&](bool on) {
        transmitter->Set(kFeatureKey, on ? 8 : 0);
        PostMessage(app.mainFrame, WM_DEVICE_STATUS_CHANGED);
        ASSERT_TRUE(Wait([&] { return app.IsEnabled(Option::API) == on; }));
    };
    ConfigView& window = Window();
    EXPECT_FALSE(window.FindPage(L"ConfigApi"));
    setApi(true);
    const QorPropertySheet& sheet = window.GetSheet();
    // The new tab goes to the end, and the page in sight keeps its place.
    EXPECT_EQ(sheet.GetPage(sheet.GetPageCount() - 1), window.FindPage(L"ConfigApi"));
    EXPECT_EQ(sheet.GetActiveIndex(), 0);

    Screen s = Open(L"ConfigApi");
    s.type(Damping, L"9");
    // The option vanishes while the page's question is open. The page has to last until its write
    // is done and is removed a moment later.
    DuringQuestion([&] { setApi(false); });
    EXPECT_THAT(Apply(s), testing::Contains(kDamping));
    AdvanceClock(200);
    EXPECT_FALSE(window.FindPage(L"ConfigApi"));
}

TEST_F(AnyPage, APageWaitsForNothingButTheRequestOnTheLine) {
    constexpr int kScanned = 40425;  // of the page before; the status bar waits for its turn meanwhile
    ASSERT_NO_FATAL_FAILURE(Connect({}, ModbusRtu));
    CloseAllViews();
    Choose(ID_CONFIGURATION);
    Open(L"ConfigSensor");
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = std::chrono::milliseconds(300)});
    PostMessage(app.mainFrame, WM_DEVICE_STATUS_CHANGED);
    // The order of the two waits matters. The status bar has begun its reading, then a request of
    // the sensor page's scan is on the line, so both have more to ask when the tab changes.
    ASSERT_TRUE(Wait([&] { return transmitter->requests().back().first == 30419; }));
    ASSERT_TRUE(Wait([&] { return transmitter->requests().back().first == kScanned; }));
    transmitter->ForgetRequests();
    Open(L"ConfigSpecialUnits");
    // The log was emptied just before, so its front is what came next: the new page's own read,
    // ahead of the rest of the scan and of the status bar.
    EXPECT_EQ(transmitter->requests().front().first, 40052);
}

TEST_F(AnyPage, KavikHasCommandsOfItsOwnForTheViscosityFactor) {  // though it isn't offered the tab
    // Static, because the local page class below may not use automatic variables of the function
    // around it.
    static constexpr ::Line kFactor[] = {Row(edit(ViscosityDialog::CalFactor)), kPageButtons};
    static constexpr DialogTemplate kViscosity{9002, L"Viscosity", kFactor};
    struct Viscosity : PageOf<ConfigViscosityTarnGroup> {
        Viscosity() : PageOf(kViscosity, DWORD(0)) {}
    };
    // Stands in for the sensor page to get a tab for this device.
    const Substitute<Viscosity> page("ConfigSensor");
    ASSERT_NO_FATAL_FAILURE(Configure({.type = DeviceType::Kavikc}, HartRs485));
    Screen s = Open(L"ConfigSensor");
    EXPECT_GT(Asked(250), 0);
    s.type(ViscosityDialog::CalFactor, L"1.2345");
    EXPECT_EQ(Apply(s).size(), 1u);
    EXPECT_THAT(transmitter->writes(), ElementsAre(testing::Field(&ReceivedRequest::command, 249)));
    EXPECT_EQ(s.text(ViscosityDialog::CalFactor), L"1.2345");
    TakeMessages();
}

TEST_F(AnyPage, AWizardsPageStaysActiveAndCancelAsksAboutUnsavedResults) {
    ASSERT_NO_FATAL_FAILURE(ConnectTo({}, HartRs485));
    CloseAllViews();
    TestPage first;
    // The same dialog without a group. No rule about values applies here, so Unbound is enabled,
    // unlike on a page with a group.
    ConfigPage second(kDialog, 0);
    // Declared after its pages, so it is destroyed before them.
    QorPropertySheet wizard(L"Wizard");
    wizard.SetWizardMode();
    wizard.AddPage(first);
    wizard.AddPage(second);
    // Registered beforehand because DoModal doesn't return until the dialog has closed. The steps
    // run while it is open.
    ExpectDialog([&](CWnd& w) {
        EXPECT_NE(Screen{first}.text(Damping), L"") << "the first poll fills it before it is shown";
        Screen{w}.click(ID_WIZNEXT);
        // In a wizard the page left behind keeps its group active, unlike a tab of the
        // configuration window.
        EXPECT_TRUE(first.GetGroup()->IsMeantToBeActive());
        EXPECT_TRUE(Screen{second}.enabled(Unbound));
        ConfigPage::isVerificationDataHeld = true;
        // One answer for each attempt to leave. No keeps the wizard and the held data, then Escape
        // asks again, and Yes closes the wizard and clears the flag.
        AnswerMessages({IDNO, IDYES});
        Screen{w}.click(IDCANCEL);
        EXPECT_TRUE(ConfigPage::isVerificationDataHeld);
        Screen{second}.key(Unbound, VK_ESCAPE);
    });
    EXPECT_EQ(wizard.DoModal(), IDCANCEL);
    EXPECT_EQ(TakeMessages().size(), 2u);
    EXPECT_FALSE(ConfigPage::isVerificationDataHeld);
}
