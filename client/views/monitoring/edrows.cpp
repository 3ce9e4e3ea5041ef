/*
 * Keeps the rows of an enhanced density screen in step with the mode. Show is the entry: when the
 * mode has changed it has Bind exchange the group's items, then it sets label, unit and value of
 * each row from what the group now holds. The last bound mode is remembered, so repeated calls in
 * one mode only refresh the controls.
 */
#include "client/views/monitoring/edrows.h"
#include "client/device/kinds/edvariables.h"
#include "client/shell/screen/advice.h"
#include "client/shell/screen/devicescreen.h"
#include "client/views/monitoring/totals.h"
#include <utility>

bool EdRows::IsComputed(int variable, int mode) { return EdVariableOf(variable).IsComputedIn(mode); }

void EdRows::Bind(QorGroup& group, int mode) {
    std::vector<ClientSideItem*> former;
    std::vector<std::unique_ptr<ClientSideItem>> wanted;
    for (const Row& row : m_rows) {
        ClientSideItem* item = group.FindItemByControl(row.value);
        const bool hasValue = item && item->IsOnServer();
        // An item stays only if it is on the server and its variable is computed. One that is not
        // on the server is removed here and created afresh below if the mode needs it.
        if (item && !(hasValue && IsComputed(row.variable, mode))) former.push_back(item);
        if (!hasValue && IsComputed(row.variable, mode))
            if (auto created = group.CreateItem(QorGroup::IdOf(EdVariableOf(row.variable).where), {row.value}))
                wanted.push_back(std::move(created));
    }
    const ProcessingToken token = TakeToken(&m_screen);
    group.RemoveItems(former);  // first: there are not slots enough for all
    if (!wanted.empty()) group.AddItems(std::move(wanted));
    m_updater.ApplyUnsupportedControls(group);
    m_screen.ShowItems({TemplateWithAdvice::NumberAdvice}, !group.GetNumberAdvice().empty());
}

void EdRows::Show(QorGroup& group, int mode) {
    // Forgetting the mode makes the first call after the failure bind again, even if the mode is
    // the same as before. A negative mode is remembered too but binds nothing.
    if (m_updater.HasCommunicationFailure())
        m_boundMode = -1;
    else if (std::exchange(m_boundMode, mode) != mode && mode >= 0)
        Bind(group, mode);
    for (const Row& row : m_rows) {
        const ClientSideItem* item = group.FindItemByControl(row.value);
        const bool hasValue = IsComputed(row.variable, mode) && item && item->IsOnServer();
        ShowTotalLabel(m_screen, row.label, row.variable);
        m_screen.EnableItems({row.label, row.unit}, IsComputed(row.variable, mode));
        m_screen.EnableItems({row.value}, hasValue);
        // While the mode is unknown (negative), the old text stays instead of being wiped.
        if (!hasValue && mode >= 0) m_screen.SetDlgItemText(row.value, L"");
    }
}
