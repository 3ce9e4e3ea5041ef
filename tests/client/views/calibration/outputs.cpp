/*
 * Fixes, trims and releases a test transmitter's outputs through the application's own windows,
 * then reads the transmitter itself to see where the output really stands. A typical test
 * connects, notes the level that follows the process, opens a screen with Choose, works in it
 * through See, and compares the level again after leaving. Faults are set on the transmitter just
 * before the click they are meant to meet, since earlier traffic could use up the limited ones.
 * Messages collect until TakeMessages empties them, so a count covers what came since the last
 * call. A handler for a dialog is likewise registered before the action that opens it.
 */
#include "client/device/connection/serverwatch.h"
#include "client/views/calibration/outputs/outputs.h"
#include "platform/ui/ending.h"
#include "platform/ui/readout.h"
#include "platform/ui/sheet.h"
#include "shared/qorwidgets/qormsgbox.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include "tests/client/views/calibration/calibrating.h"
#include <cmath>
#include <csignal>
#include <stdexcept>

namespace {
using namespace DeviceType;
using namespace FixDialog;

// Finds the property sheet among the direct children of the trim view and gives its active page.
// The active page changes with Next and Back, so ask again before each entry instead of keeping
// the pointer.
CWnd* TrimPageOf(CWnd& view) {
    for (CWnd* child : view.Items())
        if (auto* sheet = dynamic_cast<CPropertySheet*>(child)) return sheet->GetActivePage();
    throw std::runtime_error("no pages");
}

struct Levels : OnEach {
    void Prepare() override { transmitter->Tell("channels 3 1"); }
    // The menu tells which outputs a connection has, and the tests skip those that it does not
    // offer.
    bool Offers(int command) { return Screen{app.GetMainFrame()}.menuEnabled(command); }
};
struct Outputs : Calibrating {
    // Goes through Confirmed, so it also expects exactly one question. It cannot be used where a
    // fix is refused or where no question is due.
    void FixAt(const wchar_t* level) {
        Choose(ID_FIX_MA1);
        See().type(Level, level);
        Confirmed(See(), Fix);
    }
    double Current() const { return transmitter->Number("sfpPVCurrent"); }
    void ExpectWarningLast(std::size_t count) {
        const auto messages = TakeMessages();
        // The count is asserted first, because back() on an empty list would be undefined. A
        // failure here leaves only this helper, and the calling test goes on.
        ASSERT_EQ(messages.size(), count);
        EXPECT_TRUE(Has(messages.back(), L"mA output 1 could not be released"));
    }
};
}  // namespace

