#include "client/shell/screen/grouphelper.h"
#include "client/device/delivery/pause.h"
#include "client/device/connection/session.h"
#include "client/shell/screen/controlvalue.h"
#include "platform/base/sync.h"
#include "platform/base/time.h"
#include "shared/qorwidgets/qorcombo.h"
#include <algorithm>

namespace {
constexpr DWORD kSettleMs = 500;  // until the transmitter answers with the new value
constexpr std::uint64_t kHold = 2 * 10'000'000;
constexpr int kCurves = 6;
constexpr DWORD kCurveMs = 50;  // after the index was written

/// "1 Sugar" ... "6 ...", and "None" if the box had it. What the user has chosen stays chosen.
void FillCurveNames(QorCodeCombo& combo, const std::vector<CString>& names) {
    std::vector<CString> entries;
    for (const CString& name : names) entries.push_back(Format(L"%d %s", int(entries.size()) + 1, name));
    bool isSame = combo.GetCount() == kCurves;
    for (int i = 0; isSame && i < kCurves; ++i) isSame = combo.GetText(i) == entries[std::size_t(i)];
    if (isSame) return;

    const bool wasHot = combo.IsHot();
    const int selected = combo.GetCurSel(), none = combo.FindStringExact(L"None");
    const int noneCode = int(combo.GetItemData(none));
    combo.ClearHot(true);
    combo.ResetContent();
    for (int i = 0; i < kCurves; ++i) combo.AddMyEntry(entries[std::size_t(i)], i);
    if (none >= 0) combo.AddMyEntry(L"None", noneCode);
    if (selected < 0) return;
    if (!wasHot) {
        combo.ResetCoolStateValue();
        combo.ClearHot(true);
    }
    combo.SetCurSel(selected);
}
}  // namespace

template <class Visit>
void QorGroupHelper::EachControl(Visit visit) const {
    QorGroup* group = GetGroup();
    if (!group) return;
    for (const auto& item : group->GetItems())
        for (const int id : item->controls) {
            QorControl* control = nullptr;
            CWnd* window = m_window.GetDlgItem(id);
            if (window && QorControlUtility::IsQorControl(window, control)) visit(item, *window, *control);
        }
}

bool QorGroupHelper::IsAnyControlHot() const {
    bool hot = false;
    EachControl([&](auto&, CWnd&, QorControl& control) { hot |= control.IsHot(); });
    return hot;
}
void QorGroupHelper::RestoreEditedControls() {
    EachControl([](auto&, CWnd&, QorControl& control) {
        if (control.IsHot()) control.ChangeToCoolValue();
    });
}
void QorGroupHelper::ClearHotControls() {
    EachControl([](auto&, CWnd&, QorControl& control) {
        if (control.IsHot()) control.ClearHot(true);
    });
}

DWORD QorGroupHelper::CollectChanges(Changes& changes) {
    DWORD result = 0;
    EachControl([&](const std::shared_ptr<ClientSideItem>& item, CWnd& window, QorControl& control) {
        if (result || !control.IsHot()) return;
        result = TakeControlValue(*item, window);
        if (result)
            window.SetFocus();  // the user sees which one is meant
        else
            changes.push_back({item, &control, item->GetValue()});
    });
    return result;
}

DWORD QorGroupHelper::WriteChanges(const ProcessingToken&, int delayMs, bool readBack) {
    Changes changes;
    if (const DWORD result = CollectChanges(changes)) return result;
    if (const DWORD result = WriteThroughCommands(changes)) return result;
    return changes.empty() ? 0 : WritePlain(changes, delayMs, readBack);
}

void QorGroupHelper::Finish(Change& change, bool succeeded) {
    if (succeeded)
        change.control->ClearHot(true);
    else
        change.item->SetValue(change.before);
}

/// Writes what goes through a command and takes it off the list.
DWORD QorGroupHelper::WriteThroughCommands(Changes& changes) {
    DWORD result = 0;
    const auto plain = std::stable_partition(changes.begin(), changes.end(),
                                             [](const Change& c) { return c.item->road.method != WriteRoad::Plain; });
    for (auto first = changes.begin(); first != plain;) {
        // One write carries all fields of a command: it is built from the present values of the command that reads
        // them.
        const ClientSideItem& lead = *first->item;
        const auto end = std::stable_partition(first + 1, plain, [&](const Change& c) {
            return lead.road.method == WriteRoad::Command && c.item->road.method == WriteRoad::Command &&
                   c.item->command == lead.command && c.item->road.command == lead.road.command;
        });
        for (auto c = first; c != end; ++c) c->item->SetValue(c->item->GetRequestedValue());
        const DWORD written = GetGroup()->WriteItemByMethod(first->item.get(), first->item->GetRequestedValue());
        if (written) result = written;
        for (; first != end; ++first) Finish(*first, !written);
    }
    changes.erase(changes.begin(), plain);
    return result;
}

DWORD QorGroupHelper::WritePlain(Changes& changes, int delayMs, bool readBack) {
    QorGroup& group = *GetGroup();
    const FILETIME holdUntil = FILETIME::From(CoFileTimeNow().Value() + kHold);
    for (const Change& c : changes) c.item->FlagPending();
    DWORD result = group.WritePendingItems(false, delayMs);
    PauseForDevice(kSettleMs);
    for (const Change& c : changes)  // older values of the subscription don't get in the way
        if (!c.item->IsWriteFailed()) c.item->SetValue(c.item->GetRequestedValue());
    if (readBack) {
        const DWORD read = group.ReadPendingItems(false);
        if (!result) result = read;
    } else
        group.SetDisplayHold(holdUntil);
    for (Change& c : changes) {
        if (!c.item->IsWriteFailed() && !c.item->IsReadFailed()) c.control->ClearHot(true);
        c.item->SetPending(false);
    }
    return result;
}

void QorGroupHelper::FillCurveNameCombos(std::initializer_list<QorCodeCombo*> combos) {
    QorGroup* group = GetGroup();
    const CString indexId = Session().TranslateItemId(QorGroup::IdOf("wnc40527_CurveConfigurationIndex"));
    const CString nameId = Session().TranslateItemId(QorGroup::IdOf("str40557_CurveNName_Str12"));
    int present = 0;
    if (!group || !group->FindItem(indexId) || group->ReadItemById(indexId)) return;
    group->FindItem(indexId)->GetLongValue(present);
    group->SetActive(false);

    std::vector<CString> names(kCurves);
    for (int i = 0; i < kCurves; ++i) {
        if (group->WriteItemValue(indexId, VARIANT(i))) continue;
        PauseForDevice(kCurveMs);
        if (!group->ReadItemById(nameId)) group->FindItem(nameId)->GetValueText(names[std::size_t(i)]);
    }
    for (QorCodeCombo* combo : combos) FillCurveNames(*combo, names);

    group->WriteItemValue(indexId, VARIANT(present));
    group->SetDisplayHold(FILETIME::From(CoFileTimeNow().Value() + kHold));
    group->RestoreActiveState();
    for (const QorCodeCombo* combo : combos) group->RefreshItemByControl(combo->GetDlgCtrlID(), OPC_DS_DEVICE);
}
