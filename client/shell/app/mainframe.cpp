/*
 * Runs the main window: dispatches its messages, shows the transmitter's state in the status bar
 * and passes option changes to the screens. A status read begins in OnDeviceStatusChanged, is done
 * off this thread and returns as a message to OnDeviceStatusRead, which shows the result and sets
 * the timer for the next one. m_isReading keeps reads from overlapping, and m_hasNews remembers a
 * request that came during one. When the transmitter is exchanged, the connection ends only after
 * nested message loops have finished.
 */
#include "client/shell/app/mainframe.h"
#include "client/device/alarms/faults.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/answerwatch.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/kinds/options.h"
#include "client/device/kinds/statuscode.h"
#include "client/shell/app/app.h"
#include "client/shell/app/commands.h"
#include "client/shell/app/pictures.h"
#include "client/shell/app/splash.h"
#include "client/shell/app/texts.h"
#include "client/shell/screen/reasons.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/texts.h"
#include "platform/base/registry.h"
#include "platform/ui/ending.h"
#include "platform/ui/keepdrawing.h"
#include "platform/ui/modal.h"
#include "shared/qortools/messagebox.h"
#include <algorithm>
#include <sstream>

namespace {
/// What a status code changes; a text or picture of 0 stays as it is.
struct Status {
    int code;
    DWORD connection;
    int connectionPicture;
    DWORD fault;
    int faultPicture;
    DWORD updateRate;
};
// Shown for a code that has no row below.
const Status kInvalid{0, IDS_INVALID, PictureUnknown, IDS_INVALID, PictureUnknown, IDS_RATE_NOT_APPLICABLE};
// Disconnected, CommunicationError and Busy also make the fault unknown, so a fault's own code has
// to be set after the connection's.
const Status kStatuses[] = {
    {StatusCode::Connected, 0, 0, 0, 0, 0},  // the connection shows the model
    {StatusCode::Disconnected, IDS_NONE, PictureUnknown, IDS_UNKNOWN, PictureUnknown, IDS_RATE_NOT_APPLICABLE},
    {StatusCode::CommunicationError, IDS_COMM_ERROR, PictureBad, IDS_UNKNOWN, PictureUnknown, 0},
    {StatusCode::Busy, IDS_BUSY, PictureUnknown, IDS_UNKNOWN, PictureUnknown, 0},
    {StatusCode::NoAlarm, 0, 0, IDS_NO_ALARMS, PictureGood, 0},
    {StatusCode::Alarm, 0, 0, IDS_ALARMS, PictureBad, 0},
    {StatusCode::FaultUnknown, 0, 0, IDS_UNKNOWN, PictureUnknown, 0},
    {StatusCode::ConnectionUnknown, 0, PictureUnknown, IDS_UNKNOWN, 0, 0},
    {StatusCode::RateNotApplicable, 0, 0, 0, 0, IDS_RATE_NOT_APPLICABLE},
    {StatusCode::RateNormal, 0, 0, 0, 0, IDS_RATE_NORMAL},
    {StatusCode::RateSpecial, 0, 0, 0, 0, IDS_RATE_SPECIAL},
};

int GetFaultStatus() {
    const auto t = Session().GetTransmitter();
    if (!t) return StatusCode::FaultUnknown;
    // A lit fault light counts as an alarm whatever the transmitter's own status says.
    return FaultLight::IsAnyOn() ? +StatusCode::Alarm : t->GetFaultStatus();
}

constexpr UINT kExchangeTimer = 50, kExchangeMs = 200, kStatusTimer = 51, kStatusMs = 5000, kOldestStatusMs = 15000;
const UINT WM_DEVICE_ANSWERED = NewMessage();
constexpr std::wstring_view kWindowSize = L"WindowSize";

/// On a slow line the alarms would take a quarter of a transfer's time.
UINT GetStatusPause() {
    // At 2400 baud a transfer stretches the pause to 10000 ms; from 4800 baud on it stays at 5000.
    const bool isSlow = Session().baudRate < 4800 && LineUse::IsUnderWay(Need::Transfer);
    return isSlow ? 2 * kStatusMs : kStatusMs;
}
}  // namespace

