// Its power fails for a while: what it was doing ends, and what it was set to stays.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
class Power : public Behaviour {
public:
    explicit Power(State& s) : Behaviour(s) {
        OnOrder("restart", "SECONDS: its power fails, and it hears nothing for so long", [this](std::istream& words) {
            double seconds = 0;
            if (!(words >> seconds)) return false;
            m_readyAt = state.seconds + seconds;
            for (const auto& forget : state.powerUps) forget();
            alarms.Tell(Alarm::PowerReset, true);
            return true;
        });
    }
    bool Hears(const Request&) override { return state.seconds >= m_readyAt; }

private:
    double m_readyAt = 0;
};
const Offer<Power> offered;
}  // namespace
}  // namespace simulated
