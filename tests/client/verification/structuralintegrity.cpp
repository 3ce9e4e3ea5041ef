/*
 * Drives the stiffness verification wizard, and the single window with the same test, against a
 * simulated transmitter. A script passed to Run clicks through the pages; Start begins a run,
 * SeeProgress waits until it shows, and Finish moves the transmitter's clock past its end and
 * returns the messages shown. Tests then look at three places: the messages, the transmitter's
 * registers and writes, and the database through Stored. Much of the code upsets the connection on
 * purpose, to pin down when a start is repeated, when a run is aborted and what the user is told.
 */
#include "client/device/connection/identity.h"
#include "client/shell/screen/restore.h"
#include "client/shell/screen/screens.h"
#include "client/views/connect/connect.h"
#include "platform/data/statement.h"
#include "platform/ui/messagebox.h"
#include "shared/qorwidgets/qormsgbox.h"
#include "tests/client/verification/wizardtest.h"
#include <algorithm>
#include <cmath>
#include <future>
#include <thread>

namespace {
using namespace std::chrono_literals;
using namespace StiffnessDialog;
using testing::HasSubstr;
// The first register reads 1 while a run is on and 0 once it has been aborted, so the tests use it
// to see what the transmitter really does.
constexpr std::string_view kEnable = "w43000_EnableZURVerification", kOutputs = "w43093_OutputStateDuringFCFV";

class Stiffness : public WizardTest {
protected:
    void Connect(Line line, int type = DeviceType::Kavikc) {
        // With the clock stopped a run stays where it is until Finish advances it, so a script can
        // act in the middle of a run without a race.
        ConnectTo({.type = type, .link = registry.folder() / "line", .clockRuns = false}, line);
    }
    void Run(const std::function<void()>& script) { WizardTest::Run(ID_STRUCTURAL_INTEGRITY, script); }
    static void Start(Screen screen, int outputs = OutputPromptDialog::HoldOutputs) {
        // Has to be set up before the click, because the click itself brings up the prompt. The
        // captured copy of outputs is the button pressed there, so IDCANCEL backs out of the
        // start.
        ExpectDialog([=](CWnd& prompt) {
            Screen{prompt}.shot("stiffness-prompt");
            Screen{prompt}.click(outputs);
        });
        screen.click(StartAbort);
    }
    // Drops the messages gathered so far, above all the question asked at the start, so that a
    // later check sees just what came after. If the progress never shows, the ASSERT leaves this
    // function but not the calling script.
    static void SeeProgress(Screen screen) {
        ASSERT_TRUE(Wait([&] { return screen.w.Item<CProgressCtrl>(Progress)->GetPos() == 1; }));
        TakeMessages();
    }
    CString Finish() {
        transmitter->Advance(60s);
        return Told();
    }
    // Acts as another master that changes the selected data set while the client is reading one.
    // The first request for the data gets no answer, which gives the thread time to see it and
    // switch the index before the client asks again. Keep the returned future in a variable: the
    // destructor of a discarded one would wait for the thread at once.
    std::future<void> SelectAnotherDataSetDuringARead() {
        static constexpr int kData = 33101;
        // Requests from before would satisfy isAsked immediately, and the switch would come too
        // early.
        transmitter->ForgetRequests();
        transmitter->Misbehave({.kind = Misbehaviour::Silence, .times = 1, .address = kData});
        return std::async(std::launch::async, [this] {
            const auto isAsked = [&] {
                return std::ranges::count(transmitter->requests(), kData, &ReceivedRequest::first);
            };
            for (int ms = 0; ms < 5000 && !isAsked(); ++ms) std::this_thread::sleep_for(1ms);
            transmitter->Set("w43100_ZURVerificationDataSetIndex", 3);
        });
    }
    // Looks up the device ID in the table itself, so a test needn't know it, and then asks for the
    // history of that device and sensor. The newest test comes first.
    static std::vector<StructuralIntegrityTest> Stored() {
        CString core;
        {  // an open row would lock the others out
            CDatabase file;
            Statement row;
            file.OpenFile(UserDataSourceFile(L"ZURCalVerifyDB"));
            row.Prepare(file, L"SELECT txtCPHartDeviceID FROM tblTestInfo_SI");
            if (row.Step() == S_OK) row.Get(0, core);
        }
        std::vector<StructuralIntegrityTest> tests;
        Database().GetTestResultsSI(core, kSensor, tests);
        return tests;
    }
    /// Of the same transmitter.
    void ReconnectOverHart() {
        using namespace ConnectDialog;
        Choose(ID_DISCONNECT);
        Choose(ID_CONNECT);
        See().click(HartRs485Button);
        See().type(Address, L"0");
        // Needs its qualifier, since the fixture's own Connect would be found first.
        See().click(ConnectDialog::Connect);
        TakeMessages();
    }
};

class StiffnessOf : public Stiffness, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(, StiffnessOf, testing::Values(DeviceType::Kavikc, DeviceType::Fjorda));

TEST_P(StiffnessOf, ASensorHasOneHistoryOverBothProtocols) {
    ASSERT_NO_FATAL_FAILURE(Connect(ModbusRtu, GetParam()));
    transmitter->Tell("verification drift 3");
    Run([&] {
        // The sensor has no stored test yet, so there is nothing to view and no previous zero to
        // show.
        EXPECT_FALSE(Page().enabled(MeterDialog::ViewResults) || Page().shown(MeterDialog::PreviousZero));
        Next();
        Page().type(DefinitionDialog::Company, L"Müller & Söhne");
        Next();
        Start(Page());
        SeeProgress(Page());
        EXPECT_FALSE(Sheet().enabled(ID_WIZNEXT));
        // Moves the date after the wizard was opened; the stored day is compared with the new date
        // further down.
        SetComputerClock(86400);  // the wizard has been open since yesterday
        EXPECT_THAT(Finish(), HasSubstr(L"Meter passed"));
        const auto otherMaster = SelectAnotherDataSetDuringARead();
        Next(), Next();
        EXPECT_EQ(Cell(7, 29) + Cell(11, 33) + Cell(11, 34), L"4.0  %PASS1");
        Sheet().click(ID_WIZFINISH);
    });
    ASSERT_EQ(Stored().size(), 1u);
    EXPECT_EQ(Stored()[0].dtsTestDate.day, GetLocalTime().wDay);
    // The simulated values tell the sets apart: number 22 is 22 in set 0 and 22.3 in set 3. A set
    // filled while the other master had switched the index would carry the wrong fraction.
    EXPECT_EQ(Stored()[0].dataSets[0].values[22], 22);
    EXPECT_EQ(Stored()[0].dataSets[3].values[22], 22.3f);
    EXPECT_FALSE(std::isnan(Stored()[0].frequencyResponse[35]));

    ReconnectOverHart();
    std::string report;
    Run([&] {
        // The test made over Modbus is found again over HART, so its zero and, on the next page,
        // its company are filled in.
        EXPECT_EQ(Page().text(MeterDialog::PreviousZero), L"0.01200");
        Sheet().shot("stiffness-1");
        Next();
        EXPECT_EQ(Page().text(DefinitionDialog::Company), L"Müller & Söhne");
        // The drift of 3 passed at 4.0 and has to fail at 2.0. Going back and forth keeps the
        // choice on the page, but the transmitter still holds 0.04, the 4.0 % as a fraction.
        Page().pick(DefinitionDialog::Limit, L"2.0");
        Sheet().click(ID_WIZBACK);
        Next();
        EXPECT_EQ(Page().text(DefinitionDialog::Limit), L"2.0");
        EXPECT_NEAR(transmitter->Number("sfp43147_StiffnessLimitSetpoint"), 0.04, 1e-6) << "before Next";
        Sheet().shot("stiffness-2");
        Next();
        EXPECT_EQ(Light(RunDialog::ConfigurationLight), LightGood);
        EXPECT_EQ(Light(RunDialog::ZeroLight), LightGood);
        Start(Page(), OutputPromptDialog::FaultOutputs);
        SeeProgress(Page());
        EXPECT_EQ(transmitter->Number(kOutputs), 1);
        // Declines the rerun offered after a failure. It must be queued before Finish, which
        // brings up the question.
        AnswerMessages({IDNO});
        EXPECT_THAT(Finish(), HasSubstr(L"Meter failed"));
        Sheet().shot("stiffness-3");
        transmitter->ForgetRequests();
        Next();
        EXPECT_EQ(GetRepeated(), std::vector<int>()) << "one answer tells all data sets";
        const Chart& chart = Graph(StiffnessResultsDialog::Graph);
        // One point for the stored test and one for the test just made, which isn't in the
        // database before the wizard is finished.
        ASSERT_EQ(chart.series[1].points.size(), 2u);
        for (const Chart::Point& outlet : chart.series[1].points) EXPECT_NEAR(outlet.y, 1.5, 0.001);
        EXPECT_EQ(chart.levels[0].y, 2);
        Sheet().shot("stiffness-4");
        Next();
        Sheet().shot("stiffness-5");
        report = PrintAndSave("stiffness");
        Sheet().click(ID_WIZFINISH);
    });
    ASSERT_EQ(Stored().size(), 2u);
    const StructuralIntegrityTest test = Stored()[0];
    // A failed run is stored as well: one side out of limits, the other within, and a count of 2
    // for the second run.
    EXPECT_EQ(std::tie(test.bMVState, test.idStiffnessOutOfLimitsLPO, test.idStiffnessOutOfLimitsRPO, test.idMVCount),
              std::tuple(false, 1, 0, 2));
    // Over HART the frequency response stays unknown, whereas the Modbus run above had it.
    EXPECT_TRUE(std::isnan(test.frequencyResponse[0]));

    Run([&] {
        Page().click(MeterDialog::ViewResults);
        EXPECT_EQ(Light(StiffnessResultsDialog::VerdictLight), LightBad);
        EXPECT_THAT(Page().text(StiffnessResultsDialog::VerdictText), HasSubstr(GetDateFormat(DATE_SHORTDATE)));
        Next();
        // The report rebuilt from the database must equal the one printed right after the run, and
        // viewing it must not store a third test.
        EXPECT_EQ(PrintAndSave("stiffness-again"), report);
        Sheet().click(ID_WIZFINISH);
    });
    EXPECT_EQ(Stored().size(), 2u);

    CDatabase damaged;
    ASSERT_EQ(damaged.OpenFile(UserDataSourceFile(L"ZURCalVerifyDB")), S_OK);
    // Cuts the date short in all rows. The result must still open and say that its date is lost.
    ASSERT_EQ(damaged.ExecuteSQL(L"UPDATE tblTestInfo_SI SET dtsTestDate = '2020-01-'"), S_OK);
    Run([&] {
        Page().click(MeterDialog::ViewResults);
        EXPECT_THAT(Page().text(StiffnessResultsDialog::VerdictText), HasSubstr(L"its date is lost: "));
        Sheet().click(IDCANCEL);
    });
}

TEST_F(Stiffness, WhatTheTransmitterRefusesIsMissingAndTheTestGoesOn) {
    constexpr int kExternalPressure = 53, kNotImplemented = 64;
    ASSERT_NO_FATAL_FAILURE(Connect(HartRs485));
    // Makes one whole run under a single refusal and returns the newest stored test. The run must
    // pass without a message left over, whatever was refused.
    const auto run = [&](Misbehaviour refusal) {
        transmitter->Misbehave(refusal);
        Run([&] {
            Next();
            Sheet().shot("stiffness-refused-2");
            Next();
            Sheet().shot("stiffness-refused-3");
            Start(Page());
            SeeProgress(Page());
            EXPECT_THAT(Finish(), HasSubstr(L"Meter passed"));
            Next(), Next();
            Sheet().click(ID_WIZFINISH);
        });
        EXPECT_EQ(TakeMessages(), std::vector<CString>()) << refusal.command;
        return Stored().at(0);
    };
    // Command 33 is refused together with kExternalPressure, to take away that value; the other
    // commands are given without one.
    const auto refused = [&](int command, int first = -1) {
        return Misbehaviour{.kind = Misbehaviour::Code, .code = kNotImplemented, .command = command, .first = first};
    };
    EXPECT_TRUE(std::isnan(run(refused(33, kExternalPressure)).pressure.value));
    // Pairs a command with the setting that goes missing when it is refused; the member pointer
    // lets one loop check them.
    const std::pair<int, float StructuralIntegrityTest::*> kSettings[] = {
        {54, &StructuralIntegrityTest::dfpTempDamping},
        {188, &StructuralIntegrityTest::dfpFD},
        {195, &StructuralIntegrityTest::dfpMassFlowCutoff},
        {198, &StructuralIntegrityTest::dfpK1},
        {205, &StructuralIntegrityTest::dfpPressFlowCal}};
    for (const auto& [command, setting] : kSettings) {
        const StructuralIntegrityTest test = run(refused(command));
        // A setting that couldn't be read must not pass for a changed configuration. The density,
        // read by other means, shows that the loss stays confined to that setting.
        EXPECT_TRUE(std::isnan(test.*setting) && !test.bConfigChanged) << command;
        EXPECT_FALSE(std::isnan(test.density.value)) << command;
    }
}

// Goes through a refused start, a failure, a rerun and an abort in one sitting. After the abort,
// the failure before it must not come back as a result to be stored.
TEST_F(Stiffness, FailRerunAbortLeavesNothingToStore) {
    ASSERT_NO_FATAL_FAILURE(Connect(HartRs485));
    transmitter->Tell("verification drift -5");
    Run([&] {
        Next(), Next();
        transmitter->RefuseWrites();
        Start(Page());
        EXPECT_THAT(Told(), HasSubstr(L"write-protected"));
        transmitter->RefuseWrites(false);
        Start(Page());
        SeeProgress(Page());
        // Yes to the rerun starts it without another Start, which is why SeeProgress follows
        // directly.
        AnswerMessages({IDYES});
        EXPECT_THAT(Finish(), HasSubstr(L"Do you want to rerun?"));
        EXPECT_FALSE(Sheet().enabled(ID_WIZNEXT));
        SeeProgress(Page());
        transmitter->Tell("verification abort 5");
        EXPECT_EQ(Finish(), L"Unknown Meter Verification Algorithm Abort Code\n\n|");
        EXPECT_FALSE(Sheet().enabled(ID_WIZNEXT));
        Sheet().click(IDCANCEL);
    });
    EXPECT_TRUE(Stored().empty());
}

TEST_F(Stiffness, NothingStartsUnaskedAndLeavingAborts) {
    ASSERT_NO_FATAL_FAILURE(Connect(ModbusRtu));
    // 0.035 shows as 3.5, a limit that isn't in the standard list. When the write of 1.0 is
    // refused, the page must return to this value instead of showing one the transmitter doesn't
    // have.
    transmitter->Set("sfp43147_StiffnessLimitSetpoint", 0.035);
    Run([&] {
        Next();
        transmitter->RefuseWrites();
        Page().pick(DefinitionDialog::Limit, L"1.0");
        EXPECT_TRUE(transmitter->writes().empty()) << "it goes out with Next";
        Sheet().click(ID_WIZNEXT);
        EXPECT_THAT(Told(), HasSubstr(L"Meter Verification"));
        EXPECT_EQ(Page().text(DefinitionDialog::Limit), L"3.5");
        Next();
        transmitter->ForgetRequests();
        // Three attempts: the first is cancelled at the output prompt and says nothing, the second
        // at the question, and the third gets its question and then the refusal. That makes 0 + 1
        // + 2 = 3 messages and a single write.
        Start(Page(), IDCANCEL);
        AnswerMessages({IDCANCEL});
        Start(Page());
        Start(Page());
        EXPECT_EQ(TakeMessages().size(), 3u);
        EXPECT_EQ(transmitter->writes().size(), 1u) << "the refused output state, and no start";
        transmitter->RefuseWrites(false);

        // Leaving by Back must abort even when the page hasn't yet seen the run in progress.
        for (const bool isProgressSeen : {true, false}) {
            Start(Page());
            if (isProgressSeen) SeeProgress(Page());
            Sheet().click(ID_WIZBACK);
            EXPECT_EQ(transmitter->Number(kEnable), 0) << isProgressSeen;
            Next();
        }
        TakeMessages();
        Start(Page());
        // Queued after Start, or the question at the start would use up the first answer. No
        // leaves the run going (1), Yes ends it (0).
        AnswerMessages({IDNO, IDYES});
        for (int runs : {1, 0}) {
            Sheet().click(IDCANCEL);
            EXPECT_THAT(Told(), HasSubstr(L"force meter verification to abort"));
            EXPECT_EQ(transmitter->Number(kEnable), runs);
        }
    });
}

TEST_F(Stiffness, TheQuestionBeforeClosingGoesWhenTheTestEnds) {
    ASSERT_NO_FATAL_FAILURE(Connect(ModbusRtu));
    Run([&] {
        EXPECT_EQ(Page().buttonWithFocus(), L"");
        Next(), Next();
        Start(Page());
        // No button may hold the focus after the start, or Enter pressed twice would press it as
        // well.
        EXPECT_EQ(Page().buttonWithFocus(), L"") << "a second Enter";
        SeeProgress(Page());
        // Static, so the function installed below can reach it without a capture. That function
        // first puts the recorder back, so one question appears as a real box and later messages
        // are recorded again.
        static MessageBoxFunction recorder;
        recorder = InstallMessageBox([](HWND owner, const CString& text, const CString& caption, DWORD type) {
            InstallMessageBox(recorder);
            return QorMsgBoxTemplate(text, caption, type).ShowOver(owner);
        });
        // Ends the run while the box is open and presses no button: the box has to close by
        // itself, or the click on Cancel would not return.
        ExpectDialog([&](CWnd&) {
            transmitter->Advance(60s);
            EXPECT_TRUE(Wait([&] { return Page().text(StatusText).find(L"passed") != CString::npos; }));
        });
        Sheet().click(IDCANCEL);
        EXPECT_THAT(Told(), HasSubstr(L"Meter passed"));
        EXPECT_TRUE(Sheet().enabled(ID_WIZNEXT));
        AnswerMessages({IDYES});
        Sheet().click(IDCANCEL);
        EXPECT_THAT(Told(), HasSubstr(L"test data will be discarded"));
    });
}

TEST_F(Stiffness, AStartThatGotLostIsRepeatedAndOneWhoseAnswerWasLostIsNot) {
    constexpr int kWrite = 245, kMisheard = 0x88;
    // The writes of a start are the output state and then the start itself; after = 1 lets the
    // first one through. In the last case the transmitter carries out the start and just its
    // answer is lost.
    const Misbehaviour cases[] = {
        {.kind = Misbehaviour::Code, .code = kMisheard, .command = kWrite, .times = 1},
        {.kind = Misbehaviour::Code, .code = kMisheard, .command = kWrite, .times = 1, .after = 1},
        {.kind = Misbehaviour::Cut, .command = kWrite, .times = 1, .after = 1}};
    ASSERT_NO_FATAL_FAILURE(Connect(HartRs485));
    Run([&] {
        Next(), Next();
        for (const Misbehaviour& loss : cases) {
            transmitter->ForgetRequests();
            transmitter->Misbehave(loss);
            Start(Page());
            EXPECT_THAT(TakeMessages(), testing::ElementsAre(HasSubstr(L"Proceed with")));
            // An undisturbed start takes 2 writes. An output state misheard makes 3 and a start
            // misheard 4, while a cut answer must stay at 2, because the run is already on.
            EXPECT_EQ(transmitter->writes().size(), loss.kind == Misbehaviour::Cut ? 2u : loss.after ? 4u : 3u);
            EXPECT_THAT(Finish(), HasSubstr(L"Meter passed")) << "without having seen its progress";
        }
        Sheet().click(IDCANCEL);
        TakeMessages();
    });
}

TEST_F(Stiffness, AStartThatShowsLateIsNotRepeatedForADamagedAnswer) {
    SetPauseScale(1);
    // The clock isn't stopped here, and the run shows up late. Seeing no run right after the
    // damaged answer must therefore not be taken for a start that got lost.
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.orders = {"verification begins 0.7", "verification duration 2"}}, ModbusRtu));
    Run([&] {
        Next(), Next();
        transmitter->ForgetRequests();
        transmitter->Misbehave({.kind = Misbehaviour::ChangedByte, .times = 1, .writes = true, .address = 43000});
        Start(Page());
        EXPECT_EQ(transmitter->writes().size(), 2u) << "the outputs and one start";
        TakeMessages();
        EXPECT_THAT(Told(), HasSubstr(L"Meter passed"));
        AnswerMessages({IDYES});
        Sheet().click(IDCANCEL);
        TakeMessages();
    });
}

