/*
 * Drives the calibration dialogs against a simulated transmitter, and checks both what the screen
 * says and what the transmitter was asked and now holds. A test connects, opens a dialog with
 * InDialog, waits until a field is filled, arranges a misbehaviour if it wants one, and then
 * presses a button. Two clocks are moved by hand: the transmitter's by Advance, the program's by
 * AdvanceClock. Outcome moves both and gives back the final text. Messages pile up until
 * TakeMessages fetches them, so their number tells whether a question was followed by a failure.
 */
#include "client/shell/screen/advice.h"
#include "client/views/calibration/sensor/calibration.h"
#include "client/views/monitoring/fingerprint.h"
#include "platform/base/locale.h"
#include "platform/ui/readout.h"
#include "shared/qortools/texts.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include "tests/client/views/calibration/calibrating.h"
#include <algorithm>
#include <atomic>
#include <future>

namespace {
using namespace CalibrationControls;
using namespace DeviceType;
using namespace std::chrono_literals;
// One register text holds both the slope and the offset of the temperature, so the two
// calibrations name the same constant and their changes add up in it.
constexpr const char *kOffset = "sfp40233_FlowSignalOffsetAtZeroFlow",
                     *kTemperatureFactor = "str40080_TemperatureCalSlopeAndOffset_Str16";

// Adds Outcome to a fixture of either kind, with one connection or with one for each parameter.
// The base depends on the template argument, so its members are found only through this->.
template <class Base>
class Running : public Base {
protected:
    /// Lets the transmitter finish, and waits for the screen to say how.
    CString Outcome(Screen s) {
        // The transmitter's time goes first: the program's next look, due once its own clock has
        // moved, then finds a calibration that is already over.
        this->transmitter->Advance(60s);
        AdvanceClock(1000);
        constexpr int kSeconds = 90;  // a silence takes several time-outs of the line to tell
        // A text without "running" ends the wait at once, even if it is left over from an earlier
        // calibration. Where somebody else starts one, the test must therefore see "is running"
        // before it calls this. After a time-out the text is still returned, so the caller's own
        // comparison shows what stood there.
        EXPECT_TRUE(this->Wait([&] { return !this->Has(s.text(CalibrationControls::Outcome), L"running"); }, kSeconds));
        return s.text(CalibrationControls::Outcome);
    }
};
using Calibration = Running<Calibrating>;
using Zero = Running<OnEach>;
using Constants = Running<OnEach>;
using TypedReference = OnEach;
// kNoFailure is the weaker verdict, for a calibration whose constant can't be compared with the
// former one.
const CString kDone = L"The calibration is done.", kStopped = L"The calibration was stopped.",
              kNoFailure = L"The calibration has ended, and the transmitter tells of no failure.";
}  // namespace

// Takes one dialog through a whole life: declined, done, restored, failed, stopped and, where it
// is offered, set back to the factory's value. The order matters, as each part relies on the
// offset that the one before has left.
TEST_P(Zero, RunsFailsStopsAndGoesBackBitForBit) {
    using namespace ZeroDialog;
    const Locale before = UserLocale();
    Locale german = before;
    // Swapping the two separators makes a decimal comma, so 0.01235 has to appear as 0,01235 and
    // typed numbers are read by the same rule.
    std::swap(german.numbers.decimal, german.numbers.thousands);
    SetUserLocale(german);
    // It has more digits than the five decimals on the screen. Were the prior value taken back
    // from the shown 0,01235, the comparison after RestorePrior would fail.
    const float prior = 0.012345678f;
    constexpr int kProgressLabel = 1337;
    transmitter->Set(kOffset, prior);
    transmitter->ForgetRequests();
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        ASSERT_TRUE(Shows(s, Offset, L"0,01235") && IsFilled(s, FlowUnit) && IsFilled(s, ZeroingTime));
        EXPECT_EQ(transmitter->writes().size(), 0u) << "on opening";
        EXPECT_FALSE(s.enabled(RestorePrior));
        EXPECT_EQ(s.text(ZeroingTimeUnit), GetParam().type == Tarn ? L"Cycles" : L"Sec");
        EXPECT_EQ(s.text(kProgressLabel), L"Calibration in Progress");
        transmitter->ForgetRequests();
        // The typed time may reach the transmitter only with the confirmed start: after the
        // declined question nothing is written, after the confirmed one the register holds 33.
        s.type(ZeroingTime, L"33");
        Declined(s, Calibrate);
        EXPECT_EQ(transmitter->writes().size(), 0u);

        Confirmed(s, Calibrate);
        EXPECT_EQ(transmitter->Number("w40136_MaxZeroTime"), 33);
        // 32 of the 33 seconds have passed, so the zero is still running, one second before its
        // end.
        transmitter->Advance(32s);
        AdvanceClock(1000);
        EXPECT_TRUE(Wait([&] { return s.w.Item<QorOnOffPic>(InProgress)->GetState() == 0; }));
        EXPECT_FALSE(s.enabled(Calibrate));
        EXPECT_EQ(s.buttonWithFocus(), L"") << "a second Enter";
        s.shot("zero");
        EXPECT_EQ(Outcome(s), kDone);
        EXPECT_EQ(s.text(Offset), L"0,01358");
        Confirmed(s, RestorePrior);
        // Number gives a double; narrowed to float it must equal the prior value exactly, without
        // a tolerance.
        EXPECT_EQ(float(transmitter->Number(kOffset)), prior);

        transmitter->Tell("fail 13");
        Confirmed(s, Calibrate);
        const CString failed = Outcome(s);
        EXPECT_TRUE(failed.ends_with(GetParam().type == Tarn
                                         ? L"failed: Zero Error, Zero Too Noisy"
                                         : L"failed: A010 - Calibration Failure, A013 - Zero Too Noisy"))
            << ToUtf8(failed);
        EXPECT_TRUE(s.w.Item<CNotice>(CalibrationControls::Outcome)->IsFailure());
        s.shot("zero-failed");

        Confirmed(s, Calibrate);
        s.click(Stop);
        EXPECT_EQ(Outcome(s), kStopped);
        // The offset was restored before the failed zero, so this shows that neither the failed
        // nor the stopped one has changed it.
        EXPECT_EQ(float(transmitter->Number(kOffset)), prior);

        // Only the two Kavikc connections go on to the factory's value; for the others the button
        // must be hidden.
        ASSERT_EQ(s.shown(RestoreFactory), GetParam().type == Kavikc);
        if (s.shown(RestoreFactory)) {
            Confirmed(s, RestoreFactory);
            EXPECT_EQ(s.text(Offset), L"0,00400");
        }
    });
    // An ASSERT that fails inside the dialog's lambda returns from the lambda alone, so this line
    // is still reached and the next tests don't inherit the comma.
    SetUserLocale(before);
}
INSTANTIATE_TEST_SUITE_P(, Zero,
                         testing::Values(Connection{Kavikc, 50, kHart}, Connection{Kavikc, 50, kModbus},
                                         Connection{Fjorda, 20, kHart}, Connection{Tarn, 36, kHart},
                                         Connection{Tarn, 36, kModbus}, Connection{CalderNOC, 20, kModbus}),
                         kByConnection);

