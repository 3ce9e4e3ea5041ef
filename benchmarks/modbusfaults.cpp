#include "benchmarks/faults.h"
#include "server/modbus/busgate.h"

int main(int argc, char** argv) {
    FaultRun<CBusgateModule> run(
        {.moving = false}, [](const VARIANT& v) { return double(v.fltVal); },
        [](double v) { return VARIANT(float(v)); });
    for (const auto& node : run.Items().FindBranch(L"GenericPort.GenericVeyra")->GetChildren())
        if (node->GetName().starts_with(L"sfp4") && run.values.size() < 60) {
            const auto tag = run.Tag(node->GetItemID());
            run.values.push_back({ToUtf8(node->GetName()), tag, tag});
            run.transmitter.Set(run.values.back().name, 1000.0 + double(run.values.size()));
        }
    for (const ModbusMode mode : {ModbusMode::Rtu, ModbusMode::Ascii}) {
        run.Write(run.Tag(L"GenericPort.Control_SerialPort.wTxModeCode"), LONG(mode));
        run.Go(RunTime(argc, argv) / 2, 6, 1000);
    }
    return run.Report();
}
