// Builds a dialog from its template: bands of columns of rows, the same again inside of each box.
#include "platform/ui/layout.h"
#include <QAbstractButton>
#include <QButtonGroup>
#include <QEvent>
#include <QGridLayout>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QTabBar>
#include <QVBoxLayout>
#include <QWidget>
#include "platform/ui/frame.h"
#include "platform/ui/peer.h"
#include "platform/base/resource.h"
#include <map>

namespace {
// One open level of nesting: m_at[0] is the dialog itself, and each open box adds one. grid and
// row tell where the next row goes.
struct Place {
    QVBoxLayout* bands;
    QHBoxLayout* across = nullptr;
    QGridLayout* grid = nullptr;
    int row = 0;
    // Set when a control in this level or in a box inside of it takes the spare height.
    bool fills = false;
};

// Kept beyond the building, for AlignLabels. inset is how far box margins push the grid to the
// right of the dialog's own rows.
struct Grid {
    QGridLayout* grid;
    int column, inset;
};
/// A hidden box leaves no margins behind.
struct BoxLayout : QGridLayout {
    QSize sizeHint() const override { return isEmpty() ? QSize(0, 0) : QGridLayout::sizeHint(); }
    QSize minimumSize() const override { return isEmpty() ? QSize(0, 0) : QGridLayout::minimumSize(); }
};

// Goes through the lines once, in order. Open and Close push and pop a level, Band and Column
// start a new grid in the topmost one, and AddRow fills that grid.
class Builder {
public:
    Builder(Peer& panel, int dialog) : m_panel(panel), m_dialog(dialog), m_unit(panel.widget->fontMetrics().height()) {}
    void Build(std::span<const Line>);

private:
    void Band();
    void Column();
    // The empty row after the last one takes the spare height, so the rows stay together at the
    // top. A filling row has stretch 100 and so gets 100 parts of 101.
    void EndColumn() { m_at.back().grid->setRowStretch(m_at.back().row, 1); }
    void Open(QVBoxLayout* bands);
    void Close();
    void Add(const Line&);
    void AddRow(const Line&);
    void AddBox(const Line&);
    void AddButtons(const Line&);
    QWidget* Make(const Control&);

