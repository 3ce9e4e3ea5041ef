// Totalizers, output levels, enhanced density, diagnostics and fingerprint, with the real servers.
#include "client/device/access/transmitterguard.h"
#include "client/device/delivery/pause.h"
#include "client/device/kinds/statuscode.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/advice.h"
#include "client/shell/screen/texts.h"
#include "client/shell/screen/winformview.h"
#include "client/views/monitoring/apiprocessvars.h"
#include "client/views/monitoring/corediagnostics.h"
#include "client/views/monitoring/diagnostics.h"
#include "client/views/monitoring/edprocessvars.h"
#include "client/views/monitoring/fingerprint.h"
#include "client/views/monitoring/outputlevels.h"
#include "client/views/monitoring/ppivars.h"
#include "client/views/monitoring/processvars.h"
#include "client/views/monitoring/totalizer.h"
#include "platform/base/time.h"
#include "platform/ui/readout.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include "tests/client/views/technician.h"
#include <algorithm>
#include <cmath>
#include <cwchar>

namespace {
using namespace std::chrono_literals;
using namespace Variable;
// Short names for the two lines. A test that needs the service port names it in full.
constexpr auto kModbus = Technician::ModbusRtu, kHart = Technician::HartRs485;
const std::string kStandardCore = "set w31202 40";
// ZeroedBy reports in this order, and tests compare its result with these lists by equality, so a
// change of order here has to be made there too.
const std::vector<int> kTotals = {MassTotal, VolumeTotal, GasVolumeTotal, ApiVolumeTotal, FrequencyInputTotal},
                       kInventories = {MassInventory, VolumeInventory, GasVolumeInventory, ApiVolumeInventory};

// Opens real screens on a connected transmitter. The helpers poll through Wait, because values
// reach the controls some time after the transmitter changes.
class LiveScreens : public Technician {
protected:
    // The transmitter's clock stands still, so totals grow only when a test calls Advance and can
    // be compared exactly. A fatal failure in here doesn't end the calling test, which is why
    // callers wrap the call in ASSERT_NO_FATAL_FAILURE.
    void Connect(int type, int revision, Line line, std::vector<std::string> orders = {}) {
        SetPauseScale(0);
        ConnectTo({.type = type, .revision = revision, .clockRuns = false, .orders = std::move(orders)}, line);
        app.offersInventoryReset = true;
    }
    void Open(int command) {
        Choose(command);
        RunPending();
    }
    // An empty text is refused first, since wcstod would turn it into 0 and a blank control would
    // pass for a zero. The tolerance of 0.002 absorbs the rounding of the display.
    bool Shows(int control, double value) {
        return Wait([&] {
            const CString text = See().text(control);
            return !text.empty() && std::abs(std::wcstod(text.c_str(), nullptr) - value) < 0.002;
        });
    }
    bool Says(int control, const CString& text) {
        return Wait([&] { return See().text(control) == text; });
    }
    // State 0 is red, 1 is the other colour and 2 is grey. A grey light fits neither question, so
    // asking with false demands a known state and isn't the mere opposite of red.
    bool IsRed(int light, bool red = true) {
        return Wait([&] { return View()->Item<QorOnOffPic>(light)->GetState() == (red ? 0 : 1); });
    }
    // Lets a second pass first, so that running totals are above zero and a zero afterwards can
    // only come from the button. The clock then stands, so what was reset stays at exactly 0 until
    // the next call. Totals that are stopped would be listed wrongly; start them before.
    std::vector<int> ZeroedBy(int button) {
        transmitter->Advance(1s);
        See().click(button);
        std::vector<int> zeroed;
        for (const auto& variables : {kTotals, kInventories})
            for (const int variable : variables)
                if (transmitter->Value(variable) == 0) zeroed.push_back(variable);
        return zeroed;
    }
    /// Values that wait, and lights that are grey.
    std::vector<int> Blanks() {
        std::vector<int> ids;
        for (CWnd* control : View()->Items()) {
            const auto* light = dynamic_cast<QorOnOffPic*>(control);
            const bool waits = dynamic_cast<CReadout*>(control) && control->GetWindowText().empty();
            // Hidden and disabled controls are left out, as they may rightly be empty on models
            // that lack the value.
            if (control->IsWindowVisible() && control->IsWindowEnabled() &&
                (waits || (light && light->GetState() == 2)))
                ids.push_back(control->GetDlgCtrlID());
        }
        return ids;
    }
};

// ---- Every screen of every kind of model

struct Tour {
    const char* name;
    int type, revision;
    Technician::Line line;
    std::vector<std::string> orders = {};
};
// Runs one test body for each Tour, that is, for a model, its revision, a line and the orders that
// prepare the transmitter.
struct EveryScreen : LiveScreens, testing::WithParamInterface<Tour> {};

TEST_F(LiveScreens, AValueThatNoRefreshHasRenewedForLongIsGrey) {
    constexpr int kFlow = ProcessVarsDialog::MassFlow;
    Connect(41, 45, kHart);
    const auto isGrey = [&] { return IsStale(*View()->GetDlgItem(kFlow)); };
    ASSERT_TRUE(Wait([&] { return !See().text(kFlow).empty() && !isGrey(); }));
    {
        // Holding this token keeps refreshes from renewing the time stamp, which would undo the
        // ageing below. It is released at the end of the block, and the value must then recover.
        const ProcessingToken noRefresh = Session().requests.LockProcessing();
        ClientSideItem& flow = *dynamic_cast<WinFormView&>(*View()).GetGroup()->FindItemByControl(kFlow);
        // FILETIME counts in steps of 100 ns, so ten million of them make a second.
        constexpr std::uint64_t kSecond = 10'000'000;
        // The value and its good quality are stored again as they were. Only the stamp is 16
        // seconds old, so age alone must turn the control grey.
        flow.StoreRead(flow.GetValue(), OPC_QUALITY_GOOD, FILETIME::From(CoFileTimeNow().Value() - 16 * kSecond));
        AdvanceClock(500);
        EXPECT_TRUE(isGrey());
    }
    EXPECT_TRUE(Wait([&] { return !isGrey(); })) << "though it hasn't changed";
}

TEST_F(LiveScreens, ADriveGainHasNoUnitBeforeItIsKnown) {
    Connect(DeviceType::Tarn, 36, kHart);  // in volts
    // While command 0 is answered as busy, the drive gain already has its text, but the unit
    // beside it must stay blank rather than be guessed. It appears once the transmitter behaves
    // again.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .command = 0});
    Open(ID_DIAGNOSTIC_INFORMATION);
    ASSERT_TRUE(Wait([&] { return !See().text(DiagnosticsDialog::DriveGain).empty(); }));
    EXPECT_EQ(See().text(DiagnosticsDialog::PickoffUnit), L"");
    transmitter->Behave();
    EXPECT_TRUE(Says(DiagnosticsDialog::PickoffUnit, L"Volts"));
}

TEST_F(LiveScreens, AValueThatNoScanHasReadForLongIsGrey) {
    constexpr int kFlow = FlowOnlyDialog::Flow;
    Connect(DeviceType::Sorn, 30, kHart);
    // Each call also moves the client's clock on by 3000 ms before it looks, so the check is never
    // made on a state from before the time passed.
    const auto isGrey = [&] { return AdvanceClock(3000), IsStale(*View()->GetDlgItem(kFlow)); };
    ASSERT_TRUE(Wait([&] { return !See().text(kFlow).empty() && !isGrey(); }));
    ClientSideItem& flow = *dynamic_cast<WinFormView&>(*View()).GetGroup()->FindItemByControl(kFlow);
    // Kept so that the genuine reading can be put back under an ancient stamp.
    const VARIANT latest = flow.GetValue();
    // Both stores carry the same stamp, the earliest but one that FILETIME knows. Only the value
    // differs: the invented 1.5 goes grey, while the server's own latest reading stays live.
    flow.StoreRead(VARIANT(1.5f), OPC_QUALITY_GOOD, FILETIME::From(1));
    EXPECT_TRUE(isGrey());
    flow.StoreRead(latest, OPC_QUALITY_GOOD, FILETIME::From(1));
    EXPECT_FALSE(isGrey()) << "the server has read it since";
}

struct ComputerClock : LiveScreens, testing::WithParamInterface<Technician::Line> {
    // The offset is taken back before the base class cleans up, also after a failed check, so that
    // it can't reach the next test.
    void TearDown() override {
        SetComputerClock(0);
        LiveScreens::TearDown();
    }
};
TEST_P(ComputerClock, StopsNoValueWhenItIsSet) {
    Connect(DeviceType::Kavikc, 50, GetParam());
    double flow = 10;
    // The clock goes half an hour back, then an hour forward in one jump, then back to the true
    // time. The flow is 11, 12, 13 and 14 in turn, so a value that froze at any step is noticed.
    for (const int secondsAhead : {0, -1800, 1800, 0}) {
        SetComputerClock(secondsAhead);
        transmitter->Hold(0, ++flow);
        EXPECT_TRUE(Shows(ProcessVarsDialog::MassFlow, flow)) << secondsAhead;
    }
}
INSTANTIATE_TEST_SUITE_P(, ComputerClock, testing::Values(kModbus, kHart));

// Walks through the monitoring commands and opens those that the model's menu enables. Each screen
// has to fill itself without a message, leave no blank or grey control and fit its texts.
TEST_P(EveryScreen, ShowsItsValues) {
    const Tour& tour = GetParam();
    ASSERT_NO_FATAL_FAILURE(Connect(tour.type, tour.revision, tour.line, tour.orders));
    for (const int command : {ID_OUTPUT_LEVELS, ID_TOTALIZER_CONTROL, ID_API_TOTALIZER_CONTROL, ID_ED_TOTALIZER_CONTROL,
                              ID_API_PROCESS_VARIABLES, ID_ED_PROCESS_VARIABLES, ID_DIAGNOSTIC_INFORMATION,
                              ID_CORE_PROCESSOR_DIAGNOSTICS, ID_PPI_SCREEN1}) {
        if (tour.type == DeviceType::Sorn && command != ID_OUTPUT_LEVELS && command != ID_TOTALIZER_CONTROL)
            continue;  // its menu is shorter
        // A command that is off for this model is passed over, so one list serves all the tours.
        if (!Screen{app.GetMainFrame()}.menuEnabled(command)) continue;
        SCOPED_TRACE(command);
        Open(command);
        ASSERT_EQ(TakeMessages(), std::vector<CString>());
        const auto hasValue = [](CWnd* c) { return dynamic_cast<CReadout*>(c) && !c->GetWindowText().empty(); };
        // Blanks alone would also be empty on a screen that shows no readout at all, hence the
        // demand for at least one value.
        EXPECT_TRUE(Wait([&] { return std::ranges::any_of(View()->Items(), hasValue) && Blanks().empty(); }));
        // Repeats half of the wait's condition so that a failure prints the ids of the controls
        // concerned.
        EXPECT_EQ(Blanks(), std::vector<int>());
        EXPECT_TRUE(Wait([&] { return CrowdedIds(*View()).empty(); }, 2));
        // The template's id and the tour's name together keep the pictures of different models
        // apart.
        See().shot((std::to_string(View()->GetTemplate().id) + tour.name).c_str());
        See().close();
    }
}
// Switches on petroleum measurement and enhanced density beside the standard core, so that the
// tours with these orders also reach the screens for both.
const std::vector<std::string> kApplications = {kStandardCore, "set b00072 1", "set b00073 1"};
// The tour's name becomes part of the test's name, so it must be unique and made of letters and
// digits only, as GoogleTest demands.
INSTANTIATE_TEST_SUITE_P(
    Models, EveryScreen,
    testing::Values(Tour{"Wend", 7, 30, kHart}, Tour{"Sorn", 30, 30, kHart}, Tour{"TarnHart", 21, 37, kHart},
                    Tour{"Tarn", 21, 37, kModbus}, Tour{"KavikcHart", 36, 40, kHart}, Tour{"Brent", 37, 45, kModbus},
                    Tour{"LarkaHart", 41, 40, kHart}, Tour{"Kavika", 42, 40, kModbus},
                    Tour{"FjordaHart", 52, 20, kHart}, Tour{"Nickel", 50, 30, kModbus, {"set b00073 1"}},
                    Tour{"Cobalt", 40, 30, kModbus, {kStandardCore}}, Tour{"EarlyPikeHart", 65, 60, kHart},
                    Tour{"PikeHart", 65, 70, kHart, kApplications},
                    Tour{"Pike", 65, 70, Technician::ServicePort, kApplications}),
    [](const auto& tour) { return tour.param.name; });

struct SensorSignals : LiveScreens, testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(, SensorSignals, testing::Values(DeviceType::Kavikc, DeviceType::Tarn, DeviceType::Sorn));
TEST_P(SensorSignals, StandUnderTheirOwnNamesOverHartWhateverTheOrderOfTheTestPoints) {
    namespace D = DiagnosticsDialog;
    // Makes the transmitter list its signals in an unusual order, with the right pickoff ahead of
    // the left. A client that went by position would put them under each other's names.
    constexpr char kOther[] =
        "answer 214 byMassFlowUnitsCode sfpMassFlowRate sfpTubeFrequency sfpRightPickoff sfpLeftPickoff sfpDriveGain "
        "sfpCoreProcBoardTemp";
    ASSERT_NO_FATAL_FAILURE(Connect(GetParam(), 40, kHart, {kOther}));
    Open(ID_DIAGNOSTIC_INFORMATION);
    const std::pair<int, int> signals[] = {{D::DriveGain, DriveGain},
                                           {D::LeftPickoff, LeftPickoff},
                                           {D::RightPickoff, RightPickoff},
                                           {D::TubeFrequency, TubeFrequency}};
    const auto isGrey = [&](int control) { return IsStale(*View()->GetDlgItem(control)); };
    // Waits for some text first and judges the colour afterwards, because a control that is still
    // empty would say nothing about how a missing value is shown.
    const auto isShownGrey = [&](int control) {
        return Wait([&] { return !See().text(control).empty(); }) && isGrey(control);
    };
    // Sorn must show all four signals grey; the others must show the transmitter's own numbers
    // live.
    for (const auto& [control, variable] : signals)
        if (GetParam() == DeviceType::Sorn)  // has nothing else
            EXPECT_TRUE(isShownGrey(control)) << variable;
        else
            EXPECT_TRUE(Shows(control, transmitter->Value(variable)) && !isGrey(control)) << variable;
    // The live zero is expected from Kavikc alone. On the other two its control has a text but is
    // grey.
    if (GetParam() == DeviceType::Kavikc)
        EXPECT_TRUE(Shows(D::LiveZero, transmitter->Value(LiveZero)));
    else
        EXPECT_TRUE(isShownGrey(D::LiveZero));
}

// ---- Over both protocols

struct BothProtocols : LiveScreens, testing::WithParamInterface<Technician::Line> {};
INSTANTIATE_TEST_SUITE_P(Lines, BothProtocols, testing::Values(kModbus, kHart));

// Follows the totals through growth, stop, restart and every reset button, checking in the
// transmitter that each button clears its own total and nothing else.
TEST_P(BothProtocols, TotalsGrowStandAndAreResetOneByOne) {
    using namespace TotalizerDialog;
    ASSERT_NO_FATAL_FAILURE(Connect(65, 70, GetParam(), {"set b00072 1"}));
    Open(ID_TOTALIZER_CONTROL);
    // The flow is 250 per second, so two seconds give 500. The two seconds after the stop must add
    // nothing.
    transmitter->Advance(2s);
    EXPECT_TRUE(Shows(kPikeMass.total.value, 500));
    See().click(kPikeAll.stop);
    transmitter->Advance(2s);
    EXPECT_NEAR(transmitter->Value(MassTotal), 500, 0.01);
    // The totals have to run again before ZeroedBy is used, because it relies on each of them
    // growing in the second it lets pass.
    See().click(kPikeAll.start);

    // The unary plus makes the variable an int, so the deduced vector has the same type as
    // ZeroedBy's result.
    EXPECT_EQ(ZeroedBy(kPikeMass.total.reset), std::vector{+MassTotal});
    const int total = kPikeMass.total.value;
    // Right after the click the old number may stand there only in grey. If the control is live,
    // it must already say 0.
    EXPECT_TRUE(IsStale(*View()->GetDlgItem(total)) || std::stod(See().text(total)) == 0) << "the former total";
    EXPECT_FALSE(IsStale(*View()->GetDlgItem(kPikeAll.stop))) << "nobody reads a button's coil";
    EXPECT_EQ(ZeroedBy(kPikeMass.inventory.reset), std::vector{+MassInventory});
    EXPECT_EQ(ZeroedBy(kPikeVolume.total.reset), std::vector{+VolumeTotal});
    EXPECT_EQ(ZeroedBy(kPikeVolume.inventory.reset), std::vector{+VolumeInventory});
    EXPECT_EQ(ZeroedBy(kInput.total.reset), std::vector{+FrequencyInputTotal});
    // All inventories have grown again since their single resets, so getting just the totals back
    // proves that this button leaves the inventories alone. The next line proves the reverse.
    EXPECT_EQ(ZeroedBy(kPikeAll.reset), kTotals);
    EXPECT_EQ(ZeroedBy(kPikeAll.resetInventories), kInventories);

    Open(ID_API_TOTALIZER_CONTROL);
    ASSERT_TRUE(Shows(kApiVolume.flow.value, 0.251));
    EXPECT_EQ(ZeroedBy(kApiVolume.total.reset), std::vector{+ApiVolumeTotal});
    EXPECT_EQ(ZeroedBy(kApiVolume.inventory.reset), std::vector{+ApiVolumeInventory});
    // With writes refused nothing may be zero, and the user gets one message about it, not one for
    // each total.
    transmitter->RefuseWrites();
    EXPECT_EQ(ZeroedBy(kAll.reset), std::vector<int>());
    EXPECT_EQ(TakeMessages().size(), 1u);
}

TEST_P(BothProtocols, GasTakesThePlaceOfTheVolume) {
    using namespace TotalizerDialog;
    ASSERT_NO_FATAL_FAILURE(Connect(41, 50, GetParam(), {"set wbf45000 0", "set b00078 1"}));
    Open(ID_TOTALIZER_CONTROL);
    ASSERT_TRUE(Says(VolumeBox, L"Gas Volume") && Shows(kGas.flow.value, 12.5));
    // The liquid volume's reset must be hidden, since gas now stands in its place and a visible
    // button would act on a total that isn't shown.
    EXPECT_FALSE(See().shown(kVolume.total.reset));
    EXPECT_EQ(ZeroedBy(kGas.total.reset), std::vector{+GasVolumeTotal});
    EXPECT_EQ(ZeroedBy(kGas.inventory.reset), std::vector{+GasVolumeInventory});
}

// Checks levels, values and lights at one flow, then reassigns the outputs while the screen is
// open and expects names, values and units to follow together.
TEST_P(BothProtocols, OutputsAndEventsFollowTheFlow) {
    using namespace OutputLevelsDialog;
    ASSERT_NO_FATAL_FAILURE(Connect(36, 50, GetParam(), {"set wnc40014 0", "set wnc41108 0", "set wnc41153 57"}));
    Open(ID_OUTPUT_LEVELS);
    EXPECT_TRUE(IsRed(kDiscreteEvents[0].light, false));
    EXPECT_TRUE(Says(Milliamp2Box, L"Milliamp 2 - NOT ASSIGNED"));
    EXPECT_FALSE(See().shown(kDiscreteOutputs[2].light));

    // At 425 the first milliamp output stands at 18 and the frequency at 850, twice the flow. The
    // first event and the second discrete output turn red while their neighbours don't, so lights
    // wired to the wrong source would be caught.
    transmitter->Hold(MassFlow, 425);
    EXPECT_TRUE(Shows(Milliamp1Level, 18) && Shows(Milliamp1Value, 425));
    EXPECT_TRUE(Shows(FrequencyLevel, 850) && Shows(FrequencyValue, 425));
    EXPECT_TRUE(IsRed(kDiscreteEvents[0].light) && IsRed(kDiscreteOutputs[1].light));
    EXPECT_TRUE(IsRed(kDiscreteEvents[1].light, false) && IsRed(kDiscreteOutputs[0].light, false));

    transmitter->Set("wnc40014_FreqPulseOutputVariableCode", VolumeFlow);
    EXPECT_TRUE(Says(FrequencyName, L"Volume Flow Rate") && Shows(FrequencyValue, 0.2505));
    for (const auto& [variable, name, value, unit] :
         {std::tuple{"wnc40012_PrimaryMAOVariableCode", Milliamp1Name, Milliamp1Value, Milliamp1Unit},
          {"wnc40014_FreqPulseOutputVariableCode", FrequencyName, FrequencyValue, FrequencyUnit}}) {
        // Without a variable the name says None, and value and unit must both be cleared. Putting
        // the mass flow back shows that the row recovers without reopening the screen.
        transmitter->Set(variable, None);
        EXPECT_TRUE(Says(name, L"None") && Says(value, L"") && Says(unit, L""));
        transmitter->Set(variable, MassFlow);
        EXPECT_TRUE(Says(name, L"Mass Flow Rate") && Shows(value, 425) && Says(unit, L"g/s"));
    }
    app.Enable(Option::GSV, true);  // which takes the liquid's volume off the lists
    transmitter->Set("b00078_EnableGasStdVolCalcs", 1);
    transmitter->Set("wnc40014_FreqPulseOutputVariableCode", VolumeFlow);
    EXPECT_TRUE(Says(FrequencyName, L"Volume Flow Rate") && Shows(FrequencyValue, 0.2505));
    // With 3 in this register the channel passes from the frequency to the second milliamp output:
    // the one box loses its controls as the other gains them.
    transmitter->Set("wnc41167_OutputChannelBTypeAssignment", 3);
    EXPECT_TRUE(Says(FrequencyBox, L"Frequency - NOT ASSIGNED"));
    EXPECT_TRUE(See().shown(Milliamp2Level) && !See().shown(FrequencyLevel));
}

TEST_P(BothProtocols, ABrentsFrequencyOutputIsChannelC) {
    using namespace OutputLevelsDialog;
    // Channel B is set to 4 as a decoy. The frequency must follow channel C's register, which goes
    // from 1 to 4 and takes the output with it.
    ASSERT_NO_FATAL_FAILURE(Connect(37, 45, GetParam(), {"set wnc41167 4", "set wnc41168 1"}));
    Open(ID_OUTPUT_LEVELS);
    transmitter->Hold(MassFlow, 425);
    EXPECT_TRUE(IsRed(kDiscreteEvents[0].light) && IsRed(kDiscreteEvents[1].light, false));
    EXPECT_TRUE(Says(FrequencyBox, L"Frequency") && Shows(FrequencyValue, 425));
    transmitter->Set("wnc41168_OutputChannelCTypeAssignment", 4);
    EXPECT_TRUE(Says(FrequencyBox, L"Frequency - NOT ASSIGNED"));
}

TEST_P(BothProtocols, ALaterLarksDiscreteOutputHasALightOverModbusAlone) {
    using namespace OutputLevelsDialog;
    ASSERT_NO_FATAL_FAILURE(Connect(41, 45, GetParam(), {"set wnc41151 57", "hold 0 425"}));
    Open(ID_OUTPUT_LEVELS);
    const Lamp& output = kDiscreteOutputs[0];
    EXPECT_TRUE(IsRed(kDiscreteEvents[0].light));
    // The four controls of the output are hidden or shown as a set, so that no caption is left
    // without its light.
    for (const int control : {+DiscreteOutputsBox, +output.caption, +output.light, +output.state})
        EXPECT_EQ(See().shown(control), GetParam() == kModbus) << control;
    EXPECT_TRUE(GetParam() == kHart || (IsRed(output.light) && Says(output.state, L"On")));
}

TEST_P(BothProtocols, AChannelThatTheTransmitterDoesntHaveIsNoFrequencyOutput) {
    using namespace OutputLevelsDialog;
    ASSERT_NO_FATAL_FAILURE(Connect(52, 20, GetParam(), {"set wnc31138 14", "set wnc41167 4", "set wnc40014 0"}));
    // Over Modbus the register of channel C answers with exception 2, illegal data address. The
    // missing register must count as no frequency output and mustn't keep the screen from
    // settling.
    if (GetParam() == kModbus) transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 2, .address = 41168});
    Open(ID_OUTPUT_LEVELS);
    EXPECT_TRUE(Says(FrequencyBox, L"Frequency - NOT ASSIGNED"));
    // Channel B alone can then bring the output to life, with the plain flow of 250.
    transmitter->Set("wnc41167_OutputChannelBTypeAssignment", 1);
    EXPECT_TRUE(Says(FrequencyBox, L"Frequency") && Shows(FrequencyValue, 250));
}

