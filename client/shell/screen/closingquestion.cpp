/*
 * Asks a yes-or-no question that other code can take back while it stands.
 */
#include "client/shell/screen/closingquestion.h"
#include "platform/ui/modal.h"
#include "shared/qortools/messagebox.h"

bool ClosingQuestion::Ask(const CWnd& window, DWORD text, const CString& caption) {
    // Withdraw compares with this dialog, so one that was open before the question never gets its
    // No.
    m_behind = GetModalDialog();
    m_stands = true;
    const int answer = QorUtility::QorMessageBox(window.GetSafeHwnd(), text, caption, MB_YESNO);
    m_stands = false;
    return answer == IDYES;
}
void ClosingQuestion::Withdraw() {
    if (const HWND question = GetModalDialog(); m_stands && question != m_behind)
        SendMessage(question, WM_COMMAND, IDNO);
}