    Peer& m_panel;
    int m_dialog, m_unit;
    // Open adds an entry, which may move the others: a Place& taken before it must not be used
    // after it.
    std::vector<Place> m_at;
    QVBoxLayout* m_top = nullptr;   // the bands that banners stand above
    QGridLayout* m_news = nullptr;  // one place for what comes and goes: trouble covers the rest
    // Null until the next radio button is made. The start and the end of a box reset it, so radio
    // buttons after a box don't join those before it.
    QButtonGroup* m_radios = nullptr;
    bool m_belowButtons = false;
    std::vector<Grid> m_grids;  // those of one column have their labels equally wide
    int m_column = 0;
};

void Builder::Column() {
    Place& at = m_at.back();
    auto* g = at.grid = new QGridLayout;
    g->setVerticalSpacing(m_unit / 3);
    g->setHorizontalSpacing(m_unit / 2);
    // Cells use the columns 0 to kMaxCells - 1. The one behind them takes the spare width and
    // keeps the cells to the left.
    g->setColumnStretch(kMaxCells, 1);
    at.row = 0;
    at.across->addLayout(g);
    // Grids inside of boxes don't count: they keep the number of the dialog's column around them,
    // and so share its label width.
    if (m_at.size() == 1) ++m_column;
    // Each box has a left margin of one unit. With a unit of 16 the inset is 0 outside of boxes,
    // 16 in a box and 32 in a box within it.
    m_grids.push_back({g, m_column, int(m_at.size() - 1) * m_unit});
}
void Builder::Band() {
    Place& at = m_at.back();
    at.across = new QHBoxLayout;
    at.across->setSpacing(m_unit);
    at.bands->addLayout(at.across);
    Column();
}
void Builder::Open(QVBoxLayout* bands) {
    m_at.push_back({bands});
    Band();
}
// Rows then go on in the level around, whose row AddBox had already moved past the box.
void Builder::Close() {
    EndColumn();
    if (m_at.size() == 1 && !m_at[0].fills) m_at[0].bands->addStretch(1);  // the bands stay together at the top
    m_at.pop_back();
}
QWidget* Builder::Make(const Control& c) {
    Peer& p = MakeControl(m_panel, c, m_dialog);
    if (p.kind == Native::Radio) {  // all controls are siblings: the group keeps the radio buttons of a box apart
        // The panel's widget is the parent and deletes the group with itself.
        if (!m_radios) m_radios = new QButtonGroup(m_panel.widget);
        m_radios->addButton(static_cast<QAbstractButton*>(p.widget));
    }
    return p.widget;
}
/// The frame lies behind its controls: hiding or disabling it leaves them alone.
void Builder::AddBox(const Line& line) {
    Place& at = m_at.back();
    auto* cell = new BoxLayout;
    cell->setContentsMargins(0, 0, 0, m_unit / 3);
    // Frame and content share the cell 0, 0, so the frame surrounds whatever size the content
    // takes.
    cell->addWidget(Make(line.cells[0]), 0, 0);
    m_radios = nullptr;
    auto* inner = new QVBoxLayout;
    // A caption needs more room above the rows: with a unit of 15 the top margin is 30, without a
    // caption 10.
    inner->setContentsMargins(m_unit, *line.cells[0].text ? m_unit * 2 : m_unit * 2 / 3, m_unit, m_unit * 2 / 3);
    cell->addLayout(inner, 0, 0);
    // The row is counted before Open, after which the reference is no longer good. Spanning
    // kMaxCells + 1 columns includes the stretching one, so the box gets the full width.
    at.grid->addLayout(cell, at.row++, 0, 1, kMaxCells + 1);
    Open(inner);
}
// The buttons go into the root layout, beside the bands and not into them. ScrollAboveButtons
// wraps just the root's first item, so they stay outside of what scrolls.
void Builder::AddButtons(const Line& line) {
    auto* row = new QHBoxLayout;
    row->setContentsMargins(0, m_unit / 3, 0, 0);
    // One stretch pushes the buttons to the right; a second one behind them centres them.
    row->addStretch();
    static_cast<QVBoxLayout*>(m_panel.widget->layout())->addLayout(row);
    for (const Control& c : line.cells)
        if (c.id) row->addWidget(Make(c));
    if (line.kind == Line::centered) row->addStretch();
    m_belowButtons = true;
}
void Builder::AddRow(const Line& line) {
    // The first row after buttons ends the dialog's level and opens another one below them. All
    // boxes must be closed by then, as Close drops a single level. m_top stays with the first
    // bands, so banners still go to the top.
    if (std::exchange(m_belowButtons, false)) {
        Close();
        auto* bands = new QVBoxLayout;
        static_cast<QVBoxLayout*>(m_panel.widget->layout())->addLayout(bands);
        Open(bands);
    }
    Place& at = m_at.back();
    // After three rows at.row is 3, and a line of kind same goes into row 2 once more. It needs a
    // row before it in the same column.
    const int row = line.kind == Line::same ? at.row - 1 : at.row++;
    int last = kMaxCells - 1;
    while (last > 0 && !line.cells[last].id) --last;
    QLabel* label = nullptr;  // its mnemonic leads to the control after it
    for (int i = 0; i <= last; ++i) {
        const Control& c = line.cells[i];
        if (!c.id) continue;
        QWidget* w = Make(c);
        // Relies on the control just made being the last of the panel's children.
        const Native kind = m_panel.children.back()->kind;
        if (kind == Native::Banner || kind == Native::Notice) {
            // Made with the first banner or notice. All of them share one cell there, and their
            // own cell in the row stays empty.
            if (!m_news) m_top->insertLayout(0, m_news = new QGridLayout);
            m_news->addWidget(w, 0, 0);
            continue;
        }
        const bool isText = kind == Native::Static;
        // Beside something as high as a list, a centred label would be far from the first entry.
        if (label && qobject_cast<QAbstractScrollArea*>(w)) label->setAlignment(Qt::AlignTop);
        if (isText)
            label = static_cast<QLabel*>(w);
        else if (label && label->text().contains('&'))
            std::exchange(label, nullptr)->setBuddy(w);
        // A wide edit isn't stretched over the cells that follow; other wide controls are, if they
        // come last.
        const bool spans = c.style & (Note | Fill) || (c.style & Wide && kind != Native::Edit);
        // A control alone in its row spans all 9 columns. A note that comes last in cell 1 spans 8
        // of them, from 1 to 8.
        const bool wide = i == last && (i == 0 || spans);
        const bool fills = c.style & (Note | Fill | Lines) || isText;
        const bool marks = i == 0 && last > 0 && kind == Native::Picture;  // the text beside it
        // Without an alignment a control fills its cells. One that spans them without being meant
        // to fill keeps its own width, at the left.
        at.grid->addWidget(w, row, i, 1, wide ? kMaxCells + 1 - i : 1,
                           marks            ? Qt::AlignRight | Qt::AlignVCenter
                           : wide && !fills ? Qt::AlignLeft
                                            : Qt::Alignment());
        // An edit of a single line fills the width but not the height.
        if (c.style & Fill && (kind != Native::Edit || c.style & Lines)) {
            at.grid->setRowStretch(row, 100);
            // The levels around must know as well: Close looks at m_at[0] to decide whether a
            // stretch goes below the bands.
            for (Place& outer : m_at) outer.fills = true;
        }
        // This text is the last child, so end()[-2] is the control made before it, which the test
        // of its id shows to be the cell to the left.
        if (i > 1 && isText && (i == last || !*c.text) && line.cells[i - 1].id &&
            m_panel.children.end()[-2]->kind == Native::Readout)
            at.grid->setColumnMinimumWidth(i, m_unit * 4);  // a unit comes late: its room is there before
        if (i == last && i > 1 && isText) at.grid->setColumnStretch(i, 1);  // not the box before it
    }
}
void Builder::Add(const Line& line) {
    switch (line.kind) {
        case Line::use:
            break;  // GetLines has put the shared ones here
        case Line::column:
            // EndColumn works on the current grid, which Column then replaces, so it has to come
            // first.
            EndColumn();
            Column();
            break;
        case Line::below:
            EndColumn();
            Band();
            break;
        case Line::end:
            Close();
            m_radios = nullptr;
            break;
        case Line::box:
            AddBox(line);
            break;
        case Line::buttons:
        case Line::centered:
            AddButtons(line);
            break;
        case Line::row:
        case Line::same:
            AddRow(line);
    }
}
/// A hidden one keeps none at a distance from its field.
void AlignLabels(const std::vector<Grid>& grids) {
    // The widest shown label in cell 0, or 0 without one. A label that also covers cell 1 is found
    // at both places and left out, as nothing stands beside it.
    const auto width = [](const QGridLayout& g) {
        int widest = 0;
        for (int r = 0; r < g.rowCount(); ++r) {
            QLayoutItem* next = g.itemAtPosition(r, 1);
            QLayoutItem* first = g.itemAtPosition(r, 0);
            if (first && !first->isEmpty() && first != next && qobject_cast<QLabel*>(first->widget()))
                widest = std::max(widest, first->widget()->sizeHint().width());
        }
        return widest;
    };
    // The widest is measured from the dialog's edge. With a label of 80 outside and one of 90 in a
    // box of inset 16, the column has 106: the outer grid gets 106, the one in the box 90, and
    // their fields line up.
    std::map<int, int> widest;
    for (const Grid& g : grids)
        if (const int w = width(*g.grid)) widest[g.column] = std::max(widest[g.column], w + g.inset);
    // Grids without shown labels are left as they are. An unchanged width isn't set again, since
    // that would invalidate the layout for nothing.
    for (const Grid& g : grids)
        if (const int w = widest[g.column] - g.inset; width(*g.grid) && g.grid->columnMinimumWidth(0) != w)
            g.grid->setColumnMinimumWidth(0, w);
}
void Builder::Build(std::span<const Line> lines) {
    auto* root = new QVBoxLayout(m_panel.widget);
    auto* bands = m_top = new QVBoxLayout;
    bands->setSpacing(m_unit / 2);
    // The bands must be the root's first item: TakeNews, PlaceChild and ScrollAboveButtons look
    // for them there.
    root->addLayout(bands, 1);
    Open(bands);
    for (const Line& line : lines) Add(line);
    Close();
    for (Peer* c : m_panel.children)
        if (c->kind == Native::Static) SetText(*c, GetText(*c));  // now that it is known which label leads to a control
    // Holds plain pointers to the grids, so it may be called only as long as the panel's layouts
    // live. Moving the list out leaves this builder without it: Build runs once.
    m_panel.alignLabels = [grids = std::move(m_grids)] { AlignLabels(grids); };
    m_panel.alignLabels();
}
}  // namespace

