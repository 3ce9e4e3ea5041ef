// Entrained gas.
#include "client/shell/app/documents.h"
#include "client/shell/screen/screens.h"
#include "client/views/monitoring/gas/entrainedgas.h"
#include "client/views/monitoring/gas/verdict.h"
#include "platform/ui/chart/chart.h"
#include "tests/client/views/monitoring/watching.h"
#include <algorithm>
#include <cmath>

namespace {
using namespace GasDialog;

// Judges fixed readings without a transmitter. A case names a passage that the verdict must
// contain and one that it must not, so a sentence that appears without its inputs is found as
// well.
TEST(GasVerdicts, LevelsAndSentences) {
    using enum GasVerdict::Level;
    // Inputs for the cases that give them all. Shorter lists below leave the later ones at their
    // defaults, to see which sentences drop out.
    const GasInputs all{1.0f, 10.0f, 3.0f, 1.0f, 20.0f};
    const struct {
        GasReadings readings;
        GasInputs inputs;
        GasVerdict::Level level;
        const wchar_t *says, *lacks;
    } cases[] = {
        {{30, 1, 20, 12.875f, 0.1f, 100}, all, SinglePhase, L"SINGLE PHASE FLOW", L"Try"},
        {{5, 1, 20, 50, 0.1f, 100}, {}, Significant, L"at least 63 lb/min.", L"fraction in your"},
        {{5.1f, 0.801f, 20, 50, 0.1f, 100}, {1.0f}, Minor, L"process is 10.0% to 24.9%.", L"static"},
        {{40, 0.79f, 20, 50, 0.1f, 100}, {1.0f}, Severe, L"in excess of 15.7%.", L"at least"},
        {{40, 0.79f, 20, 50, 0.1f, 200}, {1.0f}, Severe, L"well mixed", L"in excess"},
        {{40, 1, 20, 120, 0.08f, 100}, {0.9f}, Significant, L"well mixed", L"fraction in your"},
        {{40, 1, 20, 120, 0.05f, 100}, {}, Severe, L"SEVERE", L"not functioning"},
        {{40, 1, 20, 120, 0.02f, 100}, {}, Severe, L"not functioning", L"static"},
        {{60, 1, 21.5f, 50, 0.1f, 100},
         all,
         Minor,
         L"about 6.0 psig. Be sure that the vapor pressure of your fluid at 21.5C is less than 6.0 psig to avoid "
         L"flashing.\nFlashing is",
         L"mixed"},
        {{60, 1, 20, 50, 0.1f, 100}, {1.0f, 10.0f, 3.0f, 1.0f}, Minor, L"static", L"Flashing is"},
        {{60, 1, 20, 50, 0.1f, 100}, {1.0f, 10.0f, 3.0f, 0.0f, 20.0f}, Minor, L"Try", L"lashing"},
        {{60, 0.5f, 20, 50, 0.1f, 100}, {0.0f, 10.0f, 3.0f, 1.0f, 20.0f}, Minor, L"Try", L"lashing"},
    };
    for (const auto& c : cases) {
        const GasVerdict v = JudgeGas(c.readings, c.inputs);
        // Joined, since the passage may be in either part.
        const CString text = v.severity + L"\n" + v.advice;
        EXPECT_EQ(v.level, c.level) << text;
        EXPECT_NE(text.find(c.says), text.npos) << text;
        EXPECT_EQ(text.find(c.lacks), text.npos) << text;
    }
}

class Gas : public Watching {
protected:
    // The frame was made by OpenView, outside the menu, so it is destroyed here before the base
    // takes the application down.
    void TearDown() override {
        if (View()) View()->GetParentFrame()->DestroyWindow();
        Watching::TearDown();
    }
    void OpenView() {  // no model offers it
        CloseAllViews();
        // On the heap without an owner, as an MFC frame deletes itself once its window is
        // destroyed.
        auto* frame = new CChildFrame;
        ASSERT_TRUE(frame->Create(app.GetMainFrame(), FindViewClassByName("EntrainedGasAnalyst").view()));
        frame->ActivateFrame();
        HurryView();
    }
    // Moves the clock on by 5000 before each look, as a verdict rests on readings over time. Only
    // the beginning has to match, so a test can name as much of the text as it cares about.
    bool Judges(const CString& beginning, int box = SeverityText) {
        return Wait([&] { return AdvanceClock(5000), See().text(box).starts_with(beginning); });
    }
    // Refers to the chart's own points, which change as the view goes on, so read them at once.
    const std::vector<Chart::Point>& Points(std::size_t series) {
        return View()->Item<CChartCtrl>(Graph)->GetChart()->series[series].points;
    }
};

struct GasOverBoth : Gas, testing::WithParamInterface<Technician::Line> {};
// Runs the same gas through two sets of units, over both protocols. A mistake in converting would
// shift a verdict or the flow on the chart.
TEST_P(GasOverBoth, TheVerdictsAreTheSameInAnyUnit) {
    constexpr const char* kFlowUnit = "wnc40039_StdOrSpclMassFlowRateUnitCode";
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Kavikc, 50, GetParam(), {{"dw40127_SensorSerialNumber", 345678}}));
    ASSERT_NO_FATAL_FAILURE(OpenView());
    EXPECT_EQ(See().text(SeverityText), L"SINGLE PHASE FLOW");
    EXPECT_EQ(ColorOf(*View(), GasLight), Green);
    EXPECT_TRUE(View()->Item<CChartCtrl>(Graph)->GetChart()->subtitle.ends_with(L"Sensor Serial: 345678"));
    See().click(UseLiquidDensity);
    for (const auto& [flow, density] : {std::pair(70, 91), std::pair(81, 92)}) {  // g/s, g/cm3; lb/min, kg/m3
        transmitter->Set(kFlowUnit, flow);
        transmitter->Set("wnc40040_DensityUnitCode", density);
        // Neighbouring verdicts begin differently, so within a round the text left from the step
        // before can't pass for the new one.
        for (const auto& [gas, verdict] :
             {std::pair("gas 0", L"SINGLE"), std::pair("gas 25", L"SEVERE"), std::pair("gas 1", L"MINOR"),
              std::pair("gas 5",
                        L"SIGNIFICANT PROCESS DISTURBANCE\nThe rough gas volume fraction in your process is 2.5%")}) {
            transmitter->Tell(gas);
            ASSERT_TRUE(Judges(verdict)) << gas << See().text(SeverityText);
        }
        // 250 g/s are 250 × 60 / 453.59 = 33.07 lb/min. The chart must show this whichever unit
        // the transmitter sends.
        EXPECT_NEAR(Points(0).back().y, 33.07, 0.01);
    }
    EXPECT_EQ(ColorOf(*View(), GasLight), Red);
    See().shot("gas");

    // A special unit can't be converted, so no verdict may be given rather than a wrong one.
    transmitter->Set(kFlowUnit, 253);
    EXPECT_TRUE(Judges(L"No verdict", AdviceText)) << "a special unit";
    transmitter->Set(kFlowUnit, 70);
    EXPECT_TRUE(Judges(L"SIGNIFICANT"));
    transmitter->Misbehave({.kind = Misbehaviour::Busy});
    EXPECT_TRUE(Judges(L"No verdict", AdviceText));
    // The colour of the last verdict must not stay when readings fail.
    EXPECT_EQ(ColorOf(*View(), GasLight), Grey);
    transmitter->Behave();
}
INSTANTIATE_TEST_SUITE_P(, GasOverBoth, testing::Values(Technician::ModbusRtu, Technician::HartRs485));

