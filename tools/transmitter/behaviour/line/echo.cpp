// An adapter that hands back what it sends.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
class Echo : public Behaviour {
public:
    explicit Echo(State& s) : Behaviour(s) {
        OnOrder("echo", "on|off: the adapter at the other end hears what it sends", [this](std::istream& words) {
            std::string mode;
            if (!(words >> mode) || (mode != "on" && mode != "off")) return false;
            state.echoes = mode == "on";
            return true;
        });
    }
};
const Offer<Echo> offered;
}  // namespace
}  // namespace simulated