// Takes each offered output through a declined fix, a confirmed one, a release, a second fix, a
// change of level and the closing of the window. The level noted at the start must return after
// the decline, after Unfix and after the close.
TEST_P(Levels, AreFixedAndFollowTheProcessAgain) {
    const struct {
        int command, lamp;
        const char *level, *shot;
    } outputs[] = {{ID_FIX_MA1, Milliamp1Fixed, "sfp3xxxx_Milliamp1Level", "fixma1"},
                   {ID_FIX_MA2, Milliamp2Fixed, "sfp3xxxx_Milliamp2Level", "fixma2"},
                   {ID_FIX_FREQUENCY, FrequencyFixed, "sfp3xxxx_FrequencyLevel", "fixfrequency"}};
    for (const auto& o : outputs) {
        SCOPED_TRACE(o.level);
        if (!Offers(o.command)) continue;
        const double following = transmitter->Number(o.level);
        Choose(o.command);
        Screen s = See();
        s.type(Level, L"13.5");
        Declined(s, Fix);
        EXPECT_EQ(transmitter->Number(o.level), following);
        EXPECT_TRUE(IsFilled(s, PresentOutput));
        const auto isLive = [&] { return !IsStale(*s.w.GetDlgItem(PresentOutput)); };
        Confirmed(s, Fix);
        // Straight after the fix the readout may still hold the old level, but then it has to look
        // stale. Looking live with anything but 13.50 is the failure.
        EXPECT_TRUE(!isLive() || Has(s.text(PresentOutput), L"13.50")) << "the former level";
        EXPECT_TRUE(Shows(s, PresentOutput, L"13.50") && Wait(isLive));
        EXPECT_TRUE(!s.shown(o.lamp) || Wait([&] { return s.w.Item<QorOnOffPic>(o.lamp)->GetState() == 0; }));
        s.shot((o.shot + NameOf(GetParam())).c_str());
        s.click(Unfix);
        EXPECT_EQ(transmitter->Number(o.level), following);
        // Unfix ends the consent as well, so this fix asks again. The change to 7 below happens
        // while the output is still fixed and therefore asks nothing.
        Confirmed(s, Fix);
        s.type(Level, L"7");
        s.click(Fix);
        EXPECT_EQ(transmitter->Number(o.level), 7) << "without a second question";
        s.click(IDCANCEL);
        EXPECT_EQ(transmitter->Number(o.level), following);
    }
}
TEST_P(Levels, AreTrueAfterTheTrim) {
    using namespace TrimDialog;
    for (const int output : {1, 2}) {
        // Output 2 needs both its trim and its fix command on the menu, while output 1 needs only
        // the trim command.
        if (!Offers(output == 1 ? ID_TRIM_MA1 : ID_TRIM_MA2) || (output == 2 && !Offers(ID_FIX_MA2))) continue;
        const std::string selector = "byAnalogOutNumCode=" + std::to_string(output);
        const auto meter = [&] { return transmitter->Number(selector + " sfpTrueCurrent"); };
        const double following = transmitter->Number(selector + " sfpAnalogOutLevel");
        Choose(output == 1 ? ID_TRIM_MA1 : ID_TRIM_MA2);
        Screen s = See();
        const auto place = [&] { return s.w.GetDlgItem(Next)->GetWindowRect().top; };
        const int before = place();
        // Enters the true current plus an error as the reading, so an error of 0 is a perfect
        // meter. The Next button must not move, which is why its top edge is compared with the one
        // from before the first step.
        const auto trim = [&](double error) {
            Screen{*TrimPageOf(s.w)}.type(Reading, std::to_wstring(meter() + error));
            s.shot("trim");
            s.click(Next);
            EXPECT_EQ(place(), before) << "a second click would meet another button";
        };
        EXPECT_FALSE(s.enabled(Next));
        Confirmed(s, Fix);
        // The output has to be visibly off before the trim, or the check for 0.01 afterwards would
        // pass without any trim at all.
        EXPECT_GT(std::abs(meter() - 4), 0.02);
        // A reading that is wrong by 0.3 is sent first. After Back, a correct one has to repair
        // the damage, which shows that the 4 mA point can be trimmed again.
        trim(0.3);
        s.click(Back);
        trim(0);
        EXPECT_NEAR(meter(), 4, 0.01);
        s.click(Next);
        EXPECT_GT(std::abs(meter() - 20), 0.02);
        trim(0);
        EXPECT_NEAR(meter(), 20, 0.01);
        s.shot("trimmed");
        s.click(Finish);
        EXPECT_EQ(transmitter->Number(selector + " sfpAnalogOutLevel"), following);
    }
}
// The name of each case is made of model, revision and line, and names must be unique within a
// suite. Tarn 25 occurs twice and is told apart only by its ending, Hart or Modbus.
INSTANTIATE_TEST_SUITE_P(, Levels,
                         testing::Values(Connection{Kavikc, 50, kHart}, Connection{Kavikc, 40, kModbus},
                                         Connection{Tarn, 36, kHart}, Connection{Tarn, 25, kHart},
                                         Connection{Tarn, 25, kModbus}, Connection{Sorn, 10, kHart},
                                         Connection{Wend, 10, kHart}),
                         kByConnection);

TEST_F(Outputs, ALevelIsWrittenInTheByteOrderThatAnotherMasterHasSet) {
    Connect({Kavikc, 40, kModbus});
    // Set after Connect, so the program has to notice the new order by itself. 13.5 has an exact
    // binary form, so the comparison below needs no tolerance, and bytes in a wrong order would
    // give another number.
    transmitter->Set("wnc40521_FloatingPointByteOrderCode", 2);
    FixAt(L"13.5");
    EXPECT_EQ(transmitter->Number("sfp3xxxx_Milliamp1Level"), 13.5);
}

