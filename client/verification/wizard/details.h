#pragma once
#include "platform/ui/dialog.h"

/// A longer explanation.
class CFcfvDetailsMsg : public CDialog {
public:
    enum : int { Message = 2558 };
    CFcfvDetailsMsg(CString text, CString caption);  ///< an empty caption: the template's

private:
    bool OnInitDialog() override;
    CString m_text, m_caption;
};
