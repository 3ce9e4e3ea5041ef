#pragma once
#include "client/device/connection/proxyserver.h"
#include "platform/base/thread.h"

/// Asks one address after the other who is there. Its findings are posted to a window.
class DeviceSearch : public CWinThread {
public:
    static constexpr UINT Asking = WM_USER + 115;  ///< wParam: the address
    static inline const UINT
        Found = NewMessage(),  ///< cargo: a line about the device, its address in the first three characters
        Ended = NewMessage();  ///< there are no more addresses; wParam: a result code, when it couldn't begin
    ~DeviceSearch() override { StopSearch(); }
    void StartSearch(const ConnectParameters&, HWND listener);
    void StopSearch();  ///< comes back when the thread has ended
    bool OnMessage(MSG&) override;

private:
    void SearchDevices();
    bool Ask(int address);  ///< true when somebody is there
    ConnectParameters m_parameters;
    HWND m_listener;
    std::atomic<bool> m_isWanted = false;
};
