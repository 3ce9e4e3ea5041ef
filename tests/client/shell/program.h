// The whole program for a test: its own settings, no display, and a stand-in for the server.
#pragma once
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/delivery/messages.h"
#include "client/shell/app/app.h"
#include "client/shell/app/mainframe.h"
#include "client/shell/screen/restore.h"
#include "platform/ui/testdriver.h"
#include "tests/client/fakeserver.h"
#include "tests/registry.h"
#include <gtest/gtest.h>

struct Program : CNewCorvaneApp {
    using CNewCorvaneApp::ExitInstance;
    using CNewCorvaneApp::InitInstance;
    TestUser user;
    std::vector<DWORD> topics;  ///< of the help, since the start
    void WinHelp(DWORD topic) override { topics.push_back(topic); }
    Program() : CNewCorvaneApp({"-Automation"}) {  // no start picture
        restoreNoticeMs = 60000;
    }
};

class ProgramTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(app.InitInstance());
        MSG m;
        PeekMessage(&m, {}, WM_OPEN_CONNECT_VIEW, WM_OPEN_CONNECT_VIEW, true);  // that screen has tests of its own
        CreateObject(&server);
        GetProxyServer().SetServer(server);
    }
    void TearDown() override {
        app.connectionAttempted = false;
        EXPECT_NO_THROW(RunPending());
        EXPECT_EQ(TakeMessages(), std::vector<CString>()) << "nobody asked for these messages";
        Frame().close();
        app.ExitInstance();
        GetProxyServer().SetUpPort({.hart = false});
    }
    Screen Frame() { return {app.GetMainFrame()}; }
    void SetRegister(const wchar_t* name, int value) {
        server->Set(CString(L"GenericPort.GenericVeyra.") + name, VARIANT(value));
    }
    /// A transmitter over Modbus.
    void SetDevice(int type, int revision) {
        SetRegister(L"wnc40120_DeviceTypeCode", type);
        SetRegister(L"w31199_TransmitterSoftwareRevision", revision);
        SetRegister(L"w31200_TransmitterSoftwareVersionNumber", revision * 10);
    }
    /// The stand-in can't say who it is, so the program mustn't ask, however slow the machine.
    DWORD CompleteConnection() {
        const DWORD result = app.CompleteConnection(1);
        TransmitterGuard::AdvanceClock(std::chrono::hours(-1));
        return result;
    }
    /// The open screen shows what the device holds now.
    void Publish() {
        server->Publish();
        CEvent().LockOrMessage(5000, WM_DATA_ARRIVED, WM_DATA_ARRIVED);
        RunPending();
    }
    /// What the server does when the transmitter's state changes.
    void ReportStatus() {
        SendMessage(app.mainFrame, WM_DEVICE_STATUS_CHANGED);
        CEvent().LockOrMessage(5000, WM_DEVICE_STATUS_READ, WM_DEVICE_STATUS_READ);
        RunPending();
    }
    CString Pane(int id) {
        auto& bar = *static_cast<CStatusBar*>(app.GetMainFrame().GetDlgItem(59393));
        return bar.GetPaneText(bar.CommandToIndex(id));
    }
    TestRegistry registry;
    Program app;
    CComPtr<FakeServer> server;
};
