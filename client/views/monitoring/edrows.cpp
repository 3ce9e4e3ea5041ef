#include "client/views/monitoring/edrows.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/pause.h"
#include "client/device/kinds/edvariables.h"
#include "client/shell/screen/devicescreen.h"
#include "client/views/monitoring/totals.h"
#include <utility>

bool EdRows::IsComputed(int variable, int mode) { return EdVariableOf(variable).IsComputedIn(mode); }

DWORD EdRows::AssignSlots(QorGroup& group, int mode) {
    std::vector<std::pair<ClientSideItem*, int>> slots;
    for (const Row& row : m_rows)
        if (ClientSideItem* index = group.FindItem(EdVariableOf(row.variable).index);
            index && IsComputed(row.variable, mode))
            slots.emplace_back(index, row.variable);
    if (slots.empty()) m_assignedMode = mode;
    if (slots.empty() || m_updater.HasCommunicationFailure()) return 0;

    const ProcessingToken token = TakeToken(&m_screen);
    for (const auto& [index, variable] : slots) {
        index->SetRequestedValue(VARIANT(std::int16_t(variable)));
        index->FlagPending();
    }
    const DWORD result = group.WritePendingItems(true);
    const bool hadFailed = std::exchange(m_hasFailed, result != 0);
    if (std::exchange(m_assignedMode, mode) != mode || hadFailed != m_hasFailed) {  // the slots had other variables
        if (const auto t = Session().GetTransmitter()) PauseForDevice(t->GetCurveWriteDelay());
        group.ReadActiveItems(true);
        m_updater.Update(group, false);
    }
    return hadFailed ? 0 : result;
}

void EdRows::Show(QorGroup& group, int mode) {
    if (std::exchange(m_shownMode, mode) != mode && mode >= 0) m_updater.Update(group, false);  // what was emptied
    for (const Row& row : m_rows) {
        const ClientSideItem* index = group.FindItem(EdVariableOf(row.variable).index);
        const bool hasValue = IsComputed(row.variable, mode) && group.FindItemByControl(row.value) &&
                              !(index && (index->IsWriteFailed() || !WereSlotsSent(mode)));
        ShowTotalLabel(m_screen, row.label, row.variable);
        m_screen.EnableItems({row.label, row.unit}, IsComputed(row.variable, mode));
        m_screen.EnableItems({row.value}, hasValue);
        if (!hasValue) m_screen.SetDlgItemText(row.value, L"");
    }
}
