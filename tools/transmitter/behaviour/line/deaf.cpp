// A transmitter, or its adapter, that hears nothing while it turns round after an answer.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
class Deaf : public Behaviour, Neighbour {
public:
    explicit Deaf(State& s) : Behaviour(s) {
        state.neighbours.push_back(this);
        OnOrder("deaf", "MS: so long after each answer it hears no request", [this](std::istream& words) {
            int ms = 0;
            if (!(words >> ms)) return false;
            m_time = std::chrono::milliseconds(ms);
            return true;
        });
    }
    bool IsOn(int) const override { return false; }
    void Hear(const Transmission& t) override {
        if (t.sender) m_answered = t.End();
    }
    bool Hears(const Request& r) override { return m_time.count() == 0 || r.begun >= m_answered + m_time; }

private:
    std::chrono::milliseconds m_time{};
    Transmission::Clock::time_point m_answered;
};
const Offer<Deaf> offered;
}  // namespace
}  // namespace simulated
