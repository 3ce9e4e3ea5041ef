/*
 * Runs a dialog either modeless or modal. Both ways build a frame widget, fill it through
 * MakePanel and then let DialogAccess::Start send WM_CREATE and call OnInitDialog, before anything
 * is shown. A modal run adds a nested event loop and leaves a pointer to it in the window's peer.
 * EndDialog takes that pointer and quits the loop, and the window itself goes when RunModal
 * unwinds.
 */
#include "platform/ui/dialog.h"
#include <QApplication>
#include <QEventLoop>
#include <QPointer>
#include <QWidget>
#include "platform/ui/app.h"
#include "platform/ui/frame.h"
#include "platform/ui/peer.h"

// Either step may destroy the window, so the handle is copied first and looked up again after
// each. False means that the window is gone, and with it the Peer that the caller holds.
bool DialogAccess::Start(CDialog& d) {
    const HWND h = d.GetSafeHwnd();
    const bool made = SendMessage(h, WM_CREATE) != -1;
    if (!Find(h)) return false;
    if (made)
        d.OnInitDialog();
    else
        d.DestroyWindow();
    return Find(h);
}

static constexpr Qt::WindowFlags kDialogFrame =
    Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowCloseButtonHint;

CDialog::~CDialog() { CWnd::DestroyWindow(); }

bool CDialog::Create(CWnd* parent) {
    bool made = false;
    RunOnUi([&] {
        Peer* owner = parent ? Find(*parent) : nullptr;
        auto* w = new QWidget(owner ? owner->widget : nullptr, kDialogFrame);
        Peer& p = MakePanel(*this, owner, w);
        made = DialogAccess::Start(*this);
        if (made) FitWindow(p);
    });
    return made;
}
int CDialog::DoModal() {
    int result = -1;
    RunOnUi([&] { result = RunModal(); });
    return result;
}
int CDialog::RunModal() {
    if (g_stand.modalWanted) g_stand.modalWanted(*this);
    // An open modal dialog comes first, then the window named by SetOwner, then the active one,
    // and at last the main window.
    QWidget* owner = QApplication::activeModalWidget();
    const Peer* named = Find(m_owner);
    if (!owner) owner = named ? named->widget->window() : QApplication::activeWindow();
    if (owner && owner->isHidden()) owner = nullptr;  // it is being destroyed
    if (!owner && AfxGetApp()->m_pMainWnd) owner = Find(*AfxGetApp()->m_pMainWnd)->widget;
    QEventLoop loop;
    // Declared after `loop`, so it is destroyed before it, and the window goes while its pointer
    // to the loop is still good.
    struct End {  // also when a handler throws: the window knows the loop
        CDialog& dialog;
        QPointer<QWidget> owner;
        ~End() {
            dialog.m_modal = false;
            dialog.DestroyWindow();
            // After two dialogs that close together the desktop would give the focus to nobody.
            if (owner && owner->isVisible()) owner->activateWindow();
        }
    } const end{*this, owner};
    const ModalScope scope;
    auto* w = new QWidget(owner, kDialogFrame);
    w->setWindowModality(Qt::ApplicationModal);
    Peer& p = MakePanel(*this, owner ? FindByWidget(owner) : nullptr, w);
    p.loop = &loop;
    m_result = -1;
    // Set before Start, so that EndDialog inside OnInitDialog stores its result and drops the loop
    // instead of destroying the window here.
    m_modal = true;
    // quit() has no effect on a loop that hasn't started, so without the test of p.loop a dialog
    // that ended itself in OnInitDialog would stay open.
    if (DialogAccess::Start(*this) && p.loop) {  // else it has ended already
        FitWindow(p);
        CenterWindow();
        // An owner of 400x300 at (100, 100) has its centre at (299, 249); a dialog of 200x100 has
        // its own at (99, 49), and so moves to (200, 200).
        if (const Peer* over = Find(m_owner); over && over->widget->isVisible())
            w->move(over->widget->mapToGlobal(over->widget->rect().center()) - w->rect().center());
        // A focus that OnInitDialog has set is kept.
        if (!w->focusWidget()) FocusField(*w);
        w->show();
        if (m_foreground) {
            w->raise();
            w->activateWindow();
        }
        if (g_stand.modalOpened) g_stand.modalOpened(*this);
        loop.exec();
    }
    return m_result;
}
void CDialog::EndDialog(int result) {
    m_result = result;
    if (!m_modal) return DestroyWindow();
    With(*this, [](Peer& p) {
        // A second call before the loop returns still replaces the result, but finds no loop to
        // quit.
        if (p.loop) std::exchange(p.loop, nullptr)->quit();
    });
}
void CDialog::SetFrame(bool closeBox, bool topmost, bool title) {
    With(*this, [&](Peer& p) {
        // Qt hides a visible window when its flags change.
        p.widget->setWindowFlag(Qt::WindowCloseButtonHint, closeBox);
        p.widget->setWindowFlag(Qt::WindowStaysOnTopHint, topmost);
        p.widget->setWindowFlag(Qt::FramelessWindowHint, !title);
    });
}
void CDialog::SetOwner(HWND owner, bool foreground) {
    m_owner = owner;
    m_foreground = foreground;
}
bool CDialog::OnInitDialog() {
    UpdateData(false);
    return true;
}
void CDialog::OnOK() {
    // A refused entry has been reported by then, and the dialog stays open for it to be corrected.
    if (UpdateData(true)) EndDialog(IDOK);
}
void CDialog::OnCancel() { EndDialog(IDCANCEL); }
LRESULT CDialog::OnHelp() {
    AfxGetApp()->WinHelp(0x20000 + DWORD(m_template.id));
    return 1;  // the windows around it needn't help
}
bool CDialog::OnMessage(MSG& m) {
    return bool(On(m, this)
                    .Clicked(IDOK, &CDialog::OnOK)
                    .Clicked(IDCANCEL, &CDialog::OnCancel)
                    .Message(WM_CLOSE, &CDialog::OnCancel)
                    .Message(WM_HELP, &CDialog::OnHelp));
}
