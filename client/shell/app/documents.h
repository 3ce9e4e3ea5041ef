#pragma once
#include "platform/ui/document.h"

/// A view whose pages can hold changes that haven't been written.
struct HotView {
    virtual bool IsHot() const = 0;

protected:
    ~HotView() = default;
};

class CNewCorvaneDoc : public CDocument {
public:
    bool CanCloseFrame(CFrameWnd&) override;  ///< asks before such changes are lost
};

class CChildFrame : public CMDIChildWnd {
public:
    enum : UINT { WM_CLOSE_FRAME = WM_USER + 1 };  ///< the frame goes at once
    bool OnMessage(MSG&) override;
};
