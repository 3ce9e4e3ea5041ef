#pragma once
#include "client/device/kinds/groupbase.h"

namespace AlarmDialog {
enum Id : int {
    Alarm = 1947,
    Severity = 1949,
    LogNote = 2425,
};
/// A transmitter with only a frequency input has no sensor, and none of the alarms before 18.
constexpr int FirstAlarm(bool isFrequencyInputOnly) { return isFrequencyInputOnly ? 18 : 1; }
}  // namespace AlarmDialog

struct IConfigAlarm : GroupInterface {
    virtual DWORD SelectAlarmIndex(int /*code*/) { return kNotOffered; }
};
inline constexpr KindFacts kConfigAlarmKind{L"CONFIG_ALARM", Modbus};
using ConfigAlarmGroup =
    GroupOf<kConfigAlarmKind, IConfigAlarm, class QorGroupConfigAlarm, class HartQorGroupConfigAlarm>;
