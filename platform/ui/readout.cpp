/*
 * Shows measured values and banners in widgets that paint themselves, and marks controls as stale
 * or unknown. A value reaches a readout as its window title; the change asks for a repaint, and
 * paintEvent picks plate, sign, font and pen from the title, the enabled state and the peer's
 * stale flag before DrawDigits sets the text. A banner draws its plate and sign first and leaves
 * the text to QLabel. The stale flag lives in the Peer, the unknown one in a property of the
 * widget.
 */
#include "platform/ui/readout.h"
#include <QLabel>
#include <QPainter>
#include "platform/ui/lights.h"
#include "platform/ui/look.h"
#include "platform/ui/peer.h"

namespace {
// The empty area does no harm, as DrawPicture goes by the rectangle it is given.
void DrawSign(QPainter& painter, int picture, QPoint at, int size) {
    CDC(painter, {}).DrawPicture(picture, {at.x(), at.y(), at.x() + size, at.y() + size});
}

/// Sets its digits in cells of one width, whatever the font: a number that changes doesn't jitter.
/// Its text is its title; a label would lay the screen out anew for each value.
class ReadoutWidget : public QWidget {
public:
    // The style fixes the width in digits for good; Wide wins if Narrow is set too.
    ReadoutWidget(QWidget* parent, unsigned style)
        : QWidget(parent),
          m_digits(style & Wide     ? 24
                   : style & Narrow ? 6
                                    : 12) {
        connect(this, &QWidget::windowTitleChanged, this, [this] { update(); });
        setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    }
    QSize sizeHint() const override {
        // The title plays no part here, so a new value never changes the layout.
        return {m_digits * Cell(QFontMetrics(DigitFont())) + 2 * Margin(), ControlHeight(fontMetrics())};
    }
    QSize minimumSizeHint() const override { return sizeHint(); }

private:
    void paintEvent(QPaintEvent*) override;
    int Margin() const { return fontMetrics().height() / 2; }
    QFont DigitFont() const {
        QFont f = font();
        f.setPointSizeF(f.pointSizeF() * 1.15);
        f.setWeight(QFont::DemiBold);
        return f;
    }
    static int Cell(const QFontMetrics& m) {
        int widest = 0;
        for (char digit = '0'; digit <= '9'; ++digit)
            widest = std::max(widest, m.horizontalAdvance(QLatin1Char(digit)));
        return widest;
    }
    void DrawDigits(QPainter&, const QRect&) const;
    const int m_digits;
};

void ReadoutWidget::paintEvent(QPaintEvent*) {
    const LookColors& colors = Colors();
    const Peer* p = FindByWidget(this);
    // Live means known, present and enabled; if one of these is missing, the text is muted and of
    // normal weight.
    const bool stale = p && p->stale, live = !stale && !windowTitle().isEmpty() && isEnabled();
    QPainter painter(this);
    // A colour set on the peer goes before the live and quiet ones.
    DrawPlate(painter, rect(), p && p->color ? palette().base().color() : live ? colors.live : colors.quiet);
    QRect room = rect().adjusted(Margin(), 0, -Margin(), 0);
    if (stale) {
        const int sign = fontMetrics().height() * 4 / 5;
        DrawSign(painter, LightWarning, {room.left(), (height() - sign) / 2}, sign);
        // The sign takes its room from the left, and the digits stay at the right edge. With a
        // font 15 high the sign is 12 wide and the text's room begins 15 further right.
        room.setLeft(room.left() + sign + Margin() / 2);
    }
    QFont f = DigitFont();
    if (!live) f.setWeight(QFont::Normal);
    f.setItalic(stale && !windowTitle().isEmpty());
    painter.setFont(f);
    painter.setPen(live ? colors.text : colors.muted);
    if (windowTitle().isEmpty())
        painter.drawText(room, Qt::AlignRight | Qt::AlignVCenter, stale || !isEnabled() ? "–" : "· · ·");
    else
        DrawDigits(painter, room);
}
void ReadoutWidget::DrawDigits(QPainter& painter, const QRect& room) const {
    const QFontMetrics m = painter.fontMetrics();
    const int cell = Cell(m);
    const auto advance = [&](QChar c) { return c.isDigit() ? cell : m.horizontalAdvance(c); };
    int needed = 0;
    for (const QChar c : windowTitle()) needed += advance(c);
    // The origin moves to the right edge at half height, so that scaling shrinks the text towards
    // that point and it stays right-aligned.
    painter.translate(room.right() + 1, height() / 2.0);
    if (needed > room.width()) {  // a number that is cut off would be another number
        // A text of 120 in a room of 90 is drawn at 0.75 of its size.
        const double scale = double(room.width()) / needed;
        painter.scale(scale, scale);
    }
    // From -needed the cells run up to 0, the right edge. Each digit is centred in its cell, while
    // other characters take their own width.
    int x = -needed;
    for (const QChar c : windowTitle()) {
        painter.drawText(QPointF(x + (advance(c) - m.horizontalAdvance(c)) / 2, m.capHeight() / 2.0), c);
        x += advance(c);
    }
}

class BannerWidget : public QLabel {
public:
    BannerWidget(QWidget* parent, bool isTrouble) : QLabel(parent), m_isTrouble(isTrouble) {
        const int unit = fontMetrics().height();
        setTextFormat(Qt::PlainText);
        setWordWrap(true);
        // The wide left margin holds the sign: at a font height of 12 it is 30, and the sign
        // reaches from 8 to 23.
        setContentsMargins(unit * 5 / 2, unit / 2, unit / 2, unit / 2);
    }
    QSize sizeHint() const override { return {fontMetrics().height() * 12, fontMetrics().height() * 2}; }
    QSize minimumSizeHint() const override { return sizeHint(); }
    bool hasHeightForWidth() const override { return true; }  // a label that has never had a text has none
    /// Where room is kept it is the same for all texts of usual length: another one moves nothing.
    int heightForWidth(int width) const override {
        constexpr int kUsualCharacters = 140;
        const QMargins edges = contentsMargins();
        // At least 1, because a width smaller than the margins would lead to a division by zero or
        // less.
        const int line = std::max(1, width - edges.left() - edges.right());
        // Rounded up: characters 7 wide make 980, which in lines of 300 gives 4.
        const int lines = (kUsualCharacters * fontMetrics().averageCharWidth() + line - 1) / line;
        const int usual = lines * fontMetrics().lineSpacing() + edges.top() + edges.bottom();
        return std::max(QLabel::heightForWidth(width), sizePolicy().retainSizeWhenHidden() ? usual : 0);
    }

private:
    void showEvent(QShowEvent* e) override {
        if (m_isTrouble) raise();  // above the notices in its place
        QLabel::showEvent(e);
    }
    void paintEvent(QPaintEvent* e) override {
        const Peer* p = FindByWidget(this);
        // For a notice the peer's colour is only a flag: the red drawn is the one from Colors().
        const bool isFailure = p && p->color;
        const QColor color = isFailure ? Colors().bad : m_isTrouble ? Colors().warning : Colors().accent;
        const int unit = fontMetrics().height(), sign = unit * 5 / 4;
        {
            // This painter has to end before QLabel::paintEvent opens its own on the same widget.
            QPainter painter(this);
            DrawPlate(painter, rect(), Mix(Colors().card, color, m_isTrouble || isFailure ? .24 : .12),
                      Mix(Colors().card, color, .7));
            DrawSign(painter,
                     isFailure     ? LightBad
                     : m_isTrouble ? LightWarning
                                   : LightNotice,
                     {unit * 2 / 3, (height() - sign) / 2}, sign);
        }
        QLabel::paintEvent(e);
    }
    const bool m_isTrouble;
};
}  // namespace

QWidget* NewReadout(QWidget* parent, unsigned style) { return new ReadoutWidget(parent, style); }
QLabel* NewBanner(QWidget* parent, bool isTrouble) { return new BannerWidget(parent, isTrouble); }

void MarkStale(CWnd& w, bool stale) {
    With(w, [&](Peer& p) {
        // The exchange stores the new state and yields the old one; a repeated mark costs no
        // repaint.
        if (std::exchange(p.stale, stale) == stale) return;
        ShowColor(p);
        p.widget->update();
    });
}
bool IsStale(const CWnd& w) {
    return With(w, false, [](Peer& p) { return p.stale; });
}
void MarkUnknown(CWnd& w, bool unknown) {
    With(w, [&](Peer& p) {
        if (p.widget->property(kUnknown).toBool() == unknown) return;
        p.widget->setProperty(kUnknown, unknown);
        p.widget->update();
    });
}
bool IsUnknown(const CWnd& w) {
    return With(w, false, [](Peer& p) { return p.widget->property(kUnknown).toBool(); });
}
