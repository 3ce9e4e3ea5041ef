/*
 * Puts the HART server through FaultRun's random faults. The numbers to test are gathered from the
 * server's own address space: those that one command reads and another writes. As many transmitter
 * variables, which are only read, are added before the run starts, and OnEveryLine calls Run once
 * for each kind of line.
 */
#include "benchmarks/faults.h"
#include "server/hart/loopgate.h"

static int Run(const FaultyLine& line, std::chrono::seconds time) {
    FaultRun<CLoopgateModule> run(
        line, [](const VARIANT& v) { return v.vt == VT_R4 ? double(v.fltVal) : double(v.lVal); },
        [](double v) { return VARIANT(v); });
    run.Write(run.Tag(L"COM1.Control.SC256_SerialPort.dwBaudRate"), line.baudRate);

    // numbers that one command reads and another writes, without further fields
    std::map<CString, CString> readable;
    // A written item is taken only if its reading command was met before, so the order of the
    // branches matters.
    for (const wchar_t* branch : {L"COM1.Universal", L"COM1.Common", L"COM1.Specific_KavikC"})
        for (const auto& child : run.Items().FindBranch(branch)->GetChildren()) {
            const auto& command = dynamic_cast<const CLoopgateCommand&>(*child);
            for (const auto& item : command.GetChildren()) {
                const CString& name = item->GetName();
                if (!name.starts_with(L"sfp") && !name.starts_with(L"dw")) continue;
                if (command.GetScan() && command.GetRequestFieldCount() == 0)
                    readable.emplace(name, item->GetItemID());
                else if (!command.GetScan() && command.GetRequestFieldCount() == 1 && readable.contains(name))
                    run.values.push_back({ToUtf8(name), run.Tag(readable[name]), run.Tag(item->GetItemID())});
            }
        }
    const CString variables = L"COM1.Common.C033T1_ReadTransmitterVars.";
    // Starts from the size before anything is added, so the list doubles. i = 3, 2, 1 choose the
    // variables 0, 3 and 1.
    for (std::size_t i = run.values.size(); i > 0; --i) {  // as often as all the others
        const int variable = std::array{0, 1, 3}[i % 3];
        run.transmitter.Hold(variable, HeldAt(variable));
        run.values.push_back({"", run.Tag(variables + L"sfpDataValue0"), run.Tag(variables + L"byVarCode0"), variable});
    }
    if (line.baudRate != 1200) CLoopgateSerialIO::replyTime = 200;  // a tenth: more faults a minute
    return run.Go(time, 2, int(CLoopgateSerialIO::replyTime));
}

int main(int argc, char** argv) { return OnEveryLine(argc, argv, {"HART"}, Run); }
