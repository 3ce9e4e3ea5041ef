#pragma once
#include "platform/ui/window.h"

/// Whether a window may close although something that it follows still runs. The question goes when that ends.
class ClosingQuestion {
public:
    bool Ask(const CWnd& window, DWORD text, const CString& caption = {});
    bool Stands() const { return m_stands; }
    void Withdraw();  ///< it answers No

private:
    bool m_stands = false;
    HWND m_behind;
};
