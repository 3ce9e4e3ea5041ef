/*
 * Builds the state that one transmitter's behaviours share, and turns their handlers into entries
 * of its command table, memory and orders.
 */
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
State::State(const TransmitterSettings& s) : settings(s), model(factsOf(s.type, s.revision)), memory(s.type) {}

Bytes State::HartAddress() const {
    Bytes address{std::uint8_t(memory.Whole("byMfgIDCode") & 0x3F), std::uint8_t(memory.Whole("byMfgDevTypeCode"))};
    Append(address, BytesOf(WholeOf(memory.Load("dwDeviceID")), 3));
    return address;
}

// A model without this command gets no handler. Several behaviours may handle the same number.
void Behaviour::OnCommand(HartSet set, std::function<int(const Fields&)> act) {
    if (const HartRow* form = formOf(set, state.model)) state.commands.emplace(form->number(), std::move(act));
}
void Behaviour::OnCoil(std::string_view name, std::function<void()> act) {
    memory.Live(name, [] { return 0; });
    memory.OnWrite(name, [act](double on, int) {
        if (on != 0) act();
        return true;
    });
}
void Behaviour::OnOrder(const std::string& word, std::string help, std::function<bool(std::istream&)> obey) {
    state.orders[word] = {std::move(help), std::move(obey)};
}

// A static inside the function exists by its first use, whichever file's Offer is constructed
// first.
std::vector<BehaviourMaker>& AllBehaviours() {
    static std::vector<BehaviourMaker> all;
    return all;
}
}  // namespace simulated
