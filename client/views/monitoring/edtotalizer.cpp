// The totalizers of enhanced density.
#include "catalogue/variables.h"
#include "client/shell/screen/screens.h"
#include "client/texts/clienttexts.h"
#include "client/views/monitoring/edrows.h"
#include "client/views/monitoring/totalizerview.h"

namespace {
using namespace TotalizerDialog;
using I = ITotalizerControl;
const ClientText IDS_ED_TOTALIZER_TITLE(10765, L"ED Totalizer Control -");

// Each counter row takes its controls from the same constants that AllRows and the reset table
// use, so a reset button and its value stay together.
constexpr Line kLines[] = {
    Box(-1, L"Vol At Ref Temp"),
    CounterRow(kReferenceVolume.flow, L"Flow Rate"),
    CounterRow(kReferenceVolume.total, L"Total", L"Reset Vol Total At Ref Temp"),
    CounterRow(kReferenceVolume.inventory, L"Inventory", L"Reset Vol Inv At Ref Temp"),
    EndBox(),
    Box(-1, L"Net Mass"),
    CounterRow(kNetMass.flow, L"Flow Rate"),
    CounterRow(kNetMass.total, L"Total", L"Reset Net Mass Total"),
    CounterRow(kNetMass.inventory, L"Inventory", L"Reset Net Mass Inventory"),
    EndBox(),
    Box(VolumeBox, L"Net Volume"),
    CounterRow(kNetVolume.flow, L"Flow Rate"),
    CounterRow(kNetVolume.total, L"Total", L"Reset Net Volume Total"),
    CounterRow(kNetVolume.inventory, L"Inventory", L"Reset Net Volume Inventory"),
    EndBox(),
    Use(kAllTotals<kPikeAll, 2018>),
};
constexpr DialogTemplate kDialog{306, L"ED Totalizer Control", kLines};

// Flattens the counters into one row per quantity. Only the flow's variable code is given; total
// and inventory get the next two, so the catalogue must number the three consecutively in this
// order. With a flow code of n, the rows get n, n + 1 and n + 2.
std::vector<EdRows::Row> AllRows() {
    std::vector<EdRows::Row> rows;
    for (const EdCounter& ed : kEdCounters) {
        int variable = ed.flow;
        for (const Counter::Row& row : {ed.counter.flow, ed.counter.total, ed.counter.inventory})
            rows.push_back({variable++, row.label, row.value, row.unit});
    }
    return rows;
}

// The parameter is the lowest core software revision at which inventories may be reset. With 24,
// revision 23 is denied and 24 allowed; with 0, every revision that isn't negative passes.
template <int OldestCoreForInventories>
class EdTotalizerView : public TotalizerView {
public:
    // Pairs each reset button with the group operation that it starts. A new button needs an entry
    // here and a matching Allow in UpdateControls.
    explicit EdTotalizerView(ScreenGroup<> group)
        : TotalizerView(kDialog, IDS_TOTALIZER, IDS_ED_TOTALIZER_TITLE, kPikeAll,
                        {{kReferenceVolume.total.reset, &I::ResetEdReferenceVolumeTotal},
                         {kReferenceVolume.inventory.reset, &I::ResetEdVolumeInventory},
                         {kNetMass.total.reset, &I::ResetMassTotal},
                         {kNetMass.inventory.reset, &I::ResetEdNetMassInventory},
                         {kNetVolume.total.reset, &I::ResetVolumeTotal},
                         {kNetVolume.inventory.reset, &I::ResetEdNetVolumeInventory}},
                        std::move(group)) {}

private:
    void OnInitialUpdate() override {
        // The labels come first, so that they are loaded before the base class sets up the screen.
        m_transmitter->LoadTotalizerLabels();
        TotalizerView::OnInitialUpdate();
    }
    void UpdateControls() override {
        const int mode = Totalizer().GetEnhancedDensityMode();
        // Both are needed: the session must offer inventory resets and the core must be recent
        // enough. Totals depend on neither.
        const bool mayResetInventories = Session().offersInventoryReset &&
                                         m_transmitter->GetAttachedCoreSoftwareRevision() >= OldestCoreForInventories;
        for (const EdCounter& ed : kEdCounters) {
            // The flow's variable decides for the whole counter, so its total and inventory
            // buttons follow whether the mode computes that flow.
            Allow(ed.counter.total.reset, EdRows::IsComputed(ed.flow, mode));
            Allow(ed.counter.inventory.reset, EdRows::IsComputed(ed.flow, mode) && mayResetInventories);
        }
        m_rows.Show(*GetGroup(), mode);
    }
    // Built after the base class, whose updater it keeps by reference. The rows are made once per
    // view.
    EdRows m_rows{*this, m_updater, AllRows()};
};
using TotalizerControlED = PageOf<EDTotalizerControlGroup, EdTotalizerView<24>>;
using TotalizerControlEDNickel = PageOf<EDTotalizerControlNickelGroup, EdTotalizerView<0>>;
}  // namespace

// The two screens differ in their group type and in the revision limit: 24 here, none in effect
// for the nickel one.
static const OfferScreen<TotalizerControlED> kStandardScreen("TotalizerControlED");
static const OfferScreen<TotalizerControlEDNickel> kNickelScreen("TotalizerControlEDNickel");
