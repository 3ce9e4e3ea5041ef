// The clock that people set.
#include "tools/transmitter/behaviour/behaviour.h"
#include <algorithm>

namespace simulated {
namespace {
// Counts the seconds register on by one with each request, once the order has set m_runs. It stops
// at 59 and carries nothing into the minutes, so it stays there until the register is set anew.
class Clock : public Behaviour {
public:
    explicit Clock(State& s) : Behaviour(s) {
        OnOrder("clock", "on: its clock goes on, by a second with each request",
                [this](std::istream&) { return m_runs = true; });
    }
    bool Hears(const Request&) override {
        if (m_runs) memory.Set(kSecond, std::min(memory.Number(kSecond) + 1, 59.0));
        return true;
    }

private:
    static constexpr std::string_view kSecond = "w41215_RTCSecond";
    bool m_runs = false;
};
const Offer<Clock> offered;
}  // namespace
}  // namespace simulated