// Goes through the ways in which a start, a stop or the reading of the result can be refused or
// lose its answer. The successful zeros at the beginning are followed by RestorePrior, so that the
// offset can be compared with the same prior value.
TEST_F(Calibration, AZeroIsToldTrulyThoughAnswersAreLostOrBusy) {
    using namespace ZeroDialog;
    constexpr int kStart = 52, kZeroingTime = 167, kZeroingInfo = 179, kStop = 184;
    Connect({Kavikc, 50, kHart});
    const double prior = transmitter->Number(kOffset);
    // Only the zeroing time is refused, and already while the dialog opens. The flow must appear
    // all the same, and the time must be asked for again once the transmitter answers.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = kZeroingTime});
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        EXPECT_TRUE(IsFilled(s, Flow));
        transmitter->Behave();
        EXPECT_TRUE(IsFilled(s, ZeroingTime));

        transmitter->ForgetRequests();
        transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = kStart, .times = 1});
        Confirmed(s, Calibrate);
        // Two starts are counted: the one refused as busy and its repetition. A refused start has
        // begun nothing, so it can be sent again.
        EXPECT_EQ(std::ranges::count(transmitter->requests(), kStart, &ReceivedRequest::command), 2);
        EXPECT_EQ(Outcome(s), kDone);
        Confirmed(s, RestorePrior);

        // Here the start does arrive and only its answer is lost. The zero must be followed to its
        // end, and the prior offset must be on offer although the start was never acknowledged.
        transmitter->Misbehave({.kind = Misbehaviour::Cut, .command = kStart, .times = 1});
        s.click(Calibrate);
        EXPECT_EQ(TakeMessages().size(), 2u);
        EXPECT_EQ(Outcome(s), kDone);
        ASSERT_TRUE(s.enabled(RestorePrior));
        Confirmed(s, RestorePrior);
        EXPECT_EQ(transmitter->Number(kOffset), prior);

        Confirmed(s, Calibrate);
        transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = kStop, .times = 2});
        s.click(Stop);
        EXPECT_EQ(Outcome(s), kStopped) << "a busy transmitter is asked again";

        Confirmed(s, Calibrate);
        // Without a number of times the answers to the stop stay cut until Behave, so no
        // repetition can get one. The outcome has to come from watching the transmitter.
        transmitter->Misbehave({.kind = Misbehaviour::Cut, .command = kStop});
        s.click(Stop);
        EXPECT_EQ(TakeMessages().size(), 1u);
        transmitter->Behave();
        EXPECT_EQ(Outcome(s), kStopped) << "a stop without an answer";

        Confirmed(s, Calibrate);
        // Only the transmitter's clock moves, so the zero is over while the screen still takes it
        // for running, and the stop comes too late.
        transmitter->Advance(60s);
        s.click(Stop);
        EXPECT_TRUE(Has(Outcome(s), L"too late"));

        for (const bool isStopped : {false, true}) {
            Confirmed(s, Calibrate);
            transmitter->Advance(60s);
            // The zero has ended, but what it led to can't be read. Without a stop the program can
            // still say that no failure is told; after a stop it can't know which came first, the
            // stop or the end. Behave has to wait until the outcome is taken, or the answer would
            // arrive after all.
            transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = kZeroingInfo});
            if (isStopped) s.click(Stop);
            const CString outcome = Outcome(s);
            EXPECT_TRUE(Has(outcome, isStopped ? L"is not known" : L"no failure")) << "busy for the new offset";
            transmitter->Behave();
        }
    });
}

