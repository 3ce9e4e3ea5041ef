/*
 * Keeps a window in step with a group of transmitter items. Requests for a refresh are posted to
 * the HART helper's thread, and the answers return through OnDeviceMessage, which shows the
 * values, gives back the processing token and starts the next round after a pause. RefreshNow and
 * Write take the token themselves and finish their work before they return. The flags for showing,
 * requested and closing decide whether the cycle goes on. Units are compared before a write and
 * after each arrival, so that a number typed in an outdated unit is dropped.
 */
#include "client/shell/screen/devicescreen.h"
#include "client/device/access/busy.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/alarms/faults.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/session.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/delivery/logfeed.h"
#include "client/device/group/groupinuse.h"
#include "client/device/group/hartcommand.h"
#include "client/shell/screen/modelessmessage.h"
#include "client/shell/screen/numberadvice.h"
#include "client/shell/screen/reasons.h"
#include "client/shell/screen/scansrest.h"
#include "client/shell/screen/telllater.h"
#include "client/shell/screen/texts.h"
#include "platform/base/time.h"
#include "platform/com/recentanswers.h"
#include "platform/ui/app.h"
#include "platform/ui/sheet.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/itemnames.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qorcontrol.h"
#include <algorithm>
#include <optional>
#include <set>

static const ClientText IDS_CHANGED_DURING_WRITE(
    L"A unit or the selected entry has changed in the transmitter while your change was written.  Please check the "
    L"value, and the other entry.");
static const ClientText IDS_HOLDS_OTHER_VALUE(
    L"The transmitter holds another value now than the one that you have entered.  Please check it.");

static const ClientText IDS_MAY_HAVE_ARRIVED(L"The transmitter may have taken your changes all the same.");
static const ClientText IDS_APPLY_AGAIN(L"You can press Apply again.");

constexpr UINT kAgeTimer = 291, kReadTimer = 292, kSilenceTimer = 293, kLookMs = 500;

static bool IsOld(const ClientSideItem& item) {
    // FILETIME counts steps of 100 ns, so 10'000'000 make one second. A value stamped 12:00:00 is
    // old once the clock has passed 12:00:15.
    constexpr std::uint64_t kOldest = 15 * 10'000'000ull;
    return !item.controls.empty() && item.HasGoodValue() &&
           item.GetTimeStamp().Value() + kOldest < CoFileTimeNow().Value();
}
static bool IsRefreshed(const ClientSideItem& item) {
    // An item that was never read doesn't count here, so a first value still under way is neither
    // too old nor lost on this ground.
    return item.command && item.IsEverRead() && !item.command->IsPolled();
}
static bool IsSubscribed(const ClientSideItem& item) {
    return item.isActive && item.IsOnServer() && !item.IsWriteOnly();
}
/// A log's values are its own: no window touches them.
static bool IsScanned(const QorGroup& group) { return group.IsMeantToBeActive() && !LogFeed::IsOf(group.GetNumber()); }

/// For a user who waits: the status bar doesn't get the line between the steps.
static DWORD ReadAtOnce(QorGroup& group) {
    const DeviceAccess access;
    return group.ReadSpecialData();
}

/// A wizard has gone on with what was typed there. Should the user come back, he is told then.
static bool IsLeft(const CWnd& screen) {
    const auto* page = dynamic_cast<const CPropertyPage*>(&screen);
    const CPropertySheet* sheet = page ? page->GetSheet() : nullptr;
    // Only a wizard's page that isn't the active one counts as left; a view, or a page of an
    // ordinary sheet, doesn't.
    return sheet && sheet->IsWizard() && sheet->GetActivePage() != page;
}

ProcessingToken TakeToken(CWnd* owner) {
    constexpr DWORD kUnnoticedMs = 100;
    if (ProcessingToken token = Session().requests.LockProcessing(kUnnoticedMs)) return token;
    // The message stands until the second call has returned, and goes as this function ends.
    const CWinModelessMessage message(LoadString(IDS_PROCESSING_SERVER_DATA), owner);
    return Session().requests.LockProcessing();
}

