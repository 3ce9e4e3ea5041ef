// Registers of a transmitter that answers late, read one by one: behind a gateway, which answers every request, and
// one that answers the last request only.
#include "server/modbus/busgate.h"
#include "tools/transmitter/transmitter.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <sys/wait.h>
#include <unistd.h>

namespace {
constexpr int kSettling = 5, kReads = 10;
using Clock = std::chrono::steady_clock;

double SecondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

int Run(Misbehaviour::Kind kind, int ms) {
    Transmitter transmitter{{.moving = false}};
    SetPortFile(L"COM1", transmitter.port());
    CModuleOf<Busgate> module;
    std::shared_ptr<COPCComponent> component;
    if (FAILED(module.Attach(OPCClient::DataAccess, component))) return 1;
    std::vector<std::shared_ptr<COPCTag>> tags;
    for (const auto& node : component->GetAddressSpace().FindBranch(L"GenericPort.GenericVeyra")->GetChildren())
        if (node->GetName().starts_with(L"sfp4") && tags.size() < kReads) {
            component->GetAddressSpace().GetTag(node->GetItemID(), tags.emplace_back());
            transmitter.Set(ToUtf8(node->GetName()), 1000.0 + double(tags.size()));
        }
    transmitter.Misbehave({.kind = kind, .delay = std::chrono::milliseconds(ms)});
    std::vector<HRESULT> errors;
    const auto connecting = Clock::now();
    for (const wchar_t* item : {L"wAddress", L"strPollAddress_Str15"}) {  // as the client does
        std::shared_ptr<COPCTag> address;
        component->GetAddressSpace().GetTag(L"GenericPort.Control_DevicePolling." + CString(item), address);
        const auto poll = component->GetScanner().CreateWriteOperation();
        poll->SetUp(std::vector{COPCItem{address}});
        poll->Write(std::vector{VARIANT(L"1")}, errors);
    }
    const double connected = SecondsSince(connecting);

    std::vector<double> times;
    int good = 0, requests = 0;
    double first = 0;
    for (int i = 0; i < kReads; ++i) {
        if (i == kSettling) requests = transmitter.traffic().requests;
        const auto start = Clock::now();
        std::vector<OPCITEMSTATE> states;
        ReadDevice(component->GetScanner(), std::vector{COPCItem{tags[std::size_t(i)]}}, states, errors);
        (i < kSettling ? first : times.emplace_back()) += SecondsSince(start);
        good += !states.empty() && states[0].wQuality == OPC_QUALITY_GOOD;
    }
    std::ranges::sort(times);
    std::printf(
        "%-12s %4d ms: found after %5.2f s, the first %d reads %5.2f s, then each %4.2f to %4.2f s with %.1f "
        "requests; %2d of %d good\n",
        kind == Misbehaviour::InTurn ? "each in turn" : "the last one", ms, connected, kSettling, first, times.front(),
        times.back(), double(transmitter.traffic().requests - requests) / double(times.size()), good, kReads);
    return 0;
}
}  // namespace

int main() {
    for (const auto kind : {Misbehaviour::InTurn, Misbehaviour::LatestOnly})
        for (const int ms : {200, 350, 450, 600, 900, 1200, 2000})
            if (fork() == 0) return Run(kind, ms);
    while (wait(nullptr) > 0) continue;
}
