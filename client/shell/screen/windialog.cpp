/*
 * Runs a device dialog from opening to closing. OnInitDialog sets caption and advice, starts the
 * group and shows the first values; later news arrives in OnNews, and the Apply button writes
 * changes through ApplyChanges.
 */
#include "client/shell/screen/windialog.h"
#include "client/shell/screen/texts.h"
#include "client/shell/screen/windowtitle.h"

WinDialog::WinDialog(const DialogTemplate& t, DWORD contextId, ScreenGroup<> group)
    : TemplateWithAdvice(t), CDialog(whole), DeviceScreen(*this, contextId, std::move(group)) {}

bool WinDialog::OnMessage(MSG& m) {
    // The pointer's type picks the overload without parameters. That one is virtual, so a derived
    // dialog's Apply is what the button runs.
    void (WinDialog::*const apply)() = &WinDialog::Apply;
    return On(m, this).Message(WM_DESTROY, &WinDialog::OnDestroy).Clicked(ApplyButton, apply) || OnDeviceMessage(m) ||
           CDialog::OnMessage(m);
}

bool WinDialog::OnInitDialog() {
    CDialog::OnInitDialog();
    SetWindowText(BuildWindowTitle(GetWindowText()));
    SetDlgItemText(Advice, LoadString(IDS_NO_RESPONSE));
    m_updater.ClearOnOffPictures();
    if (QorGroup* group = GetGroup()) {
        const DWORD result = group->Start(GetSafeHwnd(), true);
        Report(result);
        m_updater.ApplyUnsupportedControls(*group);  // else the user could change what is never written
        // After a failed start there are no values to show, but unsupported controls are locked
        // all the same.
        if (!result) ShowFirstValues();
    }
    return true;
}
void WinDialog::OnNews() {
    ShowItems({Advice}, m_updater.HasAdvice());
    OnValuesShown();
}
bool WinDialog::Apply(bool confirm) {
    const Applied outcome = ApplyChanges({.confirm = confirm});
    return outcome == Applied::Nothing || outcome == Applied::Written;
}
