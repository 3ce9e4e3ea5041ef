#pragma once
#include "platform/ui/document.h"

/// A view whose pages can hold changes that haven't been written.
struct HotView {
    virtual bool IsHot() const = 0;
    virtual bool FinishWriting() { return true; }  ///< waits for what is under way. False: the user gave up waiting

protected:
    ~HotView() = default;
};

/// A view whose work ends with it.
struct WorkingView {
    virtual bool MayClose() = 0;  ///< may ask the user

protected:
    ~WorkingView() = default;
};

class CNewCorvaneDoc : public CDocument {
public:
    bool CanCloseFrame(CFrameWnd&) override;  ///< asks before such changes are lost
};

class CChildFrame : public CMDIChildWnd {
public:
    enum : UINT { WM_CLOSE_FRAME = WM_USER + 1 };  ///< the frame goes at once
    bool OnMessage(MSG&) override;
    bool MayClose();  ///< what its close box asks. False also when it went meanwhile

protected:
    void OnClose() override;
};
