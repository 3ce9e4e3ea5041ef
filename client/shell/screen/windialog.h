// The base of every device dialog.
#pragma once
#include "client/shell/screen/advice.h"
#include "client/shell/screen/devicescreen.h"
#include "platform/ui/dialog.h"

class WinDialog : private TemplateWithAdvice, public CDialog, protected DeviceScreen {
public:
    enum : int { ApplyButton = 1874 };
    WinDialog(const DialogTemplate&, DWORD contextId, ScreenGroup<>);
    bool OnMessage(MSG&) override;
    using DeviceScreen::GetGroup;

protected:
    bool OnInitDialog() override;
    bool Apply(bool confirm);  ///< true when there was nothing to write or the transmitter has taken it
    virtual void Apply() { Apply(true); }
    void OnNews() override;

private:
    void OnDestroy() { BeginClosing(); }
};
