// 200 registers scattered over the transmitter's tables, read by the server in one operation.
#include "server/modbus/busgate.h"
#include "tools/transmitter/transmitter.h"
#include <algorithm>
#include <chrono>
#include <cstdio>

int main() {
    Transmitter transmitter;
    // Leads COM1 to the simulated transmitter. It comes before Attach, so that the server finds
    // the transmitter there from the start.
    SetPortFile(L"COM1", transmitter.port());
    CModuleOf<Busgate> module;
    std::shared_ptr<COPCComponent> component;
    if (FAILED(module.Attach(OPCClient::DataAccess, component))) return std::puts("the server doesn't start"), 1;

    std::vector<const COPCMemoryNode*> registers;
    for (const auto& node : component->GetAddressSpace().FindBranch(L"GenericPort.GenericVeyra")->GetChildren())
        registers.push_back(node.get());
    std::vector<COPCItem> items;
    // Takes registers at even distances over the whole list: of 1000 it takes numbers 0, 5, 10 and
    // so on. With fewer than 200 some would come twice.
    for (std::size_t i = 0; i < 200; ++i)
        component->GetAddressSpace().GetTag(registers[i * registers.size() / 200]->GetItemID(),
                                            items.emplace_back().tag);

    const auto operation = component->GetScanner().CreateReadOperation();
    std::vector<OPCITEMSTATE> states;
    std::vector<HRESULT> errors;
    // Set up once and then read five times, so that what the first four reads teach the server
    // benefits the timed one.
    operation->SetUp(items);
    std::printf("requests while the server learns which gaps the transmitter refuses:");
    // Prints the requests of each read as the difference of the transmitter's counter. Falling
    // numbers that settle show that the learning is over.
    for (int i = 0; i < 4; ++i) {
        const int earlier = transmitter.traffic().requests;
        operation->Read(states, errors);
        std::printf(" %d", transmitter.traffic().requests - earlier);
    }
    std::puts("");
    const auto before = transmitter.traffic();
    const auto start = std::chrono::steady_clock::now();
    operation->Read(states, errors);
    const double ms = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    const auto after = transmitter.traffic();
    const auto good =
        std::count_if(states.begin(), states.end(), [](auto& s) { return s.wQuality == OPC_QUALITY_GOOD; });
    // The transmitter does the counting, so what it received is printed as sent by the server, and
    // the other way round.
    std::printf("%zu of %zu registers: %d requests, %d characters sent, %d received, %.1f ms; good values: %ld\n",
                items.size(), registers.size(), after.requests - before.requests, after.received - before.received,
                after.sent - before.sent, ms, long(good));
}
