/*
 * Builds the main window and the child frames inside it, each around the form view of a document.
 * A child frame is a Qt subwindow that holds a scroll area, which holds the view's panel;
 * FitToView works out its size from that panel and runs again whenever WM_REFIT arrives. When a
 * view goes, it detaches itself from its frame and its document, and posts WM_VIEW_GONE so that
 * the frame follows. The main frame watches which subwindow is active, tells the views, and shows
 * the menu that fits.
 */
#include "platform/ui/frame.h"
#include <QApplication>
#include <QLayout>
#include <QMainWindow>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMenuBar>
#include <QAbstractButton>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <algorithm>
#include "platform/ui/app.h"
#include "platform/ui/document.h"
#include "platform/ui/ending.h"
#include "platform/ui/look.h"
#include "platform/ui/menubar.h"
#include "platform/ui/peer.h"

// These are posted, not sent, so that the work waits until Qt has finished the change that it is
// reporting.
const UINT WM_VIEW_GONE = NewMessage(), WM_REFIT = NewMessage(), WM_IN_FRONT = NewMessage();

static QMdiArea* Area(const CWnd& frame) {
    const Peer* p = Find(frame);
    // The casts are unchecked: this is for the main frame, whose widget is a QMainWindow with a
    // QMdiArea in its centre.
    return p ? static_cast<QMdiArea*>(static_cast<QMainWindow*>(p->widget)->centralWidget()) : nullptr;
}
template <class T>
static T* ObjectOf(const QWidget* w) {
    const Peer* p = w ? FindByWidget(w) : nullptr;
    return p ? dynamic_cast<T*>(p->object) : nullptr;
}

CDocument* CFrameWnd::GetActiveDocument() const {
    const CFormView* v = GetActiveView();
    return v ? v->GetDocument() : nullptr;
}
static QPoint Inside(const QSize& room, QPoint at, const QSize& size) {
    // In a room 800 wide a window of 300 at x = 700 moves to 500. One of 900 would give an upper
    // bound of -100, below the lower one, which clamp doesn't allow; max makes it 0.
    return {std::clamp(at.x(), 0, std::max(0, room.width() - size.width())),
            std::clamp(at.y(), 0, std::max(0, room.height() - size.height()))};
}
void CFrameWnd::ActivateFrame() {
    With(*this, [](Peer& p) {
        if (p.widget->isMinimized()) p.widget->showNormal();
        p.widget->show();
        if (auto* sub = qobject_cast<QMdiSubWindow*>(p.widget)) {
            sub->mdiArea()->setActiveSubWindow(sub);
            if (!sub->isMaximized()) sub->move(Inside(sub->mdiArea()->maximumViewportSize(), sub->pos(), sub->size()));
        } else
            p.widget->activateWindow();
        p.widget->raise();
    });
    const CFormView* view = GetActiveView();  // its keys work at once
    if (view)
        With(*view, [](Peer& p) {
            QWidget* now = p.widget->window()->focusWidget();
            // A focus on a field of the view is kept. If it is nowhere, outside the view or on a
            // button, the search starts again from the view's own panel.
            if (!now || !p.widget->isAncestorOf(now) || qobject_cast<const QAbstractButton*>(now)) now = p.widget;
            if (const Peer* at = FindByWidget(now); at && at->kind == Native::Panel) FocusField(*now);
        });
}

// ---- child frame
namespace {
struct ChildFrame : QMdiSubWindow {
    /// Qt hides it for a moment as it is maximized or restored, and then the next field would get the focus.
    bool focusNextPrevChild(bool next) override { return !isHidden() && QMdiSubWindow::focusNextPrevChild(next); }
};
}  // namespace

