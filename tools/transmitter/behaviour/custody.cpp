// Custody transfer, an option. Its switch takes two codes, which ./run enters in the settings.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
class Custody : public Behaviour {
public:
    explicit Custody(State& s) : Behaviour(s) {
        constexpr std::string_view kOptions = "wbf45000_FeatureKeyCode";
        constexpr int kInstalled = 1, kEnable = 2468, kDisable = 1357;
        OnOrder("custody", "installed: gives it the option of custody transfer", [=, this](std::istream& words) {
            if (std::string word; !(words >> word) || word != "installed") return false;
            memory.Set(kOptions, memory.Whole(kOptions) | kInstalled);
            return true;
        });
        memory.OnWrite("wnc45003_CustodyTransferSecuritySwitch", [=, this](double code, int) {
            return memory.Whole(kOptions) & kInstalled && (code == kEnable || code == kDisable);
        });
    }
};
const Offer<Custody> offered;
}  // namespace
}  // namespace simulated
