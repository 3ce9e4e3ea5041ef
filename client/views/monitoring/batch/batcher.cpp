// Runs the batcher, and shows what its presets have delivered.
#include "catalogue/variables.h"
#include "client/shell/page/pagerows.h"
#include "client/shell/screen/act.h"
#include "client/shell/screen/unconfirmed.h"
#include "client/views/monitoring/batch/batchview.h"
#include "platform/ui/readout.h"

namespace {
using namespace BatchDialog;
using namespace BatcherDialog;
const ClientText IDS_INVENTORY(10075, L"Batcher Inventory Dialog");
const ClientText IDS_RUN_BATCHER(10076, L"Run Batcher Dialog");
const ClientText IDS_INVENTORY_TITLE(10763, L"Batcher Inventory - ");
const ClientText IDS_RUN_BATCHER_TITLE(10764, L"Run Batcher - ");

// The info line starts hidden and keeps its room, so the rows around it do not move when ShowInfo
// shows or hides it.
constexpr Line kRunLines[] = {
    Box(1001, L"Batch Setup"),
    Row({-1, L"Current Preset"}, codes(Preset, L"DBCurrentPresetNumberCode")),
    Measured({1003, L"Current Total"}, Total, TotalUnit),
    Row({1004, L"Current Target"}, edit(Target), {TargetUnit}),
    Row({}, check(InhibitBatch, L"Inhibit Batch")),
    Row({}, check(InhibitTotalizer, L"Inhibit Batch Totalizer")),
    Row({}, check(InhibitFlow, L"Inhibit Batch Flow")),
    EndBox(),
    Box(-1, L"Batch Control"),
    Row(button(StartButton, L"Start Batch"), button(StopButton, L"Stop Batch"), button(ResumeButton, L"Resume Batch")),
    Row(button(EndButton, L"End"), button(ResetButton, L"Reset Current Total")),
    EndBox(),
    Column(),
    Box(1006, L"Batch Status"),
    AlarmRow(Timeout, {-1, L"Batch Timeout"}),
    ActivityRow(Batching, {-1, L"Batching"}),
    ActivityRow(EndWarning, {1009, L"Batch End Warn"}),
    AlarmRow(Overrun, {1010, L"Batch Overrun"}),
    ActivityRow(Pump, {1011, L"Batch Pump"}),
    ActivityRow(PrimaryValve, {1012, L"Batch Primary Valve"}),
    ActivityRow(SecondaryValve, {-1, L"Batch Secondary Valve"}),
    ActivityRow(AocCalibrationActive, {1014, L"AOC Calibration Active"}),
    ActivityRow(BatchEnded, {1015, L"End Batch"}),
    ActivityRow(ReadyToStart, {1016, L"Ready To Start"}),
    AlarmRow(StartWithoutReset, {StartWithoutResetLabel, L"Batch Start without Reset alarms"}),
    AlarmRow(CannotStart, {CannotStartLabel, L"Batch Cannot Start"}),
    EndBox(),
    Below(),
    Row({InfoMessage, L"", Hidden | KeepsRoom | Note}),
    Buttons(button(ApplyButton, L"Apply", Default)),
};

// Takes the preset from 0, while the visible name counts from 1. Preset 0 gets label 2113, value
// 2114, unit 2115 and button 2131; preset 1 gets 2116, 2117, 2118 and 2132.
constexpr Line PresetRow(int preset, const wchar_t* name, const wchar_t* reset) {
    using namespace InventoryDialog;
    return Row({InventoryOf(preset) - 1, name}, Value(InventoryOf(preset)), {UnitOf(preset)},
               button(ResetButtonOf(preset), reset));
}
constexpr Line kInventoryLines[] = {
    PresetRow(0, L"Preset 1", L"Reset Inventory 1"), PresetRow(1, L"Preset 2", L"Reset Inventory 2"),
    PresetRow(2, L"Preset 3", L"Reset Inventory 3"), PresetRow(3, L"Preset 4", L"Reset Inventory 4"),
    PresetRow(4, L"Preset 5", L"Reset Inventory 5"), PresetRow(5, L"Preset 6", L"Reset Inventory 6"),
};
constexpr DialogTemplate kRun{300, L"Run Batcher", kRunLines}, kInventory{301, L"Batcher Inventory", kInventoryLines};
}  // namespace

