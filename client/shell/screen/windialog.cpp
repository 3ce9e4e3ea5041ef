#include "client/shell/screen/windialog.h"
#include "client/device/connection/session.h"
#include "client/shell/screen/windowtitle.h"
#include "client/shell/screen/writing.h"
#include "client/shell/screen/texts.h"
#include "shared/qorfault/qorerror.h"

WinDialog::WinDialog(const DialogTemplate& t, DWORD contextId, GROUP_POINTER_WRAPPER* wrapper)
    : TemplateWithAdvice(t), CDialog(whole), m_updater(*this), m_helper(wrapper, *this), m_contextId(contextId) {}
WinDialog::WinDialog(const DialogTemplate& t, DWORD contextId, QorGroup* group)
    : TemplateWithAdvice(t), CDialog(whole), m_updater(*this), m_helper(group, *this), m_contextId(contextId) {}

bool WinDialog::OnMessage(MSG& m) {
    void (WinDialog::*const apply)() = &WinDialog::Apply;
    return On(m, this)
               .Message(WM_DATA_ARRIVED, &WinDialog::OnDataArrived)
               .Message(WM_QUERY_PROCEED, &WinDialog::OnQueryProceed)
               .Message(WM_DESTROY, &WinDialog::OnDestroy)
               .Clicked(ApplyButton, apply) ||
           CDialog::OnMessage(m);
}

bool WinDialog::OnInitDialog() {
    CDialog::OnInitDialog();
    m_isClosing = false;
    SetWindowText(BuildWindowTitle(GetWindowText()));
    SetDlgItemText(Advice, LoadString(IDS_NO_RESPONSE));
    m_updater.ClearOnOffPictures();
    if (QorGroup* group = GetGroup()) {
        if (const DWORD result = group->Start(GetSafeHwnd(), WM_DATA_ARRIVED, true))
            CreateQorError(result, m_contextId)->ReportError();
        m_updater.ApplyUnsupportedControls(*group);  // else the user could change what is never written
    }
    return true;
}
LRESULT WinDialog::OnDataArrived(WPARAM, LPARAM, ProcessingToken) {
    if (QorGroup* group = GetGroup()) m_updater.Update(*group, true);
    ShowItems({Advice}, m_updater.HasCommunicationFailure());
    OnValuesShown();
    return 0;
}
bool WinDialog::Apply(bool confirm) {
    return ApplyChanges(*this, m_helper, m_updater, m_contextId, confirm, m_writeFailed);
}
void WinDialog::OnDestroy() {
    m_isClosing = true;
    m_lastToken = Session().requests.LockProcessing();
}
