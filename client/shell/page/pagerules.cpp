// A page's controls: which of them can be used, and which hold edits.
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/transmitter.h"
#include "client/device/group/hartcommand.h"
#include "client/shell/page/configpage.h"
#include "client/shell/screen/numberadvice.h"
#include "client/shell/screen/telllater.h"
#include "client/shell/screen/texts.h"
#include "client/texts/clienttexts.h"
#include "platform/ui/readout.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qorwidgets/qorbutton.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qordatetimectrl.h"
#include "shared/qorwidgets/qoredit.h"
#include "shared/qorwidgets/qorpropertysheet.h"
#include <algorithm>
#include <stdexcept>

namespace {
// A COLORREF is laid out as 0x00BBGGRR, so full red and green without blue give yellow.
constexpr COLORREF kYellow = 0x0000FFFF;

// The cast makes null and any window that isn't a QorControl count as not hot, so callers can pass
// the result of GetDlgItem unchecked.
bool IsHotControl(CWnd* window) {
    const auto* control = dynamic_cast<QorControl*>(window);
    return control && control->IsHot();
}
/// Whether what the user enters there is meant for the transmitter.
bool TakesInput(CWnd* control) {
    if (const auto* edit = dynamic_cast<QorEdit*>(control)) return !edit->IsReadOnly();
    // A group box is a QorButton too, but only frames others; radio buttons and check boxes pass.
    if (dynamic_cast<QorButton*>(control)) return control->GetNative() != Native::GroupBox;
    return dynamic_cast<QorCombo*>(control) || dynamic_cast<QorDateTimeCtrl*>(control);
}
/// A radio button has the item of its box.
int BoundId(CWnd* control) {
    const auto* radio = dynamic_cast<QorGroupButton*>(control);
    return (radio && radio->GetParentGroupBox() ? radio->GetParentGroupBox() : control)->GetDlgCtrlID();
}
/// The transmitter has refused it, or something that its request needs, or has been silent from the first. Nobody sees
/// what an edit would replace.
bool IsUnread(const ClientSideItem& item) {
    // A value that was read once and then lost to a silence doesn't count as unread: the user has
    // seen what an edit of it replaces.
    const bool wasRead = item.IsLost() && item.HadValue();
    return item.IsOnServer() && item.IsEverRead() && item.GetValue().vt == VT_EMPTY && !wasRead;
}
// A control starts as allowed and each rule is ANDed in, so the order of rules doesn't matter:
// true, false, true ends as false. Only the reset at the start of RunRules lifts a refusal.
void Restrict(std::map<int, bool>& states, int id, bool allowed) {
    states.try_emplace(id, true).first->second &= allowed;
}
}  // namespace

// ---- Rules

