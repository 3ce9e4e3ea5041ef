// Process variables over HART. Command 33 reads four at a time, whichever its request names.
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/hart/connect/pressurevariable.h"
#include "client/views/monitoring/processvars.h"

namespace {
/// Reads mass, volume and the others one after the other; the screen shows each part as it comes.
template <class Kind>
class HartProcessVarsReader : public Kind {
protected:
    using Kind::bind, Kind::hide, Kind::refresh;
    HartProcessVarsReader() {
        using namespace ProcessVarsDialog;
        // Slots 0 to 3 follow the order of the variables in the refresh of the same command, here
        // and for m_volume and m_other. Changing one without the other would put a value beside
        // the wrong label.
        bind(m_mass["sfpDataValue0"], {MassFlow});
        bind(m_mass["sfpDataValue1"], {MassTotal});
        bind(m_mass["sfpDataValue2"], {MassInventory});
        bind(m_mass["byUnitsCode0"], {MassFlowUnit}, ShowUnitCode{L"MassFlowUnit", Opc::MassFlowText});
        // Total and inventory share the code of slot 1, so the inventory's own code is not bound.
        bind(m_mass["byUnitsCode1"], {MassTotalUnit, MassInventoryUnit},
             ShowUnitCode{L"MassTotInvUnit", Opc::MassTotalText});
        // Three variables are wanted but four are named, so the last is repeated; slot 3 is bound
        // to nothing.
        refresh(m_mass, {Variable::MassFlow, Variable::MassTotal, Variable::MassInventory, Variable::MassInventory});

        bind(m_volume["sfpDataValue0"], {VolumeFlow});
        bind(m_volume["sfpDataValue1"], {VolumeTotal});
        bind(m_volume["sfpDataValue2"], {VolumeInventory});
        bind(m_volume["byUnitsCode0"], {VolumeFlowUnit}, ShowUnitCode{L"VolFlowUnit", Opc::VolumeFlowText});
        bind(m_volume["byUnitsCode1"], {VolumeTotalUnit, VolumeInventoryUnit},
             ShowUnitCode{L"VolTotInvUnit", Opc::VolumeTotalText});
        refresh(m_volume,
                {Variable::VolumeFlow, Variable::VolumeTotal, Variable::VolumeInventory, Variable::VolumeInventory});

        bind(m_other["sfpDataValue0"], {Density});
        bind(m_other["byUnitsCode0"], {DensityUnit}, ShowUnitCode{L"DensityUnit"});
        bind(m_other["sfpDataValue1"], {Temperature});
        bind(m_other["byUnitsCode1"], {TemperatureUnit}, ShowUnitCode{L"TemperatureUnit"});
        // The first revision has neither pressure nor external temperature to show. Their slots
        // stay unbound, and PressureCode and LastCode put Density into the request in their place.
        if (m_isFirstRevision) {
            hide({PressureLabel, Pressure, PressureUnit});
            hide({ExternalTemperatureLabel, ExternalTemperature, ExternalTemperatureUnit});
        } else {
            bind(m_other["sfpDataValue2"], {Pressure});
            bind(m_other["byUnitsCode2"], {PressureUnit}, ShowUnitCode{L"PressureUnit"});
            bind(m_other["sfpDataValue3"], {ExternalTemperature});
            bind(m_other["byUnitsCode3"], {ExternalTemperatureUnit}, ShowUnitCode{L"TemperatureUnit"});
        }
        // The first two are fixed and the last two depend on the model. An Ostra with viscosity is
        // asked for density, temperature, pressure and viscosity; a first revision for density,
        // temperature, density and density.
        refresh(m_other, {Variable::Density, Variable::Temperature, PressureCode(), LastCode()});
        this->showEachStep();
    }