TEST_F(LiveScreens, WendsOutputWithoutAVariableHasNoValue) {
    using namespace OutputLevelsDialog;
    ASSERT_NO_FATAL_FAILURE(Connect(7, 30, kHart));
    Open(ID_OUTPUT_LEVELS);
    // None stands between two real variables, so the value must vanish and also come back.
    for (const auto& [variable, name] :
         {std::pair{MassFlow, L"Mass Flow Rate"}, {None, L"None"}, {Density, L"Density"}}) {
        transmitter->Set("wnc40012_PrimaryMAOVariableCode", variable);
        EXPECT_TRUE(Says(Milliamp1Name, name));
        EXPECT_TRUE(Wait([&] { return See().text(Milliamp1Value).empty() == (variable == None); }));
    }
}

// Changes the output's variable while answers are slow and watches that name and value change as a
// pair.
TEST_F(LiveScreens, OverHartAnOutputsValueNeverStandsUnderAnothersName) {
    using namespace OutputLevelsDialog;
    ASSERT_NO_FATAL_FAILURE(Connect(36, 50, kHart));
    Open(ID_OUTPUT_LEVELS);
    ASSERT_TRUE(Shows(Milliamp1Value, 250));
    // Each answer is delayed by 40 ms, which stretches the moment between the new name and the new
    // value enough for the polling to look into it.
    transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = 40ms});
    transmitter->Set("wnc40012_PrimaryMAOVariableCode", Density);
    EXPECT_TRUE(Wait([&] {
        const CString name = See().text(Milliamp1Name), value = See().text(Milliamp1Value);
        // Checked at every poll, not just at the end: a value is either blank or belongs to the
        // name beside it. 0.99800 under Mass Flow Rate fails, as does a flow under Density.
        EXPECT_TRUE(value.empty() || (value == L"0.99800") == (name == L"Density")) << ToUtf8(name + L" " + value);
        return value == L"0.99800";
    }));
    transmitter->Behave();
    // A unit code without a known name is shown by its number, and the value must stay visible
    // beside it.
    transmitter->Set("wnc40040_DensityUnitCode", 199);
    EXPECT_TRUE(Says(Milliamp1Unit, L"Unit 199"));
    EXPECT_TRUE(Wait([&] { return !See().text(Milliamp1Value).empty(); })) << "nobody's unit isn't another variable's";
}

