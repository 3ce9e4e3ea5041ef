// The batcher and the filler.
#include "client/device/delivery/pause.h"
#include "client/views/monitoring/batch/filler.h"
#include "client/views/monitoring/totalizer.h"
#include "platform/ui/readout.h"
#include "tests/client/views/monitoring/watching.h"
#include <cmath>
#include <gmock/gmock.h>
#include <set>

namespace {
using namespace std::chrono_literals;
using namespace BatchDialog;
using Ids = std::set<int>;
// Start gets these with 110 and 111 where a test needs both outputs; with the first alone the
// batcher shows a message about its outputs.
constexpr const char *kFirstOutput = "wnc41151_DiscreteOutput1Assignment",
                     *kSecondOutput = "wnc41153_DiscreteOutput2Assignment";

/// The flow is 250 g/s, the first preset's target 5000 g.
class Batches : public Watching {
protected:
    // For views only: HurryView needs the one that the command has opened.
    void Open(int command) {
        Choose(command);
        HurryView();
    }
    // Looks only at controls that are shown. A set of ids lets the tests compare without regard to
    // the order on the screen.
    template <class Condition>
    Ids Those(Condition condition) {
        Ids ids;
        for (CWnd* control : View()->Items())
            if (control->IsShown() && condition(control)) ids.insert(control->GetDlgCtrlID());
        return ids;
    }
    // What the user could press now. Apply is left out, so no expected set may name it.
    Ids Buttons() {
        return Those([&](CWnd* c) {
            return c->GetNative() == Native::Button && c->IsWindowEnabled() && c->GetDlgCtrlID() != ApplyButton;
        });
    }
    // The cast comes first, so that a colour is asked only of controls that are lights.
    Ids Lights(Color color = Red) {
        return Those(
            [&](CWnd* c) { return dynamic_cast<QorOnOffPic*>(c) && ColorOf(*View(), c->GetDlgCtrlID()) == color; });
    }
    // Waits for the moment when the total, the enabled buttons and the red lights all fit
    // together, as they may be refreshed one after the other. The sets must match exactly: one
    // more button or light fails, too. What was shown last is put into the failure.
    testing::AssertionResult Stands(double total, const Ids& buttons, const Ids& red) {
        if (Wait([&] { return Holds(Total, total) && Buttons() == buttons && Lights() == red; }))
            return testing::AssertionSuccess();
        return testing::AssertionFailure()
               << See().text(Total) << testing::PrintToString(Buttons()) << testing::PrintToString(Lights());
    }
    // Looks once, without waiting. An empty field counts as not equal, since std::stod would throw
    // on it; the tolerance allows for the rounding of the display.
    bool Holds(int control, double value) {
        const CString text = See().text(control);
        return !text.empty() && std::abs(std::stod(text) - value) < 0.01;
    }
    // Like Holds, but gives the view time to read the value.
    bool Shows(int control, double value) {
        return Wait([&] { return Holds(control, value); });
    }
    // Waits for the whole text, not a part of it.
    bool Says(int control, const CString& text) {
        return Wait([&] { return See().text(control) == text; });
    }
};

// Takes a batch through start, stop, resume, end by target and reset, then a second one through an
// early end. The simulated time moves only by Advance, so the totals can be worked out from the
// flow.
TEST_F(Batches, ABatchReachesItsTargetOverModbus) {
    using namespace BatcherDialog;
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Pike, 70, ModbusRtu, {{kFirstOutput, 110}, {kSecondOutput, 111}}));
    Open(ID_RUN_BATCHER);
    ASSERT_TRUE(Stands(0, {ResetButton, StartButton}, {ReadyToStart}));
    EXPECT_TRUE(Says(TargetUnit, L"g"));
    EXPECT_EQ(See().text(Target), L"5000.00");
    EXPECT_FALSE(See().shown(InfoMessage));
    See().click(StartButton);
    // 4 s at 250 g/s give 1000 g.
    transmitter->Advance(4s);
    ASSERT_TRUE(Stands(1000, {StopButton}, {Batching, Pump, PrimaryValve, SecondaryValve}));
    See().shot("batcher");
    See().click(StopButton);
    // The same 4 s while stopped must add nothing.
    transmitter->Advance(4s);
    ASSERT_TRUE(Stands(1000, {ResetButton, ResumeButton, EndButton}, {}));
    See().click(ResumeButton);
    // 14 s add 3500 g to the 1000 g. At 4500 g the primary valve is closed already, while the
    // batch still runs through the secondary one.
    transmitter->Advance(14s);
    ASSERT_TRUE(Stands(4500, {StopButton}, {Batching, Pump, SecondaryValve}));
    // Another 3500 g would make 8000 g; the total has to stop at the target of 5000 g.
    transmitter->Advance(14s);
    ASSERT_TRUE(Stands(5000, {ResetButton}, {BatchEnded}));
    See().click(ResetButton);
    ASSERT_TRUE(Stands(0, {ResetButton, StartButton}, {ReadyToStart}));

    // The pick alone changes nothing yet; Apply sends it and asks first, which is why the messages
    // are taken.
    See().pick(Preset, L"Preset 2");
    See().click(ApplyButton);
    TakeMessages();
    EXPECT_TRUE(Shows(Target, 6000));
    See().click(StartButton);
    transmitter->Advance(1s);
    ASSERT_TRUE(Stands(250, {StopButton}, {Batching, Pump, PrimaryValve, SecondaryValve}));
    See().click(StopButton);
    ASSERT_TRUE(Stands(250, {ResetButton, ResumeButton, EndButton}, {}));
    See().click(EndButton);
    // With this setting an ended batch needs no reset: Start is offered at once, although the
    // total still stands at 250.
    transmitter->Set("b00202_EnableDiscreteBatchResetOnStart", 1);
    EXPECT_TRUE(Stands(250, {StartButton}, {BatchEnded, ReadyToStart}));

    using namespace InventoryDialog;
    Open(ID_BATCHER_INVENTORIES);
    // The inventories count by preset, from index 0: 5000 g from the first batch and 250 g from
    // the one that was ended early.
    EXPECT_TRUE(Shows(InventoryOf(0), 5000) && Shows(InventoryOf(1), 250) && Says(UnitOf(5), L"g"));
    See().shot("inventory");
    See().click(ResetButtonOf(1));
    // Resetting one preset's inventory must leave the other's.
    EXPECT_TRUE(Shows(InventoryOf(1), 0) && Holds(InventoryOf(0), 5000));
}

