#include "client/views/monitoring/batch/batchview.h"
#include "client/device/access/transmitterguard.h"
#include "client/shell/screen/unconfirmed.h"
#include "client/texts/clienttexts.h"
#include <algorithm>
#include <utility>

using namespace BatchDialog;

BatchView::BatchView(const DialogTemplate& t, DWORD contextId, DWORD titleId, ScreenGroup<> group)
    : WinFormView(t, contextId, titleId, true, std::move(group)) {}

bool BatchView::OnMessage(MSG& m) {
    for (const Command& command : m_commands)
        if (On(m, this).Clicked(command.button, &BatchView::OnCommand)) return true;
    return On(m, this).Clicked(ApplyButton, &BatchView::OnApply) || WinFormView::OnMessage(m);
}
void BatchView::OnCommand(WPARAM button, LPARAM) {
    const Command& command = *std::ranges::find(m_commands, int(button & 0xFFFF), &Command::button);
    if (command.effect == Acts && !IsApplied()) return;
    Report(ActAndTell(*this, command.button, command.effect != Acts, [&] {
        const DWORD result = command.run();
        if (result ? command.effect == Acts : !ReadState()) OfferStops();  // it may have begun all the same
        ReadAnew();
        return result;
    }));
}
/// The next scan may be seconds away, and what has begun must be stoppable at once.
bool BatchView::ReadState() {
    ClientSideItem* state = GetGroup()->FindItem(kBatchState);
    return state && !GetGroup()->ReadItems({&state, 1}) && !UpdateControlStates();
}
void BatchView::OfferStops() {
    for (const Command& command : m_commands)
        if (command.effect == Stops) EnableItems({command.button}, true);
}

void BatchView::OnInitialUpdate() {
    Item<CEdit>(Target)->SetReadOnly(GetGroup()->IsHart());
    WinFormView::OnInitialUpdate();
}
void BatchView::OnValuesShown() {
    const DWORD result = UpdateControlStates();
    if (result) OfferStops();
    if (m_updater.HasAdvice() || CurrentGuard()->HasLoss()) return;  // the banner says it, or is about to
    if (!std::exchange(m_hasFailed, result != 0)) Report(result);    // a box at each arrival would stand before Stop
}

DWORD BatchView::FirstFailure(std::initializer_list<DWORD> results) {
    for (const DWORD result : results)
        if (result && result != QOR_E_FEATURE_NOT_IMPLEMENTED) return result;
    return 0;
}
void BatchView::EnableButtons(int state, std::initializer_list<Rule> rules) {
    for (const Rule& rule : rules) EnableItems({rule.button}, state == BatchState::Unknown || rule.isEnabled);
}
void BatchView::ShowInfo(DWORD textId) {
    SetDlgItemText(InfoMessage, textId ? LoadString(textId) : CString());
    ShowItems({InfoMessage}, textId != 0);
}