TEST_P(BothProtocols, AMeterWithoutASensorHasNoDiscreteEvents) {
    using namespace OutputLevelsDialog;
    ASSERT_NO_FATAL_FAILURE(Connect(65, 70, GetParam(), {"set wbf45000 128"}));
    Open(ID_OUTPUT_LEVELS);
    EXPECT_TRUE(See().shown(kDiscreteOutputs[0].light));
    // The last of the events is looked at, so a loop that hides them but stops short would be
    // found out.
    const Lamp& last = kDiscreteEvents[4];
    for (const int control : {+DiscreteEventsBox, +last.caption, +last.light, +last.state})
        EXPECT_FALSE(See().shown(control)) << control;
}

TEST_P(BothProtocols, EachEventNamesItsVariableAndIsGreyWithoutALine) {
    using OutputLevelsDialog::kEvents;
    // Variable 3 is the density. Held at 0.5 it sets off the second event and leaves the first one
    // off.
    ASSERT_NO_FATAL_FAILURE(Connect(21, 37, GetParam(), {"hold 3 0.5"}));
    Open(ID_OUTPUT_LEVELS);
    EXPECT_TRUE(Says(kEvents[0].caption, L"Event 1 - Mass Flow Rate") &&
                Says(kEvents[1].caption, L"Event 2 - Density"));
    EXPECT_TRUE(IsRed(kEvents[0].light, false) && IsRed(kEvents[1].light) && Says(kEvents[1].state, L"Event On"));
    if (GetParam() == kHart)
        transmitter->Misbehave({.kind = Misbehaviour::Silence});
    else
        transmitter->Unplug();  // silence would take this test ten seconds
    // Without a line neither red nor the other colour is known any more, so the light goes to
    // state 2 and its text is cleared.
    EXPECT_TRUE(Wait([&] { return View()->Item<QorOnOffPic>(kEvents[0].light)->GetState() == 2; }));
    EXPECT_TRUE(Says(kEvents[0].state, L""));
    transmitter->Behave();
}

