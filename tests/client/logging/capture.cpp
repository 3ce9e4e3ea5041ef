// The transmitter's own capture, and the switch for custody transfer.
#include "catalogue/variables.h"
#include "client/device/delivery/lineuse.h"
#include "client/logging/custodytransfer.h"
#include "client/logging/devicedatalogger.h"
#include "client/shell/app/commands.h"
#include "platform/base/registry.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include "tests/client/logging/logging.h"
#include <algorithm>
#include <cstring>
#include <fstream>
#include <thread>

namespace {
using namespace CaptureDialog;
using namespace std::chrono_literals;

constexpr const char* kDensityUnit = "wnc40040_DensityUnitCode";
constexpr int kKgPerM3 = 92;

// The transmitter's clock stands still here, so a capture goes on only when a test calls Advance.
// SetUp ends with the capture window open, its slots read and the complete lamp lit, which the
// tests take as their starting point.
struct Capturing : Logging {
    void SetUp() override {
        ASSERT_NO_FATAL_FAILURE(ConnectTo({.link = registry.folder() / "line", .clockRuns = false}, ServicePort));
        Choose(ID_DEVICE_DATA_CAPTURE);
        AwaitSlots();
        ASSERT_TRUE(IsLit(CompleteLamp));
    }
    // The notice is shown while slots are being read or written, so its empty text marks the end
    // of that work. RunPending then handles what is still queued, such as the enabling of fields,
    // before a test looks at them.
    void AwaitSlots() {
        EXPECT_TRUE(Wait([&] { return See().text(SlotNotice).empty(); }));
        RunPending();
    }
    void ChooseTrigger(const CString& name) {
        See().pick(TriggerNumber, name);
        AwaitSlots();
    }
    void Apply() {
        See().click(ApplyButton);
        AwaitSlots();
    }
    // State 0 is the lit one. The call waits for it, so it suits a lamp that is expected to come
    // on; to find that a lamp is off would take the whole waiting time.
    bool IsLit(int lamp) {
        return Wait([&] { return View()->Item<QorOnOffPic>(lamp)->GetState() == 0; });
    }
    // An empty list of names selects every row. Rows that aren't named are deselected, so nothing
    // from an earlier choice is added along with the new one.
    void Select(const Texts& names) {
        CListCtrl& list = *View()->Item<CListCtrl>(SourceList);
        for (int row = 0; row < list.GetItemCount(); ++row)
            list.SetSel(row, names.empty() || std::ranges::count(names, list.GetItemText(row, 0)));
        See().click(CaptureDialog::Add);
    }
};

TEST_F(Capturing, IsSetUpTriggeredAndSaved) {
    EXPECT_FALSE(See().enabled(SampleCount) || See().enabled(CaptureDialog::ClearAll)) << "trigger 0 is the factory's";
    EXPECT_EQ(See().text(TotalMemory), L"100000");
    See().shot("capture-complete");
    ChooseTrigger(L"Trigger 3");
    EXPECT_FALSE(See().enabled(SaveToFile));
    Select({L"Mass Total", L"Density"});
    See().pick(KindA, L"After X Seconds (8)");
    See().type(ValueA, L"70000");
    See().type(SampleEvery, L"50");
    See().type(SampleCount, L"5");
    See().shot("capture-edited");
    EXPECT_EQ(CrowdedIds(*View()), std::vector<int>());
    AnswerMessages({IDYES});
    Apply();
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_EQ(transmitter->Number("dw42815_TriggerValue_A"), 70000);
    // The first step ends a second short of the 70000, the second one 0.1 s past it. The lamp is
    // thus seen while the five samples are still being taken, and the next 10 s are ample for the
    // rest.
    transmitter->Advance(69'999s);
    transmitter->Advance(1100ms);
    EXPECT_TRUE(IsLit(TakingDataLamp));
    transmitter->Advance(10s);
    ASSERT_TRUE(IsLit(CompleteLamp));

    See().click(SaveToFile);
    const std::vector<Texts> rows = ReadCsv(Path());
    ASSERT_EQ(rows.size(), 6u);
    // Five samples half a second apart span 4 x 0.5 = 2 s, so the last one, in row 5 below the
    // heading, bears the start's time plus 2. Row 4 is half a second earlier and therefore ends
    // with .500.
    const CTime last(std::int64_t(transmitter->Number("dw42821_TriggerDataStorageStarted")) + 2);
    EXPECT_EQ((Texts{rows[5][0], rows[5][1]}),
              (Texts{last.Format(L"%-m/%-d/2010"), GetTimeFormat(last.GetAsSystemTime()) + L".000"}));
    EXPECT_TRUE(rows[4][1].ends_with(L".500"));
    // The order of the two variables isn't fixed here. They stand in columns 2 and 3, so 5 -
    // density is the column of the other one: 2 gives 3, and 3 gives 2.
    const auto density = std::size_t(std::ranges::find(rows[0], L"Density (g/cm3)") - rows[0].begin());
    ASSERT_EQ(rows[0].size(), 4u);
    EXPECT_EQ(rows[5].at(density), L"0.99800");
    EXPECT_GT(std::stod(rows[5][5 - density]), 1e7);

    See().click(FileChoiceRows::DifButton);
    See().click(SaveToFile);
    EXPECT_TRUE(
        ReadUtf16(Path("log.dif"))
            .starts_with(
                L"TABLE\r\n0,1\r\n\"Data Logged\"\r\nVECTORS\r\n0,1\r\n\"\"\nTUPLES\r\n0,4\r\n\"\"\r\nDATA\r\n0,0\r\n"
                L"\"\"\r\n-1,0\r\nBOT\r\n1,0\r\n\"Date\"\r\n"));
    // Without this, the writes of Apply would still be in the record, and the check after the
    // answer No would fail.
    transmitter->ForgetRequests();
    // The first click on the reset is answered with No and must write nothing; the second one is
    // answered with Yes and leads to the awaiting lamp.
    AnswerMessages({IDNO, IDYES});
    See().click(ResetTrigger);
    EXPECT_TRUE(transmitter->writes().empty()) << "the samples are still there";
    See().click(ResetTrigger);
    EXPECT_TRUE(IsLit(AwaitingLamp));
    EXPECT_EQ(TakeMessages().size(), 2u);
}

TEST_F(Capturing, AUnitThatChangesAmongTheSamplesIsTold) {
    transmitter->Set(kDensityUnit, 199);
    ChooseTrigger(L"Trigger 3");
    Select({L"Density"});
    See().pick(KindA, L"At Once (6)");
    See().type(SampleCount, L"6");
    AnswerMessages({IDYES});
    Apply();
    TakeMessages();
    transmitter->Advance(1s);
    ASSERT_TRUE(IsLit(TakingDataLamp));
    // Some of the six samples have been taken by now and others are still to come, so one column
    // would mix two units. The heading keeps the first unit, and a single message tells of the
    // change.
    transmitter->Set(kDensityUnit, kKgPerM3);
    transmitter->Advance(10s);
    ASSERT_TRUE(IsLit(CompleteLamp));
    See().click(SaveToFile);
    EXPECT_EQ(ReadCsv(Path())[0][2], L"Density (Unit 199)") << "one that has no name";
    EXPECT_EQ(TakeMessages().size(), 1u);
}

TEST_F(Capturing, OffersWhatTheOptionsAllow) {
    ChooseTrigger(L"Trigger 3");
    See().pick(KindA, L"PV Above F (0)");
    See().pick(VariableA, L"API: CTL");
    transmitter->Set("b00072_EnableAPI2540", 0);
    // The message is only queued here. The window handles it while the Wait below runs, which is
    // why the list is polled rather than looked at once.
    PostMessage(app.mainFrame, WM_DEVICE_STATUS_CHANGED);
    const auto offers = [&](const CString& name) {
        const CListCtrl& list = *View()->Item<CListCtrl>(SourceList);
        for (int row = 0; row < list.GetItemCount(); ++row)
            if (list.GetItemText(row, 0) == name) return true;
        return false;
    };
    EXPECT_TRUE(Wait([&] { return !offers(L"API: CTL"); }));
    EXPECT_TRUE(offers(L"Temperature"));
    EXPECT_EQ(TakeMessages().size(), 1u) << "the user's choice has gone";
}

TEST_F(Capturing, ATransmitterThatIsBusyWithAnIndexIsWaitedFor) {
    // The two refusals must lead to new attempts instead of a lost sample: 60 samples and the
    // heading make 61 rows.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .times = 2, .address = 42834});
    See().click(SaveToFile);
    EXPECT_EQ(ReadCsv(Path()).size(), 61u);
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .times = 2, .address = 42831});
    ChooseTrigger(L"Trigger 3");
    EXPECT_TRUE(See().enabled(CaptureDialog::ClearAll)) << "its variables were read";
}