// A number is typed with the unit that the screen shows. If the transmitter's unit changes before
// Apply, the same number would mean another amount, so it must be refused.
TEST_F(Batches, ATargetIsNotWrittenInAnotherUnit) {
    constexpr const char *kTarget = "sfp41289_DiscreteBatchCurrentTarget",
                         *kUnit = "wnc40039_StdOrSpclMassFlowRateUnitCode";
    constexpr int kKilogramsPerSecond = 73;
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Pike, 70, ModbusRtu));
    Open(ID_RUN_BATCHER);
    ASSERT_TRUE(Says(TargetUnit, L"g"));
    See().type(Target, L"700");
    // Changed behind the view's back, after 700 was typed as grams.
    transmitter->Set(kUnit, kKilogramsPerSecond);
    See().click(ApplyButton);
    EXPECT_EQ(transmitter->Number(kTarget), 5000);
    EXPECT_THAT(TakeMessages().back(), testing::HasSubstr(L"another one now"));
    // The refused edit is dropped, and the view shows the transmitter's own target with the new
    // unit.
    EXPECT_TRUE(Says(TargetUnit, L"kg") && Shows(Target, 5000));
    // For a special unit the target takes the name of the total's unit, which has a string of its
    // own.
    transmitter->Set("str40056_SpecialMassTotalOrInventUnit_Str8", "sack");
    transmitter->Set(kUnit, 253);
    EXPECT_TRUE(Says(TargetUnit, L"sack")) << "not the flow's name";
}