TEST_P(BothProtocols, AnUnusedPlaceOfTheDisplayIsEmpty) {
    // With four rows to a screen, the fourth row of the third screen is place 12, which is the one
    // that register 41128 assigns.
    const PpiVarsDialog::Row& row = PpiVarsDialog::kRows[2][3];
    ASSERT_NO_FATAL_FAILURE(Connect(65, 70, GetParam(), {"set wnc41128 3"}));
    Open(ID_PPI_SCREEN1 + 2);
    EXPECT_TRUE(Says(row.name, L"Density") && Shows(row.value, 0.998));
    transmitter->Set("wnc41128_DisplayProcessVariable12", None);
    EXPECT_TRUE(Says(row.name, L"None"));
    // Joined together, the two texts are empty only if both are.
    EXPECT_EQ(See().text(row.value) + See().text(row.unit), L"");
    transmitter->Set("wnc41128_DisplayProcessVariable12", Density);
    EXPECT_TRUE(Shows(row.value, 0.998));
}

TEST_P(BothProtocols, PetroleumVariablesNameASpecialUnit) {
    // 253 stands for a special unit, whose text comes from the transmitter; neither unit field may
    // stay blank.
    ASSERT_NO_FATAL_FAILURE(Connect(65, 70, GetParam(), {"set b00072 1", "set wnc40042 253"}));
    Open(ID_API_PROCESS_VARIABLES);
    for (const int unit : {ApiProcessVarsDialog::VolumeFlowUnit, ApiProcessVarsDialog::VolumeTotalUnit})
        EXPECT_TRUE(Wait([&] { return !See().text(unit).empty(); })) << unit;
}