    // Must stay declared above m_isFirstRevision, whose initialiser uses it: members are
    // initialised in the order of their declaration.
    const std::shared_ptr<QorTransmitter> m_transmitter = Session().GetTransmitter();
    C033_ReadTransmitterVars m_mass{*this}, m_volume{*this}, m_other{*this};

private:
    // The first revision is asked for Density again, so that the request still names four
    // variables.
    int PressureCode() const { return m_isFirstRevision ? Variable::Density : PressureVariable(); }
    // Chooses the variable for slot 3. An Ostra gets Viscosity if it measures it and Pressure if
    // not. Any other transmitter gets ExternalTemperature, or Density as a filler if it is a first
    // revision or doesn't measure it.
    int LastCode() const {
        if (m_transmitter->IsOstra())
            return m_transmitter->MeasuresViscosity() ? Variable::Viscosity : Variable::Pressure;
        const bool hasNone = m_isFirstRevision || !m_transmitter->MeasuresExternalTemperature();
        return hasNone ? Variable::Density : Variable::ExternalTemperature;
    }
    // All three conditions are needed: a Veyra with the enhanced core is not a first revision even
    // if its software revision is 10.
    const bool m_isFirstRevision =
        m_transmitter->IsVeyra() && !m_transmitter->HasEnhancedCore() && m_transmitter->GetSoftwareRevision() == 10;
};
}  // namespace

// Adds gas volume to the common variables. The base constructor has already set up the mass,
// volume and other requests, so this one is refreshed after them.
class HartQorGroupProcessVarsVeyra : public HartProcessVarsReader<ProcessVarsVeyraGroup> {
public:
    HartQorGroupProcessVarsVeyra() {
        using namespace ProcessVarsDialog;
        // An earlier generation gets no gas bindings and no gas request, so m_gas stays idle.
        if (!m_transmitter->IsLaterGeneration()) return;
        bind(m_gas["sfpDataValue0"], {GasFlow});
        bind(m_gas["sfpDataValue1"], {GasTotal});
        bind(m_gas["sfpDataValue2"], {GasInventory});
        bind(m_gas["byUnitsCode0"], {GasFlowUnit}, ShowUnitCode{L"GasStdVolFlowUnit", Opc::GasFlowText});
        bind(m_gas["byUnitsCode1"], {GasTotalUnit, GasInventoryUnit},
             ShowUnitCode{L"GasStdVolTotInvUnit", Opc::GasTotalText});
        // Like mass and volume: three variables, the last one repeated to make four.
        refresh(m_gas, {Variable::GasVolumeFlow, Variable::GasVolumeTotal, Variable::GasVolumeInventory,
                        Variable::GasVolumeInventory});
    }

private:
    C033_ReadTransmitterVars m_gas{*this};
};

class HartQorGroupProcessVarsTarn : public HartProcessVarsReader<ProcessVarsTarnGroup> {
public:
    HartQorGroupProcessVarsTarn() {
        using namespace ProcessVarsDialog;
        // Slot 3 belongs to m_other, whose request the base class has set up. It holds the
        // viscosity if LastCode chose it, which takes an Ostra that measures viscosity; this
        // condition must stay in step with that one.
        if (m_transmitter->MeasuresViscosity()) {
            bind(m_other["sfpDataValue3"], {Viscosity});
            bind(m_other["byUnitsCode3"], {ViscosityUnit}, ShowUnitCode{L"ViscosityUnit"});
        } else
            disable({Viscosity, ViscosityUnit});
    }
};

