/*
 * Runs several pages in one window: with tabs, as a wizard, or as a child without buttons.
 * OnInitDialog adds a tab bar and a stack to the sheet's own dialog and shows the first page. Tab
 * clicks, SetActivePage, Next and Back end in ShowPage, which makes a page's window at its first
 * showing; its callers ask the old page beforehand. Tabs and m_pages must keep the same order,
 * since an index serves for both. A page's handlers may close the sheet, so windows are looked up
 * again after them.
 */
#include "platform/ui/sheet.h"
#include <QPointer>
#include <QPushButton>
#include <QScreen>
#include <QSignalBlocker>
#include <QStackedWidget>
#include <QTabBar>
#include <QVBoxLayout>
#include "platform/ui/clickrest.h"
#include "platform/ui/peer.h"
#include "platform/ui/tabbar.h"
#include "platform/base/resource.h"
#include <optional>

namespace {
// All start hidden: OnInitDialog and SetWizardButtons show those that suit the kind of sheet.
constexpr Line kLines[] = {
    Buttons(Ctl<CButton>(ID_WIZBACK, L"< Back", Hidden), Ctl<CButton>(ID_WIZNEXT, L"Next >", Hidden | Default),
            Ctl<CButton>(ID_WIZFINISH, L"Finish", Hidden | Default), Ctl<CButton>(IDOK, L"OK", Hidden | Default),
            Ctl<CButton>(IDCANCEL, L"Cancel", Hidden), Ctl<CButton>(IDHELP, L"Help", Hidden)),
};
constexpr DialogTemplate kSheet{0, L"", kLines};

// Null while the sheet has no window.
QStackedWidget* Stack(const CPropertySheet& s) {
    const Peer* p = Find(s);
    return p ? p->widget->findChild<QStackedWidget*>() : nullptr;
}
/// In the tab order the sheet's buttons follow its pages, although they were made before.
void ButtonsLast(Peer& sheet, const QWidget& page) {
    // Walks once round the focus chain and keeps the page's last control that Tab can reach.
    QWidget* last = nullptr;
    for (QWidget* w = sheet.widget->nextInFocusChain(); w != sheet.widget; w = w->nextInFocusChain())
        if ((w->focusPolicy() & Qt::TabFocus) && page.isAncestorOf(w)) last = w;
    // Without such a control there is nothing to follow, and a child sheet shows no buttons.
    if (!last || !sheet.widget->isWindow()) return;
    // From the last to the first: Qt takes the first one for the last control's neighbour already.
    for (auto p = sheet.children.rbegin(); p != sheet.children.rend(); ++p)
        if ((*p)->kind == Native::Button) QWidget::setTabOrder(last, (*p)->widget);
}
/// They take turns, and no other button moves.
void GiveSameWidth(QWidget& next, QWidget& finish) {
    const int width = std::max(next.sizeHint().width(), finish.sizeHint().width());
    for (QWidget* w : {&next, &finish}) w->setMinimumWidth(width);
}
/// Takes the size of the largest page before that is shown: tabs and buttons stay where they are.
struct LargestPage : QWidget {
    // As a member of the stack it counts in the stack's size hint without ever being made current.
    explicit LargestPage(QStackedWidget& stack) : QWidget(&stack) { stack.addWidget(this); }
    void Consider(CPropertySheet& sheet, const DialogTemplate& t) {
        // A trial panel made from the template alone: the real page gets no window and no call,
        // and just the size is kept.
        CDialog copy(t);
        auto* w = new QWidget(parentWidget());
        KeepButtonsInPlace(MakePanel(copy, Find(sheet), w), true);  // a notice shall find room
        largest = largest.expandedTo(w->sizeHint());
    }
    QSize sizeHint() const override { return largest; }
    QSize largest;
};
/// Lies over the former page while the next one is read: should the sheet be drawn, its tab is marked already.
class Cover {
public:
    explicit Cover(QStackedWidget& stack) : m_widget(new QWidget(&stack)) {
        m_widget->setAutoFillBackground(true);
        m_widget->resize(stack.screen()->size());  // the stack may have no size yet
        m_widget->show();
        m_widget->update();  // showing it asks for that in an event, which would wait
    }
    Cover(const Cover&) = delete;
    ~Cover() { delete m_widget.data(); }

private:
    QPointer<QWidget> m_widget;  // goes with the sheet
};
}  // namespace