TEST_F(Stiffness, ATransmitterThatIsBusyAfterEachWriteIsWaitedFor) {
    SetPauseScale(1);
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.orders = {"verification duration 2"}}, ModbusRtu));
    // Tries both ways of being busy on one connection. The question at the start is the sole
    // message allowed until the verdict, and Next must then read the results without complaint.
    for (const char* order : {"storing 0.5", "storing 0.5 writes"}) {
        SCOPED_TRACE(order);
        transmitter->Tell(order);
        Run([&] {
            Next();
            Page().pick(DefinitionDialog::Limit, L"2.0");
            Next();
            Start(Page());
            EXPECT_THAT(TakeMessages(), testing::ElementsAre(HasSubstr(L"Proceed with")));
            EXPECT_THAT(Told(), HasSubstr(L"Meter passed"));
            Next();
            EXPECT_EQ(TakeMessages(), std::vector<CString>());
            AnswerMessages({IDYES});
            Sheet().click(IDCANCEL);
            TakeMessages();
        });
    }
}

TEST_F(Stiffness, AStartIntoASilenceIsAbortedToo) {
    ASSERT_NO_FATAL_FAILURE(Connect(ModbusRtu));
    Run([&] {
        Next(), Next();
        // Lets the start take effect but cuts its answer; the thread then silences the line as
        // soon as the run is on. The client can't find out whether the start arrived.
        transmitter->Misbehave({.kind = Misbehaviour::Cut, .writes = true, .address = 43000});
        const auto silence = std::async(std::launch::async, [this] {
            for (int ms = 0; ms < 5000 && !transmitter->Number(kEnable); ++ms) std::this_thread::sleep_for(1ms);
            transmitter->Misbehave({.kind = Misbehaviour::Silence});
        });
        Start(Page());
        // Without this wait the thread could impose its silence after Behave and block the abort
        // that follows.
        silence.wait();
        transmitter->Behave();
        EXPECT_THAT(Told(), HasSubstr(L"may be running"));
        EXPECT_EQ(transmitter->Number(kEnable), 1);
        AnswerMessages({IDYES});
        Sheet().click(IDCANCEL);
    });
    EXPECT_THAT(Told(), HasSubstr(L"force meter verification to abort"));
    EXPECT_EQ(transmitter->Number(kEnable), 0);
}

