/*
 * Brings a group's values into the window's controls and marks those that are in doubt. Update
 * picks the items, UpdateItemControls turns a value into text through the item's display, and
 * ShowInControl writes it unless the user is editing there. Such skipped controls are noted in
 * m_missed and served by a later Update. Items that displays want added or removed are gathered as
 * companions and applied after the loops, because these run over the group's own items.
 */
#include "client/shell/screen/windowupdater.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/displays/displays.h"
#include "client/shell/screen/numberadvice.h"
#include "client/shell/screen/reasons.h"
#include "client/shell/screen/unknownunit.h"
#include "platform/ui/readout.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include <algorithm>

namespace {
/// The transmitter answered without a value, busy for instance: the last one stays.
bool IsWithheld(WORD quality) { return (quality & OPC_QUALITY_MASK) == OPC_QUALITY_UNCERTAIN; }
// Bad quality counts only once the item has a time stamp, so one that has not been answered yet
// isn't in doubt for that reason alone.
bool IsInDoubt(const ClientSideItem& item) {
    const bool isBad = (item.GetQuality() & OPC_QUALITY_MASK) != OPC_QUALITY_GOOD && item.GetTimeStamp().Value();
    return isBad || item.IsAwaited() || item.IsUnconfirmed();
}
/// Not what this transmitter never tells.
bool IsOutdated(const std::shared_ptr<ClientSideItem>& item) {
    // A withheld answer without any value counts as outdated only if its quality is
    // OPC_QUALITY_LAST_USABLE.
    const WORD quality = item->GetQuality();
    return !item->controls.empty() && IsWithheld(quality) &&
           (quality == OPC_QUALITY_LAST_USABLE || item->GetValue().vt != VT_EMPTY);
}
}  // namespace

void QorWindowUpdater::Update(QorGroup& group, bool changedOnly) {
    // Taken before the loop, which changes m_missed itself.
    const std::set<int> missed = GetMissed();
    Companions companions;
    const bool wasSilent = m_communicationFailure;
    bool isFirst = true;
    for (const auto& item : group.GetItems()) {
        // A display earlier in this pass has asked for its removal, so it is not shown any more.
        if (std::count(companions.remove.begin(), companions.remove.end(), item.get())) continue;
        const bool isNews =
            item->IsChanged() || std::ranges::any_of(item->controls, [&](int id) { return missed.count(id); });
        // A skipped item keeps its changed flag, so a held value is picked up by a later pass.
        if ((changedOnly && !isNews) || !item->isValueRequired || group.IsValueHeld(item->GetTimeStamp())) continue;
        // Cleared only when an item is really taken: a pass without news must not end a reported
        // silence.
        if (std::exchange(isFirst, false)) m_communicationFailure = false;
        item->SetChanged(false);
        const WORD quality = item->GetQuality();
        // Marking comes before the test for a withheld value, so that the old value stays but is
        // seen to be old.
        MarkControls(*item, IsInDoubt(*item));
        if (IsWithheld(quality)) continue;
        // An edited control is noted for later, and forgotten once it can take the value.
        for (const int id : item->controls)
            if (const auto* control = m_window.Item<QorControl>(id); control && control->IsHot())
                m_missed.insert(id);
            else
                m_missed.erase(id);
        if (IsLoss(quality)) m_communicationFailure = true;
        UpdateItemControls(group, *item, companions);
        item->ClearFreshRead();
    }
    // wasSilent gives one more round when the silence ends, which takes the marks off items that
    // had no news in this pass.
    if (m_communicationFailure || wasSilent)  // each value learns of a silence at its own next read
        for (const auto& item : group.GetItems())
            if (item->isValueRequired) MarkControls(*item, m_communicationFailure || IsInDoubt(*item));
    // Judged over the whole group, not just the items of this pass.
    m_isOutdated = std::ranges::any_of(group.GetItems(), IsOutdated);
    if (HasAdvice())
        m_window.SetDlgItemText(TemplateWithAdvice::Advice,
                                AdviceOn(m_communicationFailure ? QOR_S_NO_RESPONSE : QOR_E_ALREADY_BUSY));
    // Kept to compare with the advice after companions have come and gone.
    const CString advice = group.GetNumberAdvice();
    if (!companions.remove.empty()) RemoveCompanions(group, companions.remove);
    // Has to be done before AddItems, which takes the items over.
    for (auto& item : companions.add) {
        if (item->source.NeedsSlot()) item->AwaitSlot();
        MarkControls(*item, true);  // until it arrives
    }
    if (!companions.add.empty()) group.AddItems(std::move(companions.add));
    if (group.GetNumberAdvice() != advice) ShowSources(group);
    ShowNumberAdvice(m_window, group);
}

/// A fixed unit or limit may stand in their controls now, which no arrival would turn black.
void QorWindowUpdater::RemoveCompanions(QorGroup& group, QorGroup::ItemSpan items) {
    // Control ids and the disabled list are copied first, because the items may not outlive
    // RemoveItems.
    std::vector<int> ids;
    for (const ClientSideItem* item : items) ids.insert(ids.end(), item->controls.begin(), item->controls.end());
    const std::vector<int> disabled = group.GetDisabledControls();
    group.RemoveItems(items);
    // Enables just those controls that were disabled before the removal and no longer are.
    for (const int id : disabled)
        if (!std::ranges::count(group.GetDisabledControls(), id))
            QorControl::EnableWindow(true, m_window.GetDlgItem(id));
    // A control that another item still serves keeps its mark.
    for (const int id : ids)
        if (CWnd* control = m_window.GetDlgItem(id); control && !group.FindItemByControl(id))
            MarkStale(*control, false);
}

