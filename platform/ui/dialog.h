#pragma once
#include "platform/ui/exchange.h"
#include "platform/ui/layout.h"

class CDialog : public CWnd {
public:
    explicit CDialog(const DialogTemplate& t) : m_template(t) {}
    ~CDialog() override;
    bool Create(CWnd* parent = nullptr);  ///< modeless and hidden; ShowWindow shows it
    int DoModal();                        ///< what EndDialog gave; -1: the dialog couldn't be created
    void EndDialog(int result);           ///< a modeless dialog is destroyed
    bool OnMessage(MSG&) override;
    const DialogTemplate& GetTemplate() const { return m_template; }

protected:
    virtual bool OnInitDialog();
    virtual void OnOK();
    LRESULT OnHelp();
    virtual void OnCancel();                                        ///< also Escape and the close box
    void SetFrame(bool closeBox, bool topmost, bool title = true);  ///< before it is shown

private:
    friend struct DialogAccess;
    int RunModal();
    const DialogTemplate& m_template;
    int m_result = -1;
    bool m_modal = false;
};
