/*
 * Converts between calendar fields, file times, seconds since 1970 and day counts, and writes them
 * as text. CTime goes through std::tm, where the C library applies the local time zone;
 * COleDateTime counts std::chrono days without a zone. The wall clock, shifted by g_secondsAhead,
 * gives the current local time. File times for now come from the time since boot plus a base,
 * which the wall clock sets once per process.
 */
#include "platform/base/time.h"
#include "platform/base/locale.h"
#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>

namespace {
// The first number is the 134774 days from 1601 to 1970, times 86400 seconds, times 10000000
// steps.
constexpr std::uint64_t kFileTimeOf1970 = 116444736000000000, kStepsASecond = 10000000;

std::tm TmOf(const SYSTEMTIME& t) {
    std::tm tm{};
    tm.tm_year = t.wYear - 1900, tm.tm_mon = t.wMonth - 1, tm.tm_mday = t.wDay;
    tm.tm_hour = t.wHour, tm.tm_min = t.wMinute, tm.tm_sec = t.wSecond;
    // Lets mktime find out whether summer time holds on that date. A fixed 0 would put summer
    // times off by the hour.
    tm.tm_isdst = -1;
    return tm;
}
SYSTEMTIME FromTm(const std::tm& tm, int milliseconds = 0) {
    return {WORD(tm.tm_year + 1900), WORD(tm.tm_mon + 1), WORD(tm.tm_wday), WORD(tm.tm_mday),
            WORD(tm.tm_hour),        WORD(tm.tm_min),     WORD(tm.tm_sec),  WORD(milliseconds)};
}
SYSTEMTIME LocalOf(std::time_t seconds, int milliseconds = 0) {
    std::tm tm{};
    localtime_r(&seconds, &tm);
    return FromTm(tm, milliseconds);
}
SYSTEMTIME Calendar(int year, int month, int day, int hour, int minute, int second) {
    return {WORD(year), WORD(month), 0, WORD(day), WORD(hour), WORD(minute), WORD(second), 0};
}
constexpr std::chrono::sys_days kDayZero = std::chrono::year(1899) / 12 / 30;

std::atomic<int> g_secondsAhead = 0;
auto ComputerClock() {
    return std::chrono::system_clock::now().time_since_epoch() + std::chrono::seconds(g_secondsAhead);
}
constexpr std::uint64_t Steps(std::chrono::nanoseconds t) { return std::uint64_t(t.count()) / 100; }
std::uint64_t SinceBoot() {  // a laptop's sleep counts
    timespec t;
    clock_gettime(CLOCK_BOOTTIME, &t);
    return Steps(std::chrono::seconds(t.tv_sec) + std::chrono::nanoseconds(t.tv_nsec));
}
// Fixed at the first call, so that setting the clock later can't move file times backwards. Each
// process has its own base, which is why shared times leave it out.
std::uint64_t FileTimeOfBoot() {
    static const std::uint64_t asSetAtFirst = kFileTimeOf1970 + Steps(ComputerClock()) - SinceBoot();
    return asSetAtFirst;
}
}  // namespace

SYSTEMTIME GetLocalTime() {
    const auto ms = std::chrono::duration_cast<std::chrono::milliseconds>(ComputerClock()).count();
    return LocalOf(std::time_t(ms / 1000), int(ms % 1000));
}
FILETIME CoFileTimeNow() { return FromSharedTime(SinceBoot()); }
// Zero stands for the empty moment on both sides. A moment before boot wraps around here, and the
// addition in FromSharedTime wraps it back.
std::uint64_t ToSharedTime(FILETIME t) { return t == FILETIME() ? 0 : t.Value() - FileTimeOfBoot(); }
FILETIME FromSharedTime(std::uint64_t t) { return t ? FILETIME::From(t + FileTimeOfBoot()) : FILETIME(); }
void SetComputerClock(int secondsAhead) { g_secondsAhead = secondsAhead; }

