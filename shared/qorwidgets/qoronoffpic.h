#pragma once
#include "platform/ui/controls.h"
#include "platform/ui/lights.h"
#include "shared/qorwidgets/qorcontrol.h"

/// A lamp for a status bit. It never turns hot.
class QorOnOffPic : public DataBound<CPicture> {
public:
    /// Mode 1: red for the value 1, a plain green dot for others. Any other mode: a tick for the value 1, else red.
    /// Grey without a value, and while stale.
    explicit QorOnOffPic(int mode = 1) : m_mode(mode) {}
    void OnAttach(const CString&) override { Display(L""); }
    DWORD Display(const CString&) override;
    void SetAlarm(bool isAlarm) { m_red = isAlarm ? LightBad : LightActive; }  ///< whether red calls for attention
    int GetState() const;                                                      ///< 1 green, 0 red, 2 anything else
    bool OnDraw(CDC&) override;
    bool ResetCoolStateValue() override { return false; }
    void ChangeToCoolValue() override {}
    bool CurrentValueWillChange(const CString&) const override { return true; }
    bool HasCurrentValueChanged() const override { return false; }

private:
    int Shown() const;
    int m_mode, m_red = LightBad;
};

/// For what goes on without being an alarm, such as a running calibration or an open valve.
struct QorActivityPic : QorOnOffPic {
    QorActivityPic() { SetAlarm(false); }
};
