#pragma once
#include "client/device/kinds/groupbase.h"

namespace StatusDialog {
enum Id : int { CloseButton = 1174, Notice = 1000 };
inline constexpr int kRowsOfColumn = 15;
/// By row, the left one first. The text beside a light has the next id.
inline constexpr int kLights[2 * kRowsOfColumn] = {1621, 1623, 1625, 1627, 1637, 1639, 1641, 1643, 1661, 1663,
                                                   1665, 1667, 1669, 1671, 1673, 1675, 1709, 1711, 1713, 1715,
                                                   1717, 1719, 1721, 1723, 1725, 1727, 1729, 1731, 1733, 1735};
}  // namespace StatusDialog

namespace AlarmLogDialog {
enum Id : int { NeedsModbus = 1001, NoAlarms = 1006, Reading };
/// The log fills the left column first.
constexpr int LightOf(int row) { return StatusDialog::kLights[row]; }
constexpr int BoxOf(int row) { return row < 2 ? 1889 + row : 1890 + row; }
}  // namespace AlarmLogDialog

struct LoggedAlarm {
    int code;
    bool isActive = false, isAcknowledged = true;
    bool isOld = false;  ///< it could not be read again
    bool IsListed() const { return isActive || !isAcknowledged; }
    bool operator==(const LoggedAlarm&) const = default;
};
struct LoggedAlarms {
    std::vector<LoggedAlarm> rows;  ///< by code; each as it was found last
    bool isRead = false;            ///< to its end
    bool hasFailed = false;         ///< in the last pass, for some alarm
};
struct IAlarmLog : GroupInterface {
    virtual LoggedAlarms GetListedAlarms() { return {}; }
    virtual DWORD Acknowledge(int /*code*/) { return kNotOffered; }  ///< its row stays until the next pass
};
inline constexpr KindFacts kAlarmLogLowKind{L"ALARM_LOG_LOW"};
using AlarmLogLowGroup = GroupOf<kAlarmLogLowKind, IAlarmLog, class QorGroupAlarmLogLow>;

inline constexpr KindFacts kAlarmLogHighKind{L"ALARM_LOG_HIGH"};
using AlarmLogHighGroup = GroupOf<kAlarmLogHighKind, IAlarmLog, class QorGroupAlarmLogHigh>;
