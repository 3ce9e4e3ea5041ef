// Saving a configuration and sending it back, beside the time that their requests need on the line, and beside what
// they would need if each different one went out once. Without a display set QT_QPA_PLATFORM=offscreen.
#include "tests/client/transfer/transferring.h"
#include <algorithm>
#include <cstdio>
#include <set>

namespace {
class TransferTime : public Transferring, public testing::WithParamInterface<Technician::Line> {};

TEST_P(TransferTime, OnAPacedLine) {
    const bool hart = GetParam() != ModbusRtu;
    const bool modem = GetParam() == Bell202;
    ASSERT_NO_FATAL_FAILURE(ConnectTo({.revision = 50, .paced = true}, GetParam()));
    const double msPerCharacter = (hart ? 11e3 : 10e3) / app.baudRate;
    // What the protocol demands: the wait for another master, or silence on both sides of a reply
    const double msPerRequest = modem ? 305 : hart ? 0 : 2 * std::max(1.75, 3.5 * msPerCharacter);
    for (const bool save : {true, false}) {
        transmitter->ForgetRequests();
        EXPECT_EQ(save ? Save("file") : Send("file", kAllBoxes), Lines());
        const double ms = lastRun.time.count(), characters = lastRun.characters * msPerCharacter;
        const int requests = lastRun.requests;
        const double gaps = requests * msPerRequest;
        std::set<std::pair<int, std::vector<std::uint8_t>>> different;
        double limit = 0, alarms = 0;  // the status bar goes on watching them
        for (const ReceivedRequest& r : transmitter->requests()) {
            const double needed = r.characters * msPerCharacter + msPerRequest;
            if (different.emplace(r.command, r.data).second)
                limit += needed;
            else if (hart && r.data.empty())
                alarms += needed;
        }
        std::printf(
            "%-6s %5d baud  %s: %zu settings, %d requests, %.0f ms; characters %.0f ms, gaps %.0f ms: %.2f times; "
            "%zu different ones %.0f ms, alarms %.0f ms: %.2f times\n",
            hart ? "HART" : "Modbus", app.baudRate.load(), save ? "save" : "send", SettingsIn("file").size(), requests,
            ms, characters, gaps, ms / (characters + gaps), different.size(), limit, alarms, (ms - alarms) / limit);
    }
}
INSTANTIATE_TEST_SUITE_P(Lines, TransferTime,
                         testing::Values(Technician::ModbusRtu, Technician::HartRs485, Technician::Bell202));
}  // namespace
