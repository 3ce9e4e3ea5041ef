// Statistics of twelve variables: the present ones and three snapshots, told for one variable at a time.
#include "tools/transmitter/behaviour/behaviour.h"
#include <algorithm>
#include <cmath>

namespace simulated {
namespace {
using namespace Variable;
// Keeps running statistics of these variables and copies them into snapshots at certain moments.
// Each pass updates the current set; a coil copies it to the factory set, and the end of a
// calibration to that of the last zero. The first pass invents a past for all sets, so that there
// is something to read. Tell picks set, variable and units by three registers, and converts only
// when it is read.
constexpr int kVariables[] = {MassFlow,         VolumeFlow,   Temperature, Density,
                              TubeFrequency,    DriveGain,    LeftPickoff, RightPickoff,
                              BoardTemperature, InputVoltage, LiveZero,    MeterTemperature};
// Indexes m_prints; Types, at the end, is the number of sets.
enum Type { Current, Factory, Installation, LastZero, Types };

struct Statistics {
    double instant = 0, average = 0, deviation = 0, max = 0, min = 0;
};
constexpr struct {
    std::string_view name;
    double Statistics::*value;
} kShown[] = {
    {"sfp30629_FingerPrintVarInstant", &Statistics::instant},  {"sfp30631_FingerPrintVarAverage", &Statistics::average},
    {"sfp30633_FingerPrintVarStdDev", &Statistics::deviation}, {"sfp30635_FingerPrintVarMax", &Statistics::max},
    {"sfp30637_FingerPrintVarMin", &Statistics::min},
};

struct Conversion {
    double factor = 1, offset = 0;
};
Conversion ConversionOf(Quantity q, bool english) {
    switch (q) {
        case Quantity::MassFlow:
            // The factors start from grams per second: 1 g/s is 3.6 kg/h.
            return {english ? 60 / 453.59237 : 3.6};  // lb/min, kg/h
        case Quantity::VolumeFlow:
            return {english ? 60 / 3.785411784 : 3.6};  // gal/min, m3/h
        case Quantity::Density:
            return {english ? 1. : 1000.};
        case Quantity::Temperature:
            return english ? Conversion{1.8, 32} : Conversion{};
        default:
            return {};
    }
}

class Fingerprint : public Behaviour {
public:
    explicit Fingerprint(State& s) : Behaviour(s) {
        for (const auto& shown : kShown) memory.Live(shown.name, [this, &shown] { return Tell(shown.value); });
        OnCoil("b00039_SaveFactoryCalFingerprint", [this] { m_prints[Factory] = m_prints[Current]; });
        // Average and deviation go on undisturbed; the extremes start again from the present
        // value.
        OnCoil("b00040_ResetFingerprintStatistics", [this] {
            for (auto& [code, now] : m_prints[Current]) now.max = now.min = now.instant;
        });
    }
    void Pass(double seconds) override {
        constexpr double kAveragedSeconds = 300;
        if (m_prints[Current].empty()) InventPast();
        // The share of the new value grows with the time passed, so long and short passes average
        // alike: 3 s give about 0.01, 300 s give 0.63.
        const double weight = 1 - std::exp(-seconds / kAveragedSeconds);
        for (auto& [code, now] : m_prints[Current]) {
            now.instant = variables.Simulated(code);
            // Taken before the average moves, because the deviation below needs the distance from
            // the old one.
            const double off = now.instant - now.average;
            now.average += weight * off;
            // The variance of an exponentially weighted average. With a weight of 0.5, no
            // deviation so far and a value 2 off, it is 0.5 * (0 + 0.5 * 4) = 1.
            now.deviation = std::sqrt((1 - weight) * (now.deviation * now.deviation + weight * off * off));
            now.max = std::max(now.max, now.instant);
            now.min = std::min(now.min, now.instant);
        }
        const bool zeroing = alarms.IsActive(Alarm::CalibrationInProgress);
        // Fires once, on the pass where the calibration alarm has gone, and after the loop, so
        // that the snapshot includes this pass.
        if (m_wasZeroing && !zeroing) m_prints[LastZero] = m_prints[Current];
        m_wasZeroing = zeroing;
    }

private:
    void InventPast() {
        for (int type = 0; type < Types; ++type)
            for (const int code : kVariables) {
                // Each further set lies 2 percent lower, the last at 94 percent. The spread uses
                // the magnitude, so that max stays above min for negative values.
                const double v = variables.Simulated(code) * (1 - 0.02 * type), spread = std::abs(v) / 100;
                m_prints[type][code] = {v, v - spread / 10, spread / 4, v + spread, v - spread};
            }
    }
    double Tell(double Statistics::*value) const {
        const int type = memory.Whole("wnc40627_FingerPrintType"),
                  code = memory.Whole("wnc40626_MeterFingerPrintPVIndex");
        if (type >= Types || !m_prints[type].contains(code)) return 0;
        const Conversion c =
            ConversionOf(variables.QuantityOf(code), memory.Whole("wnc40625_MeterFingerPrintUnits") == 1);
        // A deviation is a difference and takes no offset: 1 degree becomes 1.8 in Fahrenheit, not
        // 33.8.
        return m_prints[type].at(code).*value * c.factor + (value == &Statistics::deviation ? 0 : c.offset);
    }
    std::map<int, Statistics> m_prints[Types];  // by variable, in the units of the simulation
    bool m_wasZeroing = false;
};
const Offer<Fingerprint> offered;
}  // namespace
}  // namespace simulated