TEST_F(Outputs, ATrimWaitsUntilTheLevelIsStored) {
    ConnectTo({.type = Kavikc}, kHart);
    for (const char* order : {"storing 0.5", "storing 0.5 writes"}) {
        SCOPED_TRACE(order);
        transmitter->Tell(order);
        Choose(ID_TRIM_MA1);
        Screen s = See();
        Confirmed(s, Fix);
        Screen{*TrimPageOf(s.w)}.type(TrimDialog::Reading, L"4");
        s.click(TrimDialog::Next);
        // A reading sent too early would bring a message. None may come, and Next must be ready
        // for the 20 mA step.
        EXPECT_EQ(TakeMessages().size(), 0u);
        EXPECT_TRUE(s.enabled(TrimDialog::Next)) << "to 20 mA";
        s.click(IDCANCEL);
    }
}

// Each block fixes the output anew and leaves by another way: another command, a busy answer on
// closing, a refused level, a refused trim and a disconnect. The level must be back each time
// before the next block starts.
TEST_F(Outputs, EveryWayOutReleases) {
    Connect({Kavika, 40, kHart});
    const double following = Current();
    FixAt(L"5");
    Choose(ID_PROCESS_VARIABLES);
    EXPECT_EQ(Current(), following) << "another command";

    FixAt(L"5");
    // Set after the fix, so that the single busy answer meets the release and not the fix.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .times = 1, .writes = true});
    See().click(IDCANCEL);
    EXPECT_EQ(Current(), following) << "a busy transmitter";

    FixAt(L"5");
    // The output is already fixed at 5, so no question comes first and message 0 is the one about
    // the refusal. The refused 50 must not leave the 5 standing either.
    See().type(Level, L"50");
    See().click(Fix);
    EXPECT_TRUE(Has(TakeMessages().at(0), L"mA output 1 has been released"));
    EXPECT_EQ(Current(), following) << "a refused fix";

    Choose(ID_TRIM_MA1);
    Confirmed(See(), Fix);
    Screen{*TrimPageOf(*View())}.type(TrimDialog::Reading, L"40");
    See().click(TrimDialog::Next);
    EXPECT_EQ(TakeMessages().size(), 1u);
    EXPECT_EQ(Current(), following) << "a refused trim";
    // After the release the output no longer stands at a trim point, so Next stays disabled until
    // Fix is confirmed again, as the next block does.
    EXPECT_FALSE(See().enabled(TrimDialog::Next));

    Confirmed(See(), Fix);
    Choose(ID_DISCONNECT);
    EXPECT_EQ(Current(), following) << "the end of the connection";
}
TEST_F(Outputs, ATransmitterThatIsBusyForAWhileIsFixedAndReleased) {
    const Misbehaviour busy{.kind = Misbehaviour::Busy, .times = 4, .writes = true};
    Connect({Larka, 45, kModbus});
    const double following = Current();
    // The fault is limited to four busy answers and is therefore set again before the release, so
    // that both writes have to outlast it.
    transmitter->Misbehave(busy);
    FixAt(L"5");
    EXPECT_EQ(Current(), 5);
    transmitter->Misbehave(busy);
    See().click(Unfix);
    EXPECT_EQ(Current(), following);
}
// The test ends with the output still fixed at 5, and only the base TearDown can release it. The
// check has to follow that call, and it reads the transmitter, which must still exist then.
struct Exit : Outputs {
    void TearDown() override {
        Outputs::TearDown();
        EXPECT_NE(Current(), 5);
    }
};
TEST_F(Exit, Releases) {
    Connect({Kavika, 40, kModbus});
    FixAt(L"5");
    EXPECT_EQ(Current(), 5);
}

TEST_F(Outputs, AShutdownReleasesThoughAQuestionStands) {
    // By default SIGTERM and SIGHUP end the process, so this object has to be in place before the
    // script raises them.
    const EndOnSignals ending;
    Connect({Kavika, 40, kModbus});
    const double following = Current();
    FixAt(L"5");
    app.isLogging = true;  // Exit would ask
    ExpectDialog([&](CWnd&) {
        for (const int signal : {SIGTERM, SIGHUP}) SignalServer(signal), std::raise(signal);
        // The condition is never true, so this only lets time pass in which the signals can take
        // effect.
        Wait([] { return false; }, 1);
    });
    // The box offers just Yes and No, so IDCANCEL shows that the shutdown closed it and nobody
    // answered.
    EXPECT_EQ(QorMsgBoxTemplate(L"?", L"", MB_YESNO).DoModal(), IDCANCEL);
    EXPECT_TRUE(Wait([&] { return !app.m_pMainWnd; }));
    EXPECT_EQ(Current(), following);
}

