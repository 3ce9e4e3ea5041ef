// Runs the filler: fills, purges, cleans, and trains its overshoot compensation (AOC).
#include "client/views/monitoring/batch/filler.h"
#include "catalogue/variables.h"
#include "client/shell/page/pagerows.h"
#include "client/views/monitoring/batch/batchview.h"
#include "platform/ui/readout.h"

namespace {
using namespace BatchDialog;
using namespace FillerDialog;
// These texts serve only the view's constructor below. The advice texts come from batchview.h,
// which the batcher shares.
const ClientText IDS_RUN_FILLER(10088, L"Run Filler Dialog");
const ClientText IDS_RUN_FILLER_TITLE(10769, L"Run Filler -");

// Each Box is closed by its EndBox before the next Column or Below. Labels that no code addresses
// have -1 for an id, while controls that the group or the view must find have ids from BatchDialog
// or FillerDialog. InfoMessage starts hidden but keeps its room in the layout.
constexpr Line kLines[] = {
    Box(-1, L"Fill Setup"),
    Measured({-1, L"Current Total"}, Total, TotalUnit),
    Row({-1, L"Current Target"}, edit(Target), {TargetUnit}),
    Row({-1, L"AOC Coeff"}, edit(AocCoefficient)),
    Row({}, button(ResetTotal, L"Reset Fill Total")),
    EndBox(),
    Box(-1, L"Fill Control"),
    Row(button(BeginFilling, L"Begin Filling"), button(EndFilling, L"End Filling")),
    Row(button(PauseFilling, L"Pause Filling"), button(ResumeFilling, L"Resume Filling")),
    Row(button(BeginPurge, L"Begin Purge"), button(EndPurge, L"End Purge")),
    Row(button(BeginCleaning, L"Begin Cleaning"), button(EndCleaning, L"End Cleaning")),
    EndBox(),
    Box(-1, L"AOC Calibration"),
    Row(button(StartAocCal, L"Start AOC Cal"), button(SaveAocCal, L"Save AOC Cal")),
    Row(button(OverrideBlockedStart, L"Override Blocked Start"), button(ResetAocFlowRate, L"Reset AOC Flow Rate")),
    EndBox(),
    Column(),
    Box(-1, L"Fill Statistics"),
    Measured({-1, L"Fill Total Average"}, Average, AverageUnit),
    Row({-1, L"Fill Total Variance"}, Value(Variance)),
    Row({}, button(ResetStatistics, L"Reset Fill Statistics")),
    EndBox(),
    Box(-1, L"Fill Data"),
    Row({-1, L"Fill Time"}, Value(FillTime), {1025, L"s"}),
    Row({-1, L"Fill Count"}, Value(FillCount)),
    Row({}, button(ResetCount, L"Reset Fill Count")),
    EndBox(),
    Column(),
    Box(-1, L"Fill Status"),
    AlarmRow(MaxTimeExceeded, {-1, L"Max Fill Time Exceeded"}),
    ActivityRow(Filling, {-1, L"Filling In Progress"}),
    ActivityRow(Cleaning, {-1, L"Cleaning In Progress"}),
    ActivityRow(Purging, {-1, L"Purge In Progress"}),
    ActivityRow(PurgeDelay, {-1, L"Purge Delay Phase"}),
    ActivityRow(PrimaryValve, {-1, L"Primary Valve"}),
    ActivityRow(SecondaryValve, {-1, L"Secondary Valve"}),
    AlarmRow(StartNotOkay, {-1, L"Start Not Okay"}),
    AlarmRow(AocFlowTooHigh, {-1, L"AOC Flow Rate Too High"}),
    ActivityRow(AocCalibrationActive, {-1, L"AOC Calibration Active"}),
    EndBox(),
    Below(),
    Row({InfoMessage, L"", Hidden | KeepsRoom | Note}),
    Buttons(button(ApplyButton, L"Apply", Default)),
};
constexpr DialogTemplate kDialog{311, L"Run Filler", kLines};

using enum BatchView::Effect;
// Ties each button to the filler operation it runs and to the effect that decides when the button
// is offered. A new button needs a line here and a rule in UpdateControlStates, or it has no
// command or no enabling condition.
constexpr struct {
    int button;
    // A pointer to a virtual method, so the call reaches the override of the actual group, or the
    // default that returns kNotOffered.
    DWORD (IRunFiller::*operation)();
    // Entries that name no effect, such as the resets and the AOC commands, are Acts.
    BatchView::Effect effect = Acts;
} kCommands[] = {
    {BeginFilling, &IRunFiller::StartBatch, Starts},
    {PauseFilling, &IRunFiller::PauseBatch, Stops},
    {ResumeFilling, &IRunFiller::ResumeBatch, Starts},
    {EndFilling, &IRunFiller::StopBatch, Stops},
    {BeginPurge, &IRunFiller::StartClearCycle, Starts},
    {EndPurge, &IRunFiller::StopClearCycle, Stops},
    {ResetCount, &IRunFiller::ResetBatchCounter},
    {OverrideBlockedStart, &IRunFiller::OverrideBlockedStart, Starts},
    {BeginCleaning, &IRunFiller::StartCleaning, Starts},
    {EndCleaning, &IRunFiller::StopCleaning, Stops},
    {ResetStatistics, &IRunFiller::ResetBatchStatistics},
    {ResetTotal, &IRunFiller::ResetBatchTotal},
    {ResetAocFlowRate, &IRunFiller::ResetAocFlowRate},
    {StartAocCal, &IRunFiller::StartAocCalibration},
    {SaveAocCal, &IRunFiller::SaveAocCalibration},
};
}  // namespace

