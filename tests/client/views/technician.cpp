/*
 * Starts the program beside a simulated transmitter, works its screens as a user would, and takes
 * both down again. ConnectTo calls Begin, which plugs in the transmitter and lets Prepare change
 * it before the program starts. The transmitter records the requests it receives, and the checks
 * for repeated and written requests read that record afterwards. Message boxes are collected too,
 * and one that a test doesn't take makes TearDown fail.
 */
#include "tests/client/views/technician.h"
#include "catalogue/registernumbers.h"
#include "client/device/access/transmitterguard.h"
#include "client/views/connect/connect.h"
#include "platform/ui/messagebox.h"
#include <algorithm>
#include <csignal>
#include <fstream>
#include <set>
#include <unistd.h>

// Messages are checked before the window closes, because closing may raise one of its own, which
// is then dropped.
void Technician::TearDown() {
    EXPECT_NO_THROW(RunPending());
    EXPECT_EQ(TakeMessages(), std::vector<CString>()) << "nobody asked for these messages";
    app.connectionAttempted = false;
    if (app.GetMainFrame().GetSafeHwnd()) Screen{app.GetMainFrame()}.close();
    TakeMessages();  // a log that runs asks before it ends
    app.ExitInstance();
    unsetenv("XDG_RUNTIME_DIR");  // Qt would make the folder again for the next test
    GetProxyServer().SetUpPort({.hart = false});
}
void Technician::Begin(TransmitterSettings settings) {
    settings.moving = false;
    transmitter = std::make_unique<Transmitter>(settings);
    PlugIn(registry, *transmitter);
    Prepare();
    ASSERT_TRUE(!entersNumbers || EnterSimulatedNumbers());
    ASSERT_TRUE(app.InitInstance());
    RunPending();
    ASSERT_TRUE(View());
}
void Technician::ConnectTo(TransmitterSettings settings, Line line) {
    using namespace ConnectDialog;
    constexpr int kButtons[] = {ModbusRtuButton, ModbusAsciiButton, HartRs485Button, HartBell202Button,
                                ServicePortButton};
    // A fatal failure in Begin leaves only Begin, so it is checked here before any screen is
    // touched.
    ASSERT_NO_FATAL_FAILURE(Begin(settings));
    See().click(kButtons[line]);
    const bool hart = line == HartRs485 || line == Bell202;
    if (line != ServicePort)
        See().type(Address, std::to_wstring(hart ? settings.pollingAddress : settings.slaveAddress));
    See().click(Connect);
    ASSERT_EQ(TakeMessages(), std::vector<CString>());
    ASSERT_TRUE(app.GetTransmitter());
}
void Technician::Exchange(TransmitterSettings settings) {
    settings.moving = false;
    settings.link = transmitter->port();
    // The old transmitter must let go of the port before the new one is built on the same link.
    // Assignment alone would build the new one first.
    transmitter.reset();
    transmitter = std::make_unique<Transmitter>(settings);
}
void Technician::OutlastTrust() { TransmitterGuard::AdvanceClock(std::chrono::milliseconds(2100)); }
std::vector<int> Technician::GetRepeated() const {
    std::set<std::pair<int, std::vector<std::uint8_t>>> known;
    std::vector<int> repeated;
    // A write clears what is known, since reading again after it is justified. Reading 3, 3 gives
    // {3}, but 3, a write and 3 gives nothing.
    for (const ReceivedRequest& r : transmitter->requests())
        if (r.writes)
            known.clear();
        else if (!known.emplace(r.command, r.data).second)
            repeated.push_back(r.command);
    return repeated;
}
void Technician::ExpectNothingWritten() const {
    constexpr int kIndexes[] = {40527, 40528, 40529, 41237, 42831};
    for (const ReceivedRequest& write : transmitter->writes())
        EXPECT_TRUE(!write.hart && std::ranges::count(kIndexes, write.first))
            << write.command << ' ' << write.first << " sent, though with its old value";
}
void Technician::SignalServer(int signal) {
    int found = 0;
    for (const auto& process : std::filesystem::directory_iterator("/proc")) {
        pid_t pid = 0, parent = 0;
        std::string name, state;
        // Entries of /proc that aren't processes leave parent at 0 and so never match. The name
        // stands in parentheses in this file.
        std::ifstream(process.path() / "stat") >> pid >> name >> state >> parent;
        if (parent == getpid() && state != "Z" && (name == "(busgate)" || name == "(loopgate)"))
            found += !kill(pid, signal);
    }
    ASSERT_GT(found, 0);
}
void Technician::DuringQuestion(std::function<void()> f, int after) {
    // Static, because the box appears after this function has returned and the handler captures
    // nothing.
    static std::function<void()> action;
    static MessageBoxFunction recorder;
    static int before;
    action = std::move(f);
    before = after;
    recorder = InstallMessageBox([](HWND, const CString&, const CString&, DWORD) {
        if (before--) return IDOK;
        // The recorder returns before the action runs, so a further question is recorded and
        // doesn't start the action again. With `after` = 1, the first box is answered OK and the
        // second runs it.
        InstallMessageBox(recorder);
        action();
        return IDOK;
    });
}
