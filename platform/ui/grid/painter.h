// Where a grid's rows lie once its texts have been wrapped, and the drawing of them; for platform/ui only.
#pragma once
#include "platform/ui/grid/grid.h"

class GridPainter {
public:
    explicit GridPainter(const Grid&);
    int Width() const { return m_lefts.back(); }
    int Height() const { return m_tops.back(); }
    /// The rows from `first` to before `end`, with the first at the top.
    struct Page {
        int first, end;
    };
    Page All() const { return {1, int(m_tops.size())}; }
    std::vector<Page> Pages(double height) const;  ///< no page ends inside of a span
    void Draw(QPainter&, Page) const;

private:
    CRect Box(const Grid::Cell&) const;
    int Top(int row) const;
    const Grid& m_grid;
    std::vector<int> m_lefts, m_tops;  // one more than there are columns and rows
};
