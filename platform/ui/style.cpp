// How controls and child windows are drawn: flat, and measured by the font. What isn't here is Fusion's.
#include <QPainter>
#include <QProxyStyle>
#include <QScreen>
#include <QStyleOption>
#include <QWidget>
#include "platform/ui/look.h"

namespace {
// Flags may be joined with |, and any one of them is then enough.
bool Has(const QStyleOption& o, QStyle::State state) { return bool(o.state & state); }
bool IsEnabled(const QStyleOption& o) { return Has(o, QStyle::State_Enabled); }
// Focus that came by mouse doesn't count: Qt sets the second flag once the keyboard has been used
// to move about.
bool HasKeyFocus(const QStyleOption& o) {
    return Has(o, QStyle::State_HasFocus) && Has(o, QStyle::State_KeyboardFocusChange);
}
// A disabled default button doesn't count, so it gets the plain fill, edge and text colour.
bool IsDefault(const QStyleOption& o) {
    const auto* button = qstyleoption_cast<const QStyleOptionButton*>(&o);
    return button && (button->features & QStyleOptionButton::DefaultButton) && IsEnabled(o);
}
// The order decides: a disabled control shows neither focus nor mouse, and focus wins over the
// mouse.
QColor EdgeOf(const QStyleOption& o) {
    if (!IsEnabled(o)) return Colors().line;
    if (Has(o, QStyle::State_HasFocus)) return Colors().accent;
    return Mix(o.palette.dark().color(), Colors().text, Has(o, QStyle::State_MouseOver) ? .3 : 0);
}
QFont Heading(QFont f) {
    f.setWeight(QFont::DemiBold);
    return f;
}

/// Lines through points that are given in tenths of `size`, from the middle of `r`.
void Stroke(QPainter& p, const QRect& r, double size, const QColor& color, std::initializer_list<QPointF> points,
            double width = 1.3) {
    // With size 20 the point {2.5, -1.9} lies 5 to the right of the middle and 3.8 above it, so a
    // mark keeps its shape at any font size.
    QPolygonF line;
    for (const QPointF& point : points) line << QRectF(r).center() + point * size / 10;
    p.save();
    p.setRenderHint(QPainter::Antialiasing);
    // The pen grows only above size 15: a width of 1.3 stays 1.3 at size 12 and becomes 2.6 at
    // size 30.
    p.setPen(QPen(color, width * std::max(1.0, size / 15), Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    p.drawPolyline(line);
    p.restore();
}

void DrawButton(const QStyleOption& o, QPainter& p) {
    // A button that is held down usually has the mouse over it as well, so the pressed state is
    // tested first.
    const double pressed = Has(o, QStyle::State_Sunken)                      ? .14
                           : IsEnabled(o) && Has(o, QStyle::State_MouseOver) ? .06
                                                                             : 0;
    const QColor fill = Mix(IsDefault(o) ? Colors().accent : o.palette.button().color(), Colors().text, pressed);
    DrawPlate(p, o.rect, fill, IsDefault(o) ? fill : EdgeOf(o));
    // The ring for the keyboard lies 2 pixels inside the edge. On a default button it can't be the
    // accent colour, which is already the fill.
    if (HasKeyFocus(o))
        DrawPlate(p, o.rect.adjusted(2, 2, -2, -2), {}, IsDefault(o) ? Colors().onAccent : Colors().accent, 2);
}
void DrawField(const QStyleOption& o, QPainter& p) {
    // A read-only field looks like part of its surroundings: quiet fill and an edge of the same
    // colour, until it has the focus. A tint cancels this, because the fill must then show the
    // tinted base colour.
    const bool plain = Has(o, QStyle::State_ReadOnly) && !IsTinted(o.palette);
    const QColor fill = plain ? Colors().quiet : o.palette.base().color();
    DrawPlate(p, o.rect, fill, plain && !Has(o, QStyle::State_HasFocus) ? fill : EdgeOf(o));
}
// `changes` tells whether the user can alter the mark. One that can't is drawn in the quiet and
// edge colours, so it doesn't invite a click.
void DrawMark(const QStyleOption& o, QPainter& p, bool round, bool changes) {
    const int size = o.rect.height();
    const bool on = Has(o, QStyle::State_On);
    const QColor ink = changes ? Colors().accent : Colors().edge,
                 fill = changes ? o.palette.base().color() : QColor(Colors().quiet);
    // Only an empty mark that can be changed has an edge that follows focus and mouse; the others
    // take the colour of their ink.
    DrawPlate(p, o.rect, on ? ink : fill, on || !changes ? ink : EdgeOf(o), round ? size / 2.0 : 3);
    const QColor mark = changes ? Colors().onAccent : Colors().text;
    // For a round mark of size 20 the inset is 6, which leaves a dot 8 wide with a radius of 10 -
    // 6 = 4, again a full circle.
    const int inset = size * 3 / 10;
    if (on && round) DrawPlate(p, o.rect.adjusted(inset, inset, -inset, -inset), mark, {}, size / 2.0 - inset);
    if (on && !round) Stroke(p, o.rect, size, mark, {{-2.4, .2}, {-.7, 1.9}, {2.5, -1.9}}, 1.7);
}
// A dash in place of the tick, for a check box whose state is neither on nor off.
void DrawUnknown(const QStyleOption& o, QPainter& p) {
    DrawPlate(p, o.rect, o.palette.base().color(), Colors().edge, 3);
    Stroke(p, o.rect, o.rect.height(), Colors().muted, {{-2, 0}, {2, 0}}, 1.7);
}
void DrawTab(const QStyleOption& o, QPainter& p) {
    const bool chosen = Has(o, QStyle::State_Selected);
    // A pixel on every side keeps neighbouring tabs apart, as they are laid out edge to edge.
    const QRect r = o.rect.adjusted(1, 1, -1, -1);
    // A tint is kept even when the tab is chosen, so there the edge and the strip below have to
    // show the choice.
    if (IsTinted(o.palette))
        DrawPlate(p, r, o.palette.window().color(), chosen ? Colors().accent : o.palette.dark().color());
    else if (chosen)
        DrawPlate(p, r, Colors().live, Colors().accent);
    else
        DrawPlate(p, r, Has(o, QStyle::State_MouseOver) ? Colors().line : Colors().quiet);
    // The strip takes the lowest eighth of the tab, but at least 3 pixels: 3 for a height of 26, 5
    // for a height of 40.
    if (chosen) p.fillRect(r.adjusted(1, r.height() - std::max(3, r.height() / 8), -1, 0), Colors().accent);
}
// Shared by title bars and the buttons of a maximized window in the menu bar. Whatever isn't
// close, minimize or restore gets the square of the maximize button.
void DrawWindowButton(QPainter& p, const QRect& r, int size, const QColor& ink, QStyle::SubControl button) {
    constexpr double d = 2.7;
    if (button == QStyle::SC_TitleBarCloseButton) {
        Stroke(p, r, size, ink, {{-d, -d}, {d, d}});
        Stroke(p, r, size, ink, {{-d, d}, {d, -d}});
    } else if (button == QStyle::SC_TitleBarMinButton)
        Stroke(p, r, size, ink, {{-d, d}, {d, d}});
    else if (button == QStyle::SC_TitleBarNormalButton)
        Stroke(p, r, size, ink, {{-d, 0}, {0, -d}, {d, 0}, {0, d}, {-d, 0}});
    else
        Stroke(p, r, size, ink, {{-d, -d}, {d, -d}, {d, d}, {-d, d}, {-d, -d}});
}
/// A card with its heading inside. A tint colours the heading alone.
void DrawBox(const QStyleOptionGroupBox& o, QPainter& p) {
    const int unit = o.fontMetrics.height();
    DrawPlate(p, o.rect, Colors().card, Colors().line, 6);
    p.save();
    // The bold font must be set before the title is measured, or the plate behind a tinted heading
    // would be cut for the thinner letters.
    p.setFont(Heading(p.font()));
    const QRect title(unit, unit / 2, p.fontMetrics().size(Qt::TextShowMnemonic, o.text).width(), unit);
    if (IsTinted(o.palette)) DrawPlate(p, title.adjusted(-4, -2, 4, 2), o.palette.window().color());
    p.setPen(IsEnabled(o) ? Colors().text : Colors().muted);
    p.drawText(title, Qt::AlignVCenter | Qt::TextShowMnemonic | Qt::TextDontClip, o.text);
    p.restore();
}

// Takes over the elements it has a case for and hands the rest to Fusion. Fusion's own drawing
// calls come back through these overrides: a check box passed on as CE_CheckBox still gets its box
// from PE_IndicatorCheckBox here. A new case therefore also changes the composite controls that
// use the element.
class FlatStyle : public QProxyStyle {
public:
    FlatStyle() : QProxyStyle("fusion") {}
    int pixelMetric(PixelMetric, const QStyleOption*, const QWidget*) const override;
    int styleHint(StyleHint, const QStyleOption*, const QWidget*, QStyleHintReturn*) const override;
    QSize sizeFromContents(ContentsType, const QStyleOption*, const QSize&, const QWidget*) const override;
    QRect subElementRect(SubElement, const QStyleOption*, const QWidget*) const override;
    void drawPrimitive(PrimitiveElement, const QStyleOption*, QPainter*, const QWidget*) const override;
    void drawControl(ControlElement, const QStyleOption*, QPainter*, const QWidget*) const override;
    void drawComplexControl(ComplexControl, const QStyleOptionComplex*, QPainter*, const QWidget*) const override;

private:
    void DrawTitleBar(const QStyleOptionTitleBar&, QPainter&, const QWidget*) const;
    void DrawScrollBar(const QStyleOptionComplex&, QPainter&, const QWidget*) const;
};

int FlatStyle::pixelMetric(PixelMetric m, const QStyleOption* o, const QWidget* w) const {
    // Without a widget there is no font to measure, so `text` is 0 and the cases that take the
    // larger value fall back to Fusion's.
    const int own = QProxyStyle::pixelMetric(m, o, w), text = w ? w->fontMetrics().height() : 0;
    switch (m) {
        case PM_IndicatorWidth:
        case PM_IndicatorHeight:
        case PM_ExclusiveIndicatorWidth:
        case PM_ExclusiveIndicatorHeight:
            // Check boxes and radio buttons grow with the font, to 18 pixels for a font 20 high,
            // and don't go below Fusion's size.
            return std::max(own, text * 9 / 10);
        case PM_TitleBarHeight:
            return std::max(own, text + 13);
        case PM_HeaderMargin:
            return text / 3 + 1;
        case PM_FocusFrameHMargin:  // between the columns of a table
            return w && w->inherits("QTreeView") ? text / 3 : own;
        case PM_MenuDesktopFrameWidth:
            // A menu without the property gets an inset of 0, as an invalid QVariant converts to
            // 0.
            return w ? w->property(kMenuInset).toInt() : own;
        // Tabs neither overlap nor rise when chosen. The tab bar places them edge to edge by their
        // size hints, and a shift would move them off those places.
        case PM_TabBarTabOverlap:
        case PM_TabBarTabShiftVertical:
            return 0;
        default:
            return own;
    }
}
int FlatStyle::styleHint(StyleHint h, const QStyleOption* o, const QWidget* w, QStyleHintReturn* more) const {
    if (h == SH_Menu_Scrollable) return 1;  // else it goes on in a second column
    const bool off = h == SH_EtchDisabledText || h == SH_WindowFrame_Mask ||
                     h == SH_ComboBox_Popup;  // it covers its box, and another click there chooses something
    return off ? 0 : QProxyStyle::styleHint(h, o, w, more);
}
QSize FlatStyle::sizeFromContents(ContentsType type, const QStyleOption* o, const QSize& inner,
                                  const QWidget* w) const {
    QSize size = QProxyStyle::sizeFromContents(type, o, inner, w);
    // Leaves three quarters of a line's height on each side of the text: a text 60 wide in a font
    // 20 high gets at least 90.
    if (type == CT_PushButton) size.setWidth(std::max(size.width(), inner.width() + o->fontMetrics.height() * 3 / 2));
    // Replaces Fusion's height, so that these four kinds line up in a row. Contents that are
    // taller than ControlHeight() still get their height and 2 pixels for the edge.
    if (type == CT_PushButton || type == CT_LineEdit || type == CT_ComboBox || type == CT_SpinBox)
        size.setHeight(std::max(inner.height() + 2, ControlHeight(o->fontMetrics)));
    constexpr int kMenuRows = 44;  // a low display shows the longest menu whole
    if (type == CT_MenuItem && w)
        size.setHeight(std::min(size.height(),
                                std::max(o->fontMetrics.height() + 1, w->screen()->geometry().height() / kMenuRows)));
    // The fifth on top is for the bold letters, the two line heights for the margins at the sides:
    // a heading 100 wide in a font 20 high asks for 160.
    if (type == CT_GroupBox) size.setWidth(inner.width() * 6 / 5 + 2 * o->fontMetrics.height());  // a bold heading
    return size;
}
QRect FlatStyle::subElementRect(SubElement e, const QStyleOption* o, const QWidget* w) const {
    const QRect r = QProxyStyle::subElementRect(e, o, w);
    const auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(o);
    // Keeps the text 3 pixels off the edge that DrawField draws. A line edit without a frame has
    // no such edge and keeps its full width.
    return e == SE_LineEditContents && frame && frame->lineWidth ? r.adjusted(3, 0, -3, 0) : r;
}

void FlatStyle::drawPrimitive(PrimitiveElement e, const QStyleOption* o, QPainter* p, const QWidget* w) const {
    switch (e) {
        case PE_PanelButtonCommand:
            return DrawButton(*o, *p);
        case PE_PanelLineEdit:  // one without a frame is part of a combo box
            if (const auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(o); frame && frame->lineWidth)
                return DrawField(*o, *p);
            return QProxyStyle::drawPrimitive(e, o, p, w);
        case PE_IndicatorCheckBox:
            // The unknown state is tested first, because it replaces both the ticked and the empty
            // look.
            if (w && w->property(kUnknown).toBool()) return DrawUnknown(*o, *p);
            // One that never has the focus only tells a state.
            return DrawMark(*o, *p, false, IsEnabled(*o) && !(w && w->focusPolicy() == Qt::NoFocus));
        case PE_IndicatorRadioButton:
            return DrawMark(*o, *p, true, IsEnabled(*o));
        case PE_FrameFocusRect:
            // Push buttons are left out because DrawButton has already drawn a ring for them.
            if (Has(*o, State_KeyboardFocusChange) && !(w && w->inherits("QPushButton")))
                DrawPlate(*p, o->rect, {}, Colors().accent, 3);
            return;
        case PE_Frame:
            return DrawPlate(*p, o->rect, {}, EdgeOf(*o), 0);
        case PE_FrameWindow:
            return DrawPlate(*p, o->rect, {}, Has(*o, State_Active) ? Colors().edge : Colors().line, 0);
        case PE_PanelMenu:
            return DrawPlate(*p, o->rect, Colors().card, Colors().edge, 0);
        // These frames are left undrawn on purpose; a menu has its edge from PE_PanelMenu.
        case PE_FrameMenu:
        case PE_FrameTabBarBase:
        case PE_FrameStatusBarItem:
            return;
        default:
            QProxyStyle::drawPrimitive(e, o, p, w);
    }
}
void FlatStyle::drawControl(ControlElement e, const QStyleOption* o, QPainter* p, const QWidget* w) const {
    switch (e) {
        case CE_PushButtonLabel: {
            // The option is const, so the text colour is changed in a copy. The default button's
            // fill is the accent colour, and its label has to stand out from that.
            QStyleOptionButton label = *qstyleoption_cast<const QStyleOptionButton*>(o);
            if (IsDefault(*o)) label.palette.setColor(QPalette::ButtonText, Colors().onAccent);
            return QProxyStyle::drawControl(e, &label, p, w);
        }
        case CE_CheckBox:
        case CE_RadioButton:
            // The tint goes down first, behind box and label, which Fusion then draws over it.
            if (IsTinted(o->palette)) DrawPlate(*p, o->rect, o->palette.window().color());
            return QProxyStyle::drawControl(e, o, p, w);
        case CE_TabBarTabShape:
            return DrawTab(*o, *p);
        case CE_HeaderSection:
        case CE_HeaderEmptyArea:
            // Filled with the line colour, then all but the last column and row with the window
            // colour, which leaves a one-pixel line at the right and the bottom.
            p->fillRect(o->rect, Colors().line);
            return p->fillRect(o->rect.adjusted(0, 0, -1, -1), Colors().window);
        case CE_ProgressBarGroove:
            return DrawPlate(*p, o->rect, Colors().quiet, Colors().line);
        case CE_ProgressBarContents: {
            const auto& bar = *qstyleoption_cast<const QStyleOptionProgressBar*>(o);
            // A value of 30 in a range of 20 to 60 gives .25, or 50 pixels of a bar 200 wide. An
            // empty range counts as 1, so nothing is divided by zero.
            const double done = (double(bar.progress) - bar.minimum) / std::max(1, bar.maximum - bar.minimum);
            const QRect part(o->rect.topLeft(), QSize(int(o->rect.width() * done), o->rect.height()));
            if (part.width() > 1) DrawPlate(*p, part, Mix(Colors().card, Colors().accent, .45));
            return;
        }
        case CE_ProgressBarLabel:
            // Passed as enabled whatever the state, so the text keeps its normal colour.
            return drawItemText(p, o->rect, Qt::AlignCenter, o->palette, true,
                                qstyleoption_cast<const QStyleOptionProgressBar*>(o)->text, QPalette::WindowText);
        default:
            QProxyStyle::drawControl(e, o, p, w);
    }
}
void FlatStyle::drawComplexControl(ComplexControl c, const QStyleOptionComplex* o, QPainter* p,
                                   const QWidget* w) const {
    switch (c) {
        case CC_ComboBox:
            DrawPlate(*p, o->rect, o->palette.base().color(), EdgeOf(*o));
            // The place comes from the style's own layout, the size from the font, so the arrow
            // follows the text and not the width of its field.
            return Stroke(*p, subControlRect(c, o, SC_ComboBoxArrow, w), o->fontMetrics.height(),
                          IsEnabled(*o) ? Colors().muted : Colors().edge, {{-2.4, -1}, {0, 1.4}, {2.4, -1}});
        case CC_GroupBox:
            return DrawBox(*qstyleoption_cast<const QStyleOptionGroupBox*>(o), *p);
        case CC_TitleBar:
            return DrawTitleBar(*qstyleoption_cast<const QStyleOptionTitleBar*>(o), *p, w);
        case CC_MdiControls:  // of a maximized window, in the menu bar
            for (const auto& [here, button] : {std::pair(SC_MdiMinButton, SC_TitleBarMinButton),
                                               {SC_MdiNormalButton, SC_TitleBarNormalButton},
                                               {SC_MdiCloseButton, SC_TitleBarCloseButton}})
                DrawWindowButton(*p, subControlRect(c, o, here, w), o->fontMetrics.height(), Colors().text, button);
            return;
        case CC_ScrollBar:
            return DrawScrollBar(*o, *p, w);
        default:
            QProxyStyle::drawComplexControl(c, o, p, w);
    }
}

void FlatStyle::DrawTitleBar(const QStyleOptionTitleBar& o, QPainter& p, const QWidget* w) const {
    const bool active = o.titleBarState & State_Active;
    const QColor ink = active ? Colors().text : Colors().muted;
    const int unit = o.fontMetrics.height();
    DrawPlate(p, o.rect, active ? Colors().card : Colors().window, Colors().line, 0);
    if (active) {
        for (const int x : {o.rect.left(), o.rect.right()})
            p.fillRect(x, o.rect.top(), 1, o.rect.height(), Colors().edge);
        p.fillRect(QRect(o.rect.topLeft(), QSize(o.rect.width(), 2)), Colors().accent);
    }
    // A minimized window gets the restore button where the minimize button would be.
    const bool minimized = o.titleBarState & Qt::WindowMinimized;
    QRect title = o.rect.adjusted(unit * 3 / 4, 1, 0, 0);
    for (const SubControl button :
         {SC_TitleBarCloseButton, SC_TitleBarMaxButton, minimized ? SC_TitleBarNormalButton : SC_TitleBarMinButton}) {
        const QRect r = subControlRect(CC_TitleBar, &o, button, w);
        // A button that this window doesn't have takes no room from the title.
        if (!r.isValid()) continue;
        // Each button can only move the title's end to the left, so the title stops 2 pixels
        // before the leftmost one, whatever the order of the list.
        title.setRight(std::min(title.right(), r.left() - 2));
        if ((o.activeSubControls & button) && Has(o, State_MouseOver | State_Sunken)) DrawPlate(p, r, Colors().line);
        DrawWindowButton(p, r, unit, ink, button);
    }
    p.save();
    p.setPen(ink);
    p.drawText(title, Qt::AlignVCenter,
               p.fontMetrics().elidedText(w ? w->windowTitle() : o.text, Qt::ElideRight, title.width()));
    p.restore();
}
void FlatStyle::DrawScrollBar(const QStyleOptionComplex& o, QPainter& p, const QWidget* w) const {
    const auto part = [&](SubControl which) { return subControlRect(CC_ScrollBar, &o, which, w); };
    p.fillRect(o.rect, Colors().window);
    // The slider is drawn 3 pixels inside its part on each side; the part that takes the mouse
    // keeps its full size.
    DrawPlate(p, part(SC_ScrollBarSlider).adjusted(3, 3, -3, -3),
              Has(o, State_MouseOver | State_Sunken) ? Colors().muted : Colors().edge);
    for (const int way : {-1, 1}) {
        // Turns a distance along the bar and one across it into x and y, so one arrow serves all
        // four directions. For `way` -1 on a horizontal bar the points are (1, -2), (-1, 0), (1,
        // 2), which points left; for 1 on a vertical bar they are (-2, -1), (0, 1), (2, -1), which
        // points down.
        const auto at = [&](double along, double across) {
            return Has(o, State_Horizontal) ? QPointF(along * way, across) : QPointF(across, along * way);
        };
        Stroke(p, part(way < 0 ? SC_ScrollBarSubLine : SC_ScrollBarAddLine), 14, Colors().edge,
               {at(-1, -2), at(1, 0), at(-1, 2)});
    }
}
}  // namespace

QStyle* NewFlatStyle() { return new FlatStyle; }
