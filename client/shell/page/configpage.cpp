// A page's life with its group: opening, activation, the write, the end.
#include "client/shell/page/configpage.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/group/hartcommand.h"
#include "client/device/group/selection.h"
#include "client/shell/app/documents.h"
#include "client/shell/app/texts.h"
#include "client/shell/screen/modelessmessage.h"
#include "client/shell/screen/telllater.h"
#include "client/shell/screen/texts.h"
#include "client/texts/clienttexts.h"
#include "platform/base/time.h"
#include "platform/com/recentanswers.h"
#include "platform/ui/app.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qorcontrol.h"
#include "shared/qorwidgets/qorpropertysheet.h"
#include <optional>
#include <stdexcept>

namespace {
const ClientText IDS_FIELDBUS_UNITS(
    10307,
    L"Any AI blocks already using mass flow units, volume flow units, density units or temperature units will go into "
    L"a configuration fault if their respective units are changed.\n\nPress OK to change anyway, or Cancel to skip "
    L"unit changes.");
const ClientText IDS_FIELDBUS_WARNING(10716, L"Warning: Fieldbus and Profibus Transmitters");
const ClientText IDS_READING_PAGE(19200, L"Reading from the Transmitter - Please Wait");
const ClientText IDS_TAB_LOSES_EDITS(
    L"The transmitter doesn't have your changes on the tab \"%s\" yet.  They are lost if this window opens now.\n\nDo "
    L"you want to drop them?");
const ClientText IDS_VERIFICATION(64022, L"Meter Verification");
const ClientText IDS_DISCARD_TEST_DATA(64159,
                                       L"Current test data will be discarded. Are you sure you want to continue?");

constexpr int kFastBaudRate = 9600;  // below it a page takes seconds

bool IsEdit(const CWnd& page, const MSG& m) {
    const UINT code = UINT(m.wParam >> 16);
    if (m.message != WM_COMMAND || m.reflected || code == EN_SETFOCUS || code == EN_KILLFOCUS) return false;
    return page.Item<QorControl>(int(m.wParam & 0xFFFF)) != nullptr;
}
QorGroup::Items ShownItems(const QorGroup& group) {
    return Select(group, [](ClientSideItem& i) {
        return i.isActive && i.IsOnServer() && !i.IsWriteOnly() && !i.controls.empty();
    });
}
QorGroup::Items UnreadItems(const QorGroup& group) {
    QorGroup::Items items = ShownItems(group);
    std::erase_if(items, [](const auto& item) { return item->GetValue().vt != VT_EMPTY; });
    return items;
}
/// They count as withheld until they come again. False: there are none.
bool OutdateValuesBefore(QorGroup& group, FILETIME time) {
    const QorGroup::Items old = Select(group, [&](ClientSideItem& i) {
        return i.IsEverRead() && i.HasGoodValue() && !i.controls.empty() && i.GetTimeStamp().Value() < time.Value();
    });
    for (const auto& item : old) item->Deliver({}, OPC_QUALITY_UNCERTAIN, time, true);
    return !old.empty();
}
/// A register that the page puts together, as from bits, keeps the rest of what the transmitter has now.
DWORD ReadBeneathEdits(ConfigPage& page, const std::map<int, ConfigPage::Ids>& own) {
    std::vector<ClientSideItem*> items;
    for (const auto& [id, sources] : own)
        if (const auto* control = page.Item<QorControl>(id); control && control->IsHot())
            if (ClientSideItem* item = page.GetGroup()->FindItemByControl(id)) items.push_back(item);
    if (items.empty()) return 0;
    const CWaitCursor wait;
    const ProcessingToken token = TakeToken(&page);
    return page.GetGroup()->ReadItems(items);
}
}  // namespace

ConfigPage::ConfigPage(const DialogTemplate& t, DWORD contextId, ScreenGroup<> group)
    : TemplateWithAdvice(t), CPropertyPage(whole), DeviceScreen(*this, contextId, std::move(group)) {}

