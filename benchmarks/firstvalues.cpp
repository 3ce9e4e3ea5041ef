// From "Connect" to the first process variables, beside the time that the characters need on the line; how often a slow
// line brings a new mass flow; and how long a screen takes whose answers are late. Without a display set
// QT_QPA_PLATFORM=offscreen.
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "client/views/connect/connect.h"
#include "client/views/monitoring/processvars.h"
#include "client/views/monitoring/status/sheetview.h"
#include "client/views/monitoring/status/statuspage.h"
#include "client/views/monitoring/totalizer.h"
#include "tests/client/endtoend/programs.h"
#include "tests/client/shell/program.h"
#include <algorithm>
#include <chrono>
#include <cstdio>

using namespace ConnectDialog;

// Closes the program and sets the port back, because main runs all the measurements in one process
// and the next one starts a new Program.
static void End(Program& app) {
    app.connectionAttempted = false;
    Screen{app.GetMainFrame()}.close();
    app.ExitInstance();
    GetProxyServer().SetUpPort({.hart = false});
}

// Takes the time from the click on "Connect" until the mass flow field has a text, and sets it
// beside the time that the characters counted by the transmitter need.
static void Measure(const char* name, int protocol, int type) {
    const TestRegistry registry;
    const Transmitter transmitter({.type = type, .revision = 45, .paced = true, .moving = false});
    PlugIn(registry, transmitter);
    Program app;
    app.InitInstance();
    RunPending();
    // Looks up the active view on every call: connecting replaces the dialog by the process
    // variables, so a kept reference would go stale.
    const auto see = [&] { return Screen{*app.GetMainFrame().GetActiveView()}; };
    see().click(protocol);
    if (protocol == ModbusRtuButton) see().type(Address, L"1");

    const auto start = std::chrono::steady_clock::now();
    see().click(Connect);
    // What the client reported while connecting is printed before the wait for values begins.
    for (const CString& message : TakeMessages()) std::printf("%s\n", ToUtf8(message).c_str());
    while (see().text(ProcessVarsDialog::MassFlow).empty()) {
        CEvent().LockOrMessage(100, 0, ~0u);
        RunPending();
    }
    const double ms = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    const Transmitter::Traffic t = transmitter.traffic();
    constexpr double kBits = 10, kBaud = 38400;
    // Both directions share the line, so their characters add up. 100 characters of 10 bits at
    // 38400 baud take 26 ms.
    const double line = (t.received + t.sent) * kBits / kBaud * 1000;
    std::printf("%-7s %3d requests: %.0f ms on the line; first values after %.0f ms (a real port settles 500 more)\n",
                name, t.requests, line, ms);
    End(app);
}

static void MeasureSlowLine() {
    using Clock = std::chrono::steady_clock;
    const TestRegistry registry;
    Transmitter transmitter({.type = 42, .revision = 45, .paced = true});
    PlugIn(registry, transmitter);
    Program app;
    app.InitInstance();
    RunPending();
    const auto see = [&] { return Screen{*app.GetMainFrame().GetActiveView()}; };
    see().click(HartBell202Button);
    auto last = Clock::now();
    see().click(Connect);

    CString shown;
    for (int round = 0; round < 5; ++round) {
        // `shown` is empty at first, so round 0 ends with the first value. Later rounds need a
        // different text, which is why this transmitter's values are left moving.
        while (see().text(ProcessVarsDialog::MassFlow) == shown) {
            CEvent().LockOrMessage(10, 0, ~0u);
            RunPending();
        }
        shown = see().text(ProcessVarsDialog::MassFlow);
        // The end of one round is the start of the next, so no time between them is lost.
        const std::chrono::duration<double> took = Clock::now() - std::exchange(last, Clock::now());
        std::printf("Bell 202 %s mass flow after %.1f s; commands", round ? "next" : "first", took.count());
        for (const ReceivedRequest& request : transmitter.requests()) std::printf(" %d", request.command);
        std::puts("");
        // Each round then lists only the commands that were sent for it.
        transmitter.ForgetRequests();
    }
    constexpr double kExchange = (2 * 5 + 13 + 35) * 11 / 1200.0 + 0.305;  // preambles, request, reply; master's turn
    // Four exchanges and five seconds, with 15 percent to spare. One exchange is 58 characters of
    // 11 bits at 1200 baud, 0.53 s, plus 0.305 s, so the goal is 9.6 s.
    std::printf("goal: at most %.1f s\n", 1.15 * (4 * kExchange + 5));
    End(app);
}

