// A client without a window: session, worker threads and the stand-in for the server.
#pragma once
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/session.h"
#include "client/device/connection/transmitter.h"
#include "client/device/delivery/messages.h"
#include "client/device/group/group.h"
#include "platform/base/queue.h"
#include "tests/client/fakeserver.h"
#include <gtest/gtest.h>

/// A window of a test: it wants data until told otherwise, and keeps what is posted to it.
class TestWindow {
public:
    TestWindow() : handle(RegisterWindow()) {
        MyQueue().dispatch = [](MSG& m) {
            if (m.message == WM_QUERY_PROCEED) m.result = s_isClosing ? -1 : kProceed;
        };
        s_isClosing = false;
    }
    ~TestWindow() { Close(); }
    void Close() {
        if (handle) UnregisterWindow(std::exchange(handle, {}));
    }
    /// The next message of that kind; message 0 when none comes.
    MSG Next(UINT message, DWORD ms = 5000) {
        CEvent never;
        MSG m;
        if (never.LockOrMessage(ms, message, message) == CSyncObject::Message)
            PeekMessage(&m, handle, message, message, true);
        return m;
    }
    HWND handle;
    static inline bool s_isClosing = false;
};

class DeviceTest : public testing::Test {
protected:
    void SetUp() override {
        CreateObject(&server);
        GetProxyServer().SetServer(server);
        session.StartWorkers();
    }
    void TearDown() override {
        session.DeleteTransmitter();
        session.StopWorkers();
        GetProxyServer().SetServer({});
        GetProxyServer().SetUpPort({.hart = false});
    }
    /// A connected transmitter, without asking it.
    void Connect(int type, int revision, bool hart) {
        GetProxyServer().SetUpPort({.hart = hart});
        session.SetTransmitter(std::make_shared<QorTransmitter>(*modelOf(type), revision, 0));
    }
    DeviceSession session;
    CComPtr<FakeServer> server;
};