bool ConfigPage::OnMessage(MSG& m) {
    const std::shared_ptr<ConfigPage> alive = weak_from_this().lock();
    struct Handler {
        int& count;
        ~Handler() { --count; }
    } const handler{++m_handlers};
    try {
        return Handle(m);
    } catch (const Gone&) {
        return true;
    }
}
bool ConfigPage::Handle(MSG& m) {
    const bool isEdit = IsEdit(*this, m);
    const bool handled = OnPageMessage(m) ||
                         On(m, this)
                             .Message(WM_SYNC_CONFIG_PAGES, &ConfigPage::OnOptionsChanged)
                             .Message(WM_INDEX_NEEDED, &ConfigPage::KeepsEdits)
                             .Message(WM_WRITE_COMPLETE, &ConfigPage::ReleaseCapture)
                             .Message(WM_DESTROY, &ConfigPage::OnDestroy) ||
                         (GetDlgItem(ApplyButton) && On(m, this).Clicked(ApplyButton, &ConfigPage::OnApplyButton)) ||
                         OnDeviceMessage(m) || CPropertyPage::OnMessage(m);
    if (isEdit && !m_updater.GetMissed().empty()) PostMessage(GetSafeHwnd(), WM_REFRESH_VIEW);
    if (isEdit || m.message == WM_REFRESH_VIEW) OnControlChanged();
    return handled;
}
void ConfigPage::EndIfGone() const {
    if (!GetSafeHwnd() && IsBusy()) throw Gone();
}
const QorTransmitter& ConfigPage::Connected() const {
    if (!m_transmitter) throw std::logic_error("a page without a transmitter");
    return *m_transmitter;
}

// ---- Opening and activation

bool ConfigPage::OnInitDialog() {
    const CWaitCursor wait;
    m_transmitter = Session().GetTransmitter();
    CPropertyPage::OnInitDialog();
    for (const CWnd* control : Items())
        if (!control->IsWindowEnabled()) m_onlyShown.insert(control->GetDlgCtrlID());
    SetDlgItemText(Advice, LoadString(IDS_NO_RESPONSE));
    m_updater.ClearOnOffPictures();
    if (QorGroup* group = GetGroup()) {
        const LineUse opening(Need::Opening);
        const DeviceAccess access;       // its many calls wait for the status bar's read once, not each
        group->SetInitialActive(false);  // or a scan would run beside the first read
        group->Start(GetSafeHwnd(), false);
        m_updater.ApplyUnsupportedControls(*group);
    }
    return true;
}
bool ConfigPage::OnSetActive() {
    const CWaitCursor wait;
    if (GetGroup()) Read();
    FollowTransmitter();
    return CPropertyPage::OnSetActive();
}
void ConfigPage::Read() {
    RefreshCodeCombos();
    const LineUse opening(Need::Opening);
    const AnswersSince answers;
    const FILETIME begun = CoFileTimeNow();
    DWORD result = ReadValues();
    if (result && OutdateValuesBefore(*GetGroup(), begun)) RefreshControls();
    if (m_isSubscribed)
        if (const DWORD activated = GetGroup()->SetActive(true)) result = activated;
    if (result) ReportLater(*this, QOR_E_TAB_INIT_READ_FAILED);  // once the page can be seen
}
bool ConfigPage::OnKillActive() {
    const std::shared_ptr<ConfigPage> alive = weak_from_this().lock();  // a refused value is told in a box
    if (!CPropertyPage::OnKillActive()) return false;
    if (IsInWizard() || !GetGroup()) return true;
    LineUse::UntilIdle(Session().mainFrame, Need::Opening);  // the next page is about to read
    StopRefresh();
    GetGroup()->SetActive(false);
    return true;
}

// ---- Values

