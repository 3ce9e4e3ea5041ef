#include "client/logging/run/logrun.h"
#include "client/device/access/servergroup.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/delivery/lineuse.h"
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
        return v.statistics.count ? QorUtility::FormatDouble(number, 6, true) : CString();
    };
    return {v.name,
            v.units,
            ValueText(v.current),
            text(v.statistics.average),
            text(v.statistics.minimum),
            text(v.statistics.maximum)};
}
}  // namespace

LogRun::LogRun(Plan plan, std::shared_ptr<LogWriter> writer, ProtocolGroup& values, StatusReports& status, HWND view)
    : m_plan(plan),
      m_writer(std::move(writer)),
      m_values(values),
      m_status(status),
      m_view(view),
      m_isPolled(!plan.isTimed && values.NeedsPolling()),
      m_valuesFeed(FeedOf(values.GetGroup())),
      m_statusFeed(FeedOf(status.GetGroup())) {}

// ---- On the view's thread

bool LogRun::Start() {
    m_values.BeginRun();
    if (!m_plan.isTimed) m_collectorQueue.Push({Tick::Read});
    const bool needsTimer = m_plan.isTimed || m_isPolled;
    return m_collector.Start([this] { RunCollector(); }) && (!needsTimer || m_timer.Start([this] { RunTimer(); }));
}
bool LogRun::Stop(DWORD ms) {
    {
        const std::lock_guard lock(m_lock);
        m_isStopping = true;
    }
    m_timerWakes.notify_one();
    m_timer.Wait();
    m_collectorQueue.Close();
    return m_collector.Wait(ms);
}
void LogRun::AddNote(const CString& note) {
    const CNotesMessage message{StampOf(Clock::now()), note, m_values.GetVariables().size()};
    const std::lock_guard lock(m_lock);
    m_hasHeader ? m_writer->Write(message) : m_notesBeforeHeader.push_back(message);
}
LogRun::Progress LogRun::TakeProgress() {
    const std::lock_guard lock(m_lock);
    m_viewIsTold = false;
    return {std::exchange(m_progress.record, {}), m_progress.slowness};
}

// ---- On the others

LogFeed LogRun::FeedOf(const QorGroup& group) {
    return {
        group.GetNumber(), [this](std::unique_ptr<ServerData> news) {
            if (m_plan.isTimed) return;
            m_collectorQueue.Push(m_isPolled ? Tick{Tick::Poll} : Tick{.kind = Tick::Arrival, .news = std::move(news)});
        }};
}
LogStamp LogRun::StampOf(Clock::time_point moment) const {
    const auto ago = std::chrono::duration_cast<std::chrono::seconds>(Clock::now() - moment);
    const SYSTEMTIME then = CTime(CTime::GetCurrentTime().GetTime() - ago.count()).GetAsSystemTime();
    const auto elapsed = std::chrono::duration_cast<std::chrono::milliseconds>(moment - m_start);
    return {GetDateFormat(DATE_SHORTDATE, then), GetTimeFormat(then), double(elapsed.count()) / 1000};
}
/// One message at a time: a busy view finds the latest, and no pile.
void LogRun::Tell(CProcessVarMessage record) {
    const std::lock_guard lock(m_lock);
    m_progress.record = std::move(record);
    if (!std::exchange(m_viewIsTold, true)) PostMessage(m_view, WM_LOG_STATUS);
}

void LogRun::RunTimer() {
    constexpr std::chrono::milliseconds kWhileSilent{100};  // reads that fail at once must not fill the disk
    std::unique_lock lock(m_lock);
    for (Clock::time_point due = Clock::now(); !m_isStopping;) {
        const auto begun = std::chrono::steady_clock::now();  // no sleep counts as work
        const auto passed = [&] { return std::chrono::steady_clock::now() - begun; };
        m_timerTickWaits = true;
        m_collectorQueue.Push({m_plan.isTimed ? Tick::Read : Tick::Poll, true});
        m_timerWakes.wait(lock, [&] { return m_isStopping || !m_timerTickWaits; });
        due = std::max(due + (m_isSilent ? std::max(m_plan.period, kWhileSilent) : m_plan.period), Clock::now());
        // Whoever else has work on the line gets as much of it as the log.
        if (QorGroupLock::IsInUse()) due = std::max(due, Clock::now() + passed());
        m_timerWakes.wait_until(lock, due, [&] { return m_isStopping.load(); });
        NotePace(passed());
    }
}
/// Under the lock.
void LogRun::NotePace(std::chrono::duration<double> round) {
    using std::chrono::milliseconds;
    constexpr double kSmoothing = 0.1;
    if (m_rounds++ == 0) return;  // what the start reads once would count for many rounds
    m_pace += std::max(1.0 / (m_rounds - 1), kSmoothing) * (round - m_pace);
    const bool wasSlow = m_progress.slowness.count();  // a notice that comes and goes would be a nuisance
    const auto unnoticed = wasSlow ? 0.1 * m_plan.period + milliseconds(50) : 0.5 * m_plan.period + milliseconds(100);
    const bool isSlow = m_plan.period.count() && !m_isSilent && m_pace > m_plan.period + unnoticed;
    m_progress.slowness = isSlow ? m_pace : std::chrono::duration<double>();
}

