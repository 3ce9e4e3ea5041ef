/*
 * Starts and ends the program and carries a connection from identification to farewell.
 * InitInstance runs Start and reports its error code; CompleteConnection makes the transmitter
 * known to the session and deletes it again if a later step fails. Both EndConnection and
 * ExitInstance give borrowed variable slots back while the line still works, and only then delete
 * the transmitter and disconnect. The order of these steps matters, because workers, screens and
 * combo boxes share the transmitter and the databases.
 */
#include "client/shell/app/app.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/identity.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/group/variableslots.h"
#include "client/device/kinds/statuscode.h"
#include "client/shell/app/commands.h"
#include "client/shell/app/help.h"
#include "client/shell/app/lastwork.h"
#include "client/shell/app/mainframe.h"
#include "client/shell/app/splash.h"
#include "client/shell/app/texts.h"
#include "client/shell/screen/modelessmessage.h"
#include "client/shell/screen/restore.h"
#include "client/shell/screen/screens.h"
#include "platform/base/registry.h"
#include "platform/ui/ending.h"
#include "shared/qorfault/messages.h"
#include "shared/qorfault/qorerror.h"
#include "shared/qorstore/clientdatabase.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qorcombo.h"

CNewCorvaneApp::CNewCorvaneApp(std::vector<std::string> arguments) : m_arguments(std::move(arguments)) {}
CNewCorvaneApp::~CNewCorvaneApp() = default;

// Runs at the start and again at the exit. An empty path from MendRegistry means that there was
// nothing to mend, and no message appears.
static void ReportDamagedSettings() {
    if (IsProgramEnding()) return;  // the next start will
    if (const auto damaged = MendRegistry(); !damaged.empty())
        QorUtility::QorMessageBox({}, FillText(LoadString(IDS_SETTINGS_DAMAGED), {FromUtf8(damaged.native())}), {},
                                  MB_ICONEXCLAMATION);
}
static void ReportUnreadableSettings() {
    const HRESULT result = CheckRegistry();
    // A corrupt file is left out, as ReportDamagedSettings deals with that.
    if (SUCCEEDED(result) || result == ERROR_FILE_CORRUPT) return;
    CString reason = MessageOf(DWORD(result));
    // The program's own message texts come first; the system's text is the fallback for codes they
    // don't cover.
    if (reason.empty()) reason = SystemMessage(DWORD(result));
    const CString file = FromUtf8(RegistryFile().native());
    QorUtility::QorMessageBox({}, FillText(LoadString(IDS_SETTINGS_UNREADABLE), {file, reason}), {},
                              MB_ICONEXCLAMATION);
}
/// Of all that screens have changed for a while these alone outlive their screens.
static void GiveVariableSlotsBack() {
    if (!VariableSlots::AreOwed()) return;
    const RestoreTexts texts{LoadString(IDS_GIVING_SLOTS_BACK), LoadString(IDS_SLOTS_NOT_GIVEN_BACK)};
    // Silent if another transmitter now answers: the slots belonged to the former one, and
    // ReportExchange tells the user about the exchange.
    if (!Restore(nullptr, texts, VariableSlots::GiveBack, Patience::UntilAnswered) && !IsAnotherTransmitter())
        QorUtility::QorMessageBox({}, texts.leftAsItWas, {}, MB_ICONEXCLAMATION);
}
static void ReportExchange(const TransmitterGuard& guard) {
    if (guard.IsExchanged()) QorUtility::QorMessageBox({}, GetExchangeText(guard), {}, MB_ICONEXCLAMATION);
}

bool CNewCorvaneApp::OnMessage(MSG& m) { return HandleCommand(m); }
bool CNewCorvaneApp::PreTranslateMessage(MSG& m) { return CSplashWnd::PreTranslateAppMessage(m); }
void CNewCorvaneApp::WinHelp(DWORD topic) { ShowHelp(topic); }

// ---- Start and end of the program

bool CNewCorvaneApp::InitInstance() {
    const DWORD result = Start();
    if (result) CreateQorError(result, IDS_INIT_INSTANCE)->ReportError();
    return !result;
}
// Returns 0 or the code that InitInstance reports. The language is loaded before anything can show
// a message, and the check for a running instance comes before settings are mended or workers
// started.
DWORD CNewCorvaneApp::Start() {
    SetRegistryKey(L"QOR", L"Corvane II v2.6");
    // Only the low 16 bits count as the language: a stored 0x10409 becomes 0x0409.
    m_language = GetProfileInt(kLanguageSection, kLanguageEntry, kEnglish) & 0xFFFF;
    if (!LoadLanguageResources(m_language)) m_language = kEnglish;
    // The mutex lives in a member, so it is held as long as the application object and a second
    // start finds it taken.
    if (!m_onlyInstance.emplace(L"Corvane4").IsOwned()) return QOR_E_ALREADY_RUNNING;
    ReportDamagedSettings();
    ReportUnreadableSettings();
    SetClientDatabase(std::make_unique<ClientDatabase>(IDS_CLIENT_DATABASE, m_language));
    QorCodeCombo::SetDatabase(GetClientDatabase());
    UseShippedServers();
    StartWorkers();
    CSplashWnd::EnableSplashScreen(ShowsSplash(m_arguments));
    m_frame = std::make_unique<CMainFrame>();
    if (!m_frame->Create()) return QOR_E_OUT_OF_MEMORY;
    mainFrame = m_frame->GetSafeHwnd();
    if (const DWORD result = RegisterDocTemplates()) return result;
    m_frame->ShowWhereItWas();
    // Posted, not sent, so the connect view opens from the message loop once the start is
    // complete.
    PostMessage(mainFrame, WM_OPEN_CONNECT_VIEW);
    return 0;
}

