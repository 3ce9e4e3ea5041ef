/*
 * Judges an item's value against an alarm definition, as a boolean state or as a level between
 * limits.
 */
#include "platform/opc/alarm.h"

bool COPCDigitalAlarmDefinition::IsActive(const VARIANT& value) const {
    VARIANT state;
    // A value that can't become a boolean is no alarm, even when alarmState is false.
    return SUCCEEDED(VariantChangeType(state, value, VT_BOOL)) && (state.lVal != 0) == alarmState;
}

COPCLimitAlarmDefinition::State COPCLimitAlarmDefinition::GetState(double value) const {
    // The outer limit goes first, since a value beyond it meets the inner one too: with limits 10,
    // 20, 80 and 90, 5 is LowLow and 85 is High.
    if (value <= levels[LowLow].limit) return LowLow;
    if (value <= levels[Low].limit) return Low;
    if (value >= levels[HighHigh].limit) return HighHigh;
    if (value >= levels[High].limit) return High;
    return Normal;
}

std::optional<double> COPCLimitAlarmDefinition::GetLimit(State level) const {
    if (level >= Normal || !levels[level].used) return {};
    return levels[level].limit;
}