// The members are set up in the order of their declaration: m_helper comes before m_group and so
// reads the pointer before `group` is moved from.
DeviceScreen::DeviceScreen(CWnd& window, DWORD contextId, ScreenGroup<> group)
    : m_updater(window),
      m_helper(group.get(), window),
      m_units(window),
      m_contextId(contextId),
      m_group(std::move(group)),
      m_screen(window) {}

void DeviceScreen::Report(DWORD result) const {
    if (result) CreateQorError(result, ReasonOfFailure(result, m_contextId))->ReportError();
}

void DeviceScreen::ReportWrite(DWORD result) const {
    if (!IsUnheard(result)) return Report(result);
    constexpr int kApply = 1874;
    CString text = CreateQorError(result, ReasonOfFailure(result, m_contextId))->GetErrorString(true);
    text += L"\n\n" + LoadString(IDS_MAY_HAVE_ARRIVED);
    // The hint is added only on a screen that shows such a button at the moment.
    if (const CWnd* apply = m_screen.GetDlgItem(kApply); apply && apply->IsShown())
        text += L"  " + LoadString(IDS_APPLY_AGAIN);
    QorUtility::QorMessageBox({}, text);
}

bool DeviceScreen::OnDeviceMessage(MSG& m) {
    switch (m.message) {
        case WM_DATA_ARRIVED: {
            // The token is taken out of the message before the test for closing, so a window that
            // is about to go gives it back too.
            ProcessingToken token = m.Take<ProcessingToken>();
            if (m_isClosing) return true;
            ShowChanged(m.lParam);
            token.Release();
            // Other arrivals leave the cycle alone; only the answer that ends a round starts the
            // pause, whose length follows from the baud rate.
            if (m.wParam == kAfterRefresh) OnRefreshEnded(QorUtility::GetHartDelay(Session().baudRate));
            DropOutdatedEdits();
            OnNews();
            return true;
        }
        case WM_REFRESH_VIEW:
            ShowChanged(m.lParam);
            return true;
        case WM_QUERY_PROCEED:
            m.result = m_isClosing ? -1 : kProceed;
            return true;
        case WM_TIMER:
            if (m.wParam == RefreshTimer) PostRefreshRequest();
            if (m.wParam == kAgeTimer) ShowAges(*GetGroup());
            if (m.wParam == kSilenceTimer)
                for (QorGroup* group : GetShownGroups()) DropIfSilent(*group);
            if (m.wParam == IdentityTimer) Session().hartHelper.PostThreadMessage(TM_CHECK_IDENTITY);
            if (m.wParam == kReadTimer) ReadAll();
            // For a timer with another id the answer is false, which leaves it to the window's own
            // handling.
            return m.wParam == RefreshTimer || m.wParam == IdentityTimer || m.wParam == kAgeTimer ||
                   m.wParam == kReadTimer || m.wParam == kSilenceTimer;
    }
    if (m.message == WM_REFRESH_INTERRUPTED) {
        constexpr DWORD kOthersMs = 1000;
        m.Take<ProcessingToken>().Release();
        // With wParam set the next round is asked for at once; otherwise the others get a second
        // first.
        OnRefreshEnded(m.wParam ? 0 : kOthersMs);
    } else if (m.message == WM_TELL) {
        QorUtility::QorMessageBox(m_screen.GetSafeHwnd(), DWORD(m.wParam), {}, MB_ICONEXCLAMATION);
    } else if (m.message == WM_REPORT) {
        Report(DWORD(m.wParam));
    } else if (const CWnd* advice = m_screen.GetDlgItem(TemplateWithAdvice::NumberAdvice);
               m.message == WM_HELP && advice && advice->IsShown()) {
        // F1 opens this topic only while the advice about numbers is on the screen. Otherwise
        // WM_HELP goes on to the last branch and counts as not handled.
        AfxGetApp()->WinHelp(kNumbersTopic);
        m.result = 1;
    } else if (m.message == WM_SCANS_REST) {
        if (const QorGroup* group = GetGroup(); group && IsScanned(*group))
            for (const auto& item : group->GetItems())
                if (IsSubscribed(*item)) m_updater.Await(*item);
    } else {
        return false;
    }
    return true;
}

