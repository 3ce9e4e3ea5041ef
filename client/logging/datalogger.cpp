/*
 * Logs chosen variables to a file, started and stopped by hand or by the clock. StartLogging opens
 * the file, gives it to a writer and sets a run going on it; StopLogging ends the run, but the
 * writer may need longer, so m_writer can outlive m_run. A non-null m_run means that logging is
 * on, and the controls follow it. The clock timer and WM_LOG_STATUS both lead to ShowProgress,
 * which also parts with a writer that has finished.
 */
#include "client/logging/datalogger.h"
#include "client/device/access/transmitterguard.h"
#include "client/logging/dataloggerdialog.h"
#include "client/logging/texts.h"
#include "client/shell/app/app.h"
#include "client/shell/app/commands.h"
#include "client/shell/app/mainframe.h"
#include "client/shell/screen/modelessmessage.h"
#include "client/shell/screen/screens.h"
#include "platform/ui/ending.h"
#include "shared/qortools/messagebox.h"
#include "shared/qortools/numbers.h"
#include <algorithm>
#include <cwchar>

using namespace DataLoggerDialog;

namespace {
constexpr UINT kClockTimer = 684;

CString Thousandths(double number) { return QorUtility::GetLocaleFormatedString(Format(L"%.3f", number), 3); }
const OfferScreen<DataLogger> kOffer("DataLogger");
}  // namespace

// m_values is made from the view's group and m_database, so both must be constructed before it.
DataLogger::DataLogger()
    : WinFormView(kDialog, IDS_LOGGER, IDS_LOGGER_TITLE, false, std::make_unique<QorGroup>(GroupKind{L"DATALOGGER"})),
      m_statusGroup(GroupKind{L"DATALOGGER_STATUS"}),
      m_database(App().dataLogger, App().GetLanguage(), App().GetDeviceTypeCode(), App().GetSoftwareRevision()),
      m_values(ProtocolGroup::Create(*GetGroup(), m_database)),
      m_start(*this, StartDate, StartTime, StartEnable),
      m_stop(*this, StopDate, StopTime, StopEnable) {}

bool DataLogger::OnMessage(MSG& m) {
    if (m.message == WM_DESTROY) OnDestroy();  // and then the base's
    return On(m, this)
               .Clicked(Add, &DataLogger::OnAdd)
               .Notified({ProcessVarsList, DiagnosticsList, OutputVarsList, FavoritesList, AllVarsList}, LBN_DBLCLK,
                         &DataLogger::OnAdd)
               .Notified(Tabs, TCN_SELCHANGE, &DataLogger::UpdateControlStates)
               .Clicked(Remove, &DataLogger::OnRemove)
               .Clicked(ClearAll, &DataLogger::OnClearAll)
               .Clicked(Favorites, &DataLogger::OnFavorites)
               .Clicked(Start, &DataLogger::OnStart)
               .Clicked(Stop, &DataLogger::StopLogging)
               .Clicked(AddNote, &DataLogger::OnAddNote)
               .Clicked(StartEnable, &DataLogger::OnStartTimeEnable)
               .Clicked(StopEnable, &DataLogger::OnStopTimeEnable)
               .Clicked(SaveSettings, &DataLogger::OnSaveSettings)
               .Clicked(LoadSettings, &DataLogger::OnLoadSettings)
               .Clicked(SaveConfiguration, &DataLogger::OnSaveTransmitterConfiguration)
               .Clicked(CloseWindow, &DataLogger::OnCloseWindow)
               .Message(WM_LOG_STATUS, &DataLogger::ShowProgress)
               .Timer(kClockTimer, &DataLogger::OnClock) ||
           m_file.OnMessage(m) || WinFormView::OnMessage(m);
}
// Makes Enter add the selected variable or the note, depending on where the focus is. True means
// the key is used up; elsewhere it goes its normal way.
bool DataLogger::PreTranslateMessage(MSG& m) {
    if (m.message != WM_KEYDOWN || m.wParam != VK_RETURN) return false;
    if (m.hwnd == CurrentList().GetSafeHwnd()) return OnAdd(), true;
    if (m.hwnd == GetDlgItem(NoteText)->GetSafeHwnd()) return OnAddNote(), true;
    return false;
}

