// Sets up the transmitter's own data capture, and reads what it has captured into a file.
#include "client/logging/devicedatalogger.h"
#include "catalogue/variables.h"
#include "client/logging/files/capturefile.h"
#include "client/logging/files/filechoice.h"
#include "client/logging/texts.h"
#include "client/shell/screen/leavingentry.h"
#include "client/shell/screen/progresswnd.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/telllater.h"
#include "client/shell/screen/unconfirmed.h"
#include "client/shell/screen/winformview.h"
#include "platform/ui/app.h"
#include "platform/ui/readout.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qoredit.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include <algorithm>
#include <array>

namespace {
using namespace CaptureDialog;
constexpr wchar_t kSection[] = L"DeviceDataLogger";
// Triggers below 3 can be looked at but not edited: with 2 selected the fields are locked, with 3
// they are open. kUnknown is what LiveValue gives when there is no good value, and lies outside
// the codes used here.
constexpr int kFirstTriggerOfUser = 3, kUnknown = -1;
constexpr Register kTrigger = "w42800_TriggerIndex", kStatus = "w42801_TriggerStatusCode";

constexpr Control codes(int id, const wchar_t* table) { return Ctl<QorCodeCombo>(id, table); }
// In each event the value fields share the place of the variable and limit fields and start out
// hidden. ShowEventFields shows the set that suits the kind of event.
constexpr Line kLines[] = {
    Box(-1, L"Trigger"),
    Row({-1, L"Trigger Number"}, codes(TriggerNumber, L"TriggerIndex")),
    Row({-1, L"Sample Every"}, Ctl<QorEdit>(SampleEvery), {-1, L"*10mSec"}),
    Row({-1, L"No. of Samples"}, Ctl<QorEdit>(SampleCount)),
    Row({-1, L"% After Trigger"}, Ctl<QorEdit>(PercentAfter)),
    Row(Ctl<QorButton>(OnlyOnce, L"Only Trigger Once")),
    EndBox(),
    Column(),
    Box(-1, L"Status"),
    Row(Ctl<QorActivityPic>(AwaitingLamp), {-1, L"Awaiting Trigger"}),
    Row(Ctl<QorActivityPic>(TakingDataLamp), {-1, L"Triggered - Taking Data"}),
    Row(Ctl<QorActivityPic>(CompleteLamp), {-1, L"Trigger Complete"}),
    Row(Ctl<QorOnOffPic>(NoMemoryLamp), {-1, L"Insufficient Memory"}),
    Column(),
    Row({-1, L"Total Memory"}, Value(TotalMemory)),
    Row({-1, L"Free Memory"}, Value(FreeMemory)),
    Row(Ctl<CButton>(ResetTrigger, L"Reset Trigger")),
    EndBox(),
    Below(),
    Box(-1, L"Events"),
    Row({-1, L"Event A"}, codes(KindA, L"TriggerEventCode"), {VariableLabelA, L"PV"},
        codes(VariableA, L"ProcessVariable"), {LimitLabelA, L"F"}, Ctl<QorEdit>(LimitA), {LimitUnitA}),
    Same({}, {}, {ValueLabelA, L"X", Hidden}, Ctl<QorEdit>(ValueA, L"", Hidden), {}, {UnitsLabelA, L"Units", Hidden}),
    Row({-1, L"Operator"}, codes(Operator, L"TriggerOperator")),
    Row({-1, L"Event B"}, codes(KindB, L"TriggerEventCode"), {VariableLabelB, L"PV"},
        codes(VariableB, L"ProcessVariable"), {LimitLabelB, L"F"}, Ctl<QorEdit>(LimitB), {LimitUnitB}),
    Same({}, {}, {ValueLabelB, L"X", Hidden}, Ctl<QorEdit>(ValueB, L"", Hidden), {}, {UnitsLabelB, L"Units", Hidden}),
    EndBox(),
    Below(),
    Row({-1, L"Select From"}),
    Row(Ctl<CListCtrl>(SourceList, L"", Lines | Multiple | Fill)),
    Row(Ctl<CButton>(Add, L">>")),
    Column(),
    Row({-1, L"Selected Items"}),
    Row(Ctl<CListCtrl>(SelectedList, L"", Lines | Multiple | Fill)),
    Row(Ctl<CButton>(Remove, L"<<"), Ctl<CButton>(ClearAll, L"Clear All")),
    Column(),
    Box(-1, L"File"),
    Use(kFileChoiceLines),
    EndBox(),
    Buttons({SlotNotice}, Ctl<CButton>(SaveToFile, L"Save to File"), Ctl<CButton>(ApplyButton, L"Apply"),
            Ctl<CButton>(CloseWindow, L"Close Window", Closing)),
};
constexpr DialogTemplate kDialog{342, L"Device Data Capture", kLines};

// The controls of one event, so that both events go through the same code. All members are int, so
// the compiler wouldn't notice two ids in the wrong order in the rows below.
constexpr struct Event {
    int kind, variable, variableLabel, limit, limitLabel, limitUnit, value, valueLabel, unitsLabel;
} kEvents[] = {{KindA, VariableA, VariableLabelA, LimitA, LimitLabelA, LimitUnitA, ValueA, ValueLabelA, UnitsLabelA},
               {KindB, VariableB, VariableLabelB, LimitB, LimitLabelB, LimitUnitB, ValueB, ValueLabelB, UnitsLabelB}};

// Above, Below, AlarmActive and Unnamed are 0 to 3, Calibrating is 9. ShowEventFields compares
// these numbers with the code selected in the box, so they can't be rearranged.
enum EventKind { Above, Below, AlarmActive, Unnamed, AfterSeconds = 8, Calibrating };  // of "TriggerEventCode"
// Compared with the code read from kStatus, so the order counts: NoMemory is 0 and TakingData is
// 4. CompleteAndAwaiting lights two lamps at once.
enum Status { NoMemory, Awaiting, Complete, CompleteAndAwaiting, TakingData };
bool IsComplete(int status) { return status == Complete || status == CompleteAndAwaiting; }

// What this screen noted about the latest capture of one trigger, so that its samples can be saved
// with the units they were taken in, even if the units are switched afterwards.
struct SeenCapture {
    std::int64_t start = -1;  // as CaptureFacts has it
    CaptureUnits units = {};
    bool isUnderWay = false, mixesUnits = false;
};

// The screen follows whichever trigger the transmitter is on, and m_trigger says whose set-up it
// shows. Slots are read or written by a SlotSeries on the helper thread; meanwhile m_series is set
// and the fields are locked. The refresh calls OnValuesShown, which notices that the series is
// over and lets EndSeries take its result. Apply therefore has two stages when the selection has
// changed: first the slots, then, from EndSeries, the edited fields.
class DeviceDataLogger : public PageOf<DeviceDataLoggerGroup, WinFormView> {
public:
    DeviceDataLogger() : PageOf(kDialog, IDS_LOGGER, IDS_LOGGER_TITLE, false) {}
    bool OnMessage(MSG& m) override {
        // The file choice is stored while its controls still exist. The message then goes on to
        // the handlers as usual.
        if (m.message == WM_DESTROY) WriteProfile(kSection, m_file.GetProfile());
        return On(m, this)
                   .Clicked(Add, &DeviceDataLogger::OnAdd)
                   .Clicked(Remove, &DeviceDataLogger::OnRemove)
                   .Clicked(ClearAll, &DeviceDataLogger::OnClearAll)
                   .Clicked(ApplyButton, &DeviceDataLogger::OnApply)
                   .Clicked(ResetTrigger, &DeviceDataLogger::OnResetTrigger)
                   .Clicked(SaveToFile, &DeviceDataLogger::OnSaveToFile)
                   .Clicked(CloseWindow, &DeviceDataLogger::OnCloseWindow)
                   .Selected(TriggerNumber, &DeviceDataLogger::OnTriggerNumber)
                   .Selected({KindA, VariableA, KindB, VariableB}, &DeviceDataLogger::UpdateControls)
                   .Changed({LimitA, LimitB}, &DeviceDataLogger::UpdateControls) ||
               m_file.OnMessage(m) || WinFormView::OnMessage(m);
    }
    // The lists aren't edit controls, so a changed selection has to be added here. Otherwise
    // OnApply would take it for nothing to do.
    bool IsHot() const override { return m_isSelectionChanged || WinFormView::IsHot(); }
    /// After Apply all is written, or the capture would go on with half of its variables.
    bool FinishWriting() override {
        // Waits for writing alone; a series that only reads can be left behind.
        if (!m_series || !m_series->wanted) return true;
        const HWND view = GetSafeHwnd();
        CProgressWnd progress;
        progress.GoModal(LoadString(IDS_WRITING_SLOTS));
        progress.SetRange(0, kStorageSlots);
        // The series ends through OnValuesShown, which has to be reached by the messages pumped in
        // this loop. Without the pumping m_series would stay set, and the loop would run until
        // Cancel.
        while (IsWindow(view) && m_series && !progress.IsCancelled()) {
            progress.SetPos(m_series->next);
            // Nobody signals this temporary event, so the wait ends with a message or after 100
            // ms, whichever comes first.
            CEvent().LockOrMessage(100, 0, ~0u);
            progress.PeekAndPump();
        }
        // False when the view has gone, or when the user cancelled while the series was still at
        // work.
        return IsWindow(view) && !m_series;
    }

private:
    CListCtrl& Source() const { return *Item<CListCtrl>(SourceList); }
    CListCtrl& Selected() const { return *Item<CListCtrl>(SelectedList); }