// The first part applies a target and a preset together, the second has the preset changed from
// elsewhere while a target waits.
TEST_F(Batches, ATargetGoesToThePresetThatItWasTypedFor) {
    using namespace BatcherDialog;
    constexpr const char *kTarget = "sfp41289_DiscreteBatchCurrentTarget",
                         *kPreset = "w41252_DiscreteBatchCurrentPresetNumber";
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Pike, 70, ModbusRtu));
    Open(ID_RUN_BATCHER);
    ASSERT_TRUE(Shows(Target, 5000));
    See().type(Target, L"700");
    See().pick(Preset, L"Preset 2");
    See().click(ApplyButton);
    EXPECT_EQ(TakeMessages().size(), 1u) << "the question";
    // Preset 2 alone would bring its own 6000 g, so 700 here shows that the typed target was
    // written after the preset.
    EXPECT_EQ(transmitter->Number(kTarget), 700) << "the preset's own one went before";
    EXPECT_TRUE(Shows(Target, 700));

    See().type(Target, L"800");
    // Stands for a change by another master: the 800 was typed while a different preset was
    // chosen.
    transmitter->Set(kPreset, 2);
    See().click(ApplyButton);
    EXPECT_THAT(TakeMessages().back(), testing::HasSubstr(L"another one now"));
    EXPECT_EQ(transmitter->Number(kTarget), 700) << "another master has chosen another preset";
    EXPECT_TRUE(Shows(Target, 700));
}

// Start and Resume refuse while an edit hasn't been applied, as they would run with another target
// than the one on the screen. Stop and End must work regardless.
TEST_F(Batches, NothingRunsWithoutTheEditsThatWait) {
    constexpr const char* kTarget = "sfp41289_DiscreteBatchCurrentTarget";
    // Earlier requests are forgotten first, so that writes() holds only what this click has sent:
    // nothing.
    const auto expectsApply = [&](int button) {
        transmitter->ForgetRequests();
        See().click(button);
        EXPECT_THAT(TakeMessages(), testing::ElementsAre(testing::HasSubstr(L"Press Apply first"))) << button;
        EXPECT_TRUE(transmitter->writes().empty()) << button;
    };
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Pike, 70, ModbusRtu));
    Open(ID_RUN_BATCHER);
    ASSERT_TRUE(Shows(Target, 5000));
    See().type(Target, L"500");
    expectsApply(BatcherDialog::StartButton);
    See().click(ApplyButton);
    TakeMessages();
    See().click(BatcherDialog::StartButton);
    EXPECT_EQ(transmitter->Number(kTarget), 500);
    ASSERT_TRUE(Wait([&] { return See().enabled(BatcherDialog::StopButton); }));
    See().type(Target, L"600");
    // The 600 is still waiting here, and the stop goes through all the same.
    See().click(BatcherDialog::StopButton);
    ASSERT_TRUE(Wait([&] { return See().enabled(BatcherDialog::EndButton); })) << "a stop never waits";
    expectsApply(BatcherDialog::ResumeButton);
    See().click(BatcherDialog::EndButton);
    EXPECT_THAT(TakeMessages(), testing::IsEmpty());
    // The answer has to be ready before the window is closed, since closing asks the question.
    AnswerMessages({IDNO});
    Screen{*View()->GetParentFrame()}.close();
    EXPECT_THAT(TakeMessages(), testing::ElementsAre(testing::HasSubstr(L"close this window")));
    // After a No the window is still there, with its edit untouched.
    EXPECT_EQ(See().text(Target), L"600");
}

// The filler normally offers End by the state it reads. With that read failing, having begun must
// be enough to offer it.
TEST_F(Batches, WhatWasStartedCanBeStoppedThoughItsStateCantBeRead) {
    using namespace FillerDialog;
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::FjordFilling, 10, ModbusRtu));
    Open(ID_RUN_FILLER);
    ASSERT_TRUE(Wait([&] { return See().enabled(BeginFilling) && !See().enabled(EndFilling); }));
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 31256});
    // Waits until the failed read has been reported, so the click below happens when the state is
    // already unknown.
    ASSERT_TRUE(Wait([&] { return TakeMessages().size(); }));
    See().click(BeginFilling);
    transmitter->Advance(1s);
    ASSERT_TRUE(Shows(Total, 250));
    ASSERT_TRUE(See().enabled(EndFilling));
    See().click(EndFilling);
    EXPECT_EQ(transmitter->Number("b00100"), 0);
}