// Checks two things on a slow line: a notice gives the reason while the start is held up, and
// during the zero no request is spent on values that stay as they are.
TEST_F(Calibration, OverBell202AStartSaysWhyItWaitsAndAZeroAsksOnlyForWhatMoves) {
    using namespace ZeroDialog;
    constexpr int kZeroingTime = 167, kVariables = 33, kAlarms = 48, kOptions = 206;
    Connect({Kavika, 40, Bell202});
    const auto asked = [&](int command) {
        return std::ranges::count(transmitter->requests(), command, &ReceivedRequest::command);
    };
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        ASSERT_TRUE(IsFilled(s, DriveGainUnit) && IsFilled(s, Offset) && IsFilled(s, Flow));
        const CString prior = s.text(Offset);
        // Both flags are shared with the watcher's thread, hence atomic. They must be declared
        // before the watcher: the future of std::async waits in its destructor for the thread,
        // which still reads them.
        std::atomic<bool> hasStarted = false, saidWhy = false;
        // Confirmed keeps this thread occupied until the start is through, so the notice has to be
        // looked for from another one, which reads the windows through RunOnUi.
        const auto watcher = std::async(std::launch::async, [&] {
            while (!hasStarted && !saidWhy)
                RunOnUi([&] {
                    for (const CWnd* notice : OwnedBy(s.w))
                        if (Has(notice->Items()[0]->GetWindowText(), L"line is slow")) saidWhy = true;
                });
        });
        Confirmed(s, Calibrate);
        // Ends the watcher's loop if the notice never appeared; without it the loop would go on
        // for ever instead of letting the test fail.
        hasStarted = true;
        ASSERT_TRUE(Wait([&] { return watcher.wait_for(0s) == std::future_status::ready; }));
        EXPECT_TRUE(saidWhy);
        // Each look moves the program's clock by a second, so that requests which are due
        // periodically come without a real wait. Outcome moves it only once, which is why the end
        // of this zero is awaited with hurry too.
        const auto hurry = [&](auto condition) { return Wait([&] { return AdvanceClock(1000), condition(); }, 60); };
        ASSERT_TRUE(hurry([&] { return s.w.Item<QorOnOffPic>(InProgress)->GetState() == 0; }));
        transmitter->ForgetRequests();
        // Two rounds of variables and alarms must have gone by since ForgetRequests; only then
        // does it mean something that the other two commands were not asked for.
        ASSERT_TRUE(hurry([&] { return asked(kVariables) >= 2 && asked(kAlarms) >= 2; }));
        EXPECT_EQ(asked(kZeroingTime), 0);
        EXPECT_EQ(asked(kOptions), 0) << "the status bar looks for the alarms alone";
        transmitter->Advance(60s);
        EXPECT_TRUE(hurry([&] { return s.text(CalibrationControls::Outcome) == kDone; }));
        EXPECT_NE(s.text(Offset), prior);
    });
}

// A quantity that the transmitter lacks must stay empty by itself, without taking the flow beside
// it along or keeping the zero from its outcome.
TEST_F(Calibration, AZeroShowsTheFlowOfATransmitterThatDoesntKnowItsDriveGain) {
    using namespace ZeroDialog;
    ConnectTo({.type = Kavika, .revision = 40, .clockRuns = false, .orders = {"lack 47"}}, kHart);
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        EXPECT_TRUE(IsFilled(s, Flow) && IsFilled(s, FlowUnit));
        Confirmed(s, Calibrate);
        EXPECT_EQ(Outcome(s), kDone);
        EXPECT_EQ(s.text(DriveGain), L"");
    });
}

// Over Modbus the start is the writing of a coil. Unanswered, it may have been carried out, so it
// must not be repeated, unlike a start that was refused as busy.
TEST_F(Calibration, AModbusZeroStartsOnceAndItsPriorOutlastsTheWindow) {
    using namespace ZeroDialog;
    constexpr int kCoil = 5;
    Connect({Kavikc, 50, kModbus});
    const double prior = transmitter->Number(kOffset);
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        transmitter->Misbehave({.kind = Misbehaviour::Silence, .times = 1, .writes = true});
        s.click(Calibrate);
        EXPECT_EQ(TakeMessages().size(), 2u);
        EXPECT_EQ(std::ranges::count(transmitter->writes(), kCoil, &ReceivedRequest::first), 1);
        EXPECT_TRUE(Has(s.text(CalibrationControls::Outcome), L"is running"));
        // Answering No to the question on closing keeps the dialog open with the zero running. It
        // closes at the end of InDialog, which brings the message counted below.
        AnswerMessages({IDNO});
        s.close();
        EXPECT_EQ(TakeMessages().size(), 1u);
        EXPECT_TRUE(s.enabled(IDCANCEL));
    });
    EXPECT_EQ(TakeMessages().size(), 1u) << "it goes on unseen";
    // The zero ends while no dialog is open. The next dialog must still offer the offset from
    // before it, so the prior value can't belong to the window.
    transmitter->Advance(60s);
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        ASSERT_NE(transmitter->Number(kOffset), prior);
        Confirmed(s, RestorePrior);
        EXPECT_EQ(transmitter->Number(kOffset), prior);
    });
}

