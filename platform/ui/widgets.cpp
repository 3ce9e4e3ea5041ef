// The native widgets: making one for a control of a template, its text and its colour.
#include <QAbstractButton>
#include <QCheckBox>
#include <QComboBox>
#include <QDateTimeEdit>
#include <QGroupBox>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPainter>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QRadioButton>
#include <QStylePainter>
#include <QScrollBar>
#include <QStyledItemDelegate>
#include <QTabBar>
#include <QTreeWidget>
#include "platform/ui/clickrest.h"
#include "platform/ui/layout.h"
#include "platform/ui/look.h"
#include "platform/ui/peer.h"
#include "platform/ui/picture.h"
#include "platform/ui/tabbar.h"
#include "platform/base/locale.h"
#include "platform/base/resource.h"

namespace {
// Paints an entry of a combo's open list, with the colour that the CComboBox gives it and a tick
// at the current selection. It holds the handle and looks the peer up at each painting; without a
// peer, or with another kind of object, the entry appears without colour and tick.
struct ItemPainter : QStyledItemDelegate {
    ItemPainter(QObject* parent, HWND combo) : QStyledItemDelegate(parent), combo(combo) {}
    void paint(QPainter* painter, const QStyleOptionViewItem& o, const QModelIndex& i) const override {
        const Peer* p = Find(combo);
        auto* box = p ? dynamic_cast<CComboBox*>(p->object) : nullptr;
        QPalette palette = o.palette;
        // A colour of 0 stands for none, and the palette stays as the view gave it.
        if (const COLORREF color = box ? box->GetItemColor(i.row()) : 0) Tint(palette, color);
        const int unit = o.fontMetrics.height();
        painter->save();
        painter->setRenderHint(QPainter::Antialiasing);
        painter->fillRect(o.rect, palette.color(QPalette::Base));
        painter->setPen(palette.color(QPalette::Text));
        painter->setFont(o.font);
        // The indent leaves a column for the tick: at a text height of 16 the words start 24
        // pixels in, and the middle of the tick lies at 12.
        painter->drawText(o.rect.adjusted(unit * 3 / 2, 0, 0, 0), Qt::AlignVCenter, i.data().toString());
        if (box && i.row() == box->GetCurSel()) {
            painter->setPen(QPen(Colors().accent, unit / 8., Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
            const QPointF middle(o.rect.left() + unit * .75, o.rect.center().y());
            // The corners are fractions of the text height, so the tick grows with the font; at 16
            // it reaches about 4 pixels to either side of its middle.
            const QPointF tick[] = {middle + QPointF(-.24, 0) * unit, middle + QPointF(-.07, .18) * unit,
                                    middle + QPointF(.25, -.2) * unit};
            painter->drawPolyline(tick, 3);
        }
        // Restored before the frame, which thus gets a plain pen without smoothing and stays a
        // sharp line.
        painter->restore();
        if (o.state & (QStyle::State_Selected | QStyle::State_MouseOver)) {
            painter->setPen(o.palette.color(QPalette::Highlight));
            // An outline reaches one pixel further right and down than its rectangle, so it is
            // made smaller to stay inside the entry.
            painter->drawRect(o.rect.adjusted(0, 0, -1, -1));
        }
    }
    // Room for the tick's column and some air between the lines: at a text height of 16, an entry
    // becomes 16 pixels wider and 5 taller.
    QSize sizeHint(const QStyleOptionViewItem& o, const QModelIndex& i) const override {
        return QStyledItemDelegate::sizeHint(o, i) + QSize(o.fontMetrics.height(), o.fontMetrics.height() / 3);
    }
    HWND combo;
};
// Connect fills in the combo handle, because it belongs to the peer, which is made after the
// widget.
struct ComboWidget : QComboBox {
    using QComboBox::QComboBox;
    void showPopup() override {
        if (!ready) view()->setItemDelegate(new ItemPainter(this, combo));  // a view is dear: made when it is needed
        ready = true;
        // Measured at each opening, since the entries may have changed, and after the delegate is
        // set, since its size hints count here. The scroll bar's width is added so that it covers
        // no text.
        view()->setMinimumWidth(view()->sizeHintForColumn(0) + view()->verticalScrollBar()->sizeHint().width());
        QComboBox::showPopup();
    }
    QSize minimumSizeHint() const override { return sizeHint(); }  // the end of an entry may be its code
    // Takes away the look of the focus, not the focus itself, while the peer is not marked as
    // chosen. An editable box keeps it, for the user types there.
    void initStyleOption(QStyleOptionComboBox* o) const override {
        QComboBox::initStyleOption(o);
        if (const Peer* p = Find(combo); p && !p->chosen && !isEditable())
            o->state.setFlag(QStyle::State_HasFocus, false);
    }
    void paintEvent(QPaintEvent* e) override {
        if (!masked) return QComboBox::paintEvent(e);
        QStylePainter painter(this);
        QStyleOptionComboBox o;
        initStyleOption(&o);
        // Three dots whatever the entry is, so that not even its length shows. Without a selection
        // the text stays as Qt gave it.
        if (currentIndex() >= 0) o.currentText = QString(3, QChar(0x25CF));
        painter.drawComplexControl(QStyle::CC_ComboBox, o);
        painter.drawControl(QStyle::CE_ComboBoxLabel, o);
    }
    HWND combo;
    bool ready = false, masked = false;  // masked: only the open list shows its entries
};
/// A group box's mnemonic leads to the first control in it, the next in the tab order.
struct GroupWidget : QGroupBox {
    using QGroupBox::QGroupBox;
    bool event(QEvent* e) override {
        if (e->type() != QEvent::Shortcut) return QGroupBox::event(e);
        FocusBox(*this);
        return true;
    }
};

/// Lists and texts of several lines take what their template gives them, not a fixed size.
template <class W>
struct Roomy : W {
    Roomy(QWidget* parent, unsigned style) : W(parent), style(style) {}
    // Counted in letters and lines, so that it follows the font: with letters of 7 pixels and
    // lines of 16, a list without Wide or Narrow asks for 210 by 136. Wide wins if both are set.
    QSize sizeHint() const override {
        const QFontMetrics m = this->fontMetrics();
        return {m.averageCharWidth() * (style & Wide ? 60 : style & Narrow ? 15 : 30), m.height() * 17 / 2};
    }
    // In a tight window the layout may shrink it to half, in the example to 105 by 68.
    QSize minimumSizeHint() const override { return sizeHint() / 2; }
    unsigned style;
};
// Replaces the places of the date and leaves the signs between them: "%d.%m.%Y" becomes
// "dd.MM.yyyy".
QString DateFormat() {  // Qt's notation for the user's short date
    QString format = Q(UserLocale().dates.shortDate);
    const struct {
        const char *ours, *qt;
    } places[] = {{"%-m", "M"}, {"%m", "MM"}, {"%-d", "d"}, {"%d", "dd"}, {"%Y", "yyyy"}};
    for (const auto& p : places) format.replace(p.ours, p.qt);
    return format;
}

/// For Qt a word ends at a decimal point. Here it ends at a blank: a double click takes a whole number.
struct LineEdit : QLineEdit {
    using QLineEdit::QLineEdit;
    // Qt selects its word first, and this then widens it: in "12.5" everything is taken, while in
    // "12.5 km" Qt's choice stands.
    void mouseDoubleClickEvent(QMouseEvent* e) override {
        QLineEdit::mouseDoubleClickEvent(e);
        if (!text().contains(' ')) selectAll();
    }
};
// Widths are in letters of the font: 30, 7 or 16 as a minimum. A narrow field gets the same value
// as its maximum, so that it doesn't grow with its column.
QWidget* NewLineEdit(QWidget* parent, unsigned style) {
    auto* e = new LineEdit(parent);
    e->setReadOnly(style & ReadOnly);
    if (style & Password) e->setEchoMode(QLineEdit::Password);
    const int width = (style & Wide ? 30 : style & Narrow ? 7 : 16) * e->fontMetrics().averageCharWidth();
    e->setMinimumWidth(width);
    if (style & Narrow) e->setMaximumWidth(width);
    e->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    return e;
}
// Makes the widget as a child of the parent, which deletes it. An edit or a readout ignores the
// text here; MakeControl sets it once there is a peer. No signals are connected yet.
QWidget* NewWidget(QWidget* parent, Native kind, const QString& text, unsigned style) {
    switch (kind) {
        case Native::Edit:
            if (!(style & Lines)) return NewLineEdit(parent, style);
            {
                auto* e = new Roomy<QPlainTextEdit>(parent, style);
                e->setReadOnly(style & ReadOnly);
                // Tab moves on to the next control instead of entering a tab character.
                e->setTabChangesFocus(true);
                return e;
            }
        case Native::Combo: {
            auto* c = new ComboWidget(parent);
            // For a combo this style hides the choice while the list is closed; there is no echo
            // mode as in a line edit.
            c->masked = style & Password;
            c->setEditable(style & Editable);
            if (c->isEditable()) c->setCompleter(nullptr);  // "Diesel" is no "Diesel B7"
            c->setMaxVisibleItems(20);
            // A least width in letters; with the policy below, longer entries widen the box.
            c->setMinimumContentsLength(style & Wide ? 28 : style & Narrow ? 4 : 10);
            c->setSizeAdjustPolicy(QComboBox::AdjustToContents);
            c->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
            return c;
        }
        case Native::Button: {
            auto* b = new QPushButton(text, parent);
            b->setDefault(style & Default);   // only its look; DialogKey presses it
            b->setFocusPolicy(Qt::TabFocus);  // after a click a stray key doesn't press it again
            return b;
        }
        case Native::Check: {
            auto* b = new QCheckBox(text, parent);
            if (style & ReadOnly) b->setFocusPolicy(Qt::NoFocus);  // its look follows
            return b;
        }
        case Native::Radio:
            return new QRadioButton(text, parent);
        case Native::GroupBox:
            return new GroupWidget(text, parent);
        case Native::ListBox: {
            auto* l = new Roomy<QListWidget>(parent, style);
            if (style & Multiple) l->setSelectionMode(QAbstractItemView::ExtendedSelection);
            return l;
        }
        case Native::ListCtrl: {
            auto* t = new Roomy<QTreeWidget>(parent, style);
            t->setRootIsDecorated(false);
            // Qt measures one row and takes its height for all, so no row may be taller than the
            // others.
            t->setUniformRowHeights(true);
            // A new QTreeWidget already has one column, which would stand before those that are
            // added.
            t->setColumnCount(0);
            t->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
            t->setSelectionMode(style & Multiple ? QAbstractItemView::ExtendedSelection
                                                 : QAbstractItemView::SingleSelection);
            return t;
        }
        case Native::Progress:
            return new QProgressBar(parent);
        case Native::DateTime: {
            auto* d = new QDateTimeEdit(parent);
            d->setCalendarPopup(true);
            d->setDisplayFormat(DateFormat());
            return d;
        }
        case Native::Tabs:
            return NewTabBar(parent);
        case Native::Readout:
            return NewReadout(parent, style);
        case Native::Banner:
        case Native::Notice: {
            QLabel* l = NewBanner(parent, kind == Native::Banner);
            l->setText(text);
            return l;
        }
        case Native::Picture:
        case Native::Panel:
            return new QWidget(parent);
        default: {
            auto* l = new QLabel(text, parent);
            l->setTextFormat(Qt::PlainText);  // texts of a device are never markup
            l->setWordWrap(style & Note);
            // A wrapping label has no clear width of its own, so a wide note gets one between 30
            // and 75 letters. With letters of 7 pixels, a text of 1000 pixels gets 525 and wraps,
            // a short one gets 210, and an empty one counts as 60 letters, 420.
            if ((style & Note) && (style & Wide)) {
                const int letter = l->fontMetrics().averageCharWidth();
                const int natural =
                    text.trimmed().isEmpty() ? 60 * letter : l->fontMetrics().size(0, text).width() + letter;
                l->setMinimumWidth(std::clamp(natural, 30 * letter, 75 * letter));
            }
            return l;
        }
    }
}
// Turns Qt's signals into the notifications of the platform. The casts pick the signals by the
// widget's class, not by p.kind. The widget is the context of the connections, so they end with
// it.
void Connect(Peer& p) {
    const HWND h = p.hwnd;
    QWidget* w = p.widget;
    const auto tell = [h](UINT code) { return [h, code] { Notify(h, code); }; };
    if (auto* e = qobject_cast<QLineEdit*>(w)) {
        // Before the change: the user's text may come without a key, as by the mouse.
        QObject::connect(e, &QLineEdit::textEdited, e, [h] { SendMessage(h, WM_KEYDOWN); });
        // Unlike textEdited, this signal also follows SetText, so a change by the program sends
        // EN_CHANGE too.
        QObject::connect(e, &QLineEdit::textChanged, e, tell(EN_CHANGE));
    }
    if (auto* t = qobject_cast<QPlainTextEdit*>(w))
        QObject::connect(t, &QPlainTextEdit::textChanged, t, tell(EN_CHANGE));
    if (auto* b = qobject_cast<QAbstractButton*>(w))
        QObject::connect(b, &QAbstractButton::clicked, b, tell(BN_CLICKED));
    if (auto* c = qobject_cast<QComboBox*>(w)) {
        static_cast<ComboWidget*>(c)->combo = h;
        // Qt reports the changed index before the activation, so the mark is set when the user's
        // choice arrives, and is cleared there. A change by the program sets the mark but sends
        // nothing by itself. Both handlers hold the peer by reference, so it must live as long as
        // the widget.
        QObject::connect(c, &QComboBox::currentIndexChanged, c, [&p] { p.moved = true; });
        QObject::connect(c, &QComboBox::activated, c, [&p, h] {  // also when the same entry was chosen again
            if (std::exchange(p.moved, false)) Notify(h, CBN_SELCHANGE);
        });
        // Only typing counts here; setEditText, as SetText uses it, sends no CBN_EDITCHANGE.
        if (c->isEditable()) QObject::connect(c->lineEdit(), &QLineEdit::textEdited, c, tell(CBN_EDITCHANGE));
    }
    if (auto* l = qobject_cast<QListWidget*>(w)) {
        // Also sent when the program changes the selection.
        QObject::connect(l, &QListWidget::itemSelectionChanged, l, tell(LBN_SELCHANGE));
        QObject::connect(l, &QListWidget::itemDoubleClicked, l, tell(LBN_DBLCLK));
    }
    if (auto* t = qobject_cast<QTreeWidget*>(w)) {
        QObject::connect(t, &QTreeWidget::itemSelectionChanged, t, tell(LBN_SELCHANGE));
        QObject::connect(t, &QTreeWidget::itemDoubleClicked, t, tell(LBN_DBLCLK));
    }
    if (auto* d = qobject_cast<QDateTimeEdit*>(w))
        QObject::connect(d, &QDateTimeEdit::dateTimeChanged, d, tell(DTN_DATETIMECHANGE));
    if (auto* t = qobject_cast<QTabBar*>(w)) QObject::connect(t, &QTabBar::currentChanged, t, tell(TCN_SELCHANGE));
}
}  // namespace

// Builds a control in a fixed order: the object tells its native kind, the kind decides the
// widget, and the peer joins both and then owns the object. A template entry without a maker
// becomes a CStatic.
Peer& MakeControl(Peer& panel, const Control& c, int dialog) {
    std::unique_ptr<CWnd> object = c.make ? c.make() : NewWindow<CStatic>();
    const Native kind = object->GetNative();
    // Rests on the order of Native: what stands up to Radio, except a combo, gets its words from
    // the template. A new kind put before Radio would join them.
    const bool worded = kind <= Native::Radio && kind != Native::Combo;
    QString text = worded ? Q(LoadDialogText(dialog, c.id, c.text)) : QString();
    while (text.startsWith(' ')) text.remove(0, 1);  // it would stand out of its column
    QWidget* w = NewWidget(panel.widget, kind, text, c.style);
    if (w->focusPolicy() == Qt::WheelFocus) w->setFocusPolicy(Qt::StrongFocus);  // turning it chooses nothing
    Peer& p = MakePeer(*object, w, &panel, c.id);
    p.owned = std::move(object);
    p.style = c.style;
    p.text = c.text;
    if ((kind == Native::Edit || kind == Native::Readout) && !text.isEmpty()) {
        SetText(p, FromQ(text));
        // The preset text must fit, with one line height to spare: a text of 120 pixels at a
        // height of 16 needs 136. A larger minimum stays.
        const int needed = w->fontMetrics().horizontalAdvance(text) + w->fontMetrics().height();
        w->setMinimumWidth(std::max(w->minimumWidth(), needed));
    }
    // After the text is set, so that the template's own words send no EN_CHANGE.
    Connect(p);
    if (c.style & Disabled) w->setEnabled(false);
    if (c.style & KeepsRoom) KeepRoom(*w);
    if (c.style & Hidden) w->hide();
    return p;
}

void SetText(Peer& p, const CString& s) {
    const QString text = Q(s);
    // The static casts below and in GetText rely on NewWidget: a kind must keep the widget class
    // that it gets there.
    switch (p.kind) {
        case Native::Edit:
            if (auto* e = qobject_cast<QLineEdit*>(p.widget)) {
                // Setting the same text again would move the cursor and drop the selection under
                // the user's hands.
                if (e->text() == text) break;
                e->setText(text);
                // Asks the window for its focus widget, which also holds while another window is
                // active.
                if (e->window()->focusWidget() == e)
                    e->selectAll();                   // what is typed next replaces it, and doesn't join it
                if (e->isReadOnly()) e->home(false);  // a long text would show its end
            } else if (auto* t = static_cast<QPlainTextEdit*>(p.widget); t->toPlainText() != text)
                t->setPlainText(text);
            break;
        case Native::Static: {
            auto* label = static_cast<QLabel*>(p.widget);
            // With a buddy, Qt reads the ampersand as a mnemonic and "&&" as a plain one. Without
            // it, "A && B" has to become "A & B" here.
            label->setText(label->buddy() ? text : QString(text).replace("&&", "&"));  // else Qt shows both
            break;
        }
        case Native::Banner:
        case Native::Notice:
            static_cast<QLabel*>(p.widget)->setText(text);
            break;
        case Native::Button:
            // Compared before the new words are set; the same words again leave the click alone.
            if (static_cast<QAbstractButton*>(p.widget)->text() != text) ForgetClick();  // Start is Stop now
            [[fallthrough]];
        case Native::Check:
        case Native::Radio:
            static_cast<QAbstractButton*>(p.widget)->setText(text);
            break;
        case Native::GroupBox:
            static_cast<QGroupBox*>(p.widget)->setTitle(text);
            break;
        case Native::Combo:
            // A box without a text field ignores the text, for it shows its selected entry.
            if (auto* c = static_cast<QComboBox*>(p.widget); c->isEditable()) c->setEditText(text);
            break;
        default:
            // These kinds have no text to show. The title of a child widget is invisible and just
            // keeps the words for GetText.
            p.widget->setWindowTitle(text);
    }
}
// Reads the widget, not p.text, which holds the template's words and isn't updated by SetText. A
// password field or a masked combo gives its real text, not the dots.
CString GetText(const Peer& p) {
    switch (p.kind) {
        case Native::Edit:
            if (auto* e = qobject_cast<QLineEdit*>(p.widget)) return FromQ(e->text());
            return FromQ(static_cast<QPlainTextEdit*>(p.widget)->toPlainText());
        case Native::Static:
        case Native::Banner:
        case Native::Notice:
            // May differ from what was set: SetText folds "&&" in a label without a buddy.
            return FromQ(static_cast<QLabel*>(p.widget)->text());
        case Native::Button:
        case Native::Check:
        case Native::Radio:
            return FromQ(static_cast<QAbstractButton*>(p.widget)->text());
        case Native::GroupBox:
            return FromQ(static_cast<QGroupBox*>(p.widget)->title());
        case Native::Combo:
            return FromQ(static_cast<QComboBox*>(p.widget)->currentText());
        default:
            return FromQ(p.widget->windowTitle());
    }
}

// Asks the object for its colour and repaints only if it differs from the last one. A change of
// p.stale alone goes unnoticed here and needs ShowColor.
void ApplyColor(Peer& p) {
    if (const COLORREF c = p.object->GetBackColor(); std::exchange(p.color, c) != c) ShowColor(p);
}
// Starts from an empty palette, so that without a colour and without the stale mark the widget
// returns to the look it inherits. A colour takes precedence over the muted text of a stale value.
void ShowColor(Peer& p) {
    QPalette palette;
    if (p.color)
        Tint(palette, p.color);
    else if (p.stale)
        for (auto role : {QPalette::Text, QPalette::ButtonText, QPalette::WindowText})
            palette.setColor(role, Colors().muted);
    p.widget->setPalette(palette);
    // A label doesn't fill its background by itself; the fill goes on with a colour and off again
    // without one.
    if (p.kind == Native::Static) p.widget->setAutoFillBackground(p.color);
}
