/*
 * Links Qt widgets to the CWnd objects above them, through one peer per window. MakePeer enters a
 * peer in g_peers, and a handle that is no longer in that table counts as destroyed. Qt events
 * enter through the event filter and leave as messages or notifications; CWnd methods go the other
 * way and reach the widget through With. A message handler may destroy the very window it serves,
 * so code that goes on afterwards checks again. Destruction is split: Bury cuts the links at once,
 * and Discard leaves the widget, with the peer inside its bond, for Qt to delete later.
 */
#include <QApplication>
#include <QEventLoop>
#include <QFocusEvent>
#include <QLayout>
#include <QPainter>
#include <QPointer>
#include <QScreen>
#include <QWidget>
#include <unordered_map>
#include "platform/ui/app.h"
#include "platform/ui/frame.h"
#include "platform/ui/peer.h"
#include "platform/ui/picture.h"

namespace {
// Keyed by handle number. The table doesn't own the peers: each lives inside its Bond.
std::unordered_map<std::uint64_t, Peer*> g_peers;

/// Ties a peer to its widget: sees its events and dies with it.
struct Bond : QObject {
    // As a child of the widget, the bond is deleted by Qt together with it.
    explicit Bond(QWidget* w) : QObject(w) { w->installEventFilter(this); }
    ~Bond() override {
        // Nothing to erase means that Bury has done all this already. The rest is for a widget
        // that Qt deletes first, for example along with its parent.
        if (g_peers.erase(peer.hwnd.id) == 0) return;
        UnregisterWindow(peer.hwnd);
        if (peer.loop) peer.loop->quit();
        if (peer.object) Peer::Detach(*peer.object);
    }
    bool eventFilter(QObject*, QEvent*) override;
    void Paint();
    Peer peer;
};
LRESULT Tell(HWND h, UINT message, WPARAM w = 0, LPARAM l = 0) { return SendMessage(h, message, w, l); }

/// Tab lands on the chosen button of a group.
bool PassOnFocus(QWidget& w, Qt::FocusReason reason) {
    QWidget& chosen = ChosenOfGroup(w);
    // A click or a plain setFocus stays where it landed. True makes the filter swallow the event,
    // since the chosen button gets a FocusIn of its own.
    if (&chosen == &w || (reason != Qt::TabFocusReason && reason != Qt::BacktabFocusReason)) return false;
    chosen.setFocus(reason);
    return true;
}

/// When the window comes back to the front, its focus is as it was.
void NoteChoice(Peer& p, Qt::FocusReason reason) {
    // These reasons bring back a focus that was there before, so the old value stays. Otherwise a
    // click or Tab sets it, and a plain setFocus(), as in CWnd::SetFocus, clears it.
    if (reason == Qt::ActiveWindowFocusReason || reason == Qt::PopupFocusReason || reason == Qt::MenuBarFocusReason)
        return;
    p.chosen = reason != Qt::OtherFocusReason;
}

void Bond::Paint() {
    // The flag changes before the message goes out, so a paint caused by the handler doesn't send
    // WM_PAINT again.
    if (!std::exchange(peer.painted, true)) Tell(peer.hwnd, WM_PAINT);
}
bool Bond::eventFilter(QObject*, QEvent* e) {
    // After Bury the widget may still get events until Qt deletes it. They are left to Qt.
    if (!peer.object) return false;
    const bool panel = peer.kind == Native::Panel;
    switch (e->type()) {
        case QEvent::KeyPress:
        case QEvent::MouseButtonPress:
        case QEvent::MouseButtonRelease:
        case QEvent::MouseButtonDblClick:
            return HandleInput(peer, e);
        case QEvent::FocusIn:
            if (PassOnFocus(*peer.widget, static_cast<QFocusEvent*>(e)->reason())) return true;
            NoteChoice(peer, static_cast<QFocusEvent*>(e)->reason());
            [[fallthrough]];
        case QEvent::FocusOut:
            // Panels report no focus changes, and a control whose own popup opens hasn't really
            // lost the focus.
            if (!panel && static_cast<QFocusEvent*>(e)->reason() != Qt::PopupFocusReason)
                Notify(peer.hwnd, e->type() == QEvent::FocusIn ? EN_SETFOCUS : EN_KILLFOCUS);
            return false;
        case QEvent::Close:  // refused for now: the handler may ask a question
            e->ignore();
            // Being posted, the message is handled after Qt has finished with this event, not
            // inside it.
            PostMessage(peer.hwnd, WM_CLOSE);
            return true;
        case QEvent::Resize:
            if (peer.loop && peer.widget->isVisible()) KeepOnScreen(*peer.widget);
            if (panel) Tell(peer.hwnd, WM_SIZE);
            return false;
        case QEvent::Show:
        case QEvent::Hide:
            // Spontaneous events come from the window system, as when the user minimizes a window.
            // Only showing and hiding by the program is reported, with 1 or 0 as wParam.
            if (panel && !e->spontaneous()) Tell(peer.hwnd, WM_SHOWWINDOW, e->type() == QEvent::Show);
            return false;
        case QEvent::LayoutRequest:
            if (peer.alignLabels) peer.alignLabels();
            if (panel && peer.parent && !peer.popup && peer.widget->isVisible()) Grow(peer);
            return false;
        case QEvent::Paint: {
            if (!panel && peer.kind != Native::Picture) return false;
            if (panel) Paint();
            // The WM_PAINT handler may have destroyed the window. The peer can still be read here
            // because Discard puts off the deletion.
            if (!peer.object) return true;
            QPainter painter(peer.widget);
            CDC dc(painter, {0, 0, peer.widget->width(), peer.widget->height()});
            bool drawn = false;
            RunGuarded([&] { drawn = peer.object->OnDraw(dc); });
            // False leaves the event to the widget, which then paints itself as usual.
            return drawn;
        }
        default:
            return false;
    }
}
}  // namespace

