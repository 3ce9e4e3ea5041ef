// The client's application object: starts and ends the program, completes and ends a connection.
#pragma once
#include "client/device/connection/session.h"
#include "client/shell/app/language.h"
#include "platform/base/namedmutex.h"
#include "platform/data/database.h"
#include "platform/ui/app.h"
#include <optional>

class CMainFrame;

class CNewCorvaneApp : public CWinApp, public DeviceSession {
public:
    explicit CNewCorvaneApp(std::vector<std::string> arguments = {});
    ~CNewCorvaneApp() override;
    bool OnMessage(MSG&) override;
    bool PreTranslateMessage(MSG&) override;
    void WinHelp(DWORD topic) override;

    /// Identifies the transmitter behind the connected server, and brings up what its model needs. On a failure no
    /// transmitter is connected.
    DWORD CompleteConnection(int pollingAddress);
    DWORD ReopenDatabases();  ///< for the connected model
    void CloseDatabases() override;
    void OnDisconnect();
    void EndConnection();  ///< without a question
    CMainFrame& GetMainFrame() { return *m_frame; }
    int GetLanguage() const { return m_language; }

    // What screens tell each other
    bool connectionAttempted = false;      ///< the user has started a connection since the last disconnect
    bool errorLogOn = true;                ///< the status page keeps its log of alarms
    bool alarmLogOpenedFromMenu = false;   ///< until one of its pages goes
    bool enhancedDensityViewOpen = false;  ///< the process variables with their curves
    std::atomic<bool> isLogging = false;   ///< the data logger
    HWND alarmTab, enhancedDensityTab, fingerPrintView;
    CDatabase dataLogger;

protected:
    bool InitInstance() override;
    int ExitInstance() override;

private:
    DWORD Start();

    const std::vector<std::string> m_arguments;
    int m_language = kEnglish;
    std::optional<CNamedMutex> m_onlyInstance;
    std::unique_ptr<CMainFrame> m_frame;
};
/// The same object as Session(), in the program.
inline CNewCorvaneApp& App() { return static_cast<CNewCorvaneApp&>(Session()); }
