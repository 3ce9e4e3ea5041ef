/*
 * Guards a combo box that picks the entry on show while that entry has unsaved edits. One function
 * asks before a new choice drops them, the other puts the entry's number back into a box that has
 * lost its selection.
 */
#include "client/shell/screen/leavingentry.h"
#include "client/texts/clienttexts.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qorcombo.h"

static const ClientText IDS_LEAVING_ENTRY(
    L"The transmitter doesn't have your changes to \"%s\" yet.  They are lost if you choose another entry now.\n\nDo "
    L"you want to drop them?");

bool MayLeaveEntry(QorCodeCombo& box, bool isEdited) {
    if (!isEdited || !box.IsHot()) return true;
    const int chosen = box.GetSelectedCode();
    // Back to the old entry first, so that the question names the one whose changes would be lost;
    // the new choice survives in `chosen`.
    box.ChangeToCoolValue();
    const CString question = FillText(LoadString(IDS_LEAVING_ENTRY), {box.GetCurrentValue()});
    if (QorUtility::QorMessageBox(box.GetSafeHwnd(), question, {}, MB_YESNO | MB_ICONEXCLAMATION) != IDYES)
        return false;
    box.EnableHotStateChanges(true);
    box.SetCurSel(box.FindCode(chosen));
    return true;
}
void NameEntryOfEdits(QorCodeCombo& box, int entry, bool isEdited) {
    // A box that still has a selected code names its entry already.
    if (!isEdited || entry < 0 || box.GetSelectedCode() >= 0) return;
    box.Display(std::to_wstring(entry));
    box.ResetCoolStateValue();
}
