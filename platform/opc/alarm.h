// What makes an item's value an alarm.
#pragma once
#include "platform/base/variant.h"
#include <array>
#include <optional>

struct COPCAlarmDefinition {
    LONG id = 0;
    CString name;
    double value = 0;
    bool flag = false;
    CString text;
};

struct COPCDigitalAlarmDefinition : COPCAlarmDefinition {
    bool flag1 = false, alarmState = false, flag2 = false;
    CString message;
    LONG severity = 0;
    bool IsActive(const VARIANT& value) const;
};

struct COPCLimitAlarmDefinition : COPCAlarmDefinition {
    enum State { LowLow, Low, High, HighHigh, Normal };
    struct Level {
        bool used = false;
        double limit = 0;
        CString message;
        LONG severity = 0;
        bool flag = false;
    };
    double deadband = 0;
    std::array<Level, 4> levels;                        ///< by State
    State GetState(double value) const;                 ///< compares with all four limits, used or not
    std::optional<double> GetLimit(State level) const;  ///< nothing for a level that isn't used
};
