// The two milliamp outputs follow their variables unless they are fixed.
#include "tools/transmitter/behaviour/behaviour.h"
#include <algorithm>

namespace simulated {
namespace {
constexpr struct {
    std::string_view variable, at4, at20;
} kOutputs[] = {
    {"wnc40012_PrimaryMAOVariableCode", "sfp40211_PrimaryVariableAt4mA", "sfp40209_PrimaryVariableAt20mA"},
    {"wnc40013_SecondaryVariableCodeHART", "sfp40221_SecondaryVariableAt4mA", "sfp40219_SecondaryVariableAt20mA"},
};

class Currents : public Behaviour {
public:
    explicit Currents(State& s) : Behaviour(s) {
        constexpr int kMilliampere = 39, kNotUsed = 250;
        for (const char* name : {"sfpPVCurrent", "sfpPVAnalogOutDataValue", "sfp3xxxx_Milliamp1Level"})
            memory.Live(name, [this] { return Current(1); });
        memory.Live("sfp3xxxx_Milliamp2Level", [this] { return Current(2); });
        memory.Live("sfpPVPercentRange", [this] { return Percent(1); });
        memory.Live("byPVAnalogOutUnitsCode", [] { return kMilliampere; });
        memory.LiveEach("byAnalogOutNumCode=* sfpAnalogOutLevel", [this](int n) { return Exists(n) ? Current(n) : 0; });
        memory.LiveEach("byAnalogOutNumCode=* sfpAnalogOutPercentRange",
                        [this](int n) { return Exists(n) ? Percent(n) : 0; });
        memory.LiveEach("byAnalogOutNumCode=* byAnalogOutUnitsCode",
                        [](int n) { return Exists(n) ? +kMilliampere : +kNotUsed; });
        OnCommand(HartSet::C040_EnterExitFixedPVCurrentMode,
                  [this](const Fields& f) { return Fix(1, f.Float("sfpFixedPVCurrentLevel")); });
        OnCommand(HartSet::C066_EnterExitFixedAnalogOutMode, [this](const Fields& f) {
            return Fix(f.Whole("byAnalogOutNumCode"), f.Float("sfpFixedAnalogOutLevel"));
        });
    }

private:
    static bool Exists(int number) { return number == 1 || number == 2; }
    double Percent(int number) const {
        const auto& output = kOutputs[number - 1];
        const double low = memory.Number(output.at4), high = memory.Number(output.at20);
        return high == low ? 0 : (variables.Value(memory.Whole(output.variable)) - low) / (high - low) * 100;
    }
    double Current(int number) const {
        const auto fixed = m_fixed.find(number);
        return fixed != m_fixed.end() ? fixed->second : std::clamp(4 + Percent(number) * 0.16, 3.8, 20.5);
    }
    int Fix(int number, double level) {
        if (level > 0)
            m_fixed[number] = level;
        else
            m_fixed.erase(number);  // 0 and the special NaN release it
        return 0;
    }
    std::map<int, double> m_fixed;  // milliamperes
};
const Offer<Currents> offered;
}  // namespace
}  // namespace simulated
