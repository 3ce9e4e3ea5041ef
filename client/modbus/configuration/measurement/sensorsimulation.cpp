/*
 * Binds the simulation switch and the simulated waves for mass flow, density and temperature. Each
 * wave object holds the control IDs of one quantity, and the two private helpers pair them with
 * registers and units.
 */
#include "client/device/displays/displays.h"
#include "client/views/configuration/measurement/sensorsimulation.h"

using namespace SensorSimulationDialog;

class QorGroupConfigSensorSimulation : public ConfigSensorSimulationGroup {
public:
    QorGroupConfigSensorSimulation() {
        bind("b00255_EnableSimulationMode", {Simulate});
        // Arguments follow the order of Bind()'s parameters, not that of the registers: the
        // period, 43181, comes before the minimum, 43177, and the maximum, 43179.
        Bind(kMassFlow, "wnc43171_MassFlowWaveformCode", "sfp43175_SimModeFixedValue_MassFlow",
             "sfp43181_SineTriWavePeriod_MassFlow", "sfp43177_MinSineTriWaveAmp_MassFlow",
             "sfp43179_MaxSineTriWaveAmp_MassFlow");
        Bind(kDensity, "wnc43173_DensityWaveformCode", "sfp43191_SimModeFixedValue_Density",
             "sfp43197_SineTriWavePeriod_Density", "sfp43193_MinSineTriWaveAmp_Density",
             "sfp43195_MaxSineTriWaveAmp_Density");
        Bind(kTemperature, "wnc43172_LineTempWaveformCode", "sfp43183_SimModeFixedValue_LineTemp",
             "sfp43189_SineTriWavePeriod_LineTemp", "sfp43185_MinSineTriWaveAmp_LineTemp",
             "sfp43187_MaxSineTriWaveAmp_LineTemp");
        BindUnit(kMassFlow, "wnc40039_StdOrSpclMassFlowRateUnitCode", L"MassFlowUnit");
        BindUnit(kDensity, "wnc40040_DensityUnitCode", L"DensityUnit");
        BindUnit(kTemperature, "wnc40041_TemperatureUnitCode", L"TemperatureUnit");
    }

private:
    // All five parameters are of type Register, so a wrong order compiles and would put a value in
    // another's control.
    void Bind(const Wave& wave, Register form, Register fixed, Register period, Register minimum, Register maximum) {
        bind(form, {wave.form});
        bind(fixed, {wave.fixed});
        bind(period, {wave.period});
        bind(minimum, {wave.minimum});
        bind(maximum, {wave.maximum});
    }
    // The fixed value, minimum and maximum are in the quantity's own unit. The form and period
    // aren't, so they get no unit control.
    void BindUnit(const Wave& wave, Register unit, const wchar_t* units) {
        bind(unit, {UnitOf(wave.fixed), UnitOf(wave.minimum), UnitOf(wave.maximum)}, ShowUnitCode{units});
    }
};

static const OfferGroups<QorGroupConfigSensorSimulation> offered;
