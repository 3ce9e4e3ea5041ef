/*
 * Tracks the text of an edit box against its cool value. A key opens the gate, EN_CHANGE then
 * judges the text, and losing the focus closes the gate. Texts set by the program go through
 * SetByProgram, which shuts the gate meanwhile.
 */
#include "shared/qorwidgets/qoredit.h"

bool QorEdit::OnMessage(MSG& m) {
    return On(m, this)
               .Message(WM_KEYDOWN, &QorEdit::OnKeyDown)
               .Own(EN_CHANGE, &QorEdit::OnChange)
               .Own(EN_SETFOCUS, &QorEdit::OnSetFocus)
               .Own(EN_KILLFOCUS, &QorEdit::OnKillFocus)
               .Message(WM_CONTROL_ERASE, &QorEdit::OnErase)
               .Message(WM_CONTROL_CLEAR_HOT, &QorEdit::OnClearHot) ||
           CEdit::OnMessage(m);
}
/// The gate may stand open, since the user is in the control; what the program shows is no change of his.
void QorEdit::SetByProgram(const CString& s) {
    const bool open = IsOkToSetHotState();
    EnableHotStateChanges(false);
    SetWindowText(s);
    EnableHotStateChanges(open);
}
DWORD QorEdit::Display(const CString& s) {
    SetByProgram(s);
    return 0;
}
bool QorEdit::ResetCoolStateValue() {
    m_cool = GetWindowText();
    m_taken = true;
    return true;
}
void QorEdit::ChangeToCoolValue() {
    // Until a value has been taken m_cool is empty, and the box would be blanked.
    if (!m_taken) ResetCoolStateValue();
    SetByProgram(m_cool);
    ClearHot(true);
}
void QorEdit::OnChange() {
    if (!IsReadOnly() && IsWindowEnabled()) DetermineAndSetHotState();
}
void QorEdit::OnSetFocus() {
    // A hot box keeps its old cool value, else the user's change would become the value to return
    // to.
    if (!IsHot()) ResetCoolStateValue();
}
