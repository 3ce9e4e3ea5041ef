// The mouse in a test's hand. Its events come as from the window system: the focus follows them, and a click lands on
// what is there by then.
#include <QAbstractButton>
#include <QApplication>
#include <QLineEdit>
#include <QListWidget>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QPointer>
#include <QScrollArea>
#include <QTabBar>
#include <QTreeWidget>
#include <QWheelEvent>
#include <QWindow>
#include <QtTest/qtestmouse.h>  // its inline part: the program links no test library
#include <stdexcept>
#include "platform/ui/peer.h"
#include "platform/ui/testdriver.h"

namespace {
QPoint g_pointer;  // on the screen
int g_time = 0;    // as the window system counts it, in ms

/// What the press meets: the text of a box, the selected entry of a list.
QPoint Target(QWidget& w) {
    if (auto* l = qobject_cast<QListWidget*>(&w); l && l->currentItem())
        return l->viewport()->mapTo(l, l->visualItemRect(l->currentItem()).center());
    if (auto* t = qobject_cast<QTreeWidget*>(&w); t && t->currentItem())
        return t->viewport()->mapTo(t, t->visualItemRect(t->currentItem()).center());
    const bool isBox = qobject_cast<QAbstractButton*>(&w);
    return {isBox ? std::min(w.width(), w.height()) / 2 : w.width() / 2, w.height() / 2};
}
/// A user first brings the window to the front, sees it, and scrolls.
void PointAt(CWnd& dialog, int id) {
    const Peer* p = FindItem(dialog, id);
    if (!p || p->widget->isHidden()) throw std::runtime_error("nothing to point at: " + std::to_string(id));
    QWidget& w = *p->widget;
    if (w.window()->isHidden()) {
        w.window()->adjustSize();
        w.window()->show();
    }
    for (QWidget* up = w.parentWidget(); up; up = up->parentWidget()) {
        if (auto* sub = qobject_cast<QMdiSubWindow*>(up)) sub->mdiArea()->setActiveSubWindow(sub);
        if (auto* area = qobject_cast<QScrollArea*>(up)) area->ensureWidgetVisible(&w);
    }
    w.window()->activateWindow();
    RunPending();
    NoteWindowSeen();
    g_pointer = w.mapToGlobal(Target(w));
}
QWindow& UnderPointer() {
    QWidget* front = QApplication::activePopupWidget();
    if (!front) front = QApplication::activeModalWidget();
    if (!front || !front->geometry().contains(g_pointer)) front = QApplication::topLevelAt(g_pointer);
    if (!front) throw std::runtime_error("no window is under the pointer");
    return *front->windowHandle();
}
void Press(Qt::MouseButton button) {
    for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
        QWindow& w = UnderPointer();
        const bool down = type == QEvent::MouseButtonPress;
        qt_handleMouseEvent(&w, w.mapFromGlobal(g_pointer), g_pointer, down ? button : Qt::NoButton, button, type, {},
                            g_time += 50);
    }
    RunPending();
}
/// The widget that took the button. What doesn't want it leaves it to its parent.
struct Taker : QObject {
    Taker() { qApp->installEventFilter(this); }
    bool eventFilter(QObject* to, QEvent* e) override {
        if (e->type() == QEvent::MouseButtonRelease && to->isWidgetType()) widget = static_cast<QWidget*>(to);
        return false;
    }
    QPointer<QWidget> widget;
};
}  // namespace

void Screen::doubleClick(int id) {
    PointAt(w, id);
    g_time += 2000;
    Press(Qt::LeftButton);
    ClickAgain();
}
void ClickAgain() {
    g_time += 50;
    Press(Qt::LeftButton);
}
void Screen::wheel(int id, int notches) {
    PointAt(w, id);
    QWindow& window = UnderPointer();
    QWheelEvent e(window.mapFromGlobal(QPointF(g_pointer)), g_pointer, {}, {0, 120 * notches}, Qt::NoButton, {},
                  Qt::NoScrollPhase, false);
    QSpontaneKeyEvent::setSpontaneous(&e);
    qApp->notify(&window, &e);
    RunPending();
}
/// As Qt makes it of a touch that no widget wants itself.
void Screen::touch(int id, int down) {
    PointAt(w, id);
    TouchBelow(0, down);
}
void TouchBelow(int distance, int down) {
    static const QPointingDevice* const finger = QTest::createTouchDevice();
    const QPointF from = g_pointer += QPoint(0, distance), to = from + QPoint(0, down);
    g_time += 2000;
    for (const auto& [type, at] :
         {std::pair(QEvent::MouseButtonPress, from), {QEvent::MouseMove, to}, {QEvent::MouseButtonRelease, to}}) {
        QWindow& window = UnderPointer();
        const bool moves = type == QEvent::MouseMove, leaves = type == QEvent::MouseButtonRelease;
        QMouseEvent e(type, window.mapFromGlobal(at), at, moves ? Qt::NoButton : Qt::LeftButton,
                      leaves ? Qt::NoButton : Qt::LeftButton, {}, finger);
        e.setTimestamp(quint64(g_time += 50));
        QSpontaneKeyEvent::setSpontaneous(&e);
        qApp->notify(&window, &e);
    }
    RunPending();
}
/// A desktop pastes what was selected last. Here is none, so the test does it where a field takes the button.
void Screen::pressWheel(int id) {
    PointAt(w, id);
    g_time += 2000;
    const Taker taker;
    Press(Qt::MiddleButton);
    auto* edit = qobject_cast<QLineEdit*>(taker.widget.data());
    if (!edit || edit->isReadOnly()) return;
    edit->setCursorPosition(edit->cursorPositionAt(edit->mapFromGlobal(g_pointer)));
    edit->insert("1000");
    RunPending();
}
