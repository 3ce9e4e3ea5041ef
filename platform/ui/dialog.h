#pragma once
#include "platform/ui/exchange.h"
#include "platform/ui/layout.h"

class CDialog : public CWnd {
public:
    explicit CDialog(const DialogTemplate& t) : m_template(t) {}
    ~CDialog() override;
    bool Create(CWnd* parent = nullptr);  ///< modeless and hidden; ShowWindow shows it
    virtual int DoModal();                ///< what EndDialog gave; -1: the dialog couldn't be created
    void EndDialog(int result);           ///< a modeless dialog is destroyed
    bool OnMessage(MSG&) override;
    const DialogTemplate& GetTemplate() const { return m_template; }

protected:
    virtual bool OnInitDialog();
    virtual void OnOK();
    LRESULT OnHelp();
    virtual void OnCancel();                                        ///< also Escape and the close box
    void SetFrame(bool closeBox, bool topmost, bool title = true);  ///< before it is shown
    /// Before DoModal: the window that it opens over, in place of the active one; and whether it comes to the front
    /// of other programs.
    void SetOwner(HWND owner, bool foreground = false);

private:
    friend struct DialogAccess;
    int RunModal();
    const DialogTemplate& m_template;
    int m_result = -1;
    HWND m_owner;
    bool m_modal = false, m_foreground = false;
};
