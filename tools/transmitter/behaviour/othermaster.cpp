// Another master on the line, at the worst moment.
#include "tools/transmitter/behaviour/behaviour.h"
#include <utility>

namespace simulated {
namespace {
class OtherMaster : public Behaviour {
public:
    explicit OtherMaster(State& s) : Behaviour(s) {
        OnOrder("meanwhile", "REGISTER VALUE OTHER: another master sets it just before OTHER is written next",
                [this](std::istream& words) {
                    std::string what, other;
                    double value = 0;
                    if (!(words >> what >> value >> other)) return false;
                    memory.BeforeWrite(other, [=, this, isDue = true]() mutable {
                        if (std::exchange(isDue, false)) memory.Set(what, value);
                    });
                    return true;
                });
    }
};
const Offer<OtherMaster> offered;
}  // namespace
}  // namespace simulated