TEST_F(Stiffness, ARunOutlastsALostLineAndOneThatIsLeftRunningIsTold) {
    ASSERT_NO_FATAL_FAILURE(Connect(HartRs485));
    Run([&] {
        Next(), Next();
        Start(Page());
        SeeProgress(Page());
        transmitter->Unplug();
        // Plugging in again before the page has noticed the loss would leave the reconnection
        // untested.
        EXPECT_TRUE(Wait([&] { return Light(StatusLight) == LightUnknown; }));
        transmitter->Plug();
        EXPECT_THAT(Finish(), HasSubstr(L"Meter passed"));

        Start(Page());
        SeeProgress(Page());
        transmitter->Unplug();
        AnswerMessages({IDYES});
        // Shortens the time until the notice about the lost connection appears. Cancelling it
        // gives up the abort, so the user must hear that the run may go on.
        restoreNoticeMs = 100;
        ExpectDialog([](CWnd& notice) { Screen{notice}.click(IDCANCEL); });  // the user gives up
        Sheet().click(IDCANCEL);
    });
    EXPECT_THAT(Told(), HasSubstr(L"may be running"));
}

TEST_F(Stiffness, ARunThatAPowerCutHasEndedGetsNoVerdictOfTheOneBefore) {
    ASSERT_NO_FATAL_FAILURE(Connect(ModbusRtu));
    Run([&] {
        Next(), Next();
        const auto passes = [&] {
            Start(Page());
            SeeProgress(Page());
            EXPECT_THAT(Finish(), HasSubstr(L"Meter passed"));
        };
        // Leaves a passed verdict in the transmitter, which the run cut short below could be
        // mistaken for.
        passes();
        Start(Page());
        SeeProgress(Page());
        transmitter->Unplug();
        EXPECT_TRUE(Wait([&] { return Light(StatusLight) == LightUnknown; }));
        // The restart happens while the line is down, so the client sees just a run that is no
        // longer there. Next must be locked although the run before had passed.
        transmitter->Tell("restart 0");
        transmitter->Plug();
        EXPECT_TRUE(Wait([&] { return Page().text(StatusText).find(L"without a result") != CString::npos; }));
        EXPECT_FALSE(Sheet().enabled(ID_WIZNEXT));
        EXPECT_EQ(TakeMessages(), std::vector<CString>());
        passes();
        AnswerMessages({IDYES});
        Sheet().click(IDCANCEL);
        TakeMessages();
    });
}