TEST_F(Outputs, AHealthyLineIsNotBlamedForBeingSlow) {
    Connect({Kavika, 40, kModbus});
    const double following = Current();
    FixAt(L"5");
    // Each delay of 300 ms is three times the 100 ms after which the notice may appear. Slowness
    // alone must still not open it.
    transmitter->Misbehave({.kind = Misbehaviour::InTurn, .delay = std::chrono::milliseconds(300)});
    restoreNoticeMs = 100;
    See().click(Unfix);  // a window that offers to give up would fail the test
    EXPECT_EQ(Current(), following);
    transmitter->Behave();
}

TEST_F(Outputs, APlcThatKeepsAnOutputFromItsReleaseIsNamed) {
    Connect({Kavika, 40, kModbus});
    const double following = Current();
    FixAt(L"5");
    transmitter->Tell("plc 0.01");
    // The program has to recognise the shared line before the release begins, or the notice could
    // not name a PLC as the cause.
    EXPECT_TRUE(Wait(IsLineShared));
    restoreNoticeMs = 100;
    ExpectDialog([&](CWnd& notice) {
        EXPECT_TRUE(Has(Screen{notice}.text(11), L"such as a PLC"));
        Screen{notice}.shot("release-plc");
        // Stopping the PLC inside the handler lets the pending release through, and the level has
        // to return while the notice is still being handled.
        transmitter->Tell("plc 0");
        EXPECT_TRUE(Wait([&] { return Current() == following; }));
    });
    See().click(IDCANCEL);
    EXPECT_EQ(Current(), following);
}

TEST_F(Outputs, TheLevelBehindALongReleaseDoesNotLookLive) {
    Connect({Kavika, 40, kModbus});
    const double following = Current();
    FixAt(L"5");
    const CWnd& level = *View()->GetDlgItem(PresentOutput);
    // The readout must look live first, otherwise finding it stale during the release would prove
    // nothing. The reference belongs to the open view and is not used after the view closes.
    ASSERT_TRUE(Wait([&] { return !level.GetWindowText().empty() && !IsStale(level); }));
    transmitter->Misbehave({Misbehaviour::Silence});
    restoreNoticeMs = 100;
    ExpectDialog([&](CWnd&) {
        EXPECT_TRUE(IsStale(level));
        transmitter->Behave();
        EXPECT_TRUE(Wait([&] { return Current() == following; }));
    });
    See().click(IDCANCEL);
    EXPECT_EQ(Current(), following);
}

struct LostAnswer : OnEach {};
TEST_P(LostAnswer, DoesNotDoubleATrim) {
    const auto meter = [&] { return transmitter->Number("byAnalogOutNumCode=1 sfpTrueCurrent"); };
    Choose(ID_TRIM_MA1);
    Confirmed(See(), Fix);
    Screen{*TrimPageOf(*View())}.type(TrimDialog::Reading, std::to_wstring(meter()));
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .times = 1, .after = IsHart(), .writes = true});
    See().click(TrimDialog::Next);
    EXPECT_EQ(TakeMessages().size(), 1u);
    Confirmed(See(), Fix);
    EXPECT_NEAR(meter(), 4, 0.01);
}
INSTANTIATE_TEST_SUITE_P(, LostAnswer, testing::Values(Connection{Kavika, 40, kHart}, Connection{Kavika, 40, kModbus}),
                         kByConnection);

// Two windows work on the same output. First the fix screen holds it and the trim is turned away,
// then the roles change. In the second half, closing the fix screen must leave the 4 mA of the
// trim alone.
TEST_F(Outputs, OnlyTheScreenThatHoldsAnOutputFixesOrReleasesIt) {
    Connect({Kavika, 40, kModbus});
    const double following = Current();
    FixAt(L"12");
    const auto* first = View();
    Choose(ID_TRIM_MA1);
    Screen trim = See();
    trim.click(Fix);
    EXPECT_TRUE(Has(TakeMessages().at(0), L"another window"));
    EXPECT_FALSE(trim.enabled(TrimDialog::Next));
    Choose(ID_FIX_MA1);
    // The command brings back the window that is already open. A new one would not hold the
    // output, and closing it would release nothing.
    ASSERT_EQ(View(), first);
    See().click(IDCANCEL);
    EXPECT_EQ(Current(), following);

    Confirmed(trim, Fix);
    Choose(ID_FIX_MA1);
    See().click(Unfix);
    EXPECT_TRUE(Has(TakeMessages().at(0), L"another window"));
    See().click(IDCANCEL);
    EXPECT_EQ(Current(), 4);
}

