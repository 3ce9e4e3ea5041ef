// Totalizers over HART: command 33 reads each counter, command 146 controls them.
#include "catalogue/variables.h"
#include "client/device/connection/transmitter.h"
#include "client/device/displays/displays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/monitoring/processvars.h"
#include "client/views/monitoring/totalizer.h"
#include <cmath>
#include <deque>

namespace {
using namespace TotalizerDialog;

// Goes out as the single argument of command 146, so the numbers are the protocol's and must not
// be renumbered. The gas total has two codes, 9 and 12; ResetGasStdVolTotal picks one by the
// transmitter's core.
enum class ControlCode {
    Start = 1,
    Stop = 2,
    ResetAllTotals = 4,
    ResetInputTotal = 5,
    ResetApiTotal = 6,
    ResetMassTotal = 8,
    ResetGasTotalOfEnhancedCore = 9,
    ResetGasTotal = 12,
    ResetMassInventory = 13,
    ResetVolumeInventory = 14,
    ResetApiInventory = 15,
    ResetVolumeTotal = 16,
    ResetGasInventory = 20,
};

// Gives any totalizer dialog group the three orders that need no choice of counter. Kind is the
// dialog's own group and declares the virtual methods; the layers below add inventories and single
// counters by deriving from this one.
template <class Kind>
class HartTotalizer : public Kind {
public:
    DWORD StartTotalizers() override { return Send(ControlCode::Start); }
    DWORD StopTotalizers() override { return Send(ControlCode::Stop); }
    DWORD ResetAllTotals() override { return Send(ControlCode::ResetAllTotals); }

protected:
    // Kind is a template parameter, so its members are found only through this->; without it the
    // call would not compile.
    HartTotalizer() { this->whole(m_control); }
    // A scoped enum doesn't turn into a number by itself, hence int(). ResetMassTotal, for
    // example, sends {8}. The result is that of the execution, 0 meaning success.
    DWORD Send(ControlCode code) { return this->execute(m_control, {int(code)}); }

private:
    C146_TotalizerControl m_control{*this};
};

// Adds inventories and the displayed counters. Each counter has its own command 33, and the same
// commands later serve as evidence that an inventory reset took place.
template <class Kind>
class WithInventories : public HartTotalizer<Kind> {
public:
    bool CanResetInventories() override { return true; }
    /// The request is guarded by the transmitter's final assembly number. It need not be answered: the inventories
    /// tell.
    DWORD ResetAllInventories() override {
        // Held until the method returns, so that the read, the reset and the check that may follow
        // happen under one access.
        const DeviceAccess access;
        // The number is read afresh for each reset. If that fails, nothing is sent and the read's
        // error is the answer.
        if (const DWORD result = m_assembly.Read()) return result;
        const DWORD result = this->execute(m_reset, {m_assembly["dwFinalAssyNumber"]});
        // Only a missing answer is looked into. If the inventories show the reset, it becomes 0;
        // otherwise the caller still gets QOR_S_NO_RESPONSE. Other results pass unchanged, and the
        // counters are then not read.
        return result == QOR_S_NO_RESPONSE && AreInventoriesReset() ? 0 : result;
    }

protected:
    WithInventories() {
        this->onDemand(m_assembly);
        this->whole(m_reset);
    }
    // Device variable codes for one counter, in the order of the slots they take in command 33.
    struct Variables {
        int flow, total, inventory;
    };
    // Ties one counter to a command 33 of its own: slot 0 is the flow, slot 1 the total, slot 2
    // the inventory. The order of the codes in refresh and the digits in the field names must
    // change together.
    void BindCounter(const Counter& c, Variables codes, ShowUnitCode flowUnit, ShowUnitCode totalUnit) {
        C033_ReadTransmitterVars& vars = m_counters.emplace_back(*this);
        this->bind(vars["sfpDataValue0"], {c.flow.value});
        this->bind(vars["sfpDataValue1"], {c.total.value});
        this->bind(vars["sfpDataValue2"], {c.inventory.value});
        this->bind(vars["byUnitsCode0"], {c.flow.unit}, flowUnit);
        // Total and inventory share a unit, so the code of slot 1 fills both unit displays.
        this->bind(vars["byUnitsCode1"], {c.total.unit, c.inventory.unit}, totalUnit);
        // The request has four slots and a counter only three variables, so the inventory is asked
        // for twice; slot 3 is bound to nothing.
        this->refresh(vars, {codes.flow, codes.total, codes.inventory, codes.inventory});
    }

private:
    // The size of the inventory without its sign, so that going from -50 to 0 counts as a
    // decrease, 50 to 0. Without the item it is 0.
    static float InventoryIn(const HartCommand& vars) {
        float amount = 0;
        if (const ClientSideItem* item = vars.GetItem(L"sfpDataValue2", false)) item->GetFloatValue(amount);
        return std::abs(amount);
    }
    // Judges a reset by comparing the values held from the last reading with fresh ones. If 120.5
    // has become 0.2 because flow goes on, that is smaller and proves the reset. If all
    // inventories were 0 beforehand, nothing can shrink, and one answered read is enough.
    bool AreInventoriesReset() {
        bool hasAnswered = false, wereEmpty = true;
        for (C033_ReadTransmitterVars& vars : m_counters) {
            // Must come before Read, which puts the new answer into the same items.
            const float before = InventoryIn(vars);
            // Done before the read is tried, so a counter that held an amount but doesn't answer
            // still rules out the case that all were empty.
            wereEmpty &= before == 0;
            if (vars.Read()) continue;  // not every model has all of them
            hasAnswered = true;
            if (InventoryIn(vars) < before) return true;
        }
        // False if no counter answered, since then the values say nothing about the reset.
        return hasAnswered && wereEmpty;
    }
    // A deque, because emplace_back leaves its existing elements where they are. Bindings are made
    // to each command while later ones are still being added; a vector could move them.
    std::deque<C033_ReadTransmitterVars> m_counters;
    C016_ReadFinalAssyNumber m_assembly{*this};
    C242_ResetInventory m_reset{*this};
};

// Mass and volume counters, and on later generations the gas counter too. The derived groups pass
// in the controls, as their dialogs differ in them.
template <class Kind>
class MassAndVolume : public WithInventories<Kind> {
public:
    DWORD ResetMassTotal() override { return this->Send(ControlCode::ResetMassTotal); }
    DWORD ResetVolumeTotal() override { return this->Send(ControlCode::ResetVolumeTotal); }
    DWORD ResetGasStdVolTotal() override {
        // Code 9 with an enhanced core, code 12 without.
        return this->Send(m_transmitter->HasEnhancedCore() ? ControlCode::ResetGasTotalOfEnhancedCore
                                                           : ControlCode::ResetGasTotal);
    }
    DWORD ResetMassInventory() override { return this->Send(ControlCode::ResetMassInventory); }
    DWORD ResetVolumeInventory() override { return this->Send(ControlCode::ResetVolumeInventory); }
    DWORD ResetApiGsvInventory() override { return this->Send(ControlCode::ResetGasInventory); }

protected:
    MassAndVolume(const Counter& mass, const Counter& volume) {
        using namespace Variable;
        this->BindCounter(mass, {MassFlow, MassTotal, MassInventory}, {L"MassFlowUnit", Opc::MassFlowText},
                          {L"MassTotInvUnit", Opc::MassTotalText});
        this->BindCounter(volume, {VolumeFlow, VolumeTotal, VolumeInventory}, {L"VolFlowUnit", Opc::VolumeFlowText},
                          {L"VolTotInvUnit", Opc::VolumeTotalText});
        // On earlier generations no gas counter is bound, so AreInventoriesReset doesn't ask for
        // one either.
        if (m_transmitter->IsLaterGeneration())
            this->BindCounter(kGas, {GasVolumeFlow, GasVolumeTotal, GasVolumeInventory},
                              {L"GasStdVolFlowUnit", Opc::GasFlowText}, {L"GasStdVolTotInvUnit", Opc::GasTotalText});
    }

private:
    // Set by its initializer, which runs before the constructor's body; that body already asks it
    // for the generation.
    const std::shared_ptr<QorTransmitter> m_transmitter = Session().GetTransmitter();
};
}  // namespace

