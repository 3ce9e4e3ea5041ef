// The whole transmitter behind its line: requests in, answers out.
#pragma once
#include "tools/transmitter/line/frames.h"
#include "tools/transmitter/behaviour/links.h"
#include "tools/transmitter/transmitter.h"
#include <random>

class Device {
public:
    explicit Device(const TransmitterSettings&);

    struct Reply {
        Bytes bytes;
        std::chrono::milliseconds delay{0};
    };
    std::optional<Reply> Answer(Request);  ///< nothing for another's request, or out of spite

    Misbehaviour misbehaviour;
    bool refusesWrites = false;
    std::vector<ReceivedRequest> received;
    Process process;
    Snapshot TakeSnapshot();
    void Scramble();
    Bytes Load(std::string_view name);
    void Store(std::string_view name, Bytes);

private:
    bool IsFor(const Request&) const;
    Bytes Encode(const Request&, int refusal);
    std::optional<Misbehaviour> Misbehave(const ReceivedRequest&);
    HartCommands m_hart;
    Registers m_registers;
    Links m_links;
    int m_slaveAddress;
    std::minstd_rand m_random;
};

/// The register that a name stands for; type 0 for a HART field.
RegisterFacts RegisterNamed(std::string_view name);
