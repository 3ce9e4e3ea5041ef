#include "shared/qorwidgets/qordatetimectrl.h"

bool QorDateTimeCtrl::OnMessage(MSG& m) {
    return On(m, this)
               .Own(EN_SETFOCUS, &QorDateTimeCtrl::OnSetFocus)
               .Own(DTN_DATETIMECHANGE, &QorDateTimeCtrl::OnChange)
               .Message(WM_CONTROL_CLEAR_HOT, &QorDateTimeCtrl::OnClearHot) ||
           CDateTimeCtrl::OnMessage(m);
}
void QorDateTimeCtrl::OnSetFocus() {
    if (!IsHot()) ResetCoolStateValue();
}
void QorDateTimeCtrl::OnChange() {  // only the user's changes are notified
    EnableHotStateChanges(true);
    DetermineAndSetHotState();
}
void QorDateTimeCtrl::ChangeToCoolValue() {
    if (IsHot()) SetTime(m_cool);  // else it shows the device's date, which needn't have been taken yet
    ClearHot(true);
}
bool QorDateTimeCtrl::HasCurrentValueChanged() const {
    COleDateTime now;
    return !GetTime(now) || now.GetStatus() == COleDateTime::invalid || now != m_cool;
}
