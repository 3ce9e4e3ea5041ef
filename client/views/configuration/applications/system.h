/*
 * Numbers the controls of both system pages and declares their groups, which share one kind and
 * one interface. Numbers are unique just within a page's dialog: 1944 is Security here and Screen1
 * on the printer page, which is why each page keeps its own namespace.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace SystemDialog {
enum Id : int {
    Year = 1969,
    Month = 1971,
    Day = 1973,
    Hour = 1975,
    Minute = 1977,
    Second = 1979,
    Security = 1944,
    Maintenance1 = 1107,
    Maintenance2 = 1108,
    Maintenance3 = 1109,
    Maintenance4 = 1110,
    Configuration1 = 1111,
    Configuration2 = 1112,
    Configuration3 = 1113,
    Configuration4 = 1114,
    AlarmSecurity = 1953,
    AlarmPasswordLabel = 2664,
    Alarm1 = 1115,
    Alarm2 = 1118,
    Alarm3 = 1119,
    Alarm4 = 1120,
    PanelZero = 1945,
    RemoteZero = 1950,
    PanelBatchReset = 1951,
    RemoteBatchReset = 1952,
    ResetOption = 1117,
    ApprovalBox = 2576,
    Approval = 1116,
    ApprovedRevision = 2624,
    ApiApproval = 1946,
    DensityApproval = 1947,
    MonitorApproval = 1948,
    BatcherApproval = 1949,
};
}  // namespace SystemDialog

struct IConfigSystem : GroupInterface {
    // The answer of a group that does not override it. The page compares the result with an
    // approval code before it enables the older security settings.
    virtual int GetWorldAreaCode() { return -1; }
};
inline constexpr KindFacts kConfigSystemKind{L"CONFIG_SYSTEM", Modbus};
using ConfigSystemGroup = GroupOf<kConfigSystemKind, IConfigSystem, class QorGroupConfigSystem, NoGroup>;
using ConfigSystemFjordaGroup =
    GroupOf<kConfigSystemKind, IConfigSystem, class QorGroupConfigSystemFjorda, class HartQorGroupConfigSystemFjorda>;