TEST_F(Stiffness, AnAbortWaitsForASilentTransmitter) {
    ASSERT_NO_FATAL_FAILURE(Connect(ModbusRtu));
    Run([&] {
        Next(), Next();
        Start(Page());
        SeeProgress(Page());
        transmitter->Misbehave({.kind = Misbehaviour::Silence});
        AnswerMessages({IDYES});
        restoreNoticeMs = 100;
        // Ends the silence while the notice is open and waits there for the register to fall to 0:
        // the abort must go out as soon as the transmitter answers, without a further click.
        ExpectDialog([&](CWnd&) {
            transmitter->Behave();
            EXPECT_TRUE(Wait([&] { return transmitter->Number(kEnable) == 0; }));
        });
        Sheet().click(IDCANCEL);
    });
    EXPECT_THAT(TakeMessages(), testing::ElementsAre(HasSubstr(L"force meter verification to abort")));
    EXPECT_EQ(transmitter->Number(kEnable), 0);
}

TEST_F(Stiffness, AnotherTransmitterGetsNoAbortAndTheRunIsTold) {
    ASSERT_NO_FATAL_FAILURE(Connect(ModbusRtu));
    Run([&] {
        Next(), Next();
        Start(Page());
        SeeProgress(Page());
        // A different device ID takes the place of the transmitter whose run was started. An abort
        // written now would reach the wrong device, so none may be sent and the user is told
        // instead.
        Exchange({.tag = "FT-202", .deviceId = 7});
        EXPECT_TRUE(Wait(IsAnotherTransmitter));
        Sheet().close();
    });
    EXPECT_THAT(Told(), HasSubstr(L"may be running"));
    EXPECT_TRUE(transmitter->writes().empty());
}