TEST_F(Outputs, AReadingIsSentOnlyWhileTheOutputStandsAtItsLevel) {
    Connect({Kavika, 40, kHart});
    const auto trimmed = [&] { return transmitter->Number("sfp41189_MAO1TrimConstant_4mA"); };
    const double before = trimmed(), following = Current();
    Choose(ID_TRIM_MA1);
    Confirmed(See(), Fix);
    // The output moves to 4.6 between the fix and the reading. Sending 4.62 as the reading for 4
    // mA would spoil the trim, so the constant must stay as it was and the output is released.
    transmitter->Set("sfp4xxxx_FixedMilliamp1", 4.6);  // by another master
    Screen{*TrimPageOf(*View())}.type(TrimDialog::Reading, L"4.62");
    See().click(TrimDialog::Next);
    EXPECT_TRUE(Has(TakeMessages().at(0), L"no longer stands at 4 mA"));
    EXPECT_EQ(trimmed(), before);
    EXPECT_EQ(Current(), following);
    EXPECT_TRUE(See().enabled(Fix) && !See().enabled(TrimDialog::Next));
}

TEST_F(Outputs, AFixWithoutAnAnswerIsReleasedAndAFailedReleaseIsNamed) {
    Connect({Kavika, 40, kModbus});
    const double following = Current();
    Choose(ID_FIX_MA1);
    See().type(Level, L"5");
    transmitter->Misbehave({.kind = Misbehaviour::Cut, .writes = true});
    See().click(Fix);
    // The two messages are the question and the warning. The warning comes although the level is
    // back, because the release went unanswered too.
    ExpectWarningLast(2);
    EXPECT_EQ(Current(), following) << "the release was sent, though not confirmed either";
    transmitter->Behave();

    See().click(Fix);
    transmitter->Unplug();
    restoreNoticeMs = 100;
    ExpectDialog([](CWnd& notice) {
        EXPECT_TRUE(Has(Screen{notice}.text(11), L"mA output 1 is being released"));
        Screen{notice}.shot("release");
        Screen{notice}.key(IDCANCEL, VK_ESCAPE);  // meant for the window that closes
    });
    // The click throws because the window is still there afterwards. Escape ended only the notice,
    // and the one message allowed is the warning, with no second question.
    EXPECT_THROW(See().click(IDCANCEL), std::runtime_error) << "it is left open";
    ExpectWarningLast(1);
}

TEST_F(Outputs, AFixThatIsDoneThoughTheAnswerSaysNoIsReleased) {
    // Modbus exception 4 reports a failure in the device, and 11 comes from a gateway that got no
    // answer from it. The second is repeated five times to cover each sending of the request. Only
    // the first may be reported as rejected, yet the output must be released after both.
    constexpr int kFailure = 4, kGatewayHearsNoAnswer = 11, kSendings = 5;
    Connect({Kavika, 40, kModbus});
    const double following = Current();
    Choose(ID_FIX_MA1);
    See().type(Level, L"5");
    for (const auto& [exception, times] : {std::pair{kFailure, 1}, {kGatewayHearsNoAnswer, kSendings}}) {
        transmitter->Misbehave({.kind = Misbehaviour::Remark, .code = exception, .times = times, .writes = true});
        See().click(Fix);
        EXPECT_EQ(Has(TakeMessages().back(), L"rejected"), exception == kFailure);
        EXPECT_EQ(Current(), following) << exception;
    }
}

