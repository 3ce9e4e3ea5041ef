/*
 * Keeps pages and tabs in the same order, so that a tab's index finds its page, and shows the
 * current tab's page while hiding the others.
 */
#include "platform/ui/tabpages.h"
#include <QSignalBlocker>
#include <QTabBar>
#include "platform/ui/clickrest.h"
#include "platform/ui/peer.h"

void CDlgTabCtrl::AddPage(const CString& title, CWnd& page) {
    m_pages.push_back(&page);
    As<QTabBar>(*this, [&](auto& tabs) {
        // The first tab added becomes current. Its signal is held back here, which is why
        // ShowCurrentPage() is called directly afterwards.
        const QSignalBlocker quiet(tabs);
        tabs.addTab(Q(title));
        tabs.updateGeometry();  // Qt leaves that to a bar that is shown
    });
    ShowCurrentPage();
}
int CDlgTabCtrl::GetCurSel() const {
    return As<QTabBar>(*this, -1, [](auto& tabs) { return tabs.currentIndex(); });
}
void CDlgTabCtrl::SetCurrentPage(int index) {
    As<QTabBar>(*this, [&](auto& tabs) { tabs.setCurrentIndex(index < 0 || index >= tabs.count() ? 0 : index); });
}
// The index is -1 while there are no tabs, and must not reach the vector.
CWnd* CDlgTabCtrl::GetCurrentPage() const { return GetCurSel() < 0 ? nullptr : m_pages[std::size_t(GetCurSel())]; }

bool CDlgTabCtrl::OnMessage(MSG& m) { return bool(On(m, this).Own(TCN_SELCHANGE, &CDlgTabCtrl::ShowCurrentPage)); }
void CDlgTabCtrl::ShowCurrentPage() {
    ForgetClick();
    for (CWnd* page : m_pages) page->ShowWindow(page == GetCurrentPage());
}