    void OnInitialUpdate() override {
        m_file.ReadProfile(kSection);
        for (CListCtrl* list : {&Source(), &Selected()}) list->InsertColumn(0, LoadString(IDS_TAB_PROCESS_VARS));
        WinFormView::OnInitialUpdate();
        // With HART the trigger isn't followed at this point and nothing is reported. The report
        // comes last, when the controls already show the right state.
        const DWORD result = group().IsHart() ? 0 : FollowTrigger(true);
        UpdateControls();
        Report(result);
    }
    void OnCloseWindow() { PostMessage(GetParentFrame()->GetSafeHwnd(), WM_CLOSE); }

    // ---- The trigger

    int LiveValue(Register r) const {
        // Looks at the value already held and doesn't ask the transmitter. Where it must be fresh,
        // ReadTrigger comes first.
        const ClientSideItem* item = group().FindItem(r);
        return item && item->HasGoodValue() ? QorGroup::ValueOf(item) : kUnknown;
    }
    DWORD ReadTrigger() { return group().ReadItemById(QorGroup::IdOf(kTrigger)); }
    void OnValuesShown() override {
        // EndSeries updates the controls itself, and may start Apply, so nothing else is done in
        // this round.
        if (m_series && m_series->IsOver()) return EndSeries();
        const int trigger = LiveValue(kTrigger);
        // Outdated also means that the slots of the right trigger couldn't be read, so a failed
        // reading is repeated with the next values. If the transmitter goes from trigger 3 to 4 by
        // another hand, the screen follows in the same way. Both are done with false, as the user
        // didn't ask for them and shouldn't get a message each time.
        const bool isOutdated = trigger != kUnknown && (trigger != m_trigger || !m_areSlotsRead);
        if (!m_series && isOutdated)
            FollowTrigger(false);
        else if (!m_series && LiveValue(kStatus) != m_status)
            NoteUnits();
        UpdateControls();
    }
    void UpdateControls() {
        const int status = LiveValue(kStatus);
        const bool isComplete = IsComplete(status);
        const auto show = [&](int lamp, bool on) {
            // An unknown status gives the lamp an empty text, so that it doesn't claim to be off.
            Item<QorOnOffPic>(lamp)->Display(status == kUnknown ? L"" : on ? L"1" : L"0");
        };
        show(NoMemoryLamp, status == NoMemory);
        show(AwaitingLamp, status == Awaiting || status == CompleteAndAwaiting);
        show(CompleteLamp, isComplete);
        show(TakingDataLamp, status == TakingData);
        // An unknown status doesn't lock the button, since OnSaveToFile reads the facts of the
        // capture for itself.
        EnableItems({SaveToFile}, !m_series && (isComplete || status == kUnknown));
        EnableItems({TriggerNumber}, !m_series && group().FindItemByControl(TriggerNumber));
        EnableItems({ResetTrigger, ApplyButton}, !m_series);

        for (const Event& event : kEvents) ShowEventFields(event);
        NameEntryOfEdits(*Item<QorCodeCombo>(TriggerNumber), m_trigger, IsEdited());
        // Goes by the number in the box, not by m_trigger.
        const bool isOfUser = Item<QorCodeCombo>(TriggerNumber)->GetSelectedCode() >= kFirstTriggerOfUser;
        for (const int id : {OnlyOnce, SampleEvery, SampleCount, PercentAfter, Operator, KindA, VariableA, LimitA,
                             ValueA, KindB, VariableB, LimitB, ValueB})
            Allow(id, isOfUser);
        // Each locks the other: once LimitA is edited VariableA can't be changed, and the other
        // way round, until the edit is written or undone.
        for (const Event& e : kEvents) {  // a limit isn't written together with another variable
            Allow(e.variable, isOfUser && !Item<QorControl>(e.limit)->IsHot());
            Allow(e.limit, isOfUser && !Item<QorControl>(e.variable)->IsHot());
        }
        EnableItems({Add, Remove, ClearAll}, !m_series && isOfUser && m_areSlotsRead);  // Apply would empty the others
    }
    /// While the helper thread is at the slots, a field is locked and keeps its edit.
    void Allow(int field, bool allowed) {
        CWnd* control = GetDlgItem(field);
        m_series ? control->EnableWindow(false) : QorControl::EnableWindow(allowed, control);
    }
    void ShowEventFields(const Event& e) {
        const int kind = Item<QorCodeCombo>(e.kind)->GetSelectedCode();
        if (kind < Above || kind == Unnamed || kind > Calibrating) return;  // nothing is known of it
        // Both calls get false for the kinds 4 to 7 and for Calibrating, which hides both sets.
        // Kind 8, AfterSeconds, shows the value fields and hides the variable and the limit.
        ShowItems({e.variable, e.variableLabel, e.limit, e.limitLabel, e.limitUnit}, kind == Above || kind == Below);
        ShowItems({e.value, e.valueLabel, e.unitsLabel}, kind == AlarmActive || kind == AfterSeconds);
    }
    // TriggerNumber is left out, because picking another trigger isn't an edit that could be lost.
    bool IsEdited() const { return m_isSelectionChanged || m_helper.IsAnyControlHot(std::array{int(TriggerNumber)}); }
    void OnTriggerNumber() {
        if (!MayLeaveEntry(*Item<QorCodeCombo>(TriggerNumber), IsEdited())) return;
        const DWORD result = group().SelectTriggerIndex(Item<QorCodeCombo>(TriggerNumber)->GetSelectedCode());
        m_helper.RestoreEditedControls();  // the box too: it shows the number that is read back
        // The set-up is read again even if the selection failed, so that the screen shows the
        // trigger the transmitter is really on. In that case the series gets false, because the
        // first error is already reported below.
        const DWORD setUp = FollowTrigger(!result);
        UpdateControls();
        Report(result ? result : setUp);
    }
    bool Agrees(DWORD question) { return QorUtility::QorMessageBox(GetSafeHwnd(), question, {}, MB_YESNO) == IDYES; }
    void OnResetTrigger() {
        const int status = LiveValue(kStatus);
        // An unknown status counts as having samples, so the user is asked once too often rather
        // than losing them unasked.
        const bool hasSamples = status != Awaiting && status != NoMemory;
        if (IsApplied() && (!hasSamples || Agrees(IDS_SAMPLES_DELETED)))
            Report(ActAndTell(*this, ResetTrigger, false, [this] { return group().StartTrigger(); }));
    }
    void OnApply() {
        // Kept from before the question, because a refresh can move m_trigger while the box is
        // open.
        const int meant = m_trigger;
        if (!IsHot() || !Agrees(IDS_TRIGGER_DATA_DELETED)) return;
        // A series may have begun during the question. The trigger is read anew, as the last value
        // shown may be old, and what was meant for trigger 3 must not be written to trigger 4.
        if (const DWORD result = m_series ? QOR_E_ALREADY_BUSY : ReadTrigger()) return Report(result);
        if (LiveValue(kTrigger) != meant) {
            OnValuesShown();
            return Complain(LoadString(IDS_OTHER_TRIGGER));
        }
        // With the same variables as before there is no need to write the slots, and the edited
        // fields go out at once.
        if (!m_isSelectionChanged) return void(Apply(false));
        std::vector<int> lastRowFirst;
        // The codes are collected from the bottom row up: rows with 5, 9 and 12 give 12, 9, 5.
        for (int row = Selected().GetItemCount(); row--;) lastRowFirst.push_back(int(Selected().GetItemData(row)));
        // The braces make an optional that holds the list, even when the list is empty, so this is
        // a request to write. FollowTrigger passes an empty optional, which means reading.
        Begin({std::move(lastRowFirst)}, true);
        UpdateControls();
    }