/// Whoever reads may wait for the transmitter still, so each screen looks for itself.
void DeviceScreen::DropIfSilent(QorGroup& group) {
    const FILETIME now = CoFileTimeNow();  // what comes meanwhile is younger
    if (!CurrentGuard()->IsSilent()) return;
    const bool isScanned = IsScanned(group), isTold = m_updater.HasCommunicationFailure();
    bool isNews = false;
    for (const auto& item : group.GetItems()) {
        // An item that is lost already is passed over, unless its value is required and the screen
        // doesn't tell of a communication failure yet.
        const bool isKnown = item->IsLost() && (isTold || !item->isValueRequired);
        if (isKnown || !(IsRefreshed(*item) || (isScanned && IsSubscribed(*item)))) continue;
        item->Deliver({}, OPC_QUALITY_COMM_FAILURE, now, true);
        // Deliver needn't make the item lost, so news is what the item says afterwards.
        isNews |= item->IsLost();
    }
    ShowValues(group, true);  // the banner may have another reason by now
    if (isNews) OnNews();
}
void DeviceScreen::ShowAges(QorGroup& group) {
    const QorGroup::Items items = group.GetItems();
    for (const auto& item : items)
        if (IsRefreshed(*item) && IsOld(*item)) m_updater.Await(*item);
    if (!group.IsHart() || !group.IsMeantToBeActive()) return;  // a Modbus gateway may need as long for each scan
    std::vector<ClientSideItem*> old;
    for (const auto& item : items)
        if (IsSubscribed(*item) && IsOld(*item)) old.push_back(item.get());
    // IsOld is asked once more below, after the renewal, so an item that has got a new stamp isn't
    // shown as old.
    if (!old.empty()) group.RenewTimeStamps(old);
    for (const auto& item : items)
        if (IsSubscribed(*item)) m_updater.ShowAge(*item, IsOld(*item));
}

void DeviceScreen::ShowChanged(LPARAM number) {
    // Number 0 stands for the screen's own group. A number that FindGroup no longer knows is
    // passed over.
    if (QorGroup* group = number ? FindGroup(int(number)) : GetGroup()) ShowValues(*group, true);
}

void DeviceScreen::ShowValues(QorGroup& group, bool changedOnly) {
    ShareFaults(group);
    m_updater.Update(group, changedOnly);
    // RenewSlots can hold up this thread, so the window is painted first if an item awaits its
    // slot.
    if (std::ranges::any_of(group.GetItems(), [](auto& item) { return item->AwaitsSlot(); })) m_screen.UpdateWindow();
    if (group.RenewSlots()) m_updater.ShowSources(group);
}

// ---- The refresh

