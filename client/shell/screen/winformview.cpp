#include "client/shell/screen/winformview.h"
#include "client/device/connection/session.h"
#include "client/shell/screen/closing.h"
#include "client/shell/screen/windowtitle.h"
#include "client/shell/screen/writing.h"
#include "client/shell/screen/texts.h"
#include "platform/ui/app.h"
#include "platform/ui/document.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qortools/itemnames.h"
#include "shared/qorwidgets/qorcontrol.h"

constexpr UINT kFirstDataMs = 15000;

WinFormView::WinFormView(const DialogTemplate& t, DWORD contextId, GROUP_POINTER_WRAPPER* wrapper, DWORD titleId,
                         bool wait)
    : TemplateWithAdvice(t),
      CCorvaneFormView(whole),
      m_updater(*this),
      m_helper(wrapper, *this),
      m_contextId(contextId),
      m_title(LoadWindowTitle(titleId)),
      m_waitForFirstData(wait) {}
WinFormView::WinFormView(const DialogTemplate& t, DWORD contextId, QorGroup* group, DWORD titleId, bool wait)
    : TemplateWithAdvice(t),
      CCorvaneFormView(whole),
      m_updater(*this),
      m_helper(group, *this),
      m_contextId(contextId),
      m_title(LoadWindowTitle(titleId)),
      m_waitForFirstData(wait) {}

bool WinFormView::OnMessage(MSG& m) {
    return On(m, this)
               .Message(WM_DATA_ARRIVED, &WinFormView::OnDataArrived)
               .Message(WM_DATA_STEP, &WinFormView::OnDataStep)
               .Message(WM_REFRESH_VIEW, &WinFormView::OnRefreshControls)
               .Message(WM_QUERY_PROCEED, &WinFormView::OnQueryProceed)
               .Message(WM_DESTROY, &WinFormView::OnDestroy)
               .Timer(FirstDataTimer, &WinFormView::OnFirstDataTimer)
               .Timer(RefreshTimer, &WinFormView::OnRefreshTimer) ||
           CCorvaneFormView::OnMessage(m);
}

void WinFormView::OnInitialUpdate() {
    CCorvaneFormView::OnInitialUpdate();
    SetDlgItemText(Advice, LoadString(IDS_NO_RESPONSE));
    if (GetDocument()) GetDocument()->SetTitle(m_title);
    if (m_waitForFirstData) BeginFirstDataWait();
    if (QorGroup* group = GetGroup()) {
        if (const DWORD result = group->Start(GetSafeHwnd(), WM_DATA_ARRIVED, true)) {
            EndFirstDataWait();
            CreateQorError(result, m_contextId)->ReportError();
            PostMessage(GetSafeHwnd(), WM_CLOSE);  // the screen removes itself
            return;
        }
        m_updater.ApplyUnsupportedControls(*group);
        PostRefreshRequest();
    }
    m_updater.ClearOnOffPictures();
}

// ---- Data

LRESULT WinFormView::OnDataArrived(WPARAM wParam, LPARAM, ProcessingToken) {
    EndFirstDataWait();
    ShowNews();
    if (wParam == 1) SetTimer(RefreshTimer, QorUtility::GetHartDelay(Session().baudRate));
    return 0;
}
LRESULT WinFormView::OnDataStep(WPARAM, LPARAM) {  // the helper thread keeps the token until the last step
    EndFirstDataWait();
    ShowNews();
    return 0;
}
LRESULT WinFormView::OnRefreshControls() {
    if (QorGroup* group = GetGroup()) m_updater.Update(*group, true);
    return 0;
}
void WinFormView::ShowNews() {
    OnRefreshControls();
    if (const bool isSilent = m_updater.HasCommunicationFailure(); std::exchange(m_isSilent, isSilent) != isSilent) {
        ShowItems({Advice}, isSilent);
        ResizeParentToFit();
    }
    OnValuesShown();
}

void WinFormView::OnRefreshTimer() {
    KillTimer(RefreshTimer);
    PostRefreshRequest();
}
RefreshRequest WinFormView::GetRefreshRequest() const {
    const QorGroup* group = GetGroup();
    return group && group->NeedsRefresh() ? RefreshRequest{TM_REFRESH_GROUP, group->GetNumber()} : RefreshRequest{};
}
void WinFormView::PostRefreshRequest() {
    if (const RefreshRequest r = GetRefreshRequest(); r.message && GetGroup())
        Session().hartHelper.PostThreadMessage(r.message, WPARAM(r.wParam), LPARAM(GetSafeHwnd().id));
}

void WinFormView::BeginFirstDataWait() {
    m_isWaiting = true;
    SetCapture();
    AfxGetApp()->DoWaitCursor(1);
    SetTimer(FirstDataTimer, kFirstDataMs);
}
void WinFormView::EndFirstDataWait() {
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
    return ApplyChanges(*this, m_helper, m_updater, m_contextId, confirm, m_writeFailed);
}
void WinFormView::RestoreFields(bool clearHot) {
    if (clearHot) SendMessageToDescendants(WM_CONTROL_CLEAR_HOT);
    if (QorGroup* group = GetGroup()) m_updater.Update(*group, false);
    UpdateData(true);
}
void WinFormView::RestoreEditedControls() {
    const CWaitCursor wait;
    m_helper.RestoreEditedControls();
}

void WinFormView::OnDestroy() {
    m_isDestroying = true;
    EndFirstDataWait();
    m_lastToken = TakeTokenToClose(this);
}
