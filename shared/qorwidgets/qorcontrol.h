// The part that all data-bound controls share. A control is hot while it shows a change of the user's that hasn't been
// written; else it is cool and shows the value last taken from the transmitter, its cool value.
#pragma once
#include "platform/base/resource.h"
#include "platform/ui/window.h"

enum : UINT { WM_CONTROL_ERASE = WM_USER + 1, WM_CONTROL_CLEAR_HOT = WM_USER + 2 };

class QorControl {
public:
    virtual ~QorControl() = default;
    bool IsUpdatesSuspended() const { return m_suspended; }
    void SuspendUpdates(bool on) { m_suspended = on; }  ///< the library only keeps it
    bool IsHot() const { return m_hot; }
    COLORREF GetHotColor() const { return m_hotColor; }
    void SetHotColor(COLORREF);

    virtual bool SetHot(bool force);        ///< always false
    virtual bool ClearHot(bool reset);      ///< `reset`: what the control shows becomes its cool value
    virtual DWORD Display(const CString&);  ///< a value of the device, as text; never makes the control hot
    virtual bool ResetCoolStateValue() = 0;
    virtual void ChangeToCoolValue() = 0;  ///< drops the user's change
    virtual bool CurrentValueWillChange(const CString& text) const = 0;
    virtual bool HasCurrentValueChanged() const = 0;
    virtual bool DetermineAndSetHotState();
    /// A write may have arrived: the user's change stays one, whatever it is, until it is written or dropped.
    void DoubtCoolValue() { m_isCoolInDoubt = m_hot; }

    // The gate: only what the user does between opening and closing it can make a control hot.
    void EnableHotStateChanges(bool on) { m_gate = on; }
    bool IsOkToSetHotState() const { return m_gate; }

    /// A data-bound control that is being disabled drops its unwritten change first.
    static void EnableWindow(int enable, CWnd*);
    static void SetResourceInstance(HINSTANCE);
    static HINSTANCE GetResourceInstance();

protected:
    bool IsChange() const { return m_isCoolInDoubt || HasCurrentValueChanged(); }
    explicit QorControl(CWnd& window) : m_window(window) {}
    void OnClearHot() { ClearHot(true); }
    COLORREF BackColor() const { return m_hot ? m_hotColor : 0; }

private:
    CWnd& m_window;
    COLORREF m_hotColor = 0x0000FFFF;
    bool m_hot = false, m_suspended = false, m_gate = false, m_isCoolInDoubt = false;
};

/// A window class with that part.
template <class Window>
class DataBound : public Window, public QorControl {
public:
    DataBound() : QorControl(static_cast<CWnd&>(*this)) {}
    using QorControl::EnableWindow;
    using Window::EnableWindow;
    COLORREF GetBackColor() override { return BackColor(); }
};

namespace QorControlUtility {
bool IsQorControl(CWnd*, QorControl*& control);
}

/// A whole number as far as the text has one, else 0: the device's codes travel as text.
int IntegerValue(const CString&);