/// One refresh of the totalizers over HART; over Modbus they come by subscription.
static void MeasureTotalizers() {
    const TestRegistry registry;
    const Transmitter transmitter({.type = 65, .revision = 70, .paced = true});
    PlugIn(registry, transmitter);
    Program app;
    app.InitInstance();
    RunPending();
    Screen{*app.GetMainFrame().GetActiveView()}.click(HartRs485Button);
    Screen{*app.GetMainFrame().GetActiveView()}.click(Connect);
    // No open screen should add its own requests to the traffic that is counted below.
    CloseAllViews();
    {
        // The group lives in a block of its own, so that it is gone before End closes the program.
        const auto group = TotalizerControlPikeGroup::CreateGroup();
        group->Start({}, false);
        // One refresh ahead of the count, so that what only the first one needs isn't measured.
        group->ReadSpecialData();
        constexpr int kRounds = 20;
        const Transmitter::Traffic before = transmitter.traffic();
        const auto start = std::chrono::steady_clock::now();
        for (int round = 0; round < kRounds; ++round) group->ReadSpecialData();
        const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
        const Transmitter::Traffic t = transmitter.traffic();
        // The traffic of all rounds, less what went before; it is divided by the rounds when it is
        // printed.
        const double line = (t.received + t.sent - before.received - before.sent) * 10 * 1000. / app.baudRate;
        std::printf("Totalizers %.1f requests: %.1f ms on the line; a refresh takes %.1f ms\n",
                    double(t.requests - before.requests) / kRounds, line / kRounds, took.count() / kRounds);
    }
    End(app);
}

/// Behind a gateway or a radio each answer takes a second: from the click to all of a screen's values.
static void MeasureLateAnswers(const char* name, int command) {
    using namespace std::chrono;
    const TestRegistry registry;
    Transmitter transmitter({.type = 41, .revision = 45, .moving = false});
    PlugIn(registry, transmitter);
    Program app;
    app.InitInstance();
    RunPending();
    const auto view = [&]() -> CWnd& { return *app.GetMainFrame().GetActiveView(); };
    Screen{view()}.click(ModbusRtuButton);
    Screen{view()}.type(Address, L"1");
    Screen{view()}.click(Connect);
    CloseAllViews();
    // Set only now, so that connecting itself isn't slowed down.
    transmitter.Misbehave({.kind = Misbehaviour::InTurn, .delay = milliseconds(1000)});
    // Keeps the program's messages going for the whole of `time` and calls `look` after each turn.
    // It doesn't stop early, even when all values are there.
    const auto waitFor = [](seconds time, auto look) {
        for (const auto end = steady_clock::now() + time; steady_clock::now() < end; look()) {
            CEvent().LockOrMessage(10, 0, ~0u);
            RunPending();
        }
    };
    waitFor(seconds(12), [] {});  // the server learns it from the status bar's reads
    transmitter.ForgetRequests();
    const auto start = steady_clock::now();
    SendMessage(app.mainFrame, WM_COMMAND, WPARAM(command));
    // The status values belong to a page inside a sheet, those of the other screen to the view
    // itself. The command above must have opened the screen by now, as a cast of a reference to
    // the wrong view throws.
    const QorGroup& group =
        command == ID_STATUS
            ? *dynamic_cast<StatusPage&>(*dynamic_cast<SheetView&>(view()).GetSheet().GetActivePage()).GetGroup()
            : *dynamic_cast<WinFormView&>(view()).GetGroup();
    std::ptrdiff_t filled = 0;
    duration<double> first{}, last{};
    // `last` moves on whenever more items are good than at the look before, and `first` keeps its
    // first setting. If the count goes 0, 3, 3, 8 and grows at 1.2 s and 4.1 s, these are the two
    // times. Both stay 0 if nothing arrives.
    waitFor(seconds(40), [&] {
        const auto now = std::ranges::count_if(group.GetItems(), &ClientSideItem::HasGoodValue);
        if (now > std::exchange(filled, now)) last = steady_clock::now() - start;
        if (first == first.zero()) first = last;
    });
    std::printf("%s with answers after 1 s: first values after %.1f s, the last ones after %.1f s; requests", name,
                first.count(), last.count());
    // Leaves out the requests that began after the last value came, since the wait goes on for its
    // full 40 seconds.
    for (const ReceivedRequest& request : transmitter.requests())
        if (request.begun < start + last) std::printf(" %d", request.first);
    std::puts("");
    End(app);
}

int main() {
    MeasureLateAnswers("Process variables", ID_PROCESS_VARIABLES);
    MeasureLateAnswers("Status", ID_STATUS);
    MeasureTotalizers();
    Measure("Modbus", ModbusRtuButton, 41);
    Measure("HART", HartRs485Button, 41);
    MeasureSlowLine();
}
