// Resets of a transmitter that refuses writes while it stores the one before, and whose answers come late, damaged or
// not at all: none may be done twice, and none that is told as done be missing. The program's arguments: seconds, seed.
#include "client/device/access/transmitterguard.h"
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/session.h"
#include "client/device/connection/transmitter.h"
#include "client/device/group/hartcommand.h"
#include "tests/client/endtoend/programs.h"
#include <chrono>
#include <cstdio>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

namespace {
// One kind of connection to test. Each gets a process of its own in main, where Run takes its
// values over into the connection's settings.
struct Line {
    const char* name;
    bool hart;
    int baudRate, mode;
};
constexpr Line kLines[] = {{"HART", true, 38400, 1},
                           {"HART, modem", true, 1200, 1},
                           {"Modbus RTU", false, 38400, 1},
                           {"Modbus ASCII", false, 9600, 0}};

// A group whose one purpose is to reset the mass total. Over HART that is a command, over Modbus a
// write to a coil, and only the member for the connected protocol is set.
struct Resets : QorGroup {
    // The protocol is asked here, so the connection must stand before a group is made.
    Resets() : QorGroup({L"RESETS", false}) {
        if (IsHart())
            whole(m_control.emplace(*this));
        else
            m_coil = bind("b00197_ResetEDNetVolumeInventory");
    }
    // Gives 0 when the reset is confirmed, otherwise an error code. Whether the HART command
    // exists decides the way, so the protocol isn't asked again.
    DWORD Reset() {
        constexpr int kMassTotal = 8;
        return m_control ? execute(*m_control, {kMassTotal}) : WriteItem(m_coil, VARIANT(true));
    }

private:
    std::optional<C146_TotalizerControl> m_control;
    ClientSideItem* m_coil = nullptr;
};

/// Late answers come in the order of their requests: no transmitter answers a later one first.
Misbehaviour AnyFault(std::minstd_rand& random) {
    using M = Misbehaviour;
    // Repeated entries are weights: of eight, two are no fault and three are late answers;
    // silence, a cut answer and a changed byte have one each.
    constexpr M::Kind kKinds[] = {M::None,   M::None,   M::Silence, M::InTurn,
                                  M::InTurn, M::InTurn, M::Cut,     M::ChangedByte};
    // From 0 to 2999 ms.
    const std::chrono::milliseconds delay(random() % 3000);
    return {
        .kind = kKinds[random() % std::size(kKinds)], .delay = delay, .times = 1 + int(random() % 2), .writes = true};
}

// The result becomes the process's exit code: 0 when all went well, 1 when a reset was done twice
// or told wrongly, 2 when the connection or the group failed.
int Run(const Line& line, std::chrono::seconds time, unsigned seed) {
    const TestRegistry registry;
    DeviceSession session;
    session.StartWorkers();
    Transmitter transmitter({.moving = false});
    PlugIn(registry, transmitter);
    if (const DWORD result = GetProxyServer().ConnectDevice({.hart = line.hart,
                                                             .address = line.hart ? 0 : 1,
                                                             .port = L"COM1",
                                                             .baudRate = line.baudRate,
                                                             .parity = 0,
                                                             .stopBits = 0,
                                                             .mode = line.mode,
                                                             .createServer = true}))
        return std::printf("no connection: %08X\n", result), 2;
    session.SetTransmitter(std::make_shared<QorTransmitter>(*modelOf(36), 50, 0));
    // A failed read gives an empty VARIANT instead of whatever the call left behind.
    CurrentGuard()->Remember([](const CString& id) {
        VARIANT told;
        return GetProxyServer().ReadItem(id, told) ? VARIANT() : told;
    });
    int done = 0, confirmed = 0, busy = 0, unknown = 0, twice = 0, untrue = 0;
    {
        // The block ends the group's life before the connection is cut and the workers stop.
        Resets group;
        if (group.Start({}, false)) return 2;
        std::minstd_rand random(seed);
        for (const auto end = std::chrono::steady_clock::now() + time; std::chrono::steady_clock::now() < end;) {
            transmitter.Tell("storing " + std::to_string(random() % 20 / 10.0) + (random() % 3 ? " writes" : ""));
            transmitter.Misbehave(AnyFault(random));
            transmitter.ForgetRequests();
            // Without this, a suspension brought on by an earlier round's faults could reach into
            // this one.
            GetProxyServer().LiftSuspension();
            const DWORD result = group.Reset();
            int taken = 0;
            // The transmitter's own record is the truth here: a write that it refused changed
            // nothing and doesn't count.
            for (const ReceivedRequest& r : transmitter.writes()) taken += !r.isRefused;
            done += taken;
            ++(!result ? confirmed : result == QOR_E_ALREADY_BUSY ? busy : unknown);
            twice += taken > 1;
            // "Busy" promises that nothing was done, and success that it was done exactly once.
            // Any other result promises nothing: a timeout after one accepted write is no lie, but
            // success after none is. Success after two counts here and as done twice.
            untrue += result == QOR_E_ALREADY_BUSY ? taken != 0 : !result && taken != 1;
        }
    }
    GetProxyServer().Disconnect();
    session.StopWorkers();
    std::printf("%-12s seed %u: %3d done; %3d confirmed, %3d busy, %3d unknown; done twice: %d; told wrongly: %d\n",
                line.name, seed, done, confirmed, busy, unknown, twice, untrue);
    return twice || untrue;
}
}  // namespace

int main(int argc, char** argv) {
    const std::chrono::seconds time(argc > 1 ? std::atoi(argv[1]) : 300);
    unsigned seed = argc > 2 ? unsigned(std::atoi(argv[2])) : std::random_device{}();
    // Whole lines leave the buffer at once, so the processes don't mix their output within a line,
    // and no forked child inherits unprinted text.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    // Each child works with its own seed: a start of 5 gives 6, 7, 8 and 9. To repeat a line's
    // faults, pass the printed seed less the line's place in the table, counted from 1.
    for (const Line& line : kLines)
        if (++seed; fork() == 0) return Run(line, time, seed);
    int failed = 0;
    // Goes on until no child is left. A child that crashed has a status other than 0 as well.
    for (int status; wait(&status) > 0;) failed |= status != 0;
    return failed;
}