void DataLogger::OnInitialUpdate() {
    const CWaitCursor wait;
    FillLists();
    ReadProfile();
    GetDlgItem(InProgress)->SetFont({.points = 13});
    for (ScheduledMoment* moment : {&m_start, &m_stop}) moment->Set({GetLocalTime(), false});
    UpdateControlStates();
    // Called once by hand, so that date and time show at once and m_lastClock is set before the
    // first tick a second later.
    OnClock();
    SetTimer(kClockTimer, 1000);
    // Start gives 0 on success. Without the status group the view still opens, only m_status isn't
    // set up.
    if (!m_statusGroup.Start({}, false)) m_status.SetUp(m_database);
    WinFormView::OnInitialUpdate();
}
// Runs while the child controls still exist, since both steps use them.
void DataLogger::OnDestroy() {
    SaveProfile();
    StopLogging();
}
// A scheduled start counts as awaited if it is armed, still ahead of the last tick and no run is
// on: armed for 14:00 and closed at 13:59, the user is asked. In other cases, and when the whole
// program ends, ConfirmEndOfLogging decides.
bool DataLogger::MayClose() {
    const bool isAwaited = !m_run && m_start.IsArmed() && m_start.GetTime() > m_lastClock;
    if (!isAwaited || IsProgramEnding()) return ConfirmEndOfLogging();
    return QorUtility::QorMessageBox(GetSafeHwnd(), IDS_CLOSING_CANCELS_START, {}, MB_YESNO) == IDYES;
}
void DataLogger::OnCloseWindow() { PostMessage(GetParentFrame()->GetSafeHwnd(), WM_CLOSE); }
/// Posted: over HART that command closes this view.
void DataLogger::OnSaveTransmitterConfiguration() { PostMessage(App().mainFrame, WM_COMMAND, ID_LOAD_CONFIGURATION); }

// To be called after each change of m_run, of the rows or of the tab; the tab decides the caption
// of the favorites button.
void DataLogger::UpdateControlStates() {
    const bool isLogging = m_run != nullptr, hasRows = Log().GetItemCount() > 0;
    EnableItems({Remove, Start}, hasRows && !isLogging);
    EnableItems({ClearAll}, hasRows);
    EnableItems({Stop, AddNote}, isLogging);
    EnableItems({Add, LoadSettings, OnDataChange, OnInterval, UpdateRate, UpdateUnits, LogStatus}, !isLogging);
    m_file.Enable(!isLogging);
    ShowItems({InProgress, Animation}, isLogging);
    const bool showsFavorites = CurrentList().GetDlgCtrlID() == FavoritesList;
    SetDlgItemText(Favorites, LoadString(showsFavorites ? IDS_REMOVE_FROM_FAVORITES : IDS_ADD_TO_FAVORITES));
}

// ---- The run