void KeepOnScreen(QWidget& dialog) {
    const QRect room = dialog.screen()->availableGeometry(), now = dialog.frameGeometry();
    // The outer max wins, so the top left corner stays visible even if the dialog is too large.
    // With a room from 0 to 1919, a dialog 800 wide at 1500 moves to 1119; one 2000 wide gets
    // min(..., -81) and then 0.
    const QPoint at(std::max(room.left(), std::min(now.left(), room.right() - now.width())),
                    std::max(room.top(), std::min(now.top(), room.bottom() - now.height())));
    if (at != now.topLeft() && dialog.layout()->sizeConstraint() == QLayout::SetFixedSize) dialog.move(at);
}
// Calling this again after a message tells whether the window survived it.
Peer* Find(HWND h) {
    const auto it = g_peers.find(h.id);
    return it == g_peers.end() ? nullptr : it->second;
}
Peer* FindByWidget(const QWidget* w) {
    for (auto& [id, p] : g_peers)
        if (p->widget == w) return p;
    return nullptr;
}
// Looks at direct children only, and the first match wins. Popups are passed over, since their IDs
// don't belong to the dialog's controls.
Peer* FindItem(const CWnd& dialog, int id) {
    if (Peer* p = Find(dialog))
        for (Peer* c : p->children)
            if (c->id == id && !c->popup) return c;
    return nullptr;
}
Peer& MakePeer(CWnd& object, QWidget* widget, Peer* parent, int id) {
    Peer& p = (new Bond(widget))->peer;
    p.hwnd = RegisterWindow();
    p.widget = widget;
    p.parent = parent;
    // A window of its own that still hangs in its parent's list: searches skip it, but Bury takes
    // it down with the parent.
    p.popup = parent && widget->isWindow();
    p.kind = object.GetNative();
    p.id = id;
    if (parent) parent->children.push_back(&p);
    g_peers[p.hwnd.id] = &p;
    p.Attach(object);
    return p;
}
void Peer::Attach(CWnd& o) {
    // The former object loses its handle, so its destructor leaves this window alone.
    if (object) object->m_hWnd = 0;
    object = &o;
    o.m_hWnd = hwnd.id;
}

