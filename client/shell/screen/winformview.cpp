/*
 * Runs one device group in a window of its own, from the first request to closing. OnInitialUpdate
 * may begin a wait and then starts the group; OnNews ends the wait and shows or hides the advice.
 * When the transmitter's options change, the lists are refilled and every item is shown again.
 * m_isWaiting pairs each begun wait with one end, and m_writeFailed carries the outcome of Apply
 * to the next data exchange.
 */
#include "client/shell/screen/winformview.h"
#include "client/device/connection/session.h"
#include "client/device/connection/transmitter.h"
#include "client/shell/screen/telllater.h"
#include "client/shell/screen/texts.h"
#include "client/shell/screen/windowtitle.h"
#include "platform/ui/app.h"
#include "platform/ui/document.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qorcombo.h"

constexpr UINT kFirstDataMs = 15000;

// The form view is built from `whole`, so TemplateWithAdvice has to stand before it among the
// bases.
WinFormView::WinFormView(const DialogTemplate& t, DWORD contextId, DWORD titleId, bool wait, ScreenGroup<> group)
    : TemplateWithAdvice(t),
      CCorvaneFormView(whole),
      DeviceScreen(*this, contextId, std::move(group)),
      m_title(LoadWindowTitle(titleId)),
      m_waitForFirstData(wait) {}

bool WinFormView::OnMessage(MSG& m) {
    return On(m, this)
               .Message(WM_DESTROY, &WinFormView::OnDestroy)
               .Message(WM_SYNC_CONFIG_PAGES, &WinFormView::OnOptions)
               .Timer(FirstDataTimer, &WinFormView::OnFirstDataTimer) ||
           OnDeviceMessage(m) || CCorvaneFormView::OnMessage(m);
}

void WinFormView::OnInitialUpdate() {
    CCorvaneFormView::OnInitialUpdate();
    SetDlgItemText(Advice, LoadString(IDS_NO_RESPONSE));
    if (GetDocument()) GetDocument()->SetTitle(m_title);
    if (const auto t = Session().GetTransmitter()) m_options = {t->GetOptions(), t->GetTotalizerLabels()};
    // Begun before Start, so that an answer which comes at once finds a wait to end; otherwise the
    // wait would last until the timer.
    if (m_waitForFirstData) BeginFirstDataWait();
    if (QorGroup* group = GetGroup()) {
        if (const DWORD result = group->Start(GetSafeHwnd(), true)) {
            EndFirstDataWait();
            Report(result);
            PostMessage(GetSafeHwnd(), WM_CLOSE);  // the screen removes itself
            return;
        }
        m_updater.ApplyUnsupportedControls(*group);
        ShowFirstValues();
    }
    m_updater.ClearOnOffPictures();
}

// ---- Data

void WinFormView::OnNews() {
    EndFirstDataWait();
    // Acts on a change alone, so the window isn't resized with each piece of news.
    if (const bool hasAdvice = m_updater.HasAdvice(); std::exchange(m_hasAdvice, hasAdvice) != hasAdvice) {
        ShowItems({Advice}, hasAdvice);
        ResizeParentToFit();
    }
    OnValuesShown();
}

void WinFormView::OnOptions() {
    const auto t = Session().GetTransmitter();
    if (!t || !GetGroup()) return;
    std::pair present(t->GetOptions(), t->GetTotalizerLabels());
    if (m_options == present) return;
    m_options = std::move(present);
    FollowOptions();
}
// Needs a group, which OnOptions has checked. Whether a combo was hot is read before the refill,
// which may change that.
void WinFormView::FollowOptions() {
    for (CWnd* control : Items())
        if (auto* combo = dynamic_cast<QorCodeCombo*>(control); combo && combo->HasConfigurableNames()) {
            const bool wasHot = combo->IsHot();
            if (!combo->Refill(Session().GetClientDatabase()) && wasHot) TellLater(*this, IDS_SELECTION_GONE);
        }
    ShowValues(*GetGroup(), false);
    OnNews();
}

void WinFormView::BeginFirstDataWait() {
    m_isWaiting = true;
    SetCapture();
    AfxGetApp()->DoWaitCursor(1);
    SetTimer(FirstDataTimer, kFirstDataMs);
}
void WinFormView::EndFirstDataWait() {
    // News, the timer, a failed start and destruction all come here. The flag lets the first one
    // through; a second -1 would upset the application's count of wait cursors.
    if (!std::exchange(m_isWaiting, false)) return;
    KillTimer(FirstDataTimer);
    ReleaseCapture();
    AfxGetApp()->DoWaitCursor(-1);
}

// ---- The user's changes

void WinFormView::DoDataExchange(CDataExchange& dx) {
    if (m_writeFailed && !dx.m_bSaveAndValidate) SendMessageToDescendants(WM_CONTROL_ERASE);
}
bool WinFormView::Apply(bool confirm) {
    const HWND window = GetSafeHwnd();
    const Applied outcome = ApplyChanges({.confirm = confirm});
    // The window may be gone once ApplyChanges returns, so its handle is tested before a member is
    // touched. A declined change leaves the earlier outcome standing.
    if (IsWindow(window) && outcome != Applied::Declined) m_writeFailed = outcome == Applied::Failed;
    return outcome == Applied::Nothing || outcome == Applied::Written;
}
bool WinFormView::IsApplied() const {
    if (!IsHot()) return true;
    QorUtility::QorMessageBox(GetSafeHwnd(), IDS_APPLY_FIRST, {}, MB_ICONEXCLAMATION);
    return false;
}
void WinFormView::RestoreEditedControls() {
    const CWaitCursor wait;
    m_helper.RestoreEditedControls();
}

void WinFormView::OnDestroy() {
    EndFirstDataWait();
    BeginClosing();
}