class RunFiller : public PageOf<RunFillerGroup, BatchView> {
public:
    // The lambdas keep a reference to their table entry and run long after this loop. That works
    // because kCommands has static storage; a local table would leave the references dangling.
    RunFiller() : PageOf(kDialog, IDS_RUN_FILLER, IDS_RUN_FILLER_TITLE) {
        for (const auto& c : kCommands) OnButton(c.button, c.effect, [this, &c] { return (m_filler.*c.operation)(); });
    }

private:
    DWORD UpdateControlStates() override;
    IRunFiller& m_filler = group();
};

// Runs all ten getters, in the order listed, before FirstFailure sees their results. On a failure
// it returns at once and leaves the buttons and the advice as they were.
DWORD RunFiller::UpdateControlStates() {
    // The flow rate reset applies to this AOC method alone, so the button stays disabled under the
    // others.
    constexpr int kMethodWithFlowRate = 0;
    // These starting values stand wherever a getter isn't offered, because the interface's
    // defaults write nothing. A state of Unknown then enables all buttons, an aocMethod of -1
    // can't match method 0, and zero stages never ask for a secondary valve.
    int state = BatchState::Unknown, source = Variable::None, aocMethod = -1, stages = 0;
    bool purges = false, hasSecondValve = false, isReady = false, purgesByHand = false, hasAoc = false, trains = false;
    if (const DWORD r = FirstFailure(
            {m_filler.GetBatchState(&state), m_filler.GetBatchFlowSource(&source), m_filler.IsBlowoutEnabled(&purges),
             m_filler.IsTwoStageValveAssigned(&hasSecondValve), m_filler.IsReadyToStart(&isReady),
             m_filler.IsClearCycleMode(&purgesByHand), m_filler.IsAocEnabled(&hasAoc), m_filler.IsAocTraining(&trains),
             m_filler.GetAocMethod(&aocMethod), m_filler.GetNumberOfStages(&stages)}))
        return r;
    // Either sign of a second valve is enough: the getter's answer, or a primary mA output whose
    // variable is the secondary valve. The |= keeps a true answer from the getter even when the
    // output is assigned to something else.
    hasSecondValve |= GetGroup()->ValueOf("wnc40012_PrimaryMAOVariableCode") == Variable::BatchSecondaryValve;
    // There is room for one piece of advice, and a missing flow source comes first. With a source
    // set, two stages and no second valve, the valve advice shows; with one stage the result is 0,
    // which shows none.
    ShowInfo(source == Variable::None         ? IDS_NO_FLOW_SOURCE
             : stages == 2 && !hasSecondValve ? IDS_NO_SECONDARY_VALVE
                                              : DWORD(0));

    const bool isIdle = state == BatchState::Idle, runs = state == BatchState::Running;
    // The range for EndFilling relies on the order of BatchState: Paused (2) to Purging (5) allow
    // it, while Idle (1) and Cleaning (6) don't. In state Running, PauseFilling and EndFilling are
    // enabled and both statistics and total resets are off; once paused, ResumeFilling replaces
    // PauseFilling and those two resets return. StartAocCal and SaveAocCal are never enabled
    // together in a known state, since one needs training off and the other needs it on.
    EnableButtons(state, {{BeginFilling, isIdle && isReady},
                          {PauseFilling, runs},
                          {ResumeFilling, state == BatchState::Paused},
                          {EndFilling, state >= BatchState::Paused && state <= BatchState::Purging},
                          {BeginPurge, isIdle && purgesByHand && purges && hasSecondValve},
                          {EndPurge, state == BatchState::Purging && purgesByHand},
                          {ResetCount, isIdle},
                          {OverrideBlockedStart, isIdle},
                          {BeginCleaning, isIdle},
                          {EndCleaning, state == BatchState::Cleaning},
                          {ResetStatistics, !runs},
                          {ResetTotal, !runs},
                          {ResetAocFlowRate, hasAoc && aocMethod == kMethodWithFlowRate},
                          {StartAocCal, hasAoc && !trains},
                          {SaveAocCal, hasAoc && trains}});
    return 0;
}

// Built during static initialization, so the page is on offer under this name without any other
// code here calling it.
static const OfferScreen<RunFiller> kOffer("RunFiller");