static int g_handlers = 0;
// Widgets that wait for the outermost handler to end. A QPointer turns null if Qt deletes its
// widget sooner.
static std::vector<QPointer<QWidget>> g_discarded;
HandlerScope::HandlerScope() { ++g_handlers; }
HandlerScope::~HandlerScope() {
    if (--g_handlers) return;
    for (const auto& w : std::exchange(g_discarded, {}))
        if (w) w->deleteLater();
}
void Discard(QWidget* w) {
    w->hide();
    // deleteLater alone isn't enough inside a handler: a nested event loop, such as that of a
    // modal dialog, could delete a widget whose event is still being handled further up the stack.
    if (g_handlers)
        g_discarded.push_back(w);
    else
        w->deleteLater();
}

// The control's own object gets the notification first, marked as reflected, and then the parent
// gets it as a normal WM_COMMAND.
void Notify(HWND h, UINT code) {
    Peer* p = Find(h);
    if (!p || !p->object) return;
    const HandlerScope scope;
    // The ID takes the low 16 bits and the code those above: ID 5 with code 2 gives 0x20005.
    const WPARAM w = WPARAM(p->id & 0xFFFF) | WPARAM(code) << 16;
    MSG own{.hwnd = h, .message = WM_COMMAND, .wParam = w, .lParam = LPARAM(h.id), .reflected = true};
    DispatchMessage(own);  // not OnMessage: Qt is below us, nothing thrown may pass
    p = Find(h);           // the handler may have destroyed it
    if (p && p->parent) Tell(p->parent->hwnd, WM_COMMAND, w, LPARAM(h.id));
}

/// Children lose their windows first. The template's objects live on until Qt deletes the widget: one of them may be
/// the caller.
static void Bury(Peer& p) {
    const HWND h = p.hwnd;
    Tell(h, WM_DESTROY);
    // The handler may have destroyed the window itself; then the rest is already done.
    if (!Find(h)) return;
    // Each burial shortens p.children, hence the copy. A handler may also remove siblings, so a
    // pointer is followed only while it is still in the real list.
    for (Peer* c : std::vector(p.children))
        if (std::find(p.children.begin(), p.children.end(), c) != p.children.end()) Bury(*c);
    ForgetTimers(h);
    if (MouseCapture() == h) CaptureMouse({});
    if (p.loop) std::exchange(p.loop, nullptr)->quit();
    if (p.parent) std::erase(p.parent->children, &p);
    // From here on Find fails for this handle, and the bond's destructor has nothing left to do.
    g_peers.erase(h.id);
    UnregisterWindow(h);
    // Cleared before the object is told, so that the event filter ignores whatever still arrives.
    CWnd* o = std::exchange(p.object, nullptr);
    Peer::Detach(*o);
    // Nothing may touch the object after this, as it may have deleted itself.
    if (o != p.owned.get()) Peer::NcDestroy(*o);
}

