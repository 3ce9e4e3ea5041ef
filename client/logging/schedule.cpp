/*
 * Joins a date picker, a time picker and a check box into one moment, and spreads a moment over
 * them again. Get takes the day from one picker and the time of day from the other.
 */
#include "client/logging/schedule.h"
#include "platform/ui/pickers.h"

LoggerSettings::Moment ScheduledMoment::Get() const {
    COleDateTime date, time;
    m_view.Item<CDateTimeCtrl>(m_date)->GetTime(date);
    m_view.Item<CDateTimeCtrl>(m_time)->GetTime(time);
    SYSTEMTIME moment = time.GetAsSystemTime();
    const SYSTEMTIME day = date.GetAsSystemTime();
    // The weekday and milliseconds stay those of the time picker, so wDayOfWeek need not fit the
    // joined date.
    moment.wYear = day.wYear, moment.wMonth = day.wMonth, moment.wDay = day.wDay;
    return {moment, IsArmed()};
}
void ScheduledMoment::Set(const LoggerSettings::Moment& moment) {
    const SYSTEMTIME& t = moment.time;
    m_view.Item<CFutureDateCtrl>(m_date)->SetTime({t.wYear, t.wMonth, t.wDay, 12, 0, 0});
    m_view.Item<CDateTimeCtrl>(m_time)->SetTime({2000, 1, 1, t.wHour, t.wMinute, t.wSecond});  // no clock changes then
    // Comes last: the pickers get their values before they are locked.
    Arm(moment.isEnabled);
}
bool ScheduledMoment::IsArmed() const { return m_view.Item<CButton>(m_enable)->GetCheck(); }
void ScheduledMoment::Arm(bool on) {
    m_view.Item<CButton>(m_enable)->SetCheck(on);
    m_view.EnableItems({m_date, m_time}, !on);
}
