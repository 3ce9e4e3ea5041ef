// A request and its reply on a line as slow as a real one, beside what its characters and HART's own pauses take.
#include "server/hart/loopgate.h"
#include "tools/transmitter/transmitter.h"
#include <chrono>
#include <cstdio>

namespace {
HRESULT Write(COPCComponent& server, const wchar_t* item, const VARIANT& value) {
    std::vector<COPCItem> items(1);
    std::vector<HRESULT> errors;
    server.GetAddressSpace().GetTag(item, items[0].tag);
    const auto operation = server.GetScanner().CreateWriteOperation();
    operation->SetUp(items);
    return operation->Write({&value, 1}, errors);
}
}  // namespace

int main() {
    Transmitter transmitter({.paced = true});
    SetPortFile(L"COM1", transmitter.port());
    CLoopgateModule module;
    std::shared_ptr<COPCComponent> server;
    if (FAILED(module.Attach(OPCClient::DataAccess, server))) return std::puts("the server doesn't start"), 1;

    const struct {
        LONG baudRate;
        int cycles;
        double pause, allowed;  // ms until it is a primary master's turn; %
    } lines[] = {{1200, 10, 305, 10}, {38400, 300, 0, 15}};
    for (const auto& line : lines) {
        if (Write(*server, L"COM1.Control.SC256_SerialPort.dwBaudRate", line.baudRate) != S_OK) return 1;
        std::vector<COPCItem> items(1);
        server->GetAddressSpace().GetTag(L"COM1.Universal.C003_ReadDynVarsAndPVCurrent.sfpPVDataValue", items[0].tag);
        const auto read = server->GetScanner().CreateReadOperation();
        std::vector<OPCITEMSTATE> states;
        std::vector<HRESULT> errors;
        read->SetUp(items);
        read->Read(states, errors);  // finds out who the transmitter is
        int good = 0;
        const auto before = transmitter.traffic();
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < line.cycles; ++i) {
            read->Read(states, errors);
            good += states[0].wQuality == OPC_QUALITY_GOOD;
        }
        const double ms = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
        const auto after = transmitter.traffic();
        const int characters = (after.received + after.sent - before.received - before.sent) / line.cycles;
        const double due = characters * 11e3 / line.baudRate + line.pause;
        std::printf(
            "%5d baud: %d characters and the pause before them %.1f ms, a cycle %.1f ms, %.1f %% longer "
            "(goal: below %.0f %%); %d of %d good\n",
            line.baudRate, characters, due, ms / line.cycles, 100 * (ms / line.cycles / due - 1), line.allowed, good,
            line.cycles);
    }
}
