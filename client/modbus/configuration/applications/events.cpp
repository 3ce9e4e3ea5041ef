/*
 * Binds variable, type and setpoint for two events, with each variable's display filling its own
 * unit label. QorGroupConfigCarouselSafety binds the same six registers as its target and high
 * limits, so the pages edit shared settings.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/views/configuration/applications/events.h"

class QorGroupConfigEvents : public ConfigEventsGroup {
public:
    QorGroupConfigEvents() {
        using namespace EventsDialog;
        bind("wnc40137_Event1VariableAssignment", {Variable1}, ShowUnitsOfVariable{Unit1});
        bind("wnc40139_Event1Type", {Type1});
        bind("sfp40241_Event1Setpoint", {Setpoint1});
        bind("wnc40138_Event2VariableAssignment", {Variable2}, ShowUnitsOfVariable{Unit2});
        bind("wnc40140_Event2Type", {Type2});
        bind("sfp40243_Event2Setpoint", {Setpoint2});
    }
};

static const OfferGroups<QorGroupConfigEvents> offered;
