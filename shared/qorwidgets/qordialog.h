#pragma once
#include "platform/ui/dialog.h"
#include "shared/qorfault/qorerror.h"

/// A dialog that keeps why its modal loop ended abnormally.
class QorDialog : public CDialog {
public:
    using CDialog::CDialog;
    int DoModal() override;
    QorError GetDialogDeathError() const { return m_death; }  ///< QOR_E_ERRSYS_UNKNOWN while nothing has happened

private:
    QorError m_death;
};
