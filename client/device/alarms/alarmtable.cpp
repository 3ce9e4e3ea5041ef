#include "client/device/alarms/alarmtable.h"
#include "client/device/connection/transmitter.h"
#include "client/texts/clienttexts.h"

namespace {
const std::vector<ResourceText> kTexts = [] {
    std::vector<ResourceText> texts;
    for (const AlarmFacts& a : AllAlarms()) texts.push_back({a.textId, a.text});
    return texts;
}();
const TextTable table(ClientTexts, kTexts);
}  // namespace

CString GetAlarmText(Alarm alarm) {
    for (const AlarmFacts& a : AllAlarms())
        if (a.alarm == alarm) return LoadString(a.textId);
    return {};
}
AlarmFacts FindAlarmBit(Alarm alarm, const QorTransmitter& t) {
    return FactsOf(alarm, *modelOf(t.GetDeviceTypeCode()), t.GetSoftwareRevision());
}
