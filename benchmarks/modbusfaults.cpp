/*
 * Reads and writes float registers of the Modbus server over a faulty line, in RTU and in ASCII.
 * For a line, Run gathers up to 60 registers, gives them known values in the transmitter, sets the
 * server's mode and speed to those of the line, and then lets the run go for the given time.
 */
#include "benchmarks/faults.h"
#include "server/modbus/busgate.h"

static int Run(const FaultyLine& line, std::chrono::seconds time) {
    FaultRun<CBusgateModule> run(
        line, [](const VARIANT& v) { return double(v.fltVal); }, [](double v) { return VARIANT(float(v)); });
    for (const auto& node : run.Items().FindBranch(L"GenericPort.GenericVeyra")->GetChildren())
        if (node->GetName().starts_with(L"sfp4") && run.values.size() < 60) {
            const auto tag = run.Tag(node->GetItemID());
            run.values.push_back({ToUtf8(node->GetName()), tag, tag});
            // The size already includes the new entry, so the values are 1001, 1002 and so on up
            // to 1060, and no two registers share one.
            run.transmitter.Set(run.values.back().name, 1000.0 + double(run.values.size()));
        }
    const CString port = L"GenericPort.Control_SerialPort.";
    const ModbusMode mode = line.protocol == "RTU" ? ModbusMode::Rtu : ModbusMode::Ascii;
    // A result other than 0 ends the run with 2 before any fault is tried; the speed isn't written
    // if the mode failed.
    if (run.Write(run.Tag(port + L"wTxModeCode"), LONG(mode)) ||
        run.Write(run.Tag(port + L"dwBaudRate"), line.baudRate))
        return 2;
    const ExchangeTimes times = ExchangeTimes::Of(DWORD(line.baudRate), 1000, 1000);
    return run.Go(time, 3, int(times.late), true);
}

int main(int argc, char** argv) { return OnEveryLine(argc, argv, {"RTU", "ASCII"}, Run); }