// The fingerprint must outlast the mere start of a zero and be emptied once the zero is done.
TEST_F(Calibration, AZeroEmptiesTheFingerprint) {
    ConnectTo({.type = Kavikc, .clockRuns = false, .orders = {"set w31202 40"}}, kModbus);
    Choose(ID_FINGER_PRINT);
    const int value = FingerPrintDialog::kRows[0].values[0];
    ASSERT_TRUE(Wait([&] { return AdvanceClock(500), !See().text(value).empty(); }));
    TakeMessages();
    // What is to happen in the dialog has to be laid down before the click on Zero below, which
    // opens it.
    ExpectDialog([&](CWnd& dialog) {
        Confirmed({dialog}, Calibrate);
        EXPECT_NE(See().text(value), L"");
        EXPECT_EQ(Outcome({dialog}), kDone);
        EXPECT_EQ(See().text(value), L"");
        Screen{dialog}.close();
    });
    See().click(FingerPrintDialog::Zero);
}

// Runs every calibration that the connected type offers, and checks that it changes its own
// constant and no other.
TEST_P(Constants, EachCalibrationChangesItsOwn) {
    const bool isWend = GetParam().type == Wend;
    const struct {
        int command;
        const char *shot, *constant;
        // The control that shows the constant, or 0 where the dialog has none; the checks of the
        // shown text are then left out.
        int shown = 0;
    } cases[] = {
        {ID_CAL_DENSITY_POINT1, "point1", "sfp40159_DensityCalConstant1", isWend ? 0 : DensityPointDialog::K},
        {ID_CAL_DENSITY_POINT2, "point2", "sfp40161_DensityCalConstant2", isWend ? 0 : DensityPointDialog::K},
        {ID_CAL_DENSITY_POINT3, "point3", "sfp40503_QuartoK3", DensityPointDialog::K},
        {ID_CAL_DENSITY_POINT4, "point4", "sfp40519_QuartoK4", DensityPointDialog::K},
        {ID_CAL_FLOWING_DENSITY, "flowing",
         GetParam().type == Tarn ? "sfp40277_DensityK3" : "sfp40303_DensityFDCalibration",
         FlowingDensityDialog::Factor},
        {ID_CAL_TEMPERATURE_OFFSET, "offset", kTemperatureFactor},
        {ID_CAL_TEMPERATURE_SLOPE, "slope", kTemperatureFactor},
        {ID_CAL_VISCOSITY_OFFSET, "viscosity", "str40088_ViscosityCalFactor_Str14"},
        {ID_CAL_VISCOSITY_SLOPE, "viscosity", "str40088_ViscosityCalFactor_Str14"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.command);
        // What a type can't do is disabled in its menu and skipped, so one table serves all the
        // connections.
        if (!Screen{app.GetMainFrame()}.menuEnabled(c.command)) continue;
        InDialog(c.command, [&](Screen s) {
            ASSERT_TRUE(IsFilled(s, s.w.GetDlgItem(ReferenceUnit) ? ReferenceUnit : DensityUnit));
            ASSERT_TRUE(!c.shown || IsFilled(s, c.shown));
            const CString shown = c.shown ? s.text(c.shown) : L"";
            const Snapshot before = transmitter->snapshot();
            if (s.w.GetDlgItem(Reference)) s.type(Reference, L"1.5");
            Confirmed(s, Calibrate);
            // Of the Wend's dialogs, those without a reference can't compare a constant, so they
            // end with kNoFailure. They also leave out the second run, whose verdict "same as
            // before" rests on that comparison.
            const bool tellsConstant = !isWend || s.w.GetDlgItem(Reference);
            EXPECT_EQ(Outcome(s), tellsConstant ? kDone : kNoFailure);
            EXPECT_EQ(NamesOf(transmitter->ChangesSince(before)), Names{c.constant});
            EXPECT_TRUE(!c.shown || s.text(c.shown) != shown);
            s.shot(c.shot);
            if (!tellsConstant) return;
            Confirmed(s, Calibrate);
            // The second calibration is cut short and leaves the constant as it was. That must not
            // be reported as done.
            transmitter->Tell("restart 0");
            EXPECT_TRUE(Has(Outcome(s), L"same as before"));
        });
    }
    if (!isWend) {
        // The offset and the slope each ran twice, but only the first run of each may count: the
        // 14 characters hold 1.00001 before the T and 0000.1 after it.
        EXPECT_EQ(transmitter->Text(kTemperatureFactor).substr(0, 14), "1.00001T0000.1") << "each once";
    }
}
INSTANTIATE_TEST_SUITE_P(, Constants,
                         testing::Values(Connection{Kavika, 40, kHart}, Connection{Kavika, 40, kModbus},
                                         Connection{Tarn, 35, kHart}, Connection{Tarn, 35, kModbus},
                                         Connection{Wend, 10, kHart}),
                         kByConnection);

