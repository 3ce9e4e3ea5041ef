/*
 * Runs the buttons of a totalizer screen from one table that pairs each with an operation of the
 * group. A click is matched in OnMessage and carried out in OnButton, which then reads the values
 * anew and reports the result. Whether inventory resets are offered depends on the session, the
 * group and the transmitter's revision.
 */
#include "client/views/monitoring/totalizerview.h"
#include "client/shell/screen/unconfirmed.h"
#include "client/texts/clienttexts.h"
#include "client/views/monitoring/texts.h"
#include "client/views/monitoring/totals.h"
#include <algorithm>

using namespace TotalizerDialog;

TotalizerView::TotalizerView(const DialogTemplate& t, DWORD contextId, DWORD titleId, const AllButtons& all,
                             Actions actions, ScreenGroup<> group)
    : WinFormView(t, contextId, titleId, true, std::move(group)),
      m_actions(std::move(actions)),
      m_resetInventories(all.resetInventories) {
    m_actions.insert(m_actions.end(), {{all.reset, &ITotalizerControl::ResetAllTotals},
                                       {all.start, &ITotalizerControl::StartTotalizers},
                                       {all.stop, &ITotalizerControl::StopTotalizers},
                                       {all.resetInventories, &ITotalizerControl::ResetAllInventories}});
}

bool TotalizerView::OnMessage(MSG& m) {
    // GetDlgItem skips the buttons that this screen lacks. A message that matches none goes on to
    // the base.
    for (const Action& action : m_actions)
        if (GetDlgItem(action.button) && On(m, this).Clicked(action.button, &TotalizerView::OnButton)) return true;
    return WinFormView::OnMessage(m);
}
void TotalizerView::OnButton(WPARAM wParam, LPARAM) {
    // The low 16 bits carry the control's id: 0x42B is 1067, the reset of kAll. The result is used
    // unchecked because OnMessage passes on clicks of listed buttons alone.
    const auto action = std::ranges::find(m_actions, int(wParam & 0xFFFF), &Action::button);
    const bool stops = action->operation == &ITotalizerControl::StopTotalizers;
    Report(ActAndTell(*this, action->button, stops, [&] {
        // The operation's result is kept across the new reading, so the report tells of the
        // command and not of the reading.
        const DWORD result = (Totalizer().*action->operation)();
        ReadAnew();
        return result;
    }));
}

void TotalizerView::OnInitialUpdate() {
    WinFormView::OnInitialUpdate();
    OnValuesShown();
}
void TotalizerView::OnValuesShown() {
    ShowItems({m_resetInventories}, Session().offersInventoryReset && Totalizer().CanResetInventories());
    UpdateControls();
}

void TotalizerView::Allow(int button, bool allowed) {
    EnableItems({button}, allowed && !std::ranges::count(GetGroup()->GetDisabledControls(), button));
}
bool TotalizerView::HasSingleResets() {
    // The name is dropped; what counts is whether Find succeeds for this value.
    constexpr int kResetMassTotal = 8;
    CString name;
    return Session().Find(L"TotalizerControl", L"Name", kResetMassTotal, name);
}
bool TotalizerView::MayResetInventories() const {
    const QorTransmitter& t = *m_transmitter;
    const bool isRecent = t.IsLaterGeneration() && t.GetAttachedCoreSoftwareRevision() >= 24;
    // Over HART an enhanced core rules out the first way. A Cobalt from software revision 24
    // qualifies by the second, whatever its core.
    return Session().offersInventoryReset && ((isRecent && !(IsHartProtocol() && t.HasEnhancedCore())) ||
                                              (t.Is("Cobalt") && t.GetSoftwareRevision() >= 24));
}
void TotalizerView::ShowVolume(const Counter& liquid, bool mayResetInventories) {
    const bool isGas = ShowsGasVolume(*m_transmitter);
    SetDlgItemText(VolumeBox, LoadString(isGas ? IDS_GAS_VOLUME : IDS_VOLUME));
    for (const Counter* counter : {&liquid, &kGas}) {
        // For gas the liquid's values are hidden and those of kGas shown, else the reverse. Labels
        // are left alone, as kGas has none of its own.
        const bool isShown = isGas == (counter == &kGas);
        for (const Counter::Row& row : {counter->flow, counter->total, counter->inventory}) {
            ShowItems({row.value, row.unit}, isShown);
            if (row.reset) ShowItems({row.reset}, isShown);
        }
        Allow(counter->inventory.reset, isShown && mayResetInventories);
    }
}
