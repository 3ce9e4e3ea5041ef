// Property sheets: as a dialog, as a wizard, or as a child of a view.
#pragma once
#include "platform/ui/dialog.h"

class CPropertySheet;

enum : int { ID_WIZBACK = 12323, ID_WIZNEXT = 12324, ID_WIZFINISH = 12325, ID_TABS = 12320, ID_APPLY_NOW = 12321 };
enum : UINT { PSWIZB_BACK = 1, PSWIZB_NEXT = 2, PSWIZB_FINISH = 4, PSWIZB_DISABLEDFINISH = 8 };
enum : UINT { PSM_SETWIZBUTTONS = WM_USER + 112 };  ///< lParam: PSWIZB_...; posted by pages to their sheet

class CPropertyPage : public CDialog {
public:
    using CDialog::CDialog;
    ~CPropertyPage() override;  ///< leaves its sheet
    CPropertySheet* GetSheet() const { return m_sheet; }
    void SetTitle(const CString&);  ///< the tab's text in place of the template's caption
    CString GetTitle() const;

protected:
    friend class CPropertySheet;
    virtual bool OnSetActive() { return true; }
    virtual bool OnKillActive() { return UpdateData(true); }  ///< false: the page stays
    virtual bool OnApply() { return true; }
    virtual bool OnQueryCancel() { return true; }
    virtual bool OnWizardNext() { return true; }  ///< false: the page stays
    virtual bool OnWizardBack() { return true; }
    virtual bool OnWizardFinish() { return true; }
    void OnOK() override;
    void OnCancel() override;

private:
    CPropertySheet* m_sheet = nullptr;
    CString m_title;
};

class CPropertySheet : public CDialog {
public:
    explicit CPropertySheet(const CString& caption = L"", CWnd* parent = nullptr, int firstPage = 0);
    ~CPropertySheet() override;
    bool Create(CWnd& parent);  ///< a child window without buttons, under the parent's own controls
    void SetWizardMode() { m_wizard = true; }
    bool IsWizard() const { return m_wizard; }
    void SetTitle(const CString&);

    void AddPage(CPropertyPage&);  ///< not owned; its window is made when it is first shown
    void RemovePage(CPropertyPage&);
    int GetPageCount() const { return int(m_pages.size()); }
    CPropertyPage* GetPage(int index) const;
    int GetPageIndex(const CPropertyPage&) const;  ///< -1: not in this sheet
    CPropertyPage* GetActivePage() const { return m_active; }
    int GetActiveIndex() const;
    bool SetActivePage(int index);  ///< false when the old page refuses to go
    CTabCtrl* GetTabControl() const;

    void SetWizardButtons(UINT flags);
    bool OnMessage(MSG&) override;

protected:
    bool OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;

private:
    bool IsChild() const;  ///< its view decides when it closes
    void OnNext();
    void OnBack();
    void OnFinish();
    void OnTab();
    void OnWizardButtons(WPARAM, LPARAM flags) { SetWizardButtons(UINT(flags)); }
    bool ShowPage(CPropertyPage&);  ///< once the old page has agreed
    std::vector<CPropertyPage*> m_pages;
    CPropertyPage* m_active = nullptr;
    CString m_caption;
    int m_first;
    bool m_wizard = false;
};
