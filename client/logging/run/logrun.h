// One run of the logger, from START to STOP. The timer paces it, and the collector turns each tick into a record for
// the writer.
#pragma once
#include "client/device/delivery/logfeed.h"
#include "client/logging/run/chores.h"
#include "client/logging/run/logclock.h"
#include "client/logging/run/logwriter.h"
#include "client/logging/variables/statusreports.h"
#include <chrono>

enum : UINT {
    WM_LOG_STATUS = WM_USER + 143,  ///< to the view: TakeProgress has news
};

class LogRun {
public:
    struct Plan {
        bool isTimed;  ///< else a record for each change, which the server looks for once a period
        std::chrono::milliseconds period;
        bool logsStatus;
    };
    LogRun(Plan, std::shared_ptr<LogWriter>, ProtocolGroup&, StatusReports&, HWND view);
    ~LogRun() { Stop(); }

    bool Start();  ///< false: a thread is missing
    /// The writer goes on with what waits. False while the collector waits for the transmitter: call again.
    bool Stop(DWORD ms = INFINITE);
    void AddNote(const CString& note) { m_collectorQueue.Push({.kind = Tick::Note, .note = note}); }

    struct Progress {
        std::optional<CProcessVarMessage> record;  ///< the latest, unless it has been taken
        std::chrono::duration<double> slowness{};  ///< from record to record, if the line can't keep the pace; else 0
    };
    Progress TakeProgress();

private:
    using Clock = LogClock;
    struct Tick {
        enum Kind { Read, Arrival, Poll, Note } kind;  // Poll: a record only if something has changed
        bool isOfTimer = false;
        std::unique_ptr<ServerData> news = nullptr;
        CString note = {};
        Clock::time_point moment = Clock::now();
    };
    void RunTimer();
    void RunCollector();
    LogFeed FeedOf(const QorGroup&);
    void Collect(const Tick&);
    void Take(ServerData&);
    enum class Known { Nothing, Status, All };  // it has arrived, and isn't read
    bool MayBeOutdated(const Tick&) const;
    bool Measure(Known = Known::Nothing, Clock::time_point arrived = {});
    void Subscribe(bool);
    void QueueHeader();
    void WriteNote(const Tick&);
    LogStamp StampOf(Clock::time_point);
    void NotePace(std::chrono::duration<double> round);
    void Tell(CProcessVarMessage);

    const Plan m_plan;
    const std::shared_ptr<LogWriter> m_writer;
    ProtocolGroup& m_values;
    StatusReports& m_status;
    const HWND m_view;
    const bool m_isPolled;  // on change, but no subscription would bring all values
    const Clock::time_point m_start = Clock::now();
    LogMessageQueue<Tick> m_collectorQueue;
    const LogFeed m_valuesFeed, m_statusFeed;

    std::int64_t m_records = 0;  // these seven are the collector's
    Clock::time_point m_asked, m_answered, m_written;
    bool m_hasHeader = false;
    std::optional<Chores> m_chores;
    std::vector<CString> m_lastCells;

    std::mutex m_lock;  // of the rest
    std::condition_variable m_timerWakes;
    std::atomic<bool> m_isStopping = false, m_isSilent = false;
    bool m_timerTickWaits = false, m_viewIsTold = false;
    Progress m_progress;
    std::chrono::duration<double> m_pace{};
    int m_rounds = 0;

    CThread m_timer, m_collector;
};
