// Drawing, and the program's pictures: icons, lamps and bitmaps are drawn by code and follow the font's size.
#pragma once
#include "platform/ui/window.h"
#include <span>

class QPainter;

class CDC {
public:
    explicit CDC(QPainter& painter, const CRect& area) : m_painter(painter), m_area(area) {}
    CRect GetArea() const { return m_area; }
    QPainter& GetPainter() const { return m_painter; }  ///< for platform/ui
    void FillSolidRect(const CRect&, COLORREF);
    void FillEllipse(const CRect&, COLORREF fill, COLORREF edge);
    void Line(CPoint from, CPoint to, COLORREF, int width = 1);
    void FillPolygon(std::span<const CPoint>, COLORREF);
    void SetTextColor(COLORREF);
    void SetFont(const CFont&);
    void TextOut(int x, int y, const CString&);  ///< x, y: its top left
    CPoint GetTextExtent(const CString&) const;
    void DrawPicture(int id, const CRect&);
    void StretchPixels(const CRect&, std::span<const COLORREF> pixels, CPoint size);  ///< rows from the top

private:
    QPainter& m_painter;
    CRect m_area;
};

/// Drawn in a field of `size` units, which is scaled to where it is shown.
struct Picture {
    int id;
    CPoint size;
    int height;  ///< pixels beside a text that is 13 high
    void (*draw)(CDC&);
};
/// Makes pictures known by their number. The table must live as long as the program; a number given again replaces.
void AddPictures(std::span<const Picture>);
const Picture* FindPicture(int id);