void DeviceScreen::ShowFirstValues() {
    const QorGroup& group = *GetGroup();
    // The message names no group, so the screen's own is shown and OnNews runs as after a real
    // arrival.
    if (!group.NeedsRefresh() && !group.IsMeantToBeActive())  // nothing else would ever arrive
        PostMessage(m_screen.GetSafeHwnd(), WM_DATA_ARRIVED);
    m_screen.SetTimer(kAgeTimer, kLookMs);
    PostRefreshRequest();
}
void DeviceScreen::BeginShowing() {
    // Repeated calls do nothing until StopRefresh has cleared the flag.
    if (std::exchange(m_isShowing, true)) return;
    GetGroup()->SetShown(true);
    m_screen.SetTimer(kSilenceTimer, kLookMs);
}
void DeviceScreen::PostRefreshRequest() {
    // Ends a pause that is still running, so that its timer can't ask a second time.
    m_screen.KillTimer(RefreshTimer);
    QorGroup* group = GetGroup();
    if (!group || m_isClosing) return;
    BeginShowing();
    if (!group->NeedsRefresh()) return;
    // The first call finds false, sets m_isRequested and posts. A second one before the answer
    // finds true, so it only sets m_isRequestedAgain and returns. OnRefreshEnded then skips the
    // pause and calls here again, which clears m_isRequestedAgain and posts once more.
    m_isRequestedAgain = std::exchange(m_isRequested, true);
    if (m_isRequestedAgain) return;
    Session().hartHelper.PostThreadMessage(TM_REFRESH_GROUP, WPARAM(group->GetNumber()),
                                           LPARAM(m_screen.GetSafeHwnd().id), std::make_unique<LineUse>(Need::Screen));
}
DWORD DeviceScreen::RefreshNow() {
    BeginShowing();
    QorGroup& group = *GetGroup();
    // With nothing to read the answer is 0 as well, but no values are shown and OnNews isn't
    // called.
    if (!group.NeedsRefresh()) return 0;
    ProcessingToken token = TakeToken(&m_screen);
    if (!token) return QOR_E_ALREADY_BUSY;
    const DWORD result = ReadAtOnce(group);
    ShowValues(group, true);
    token.Release();
    // From here the cycle goes on as after a posted round; a pause that was already running starts
    // over.
    m_screen.SetTimer(RefreshTimer, QorUtility::GetHartDelay(Session().baudRate));
    DropOutdatedEdits();
    OnNews();
    return result;
}
void DeviceScreen::StopRefresh() {
    // m_isRequested stays as it is: a round under way clears it when it ends, and until then a new
    // request only counts as a repeated one. The timer for ages runs on.
    m_isShowing = false;
    for (const UINT timer : {UINT(RefreshTimer), kReadTimer, kSilenceTimer}) m_screen.KillTimer(timer);
    if (QorGroup* group = GetGroup()) group->SetShown(false);
}
void DeviceScreen::OnRefreshEnded(DWORD pauseMs) {
    m_isRequested = false;
    if (!m_isShowing || m_isClosing) return;
    if (!pauseMs || m_isRequestedAgain)
        PostRefreshRequest();
    else
        m_screen.SetTimer(RefreshTimer, pauseMs);
}

// ---- The user's changes

