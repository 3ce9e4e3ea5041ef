/*
 * Runs the verification wizard and gives its pages their common behaviour. Arriving on a page
 * reads its group if wanted and then calls OnEnter; leaving it by Next, Back or GoTo stops the
 * refresh through Rest. Whether the last reading gave the page what it needs is kept in m_isRead,
 * by which EnsureRead chooses between a full reading and one of the gaps.
 */
#include "client/verification/wizard/wizard.h"
#include "client/device/connection/identity.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/group/hartcommand.h"
#include "client/shell/app/app.h"
#include "client/verification/texts.h"
#include "platform/com/recentanswers.h"
#include "platform/ui/ending.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/messagebox.h"
#include "shared/qortools/numbers.h"
#include "shared/qorwidgets/qorpropertysheet.h"
#include <algorithm>
#include <charconv>
#include <set>
#include <tuple>

void RunWizard(Verification& verification, const WizardPages& pages) {
    if (const DWORD result = verification.database.Open(App().GetLanguage())) {
        verification.database.ErrorOf(result, IDS_METER_VERIFICATION)->ReportError();
        return;
    }
    // Set before the sheet is shown, since pages hold references to this meter and look at it from
    // their first message on.
    verification.meter.deviceType = App().GetDeviceTypeCode();
    QorPropertySheet sheet(IDS_VERIFICATION_TITLE);
    sheet.SetWizardMode();
    for (const auto& page : pages) sheet.AddPage(*page);
    sheet.DoModal();
    ConfigPage::isVerificationDataHeld = false;
    // The pages outlive their windows, so these calls must not touch controls.
    for (const auto& page : pages) page->OnWizardClosed();
}

WizardPage::WizardPage(const DialogTemplate& t, Verification& verification, ScreenGroup<> group)
    : ConfigPage(t, IDS_VERIFICATION_CONTEXT, std::move(group)), m_verification(verification) {}

// In place of the base's: not every page reads, and the user hears of gaps when he goes on.
bool WizardPage::OnSetActive() {
    const CWaitCursor wait;
    GetSheet()->SetTitle(GetTitle());
    if (GetGroup() && (m_isSubscribed || m_isReadOnArrival)) {
        const AnswersSince begun;
        m_isRead = Read();
        // Subscribed only after the first reading, so that OnRead has seen a full set before the
        // refresh begins.
        if (m_isSubscribed) GetGroup()->SetActive(true);
    }
    OnEnter();
    return true;
}
/// However the reading went: the page knows what it can't do without.
bool WizardPage::Read() {
    const LineUse use(Need::Action);  // nor do other windows' scans get in between
    ReadValues();
    return OnRead();
}
/// Once more: a gap would pass as a changed calibration, or as another meter.
bool WizardPage::ReadGaps() {
    QorGroup& group = *GetGroup();
    const QorGroup::Items items = group.GetItems();
    // No gaps means nothing new, so OnRead needn't judge again: EnsureRead comes here only after
    // it has accepted the values.
    if (std::ranges::none_of(items, &ClientSideItem::IsReadFailed)) return true;
    const CWaitCursor wait;
    {
        const ProcessingToken token = TakeToken(this);
        // Several items can be filled by one HART command. If three failed items share it, the
        // first sends it and the other two are passed over. Items without a command are read one
        // by one.
        std::set<const HartCommand*> asked;
        for (const auto& item : items) {
            ClientSideItem* const gap = item.get();
            if (!gap->IsReadFailed() || (gap->command && !asked.insert(gap->command).second)) continue;
            std::ignore = gap->command ? gap->command->Read() : group.ReadItems({&gap, 1});  // the page finds out
        }
        ShowValues(group, true);
    }
    // Outside the block, so the processing token has been given up before the page's own code
    // runs.
    return OnRead();
}
bool WizardPage::EnsureRead() {
    m_isRead = m_isRead ? ReadGaps() : Read();
    if (!m_isRead) Say(LoadString(IDS_METER_NOT_READ));
    return m_isRead;
}
bool WizardPage::IsMissing(int control) const {
    const ClientSideItem* item = GetGroup()->FindItemByControl(control);
    // A control without an item is not missing: the group has no such value, and asking again
    // wouldn't bring it.
    return item && (item->IsReadFailed() || !item->HasGoodValue());
}
void WizardPage::Rest() {
    StopRefresh();
    if (GetGroup()) GetGroup()->SetActive(false);
}

bool WizardPage::OnWizardNext() {
    if (!OnLeaveForward()) return false;
    Rest();
    return true;
}
bool WizardPage::OnWizardBack() {
    Rest();
    // A user who views stored results came straight from the first page, so Back skips the
    // definition and the run: from place 3 to place 0. The false that follows keeps the sheet from
    // moving a further page back.
    if (!m_verification.isViewing || GetSheet()->GetActiveIndex() != ResultsPlace) return true;
    GoTo(MeterPlace);
    return false;
}
void WizardPage::GoTo(Place place) {
    Rest();
    GetSheet()->SetActivePage(place);
}
void WizardPage::AllowNext(bool allow) {
    CWnd* next = GetSheet()->GetDlgItem(ID_WIZNEXT);
    // Leaves when the button is already as wanted. Otherwise a repeated call during the refresh
    // would take the focus from the control the user is in.
    if (!IsActive() || !next || next->IsWindowEnabled() == allow) return;
    GetSheet()->SetWizardButtons(PSWIZB_BACK | (allow ? PSWIZB_NEXT : 0u));
    if (allow) next->SetFocus();
}
// The question in the base class is asked only if neither of the first two holds, as then the
// wizard can't go on anyway.
bool WizardPage::OnQueryCancel() { return IsAnotherTransmitter() || IsProgramEnding() || ConfigPage::OnQueryCancel(); }

int WizardPage::Say(const CString& text, DWORD type, DWORD caption) {
    return QorUtility::QorMessageBox(GetSafeHwnd(), text, LoadString(caption ? caption : IDS_METER_VERIFICATION), type);
}

CString Trimmed(CString text) {
    QorUtility::TrimRight(text);
    // For a text of blanks alone the search finds nothing and returns npos, and erasing that many
    // characters leaves an empty text.
    return text.erase(0, text.find_first_not_of(L' '));
}
float ParseUserNumber(const CString& text) {
    const CString trimmed = Trimmed(text);
    if (QorUtility::IsAmbiguousNumber(trimmed)) return kUnknown;
    const std::string digits = ToUtf8(QorUtility::GetWriteFormatString(trimmed));
    float value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    // The text must be used up: "12x" stops at the x, which isn't the terminating zero, and gives
    // kUnknown. Empty text and numbers beyond a float's range end there too, through the error
    // code.
    return error == std::errc() && !*end ? value : kUnknown;
}
// The fraction, the last member, isn't named and so becomes 0: milliseconds are dropped.
TIMESTAMP ToTimestamp(const SYSTEMTIME& t) { return {t.wYear, t.wMonth, t.wDay, t.wHour, t.wMinute, t.wSecond}; }
