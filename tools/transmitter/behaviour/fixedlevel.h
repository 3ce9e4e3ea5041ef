// The level at which an output is fixed, if it is.
#pragma once
#include "tools/transmitter/behaviour/behaviour.h"
#include <cmath>
#include <optional>

namespace simulated {
// Holds the optional level of one output together with the alarm that tells it is fixed. Take is
// the way in for commands and for the register alike, and changes both at once; power-up releases
// them. Owners read level directly, and empty means that the output follows its variable.
class FixedLevel {
public:
    FixedLevel(State& state, int alarm, double lowest, double highest)
        : m_state(state), m_alarm(alarm), m_lowest(lowest), m_highest(highest) {
        state.powerUps.push_back([this] { Release(); });
    }
    // The callback in powerUps keeps a pointer to this object, which a copy would not share.
    FixedLevel(const FixedLevel&) = delete;
    /// Tarn is released by one particular NaN, the others by 0. Gives the HART response code.
    int Take(ByteView bytes, bool nanReleases) {
        constexpr int kTooLarge = 3, kTooSmall = 4;
        const double wanted = FloatOf(bytes);
        // Compares the bytes, since a NaN equals nothing, itself included.
        const bool releases = nanReleases ? WholeOf(bytes) == 0x7FA00000 : wanted == 0;
        // A NaN that doesn't release fails the range and isn't below the lowest, so it counts as
        // too large.
        if (!releases && !IsInRange(wanted)) return wanted < m_lowest ? kTooSmall : kTooLarge;
        level = releases ? std::nullopt : std::optional(wanted);
        m_state.alarms.Set(m_alarm, !releases);
        return 0;
    }
    int Take(ByteView bytes) { return Take(bytes, IsTarn()); }
    void OfferRegister(const std::string& name) {
        m_state.memory.OnWrite(name, [this](double wanted, int) {
            return IsInRange(wanted) || (IsTarn() ? std::isnan(wanted) : !wanted);
        });
        m_state.memory.Convert(
            name, [this](int) { return BytesOfFloat(level.value_or(0)); }, [this](int, ByteView b) { Take(b); });
    }
    bool IsTarn() const { return m_state.model.type == DeviceType::Tarn; }
    std::optional<double> level;

private:
    void Release() {
        level.reset();
        m_state.alarms.Set(m_alarm, false);
    }
    bool IsInRange(double wanted) const { return wanted >= m_lowest && wanted <= m_highest; }
    State& m_state;
    const int m_alarm;
    const double m_lowest, m_highest;
};
}  // namespace simulated
