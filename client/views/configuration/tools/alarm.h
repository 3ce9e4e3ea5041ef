#pragma once
#include "catalogue/alarms.h"
#include "client/device/kinds/groupbase.h"

namespace AlarmDialog {
enum Id : int {
    AlarmCode = 1947,
    Severity = 1949,
    LogNote = 2425,
};
/// A transmitter with only a frequency input has no sensor, and none of the alarms before 18.
constexpr int FirstAlarm(bool isFrequencyInputOnly) { return int(isFrequencyInputOnly ? Alarm::A018 : Alarm::A001); }
}  // namespace AlarmDialog

struct IConfigAlarm : GroupInterface {
    virtual DWORD SelectAlarmIndex(int /*code*/) { return kNotOffered; }
};
inline constexpr KindFacts kConfigAlarmKind{L"CONFIG_ALARM", Modbus};
using ConfigAlarmGroup =
    GroupOf<kConfigAlarmKind, IConfigAlarm, class QorGroupConfigAlarm, class HartQorGroupConfigAlarm>;