bool CMainFrame::Create() { return CMDIFrameWnd::Create(L"Corvane II", FullMenu); }
bool CMainFrame::OnMessage(MSG& m) {
    // The order matters: HandleCommand sees a command only when neither the handlers here nor the
    // base class took it. OnTransmitterExchanged serves both its message and the timer by which it
    // repeats itself.
    return On(m, this)
               .Message(WM_CREATE, &CMainFrame::OnCreate)
               .Message(WM_DEVICE_STATUS_CHANGED, &CMainFrame::OnDeviceStatusChanged)
               .Message(WM_DEVICE_STATUS_READ, &CMainFrame::OnDeviceStatusRead)
               .Message(WM_TRANSMITTER_EXCHANGED, &CMainFrame::OnTransmitterExchanged)
               .Timer(kExchangeTimer, &CMainFrame::OnTransmitterExchanged)
               .Message(WM_OPEN_CONNECT_VIEW, &CMainFrame::OnOpenConnectView)
               .Message(WM_REFRESH_PAUSE, &CMainFrame::OnRefreshPause)
               .Message(WM_FAULTS_SHARED, &CMainFrame::OnFaultsShared)
               .Message(WM_DEVICE_ANSWERED, &CMainFrame::OnDeviceAnswered)
               .Timer(kStatusTimer, &CMainFrame::OnStatusTimer)
               .Message(WM_QUERY_PROCEED, &CMainFrame::OnQueryProceed)
               .Message(WM_SYNC_CONFIG_PAGES, &CMainFrame::OnOptionsChanged)
               .Message(WM_GSV_OPTION_READ, &CMainFrame::OnGSVChanged)
               .Message(WM_DI_OPTION_READ, &CMainFrame::OnDIAssignedChanged)
               .Message(WM_DEVICE_LOGGING_OPTION_READ, &CMainFrame::OnDeviceDataLoggingChanged)
               .Message(WM_HELP, &CMainFrame::OnHelp)
               .Clicked({ID_HELP, ID_HELP_INDEX}, &CMainFrame::OnHelp) ||
           CMDIFrameWnd::OnMessage(m) || (m.message == WM_COMMAND && HandleCommand(m));  // from a page's button
}
int CMainFrame::OnCreate() {
    SetIcon(PictureProgram);
    // An answer of -1 to WM_CREATE makes the creation of the window fail.
    if (!m_statusBar.Create(*this)) return -1;
    m_statusBar.SetIndicators({0, m_connection.id, m_updateRate.id, m_tag.id, m_fault.id});
    // The positions are looked up by id and must be known before SetStatus writes to the panes.
    for (Pane* pane : {&m_connection, &m_updateRate, &m_tag, &m_fault})
        pane->index = m_statusBar.CommandToIndex(pane->id);
    m_statusBar.ExplainStandstills(LoadString(IDS_AWAITING_TRANSMITTER));
    SetStatus(StatusCode::Disconnected);
    CSplashWnd::ShowSplashScreen();
    return 0;
}
void CMainFrame::OnOpenConnectView() { OpenScreen(L"Connect"); }
void CMainFrame::OnHelp() { App().WinHelp(0); }

// ---- Status bar

void CMainFrame::SetStatus(int code) {
    const auto row = std::find_if(std::begin(kStatuses), std::end(kStatuses), [&](auto& s) { return s.code == code; });
    const Status& status = row == std::end(kStatuses) ? kInvalid : *row;
    // Begins with the texts now shown, so a part that the row leaves at 0 keeps its text.
    CString connection = m_connection.text, fault = m_fault.text, rate = m_updateRate.text;
    if (status.connection) connection = LoadString(IDS_CONNECTION) + LoadString(status.connection);
    if (status.fault) fault = LoadString(IDS_FAULT_STATUS) + LoadString(status.fault);
    if (status.updateRate) rate = LoadString(IDS_UPDATE_RATE) + LoadString(status.updateRate);
    if (status.connectionPicture) m_connection.icon = status.connectionPicture;
    if (status.faultPicture) m_fault.icon = status.faultPicture;
    // The tag is cleared before the tag pane is filled below, so the old one disappears in the
    // same call.
    if (code == StatusCode::Disconnected) {
        Session().SetTag(L"");
        m_statusBar.SetPaneText(0, {});  // why the transmitter was silent
    }
    // Without a transmitter, Connected changes neither the connection's text nor its picture.
    if (const auto t = Session().GetTransmitter(); t && code == StatusCode::Connected) {
        connection = LoadString(IDS_CONNECTION) + t->GetModelName() + LoadString(IDS_REV) + t->GetRevisionText() + L" ";
        m_connection.icon = PictureGood;
    }

    const auto show = [&](Pane& pane, const CString& text) {
        if (pane.text == text) return;  // its picture stays as well
        pane.text = text;
        if (pane.icon) m_statusBar.SetPaneIcon(pane.index, pane.icon);
        m_statusBar.SetPaneText(pane.index, text);
    };
    show(m_connection, connection);
    show(m_tag, L" " + LoadString(IDS_TAG) + L"  " + Session().GetTag());
    show(m_fault, fault);
    show(m_updateRate, rate);
}

