// What the core processor tells of itself.
#include "tools/transmitter/behaviour/behaviour.h"

namespace simulated {
namespace {
using namespace Variable;

// Answers the diagnostic registers from four tables, whose rows the constructor turns into live
// readings. A reading is worked out when it is asked for: from a variable by factor and offset,
// from a temperature and a distance, from a fixed number, or from an override register. The rows
// share no state but m_isReset, which a coil sets and which the temperatures heed.
constexpr struct {
    std::string_view name;
    int variable;
    // Variable times factor plus offset: at 20 degrees the line RTD has 20 * 0.385 + 100 = 107.7.
    // A factor of 0 leaves the offset alone, as for the fixed resistance.
    double factor, offset = 0;
} kDerived[] = {
    {"sfp3xxxx_CoreDeltaT", MassFlow, 1e-9},
    {"sfp3xxxx_CoreLineRTDResistance", Temperature, 0.385, 100},
    {"sfp3xxxx_CoreMeterRTDResistance", MeterTemperature, 0.385, 100},
    {"sfp3xxxx_CoreWireResistance", Temperature, 0.001, 0.4},
    {"sfp3xxxx_CoreFixedResistance", Temperature, 0, 39.7},
    {"sfp3xxxx_CoreDriveDac", DriveGain, 327.67},
    {"sfp3xxxx_CoreDriveCurrent", DriveGain, 0.9},
    {"sfp3xxxx_CoreInputVoltage", InputVoltage, 1},
    {"sfp3xxxx_CoreLeftPickoffPeak", LeftPickoff, 1.01},
    {"sfp3xxxx_CoreRightPickoffPeak", RightPickoff, 1.01},
    {"sfp3xxxx_CoreActualFrequency", TubeFrequency, 1},
};
/// The present one, and how far its history lies from that.
constexpr struct {
    std::string_view name;
    int variable;
    double distance = 0;
    // Where false, the distance outlasts the reset coil.
    bool isResettable = true;
} kTemperatures[] = {
    {"sfp3xxxx_CoreLineTemperature", Temperature},
    {"sfp3xxxx_CoreMeterTemperature", MeterTemperature},
    {"sfp3xxxx_CoreBoardTemperature", BoardTemperature},
    {"sfp3xxxx_CoreBoardTemperatureMin", BoardTemperature, -22},
    {"sfp3xxxx_CoreBoardTemperatureMax", BoardTemperature, 17},
    {"sfp3xxxx_CoreBoardTemperatureAverage", BoardTemperature, -2},
    {"sfp3xxxx_CoreBoardTemperatureMaxEver", BoardTemperature, 25, false},
    {"sfp3xxxx_CoreSensorTemperatureMin", Temperature, -19},
    {"sfp3xxxx_CoreSensorTemperatureMax", Temperature, 41},
    {"sfp3xxxx_CoreSensorTemperatureAverage", Temperature, 3},
    {"sfp3xxxx_CoreSensorTemperatureMaxEver", Temperature, 58, false},
};
constexpr struct {
    std::string_view name;
    double value;
} kSteady[] = {
    {"w3xxxx_CorePowerCycles", 37},      {"w3xxxx_CoreBadConfigurations", 0}, {"w3xxxx_CoreBadPowerdowns", 1},
    {"w3xxxx_CoreWatchdogs", 2},         {"w3xxxx_CoreSensorStatus", 0},      {"b1xxxx_CoreClipping", 0},
    {"b1xxxx_CoreAmplitudeMismatch", 0}, {"b1xxxx_CorePhaseOutOfRange", 0},   {"b1xxxx_CoreFrequencyOutOfRange", 0},
};
/// An override of 0 is none.
constexpr struct {
    std::string_view name, override;
    double own;
} kActual[] = {
    {"sfp3xxxx_CoreActualAmplitude", "sfp4xxxx_CoreAmplitudeOverride", 3.4},
    {"sfp3xxxx_CoreActualDriveP", "sfp41043_OverrideDrivePCoefficient", 600},
    {"sfp3xxxx_CoreActualDriveI", "sfp41045_OverrideDriveICoefficient", 0.2},
};

class Core : public Behaviour {
public:
    explicit Core(State& s) : Behaviour(s) {
        // Capturing the row by reference is sound because the tables have static storage and
        // outlive the constructor.
        for (const auto& d : kDerived)
            memory.Live(d.name, [this, &d] { return variables.Simulated(d.variable) * d.factor + d.offset; });
        // After a reset the minimum, maximum and average fall together with the present
        // temperature, as their distances no longer count.
        for (const auto& t : kTemperatures)
            memory.Live(t.name,
                        [this, &t] { return Degrees(t.variable) + (t.isResettable && m_isReset ? 0 : t.distance); });
        for (const auto& steady : kSteady) memory.Live(steady.name, [&steady] { return steady.value; });
        for (const auto& a : kActual)
            memory.Live(a.name, [this, &a] {
                const double wanted = memory.Number(a.override);
                return wanted != 0 ? wanted : a.own;
            });
        constexpr double kSecondsBefore = 412 * 86400, kLowVolts = 0.05;
        memory.Live("dw3xxxx_CorePoweredOnTime", [this] { return kSecondsBefore + int(state.seconds); });
        memory.Live("b1xxxx_CoreLowAmplitude", [this] { return variables.Value(LeftPickoff) < kLowVolts; });
        // Nothing sets this back, so a reset lasts as long as the object.
        OnCoil("b00062_ResetLifetimeTempStats", [this] { m_isReset = true; });
    }

private:
    // Reads Value on revisions below 34, except on Cobalt and Nickel, which use Simulated at any
    // revision. A distance from the table is added to either as it stands.
    double Degrees(int variable) const {
        const bool isCore = state.model.type == DeviceType::Cobalt || state.model.type == DeviceType::Nickel;
        return !isCore && state.settings.revision < 34 ? variables.Value(variable) : variables.Simulated(variable);
    }
    bool m_isReset = false;
};
const Offer<Core> offered;
}  // namespace
}  // namespace simulated