CPropertyPage::~CPropertyPage() {
    if (m_sheet) m_sheet->RemovePage(*this);
}
void CPropertyPage::SetTitle(const CString& s) {
    m_title = s;
    // Before the sheet has a window there is no tab to change; OnInitDialog will read the title
    // then.
    if (m_sheet && m_sheet->GetTabControl()) m_sheet->GetTabControl()->SetItemText(m_sheet->GetPageIndex(*this), s);
}
CString CPropertyPage::GetTitle() const {
    return m_title.empty() ? LoadDialogText(GetTemplate().id, 0, GetTemplate().caption) : m_title;
}
void CPropertyPage::OnOK() {
    // Enter on a page means the sheet's OK. It is posted, so the page's handler has returned
    // before the sheet acts and perhaps closes.
    if (m_sheet) PostMessage(m_sheet->GetSafeHwnd(), WM_COMMAND, IDOK);
}
void CPropertyPage::OnCancel() {
    if (m_sheet) PostMessage(m_sheet->GetSafeHwnd(), WM_COMMAND, IDCANCEL);
}

CPropertySheet::CPropertySheet(const CString& caption, CWnd*, int firstPage)
    : CDialog(kSheet), m_caption(caption), m_first(firstPage) {}
CPropertySheet::~CPropertySheet() {
    // The window goes first, while the list of pages is still whole. Clearing m_sheet then keeps a
    // page that outlives the sheet from calling RemovePage on it.
    CWnd::DestroyWindow();
    for (CPropertyPage* p : m_pages) p->m_sheet = nullptr;
}
void CPropertySheet::SetTitle(const CString& s) {
    m_caption = s;
    SetWindowText(s);
}
bool CPropertySheet::IsChild() const {
    const Peer* p = Find(*this);
    return p && !p->widget->isWindow();
}
CPropertyPage* CPropertySheet::GetPage(int i) const {
    return i >= 0 && i < GetPageCount() ? m_pages[std::size_t(i)] : nullptr;
}
int CPropertySheet::GetPageIndex(const CPropertyPage& page) const {
    const auto it = std::find(m_pages.begin(), m_pages.end(), &page);
    return it == m_pages.end() ? -1 : int(it - m_pages.begin());
}
int CPropertySheet::GetActiveIndex() const { return m_active ? GetPageIndex(*m_active) : -1; }
CTabCtrl* CPropertySheet::GetTabControl() const { return Item<CTabCtrl>(ID_TABS); }

bool CPropertySheet::Create(CWnd& parent) {
    bool made = false;
    With(parent, [&](Peer& up) {
        auto* w = new QWidget(up.widget);
        MakePanel(*this, &up, w);
        PlaceChild(up, w);
        w->layout()->setContentsMargins(0, 0, 0, 0);
        made = DialogAccess::Start(*this);
        if (!made) return;
        w->show();
        Refit(*Find(*this));
    });
    return made;
}
bool CPropertySheet::OnInitDialog() {
    Peer* p = Find(*this);
    QTabBar* tabs = NewTabBar(p->widget);
    tabs->setVisible(!m_wizard);
    auto owned = NewWindow<CTabCtrl>();
    Peer& bar = MakePeer(*owned, tabs, p, ID_TABS);
    // The peer owns the tab control from here on, so the two end together.
    bar.owned = std::move(owned);
    PlaceChild(*p, tabs);
    PlaceChild(*p, new QStackedWidget(p->widget));
    for (CPropertyPage* page : m_pages) tabs->addTab(Q(page->GetTitle()));
    // Connected after the tabs were added, since the first tab already emits currentChanged.
    QObject::connect(tabs, &QTabBar::currentChanged, tabs, [h = bar.hwnd] { Notify(h, TCN_SELCHANGE); });

    if (!m_caption.empty()) SetWindowText(m_caption);
    const bool child = IsChild();
    ShowItems({ID_WIZBACK, ID_WIZNEXT}, m_wizard && !child);
    ShowItems({IDOK}, !m_wizard && !child);
    ShowItems({IDCANCEL}, !child);
    m_active = nullptr;
    if (child || m_wizard) {
        auto* room = new LargestPage(*Stack(*this));
        for (const CPropertyPage* page : m_pages) room->Consider(*this, page->GetTemplate());
        const int usual = 32 * room->fontMetrics().height();  // units and results come later
        // At a font height of 15 a wizard is at least 480 wide. In a window of its own its height
        // is left to the page shown; a child keeps room for the tallest page.
        if (m_wizard) room->largest = {std::max(room->largest.width(), usual), child ? room->largest.height() : 0};
    }
    // A first page beyond the end falls back to page 0. A sheet without pages starts empty, and
    // AddPage shows the first one to come.
    CPropertyPage* first = GetPage(m_first < GetPageCount() ? m_first : 0);
    return !first || ShowPage(*first);
}
void CPropertySheet::AddPage(CPropertyPage& page) {
    if (GetPageIndex(page) >= 0) return;
    m_pages.push_back(&page);
    page.m_sheet = this;
    if (CTabCtrl* t = GetTabControl()) {
        As<QTabBar>(*t, [&](auto& tabs) {
            // The bar makes its first tab current by itself; that signal must not lead to a second
            // change of page.
            const QSignalBlocker quiet(tabs);
            tabs.addTab(Q(page.GetTitle()));
        });
        if (!m_active) ShowPage(page);
    }
}
void CPropertySheet::RemovePage(CPropertyPage& page) {
    const int i = GetPageIndex(page);
    if (i < 0) return;
    if (m_active == &page) {
        // The page that leaves isn't asked. Its left neighbour follows, or page 1 if it was page
        // 0; that one is shown while the list is still whole and gets its final index after the
        // erase.
        m_active = nullptr;
        if (GetPageCount() > 1 && GetSafeHwnd()) ShowPage(*m_pages[std::size_t(i ? i - 1 : 1)]);
    }
    m_pages.erase(m_pages.begin() + i);
    if (CTabCtrl* t = GetTabControl()) {
        As<QTabBar>(*t, [&](auto& tabs) {
            const QSignalBlocker quiet(tabs);
            tabs.removeTab(i);
            // Indices behind the removed tab have moved down by one, so the mark is set anew from
            // the list.
            tabs.setCurrentIndex(GetActiveIndex());
        });
        t->OnItemDeleted(i);
    }
    page.DestroyWindow();
    page.m_sheet = nullptr;
}

