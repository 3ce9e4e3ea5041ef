// Floats read one by one while a PLC polls the same transmitter in either framing; its other floats hold other values.
// The argument: seconds.
#include "server/modbus/busgate.h"
#include "tools/transmitter/transmitter.h"
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <sys/wait.h>
#include <unistd.h>

namespace {
// Counts how many single device reads a line gives in one combination of framings, baud rate and
// polling period, and how many good ones carry a value other than the one set. Each combination
// runs in a forked process with its own transmitter, server module and COM1. Run returns 0 if no
// good value was wrong, 1 if one was and 2 if the server couldn't be attached; main folds these
// into its own exit code.
int Run(std::chrono::seconds time, ModbusMode mode, int baudRate, const char* period, bool othersAscii) {
    const bool isAscii = mode == ModbusMode::Ascii;
    // The order is put together as text: period "0.2" with othersAscii gives "plc 0.2 ascii",
    // without it "plc 0.2". The values must stand still, as the reads are compared with what was
    // set.
    Transmitter transmitter{
        {.moving = false, .orders = {std::string("plc ") + period + (othersAscii ? " ascii" : "")}}};
    SetPortFile(L"COM1", transmitter.port());
    CModuleOf<Busgate> module;
    std::shared_ptr<COPCComponent> component;
    if (FAILED(module.Attach(OPCClient::DataAccess, component))) return 2;
    const auto tagOf = [&](const CString& id) {
        std::shared_ptr<COPCTag> tag;
        component->GetAddressSpace().GetTag(id, tag);
        return tag;
    };
    const auto write = [&](const CString& id, const VARIANT& value) {
        const auto operation = component->GetScanner().CreateWriteOperation();
        std::vector<HRESULT> errors;
        operation->SetUp(std::vector{COPCItem{tagOf(id)}});
        operation->Write({&value, 1}, errors);
    };
    // Framing and speed are items of the server too; they are written before the first counted
    // read, so that none uses other settings.
    write(L"GenericPort.Control_SerialPort.wTxModeCode", LONG(mode));
    write(L"GenericPort.Control_SerialPort.dwBaudRate", LONG(baudRate));

    std::map<std::shared_ptr<COPCTag>, float> values;
    for (const auto& node : component->GetAddressSpace().FindBranch(L"GenericPort.GenericVeyra")->GetChildren())
        if (node->GetName().starts_with(L"sfp4") && values.size() < 60) {
            // The values run from 1000 to 1059 at most. All differ, so an answer meant for another
            // register is noticed, and whole numbers of this size are exact in a float, so they
            // can be compared with !=.
            const float value = 1000 + float(values.size());
            transmitter.Set(ToUtf8(node->GetName()), value);
            values[tagOf(node->GetItemID())] = value;
        }
    int reads = 0, good = 0, wrong = 0;
    // The clock is looked at between passes over the whole map, so the last pass is finished and
    // counted even if the time runs out within it.
    for (const auto end = std::chrono::steady_clock::now() + time; std::chrono::steady_clock::now() < end;)
        for (const auto& [tag, value] : values) {
            std::vector<OPCITEMSTATE> states;
            std::vector<HRESULT> errors;
            ReadDevice(component->GetScanner(), std::vector{COPCItem{tag}}, states, errors);
            ++reads;
            // A read that fails or has another quality lowers the good count but is never wrong.
            if (states.empty() || states[0].wQuality != OPC_QUALITY_GOOD) continue;
            ++good;
            wrong += states[0].vDataValue.fltVal != value;
        }
    std::printf("%-5s %5d baud, a PLC in %s each %4s s: %5d reads, %5.1f in a second; good %5d, wrong and good %d\n",
                isAscii ? "ASCII" : "RTU", baudRate, othersAscii ? "ASCII" : "RTU", period, reads,
                double(reads) / double(time.count()), good, wrong);
    return wrong != 0;
}
}  // namespace

int main(int argc, char** argv) {
    const std::chrono::seconds time(argc > 1 ? std::atoi(argv[1]) : 120);
    // This makes 2 * 2 * 3 * 2 = 24 processes at once. A child returns from main with its result,
    // so it neither forks further nor reaches the wait below.
    for (const auto mode : {ModbusMode::Rtu, ModbusMode::Ascii})
        for (const int baudRate : {9600, 38400})
            for (const char* period : {"0", "0.2", "1"})
                for (const bool othersAscii : {false, true})
                    if (fork() == 0) return Run(time, mode, baudRate, period, othersAscii);
    int failed = 0;
    // Once no child is left, wait returns -1 and the loop ends. A child that was killed by a
    // signal also has a status other than 0.
    for (int status; wait(&status) > 0;) failed |= status != 0;
    return failed;
}