// Nothing is typed here: the pressure has to appear by itself in both dialogs.
TEST_F(Calibration, OfViscosityShowsThePressureThatTheModelKnows) {
    Connect({Ulme, 36, kHart});
    for (const int command : {ID_CAL_VISCOSITY_OFFSET, ID_CAL_VISCOSITY_SLOPE})
        InDialog(command, [&](Screen s) { EXPECT_TRUE(Shows(s, ViscosityCalDialog::Pressure, L"43.")); });
}

TEST_F(Calibration, APointStartsWithTheEditedDensityOrNotAtAll) {
    ConnectTo({.type = Kavikc, .link = registry.folder() / "line", .clockRuns = false}, kHart);
    InDialog(ID_CAL_DENSITY_POINT2, [&](Screen s) {
        ASSERT_TRUE(IsFilled(s, DensityPointDialog::D));
        // Each text brings a single message and no write, so it is turned down before anything is
        // sent. 998.2 is a fine number, but not a density in the unit of this field.
        for (const CString& text : {QorUtility::NanText(), CString(L"998.2"), CString(L"-1")}) {
            s.type(DensityPointDialog::D, text);
            s.click(Calibrate);
            EXPECT_EQ(TakeMessages().size(), 1u);
            ASSERT_EQ(transmitter->writes().size(), 0u);
        }

        s.type(DensityPointDialog::D, L"0.9982");
        // The density is written by command 199 before the start. As that is refused, it must
        // remain the last write: a start after it would calibrate with the density stored earlier.
        transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 7, .command = 199});
        s.click(Calibrate);
        EXPECT_EQ(TakeMessages().size(), 2u) << "the question and the failure";
        EXPECT_EQ(transmitter->writes().back().command, 199);
        transmitter->Behave();
        Confirmed(s, Calibrate);
        EXPECT_EQ(float(transmitter->Number("sfpDensityForCal")), 0.9982f);

        // A line that is lost and comes back must not end the watching. The text goes from "went
        // silent" to "is running" without another click, and the outcome still arrives.
        transmitter->Unplug();
        AdvanceClock(1000);
        EXPECT_TRUE(Shows(s, CalibrationControls::Outcome, L"went silent"));
        transmitter->Plug();
        EXPECT_TRUE(Shows(s, CalibrationControls::Outcome, L"is running")) << "it is back, and still at it";
        EXPECT_EQ(Outcome(s), kDone);
    });
}

// A verdict may have to be taken back. After one second nothing runs and the offset is unchanged,
// hence "same as before"; the transmitter begins only after 2.5 seconds, and the 3 seconds it is
// advanced by reach past that.
TEST_F(Calibration, OneThatBeginsLateIsFollowedWhenItDoes) {
    Connect({Kavikc, 50, kModbus});
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        ASSERT_TRUE(IsFilled(s, ZeroDialog::Offset));
        transmitter->Tell("hesitate 2.5");
        Confirmed(s, Calibrate);
        AdvanceClock(1000);
        ASSERT_TRUE(Shows(s, CalibrationControls::Outcome, L"same as before"));
        transmitter->Advance(3s);
        EXPECT_TRUE(Shows(s, CalibrationControls::Outcome, L"is running"));
        EXPECT_EQ(Outcome(s), kDone);
    });
}

TEST_F(Calibration, AnotherMastersIsNotTakenForTheLastOne) {
    Connect({Kavikc, 50, kModbus});
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        // Starts a zero in the transmitter, without the dialog's doing. It waits for "is running",
        // since Outcome would otherwise return the verdict on the former zero at once.
        const auto beginElsewhere = [&] {
            transmitter->Tell("zero");
            EXPECT_TRUE(Shows(s, CalibrationControls::Outcome, L"is running"));
        };
        ASSERT_TRUE(IsFilled(s, ZeroDialog::Offset));
        Confirmed(s, Calibrate);
        s.click(ZeroDialog::Stop);
        ASSERT_EQ(Outcome(s), kStopped);
        // That a stop was pressed must be forgotten when a new zero begins; otherwise this one,
        // which runs to its end, would be called stopped.
        beginElsewhere();
        EXPECT_EQ(Outcome(s), kDone) << "the stop was of the former one";
        beginElsewhere();
        s.click(ZeroDialog::Stop);
        EXPECT_EQ(Outcome(s), kStopped);
        beginElsewhere();
        transmitter->Tell("restart 0");
        EXPECT_TRUE(Has(Outcome(s), L"same as before"));
    });
}

TEST_F(Calibration, AStartWithoutAnAnswerIsFollowedToItsOutcome) {
    // In HART a first status byte with its top bit set tells of an error on the line, not of the
    // command's result; 0x88 has that bit, so the start was not carried out.
    constexpr int kMisheard = 0x88;
    ConnectTo({.type = Kavikc, .link = registry.folder() / "line", .clockRuns = false}, kHart);
    InDialog(ID_CAL_DENSITY_POINT2, [&](Screen s) {
        ASSERT_TRUE(IsFilled(s, DensityPointDialog::K));
        transmitter->Misbehave({.kind = Misbehaviour::Code, .code = kMisheard, .times = 1, .writes = true});
        s.click(Calibrate);
        EXPECT_TRUE(Has(Outcome(s), L"Start the calibration again"));

        // The thread below waits for the first write. With the misheard start still in the list,
        // it would advance the clock before the new start is sent.
        transmitter->ForgetRequests();
        transmitter->Misbehave({.kind = Misbehaviour::Cut, .times = 1, .writes = true});
        // The click occupies this thread, so another one lets the calibration end as soon as the
        // start has arrived. The future has to keep its name: as a temporary it would wait for the
        // thread right here, before the click, for some five seconds.
        const auto isOver = std::async(std::launch::async, [&] {
            for (int ms = 0; ms < 5000 && transmitter->writes().empty(); ++ms) std::this_thread::sleep_for(1ms);
            transmitter->Advance(5s);
        });
        s.click(Calibrate);
        EXPECT_EQ(Outcome(s), kDone) << "it ended before anybody looked";
    });
    TakeMessages();
}