CWnd::~CWnd() {
    // The derived parts are gone by now, so overrides no longer run. A class that must handle
    // WM_DESTROY has to destroy its window earlier.
    if (m_hWnd) CWnd::DestroyWindow();
}
void CWnd::DestroyWindow() {
    With(*this, [](Peer& p) {
        // Read beforehand, so that nothing after Bury needs the object.
        QWidget* w = p.widget;
        Bury(p);  // `this` may be deleted now
        Discard(w);
    });
}
bool CWnd::SavePicture(const std::string& file) const {
    // No format is passed, so Qt takes it from the ending of the file name.
    return With(*this, false, [&](Peer& p) { return p.widget->grab().save(QString::fromStdString(file)); });
}
CWnd* CWnd::GetParent() const {
    return With(*this, static_cast<CWnd*>(nullptr), [](Peer& p) { return p.parent ? p.parent->object : nullptr; });
}
CFrameWnd* CWnd::GetParentFrame() const {
    // The search starts at the parent, so a frame doesn't find itself.
    for (CWnd* w = GetParent(); w; w = w->GetParent())
        if (auto* frame = dynamic_cast<CFrameWnd*>(w)) return frame;
    return nullptr;
}
int CWnd::GetDlgCtrlID() const {
    return With(*this, 0, [](Peer& p) { return p.id; });
}
CWnd* CWnd::GetDlgItem(int id) const {
    return With(*this, static_cast<CWnd*>(nullptr), [&](Peer&) {
        Peer* c = FindItem(*this, id);
        return c ? c->object : nullptr;
    });
}
std::vector<CWnd*> CWnd::Items() const {
    return With(*this, std::vector<CWnd*>(), [](Peer& p) {
        std::vector<CWnd*> all;
        for (Peer* c : p.children)
            if (!c->popup) all.push_back(c->object);
        return all;
    });
}

void CWnd::SetWindowText(const CString& s) {
    With(*this, [&](Peer& p) { SetText(p, s); });
}
CString CWnd::GetWindowText() const {
    return With(*this, CString(), [](Peer& p) { return GetText(p); });
}
void CWnd::ShowWindow(int show) {
    With(*this, [&](Peer& p) {
        // Must come before hiding, when Qt would choose the next focus by itself.
        if (show == SW_HIDE) PassFocusOn(*p.widget);
        const bool isFrame = p.widget->isWindow() || p.widget->windowType() == Qt::SubWindow;
        if (!isFrame) return p.widget->setVisible(show != SW_HIDE);
        // A bool true equals SW_SHOWNORMAL and so restores a minimized or maximized window, while
        // SW_SHOW leaves its state alone.
        if (show == SW_SHOWMINIMIZED)
            p.widget->showMinimized();
        else if (show == SW_SHOWMAXIMIZED)
            p.widget->showMaximized();
        else if (show == SW_SHOWNORMAL && p.widget->windowState() != Qt::WindowNoState)
            p.widget->showNormal();
        else
            p.widget->setVisible(show != SW_HIDE);
    });
}
void CWnd::EnableWindow(bool on) {
    With(*this, [&](Peer& p) {
        // A window that rests loses its focus. Its first screen would get it afterwards, and come to the front.
        constexpr const char* kFocus = "focusBeforeRest";
        const auto before = p.widget->property(kFocus).value<QPointer<QWidget>>();
        // Must come before PassFocusOn, which may move the focus that is to be remembered.
        if (QWidget* const now = p.widget->focusWidget(); !on && now && p.widget->isWindow())
            p.widget->setProperty(kFocus, QVariant::fromValue(QPointer(now)));
        if (!on) PassFocusOn(*p.widget);
        p.widget->setEnabled(on);
        if (on && before) {
            // Climbs to the nearest ancestor that can take the focus, at the latest the window
            // itself.
            QWidget* now = before;  // what was disabled or hidden meanwhile leaves it to its page
            while (now != p.widget && !(now->isEnabled() && now->isVisibleTo(p.widget))) now = now->parentWidget();
            // With this reason NoteChoice keeps the old value, so giving the focus back doesn't
            // count as a new choice.
            now->setFocus(Qt::ActiveWindowFocusReason);
            p.widget->setProperty(kFocus, {});
        }
        ApplyColor(p);
    });
}
bool CWnd::IsWindowEnabled() const {
    // Measured against the parent, so a control in a disabled dialog can still answer true.
    return With(*this, false, [](Peer& p) { return p.widget->isEnabledTo(p.widget->parentWidget()); });
}
bool CWnd::IsWindowVisible() const {
    return With(*this, false, [](Peer& p) { return p.widget->isVisible(); });
}
bool CWnd::IsShown() const {
    return With(*this, false, [](Peer& p) { return !p.widget->isHidden(); });
}
void CWnd::SetFocus() {
    With(*this, [](Peer& p) {
        // In an inactive window setFocus has no effect until the window becomes active.
        p.widget->activateWindow();
        p.widget->setFocus();
    });
}
bool CWnd::HasFocus() const {
    return With(*this, false, [](Peer& p) {
        QWidget* f = QApplication::focusWidget();
        // Composite controls hold the focus in an inner widget, so descendants count too.
        return f && (f == p.widget || p.widget->isAncestorOf(f));
    });
}
void CWnd::SetFont(const CFont& font) {
    With(*this, [&](Peer& p) {
        QFont f = p.widget->font();
        // Zero keeps the present size. With a fontScale of 1.5, 10 points become 15.
        if (font.points) f.setPointSizeF(font.points * g_stand.fontScale);
        f.setBold(font.bold);
        p.widget->setFont(f);
    });
}
CRect CWnd::GetWindowRect() const {
    return With(*this, CRect(), [](Peer& p) {
        // A window's position is on the screen already; a child's is relative to its parent and
        // must be mapped.
        const QPoint at = p.widget->isWindow() ? p.widget->pos() : p.widget->mapToGlobal(QPoint());
        // Right and bottom lie just outside: 100 wide at 20 ends at 120, where QRect::right()
        // would say 119.
        return CRect{at.x(), at.y(), at.x() + p.widget->width(), at.y() + p.widget->height()};
    });
}
void CWnd::MoveWindow(const CRect& r) {
    With(*this, [&](Peer& p) { p.widget->setGeometry(r.left, r.top, r.Width(), r.Height()); });
}
void CWnd::CenterWindow() {
    With(*this, [](Peer& p) {
        // Before the first show the size may be out of date, and the centre depends on it.
        if (p.widget->layout()) p.widget->layout()->activate();
        QWidget* over = p.widget->parentWidget();
        while (over && !(over->isWindow() && over->isVisible())) over = over->parentWidget();
        const QRect room = over ? over->frameGeometry() : p.widget->screen()->availableGeometry();
        // In a room from 0 to 1919 the centre is 959; a widget 400 wide has its own at 199, so it
        // goes to 760.
        p.widget->move(room.center() - p.widget->rect().center());
    });
}

