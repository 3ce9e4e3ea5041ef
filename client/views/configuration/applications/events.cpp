// The tab "Events": two variables, each watched against a setpoint.
#include "client/views/configuration/applications/events.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace EventsDialog;
const ClientText IDS_CONFIG_EVENTS(10016, L"Configuration - Events");

constexpr Line kLines[] = {
    Box(1236, L"Event 1"),
    Row({1238, L"Variable"}, codes(Variable1, L"ProcVar_Event")),
    Row({1239, L"Type"}, codes(Type1, L"EventType")),
    Row({1240, L"Setpoint"}, edit(Setpoint1), {Unit1, L"Units"}),
    EndBox(),
    Box(1237, L"Event 2"),
    Row({1241, L"Variable"}, codes(Variable2, L"ProcVar_Event")),
    Row({1242, L"Type"}, codes(Type2, L"EventType")),
    Row({1243, L"Setpoint"}, edit(Setpoint2), {Unit2, L"Units"}),
    EndBox(),
    kPageButtons,
};
constexpr DialogTemplate kDialog{173, L"Events", kLines};
}  // namespace

class ConfigEvents : public PageOf<ConfigEventsGroup> {
public:
    ConfigEvents() : PageOf(kDialog, IDS_CONFIG_EVENTS) {}

protected:
    void UpdateControls() override {
        if (!IsHartProtocol()) return;
        Lock({Variable1}, {Type1, Setpoint1});  // their command carries the variable's unit
        Lock({Variable2}, {Type2, Setpoint2});
    }
};

static const OfferScreen<ConfigEvents> kOffer("ConfigEvents");
