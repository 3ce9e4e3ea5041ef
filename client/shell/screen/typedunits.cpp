/*
 * Ties numbers typed into edits to the items that tell their unit, and notices when such a unit
 * changes under them. EachUnit finds the pairs, by the template's rows and by what Follow added.
 * GetExpected lists the unit codes that typed numbers rely on. FindOutdated compares the present
 * codes with those in m_codes and stores the new ones, so each DropOutdated or Look sets the base
 * for the next comparison.
 */
#include "client/shell/screen/typedunits.h"
#include "client/shell/screen/rows.h"
#include "shared/qorwidgets/qoredit.h"
#include <algorithm>

namespace {
/// Also into an edit that the transmitter has no item for.
bool IsTyped(const CWnd& edit) {
    // A bound control knows whether it was edited; in a plain edit any text counts as typed.
    const auto* bound = dynamic_cast<const QorControl*>(&edit);
    return bound ? bound->IsHot() : !edit.GetWindowText().empty();
}
void Drop(CWnd& edit) {
    if (auto* bound = dynamic_cast<QorControl*>(&edit))
        bound->ChangeToCoolValue();
    else
        edit.SetWindowText(L"");
}
}  // namespace

// An edit may be visited several times, with different items, so visitors have to cope with
// repeats. A screen that is no CDialog has no template to read rows from, and gets no visit at
// all.
void TypedUnits::EachUnit(const QorGroup& group, const std::function<void(CWnd&, ClientSideItem&)>& visit) const {
    const auto* dialog = dynamic_cast<const CDialog*>(&m_screen);
    if (!dialog) return;
    const QorGroup::Items items = group.GetItems();
    for (CWnd* control : m_screen.Items()) {
        const auto* edit = dynamic_cast<const CEdit*>(control);
        if (!edit || edit->IsReadOnly() || !control->IsShown()) continue;  // a page puts its own into hidden ones
        const std::vector<int> row = RowsOf(dialog->GetTemplate(), {control->GetDlgCtrlID()});
        for (const auto& item : items)
            if (item->display &&
                std::ranges::any_of(row, [&](int id) { return item->display->TellsUnit(*item, id); })) {
                visit(*control, *item);
                if (ClientSideItem* variable = item->display->FindVariable(group)) visit(*control, *variable);
            }
    }
    for (const auto& [edit, choice] : m_choices)
        if (ClientSideItem* item = group.FindItemByControl(choice))
            if (CWnd* control = m_screen.GetDlgItem(edit)) visit(*control, *item);
}
Expectations TypedUnits::GetExpected(const QorGroup& group, std::span<const int> except) const {
    Expectations expected;
    EachUnit(group, [&](CWnd& edit, ClientSideItem& unit) {
        // The last code seen stands in for a unit that isn't known just now. With neither, the
        // code is -1 and nothing is expected.
        const auto seen = m_codes.find({edit.GetDlgCtrlID(), unit.id});
        const int code = QorGroup::ValueOf(&unit, seen != m_codes.end() ? seen->second : -1);
        if (code >= 0 && IsTyped(edit) && !std::ranges::count(except, edit.GetDlgCtrlID()))
            expected.push_back({&unit, code});
    });
    return expected;
}
std::set<CWnd*> TypedUnits::FindOutdated(const QorGroup& group) {
    std::set<CWnd*> outdated;
    EachUnit(group, [&](CWnd& edit, ClientSideItem& unit) {
        // The first look only records. If the code goes from -1 to 5, nothing is outdated; if it
        // then goes from 5 to 6 while a number is typed, that edit is. The reference writes
        // straight into the map, so the new code is kept even when nothing was typed.
        int& code = m_codes.try_emplace({edit.GetDlgCtrlID(), unit.id}, -1).first->second;
        const int before = code;
        code = QorGroup::ValueOf(&unit, code);  // what isn't known just now is as before
        if (before >= 0 && before != code && IsTyped(edit)) outdated.insert(&edit);
    });
    return outdated;
}
bool TypedUnits::DropOutdated(const QorGroup& group) {
    const std::set<CWnd*> outdated = FindOutdated(group);
    // Disabled edits are emptied too, but don't count in the result.
    for (CWnd* edit : outdated) Drop(*edit);
    return std::ranges::any_of(outdated, &CWnd::IsWindowEnabled);  // in the others the screen puts numbers itself
}
void TypedUnits::Look(const QorGroup& group) { FindOutdated(group); }
