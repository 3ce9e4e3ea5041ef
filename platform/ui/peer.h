// The native side of a window; for platform/ui/*.cpp only. Names Qt's classes but includes none.
#pragma once
#include <functional>
#include "platform/base/queue.h"
#include "platform/ui/window.h"

class CDialog;
class QColor;
class QEvent;
class QEventLoop;
class QKeyEvent;
class QPixmap;
class QScrollArea;
class QString;
class QWidget;
struct Control;

struct Peer {
    HWND hwnd;
    CWnd* object = nullptr;  ///< null once the window is being destroyed
    QWidget* widget = nullptr;
    Peer* parent = nullptr;
    std::vector<Peer*> children;  ///< in tab order
    bool popup = false;           ///< a window of its own; `parent` owns it
    Native kind = Native::Panel;
    int id = 0;
    unsigned style = 0;
    const wchar_t* text = L"";
    std::unique_ptr<CWnd> owned;        ///< the object when the template made it
    QEventLoop* loop = nullptr;         ///< of a modal dialog
    std::function<void()> alignLabels;  ///< of a panel, whose labels may have other texts now
    COLORREF color = 0;                 ///< what GetBackColor answered last
    bool painted = false, stale = false;
    bool moved = false;   ///< the user has moved a combo box's selection
    bool chosen = false;  ///< the focus came by the user's hand

    Peer* Outer() const { return popup ? nullptr : parent; }
    void Attach(CWnd&);  ///< `owned` stays what it is
    static void Detach(CWnd& o) { o.m_hWnd = 0; }
    static void NcDestroy(CWnd& o) { o.PostNcDestroy(); }
};
/// Registers a native window; the peer dies with the widget.
Peer& MakePeer(CWnd&, QWidget*, Peer* parent, int id = 0);
bool IsUiThread();
Peer* Find(HWND);  ///< null when it has gone; user-interface thread only
inline Peer* Find(const CWnd& w) { return Find(w.GetSafeHwnd()); }
Peer* FindByWidget(const QWidget*);
Peer* FindItem(const CWnd& dialog, int id);

/// Runs `f(peer)` on the user-interface thread; `otherwise` when there is no native window.
template <class R, class F>
R With(const CWnd& w, R otherwise, F f) {
    const HWND h = w.GetSafeHwnd();
    const auto run = [&] {
        if (Peer* p = Find(h)) otherwise = f(*p);
    };
    if (!h) return otherwise;
    if (IsUiThread())
        run();
    else
        CallOn(h, run);
    return otherwise;
}
template <class F>
void With(const CWnd& w, F f) {
    With(w, 0, [&](Peer& p) { return f(p), 0; });
}
/// The same with the widget as what it is; nothing happens when it is something else.
template <class W, class R, class F>
R As(const CWnd& w, R otherwise, F f) {
    return With(w, otherwise, [&](Peer& p) {
        auto* native = qobject_cast<W*>(p.widget);
        return native ? f(*native) : otherwise;
    });
}
template <class W, class F>
void As(const CWnd& w, F f) {
    As<W>(w, 0, [&](W& native) { return f(native), 0; });
}

void Notify(HWND control, UINT code);  ///< its own class first, then its parent
/// Around handlers that Qt calls from inside a widget.
struct HandlerScope {
    HandlerScope();
    HandlerScope(const HandlerScope&) = delete;
    ~HandlerScope();
};
/// Deletes a widget once the outermost handler has ended: Qt may be inside its event, below a later dialog's loop.
void Discard(QWidget*);
void SetText(Peer&, const CString&);
CString GetText(const Peer&);
void ApplyColor(Peer&);  ///< asks the object; ShowColor when it has another one now
void ShowColor(Peer&);

// layout.cpp
Peer& MakePanel(CDialog&, Peer* parent, QWidget*);  ///< with the controls of its template
void PlaceChild(Peer& panel, QWidget*);             ///< under the panel's own controls
void FitWindow(Peer& dialog);                       ///< before it is shown
/// What doesn't fit scrolls; the buttons below stay in sight, and in place when a notice comes. Below a page there are
/// its sheet's.
void ScrollAboveButtons(Peer& panel, bool isPage = false);
QScrollArea* ScrollerOf(const QWidget& panel);  ///< what scrolls there
int HeightAt(const QWidget& panel, int width);  ///< that shows all of it
/// When a banner or a notice comes. Below a wizard's page there is Next.
void KeepButtonsInPlace(Peer& panel, bool hasNext = false);
void KeepRoom(QWidget&);                          ///< also while it is hidden
void FocusField(QWidget& from);                   ///< the next one. Without any: a dialog's default button, or nothing
void FocusBox(QWidget& box);                      ///< the first control of a group box, for whoever asks for it
void PassFocusOn(QWidget& leaving);               ///< before it is disabled or hidden: to a field, or to nothing
QWidget& ChosenOfGroup(QWidget&);                 ///< for a radio button: the one that is on
int TitleWidth(const QWidget&);                   ///< with the buttons beside it
void Refit(Peer&);                                ///< after something inside has changed its size
void KeepOnScreen(QWidget& dialog);               ///< when it has grown, or nobody reaches its buttons
void Grow(Peer& panel);                           ///< when its controls need more room than it has
inline constexpr const char* kFitted = "fitted";  ///< a child window's property: its size when it was last fitted
Peer& MakeControl(Peer& panel, const Control&, int dialog);  // widgets.cpp

struct DialogAccess {
    static bool Start(CDialog&);  ///< WM_CREATE, then OnInitDialog; false when the window has gone meanwhile
};

// app.cpp
bool HandleInput(Peer&, QEvent*);  ///< keys and mouse buttons; true: taken
void PaintNow(QWidget*);
void DrawUncovered();                           ///< in the next wait, too: a window or a menu has closed
void ExplainStandstill();                       ///< some times a second during a wait
void RunGuarded(const std::function<void()>&);  ///< what it throws goes to HandlerFailed, not to Qt
/// Around the loop of a modal dialog, whoever draws it: hides the wait cursors of the windows behind it.
class ModalScope {
public:
    ModalScope();
    ModalScope(const ModalScope&) = delete;
    ~ModalScope();

private:
    int m_waitBase;
};
// mouse.cpp
void WatchMouse();
void NoteWindowSeen();           ///< the one that opened last takes clicks at once
bool IsResting(const QWidget&);  ///< see LetClicksRest
bool IsHeld(const QKeyEvent&);   ///< the press repeats an earlier one
void CaptureMouse(HWND);         ///< the mouse reaches this window only; null: all
HWND MouseCapture();
bool MouseReaches(const QWidget&);

bool IsPainting();        ///< messages and timers wait
void ForgetTimers(HWND);  // timers.cpp
long long TimerClock();   ///< in ms; AdvanceClock turns it
void RearmTimers();

// Tests put themselves in the place of a user here.
struct Stand {
    void (*modalWanted)(CDialog&) = nullptr;  ///< may throw
    void (*modalOpened)(CDialog&) = nullptr;  ///< before its loop
    bool (*askFile)(CString& name) = nullptr;
    double fontScale = 1;
};
extern Stand g_stand;

QPixmap PixmapOf(int picture, int height);  // picture.cpp; height 0: its own
QColor ColorOf(COLORREF);
QString Q(const CString&);
CString FromQ(const QString&);