bool CPropertySheet::SetActivePage(int i) {
    CPropertyPage* page = GetPage(i);
    if (!page || !GetSafeHwnd()) return false;
    // The old page is asked only when another one is to come; its OnKillActive may even close the
    // sheet, hence the second look at the window.
    const bool goes = page == m_active || !m_active || m_active->OnKillActive();
    if (!GetSafeHwnd()) return false;
    if (goes && page != m_active) return ShowPage(*page);
    // A click has moved the bar's mark already. If the old page refuses, the mark goes back to it,
    // quietly, or this would be taken for another click.
    if (CTabCtrl* t = GetTabControl())
        As<QTabBar>(*t, [&](auto& tabs) {
            const QSignalBlocker quiet(tabs);
            tabs.setCurrentIndex(GetActiveIndex());
        });
    return goes;
}
bool CPropertySheet::ShowPage(CPropertyPage& page) {
    // The handle is kept to find out after each handler whether the sheet's window still exists.
    const HWND h = GetSafeHwnd();
    const QSize before = Find(*this)->widget->sizeHint();
    if (!page.GetSafeHwnd()) {
        QStackedWidget* stack = Stack(*this);
        auto* w = new QWidget(stack);
        Peer& panel = MakePanel(page, Find(*this), w);
        if (m_wizard) w->layout()->setContentsMargins(0, 0, 0, 0);  // no tabs, so no frame of its own
        IsChild() ? ScrollAboveButtons(panel, true) : KeepButtonsInPlace(panel, m_wizard);
        stack->addWidget(w);
        w->resize(stack->sizeHint());  // a notice takes fewer lines there than in the page's own width
        w->layout()->activate();
        // Starting the page can fail or take the sheet's window away; then nothing more may be
        // touched.
        if (!DialogAccess::Start(page) || !Find(h)) return false;
        ButtonsLast(*Find(*this), *w);
    }
    ForgetClick();
    const bool isFirst = !m_active;
    // Set before OnSetActive, so that the page finds itself active there and a nested change of
    // page shows in the check below.
    m_active = &page;
    const int i = GetActiveIndex();
    if (CTabCtrl* t = GetTabControl())
        As<QTabBar>(*t, [&](auto& tabs) {
            const QSignalBlocker quiet(tabs);
            tabs.setCurrentIndex(i);
        });
    // Of three pages the first gets Next, the second Back and Next, the third Back and Finish.
    // This comes before OnSetActive so that a page can still choose otherwise there.
    if (m_wizard) SetWizardButtons((i > 0 ? PSWIZB_BACK : 0u) | (i + 1 < GetPageCount() ? PSWIZB_NEXT : PSWIZB_FINISH));
    std::optional<Cover> cover;
    if (!m_wizard) cover.emplace(*Stack(*this));
    const bool stays = page.OnSetActive();  // first: it fills the page
    cover.reset();
    // OnSetActive may have closed the sheet, gone on to another page or destroyed its own window;
    // what was shown meanwhile stays.
    if (!Find(h) || m_active != &page || !page.GetSafeHwnd()) return false;
    Stack(*this)->setCurrentWidget(Find(page)->widget);
    Peer& sheet = *Find(*this);
    Stack(*this)->updateGeometry();  // before it is shown, a window would keep the size that it had without the page
    sheet.widget->layout()->activate();
    if (sheet.widget->sizeHint() != before) Refit(sheet);
    const QWidget* now = Find(*this)->widget->window()->focusWidget();
    if (!qobject_cast<const QTabBar*>(now)) FocusField(*Find(page)->widget);  // there the arrows go on to the next tab
    if (m_wizard && !isFirst) LetClicksRest(*this);  // Next may have been pressed again while the page was read
    return stays;
}
void CPropertySheet::OnTab() {
    // The bar has moved already, so its current index is the page wanted. The fallback of -1 is no
    // page, and SetActivePage refuses it.
    if (CTabCtrl* t = GetTabControl())
        SetActivePage(As<QTabBar>(*t, -1, [](auto& tabs) { return tabs.currentIndex(); }));
}

