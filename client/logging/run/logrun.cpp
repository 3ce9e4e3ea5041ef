#include "client/logging/run/logrun.h"
#include "client/logging/variables/names.h"
#include "platform/base/time.h"
#include "shared/qortools/numbers.h"
#include "shared/qortools/texts.h"
#include <algorithm>
#include <cmath>

namespace {
CString ValueText(std::optional<float> value) {
    return !value ? CString() : std::isnan(*value) ? QorUtility::NanText() : QorUtility::FormatDouble(*value, 8, true);
}
LogVeriableData DataOf(const VarBase& v) {
    const auto text = [&](double number) {
        return v.statistics.count ? QorUtility::GetLocaleFormatedString(Format(L"%G", number), 6) : CString();
    };
    return {v.name,
            v.units,
            ValueText(v.current),
            text(v.statistics.average),
            text(v.statistics.minimum),
            text(v.statistics.maximum)};
}
}  // namespace

LogRun::LogRun(Plan plan, std::unique_ptr<CLogFile> file, ProtocolGroup& values, StatusReports& status, HWND view)
    : m_plan(plan), m_file(std::move(file)), m_values(values), m_status(status), m_view(view) {}

// ---- On the view's thread

bool LogRun::Start() {
    m_values.ResetStatistics();
    CHeaderMessage header;
    for (const VarBase& v : m_values.GetVariables()) header.values.push_back({DisplayName(v.name), v.units});
    m_fileQueue.Push(header);
    if (!m_plan.isTimed) {
        m_values.GetGroup().SetUpdateRate(DWORD(std::min<std::int64_t>(m_plan.period.count(), INT32_MAX)));
        Subscribe(true);
        m_collectorQueue.Push({Tick::Read});
    }
    const bool needsTimer = m_plan.isTimed || m_values.NeedsPolling();
    return m_writer.Start([this] { RunWriter(); }) && m_collector.Start([this] { RunCollector(); }) &&
           (!needsTimer || m_timer.Start([this] { RunTimer(); }));
}
void LogRun::Subscribe(bool on) {
    if (m_plan.logsStatus) m_status.GetGroup().SetActive(on);
    m_values.GetGroup().SetActive(on);
}
bool LogRun::Stop(DWORD ms) {
    {
        const std::lock_guard lock(m_lock);
        m_isStopping = true;
    }
    m_timerWakes.notify_one();
    m_timer.Wait();
    m_collectorQueue.Close();
    if (!m_collector.Wait(ms)) return false;
    m_fileQueue.Close();
    m_writer.Wait();
    if (!m_file->IsOpen()) return true;
    if (!m_plan.isTimed) Subscribe(false);
    if (!m_file->Close()) m_progress.hasFailed = true;
    return true;
}
void LogRun::OnDataArrived(std::unique_ptr<Cargo> token) {
    if (!m_plan.isTimed) m_collectorQueue.Push({.kind = Tick::Arrival, .token = std::move(token)});
}
void LogRun::AddNote(const CString& note) {
    m_fileQueue.Push(CNotesMessage{Now(), note, m_values.GetVariables().size()});
}
LogRun::Progress LogRun::TakeProgress() {
    const std::lock_guard lock(m_lock);
    m_viewIsTold = false;
    return {std::exchange(m_progress.record, {}), m_progress.bytes, m_progress.hasFailed};
}

// ---- On the others

LogStamp LogRun::Now() const {
    const SYSTEMTIME now = GetLocalTime();
    const auto elapsed = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - m_start);
    return {GetDateFormat(DATE_SHORTDATE, now), GetTimeFormat(now), double(elapsed.count()) / 1000};
}
/// One message at a time: a busy view finds the latest, and no pile.
void LogRun::Tell(const std::function<void(Progress&)>& change) {
    const std::lock_guard lock(m_lock);
    change(m_progress);
    if (!std::exchange(m_viewIsTold, true)) PostMessage(m_view, WM_LOG_STATUS);
}

void LogRun::RunTimer() {
    constexpr std::chrono::milliseconds kWhileSilent{100};  // reads that fail at once must not fill the disk
    std::unique_lock lock(m_lock);
    for (Clock::time_point due = Clock::now(); !m_isStopping;) {
        m_timerTickWaits = true;
        m_collectorQueue.Push({m_plan.isTimed ? Tick::Read : Tick::Poll, true});
        m_timerWakes.wait(lock, [&] { return m_isStopping || !m_timerTickWaits; });
        due = std::max(due + (m_isSilent ? std::max(m_plan.period, kWhileSilent) : m_plan.period), Clock::now());
        m_timerWakes.wait_until(lock, due, [&] { return m_isStopping.load(); });
    }
}

void LogRun::RunCollector() {
    while (const std::optional<Tick> tick = m_collectorQueue.Pop()) {
        Collect(tick->kind);
        if (!tick->isOfTimer) continue;
        const std::lock_guard lock(m_lock);
        m_timerTickWaits = false;
        m_timerWakes.notify_one();
    }
}
/// After STOP the transmitter isn't asked any more; a record that would need it is left out.
void LogRun::Collect(Tick::Kind kind) {
    if (kind == Tick::Read) {
        if (m_plan.logsStatus && !m_isStopping) ReadOrForget(m_status.GetGroup());
        if (m_isStopping) return;
        ReadOrForget(m_values.GetGroup());
    }
    if (!m_values.Refresh(m_isStopping)) return;
    const auto& variables = m_values.GetVariables();
    m_isSilent = std::ranges::none_of(variables, [](const VarBase& v) { return v.current.has_value(); });

    const CString status = m_plan.logsStatus ? m_status.GetText() : CString();
    std::vector<CString> cells{status};
    for (const VarBase& v : variables) cells.push_back(ValueText(v.current));
    if (std::exchange(m_lastCells, cells) == cells && kind == Tick::Poll) return;

    m_values.UpdateStatistics();
    CProcessVarMessage record{Now(), ++m_records, {}, status};
    for (const VarBase& v : variables) record.values.push_back(DataOf(v));
    m_fileQueue.Push(record);
    Tell([&](Progress& p) { p.record = std::move(record); });
}

void LogRun::RunWriter() {
    bool hasFailed = false;  // then nothing follows: a log has no holes
    while (const std::optional<CLogMessage> message = m_fileQueue.Pop()) {
        hasFailed = hasFailed || !m_file->Write(*message);
        Tell([&](Progress& p) { p.bytes = m_file->GetBytesWritten(), p.hasFailed = hasFailed; });
    }
}
