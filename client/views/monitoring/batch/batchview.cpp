/*
 * Carries what the batch pages have in common: running the commands behind their buttons and
 * deciding which buttons can be pressed. A click goes through OnMessage to OnCommand, which runs
 * the command and refreshes the buttons; arriving values refresh them too. The derived page
 * supplies the rules in UpdateControlStates. After a start, m_awaitsStart and a timer together
 * keep the stop button open until the state has caught up.
 */
#include "client/views/monitoring/batch/batchview.h"
#include "client/device/access/transmitterguard.h"
#include "client/shell/screen/unconfirmed.h"
#include <algorithm>
#include <utility>

using namespace BatchDialog;

BatchView::BatchView(const DialogTemplate& t, DWORD contextId, DWORD titleId, ScreenGroup<> group)
    : WinFormView(t, contextId, titleId, true, std::move(group)) {}

bool BatchView::OnMessage(MSG& m) {
    for (const Command& command : m_commands)
        if (On(m, this).Clicked(command.button, &BatchView::OnCommand)) return true;
    return On(m, this).Clicked(ApplyButton, &BatchView::OnApply).Timer(StartTimer, &BatchView::OnStartTimer) ||
           WinFormView::OnMessage(m);
}
void BatchView::OnCommand(WPARAM button, LPARAM) {
    constexpr UINT kLatestMs = 3000;
    // The result is used unchecked, because OnMessage sends only buttons from m_commands here.
    const Command& command = *std::ranges::find(m_commands, int(button & 0xFFFF), &Command::button);
    const bool stops = command.effect == Ends || command.effect == Stops;
    // Stopping and ending must not wait until the user has applied or dropped a change.
    if (!stops && !IsApplied()) return;
    Report(ActAndTell(*this, command.button, stops, [&] {
        const DWORD result = command.run();
        ClientSideItem* state = GetGroup()->FindItem(kBatchState);
        if (!result) std::ignore = GetGroup()->ReadItems({&state, 1});  // the next scan may be seconds away
        if (command.effect == Starts) {
            // Set even when the command returned an error, so Stop is open then too.
            m_awaitsStart = true;
            SetTimer(StartTimer, kLatestMs);
        }
        UpdateButtons();
        ReadAnew();
        return result;
    }));
}
void BatchView::OnStartTimer() {
    // A Windows timer repeats until it is killed, and this one is meant to run out once.
    KillTimer(StartTimer);
    m_awaitsStart = false;
    GetGroup()->RequestItemRead(GetGroup()->FindItem(kBatchState));
}
/// What has begun must be stoppable at once, though the state may show it later.
DWORD BatchView::UpdateButtons() {
    const DWORD result = UpdateControlStates();
    // Reaching Running ends the wait; a lower state leaves it as it was.
    m_awaitsStart &= GetGroup()->ValueOf(kBatchState) < BatchState::Running;
    // Has to come after UpdateControlStates, whose rules may just have disabled Stop. It is also
    // opened when the state could not be learned.
    if (result || m_awaitsStart)
        for (const Command& command : m_commands)
            if (command.effect == Stops) EnableItems({command.button}, true);
    return result;
}

void BatchView::OnInitialUpdate() {
    Item<CEdit>(Target)->SetReadOnly(GetGroup()->IsHart());
    WinFormView::OnInitialUpdate();
}
void BatchView::OnValuesShown() {
    const DWORD result = UpdateButtons();
    const auto isDue = [](const auto& item) {
        if (item->IsLost() || item->GetQuality() == OPC_QUALITY_LAST_USABLE) return true;  // which the banner tells
        return item->IsAwaited() || (item->isActive && item->IsOnServer() && !item->GetTimeStamp().Value());
    };
    // While a value is still due or lost, a failure may come from just that, so it is not reported
    // yet.
    if (CurrentGuard()->HasLoss() || std::ranges::any_of(GetGroup()->GetItems(), isDue)) return;
    // Reports the first of a run of failures: with a failure at two arrivals, a success and
    // another failure, the first and the last are told.
    if (!std::exchange(m_hasFailed, result != 0)) Report(result);  // a box at each arrival would stand before Stop
}

// The order of the list decides which failure is returned; a feature that is not implemented is
// passed over.
DWORD BatchView::FirstFailure(std::initializer_list<DWORD> results) {
    for (const DWORD result : results)
        if (result && result != QOR_E_FEATURE_NOT_IMPLEMENTED) return result;
    return 0;
}
void BatchView::EnableButtons(int state, std::initializer_list<Rule> rules) {
    // With an unknown state the rules have no basis, so every button they name is enabled.
    for (const Rule& rule : rules) EnableItems({rule.button}, state == BatchState::Unknown || rule.isEnabled);
}
void BatchView::ShowInfo(DWORD textId) {
    SetDlgItemText(InfoMessage, textId ? LoadString(textId) : CString());
    ShowItems({InfoMessage}, textId != 0);
}