TEST_P(BothProtocols, TheStatusBarKnowsOfAFaultThatThePetroleumVariablesShow) {
    ASSERT_NO_FATAL_FAILURE(Connect(52, 20, GetParam(), {"set b00072 1"}));  // its status pages lack this alarm
    Open(ID_API_PROCESS_VARIABLES);
    transmitter->Tell("alarm A116");
    EXPECT_TRUE(IsRed(ApiProcessVarsDialog::TemperatureOutside));
    RunPending();
    auto& bar = *static_cast<CStatusBar*>(app.GetMainFrame().GetDlgItem(59393));
    EXPECT_TRUE(bar.GetPaneText(bar.CommandToIndex(59145)).ends_with(L":  ALARMS "));
    // The screen is closed before the refresh, so that the alarm has to be found by the monitor
    // group and not by the screen's own reads.
    See().close();
    app.GetTransmitter()->RefreshMonitorGroup();
    EXPECT_EQ(app.GetTransmitter()->GetFaultStatus(), StatusCode::Alarm) << "also when no screen shows it";
}

/// For the sanitizers, chiefly. Late answers keep a read under way whenever a screen goes.
TEST_P(BothProtocols, ScreensAreClosedAndDisconnectedWhileDataArrive) {
    ASSERT_NO_FATAL_FAILURE(Connect(65, 70, GetParam() == kHart ? kHart : ServicePort, kApplications));
    transmitter->Misbehave({.kind = Misbehaviour::Late, .delay = 3ms});
    // Opens a screen and returns once the given number of further requests has gone out, so that a
    // read is likely to be under way when the caller closes it. It returns false if the menu
    // doesn't offer the command, and then there is nothing to close.
    const auto openAndWatch = [&](int command, int requests) {
        if (!Screen{app.GetMainFrame()}.menuEnabled(command)) return false;
        Choose(command);
        transmitter->Advance(1s);
        QorGroup* group = dynamic_cast<WinFormView&>(*View()).GetGroup();
        // A faster update rate makes it likelier that a read falls into the moment of closing.
        if (group) group->SetUpdateRate(100);
        const int enough = transmitter->traffic().requests + (group ? requests : 0);  // tabs have only begun to read
        EXPECT_TRUE(Wait([&] { return AdvanceClock(500), transmitter->traffic().requests >= enough; }));
        return true;
    };
    for (const int command :
         {ID_STATUS, ID_ALARM_LOG, ID_RUN_BATCHER, ID_BATCHER_INVENTORIES, ID_OUTPUT_LEVELS, ID_ED_PROCESS_VARIABLES,
          ID_ED_TOTALIZER_CONTROL, ID_CORE_PROCESSOR_DIAGNOSTICS, ID_FINGER_PRINT, ID_DIAGNOSTIC_INFORMATION,
          ID_PPI_SCREEN1, ID_DEVICE_DATA_CAPTURE, ID_TOTALIZER_CONTROL}) {
        SCOPED_TRACE(command);
        // The screen is closed in the middle of its reads, then opened again without waiting. The
        // second one isn't closed here, so the disconnection below meets whatever is still open.
        if (openAndWatch(command, 1)) See().close();
        openAndWatch(command, 0);  // over Modbus they all stay
    }
    openAndWatch(ID_TOTALIZER_CONTROL, 1);
    Choose(ID_DISCONNECT);
    // Lets the disconnection and the closing that follows from it finish. After that the
    // transmitter must be gone and the flags of open screens taken back.
    RunPending();
    EXPECT_FALSE(app.GetTransmitter());
    EXPECT_FALSE(app.alarmLogOpenedFromMenu || app.enhancedDensityViewOpen);
}