TEST_F(Stiffness, AVerdictHoldsForItsLimitAndAnUnreadDataSetStaysEmpty) {
    ASSERT_NO_FATAL_FAILURE(Connect(ModbusRtu));
    Run([&] {
        Next(), Next();
        // Changed after the page wrote its limit, so the run is judged at 5 %. Back on the limit
        // page, 0.1 makes the verdict void and locks Next, while 5.0 fits it again.
        transmitter->Set("sfp43147_StiffnessLimitSetpoint", 0.05);  // by another master
        Start(Page());
        SeeProgress(Page());
        Finish();
        for (const wchar_t* limit : {L"0.1", L"5.0"}) {
            Sheet().click(ID_WIZBACK);
            Page().pick(DefinitionDialog::Limit, limit);
            Next();
            EXPECT_EQ(Sheet().enabled(ID_WIZNEXT), limit[0] == L'5');
        }
        // Refuses the selection of a data set once. That set is reported and stays unknown, a gap
        // in the graph rather than a zero, and the others are still read.
        transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .times = 1, .writes = true, .address = 43100});
        Next();
        EXPECT_THAT(Told(), HasSubstr(L"stay empty: 0|"));
        EXPECT_TRUE(std::isnan(Graph(StiffnessResultsDialog::Graph).series[0].points[0].y));
        Next();
        // The line goes before the frequency response is read at Finish; the test has to be stored
        // all the same, without those values.
        transmitter->Unplug();
        Sheet().click(ID_WIZFINISH);
        EXPECT_THAT(Told(), HasSubstr(L"frequency-response values could not be read"));
    });
    ASSERT_EQ(Stored().size(), 1u);
    EXPECT_TRUE(std::isnan(Stored()[0].dataSets[0].values[0]));
    EXPECT_GT(Stored()[0].dataSets[2].values[0], 0);
}

