// The totalizers of mass and volume, and those of petroleum measurement.
#include "catalogue/variables.h"
#include "client/shell/screen/screens.h"
#include "client/texts/clienttexts.h"
#include "client/views/monitoring/processvars.h"
#include "client/views/monitoring/totalizerview.h"
#include "client/views/monitoring/totals.h"

namespace {
using namespace TotalizerDialog;
using I = ITotalizerControl;
const ClientText IDS_API_TOTALIZER(10096, L"API Totalizer Control Dialog");
const ClientText IDS_API_TOTALIZER_TITLE(10776, L"API Totalizer Control -");

// The gas counterpart of a volume row, hidden at first. Its first cell is empty because the volume
// row's label serves both: ShowLabels writes the gas name there when gas is measured.
constexpr Line GasRow(const Counter::Row& row, const wchar_t* reset = nullptr) {
    return Same({}, Value(row.value, Hidden), {row.unit, L"", Hidden},
                reset ? Ctl<CButton>(row.reset, reset, Hidden) : Control{});
}
// The counters are template arguments, so two dialogs with different control ids share one layout.
// The gas rows use kGas in both.
template <const Counter& Mass, const Counter& Volume>
constexpr Line kMassAndVolume[] = {
    Box(1011, L"Mass"),
    CounterRow(Mass.flow, L"Flow Rate"),
    CounterRow(Mass.total, L"Total", L"Reset Mass Total"),
    CounterRow(Mass.inventory, L"Inventory", L"Reset Mass Inventory"),
    EndBox(),
    Box(VolumeBox, L"Volume"),
    CounterRow(Volume.flow, L"Flow Rate"),
    GasRow(kGas.flow),
    CounterRow(Volume.total, L"Total", L"Reset Volume Total"),
    GasRow(kGas.total, L"Reset Gas Volume Total"),
    CounterRow(Volume.inventory, L"Inventory", L"Reset Volume Inventory"),
    GasRow(kGas.inventory, L"Reset Gas Volume Inventory"),
    EndBox(),
};
constexpr Line kGeneralLines[] = {Use(kMassAndVolume<kMass, kVolume>), Use(kAllTotals<kAll, 1070>)};
// The inventory of the frequency input has no reset button, and PikeActions accordingly has no
// action for it.
constexpr Line kPikeLines[] = {
    Use(kMassAndVolume<kPikeMass, kPikeVolume>),
    Box(-1, L"Frequency Input"),
    CounterRow(kInput.flow, L"Flow Rate"),
    CounterRow(kInput.total, L"Total", L"Reset Frequency Input Total"),
    CounterRow(kInput.inventory, L"Inventory"),
    EndBox(),
    Use(kAllTotals<kPikeAll, 2018>),
};
constexpr Line kApiLines[] = {
    Box(1013, L"Volume At Ref Temp"),
    CounterRow(kApiVolume.flow, L"Flow Rate"),
    CounterRow(kApiVolume.total, L"Total", L"Reset Volume Total"),
    CounterRow(kApiVolume.inventory, L"Inventory", L"Reset Volume Inventory"),
    EndBox(),
    Use(kAllTotals<kAll, 1070>),
};
// Shared by the Sorn and Wend dialogs, which differ in what they put below it.
constexpr Line kFlowOnly[] = {
    Measured({-1, L"Flow Rate"}, FlowOnlyDialog::Flow, FlowOnlyDialog::FlowUnit),
    Measured({-1, L"Total"}, FlowOnlyDialog::Total, FlowOnlyDialog::TotalUnit),
};
// A single button resets everything here; TotalizerControlSorn ties it to ResetAllTotals.
constexpr Line kSornLines[] = {Use(kFlowOnly), Buttons(Ctl<CButton>(FlowOnlyReset, L"Reset"))};
// Offers start and stop but no reset, which is why TotalizerControlWend passes an empty list of
// actions.
constexpr Line kWendLines[] = {
    Use(kFlowOnly),
    Box(1070, L"All Totals"),
    StartAndStop(kAll),
    EndBox(),
    Box(-1, L"WARNING"),
    Row({-1, L"Stopping the Totalizer will disable the frequency output.", Note}),
    EndBox(),
};
constexpr const wchar_t* kCaption = L"Totalizer Control";
constexpr DialogTemplate kGeneral{247, kCaption, kGeneralLines}, kPike{290, kCaption, kPikeLines},
    kSorn{164, kCaption, kSornLines}, kWend{257, kCaption, kWendLines}, kApi{361, L"API Totalizer Control", kApiLines};

// Ties each reset button to the group method it calls. A button added to kMassAndVolume needs its
// entry here. Mass and volume ids vary by dialog, those of gas don't.
TotalizerView::Actions ActionsOf(const Counter& mass, const Counter& volume) {
    return {{mass.total.reset, &I::ResetMassTotal},      {mass.inventory.reset, &I::ResetMassInventory},
            {volume.total.reset, &I::ResetVolumeTotal},  {volume.inventory.reset, &I::ResetVolumeInventory},
            {kGas.total.reset, &I::ResetGasStdVolTotal}, {kGas.inventory.reset, &I::ResetApiGsvInventory}};
}
// The six common actions and a seventh for the frequency input's total.
TotalizerView::Actions PikeActions() {
    auto actions = ActionsOf(kPikeMass, kPikeVolume);
    actions.push_back({kInput.total.reset, &I::ResetFrequencyInputTotal});
    return actions;
}
}  // namespace

