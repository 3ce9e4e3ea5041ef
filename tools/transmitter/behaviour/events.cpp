// Events compare a variable with their setpoints; discrete outputs follow what they are assigned to.
#include "tools/transmitter/behaviour/behaviour.h"
#include <cmath>

namespace simulated {
namespace {
// Turns comparisons of process variables into alarms and lets the discrete outputs follow them. In
// Pass the events are set first and Drive comes last, so an output sees the events of the same
// pass; which of these steps run depends on the model. The state registers read the same alarms,
// and so also show what others have set there.
constexpr int kEvent1 = Alarm::A(108), kDiscreteEvents = 5;
constexpr struct {
    std::string_view variable, type, setpoint;
} kEvents[] = {
    {"wnc40137_Event1VariableAssignment", "wnc40139_Event1Type", "sfp40241_Event1Setpoint"},
    {"wnc40138_Event2VariableAssignment", "wnc40140_Event2Type", "sfp40243_Event2Setpoint"},
};
constexpr std::string_view kAssignments[] = {"wnc41151_DiscreteOutput1Assignment", "wnc41153_DiscreteOutput2Assignment",
                                             "wnc41155_DiscreteOutput3Assignment"};

class Events : public Behaviour {
public:
    explicit Events(State& s) : Behaviour(s) {
        ShowStates("Event", kEvent1, 2);
        ShowStates("DiscreteEvent", Alarm::DiscreteEvent1, kDiscreteEvents);
        ShowStates("DiscreteOutput", Alarm::DiscreteOutput1, 3);
    }
    void Pass(double) override {
        const bool isPike = state.model.type == DeviceType::Pike;
        if (state.model.later || isPike)
            for (int i = 0; i < kDiscreteEvents; ++i) alarms.Set(Alarm::DiscreteEvent1 + i, IsDiscreteEventOn(i));
        if (!isPike)
            for (int i = 0; i < 2; ++i) alarms.Set(kEvent1 + i, IsEventOn(i));
        if (!state.model.ostra)
            for (int i = 0; i < 3; ++i) Drive(i);
    }

private:
    // Register names count from 1 and alarms from first, so DiscreteEvent5State reads the fifth
    // alarm, first + 4.
    void ShowStates(const std::string& kind, int first, int count) {
        for (int i = 0; i < count; ++i)
            memory.Live("b1xxxx_" + kind + std::to_string(i + 1) + "State",
                        [=, this] { return alarms.IsActive(first + i); });
    }
    bool IsEventOn(int i) const {
        enum { High = 1, Low };
        // Positive above the setpoint, negative below. Exactly at the setpoint neither type is on.
        const double above = variables.Value(memory.Whole(kEvents[i].variable)) - memory.Number(kEvents[i].setpoint);
        const int type = memory.Whole(kEvents[i].type);
        return (type == High && above > 0) || (type == Low && above < 0);
    }
    bool IsDiscreteEventOn(int i) const {
        // The five discrete events share register names and differ by an index from 0, as in
        // "[2]".
        const auto setting = [&](const std::string& name) {
            return memory.Number(name + "[" + std::to_string(i) + "]");
        };
        const double x = variables.Value(int(setting("wnc40615_ProcessComparatorXVarCode"))),
                     a = setting("sfp40611_ProcessComparatorXSetpointA"),
                     b = setting("sfp40613_ProcessComparatorXSetpointB");
        // In the order of the action codes: above A, below A, between A and B, outside them. The
        // last two include their bounds: with 10 and 20, a value of 20 satisfies both.
        const bool byAction[] = {x > a, x < a, a <= x && x <= b, x <= a || x >= b};
        const auto action = std::size_t(setting("wnc40610_ProcessComparatorXAction"));
        // The check guards the array, so an action beyond 3 leaves the event off.
        return action < std::size(byAction) && byAction[action];
    }
    /// Only when its source changes: a batch's valve and an order set it too.
    void Drive(int output) {
        const bool on = Source(memory.Whole(kAssignments[output]));
        // m_wasOn holds the source's last state, not the output's. An output that was switched by
        // other means therefore keeps its state until the source changes; a source that is off
        // from the start never touches it.
        if (on != m_wasOn[output]) alarms.Set(Alarm::DiscreteOutput1 + output, on);
        m_wasOn[output] = on;
    }
    bool Source(int code) const {
        enum { EitherEvent = 12, DiscreteEvent1 = 57, FlowSwitch = 101, Reverse, Calibration, Fault };  // assumed
        // Codes 57 to 61 map onto five consecutive alarms: 60 is the fourth. The unqualified name
        // is the code from the enum above, the qualified one the alarm.
        if (code >= DiscreteEvent1 && code < DiscreteEvent1 + kDiscreteEvents)
            return alarms.IsActive(Alarm::DiscreteEvent1 + code - DiscreteEvent1);
        switch (code) {
            case Variable::Event1:
            case Variable::Event2:
                return alarms.IsActive(kEvent1 + code - Variable::Event1);
            case EitherEvent:
                return alarms.IsActive(kEvent1) || alarms.IsActive(kEvent1 + 1);
            case FlowSwitch:
                // The sign is dropped, so a slow flow in either direction switches it on.
                return std::abs(variables.Value(memory.Whole("wnc41161_FlowRateSwitchProcessVariable"))) <
                       memory.Number("sfp41159_FlowRateSwitchSetpoint");
            case Reverse:
                return variables.Value(Variable::MassFlow) < 0;
            case Calibration:
                return alarms.IsActive(Alarm::CalibrationInProgress);
            case Fault:
                for (int alarm = 1; alarm < Alarm::A(100); ++alarm)
                    if (alarms.IsActive(alarm)) return true;
        }
        // Codes without a case end here, and so does Fault when no alarm is active.
        return false;
    }
    bool m_wasOn[3] = {};
};
const Offer<Events> offered;
}  // namespace
}  // namespace simulated
