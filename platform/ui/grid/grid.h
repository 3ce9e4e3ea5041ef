// A sheet of texts and pictures in rows and columns, as plain data. One painter draws it on the screen and on paper.
#pragma once
#include "platform/ui/chart/chart.h"

/// Columns and rows count from 1. Sizes are pixels of a screen with 96 to the inch.
struct Grid {
    struct Font {
        int height = 16;  ///< of a line
        bool bold = false, underlined = false;
    };
    enum class Align { Left, Center, Right };
    struct Cell {
        int column, row;
        int columns = 1, rows = 1;  ///< its span, which may reach beyond the grid
        CString text = {};          ///< wraps; its row grows when it needs more room
        Font font = {};
        Align align = Align::Left;
        bool lineAbove = false;
        int picture = 0;  ///< of the program's picture table
        std::optional<Chart> chart = {};
    };
    std::vector<int> widths, heights;
    std::vector<Cell> cells;
    std::vector<int> pageBreaks;  ///< rows that begin a page

    CString Text(int column, int row) const;  ///< of the cell whose span covers that place
};

/// On the default printer, with `lp`; without one it asks for a file and writes a PDF. The sheet shrinks in steps of
/// 2.5 % until it fits on `mostPages`. S_FALSE: the user gave no file.
HRESULT PrintGrid(const Grid&, const CString& job, int mostPages, CWnd* parent = nullptr);

/// In a template: Row(Ctl<CGridCtrl>(id, L"", Fill)). Scrolls.
class CGridCtrl : public CWnd {
public:
    Native GetNative() const override { return Native::Picture; }
    void SetGrid(std::optional<Grid>);  ///< none: an empty frame
    const std::optional<Grid>& GetGrid() const { return m_grid; }
    void OnAttach(const CString&) override;

private:
    std::optional<Grid> m_grid;
};
