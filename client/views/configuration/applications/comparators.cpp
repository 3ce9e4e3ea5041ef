// The tab "Discrete Events": five comparators, one at a time.
#include "client/views/configuration/applications/comparators.h"
#include "client/shell/page/indexpage.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace ComparatorsDialog;
const ClientText IDS_CONFIG_DISCRETE_EVENTS(10086, L"Configuration - Discrete Events");

constexpr Line kLines[] = {
    Row({1974, L"Event Name"}, codes(Comparator, L"EventCode")),
    Row({1976, L"Event Type"}, codes(Action, L"EventActionCode")),
    Row({1982, L"Process Variable (PV)"}, codes(Watched, L"ProcVar_Event")),
    Row({1980, L"Low Setpoint (A)"}, edit(LowSetpoint), {LowUnit, L"Unit"}),
    Row({1978, L"High Setpoint (B)"}, edit(HighSetpoint), {HighUnit, L"Unit"}),
    kPageButtons,
};
constexpr DialogTemplate kDialog{288, L"Discrete Events", kLines};
enum : int { kInRange = 2, kOutOfRange = 3 };  // of "EventActionCode"
}  // namespace

class ConfigEventsPike : public PageOf<ConfigEventsPikeGroup, IndexPage> {
public:
    ConfigEventsPike()
        : PageOf(kDialog, IDS_CONFIG_DISCRETE_EVENTS, Comparator, Ids{Action, Watched, LowSetpoint, HighSetpoint}) {}

protected:
    DWORD Select(int index) override { return group().SelectProcessComparator(index); }
    void UpdateControls() override {
        IndexPage::UpdateControls();
        Lock({Watched}, {LowSetpoint, HighSetpoint});
        const int action = CodeOf(Action);
        EnableIf((action < 0 || action == kInRange || action == kOutOfRange) && !IsHot({Watched}),
                 RowsOf({HighSetpoint}));
    }
};

static const OfferScreen<ConfigEventsPike> kOffer("ConfigEventsPike");
