// The transmitter's answers to HART commands, without frames: request data in, response code and data out.
#pragma once
#include "catalogue/hartcatalogue.h"
#include "tools/transmitter/behaviour/process.h"
#include "tools/transmitter/line/wire.h"
#include <map>
#include <optional>
#include <utility>

class HartCommands {
public:
    struct Answer {
        std::uint8_t code = 0;  ///< the response code
        Bytes data = {};
    };
    HartCommands(ModelFacts model, Process& process);
    Answer Execute(int command, ByteView request);

    /// A field's bytes on the wire. The key of one of several is "byCutoffTypeCode=1 sfpLowFlowCutoff".
    Bytes Load(const std::string& key) const;
    void Store(const std::string& key, Bytes value) { m_values[key] = std::move(value), m_changed = true; }
    bool TakeChange() { return std::exchange(m_changed, false); }  ///< was anything stored since the last time?
    int Number(const std::string& key) const { return int(WholeOf(Load(key))); }

private:
    using Fields = std::map<std::string, Bytes>;
    const HartRow* FindRow(int command, std::size_t size, Answer& refusal) const;
    std::string SelectorOf(const HartRow&, const Fields& request) const;
    Bytes Value(const std::string& name, const Fields& request, const std::string& selector) const;
    std::optional<Bytes> Live(const std::string& name, int selected) const;
    void Act(int command, const Fields& request);
    Answer ReadVariables(ByteView codes) const;
    Answer ReadOutputs(ByteView numbers) const;
    int Assigned(int output) const;  ///< the variable behind output 0 (primary) to 3
    double Percent(int output) const;
    double Current(int output) const;

    ModelFacts m_model;
    Process& m_process;
    std::multimap<int, const HartRow*> m_rows;  // by command; several where item sets differ
    std::map<std::string, Bytes> m_values;
    bool m_changed = false;
    std::map<int, double> m_fixed;  // milliamperes of fixed outputs
};
