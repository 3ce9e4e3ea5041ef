/*
 * Turns termination signals into ordinary closing of windows. The signal handler just adds to an
 * eventfd; the notifier wakes in the event loop, sets g_isEnding and starts a timer, and each tick
 * asks one window to close.
 */
#include "platform/ui/ending.h"
#include <QApplication>
#include <QDialog>
#include <QSocketNotifier>
#include <QTimer>
#include <cerrno>
#include <csignal>
#include <map>
#include <sys/eventfd.h>
#include "platform/ui/app.h"
#include "platform/ui/frame.h"
#include "platform/ui/modal.h"
#include "platform/ui/peer.h"

namespace {
bool g_isEnding = false;
int g_signalled = -1;  // never closed: a handler may be under way on another thread

void OnSignal(int) {
    // The write may change errno, which the interrupted code may be about to read.
    const int before = errno;
    eventfd_write(g_signalled, 1);
    errno = before;
}

void CloseInnermost() {
    // The timer repeats, so a later tick tries again.
    if (IsPainting()) return;
    if (auto* box = qobject_cast<QDialog*>(QApplication::activeModalWidget()))  // a message, or the choice of a file
        box->reject();
    else if (const HWND dialog = GetModalDialog())
        PostMessage(dialog, WM_CLOSE);
    else if (const CWnd* frame = AfxGetApp()->m_pMainWnd; frame && !IsLoopNested())
        PostMessage(frame->GetSafeHwnd(), WM_CLOSE);
}
}  // namespace

struct EndOnSignals::Watch {
    QSocketNotifier notifier{g_signalled, QSocketNotifier::Read};
    QTimer closer;
    std::map<int, void (*)(int)> formerHandlers;
};

EndOnSignals::EndOnSignals() {
    if (g_signalled < 0) g_signalled = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    // Without the descriptor no handler is installed, and the signals act as before.
    if (g_signalled < 0) return;
    m_watch = std::make_unique<Watch>();
    QObject::connect(&m_watch->closer, &QTimer::timeout, CloseInnermost);
    QObject::connect(&m_watch->notifier, &QSocketNotifier::activated, [this] {
        constexpr int kStepMs = 50;
        eventfd_t count;
        // Reading sets the counter back to zero; otherwise the notifier would fire without end.
        eventfd_read(g_signalled, &count);
        g_isEnding = true;
        m_watch->closer.start(kStepMs);
    });
    for (const int signal : {SIGTERM, SIGINT, SIGHUP})
        if ((m_watch->formerHandlers[signal] = std::signal(signal, OnSignal)) == SIG_IGN)
            std::signal(signal, SIG_IGN);  // as under nohup
}
EndOnSignals::~EndOnSignals() {
    // The handlers go back before m_watch, and the notifier in it, is destroyed.
    if (m_watch)
        for (const auto& [signal, handler] : m_watch->formerHandlers) std::signal(signal, handler);
    g_isEnding = false;
}

bool IsProgramEnding() { return g_isEnding; }