void ConfigPage::EnableIf(bool allowed, const Ids& ids) {
    // Controls that the template disables never get into m_enabled, so no rule can enable them by
    // accident.
    for (const int id : ids)
        if (!m_onlyShown.contains(id)) Restrict(m_enabled, id, allowed);
}
void ConfigPage::ShowIf(bool allowed, const Ids& ids) {
    for (const int id : ids) Restrict(m_shown, id, allowed);
}
void ConfigPage::Own(const Ids& ids, const Ids& sources) {
    for (const int id : ids) m_own[id] = sources;
}
// With no edit on either side both stay usable. Follow also ties each edit to its choices in
// m_units, which LockUnits and FindUnread go through later in the same run.
void ConfigPage::Lock(const Ids& one, const Ids& other) {
    EnableIf(!IsHot(other), one);
    EnableIf(!IsHot(one), other);
    for (const int edit : other)
        for (const int choice : one) m_units.Follow(edit, choice);
}
/// What is typed beside a unit isn't written together with another one, or with another variable.
void ConfigPage::LockUnits() {
    const QorGroup& group = *GetGroup();
    m_units.EachUnit(group, [&](const CWnd& edit, const ClientSideItem& unit) {
        const int typed = edit.GetDlgCtrlID();
        for (const auto& item : group.GetItems()) {
            // The same unit may be held by several items and shown in several boxes; id and
            // command together identify it, and each visible box that takes input is locked
            // against the number.
            if (item->id != unit.id || item->command != unit.command) continue;
            for (const int choice : item->controls)  // in hidden ones the page works out units itself
                if (CWnd* box = GetDlgItem(choice); choice != typed && box && box->IsShown() && TakesInput(box)) {
                    EnableIf(!IsHot({choice}), {typed});
                    EnableIf(!IsHot({typed}), {choice});
                }
        }
    });
}
// The hidden edit is what gets written; the boxes are only a view of it, rebuilt on each run of
// the rules. With 0x05 read and boxes for 0x01 and 0x02, clearing the first proposes 0x04: bit
// 0x04 has no box and is kept.
void ConfigPage::Bits(int word, std::span<const Bit> bits) {
    const ClientSideItem* item = GetGroup()->FindItemByControl(word);
    Own({word});
    int read = 0;
    const bool isKnown = item && !item->GetLongValue(read), isInDoubt = item && item->IsAwaited();
    bool isEdited = false;
    // The hidden edit's text already contains the user's changes, so each box's cool state puts
    // its bit back. If 5 was read and the box for bit 1 was cleared, the text is 4, and the
    // checked cool state makes it 5 again.
    if (!isKnown && IsHot({word})) {  // edits outlast a silence: the word is taken as it was read before
        read = std::stoi(GetDlgItemText(word));
        for (const Bit& bit : bits)
            read = int(CheckBox(bit.box).GetCoolStateValue() ? DWORD(read) | bit.mask : DWORD(read) & ~bit.mask);
    }
    DWORD wanted = DWORD(read);
    for (const Bit& bit : bits) {
        QorButton& box = CheckBox(bit.box);
        const bool isSet = DWORD(read) & bit.mask;
        Own({bit.box});
        // Without a known word a box stays usable only if both it and the word carry an edit; the
        // others join m_unknown, as their state would be a guess.
        const bool isInUse = isKnown || (box.IsHot() && IsHot({word}));
        EnableIf(isInUse, {bit.box});
        if (!isInUse) m_unknown.insert(bit.box);
        // A box that was put back to the value read is no longer an edit. While the word is
        // awaited it stays one even if equal, because the value it is compared with may be
        // outdated.
        if (box.IsHot() && (isInDoubt || bool(box.GetCheck()) != isSet)) {
            wanted = box.GetCheck() ? wanted | bit.mask : wanted & ~bit.mask;
            isEdited = true;
        } else {
            // The cool state is reset after the new check is set, since the rebuilding above
            // relies on it to hold the bit as read.
            box.ClearHot(false);
            box.SetCheck(isSet);
            box.ResetCoolStateValue();
        }
    }
    // When no box differs any more, the word's edit goes too and nothing is written. Otherwise the
    // number is proposed with the sign of the item's type: for VT_I2, 0x8001 becomes -32767.
    if (!isEdited)
        DropEdits({word});
    else
        Propose(word, std::to_wstring(item->GetValue().vt == VT_I2 ? std::int16_t(wanted) : int(wanted)));
}