ConfigPage::ScanPause::ScanPause(ConfigPage& page, bool isNeeded)
    : m_page(page), m_isOuter(isNeeded && !page.m_areScansPaused && page.GetGroup()->IsMeantToBeActive()) {
    if (!m_isOuter) return;
    // A poll under way ends with its step. The lock alone would wait for the next one, too.
    QorGroup& group = *page.GetGroup();
    group.SetShown(false);
    group.SetActive(false);
    m_work = std::make_shared<const AnswersSince>();
    TakeToken(&page).Release();
    group.SetShown(true);
    page.m_areScansPaused = true;
}
void ConfigPage::ResumeScans() {
    if (std::exchange(m_areScansPaused, false) && GetSafeHwnd()) GetGroup()->RestoreActiveState();
    m_goesFirst.reset();  // last: that call would wait for the status bar's read
}
CString ConfigPage::GetReadingText() const { return LoadString(IDS_READING_PAGE); }
DWORD ConfigPage::ReadValues() {
    EndIfGone();
    const CWaitCursor wait;
    std::optional<CWinModelessMessage> message;
    if (Session().baudRate < kFastBaudRate) message.emplace(GetReadingText(), this);
    QorGroup& group = *GetGroup();
    ScanPause pause(*this);
    DWORD result = 0;
    {
        const ProcessingToken token = TakeToken(this);
        const DeviceAccess access;
        ActivateLackingItems(true);
        m_lacking.clear();
        result = group.ReadActiveItems();
        for (const auto& item : group.GetItems())
            if (!result && item->isActive && item->IsReadFailed()) m_lacking.push_back(item);
        ActivateLackingItems(false);
    }
    if (result)
        PostRefreshRequest();  // the transmitter may come back
    else
        result = RefreshNow();
    ShowValues(group, false);
    if (!result) ReadCompanions();
    pause.End();
    OnNews();
    return result;
}
/// The units and limits of a variable join the group when it is shown; a subscription would bring them seconds later.
void ConfigPage::ReadCompanions() {
    const QorGroup::Items items = UnreadItems(*GetGroup());
    if (items.empty()) return;
    std::vector<ClientSideItem*> unread;
    for (const auto& item : items) unread.push_back(item.get());
    const ProcessingToken token = TakeToken(this);
    if (GetGroup()->ReadItems(unread))
        for (ClientSideItem* item : unread) item->SetChanged(true);  // empty rather than the former variable's
    ShowValues(*GetGroup(), true);
}
/// In a subscription one of them would spoil the block of registers around it.
void ConfigPage::ActivateLackingItems(bool active) {
    std::vector<ClientSideItem*> items;
    for (const auto& item : m_lacking) items.push_back(item.get());
    if (!items.empty()) GetGroup()->SetItemsActive(items, active);
}
void ConfigPage::OnNews() {
    ShowItems({Advice}, m_updater.HasAdvice());
    OnValuesShown();
    DropOutdatedEdits();
    FollowTransmitter();
}
void ConfigPage::RefreshControls() {
    if (GetGroup()) ShowValues(*GetGroup(), false);
    OnNews();
}
void ConfigPage::OnOptionsChanged() {
    RefreshCodeCombos();
    RefreshControls();
}

// ---- The user's changes

