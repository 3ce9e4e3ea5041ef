#include "benchmarks/faults.h"
#include "server/hart/loopgate.h"

int main(int argc, char** argv) {
    FaultRun<CLoopgateModule> run(
        {.moving = false}, [](const VARIANT& v) { return v.vt == VT_R4 ? double(v.fltVal) : double(v.lVal); },
        [](double v) { return VARIANT(v); });
    run.Write(run.Tag(L"COM1.Control.SC256_SerialPort.dwBaudRate"), 38400);

    // numbers that one command reads and another writes, without further fields
    std::map<CString, CString> readable;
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
    CLoopgateSerialIO::replyTime = 200;  // a tenth: more faults a minute
    run.Go(RunTime(argc, argv), 2, 290);  // no reply is later than by half that time, and two silences don't suspend
    return run.Report();
}