bool DeviceScreen::AskBeforeWrite() {
    // The question runs a message loop in which this window may be destroyed. The handle and the
    // guard are therefore held in locals, and m_screen is touched again only after IsWindow.
    const HWND window = m_screen.GetSafeHwnd();
    const auto guard = CurrentGuard();
    guard->NoteQuestion(true);
    // The loop of the question delivers this timer to OnDeviceMessage, which has the identity
    // checked again and again while the user thinks.
    m_screen.SetTimer(IdentityTimer, TransmitterGuard::kAheadMs);
    const bool confirmed = QorUtility::ConfirmWrite(window);
    guard->NoteQuestion(false);
    if (IsWindow(window)) m_screen.KillTimer(IdentityTimer);
    return confirmed;
}
Applied DeviceScreen::ApplyChanges(ApplyOptions options) {
    if (!m_helper.IsAnyControlHot(options.except)) return Applied::Nothing;
    if (options.confirm && !AskBeforeWrite()) return Applied::Declined;
    // A control that fails its check ends the Apply here, before the token is taken and before
    // anything is sent.
    if (!m_screen.UpdateData(true)) return Applied::Failed;
    std::optional<AnswersSince> begun(std::in_place);
    const DWORD result = Write(options);
    begun.reset();
    // Write has given the token back by now, so a message box may open.
    ReportWrite(result);
    return result ? Applied::Failed : Applied::Written;
}
DWORD DeviceScreen::Write(const ApplyOptions& options) {
    const CWaitCursor wait;
    QorGroup& group = *GetGroup();
    const ProcessingToken token = TakeToken(&m_screen);
    EndSuspension();
    DWORD result = CheckUnits(options.meantFor);
    // Collected after CheckUnits, since that may have dropped edits along with their units.
    Expectations expected = m_units.GetExpected(group, options.except);
    expected.push_back(options.meantFor);
    const bool readBack = options.after != After::Nothing;
    // If the check failed, nothing was sent, and the values beneath the edits needn't be doubted
    // further down.
    const bool isTried = !result;
    if (isTried) result = m_helper.WriteChanges(token, options.pauseMs, readBack, options.except, expected);
    // A change can still slip in between the check and the end of the write. The token is held
    // here, so the notice has to wait and no box opens now.
    if (!result && !QorGroup::AreMet(expected))
        TellLater(m_screen, IDS_CHANGED_DURING_WRITE);
    else if (!result && m_helper.HoldsOtherNumber())
        TellLater(m_screen, IDS_HOLDS_OTHER_VALUE);
    if (result == QOR_E_UNIT_CHANGED) m_units.DropOutdated(group);
    if (!result && options.after == After::RereadGroup)
        group.ReadAfterWrite();  // the write stands, whatever becomes of this
    // After a success all values are shown anew, after a failure only the changed ones.
    ShowValues(group, result != 0);
    if (!result) m_units.Look(group);
    if (isTried && m_helper.MayHoldUnconfirmed()) DoubtValuesBeneathEdits();
    return result;
}
/// Somebody else may have changed one since the last scan.
DWORD DeviceScreen::CheckUnits(const Expected& meantFor) {
    QorGroup& group = *GetGroup();
    Expectations expected = m_units.GetExpected(group);
    expected.push_back(meantFor);
    const DWORD result = group.Check(expected);
    // Any other failure goes back before something is dropped, so the user keeps what was typed.
    if (result && result != QOR_E_UNIT_CHANGED) return result;
    // DropOutdated stands first so that it runs in any case, even if meantFor isn't met. When
    // Check reports a changed unit but no edit depended on it and meantFor is met, the answer is 0
    // and the write goes on.
    return m_units.DropOutdated(group) || !QorGroup::AreMet({meantFor}) ? QOR_E_UNIT_CHANGED : 0;
}
void DeviceScreen::DropOutdatedEdits() {
    const QorGroup* group = GetGroup();
    // IsLeft is asked before DropOutdated, so a wizard's page keeps its edits until the user
    // returns to it.
    if (!group || IsLeft(m_screen) || !m_units.DropOutdated(*group)) return;
    ShowValues(*GetGroup(), false);  // a hot control has missed the news
    ReportLater(m_screen, QOR_E_UNIT_CHANGED);
}
void DeviceScreen::DoubtValuesBeneathEdits() {
    std::set<int> edited;
    for (CWnd* window : m_screen.Items())
        if (auto* control = dynamic_cast<QorControl*>(window); control && control->IsHot()) {
            control->DoubtCoolValue();
            edited.insert(window->GetDlgCtrlID());
        }
    // Without a hot control the set is empty, which ReadAnew takes to mean all controls.
    ReadAnew(edited);
}
void DeviceScreen::ReadAnew(const std::set<int>& controls) {
    if (m_isClosing) return;
    for (const auto& item : GetGroup()->GetItems()) {
        const auto isMeant = [&](int id) { return controls.empty() || controls.contains(id); };
        if (item->isValueRequired && item->IsEverRead() && std::ranges::any_of(item->controls, isMeant))
            m_updater.Await(*item);
    }
    // Several calls before the timer fires share its id and lead to one reading.
    m_screen.SetTimer(kReadTimer, 0);  // once the action has ended, however many tries that takes
}
void DeviceScreen::ReadAll() {
    // A window's timer repeats until it is killed, and one reading is meant.
    m_screen.KillTimer(kReadTimer);
    // Has to come before the request, because PostRefreshRequest posts nothing for a group that
    // needs no refresh.
    GetGroup()->RequestReadAllItems();
    PostRefreshRequest();
}

void DeviceScreen::BeginClosing() {
    // From now on a WM_DATA_ARRIVED only gives its token back, and PostRefreshRequest and
    // OnRefreshEnded start no further round.
    m_isClosing = true;
    for (const UINT timer : {UINT(RefreshTimer), kAgeTimer, kSilenceTimer}) m_screen.KillTimer(timer);
}
