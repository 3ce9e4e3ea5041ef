#pragma once
#include "platform/ui/dialog.h"

/// The user's language, and whether alarms are logged.
class COptions : public CDialog {
public:
    COptions();

protected:
    bool OnInitDialog() override;
    void OnOK() override;
};
