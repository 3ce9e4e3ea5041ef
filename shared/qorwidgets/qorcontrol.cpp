/*
 * Moves a control between hot and cool. The gate opens on a user's action, then
 * DetermineAndSetHotState compares what is shown with the cool value and calls SetHot or ClearHot.
 * Leaving the hot state closes the gate again, so the next change needs the user's hand first.
 */
#include "shared/qorwidgets/qorcontrol.h"
#include "shared/qorfault/resultcodes.h"
#include "shared/qorwidgets/texts.h"
#include <atomic>
#include <cwchar>

void QorControl::SetHotColor(COLORREF c) {
    m_hotColor = c;
    m_window.Invalidate();
}
bool QorControl::SetHot(bool force) {
    // `force` turns the control hot even while the gate is closed.
    if (!force && (!m_gate || m_hot)) return false;
    m_hot = true;
    m_window.Invalidate();
    return false;
}
bool QorControl::ClearHot(bool reset) {
    if (!m_hot) return true;
    // Both flags fall before the reset, so an override of ResetCoolStateValue already finds the
    // control cool.
    m_hot = m_isCoolInDoubt = false;
    if (reset) ResetCoolStateValue();
    m_window.Invalidate();
    m_gate = false;
    return true;
}
DWORD QorControl::Display(const CString&) { return QOR_E_NOT_IMPLEMENTED; }
bool QorControl::DetermineAndSetHotState() {
    if (!m_gate) return false;
    return IsChange() ? SetHot(false) : ClearHot(true);
}

void QorControl::EnableWindow(int enable, CWnd* w) {
    if (!w || !w->GetSafeHwnd()) return;
    QorControl* control = nullptr;
    if (!enable && QorControlUtility::IsQorControl(w, control) && control->IsHot()) control->ChangeToCoolValue();
    w->EnableWindow(enable);
}
bool QorControlUtility::IsQorControl(CWnd* w, QorControl*& control) {
    control = dynamic_cast<QorControl*>(w);
    return control != nullptr;
}

static std::atomic<HINSTANCE> g_module = &QorWidgetsTexts;
void QorControl::SetResourceInstance(HINSTANCE module) { g_module = module ? module : &QorWidgetsTexts; }
HINSTANCE QorControl::GetResourceInstance() { return g_module; }

int IntegerValue(const CString& s) { return int(std::wcstol(s.c_str(), nullptr, 10)); }