LogRun::Plan DataLogger::GetPlan() const {
    // Milliseconds for each entry of the unit list, in its order: milliseconds, seconds, minutes,
    // hours. The limit is ten years of 365 days.
    constexpr std::int64_t kMsOfUnit[] = {1, 1000, 60'000, 3'600'000}, kLongestMs = 10LL * 365 * 24 * 3'600'000;
    // GetCurSel gives -1 without a selection, which would fall outside the table; such a case
    // counts as milliseconds.
    const std::int64_t unit = kMsOfUnit[std::max(Item<CComboBox>(UpdateUnits)->GetCurSel(), 0)];
    const std::int64_t count = std::wcstoll(GetDlgItemText(UpdateRate).c_str(), nullptr, 10);
    // The count is limited before it is multiplied, so the product can't overflow. With hours the
    // most is 87,600; a count of 5 in minutes gives 300,000 ms, and a negative one gives 0.
    return {.isTimed = Item<CButton>(OnInterval)->GetCheck() != 0,
            .period = std::chrono::milliseconds(std::clamp<std::int64_t>(count, 0, kLongestMs / unit) * unit),
            .logsStatus = Item<CButton>(LogStatus)->GetCheck() != 0};
}
// Only checks the text; the number is dropped, as GetPlan reads the field itself.
void DataLogger::DoDataExchange(CDataExchange& dx) {
    UINT rate = 0;
    if (dx.m_bSaveAndValidate) DDX_Text(dx, UpdateRate, rate);  // half an hour must not become none
}
void DataLogger::OnStart() {
    if (!UpdateData(true)) return;
    const FileChoice::Answer answer = m_file.AskAboutFile();
    if (answer != FileChoice::Answer::Cancel) StartLogging(answer != FileChoice::Answer::Overwrite);
}
// Both OnStart and the clock come here. Writer and run must both be going before isLogging is set;
// a failure on the way leaves m_run empty.
void DataLogger::StartLogging(bool append) {
    if (m_run || !Log().GetItemCount()) return;  // the clock may have been first
    // A writer from the last run may still be busy. Only the same path is refused; a log to
    // another file may begin.
    if (m_writer && !m_writer->Wait(0) && m_writer->GetPath() == m_file.GetPath())
        return Complain(FillText(LoadString(IDS_LOG_STILL_WRITTEN), {m_writer->GetPath()}));
    std::unique_ptr<CLogFile> file = m_file.Open(append ? FileChoice::Mode::Append : FileChoice::Mode::Overwrite);
    if (!file) return;
    m_mayOverwrite.clear();  // the answer wasn't about these records
    for (const int counter : {RecordCount, ElapsedTime, FileSize}) SetDlgItemText(counter, L"0");
    // Otherwise ShowProgress would show the old run's last record as the new one's until the first
    // record arrives.
    m_latest.reset();

    m_writer = LogWriter::Start(std::move(file), m_file.GetPath());
    if (!m_writer) return Complain(LoadString(IDS_LOG_NOT_STARTED));
    m_run = std::make_unique<LogRun>(GetPlan(), m_writer, *m_values, m_status, GetSafeHwnd());
    if (!m_run->Start()) {
        // The run goes first, as it was given the writer that is ended next.
        m_run.reset();
        LogWriter::End(m_writer);
        return Complain(LoadString(IDS_LOG_NOT_STARTED));
    }
    App().isLogging = true;
    UpdateControlStates();
}
// Does nothing without a run, so the clock and OnDestroy may call it at any time. The run ends
// before its writer, so that its last records can still be handed over.
void DataLogger::StopLogging() {
    constexpr DWORD kUnnoticedMs = 300;
    if (!m_run) return;
    // Most stops should pass without a message. Only if 300 ms aren't enough does one appear, for
    // as long as the second call waits.
    if (!m_run->Stop(kUnnoticedMs)) {
        const CWinModelessMessage message(LoadString(IDS_LOG_STOPPING), &App().GetMainFrame());
        m_run->Stop();
    }
    // Has to happen while m_run exists, since the last record is taken from it.
    ShowProgress();
    m_run.reset();
    LogWriter::End(m_writer);
    m_writer->Wait(kUnnoticedMs);
    App().isLogging = false;
    UpdateControlStates();
    // With the run gone, this call can let go of the writer if it finished within the wait. If
    // not, a later tick does it.
    ShowProgress();
}
void DataLogger::OnAddNote() {
    if (!m_run) return;
    m_run->AddNote(GetDlgItemText(NoteText));
    SetDlgItemText(NoteText, L"");
}
// Brings trouble, counters and rows up to date. It may be called with or without a run: without
// one the progress is empty and the rows keep their last values.
void DataLogger::ShowProgress() {
    const LogRun::Progress progress = m_run ? m_run->TakeProgress() : LogRun::Progress();
    CString trouble;
    if (const double seconds = progress.slowness.count(); seconds > 0)
        trouble =
            FillText(LoadString(IDS_LINE_IS_SLOW), {QorUtility::GetLocaleFormatedString(Format(L"%.1f", seconds), 1)});
    // Replaces the message about a slow line if both apply.
    if (m_writer && m_writer->IsHeldUp()) trouble = FillText(LoadString(IDS_LOG_WAITS), {m_writer->GetPath()});
    // The clock calls this each second, so the control is touched only when its text changes.
    if (trouble != GetDlgItemText(Trouble)) {
        SetDlgItemText(Trouble, trouble);
        ShowItems({Trouble}, !trouble.empty());
    }
    if (m_writer) SetDlgItemText(FileSize, Thousandths(double(m_writer->GetBytesWritten()) / 1000));
    // Progress may come without a new record; the last one is kept for showing again.
    if (progress.record) m_latest = progress.record;
    if (m_run && m_latest) {
        const bool isSilent = CurrentGuard()->IsSilent();  // the next record may be long in coming
        SetDlgItemText(RecordCount, Format(L"%d", m_latest->number));
        SetDlgItemText(ElapsedTime, Thousandths(m_latest->stamp.elapsed));
        // Values and rows are matched by position alone. Add and Remove are disabled during a run,
        // which keeps the two in step.
        for (int row = 0; const LogVeriableData& v : m_latest->values) {
            Log().SetItemText(row, UnitsColumn, v.units);
            // While the device is silent the last value gives way to kNoValue; average, minimum
            // and maximum stay, as they describe the past.
            const CString last = isSilent ? L"" : v.lastValue;
            for (int column = LastValueColumn; const CString& text : {last, v.average, v.minimum, v.maximum})
                Log().SetItemText(row, column++, text.empty() ? kNoValue : text);
            ++row;
        }
    }
    // m_writer is emptied before TellFailure runs, so a call arriving meanwhile finds no writer
    // and can't report the same failure twice.
    if (!m_run && m_writer && m_writer->Wait(0)) std::exchange(m_writer, {})->TellFailure();
}

// ---- By the clock

void DataLogger::OnClock() {
    // Moments are tested against the span since the previous tick, not for equality, so a late or
    // missed tick skips none.
    const CTime now = CTime::GetCurrentTime(), before = std::exchange(m_lastClock, now);
    SetDlgItemText(CurrentDate, GetDateFormat(DATE_SHORTDATE, now.GetAsSystemTime()));
    SetDlgItemText(CurrentTime, GetTimeFormat(now.GetAsSystemTime()));
    const bool stops = m_stop.IsCrossed(before, now);
    // If start 02:00 and stop 03:00 both fall between two ticks, nothing is started. With stop
    // 08:00 and start 09:00 both are carried out, the stop first.
    const bool isOver = stops && m_stop.GetTime() >= m_start.GetTime();  // the PC has slept through all of it
    const bool starts = m_start.IsCrossed(before, now) && !isOver;
    // Stopping and starting can show messages, during which the view may be destroyed. The handle
    // is therefore kept in a local and tested before members are used again.
    const HWND view = GetSafeHwnd();
    if (stops) StopLogging();
    // Overwrites only the file the user agreed to. If another one was chosen since, the paths
    // differ and the log is appended.
    if (starts && IsWindow(view)) StartLogging(m_mayOverwrite != m_file.GetPath());
    if (IsWindow(view)) ShowProgress();
}
void DataLogger::OnStartTimeEnable() {
    using enum FileChoice::Answer;
    const HWND view = GetSafeHwnd();
    m_mayOverwrite.clear();
    // The question is put only if the start has just been armed and the rate is valid. Otherwise
    // the answer is Cancel, which disarms it below.
    const FileChoice::Answer answer = m_start.IsArmed() && UpdateData(true) ? m_file.AskAboutFile() : Cancel;
    if (!IsWindow(view)) return;
    m_start.Arm(answer != Cancel);
    m_append = answer == Append;
    // The consent is kept as a path, for OnClock to compare. During a run it isn't kept, so the
    // scheduled start won't wipe what that run has written.
    if (answer == Overwrite && !m_run) m_mayOverwrite = m_file.GetPath();
}
