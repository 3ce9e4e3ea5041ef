// What flows through the simulated sensor.
#pragma once
#include <chrono>
#include <map>
#include <optional>

class Process {
public:
    using Clock = std::chrono::steady_clock;
    explicit Process(bool moving) : m_moving(moving) {}

    double Value(int variable) const;  ///< by its code, in its unit; 0 for a variable that doesn't exist
    int Unit(int variable) const;      ///< HART unit code, 250 for a variable that doesn't exist
    void SetUnit(int variable, int unit);
    void Hold(int variable, double value) { m_held[variable] = value; }

    void Advance(Clock::time_point now);  ///< time passes, totals grow
    void Push(std::chrono::milliseconds by) { m_pushed += by; }
    void ControlTotals(int code);  ///< as HART command 146 numbers it
    void ResetTotals(bool inventories);
    void StartZeroing(Clock::time_point now) { m_zeroedAt = now + m_pushed + std::chrono::seconds(2); }
    void StopZeroing() { m_zeroedAt = {}; }
    bool IsZeroing() const { return m_now < m_zeroedAt; }

private:
    double Present(int variable) const;  ///< in the variable's first unit
    bool m_moving, m_counting = true;
    Clock::time_point m_start = Clock::now(), m_now = m_start, m_zeroedAt;
    std::map<int, double> m_held, m_totals;  // by variable code
    std::map<int, int> m_units;
    std::chrono::milliseconds m_pushed{0};
};