// After Begin the transmitter still reports the old state for a while; a view that trusted it
// would take End away again.
TEST_F(Batches, AFillingWhoseStateShowsLateCanBeEndedAtOnce) {
    using namespace FillerDialog;
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::FjordFilling, 10, ModbusRtu));
    transmitter->Tell("latestate 1");
    Open(ID_RUN_FILLER);
    const auto isIdle = [&] { return See().enabled(BeginFilling) && !See().enabled(EndFilling); };
    ASSERT_TRUE(Wait(isIdle));
    See().click(BeginFilling);
    // Used as a marker: once the new target is on the screen, the view has been through a round of
    // reading since the click.
    transmitter->Set("sfp41289_DiscreteBatchCurrentTarget", 1000);
    ASSERT_TRUE(Shows(Target, 1000)) << "the state has been read, too";
    EXPECT_TRUE(See().enabled(PauseFilling) && See().enabled(EndFilling));
    transmitter->Advance(2s);
    EXPECT_TRUE(Wait([&] { return Buttons() == Ids{PauseFilling, EndFilling}; }));
    // The target is 1000 g now, reached after 4 s at 250 g/s; 2 s and 4 s are enough.
    transmitter->Advance(4s);
    ASSERT_TRUE(Wait(isIdle));

    transmitter->RefuseWrites();
    See().click(BeginFilling);
    EXPECT_EQ(TakeMessages().size(), 1u);
    // A refused write doesn't take End away at once; only when time has passed without the state
    // changing does the view return to idle.
    EXPECT_TRUE(See().enabled(EndFilling));
    AdvanceClock(3000);
    EXPECT_TRUE(Wait(isIdle)) << "it hasn't begun";
}

/// It stores each index by which the log is read.
TEST_F(Batches, AFillingIsBegunAndEndedWhileTheAlarmLogKeepsTheTransmitterBusy) {
    using namespace FillerDialog;
    ASSERT_NO_FATAL_FAILURE(Connect({.type = DeviceType::FjordFilling, .revision = 10}, ModbusRtu));
    Open(ID_RUN_FILLER);
    ASSERT_TRUE(Wait([&] { return See().enabled(BeginFilling); }));
    transmitter->Tell("storing 0.05");
    // Prepare sets the pauses to 0; here they must take some time, so that the log's reading and
    // the clicks get in each other's way.
    SetPauseScale(0.1);
    // The log is opened first and the filler chosen again, so the clicks below go to the filler.
    Choose(ID_ALARM_LOG);
    Choose(ID_RUN_FILLER);
    for (int i = 0; i < 5; ++i)
        for (const int button : {BeginFilling, EndFilling}) {
            ASSERT_TRUE(Wait([&] { return See().enabled(button); }));
            See().click(button);
            EXPECT_EQ(TakeMessages(), std::vector<CString>());
            // Checked without waiting: when the click returns, the coil is 1 after Begin and 0
            // after End.
            EXPECT_EQ(transmitter->Number("b00100"), button == BeginFilling);
        }
}

TEST_F(Batches, ADoubleClickFillsOnce) {
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::FjordFilling, 10, ModbusRtu));
    Open(ID_RUN_FILLER);
    // Waits for the first values, so that their reading is over before the requests are counted.
    ASSERT_TRUE(Shows(Target, 5000));
    transmitter->ForgetRequests();
    See().doubleClick(FillerDialog::BeginFilling);
    EXPECT_EQ(transmitter->writes().size(), 1u) << "the first may have reached a small target by now";
}