TEST_P(TypedReference, IsNotSentInAUnitThatHasJustChanged) {
    InDialog(ID_CAL_TEMPERATURE_OFFSET, [&](Screen s) {
        ASSERT_TRUE(Shows(s, ReferenceUnit, L"degC"));
        s.type(Reference, L"25");
        // The unit changes after the number was typed and while the screen still shows degC. Sent
        // now, 25 degC would be taken for 25 degF, so the click must notice the change, write
        // nothing and empty the field.
        transmitter->Set("wnc40041_TemperatureUnitCode", 33);
        transmitter->ForgetRequests();
        s.click(Calibrate);
        EXPECT_EQ(transmitter->writes().size(), 0u);
        EXPECT_TRUE(Has(TakeMessages().back(), L"another one now"));
        EXPECT_EQ(s.text(Reference), L"");
        if (IsHart()) return;  // there a number goes with its unit

        s.type(Reference, L"77");
        // Now the unit changes just as the number is stored, after the first check has passed. The
        // unit must be looked at once more before the start, so the number is the only write.
        transmitter->Tell("meanwhile wnc40041_TemperatureUnitCode 32 sfp4xxxx_TemperatureReference");
        s.click(Calibrate);
        EXPECT_EQ(transmitter->writes().size(), 1u) << "the number, but no start";
        EXPECT_TRUE(Has(TakeMessages().back(), L"another one now"));
        EXPECT_EQ(s.text(Reference), L"");
    });
}
TEST_P(TypedReference, IsNotSentWhenItsUnitChangesBehindTheQuestion) {
    InDialog(ID_CAL_TEMPERATURE_OFFSET, [&](Screen s) {
        ASSERT_TRUE(Shows(s, ReferenceUnit, L"degC"));
        s.type(Reference, L"25");
        transmitter->ForgetRequests();
        // The change comes while the question is open, and the screen already shows degF when it
        // is answered. The number must therefore be held against the unit it was typed for, not
        // the one shown last.
        DuringQuestion([&] {
            transmitter->Set("wnc40041_TemperatureUnitCode", 33);
            EXPECT_TRUE(Shows(s, ReferenceUnit, L"degF"));
        });
        s.click(Calibrate);
        EXPECT_EQ(transmitter->writes().size(), 0u);
        EXPECT_TRUE(std::ranges::any_of(TakeMessages(), [](auto& m) { return Has(m, L"another one now"); }));
        EXPECT_EQ(s.text(Reference), L"");
    });
}
// A click may lead to several requests before the start. Whichever of them is refused first, the
// user must read that the transmitter is busy.
TEST_P(TypedReference, ABusyTransmitterIsTheReasonWhateverItWasAskedFirst) {
    const struct {
        int command, button, firstValue;
    } cases[] = {{ID_CAL_ZERO, Calibrate, ZeroDialog::Offset},
                 {ID_CAL_ZERO, ZeroDialog::RestoreFactory, ZeroDialog::Offset},
                 {ID_CAL_DENSITY_POINT1, Calibrate, DensityUnit},
                 {ID_CAL_FLOWING_DENSITY, Calibrate, DensityUnit}};
    for (const auto& c : cases)
        InDialog(c.command, [&](Screen s) {
            SCOPED_TRACE(c.button);
            ASSERT_TRUE(IsFilled(s, c.firstValue));
            // An empty reference would be turned down for its own sake, before the transmitter is
            // asked.
            if (s.w.GetDlgItem(Reference)) s.type(Reference, L"1");
            transmitter->ForgetRequests();
            transmitter->Misbehave({Misbehaviour::Busy});
            OutlastTrust();
            s.click(c.button);
            const std::vector<CString> told = TakeMessages();
            EXPECT_TRUE(told.size() == 2 && Has(told[1], L"is busy")) << ToUtf8(told.back());
            // Writes may be tried as long as each was refused; this holds as well if there were
            // none. The outcome stays empty because nothing has begun.
            EXPECT_TRUE(std::ranges::all_of(transmitter->writes(), &ReceivedRequest::isRefused));
            EXPECT_EQ(s.text(CalibrationControls::Outcome), L"");
            transmitter->Behave();
        });
}
INSTANTIATE_TEST_SUITE_P(, TypedReference,
                         testing::Values(Connection{Kavikc, 50, kHart}, Connection{Kavikc, 50, kModbus}),
                         kByConnection);

