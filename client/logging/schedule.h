#pragma once
#include "client/logging/files/settingsfile.h"

/// The start or the stop by the clock: a date, a time of day, and the box that arms them.
class ScheduledMoment {
public:
    ScheduledMoment(CWnd& view, int date, int time, int enable)
        : m_view(view), m_date(date), m_time(time), m_enable(enable) {}
    LoggerSettings::Moment Get() const;
    void Set(const LoggerSettings::Moment&);  ///< a picker keeps its value for one that it doesn't offer
    CTime GetTime() const { return CTime(Get().time); }
    bool IsArmed() const;
    void Arm(bool);  ///< the pickers are locked meanwhile
    bool IsCrossed(CTime before, CTime now) const { return IsArmed() && before < GetTime() && GetTime() <= now; }

private:
    CWnd& m_view;
    const int m_date, m_time, m_enable;
};