// For commands that must not be sent twice: if only the answer was lost, a repeated start or reset
// would act again.
struct Unanswered : Batches, testing::WithParamInterface<Technician::Line> {
    /// The transmitter acts, but its answer is lost.
    void ExpectOnce(int button) {
        AdvanceClock(20000);  // a view holds the mouse until its first values
        ASSERT_TRUE(Wait([&] { return See().enabled(button); }));
        transmitter->ForgetRequests();
        // Only one write goes unanswered. A repeat would be answered, and would show as a second
        // write below.
        transmitter->Misbehave({.kind = Misbehaviour::Silence, .times = 1, .writes = true});
        See().click(button);
        EXPECT_EQ(transmitter->writes().size(), 1u) << button;
        const std::vector<CString> messages = TakeMessages();
        // The user has to be told that the command may have worked, not that it failed.
        EXPECT_TRUE(messages.size() == 1 && messages[0].find(L"may have") != CString::npos) << button;
    }
};
TEST_P(Unanswered, AStartOrResetGoesOutOnceAndMayHaveActed) {
    using namespace BatcherDialog;
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Pike, 70, GetParam(), {{kFirstOutput, 110}, {kSecondOutput, 111}}));
    Open(ID_RUN_BATCHER);
    ExpectOnce(StartButton);
    // The lost answer didn't undo the start: the state that is read afterwards shows the batch
    // running.
    ASSERT_TRUE(Wait([&] { return Lights().contains(Batching) && See().enabled(StopButton); }));
    transmitter->Advance(1s);
    // The opposite rule for a stop: sending it twice does no harm, so a missing or damaged answer
    // is met by a repeat and no message.
    for (const auto fault : {Misbehaviour::Silence, Misbehaviour::ChangedByte}) {
        transmitter->Misbehave({.kind = fault, .times = 1, .writes = true});
        See().click(StopButton);
        EXPECT_EQ(TakeMessages().size(), 0u) << "a stop is repeated";
        ExpectOnce(ResumeButton);
        ASSERT_TRUE(Wait([&] { return See().enabled(StopButton); }));
    }
    // Without a number of times the fault lasts until Behave, so the repeats of the stop run out
    // and the user must press again.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .writes = true});
    See().click(StopButton);
    EXPECT_THAT(TakeMessages(), testing::ElementsAre(testing::HasSubstr(L"Press \"Stop Batch\" again")));
    transmitter->Behave();
    Open(ID_TOTALIZER_CONTROL);
    // A totalizer reset follows the same rule as a start.
    ExpectOnce(TotalizerDialog::kPikeAll.reset);
}
INSTANTIATE_TEST_SUITE_P(, Unanswered, testing::Values(Technician::ModbusRtu, Technician::HartRs485));

// Over HART the buttons don't follow the batch's state: the full set stays enabled throughout, and
// the lights that can't be known stay grey.
TEST_F(Batches, OverHartEveryButtonIsOffered) {
    using namespace BatcherDialog;
    const Ids all = {ResetButton, StartButton, StopButton, ResumeButton, EndButton};
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Pike, 70, HartRs485));
    Open(ID_RUN_BATCHER);
    ASSERT_TRUE(Stands(0, all, {}));
    EXPECT_TRUE(Says(TotalUnit, L"g"));
    EXPECT_EQ(Lights(Grey), (Ids{AocCalibrationActive, BatchEnded, ReadyToStart}));
    EXPECT_TRUE(View()->Item<CEdit>(Target)->IsReadOnly() && !See().enabled(InhibitBatch));
    See().pick(Preset, L"Preset 3");
    See().click(ApplyButton);
    TakeMessages();
    EXPECT_TRUE(Shows(Target, 7000));
    See().click(StartButton);
    transmitter->Advance(2s);
    ASSERT_TRUE(Stands(500, all, {Batching, Pump, PrimaryValve, SecondaryValve}));
    See().shot("batcherhart");
    // Starting from 500 g, only the first Resume adds anything, 2 s or 500 g. The Resume after End
    // has no batch to go on with, so the total stays at 1000.
    for (const int button : {StopButton, ResumeButton, EndButton, ResumeButton}) {
        See().click(button);
        transmitter->Advance(2s);
    }
    ASSERT_TRUE(Stands(1000, all, {}));
    See().click(ResetButton);
    // Right after the reset the old total may still be there, but then it must be marked as stale.
    EXPECT_TRUE(IsStale(*View()->GetDlgItem(Total)) || std::stod(See().text(Total)) == 0) << "the former total";
    EXPECT_TRUE(Shows(Total, 0));

    using namespace InventoryDialog;
    Choose(ID_BATCHER_INVENTORIES);
    // The batch ran with Preset 3, which is index 2; a preset that wasn't used stays at 0.
    EXPECT_TRUE(Shows(InventoryOf(2), 1000) && Shows(InventoryOf(5), 0) && Says(UnitOf(0), L"g"));
    EXPECT_EQ(Buttons(), Ids());

    Open(ID_RUN_BATCHER);
    ASSERT_TRUE(Shows(Total, 0));
    transmitter->Unplug();
    // Without a connection no light may keep its last colour: all ten turn grey.
    EXPECT_TRUE(Wait([&] { return See().shown(TemplateWithAdvice::Advice) && Lights(Grey).size() == 10; }));
    EXPECT_EQ(TakeMessages(), std::vector<CString>()) << "the banner says it";
}

