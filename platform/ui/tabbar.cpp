/*
 * A tab bar that breaks its tabs into rows, which QTabBar itself doesn't do. Places() lays the
 * tabs out for a given width, and the size hints, the mouse and the painting all go by it, so a
 * click meets the tab that is seen. The base class knows nothing of these places, so its mouse and
 * paint handlers are replaced and not called. A resize stores the new width, and a change in the
 * height that it needs is passed on to the layout.
 */
#include "platform/ui/tabbar.h"
#include <QMouseEvent>
#include <QStyleOptionTab>
#include <QStylePainter>
#include <QTabBar>
#include <algorithm>
#include "platform/ui/controls.h"
#include "platform/ui/look.h"
#include "platform/ui/peer.h"

namespace {
constexpr int kRowWidth = 64;  // in heights of the font, where there is room

class TabBar : public QTabBar {
public:
    explicit TabBar(QWidget* parent) : QTabBar(parent) {
        setExpanding(false);
        setDocumentMode(true);
        setUsesScrollButtons(false);
        setElideMode(Qt::ElideNone);
        setMouseTracking(true);
    }
    QSize sizeHint() const override {
        // The width is what the bar would like, the height is what the rows need at the width it
        // has.
        return {Bounds(kRowWidth * fontMetrics().height()).width(), Bounds(m_rowWidth).height()};
    }
    QSize minimumSizeHint() const override {
        return sizeHint().boundedTo({kRowWidth / 3 * fontMetrics().height(), QWIDGETSIZE_MAX});
    }

private:
    QRect Bounds(int rowWidth) const {
        QRect all(0, 0, 0, 0);
        for (const QRect& place : Places(rowWidth)) all |= place;
        return all;
    }
    std::vector<QRect> Places(int rowWidth) const {
        std::vector<QRect> places;
        QPoint at;
        for (int i = 0; i < count(); ++i) {
            const QSize size = tabSizeHint(i);
            // A tab at the start of a row never wraps, so one wider than the row leaves no empty
            // row. In a width of 250, tabs 100 wide stand two to a row.
            if (at.x() && at.x() + size.width() > rowWidth) at = {0, at.y() + size.height()};
            places.emplace_back(at, size);
            at.rx() += size.width();
        }
        return places;
    }
    int TabAt(QPoint point) const {
        const std::vector<QRect> places = Places(m_rowWidth);
        const auto found = std::ranges::find_if(places, [&](const QRect& r) { return r.contains(point); });
        return found == places.end() ? -1 : int(found - places.begin());
    }
    void resizeEvent(QResizeEvent* e) override {
        const int before = sizeHint().height();
        m_rowWidth = width();
        // Asked only when the height changes, so an ordinary resize doesn't set off another
        // layout.
        if (sizeHint().height() != before) updateGeometry();
        QTabBar::resizeEvent(e);
    }
    void Hover(int tab) {
        if (std::exchange(m_hovered, tab) != tab) update();
    }
    void mousePressEvent(QMouseEvent* e) override {
        if (const int tab = TabAt(e->pos()); e->button() == Qt::LeftButton && tab >= 0) setCurrentIndex(tab);
    }
    // The base class would look for the tab in its own single row.
    void mouseReleaseEvent(QMouseEvent*) override {}
    void mouseMoveEvent(QMouseEvent* e) override { Hover(TabAt(e->pos())); }
    void leaveEvent(QEvent*) override { Hover(-1); }
    void wheelEvent(QWheelEvent* e) override { e->ignore(); }  // each tab on the way would read its page
    void paintEvent(QPaintEvent*) override {
        QStylePainter painter(this);
        const Peer* peer = FindByWidget(this);
        const std::vector<QRect> places = Places(m_rowWidth);
        for (int i = 0; i < count(); ++i) {
            QStyleOptionTab o;
            initStyleOption(&o, i);
            // initStyleOption() fills in the base class's place for the tab, so it is replaced.
            o.rect = places[std::size_t(i)];
            o.text = tabText(i);
            o.state.setFlag(QStyle::State_MouseOver, i == m_hovered);
            if (COLORREF c = 0; peer && static_cast<CTabCtrl*>(peer->object)->GetItemColor(i, c)) Tint(o.palette, c);
            painter.drawControl(QStyle::CE_TabBarTab, o);
        }
    }
    // Until the first resize the rows are reckoned at the preferred width.
    int m_hovered = -1, m_rowWidth = kRowWidth * fontMetrics().height();
};
}  // namespace

QTabBar* NewTabBar(QWidget* parent) { return new TabBar(parent); }
