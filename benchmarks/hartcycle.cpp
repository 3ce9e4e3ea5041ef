// A request and its reply on a line as slow as a real one, beside what its characters and HART's own pauses take.
#include "server/hart/loopgate.h"
#include "tools/transmitter/transmitter.h"
#include <chrono>
#include <cstdio>
#include <cstdlib>

namespace {
// Writes one item by its name and returns the result of the whole operation; the item's own error
// is dropped.
HRESULT Write(COPCComponent& server, const wchar_t* item, const VARIANT& value) {
    std::vector<COPCItem> items(1);
    std::vector<HRESULT> errors;
    server.GetAddressSpace().GetTag(item, items[0].tag);
    const auto operation = server.GetScanner().CreateWriteOperation();
    operation->SetUp(items);
    return operation->Write({&value, 1}, errors);
}
}  // namespace

/// The argument: so many reads on each line.
int main(int argc, char** argv) {
    Transmitter transmitter({.paced = true});
    // The name must lead to the transmitter's port before the server is started and uses it.
    SetPortFile(L"COM1", transmitter.port());
    CLoopgateModule module;
    std::shared_ptr<COPCComponent> server;
    if (FAILED(module.Attach(OPCClient::DataAccess, server))) return std::puts("the server doesn't start"), 1;

    // `others` is an order to the transmitter about further masters on the line, and `pause` is
    // what their presence adds to each exchange.
    const struct {
        const char* name;
        const char* others;
        LONG baudRate;
        int reads;
        double pause;  // ms until it is a primary master's turn
    } lines[] = {{"Bell 202", "master 0", 1200, 20, 110},
                 {"beside another master", "master 1", 1200, 60, 305},
                 {"beside one that begins late", "master 1 74", 1200, 60, 305},
                 {"RS-485", "master 0", 38400, 300, 0}};
    for (const auto& line : lines) {
        transmitter.Tell(line.others);
        // The server is told the rate through an item of its own, before the first read on this
        // line.
        if (Write(*server, L"COM1.Control.SC256_SerialPort.dwBaudRate", line.baudRate) != S_OK) return 1;
        std::vector<COPCItem> items(1);
        server->GetAddressSpace().GetTag(L"COM1.Universal.C003_ReadDynVarsAndPVCurrent.sfpPVDataValue", items[0].tag);
        const auto read = server->GetScanner().CreateReadOperation();
        std::vector<OPCITEMSTATE> states;
        std::vector<HRESULT> errors;
        read->SetUp(items);
        // Kept out of the count and the time below.
        read->Read(states, errors);  // finds out who the transmitter is
        // An argument replaces the number of reads on all four lines.
        const int reads = argc > 1 ? std::atoi(argv[1]) : line.reads;
        int good = 0;
        const auto before = transmitter.traffic();
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i < reads; ++i) {
            read->Read(states, errors);
            // Reads that fail still count in the time, so the number of good ones is printed
            // beside it.
            good += states[0].wQuality == OPC_QUALITY_GOOD;
        }
        const double ms = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
        const auto after = transmitter.traffic();
        const double characters = double(after.received + after.sent - before.received - before.sent) / reads;
        // Characters have 11 bits here, so one takes 9.17 ms at 1200 baud. An exchange of 50
        // characters on the first line is due after 458 + 110 = 568 ms; at 38400 baud it takes 14
        // ms with no pause.
        const double due = characters * 11e3 / line.baudRate + line.pause;
        std::printf(
            "%-28s %d reads took %d requests, %d were good; each %.0f ms, and %.0f its characters and its turn\n",
            line.name, reads, after.heard - before.heard, good, ms / reads, due);
    }
}