void CPropertySheet::SetWizardButtons(UINT flags) {
    // Either finish flag puts Finish in the place of Next, but PSWIZB_DISABLEDFINISH alone leaves
    // it disabled.
    const bool finish = flags & (PSWIZB_FINISH | PSWIZB_DISABLEDFINISH);
    EnableItems({ID_WIZBACK}, flags & PSWIZB_BACK);
    EnableItems({ID_WIZNEXT}, flags & PSWIZB_NEXT);
    EnableItems({ID_WIZFINISH}, flags & PSWIZB_FINISH);
    // Without a window there are no items to measure, and FindItem's result is used unchecked.
    if (GetSafeHwnd()) GiveSameWidth(*FindItem(*this, ID_WIZNEXT)->widget, *FindItem(*this, ID_WIZFINISH)->widget);
    ShowItems({ID_WIZNEXT}, !finish && !IsChild());
    ShowItems({ID_WIZFINISH}, finish && !IsChild());
}
bool CPropertySheet::OnMessage(MSG& m) {
    return On(m, this)
               .Clicked(ID_WIZNEXT, &CPropertySheet::OnNext)
               .Clicked(ID_WIZBACK, &CPropertySheet::OnBack)
               .Clicked(ID_WIZFINISH, &CPropertySheet::OnFinish)
               .Notified(ID_TABS, TCN_SELCHANGE, &CPropertySheet::OnTab)
               .Message(PSM_SETWIZBUTTONS, &CPropertySheet::OnWizardButtons) ||
           CDialog::OnMessage(m);
}
void CPropertySheet::OnNext() {
    // OnKillActive comes first, so by default OnWizardNext runs on data that UpdateData has
    // accepted. On the last page there is no next one and nothing happens.
    if (!m_active || !m_active->OnKillActive() || !m_active->OnWizardNext()) return;
    if (CPropertyPage* next = GetPage(GetActiveIndex() + 1)) ShowPage(*next);
}
void CPropertySheet::OnBack() {
    if (!m_active || !m_active->OnWizardBack()) return;  // unchecked: an unfinished page can be left backwards
    if (CPropertyPage* last = GetPage(GetActiveIndex() - 1)) ShowPage(*last);
}
void CPropertySheet::OnFinish() {
    if (m_active && m_active->OnKillActive() && m_active->OnWizardFinish()) EndDialog(ID_WIZFINISH);
}
void CPropertySheet::OnOK() {
    if (IsChild()) return;
    if (m_active && !m_active->OnKillActive()) return;
    // Loops over a copy, as OnApply may change m_pages. Pages never shown have no window and are
    // skipped; the first refusal keeps the sheet open, though pages before it have applied.
    for (CPropertyPage* p : std::vector(m_pages))
        if (p->GetSafeHwnd() && !p->OnApply()) return;
    EndDialog(IDOK);
}
void CPropertySheet::OnCancel() {
    if (IsChild()) return;  // Escape on a page
    // Only the active page is asked, and without one the sheet closes at once.
    if (!m_active || m_active->OnQueryCancel()) EndDialog(IDCANCEL);
}
