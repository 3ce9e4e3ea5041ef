// In burst mode it sends by itself whenever a modem's line is silent, in turn to either master.
#include "tools/transmitter/behaviour/behaviour.h"
#include "tools/transmitter/behaviour/line/modem.h"

namespace simulated {
namespace {
class Burst : public Behaviour, Neighbour {
public:
    explicit Burst(State& s) : Behaviour(s) {
        state.neighbours.push_back(this);
        OnOrder("burst", "on|off: burst mode; it sends by itself on a modem's line", [this](std::istream& words) {
            std::string mode;
            if (!(words >> mode) || (mode != "on" && mode != "off")) return false;
            memory.Set("b00083_EnableHARTBurstMode", mode == "on");
            return true;
        });
    }
    bool IsOn(int speed) const override { return speed == kModemSpeed && state.IsBursting(); }
    Bytes Speak(const SharedLine& line) override {
        if (line.Silence() < kTurn) return {};
        constexpr int kReadVariables = 33;
        Request request{Protocol::Hart, state.HartAddress(), memory.Whole("wnc41165_BurstCommand"), {}, line.Speed()};
        for (int i = 1; request.command == kReadVariables && i <= 4; ++i)
            request.data.push_back(
                std::uint8_t(memory.Whole("wnc" + std::to_string(41168 + i) + "_BurstVariable" + std::to_string(i))));
        m_toPrimary = !m_toPrimary;
        if (m_toPrimary) request.address[0] |= kToPrimary;
        return HartBurst(state.answer(request));
    }

private:
    bool m_toPrimary = false;
};
const Offer<Burst> offered;
}  // namespace
}  // namespace simulated
