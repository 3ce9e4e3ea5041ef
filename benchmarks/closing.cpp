// How long the window stands still when the user closes a screen, chooses another tab or disconnects: at any moment
// within 12 s after the line has fallen silent, and with answers after 1 s. --gtest_random_seed gives other moments.
// Without a display set QT_QPA_PLATFORM=offscreen.
#include "benchmarks/cases.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/delivery/pause.h"
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "client/views/connect/connect.h"
#include "tests/client/views/configuration/configtest.h"
#include <algorithm>
#include <cstdio>
#include <random>
#include <stdexcept>

namespace {
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

// Each transmitter runs twice: once with good answers that stop at a random moment, once with
// answers that are late throughout. The tests close things in that state and print the seconds
// until control returns.
class Closing : public ConfigTest, public testing::WithParamInterface<std::tuple<Case, bool>> {
protected:
    void SetUp() override {
        const auto& [c, isLate] = GetParam();
        SetPauseScale(0);
        ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = c.type, .revision = c.revision}, c.line));
        CloseAllViews();
        // The normal state for this run, to which Recover returns. Silent runs start without a
        // fault; late ones answer after 1000 ms over Modbus and 200 ms over HART.
        m_good = !isLate               ? Misbehaviour{}
                 : c.line == ModbusRtu ? Misbehaviour{.kind = Misbehaviour::InTurn, .delay = 1000ms}
                                       : Misbehaviour{.kind = Misbehaviour::Late, .delay = 200ms};
        transmitter->Misbehave(m_good);
        // Gives the program eight seconds to meet the late answers before the first screen opens.
        if (isLate) Linger(8, 8);
    }
    // Waits for a random time between the two bounds, in seconds; equal bounds give a fixed time.
    void Linger(double atLeast, double atMost) {
        const auto end = Clock::now() + Seconds(std::uniform_real_distribution(atLeast, atMost)(m_random));
        Wait([&] { return Clock::now() > end; });
    }
    void AwaitAnyMoment() {
        Linger(1, 3);
        // Late runs need no more than the 1 to 3 s above. In the others the line now falls silent,
        // and the click comes up to 12 s into the silence.
        if (std::get<bool>(GetParam())) return;
        transmitter->Misbehave({.kind = Misbehaviour::Silence});
        Linger(0, 12);
    }
    // Ends the silence and waits up to 30 s for the loss to be over, then takes the messages that
    // it caused, so that the next screen starts from a clean state.
    void Recover() {
        transmitter->Misbehave(m_good);
        Wait([] { return !CurrentGuard()->HasLoss(); }, 30);
        TakeMessages();
    }
    void Note(const char* what, Clock::time_point begun) {
        std::printf(" %s %.2f", what, Seconds(Clock::now() - begun).count());
        // No newline follows yet, so the text would otherwise stay in the buffer during the next
        // wait.
        std::fflush(stdout);
    }
    // A command that the menu lacks throws, which counts as disabled here.
    bool IsEnabled(int command) try {
        return Screen{app.GetMainFrame()}.menuEnabled(command);
    } catch (const std::runtime_error&) {
        return false;  // not in this menu
    }

    Misbehaviour m_good;
    Clock::time_point m_begun;
    // Seeded from the test run, so the same seed draws the same waits again.
    std::mt19937 m_random{unsigned(testing::UnitTest::GetInstance()->random_seed())};
};

TEST_P(Closing, EachScreen) {
    for (const MenuItem& item : FindMenu(MenuFor(*app.GetTransmitter()))->items) {
        // The known density method puts a cutoff back, and says that it waits for that.
        static constexpr int kOthers[] = {ID_DISCONNECT,         ID_CUSTODY_TRANSFER, ID_LOAD_CONFIGURATION,
                                          ID_SEND_CONFIGURATION, ID_OPTIONS,          ID_METER_VERIFICATION};
        // Also passes over entries without a command of their own and everything from ID_APP_ABOUT
        // on.
        if (item.id <= 0 || item.id >= ID_APP_ABOUT || std::ranges::count(kOthers, item.id) || !IsEnabled(item.id))
            continue;
        std::printf("%-40s", ToUtf8(item.text).c_str());
        // Stays empty if neither a dialog nor a view gets closed, and then no time is printed.
        m_begun = {};
        // Set up before the command is chosen, because a modal dialog keeps Choose from returning
        // until it is closed. That is also why the start time is a member.
        ExpectDialog([this](CWnd& dialog) {
            AwaitAnyMoment();
            m_begun = Clock::now();
            Screen{dialog}.close();
        });
        Choose(item.id);
        if (View()) {
            AwaitAnyMoment();
            m_begun = Clock::now();
            See().close();
        }
        if (m_begun != Clock::time_point()) Note("closed after", m_begun);
        std::puts("");
        Recover();
    }
}
TEST_P(Closing, TabsAndConnection) {
    for (int round = 0; round < 6; ++round) {
        Choose(ID_CONFIGURATION);
        auto* window = dynamic_cast<ConfigView*>(View());
        ASSERT_TRUE(window);
        AwaitAnyMoment();
        const int tabs = window->GetSheet().GetPageCount();
        m_begun = Clock::now();
        // Any page but the first, which is the one open: five tabs give 1 to 4. There must be at
        // least two, or the remainder would divide by zero.
        window->GetSheet().SetActivePage(1 + int(m_random() % unsigned(tabs - 1)));
        Note("another tab after", m_begun);
        // The line isn't restored in between, so the window closes while the new tab may still be
        // waiting for its reads.
        Linger(0, 2);
        m_begun = Clock::now();
        See().close();
        Note("closed after", m_begun);
        Recover();
        Choose(round % 2 ? ID_STATUS : ID_PROCESS_VARIABLES);
        AwaitAnyMoment();
        m_begun = Clock::now();
        Choose(ID_DISCONNECT);
        Note("disconnected after", m_begun);
        // Connecting again must work without faults; the run's normal state comes back at the end
        // of the round.
        transmitter->Misbehave({});
        std::puts("");
        TakeMessages();
        Choose(ID_CONNECT);
        See().click(ConnectDialog::Connect);
        ASSERT_TRUE(app.GetTransmitter());
        CloseAllViews();
        transmitter->Misbehave(m_good);
    }
}
INSTANTIATE_TEST_SUITE_P(, Closing, testing::Combine(testing::ValuesIn(kCases), testing::Bool()), [](const auto& p) {
    // Gives names such as PikeHartLate and PikeHartSilent, by which a single run can be chosen.
    return std::get<Case>(p.param).name + std::string(std::get<bool>(p.param) ? "Late" : "Silent");
});
}  // namespace