bool CMDIChildWnd::Create(CMDIFrameWnd& main, std::unique_ptr<CFormView> view, CDocument* document) {
    QMdiArea* area = Area(main);
    if (!area) return false;
    auto* sub = new ChildFrame;
    auto* scroll = new QScrollArea;  // for windows that are smaller than the buttons below the fields
    scroll->setWidgetResizable(true);
    scroll->setFrameShape(QFrame::NoFrame);
    scroll->setFocusPolicy(Qt::NoFocus);
    sub->setWidget(scroll);
    area->addSubWindow(sub);
    Peer& p = MakePeer(*this, sub, Find(main));
    // Handlers that run during Start may destroy this frame, so the handle is kept apart from the
    // object.
    const HWND h = p.hwnd;
    QObject::connect(sub, &QMdiSubWindow::windowStateChanged, sub, [h](auto before, auto now) {
        // The exclusive or leaves the bits that have changed, so a mere activation doesn't cause a
        // refit.
        if ((before ^ now) & Qt::WindowMaximized) PostMessage(h, WM_REFIT);
    });
    auto* panel = new QWidget(scroll);  // not a window of its own
    m_view = view.release();            // it deletes itself from now on
    // Frame and document are linked before Start, because OnInitDialog may ask for them.
    m_view->m_frame = this;
    m_view->m_document = document;
    if (document) document->m_views.push_back(m_view);
    ScrollAboveButtons(MakePanel(*m_view, &p, panel));
    ScrollerOf(*panel)->setFocusPolicy(Qt::TabFocus);  // a click beside the fields leaves the focus where it was
    scroll->setWidget(panel);
    if (!DialogAccess::Start(*m_view) || !Find(h)) return false;
    FitToView();
    return true;
}
/// A chart or a list that takes whatever room there is.
static bool Fills(const Peer& p) {
    return (p.style & Fill) || std::ranges::any_of(p.children, [](const Peer* c) { return !c->popup && Fills(*c); });
}
/// Beside or below the other windows, where it covers least of them.
static QPoint FreePlace(const QMdiSubWindow& sub) {
    // Two thirds of the font's height: 12 pixels for a font 18 high.
    const int gap = sub.fontMetrics().height() * 2 / 3;
    std::vector<QRect> others;
    std::vector<QPoint> places{{gap, gap}};
    for (const QMdiSubWindow* other : sub.mdiArea()->subWindowList()) {
        if (other == &sub || other->isHidden()) continue;
        const QRect r = others.emplace_back(other->geometry());
        // With n other windows in sight there are 2n + 1 places to compare.
        places.insert(places.end(), {r.topRight() + QPoint(gap, 0), r.bottomLeft() + QPoint(0, gap)});
    }
    // Moved inside before they are compared, since that may push a place back over a window.
    for (QPoint& at : places) at = Inside(sub.mdiArea()->maximumViewportSize(), at, sub.size());
    // Of equally good places the first wins, so the top left corner is taken when it is free.
    // Where two windows overlap each other, the common part counts twice.
    return std::ranges::min(places, {}, [&](QPoint at) {
        int covered = 0;
        for (const QRect& r : others) {
            const QRect common = r & QRect(at, sub.size());
            covered += common.width() * common.height();
        }
        return covered;
    });
}
void CMDIChildWnd::FitToView() {
    With(*this, [&](Peer& p) {
        auto* sub = static_cast<QMdiSubWindow*>(p.widget);
        auto* scroll = qobject_cast<QScrollArea*>(sub->widget());
        if (!m_view || !scroll || !scroll->widget() || sub->isMinimized()) return;
        QWidget& panel = *scroll->widget();
        ScrollerOf(panel)->widget()->layout()->activate();  // else it still counts what has been hidden
        panel.layout()->itemAt(0)->widget()->updateGeometry();
        // The layouts are brought up to date from the inside out, so that the size hints below are
        // current.
        panel.layout()->activate();
        const bool staysTogether = sub->isMaximized() && !Fills(p);
        // In a maximized frame without anything that grows, the panel is held at its natural size,
        // or its controls would drift apart. Otherwise the limit is lifted again.
        panel.setMaximumSize(staysTogether ? panel.sizeHint() : QSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX));
        if (sub->isMaximized()) return;
        // What title bar and borders add around the scroll area.
        const QSize frame = sub->sizeHint() - scroll->sizeHint();
        const QSize room = sub->mdiArea()->maximumViewportSize();
        QSize wanted = panel.sizeHint().expandedTo({TitleWidth(*sub), 0});
        // Taken after the width is settled, because the height depends on it.
        wanted.setHeight(HeightAt(panel, wanted.width()));
        wanted += frame;
        const int bar = scroll->verticalScrollBar()->sizeHint().width();
        // A vertical scroll bar takes its width from the panel. With a room of 800x600, a wanted
        // size of 400x700 and a bar of 16, the window becomes 416x600.
        if (wanted.height() > room.height()) wanted.rwidth() += bar;
        // A desk smaller than 200x150 counts as that size, so that the window doesn't shrink away
        // with it.
        wanted = wanted.boundedTo(room.expandedTo(QSize(200, 150)));
        // Desk compares this with the actual size to tell whether somebody has resized the window
        // since.
        sub->setProperty(kFitted, wanted);
        if (sub->size() == wanted) return;
        sub->resize(wanted);
        sub->move(Inside(room, sub->pos(), wanted));
    });
}
void CMDIChildWnd::OnShowWindow(WPARAM shown, LPARAM) {
    // Fitted first, because FreePlace needs the final size.
    FitToView();
    // The flag is set at the first showing, not by a message about hiding; later showings leave
    // the window where the user has put it.
    if (!shown || std::exchange(m_isPlaced, true)) return;
    As<QMdiSubWindow>(*this, [](auto& sub) {
        if (!sub.isMaximized()) sub.move(FreePlace(sub));
    });
}
void CFormView::ResizeParentToFit() {
    if (m_frame) m_frame->FitToView();
}
bool CMDIChildWnd::OnMessage(MSG& m) {
    return On(m, this)
               .Message(WM_CLOSE, &CMDIChildWnd::OnClose)
               .Message(WM_SHOWWINDOW, &CMDIChildWnd::OnShowWindow)
               .Message(WM_REFIT, &CMDIChildWnd::FitToView)
               .Message(WM_IN_FRONT, &CMDIChildWnd::OnInFront)
               .Message(WM_VIEW_GONE, &CMDIChildWnd::OnViewGone) ||
           CFrameWnd::OnMessage(m);
}
void CMDIChildWnd::OnClose() {
    // Read before the question, since afterwards this object may be gone.
    const HWND h = GetSafeHwnd();
    CDocument* d = GetActiveDocument();
    if ((!d || d->CanCloseFrame(*this)) && Find(h)) DestroyWindow();  // it may have gone while the user was asked
}
/// A button that was pressed long ago isn't meant by the next key.
void CMDIChildWnd::OnInFront() {
    With(*this, [](Peer& p) {
        QWidget* now = p.widget->window()->focusWidget();
        if (qobject_cast<QAbstractButton*>(now) && p.widget->isAncestorOf(now)) PassFocusOn(*now);
    });
}
void CMDIChildWnd::OnViewGone() { DestroyWindow(); }

