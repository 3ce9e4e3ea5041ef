/*
 * Turns a main window's Qt status bar into a row of panes, each an icon and a text, that are
 * addressed by position. The panes are the bar's own children and are found again by a shared
 * object name, so SetIndicators has to run before a call with an index can find one. The same bar
 * carries a message about standstills: a clock restarts whenever the event loop wakes, which also
 * takes the message down, and ExplainStandstill puts it up once the clock has passed its limit. A
 * message covers the first pane, and reading that pane then returns the message.
 */
#include <QAbstractEventDispatcher>
#include <QElapsedTimer>
#include <QHBoxLayout>
#include <QLabel>
#include <QMainWindow>
#include <QPainter>
#include <QPointer>
#include <QStatusBar>
#include "platform/ui/frame.h"
#include "platform/ui/peer.h"
#include "platform/ui/picture.h"

namespace {
enum : int { ID_STATUS_BAR = 59393 };
/// A status that is cut off may mislead ("NO ALARMS"): where there is no room its heading goes first.
struct StatusText : QLabel {
    using QLabel::QLabel;
    // Without a colon indexOf() gives -1, so mid(0) keeps the whole text; "ALARMS: NONE" gives
    // "NONE".
    QString Status() const { return text().mid(text().indexOf(':') + 1).trimmed(); }
    // The layout may squeeze the label to the width of its status, which makes the heading the
    // part that gives way.
    QSize minimumSizeHint() const override {
        return {fontMetrics().horizontalAdvance(Status()) + 1, sizeHint().height()};
    }
    void paintEvent(QPaintEvent*) override {
        const QString shown = fontMetrics().horizontalAdvance(text()) > width() ? Status() : text();
        QPainter(this).drawText(rect(), Qt::AlignVCenter, fontMetrics().elidedText(shown, Qt::ElideRight, width()));
    }
};
struct Pane : QWidget {
    Pane(QWidget* parent, int id) : QWidget(parent), id(id), icon(new QLabel(this)), text(new StatusText(this)) {
        auto* across = new QHBoxLayout(this);
        across->setContentsMargins(6, 0, 6, 0);
        across->addWidget(icon);
        across->addWidget(text);
        icon->hide();
        text->setTextFormat(Qt::PlainText);
    }
    int id;
    QLabel *icon, *text;
};
// Null for an index out of range, which ends the loop in CommandToIndex and makes the other
// callers do nothing. The cast relies on SetIndicators giving this name to Panes alone.
Pane* PaneOf(const Peer& bar, int index) {
    const auto all = bar.widget->findChildren<QWidget*>("pane", Qt::FindDirectChildrenOnly);
    return index >= 0 && index < all.size() ? static_cast<Pane*>(all[index]) : nullptr;
}
}  // namespace

bool CStatusBar::Create(CMDIFrameWnd& frame) {
    With(frame, [&](Peer& p) {
        QStatusBar* bar = static_cast<QMainWindow*>(p.widget)->statusBar();
        bar->setMinimumWidth(1);  // else its panes decide how narrow the window can be
        MakePeer(*this, bar, &p, ID_STATUS_BAR);
    });
    return bool(GetSafeHwnd());
}
void CStatusBar::SetIndicators(std::initializer_list<int> ids) {
    With(*this, [&](Peer& p) {
        auto* bar = static_cast<QStatusBar*>(p.widget);
        for (int id : ids) {
            auto* pane = new Pane(bar, id);
            pane->setObjectName("pane");
            // A long message leaves the others no headings, and is cut off after that.
            id ? bar->addPermanentWidget(pane) : bar->addWidget(pane, 1);
        }
    });
}
int CStatusBar::CommandToIndex(int id) const {
    return With(*this, -1, [&](Peer& p) {
        for (int i = 0; const Pane* pane = PaneOf(p, i); ++i)
            if (pane->id == id) return i;
        return -1;
    });
}
void CStatusBar::SetPaneText(int index, const CString& s) {
    With(*this, [&](Peer& p) {
        Pane* pane = PaneOf(p, index);
        if (!pane) return;
        pane->text->setText(Q(s));
        // The tag makes Qt read the tip as rich text and keep it on one line, so the text itself
        // must be escaped.
        pane->setToolTip(Q(s).toHtmlEscaped().prepend("<nobr>"));
    });
}
CString CStatusBar::GetPaneText(int index) const {
    return With(*this, CString(), [&](Peer& p) {
        const Pane* pane = PaneOf(p, index);
        const QString message = static_cast<QStatusBar*>(p.widget)->currentMessage();
        return !pane ? CString() : FromQ(!index && !message.isEmpty() ? message : pane->text->text());
    });
}
void CStatusBar::SetPaneIcon(int index, int picture) {
    With(*this, [&](Peer& p) {
        Pane* pane = PaneOf(p, index);
        if (!pane) return;
        pane->icon->setPixmap(PixmapOf(picture, pane->fontMetrics().height()));
        pane->icon->setVisible(picture);
    });
}

static struct {
    // Becomes null with the bar, and both users test it.
    QPointer<QStatusBar> bar;
    QString text;
    DWORD afterMs;
    QElapsedTimer sinceMove;
} g_standstill;

static void OnLoopMoves() {
    auto& s = g_standstill;
    if (IsPainting()) return;
    s.sinceMove.start();
    // Another message that has replaced this one stays.
    if (s.bar && s.bar->currentMessage() == s.text) s.bar->clearMessage();
}
void CStatusBar::ExplainStandstills(const CString& text, DWORD afterMs) {
    With(*this, [&](Peer& p) {
        g_standstill = {static_cast<QStatusBar*>(p.widget), Q(text), afterMs, {}};
        g_standstill.sinceMove.start();
        // With the bar's widget as context, the connection ends when the bar is destroyed.
        QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::awake, p.widget, OnLoopMoves);
    });
}
void ExplainStandstill() {
    const auto& s = g_standstill;
    if (!s.bar || !s.sinceMove.hasExpired(s.afterMs)) return;
    s.bar->showMessage(s.text);
    // Draws at once: an update() would wait for the event loop, which is what stands still.
    s.bar->repaint();
}