TEST_F(Gas, ShowsTheCaptureWithoutTheSamplesThatDidntCome) {
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Kavikc, 50, ModbusRtu));
    ASSERT_NO_FATAL_FAILURE(OpenView());
    // Lets ten requests through and fails the next one once, so the sample with index 10 is
    // missing.
    transmitter->Misbehave({.kind = Misbehaviour::Code, .code = 3, .times = 1, .after = 10, .address = 42834});
    See().click(HistoryButton);
    EXPECT_EQ(TakeMessages().size(), 1u);
    AdvanceClock(5000);
    // The missing sample keeps its place, so the capture has its full 60 points, and the later
    // ones aren't moved forward in time.
    ASSERT_EQ(Points(0).size(), 60u);
    EXPECT_NEAR(Points(0)[0].y, 33.07, 0.01);
    // NaN leaves a gap instead of a false value. The second series falls in the course of the
    // capture.
    EXPECT_TRUE(std::isnan(Points(1)[10].y) && Points(1)[30].y < Points(1)[11].y);
    // A verdict is for live readings; the one from before mustn't stand beside a capture.
    EXPECT_EQ(See().text(SeverityText), L"");
    See().shot("gascapture");
    See().click(TriggerButton);
    EXPECT_EQ(transmitter->Number("w42801_TriggerStatusCode"), 1);
    See().click(HistoryButton);
    AdvanceClock(5000);
    EXPECT_TRUE(Points(0).size() < 60 && Points(0).at(0).x == 0) << "it begins anew";  // waiting would scroll it
    EXPECT_TRUE(Judges(L"SINGLE"));
}

TEST_F(Gas, TakesNoOtherTriggerForItsOwn) {
    constexpr const char* kIndex = "w42800_TriggerIndex";
    ASSERT_NO_FATAL_FAILURE(Start(DeviceType::Kavikc, 50, ModbusRtu, {{kIndex, 2}}));
    ASSERT_NO_FATAL_FAILURE(OpenView());
    See().click(HistoryButton);
    EXPECT_NEAR(Points(0).at(0).y, 33.07, 0.01);
    // Changed again after the view had chosen its own slot, as another master might do.
    transmitter->Set(kIndex, 2);
    See().click(TriggerButton);
    // The view must choose its slot again before it triggers, not rely on its earlier choice.
    EXPECT_EQ(transmitter->Number(kIndex), 0);

    const Misbehaviour refused{.kind = Misbehaviour::Code, .code = 3, .writes = true, .address = 42800};
    // Two ways to lose the slot: in the first round choosing it is refused, in the second, without
    // a fault, the slot holds another storage type.
    for (const Misbehaviour& fault : {refused, Misbehaviour{}}) {
        if (!fault.kind) transmitter->Set("w42832_TriggerStorageTypeValue", 1);  // of the slot asked for last
        transmitter->Misbehave(fault);
        transmitter->ForgetRequests();
        for (const int button : {HistoryButton, HistoryButton, TriggerButton}) See().click(button);
        EXPECT_EQ(TakeMessages().size(), 2u);
        // Points of a slot that isn't the view's own must not be shown, nor any be left from the
        // capture before.
        EXPECT_TRUE(Points(0).empty());
        // Counts the writes to the trigger's status register: none may go out in either round.
        EXPECT_EQ(std::ranges::count(transmitter->writes(), 42801, &ReceivedRequest::first), 0);
    }
}
}  // namespace