TEST_F(Capturing, ASlotWaitsForABusyTransmitterThoughAnotherWindowOpens) {
    ChooseTrigger(L"Trigger 3");
    Select({L"Density"});
    transmitter->ForgetRequests();
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .times = 2, .address = 42832});
    AnswerMessages({IDYES});
    See().click(ApplyButton);
    // Waits until the slot has been refused at least once, so that the other window's need for the
    // line falls between the refusal and the next attempt.
    ASSERT_TRUE(Wait([&] { return std::ranges::count(transmitter->requests(), true, &ReceivedRequest::isRefused); }));
    {
        const LineUse opening(Need::Opening);
        // The result is ignored on purpose: this only leaves time for other requests while the
        // opening holds the line. The use ends with the block, and AwaitSlots must then see the
        // slot's write completed.
        Wait([&] { return transmitter->requests().back().first != 42832; }, 2);
    }
    AwaitSlots();
    EXPECT_EQ(TakeMessages().size(), 1u) << "the question";
    EXPECT_EQ(transmitter->Number("w42832_TriggerStorageTypeValue[0]"), Variable::Density);
}

TEST_F(Capturing, WhileTheSlotsAreReadOrWrittenTheFieldsAreLockedAndKeepTheirEdits) {
    // The delay keeps the reading and writing of the slots going long enough to look at the window
    // in between.
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = 10ms});
    // Each visit to a slot begins with a write of its index to 42831, so counting these tells how
    // far the window has come.
    const auto slots = [&] { return std::ranges::count(transmitter->writes(), 42831, &ReceivedRequest::first); };
    transmitter->ForgetRequests();
    See().pick(TriggerNumber, L"Trigger 3");
    EXPECT_LT(slots(), 20) << "the window doesn't wait for them";
    EXPECT_FALSE(See().enabled(TriggerNumber) || See().enabled(ApplyButton) || See().enabled(SampleCount));
    See().shot("capture-reading");
    AwaitSlots();
    Select({L"Density"});
    See().type(SampleCount, L"7");
    transmitter->ForgetRequests();
    See().click(ApplyButton);
    EXPECT_FALSE(See().enabled(SampleCount) || See().enabled(CaptureDialog::Add));
    // The silence has to begin after some slots are done and before the last one. If it began
    // earlier, nothing would have been written by halves.
    ASSERT_TRUE(Wait([&] { return slots() > 5; }));
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .writes = true, .address = 42831});
    AwaitSlots();
    EXPECT_EQ(TakeMessages().size(), 2u) << "the question, and the failure";
    EXPECT_NE(transmitter->Number("w42807_NumSamplesInBuffer"), 7) << "it would go on with half of the variables";
    transmitter->Behave();
    // The whole setup has to be written again, including what went through before the failure. The
    // one message is the question; a second would be another failure.
    Apply();
    EXPECT_EQ(TakeMessages().size(), 1u) << "nothing counted as written";
    EXPECT_EQ(transmitter->Number("w42807_NumSamplesInBuffer"), 7);
}

