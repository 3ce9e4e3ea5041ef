// The frequency output follows its flow, by one of three ways of scaling, unless it is fixed.
#include "tools/transmitter/behaviour/fixedlevel.h"
#include <algorithm>
#include <cmath>

namespace simulated {
namespace {
class Frequency : public Behaviour {
public:
    explicit Frequency(State& s) : Behaviour(s) {
        for (const char* name : {"sfpFrequency", "sfp3xxxx_FrequencyLevel"})
            memory.Live(name, [this] { return m_fixed.level.value_or(Hertz()); });
        m_fixed.OfferRegister("sfp40147_FixedFrequency");
        OnCommand(HartSet::C145_EnterExitFixedFrequencyMode, [this](const Fields& f) {
            return m_fixed.Take(f.bytes.at("sfpFrequencyOutput"), m_fixed.IsTarn() && state.settings.revision >= 30);
        });
    }

private:
    static constexpr double kHighest = 15000;
    double Hertz() const {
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
    FixedLevel m_fixed{state, Alarm::A(111), 0, kHighest};
};
const Offer<Frequency> offered;
}  // namespace
}  // namespace simulated