// A layout then counts the widget as if it were shown, so showing it moves nothing else.
void KeepRoom(QWidget& w) {
    QSizePolicy policy = w.sizePolicy();
    policy.setRetainSizeWhenHidden(true);
    w.setSizePolicy(policy);
}
/// The place for banners and notices, or null.
static QLayout* TakeNews(const Peer& panel) {
    // Needs the bands as the root's first item, so it comes before ScrollAboveButtons puts a
    // widget there. The place is taken out of the bands, and the caller has to give it a new
    // owner.
    QLayout* bands = panel.widget->layout()->itemAt(0)->layout();
    for (const Peer* c : panel.children)
        for (int i = 0; i < bands->count() && (c->kind == Native::Banner || c->kind == Native::Notice); ++i)
            if (QLayout* news = bands->itemAt(i)->layout(); news && news->indexOf(c->widget) >= 0)
                return bands->takeAt(i)->layout();
    return nullptr;
}
static bool HasButtonThatActs(const Peer& panel) {  // a click on Close does no harm
    // A dialog with just OK and Cancel has none.
    return std::ranges::any_of(panel.children, [](const Peer* c) {
        return c->kind == Native::Button && c->id != IDOK && c->id != IDCANCEL && !(c->style & Closing);
    });
}
// Moves the place for news from above the fields to between them and the buttons, and reserves its
// room. Without an acting or a next button it stays at the top and closes up when empty.
void KeepButtonsInPlace(Peer& panel, bool hasNext) {
    if (!hasNext && !HasButtonThatActs(panel)) return;
    QLayout* news = TakeNews(panel);
    if (!news) return;
    for (int i = 0; i < news->count(); ++i) KeepRoom(*news->itemAt(i)->widget());
    // Below the rest, where empty room doesn't look like a gap.
    static_cast<QVBoxLayout*>(panel.widget->layout())->insertLayout(1, news);
}

