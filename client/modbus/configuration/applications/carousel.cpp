/*
 * Binds the carousel safety page, whose three limits come from two mechanisms: target and high use
 * events 1 and 2, while low uses a process comparator with an index. For each limit, the display
 * of the variable also fills the unit label beside the setpoint.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/views/configuration/applications/carousel.h"

class QorGroupConfigCarouselSafety : public ConfigCarouselSafetyGroup {
public:
    QorGroupConfigCarouselSafety() {
        using namespace CarouselDialog;
        bind("wnc40137_Event1VariableAssignment", {TargetVariable}, ShowUnitsOfVariable{TargetUnit});
        bind("wnc40139_Event1Type", {TargetType});
        bind("sfp40241_Event1Setpoint", {TargetSetpoint});
        bind("wnc40138_Event2VariableAssignment", {HighVariable}, ShowUnitsOfVariable{HighUnit});
        bind("wnc40140_Event2Type", {HighType});
        bind("sfp40243_Event2Setpoint", {HighSetpoint});
        bind("wnc40609_ProcessComparatorIndex", {Comparator});
        bind("wnc40615_ProcessComparatorXVarCode", {LowVariable}, ShowUnitsOfVariable{LowUnit});
        bind("wnc40610_ProcessComparatorXAction", {LowType});
        bind("sfp40611_ProcessComparatorXSetpointA", {LowSetpoint});
        // This register and the next are also bound by QorGroupConfigBatcher, as NoFlowTimeout and
        // AlarmTimeout, so a write from either page reaches the same setting.
        bind("sfp41257_DiscreteBatchNoFlowTimeout", {Timeout});
        bind("sfp41259_DiscreteBatchAlarmTimeout", {AlarmOverride});
        bind("b00088_EnableInhibitSlugFlowEventActions", {InhibitSlugFlow});
    }
};

static const OfferGroups<QorGroupConfigCarouselSafety> offered;
