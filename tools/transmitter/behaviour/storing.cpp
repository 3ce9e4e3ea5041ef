// Some transmitters are busy for a while after each Modbus write.
#include "tools/transmitter/behaviour/behaviour.h"
#include "tools/transmitter/modbus/registers.h"

namespace simulated {
namespace {
class Storing : public Behaviour {
public:
    explicit Storing(State& s) : Behaviour(s) {
        OnOrder("storing", "SECONDS: it is busy for so long after each Modbus write; 0: never",
                [this](std::istream& words) { return bool(words >> m_time); });
    }
    bool Hears(const Request& r) override {
        const bool isModbus = r.protocol != Protocol::Hart;
        state.isBusy = isModbus && state.seconds < m_until;
        if (isModbus && !state.isBusy && RangeOf(r.data).writes) m_until = state.seconds + m_time;
        return true;
    }

private:
    double m_time = 0, m_until = 0;
};
const Offer<Storing> offered;
}  // namespace
}  // namespace simulated