// Covers three kinds of trouble: an output that isn't assigned, a write that is refused, and a
// read that keeps failing.
TEST_F(Batches, TellsWhatIsNotSetUpAndAFailureOnce) {
    using namespace BatcherDialog;
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Pike, 70, ModbusRtu, {{kFirstOutput, 110}}));
    Open(ID_RUN_BATCHER);
    EXPECT_TRUE(Wait([&] { return See().text(InfoMessage).find(L"DOs are not") != CString::npos; }));
    See().shot("batcherwithoutoutputs");
    transmitter->RefuseWrites();
    See().click(StartButton);
    EXPECT_EQ(TakeMessages().size(), 1u);
    transmitter->RefuseWrites(false);
    See().click(StartButton);
    ASSERT_TRUE(Wait([&] { return Buttons() == Ids{StopButton}; }));

    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 202});
    std::size_t boxes = 0;
    // Collects the messages while waiting; the sum turns true with the first one.
    ASSERT_TRUE(Wait([&] { return boxes += TakeMessages().size(); }));
    // The totals need further rounds of reading, in which the fault occurs again. It still mustn't
    // bring another message.
    for (const double total : {250, 500}) {
        transmitter->Advance(1s);
        ASSERT_TRUE(Shows(Total, total));
    }
    EXPECT_EQ(boxes + TakeMessages().size(), 1u);
    // The button is kept from before the fault, so the running batch can be stopped.
    EXPECT_EQ(Buttons(), Ids{StopButton});
    transmitter->Behave();
    transmitter->Set("wnc41251_DiscreteBatchFlowSource", 251);
    EXPECT_TRUE(Says(InfoMessage, L"Info Msg: Flow Source is not configured."));
}