    // ---- Its variables; a row's data is the code

    /// Shows the set-up of the trigger that the transmitter is on, whoever has chosen it, and has its variables read.
    DWORD FollowTrigger(bool isUsers) {
        // Cleared before anything can fail, so that OnValuesShown tries again after an error. The
        // old variables go at once too, or they would stand under the new trigger. ShowSetUp has
        // to come before Begin, which takes the trigger number from m_trigger.
        m_areSlotsRead = false;
        ShowStorageSlots({});
        const DWORD result = ShowSetUp();
        if (!result) Begin({}, isUsers);
        return result;
    }
    /// The helper thread reads the slots, or writes them. `isUsers`: he is told of a failure.
    void Begin(std::optional<std::vector<int>> wanted, bool isUsers) {
        // The work below holds a second shared_ptr, so the series stays alive for the helper
        // thread even if this screen lets go of it. The callback tells the series whether reading
        // is still allowed.
        m_series = std::make_shared<SlotSeries>(m_trigger, std::move(wanted));
        m_isUsers = isUsers;
        group().SetLongWork([series = m_series, &group = group()] {
            return series->Run(group, [&] { return !group.IsReadSuspended(); });
        });
        SetDlgItemText(SlotNotice, LoadString(m_series->wanted ? IDS_WRITING_SLOTS : IDS_READING_SLOTS));
        PostRefreshRequest();
    }
    void EndSeries() {
        // m_series is emptied first, so that UpdateControls below opens the fields again.
        const auto series = std::exchange(m_series, nullptr);
        group().SetLongWork({});
        SetDlgItemText(SlotNotice, L"");
        DWORD result = series->result;
        if (!series->wanted) {
            m_areSlotsRead = !result;
            ShowStorageSlots(series->found);
            // Has to wait for the list above, because NoteUnits takes the variables from its rows.
            if (!result) NoteUnits();
        } else if (!result) {
            // The trigger may have been switched while the slots were written. Then the edits must
            // not follow, and the result becomes an error although each single write may have
            // succeeded.
            result = ReadTrigger();
            if (!result && LiveValue(kTrigger) != m_trigger) result = QOR_E_UNIT_CHANGED;
            // After an error the selection still counts as changed, so the user can press Apply
            // again.
            m_isSelectionChanged = result != 0;
        }
        UpdateControls();
        if (result && m_isUsers) return ReportLater(*this, result);
        // The edited fields are written only after the slots have succeeded.
        if (!result && series->wanted) Apply(false);
    }
    DWORD ShowSetUp() {
        const ProcessingToken token = TakeToken(this);
        if (const DWORD result = ReadTrigger()) return result;
        // exchange stores the new number and compares the old one in a single step. From 3 to 4
        // the edits are dropped; if it is still 3, they stay.
        if (const int now = LiveValue(kTrigger); std::exchange(m_trigger, now) != now)
            m_helper.RestoreEditedControls();  // they were meant for the other one
        // The values are shown even if this reading failed in part; the error still goes to the
        // caller.
        const DWORD result = group().ReadActiveItems();
        ShowValues(group(), false);
        return result;
    }
    void ShowStorageSlots(const std::vector<StorageSlot>& slots) {
        m_isSelectionChanged = false;
        Selected().DeleteAllItems();
        for (const StorageSlot& s : slots) Selected().InsertItem(s.slot, GetVariableName(s.variable), s.variable);
        OfferVariables();
    }
    // The choices of VariableA serve as the full list, less None and what is selected already. The
    // comparison is by code, not by text, so the selected list has to be filled before this is
    // called.
    void OfferVariables() {
        Source().DeleteAllItems();
        const QorCodeCombo& all = *Item<QorCodeCombo>(VariableA);
        for (int i = 0; i < all.GetCount(); ++i)
            if (const int code = int(all.GetCode(i)); code != Variable::None && !Holds(Selected(), code))
                Source().InsertItem(i, all.GetText(i), code);
    }
    // The base class goes first, because the source list is rebuilt from the entries of a box on
    // this screen.
    void FollowOptions() override {
        WinFormView::FollowOptions();
        OfferVariables();
    }
    static bool Holds(const CListCtrl& list, LPARAM variable) {
        for (int row = 0; row < list.GetItemCount(); ++row)
            if (list.GetItemData(row) == variable) return true;
        return false;
    }
    // If the target already has the variable, the row is just deleted, so no list gets it twice.
    // Each move marks the selection as changed, even if a later one puts it back.
    void Move(CListCtrl& from, int row, CListCtrl& to, int place) {
        if (!Holds(to, from.GetItemData(row))) to.InsertItem(place, from.GetItemText(row, 0), from.GetItemData(row));
        from.DeleteItem(row);
        m_isSelectionChanged = true;
    }
    void OnAdd() {
        const std::vector<int> rows = Source().GetSelItems();
        // Goes from the last row to the first, so that the rows still to come keep their numbers.
        // When the slots run out the lower rows win: with rows 2, 5 and 7 selected and one slot
        // free, only 7 is moved.
        for (std::size_t i = rows.size(); i-- && Selected().GetItemCount() < kStorageSlots;)
            Move(Source(), rows[i], Selected(), int(i));
    }
    void OnRemove() {
        const std::vector<int> rows = Selected().GetSelItems();
        for (std::size_t i = rows.size(); i--;) Move(Selected(), rows[i], Source(), 0);
        // The rows came back at the top, so the whole list is sorted by name and built anew. Each
        // code travels with its name, because the code is what counts later.
        std::vector<std::pair<CString, LPARAM>> sorted;
        for (int row = 0; row < Source().GetItemCount(); ++row)
            sorted.emplace_back(Source().GetItemText(row, 0), Source().GetItemData(row));
        std::ranges::sort(sorted);
        Source().DeleteAllItems();
        for (const auto& [name, code] : sorted) Source().InsertItem(Source().GetItemCount(), name, code);
    }
    // From the bottom up, as each move deletes a row and would shift those below it.
    void OnClearAll() {
        for (int row = Selected().GetItemCount(); row--;) Move(Selected(), row, Source(), row);
    }