TEST_F(Capturing, WhatIsAppliedArrivesAsAWholeAlthoughTheWindowIsClosedAtOnce) {
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = 5ms});
    ChooseTrigger(L"Trigger 3");
    Select({L"Density"});
    See().type(SampleCount, L"7");
    // Kept only for comparison with the view that is current later. It isn't dereferenced, as the
    // window may be gone by then.
    const CFormView* const capture = View();
    See().click(ApplyButton);
    See().click(CloseWindow);
    EXPECT_TRUE(Wait([&] { return View() != capture; }));
    EXPECT_EQ(TakeMessages().size(), 1u) << "only the question before";
    EXPECT_EQ(transmitter->Number("w42832_TriggerStorageTypeValue[0]"), Variable::Density);
    EXPECT_EQ(transmitter->Number("w42807_NumSamplesInBuffer"), 7);
}

TEST_F(Capturing, ATriggerThatAnotherMasterChoosesMeanwhileKeepsItsVariables) {
    ChooseTrigger(L"Trigger 3");
    Select({L"Density"});
    // The trigger index turns to 4 while Apply is at work on the slots. Density was meant for
    // trigger 3, so it must not land in trigger 4, whose value has to stay None.
    transmitter->Tell("afterwards w42800_TriggerIndex 4 w42831_TriggerStorageTypeIndex");
    Apply();
    EXPECT_EQ(TakeMessages().size(), 2u) << "the question, and the failure";
    EXPECT_EQ(transmitter->Number("w42800_TriggerIndex"), 4);
    EXPECT_EQ(transmitter->Number("w42832_TriggerStorageTypeValue[0]"), Variable::None);
}

