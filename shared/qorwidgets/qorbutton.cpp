#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorfault/resultcodes.h"
#include <algorithm>

bool QorButton::OnMessage(MSG& m) {
    return On(m, this)
               .Message(WM_LBUTTONDOWN, &QorButton::OnButtonDown)
               .Own(BN_CLICKED, &QorButton::OnClicked)
               .Message(WM_CONTROL_CLEAR_HOT, &QorButton::OnClearHot) ||
           CCheckBox::OnMessage(m);
}
DWORD QorButton::Display(const CString& text) {
    SetCheck(IntegerValue(text) == 1);
    return 0;
}
bool QorButton::ResetCoolStateValue() {
    m_cool = GetCheck();
    return true;
}
void QorButton::ChangeToCoolValue() {
    SetCheck(m_cool);
    ClearHot(true);
}
bool QorButton::CurrentValueWillChange(const CString& text) const { return IntegerValue(text) != GetCheck(); }
void QorButton::OnButtonDown() {
    if (!IsHot()) ResetCoolStateValue();
}
void QorButton::OnClicked() {
    if (m_readOnly) return SetCheck(!GetCheck());
    EnableHotStateChanges(true);
    DetermineAndSetHotState();
    EnableHotStateChanges(false);
}

bool QorGroupButton::DetermineAndSetHotState() {
    if (!m_box || !IsOkToSetHotState()) return false;
    const bool open = m_box->IsOkToSetHotState();
    m_box->EnableHotStateChanges(true);
    const bool result = m_box->DetermineAndSetHotState();
    m_box->EnableHotStateChanges(open);
    return result;
}
void QorGroupButton::SetHot() {
    if (m_box) m_box->SetHot(false);
}
void QorGroupButton::ClearHot() {
    if (m_box) m_box->ClearHot(true);
}
void QorGroupButton::OnButtonDown() {
    if (m_box && !m_box->IsHot()) m_box->ResetCoolStateValue();
}

DWORD QorGroupBox::AddGroupButton(QorGroupButton* button, int value) {
    if (button->m_box) return QOR_E_ERRSYS_GROUP_BUTTON_REUSED;
    button->m_box = this;
    m_members.push_back({button, value});
    return 0;
}
int QorGroupBox::GetWriteValue() const {
    for (const Member& m : m_members)
        if (m.button->GetCheck()) return m.value;
    return 0;
}
int QorGroupBox::GetNumberOfHotFields() const {
    return int(std::count_if(m_members.begin(), m_members.end(), [](const Member& m) { return m.button->IsHot(); }));
}
/// Of an unknown value none is on.
DWORD QorGroupBox::Display(const CString& text) {
    const auto isShown = [&](const Member& m) { return !text.empty() && m.value == IntegerValue(text); };
    if (!text.empty() && std::ranges::none_of(m_members, isShown)) return QOR_S_GROUP_BUTTON_NOT_SET;
    for (const Member& m : m_members) m.button->SetCheck(isShown(m));
    return 0;
}
bool QorGroupBox::ClearHot(bool) {
    for (const Member& m : m_members) m.button->ClearHot(true);
    return QorControl::ClearHot(true);
}
bool QorGroupBox::ResetCoolStateValue() {
    return std::all_of(m_members.begin(), m_members.end(),
                       [](const Member& m) { return m.button->ResetCoolStateValue(); });
}
void QorGroupBox::ChangeToCoolValue() {
    for (const Member& m : m_members) m.button->ChangeToCoolValue();
    ClearHot(true);
}
bool QorGroupBox::HasCurrentValueChanged() const {
    return std::any_of(m_members.begin(), m_members.end(),
                       [](const Member& m) { return m.button->HasCurrentValueChanged(); });
}
bool QorGroupBox::CurrentValueWillChange(const CString& text) const {
    return std::ranges::any_of(m_members, [&](const Member& m) {
        const bool isOn = m.button->GetCheck();
        return text.empty() ? isOn : m.value == IntegerValue(text) && !isOn;
    });
}
bool QorGroupBox::DetermineAndSetHotState() {
    if (!IsOkToSetHotState()) return false;
    if (!IsChange()) return ClearHot(true);
    SetHot(false);
    for (const Member& m : m_members)
        if (m.button->HasCurrentValueChanged())
            m.button->SetHot(true);
        else
            m.button->ClearHot(true);
    return false;
}
