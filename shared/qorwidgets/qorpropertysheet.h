#pragma once
#include "platform/base/resource.h"
#include "platform/ui/sheet.h"

class QorPropertySheet;

/// Tabs with background colours of their own.
class CTabCtrlEx : public CTabCtrl {
public:
    bool Install(QorPropertySheet&);  ///< takes over the sheet's own tab control
    // By tab; false for a negative index. The list grows as far as it is needed.
    bool SetTabBackgroundColor(int index, COLORREF);
    bool GetTabBackgroundColor(int index, COLORREF&) const;  ///< 0 for one that isn't set; false beyond the list
    bool TabBackgroundColorIsReset(int index) const;
    bool ResetTabBackgroundColor(int index);
    bool GetItemColor(int index, COLORREF& c) const override;
    void OnItemDeleted(int index) override;

private:
    struct Entry {
        bool set = false;
        COLORREF color = 0;
    };
    bool Store(int index, Entry);
    std::vector<Entry> m_colors;
};

class QorPropertySheet : public CPropertySheet {
public:
    using CPropertySheet::CPropertySheet;
    explicit QorPropertySheet(DWORD captionId, CWnd* parent = nullptr, int firstPage = 0)
        : CPropertySheet(LoadString(captionId), parent, firstPage) {}
    // False until the sheet has its window
    bool SetTabBackgroundColor(int page, COLORREF c) { return IsOpen() && m_tabs.SetTabBackgroundColor(page, c); }
    bool GetTabBackgroundColor(int page, COLORREF& c) const {
        return IsOpen() && m_tabs.GetTabBackgroundColor(page, c);
    }
    bool TabBackgroundColorIsReset(int page) const { return IsOpen() && m_tabs.TabBackgroundColorIsReset(page); }
    bool ResetTabBackgroundColor(int page) { return IsOpen() && m_tabs.ResetTabBackgroundColor(page); }
    void RedrawTab(int page) { m_tabs.RedrawTab(page); }
    void RedrawTabs() { m_tabs.Invalidate(); }
    void SetTabTitle(int page, const CString& title) { m_tabs.SetItemText(page, title); }
    bool IsHot() const;  ///< some page's tab has the colour of unwritten changes
    void ShowBackWizardButton(int show) { ShowItems({ID_WIZBACK}, show); }
    bool OnMessage(MSG&) override;

protected:
    bool OnInitDialog() override;

private:
    bool IsOpen() const { return bool(m_tabs.GetSafeHwnd()); }
    LRESULT OnHelp(WPARAM, LPARAM control);
    void OnHelpCommand() {}
    CTabCtrlEx m_tabs;
};
