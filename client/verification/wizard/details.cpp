/*
 * Shows a long text in a read-only box with an OK button. The constructor keeps text and caption
 * until the window exists, and OnInitDialog then puts them in place.
 */
#include "client/verification/wizard/details.h"

static constexpr Line kLines[] = {
    Row(Ctl<CEdit>(CFcfvDetailsMsg::Message, L"", ReadOnly | Lines | Wide | Fill)),
    Buttons(Ctl<CButton>(IDOK, L"OK", Default)),
};
static constexpr DialogTemplate kDialog{341, L"Details - Specification Limits Test Results", kLines};

CFcfvDetailsMsg::CFcfvDetailsMsg(CString text, CString caption)
    : CDialog(kDialog), m_text(std::move(text)), m_caption(std::move(caption)) {}

bool CFcfvDetailsMsg::OnInitDialog() {
    SetDlgItemText(Message, m_text);
    if (!m_caption.empty()) SetWindowText(m_caption);
    return CDialog::OnInitDialog();
}
