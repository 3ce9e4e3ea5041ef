// One list for all timers, so that a test can turn the clock.
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTimer>
#include "platform/ui/peer.h"
#include "platform/ui/testdriver.h"

// Milliseconds added by AdvanceClock, on top of the real time.
static qint64 g_skipped = 0;
qint64 TimerClock() {
    static const QElapsedTimer started = [] {
        QElapsedTimer t;
        t.start();
        return t;
    }();
    return started.elapsed() + g_skipped;
}

namespace {
struct Timer {
    HWND hwnd;
    UINT id;
    // The due field is a reading of TimerClock, not a time left.
    qint64 period, due;
};
std::vector<Timer> g_timers;
QTimer* g_clock = nullptr;  // lives with the application

std::vector<Timer>::iterator FindTimer(HWND h, UINT id) {
    return std::find_if(g_timers.begin(), g_timers.end(), [&](const Timer& t) { return t.hwnd == h && t.id == id; });
}
void Stop(HWND h, UINT id) {
    if (const auto t = FindTimer(h, id); t != g_timers.end()) g_timers.erase(t);
}
// Handlers may set or stop timers, so the messages go out from a copy. Missed periods are not made
// up: with a period of 100 and a jump of 350, one WM_TIMER is sent and the next falls due 100
// after now.
void Fire() {
    if (IsPainting()) return;
    const qint64 now = TimerClock();
    std::vector<Timer> due;
    for (Timer& t : g_timers)
        if (t.due <= now) {
            due.push_back(t);
            t.due = now + t.period;
        }
    RearmTimers();              // before the handlers: they may run loops
    for (const Timer& t : due)  // one handler may stop another timer
        if (FindTimer(t.hwnd, t.id) != g_timers.end()) SendMessage(t.hwnd, WM_TIMER, t.id);
}
}  // namespace

// A single Qt timer waits for the earliest due time; one that is overdue gives a wait of 0.
void RearmTimers() {
    if (!g_clock) {
        g_clock = new QTimer(qApp);
        g_clock->setSingleShot(true);
        // The application deletes the clock, and the cleared pointer lets a later application get
        // a new one.
        QObject::connect(g_clock, &QObject::destroyed, [] { g_clock = nullptr; });
        QObject::connect(g_clock, &QTimer::timeout, Fire);
    }
    if (g_timers.empty()) return g_clock->stop();
    const auto next =
        std::min_element(g_timers.begin(), g_timers.end(), [](auto& a, auto& b) { return a.due < b.due; });
    g_clock->start(int(std::max<qint64>(0, next->due - TimerClock())));
}
void ForgetTimers(HWND h) {
    std::erase_if(g_timers, [&](const Timer& t) { return t.hwnd == h; });
}
// Setting an id again replaces its timer and starts the period afresh.
void CWnd::SetTimer(UINT id, UINT ms) {
    With(*this, [&](Peer& p) {
        Stop(p.hwnd, id);
        const qint64 period = std::max(ms, 10u);  // as the platform: nothing faster
        g_timers.push_back({p.hwnd, id, period, TimerClock() + period});
        RearmTimers();
    });
}
// The clock stays armed; if it then finds nothing due, Fire just arms it for the next timer.
void CWnd::KillTimer(UINT id) {
    With(*this, [&](Peer& p) { Stop(p.hwnd, id); });
}
// Fires directly, without waiting for Qt's event loop.
void AdvanceClock(UINT ms) {
    g_skipped += ms;
    Fire();
}
