#include "client/views/configuration/tools/alarm.h"

using namespace AlarmDialog;

class QorGroupConfigAlarm : public ConfigAlarmGroup {
public:
    QorGroupConfigAlarm() {
        bind("wnc41237_AlarmIndexCode", {AlarmCode});
        bind("wnc41238_AlarmSeverityCode", {Severity});
    }
    DWORD SelectAlarmIndex(int code) override { return WriteItem(FindItemByControl(AlarmCode), VARIANT(code)); }
};

static const OfferGroups<QorGroupConfigAlarm> offered;