// ---- Totalizers

TEST_F(LiveScreens, TheInventoryResetCarriesTheAssemblyNumberOfTheMomentAndNeedsNoAnswerWhenItIsSeen) {
    ASSERT_NO_FATAL_FAILURE(Connect(36, 50, kHart));
    Open(ID_TOTALIZER_CONTROL);
    transmitter->Advance(1s);
    ASSERT_TRUE(Shows(TotalizerDialog::kMass.inventory.value, 250));
    // The number changes after the screen was opened, so the request must carry a fresh reading.
    // 0x010203 goes out as the bytes 1, 2, 3, highest first.
    transmitter->Set("dw40048_FinalAssemblyNumber", 0x010203);
    // The reset gets no answer, but the inventories do fall to zero. Seeing that is proof enough,
    // so no message may appear.
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .command = 242});
    transmitter->ForgetRequests();
    See().click(TotalizerDialog::kAll.resetInventories);
    ASSERT_FALSE(transmitter->writes().empty());
    EXPECT_EQ(transmitter->writes()[0].data, (std::vector<std::uint8_t>{1, 2, 3}));
    EXPECT_EQ(TakeMessages().size(), 0u);

    ASSERT_TRUE(Shows(TotalizerDialog::kMass.inventory.value, 0));
    // Held at 250, the inventories can't show any effect. With neither an answer nor a result the
    // user has to be told, once.
    for (const int inventory : kInventories) transmitter->Hold(inventory, 250);  // as if the request were lost
    ASSERT_TRUE(Shows(TotalizerDialog::kMass.inventory.value, 250));
    See().click(TotalizerDialog::kAll.resetInventories);
    EXPECT_EQ(TakeMessages().size(), 1u);
}

TEST_F(LiveScreens, WithoutRegisterNumbersNoTotalizerButtonWorks) {
    // Must be set before Connect, as the connection is made with it.
    entersNumbers = false;
    ASSERT_NO_FATAL_FAILURE(Connect(36, 50, kModbus));
    Open(ID_TOTALIZER_CONTROL);
    EXPECT_TRUE(Shows(TotalizerDialog::kMass.flow.value, 250));
    EXPECT_TRUE(See().shown(TemplateWithAdvice::NumberAdvice));
    // Reading still works without the numbers, but no button that is visible may be enabled.
    for (CWnd* control : View()->Items())
        EXPECT_FALSE(dynamic_cast<CButton*>(control) && control->IsWindowVisible() && control->IsWindowEnabled())
            << control->GetDlgCtrlID();
}

// ---- Enhanced density

