/*
 * Numbers the controls for variable, type, setpoint and unit of two events, and names the group
 * that carries their values over Modbus or HART.
 */
#pragma once
#include "client/device/kinds/groupbase.h"

namespace EventsDialog {
enum Id : int {
    Variable1 = 1248,
    Type1 = 1249,
    Setpoint1 = 1244,
    Unit1 = 1246,
    Variable2 = 1250,
    Type2 = 1251,
    Setpoint2 = 1245,
    Unit2 = 1247,
};
}  // namespace EventsDialog

inline constexpr KindFacts kConfigEventsKind{L"CONFIG_EVENTS", Modbus};
using ConfigEventsGroup =
    GroupOf<kConfigEventsKind, INothing, class QorGroupConfigEvents, class HartQorGroupConfigEvents>;
