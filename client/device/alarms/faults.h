// What the status bar tells of the transmitter's faults: whether any alarm of its critical and operational status pages
// is active.
#pragma once
#include "client/device/alarms/alarmtable.h"

/// Each item that has such an alarm, with the bits of all that it has.
std::vector<AlarmBit> GetFaultBits(const AlarmBits&);
int FaultStatusOf(const QorGroup&, std::span<const AlarmBit>);  ///< StatusCode
