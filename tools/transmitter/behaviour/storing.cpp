// Some transmitters are busy for a while after each write.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
class Storing : public Behaviour {
public:
    explicit Storing(State& s) : Behaviour(s) {
        OnOrder("storing", "SECONDS: it is busy for so long after each write; 0: never",
                [this](std::istream& words) { return bool(words >> m_time); });
    }
    bool Hears(const Request&) override {
        state.isBusy = state.seconds < state.lastWrite + m_time;
        return true;
    }

private:
    double m_time = 0;
};
const Offer<Storing> offered;
}  // namespace
}  // namespace simulated