CString FormatTime(std::wstring_view picture, const SYSTEMTIME& time) {
    std::tm tm = TmOf(time);
    // A copy, because timegm also normalises its argument: 31 February would be printed as a day
    // in March. The weekday in `time` isn't used.
    std::tm normal = tm;
    timegm(&normal);  // finds the day of the week and of the year
    tm.tm_wday = normal.tm_wday, tm.tm_yday = normal.tm_yday;
    const Locale::Dates& names = UserLocale().dates;
    CString out;
    for (std::size_t i = 0; i < picture.size(); ++i) {
        // A percent sign at the very end has no letter after it and is copied as it is.
        if (picture[i] != L'%' || i + 1 == picture.size()) {
            out += picture[i];
            continue;
        }
        std::string place = "%";
        // The minus is glibc's flag against padding: on the fifth, %-d gives 5 and %d gives 05.
        if (picture[++i] == L'-' && i + 1 < picture.size()) place += '-', ++i;
        const wchar_t what = picture[i];
        if (what == L'A' || what == L'a')
            out += names.days[std::size_t(tm.tm_wday)].substr(0, what == L'A' ? CString::npos : 3);
        else if ((what == L'B' || what == L'b') && tm.tm_mon >= 0 && tm.tm_mon < 12)
            out += names.months[std::size_t(tm.tm_mon)].substr(0, what == L'B' ? CString::npos : 3);
        else if (what < 128) {
            char text[100];
            place += char(what);
            out += FromUtf8({text, std::strftime(text, sizeof text, place.c_str(), &tm)});
        }
    }
    return out;
}
CString GetDateFormat(DateForm form, const SYSTEMTIME& t) {
    const Locale::Dates& dates = UserLocale().dates;
    return FormatTime(form == DATE_LONGDATE ? dates.longDate : dates.shortDate, t);
}
CString GetTimeFormat(const SYSTEMTIME& t) { return FormatTime(L"%H:%M:%S", t); }

// Signed, so that moments before 1970 count below zero: the empty FILETIME gives -11644473600.
CTime::CTime(FILETIME t)
    : m_seconds((std::int64_t(t.Value()) - std::int64_t(kFileTimeOf1970)) / std::int64_t(kStepsASecond)) {}
CTime::CTime(const SYSTEMTIME& t) {
    std::tm tm = TmOf(t);
    m_seconds = std::mktime(&tm);
}
CTime::CTime(int year, int month, int day, int hour, int minute, int second)
    : CTime(Calendar(year, month, day, hour, minute, second)) {}
CTime CTime::GetCurrentTime() {
    return CTime(std::chrono::duration_cast<std::chrono::seconds>(ComputerClock()).count());
}
SYSTEMTIME CTime::GetAsSystemTime() const { return LocalOf(std::time_t(m_seconds)); }
FILETIME CTime::GetAsFileTime() const {
    // A negative count wraps as unsigned and the sum wraps back: -1 gives the moment one second
    // before 1970.
    return FILETIME::From(kFileTimeOf1970 + std::uint64_t(m_seconds) * kStepsASecond);
}

// The form of VT_DATE: whole days from day zero, and the time of day always counted forwards, also before day zero.
COleDateTime::COleDateTime(double date) : m_date(date) {
    // Written as a negation so that NaN is refused too.
    if (!(date > -657435.0 && date < 2958466.0)) m_status = invalid;  // the years 100 to 9999
}
COleDateTime::COleDateTime(const SYSTEMTIME& t) {
    const auto day = std::chrono::year(t.wYear) / t.wMonth / t.wDay;
    if (!day.ok() || t.wYear < 100 || t.wYear > 9999 || t.wHour > 23 || t.wMinute > 59 || t.wSecond > 59) {
        m_status = invalid;
        return;
    }
    const double days = double((std::chrono::sys_days(day) - kDayZero).count());
    const double time = (t.wHour * 3600 + t.wMinute * 60 + t.wSecond) / 86400.0;
    // Before day zero the time is subtracted: 06:00 on 29 December 1899 is day -1 and 0.25, stored
    // as -1.25 and not as -0.75.
    m_date = days < 0 ? days - time : days + time;
}
COleDateTime::COleDateTime(int year, int month, int day, int hour, int minute, int second)
    : COleDateTime(Calendar(year, month, day, hour, minute, second)) {}

SYSTEMTIME COleDateTime::GetAsSystemTime() const {
    if (m_status != valid) return {};
    // The cast cuts towards zero, so -1.25 gives day -1 and a rest of 0.25, which is 21600 seconds
    // or 06:00.
    int days = int(m_date);
    int seconds = int(std::lround(std::abs(m_date - days) * 86400));
    // Rounding can reach a full day: 1.999999 leaves 86400 seconds and so means midnight of day 2.
    // Without this the hour would be 24.
    if (seconds == 86400) ++days, seconds = 0;
    const std::chrono::sys_days day = kDayZero + std::chrono::days(days);
    const std::chrono::year_month_day date(day);
    return {WORD(int(date.year())),
            WORD(unsigned(date.month())),
            WORD(std::chrono::weekday(day).c_encoding()),
            WORD(unsigned(date.day())),
            WORD(seconds / 3600),
            WORD(seconds / 60 % 60),
            WORD(seconds % 60),
            0};
}
CString COleDateTime::Format(std::wstring_view picture) const {
    if (m_status != valid) return m_status == null ? L"" : L"Invalid DateTime";
    return FormatTime(picture, GetAsSystemTime());
}
CString COleDateTime::Format(DateForm form) const {
    const Locale::Dates& dates = UserLocale().dates;
    return Format(form == DATE_LONGDATE ? dates.longDate : dates.shortDate);
}
