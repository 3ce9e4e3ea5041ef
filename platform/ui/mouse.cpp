// What hands may do to any widget: they slip, and a window may wait for an answer.
#include <QAbstractButton>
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
                       IsLateHalf(w, static_cast<QMouseEvent&>(*e));
            case QEvent::Wheel:
                return !MouseReaches(w) || IsTurned(w, *e);
            case QEvent::KeyPress:
                return IsUnmeantAnswer(w, static_cast<QKeyEvent&>(*e));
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
    /// To a message or the choice of a file: whoever leans on a key hasn't read it, and who types meant a field.
    bool IsUnmeantAnswer(const QWidget& w, const QKeyEvent& e) const {
        if (!qobject_cast<const QDialog*>(w.window())) return false;
        if (!qobject_cast<const QAbstractButton*>(&w))
            return e.isAutoRepeat() &&
                   (e.key() == Qt::Key_Return || e.key() == Qt::Key_Enter || e.key() == Qt::Key_Escape);
        const bool isTyped = !e.text().isEmpty() && e.text()[0].isPrint() && !(e.modifiers() & Qt::AltModifier);
        return e.isAutoRepeat() || (isTyped && HasJustOpened(w));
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
    QPointer<QWidget> opened;  // last, and perhaps not seen yet
    qint64 openedAt = 0;
    QPointer<QWidget> resting;
    qint64 restsUntil = 0;
};
Mouse* g_mouse = nullptr;
}  // namespace

void WatchMouse() {
    g_mouse = new Mouse(qApp);
    qApp->installEventFilter(g_mouse);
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
