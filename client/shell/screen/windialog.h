// The base of every device dialog.
#pragma once
#include "client/device/delivery/messages.h"
#include "client/device/delivery/requestqueue.h"
#include "client/shell/screen/advice.h"
#include "client/shell/screen/grouphelper.h"
#include "client/shell/screen/windowupdater.h"
#include "platform/ui/dialog.h"

class WinDialog : private TemplateWithAdvice, public CDialog {
public:
    enum : int { ApplyButton = 1874 };
    WinDialog(const DialogTemplate&, DWORD contextId, GROUP_POINTER_WRAPPER*);
    WinDialog(const DialogTemplate&, DWORD contextId, QorGroup*);
    bool OnMessage(MSG&) override;

protected:
    bool OnInitDialog() override;
    void PostNcDestroy() override { m_lastToken.Release(); }
    bool Apply(bool confirm);
    virtual void Apply() { Apply(true); }
    virtual void OnValuesShown() {}

    QorGroup* GetGroup() const { return m_helper.GetGroup(); }
    QorWindowUpdater m_updater;
    QorGroupHelper m_helper;
    const DWORD m_contextId;

private:
    LRESULT OnDataArrived(WPARAM, LPARAM, ProcessingToken);
    LRESULT OnQueryProceed() { return m_isClosing ? -1 : kProceed; }
    void OnDestroy();
    bool m_isClosing = false, m_writeFailed = false;
    ProcessingToken m_lastToken;
};
