// Some transmitters are busy for a while after each write.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
// Makes the transmitter busy after writes: the order sets how long and for what, and Hears works
// out state.busy anew at each request from the time of the last write.
class Storing : public Behaviour {
public:
    explicit Storing(State& s) : Behaviour(s) {
        OnOrder("storing", "SECONDS [writes]: it is busy for so long after each write, or only for writes; 0: never",
                [this](std::istream& words) {
                    std::string only;
                    if (!(words >> m_time)) return false;
                    words >> only;
                    m_whileStoring = only.empty() ? State::Busy::Wholly : State::Busy::ForWrites;
                    return only.empty() || only == "writes";
                });
    }
    bool Hears(const Request&) override {
        // After "storing 2" and a write at second 10, requests before second 12 find it busy. It
        // still hears them; only state.busy tells how they fare.
        state.busy = state.seconds < state.lastWrite + m_time ? m_whileStoring : State::Busy::No;
        return true;
    }

private:
    double m_time = 0;
    State::Busy m_whileStoring{};
};
const Offer<Storing> offered;
}  // namespace
}  // namespace simulated