// Everything comes from the four dynamic variables of command 3, whose request names none. Which
// quantity each one stands for is fixed by these bindings: flow, temperature, total and density,
// from primary to quaternary.
class HartQorGroupProcessVarsSorn : public ProcessVarsSornGroup {
public:
    HartQorGroupProcessVarsSorn() {
        using namespace FlowOnlyDialog;
        SetInitialActive(true);
        bind(m_vars["sfpPVDataValue"], {Flow});
        bind(m_vars["sfpTVDataValue"], {Total});
        // The flow may be mass or volume, and only the unit code tells which, so both tables are
        // offered; the total is treated alike.
        bind(m_vars["byPVUnitsCode"], {FlowUnit}, ShowUnitCode{{{L"MassFlowUnit"}, {L"VolFlowUnit"}}});
        bind(m_vars["byTVUnitsCode"], {TotalUnit}, ShowUnitCode{{{L"MassTotInvUnit"}, {L"VolTotInvUnit"}}});
        bind(m_vars["sfpQVDataValue"], {Density});
        bind(m_vars["byQVUnitsCode"], {DensityUnit}, ShowUnitCode{L"DensityUnit"});
        bind(m_vars["sfpSVDataValue"], {Temperature});
        bind(m_vars["bySVUnitsCode"], {TemperatureUnit}, ShowUnitCode{L"TemperatureUnit"});
    }

private:
    C003_ReadDynVarsAndPVCurrent m_vars{*this};
};

// One request covers the whole screen. The slots follow its arguments and not the order of the
// bindings: flow is 0, temperature 1, total 2 and density 3.
class HartQorGroupProcessVarsWend : public ProcessVarsWendGroup {
public:
    HartQorGroupProcessVarsWend() {
        using namespace FlowOnlyDialog;
        bind(m_vars["sfpDataValue0"], {Flow});
        bind(m_vars["sfpDataValue2"], {Total});
        // Flow and total are requested as mass variables, yet a volume unit is accepted too. Both
        // tables go with the mass items' text, in line with the variables asked for.
        bind(m_vars["byUnitsCode0"], {FlowUnit},
             ShowUnitCode{{{L"MassFlowUnit", Opc::MassFlowText}, {L"VolFlowUnit", Opc::MassFlowText}}});
        bind(m_vars["byUnitsCode2"], {TotalUnit},
             ShowUnitCode{{{L"MassTotInvUnit", Opc::MassTotalText}, {L"VolTotInvUnit", Opc::MassTotalText}}});
        bind(m_vars["sfpDataValue3"], {Density});
        bind(m_vars["byUnitsCode3"], {DensityUnit}, ShowUnitCode{L"DensityUnit"});
        bind(m_vars["sfpDataValue1"], {Temperature});
        bind(m_vars["byUnitsCode1"], {TemperatureUnit}, ShowUnitCode{L"TemperatureUnit"});
        refresh(m_vars, {Variable::MassFlow, Variable::Temperature, Variable::MassTotal, Variable::Density});
    }

private:
    C033_ReadTransmitterVars m_vars{*this};
};

class HartQorGroupProcessVarsMoss : public ProcessVarsMossGroup {
public:
    HartQorGroupProcessVarsMoss() {
        using namespace FrequencyInputDialog;
        bind(m_vars["sfpDataValue0"], {Flow});
        bind(m_vars["byUnitsCode0"], {FlowUnit}, ShowUnitCode{L"FrequencyInputUnit"});
        bind(m_vars["sfpDataValue1"], {Total});
        // The code of the total in slot 1 serves the inventory as well, as on the other screens.
        bind(m_vars["byUnitsCode1"], {TotalUnit, InventoryUnit}, ShowUnitCode{L"FrequencyInputTotInvUnit"});
        bind(m_vars["sfpDataValue2"], {Inventory});
        // The inventory is named twice to fill the fourth argument; slot 3 is not bound.
        refresh(m_vars, {Variable::FrequencyInputFlow, Variable::FrequencyInputTotal, Variable::FrequencyInputInventory,
                         Variable::FrequencyInputInventory});
    }

private:
    C033_ReadTransmitterVars m_vars{*this};
};

static const OfferGroups<HartQorGroupProcessVarsVeyra, HartQorGroupProcessVarsTarn, HartQorGroupProcessVarsSorn,
                         HartQorGroupProcessVarsWend, HartQorGroupProcessVarsMoss>
    offered;