// Supplies the commands and the rules for the buttons; BatchView runs the commands and decides
// when the rules are applied.
class BatcherRun : public PageOf<BatcherRunGroup, BatchView> {
public:
    BatcherRun() : PageOf(kRun, IDS_RUN_BATCHER, IDS_RUN_BATCHER_TITLE) {
        // The effect decides how BatchView treats a click. Stops and Ends go through even with
        // unapplied changes, the others do not, and Starts also keeps the stop button open until
        // the state shows the start.
        OnButton(ResetButton, Acts, [this] { return m_batcher.ResetBatchTotal(); });
        OnButton(StartButton, Starts, [this] { return m_batcher.StartBatch(); });
        OnButton(StopButton, Stops, [this] { return m_batcher.StopBatch(); });
        OnButton(ResumeButton, Starts, [this] { return m_batcher.ResumeBatch(); });
        OnButton(EndButton, Ends, [this] { return m_batcher.EndBatch(); });
        m_units.Follow(Target, Preset);
    }
    bool OnMessage(MSG& m) override {
        // Comes before the base class handles the arrival, so that the values are shown with the
        // new number of decimals.
        if (m.message == WM_DATA_ARRIVED) SetDisplayDecimals();
        return BatchView::OnMessage(m);
    }

private:
    void OnApply() override {
        // Kept in a local because the page may be destroyed during the calls below. After each of
        // them the handle is tested before a member is touched again.
        const HWND window = GetSafeHwnd();
        const Applied others = ApplyChanges({.except = {Target}});  // first: a preset brings its target
        if (!IsWindow(window)) return;
        // The target is written only after the other changes went through or there were none.
        // Written earlier, it would be replaced by the target of the new preset.
        if (others == Applied::Nothing || others == Applied::Written) Apply(others == Applied::Nothing);
        if (IsWindow(window)) Act(*this, [this] { return m_batcher.ConfirmSelectedPreset(); });
    }
    void SetDisplayDecimals();
    DWORD UpdateControlStates() override;

    // Bound before the constructor's body runs, so the commands set up there can use it.
    IBatcherRun& m_batcher = group();
};

// Gives total and target the number of decimals that the device tells. 0 to 9 are taken as told;
// anything else, such as -1 or 12, gives 5.
void BatcherRun::SetDisplayDecimals() {
    constexpr int kUsual = 5, kMost = 9;
    const int told = GetGroup()->ValueOf("w41254_DiscreteBatchNumberOfDecimalsForDisplay");
    const int decimals = told >= 0 && told <= kMost ? told : kUsual;
    for (const int control : {Total, Target})
        if (ClientSideItem* item = GetGroup()->FindItemByControl(control); item && item->GetPrecision() != decimals) {
            item->SetPrecision(decimals);
            item->SetChanged(true);
        }
}
DWORD BatcherRun::UpdateControlStates() {
    using namespace BatchState;
    // These defaults count: a group that does not offer a question leaves its variable as it is,
    // and FirstFailure does not treat that as a failure. An Unknown state then enables all the
    // buttons.
    int state = Unknown, source = Variable::None;
    bool hasEnded = false, resetsOnStart = false, hasOutputs = false;
    // All five questions are asked, in this order, before the first failure is picked. On a
    // failure the buttons and the info line stay as they were.
    if (const DWORD r = FirstFailure(
            {m_batcher.GetBatchState(&state), m_batcher.GetBatchFlowSource(&source), m_batcher.IsEndBatchSet(&hasEnded),
             m_batcher.IsResetOnStartEnabled(&resetsOnStart), m_batcher.AreStageOutputsAssigned(&hasOutputs)}))
        return r;
    // A missing flow source goes before missing outputs, as there is room for one message.
    ShowInfo(source == Variable::None ? IDS_NO_FLOW_SOURCE : hasOutputs ? DWORD(0) : IDS_NO_CONTROL_OUTPUTS);
    // Paused and not ended enables Resume and End, and also Reset unless the batch resets on
    // start. With reset on start, Start needs a paused batch that has ended, and Reset is left for
    // the case without a flow source.
    EnableButtons(
        state, {{ResetButton, resetsOnStart ? source == Variable::None : hasEnded || state == Idle || state == Paused},
                {StartButton, resetsOnStart ? state == Paused && hasEnded : state == Idle},
                {StopButton, state == Running},
                {ResumeButton, state == Paused && !hasEnded},
                {EndButton, state == Paused && !hasEnded}});
    return 0;
}

class BatcherInventory : public PageOf<BatcherInventoryGroup, WinFormView> {
public:
    BatcherInventory() : PageOf(kInventory, IDS_INVENTORY, IDS_INVENTORY_TITLE, true) {}
    bool OnMessage(MSG& m) override {
        // Each preset has its own button but all share one handler, which works out the preset
        // from the button's number.
        for (int preset = 0; preset < InventoryDialog::kPresets; ++preset)
            if (On(m, this).Clicked(InventoryDialog::ResetButtonOf(preset), &BatcherInventory::OnReset)) return true;
        return WinFormView::OnMessage(m);
    }

private:
    void OnReset(WPARAM button, LPARAM) {
        // The low word holds the control number. Button 2133 gives 2133 - 2131 + 1 = 3, counted
        // from 1 as the group expects; the line that reads anew goes back to counting from 0.
        const int preset = int(button & 0xFFFF) - InventoryDialog::ResetButtonOf(0) + 1;
        const DWORD result = Act(*this, [&] { return group().ResetPresetInventory(preset); });
        // Done whatever the result, so that the page shows what the device holds now.
        ReadAnew({InventoryDialog::InventoryOf(preset - 1)});
        // The result is reported here only if it was not already told as unconfirmed, which spares
        // the user a second message.
        if (!TellIfUnconfirmed(GetSafeHwnd(), result)) Report(result);
    }
};

// Built at program start, like the one below, to offer the page under its name.
static const OfferScreen<BatcherRun> kRunScreen("BatcherRun");
static const OfferScreen<BatcherInventory> kInventoryScreen("BatcherInventory");