bool ConfigPage::HasLostValues() const {
    return GetGroup() && std::ranges::any_of(GetGroup()->GetItems(), &ClientSideItem::IsLost);
}
/// In a silence, and after it until all that has come back is shown.
bool ConfigPage::MayHaveEmptyBoxes() const {
    const auto isGrey = [this](int id) {
        const CWnd* control = GetDlgItem(id);
        return control && IsStale(*control);
    };
    // A new value has arrived, but a control of its item is still grey, so the screen lags behind
    // the group.
    const auto isToBeShown = [&](const auto& item) {
        return item->IsChanged() && std::ranges::any_of(item->controls, isGrey);
    };
    return HasLostValues() || GetDlgItem(Advice)->IsShown() ||
           (GetGroup() && std::ranges::any_of(GetGroup()->GetItems(), isToBeShown));
}
// Gathers all rules first and touches the windows only afterwards, so that a control named by
// several rules changes once, to their combined result.
bool ConfigPage::RunRules() {
    // States are set to true, not erased: a control that a rule disabled last time and doesn't
    // name now must be enabled again.
    for (auto* states : {&m_enabled, &m_shown})
        for (auto& [id, state] : *states) state = true;
    m_unknown.clear();
    UpdateControls();
    if (const QorGroup* group = GetGroup()) {
        // Runs after UpdateControls, whose calls of Lock add to the pairs gone through here.
        LockUnits();
        for (const int id : group->GetDisabledControls())
            if (!HasItem(id)) EnableIf(false, {id});
        for (const auto& item : m_lacking) EnableIf(false, item->controls);
        ShowIf(false, group->GetHiddenControls());
        if (!IsInWizard()) FindUnread();
    }
    // Both Bits and FindUnread add to m_unknown, so it becomes a rule only after both have run.
    EnableIf(false, {m_unknown.begin(), m_unknown.end()});
    // Must follow all other rules, whose results decide about the captions, and precede the loops
    // below, which apply the captions' own states.
    FollowControls();
    const bool mayHaveEmptyBoxes = MayHaveEmptyBoxes();
    bool dropped = false;
    // Tells whether the window may take its new state. A hot control is left alone while boxes may
    // be empty; otherwise a refusal first takes it back to its cool value, and the last line both
    // notes that and returns true.
    const auto follows = [&](CWnd* control, bool allowed) {
        if (!IsHotControl(control)) return true;
        if (mayHaveEmptyBoxes) return false;  // no rule is to be believed then
        if (allowed) return true;
        dynamic_cast<QorControl&>(*control).ChangeToCoolValue();
        return dropped = true;
    };
    // Only differences are applied, so a hot control loses its edit only when it is usable now and
    // the rules refuse it.
    for (const auto& [id, enabled] : m_enabled)
        if (CWnd* control = GetDlgItem(id); control && control->IsWindowEnabled() != enabled)
            if (follows(control, enabled)) control->EnableWindow(enabled);
    for (const auto& [id, shown] : m_shown)
        if (CWnd* control = GetDlgItem(id); control && control->IsShown() != shown)
            if (follows(control, shown)) control->ShowWindow(shown);
    if (!dropped) return false;
    PostMessage(GetSafeHwnd(), WM_REFRESH_VIEW);  // a hot control has missed the news
    // The states were worked out while the edit still existed, for example one that locked another
    // control. A further round follows only if this one dropped something.
    RunRules();                                   // they saw the edit
    return true;
}
/// What shows no value of the transmitter can't be edited, nor a number whose unit nobody has seen.
void ConfigPage::FindUnread() {
    std::set<int> unread;
    for (const auto& item : GetGroup()->GetItems())
        if (IsUnread(*item)) unread.insert(item->controls.begin(), item->controls.end());
    for (const auto& item : m_lacking) unread.insert(item->controls.begin(), item->controls.end());
    m_units.EachUnit(*GetGroup(), [&](const CWnd& edit, const ClientSideItem& unit) {
        if (IsUnread(unit)) unread.insert(edit.GetDlgCtrlID());
    });
    // The chooser must stay usable after a failed read, or the user couldn't pick another entry.
    unread.erase(m_chooser);
    for (CWnd* control : Items()) {
        const int id = control->GetDlgCtrlID(), bound = BoundId(control);
        // A radio button without an entry of its own in m_own uses that of its group box.
        const auto own = m_own.find(m_own.count(id) ? id : bound);
        const Ids& sources = own == m_own.end() ? Ids() : own->second;
        const auto isUnread = [&](int source) { return unread.contains(source); };
        if (isUnread(id) || isUnread(bound) || std::ranges::any_of(sources, isUnread)) {
            // A control with an edit stays usable although its value is unread, or the edit would
            // be dropped.
            if (!IsHot({id, bound})) m_unknown.insert(id);
        } else if (TakesInput(control) && !HasItem(id) && !HasItem(bound) && own == m_own.end()) {
            // An input that has neither an item nor an entry through Own would lead nowhere, so it
            // is disabled; a page that serves such a control itself has to call Own.
            m_unknown.insert(id);
        }
    }
}
/// A grey box has a grey label and unit, a frame in which all is grey has a grey title.
void ConfigPage::FollowControls() {
    const auto isLost = [this](int id) {  // an empty check box would say "off"
        const ClientSideItem* item = GetGroup() ? GetGroup()->FindItemByControl(id) : nullptr;
        return item && item->IsLost() && !IsHot({id});
    };
    for (CWnd* control : Items())
        if (const int id = control->GetDlgCtrlID(); control->GetNative() == Native::Check)
            MarkUnknown(*control, m_unknown.count(id) || isLost(id));
    // The windows don't have their new states yet, so the rule's word counts where there is one,
    // and the present state elsewhere. A control with an edit never counts as off.
    const auto isOff = [this](int id) {
        CWnd* control = GetDlgItem(id);
        const auto isAllowed = [id](const auto& rules, bool now) {
            const auto rule = rules.find(id);
            return rule == rules.end() ? now : rule->second;
        };
        return !IsHotControl(control) &&
               !(isAllowed(m_enabled, control->IsWindowEnabled()) && isAllowed(m_shown, control->IsShown()));
    };
    if (m_captions.empty()) m_captions = CaptionsOf(GetTemplate(), *this);
    // A caption that is itself a QorControl is left to its own rules. The others go grey only when
    // all their controls are off: one usable control keeps a frame's title enabled.
    for (const ControlCaption& c : m_captions)
        if (!Item<QorControl>(c.text)) EnableIf(!std::ranges::all_of(c.controls, isOff), {c.text});
}
bool ConfigPage::FollowRules() {
    // Rules change controls, and Propose or DropEdits lead back here; the flag ends that at once.
    // A nested call returns false, as the outer run reports what was dropped.
    if (m_isInRules || !m_transmitter || IsClosing()) return false;
    m_isInRules = true;
    const bool dropped = RunRules();
    m_isInRules = false;
    if (GetGroup()) ShowNumberAdvice(*this, *GetGroup());
    UpdateTabColor();
    return dropped;
}
void ConfigPage::OnControlChanged() { FollowRules(); }
// OnControlChanged ignores the result, since there the user's own action made the edit impossible.
// Here the change came from elsewhere, so the user is told.
void ConfigPage::FollowTransmitter() {
    if (FollowRules()) TellLater(*this, IDS_SELECTION_GONE);
}
void ConfigPage::UpdateTabColor() {
    auto* sheet = dynamic_cast<QorPropertySheet*>(GetSheet());
    if (!sheet) return;
    const int tab = sheet->GetPageIndex(*this);
    if (IsHot())
        sheet->SetTabBackgroundColor(tab, kYellow);
    else
        sheet->ResetTabBackgroundColor(tab);
    sheet->RedrawTab(tab);
}

