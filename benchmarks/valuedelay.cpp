// From a value's change in the transmitter to the item in the client, as a part of the group's update period.
#include "client/device/connection/proxyserver.h"
#include "client/device/connection/session.h"
#include "client/device/connection/transmitter.h"
#include "client/device/group/group.h"
#include "tests/client/endtoend/programs.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <random>

using Clock = std::chrono::steady_clock;

struct Watched : QorGroup {
    ItemRef item;
    Watched(const wchar_t* id, int rate) : QorGroup({L"WATCHED", true, rate}), item{nullptr, id} { bind(item); }
    float Value() const {
        float value = 0;
        FindItem(item)->GetFloatValue(value);
        return value;
    }
};

static void Measure(const char* name, const wchar_t* item, int period, Transmitter& transmitter) {
    Watched group(item, period);
    if (group.Start({}, true)) return void(std::printf("%s: no server group\n", name));
    std::minstd_rand random;
    std::vector<double> parts;
    for (int i = 1; i <= 20; ++i) {
        CEvent().Lock(DWORD(period + int(random()) % period));  // at any moment between two updates
        const auto start = Clock::now();
        transmitter.Hold(0, i);
        while (group.Value() != float(i)) CEvent().Lock(1);
        parts.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count() / period);
    }
    std::sort(parts.begin(), parts.end());
    std::printf("%-7s %5d ms  shortest %.2f  median %.2f  longest %.2f of the period\n", name, period, parts[0],
                parts[parts.size() / 2], parts.back());
}

int main() {
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    const TestRegistry registry;
    DeviceSession session;
    session.StartWorkers();
    for (const bool hart : {false, true}) {
        Transmitter transmitter({.moving = false});
        PlugIn(registry, transmitter);
        const DWORD result = GetProxyServer().ConnectDevice({.hart = hart,
                                                             .address = hart ? 0 : 1,
                                                             .port = L"COM1",
                                                             .baudRate = 38400,
                                                             .parity = 0,
                                                             .stopBits = 0,
                                                             .mode = 1,
                                                             .createServer = true});
        if (result) return std::printf("no connection: %08X\n", result), 1;
        const auto model = std::make_shared<QorTransmitter>(*modelOf(36), 50, 0);
        session.SetTransmitter(model);
        const wchar_t* item = hart ? L"COM1.Universal.C001_ReadPrimaryVar.sfpPVDataValue"
                                   : L"GenericPort.GenericVeyra.sfp30247_MassFlowRate";
        for (const int period : {200, 1000}) Measure(hart ? "HART" : "Modbus", item, period, transmitter);
        GetProxyServer().Disconnect();
    }
    session.StopWorkers();
    CoUninitialize();
}
