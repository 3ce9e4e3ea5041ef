/*
 * Binds a date and time picker to the hot and cool states, with a COleDateTime as the cool value
 * instead of a text.
 */
#pragma once
#include "platform/ui/controls.h"
#include "shared/qorwidgets/qorcontrol.h"

class QorDateTimeCtrl : public DataBound<CDateTimeCtrl> {
public:
    bool OnMessage(MSG&) override;
    bool ResetCoolStateValue() override { return GetTime(m_cool); }
    void ChangeToCoolValue() override;
    bool HasCurrentValueChanged() const override;
    bool CurrentValueWillChange(const CString&) const override { return true; }

private:
    void OnSetFocus();
    void OnChange();
    COleDateTime m_cool;
};