void LogRun::RunCollector() {
    if (m_plan.isTimed && Chores::WouldDisturb(m_plan.period)) m_chores.emplace();
    while (const std::optional<Tick> tick = m_collectorQueue.Pop()) {
        Collect(*tick);
        if (!m_plan.isTimed && tick->kind == Tick::Read) Subscribe(true);  // not before: it could fill a slow line
        if (m_chores && !m_isStopping && !m_isSilent) m_chores->Do();
        if (!tick->isOfTimer) continue;
        const std::lock_guard lock(m_lock);
        m_timerTickWaits = false;
        m_timerWakes.notify_one();
    }
    if (!m_hasHeader) QueueHeader();
    if (!m_plan.isTimed) Subscribe(false);
    m_chores.reset();
}
void LogRun::Subscribe(bool on) {
    QorGroup &status = m_status.GetGroup(), &values = m_values.GetGroup();
    const bool isPolledSooner = m_isPolled && m_plan.period.count() <= status.GetUpdateRate();
    if (m_plan.logsStatus && !isPolledSooner) status.SetActive(on);
    if (m_isPolled) return;
    if (on) values.SetUpdateRate(DWORD(std::clamp<std::int64_t>(m_plan.period.count(), 1, INT32_MAX)));  // 0: any
    values.SetActive(on);
}
/// With the first record, and whenever a unit has changed.
void LogRun::QueueHeader() {
    CHeaderMessage header;
    for (const VarBase& v : m_values.GetVariables()) header.values.push_back({DisplayName(v.name), v.units});
    const std::lock_guard lock(m_lock);
    m_writer->Write(header);
    for (const CNotesMessage& note : std::exchange(m_notesBeforeHeader, {})) m_writer->Write(note);
    m_hasHeader = true;
}
/// Reads the items, unless their values have arrived. After STOP the transmitter isn't asked any more: false if that
/// would be needed.
bool LogRun::Measure(std::optional<Clock::time_point> arrived) {
    if (!arrived) {
        if (m_plan.logsStatus && !m_isStopping) ReadOrForget(m_status.GetGroup());
        if (m_isStopping) return false;
        CurrentGuard()->Check();  // the read would wait for that, and for the line
    }
    m_values.GetGroup().RenewSlots();
    m_asked = arrived.value_or(Clock::now());
    if (!arrived) ReadOrForget(m_values.GetGroup());
    const bool isWhole = m_values.Refresh(m_isStopping);
    m_answered = arrived.value_or(Clock::now());
    return isWhole;
}
/// A scan that meets a silence delivers late what it had read before, and what it hasn't read as bad.
bool LogRun::MayBeOutdated(Clock::duration sinceLast) const {
    constexpr std::chrono::milliseconds kTolerance{500};
    const auto& variables = m_values.GetVariables();
    const auto measured = std::ranges::count_if(variables, [](const VarBase& v) { return v.current.has_value(); });
    return measured && (measured < std::ssize(variables) || sinceLast > m_plan.period + kTolerance);
}
void LogRun::Take(ServerData& news) {
    {
        const LineUse check(Need::Upkeep);
        CurrentGuard()->Screen(news);
    }
    QorGroup& status = m_status.GetGroup();
    (news.group == status.GetNumber() ? status : m_values.GetGroup()).CopyToItems(news);
}
void LogRun::Collect(const Tick& tick) {
    const Clock::time_point before = m_asked;
    if (tick.news) Take(*tick.news);
    if (tick.news && tick.moment < before) return;  // something younger has been read since
    if (!Measure(tick.news ? std::optional(tick.moment) : std::nullopt)) return;
    if (tick.news && MayBeOutdated(m_asked - before) && !Measure()) return;
    const bool hasNewUnits = m_values.UpdateUnits();
    if (hasNewUnits || !m_hasHeader) QueueHeader();
    if (hasNewUnits && tick.news && !Measure()) return;  // a scan may have the value from before
    const auto& variables = m_values.GetVariables();
    m_isSilent = std::ranges::none_of(variables, [](const VarBase& v) { return v.current.has_value(); });

    const CString status = m_plan.logsStatus ? m_status.GetText() : CString();
    std::vector<CString> cells{status};
    for (const VarBase& v : variables) cells.push_back(ValueText(v.current) + v.units);
    if (std::exchange(m_lastCells, cells) == cells && tick.kind == Tick::Poll) return;

    m_values.UpdateStatistics();
    // The transmitter measures when it is asked; the way back varies. A slow answer may be to a repeated request.
    constexpr std::chrono::milliseconds kPrompt{100};
    CProcessVarMessage record{StampOf(std::max(m_asked, m_answered - kPrompt)), ++m_records, {}, status};
    for (const VarBase& v : variables) record.values.push_back(DataOf(v));
    m_writer->Write(record);
    Tell(std::move(record));
}
