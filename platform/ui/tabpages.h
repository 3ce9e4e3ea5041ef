// Tabs among a dialog's other controls.
#pragma once
#include "platform/ui/controls.h"

/// Its pages are controls of the same dialog that take turns in one place (`Same`). The dialog gets TCN_SELCHANGE
/// whoever changes the page.
class CDlgTabCtrl : public CTabCtrl {
public:
    void AddPage(const CString& title, CWnd& page);
    int GetCurSel() const;
    void SetCurrentPage(int index);  ///< the first for an index that it lacks
    CWnd* GetCurrentPage() const;
    bool OnMessage(MSG&) override;

private:
    void ShowCurrentPage();
    std::vector<CWnd*> m_pages;
};