TEST_F(Capturing, FailuresAreReportedOnce) {
    transmitter->Set(kDensityUnit, kKgPerM3);  // the samples are older
    // Two refusals cost two of the 60 samples, hence 58 in the message. The first row of the file
    // is then the third sample.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .times = 2, .writes = true, .address = 42834});
    See().click(SaveToFile);
    EXPECT_EQ(TakeMessages(), Texts{L"The file is incomplete: only 58 of 60 samples were read in full."});
    EXPECT_TRUE(ReadUtf16(Path()).starts_with(L"Date\tTime\tMass Flow Rate (g/s)\tDensity (g/cm3)\r\n3/11/2010\t"));
    EXPECT_EQ(ReadCsv(Path())[1][2], L"249.49998") << "the third sample";

    std::ofstream(ToUtf8(Path())) << "earlier";
    Answer(OverwriteDialog::OverwriteButton);
    // Without a number of times the refusals last until Behave, so not a single sample is read.
    // What was collected goes into a file of its own, and the one to be overwritten must keep its
    // contents.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true, .address = 42834});
    See().click(SaveToFile);
    transmitter->Behave();
    EXPECT_EQ(TakeMessages(), Texts{L"The file is incomplete: only 0 of 60 samples were read in full.\nThey are in " +
                                    Path("log.csv.incomplete") + L". " + Path() + L" is as it was before."});
    EXPECT_EQ(std::filesystem::file_size(ToUtf8(Path())), std::strlen("earlier"));

    ChooseTrigger(L"Trigger 3");
    // Every variable is asked for, but a trigger takes no more than 32, so the list has to stop
    // there.
    Select({});
    EXPECT_EQ(View()->Item<CListCtrl>(SelectedList)->GetItemCount(), 32);
    transmitter->RefuseWrites();
    Apply();
    EXPECT_EQ(TakeMessages().size(), 2u) << "the question, and the failure";
    transmitter->RefuseWrites(false);
    Apply();
    TakeMessages();
    EXPECT_EQ(transmitter->Number("w42832_TriggerStorageTypeValue[0]"),
              View()->Item<CListCtrl>(SelectedList)->GetItemData(31));

    // The choice of the trigger itself is refused, so the box must return to the one that the
    // transmitter still has; otherwise edits for one trigger would be applied to another.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true, .address = 42800});
    ChooseTrigger(L"Trigger 1");
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_EQ(See().text(TriggerNumber), L"Trigger 3");
}

TEST_F(Capturing, ApplyTouchesOnlyWhatTheUserHasSeenAndAllowed) {
    ChooseTrigger(L"Trigger 3");
    Select({L"Mass Total", L"Density"});
    Apply();
    transmitter->ForgetRequests();
    Select({L"Temperature"});
    See().pick(KindA, L"PV Above F (0)");
    See().type(LimitA, L"7");
    EXPECT_FALSE(See().enabled(VariableA)) << "the limit is meant for this one";
    See().type(SampleCount, L"7");
    // Clears the question of the first Apply, so that the count below covers the change of
    // trigger, the reset and the closing alone.
    TakeMessages();
    // Used up in this order: the change of trigger gets No, the reset OK, the closing No, the
    // first Apply No and the second Apply Yes.
    AnswerMessages({IDNO, IDOK, IDNO, IDNO, IDYES});
    ChooseTrigger(L"Trigger 4 (4)");
    See().click(ResetTrigger);
    See().click(CloseWindow);
    EXPECT_EQ(TakeMessages().size(), 3u);
    EXPECT_EQ((Texts{See().text(TriggerNumber), See().text(SampleCount)}), (Texts{L"Trigger 3", L"7"}));
    Apply();
    EXPECT_EQ(transmitter->writes().size(), 0u) << "after No";

    // The window still shows trigger 3 with the user's 7. Apply must notice the change before it
    // writes any setting, and then show trigger 4 with the 60 samples that belong to it.
    transmitter->Set("w42800_TriggerIndex", 4);
    Apply();
    EXPECT_EQ(TakeMessages().back(), L"Nothing was written: the transmitter has gone to another trigger.");
    for (const ReceivedRequest& write : transmitter->writes()) EXPECT_EQ(write.first, 42831) << "only the slot's index";
    EXPECT_EQ((Texts{See().text(TriggerNumber), See().text(SampleCount)}), (Texts{L"Trigger 4 (4)", L"60"}));
    EXPECT_EQ(View()->Item<CListCtrl>(SelectedList)->GetItemCount(), 0);

    // One request gets through before the transmitter is busy, so the list breaks off partway.
    // Applying such a list would drop the variables that weren't read.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .after = 1, .address = 42832});
    ChooseTrigger(L"Trigger 3");
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_FALSE(See().enabled(CaptureDialog::Add) || See().enabled(Remove)) << "the list lacks a slot";
}