void CWnd::SetDlgItemText(int id, const CString& s) {
    if (CWnd* w = GetDlgItem(id)) w->SetWindowText(s);
}
CString CWnd::GetDlgItemText(int id) const {
    CWnd* w = GetDlgItem(id);
    return w ? w->GetWindowText() : CString();
}
void CWnd::ShowItems(std::initializer_list<int> ids, bool on) {
    for (int id : ids)
        if (CWnd* w = GetDlgItem(id)) w->ShowWindow(on);
}
void CWnd::EnableItems(std::initializer_list<int> ids, bool on) {
    for (int id : ids)
        if (CWnd* w = GetDlgItem(id)) w->EnableWindow(on);
}

void CWnd::Invalidate() {
    With(*this, [](Peer& p) {
        ApplyColor(p);
        p.widget->update();
    });
}
void CWnd::UpdateWindow() {
    With(*this, [](Peer& p) { PaintNow(p.widget); });
}
void CWnd::SetCapture() {
    With(*this, [](Peer& p) { CaptureMouse(p.hwnd); });
}
void CWnd::ReleaseCapture() {
    With(*this, [](Peer& p) {
        // A window can't release a capture that another one has taken since.
        if (MouseCapture() == p.hwnd) CaptureMouse({});
    });
}
void CWnd::SendMessageToDescendants(UINT m, WPARAM w, LPARAM l) {
    With(*this, [&](Peer& p) {
        // Handles are kept instead of pointers, because a handler may destroy any of these
        // windows. Find then leaves out those that are gone.
        std::vector<HWND> all;
        for (Peer* c : p.children)
            if (!c->popup) all.push_back(c->hwnd);
        for (HWND h : all) {
            Tell(h, m, w, l);
            if (Peer* c = Find(h)) c->object->SendMessageToDescendants(m, w, l);
        }
    });
}
