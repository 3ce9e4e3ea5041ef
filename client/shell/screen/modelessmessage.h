#pragma once
#include "platform/ui/dialog.h"
#include "platform/ui/keepdrawing.h"

/// A sentence on the screen while the program is busy, as long as the object lives. All windows stay drawn.
class CWinModelessMessage : public CDialog {
public:
    explicit CWinModelessMessage(const CString& text, CWnd* parent = nullptr);
    ~CWinModelessMessage() override { DestroyWindow(); }

protected:
    void OnCancel() override {}  // it goes when the work is done

private:
    CKeepDrawing m_drawing;
};
