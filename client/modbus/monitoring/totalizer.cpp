// Totalizers over Modbus: a coil for each action.
#include "client/device/connection/transmitter.h"
#include "client/modbus/monitoring/monitoringgroup.h"
#include "client/views/monitoring/totalizer.h"
#include <optional>

namespace {
using namespace TotalizerDialog;

// The reset coils of one counter. The inventory coil is optional because kInputResets names only a
// total; code that dereferences inventory without a test, as the reset methods below do, must use
// one of the sets that has both.
struct Resets {
    Register total;
    std::optional<Register> inventory = {};
};
constexpr Resets kMassResets{Open("b0xxxx_ResetMassTotal"), Open("b0xxxx_ResetMassInventory")},
    kVolumeResets{Open("b0xxxx_ResetVolumeTotal"), Open("b0xxxx_ResetVolumeInventory")},
    kGasResets{Open("b0xxxx_ResetGasVolumeTotal"), Open("b0xxxx_ResetGasVolumeInventory")},
    kInputResets{Open("b0xxxx_ResetFrequencyInputTotal")},
    kApiResets{Open("b0xxxx_ResetApiVolumeTotal"), Open("b0xxxx_ResetApiVolumeInventory")},
    kReferenceResets{Open("b0xxxx_ResetEDVolumeTotal"), Register("b00195_ResetEDVolumeInventory")},
    kNetMassResets{Open("b0xxxx_ResetEDNetMassTotal"), Register("b00196_ResetEDNetMassInventory")},
    kNetVolumeResets{Open("b0xxxx_ResetEDNetVolumeTotal"), Register("b00197_ResetEDNetVolumeInventory")};
// One coil serves both directions: StartTotalizers writes true to kRun and StopTotalizers writes
// false. The other two switches are written with Switch's default value.
constexpr Register kRun = Open("b0xxxx_RunTotalizers"), kResetTotals = Open("b0xxxx_ResetAllTotals"),
                   kResetInventories = Open("b0xxxx_ResetAllInventories"), kMode = "wnc40524_EnhancedDensityMode";

// Common base of the totalizer groups here. It holds the four commands that concern the device's
// totalizers as a whole, and two helpers with which derived constructors bind one counter at a
// time. Kind is the dialog's own group, whose virtual methods are overridden; as it is a template
// parameter, inherited members need the "this->" in front.
template <class Kind>
class ModbusTotalizer : public MonitoringGroup<Kind> {
public:
    DWORD StartTotalizers() override { return this->Switch(kRun, true); }
    DWORD StopTotalizers() override { return this->Switch(kRun, false); }
    DWORD ResetAllTotals() override { return this->Switch(kResetTotals); }
    DWORD ResetAllInventories() override { return this->Switch(kResetInventories); }
    bool CanResetInventories() override { return true; }

protected:
    // Start and stop share one binding because both buttons write the same run coil. The button
    // set comes from the derived class, since the dialogs differ in their control ids.
    explicit ModbusTotalizer(const AllButtons& all) {
        this->BindForWriting(kRun, {all.start, all.stop});
        this->BindForWriting(kResetTotals, {all.reset});
        this->BindForWriting(kResetInventories, {all.resetInventories});
    }
    // Binds the three numbers of one counter. All three registers have the same type, so a swapped
    // pair still compiles and shows, say, the inventory in the field of the total.
    void BindValues(const Counter& c, Register flow, Register total, Register inventory) {
        this->bind(flow, {c.flow.value});
        this->bind(total, {c.total.value});
        this->bind(inventory, {c.inventory.value});
    }
    // Completes a counter that has units and reset buttons. It is separate from BindValues because
    // EnhancedDensity needs only this half.
    void BindUnitsAndResets(const Counter& c, const UnitRegister& flow, const UnitRegister& total,
                            const Resets& resets) {
        this->BindUnit(flow, {c.flow.unit});
        // One unit register covers total and inventory, so both unit fields are bound to it and
        // show the same unit.
        this->BindUnit(total, {c.total.unit, c.inventory.unit});
        this->BindForWriting(resets.total, {c.total.reset});
        // A counter without an inventory coil, such as the frequency input, leaves its inventory
        // reset button unbound here.
        if (resets.inventory) this->BindForWriting(*resets.inventory, {c.inventory.reset});
    }
};

// Adds the mass and volume counters, and the gas counter where the model has it. The derived class
// passes the control ids for mass and volume, while the gas counter uses kGas in either case.
template <class Kind>
class MassAndVolume : public ModbusTotalizer<Kind> {
public:
    DWORD ResetMassTotal() override { return this->Switch(kMassResets.total); }
    // The dereference needs no test: kMassResets, kVolumeResets and kGasResets are all defined
    // with an inventory coil.
    DWORD ResetMassInventory() override { return this->Switch(*kMassResets.inventory); }
    DWORD ResetVolumeTotal() override { return this->Switch(kVolumeResets.total); }
    DWORD ResetVolumeInventory() override { return this->Switch(*kVolumeResets.inventory); }
    DWORD ResetGasStdVolTotal() override { return this->Switch(kGasResets.total); }
    DWORD ResetApiGsvInventory() override { return this->Switch(*kGasResets.inventory); }

protected:
    MassAndVolume(const AllButtons& all, const Counter& mass, const Counter& volume) : ModbusTotalizer<Kind>(all) {
        this->BindValues(mass, "sfp30247_MassFlowRate", Open("sfp30259_MassTotal"), Open("sfp30263_MassInventory"));
        this->BindUnitsAndResets(mass, kMassFlowUnit, kMassTotalUnit, kMassResets);
        this->BindValues(volume, "sfp30253_VolumeFlowRate", Open("sfp30261_VolumeTotal"),
                         Open("sfp30265_VolumeInventory"));
        this->BindUnitsAndResets(volume, kVolumeFlowUnit, kVolumeTotalUnit, kVolumeResets);
        // Needs a connected transmitter, because the pointer is used without a test. For an
        // earlier generation the constructor ends here, with mass and volume bound and the gas
        // counter left alone; anything meant for all models must therefore stand above this line.
        if (!Session().GetTransmitter()->IsLaterGeneration()) return;
        this->BindValues(kGas, Open("sfp30455_GSVFlowRate"), Open("sfp30457_GSVTotal"), Open("sfp30459_GSVInventory"));
        // Gas has its own unit registers, each paired with the name of its list of unit codes.
        // Flow and total use different lists, so the two pairs can't be exchanged.
        this->BindUnitsAndResets(kGas, {"wnc42601_GSVFlowRateUnitCode", L"GasStdVolFlowUnit"},
                                 {Open("wnc42602_GSVTotalOrInventUnitCode"), L"GasStdVolTotInvUnit"}, kGasResets);
    }
};

// Base of the two enhanced density groups. It binds units and resets for reference volume, net
// mass and net volume, but no flow, total or inventory values.
template <class Kind>
class EnhancedDensity : public ModbusTotalizer<Kind> {
public:
    // Reads the item that the constructor binds without a control; without that binding there
    // would be nothing to read the mode from.
    int GetEnhancedDensityMode() override { return this->ValueOf(kMode); }
    DWORD ResetEdReferenceVolumeTotal() override { return this->Switch(kReferenceResets.total); }
    DWORD ResetEdVolumeInventory() override { return this->Switch(*kReferenceResets.inventory); }
    // In these dialogs the plain mass and volume totals stand for the net ones: ResetMassTotal
    // switches the net mass coil, and ResetVolumeTotal the net volume coil.
    DWORD ResetMassTotal() override { return this->Switch(kNetMassResets.total); }
    DWORD ResetEdNetMassInventory() override { return this->Switch(*kNetMassResets.inventory); }
    DWORD ResetVolumeTotal() override { return this->Switch(kNetVolumeResets.total); }
    DWORD ResetEdNetVolumeInventory() override { return this->Switch(*kNetVolumeResets.inventory); }

protected:
    EnhancedDensity() : ModbusTotalizer<Kind>(kPikeAll) {
        this->bind(kMode);
        // Reference volume and net volume are both shown in the units of the ordinary volume
        // registers, and net mass in those of mass. There is no separate unit register for them
        // here.
        this->BindUnitsAndResets(kReferenceVolume, kVolumeFlowUnit, kVolumeTotalUnit, kReferenceResets);
        this->BindUnitsAndResets(kNetMass, kMassFlowUnit, kMassTotalUnit, kNetMassResets);
        this->BindUnitsAndResets(kNetVolume, kVolumeFlowUnit, kVolumeTotalUnit, kNetVolumeResets);
    }
};
}  // namespace

