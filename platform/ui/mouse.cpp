// What hands may do to any widget: they slip, and a window may wait for an answer.
#include <QAbstractButton>
#include <QAbstractItemView>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QDialog>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPlainTextEdit>
#include <QPointer>
#include <QStyleHints>
#include <utility>
#include "platform/ui/clickrest.h"
#include "platform/ui/peer.h"

namespace {
constexpr qint64 kRest = 500;  // ms; as long as a hand needs to stop

HWND g_capture;

struct Mouse : QObject {
    using QObject::QObject;
    bool eventFilter(QObject* to, QEvent* e) override {
        if (!to->isWidgetType()) return false;
        auto& w = *static_cast<QWidget*>(to);
        switch (e->type()) {
            case QEvent::MouseButtonPress:
            case QEvent::MouseButtonRelease:
            case QEvent::MouseButtonDblClick:
                return IsPaste(w, static_cast<QMouseEvent&>(*e)) || !MouseReaches(w) ||
                       (qobject_cast<QAbstractButton*>(&w) && (IsResting(w) || HasJustOpened(w))) ||
                       IsLateHalf(w, static_cast<QMouseEvent&>(*e)) || IsFinger(w, static_cast<QMouseEvent&>(*e));
            case QEvent::MouseMove:
                return IsFinger(w, static_cast<QMouseEvent&>(*e));
            case QEvent::Wheel:
                return !MouseReaches(w) || IsTurned(w, *e);
            case QEvent::KeyPress:
                return IsUnreadAnswer(w, static_cast<QKeyEvent&>(*e));
            case QEvent::KeyRelease:
                released = static_cast<QKeyEvent*>(e)->key();
                releasedAt = static_cast<QKeyEvent*>(e)->timestamp();
                return false;
            case QEvent::Show:
                if (w.windowType() == Qt::SubWindow || w.windowType() == Qt::Window || w.windowType() == Qt::Dialog)
                    if (!e->spontaneous()) opened = &w, openedAt = TimerClock();
                return false;
            default:
                return false;
        }
    }
    /// Nobody has seen its buttons yet: the click was meant for the menu, or the button, that opened it.
    bool HasJustOpened(const QWidget& w) const {
        return opened && TimerClock() < openedAt + kRest && opened->isAncestorOf(&w);
    }
    /// Whoever leans on a key hasn't read a message of the system's, or seen the choice of a file.
    static bool IsUnreadAnswer(const QWidget& w, const QKeyEvent& e) {
        const bool answers = e.key() == Qt::Key_Return || e.key() == Qt::Key_Enter || e.key() == Qt::Key_Escape;
        return answers && IsHeld(e) && qobject_cast<const QDialog*>(w.window());
    }
    /// The second half of a double click is meant for what took the first one, if that is still there.
    bool IsLateHalf(QWidget& w, const QMouseEvent& e) {
        const bool isPress = e.type() != QEvent::MouseButtonRelease;
        if (!e.spontaneous() || e.button() != Qt::LeftButton) return false;
        if (!isPress || e.timestamp() == pressed) return isLate;  // comes again to its parents, and as a double click
        pressed = e.timestamp();
        const bool isSecond = pressed - taken < quint64(QGuiApplication::styleHints()->mouseDoubleClickInterval()) &&
                              (e.globalPosition().toPoint() - at).manhattanLength() < w.fontMetrics().height();
        isLate = isSecond && taker != &w;
        if (isLate) return true;  // the next one counts soon, however fast the user goes on
        Choose(w);
        taker = &w;
        taken = pressed;
        at = e.globalPosition().toPoint();
        return false;
    }
    /// Also what had the focus already, which tells nobody then.
    static void Choose(QWidget& w) {
        Peer* p = FindByWidget(&w);
        if (!p && w.parentWidget()) p = FindByWidget(w.parentWidget());  // the text inside a date
        if (p && !std::exchange(p->chosen, true)) p->widget->update();
    }
    /// The pressed wheel would paste whatever was selected last.
    static bool IsPaste(const QWidget& w, QMouseEvent& e) {
        if (e.button() != Qt::MiddleButton) return false;
        if (!qobject_cast<const QLineEdit*>(&w) && !qobject_cast<const QPlainTextEdit*>(w.parent())) return false;
        e.ignore();
        return true;
    }
    /// On a list a finger presses when it leaves: one that moves on means to scroll, and picks nothing.
    bool IsFinger(QWidget& w, const QMouseEvent& e) {
        const bool isList = qobject_cast<QComboBox*>(&w) || qobject_cast<QAbstractItemView*>(w.parent());
        if (!isList || !e.spontaneous() || e.pointerType() != QPointingDevice::PointerType::Finger) return false;
        const QPointF on = e.globalPosition();
        if (e.type() == QEvent::MouseMove)
            strokes |= (on - touched).manhattanLength() > QApplication::startDragDistance();
        else if (e.type() != QEvent::MouseButtonRelease)
            touched = on, touch = e.type(), strokes = false;
        else if (!strokes)
            for (const QPointer<QWidget> list(&w);
                 const auto type : {QEvent::MouseMove, touch, QEvent::MouseButtonRelease}) {
                const auto held = type == touch ? Qt::LeftButton : Qt::NoButton;
                QMouseEvent tap(type, e.position(), on, Qt::LeftButton, held, e.modifiers());
                if (list) QCoreApplication::sendEvent(list, &tap);
            }
        return true;
    }
    /// Whoever turns the wheel means the page.
    static bool IsTurned(const QWidget& w, QEvent& e) {
        if (!qobject_cast<const QComboBox*>(&w) && !qobject_cast<const QAbstractSpinBox*>(&w)) return false;
        e.ignore();
        return true;
    }
    QPointer<QWidget> taker;  // of the last click
    QPoint at;
    quint64 taken = 0, pressed = 0;  // when; the last one may have been late
    bool isLate = false;
    QPointF touched;  // by the last finger on a list
    QEvent::Type touch = QEvent::None;
    bool strokes = false;
    QPointer<QWidget> opened;  // last, and perhaps not seen yet
    qint64 openedAt = 0;
    int released = 0;  // the last key
    quint64 releasedAt = 0;
    QPointer<QWidget> resting;
    qint64 restsUntil = 0;
};
Mouse* g_mouse = nullptr;
}  // namespace

