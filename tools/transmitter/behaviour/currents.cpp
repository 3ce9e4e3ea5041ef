// The two milliamp outputs follow their variables unless they are fixed. What a meter would read in their loops,
// "byAnalogOutNumCode=1 sfpTrueCurrent", is a little off until they are trimmed.
#include "catalogue/units.h"
#include "tools/transmitter/behaviour/fixedlevel.h"
#include <algorithm>

namespace simulated {
namespace {
// Works out the current of each output from its variable's place in the range, unless a FixedLevel
// holds it. Percent feeds Current, and Current feeds TrueCurrent, which adds the error that
// trimming removes. To trim, an output must first be fixed at exactly 4 or 20 mA; then the
// measured current is sent, by command or register, and Trim shifts the constant for that point.
// Outputs are numbered from 1, their arrays from 0.
constexpr struct {
    // The trims stand in the order 4 mA, 20 mA, on which Trim and TrueCurrent rely.
    std::string_view variable, at4, at20, trims[2];
} kOutputs[] = {
    {"wnc40012_PrimaryMAOVariableCode",
     "sfp40211_PrimaryVariableAt4mA",
     "sfp40209_PrimaryVariableAt20mA",
     {"sfp41189_MAO1TrimConstant_4mA", "sfp41191_MAO1TrimConstant_20mA"}},
    {"wnc40013_SecondaryVariableCodeHART",
     "sfp40221_SecondaryVariableAt4mA",
     "sfp40219_SecondaryVariableAt20mA",
     {"sfp41193_MAO2TrimConstant_4mA", "sfp41195_MAO2TrimConstant_20mA"}},
};

class Currents : public Behaviour {
public:
    explicit Currents(State& s) : Behaviour(s) {
        for (const char* name : {"sfpPVCurrent", "sfpPVAnalogOutDataValue", "sfp3xxxx_Milliamp1Level"})
            memory.Live(name, [this] { return Current(1); });
        memory.Live("sfp3xxxx_Milliamp2Level", [this] { return Current(2); });
        memory.Live("sfpPVPercentRange", [this] { return Percent(1); });
        memory.Live("byPVAnalogOutUnitsCode", [] { return kMilliampere; });
        memory.LiveEach("byAnalogOutNumCode=* sfpAnalogOutLevel", [this](int n) { return Exists(n) ? Current(n) : 0; });
        memory.LiveEach("byAnalogOutNumCode=* sfpAnalogOutPercentRange",
                        [this](int n) { return Exists(n) ? Percent(n) : 0; });
        memory.LiveEach("byAnalogOutNumCode=* byAnalogOutUnitsCode",
                        [](int n) { return Exists(n) ? +kMilliampere : +kUnitNotUsed; });
        memory.LiveEach("byAnalogOutNumCode=* sfpTrueCurrent",
                        [this](int n) { return Exists(n) ? TrueCurrent(n) : 0; });
        OfferFixes();
        OfferTrim(4, HartSet::C045_TrimPVCurrentDACZero, HartSet::C067_TrimAnalogOutZero);
        OfferTrim(20, HartSet::C046_TrimPVCurrentDACGain, HartSet::C068_TrimAnalogOutGain);
    }

private:
    static constexpr int kMilliampere = 39, kInvalidOutput = 15;
    /// 0 for a request that names none, or another unit.
    static int OutputOf(const Fields& f) {
        const int number = f.Whole("byAnalogOutNumCode");
        return Exists(number) && f.Whole("byAnalogOutUnitsCode") == kMilliampere ? number : 0;
    }
    void OfferFixes() {
        OnCommand(HartSet::C040_EnterExitFixedPVCurrentMode,
                  [this](const Fields& f) { return m_fixed[0].Take(f.bytes.at("sfpFixedPVCurrentLevel")); });
        OnCommand(HartSet::C066_EnterExitFixedAnalogOutMode, [this](const Fields& f) {
            // The test for 0 has to come first, as 1 is subtracted for the index.
            return OutputOf(f) ? m_fixed[OutputOf(f) - 1].Take(f.bytes.at("sfpFixedAnalogOutLevel")) : kInvalidOutput;
        });
        for (const int n : {1, 2}) m_fixed[n - 1].OfferRegister("sfp4xxxx_FixedMilliamp" + std::to_string(n));
    }
    void OfferTrim(int at, HartSet ofPrimary, HartSet byNumber) {
        OnCommand(ofPrimary, [=, this](const Fields& f) { return Trim(1, at, f.Float("sfpExtMeasCurrentLevel")); });
        OnCommand(byNumber, [=, this](const Fields& f) {
            return OutputOf(f) ? Trim(OutputOf(f), at, f.Float("sfpExtMeasAnalogOutLevel")) : kInvalidOutput;
        });
        // Trim gives 0 for success, so its negation says whether the write is accepted.
        for (const int n : {1, 2})
            memory.OnWrite("sfp4xxxx_TrimMilliamp" + std::to_string(n) + "At" + std::to_string(at) + "mA",
                           [=, this](double measured, int) { return !Trim(n, at, measured); });
    }
    int Trim(int number, int at, double measured) {
        constexpr int kTooLarge = 3, kNotFixedThere = 9;
        // An output that isn't fixed has an empty level, which differs from any number, so it is
        // refused here too.
        if (m_fixed[number - 1].level != at) return kNotFixedThere;
        // Negated so that NaN, which fails every comparison, is refused as well.
        if (!(std::abs(measured - at) <= 1)) return kTooLarge;
        const std::string_view constant = kOutputs[number - 1].trims[at == 20];
        // Adds to the present constant, so trims can be repeated. From a constant of 4 the loop
        // shows 4.046 mA; sending that lowers the constant to 3.954, and the loop then shows
        // 3.9998.
        memory.Set(constant, memory.Number(constant) + at - measured);
        return 0;
    }
    double TrueCurrent(int number) const {
        const auto& trims = kOutputs[number - 1].trims;
        // The current's place between 4 and 20 mA picks a point between the two constants: 12 mA
        // lies halfway. With constants of 4 and 20 that gives 12 * 1.004 + 0.03 = 12.078. Currents
        // outside the two points are extrapolated.
        return std::lerp(memory.Number(trims[0]), memory.Number(trims[1]), (Current(number) - 4) / 16) * 1.004 + 0.03;
    }
    static bool Exists(int number) { return number == 1 || number == 2; }
    double Percent(int number) const {
        const auto& output = kOutputs[number - 1];
        const double low = memory.Number(output.at4), high = memory.Number(output.at20);
        // An empty range gives 0 rather than a division by zero. A range from 0 to 200 puts 50 at
        // 25 percent; one whose high end is the lower number runs backwards.
        return high == low ? 0 : (variables.Value(memory.Whole(output.variable)) - low) / (high - low) * 100;
    }
    double Current(int number) const {
        // 25 percent gives 8 mA, and 110 percent would give 21.6 but is held at 20.5. A fixed
        // level isn't clamped here and may lie anywhere from 1 to 24.
        return m_fixed[number - 1].level.value_or(std::clamp(4 + Percent(number) * 0.16, 3.8, 20.5));
    }
    FixedLevel m_fixed[2] = {{state, Alarm::A(101), 1, 24}, {state, Alarm::A(114), 1, 24}};
};
const Offer<Currents> offered;
}  // namespace
}  // namespace simulated
