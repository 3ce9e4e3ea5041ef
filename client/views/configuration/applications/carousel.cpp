// The tab "Carousel Safety": both events and the first comparator, as a filling machine uses them.
#include "client/views/configuration/applications/carousel.h"
#include "client/shell/page/indexpage.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace CarouselDialog;
const ClientText IDS_CONFIG_CAROUSEL(10074, L"Configuration - Carousel Safety");

constexpr Line kLines[] = {
    Box(1952, L"Target (Event 1)"),
    Row({-1, L"Variable"}, codes(TargetVariable, L"ProcVar_Event")),
    Row({-1, L"Type"}, codes(TargetType, L"EventType")),
    Row({-1, L"Setpoint"}, edit(TargetSetpoint), {TargetUnit, L"Units"}),
    EndBox(),
    Box(1237, L"High Flow (Event 2)"),
    Row({-1, L"Variable"}, codes(HighVariable, L"ProcVar_Event")),
    Row({-1, L"Type"}, codes(HighType, L"EventType")),
    Row({-1, L"Setpoint"}, edit(HighSetpoint), {HighUnit, L"Units"}),
    EndBox(),
    Column(),
    Box(1252, L"Low Flow (Process Comparator 1)"),
    Row({-1, L"Variable"}, codes(LowVariable, L"ProcVar_Event"), codes(Comparator, L"EventCode", Hidden)),
    Row({-1, L"Type"}, codes(LowType, L"EventActionCode")),
    Row({-1, L"Setpoint"}, edit(LowSetpoint), {LowUnit, L"Units"}),
    Row({-1, L"Timeout"}, edit(Timeout), {-1, L"Sec"}),
    EndBox(),
    Row({-1, L"Alarm Override"}, edit(AlarmOverride), {-1, L"Sec"}),
    Row(check(InhibitSlugFlow, L"Inhibit Slug Flow Event Actions")),
    kPageButtons,
};
constexpr DialogTemplate kDialog{299, L"Carousel Safety", kLines};

const ConfigPage::Ids kOfComparator = {LowVariable, LowType, LowSetpoint};
constexpr int kFirstComparator = 0;
}  // namespace

class ConfigCarouselSafety : public PageOf<ConfigCarouselSafetyGroup, IndexPage> {
public:
    ConfigCarouselSafety() : PageOf(kDialog, IDS_CONFIG_CAROUSEL, Comparator, kOfComparator) {}

protected:
    bool OnSetActive() override {
        const bool result = PageOf::OnSetActive();
        BeginWith(kFirstComparator);
        return result;
    }
    void UpdateControls() override { EnableIf(CodeOf(Comparator) == kFirstComparator, kOfComparator); }
};

static const OfferScreen<ConfigCarouselSafety> kOffer("ConfigCarouselSafety");
