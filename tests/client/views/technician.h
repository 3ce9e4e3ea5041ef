// The whole program, driven by its screens, with the real servers and a simulated transmitter.
#pragma once
#include "client/device/connection/transmitter.h"
#include "tests/client/endtoend/programs.h"
#include "tests/client/shell/program.h"

class Technician : public testing::Test {
protected:
    void TearDown() override {
        EXPECT_NO_THROW(RunPending());
        EXPECT_EQ(TakeMessages(), std::vector<CString>()) << "nobody asked for these messages";
        app.connectionAttempted = false;
        Screen{app.GetMainFrame()}.close();
        app.ExitInstance();
        GetProxyServer().SetHart(false);
    }
    /// Starts the program beside a transmitter on COM1. Its first screen stands when this returns.
    void Begin(TransmitterSettings settings) {
        settings.moving = false;
        transmitter = std::make_unique<Transmitter>(settings);
        ASSERT_TRUE(RegisterServer(registry, "busgate", L"Modbus OPC-DA & OPC-AE Server", *transmitter));
        ASSERT_TRUE(RegisterServer(registry, "loopgate", L"Hart OPC-DA & OPC-AE Server", *transmitter));
        ASSERT_TRUE(app.InitInstance());
        RunPending();
        ASSERT_TRUE(View());
    }
    CFormView* View() { return app.GetMainFrame().GetActiveView(); }
    Screen See() { return {*View()}; }
    template <class Condition>
    static bool Wait(Condition condition, int seconds = 20) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end) return false;
            CEvent().LockOrMessage(100, 0, ~0u);
            RunPending();
        }
        return true;
    }

    TestRegistry registry;
    std::unique_ptr<Transmitter> transmitter;
    Program app;
};
