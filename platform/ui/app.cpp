#include "platform/ui/app.h"
#include <QApplication>
#include <QScreen>
#include <QElapsedTimer>
#include <QTimer>
#include <QTranslator>
#include <QWindow>
#include <QWidget>
#include <clocale>
#include <thread>
#include "platform/base/resource.h"
#include "platform/ui/ending.h"
#include "platform/ui/keepdrawing.h"
#include "platform/ui/look.h"
#include "platform/ui/messagebox.h"
#include "platform/ui/modal.h"
#include "platform/ui/peer.h"

Stand g_stand;
QString Q(const CString& s) { return QString::fromStdWString(s); }
CString FromQ(const QString& s) { return s.toStdWString(); }

static void WhileWaiting();

namespace {
CWinApp* g_app = nullptr;
std::thread::id g_uiThread;
HWND g_home;              // takes the calls that are meant for no window
bool g_painting = false;  // only paint events may run; the rest waits
bool g_late = false;
bool g_running = false;
int g_waitCursors = 0, g_waitBase = 0;  // those up to the base belong to windows behind a modal dialog
long long g_drawUntil = 0;              // what a window or menu no longer covers

void Dispatch(MSG& m) {
    Peer* p = Find(m.hwnd);
    if (!p) {
        if (!m.hwnd && g_app) g_app->OnMessage(m);
        return;
    }
    if (!p->object->OnMessage(m) && m.message == WM_CLOSE)
        if ((p = Find(m.hwnd))) p->object->DestroyWindow();
}

/// The queue's way into Qt's loop.
struct Pump : QObject {
    static void Wake() { QCoreApplication::postEvent(one, new QEvent(QEvent::User)); }
    bool event(QEvent* e) override {
        if (e->type() != QEvent::User) return QObject::event(e);
        if (g_painting) return g_late = true;
        for (int i = 0; i < 50 && RunOne(); ++i) {
        }  // then paint, input and timers get their turn
        return true;
    }
    static inline Pump* one = nullptr;
};

/// The toolkit's own texts, as in a file dialog, come from the language pack, too.
struct PackTranslator : QTranslator {
    using QTranslator::QTranslator;
    bool isEmpty() const override { return false; }
    QString translate(const char*, const char* english, const char*, int) const override {
        const CString source = FromUtf8(english), own = LoadDialogText(0, 0, source.c_str());
        return own == source ? QString() : Q(own);
    }
};

void ReportThrown() {  // inside the catch; a handler's failure must not end the program
    try {
        throw;
    } catch (const std::exception& e) {
        ShowMessageBox({}, FromUtf8(e.what()), L"", MB_ICONSTOP);
    } catch (...) {
        ShowMessageBox({}, L"An action could not be completed.", L"", MB_ICONSTOP);
    }
}
}  // namespace

bool IsUiThread() { return std::this_thread::get_id() == g_uiThread; }
CWinApp* AfxGetApp() { return g_app; }

CWinApp::CWinApp(const CString& appName) : m_name(appName) {
    static int argc = 1;
    static char name[] = "corvane";
    static char* argv[] = {name, nullptr};
    QApplication::setStyle(NewFlatStyle());
    new QApplication(argc, argv);
    QApplication::installTranslator(new PackTranslator(qApp));
    InstallLook();
    WatchMouse();
    QApplication::setDesktopFileName(name);  // the menu entry, with its icon
    std::setlocale(LC_NUMERIC, "C");         // Qt took the user's; numbers for devices and files have a point
    QApplication::setQuitOnLastWindowClosed(false);
    QPixmap nothing(16, 16);
    nothing.fill(Qt::transparent);
    QApplication::setWindowIcon(nothing);  // until the main frame has one
    g_uiThread = std::this_thread::get_id();
    g_app = this;
    Pump::one = new Pump;
    ThreadQueue& q = MyQueue();
    q.dispatch = Dispatch;
    q.wake = Pump::Wake;
    q.whileWaiting = WhileWaiting;
    g_home = RegisterWindow();
    HandlerFailed = ReportThrown;
}
CWinApp::~CWinApp() {
    for (QWidget* w : QApplication::topLevelWidgets())
        if (Peer* p = FindByWidget(w)) p->object->DestroyWindow();
    UnregisterWindow(g_home);
    MyQueue().wake = nullptr;
    MyQueue().whileWaiting = nullptr;
    delete Pump::one;
    delete qApp;
    g_app = nullptr;
}
int CWinApp::Run() {
    if (!InitInstance()) return 1;
    const EndOnSignals ending;
    g_running = true;
    const int code = QApplication::exec();
    g_running = false;
    const int mine = ExitInstance();
    return code ? code : mine;
}
void CWinApp::Quit(int code) {
    if (g_running) QApplication::exit(code);  // without its loop it would end the next dialog's
}

