// Sensor simulation: mass flow, temperature and density are made up. What is derived from them stays as measured.
#include "tools/transmitter/behaviour/behaviour.h"
#include <cmath>
#include <numbers>

namespace simulated {
namespace {
constexpr int kFixed = 1, kTriangular = 2;  // any other code is a sine

constexpr struct Wave {
    int variable;
    std::string_view form, fixed, minimum, maximum, period;
} kWaves[] = {
    {Variable::MassFlow, "wnc43171_MassFlowWaveformCode", "sfp43175_SimModeFixedValue_MassFlow",
     "sfp43177_MinSineTriWaveAmp_MassFlow", "sfp43179_MaxSineTriWaveAmp_MassFlow",
     "sfp43181_SineTriWavePeriod_MassFlow"},
    {Variable::Temperature, "wnc43172_LineTempWaveformCode", "sfp43183_SimModeFixedValue_LineTemp",
     "sfp43185_MinSineTriWaveAmp_LineTemp", "sfp43187_MaxSineTriWaveAmp_LineTemp",
     "sfp43189_SineTriWavePeriod_LineTemp"},
    {Variable::Density, "wnc43173_DensityWaveformCode", "sfp43191_SimModeFixedValue_Density",
     "sfp43193_MinSineTriWaveAmp_Density", "sfp43195_MaxSineTriWaveAmp_Density", "sfp43197_SineTriWavePeriod_Density"},
};

class WaveForms : public Behaviour {
public:
    explicit WaveForms(State& s) : Behaviour(s) {
        for (const Wave& wave : kWaves) variables.Replace(wave.variable, [this, &wave] { return ValueOf(wave); });
    }

private:
    std::optional<double> ValueOf(const Wave& wave) const {
        if (!memory.Whole("b00255_EnableSimulationMode")) return {};
        const int form = memory.Whole(wave.form);
        if (form == kFixed) return memory.Number(wave.fixed);
        const double period = memory.Number(wave.period);
        const double phase = period > 0 ? std::fmod(state.seconds / period, 1) : 0;
        const double height =
            form == kTriangular ? 1 - std::abs(2 * phase - 1) : (1 - std::cos(2 * std::numbers::pi * phase)) / 2;
        return std::lerp(memory.Number(wave.minimum), memory.Number(wave.maximum), height);
    }
};
const Offer<WaveForms> offered;
}  // namespace
}  // namespace simulated
