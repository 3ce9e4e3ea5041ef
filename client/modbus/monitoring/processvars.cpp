// Process variables over Modbus: each has a register.
#include "catalogue/openregisters.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/views/monitoring/processvars.h"

namespace {
// The variables that the Veyra and Tarn groups have in common. Its constructor runs before theirs,
// which add what is particular to them.
template <class Kind>
class ProcessVariables : public Kind {
protected:
    using Kind::bind;
    ProcessVariables() {
        using namespace ProcessVarsDialog;
        // Measured values are bound to their controls directly, while unit codes need ShowUnitCode
        // and the name of a table to become text.
        bind("sfp30247_MassFlowRate", {MassFlow});
        bind(Open("sfp30259_MassTotal"), {MassTotal});
        bind(Open("sfp30263_MassInventory"), {MassInventory});
        bind("wnc40039_StdOrSpclMassFlowRateUnitCode", {MassFlowUnit}, ShowUnitCode{L"MassFlowUnit"});
        // Total and inventory share one unit register, so both unit controls are filled from it.
        // The same holds for volume below.
        bind(Open("wnc30045_StdOrSpclMassTotalOrInventUnitCode"), {MassTotalUnit, MassInventoryUnit},
             ShowUnitCode{L"MassTotInvUnit"});
        bind("sfp30253_VolumeFlowRate", {VolumeFlow});
        bind(Open("sfp30261_VolumeTotal"), {VolumeTotal});
        bind(Open("sfp30265_VolumeInventory"), {VolumeInventory});
        bind("wnc40042_StdOrSpclVolumeFlowRateUnitCode", {VolumeFlowUnit}, ShowUnitCode{L"VolFlowUnit"});
        bind("wnc30046_StdOrSpclVolumeTotalOrInventUnitCode", {VolumeTotalUnit, VolumeInventoryUnit},
             ShowUnitCode{L"VolTotInvUnit"});
        bind("sfp30249_Density", {Density});
        bind("wnc40040_DensityUnitCode", {DensityUnit}, ShowUnitCode{L"DensityUnit"});
        bind("sfp30251_Temperature", {Temperature});
        bind("wnc40041_TemperatureUnitCode", {TemperatureUnit}, ShowUnitCode{L"TemperatureUnit"});
        bind(Open("sfp30257_Pressure"), {Pressure});
        bind("wnc40044_PressureUnitCode", {PressureUnit}, ShowUnitCode{L"PressureUnit"});
    }
    // Set before the derived constructors run. It may be null, so they test it before use.
    const std::shared_ptr<QorTransmitter> m_transmitter = Session().GetTransmitter();
};
}  // namespace

class QorGroupProcessVarsVeyra : public ProcessVariables<ProcessVarsVeyraGroup> {
public:
    QorGroupProcessVarsVeyra() {
        using namespace ProcessVarsDialog;
        bind("sfp40449_ExternalTemperatureInput", {ExternalTemperature});
        // The base has already bound this register for the measured temperature. This second
        // binding shows the same unit beside the external one, so the two can't differ.
        bind("wnc40041_TemperatureUnitCode", {ExternalTemperatureUnit}, ShowUnitCode{L"TemperatureUnit"});
        // What follows is for later generations only, and a missing transmitter is treated as an
        // earlier one. A binding meant for every Veyra has to stand above this line.
        if (!m_transmitter || !m_transmitter->IsLaterGeneration()) return;
        bind(Open("sfp30455_GSVFlowRate"), {GasFlow});
        bind(Open("sfp30457_GSVTotal"), {GasTotal});
        bind(Open("sfp30459_GSVInventory"), {GasInventory});
        bind("wnc42601_GSVFlowRateUnitCode", {GasFlowUnit}, ShowUnitCode{L"GasStdVolFlowUnit"});
        // As with mass and volume, total and inventory of the gas take their unit from a single
        // register.
        bind(Open("wnc42602_GSVTotalOrInventUnitCode"), {GasTotalUnit, GasInventoryUnit},
             ShowUnitCode{L"GasStdVolTotInvUnit"});
    }
};

class QorGroupProcessVarsTarn : public ProcessVariables<ProcessVarsTarnGroup> {
public:
    QorGroupProcessVarsTarn() {
        using namespace ProcessVarsDialog;
        // Without a transmitter, or with one that doesn't measure viscosity, both controls are
        // disabled, so that they don't look as if a value were still to come.
        if (m_transmitter && m_transmitter->MeasuresViscosity()) {
            bind(Open("sfp30255_Viscosity"), {Viscosity});
            bind("wnc40043_ViscosityUnitCode", {ViscosityUnit}, ShowUnitCode{L"ViscosityUnit"});
        } else
            disable({Viscosity, ViscosityUnit});
    }
};

// Derives from its group directly and not from ProcessVariables: it shows the frequency input,
// which has its own flow, total, inventory and units, and its control ids come from another
// dialog.
class QorGroupProcessVarsMoss : public ProcessVarsMossGroup {
public:
    QorGroupProcessVarsMoss() {
        using namespace FrequencyInputDialog;
        bind(Open("sfp31229_FrequencyInputFlowRate"), {Flow});
        bind("wnc41221_FrequencyInputUnitCode", {FlowUnit}, ShowUnitCode{L"FrequencyInputUnit"});
        bind(Open("sfp31231_FrequencyInputTotal"), {Total});
        // One code again serves total and inventory, but from a table of the frequency input's
        // own.
        bind(Open("wnc31235_FrequencyInputTotalOrInventUnitCode"), {TotalUnit, InventoryUnit},
             ShowUnitCode{L"FrequencyInputTotInvUnit"});
        bind(Open("sfp31233_FrequencyInputInventory"), {Inventory});
    }
};

static const OfferGroups<QorGroupProcessVarsVeyra, QorGroupProcessVarsTarn, QorGroupProcessVarsMoss> offered;
