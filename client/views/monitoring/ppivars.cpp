// The five screens of the transmitter's own display, four variables each.
#include "client/views/monitoring/ppivars.h"
#include "catalogue/variables.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/winformview.h"
#include "client/texts/clienttexts.h"
#include "platform/ui/readout.h"

namespace {
using PpiVarsDialog::kRows;
const ClientText IDS_NONE(10525, L"None");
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

constexpr Line RowOf(Control label, const PpiVarsDialog::Row& row) {
    return Row(label, {row.name, L"", Wide}, Value(row.value), {row.unit});
}

template <int Place, class Group>  // counted from 0
class PpiVarsScreenPike : public WinFormView {
public:
    PpiVarsScreenPike() : WinFormView(kDialog, kNames[Place], &m_wrapper, kTitles[Place], true) {}

protected:
    void OnValuesShown() override {
        for (int i = 0; i < 4; ++i) {
            const PpiVarsDialog::Row& row = kRows[Place][i];
            const bool isUsed = m_wrapper.group->GetDisplayVariableCode(4 * Place + i + 1) != Variable::None;
            const bool wasUsed = GetDlgItem(row.value)->IsWindowEnabled();
            EnableItems({row.value}, isUsed);
            if (isUsed && !wasUsed) ShowValues(*GetGroup(), false);  // also what is as it was before
        }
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
    static constexpr DialogTemplate kDialog{292 + Place, L"PPI Variables", kLines};
    TEMPLATE_GROUP_POINTER_WRAPPER<Group> m_wrapper;
};
}  // namespace

static const OfferScreen<PpiVarsScreenPike<0, PpiVarsScreen1PikeGroup>> kScreen1("PpiVarsScreen1Pike");
static const OfferScreen<PpiVarsScreenPike<1, PpiVarsScreen2PikeGroup>> kScreen2("PpiVarsScreen2Pike");
static const OfferScreen<PpiVarsScreenPike<2, PpiVarsScreen3PikeGroup>> kScreen3("PpiVarsScreen3Pike");
static const OfferScreen<PpiVarsScreenPike<3, PpiVarsScreen4PikeGroup>> kScreen4("PpiVarsScreen4Pike");
static const OfferScreen<PpiVarsScreenPike<4, PpiVarsScreen5PikeGroup>> kScreen5("PpiVarsScreen5Pike");
