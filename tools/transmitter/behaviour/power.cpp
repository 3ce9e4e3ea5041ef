// Its power fails for a while: what it was doing ends, and what it was set to stays.
#include "tools/transmitter/behaviour/behaviour.h"
#include <utility>

namespace simulated {
namespace {
// Plays a power failure: the order sets its time, Pass notices when that has come, runs what is
// registered in state.powerUps and tells the alarm, and Hears stays deaf until m_readyAt.
class Power : public Behaviour {
public:
    explicit Power(State& s) : Behaviour(s) {
        OnOrder("restart", "SECONDS [LATER]: its power fails, now or so much later, and it hears nothing for so long",
                [this](std::istream& words) {
                    double later = 0;
                    if (!(words >> m_lasts)) return false;
                    words >> later;
                    m_failsAt = state.seconds + later;
                    // Without LATER the failure is due already, so it happens here and doesn't
                    // wait for the next tick.
                    Pass(0);
                    return true;
                });
    }
    void Pass(double) override {
        if (!m_failsAt || state.seconds < *m_failsAt) return;
        // Counted from the planned moment, not from this call: "restart 5 10" at second 100 fails
        // at 110 and hears again from 115.
        m_readyAt = *std::exchange(m_failsAt, std::nullopt) + m_lasts;
        for (const auto& forget : state.powerUps) forget();
        alarms.Tell(Alarm::PowerReset, true);
    }
    bool Hears(const Request&) override { return state.seconds >= m_readyAt; }

private:
    double m_lasts = 0, m_readyAt = 0;
    std::optional<double> m_failsAt;
};
const Offer<Power> offered;
}  // namespace
}  // namespace simulated