TEST_F(Stiffness, TheWindowTellsTheResultOnceAndDoesNothingOverHart) {
    ASSERT_NO_FATAL_FAILURE(Connect(ModbusRtu));
    ExpectDialog([&](CWnd& dialog) {
        Screen window{dialog};
        ASSERT_TRUE(Wait([&] { return window.text(SensorSerial) == kSensor; }));
        Start(window);
        SeeProgress(window);
        // Closing during a run must leave the window open, since the run goes on to its verdict
        // below.
        window.close();
        window.shot("stiffness-window");
        EXPECT_THAT(Finish(), HasSubstr(L"Meter passed"));
        // The new number appears once the window has read the transmitter again after the verdict,
        // which proves that further reading doesn't repeat the message.
        transmitter->Set("dw40048_FinalAssemblyNumber", 7);
        ASSERT_TRUE(Wait([&] { return window.text(TransmitterSerial) == L"7"; }));
        EXPECT_EQ(TakeMessages(), std::vector<CString>());
        window.click(CloseWindow);
    });
    RunDialogByName(L"FCFVStiffness");

    ReconnectOverHart();
    transmitter->ForgetRequests();
    ExpectDialog([](CWnd& dialog) { Screen{dialog}.click(CloseWindow); });
    RunDialogByName(L"FCFVStiffness");
    EXPECT_EQ(TakeMessages().size(), 2u) << "the question, and that it can't abort";
    // Opening and closing the window over HART must leave the transmitter untouched.
    EXPECT_TRUE(transmitter->writes().empty());
}
}  // namespace