void WatchMouse() {
    g_mouse = new Mouse(qApp);
    qApp->installEventFilter(g_mouse);
}
/// X repeats a key by letting it go and pressing it at the same moment, which Qt notices only when both are there.
bool IsHeld(const QKeyEvent& e) {
    const bool isSameMoment = e.timestamp() && e.timestamp() == g_mouse->releasedAt;
    return e.isAutoRepeat() || (isSameMoment && e.key() == g_mouse->released);
}
void ForgetClick() { g_mouse->taker = nullptr; }
void NoteWindowSeen() { g_mouse->opened = nullptr; }
void LetClicksRest(const CWnd& window) {
    With(window, [](Peer& p) {
        g_mouse->resting = p.widget;
        g_mouse->restsUntil = TimerClock() + kRest;
        for (auto* b : p.widget->findChildren<QAbstractButton*>()) b->setDown(false);  // it was another one's press
    });
}
bool IsResting(const QWidget& w) {
    return g_mouse->resting && TimerClock() < g_mouse->restsUntil && g_mouse->resting->isAncestorOf(&w);
}

HWND MouseCapture() { return g_capture; }
/// A modal dialog must be answerable, whatever a window behind it has captured.
bool MouseReaches(const QWidget& w) {
    const Peer* p = Find(g_capture);
    const QWidget* modal = QApplication::activeModalWidget();
    return !p || p->widget == &w || (modal && modal != p->widget->window());
}
void CaptureMouse(HWND h) { g_capture = h; }