// Slots and pending work come first, since they still need the workers and the transmitter. The
// guard is also asked before DeleteTransmitter, and the workers stop before the objects they use
// go.
int CNewCorvaneApp::ExitInstance() {
    const LineUse end(Need::End);
    GiveVariableSlotsBack();
    LastWork::FinishAll();
    ReportExchange(*CurrentGuard());  // a screen found it out while it closed
    ReportDamagedSettings();          // by the changes since the start
    std::unique_ptr<CWinModelessMessage> farewell;
    if (connectionAttempted) farewell = std::make_unique<CWinModelessMessage>(LoadString(IDS_EXITING));
    StopWorkers();
    DeleteTransmitter();
    GetProxyServer().Disconnect();
    CoUninitialize();
    // The combo boxes hold a pointer to the client database, so it is cleared before the database
    // is destroyed.
    QorCodeCombo::SetDatabase(nullptr);
    SetClientDatabase(nullptr);
    return 0;
}

// ---- Connection

DWORD CNewCorvaneApp::CompleteConnection(int address) {
    DWORD result = 0;
    SetTransmitter(QorTransmitter::IdentifyTransmitter(result));
    const auto t = GetTransmitter();
    // These codes mean that a device replied but can't be used, so the caller gets them unchanged.
    // Anything else becomes QOR_E_TRANSMITTER_NOT_CONNECTED. Missing data counts as a reply only
    // outside HART.
    const bool hasAnswered = result == QOR_E_UNKNOWN_TRANSMITTER_TYPE || result == QOR_E_ALREADY_BUSY ||
                             result == QOR_E_CONNECT_PARAMETERS_NOT_SUPPORTED ||
                             (result == QOR_E_ITEM_HAS_NO_DATA && !IsHart());
    if (!t) return hasAnswered ? result : QOR_E_TRANSMITTER_NOT_CONNECTED;
    if (ReopenDatabases()) return DeleteTransmitter(), QOR_E_DATABASE_OPEN_FAILED;
    // Cleared before ReadDeviceData, so that no option of the previous device survives for a model
    // that isn't asked for it.
    for (int i = 0; i < int(Option::Count); ++i) Enable(Option(i), false);  // not every model is asked for all of them
    t->isServicePort = t->IsVeyra() && address == kServicePortAddress && t->GetDeviceTypeCode() != DeviceType::Cobalt;
    // Only a busy line keeps its own code here; other failures are reported as no transmitter.
    if (const DWORD r = t->ReadDeviceData())
        return DeleteTransmitter(), r == QOR_E_ALREADY_BUSY ? r : QOR_E_TRANSMITTER_NOT_CONNECTED;
    m_frame->SetMenu(MenuFor(*t));
    pollingAddress = address;
    m_frame->OnConnected();
    return 0;
}
// The result speaks for the client database alone. A missing logger database only brings a message
// and clears hasDataLogger, and the connection goes on.
DWORD CNewCorvaneApp::ReopenDatabases() {
    CloseDatabases();
    const DWORD result = GetClientDatabase()->Open(GetDeviceTypeCode(), GetSoftwareRevision());
    hasDataLogger = SUCCEEDED(dataLogger.OpenEx(L"DSN=" + LoadString(IDS_LOGGER_DATABASE)));
    if (!result && !hasDataLogger) QorUtility::QorMessageBox({}, IDS_NO_LOGGER_DATABASE);
    return result;
}
void CNewCorvaneApp::CloseDatabases() {
    DeviceSession::CloseDatabases();
    dataLogger.Close();
}

// Asks first, and a refusal keeps the connection; EndConnection is for callers that must not ask.
void CNewCorvaneApp::OnDisconnect() {
    if (MayCloseAllViews()) EndConnection();
}
void CNewCorvaneApp::EndConnection() {
    // Fetched before DeleteTransmitter, because it is still needed for the report at the end.
    const auto guard = CurrentGuard();
    {
        const LineUse end(Need::End);
        const CKeepDrawing drawing;
        CloseAllViews();
        GiveVariableSlotsBack();
        std::optional<CWinModelessMessage> farewell;
        // Clears the flag and tests its former value in one step, so a second call shows no
        // farewell.
        if (std::exchange(connectionAttempted, false)) farewell.emplace(LoadString(IDS_DISCONNECTING), m_frame.get());
        requests.LockProcessing();  // a worker may still read for a screen that has just closed
        DeleteTransmitter();
        if (const DWORD result = GetProxyServer().Disconnect()) CreateQorError(result)->ReportError();
        m_frame->SetStatus(StatusCode::Disconnected);
        baudRate = -1;
    }
    // Stands outside the block, so the farewell window, the drawing lock and the use of the line
    // have ended before a message box waits for the user.
    ReportExchange(*guard);
}