static int g_nestedLoops = 0;
bool IsLoopNested() { return g_nestedLoops > 0; }
HWND GetModalDialog() {
    QWidget* modal = QApplication::activeModalWidget();
    const Peer* p = modal ? FindByWidget(modal) : nullptr;
    return p && p->widget == modal ? p->hwnd : HWND{};
}
void CWinApp::PumpMessages() {
    ++g_nestedLoops;
    QCoreApplication::processEvents();
    --g_nestedLoops;
}

static void ShowWaitCursor() {
    static bool shown = false;
    const bool wanted = g_waitCursors > g_waitBase;
    if (std::exchange(shown, wanted) == wanted) return;
    if (wanted)
        QApplication::setOverrideCursor(Qt::WaitCursor);
    else
        QApplication::restoreOverrideCursor();
}
void CWinApp::DoWaitCursor(int code) {
    RunOnUi([&] {
        g_waitCursors = std::max(0, g_waitCursors + code);
        g_waitBase = std::min(g_waitBase, g_waitCursors);  // a window behind has ended its wait
        ShowWaitCursor();
    });
}
ModalScope::ModalScope() : m_waitBase(std::exchange(g_waitBase, g_waitCursors)) {
    ++g_nestedLoops;
    ShowWaitCursor();
}
void DrawUncovered() {
    constexpr int kUncoveredMs = 1000;  // the display says it later
    g_drawUntil = TimerClock() + kUncoveredMs;
}
ModalScope::~ModalScope() {
    --g_nestedLoops;
    g_waitBase = std::min(m_waitBase, g_waitCursors);
    DrawUncovered();
    ShowWaitCursor();
}
CWaitCursor::CWaitCursor() {
    if (g_app) g_app->DoWaitCursor(1);
}
CWaitCursor::~CWaitCursor() {
    if (g_app) g_app->DoWaitCursor(-1);
}

void RunGuarded(const std::function<void()>& f) {
    CallOn(g_home, [&] { f(); });
}
void RunOnUi(const std::function<void()>& f) {
    if (!g_app) return;
    if (IsUiThread())
        f();
    else
        CallOn(g_home, [&] { f(); });
}
void Beep() { RunOnUi(QApplication::beep); }
CRect GetScreenRect() {
    CRect all;
    RunOnUi([&] {
        const QRect r = QApplication::primaryScreen()->geometry();
        all = {r.left(), r.top(), r.left() + r.width(), r.top() + r.height()};
    });
    return all;
}

/// A new window is painted only by Qt's loop, once the display has shown it. Messages, timers and input wait.
void PaintNow(QWidget* w) {
    if (std::exchange(g_painting, true)) return;
    QTimer limit;
    limit.setSingleShot(true);
    limit.start(250);
    const auto pending = [&] {
        const QWindow* native = w ? w->window()->windowHandle() : nullptr;
        return native && w->isVisible() && !native->isExposed();
    };
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    while (pending() && limit.isActive())
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::WaitForMoreEvents);
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    g_painting = false;
    if (std::exchange(g_late, false)) Pump::Wake();
    RearmTimers();
}
bool IsPainting() { return g_painting; }

static int g_keepDrawing = 0;
CKeepDrawing::CKeepDrawing() {
    RunOnUi([] { ++g_keepDrawing; });
}
CKeepDrawing::~CKeepDrawing() {
    RunOnUi([] { --g_keepDrawing; });
}
static void WhileWaiting() {
    if (g_painting) return;
    ExplainStandstill();
    if (g_keepDrawing || TimerClock() < g_drawUntil) PaintNow(nullptr);
}