// The transmitter takes half a second to store a value. Only if the start waits for the reference
// can the calibration end as done.
TEST_F(Calibration, TheStartWaitsUntilTheReferenceIsStored) {
    ConnectTo({.type = Kavikc}, kModbus);
    for (const char* order : {"storing 0.5", "storing 0.5 writes"})
        for (const int command : {ID_CAL_FLOWING_DENSITY, ID_CAL_TEMPERATURE_OFFSET}) {
            SCOPED_TRACE(order);
            transmitter->Tell(order);
            InDialog(command, [&](Screen s) {
                ASSERT_TRUE(IsFilled(s, command == ID_CAL_FLOWING_DENSITY ? DensityUnit : ReferenceUnit));
                s.type(Reference, L"1");
                Confirmed(s, Calibrate);
                EXPECT_EQ(Outcome(s), kDone);
            });
        }
}

TEST_F(Calibration, ATemperatureGoesInTheUnitBesideItAndNeverWithoutItsGuard) {
    constexpr int kCelsius = 32, kFahrenheit = 33;
    Connect({Kavikc, 50, kHart});
    transmitter->Set("wnc40041_TemperatureUnitCode", kFahrenheit);
    for (const bool isSlope : {false, true})
        InDialog(isSlope ? ID_CAL_TEMPERATURE_SLOPE : ID_CAL_TEMPERATURE_OFFSET, [&](Screen s) {
            // The transmitter is set to degF, but the slope's dialog keeps to degC. The same typed
            // 20 must go out with code 32 there and with 33 from the offset's dialog.
            ASSERT_TRUE(Shows(s, ReferenceUnit, isSlope ? L"degC" : L"degF"));
            transmitter->ForgetRequests();
            // Nothing, a number with a letter behind it, no number, and one beyond the largest
            // float of about 3.4e38: each is turned down with one message.
            for (const wchar_t* text : {L"", L"20x", L"NAN", L"1e39"}) {
                s.type(Reference, text);
                s.click(Calibrate);
                EXPECT_EQ(TakeMessages().size(), 1u);
            }
            s.type(Reference, L"20");
            // If command 16 fails, the temperature must not be written at all. The two messages
            // are the question and the failure.
            transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 64, .command = 16});
            s.click(Calibrate);
            EXPECT_EQ(TakeMessages().size(), 2u);
            EXPECT_EQ(transmitter->writes().size(), 0u);
            transmitter->Behave();
            Confirmed(s, Calibrate);
            const auto request = transmitter->writes().back().data;
            // The data ends with the unit's byte and the four bytes of the float, so the unit is
            // the fifth from the end.
            EXPECT_EQ(request.at(request.size() - 5), isSlope ? kCelsius : kFahrenheit);
            // Lets the calibration end, as closing the dialog during one brings a further message.
            Outcome(s);
        });
}

TEST_F(Calibration, WendIsSilentWhileItZeroesAndMayFail) {
    Connect({Wend, 10, kHart});
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        ASSERT_TRUE(IsFilled(s, ZeroDialog::FlowUnit));
        transmitter->Tell("fail 12");
        Confirmed(s, Calibrate);
        AdvanceClock(1000);
        // The silence belongs to the zero here: the flow goes stale, but no advice may appear as
        // if something were wrong.
        ASSERT_TRUE(Wait([&] { return IsStale(*s.w.GetDlgItem(ZeroDialog::Flow)); }));
        EXPECT_FALSE(s.shown(TemplateWithAdvice::Advice));
        s.shot("zerowend");
        EXPECT_TRUE(Has(Outcome(s), L"Zero Too High"));
    });
}