struct Silence : OnEach {
    void FixAndLoseTheLine() {
        Choose(ID_FIX_MA1);
        See().type(Level, L"7.5");
        Confirmed(See(), Fix);
        ASSERT_EQ(Current(), 7.5);
        transmitter->Misbehave({Misbehaviour::Silence});
        // Outlasts the point at which the server gives up, so what follows has to work on a
        // connection that was already lost.
        Wait([] { return false; }, kSilence);
    }
    double Current() const { return transmitter->Number("sfpPVCurrent"); }
    static constexpr int kSilence = 12;  // seconds: the server has given up on the transmitter
};
TEST_P(Silence, LeavesNoOutputFixed) {
    const double following = Current();
    for (const int way : {int(FixDialog::Unfix), int(IDCANCEL)}) {
        // An ASSERT inside the helper leaves only the helper. This wrapper ends the test as well,
        // so it does not go on with an output that was never fixed.
        ASSERT_NO_FATAL_FAILURE(FixAndLoseTheLine());
        transmitter->Behave();
        See().click(way);
        EXPECT_EQ(Current(), following);
    }
    // Exit comes during the silence, and waits
    ASSERT_NO_FATAL_FAILURE(FixAndLoseTheLine());
    restoreNoticeMs = 1000;
    ExpectDialog([&](CWnd& notice) {
        EXPECT_TRUE(Has(Screen{notice}.text(11), L"mA output 1 is being released"));
        // The line is still silent, so the release cannot have arrived yet. Behave then lets it
        // through, and closing the main window must have waited for it.
        EXPECT_EQ(Current(), 7.5);
        transmitter->Behave();
        EXPECT_TRUE(Wait([&] { return Current() == following; }));
    });
    Screen{app.GetMainFrame()}.close();
    EXPECT_EQ(Current(), following);
}
INSTANTIATE_TEST_SUITE_P(, Silence, testing::Values(Connection{Kavika, 40, kHart}, Connection{Kavika, 40, kModbus}),
                         kByConnection);

TEST_F(Outputs, WhatWasFixedBeforeStaysAndZeroIsNoLevel) {
    Connect({Kavika, 40, kHart});
    transmitter->Set("sfp4xxxx_FixedMilliamp1", 9);
    Choose(ID_FIX_MA1);
    // 1e-60 is not zero as text, but it is far below the smallest float, about 1.4e-45, and
    // becomes 0 there. The other entries are a plain zero, a number with a unit and nothing, and
    // each brings exactly one message.
    for (const wchar_t* level : {L"0", L"1e-60", L"4 mA", L""}) {
        See().type(Level, level);
        See().click(Fix);
        EXPECT_EQ(TakeMessages().size(), 1u);
    }
    See().type(Level, L"50");
    See().click(Fix);
    EXPECT_EQ(TakeMessages().size(), 2u);
    See().click(IDCANCEL);
    // This window never fixed the output itself, so neither the refused 50 nor the closing may
    // release it and lose the earlier 9.
    EXPECT_EQ(Current(), 9);
}

TEST_F(Outputs, AReleaseWithoutATransmitterIsNoSuccess) {
    Connect({Kavika, 40, kHart});
    const auto milliamps = FixMa1OutGroup::CreateGroup();
    const auto frequency = FixFrequencyGroup::CreateGroup();
    // The groups are created while the transmitter exists and used after it is gone. UnfixOutput
    // has to return an error then, or a caller would take the output for released.
    app.DeleteTransmitter();
    EXPECT_EQ(milliamps->UnfixOutput(), QOR_E_NOT_SUPPORTED);
    EXPECT_EQ(frequency->UnfixOutput(), QOR_E_NOT_SUPPORTED);
}

