// The five screens of the transmitter's own display, four variables each.
#include "client/views/monitoring/ppivars.h"
#include "catalogue/variables.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/winformview.h"
#include "client/texts/clienttexts.h"
#include "platform/ui/readout.h"

namespace {
using PpiVarsDialog::kRows;
// Stands in the name column of a place that the display doesn't use.
const ClientText IDS_NONE(10525, L"None");
// Indexed by Place, like kTitles and kRows, so the three must keep the same order.
const ClientText kNames[] = {{10067, L"PPI Variables - Screen 1"},
                             {10068, L"PPI Variables - Screen 2"},
                             {10069, L"PPI Variables - Screen 3"},
                             {10070, L"PPI Variables - Screen 4"},
                             {10071, L"PPI Variables - Screen 5"}};
const ClientText kTitles[] = {{10753, L"PPI Variables - Screen 1"},
                              {10754, L"PPI Variables - Screen 2"},
                              {10755, L"PPI Variables - Screen 3"},
                              {10756, L"PPI Variables - Screen 4"},
                              {10757, L"PPI Variables - Screen 5"}};

// The name is a control of its own beside the fixed label, because the variable shown at a place
// can change.
constexpr Line RowOf(Control label, const PpiVarsDialog::Row& row) {
    return Row(label, {row.name, L"", Wide}, Value(row.value), {row.unit});
}

template <int Place>  // counted from 0
class PpiVarsScreenPike : public WinFormView {
public:
    explicit PpiVarsScreenPike(ScreenGroup<> group)
        : WinFormView(kDialog, kNames[Place], kTitles[Place], true, std::move(group)) {}

protected:
    // Works in two passes: first find out which places are used, then blank the others.
    void OnValuesShown() override {
        for (int i = 0; i < 4; ++i) {
            const PpiVarsDialog::Row& row = kRows[Place][i];
            // The device counts its variables from 1 across the screens: Place 2 and i 1 ask for
            // variable 10.
            const bool isUsed = m_device.GetDisplayVariableCode(4 * Place + i + 1) != Variable::None;
            // The enabled state of the value control serves as the memory of the last pass, so it
            // must be read before EnableItems changes it.
            const bool wasUsed = GetDlgItem(row.value)->IsWindowEnabled();
            EnableItems({row.value}, isUsed);
            // The texts of this place were wiped while it was unused, and an unchanged item
            // wouldn't be written again by itself.
            if (isUsed && !wasUsed) ShowValues(*GetGroup(), false);  // also what is as it was before
        }
        // Has to follow the first loop, since ShowValues there may write into unused places again.
        for (const PpiVarsDialog::Row& row : kRows[Place]) {
            if (GetDlgItem(row.value)->IsWindowEnabled()) continue;
            SetDlgItemText(row.name, LoadString(IDS_NONE));
            SetDlgItemText(row.value, L"");
            SetDlgItemText(row.unit, L"");
        }
    }

private:
    static constexpr Line kLines[] = {
        RowOf({2056, L"Var1"}, kRows[Place][0]),
        RowOf({1068, L"Var2"}, kRows[Place][1]),
        RowOf({1069, L"Var3"}, kRows[Place][2]),
        RowOf({1070, L"Var4"}, kRows[Place][3]),
    };
    // Gives the five screens the dialog numbers 292 to 296.
    static constexpr DialogTemplate kDialog{292 + Place, L"PPI Variables", kLines};
    // Throws if the group doesn't implement IPpiVars.
    IPpiVars& m_device = dynamic_cast<IPpiVars&>(*GetGroup());
};
}  // namespace

// The template counts screens from 0, the groups and names from 1; each pair must differ by
// exactly one.
static const OfferScreen<PageOf<PpiVarsScreen1PikeGroup, PpiVarsScreenPike<0>>> kScreen1("PpiVarsScreen1Pike");
static const OfferScreen<PageOf<PpiVarsScreen2PikeGroup, PpiVarsScreenPike<1>>> kScreen2("PpiVarsScreen2Pike");
static const OfferScreen<PageOf<PpiVarsScreen3PikeGroup, PpiVarsScreenPike<2>>> kScreen3("PpiVarsScreen3Pike");
static const OfferScreen<PageOf<PpiVarsScreen4PikeGroup, PpiVarsScreenPike<3>>> kScreen4("PpiVarsScreen4Pike");
static const OfferScreen<PageOf<PpiVarsScreen5PikeGroup, PpiVarsScreenPike<4>>> kScreen5("PpiVarsScreen5Pike");