// ---- Controls

template <class T>
T& ConfigPage::ControlOf(int id) const {
    // Comes first: if the window has gone, the handler has to end quietly through Gone and not
    // with the error for a missing control.
    EndIfGone();
    T* control = Item<T>(id);
    if (!control) throw std::logic_error("the page has no such control: " + std::to_string(id));
    return *control;
}
QorEdit& ConfigPage::Edit(int id) const { return ControlOf<QorEdit>(id); }
QorCodeCombo& ConfigPage::Combo(int id) const { return ControlOf<QorCodeCombo>(id); }
QorButton& ConfigPage::CheckBox(int id) const { return ControlOf<QorButton>(id); }
int ConfigPage::CodeOf(int combo) const { return Combo(combo).GetSelectedCode(); }
// Any CButton will do, and the indeterminate state, which isn't 0, counts as checked.
bool ConfigPage::IsChecked(int box) const { return ControlOf<CButton>(box).GetCheck() != 0; }
bool ConfigPage::HasItem(int control) const { return GetGroup() && GetGroup()->FindItemByControl(control); }

bool ConfigPage::IsHot() const {
    const std::vector<CWnd*> controls = Items();
    return std::any_of(controls.begin(), controls.end(), IsHotControl);
}
bool ConfigPage::IsHot(const Ids& ids) const {
    return std::any_of(ids.begin(), ids.end(), [this](int id) { return IsHotControl(GetDlgItem(id)); });
}
// A hidden edit counts as a choice: its text is set by the page, as Bits does for a word, and not
// typed.
bool ConfigPage::IsChoiceHot() const {
    return std::ranges::any_of(Items(), [](CWnd* control) {
        return IsHotControl(control) && !(dynamic_cast<QorEdit*>(control) && control->IsShown());
    });
}
void ConfigPage::Propose(int id, const CString& text) {
    if (!HasItem(id)) return;
    Edit(id).SetHot(true);  // first: the new text runs the rules
    Edit(id).Display(text);
}
void ConfigPage::DropEdits(const Ids& ids) {
    bool dropped = false;
    for (const int id : ids)
        if (IsHot({id})) {
            Item<QorControl>(id)->ChangeToCoolValue();
            dropped = true;
        }
    // Without a dropped edit neither the values nor the rules are run again, so calling this for
    // controls without edits costs little.
    if (!dropped) return;
    if (GetGroup()) ShowValues(*GetGroup(), false);  // a hot control has missed the news
    OnControlChanged();
}
void ConfigPage::RestoreEditedFields() {
    Ids all;
    for (const CWnd* control : Items()) all.push_back(control->GetDlgCtrlID());
    DropEdits(all);
}
void ConfigPage::CheckLength(CDataExchange& dx, int edit, int max) const {
    // Only the user's own text is checked; a longer value that came from the transmitter doesn't
    // block the page.
    if (IsHot({edit})) DDV_MaxChars(dx, edit, GetDlgItemText(edit), max);
}
void ConfigPage::CheckFactor(CDataExchange& dx, int edit, int max) const {
    CheckLength(dx, edit, max);
    // The dialog exchange also runs to fill the controls; text is judged only when it is being
    // taken from them.
    if (!dx.m_bSaveAndValidate || !IsHot({edit})) return;
    const CString text = GetDlgItemText(edit);
    // Needs at least one digit and nothing but digits, points and signs: "+1.05" passes, "1,05"
    // and "1e5" fail, and so does "+-". The order of the characters isn't checked.
    if (text.find_first_of(L"0123456789") == CString::npos || text.find_first_not_of(L"0123456789.+-") != CString::npos)
        dx.Fail(edit, LoadString(QorError::GetResourceInstance(), QOR_E_CHARACTER_NOT_ALLOWED));
}
void ConfigPage::RefreshCodeCombos() {
    const auto t = Session().GetTransmitter();
    if (!t) return;
    std::vector<QorCodeCombo*> combos;
    for (CWnd* control : Items())
        if (auto* combo = dynamic_cast<QorCodeCombo*>(control); combo && HasItem(combo->GetDlgCtrlID()))
            combos.push_back(combo);
    // The names are loaded before the refill, which uses them, and only if some list contains
    // them.
    if (std::ranges::any_of(combos, &QorCodeCombo::HasConfigurableNames)) t->LoadTotalizerLabels();
    bool isEditGone = false;
    for (QorCodeCombo* combo : combos) {
        const bool wasHot = combo->IsHot();
        // The heat is noted before Refill, which may change it. Refill stands left of the && so
        // that it runs for cool boxes too; only a lost selection that was an edit is worth a
        // message, and one message serves all boxes.
        isEditGone |= !combo->Refill(Session().GetClientDatabase(), &t->GetTotalizerLabels()) && wasHot;
    }
    if (isEditGone) TellLater(*this, IDS_SELECTION_GONE);
}
