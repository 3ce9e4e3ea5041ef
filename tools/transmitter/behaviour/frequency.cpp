// The frequency output follows its flow, by one of three ways of scaling.
#include "tools/transmitter/behaviour/behaviour.h"
#include <algorithm>
#include <cmath>

namespace simulated {
namespace {
class Frequency : public Behaviour {
public:
    explicit Frequency(State& s) : Behaviour(s) {
        for (const char* name : {"sfpFrequency", "sfp3xxxx_FrequencyLevel"})
            memory.Live(name, [this] { return Hertz(); });
    }

private:
    double Hertz() const {
        constexpr double kHighest = 15000;
        const double hertz = std::abs(Scaled(Flow()));
        return std::isfinite(hertz) ? std::min(hertz, kHighest) : 0;
    }
    /// A total's pulses come at the rate of its flow.
    int Flow() const {
        const int code = memory.Whole("wnc40014_FreqPulseOutputVariableCode");
        if (code == Variable::MassTotal) return Variable::MassFlow;
        return code == Variable::VolumeTotal ? Variable::VolumeFlow : code;
    }
    double Scaled(int flow) const {
        enum { PulsesPerUnit = 1, UnitsPerPulse };
        switch (memory.Whole("wnc41108_FrequencyOutputScalingMethod")) {
            case PulsesPerUnit:
                return variables.PerSecond(flow) * memory.Number("sfp41101_FrequencyOutputPulsesPerUnit");
            case UnitsPerPulse:
                return variables.PerSecond(flow) / memory.Number("sfp41103_FrequencyOutputUnitsPerPulse");
            default:
                return variables.Value(flow) * memory.Number("sfp40223_FrequencyOutputFrequency") /
                       memory.Number("sfp40225_FrequencyOutputFlowrate");
        }
    }
};
const Offer<Frequency> offered;
}  // namespace
}  // namespace simulated