TEST_F(Calibration, SornZeroesAndGetsANumberFromItsSamples) {
    constexpr const char* kNumber = "strSensorDensityCalNumber_Str14";
    Connect({Sorn, 10, kHart});
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        Confirmed(s, Calibrate);
        EXPECT_EQ(Outcome(s), kDone);
        EXPECT_EQ(s.text(ZeroDialog::Offset), L"0.01323");
    });
    // The first five digits are the period at density 0, the next five the one at density 1, and
    // the density is linear in the square of the period. With 12500 and 14286, a measured 1.01
    // stands for a period of 14302.7; for this to mean 0.998, the second must become 14306. In the
    // same way 0.0112 and 0.0012 turn 12500 into 12519. Without an expected number the calibration
    // must fail and leave the number as it was.
    const struct {
        int command;
        const char* number;
        double measured;
        const wchar_t* typed;
        const char* expected = nullptr;
        // With 91 the measured density is 1.01, with 92 the same density is 1010, and both must
        // lead to the same number.
        int unit = 91;
    } cases[] = {
        {ID_CAL_DENSITY_POINT1, "12500142864.44", 0.0112, L"0.0012", "12519142864.44"},
        {ID_CAL_DENSITY_POINT2, "12500142864.44", 1.01, L"0.998", "12500143064.44"},
        {ID_CAL_DENSITY_POINT2, "12500142864.44", 1010, L"0.998", "12500143064.44", 92},
        {ID_CAL_DENSITY_POINT2, "12500142864.44", 1.01, L"0.998", nullptr, 250},        // no unit
        {ID_CAL_DENSITY_POINT2, "12500142864.44", 1.0103, L"0.998", "12500143074.44"},  // the period is 14306.6
        {ID_CAL_DENSITY_POINT2, "12500142864.44", 1.01, L"0"},
        {ID_CAL_DENSITY_POINT1, "00000142864.44", 0.01, L"0.0012"},
    };
    // Moves the program's clock in steps of 20 ms and stops once Calibrate is enabled again, which
    // marks the end of the sampling. A hundred steps allow two seconds.
    const auto sample = [](Screen s, int steps) {
        for (int step = 0; step < steps && !s.enabled(Calibrate); ++step) AdvanceClock(20), RunPending();
    };
    for (const auto& c : cases)
        InDialog(c.command, [&](Screen s) {
            transmitter->Set(kNumber, c.number);
            transmitter->Set("wnc40040_DensityUnitCode", c.unit);
            transmitter->Hold(3, c.measured);
            s.type(Reference, c.typed);
            s.click(Calibrate);
            // One busy answer among the samples must not spoil the calibration.
            transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = 3, .times = 1});
            sample(s, 100);
            transmitter->Behave();
            EXPECT_TRUE(s.enabled(Calibrate));
            EXPECT_EQ(TakeMessages().size(), c.expected ? 1u : 2u) << "the question, and a failure";
            EXPECT_EQ(transmitter->Text(kNumber), c.expected ? c.expected : c.number);
            if (c.expected) s.shot("sorn");
        });
    InDialog(ID_CAL_DENSITY_POINT2, [&](Screen s) {
        transmitter->Set(kNumber, "12500142864.44");
        s.type(Reference, L"998");  // kg/m3
        s.click(Calibrate);
        EXPECT_TRUE(Has(TakeMessages().at(0), L"from 0 to 14"));
        s.type(Reference, L"0.998");
        s.click(Calibrate);
        sample(s, 1);  // on a busy machine a few
        // The number is changed while samples are being taken. The result was to be worked out
        // from the old one, so writing it would undo the change; the program has to give up with a
        // failure.
        transmitter->Set(kNumber, "12600142864.44");
        sample(s, 100);
        EXPECT_EQ(TakeMessages().size(), 2u);
        EXPECT_EQ(transmitter->Text(kNumber), "12600142864.44") << "somebody else's work";

        transmitter->Hold(3, 1.01);
        // The write gets no answer in either round, but in the first it has arrived. Reading the
        // number again tells the two apart: done, or a failure whose outcome shows the computed
        // number, so that it isn't lost.
        for (const bool hasArrived : {true, false}) {
            transmitter->Set(kNumber, "12500142864.44");
            transmitter->RefuseWrites(!hasArrived);
            transmitter->Misbehave({.kind = Misbehaviour::Silence, .command = 154});
            s.click(Calibrate);
            sample(s, 100);
            transmitter->Behave();
            const std::vector<CString> told = TakeMessages();
            ASSERT_EQ(told.size(), hasArrived ? 1u : 2u) << "the number is read again";
            EXPECT_TRUE(hasArrived || Has(told[1], L"look at its values"));
            EXPECT_TRUE(Has(s.text(CalibrationControls::Outcome), hasArrived ? L"done" : L"12500143064.44"));
        }
        transmitter->RefuseWrites(false);
    });
}

TEST_F(Calibration, AocIsStartedAndSaved) {
    Connect({FjordFilling, 20, kModbus});
    InDialog(ID_CAL_AOC, [&](Screen s) {
        Confirmed(s, Calibrate);
        // State 0 is the lamp of a running training, as in the zero's dialog; saving brings it to
        // 1.
        EXPECT_EQ(s.w.Item<QorOnOffPic>(AocDialog::Training)->GetState(), 0);
        s.shot("aoc");
        Confirmed(s, AocDialog::Save);
        EXPECT_EQ(s.w.Item<QorOnOffPic>(AocDialog::Training)->GetState(), 1);
    });
}

TEST_F(Calibration, WithoutRegisterNumbersOnlyTheZeroStartsAndTellsNoOutcome) {
    // Has to be set before Connect, so that the connection is made without the numbers.
    entersNumbers = false;
    Connect({Tarn, 36, kModbus});
    for (const int command : {ID_CAL_DENSITY_POINT1, ID_CAL_FLOWING_DENSITY, ID_CAL_VISCOSITY_SLOPE})
        InDialog(command, [&](Screen s) {
            ASSERT_TRUE(IsFilled(s, s.w.GetDlgItem(ReferenceUnit) ? ReferenceUnit : DensityUnit));
            EXPECT_FALSE(s.enabled(Calibrate));
            EXPECT_TRUE(s.shown(TemplateWithAdvice::NumberAdvice));
        });
    // The zero needs only its coil, so it can be started and stopped. What came of it can't be
    // read, so the screen must admit that and not guess.
    InDialog(ID_CAL_ZERO, [&](Screen s) {
        Confirmed(s, Calibrate);
        EXPECT_TRUE(Has(s.text(CalibrationControls::Outcome), L"can't tell"));
        s.click(ZeroDialog::Stop);
        EXPECT_EQ(transmitter->Number("b00005_PerformAutoFlowZero"), 0);
        EXPECT_TRUE(Has(s.text(CalibrationControls::Outcome), L"is not known"));
    });
}
