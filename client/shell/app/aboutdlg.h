/*
 * Declares the modal About box, which fills its pictures on initialising.
 */
#pragma once
#include "platform/ui/dialog.h"

class CAboutDlg : public CDialog {
public:
    CAboutDlg();

protected:
    bool OnInitDialog() override;
};