struct Discrete : OnEach {
    void Prepare() override { transmitter->Tell(GetParam().line == kHart ? "channels 4 5" : "channels 1 4"); }
};
TEST_P(Discrete, OutputsAreFixedAndReleased) {
    const bool isPike = GetParam().type == Pike;
    // The mask 0x1C keeps bits 2, 3 and 4, one for each output: 4 for index 0, 8 for index 1 and
    // 16 for index 2. Comparing with 4 << i therefore also shows that no other output is still
    // fixed.
    const auto isFixed = [&] { return int(transmitter->Number("wbf30424")) & 0x1C; };
    InDialog(ID_FIX_DISCRETE_OUTPUT, [&](Screen s) {
        for (int i = 0; i < 3; ++i) {
            const FixDODialog::Output& output = FixDODialog::kOutputs[i];
            // A Pike shows all three outputs. The others show a single one, at index 0 on HART and
            // index 1 on Modbus.
            ASSERT_EQ(s.shown(output.on), isPike || i == (IsHart() ? 0 : 1));
            if (!s.shown(output.on)) continue;
            Confirmed(s, output.on);
            EXPECT_TRUE(IsStale(*s.w.GetDlgItem(output.state)) || s.text(output.state) == L"On") << "the former state";
            EXPECT_TRUE(Shows(s, output.state, L"On"));
            EXPECT_EQ(s.w.Item<QorOnOffPic>(output.fixed)->GetState(), 0);
            s.click(output.off);
            EXPECT_TRUE(Shows(s, output.state, L"Off"));
            EXPECT_EQ(isFixed(), 4 << i);
            s.shot("fixdo");
            // The first two outputs of a Pike are released by their button. The last one shown
            // stays fixed, so that closing the dialog has to release it.
            if (isPike && i < 2) s.click(output.unfix);
        }
    });
    EXPECT_EQ(isFixed(), 0);
}
TEST_F(Outputs, ABusyAnswerHidesNoDiscreteOutput) {
    ConnectTo({.type = Kavikc, .orders = {"channels 4 4"}}, kModbus);
    app.GetTransmitter()->RefreshMonitorGroup();
    // No number of times is given, so the busy answers last until Behave. The output must be shown
    // even though this address could not be read.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .address = 41167});
    InDialog(ID_FIX_DISCRETE_OUTPUT, [](Screen s) { EXPECT_TRUE(s.shown(FixDODialog::kOutputs[0].on)); });
    transmitter->Behave();
}
TEST_P(Discrete, InputsAreShown) {
    const bool isPike = GetParam().type == Pike;
    if (!isPike && !IsHart()) return;
    // On a Pike only the second input is switched on and the first must read Off, so a mix-up of
    // the two would be seen.
    transmitter->Tell(isPike ? "input 2 1" : "input 1 1");
    Choose(ID_READ_DISCRETE_INPUT);
    EXPECT_TRUE(Shows(See(), isPike ? InputDialog::Input2 : InputDialog::Input, L"On"));
    See().shot("readdi");
    if (!isPike) return;
    EXPECT_EQ(See().text(InputDialog::Input1), L"Off");

    transmitter->Set("sfp41225_FrequencyInputFlowrate", 100);
    transmitter->Hold(91, 25);
    // The transmitter's clock stands still in these tests, so the total grows only through this
    // step. It has to differ from 0 before the reset, or the reset would prove nothing.
    transmitter->Advance(std::chrono::seconds(5));
    Choose(ID_READ_FREQUENCY_INPUT);
    EXPECT_TRUE(Shows(See(), InputDialog::Frequency, L"500") && Shows(See(), InputDialog::Flow, L"25.0"));
    See().shot("readfi");
    EXPECT_NE(transmitter->Value(92), 0);
    See().click(InputDialog::ResetTotal);
    EXPECT_EQ(transmitter->Value(92), 0);
}
INSTANTIATE_TEST_SUITE_P(, Discrete,
                         testing::Values(Connection{Kavikc, 50, kHart}, Connection{Kavikc, 50, kModbus},
                                         Connection{Brent, 50, kModbus}, Connection{Pike, 60, kHart},
                                         Connection{Pike, 70, kModbus}),
                         kByConnection);

TEST_F(Outputs, WithoutRegisterNumbersNothingCanBeFixedButTheFrequency) {
    entersNumbers = false;
    Connect({Pike, 70, kModbus});
    // Drops what was recorded while connecting, so the final loop sees only the writes made by
    // opening these screens.
    transmitter->ForgetRequests();
    for (const int command : {ID_FIX_MA1, ID_FIX_MA2, ID_TRIM_MA1, ID_TRIM_MA2, ID_FIX_FREQUENCY}) {
        Choose(command);
        EXPECT_EQ(See().enabled(Fix), command == ID_FIX_FREQUENCY);
    }
    Choose(ID_READ_FREQUENCY_INPUT);
    EXPECT_FALSE(See().enabled(InputDialog::ResetTotal));
    InDialog(ID_FIX_DISCRETE_OUTPUT, [](Screen s) { EXPECT_FALSE(s.enabled(FixDODialog::kOutputs[2].on)); });
    // Integer division accepts the addresses 40700 to 40799 and fails on a write to any other.
    for (const ReceivedRequest& write : transmitter->writes()) EXPECT_EQ(write.first / 100, 407) << "but for slots";
}
