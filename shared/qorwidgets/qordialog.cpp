/*
 * Runs a modal dialog and keeps an error with the result's number when it is neither OK nor
 * Cancel.
 */
#include "shared/qorwidgets/qordialog.h"
#include "shared/qorwidgets/qorcontrol.h"

int QorDialog::DoModal() {
    const int result = CDialog::DoModal();
    if (result != IDOK && result != IDCANCEL)
        m_death = QorError(QOR_E_ERRSYS_DIALOG_ABORTED,
                           FillText(LoadString(QorControl::GetResourceInstance(), 1), {Format(L"%d", result)}));
    return result;
}
