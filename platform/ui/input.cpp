// Keys and mouse buttons on their way to a window of the program.
#include <QApplication>
#include <QKeyEvent>
#include <QPushButton>
#include <QTabBar>
#include <algorithm>
#include "platform/ui/app.h"
#include "platform/ui/frame.h"
#include "platform/ui/layout.h"
#include "platform/ui/peer.h"

static constexpr UINT kF4 = VK_F1 + 3;
static UINT VirtualKey(const QKeyEvent& e) {
    switch (e.key()) {
        case Qt::Key_Return:
        case Qt::Key_Enter:
            return VK_RETURN;
        case Qt::Key_Escape:
            return VK_ESCAPE;
        case Qt::Key_Backspace:
            return 8;
        case Qt::Key_Tab:
            return 9;
        case Qt::Key_Delete:
            return 46;
        default:
            if (e.key() >= Qt::Key_F1 && e.key() <= Qt::Key_F12) return VK_F1 + UINT(e.key() - Qt::Key_F1);
            return e.key() < 256 ? UINT(e.key()) : 255;
    }
}
static bool PreTranslate(Peer& at, MSG& m) {
    if (AfxGetApp()->PreTranslateMessage(m)) return true;
    for (Peer* p = &at; p && p->object; p = p->Outer())
        if (p->object->PreTranslateMessage(m)) return true;
    return !Find(m.hwnd);
}
/// Escape reaches the page in front, too, when the focus is on its tabs.
static const Peer* ButtonFor(const Peer& panel, UINT key, const Peer& dialog) {
    for (const Peer* c : panel.children) {
        if (c->popup || !c->widget->isVisibleTo(dialog.widget)) continue;
        const bool cancels = &panel != &dialog && c->id == IDCANCEL;
        if (key == VK_ESCAPE ? (c->style & Closing) || cancels : c->style & Default) return c;
        const Peer* inner = key == VK_ESCAPE ? ButtonFor(*c, key, dialog) : nullptr;
        if (inner) return inner;
    }
    return nullptr;
}
/// Escape is a dialog's Cancel, Enter its default button; a dialog without one leaves it to the window around it.
static void DialogKey(Peer& at, UINT key) {
    if (auto* b = qobject_cast<QPushButton*>(at.widget); b && key == VK_RETURN) return b->click();
    if (key == VK_RETURN && at.kind == Native::Panel && !at.widget->window()->isModal()) return;  // nothing was entered
    const auto* frame = dynamic_cast<CFrameWnd*>(at.object);  // has the focus when its screen has no field
    const CFormView* view = frame && key == VK_ESCAPE ? frame->GetActiveView() : nullptr;
    for (Peer* p = view ? Find(*view) : &at; p; p = p->Outer()) {
        if (p->kind != Native::Panel) continue;
        if (const Peer* button = ButtonFor(*p, key, *p)) {
            if (button->widget->isEnabled()) static_cast<QPushButton*>(button->widget)->click();
            return;
        }
        if (key != VK_ESCAPE) continue;
        SendMessage(p->hwnd, WM_COMMAND, IDCANCEL);
        return;
    }
}
/// Ctrl+F4 closes the screen in front, and a dialog as Escape does.
static void CloseAround(Peer& at) {
    for (Peer* p = &at; p; p = p->Outer()) {
        const auto* main = dynamic_cast<CMDIFrameWnd*>(p->object);
        const auto* child = main ? main->GetActiveFrame() : dynamic_cast<CMDIChildWnd*>(p->object);
        if (child) PostMessage(child->GetSafeHwnd(), WM_CLOSE);
        if (main || child) return;
    }
    MSG escape{.hwnd = at.hwnd, .message = WM_KEYDOWN, .wParam = VK_ESCAPE};
    if (!PreTranslate(at, escape)) DialogKey(at, VK_ESCAPE);
}
/// F1 goes outward until a window takes it. In a frame it is meant for the screen in front.
static void AskForHelp(Peer& at) {
    const auto* frame = dynamic_cast<CFrameWnd*>(at.object);
    if (const CFormView* view = frame ? frame->GetActiveView() : nullptr) return AskForHelp(*Find(*view));
    const LPARAM control = LPARAM(at.hwnd.id);
    std::vector<HWND> way;
    for (Peer* p = &at; p; p = p->Outer()) way.push_back(p->hwnd);
    for (HWND h : way)
        if (SendMessage(h, WM_HELP, 0, control)) return;
}
/// Alt with a letter is for the menus and labels. Where none has it, it is no input either.
static bool IsLostShortcut(const QKeyEvent& e) {
    const auto with = e.modifiers() & (Qt::AltModifier | Qt::ControlModifier);
    return with == Qt::AltModifier && !e.text().isEmpty() && e.text()[0].isPrint();
}
/// A list or a date that got the focus when its page opened wasn't chosen. It is by Tab, or by what opens the list.
static bool IsStray(Peer& p, const QKeyEvent& e) {
    if (p.chosen || (p.kind != Native::Combo && p.kind != Native::DateTime)) return false;
    const bool opens = e.key() == Qt::Key_Space || e.key() == Qt::Key_F4 ||
                       (e.key() == Qt::Key_Down && e.modifiers() & Qt::AltModifier);
    if (p.style & Editable) {  // text is meant; only another entry isn't
        constexpr int kMoves[] = {Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown};
        return !opens && std::ranges::count(kMoves, e.key());
    }
    p.chosen = opens || e.key() == Qt::Key_Tab;
    p.widget->update();  // it shows the focus from now on
    return !opens && e.key() != Qt::Key_Backtab;
}
/// Ctrl with PageUp or PageDown goes to the next of the tabs around the focus, or in front.
static QTabBar* TabsIn(const Peer& panel) {
    for (const Peer* c : panel.children) {
        if (c->popup || !c->widget->isVisible()) continue;
        auto* tabs = qobject_cast<QTabBar*>(c->widget);
        if (!tabs) tabs = TabsIn(*c);
        if (tabs) return tabs;
    }
    return nullptr;
}
static bool TurnPage(const Peer& at, const QKeyEvent& e) {
    const int step = e.key() == Qt::Key_PageDown ? 1 : e.key() == Qt::Key_PageUp ? -1 : 0;
    if (!step || e.modifiers() != Qt::ControlModifier) return false;
    for (const Peer* p = &at; p; p = p->Outer()) {
        const auto* main = dynamic_cast<CMDIFrameWnd*>(p->object);
        const CFormView* view = main ? main->GetActiveView() : nullptr;
        QTabBar* tabs = main ? (view ? TabsIn(*Find(*view)) : nullptr) : TabsIn(*p);
        if (!tabs) continue;
        const int next = tabs->currentIndex() + step;
        if (next >= 0 && next < tabs->count()) tabs->setCurrentIndex(next);
        break;
    }
    return true;
}
static bool HandleKey(Peer& p, QKeyEvent& e) {
    const HWND h = p.hwnd;
    const bool ownsEnter = p.kind == Native::Edit && (p.style & Lines) && !(p.style & ReadOnly);
    MSG m{.hwnd = h, .message = WM_KEYDOWN, .wParam = VirtualKey(e)};
    e.accept();  // else it goes on to the parents and comes here again
    const bool acts = m.wParam == VK_ESCAPE || m.wParam == kF4 || (m.wParam == VK_RETURN && !ownsEnter) ||
                      qobject_cast<QPushButton*>(p.widget);
    if (acts && IsHeld(e)) return true;  // whoever leans on a key has answered one question, not the next too
    const bool presses =
        m.wParam == VK_RETURN ? !ownsEnter : m.wParam == ' ' && qobject_cast<QAbstractButton*>(p.widget);
    if (presses && IsResting(*p.widget)) return true;
    if (PreTranslate(p, m)) return true;
    DispatchMessage(m);
    if (!Find(h)) return true;
    const UINT key = UINT(m.wParam);
    if (key == VK_F1)
        AskForHelp(p);
    else if (key == kF4 && e.modifiers() == Qt::ControlModifier)
        CloseAround(p);
    else if (key == VK_ESCAPE || (key == VK_RETURN && !ownsEnter))
        DialogKey(p, key);
    else if (!TurnPage(p, e) && !IsStray(p, e) && !IsLostShortcut(e)) {
        static_cast<QObject*>(p.widget)->event(&e);
        e.accept();
    }
    return true;
}

bool HandleInput(Peer& p, QEvent* e) {
    const HWND h = p.hwnd;
    switch (e->type()) {
        case QEvent::KeyPress:
            return HandleKey(p, static_cast<QKeyEvent&>(*e));
        default: {
            const Qt::MouseButton button = static_cast<QMouseEvent*>(e)->button();
            const UINT first = button == Qt::LeftButton    ? WM_LBUTTONDOWN
                               : button == Qt::RightButton ? WM_RBUTTONDOWN
                                                           : WM_MBUTTONDOWN;
            MSG m{.hwnd = h, .message = first + (e->type() == QEvent::MouseButtonRelease)};
            if (PreTranslate(p, m)) return true;
            DispatchMessage(m);
            return !Find(h);
        }
    }
}