// ---- form view
bool CFormView::OnMessage(MSG& m) {
    if (m.message == WM_CLOSE) return false;  // a view goes at once; its frame asks
    return CDialog::OnMessage(m);
}
void CFormView::PostNcDestroy() {
    if (m_frame) {
        // Cleared first, so that nothing reaches the view through its frame while it goes.
        m_frame->m_view = nullptr;
        PostMessage(m_frame->GetSafeHwnd(), WM_VIEW_GONE);  // lost when the frame is going too
    }
    if (m_document) m_document->RemoveView(*this);
    // Last, because RemoveView still needs the view and the document may be deleted there.
    delete this;
}

// ---- main frame
/// Its windows that nobody has sized follow the room that they have.
struct Desk : QMdiArea {
    void resizeEvent(QResizeEvent* e) override {
        QMdiArea::resizeEvent(e);
        // A window that hasn't been fitted has no such property; it reads as an invalid size,
        // which matches no window.
        for (const QMdiSubWindow* sub : subWindowList())
            if (const Peer* window = FindByWidget(sub); window && sub->size() == sub->property(kFitted).toSize())
                PostMessage(window->hwnd, WM_REFIT);  // one that is closing has none
    }
};
bool CMDIFrameWnd::Create(const CString& title, int menu) {
    auto* w = new QMainWindow;
    auto* area = new Desk;
    area->setHorizontalScrollBarPolicy(Qt::ScrollBarAsNeeded);
    area->setVerticalScrollBarPolicy(Qt::ScrollBarAsNeeded);
    area->setBackground(Colors().desk);
    area->setActivationOrder(QMdiArea::ActivationHistoryOrder);  // whose front one closes shows the one before
    w->setCentralWidget(area);
    w->setWindowTitle(Q(title));
    w->resize(1100, 760);
    const HWND h = MakePeer(*this, w, nullptr).hwnd;
    // Set before WM_CREATE is sent, so that its handlers find the main window. A later main frame
    // doesn't displace the first.
    if (!AfxGetApp()->m_pMainWnd) AfxGetApp()->m_pMainWnd = this;
    QObject::connect(area, &QMdiArea::subWindowActivated, w, [this, h](QMdiSubWindow* sub) {
        // The area may still report a change while the window is being taken down, and then `this`
        // mustn't be used.
        if (!Find(h)) return;
        auto* frame = ObjectOf<CMDIChildWnd>(sub);
        // Kept as a handle, not a pointer, because the view may be destroyed before the next
        // change.
        const HWND before = std::exchange(m_activeView, frame && frame->m_view ? frame->m_view->GetSafeHwnd() : HWND());
        if (before == m_activeView) return;
        if (frame) PostMessage(frame->GetSafeHwnd(), WM_IN_FRONT);  // Qt gives it its focus back afterwards
        const Peer* waiting = Find(MouseCapture());  // behind another window it would keep that from the mouse
        if (sub && waiting && !sub->isAncestorOf(waiting->widget)) CaptureMouse({});
        // The view that was active hears first that it no longer is, then the new one. Each is
        // looked up just before its call, since the handler before it may have closed it.
        for (const HWND v : {before, m_activeView})
            if (Peer* p = Find(v))
                RunGuarded([&] { static_cast<CFormView*>(p->object)->OnActivateView(v == m_activeView); });
        if (Find(h)) ShowMenu();
    });
    SetMenu(menu);
    return SendMessage(h, WM_CREATE) != -1 && Find(h);
}
void CMDIFrameWnd::SetMenu(int menu) {
    m_menu = menu;
    ShowMenu();
}
void CMDIFrameWnd::ShowMenu() {
    const CDocument* d = GetActiveDocument();
    // 0 stands for no menu of its own, and m_menu is shown.
    const int own = d && d->GetDocTemplate() ? d->GetDocTemplate()->GetMenu() : 0;
    With(*this,
         [&](Peer& p) { FillMenuBar(*static_cast<QMainWindow*>(p.widget)->menuBar(), *this, own ? own : m_menu); });
}
CMDIChildWnd* CMDIFrameWnd::GetActiveFrame() const {
    QMdiArea* area = Area(*this);
    return area ? ObjectOf<CMDIChildWnd>(area->currentSubWindow()) : nullptr;
}
CFormView* CMDIFrameWnd::GetActiveView() const {
    const CMDIChildWnd* f = GetActiveFrame();
    return f ? f->GetActiveView() : nullptr;
}
std::vector<CMDIChildWnd*> CMDIFrameWnd::GetFrames() const {
    std::vector<CMDIChildWnd*> all;
    for (CWnd* w : Items())
        if (auto* f = dynamic_cast<CMDIChildWnd*>(w)) all.push_back(f);
    return all;
}
// QRect counts its last pixel as its right edge, CRect the one after it: left 10 and width 100
// give 110, where QRect::right() gives 109.
static CRect RectOf(const QRect& r) { return {r.left(), r.top(), r.left() + r.width(), r.top() + r.height()}; }
WindowPlacement CMDIFrameWnd::GetPlacement() const {
    return With(*this, WindowPlacement(), [&](Peer& p) {
        QRect r = p.widget->normalGeometry();
        // normalGeometry() leaves out the title bar, while move() in ShowAt places the outer
        // frame. With the frame at (100, 100) and the inside at (101, 130) the position shifts by
        // (-1, -30); without that the window would creep down with every save and restore.
        if (RectOf(r) != m_shownAt)  // it has had a title bar there, which counts
            r.translate(p.widget->frameGeometry().topLeft() - p.widget->geometry().topLeft());
        return WindowPlacement{RectOf(r), p.widget->isMinimized(), bool(p.widget->windowState() & Qt::WindowMaximized)};
    });
}
static int TitleHeight(const QWidget& w) { return 2 * w.fontMetrics().height(); }
CRect CMDIFrameWnd::GetFirstRect() const {
    return With(*this, CRect(), [](Peer& p) {
        const int unit = p.widget->fontMetrics().height();
        const QRect room = p.widget->screen()->availableGeometry().adjusted(10, 10, -10, -10 - TitleHeight(*p.widget));
        // With a font 16 high that is 1536x736. A screen with 1366x768 available leaves a room of
        // 1346x716, which then is the size.
        return RectOf({room.topLeft(), QSize(96 * unit, 46 * unit).boundedTo(room.size())});
    });
}
void CMDIFrameWnd::ShowAt(const WindowPlacement& place) {
    With(*this, [&](Peer& p) {
        QRect r(place.normal.left, place.normal.top, place.normal.Width(), place.normal.Height());
        // The centre decides which screen it belongs to. If that screen is no longer there, the
        // primary one is used.
        const QScreen* screen = QGuiApplication::screenAt(r.center());
        const QRect room = (screen ? screen : QGuiApplication::primaryScreen())
                               ->availableGeometry()
                               .adjusted(0, 0, -10, -TitleHeight(*p.widget));
        // The room is applied last, so it wins over the minimum size. It also keeps the bounds of
        // the two clamps below in order.
        r.setSize(r.size().expandedTo(p.widget->minimumSizeHint()).boundedTo(room.size()));
        r.moveTo(std::clamp(r.left(), room.left(), room.right() + 1 - r.width()),
                 std::clamp(r.top(), room.top(), room.bottom() + 1 - r.height()));
        p.widget->resize(r.size());
        p.widget->move(r.topLeft());
        m_shownAt = RectOf(r);
        // Size and position are set before the state, so that restoring a maximized window brings
        // it back to them.
        p.widget->setWindowState((place.minimized ? Qt::WindowMinimized : Qt::WindowNoState) |
                                 (place.maximized ? Qt::WindowMaximized : Qt::WindowNoState));
        p.widget->show();
    });
}
bool CMDIFrameWnd::OnMessage(MSG& m) {
    return On(m, this).Message(WM_CLOSE, &CMDIFrameWnd::OnClose).Clicked(ID_APP_EXIT, &CMDIFrameWnd::OnExit) ||
           CFrameWnd::OnMessage(m);
}
void CMDIFrameWnd::OnClose() {
    for (CMDIChildWnd* f : GetFrames()) {
        const auto open = GetFrames();  // some may have gone while the user was asked
        // `f` is compared as an address before it is used, because it may have been deleted.
        if (std::find(open.begin(), open.end(), f) == open.end()) continue;
        // Nothing is destroyed until every document has been asked, so one refusal leaves all the
        // remaining windows open.
        if (CDocument* d = f->GetActiveDocument(); d && !IsProgramEnding() && !d->CanCloseFrame(*f)) return;
    }
    DestroyWindow();
}
void CMDIFrameWnd::PostNcDestroy() {
    // The program ends with its main window; another frame of this class may go without that.
    if (AfxGetApp()->m_pMainWnd != this) return;
    AfxGetApp()->m_pMainWnd = nullptr;
    AfxGetApp()->Quit();
}