TEST_F(LiveScreens, TheModeChoosesTheVariablesAndTheCurveIndexComesBack) {
    using namespace EdProcessVarsDialog;
    constexpr const char* kIndex = "wnc40527_CurveConfigurationIndex";
    // The active curve is 2, counted from zero, while the index points to 4. Reading the curve's
    // name means moving that index, which other users of the transmitter may rely on.
    ASSERT_NO_FATAL_FAILURE(
        Connect(36, 50, kModbus, {kStandardCore, "set b00073 1", "set wnc40523 2", "set wnc40527 4"}));
    // The percent sign checks that the name is shown as text and never used as a format.
    transmitter->Set("str40557_CurveNName_Str12[2]", "100%s Sugar");
    transmitter->Set("wnc40570_CurveNConcUnitsCode[2]", 253);
    transmitter->Set("str40573_CurveNConcUnits_Str8[2]", "Oe");
    // The first write to the index passes and the second, which puts it back, is answered as busy
    // once. The client has to try again, or the index would stay on the wrong curve.
    transmitter->Misbehave({.kind = Misbehaviour::Busy, .times = 1, .after = 1, .writes = true, .address = 40527});
    Open(ID_ED_PROCESS_VARIABLES);
    EXPECT_TRUE(Shows(RowOf(EdNetMassFlow).value, 50) && Shows(RowOf(EdConcentration).value, 20));
    EXPECT_TRUE(Says(ActiveCurve, L"3. 100%s Sugar") && Says(RowOf(EdConcentration).unit, L"Oe"));
    EXPECT_EQ(transmitter->Number(kIndex), 4) << "put back, though that failed at first";
    EXPECT_FALSE(See().enabled(RowOf(EdNetVolumeFlow).value));
    EXPECT_TRUE(app.enhancedDensityViewOpen);

    // From here on every write counts, including any caused by the change of mode.
    transmitter->ForgetRequests();
    transmitter->Set("wnc40524_EnhancedDensityMode", 6);
    EXPECT_TRUE(Shows(RowOf(EdNetVolumeFlow).value, 0.05) && Shows(RowOf(EdDensityBaume).value, 9.8));
    EXPECT_EQ(See().text(RowOf(EdNetMassFlow).value), L"");
    // While the index register fails, its former content can't be known or put back. The name must
    // go blank and no write to 40527 may have been sent.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .address = 40527});
    transmitter->Set("wnc40523_ActiveCalculationCurve", 1);
    EXPECT_TRUE(Says(ActiveCurve, L""));
    for (const ReceivedRequest& write : transmitter->writes()) EXPECT_NE(write.first, 40527);
    transmitter->Behave();
    // Each poll moves the clock on by five seconds, so the later attempt comes round quickly.
    // Curve 1 is shown as 2.
    EXPECT_TRUE(Wait([&] { return AdvanceClock(5000), See().text(ActiveCurve).starts_with(L"2. "); }, 10));
    See().close();
    EXPECT_FALSE(app.enhancedDensityViewOpen);
}

TEST_F(LiveScreens, AfterASilenceSteadyValuesComeBackThoughTheirModeIsLate) {
    constexpr int kMode = 40524, kSeconds = 20;
    Connect(36, 50, kModbus);
    Open(ID_ED_PROCESS_VARIABLES);
    const int density = EdProcessVarsDialog::RowOf(Variable::EdDensityAtReference).value;
    const auto isWhole = [&] { return !See().text(density).empty() && !See().shown(TemplateWithAdvice::Advice); };
    ASSERT_TRUE(Wait(isWhole));
    transmitter->Misbehave({Misbehaviour::Silence});
    ASSERT_TRUE(Wait([&] { return !isWhole(); }));
    // Now just the mode stays silent, so the density arrives before it is known whether the mode
    // includes it.
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .address = kMode});
    const auto& group = *dynamic_cast<WinFormView&>(*View()).GetGroup();
    // A good value with no change pending has already been taken in. As it is steady, no later
    // change will prompt the screen, which must show it when the mode arrives.
    const auto isShown = [&](const ClientSideItem& item) { return item.HasGoodValue() && !item.IsChanged(); };
    ASSERT_TRUE(Wait([&] { return isShown(*group.FindItemByControl(density)); }));
    transmitter->Behave();
    EXPECT_TRUE(Wait(isWhole, kSeconds));
}

TEST_F(LiveScreens, ANetTotalIsResetAlone) {
    using namespace TotalizerDialog;
    ASSERT_NO_FATAL_FAILURE(Connect(36, 50, kModbus, {kStandardCore, "set b00073 1"}));
    Open(ID_ED_TOTALIZER_CONTROL);
    EXPECT_TRUE(Shows(kNetMass.flow.value, 50));
    transmitter->Advance(1s);
    See().click(kNetMass.total.reset);
    EXPECT_EQ(transmitter->Value(EdNetMassTotal), 0);
    // The product is above zero only if both factors are, so the gross total and the net inventory
    // have both been left alone.
    EXPECT_GT(transmitter->Value(MassTotal) * transmitter->Value(EdNetMassInventory), 0);
}

// ---- The core processor

TEST_F(LiveScreens, TheTimeoutIsTypedInSecondsAndMustFit) {
    using namespace CoreDiagnosticsDialog;
    constexpr const char* kTimeout = "w4xxxx_CoreSensorFailureTimeout";
    ASSERT_NO_FATAL_FAILURE(Connect(40, 30, kModbus, {kStandardCore}));
    Open(ID_CORE_PROCESSOR_DIAGNOSTICS);
    ASSERT_TRUE(Shows(FailureTimeout, 5));
    EXPECT_TRUE(See().shown(FrequencyOverride));
    // The register counts sixteenths of a second in 16 bits: 4096 s would be 65536, one too many.
    // Each wrong entry gives one message and leaves the 80, which are 5 s.
    for (const wchar_t* wrong : {L"-1", L"4096", L"2x", L"nan", L""}) {
        See().type(FailureTimeout, wrong);
        See().click(ApplyButton);
        EXPECT_EQ(TakeMessages().size(), 1u);
        EXPECT_EQ(transmitter->Number(kTimeout), 80);
    }
    // 2.5 s are 40 sixteenths. The largest entry, 4095 s, gives 65520, which still fits.
    for (const auto& [typed, sixteenths] : {std::pair{L"2.5", 40}, {L"4095", 65520}}) {
        See().type(FailureTimeout, typed);
        AnswerMessages({IDOK});
        See().click(ApplyButton);
        EXPECT_EQ(TakeMessages().size(), 1u);
        EXPECT_EQ(transmitter->Number(kTimeout), sixteenths);
        EXPECT_TRUE(Shows(FailureTimeout, sixteenths / 16.));
    }
    ASSERT_TRUE(Shows(SensorMax, 64.5));
    // The reset is carried out but its answer is lost. The message must admit the doubt, and the
    // former maximum of 64.5 mustn't go on standing there as if it were live.
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .writes = true});
    See().click(ResetStatistics);
    transmitter->Behave();
    EXPECT_NE(TakeMessages().back().find(L"may have carried it out"), CString::npos);
    EXPECT_TRUE(IsStale(*View()->GetDlgItem(SensorMax)) || See().text(SensorMax).starts_with(L"23.5"))
        << "he is told to look at it";
    EXPECT_TRUE(Shows(SensorMax, 23.5));
    EXPECT_TRUE(Wait([&] { return !IsStale(*View()->GetDlgItem(SensorMax)); }));
}

