// What a transmitter's status tells, by the codes of its alarm table.
#pragma once
#include <map>
#include <optional>
#include <set>

namespace simulated {
namespace Alarm {
/// The code of "A105": those from A100 on follow the first 39.
constexpr int A(int number) { return number < 100 ? number : number - 60; }
enum : int {
    CalibrationInProgress = A(104),
    BurstMode = A(106),
    PowerReset = A(107),
    SimulationMode = A(132),
    // States with a bit in the status, under codes of our own; the next ones of each kind follow
    DiscreteEvent1 = 201,
    DiscreteOutput1 = 211,
    DiscreteInput1 = 221,
    Batching = 231,
    BatchEndWarning,
    BatchPump,
    PrimaryValve,
    SecondaryValve,
};
}  // namespace Alarm

class Alarms {
public:
    void Set(int code, bool active) { Change(m_caused, code, active); }  ///< by a behaviour
    void Tell(int code, bool active) { Change(m_told, code, active); }   ///< from outside, whatever the behaviours say
    void Acknowledge(int code) { m_unacknowledged.erase(code); }
    /// For a fixed output's state: it holds over both, until nothing is given.
    void Override(int code, std::optional<bool> active) { m_overrides[code] = active; }
    bool IsActive(int code) const {
        const auto fixed = m_overrides.find(code);
        if (fixed != m_overrides.end() && fixed->second) return *fixed->second;
        return m_caused.contains(code) || m_told.contains(code);
    }
    bool IsAcknowledged(int code) const { return !m_unacknowledged.contains(code); }

private:
    void Change(std::set<int>& source, int code, bool active) {
        if (active && !IsActive(code)) m_unacknowledged.insert(code);
        if (active)
            source.insert(code);
        else
            source.erase(code);
    }
    std::set<int> m_caused, m_told, m_unacknowledged;
    std::map<int, std::optional<bool>> m_overrides;
};
}  // namespace simulated