void CMainFrame::OnConnected() {
    SetStatus(StatusCode::Connected);
    PostMessage(GetSafeHwnd(), WM_DEVICE_STATUS_CHANGED);  // behind the first screen's request
}
void CMainFrame::OnDeviceAnswered() {
    // The transmitter may have gone while the message was waiting.
    if (!Session().GetTransmitter()) return;
    SetStatus(StatusCode::Connected);
    m_statusBar.SetPaneText(0, {});
}
void CMainFrame::OnRefreshPause() {
    constexpr std::chrono::seconds kRecent(4);  // fast lines and several screens make many pauses
    // Brings the next read forward: 3 seconds after the last one began nothing happens, after 5 a
    // new one starts.
    if (!m_isReading && std::chrono::steady_clock::now() - m_readBegun > kRecent) OnStatusTimer();
}
void CMainFrame::OnFaultsShared() {
    // The panes hold a caption followed by the state, hence the comparison with the end of the
    // text.
    if (m_connection.text.ends_with(LoadString(IDS_COMM_ERROR))) return;  // what is known is of before
    const int fault = GetFaultStatus();
    const bool isKnown = !m_fault.text.ends_with(LoadString(IDS_UNKNOWN));  // else the screen's part is no news of all
    if (fault == StatusCode::Alarm || (fault == StatusCode::NoAlarm && isKnown)) SetStatus(fault);
}
void CMainFrame::OnStatusTimer() {
    // Windows timers repeat until they are killed. This one has two uses: between reads it starts
    // the next, and during a read it says that the shown status has become too old.
    KillTimer(kStatusTimer);
    if (!Session().GetTransmitter()) return;
    m_isReading ? SetStatus(StatusCode::FaultUnknown) : OnDeviceStatusChanged();  // what it shows is old by now
}
void CMainFrame::OnDeviceStatusChanged() {
    // With no transmitter there is nothing to read; the handler of the result shows Disconnected.
    if (!Session().GetTransmitter()) return OnDeviceStatusRead(0, 0);
    // The read under way may already have passed what has changed, so the request is kept and
    // OnDeviceStatusRead starts another read for it.
    m_hasNews = m_isReading;
    if (std::exchange(m_isReading, true)) return;
    m_readBegun = std::chrono::steady_clock::now();
    // Left in the queue, these requests would find m_isReading set and cause a second read.
    while (PeekMessage(nullptr, GetSafeHwnd(), WM_DEVICE_STATUS_CHANGED, WM_DEVICE_STATUS_CHANGED, true)) {
    }  // this read serves them too
    // The pause already spent is taken off: after 5000 ms, the read has 10000 ms before the fault
    // is shown as unknown; after 10000 ms, it has 5000.
    SetTimer(kStatusTimer, kOldestStatusMs - m_pauseMs);
    // Not on this thread: a slow line needs seconds for it.
    Session().hartHelper.RequestStatus(GetSafeHwnd());
}
// The first argument is 0 for success, otherwise the error. Also called directly with 0 when there
// is no transmitter.
void CMainFrame::OnDeviceStatusRead(WPARAM failed, LPARAM) {
    m_isReading = false;
    const auto t = Session().GetTransmitter();
    int connection = StatusCode::Disconnected, fault = StatusCode::FaultUnknown, rate = StatusCode::RateNotApplicable;
    if (t && failed)
        connection = failed == QOR_E_ALREADY_BUSY ? StatusCode::Busy : StatusCode::CommunicationError;
    else if (t) {
        connection = t->GetConnectionStatus();
        fault = GetFaultStatus();
        rate = t->GetUpdateRateStatus();
    }
    // The connection goes first, because its row may set the fault to unknown; the fault's own
    // code then has the last word.
    for (int code : {connection, fault, rate}) SetStatus(code);
    const DWORD reason = connection == StatusCode::CommunicationError ? ReasonOfSilence(0) : 0;
    m_statusBar.SetPaneText(0, reason ? LoadString(reason) : CString());
    if (!t) return;
    const HWND h = GetSafeHwnd();
    // After a failure, the next answer brings the connection back to the status bar without
    // waiting for the next read.
    PostAtNextAnswer(failed ? h : HWND(), WM_DEVICE_ANSWERED);
    m_pauseMs = GetStatusPause();
    // Takes the place of the limit set for the read, as both use the same timer id.
    SetTimer(kStatusTimer, m_pauseMs);
    if (t->HasFeatureKey()) PostMessage(h, WM_SYNC_CONFIG_PAGES, 0, t->ReadFeatureKeyCode());
    if (t->IsLaterGeneration()) {
        PostMessage(h, WM_GSV_OPTION_READ, 0, t->ReadGasStdVolEnabled());
        PostMessage(h, WM_DEVICE_LOGGING_OPTION_READ, 0, t->ReadDeviceDataLoggingEnabled());
    }
    if (t->Is("Kavikc Fjorda FjordFilling")) PostMessage(h, WM_DI_OPTION_READ, 0, t->Has(Option::DIAssigned));
    // Comes last, because the new read sets the timer again with its own limit.
    if (std::exchange(m_hasNews, false)) OnDeviceStatusChanged();
}

