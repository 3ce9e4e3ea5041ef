/*
 * Carries out one "Apply" in a fixed order: it asks, validates through UpdateData, writes, and
 * then either reports the error or shows all items again.
 */
#include "client/shell/screen/writing.h"
#include "client/device/connection/session.h"
#include "client/shell/screen/grouphelper.h"
#include "client/shell/screen/windowupdater.h"
#include "platform/ui/app.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/messagebox.h"

bool ApplyChanges(CWnd& window, QorGroupHelper& helper, QorWindowUpdater& updater, DWORD contextId, bool confirm,
                  bool& writeFailed) {
    const CWaitCursor wait;
    if (!helper.IsAnyControlHot()) return true;
    if (confirm && !QorUtility::DeathByStupidity()) return false;
    if (!window.UpdateData(true)) return false;
    const DWORD result = helper.WriteChanges(Session().requests.LockProcessing(), 0, true);
    // Set only after an attempt to write; a refusal or a failed validation leaves the caller's
    // value as it was.
    writeFailed = result != 0;
    if (result)
        CreateQorError(result, contextId)->ReportError();
    else
        updater.Update(*helper.GetGroup(), false);
    return !result;
}