TEST_F(LiveScreens, ASilenceTakesMeasurementsAndSettingsAtOnce) {
    using namespace CoreDiagnosticsDialog;
    constexpr int kSeconds = 2;  // a read of their own would take longer
    ASSERT_NO_FATAL_FAILURE(Connect(40, 30, kModbus, {kStandardCore}));
    Open(ID_CORE_PROCESSOR_DIAGNOSTICS);
    // Asks for a measurement and a setting in the same state. Called with false it demands that
    // both have gone, so one that lags behind fails the test.
    const auto areLive = [&](bool live) {
        const auto isLive = [&](int id) { return !See().text(id).empty() && !IsStale(*View()->GetDlgItem(id)); };
        return isLive(CoreDiagnosticsDialog::TubeFrequency) == live && isLive(UpdateRate) == live;
    };
    ASSERT_TRUE(Wait([&] { return areLive(true); }));
    transmitter->Misbehave({Misbehaviour::Silence});
    // Reports the silence directly instead of waiting for a read to time out, which would hide how
    // fast the screen reacts.
    CurrentGuard()->NoteSilence();
    EXPECT_TRUE(Wait([&] { return areLive(false); }, kSeconds));
    transmitter->Behave();
    EXPECT_TRUE(Wait([&] { return areLive(true); }, 20)) << "though they are steady";
}

TEST_F(LiveScreens, AnUnknownCoreIsOfferedNoTubeFrequency) {
    using namespace CoreDiagnosticsDialog;
    // With 0 instead of the standard core's 40, the amplitude override is still offered but the
    // frequency override isn't.
    ASSERT_NO_FATAL_FAILURE(Connect(65, 70, Technician::ServicePort, {"set w31202 0"}));
    Open(ID_CORE_PROCESSOR_DIAGNOSTICS);
    EXPECT_TRUE(See().shown(AmplitudeOverride));
    EXPECT_FALSE(See().shown(FrequencyOverride));
}

// Takes the screen through units, data sets, saving and zeroing. Its rows are filled one after
// another, so each change needs a full round before the values can be judged.
TEST_F(LiveScreens, TheFingerprintFillsItsRowsInTheTransmittersUnits) {
    using namespace FingerPrintDialog;
    ASSERT_NO_FATAL_FAILURE(Connect(36, 50, kModbus, {kStandardCore, "set wnc40625 0", "set wnc40627 0"}));
    Open(ID_FINGER_PRINT);
    const auto goRound = [] {  // after a busy answer the next row waits for a second
        // One turn more than there are rows, so that a single busy answer doesn't leave the last
        // row empty.
        for (std::size_t i = 0; i <= std::size(kRows); ++i) AdvanceClock(1000), RunPending();
    };
    goRound();
    EXPECT_EQ(Blanks(), std::vector<int>());
    EXPECT_EQ(CrowdedIds(*View()), std::vector<int>());
    See().shot("186");
    // The flow of 250 g/s is 900 kg/h. The other two values lie one percent below and above it.
    EXPECT_TRUE(Shows(kRows[0].values[0], 900) && Shows(kRows[0].values[3], 891) && Shows(kRows[0].values[4], 909));

    const VariableRow& temperature = kRows[2];
    const CString celsius = See().text(temperature.unit);
    // The change of units is refused, so there is one message and the temperature keeps its former
    // unit even after a full round.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 4, .writes = true, .address = 40625});
    See().pick(UnitSet, L"English");
    EXPECT_EQ(TakeMessages().size(), 1u);
    goRound();
    EXPECT_EQ(See().text(temperature.unit), celsius);
    transmitter->Behave();
    See().pick(UnitSet, L"English");
    goRound();
    EXPECT_TRUE(Shows(temperature.values[0], 74.3));
    EXPECT_NE(See().text(temperature.unit), celsius);

    See().pick(Type, L"Factory (1)");
    AdvanceClock(200);
    // Soon after the choice the rows must already be empty, or current values would stand under
    // the factory's name until their turn came.
    EXPECT_GT(Blanks().size(), 30u);
    goRound();
    EXPECT_TRUE(Shows(kRows[0].values[0], 32.408));
    transmitter->ForgetRequests();
    // The user declines, so no write that starts at 39 may go out.
    AnswerMessages({IDNO});
    See().click(SaveFactory);
    EXPECT_FALSE(std::ranges::count(transmitter->writes(), 39, &ReceivedRequest::first))
        << "the laboratory's data stay";
    transmitter->Misbehave({.kind = Misbehaviour::Silence, .writes = true});
    See().click(SaveFactory);
    transmitter->Behave();
    EXPECT_NE(TakeMessages().back().find(L"may have carried it out"), CString::npos);
    See().click(SaveFactory);
    EXPECT_EQ(TakeMessages().back(), L"Operation completed successfully");
    goRound();
    // 250 g/s are 33.069 lb/min. The factory row showed 32.408, which is 245 g/s, until the
    // current values were saved over it.
    EXPECT_TRUE(Shows(kRows[0].values[0], 33.069));

    // The handler is set up before the click that opens the dialog. It has to close the dialog
    // itself, so that the test can go on.
    ExpectDialog([&](CWnd& zero) {
        transmitter->ForgetRequests();
        goRound();
        EXPECT_TRUE(transmitter->writes().empty()) << "the walk rests";
        Screen{zero}.close();
    });
    See().click(Zero);
    // Twice the flow gives twice the number, 66.139, and shows that the rows are read anew after
    // the dialog.
    transmitter->Hold(MassFlow, 500);
    See().pick(Type, L"Current (0)");
    goRound();
    EXPECT_TRUE(Shows(kRows[0].values[0], 66.139));

    // Once the port has gone, the advice takes over and the values are cleared rather than left
    // standing.
    transmitter->Unplug();
    AdvanceClock(200);
    EXPECT_TRUE(See().shown(TemplateWithAdvice::Advice));
    EXPECT_EQ(See().text(TemplateWithAdvice::Advice), LoadString(IDS_PORT_GONE));
    EXPECT_EQ(See().text(kRows[0].values[0]) + See().text(temperature.values[0]), L"");
}
}  // namespace