    // ---- Its samples

    /// The samples have the units of when the transmitter took them. What was captured before this screen opened counts
    /// as captured then.
    void NoteUnits() {
        const int status = LiveValue(kStatus);
        const bool isTaking = status == TakingData;
        CaptureFacts now;
        // With any other status there are no samples whose units could be noted, and just the
        // status is remembered.
        if (isTaking || IsComplete(status)) {
            if (ReadCaptureFacts(group(), now)) return;  // the next values bring another try
            std::vector<int> variables;
            for (int row = 0; row < Selected().GetItemCount(); ++row)
                variables.push_back(int(Selected().GetItemData(row)));
            const CaptureUnits units = ReadUnits(group(), variables);
            SeenCapture& seen = m_seen[now.trigger];
            // Samples are the same if they were being taken at the last look and have now ended,
            // or are still being taken with the same start. If the start went from 100 to 200
            // while taking, it is a new capture and its units replace the old ones. A finished
            // capture with a known start keeps the units noted first.
            if (seen.isUnderWay && (!isTaking || seen.start == now.start))  // the same samples still
                seen.mixesUnits |= std::ranges::any_of(units, [&](const auto& unit) {
                    // A variable mixes units if it had another one at the first look, say bar then
                    // and psi now. Variables missing from the first look are passed over.
                    const auto first = seen.units.find(unit.first);
                    return first != seen.units.end() && first->second != unit.second;
                });
            else if (isTaking || seen.start != now.start)
                seen = {.units = units};
            seen.isUnderWay = isTaking;
            seen.start = now.start;
        }
        // Reached only when the facts could be read. After the early return above m_status keeps
        // its old value, and a status that differs from it makes OnValuesShown call again.
        m_status = status;
    }
    void OnSaveToFile() {
        const FileChoice::Answer answer = m_file.AskAboutFile();
        if (answer == FileChoice::Answer::Cancel) return;
        Capture capture;
        if (const DWORD result = ReadSetUp(capture))  // before an older file is lost
            return result == QOR_S_READ_SUSPENDED ? void() : Report(result);
        SeenCapture seen = m_seen[capture.trigger];
        // Another start means that the noted units belong to an earlier capture, so the ones just
        // read are kept.
        if (seen.start != capture.start) seen = {};
        // The noted units take precedence over the present ones: a pressure taken in bar is saved
        // as bar even if the transmitter now shows psi.
        for (const auto& [variable, unit] : seen.units) capture.units[variable] = unit;
        const CString path = m_file.GetPath();
        const bool appends = answer == FileChoice::Answer::Append;
        const std::unique_ptr<CLogFile> file =
            m_file.Open(appends ? FileChoice::Mode::Append : FileChoice::Mode::Draft);
        if (!file) return;

        const HWND view = GetSafeHwnd();
        CProgressWnd progress;
        progress.GoModal(LoadString(IDS_READING_SAMPLES));
        progress.SetRange(0, capture.sampleCount);
        // The result is the number of samples written whole. The callback stops the work with
        // false after Cancel or when the view has gone, so a smaller number than sampleCount means
        // an incomplete capture.
        const int whole = WriteCapture(group(), capture, *file, [&](int sample) {
            progress.SetPos(sample);
            progress.PeekAndPump();
            return IsWindow(view) && !progress.IsCancelled();
        });
        progress.DestroyWindow();
        const bool isComplete = whole == capture.sampleCount;
        // An appended file is closed with whatever it got. A new one is still a draft, and Finish
        // learns whether it is complete, so that a part of a capture doesn't pass for the whole.
        if (!(appends ? file->Close() : file->Finish(isComplete)))
            return Complain(FillText(LoadString(IDS_FILE_NOT_WRITTEN), {path}));
        if (!isComplete) {
            const CString counts[] = {Format(L"%d", whole), Format(L"%d", capture.sampleCount)},
                          draft = appends ? L"" : file->GetDraftPath();
            // Names the draft and the file it was meant for. After appending there is no draft,
            // and this text stays empty.
            const CString where = draft.empty() ? L"" : L"\n" + FillText(LoadString(IDS_SAMPLES_ASIDE), {draft, path});
            return Complain(FillText(LoadString(IDS_SAMPLES_MISSING), {counts[0], counts[1]}) + where);
        }
        // Read a second time, because the transmitter may have started a new capture while the
        // samples were being read. If the facts differ, the file may hold samples of both, and the
        // user is told.
        CaptureFacts afterwards;
        if (const DWORD result = ReadCaptureFacts(group(), afterwards)) return Report(result);
        if (afterwards != capture)
            Complain(LoadString(IDS_CAPTURE_CHANGED));
        else if (seen.mixesUnits)
            Complain(LoadString(IDS_CAPTURE_MIXES_UNITS));
    }
    DWORD ReadSetUp(Capture& capture) {
        const HWND view = GetSafeHwnd();
        CProgressWnd progress;
        progress.GoModal(LoadString(IDS_READING_SLOTS));
        progress.SetRange(0, kStorageSlots);
        // As in OnSaveToFile, the callback ends the reading with false after Cancel or when the
        // view has gone.
        return ReadCapture(group(), capture, [&](int slot) {
            progress.SetPos(slot);
            progress.PeekAndPump();
            return IsWindow(view) && !progress.IsCancelled();
        });
    }

    FileChoice m_file{*this, FileChoice::OpenDialog};
    int m_trigger = kUnknown;  // the one that the lists and the edits belong to
    // m_areSlotsRead is false from the start of FollowTrigger until a series has read the slots
    // without error. Until then the selected list is empty for want of knowledge, and Add, Remove
    // and Clear All stay locked.
    bool m_areSlotsRead = false, m_isSelectionChanged = false;
    std::shared_ptr<SlotSeries> m_series;  // that the helper thread is at
    // Belongs to the current series: whether EndSeries reports its failure or leaves it to the
    // next try.
    bool m_isUsers = false;
    int m_status = kUnknown;            // when the units were last noted
    // Lives as long as the screen. A trigger not seen yet gets an entry with start -1 when it is
    // looked up.
    std::map<int, SeenCapture> m_seen;  // by trigger
};

const OfferScreen<DeviceDataLogger> kOffer("DeviceDataLogger");
}  // namespace
