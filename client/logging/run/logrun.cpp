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
/// The others may have waited for the end of a silence.
LogClock::time_point FirstAnswer(const std::list<VarBase>& variables) {
    LogClock::time_point first = LogClock::now();
    for (const VarBase& v : variables)
        if (v.current) first = std::min(first, v.answered);
    return first;
}
bool IsPartBad(const ServerData& news) {
    return std::ranges::any_of(
        news.items, [](WORD quality) { return (quality & OPC_QUALITY_MASK) != OPC_QUALITY_GOOD; },
        &ServerData::Item::quality);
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
LogRun::Progress LogRun::TakeProgress() {
    const std::lock_guard lock(m_lock);
    m_viewIsTold = false;
    return {std::exchange(m_progress.record, {}), m_progress.slowness};
}

// ---- On the others

LogFeed LogRun::FeedOf(const QorGroup& group) {
    return {group.GetNumber(), [this](std::unique_ptr<ServerData> news) {
                if (m_plan.isTimed) return;
                m_collectorQueue.Push({.kind = m_isPolled ? Tick::Poll : Tick::Arrival, .news = std::move(news)});
            }};
}
/// Rows stand in the order of their times: what has arrived during a read follows it.
LogStamp LogRun::StampOf(Clock::time_point moment) {
    using namespace std::chrono;
    m_written = std::max(m_written, moment);
    const auto then = floor<seconds>(system_clock::now() - (Clock::now() - m_written));
    const SYSTEMTIME local = CTime(then.time_since_epoch().count()).GetAsSystemTime();
    return {GetDateFormat(DATE_SHORTDATE, local), GetTimeFormat(local),
            duration<double>(floor<milliseconds>(m_written - m_start)).count()};
}
/// One message at a time: a busy view finds the latest, and no pile.
void LogRun::Tell(CProcessVarMessage record) {
    const std::lock_guard lock(m_lock);
    m_progress.record = std::move(record);
    if (!std::exchange(m_viewIsTold, true)) PostMessage(m_view, WM_LOG_STATUS);
}

void LogRun::RunTimer() {
    constexpr std::chrono::milliseconds kWhileSilent{100};  // reads that fail at once must not fill the disk
    const auto guard = CurrentGuard();
    std::unique_lock lock(m_lock);
    for (Clock::time_point due = Clock::now(); !m_isStopping;) {
        const auto begun = std::chrono::steady_clock::now();  // no sleep counts as work
        const auto passed = [&] { return std::chrono::steady_clock::now() - begun; };
        const bool wasLost = guard->HasLoss();
        const unsigned losses = guard->CountLosses();
        m_timerTickWaits = true;
        m_collectorQueue.Push({m_plan.isTimed ? Tick::Read : Tick::Poll, true});
        m_timerWakes.wait(lock, [&] { return m_isStopping || !m_timerTickWaits; });
        const bool hasMetSilence = wasLost || guard->CountLosses() != losses;  // which tells nothing of the line's pace
        due = std::max(due + (m_isSilent ? std::max(m_plan.period, kWhileSilent) : m_plan.period), Clock::now());
        // Whoever else has work on the line gets as much of it as the log.
        if (QorGroupLock::IsInUse() && !hasMetSilence) due = std::max(due, Clock::now() + passed());
        m_timerWakes.wait_until(lock, due, [&] { return m_isStopping.load(); });
        if (!hasMetSilence) NotePace(passed());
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
    const bool isSlow = m_plan.period.count() && m_pace > m_plan.period + unnoticed;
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
    m_writer->Write(header);
    m_hasHeader = true;
}
void LogRun::WriteNote(const Tick& tick) {
    if (!m_hasHeader) QueueHeader();
    m_writer->Write(CNotesMessage{StampOf(tick.moment), tick.note, m_values.GetVariables().size()});
}
/// Reads the items, unless their values have arrived. After STOP the transmitter isn't asked any more: false if that
/// would be needed.
bool LogRun::Measure(Known known, Clock::time_point arrived) {
    const bool isRead = known != Known::All;
    if (known == Known::Nothing && m_plan.logsStatus && !m_isStopping) ReadOrForget(m_status.GetGroup());
    if (isRead) {
        if (m_isStopping) return false;
        CurrentGuard()->Check();  // the read would wait for that, and for the line
    }
    m_values.GetGroup().RenewSlots();
    m_asked = isRead ? Clock::now() : std::max(m_asked, arrived);
    if (isRead) ReadOrForget(m_values.GetGroup());
    const bool isWhole = m_values.Refresh(m_isStopping);
    m_answered = isRead ? FirstAnswer(m_values.GetVariables()) : m_asked;
    return isWhole;
}
bool LogRun::MayBeOutdated(const Tick& arrival) const {
    return IsPartBad(*arrival.news) &&
           std::ranges::any_of(m_values.GetVariables(), [](const VarBase& v) { return v.current.has_value(); });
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
    if (tick.kind == Tick::Note) return WriteNote(tick);
    const bool isReported = tick.kind == Tick::Arrival;
    const bool isOvertaken = tick.moment < m_asked;  // by a read: the items keep what is younger
    if (tick.news) Take(*tick.news);
    const bool hasStatus = tick.news && tick.news->group == m_status.GetGroup().GetNumber() && !IsPartBad(*tick.news);
    const Known known = hasStatus ? Known::Status : Known::Nothing;
    if (!Measure(isReported ? Known::All : known, tick.moment)) return;
    if (isReported && MayBeOutdated(tick) && !Measure(known)) return;
    const bool hasNewUnits = m_values.UpdateUnits();
    if (hasNewUnits || !m_hasHeader) QueueHeader();
    if (hasNewUnits && isReported && !Measure(Known::Status)) return;  // a scan may have the value from before
    const auto& variables = m_values.GetVariables();
    m_isSilent = std::ranges::none_of(variables, [](const VarBase& v) { return v.current.has_value(); });

    const CString status = m_plan.logsStatus ? m_status.GetText() : CString();
    std::vector<CString> cells{status};
    for (const VarBase& v : variables) cells.push_back(ValueText(v.current) + v.units);
    if (std::exchange(m_lastCells, cells) == cells && (tick.kind == Tick::Poll || isOvertaken)) return;

    m_values.UpdateStatistics();
    // The transmitter measures when it is asked; the way back varies. A slow answer may be to a repeated request.
    constexpr std::chrono::milliseconds kPrompt{100};
    CProcessVarMessage record{StampOf(std::max(m_asked, m_answered - kPrompt)), ++m_records, {}, status};
    for (const VarBase& v : variables) record.values.push_back(DataOf(v));
    m_writer->Write(record);
    Tell(std::move(record));
}
