#pragma once
#include "platform/ui/controls.h"
#include "shared/qorwidgets/qorcontrol.h"
#include <optional>

/// Turns hot only by the user's hand, on the keys or the mouse: that opens the gate, a changed text passes it.
class QorEdit : public DataBound<CEdit> {
public:
    bool OnMessage(MSG&) override;

    DWORD Display(const CString&) override;
    bool ResetCoolStateValue() override;
    void ChangeToCoolValue() override;
    bool CurrentValueWillChange(const CString& text) const override { return GetWindowText() != text; }
    bool HasCurrentValueChanged() const override { return GetWindowText() != m_cool; }

    // What is written can differ from what is shown.
    void SetWriteText(const CString& s) { m_write = s; }
    void ClearWriteText() { m_write.reset(); }
    CString GetWriteText() const { return m_write ? *m_write : GetWindowText(); }

private:
    void SetByProgram(const CString&);
    void OnKeyDown() { EnableHotStateChanges(true); }
    void OnChange();
    void OnSetFocus();
    void OnKillFocus() { EnableHotStateChanges(false); }
    void OnErase() { SetByProgram(L""); }
    CString m_cool;
    bool m_taken = false;  ///< a cool value
    std::optional<CString> m_write;
};