// The general screen: mass, volume or gas, and all totals together.
class TotalizerControl : public PageOf<TotalizerControlGroup, TotalizerView> {
public:
    TotalizerControl() : PageOf(kGeneral, IDS_TOTALIZER, IDS_TOTALIZER_TITLE, kAll, ActionsOf(kMass, kVolume)) {}

private:
    void UpdateControls() override {
        // The gas button is set along with the volume one, whichever of the two is showing.
        for (const Counter* counter : {&kMass, &kVolume, &kGas}) Allow(counter->total.reset, HasSingleResets());
        Allow(kMass.inventory.reset, MayResetInventories());
        // Takes the inventory permission along, since the inventory buttons of volume and gas are
        // not set here.
        ShowVolume(kVolume, MayResetInventories());
    }
};

// The general screen's counters with ids of their own, plus a frequency input. Labels follow the
// transmitter's own names for its totals.
class TotalizerControlPike : public PageOf<TotalizerControlPikeGroup, TotalizerView> {
public:
    TotalizerControlPike() : PageOf(kPike, IDS_TOTALIZER, IDS_TOTALIZER_TITLE, kPikeAll, PikeActions()) {}

private:
    void OnInitialUpdate() override {
        // Has to come before the base's start, so that the names are there when UpdateControls
        // shows them.
        m_transmitter->LoadTotalizerLabels();
        TotalizerView::OnInitialUpdate();
    }
    void UpdateControls() override {
        const bool hasGas = HasGasVolume(*m_transmitter);
        ShowLabels(kPikeMass, Variable::MassTotal, Variable::MassInventory);
        // One pair of labels serves volume and gas, so the variable is chosen by what the
        // transmitter measures.
        ShowLabels(kPikeVolume, hasGas ? Variable::GasVolumeTotal : Variable::VolumeTotal,
                   hasGas ? Variable::GasVolumeInventory : Variable::VolumeInventory);
        ShowLabels(kInput, Variable::FrequencyInputTotal, Variable::FrequencyInputInventory);
        // Both units are derived from the text in the flow's unit control, so that text must be up
        // to date first.
        for (const int unit : {kInput.total.unit, kInput.inventory.unit})
            SetDlgItemText(unit, TotalUnitOf(GetDlgItemText(kInput.flow.unit)));

        for (const Counter* counter : {&kPikeMass, &kPikeVolume, &kInput})
            Allow(counter->total.reset, HasSingleResets());
        Allow(kPikeMass.inventory.reset, MayResetInventories());
        ShowVolume(kPikeVolume, MayResetInventories());
        // Comes last, because Allow and ShowVolume above could otherwise enable again what is
        // withdrawn here. The frequency input keeps its controls.
        if (m_transmitter->Has(Option::FrequencyInputOnly))
            for (const Counter* counter : {&kPikeMass, &kPikeVolume, &kGas}) Withdraw(*counter);
    }
    void ShowLabels(const Counter& counter, int total, int inventory) {
        ShowTotalLabel(*this, counter.total.label, total);
        ShowTotalLabel(*this, counter.inventory.label, inventory);
    }
    // Greys a counter out but leaves it in place, and empties its values so that no old figure
    // remains.
    void Withdraw(const Counter& counter) {
        for (const Counter::Row& row : {counter.flow, counter.total, counter.inventory}) {
            // An id of 0 stands for a control the row doesn't have, such as a missing reset
            // button.
            for (const int id : {row.label, row.value, row.unit, row.reset})
                if (id) EnableItems({id}, false);
            SetDlgItemText(row.value, L"");
        }
    }
};

// Has no UpdateControls of its own: its one button does not depend on the permissions for single
// resets or inventories.
class TotalizerControlSorn : public PageOf<TotalizerControlSornGroup, TotalizerView> {
public:
    TotalizerControlSorn()
        : PageOf(kSorn, IDS_TOTALIZER, IDS_TOTALIZER_TITLE, kAll, Actions{{FlowOnlyReset, &I::ResetAllTotals}}) {}
};

class TotalizerControlWend : public PageOf<TotalizerControlWendGroup, TotalizerView> {
public:
    TotalizerControlWend() : PageOf(kWend, IDS_TOTALIZER, IDS_TOTALIZER_TITLE, kAll, Actions()) {}
};

// Petroleum measurement: one volume counter with two resets, beside the start and stop of all
// totals.
class TotalizerControlAPI : public PageOf<TotalizerControlAPIGroup, TotalizerView> {
public:
    TotalizerControlAPI()
        : PageOf(kApi, IDS_API_TOTALIZER, IDS_API_TOTALIZER_TITLE, kAll,
                 Actions{{kApiVolume.total.reset, &I::ResetVolumeTotal},
                         {kApiVolume.inventory.reset, &I::ResetVolumeInventory}}) {}

private:
    void OnInitialUpdate() override {
        m_transmitter->LoadTotalizerLabels();
        TotalizerView::OnInitialUpdate();
    }
    void UpdateControls() override {
        // Labels are set on each update from the names loaded in OnInitialUpdate.
        ShowTotalLabel(*this, kApiVolume.total.label, Variable::ApiVolumeTotal);
        ShowTotalLabel(*this, kApiVolume.inventory.label, Variable::ApiVolumeInventory);
        // The total and the inventory depend on separate permissions, so one button may be enabled
        // without the other.
        Allow(kApiVolume.total.reset, HasSingleResets());
        Allow(kApiVolume.inventory.reset, MayResetInventories());
    }
};

// Each screen is offered under its class name, one for each of the five dialogs above.
static const OfferScreen<TotalizerControl> kGeneralScreen("TotalizerControl");
static const OfferScreen<TotalizerControlPike> kPikeScreen("TotalizerControlPike");
static const OfferScreen<TotalizerControlSorn> kSornScreen("TotalizerControlSorn");
static const OfferScreen<TotalizerControlWend> kWendScreen("TotalizerControlWend");
static const OfferScreen<TotalizerControlAPI> kApiScreen("TotalizerControlAPI");