class HartQorGroupTotalizerControl : public MassAndVolume<TotalizerControlGroup> {
public:
    HartQorGroupTotalizerControl() : MassAndVolume(kMass, kVolume) {}
};

// Has a third counter, fed by the frequency input, beside those of the base. BindCounter appends
// it, so it also takes part in the check after an inventory reset.
class HartQorGroupTotalizerControlPike : public MassAndVolume<TotalizerControlPikeGroup> {
public:
    HartQorGroupTotalizerControlPike() : MassAndVolume(kPikeMass, kPikeVolume) {
        using namespace Variable;
        BindCounter(kInput, {FrequencyInputFlow, FrequencyInputTotal, FrequencyInputInventory}, L"FrequencyInputUnit",
                    L"FrequencyInputTotInvUnit");
    }
    DWORD ResetFrequencyInputTotal() override { return Send(ControlCode::ResetInputTotal); }
};

// Derives from WithInventories directly, as its one counter is the API volume. The volume orders
// therefore send the API codes here: 6 for the total and 15 for the inventory, where MassAndVolume
// sends 16 and 14.
class HartQorGroupTotalizerControlAPI : public WithInventories<TotalizerControlAPIGroup> {
public:
    HartQorGroupTotalizerControlAPI() {
        using namespace Variable;
        BindCounter(kApiVolume, {ApiVolumeFlow, ApiVolumeTotal, ApiVolumeInventory},
                    {L"VolFlowUnit", Opc::VolumeFlowText}, {L"VolTotInvUnit", Opc::VolumeTotalText});
    }
    DWORD ResetVolumeTotal() override { return Send(ControlCode::ResetApiTotal); }
    DWORD ResetVolumeInventory() override { return Send(ControlCode::ResetApiInventory); }
};