bool ConfigPage::Confirm() {
    EndIfGone();
    return AskBeforeWrite();
}
void ConfigPage::ConfirmFieldbusUnitChange(const Ids& combos) {
    if (!Connected().Is("Kavikf Kavikp") || !IsHot(combos)) return;
    if (QorUtility::QorMessageBox(GetSafeHwnd(), IDS_FIELDBUS_UNITS, LoadString(IDS_FIELDBUS_WARNING),
                                  MB_OKCANCEL | MB_ICONSTOP) != IDOK)
        DropEdits(combos);
}
bool ConfigPage::IsAwaitingValues() const {
    return GetGroup() && std::ranges::any_of(ShownItems(*GetGroup()), &ClientSideItem::IsAwaited);
}
/// Nothing is worked out from values that the last write may have outdated, or that a silence has taken away. Over HART
/// a write reads anew what it needs.
Applied ConfigPage::ApplyEdits() {
    if (IsHot()) EndSuspension();
    if (IsHot() && (IsAwaitingValues() || (HasLostValues() && !GetGroup()->IsHart())))
        if (const DWORD result = ReadValues()) return Report(result), Applied::Failed;
    return Apply();
}
void ConfigPage::Await(const QorGroup::Items& items) {
    for (const auto& item : items) m_updater.Await(*item);
}
Applied ConfigPage::ApplyChanges(ApplyOptions options) {
    EndIfGone();
    if (!m_helper.IsAnyControlHot(options.except)) return Applied::Nothing;
    const bool asks = std::exchange(options.confirm, false);
    if (asks && !Confirm()) return Applied::Declined;
    if (!UpdateData(true)) return Applied::Failed;
    QorGroup& group = *GetGroup();
    const bool isScanned = m_areScansPaused || group.IsMeantToBeActive();
    const bool changesOthers = !m_areSettingsUnrelated && IsChoiceHot();  // a unit or a variable: what they mean
    if (options.after == After::ReadBack)
        options.after = isScanned && !(changesOthers && group.IsHart()) ? After::AwaitNextScan : After::RereadGroup;
    const bool isAwaitingScan = options.after == After::AwaitNextScan;
    ScanPause pause(*this, group.IsHart() || asks || isAwaitingScan);
    if (const DWORD result = ReadBeneathEdits(*this, m_own)) return ResumeScans(), Report(result), Applied::Failed;
    OnControlChanged();  // puts those together anew
    if (!m_helper.IsAnyControlHot(options.except)) return Applied::Nothing;
    if (isAwaitingScan && changesOthers) Await(ShownItems(group));
    const DWORD result = Write(options);
    if (!GetSafeHwnd()) ReportWrite(result);
    EndIfGone();
    // Not left to the scan: labels that a page copies from a unit would show the former variable's, and not in grey.
    if (!result && options.after != After::Nothing) ReadCompanions();
    if (result == QOR_E_UNIT_CHANGED) ReadValues();  // the other numbers are still in the former one
    if (isAwaitingScan) Await(UnreadItems(group));
    pause.End();
    if (result) ResumeScans();
    SetCapture();  // clicks that were made meanwhile are lost
    PostMessage(GetSafeHwnd(), WM_WRITE_COMPLETE, !result);
    OnNews();
    ReportWrite(result);  // last: the values behind the box are live
    EndIfGone();
    return result ? Applied::Failed : Applied::Written;
}
void ConfigPage::RunCommand(int id) { PostMessage(Session().mainFrame, WM_COMMAND, WPARAM(id)); }

// ---- The end

void ConfigPage::OnOK() {
    if (IsHot()) {
        const Applied applied = ApplyEdits();
        if (applied == Applied::Declined || applied == Applied::Failed) return;
    }
    OnCancel();
}
void ConfigPage::OnCancel() {
    EndIfGone();
    if (IsInWizard() || !GetParentFrame()) return CPropertyPage::OnCancel();
    const HWND frame = GetParentFrame()->GetSafeHwnd();
    if (MayDropEdits()) PostMessage(frame, CChildFrame::WM_CLOSE_FRAME);
}
bool ConfigPage::MayDropEdits() {
    const auto* sheet = dynamic_cast<const QorPropertySheet*>(GetSheet());
    if (!sheet || !sheet->IsHot()) return true;
    return QorUtility::QorMessageBox(GetSafeHwnd(), IDS_UNSAVED_PAGES, {}, MB_YESNO) == IDYES;
}
bool ConfigPage::KeepsEdits() {
    const CString question = FillText(LoadString(IDS_TAB_LOSES_EDITS), {GetTitle()});
    if (IsHot() && QorUtility::QorMessageBox(GetSafeHwnd(), question, {}, MB_YESNO | MB_ICONEXCLAMATION) != IDYES)
        return true;
    RestoreEditedFields();
    return false;
}
bool ConfigPage::OnQueryCancel() {
    if (isVerificationDataHeld && QorUtility::QorMessageBox(GetSafeHwnd(), IDS_DISCARD_TEST_DATA,
                                                            LoadString(IDS_VERIFICATION), MB_YESNO) != IDYES)
        return false;
    isVerificationDataHeld = false;
    return true;
}
void ConfigPage::OnDestroy() {
    StopRefresh();
    BeginClosing();
    if (GetGroup() && GetGroup()->IsMeantToBeActive()) GetGroup()->SetActive(false);
    Cleanup();
}
