#pragma once

namespace AlarmDialog {
enum Id : int {
    Alarm = 1947,
    Severity = 1949,
    LogNote = 2425,
};
/// A transmitter with only a frequency input has no sensor, and none of the alarms before 18.
constexpr int FirstAlarm(bool isFrequencyInputOnly) { return isFrequencyInputOnly ? 18 : 1; }
}  // namespace AlarmDialog
