// The base of the views that fix one output.
#pragma once
#include "client/shell/screen/winformview.h"
#include "client/views/calibration/outputs/fixedoutput.h"

class OutputView : public WinFormView {
public:
    OutputView(const DialogTemplate&, DWORD contextId, DWORD titleId, DWORD nameId, ScreenGroup<>);
    bool OnMessage(MSG&) override;

protected:
    virtual DWORD Unfix() = 0;
    void OnInitialUpdate() override;
    /// `text` is the level as the user reads it.
    bool Hold(const CString& text, float level, const FixedOutput::Operation&);
    void Close();
    FixedOutput m_output;

private:
    DWORD Send(const FixedOutput::Operation&);
};
