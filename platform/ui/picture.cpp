/*
 * Draws on a QPainter in terms of COLORREF and CRect, and keeps the map of pictures that are drawn
 * by functions. AddPictures fills the map and FindPicture reads it, so a picture has to be added
 * before an icon or control asks for it. PixmapOf, SetIcon and CPicture all come down to
 * DrawPicture, which runs the picture's function on the same painter, moved and scaled to the
 * target.
 */
#include "platform/ui/picture.h"
#include <QApplication>
#include <QPainter>
#include <QPixmap>
#include <QWidget>
#include <map>
#include "platform/ui/app.h"
#include "platform/ui/frame.h"
#include "platform/ui/peer.h"

// Red is the lowest byte: 0x0000FF gives pure red, 0xFF0000 pure blue.
QColor ColorOf(COLORREF c) { return QColor(int(c & 255), int(c >> 8 & 255), int(c >> 16 & 255)); }
static QRect Rect(const CRect& r) { return QRect(r.left, r.top, r.Width(), r.Height()); }

void CDC::FillSolidRect(const CRect& r, COLORREF c) { m_painter.fillRect(Rect(r), ColorOf(c)); }
void CDC::FillEllipse(const CRect& r, COLORREF fill, COLORREF edge) {
    m_painter.setRenderHint(QPainter::Antialiasing);
    m_painter.setPen(ColorOf(edge));
    m_painter.setBrush(ColorOf(fill));
    m_painter.drawEllipse(QRectF(Rect(r)).adjusted(.5, .5, -.5, -.5));
}
void CDC::Line(CPoint a, CPoint b, COLORREF c, int width) {
    m_painter.setPen(QPen(ColorOf(c), width));
    m_painter.drawLine(a.x, a.y, b.x, b.y);
}
void CDC::FillPolygon(std::span<const CPoint> points, COLORREF c) {
    QPolygon shape;
    for (const CPoint& p : points) shape << QPoint(p.x, p.y);
    m_painter.setRenderHint(QPainter::Antialiasing);
    m_painter.setPen(Qt::NoPen);
    m_painter.setBrush(ColorOf(c));
    m_painter.drawPolygon(shape);
}
// The text colour is the painter's pen, which FillEllipse, Line and FillPolygon replace too: set
// it after them and before TextOut.
void CDC::SetTextColor(COLORREF c) { m_painter.setPen(ColorOf(c)); }
void CDC::SetFont(const CFont& font) {
    QFont f = m_painter.font();
    if (font.points) f.setPointSize(font.points);
    f.setBold(font.bold);
    m_painter.setFont(f);
}
void CDC::TextOut(int x, int y, const CString& s) { m_painter.drawText(x, y + m_painter.fontMetrics().ascent(), Q(s)); }
CPoint CDC::GetTextExtent(const CString& s) const {
    const QFontMetrics m = m_painter.fontMetrics();
    return {m.horizontalAdvance(Q(s)), m.height()};
}
void CDC::DrawPicture(int id, const CRect& r) {
    const Picture* p = FindPicture(id);
    if (!p) return;
    // The picture's function may change pen, brush and font; the caller gets its own back.
    m_painter.save();
    m_painter.translate(r.left, r.top);
    // 32 by 32 units in a rectangle of 64 by 16 are scaled by 2 and by 0.5: the rectangle decides,
    // proportions aren't kept.
    m_painter.scale(double(r.Width()) / p->size.x, double(r.Height()) / p->size.y);
    CDC dc(m_painter, {0, 0, p->size.x, p->size.y});
    p->draw(dc);
    m_painter.restore();
}
void CDC::StretchPixels(const CRect& r, std::span<const COLORREF> pixels, CPoint size) {
    if (size.x <= 0 || size.y <= 0 || pixels.size() < std::size_t(size.x) * std::size_t(size.y)) return;
    m_painter.setRenderHint(QPainter::SmoothPixmapTransform);
    // QImage uses the caller's pixels without a copy; they are needed only until this call
    // returns.
    m_painter.drawImage(Rect(r), QImage(reinterpret_cast<const uchar*>(pixels.data()), size.x, size.y, size.x * 4,
                                        QImage::Format_RGBX8888));
}

static std::map<int, const Picture*>& Pictures() {
    static std::map<int, const Picture*> all;
    return all;
}
void AddPictures(std::span<const Picture> pictures) {
    for (const Picture& p : pictures) Pictures()[p.id] = &p;
}
const Picture* FindPicture(int id) {
    const auto it = Pictures().find(id);
    return it == Pictures().end() ? nullptr : it->second;
}
QPixmap PixmapOf(int id, int height) {
    const Picture* p = FindPicture(id);
    if (!p) return {};
    // Height 0 takes the picture's own. 32 by 32 units at height 16 give a scale of 0.5, and at a
    // device ratio of 2 a pixmap of 32 by 32 real pixels.
    const double scale = double(height ? height : p->height) / p->size.y, device = qApp->devicePixelRatio();
    const QSize size(int(p->size.x * scale), int(p->size.y * scale));
    QPixmap pixmap(size * device);
    pixmap.setDevicePixelRatio(device);
    pixmap.fill(Qt::transparent);
    QPainter painter(&pixmap);
    CDC dc(painter, {0, 0, size.width(), size.height()});
    dc.DrawPicture(id, dc.GetArea());
    return pixmap;
}

void CWnd::SetIcon(int id) {
    With(*this, [&](Peer& p) {
        p.widget->setWindowIcon(PixmapOf(id, 64));
        if (!p.parent && AfxGetApp()->m_pMainWnd == this) QApplication::setWindowIcon(p.widget->windowIcon());
    });
}
void CPicture::SetPicture(int id) {
    m_picture = id;
    With(*this, [&](Peer& p) {
        if (const Picture* picture = FindPicture(id)) {
            // A height of 16 beside a font 26 high becomes 32. An unknown number leaves the size
            // as it was.
            const int height = picture->height * p.widget->fontMetrics().height() / 13;
            p.widget->setFixedSize(height * picture->size.x / picture->size.y, height);
        }
        p.widget->update();
    });
}
bool CPicture::OnDraw(CDC& dc) {
    dc.DrawPicture(m_picture, dc.GetArea());
    return true;
}
