// What flows through the sensor, and where both protocols show it.
#include "catalogue/openregisters.h"
#include "catalogue/standins.h"
#include "catalogue/units.h"
#include "tools/transmitter/behaviour/behaviour.h"
#include <algorithm>
#include <cmath>
#include <utility>

namespace simulated {
namespace {
using namespace Variable;
using Q = Quantity;
// Gives the process variables their values and shows them in registers and fields. The constructor
// defines each variable of kMeasured as a function of the time, then ties names to variables,
// either for good (kShown) or by a code that is itself kept in memory. Values are worked out when
// they are read, so an order such as gas, or a new code in a slot, shows at the next read. Pass
// only watches for enhanced density being switched on, to fill its slots.
constexpr int kHertz = 38, kVolts = 58, kSpecificGravity = 90, kBaume = 102;

// One row for each simulated variable: it moves between mean - swing and mean + swing, so mass
// flow runs from 235 to 265. A swing of 0 keeps it constant. Only rows of Quantity::Fixed use the
// unit given here.
constexpr struct Measured {
    int code;
    Quantity quantity;
    double mean, swing;  // how far it moves to each side
    int unit = 0;        // of a fixed quantity
} kMeasured[] = {
    {MassFlow, Q::MassFlow, 250, 15},
    {Temperature, Q::Temperature, 23.5, 0.8},
    {Density, Q::Density, 0.998, 0.002},
    {VolumeFlow, Q::VolumeFlow, 0.2505, 0.015},
    {Viscosity, Q::Viscosity, 1.1, 0.05},
    {Pressure, Q::Pressure, 43.5, 0.5},
    {Event1, Q::Fixed, 0, 0, kUnitless},
    {Event2, Q::Fixed, 0, 0, kUnitless},
    {ApiDensity, Q::Density, 0.997, 0.002},
    {ApiVolumeFlow, Q::VolumeFlow, 0.251, 0.015},
    {ApiAverageDensity, Q::Density, 0.9975, 0},
    {ApiAverageTemperature, Q::Temperature, 23.4, 0},
    {EdDensityAtReference, Q::Density, 0.9965, 0.002},
    {EdDensitySG, Q::Fixed, 0.9982, 0.002, kSpecificGravity},
    {EdStandardVolumeFlow, Q::VolumeFlow, 0.252, 0.015},
    {EdNetMassFlow, Q::MassFlow, 50, 3},
    {EdNetVolumeFlow, Q::VolumeFlow, 0.05, 0.003},
    {EdConcentration, Q::Fixed, 20, 0.3, kPercent},
    {ApiCTL, Q::Fixed, 0.9992, 0, kUnitless},
    {TubeFrequency, Q::Fixed, 98.2, 0.05, kHertz},
    {DriveGain, Q::Fixed, 4.2, 0.1, kPercent},
    {MeterTemperature, Q::Temperature, 24.1, 0.3},
    {LeftPickoff, Q::Fixed, 0.1602, 0.0004, kVolts},
    {RightPickoff, Q::Fixed, 0.1598, 0.0004, kVolts},
    {BoardTemperature, Q::Temperature, 31.4, 0.2},
    {InputVoltage, Q::Fixed, 23.9, 0.05, kVolts},
    {ExternalPressure, Q::Pressure, 43.5, 0.5},
    {LiveZero, Q::MassFlow, 0.02, 0.01},
    {EdDensityBaume, Q::Fixed, 9.8, 0.1, kBaume},
    {GasVolumeFlow, Q::GasFlow, 12.5, 0.6},
    {FrequencyInputFlow, Q::InputFlow, 0.5, 0.02},
    {BatchPrimaryValve, Q::Fixed, 0, 0, kPercent},
    {BatchSecondaryValve, Q::Fixed, 0, 0, kPercent},
};
// A variable may stand under several names, as MeterTemperature does under three. They all read
// the same variable and so can't disagree.
constexpr struct {
    std::string_view name;
    int variable;
} kShown[] = {
    {"sfp30247_MassFlowRate", MassFlow},
    {"sfp30249_Density", Density},
    {"sfp30251_Temperature", Temperature},
    {"sfp30253_VolumeFlowRate", VolumeFlow},
    {"sfp30255_Viscosity", Viscosity},
    {"sfp30285_TubeFrequency", TubeFrequency},
    {"sfp30289_RightPickoff", RightPickoff},
    {"sfp30291_DriveGain", DriveGain},
    {"sfp30293_LiveZero", LiveZero},
    {"sfp30325_APIDensityAtRefTemp", ApiDensity},
    {"sfp30329_APICTL", ApiCTL},
    {"sfp30331_APIVolumeFlowRate", ApiVolumeFlow},
    {"sfp30337_APIAverageDensity", ApiAverageDensity},
    {"sfp30339_APIAverageTemperature", ApiAverageTemperature},
    {"sfp30379_LeftPickoff", LeftPickoff},
    {"sfp30455_GSVFlowRate", GasVolumeFlow},
    {"sfp31229_FrequencyInputFlowRate", FrequencyInputFlow},
    {"sfp3xxxx_EDStandardVolumeFlow", EdStandardVolumeFlow},
    {"sfp3xxxx_EDNetMassFlow", EdNetMassFlow},
    {"sfp3xxxx_EDNetVolumeFlow", EdNetVolumeFlow},
    {"sfp3xxxx_EDDensityAtReference", EdDensityAtReference},
    {"sfp3xxxx_EDDensitySG", EdDensitySG},
    {"sfp3xxxx_EDConcentration", EdConcentration},
    {"sfp3xxxx_EDDensityBaume", EdDensityBaume},
    {"sfp3xxxx_MeterTemperature", MeterTemperature},
    {"sfp3xxxx_BoardTemperature", BoardTemperature},
    {"sfp3xxxx_InputVoltage", InputVoltage},
    {"sfpMassFlowRate", MassFlow},
    {"sfpTubeFrequency", TubeFrequency},
    {"sfpDriveGain", DriveGain},
    {"sfpLeftPickoff", LeftPickoff},
    {"sfpRightPickoff", RightPickoff},
    {"sfpCoreProcBoardTemp", BoardTemperature},
    {"sfpMeterTempQuarto", MeterTemperature},
    {"sfpCaseTempQuarto", MeterTemperature},
    {"sfpInputVoltage", InputVoltage},
    {"sfpCorrOfTempOnLiquid", ApiCTL},
};

class Process : public Behaviour {
public:
    explicit Process(State& s) : Behaviour(s) {
        const int pressure = state.settings.type == DeviceType::Tarn ? Pressure : ExternalPressure;
        for (const Measured& m : kMeasured) {
            // A device has one of the two pressures, by its type; the other one is still defined
            // but reads 0.
            const bool isUnknown = m.quantity == Q::Pressure && m.code != pressure;
            // The function outlives this loop. It may hold m by reference because kMeasured lasts
            // as long as the program.
            const auto value = [this, &m, isUnknown] {
                if (isUnknown) return 0.0;
                // The divisor is 3 to 9 by the code, so a full swing takes about 19 to 57 seconds
                // and variables don't all move in step. When nothing moves, the mean remains.
                const double swing = state.settings.moving ? m.swing * std::sin(state.seconds / (3 + m.code % 7)) : 0;
                return WithGas(m.code, m.mean + swing);
            };
            if (m.quantity == Q::Fixed)
                variables.DefineFixed(m.code, m.unit, value);
            else
                variables.Define(m.code, m.quantity, value);
        }
        variables.DefineAs(ExternalTemperature, Q::Temperature, "sfp40449_ExternalTemperatureInput");
        // After the loop, which has already given ExternalPressure a definition from the table.
        if (pressure == ExternalPressure)
            variables.DefineAs(ExternalPressure, Q::Pressure, "sfp40451_External_PressureInput");

        for (const auto& shown : kShown) Show(shown.name, shown.variable);
        // Not in kShown, because which pressure it shows depends on the type of device.
        Show("sfp30257_Pressure", pressure);
        memory.LiveEach("byVarCode=* sfpDataValue", [this](int code) { return variables.Value(code); });
        // For PV this makes sfpPVDataValue follow the variable whose code is in byPVCode.
        for (const std::string output : {"PV", "SV", "TV", "QV"})
            ShowChosen("sfp" + output + "DataValue", "by" + output + "Code");
        // A slot is a pair: an index register with the code of a variable, and a float with its
        // value. Floats take two registers each, so slot 3 has its value at kSlotValues + 6 but
        // its index at kSlotIndexes + 3.
        for (int slot = 0; slot < kSlots; ++slot) {
            memory.registers().Add(IndexOf(slot));
            ShowChosen("sfp" + std::to_string(kSlotValues + 2 * slot), IndexOf(slot));
        }

        OnOrder("hold", "VARIABLE VALUE: holds a process variable, by its code", [this](std::istream& words) {
            int code = 0;
            double value = 0;
            // Held only when both words could be read; otherwise the order fails and changes
            // nothing.
            if (words >> code >> value) variables.Hold(code, value);
            return bool(words);
        });
        OnOrder("lack", "VARIABLE: HART command 33 refuses a request that names it", [this](std::istream& words) {
            int code = 0;
            if (words >> code) state.lacking.insert(code);
            return bool(words);
        });
        OnOrder("gas", "PERCENT: so much of the flow's volume is gas; 1, 5 and 25 disturb it more and more",
                [this](std::istream& words) {
                    double gas = 0;
                    // Refused before m_gas is touched, so a bad order leaves the earlier amount in
                    // force.
                    if (!(words >> gas) || gas < 0 || gas > 100) return false;
                    m_gas = gas;
                    // Passed on whether true or false: "gas 5" raises the condition and a later
                    // "gas 1" takes it back.
                    alarms.Set(Alarm::A(102), m_gas >= kGasAtFullDrive);
                    return true;
                });
    }
    /// An enhanced core puts the variables of enhanced density into their slots itself.
    void Pass(double) override {
        const Model* model = modelOf(state.settings.type);
        if (!model || !model->enhancedCore) return;
        const bool hasEnhancedDensity = memory.Whole("b00073_EnableEnhancedDensity");
        // Goes on only at the change from off to on. The exchange stands first so that the last
        // state is noted even while the function is off; switching it off and on again fills the
        // slots anew. In between, a slot that a master has changed is left alone.
        if (std::exchange(m_hadEnhancedDensity, hasEnhancedDensity) || !hasEnhancedDensity) return;
        for (const OpenRegister& r : OpenRegisters())
            if (const StandIn* standIn = FindStandIn(r.name, *model); standIn && standIn->slot >= kFirstOfDensity)
                memory.Set(IndexOf(standIn->slot), standIn->operand);
    }

private:
    static std::string IndexOf(int slot) { return "w" + std::to_string(kSlotIndexes + slot); }
    /// Gas damps the tubes: the drive makes up for it as far as it can, then they swing less.
    double WithGas(int variable, double value) const {
        switch (variable) {
            case Density:
                // With 25 per cent of gas, 0.998 becomes 0.7485.
                return value * (1 - m_gas / 100);
            case DriveGain:
                // Rises evenly from its usual value to 100: a gain of 4.2 becomes about 36 at 1
                // per cent of gas, and stays at 100 from 3 per cent on.
                return value + (100 - value) * std::min(m_gas / kGasAtFullDrive, 1.0);
            case LeftPickoff:
            case RightPickoff:
                // Unchanged up to 3 per cent, where the drive has nothing left to give. At 5 per
                // cent the divisor is 1.5, at 25 per cent it is 6.5.
                return value / (1 + std::max(m_gas - kGasAtFullDrive, 0.0) / 4);
        }
        return value;
    }
    void Show(std::string_view name, int variable) {
        memory.Live(name, [=, this] { return variables.Value(variable); });
    }
    void ShowChosen(const std::string& name, const std::string& choice) {
        // The code is looked up at each read, so writing another one changes what is shown without
        // defining anything again.
        memory.Live(name, [=, this] { return variables.Value(memory.Whole(choice)); });
    }
    // Per cent of gas. The drive gain, the pickoffs and alarm A(102) all turn at this point and
    // must keep sharing it.
    static constexpr double kGasAtFullDrive = 3;
    static constexpr int kFirstOfDensity = 5;
    bool m_hadEnhancedDensity = false;
    double m_gas = 0;  // per cent
};
const Offer<Process> offered;
}  // namespace
}  // namespace simulated
