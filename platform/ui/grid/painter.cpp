/*
 * Lays out a grid and draws it through a QPainter. The sizes are first summed into edges, then the
 * constructor wraps the texts and pushes the edges below them down where they need more room.
 * Pages and Draw both work from these final edges, so the cuts agree with what is drawn. The grid
 * is only referenced and must outlive its painter.
 */
#include "platform/ui/grid/painter.h"
#include <QPainter>
#include <QTextLayout>
#include <algorithm>
#include "platform/ui/peer.h"
#include "platform/ui/picture.h"

namespace {
constexpr int kPadding = 2, kChartFont = 12;

/// Without hinting a text is as wide on paper as on the screen, and wraps alike.
QFont FontOf(int pixels, bool bold = false, bool underlined = false) {
    QFont font("Arial");
    font.setPixelSize(pixels);
    font.setBold(bold);
    font.setUnderline(underlined);
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
}

struct WrappedText : QTextLayout {
    WrappedText(const Grid::Cell& cell, int width)
        : QTextLayout(Q(cell.text).remove('\r').replace('\n', QChar::LineSeparator),
                      FontOf(cell.font.height * 4 / 5, cell.font.bold, cell.font.underlined)) {
        constexpr Qt::AlignmentFlag kAligns[] = {Qt::AlignLeft, Qt::AlignHCenter, Qt::AlignRight};
        QTextOption option(kAligns[int(cell.align)]);
        option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        setTextOption(option);
        beginLayout();
        for (QTextLine line = createLine(); line.isValid(); line = createLine()) {
            line.setLineWidth(std::max(1, width - 2 * kPadding));
            line.setPosition({kPadding, double(height)});
            // Two lines of font height 16 take 30 pixels.
            height += cell.font.height - 1;
        }
        endLayout();
    }
    int height = 0;
};

void DrawPicture(QPainter& painter, int id, const CRect& box, Grid::Align align) {
    const Picture* picture = FindPicture(id);
    if (!picture) return;
    const QSize size = QSize(picture->size.x, picture->size.y).scaled(box.Width(), box.Height(), Qt::KeepAspectRatio);
    // Left, Center and Right count 0, 1 and 2: in a box 100 wide, a picture scaled to 40 moves by
    // 0, 30 or 60.
    const int left = box.left + (box.Width() - size.width()) * int(align) / 2;
    CDC(painter, box).DrawPicture(id, {left, box.top, left + size.width(), box.top + size.height()});
}

std::vector<int> Edges(const std::vector<int>& sizes) {
    std::vector<int> edges{0};
    for (int size : sizes) edges.push_back(edges.back() + size);
    return edges;
}
// Sizes 50 and 30 give the edges 0, 50 and 80, so number 3 is the grid's end. Higher numbers are
// held there, which cuts a span to the grid.
int Edge(const std::vector<int>& edges, int number) {
    return edges[std::size_t(std::clamp(number, 1, int(edges.size())) - 1)];
}
}  // namespace

CString Grid::Text(int column, int row) const {
    for (const Cell& c : cells)
        if (column >= c.column && column < c.column + c.columns && row >= c.row && row < c.row + c.rows) return c.text;
    return {};
}

GridPainter::GridPainter(const Grid& grid) : m_grid(grid), m_lefts(Edges(grid.widths)), m_tops(Edges(grid.heights)) {
    for (const Grid::Cell& cell : grid.cells) {
        const CRect box = Box(cell);
        // Measured against the box as earlier cells have left it. A text of 30 in a row of 20
        // moves the edges from the end of its span on by 10; a later text of 25 in that row then
        // lacks nothing.
        const int lacking = cell.text.empty() ? 0 : WrappedText(cell, box.Width()).height - box.Height();
        if (lacking <= 0) continue;
        const int below = std::clamp(cell.row + cell.rows, 1, int(m_tops.size()));
        for (auto top = m_tops.begin() + below - 1; top != m_tops.end(); ++top) *top += lacking;
    }
}

int GridPainter::Top(int row) const { return Edge(m_tops, row); }
CRect GridPainter::Box(const Grid::Cell& c) const {
    return {Edge(m_lefts, c.column), Top(c.row), Edge(m_lefts, c.column + c.columns), Top(c.row + c.rows)};
}

std::vector<GridPainter::Page> GridPainter::Pages(double height) const {
    std::vector<Page> pages;
    for (int row = 1, end; row < All().end; row = end) {
        end = row + 1;
        // `end` moves while the loop runs, so overlapping spans chain into one block: spans over
        // rows 2 to 3 and 3 to 4 keep rows 2 to 4 together.
        for (int inside = row; inside < end; ++inside)
            for (const Grid::Cell& c : m_grid.cells)
                if (c.row == inside) end = std::min(std::max(end, c.row + c.rows), All().end);
        // Only a block's first row can begin a page; a break set further inside has no effect. A
        // block higher than the page gets one of its own and runs over its end.
        if (pages.empty() || std::ranges::count(m_grid.pageBreaks, row) || Top(end) - Top(pages.back().first) > height)
            pages.push_back({row, end});
        pages.back().end = end;
    }
    return pages;
}

void GridPainter::Draw(QPainter& painter, Page page) const {
    painter.save();
    painter.translate(0, -Top(page.first));
    for (const Grid::Cell& cell : m_grid.cells) {
        if (cell.row < page.first || cell.row >= page.end) continue;
        const CRect box = Box(cell);
        painter.setPen(Qt::black);
        if (cell.lineAbove) painter.drawLine(box.left, box.top, box.right, box.top);
        WrappedText(cell, box.Width()).draw(&painter, QPointF(box.left, box.top));
        if (cell.picture) DrawPicture(painter, cell.picture, box, cell.align);
        if (cell.chart) {
            painter.setFont(FontOf(kChartFont));
            DrawChart(painter, box, *cell.chart);
        }
    }
    painter.restore();
}
