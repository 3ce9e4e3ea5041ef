// Random faults on the line: no wrong value may be served as good, no lost write as done.
#pragma once
#include "server/core/component.h"
#include "server/core/serialport.h"
#include "tools/transmitter/transmitter.h"
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <thread>

struct FaultyValue {
    std::string name;  ///< in the transmitter's memory
    std::shared_ptr<COPCTag> read, write;
};

template <class Module>
class FaultRun {
public:
    /// `decode` makes the transmitter's number of what the server reads, `encode` the other way round.
    FaultRun(TransmitterSettings settings, double (*decode)(const VARIANT&), VARIANT (*encode)(double))
        : transmitter(std::move(settings)), m_decode(decode), m_encode(encode) {
        SetPortFile(L"COM1", transmitter.port());
        if (FAILED(m_module.Attach(OPCClient::DataAccess, m_component))) std::exit(2);
    }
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
    /// `most`: answers in a row that a fault spoils, `latest`: ms.
    void Go(std::chrono::seconds time, int most, int latest) {
        using Clock = std::chrono::steady_clock;
        for (const auto end = Clock::now() + time; Clock::now() < end; ++m_faults) {
            using M = Misbehaviour;
            transmitter.Misbehave({.kind = M::Kind(1 + m_random() % M::Code),
                                   .code = 2,
                                   .delay = std::chrono::milliseconds(100 + m_random() % (latest - 100)),
                                   .times = 1 + int(m_random() % most)});
            for (int i = 0; i < 3; ++i) {
                if (m_random() % 4)
                    Read(1 + m_random() % 8);
                else
                    WriteOne();
            }
            transmitter.Behave();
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

    Transmitter transmitter;
    std::vector<FaultyValue> values;

private:
    void WriteOne() {
        const FaultyValue& v = values[m_random() % values.size()];
        const double value = 2000 + m_random() % 100000;
        const bool confirmed = Write(v.write, m_encode(value)) == 0x00048000;
        ++(confirmed ? m_written : m_unwritten);
        if (confirmed && transmitter.Number(v.name) != value) ++m_lost;
    }
    int Read(std::size_t count) {
        std::vector<const FaultyValue*> asked;
        std::vector<COPCItem> items;
        for (std::size_t i = 0; i < count; ++i) {
            asked.push_back(&values[m_random() % values.size()]);
            items.push_back({asked.back()->read});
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
            if (m_decode(states[i].vDataValue) != transmitter.Number(asked[i]->name)) ++m_wrong;
        }
        m_good += good;
        m_bad += int(count) - good;
        return good;
    }

    double (*m_decode)(const VARIANT&);
    VARIANT (*m_encode)(double);
    Module m_module;
    std::shared_ptr<COPCComponent> m_component;
    bool m_suspended = false;  ///< after several silences the server leaves the transmitter alone
    std::mt19937 m_random{std::random_device{}()};
    int m_faults = 0, m_good = 0, m_bad = 0, m_wrong = 0, m_written = 0, m_unwritten = 0, m_lost = 0,
        m_notRecovered = 0;
};

/// How long to run: the program's argument, or a minute.
inline std::chrono::seconds RunTime(int argc, char** argv) {
    return std::chrono::seconds(argc > 1 ? std::atoi(argv[1]) : 60);
}