/// Screens go only when none of them waits for a dialog or a message box.
void CMainFrame::OnTransmitterExchanged() {
    // Until the nested loops have ended, this runs again every 200 ms.
    KillTimer(kExchangeTimer);
    if (!IsAnotherTransmitter()) return;
    if (!IsLoopNested()) return App().EndConnection();
    // A dialog is asked to close once, not every 200 ms, since it may be showing a question of its
    // own. Another dialog that comes up later has a different handle and is asked in turn.
    if (const HWND dialog = GetModalDialog(); dialog && std::exchange(m_askedToClose, dialog) != dialog)
        PostMessage(dialog, WM_CLOSE);
    SetTimer(kExchangeTimer, kExchangeMs);
}

// ---- Options of the transmitter

void CMainFrame::OnOptionsChanged(WPARAM, LPARAM bits) {
    if (!Session().GetTransmitter()) return;
    // Relies on the options from 0 to MeterVerification being consecutive. Those after it are not
    // touched here.
    for (int i = 0; i <= int(Option::MeterVerification); ++i) Session().Enable(Option(i), bits & KeyBitOf(Option(i)));
    TellScreensOfOptions();
}
void CMainFrame::TellScreensOfOptions() {
    // Only the visible active view of each frame is told.
    for (CMDIChildWnd* frame : GetFrames())
        if (CFormView* view = frame->GetActiveView(); view && view->IsWindowVisible())
            SendMessage(view->GetSafeHwnd(), WM_SYNC_CONFIG_PAGES);
}
void CMainFrame::Switch(Option option, LPARAM on) {
    if (!Session().GetTransmitter()) return;
    // Any value other than 1 switches the option off.
    Session().Enable(option, on == 1);
    TellScreensOfOptions();
}
void CMainFrame::OnGSVChanged(WPARAM, LPARAM on) { Switch(Option::GSV, on); }
void CMainFrame::OnDIAssignedChanged(WPARAM, LPARAM on) { Switch(Option::DIAssigned, on); }
void CMainFrame::OnDeviceDataLoggingChanged(WPARAM, LPARAM on) { Switch(Option::DeviceDataLogging, on); }

// ---- Beginning and end

void CMainFrame::ShowWhereItWas() {
    WindowPlacement place{GetFirstRect(), GetProfileInt(kWindowSize, L"Icon", 0) != 0,
                          GetProfileInt(kWindowSize, L"Max", 0) != 0};
    std::wistringstream rect(GetProfileString(kWindowSize, L"Rect"));
    CRect r;
    // The saved rectangle counts only if all four numbers can be read and it has an area: "0010
    // 0020 0810 0620" gives 800 by 600. Otherwise the first rectangle stays. The leading zeros
    // don't make the numbers octal, as a stream reads decimal by default.
    if (rect >> r.left >> r.top >> r.right >> r.bottom && r.Width() > 0 && r.Height() > 0) place.normal = r;
    ShowAt(place);
}
bool ConfirmEndOfLogging(DWORD question) {
    // Asks only while logging runs and the program isn't already ending; question 0 stands for the
    // usual text.
    return !App().isLogging || IsProgramEnding() ||
           QorUtility::QorMessageBox({}, question ? question : IDS_STOP_LOGGING, {}, MB_YESNO) == IDYES;
}
void CMainFrame::OnClose() {
    if (!ConfirmEndOfLogging()) return;
    // Read while the window still exists. It is saved even if a document then refuses to close.
    const WindowPlacement place = GetPlacement();
    const CRect& r = place.normal;
    // Icon is written as 0, so a window closed while minimized doesn't start minimized next time.
    WriteProfile(kWindowSize, {{L"Rect", Format(L"%04d %04d %04d %04d", r.left, r.top, r.right, r.bottom)},
                               {L"Icon", DWORD(0)},
                               {L"Max", DWORD(place.maximized)}});
    const CKeepDrawing drawing;
    m_isClosing = true;
    CMDIFrameWnd::OnClose();
    m_isClosing = false;  // a document may have refused
}
void CMainFrame::DestroyWindow() {
    // Has to live until the base class has destroyed the window, so it is a named local and not a
    // temporary.
    const LineUse end(Need::End);  // no screen waits for another's
    CMDIFrameWnd::DestroyWindow();
}