TEST_F(Capturing, EditsOutlastASilenceInWhichNothingIsTypedForAnotherTrigger) {
    ChooseTrigger(L"Trigger 3");
    See().type(SampleEvery, L"200");
    transmitter->Unplug();
    Apply();
    EXPECT_EQ(TakeMessages().size(), 2u) << "the question, and the failure";
    // An unedited field empties when the transmitter falls silent, whereas the edited rate of 200
    // must survive until it can be written.
    EXPECT_TRUE(Wait([&] { return See().text(SampleCount).empty(); }));
    EXPECT_EQ(See().text(TriggerNumber), L"Trigger 3") << "whose edits these are";
    transmitter->Plug();
    EXPECT_TRUE(Wait([&] { return !See().text(SampleCount).empty(); }));
    Apply();
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_EQ(transmitter->Number("w42806_StorageRate"), 200);

    // This time there are no edits to protect, so the trigger's number is cleared too. A choice
    // made now can't reach the transmitter, which still has trigger 3.
    transmitter->Unplug();
    EXPECT_TRUE(Wait([&] { return See().text(TriggerNumber).empty(); }));
    ChooseTrigger(L"Trigger 4 (4)");
    TakeMessages();
    EXPECT_FALSE(See().enabled(SampleEvery)) << "it would go to trigger 3";
}

TEST_F(Capturing, ACaptureThatChangesWhileItIsReadIsNotCalledGood) {
    // Plays the other master: it waits for the first request to 42834, which shows that samples
    // are being read, and then changes the trigger. The destructor of jthread asks it to stop and
    // joins it, so the loop also ends if that request never comes.
    std::jthread otherMaster([&](std::stop_token over) {
        while (!over.stop_requested() && !std::ranges::count(transmitter->requests(), 42834, &ReceivedRequest::first))
            std::this_thread::yield();
        transmitter->Set("w42800_TriggerIndex", 1);
    });
    See().click(SaveToFile);
    EXPECT_EQ(TakeMessages(),
              Texts{L"The file is not reliable: the capture changed while it was read. Save it again."});
}

struct Custody : Technician, testing::WithParamInterface<Technician::Line> {};
TEST_P(Custody, IsSwitchedOnlyWithTheCodesOfTheSettings) {
    using namespace CustodyDialog;
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.orders = {"custody installed"}}, GetParam()));
    const bool hart = GetParam() != ModbusRtu;
    transmitter->ForgetRequests();
    // The steps are handed over before Choose opens the dialog, and they run while it is open.
    ExpectDialog([&](CWnd& w) {
        Screen dialog{w};
        dialog.click(EnableButton);
        dialog.shot("custody");
        EXPECT_TRUE(dialog.shown(MissingCode));
        EXPECT_EQ(transmitter->writes().size(), 0u);
        // The codes arrive while the dialog is already open, so the buttons have to read the
        // settings at the click and not when the dialog is created.
        WriteProfile(L"CustodyTransfer", {{L"EnableCode", DWORD(2468)}, {L"DisableCode", DWORD(1)}});
        dialog.click(EnableButton);
        EXPECT_EQ(dialog.text(Outcome), hart ? L"**** Enable Failed ****" : L"**** Enable Completed ****");
        dialog.click(DisableButton);
        EXPECT_EQ(dialog.text(Outcome), L"**** Disable Failed ****");
        transmitter->Misbehave({.kind = Misbehaviour::Silence, .writes = true});
        dialog.click(EnableButton);
        // After a silence over Modbus it can't be known whether the code got through, so the user
        // must be told. Over HART no message is expected.
        EXPECT_EQ(TakeMessages().size(), hart ? 0u : 1u) << "it may be enabled";
        transmitter->Behave();
        dialog.click(IDCANCEL);
    });
    Choose(ID_CUSTODY_TRANSFER);
    EXPECT_EQ(transmitter->Number("wnc45003_CustodyTransferSecuritySwitch"), hart ? 0 : 2468);
}
INSTANTIATE_TEST_SUITE_P(Lines, Custody, testing::Values(Technician::ModbusRtu, Technician::HartRs485));
}  // namespace
