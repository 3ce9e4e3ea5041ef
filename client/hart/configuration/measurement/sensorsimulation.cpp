#include "catalogue/variables.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/configuration/measurement/sensorsimulation.h"

using namespace SensorSimulationDialog;

class HartQorGroupConfigSensorSimulation : public ConfigSensorSimulationGroup {
public:
    HartQorGroupConfigSensorSimulation() {
        Bind("byEnableSimulationMode", Simulate);
        Bind("byMassFlowSimulationModeCode", kMassFlow.form);
        Bind("sfpMassFlowFixedValue", kMassFlow.fixed);
        Bind("sfpMassFlowMinAmpOfWaveform", kMassFlow.minimum);
        Bind("sfpMassFlowMaxAmpOfWaveform", kMassFlow.maximum);
        Bind("sfpMassFlowPeriodOfWaveform", kMassFlow.period);
        Bind("byTempSimulationModeCode", kTemperature.form);
        Bind("sfpTempFixedValue", kTemperature.fixed);
        Bind("sfpTempMinAmpOfWaveform", kTemperature.minimum);
        Bind("sfpTempMaxAmpOfWaveform", kTemperature.maximum);
        Bind("sfpTempPeriodOfWaveform", kTemperature.period);
        Bind("byDensitySimulationModeCode", kDensity.form);
        Bind("sfpDensityFixedValue", kDensity.fixed);
        Bind("sfpDensityMinAmpOfWaveform", kDensity.minimum);
        Bind("sfpDensityMaxAmpOfWaveform", kDensity.maximum);
        Bind("sfpDensityPeriodOfWaveform", kDensity.period);
        BindUnit(m_vars["byUnitsCode0"], kMassFlow, {L"MassFlowUnit", Opc::MassFlowText});
        BindUnit(m_vars["byUnitsCode1"], kTemperature, L"TemperatureUnit");
        BindUnit(m_vars["byUnitsCode2"], kDensity, L"DensityUnit");
        refresh(m_vars, {Variable::MassFlow, Variable::Temperature, Variable::Density, Variable::Density});
    }

private:
    void Bind(FieldName<HartSet::C244_ReadSimulationModeParameters> field, Id control) {
        bind(m_read[field], {control}, through(m_write));
    }
    void BindUnit(ItemRef unit, const Wave& wave, ShowUnitCode display) {
        bind(unit, {UnitOf(wave.fixed), UnitOf(wave.minimum), UnitOf(wave.maximum)}, display);
    }
    C244_ReadSimulationModeParameters m_read{*this};
    C243_WriteSimulationModeParameters m_write{*this};
    C033_ReadTransmitterVars m_vars{*this};
};

static const OfferGroups<HartQorGroupConfigSensorSimulation> offered;
