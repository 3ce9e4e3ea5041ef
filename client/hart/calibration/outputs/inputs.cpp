/*
 * Shows the discrete inputs and the frequency input, and resets the frequency input's total. The
 * discrete groups bind the state of an alarm bit to a control; the frequency group combines a
 * reading of the raw frequency with a request for flow, total and inventory.
 */
#include "catalogue/variables.h"
#include "client/hart/calibration/calibrationgroup.h"
#include "client/views/calibration/outputs/discrete.h"

using namespace InputDialog;

class HartQorGroupReadDi : public HartCalibrationGroup<ReadDiGroup> {
public:
    HartQorGroupReadDi() { BindBit<ShowBitState>(Alarm::DiscreteInput1, Input); }
};
class HartQorGroupReadDiPike : public HartCalibrationGroup<ReadDiPikeGroup> {
public:
    HartQorGroupReadDiPike() {
        BindBit<ShowBitState>(Alarm::DiscreteInput1, Input1);
        BindBit<ShowBitState>(Alarm::DiscreteInput2, Input2);
    }
};

class HartQorGroupReadFiPike : public ReadFiPikeGroup {
public:
    HartQorGroupReadFiPike() {
        bind(m_frequency["wInputFrequency"], {Frequency});
        bind(m_vars["sfpDataValue0"], {Flow});
        bind(m_vars["sfpDataValue1"], {Total});
        bind(m_vars["sfpDataValue2"], {Inventory});
        bind(m_vars["byUnitsCode0"], {FlowUnit}, ShowUnitCode{L"FrequencyInputUnit"});
        bind(m_vars["byUnitsCode1"], {TotalUnit, InventoryUnit}, ShowUnitCode{L"FrequencyInputTotInvUnit"});
        // The order matches the binds above: slot 0 is the flow, 1 the total, 2 the inventory. The
        // flow is repeated to fill the fourth slot, which nothing shows.
        refresh(m_vars, {Variable::FrequencyInputFlow, Variable::FrequencyInputTotal, Variable::FrequencyInputInventory,
                         Variable::FrequencyInputFlow});
        whole(m_control);
    }
    // The same command serves other totalizer actions, so the code in its argument is what makes
    // this a reset of the input's total.
    DWORD ResetFrequencyInputTotal() override {
        constexpr int kResetInputTotal = 5;
        return execute(m_control, {kResetInputTotal});
    }

private:
    C146_TotalizerControl m_control{*this};
    C033_ReadTransmitterVars m_vars{*this};
    C154_ReadFrequencyInputFrequency m_frequency{*this};
};

static const OfferGroups<HartQorGroupReadDi, HartQorGroupReadDiPike, HartQorGroupReadFiPike> offered;
