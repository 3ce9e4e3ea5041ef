/*
 * Shows a grid on the screen as a white sheet inside a scroll area. OnAttach makes the area;
 * SetGrid finds it there and puts a new sheet in, or an empty widget when there is no grid, and
 * the area deletes the one it held.
 */
#include <QPainter>
#include <QScrollArea>
#include <QVBoxLayout>
#include "platform/ui/grid/painter.h"
#include "platform/ui/peer.h"

namespace {
constexpr int kMargin = 10;

struct Paper : QWidget {
    explicit Paper(const Grid& shown) : grid(shown), sheet(grid) {
        setFixedSize(sheet.Width() + 2 * kMargin, sheet.Height() + 2 * kMargin);
    }
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.fillRect(rect(), Qt::white);
        painter.translate(kMargin, kMargin);
        sheet.Draw(painter, sheet.All());
    }
    // Declared before `sheet`, which is built from this copy and keeps a reference to it.
    const Grid grid;
    const GridPainter sheet;
};
}  // namespace

void CGridCtrl::OnAttach(const CString&) {
    With(*this, [](Peer& p) {
        auto* area = new QScrollArea;
        area->setAlignment(Qt::AlignHCenter);
        area->setBackgroundRole(QPalette::Mid);
        area->setMinimumSize(810, 22 * p.widget->fontMetrics().height());
        auto* layout = new QVBoxLayout(p.widget);
        layout->setContentsMargins({});
        layout->addWidget(area);
    });
}

void CGridCtrl::SetGrid(std::optional<Grid> grid) {
    m_grid = std::move(grid);
    With(*this,
         [&](Peer& p) { p.widget->findChild<QScrollArea*>()->setWidget(m_grid ? new Paper(*m_grid) : new QWidget); });
}
