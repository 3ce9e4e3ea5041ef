#include "client/device/connection/session.h"
#include "client/hart/configuration/indexedgroup.h"
#include "client/views/configuration/tools/alarm.h"

class HartQorGroupConfigAlarm : public IndexedGroup<ConfigAlarmGroup> {
public:
    HartQorGroupConfigAlarm() {
        using namespace AlarmDialog;
        const ItemRef alarm = item(Opc::AlarmSeverity);
        if (!alarm) return;
        m_index = FirstAlarm(Session().IsEnabled(Option::FrequencyInputOnly));
        bind(alarm, {AlarmCode});
        bind(alarm.command->GetField("byAlarmSeverityCode"), {Severity}, through(Opc::AlarmSeverityWrite));
        follow(*alarm.command);
    }
    DWORD SelectAlarmIndex(int code) override { return Select(code); }
};

static const OfferGroups<HartQorGroupConfigAlarm> offered;