// Gives the controls that skipped a value earlier and are no longer being edited. It filters a
// copy; the entries in m_missed stay until Update shows the value.
std::set<int> QorWindowUpdater::GetMissed() const {
    std::set<int> missed = m_missed;
    std::erase_if(missed, [this](int id) {
        const auto* control = m_window.Item<QorControl>(id);
        return !control || control->IsHot();
    });
    return missed;
}

void QorWindowUpdater::Await(ClientSideItem& item) {
    item.Await();
    MarkControls(item, true);
}
void QorWindowUpdater::ShowAge(const ClientSideItem& item, bool isOld) {
    // An item that was not old before needs no new marking.
    if (!isOld && !m_old.erase(item.id)) return;
    if (isOld) m_old.insert(item.id);
    // An item that is no longer old stays marked while the line is silent or its value is in
    // doubt.
    MarkControls(item, isOld || m_communicationFailure || IsInDoubt(item));
}

void QorWindowUpdater::MarkControls(const ClientSideItem& item, bool stale) {
    for (const int id : item.controls)
        if (CWnd* control = m_window.GetDlgItem(id)) MarkStale(*control, stale);
}

void QorWindowUpdater::UpdateItemControls(QorGroup& group, ClientSideItem& item, Companions& companions) {
    CString text;
    // After a loss there is nothing to convert, so the controls are given the item's own text
    // instead.
    const bool isConverted = item.display && !IsLoss(item.GetQuality());
    if (isConverted) {
        Shown shown{group, item, text, this, {}, {}};
        const DWORD result = item.display->Show(shown);
        // Companions are taken even if the display failed to give a text.
        std::move(shown.add.begin(), shown.add.end(), std::back_inserter(companions.add));
        companions.remove.insert(companions.remove.end(), shown.remove.begin(), shown.remove.end());
        // The former unit must not stand beside a value in one that has no name.
        if (result && result != QOR_E_CODE_TO_TEXT_FAILED) return;
        // A unit whose code has no name shows its number instead, such as "Unit 200".
        if (result && text.empty() && item.ShownBy<UnitDisplay>()) text = NameUnknownUnit(QorGroup::ValueOf(&item));
    }
    for (const int id : item.controls)
        if (CWnd* control = m_window.GetDlgItem(id)) ShowInControl(item, *control, isConverted ? &text : nullptr);
}

/// Without a text the control gets the item's own.
void QorWindowUpdater::ShowInControl(ClientSideItem& item, CWnd& window, const CString* converted) {
    QorControl* control = nullptr;
    const bool isBound = QorControlUtility::IsQorControl(&window, control);
    auto* combo = dynamic_cast<QorCodeCombo*>(&window);
    // What the user is typing is not overwritten.
    if (isBound && (control->IsHot() || control->IsUpdatesSuspended())) return;
    if (combo && item.ShownBy<ShowSpecialUnitLabel>()) return;  // it selects by the unit's code

    CString text;
    // A code combo gets the item's own value text, not the converted one. If the item can't give
    // its text, the control stays as it is.
    if (converted && !combo)
        text = *converted;
    else if (item.GetValueText(text))
        return;
    if (!isBound) {
        // A unit outlasts its value.
        if (IsLoss(item.GetQuality()) && window.GetNative() == Native::Static) return;
        if (window.GetWindowText() == text) return;
        window.SetWindowText(text);
        return;
    }
    // A fresh read is displayed even if the text is the same.
    if (!item.IsFreshRead() && !control->CurrentValueWillChange(text)) return;
    if (combo) {
        // While the list is open the selection is left alone; the combo has just been told that it
        // still has to be drawn.
        combo->SetNotYetDrawn();
        if (combo->GetDroppedState()) return;
    }
    control->Display(text);
    control->ResetCoolStateValue();
}

void QorWindowUpdater::ShowSources(const QorGroup& group) {
    m_window.ShowItems({TemplateWithAdvice::NumberAdvice}, !group.GetNumberAdvice().empty());
    ApplyUnsupportedControls(group);
}
// Only disables and hides; enabling again is left to RemoveCompanions.
void QorWindowUpdater::ApplyUnsupportedControls(const QorGroup& group) {
    for (const int id : group.GetDisabledControls()) QorControl::EnableWindow(false, m_window.GetDlgItem(id));
    for (const int id : group.GetHiddenControls()) m_window.ShowItems({id}, false);
    ShowNumberAdvice(m_window, group);
}
void ShowNumberAdvice(CWnd& screen, const QorGroup& group) {
    CWnd* line = screen.GetDlgItem(TemplateWithAdvice::NumberAdvice);
    const CString advice = group.GetNumberAdvice();
    if (!line || advice.empty()) return;  // it may stand for another group
    const auto isShown = [&](int id) {
        const CWnd* control = screen.GetDlgItem(id);
        return control && control->IsShown();
    };
    // The line is needed only if the user can see a control that it explains: a disabled one, or
    // one of an unconfirmed item.
    const bool isNeeded = std::ranges::any_of(group.GetDisabledControls(), isShown) ||
                          std::ranges::any_of(group.GetItems(), [&](const auto& item) {
                              return item->IsUnconfirmed() && std::ranges::any_of(item->controls, isShown);
                          });
    // Text and visibility are touched only when they differ, which spares needless redrawing.
    if (line->GetWindowText() != advice) line->SetWindowText(advice);
    if (line->IsShown() != isNeeded) screen.ShowItems({TemplateWithAdvice::NumberAdvice}, isNeeded);
}
// WinDialog calls this before it starts the group, so the lamps are reset before the first values
// come.
void QorWindowUpdater::ClearOnOffPictures() {
    for (CWnd* control : m_window.Items())
        if (auto* lamp = dynamic_cast<QorOnOffPic*>(control)) lamp->Display(L"");
}
