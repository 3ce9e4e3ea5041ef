// The main frame: menu, status of the transmitter at the bottom, and the screens inside.
#pragma once
#include "client/device/delivery/messages.h"
#include "platform/ui/frame.h"
#include "shared/qorstore/option.h"
#include <chrono>

class CMainFrame : public CMDIFrameWnd {
public:
    bool OnMessage(MSG&) override;
    bool Create();
    void DestroyWindow() override;
    void ShowWhereItWas();  ///< in place of the last run's window

    void SetStatus(int code);  ///< one of StatusCode
    void OnConnected();        ///< names the transmitter, and watches it from now on

protected:
    void OnClose() override;

private:
    struct Pane {
        int id, index = -1, icon = 0;
        CString text = {};
    };
    int OnCreate();
    void OnDeviceStatusChanged();
    void OnDeviceStatusRead(WPARAM failed, LPARAM);
    void OnRefreshPause();
    void OnFaultsShared();
    void OnStatusTimer();
    void OnDeviceAnswered();
    void OnTransmitterExchanged();
    void OnOpenConnectView();
    void OnHelp();
    LRESULT OnQueryProceed() { return m_isClosing ? -1 : kProceed; }
    void OnOptionsChanged(WPARAM, LPARAM bits);
    void TellScreensOfOptions();
    void Switch(Option, LPARAM on);
    void OnGSVChanged(WPARAM, LPARAM on);
    void OnDIAssignedChanged(WPARAM, LPARAM on);
    void OnDeviceDataLoggingChanged(WPARAM, LPARAM on);

    HWND m_askedToClose;  ///< a modal dialog, since the transmitter is another
    CStatusBar m_statusBar;
    Pane m_connection{59144}, m_updateRate{59147}, m_tag{59146}, m_fault{59145};
    bool m_isClosing = false, m_isReading = false, m_hasNews = false;
    std::chrono::steady_clock::time_point m_readBegun;
    UINT m_pauseMs = 0;  // before that read
};

/// While the data logger works: whether the user lets it be stopped. By default for closing a window.
bool ConfirmEndOfLogging(DWORD question = 0);
