// A minute of random faults on the line: no wrong value may be served as good, no lost write as done.
#include "server/modbus/busgate.h"
#include "tools/transmitter/transmitter.h"
#include <algorithm>
#include <bit>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <thread>

namespace {
using Clock = std::chrono::steady_clock;
constexpr const wchar_t* kMode = L"GenericPort.Control_SerialPort.wTxModeCode";

struct Register {
    std::string name;
    std::shared_ptr<COPCTag> tag;
};
/// The server leaves a float's halves in the order in which they came.
float Swapped(float v) { return std::bit_cast<float>(std::rotl(std::bit_cast<std::uint32_t>(v), 16)); }

class Run {
public:
    Run() {
        SetPortFile(L"COM1", m_transmitter.port());
        if (FAILED(m_module.Attach(OPCClient::DataAccess, m_component))) std::exit(2);
        for (const auto& node : Items().FindBranch(L"GenericPort.GenericVeyra")->GetChildren())
            if (node->GetName().starts_with(L"sfp4") && m_registers.size() < 60) {
                m_registers.push_back({ToUtf8(node->GetName()), Tag(node->GetItemID())});
                m_transmitter.Set(m_registers.back().name, 1000.0 + double(m_registers.size()));
            }
    }
    void Go(int mode, std::chrono::seconds time) {
        Write(Tag(kMode), LONG(mode));
        for (const auto end = Clock::now() + time; Clock::now() < end; ++m_faults) {
            using M = Misbehaviour;
            m_transmitter.Misbehave({.kind = M::Kind(1 + m_random() % M::Code),
                                     .code = 2,
                                     .delay = std::chrono::milliseconds(100 + m_random() % 900),
                                     .times = int(1 + m_random() % 6)});
            for (int i = 0; i < 3; ++i) {
                if (m_random() % 4)
                    Read(1 + m_random() % 8);
                else
                    WriteOne();
            }
            m_transmitter.Behave();
            int good = Read(1);
            for (; m_suspended; good = Read(1)) std::this_thread::sleep_for(std::chrono::milliseconds(200));
            if (good == 0) ++m_notRecovered;
        }
    }
    int Report() const {
        std::printf(
            "%d faults; values: %d good, %d bad; writes: %d confirmed, %d not\n"
            "wrong values served as good: %d; writes confirmed but not done: %d; first answer after a fault "
            "not served: %d\n",
            m_faults, m_good, m_bad, m_written, m_unwritten, m_wrong, m_lost, m_notRecovered);
        return m_wrong || m_lost || m_notRecovered;
    }

private:
    COPCMemoryAS& Items() { return m_component->GetAddressSpace(); }
    std::shared_ptr<COPCTag> Tag(const CString& id) {
        std::shared_ptr<COPCTag> tag;
        Items().GetTag(id, tag);
        return tag;
    }
    HRESULT Write(const std::shared_ptr<COPCTag>& tag, VARIANT value) {
        const auto operation = m_component->GetScanner().CreateWriteOperation();
        std::vector<HRESULT> errors;
        operation->SetUp(std::vector{COPCItem{tag}});
        operation->Write({&value, 1}, errors);
        return errors.at(0);
    }
    void WriteOne() {
        const Register& r = m_registers[m_random() % m_registers.size()];
        const float value = float(2000 + m_random() % 100000);
        const bool confirmed = Write(r.tag, Swapped(value)) == kAnswered;
        ++(confirmed ? m_written : m_unwritten);
        if (confirmed && m_transmitter.Number(r.name) != value) ++m_lost;
    }
    int Read(std::size_t count) {
        std::vector<const Register*> registers;
        std::vector<COPCItem> items;
        for (std::size_t i = 0; i < count; ++i) {
            registers.push_back(&m_registers[m_random() % m_registers.size()]);
            items.push_back({registers.back()->tag});
        }
        const auto operation = m_component->GetScanner().CreateReadOperation();
        std::vector<OPCITEMSTATE> states;
        std::vector<HRESULT> errors;
        operation->SetUp(items);
        operation->Read(states, errors);
        int good = 0;
        m_suspended = states[0].wQuality == OPC_QUALITY_COMM_FAILURE;
        for (std::size_t i = 0; i < count; ++i) {
            if (states[i].wQuality != OPC_QUALITY_GOOD) continue;
            ++good;
            if (Swapped(states[i].vDataValue.fltVal) != float(m_transmitter.Number(registers[i]->name))) ++m_wrong;
        }
        m_good += good;
        m_bad += int(count) - good;
        return good;
    }

    Transmitter m_transmitter{{.moving = false}};
    CModuleOf<Busgate> m_module;
    std::shared_ptr<COPCComponent> m_component;
    std::vector<Register> m_registers;
    bool m_suspended = false;  ///< after several silences the server leaves the transmitter alone
    std::mt19937 m_random{std::random_device{}()};
    int m_faults = 0, m_good = 0, m_bad = 0, m_wrong = 0, m_written = 0, m_unwritten = 0, m_lost = 0,
        m_notRecovered = 0;
};
}  // namespace

int main(int argc, char** argv) {
    const std::chrono::seconds half(argc > 1 ? std::atoi(argv[1]) / 2 : 30);
    Run run;
    run.Go(int(ModbusMode::Rtu), half);
    run.Go(int(ModbusMode::Ascii), half);
    return run.Report();
}