// Shows one flow and its total from the dynamic variables of command 3, the flow as PV and the
// total as TV. The units may be those of mass or of volume, so both tables are given.
class HartQorGroupTotalizerControlSorn : public HartTotalizer<TotalizerControlSornGroup> {
public:
    HartQorGroupTotalizerControlSorn() {
        using namespace FlowOnlyDialog;
        bind(m_vars["sfpPVDataValue"], {Flow});
        bind(m_vars["byPVUnitsCode"], {FlowUnit}, ShowUnitCode{{{L"MassFlowUnit"}, {L"VolFlowUnit"}}});
        bind(m_vars["sfpTVDataValue"], {Total});
        bind(m_vars["byTVUnitsCode"], {TotalUnit}, ShowUnitCode{{{L"MassTotInvUnit"}, {L"VolTotInvUnit"}}});
    }

private:
    C003_ReadDynVarsAndPVCurrent m_vars{*this};
};

class HartQorGroupTotalizerControlWend : public HartTotalizer<TotalizerControlWendGroup> {
public:
    HartQorGroupTotalizerControlWend() {
        using namespace FlowOnlyDialog;
        bind(m_vars["sfpDataValue0"], {Flow});
        bind(m_vars["byUnitsCode0"], {FlowUnit},
             ShowUnitCode{{{L"MassFlowUnit", Opc::MassFlowText}, {L"VolFlowUnit", Opc::MassFlowText}}});
        bind(m_vars["sfpDataValue2"], {Total});
        bind(m_vars["byUnitsCode2"], {TotalUnit},
             ShowUnitCode{{{L"MassTotInvUnit", Opc::MassTotalText}, {L"VolTotInvUnit", Opc::MassTotalText}}});
        // The order decides the slots: the total comes third and is therefore read from
        // sfpDataValue2. Temperature and density fill slots 1 and 3, which are not bound.
        refresh(m_vars, {Variable::MassFlow, Variable::Temperature, Variable::MassTotal, Variable::Density});
    }

private:
    C033_ReadTransmitterVars m_vars{*this};
};

// Nothing calls this object by name; a group is offered from here by standing in its type list.
static const OfferGroups<HartQorGroupTotalizerControl, HartQorGroupTotalizerControlPike,
                         HartQorGroupTotalizerControlAPI, HartQorGroupTotalizerControlSorn,
                         HartQorGroupTotalizerControlWend>
    offered;
