#include "client/shell/page/indexpage.h"
#include "client/shell/screen/leavingentry.h"
#include "client/shell/screen/telllater.h"
#include "client/texts/clienttexts.h"
#include "platform/ui/app.h"
#include "shared/qorwidgets/qorcombo.h"

static const UINT WM_INDEX_FAILED = NewMessage();
static const ClientText IDS_INDEX_MOVED(
    L"The transmitter has another entry selected than the one that you were changing.  Your change was dropped.");

IndexPage::IndexPage(const DialogTemplate& t, DWORD contextId, int box, Ids followers, ScreenGroup<> group)
    : ConfigPage(t, contextId, std::move(group)), m_box(box), m_followers(std::move(followers)) {
    m_chooser = box;
}

bool IndexPage::OnPageMessage(MSG& m) {
    return bool(On(m, this).Selected(m_box, &IndexPage::OnChosen).Message(WM_INDEX_FAILED, &IndexPage::OnFailure));
}
void IndexPage::OnValuesShown() {
    const ClientSideItem* item = GetGroup()->FindItemByControl(m_box);
    if (!item || !item->HasGoodValue()) return;
    if (const int index = QorGroup::ValueOf(item); std::exchange(m_index, index) == index) return;
    if (IsHot(m_followers) && !m_isApplying) TellLater(*this, IDS_INDEX_MOVED);
    DropEdits(m_followers);
}

/// While no entry is shown, an edit would go to the one that comes back.
void IndexPage::UpdateControls() {
    NameEntryOfEdits(Combo(m_box), m_index, IsHot(m_followers));
    EnableIf(CodeOf(m_box) >= 0, m_followers);
}

void IndexPage::OnChosen() {
    if (CodeOf(m_box) >= 0 && MayLeaveEntry(Combo(m_box), IsHot(m_followers))) Report(Choose(CodeOf(m_box)));
}
void IndexPage::BeginWith(int index) {
    const ClientSideItem* item = GetGroup()->FindItemByControl(m_box);
    if (!item || (item->isActive && item->IsReadFailed())) return;       // the page says already that it couldn't read
    if (QorGroup::ValueOf(item) == index || IsHot(m_followers)) return;  // edits wait for the one on show
    const DWORD result = Choose(index);
    if (result == QOR_S_VALUE_REJECTED && GetDlgItem(m_box)->IsShown()) return;  // no such one: the box tells which
    if (result) PostMessage(GetSafeHwnd(), WM_INDEX_FAILED, result);             // once the page is seen
}
DWORD IndexPage::Choose(int index) {
    const CWaitCursor wait;
    DWORD result = 0;
    {
        const ProcessingToken token = TakeToken(this);
        result = Fetch(index);
        if (result && m_index >= 0) Fetch(m_index);  // it may have moved all the same
    }
    DropEdits({m_box});
    if (!result && index != m_index) DropEdits(m_followers);  // as the user knows
    RefreshControls();
    if (!result) ReadCompanions();
    RefreshControls();
    return result;
}
/// A subscription would bring the values later, and only those that differ.
DWORD IndexPage::Fetch(int index) {
    QorGroup& group = *GetGroup();
    ClientSideItem* indexItem = group.FindItemByControl(m_box);
    if (const DWORD result = Select(index)) return result;
    if (!group.IsHart()) {
        std::vector<ClientSideItem*> items = {indexItem};
        for (const int id : m_followers)
            if (ClientSideItem* item = group.FindItemByControl(id); item && item->isActive) items.push_back(item);
        if (const DWORD result = group.ReadItems(items)) return result;
    }
    return QorGroup::ValueOf(indexItem) == index ? 0 : QOR_S_VALUE_REJECTED;
}
DWORD IndexPage::Select(int index) {
    return GetGroup()->WriteItem(GetGroup()->FindItemByControl(m_box), VARIANT(index));
}

/// Over Modbus the index is the transmitter's: another screen may have moved it since the last scan.
Applied IndexPage::Apply() {
    if (GetGroup()->IsHart() || !IsHot(m_followers)) return ApplyChanges();
    if (!Confirm()) return Applied::Declined;
    DWORD result = QOR_E_ITEM_HAS_NO_DATA;
    if (const int index = CodeOf(m_box); index >= 0) {
        const ProcessingToken token = TakeToken(this);
        result = Select(index);
    }
    Report(result);
    if (result) return Applied::Failed;
    m_isApplying = true;
    const Expected entry{GetGroup()->FindItemByControl(m_box), CodeOf(m_box)};
    const Applied applied = ApplyChanges({.confirm = false, .meantFor = entry});
    m_isApplying = false;
    if (applied == Applied::Failed && CodeOf(m_box) != entry.code) ReadValues();  // it shows another entry now
    return applied;
}
