// A real transmitter needn't keep its values where no manual has told us to look, nor send them in our order.
#include "catalogue/registernumbers.h"
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
class Strangers : public Behaviour {
public:
    explicit Strangers(State& s) : Behaviour(s) {
        OnOrder("strangers", "on: registers whose numbers are open or assumed hold something else",
                [this](std::istream&) {
                    for (const OpenRegister& r : OpenRegisters())
                        if (FormOf(r.name) != Form::Text)
                            memory.Live(r.name,
                                        [isFloat = FormOf(r.name) == Form::Float] { return isFloat ? 987.625 : 61; });
                    return true;
                });
        OnOrder("answer", "COMMAND FIELD...: the answer to that HART command has these fields, in this order",
                [this](std::istream& words) {
                    int command = 0;
                    return words >> command && std::getline(words >> std::ws, state.answers[command]);
                });
    }
};
const Offer<Strangers> offered;
}  // namespace
}  // namespace simulated
