// How long a screen takes to close: with answers after 1 s, and on a line that has fallen silent. Without a display set
// QT_QPA_PLATFORM=offscreen.
#include "client/shell/app/commands.h"
#include "client/shell/screen/screens.h"
#include "tests/client/views/configuration/configtest.h"
#include <random>

namespace {
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

struct Case {
    Technician::Line line;
    bool isSilent;
};
class Closing : public ConfigTest, public testing::WithParamInterface<Case> {};
TEST_P(Closing, Takes) {
    const auto [line, isSilent] = GetParam();
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.type = DeviceType::Kavikc, .revision = 50}, line));
    CloseAllViews();
    std::mt19937 random(1);
    const auto linger = [&](double atLeast, double atMost) {
        const auto end = Clock::now() + Seconds(std::uniform_real_distribution(atLeast, atMost)(random));
        Wait([&] { return Clock::now() > end; });
    };
    const Misbehaviour late{.kind = line == ModbusRtu ? Misbehaviour::InTurn : Misbehaviour::Late,
                            .delay = line == ModbusRtu ? 1000ms : 200ms};
    if (!isSilent) transmitter->Misbehave(late), linger(8, 8);
    for (const int command : {ID_PROCESS_VARIABLES, ID_STATUS, ID_ALARM_LOG, ID_CONFIGURATION}) {
        std::printf("%s, %s, screen %d: closed after", line == ModbusRtu ? "Modbus" : "HART",
                    isSilent ? "silent" : "late", command);
        for (int round = 0; round < 4; ++round) {
            Choose(command);
            linger(1, 5);
            if (isSilent) transmitter->Misbehave({.kind = Misbehaviour::Silence}), linger(0.1, 4);
            const auto start = Clock::now();
            See().close();
            std::printf(" %.2f", Seconds(Clock::now() - start).count());
            std::fflush(stdout);
            if (isSilent) transmitter->Misbehave({}), linger(12, 12);
        }
        std::puts(" s");
        TakeMessages();
    }
}
INSTANTIATE_TEST_SUITE_P(, Closing,
                         testing::Values(Case{Technician::ModbusRtu, false}, Case{Technician::ModbusRtu, true},
                                         Case{Technician::HartRs485, false}, Case{Technician::HartRs485, true}));
}  // namespace