// Replaces each shared part by its lines, at any depth. The counter is passed by reference and
// goes on through the parts: the controls with -1 get -1, -2, -3 and so on. An id of 0 stays, as
// it marks a free cell.
static void Append(std::span<const Line> lines, std::vector<Line>& all, int& unnamed) {
    for (const Line& line : lines) {
        if (line.kind == Line::use) {
            Append({line.part, std::size_t(line.count)}, all, unnamed);
            continue;
        }
        for (Control& c : all.emplace_back(line).cells)
            if (c.id == -1) c.id = unnamed--;
    }
}
std::vector<Line> DialogTemplate::GetLines() const {
    std::vector<Line> all;
    int unnamed = -1;
    Append(lines, all, unnamed);
    return all;
}

Peer& MakePanel(CDialog& d, Peer* parent, QWidget* w) {
    const DialogTemplate& t = d.GetTemplate();
    w->setWindowTitle(Q(LoadDialogText(t.id, 0, t.caption)));
    Peer& p = MakePeer(d, w, parent);
    Builder(p, t.id).Build(t.GetLines());
    // All controls exist before the first OnAttach. The loop runs over a copy, so it stays valid
    // even if one of them changes the list.
    for (Peer* c : std::vector(p.children)) c->object->OnAttach(c->text);
    return p;
}
static QSize RoomOnScreen(const QWidget& window) { return window.screen()->availableSize() - QSize(20, 50); }  // framed
/// Its lists become smaller before it scrolls.
struct Fields : QWidget {
    // The scroll area takes this as the height below which it has to scroll. The preferred height
    // would make it scroll while lists could still shrink.
    int heightForWidth(int width) const override { return layout()->minimumHeightForWidth(width); }
};
/// Asks for room for its whole content, and does with less.
struct Scroller : QScrollArea {
    using QScrollArea::QScrollArea;
    QSize sizeHint() const override { return widget()->sizeHint(); }
    // The preferred height comes from the layout, as heightForWidth of the fields gives the least
    // one.
    int HeightAt(int width) const {
        return widget()->hasHeightForWidth() ? widget()->layout()->totalHeightForWidth(width) : sizeHint().height();
    }
    // The height that does without a vertical bar. Fields at least 300 wide and 200 high, in a
    // width of 280, need a horizontal bar too: if that is 15 high, the result is 215.
    int LeastHeight(int width) const {
        const QSize least = widget()->minimumSizeHint();
        const int bar = least.width() > width ? horizontalScrollBar()->sizeHint().height() : 0;
        return bar + (widget()->hasHeightForWidth() ? widget()->heightForWidth(width) : least.height());
    }
    bool event(QEvent* e) override {
        // Passes a change of the fields on, so that the layout around asks for the size again.
        if (e->type() == QEvent::LayoutRequest) updateGeometry();
        if (e->type() == QEvent::Show)
            widget()->layout()->invalidate();  // it misses a new size while it is being shown
        if (e->type() == QEvent::LayoutRequest || e->type() == QEvent::Resize || e->type() == QEvent::Show)
            DropNeedlessBar();
        return QScrollArea::event(e);
    }

private:
    /// Beside a scroll bar a text may take a line more, for which alone the bar would stay.
    void DropNeedlessBar() {
        // The room without any bars. Say a text is 300 high at full width and 318 beside a bar: in
        // a room of 300 it fits, yet a bar once shown would keep itself needed. Switching it off
        // ends that.
        const QSize room = maximumViewportSize();
        const bool fits = widget()->hasHeightForWidth() && LeastHeight(room.width()) <= room.height();
        setVerticalScrollBarPolicy(fits ? Qt::ScrollBarAlwaysOff : Qt::ScrollBarAsNeeded);
    }
};
/// In a window of its own, which takes the size that is asked for: no more than the buttons below leave of the screen.
struct BoundedScroller : Scroller {
    using Scroller::Scroller;
    QSize sizeHint() const override { return Bounded(Scroller::sizeHint()); }
    // Lets the window become smaller than its fields, which then scroll.
    QSize minimumSizeHint() const override { return {0, 0}; }
    bool hasHeightForWidth() const override { return widget()->hasHeightForWidth(); }
    int heightForWidth(int width) const override { return Bounded({width, HeightAt(width)}).height(); }

private:
    // Must be the first item in its parent's layout; the items after it are what has to stay on
    // the screen. With room for 950, margins of 10 and 10, and buttons of 40 with a spacing of 10,
    // 880 is left.
    QSize Bounded(QSize wanted) const {
        const QLayout& all = *parentWidget()->layout();
        const QMargins edges = all.contentsMargins();
        QSize room = RoomOnScreen(*window()) - QSize(edges.left() + edges.right(), edges.top() + edges.bottom());
        for (int i = 1; i < all.count(); ++i) room.rheight() -= all.itemAt(i)->sizeHint().height() + all.spacing();
        // Content too high gets a vertical bar. Without width for it, the bar would cover part of
        // the fields' width and could bring a horizontal one.
        if (wanted.height() > room.height()) wanted.rwidth() += verticalScrollBar()->sizeHint().width();
        return wanted.boundedTo(room);
    }
};
/// What comes and goes has room below the fields. Where that is scarce the fields scroll: nothing moves, and no window
/// grows.
struct FieldsAndNews : QWidget {
    // Takes over both as children. It has no layout of its own, so Place sets the positions, and
    // the event filters tell when a notice comes or goes.
    FieldsAndNews(Scroller& area, QLayout* layout) : fields(area), m_news(new QWidget(this)) {
        fields.setParent(this);
        layout->setContentsMargins(0, 0, 0, 0);
        m_news->setLayout(layout);
        m_news->installEventFilter(this);
        for (int i = 0; i < layout->count(); ++i) {
            // Hidden notices count too, so RoomForNews doesn't change when one is shown.
            KeepRoom(*layout->itemAt(i)->widget());
            layout->itemAt(i)->widget()->installEventFilter(this);
        }
    }
    // Notices wrap, so their height depends on the width: the present one, or the fields' if that
    // is larger.
    QSize sizeHint() const override {
        const QSize all = fields.sizeHint();
        return all.isEmpty() ? all : all + QSize(0, RoomForNews(std::max(width(), all.width())));
    }
    QSize minimumSizeHint() const override { return fields.minimumSizeHint(); }
    int HeightAt(int width) const { return fields.HeightAt(width) + RoomForNews(width); }
    bool event(QEvent* e) override {
        if (e->type() == QEvent::LayoutRequest) updateGeometry();
        if (e->type() == QEvent::LayoutRequest || e->type() == QEvent::Resize) Place();
        return QWidget::event(e);
    }
    bool eventFilter(QObject* o, QEvent* e) override {
        if (e->type() == QEvent::LayoutRequest || e->type() == QEvent::ShowToParent ||
            e->type() == QEvent::HideToParent)
            Place();
        return QWidget::eventFilter(o, e);
    }
    Scroller& fields;

private:
    int RoomForNews(int width) const { return m_news->layout()->heightForWidth(width); }
    void Place() {
        // The children include the layout, which is no widget. isHidden, unlike isVisible, gives
        // the right answer before the window is shown.
        const auto isThere = [](const QObject* o) {
            return o->isWidgetType() && !static_cast<const QWidget*>(o)->isHidden();
        };
        const int room = RoomForNews(width());
        // With a height of 300, news of 40 and fields that need 240, the 40 are always kept free.
        // If the fields need 280 they have all 300 until a notice is shown, then 260, and scroll.
        const bool isScarce = fields.LeastHeight(width()) > height() - room;
        const int needed = !isScarce || std::ranges::any_of(m_news->children(), isThere) ? room : 0;
        fields.setGeometry(0, 0, width(), height() - needed);
        m_news->setGeometry(0, height() - needed, width(), needed);
    }
    QWidget* m_news;
};
void ScrollAboveButtons(Peer& panel, bool isPage) {
    QWidget& w = *panel.widget;
    auto* root = static_cast<QVBoxLayout*>(w.layout());
    // Has to look before the bands leave the root. After KeepButtonsInPlace has moved the news,
    // none is found here and the plain area is used.
    QLayout* news = isPage || HasButtonThatActs(panel) ? TakeNews(panel) : nullptr;
    QLayout* bands = root->takeAt(0)->layout();
    // setLayout refuses a layout that still belongs to another one.
    bands->setParent(nullptr);
    bands->setContentsMargins(0, 0, 0, 0);
    auto* inner = new Fields;
    inner->setLayout(bands);
    auto* area = w.isWindow() ? new BoundedScroller(&w) : new Scroller(&w);
    area->setWidgetResizable(true);
    area->setFrameShape(QFrame::NoFrame);
    area->setFocusPolicy(Qt::NoFocus);  // Tab goes from field to field
    area->setWidget(inner);
    root->insertWidget(0, news ? new FieldsAndNews(*area, news) : static_cast<QWidget*>(area), 1);
}
QScrollArea* ScrollerOf(const QWidget& panel) {
    // Null while the bands are still a layout; the result is then null too, which PlaceChild
    // relies on.
    QWidget* first = panel.layout()->itemAt(0)->widget();
    const auto* both = dynamic_cast<FieldsAndNews*>(first);
    return both ? &both->fields : qobject_cast<QScrollArea*>(first);
}
// Needs ScrollAboveButtons to have run. The first item's share of the size hint is exchanged for
// its height at this width: 500 in all, 400 of it for the fields that now need 450, gives 550.
int HeightAt(const QWidget& panel, int width) {
    const QWidget* first = panel.layout()->itemAt(0)->widget();
    const QMargins edges = panel.layout()->contentsMargins();
    width -= edges.left() + edges.right();
    const auto* both = dynamic_cast<const FieldsAndNews*>(first);
    const int needed = both ? both->HeightAt(width) : static_cast<const Scroller*>(first)->HeightAt(width);
    return panel.sizeHint().height() - first->sizeHint().height() + needed;
}
int TitleWidth(const QWidget& w) {
    QFont font = w.font();
    font.setBold(true);  // as many a desktop does
    const QFontMetrics m(font);
    return m.horizontalAdvance(w.windowTitle()) + m.height() * 7;
}
void FitWindow(Peer& dialog) {
    QWidget& w = *dialog.widget;
    // Polishing can change fonts and so the sizes measured below.
    w.ensurePolished();
    KeepButtonsInPlace(dialog);
    ScrollAboveButtons(dialog);
    // The strut is a least width, so the title isn't cut off; a very long one gets no more than
    // half of the screen's room.
    if (!w.windowFlags().testFlag(Qt::FramelessWindowHint))
        static_cast<QVBoxLayout*>(w.layout())->addStrut(std::min(TitleWidth(w), RoomOnScreen(w).width() / 2));
    w.layout()->setSizeConstraint(QLayout::SetFixedSize);  // follows its controls from now on
}
// Check boxes and radio buttons pass here; IsEntry leaves them out.
static bool IsField(const QWidget& w) {
    const auto* edit = qobject_cast<const QLineEdit*>(&w);
    return !(edit && edit->isReadOnly()) && !qobject_cast<const QPushButton*>(&w) &&
           !qobject_cast<const QTabBar*>(&w) && !qobject_cast<const QScrollArea*>(&w);
}
/// Such as Next and OK. In a window beside others no button is the usual answer.
static bool IsAnswer(const QWidget& w) {
    const auto* button = qobject_cast<const QPushButton*>(&w);
    return button && button->isDefault() && w.window()->isModal();
}
static QWidget* NextInFrame(QWidget& from, bool (*suits)(const QWidget&)) {
    const QWidget* frame = &from;  // the chain goes on into the other child windows
    while (!frame->isWindow() && frame->windowType() != Qt::SubWindow) frame = frame->parentWidget();
    // Goes once around the circular chain, starting after from. isVisibleTo also works before the
    // window is shown.
    for (QWidget* w = from.nextInFocusChain(); w != &from; w = w->nextInFocusChain())
        if (w != frame && frame->isAncestorOf(w) && (w->focusPolicy() & Qt::TabFocus) && w->isEnabled() &&
            w->isVisibleTo(from.window()) && !w->focusProxy() && suits(*w))
            return &ChosenOfGroup(*w);
    return nullptr;
}
/// Space would switch a box on or off, and nobody has chosen that.
static bool IsEntry(const QWidget& w) { return IsField(w) && !qobject_cast<const QAbstractButton*>(&w); }
void FocusField(QWidget& from) {
    QWidget* next = NextInFrame(from, IsEntry);
    // With just a check box in the frame neither it nor the answer is chosen, and from takes the
    // focus itself.
    if (!next && !NextInFrame(from, IsField)) next = NextInFrame(from, IsAnswer);
    const bool isText = qobject_cast<QLineEdit*>(next);  // Qt selects it then, to be replaced
    (next ? next : &from)->setFocus(isText ? Qt::TabFocusReason : Qt::OtherFocusReason);
}
void FocusBox(QWidget& box) {
    // Check boxes count here, unlike in FocusField. Without a field the focus stays where it is.
    if (QWidget* first = NextInFrame(box, IsField)) first->setFocus(Qt::ShortcutFocusReason);
}
/// Qt would pass it to the next control, be it Close or Stop.
void PassFocusOn(QWidget& leaving) {
    QWidget* const now = leaving.window()->focusWidget();
    const bool isFrame = leaving.isWindow() || leaving.windowType() == Qt::SubWindow;
    // Nothing to do unless the focus is on the leaving widget or inside of it.
    if (isFrame || !now || (now != &leaving && !leaving.isAncestorOf(now))) return;
    QWidget* next = NextInFrame(leaving, IsEntry);
    (next && !leaving.isAncestorOf(next) ? next : leaving.parentWidget())->setFocus(Qt::OtherFocusReason);
}
QWidget& ChosenOfGroup(QWidget& w) {
    // Of a group of radio buttons the checked one takes the focus. If none is checked, or that one
    // is disabled or hidden, it stays with w.
    const auto* button = qobject_cast<QAbstractButton*>(&w);
    QWidget* chosen = button && button->group() ? button->group()->checkedButton() : nullptr;
    return chosen && chosen->isEnabled() && !chosen->isHidden() ? *chosen : w;
}
void PlaceChild(Peer& panel, QWidget* w) {
    const QScrollArea* area = ScrollerOf(*panel.widget);
    QLayout* bands = area ? area->widget()->layout() : panel.widget->layout()->itemAt(0)->layout();
    // The stretch that Close put at the end would share the height with the child.
    if (bands->itemAt(bands->count() - 1)->spacerItem()) delete bands->takeAt(bands->count() - 1);
    static_cast<QVBoxLayout*>(bands)->addWidget(w, 1);
}
static bool IsSmallByHand(const Peer& panel) {
    for (const Peer* p = &panel; p; p = p->Outer())
        if (dynamic_cast<CMDIChildWnd*>(p->object)) {
            // Smaller in one direction is enough: fitted 400 by 300 and now 500 by 250 gives 400
            // by 250, which differs. Without the property the size is invalid, and the answer is
            // no.
            const QSize fitted = p->widget->property(kFitted).toSize();
            return fitted.boundedTo(p->widget->size()) != fitted;
        }
    return false;
}
void Grow(Peer& panel) {
    const QSize needed = panel.widget->sizeHint();
    // Does nothing if the content fits, or if the child window around is smaller than it was
    // fitted.
    if (needed.boundedTo(panel.widget->size()) != needed && !IsSmallByHand(panel)) Refit(panel);
}
// Goes from the changed panel outwards, so each layout is up to date before the one around it is
// asked for its size. A child window fits itself and ends the walk.
void Refit(Peer& changed) {
    for (Peer* p = &changed; p; p = p->Outer()) {
        // Noted before activate, which may already resize the window. If the middle was at 400 and
        // is at 430 after growing, the move below shifts the window by -30.
        const QPoint middle = p->widget->geometry().center();
        if (p->widget->layout()) p->widget->layout()->activate();
        if (auto* frame = dynamic_cast<CMDIChildWnd*>(p->object)) return frame->FitToView();
        if (dynamic_cast<CMDIFrameWnd*>(p->object)) return;  // as large as the user wants it
        if (p->widget->isWindow() && !p->widget->isMaximized())
            p->widget->resize(p->widget->size().expandedTo(p->widget->sizeHint()));
        if (!p->loop) continue;
        // A dialog grows around its middle.
        p->widget->move(p->widget->pos() + middle - p->widget->geometry().center());
        KeepOnScreen(*p->widget);
    }
}
