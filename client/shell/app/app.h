// The client's application object: starts and ends the program, completes and ends a connection.
#pragma once
#include "client/device/connection/session.h"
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

    // The connected transmitter's options, by name
    void EnableCustodyTransfer(bool on) { Enable(Option::CustodyTransfer, on); }
    void EnableFlowOnlyDevice(bool on) { Enable(Option::FlowOnlyDevice, on); }
    void EnableDensityOnlyDevice(bool on) { Enable(Option::DensityOnlyDevice, on); }
    void EnableAPI(bool on) { Enable(Option::API, on); }
    void EnableEnhancedDensity(bool on) { Enable(Option::EnhancedDensity, on); }
    void EnableDiscreteBatcher(bool on) { Enable(Option::DiscreteBatcher, on); }
    void EnableStandardCurves(bool on) { Enable(Option::StandardCurves, on); }
    void EnableFrequencyInputOnly(bool on) { Enable(Option::FrequencyInputOnly, on); }
    void EnableFunctionBlock(bool on) { Enable(Option::FunctionBlock, on); }
    void EnableAdvancedDiagnosticBlock(bool on) { Enable(Option::AdvancedDiagnosticBlock, on); }
    void EnableNOC(bool on) { Enable(Option::NOC, on); }
    void EnableMeterVerification(bool on) { Enable(Option::MeterVerification, on); }
    void EnableGSV(bool on) { Enable(Option::GSV, on); }
    void EnableDeviceDataLogging(bool on) { Enable(Option::DeviceDataLogging, on); }
    void EnableDIAssigned(bool on) { Enable(Option::DIAssigned, on); }
    bool IsCustodyTransferEnabled() const { return IsEnabled(Option::CustodyTransfer); }
    bool IsFlowOnlyDevice() const { return IsEnabled(Option::FlowOnlyDevice); }
    bool IsDensityOnlyDevice() const { return IsEnabled(Option::DensityOnlyDevice); }
    bool IsAPIEnabled() const { return IsEnabled(Option::API); }
    bool IsEnhancedDensityEnabled() const { return IsEnabled(Option::EnhancedDensity); }
    bool IsDiscreteBatcherEnabled() const { return IsEnabled(Option::DiscreteBatcher); }
    bool IsStandardCurvesEnabled() const { return IsEnabled(Option::StandardCurves); }
    bool IsFrequencyInputOnly() const { return IsEnabled(Option::FrequencyInputOnly); }
    bool IsFunctionBlockEnabled() const { return IsEnabled(Option::FunctionBlock); }
    bool IsDeviceDataLoggingEnabled() const { return IsEnabled(Option::DeviceDataLogging); }

    // What screens tell each other
    bool connectionAttempted = false;      ///< the user has started a connection since the last disconnect
    bool errorLogOn = true;                ///< the status page keeps its log of alarms
    bool alarmLogOpenedFromMenu = false;   ///< until one of its pages goes
    bool enhancedDensityViewOpen = false;  ///< the process variables with their curves
    bool unsavedVerificationData = false;  ///< pages ask before they drop it
    std::atomic<bool> isLogging = false;   ///< the data logger
    HWND enhancedDensityTab, fingerPrintView;
    CDatabase dataLogger;

    DWORD disconnectPause = 6000, exitPause = 1000;  ///< the server needs a while to let go of the line

protected:
    bool InitInstance() override;
    int ExitInstance() override;

private:
    DWORD Start();

    const std::vector<std::string> m_arguments;
    int m_language = 1033;
    std::optional<CNamedMutex> m_onlyInstance;
    std::unique_ptr<CMainFrame> m_frame;
};
/// The same object as Session(), in the program.
inline CNewCorvaneApp& App() { return static_cast<CNewCorvaneApp&>(Session()); }
