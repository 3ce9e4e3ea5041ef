// One thing that a transmitter does. A new one is a file like totals.cpp, and its line in CMakeLists.txt.
#pragma once
#include "catalogue/hartcatalogue.h"
#include "tools/transmitter/line/frames.h"
#include "tools/transmitter/line/neighbour.h"
#include "tools/transmitter/state/alarms.h"
#include "tools/transmitter/state/variables.h"
#include "tools/transmitter/transmitter.h"
#include <istream>

namespace simulated {
/// The request of a HART command.
struct Fields {
    std::map<std::string, Bytes> bytes;
    int Whole(const std::string& name) const { return int(WholeOf(bytes.at(name))); }
    double Float(const std::string& name) const { return FloatOf(bytes.at(name)); }
};

/// What the behaviours and both protocols share.
struct State {
    explicit State(const TransmitterSettings&);
    const TransmitterSettings settings;
    const ModelFacts model;
    Memory memory;
    Variables variables{memory};
    Alarms alarms;
    double seconds = 0;                                         ///< its clock, from its start
    std::map<std::string, std::function<SettingUnit()>> units;  ///< of settings
    std::vector<std::string> strangeUnits;                      ///< see Transmitter::strangeUnits

    std::multimap<int, std::function<int(const Fields&)>> commands;
    std::map<int, std::string> answers;  ///< of HART commands that have their fields in another order
    std::set<int> lacking;               ///< variables that it doesn't know, by code
    struct Order {
        std::string help;
        std::function<bool(std::istream&)> obey;
    };
    std::map<std::string, Order> orders;
    double lastWrite = -1e9;                           ///< when it took one
    enum class Busy { No, ForWrites, Wholly } busy{};  ///< refuses the request that it has just heard
    std::vector<std::function<void()>> powerUps;       ///< what ends when its power fails

    bool echoes = false;  ///< the other master's adapter: it hears what it sends
    std::vector<Neighbour*> neighbours;
    std::function<Bytes(const Request&)> answer;  ///< to another master's; empty while it hears nothing
    Bytes HartAddress() const;                    ///< the long one, without the bits of master and burst mode
    bool IsBursting() const { return memory.Whole("b00083_EnableHARTBurstMode"); }
};

/// Its constructor says what it reacts to (`OnCommand`, `OnCoil`, `memory.OnWrite`, `OnOrder`) and what it shows
/// (`memory.Live`, `variables.Define`). Behaviours are built in any order, and know each other only through the state.
class Behaviour {
public:
    explicit Behaviour(State& s) : state(s), memory(s.memory), variables(s.variables), alarms(s.alarms) {}
    Behaviour(const Behaviour&) = delete;
    virtual ~Behaviour() = default;
    /// Before every request and every look of a test, also with 0. A pushed clock comes in steps of 0.1 s, or in 1000.
    virtual void Pass(double /*seconds*/) {}
    virtual bool Hears(const Request&) { return true; }  ///< false: the transmitter is silent

protected:
    /// Called before the command's fields are stored. Gives the response code: any but 0 refuses the command.
    void OnCommand(HartSet, std::function<int(const Fields&)>);
    /// A coil that acts when it is switched on, and is off again at once.
    void OnCoil(std::string_view name, std::function<void()>);
    void OnPowerUp(std::function<void()> forget) { state.powerUps.push_back(std::move(forget)); }
    /// "alarm 3" from `Transmitter::Tell`, `--alarm 3` as an option. `obey` reads the rest; false: not understood.
    void OnOrder(const std::string& word, std::string help, std::function<bool(std::istream&)> obey);

    State& state;
    Memory& memory;
    Variables& variables;
    Alarms& alarms;
};

using BehaviourMaker = std::unique_ptr<Behaviour> (*)(State&);
std::vector<BehaviourMaker>& AllBehaviours();

/// `const Offer<Totals> offered;` gives every transmitter that behaviour.
template <class Kind>
struct Offer {
    Offer() {
        AllBehaviours().push_back([](State& s) -> std::unique_ptr<Behaviour> { return std::make_unique<Kind>(s); });
    }
};
}  // namespace simulated
