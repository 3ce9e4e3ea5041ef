// Discrete outputs that are fixed, and what arrives at the inputs.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
// Lets a discrete output be held on or off by a HART command or a register, and sets the states
// and frequency seen at the inputs. Both ways of fixing an output end in Fix, which overrides the
// output's state and raises the alarm listed here at the same index, so the entries must stay in
// output order. Power-up releases all three outputs.
constexpr int kFixedAlarms[] = {Alarm::A(118), Alarm::A(119), Alarm::A(122)};

class LoopTests : public Behaviour {
public:
    explicit LoopTests(State& s) : Behaviour(s) {
        OnCommand(HartSet::C174_EnterExitFixedDiscreteOutputMode, [this](const Fields& f) {
            constexpr int kInvalidSelection = 2;
            return Fix(f.Whole("byDiscreteOutputIndex"), f.Whole("byDiscreteOutputState")) ? 0 : kInvalidSelection;
        });
        // Registers count from 1 and Fix from 0. The index is copied into each function, as the
        // loop variable is gone when a write arrives.
        for (int i = 0; i < 3; ++i)
            memory.OnWrite("w4xxxx_FixedDiscreteOutput" + std::to_string(i + 1),
                           [=, this](double wanted, int) { return Fix(i, int(wanted)); });
        OnPowerUp([this] {
            for (int i = 0; i < 3; ++i) Fix(i, kReleased);
        });
        for (const char* name : {"wInputFrequency", "sfp3xxxx_InputFrequency"})
            memory.Live(name, [this] { return InputHertz(); });
        OnOrder("input", "NUMBER STATE: switches discrete input 1 or 2 on (1) or off (0)", [this](std::istream& words) {
            int number = 0;
            bool on = false;
            // Reading into a bool accepts just 0 or 1, so any other state refuses the order before
            // an alarm is touched.
            if (!(words >> number >> on) || number < 1 || number > 2) return false;
            alarms.Tell(Alarm::DiscreteInput1 + number - 1, on);
            return true;
        });
        OnOrder("channels", "B C: their uses: 1 frequency, 3 mA, 4 discrete output, 5 discrete input",
                [this](std::istream& words) {
                    int b = 0, c = 0;
                    // Both numbers are read before either is stored, so an incomplete order
                    // changes neither channel.
                    if (!(words >> b >> c)) return false;
                    memory.Set("wnc41167_OutputChannelBTypeAssignment", b);
                    memory.Set("wnc41168_OutputChannelCTypeAssignment", c);
                    return true;
                });
    }

private:
    static constexpr int kReleased = 255;
    // States 0 and 1 hold the output off or on, and 255 releases it; other states above 1 and
    // outputs above 2 are refused with nothing changed.
    bool Fix(int output, int wanted) {
        if (output > 2 || (wanted > 1 && wanted != kReleased)) return false;
        // Off and released must stay distinct: 0 becomes an optional that holds false, while 255
        // becomes an empty one.
        alarms.Override(Alarm::DiscreteOutput1 + output,
                        wanted == kReleased ? std::nullopt : std::optional<bool>(wanted));
        alarms.Set(kFixedAlarms[output], wanted != kReleased);
        return true;
    }
    // Scales the flow to the configured pair of flow and frequency: a flow of 50, with 100 set to
    // give 1000 Hz, is 500 Hz. A full flow of 0 or less yields 0 and avoids the division.
    double InputHertz() const {
        const double fullFlow = memory.Number("sfp41225_FrequencyInputFlowrate");
        return fullFlow <= 0 ? 0
                             : variables.Value(Variable::FrequencyInputFlow) / fullFlow *
                                   memory.Number("sfp41223_FrequencyInputFrequency");
    }
};
const Offer<LoopTests> offered;
}  // namespace
}  // namespace simulated