class QorGroupTotalizerControl : public MassAndVolume<TotalizerControlGroup> {
public:
    QorGroupTotalizerControl() : MassAndVolume(kAll, kMass, kVolume) {}
};

// Has other control ids than the plain dialog, and one more counter for the frequency input. The
// base constructor has bound mass, volume and perhaps gas before this body runs.
class QorGroupTotalizerControlPike : public MassAndVolume<TotalizerControlPikeGroup> {
public:
    QorGroupTotalizerControlPike() : MassAndVolume(kPikeAll, kPikeMass, kPikeVolume) {
        BindValues(kInput, Open("sfp31229_FrequencyInputFlowRate"), Open("sfp31231_FrequencyInputTotal"),
                   Open("sfp31233_FrequencyInputInventory"));
        // The input's units have registers of their own, and kInputResets brings no inventory
        // coil, so only the total gets a reset button.
        BindUnitsAndResets(kInput, {"wnc41221_FrequencyInputUnitCode", L"FrequencyInputUnit"},
                           {Open("wnc31235_FrequencyInputTotalOrInventUnitCode"), L"FrequencyInputTotInvUnit"},
                           kInputResets);
    }
    DWORD ResetFrequencyInputTotal() override { return Switch(kInputResets.total); }
};

// Derives from ModbusTotalizer directly, so mass and gas aren't bound. Its volume commands are
// redirected: ResetVolumeTotal and ResetVolumeInventory switch the API coils, not those in
// kVolumeResets.
class QorGroupTotalizerControlAPI : public ModbusTotalizer<TotalizerControlAPIGroup> {
public:
    QorGroupTotalizerControlAPI() : ModbusTotalizer(kAll) {
        BindValues(kApiVolume, Open("sfp30331_APIVolumeFlowRate"), Open("sfp30333_APIVolumeTotal"),
                   Open("sfp30335_APIVolumeInventory"));
        BindUnitsAndResets(kApiVolume, kVolumeFlowUnit, kVolumeTotalUnit, kApiResets);
    }
    DWORD ResetVolumeTotal() override { return Switch(kApiResets.total); }
    DWORD ResetVolumeInventory() override { return Switch(*kApiResets.inventory); }
};

// Needs no body, because the default constructor of EnhancedDensity does all the binding.
class QorGroupEDTotalizerControl : public EnhancedDensity<EDTotalizerControlGroup> {};

class QorGroupEDTotalizerControlNickel : public EnhancedDensity<EDTotalizerControlNickelGroup> {
public:
    QorGroupEDTotalizerControlNickel() { leaveSlots(); }  // it publishes these variables itself
};

// The classes are named only here, as template arguments of a static object. A new group has to
// join this list as well, since nothing else in the file refers to it.
static const OfferGroups<QorGroupTotalizerControl, QorGroupTotalizerControlPike, QorGroupTotalizerControlAPI,
                         QorGroupEDTotalizerControl, QorGroupEDTotalizerControlNickel>
    offered;
