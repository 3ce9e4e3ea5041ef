// Registers of a transmitter that isn't quick, read one by one: behind a gateway, which answers every request; one that
// answers the last request only; one that becomes slow once it is connected, and is deaf meanwhile, behind an adapter
// that echoes; one whose driver leaves characters before each answer, or is deaf for a while after it. At last one
// register is written.
#include "server/modbus/busgate.h"
#include "tools/transmitter/transmitter.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <sys/wait.h>
#include <unistd.h>

namespace {
// Reads twenty registers one after another from a transmitter with a given fault and prints one
// line of times per run. The first ten reads are summed up, as the server may still be adapting to
// the line; the other ten are timed singly and their requests counted. Run takes the fault and an
// order for the transmitter as text. A fault that starts with "slow" sets in only after the
// polling items are written, any other before the server's first write. main forks one process for
// each pair of fault and order in each framing.
constexpr int kSettling = 10, kReads = 20;
using Clock = std::chrono::steady_clock;

double SecondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

int Run(ModbusMode mode, const std::string& fault, const std::string& order) {
    Transmitter transmitter{{.moving = false, .orders = {order}}};
    SetPortFile(L"COM1", transmitter.port());
    CModuleOf<Busgate> module;
    std::shared_ptr<COPCComponent> component;
    if (FAILED(module.Attach(OPCClient::DataAccess, component))) return 1;
    std::vector<std::shared_ptr<COPCTag>> tags;
    for (const auto& node : component->GetAddressSpace().FindBranch(L"GenericPort.GenericVeyra")->GetChildren())
        if (node->GetName().starts_with(L"sfp4") && tags.size() < kReads) {
            // emplace_back adds an empty pointer that GetTag fills in place. The size has thus
            // grown already when the value is set, so the registers hold 1001 to 1020.
            component->GetAddressSpace().GetTag(node->GetItemID(), tags.emplace_back());
            transmitter.Set(ToUtf8(node->GetName()), 1000.0 + double(tags.size()));
        }
    const bool becomes = fault.starts_with("slow");
    // The fault has to be a text that ParseMisbehaviour understands, since its result is
    // dereferenced directly.
    if (!becomes) transmitter.Misbehave(*ParseMisbehaviour(fault));
    // Reads and writes share this vector, and the output looks at its first entry, so the write of
    // the unit code must stay the last operation before it.
    std::vector<HRESULT> errors;
    const auto write = [&](const CString& id, const VARIANT& value) {
        std::shared_ptr<COPCTag> tag;
        component->GetAddressSpace().GetTag(L"GenericPort." + id, tag);
        const auto operation = component->GetScanner().CreateWriteOperation();
        operation->SetUp(std::vector{COPCItem{tag}});
        operation->Write(std::vector{value}, errors);
    };
    write(L"Control_SerialPort.wTxModeCode", LONG(mode));
    // The time printed as "found after" covers both polling items together.
    const auto connecting = Clock::now();
    for (const wchar_t* item : {L"wAddress", L"strPollAddress_Str15"})  // as the client does
        write(L"Control_DevicePolling." + CString(item), L"1");
    const double connected = SecondsSince(connecting);

    if (becomes) transmitter.Misbehave(*ParseMisbehaviour(fault));

    std::vector<double> times;
    int good = 0, requests = 0;
    double first = 0;
    for (int i = 0; i < kReads; ++i) {
        // Taken just before the eleventh read, so that the requests of the connection and of the
        // first ten reads are left out.
        if (i == kSettling) requests = transmitter.traffic().requests;
        const auto start = Clock::now();
        std::vector<OPCITEMSTATE> states;
        ReadDevice(component->GetScanner(), std::vector{COPCItem{tags[std::size_t(i)]}}, states, errors);
        (i < kSettling ? first : times.emplace_back()) += SecondsSince(start);
        // Counts over all twenty reads, unlike the times, which are split.
        good += !states.empty() && states[0].wQuality == OPC_QUALITY_GOOD;
    }
    // Read before the write below, whose requests would otherwise count as those of the reads:
    // from 14 to 27 makes 13 requests in 10 reads, printed as 1.3.
    const int read = transmitter.traffic().requests;
    const auto writing = Clock::now();
    write(L"GenericVeyra.wnc40039_StdOrSpclMassFlowRateUnitCode", LONG(70));
    const double written = SecondsSince(writing);
    // Sorting puts the shortest time at the front and the longest at the back, where the output
    // takes them from. It needs kReads above kSettling, or there would be no elements.
    std::ranges::sort(times);
    std::printf(
        "%-5s %-11s %-7s: found after %5.2f s, the first %d reads %5.2f s, then each %4.2f to %4.2f s with %.1f "
        "requests; %2d of %d good; a write %5.2f s, %s\n",
        mode == ModbusMode::Rtu ? "RTU" : "ASCII", fault.c_str(), order.c_str(), connected, kSettling, first,
        times.front(), times.back(), double(read - requests) / double(times.size()), good, kReads, written,
        errors.at(0) == kAnswered ? "done" : "not confirmed");
    return 0;
}
}  // namespace

int main() {
    std::vector<std::pair<std::string, std::string>> lines;
    for (const char* fault : {"good", "stray 127", "stray 127 strays 2"}) lines.emplace_back(fault, "deaf 0");
    for (const char* order : {"deaf 20", "deaf 50"}) lines.emplace_back("good", order);
    for (const char* order : {"deaf 20", "deaf 50"}) lines.emplace_back("turn 50", order);
    // The space at the end of the fault's name separates it from the number: "turn " and 200 give
    // "turn 200".
    for (const char* fault : {"turn ", "latest "})
        for (const int ms : {200, 350, 450, 600, 900, 1200, 2000})
            lines.emplace_back(fault + std::to_string(ms), "deaf 0");
    for (const int ms : {450, 600, 900, 1500}) lines.emplace_back("slow " + std::to_string(ms), "echo on");
    // The 25 pairs in two framings make 50 processes side by side, so the lines appear as the runs
    // finish, not in the order of the list. Each child returns here and never reaches the wait.
    for (const auto& [fault, order] : lines)
        for (const ModbusMode mode : {ModbusMode::Rtu, ModbusMode::Ascii})
            if (fork() == 0) return Run(mode, fault, order);
    while (wait(nullptr) > 0) continue;
}