TEST_F(Batches, TheFillerFillsPurgesAndCleans) {
    using namespace FillerDialog;
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::FjordFilling, 10, ModbusRtu,
                                  {{kSecondOutput, 111}, {"b00111_EnableBlowout", 1}, {"b00200_ClearCycleMode", 1}}));
    const Ids idle = {BeginFilling,  BeginPurge,      ResetCount, OverrideBlockedStart,
                      BeginCleaning, ResetStatistics, ResetTotal};
    Open(ID_RUN_FILLER);
    ASSERT_TRUE(Stands(0, idle, {}));
    See().click(BeginFilling);
    // No waiting here: the click itself must switch the buttons.
    EXPECT_EQ(Buttons(), (Ids{PauseFilling, EndFilling})) << "at once";
    transmitter->Advance(4s);
    ASSERT_TRUE(Stands(1000, {PauseFilling, EndFilling}, {Filling, PrimaryValve, SecondaryValve}));
    See().click(PauseFilling);
    ASSERT_TRUE(Stands(1000, {ResumeFilling, EndFilling, ResetStatistics, ResetTotal}, {}));
    See().click(ResumeFilling);
    // 1000 g and 30 s at 250 g/s would make 8500 g; the filling ends at 5000.
    transmitter->Advance(30s);
    ASSERT_TRUE(Stands(5000, idle, {}));
    See().click(BeginFilling);
    transmitter->Advance(4s);
    ASSERT_TRUE(Stands(1000, {PauseFilling, EndFilling}, {Filling, PrimaryValve, SecondaryValve}));
    See().click(EndFilling);
    ASSERT_TRUE(Stands(1000, idle, {}));
    // The two fillings gave 5000 and 1000 g: the average is 3000, and the variance (2000² + 2000²)
    // / 2 = 4,000,000. The time is that of the last filling, 4 s.
    EXPECT_TRUE(Shows(FillCount, 2) && Shows(FillTime, 4) && Shows(Average, 3000) && Shows(Variance, 4e6));
    See().shot("filler");

    See().click(BeginPurge);
    // A purge opens only the secondary valve, and the total stays as it was.
    ASSERT_TRUE(Stands(1000, {EndPurge, EndFilling, ResetStatistics, ResetTotal}, {Purging, SecondaryValve}));
    See().click(EndPurge);
    ASSERT_TRUE(Stands(1000, idle, {}));
    See().click(BeginCleaning);
    ASSERT_TRUE(Stands(1000, {EndCleaning, ResetStatistics, ResetTotal}, {Cleaning, PrimaryValve, SecondaryValve}));
    See().click(EndCleaning);
    ASSERT_TRUE(Stands(1000, idle, {}));
    See().click(ResetCount);
    // The three resets are separate: this one leaves the average, the next one the total.
    EXPECT_TRUE(Shows(FillCount, 0) && Holds(Average, 3000));
    See().click(ResetStatistics);
    EXPECT_TRUE(Shows(Average, 0) && Holds(Total, 1000));
    See().click(ResetTotal);
    EXPECT_TRUE(Shows(Total, 0));
}

TEST_F(Batches, TheFillerTrainsItsCompensationAlsoWithoutOpenNumbers) {
    using namespace FillerDialog;
    // Must come before Start, which would otherwise enter the numbers.
    entersNumbers = false;
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Brent, 44, ModbusRtu, {{"b00205_EnableDiscreteBatchAOC", 1}}));
    Open(ID_RUN_FILLER);
    ASSERT_TRUE(Says(InfoMessage, L"Info Msg: DO is not assgined for control function (Secondary Valve)."));
    EXPECT_EQ(Lights(Grey).size(), 2u);
    EXPECT_TRUE(See().shown(TemplateWithAdvice::NumberAdvice) && !See().enabled(AocCoefficient) &&
                !See().enabled(SaveAocCal));
    const auto placeOf = [&](int control) { return View()->GetDlgItem(control)->GetWindowRect(); };
    // A fixed size, so that the places compared below don't depend on the window's first size.
    View()->GetParentFrame()->MoveWindow({0, 0, 1000, 700});
    EXPECT_LE(placeOf(InfoMessage).bottom, placeOf(TemplateWithAdvice::NumberAdvice).top) << "both can be read";
    const CRect apply = placeOf(ApplyButton);
    See().click(StartAocCal);
    ASSERT_TRUE(Wait([&] { return Lights() == Ids{AocCalibrationActive} && !See().enabled(StartAocCal); }));
    See().shot("fillerwithoutnumbers");
    See().click(SaveAocCal);
    // Gives the secondary valve its output, so the reason for the message goes away.
    transmitter->Set("wnc40012_PrimaryMAOVariableCode", 111);
    EXPECT_TRUE(Wait([&] { return Lights().empty() && !See().shown(InfoMessage); }));
    // The message has gone, but the controls must not move under the user's mouse.
    EXPECT_EQ(placeOf(ApplyButton), apply);
}
}  // namespace
