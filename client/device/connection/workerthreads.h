// The two threads that bring values to the screens.
#pragma once
#include "client/device/delivery/messages.h"
#include "client/device/delivery/requestqueue.h"
#include "platform/base/thread.h"
#include <chrono>
#include <map>

/// Copies what the server reported into the groups' items and tells their windows.
class DoServerRequestsThread : public CWinThread {
public:
    bool OnMessage(MSG&) override;

private:
    void OnServerRequest();
    void AskForMissedNews();
    bool GoesAgain(const ServerData::Item&);
    std::map<int, std::chrono::steady_clock::time_point> m_missedNews;  // groups that lost a record; read again then
    std::map<OPCHANDLE, int> m_busyScans;                               // by item: so many in a row
};

/// Reads groups for screens that ask for it, since over HART a screen waits for each answer of the transmitter.
class HartHelperThread : public CWinThread {
public:
    void RequestStatus(HWND frame);  ///< answered with WM_DEVICE_STATUS_READ
    bool OnMessage(MSG&) override;

private:
    /// The token, when the window wants data; empty when it is closing or gone.
    static ProcessingToken AcquireView(HWND window);
    void OnRefreshGroup(int group, HWND window, ProcessingToken);
    void ReadOverdueStatus();
    void ReadStatus(const MSG& request);
};
