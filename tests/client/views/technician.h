// The whole program, driven by its screens, with the real servers and a simulated transmitter.
#pragma once
#include "client/device/connection/transmitter.h"
#include "tests/client/endtoend/programs.h"
#include "tests/client/shell/program.h"

class Technician : public testing::Test {
public:
    enum Line { ModbusRtu, ModbusAscii, HartRs485, Bell202, ServicePort };

protected:
    void TearDown() override;
    /// Starts the program beside a transmitter on COM1. Its first screen stands when this returns.
    void Begin(TransmitterSettings);
    /// Begins, and connects as a user does.
    void ConnectTo(TransmitterSettings, Line);
    virtual void Prepare() {}  ///< the transmitter, before the program sees it
    /// Moves the cable to another transmitter. The first one needs a `link`.
    void Exchange(TransmitterSettings);
    /// The same so fast that no request is lost.
    void ExchangeUnnoticed() { transmitter->Set("dw40122_CobaltHartDevID_Cobalt", 77); }
    /// So long one that has answered is taken to be the same: the least that moving a cable needs.
    static void OutlastTrust();
    /// Runs it while the next question stands, or the one `after` so many, and answers OK.
    static void DuringQuestion(std::function<void()>, int after = 0);
    /// The commands that were sent again with the same request, although nothing was written between.
    std::vector<int> GetRepeated() const;
    /// Since the last ForgetRequests, but for indexes: they say which entry is read next.
    void ExpectNothingWritten() const;
    void SignalServer(int signal);  ///< the one that this test has started
    void Choose(int command) { Screen{app.GetMainFrame()}.menu(command); }
    CFormView* View() { return app.GetMainFrame().GetActiveView(); }
    Screen See() { return {*View()}; }
    template <class Condition>
    static bool Wait(Condition condition, int seconds = 120) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end) return false;
            CEvent().LockOrMessage(100, 0, ~0u);
            RunPending();
        }
        return true;
    }

    bool entersNumbers = true;  ///< of the open registers, when it begins
    TestRegistry registry;
    std::unique_ptr<Transmitter> transmitter;
    Program app;
};
