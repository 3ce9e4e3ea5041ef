/*
 * Shows the discrete inputs and the frequency input, and resets the frequency input's total. The
 * constructors bind registers to controls, and the group's reads then fill them. The only write is
 * the reset, which needs the item that BindAction has made for kReset.
 */
#include "client/modbus/calibration/calibrationgroup.h"
#include "client/views/calibration/outputs/discrete.h"

using namespace InputDialog;

class QorGroupReadDi : public CalibrationGroup<ReadDiGroup> {
public:
    QorGroupReadDi() { BindBit<ShowBitState>(Alarm::DiscreteInput1, Input); }
};
class QorGroupReadDiPike : public CalibrationGroup<ReadDiPikeGroup> {
public:
    QorGroupReadDiPike() {
        BindBit<ShowBitState>(Alarm::DiscreteInput1, Input1);
        BindBit<ShowBitState>(Alarm::DiscreteInput2, Input2);
    }
};

class QorGroupReadFiPike : public CalibrationGroup<ReadFiPikeGroup> {
public:
    QorGroupReadFiPike() {
        // The four numbers and the two unit codes are separate items; a unit that changes on the
        // device is thus shown without binding anything again.
        bind(Open("sfp3xxxx_InputFrequency"), {Frequency});
        bind(Open("sfp31229_FrequencyInputFlowRate"), {Flow});
        bind(Open("sfp31231_FrequencyInputTotal"), {Total});
        bind(Open("sfp31233_FrequencyInputInventory"), {Inventory});
        bind("wnc41221_FrequencyInputUnitCode", {FlowUnit}, ShowUnitCode{L"FrequencyInputUnit"});
        // One code gives the unit of both total and inventory, so a single item serves two
        // controls.
        bind(Open("wnc31235_FrequencyInputTotalOrInventUnitCode"), {TotalUnit, InventoryUnit},
             ShowUnitCode{L"FrequencyInputTotInvUnit"});
        BindAction(kReset, {ResetTotal});
    }
    // Writes true to the coil and nothing else; the new total appears with a later read of its
    // item.
    DWORD ResetFrequencyInputTotal() override { return Send(kReset, true); }

private:
    static constexpr Register kReset = Open("b0xxxx_ResetFrequencyInputTotal");
};

static const OfferGroups<QorGroupReadDi, QorGroupReadDiPike, QorGroupReadFiPike> offered;
