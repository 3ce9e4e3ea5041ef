/*
 * Builds a frame's menu bar from registered tables and carries its commands to the program's
 * objects. FillMenuBar turns a table into Qt menus, and AddCommand ties each entry to the frame.
 * When a menu opens, Ask finds out whether its entries are enabled or checked; when one is chosen,
 * it is asked again before WM_COMMAND goes out. Both questions and commands travel through Route,
 * which stops at the first object that takes the message.
 */
#include "platform/ui/menu.h"
#include <QMenuBar>
#include <QScreen>
#include "platform/ui/app.h"
#include "platform/ui/frame.h"
#include "platform/ui/look.h"
#include "platform/ui/menubar.h"
#include "platform/ui/peer.h"
#include "platform/base/resource.h"

// Made at its first use, so tables can be added even while other static objects are being
// constructed.
static std::vector<const MenuTemplate*>& Menus() {
    static std::vector<const MenuTemplate*> all;
    return all;
}
void AddMenus(std::span<const MenuTemplate> menus) {
    for (const MenuTemplate& m : menus) Menus().push_back(&m);
}
const MenuTemplate* FindMenu(int id) {
    // When two tables have the same number, the one added first wins.
    for (const MenuTemplate* m : Menus())
        if (m->id == id) return m;
    return nullptr;
}

namespace {
/// Opens below its title. What has no room there scrolls; Qt would cover the menu bar first.
class HangingMenu : public QMenu {
public:
    HangingMenu(const QString& text, QMenuBar& bar) : QMenu(text, &bar), m_bar(bar) {}
    QSize sizeHint() const override {
        const QSize all = QMenu::sizeHint();
        return IsTooHigh(all) ? QSize(all.width(), m_bar.screen()->geometry().height() + 1) : all;  // so it scrolls
    }

private:
    QRect Room() const {
        // bottomLeft is the title's last row of pixels; the menu starts one below.
        const QPoint at = m_bar.mapToGlobal(m_bar.actionGeometry(menuAction()).bottomLeft()) + QPoint(0, 1);
        return {at, QPoint(at.x() + width() - 1, m_bar.screen()->availableGeometry().bottom())};
    }
    // With too little room, eight bar heights or less, Qt places the menu as usual. A bar of 25
    // pixels needs more than 200 below it.
    bool IsTooHigh(QSize all) const { return all.height() > Room().height() && Room().height() > 8 * m_bar.height(); }
    void showEvent(QShowEvent* e) override {
        const bool scrolls = IsTooHigh(QMenu::sizeHint());
        if (scrolls) setGeometry(Room());
        setProperty(kMenuInset, scrolls ? Room().top() - m_bar.screen()->geometry().top() : 0);
        QMenu::showEvent(e);
    }
    void hideEvent(QHideEvent* e) override {
        setProperty(kMenuInset, 0);
        QMenu::hideEvent(e);
    }
    QMenuBar& m_bar;
};

/// Offers a message to the active view, its frame, the main frame and the application.
bool Route(CMDIFrameWnd& frame, UINT message, WPARAM w, LPARAM l) {
    // Handles rather than pointers: a handler may destroy a window further along the way, and Find
    // then passes over it.
    std::vector<HWND> way;
    if (CMDIChildWnd* child = frame.GetActiveFrame()) {
        if (child->GetActiveView()) way.push_back(child->GetActiveView()->GetSafeHwnd());
        way.push_back(child->GetSafeHwnd());
    }
    way.push_back(frame.GetSafeHwnd());
    bool taken = false;
    for (const HWND h : way) {
        MSG m{.hwnd = h, .message = message, .wParam = w, .lParam = l};
        CallOn(h, [&] {  // keeps what a handler throws away from Qt
            if (Peer* p = Find(h)) taken = p->object->OnMessage(m);
        });
        if (taken) return true;
    }
    MSG m{.message = message, .wParam = w, .lParam = l};
    RunGuarded([&] { taken = AfxGetApp()->OnMessage(m); });
    return taken;
}
bool HasHandler(CMDIFrameWnd& frame, int id) {
    struct Search {
        int id;
        bool found;
    } search{id, false};
    // The answer comes through a plain function pointer and the address of a local, so it must
    // arrive before Route returns. An object that returned true here would end the search early.
    Route(frame, WM_LISTIDS, WPARAM(+[](void* s, int known) {
              auto* mine = static_cast<Search*>(s);
              mine->found |= known == mine->id;
          }),
          LPARAM(&search));
    return search.found;
}
CCmdUI Ask(CMDIFrameWnd& frame, int id) {
    CCmdUI ui{id};
    // If nobody answers for the entry, it is enabled just when somebody handles its command.
    if (!Route(frame, WM_UPDATEUI, WPARAM(id), LPARAM(&ui))) ui.Enable(HasHandler(frame, id));
    return ui;
}
void AddCommand(QMenu& menu, CMDIFrameWnd& frame, const QString& text, const MenuItem& item) {
    QAction* a = menu.addAction(text);
    const int id = item.id;
    a->setData(id);
    a->setStatusTip(Q(LoadDialogText(0, -id, item.prompt)));
    const HWND h = frame.GetSafeHwnd();
    QObject::connect(a, &QAction::triggered, a, [&frame, h, id] {  // asked again: a key may come without the menu
        const HandlerScope scope;
        DrawUncovered();
        // Find comes first: `frame` is a bare reference and may be used only while its window
        // exists.
        if (Find(h) && Ask(frame, id).enabled) Route(frame, WM_COMMAND, WPARAM(id), 0);
    });
    QObject::connect(&menu, &QMenu::aboutToShow, a, [&frame, a, id] {
        const CCmdUI ui = Ask(frame, id);
        a->setEnabled(ui.enabled);
        // Checkable comes before checked, because Qt ignores a check mark on an action that can't
        // have one.
        a->setCheckable(ui.checked);
        a->setChecked(ui.checked);
    });
}
}  // namespace

void FillMenuBar(QMenuBar& bar, CMDIFrameWnd& frame, int id) {
    if (bar.property("menu") == id) return;
    bar.setProperty("menu", id);
    const auto old = bar.findChildren<QMenu*>(QString(), Qt::FindDirectChildrenOnly);
    bar.clear();
    // Clearing the bar removes the actions but leaves the menus as its children. Submenus go with
    // the menu that owns them.
    for (QMenu* m : old)
        if (m->property("ours").toBool()) Discard(m);  // one of them may be the caller
    const MenuTemplate* t = FindMenu(id);
    if (!t) return;
    // The popups not yet ended, innermost last. Entries and separators go into the last one, so a
    // table must open a popup before them and end each popup once.
    std::vector<QMenu*> open;
    int popups = 0;
    for (const MenuItem& item : t->items) {
        const bool isCommand = item.id > 0;  // the same in every menu
        // Popups have no number of their own and are looked up as -1, -2 and so on in table order,
        // nested ones included. A popup put in between shifts the keys of those after it.
        if (item.id == MenuItem::popup) --popups;
        const QString text = Q(LoadDialogText(isCommand ? 0 : id, isCommand ? item.id : popups, item.text));
        if (item.id == MenuItem::popup) {
            if (open.empty())
                bar.addMenu(open.emplace_back(new HangingMenu(text, bar)));
            else
                open.push_back(open.back()->addMenu(text));
            open.back()->setProperty("ours", true);
        } else if (item.id == MenuItem::endPopup)
            open.pop_back();
        else if (item.id == MenuItem::separator)
            open.back()->addSeparator();
        else
            AddCommand(*open.back(), frame, text, item);
    }
}
