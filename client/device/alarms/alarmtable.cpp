#include "client/device/alarms/alarmtable.h"
#include "client/device/connection/transmitter.h"
#include "client/texts/clienttexts.h"

namespace {
const std::vector<ClientText> kTexts = [] {
    std::vector<ClientText> texts;
    for (const AlarmFacts& a : AllAlarms()) texts.emplace_back(a.textId, a.text);
    return texts;
}();
}  // namespace

CString GetAlarmText(Alarm alarm) {
    for (const AlarmFacts& a : AllAlarms())
        if (a.alarm == alarm) return LoadString(a.textId);
    return {};
}
AlarmFacts FindAlarmBit(Alarm alarm, const QorTransmitter& t) {
    return FactsOf(alarm, *modelOf(t.GetDeviceTypeCode()), t.GetSoftwareRevision());
}
