// Moments and calendar dates. A calendar date is in the user's local time, as the computer's clock shows it.
#pragma once
#include "platform/base/text.h"
#include "platform/base/types.h"

struct SYSTEMTIME {
    WORD wYear = 0, wMonth = 0, wDayOfWeek = 0, wDay = 0, wHour = 0, wMinute = 0, wSecond = 0, wMilliseconds = 0;
    bool operator==(const SYSTEMTIME&) const = default;
};
SYSTEMTIME GetLocalTime();
/// Tells what is younger: it never goes back. The computer's clock, which people and networks set, is asked only the
/// first time.
FILETIME CoFileTimeNow();
/// What that is in a count that all processes share, and back. The empty moment stays so.
std::uint64_t ToSharedTime(FILETIME);
FILETIME FromSharedTime(std::uint64_t);
void SetComputerClock(int secondsAhead);  ///< as if somebody had set it: for tests

/// strftime's notation; names of days and months are the user's.
CString FormatTime(std::wstring_view picture, const SYSTEMTIME&);

enum DateForm { DATE_SHORTDATE = 1, DATE_LONGDATE = 2 };
CString GetDateFormat(DateForm, const SYSTEMTIME& = GetLocalTime());  ///< in the user's locale
CString GetTimeFormat(const SYSTEMTIME& = GetLocalTime());            ///< the user's, with 24 hours

/// A moment in whole seconds.
class CTime {
public:
    CTime() = default;
    explicit CTime(std::int64_t secondsSince1970) : m_seconds(secondsSince1970) {}
    explicit CTime(FILETIME);
    explicit CTime(const SYSTEMTIME&);
    CTime(int year, int month, int day, int hour, int minute, int second);
    static CTime GetCurrentTime();
    std::int64_t GetTime() const { return m_seconds; }
    SYSTEMTIME GetAsSystemTime() const;
    FILETIME GetAsFileTime() const;
    CString Format(std::wstring_view picture) const { return FormatTime(picture, GetAsSystemTime()); }
    auto operator<=>(const CTime&) const = default;

private:
    std::int64_t m_seconds = 0;
};

/// A calendar date as days since 30 December 1899, the form of VT_DATE. No time zone is attached to it.
class COleDateTime {
public:
    enum DateTimeStatus { valid, invalid, null };
    COleDateTime() = default;
    explicit COleDateTime(double date);
    explicit COleDateTime(const SYSTEMTIME&);
    explicit COleDateTime(CTime t) : COleDateTime(t.GetAsSystemTime()) {}
    COleDateTime(int year, int month, int day, int hour, int minute, int second);
    static COleDateTime GetCurrentTime() { return COleDateTime(GetLocalTime()); }
    DateTimeStatus GetStatus() const { return m_status; }
    void SetStatus(DateTimeStatus s) { m_status = s; }
    double GetDate() const { return m_date; }
    SYSTEMTIME GetAsSystemTime() const;               ///< to the nearest second; empty unless valid
    CString Format(std::wstring_view picture) const;  ///< "Invalid DateTime" and "" for the other two
    CString Format(DateForm) const;
    bool operator==(const COleDateTime&) const = default;

private:
    double m_date = 0;
    DateTimeStatus m_status = valid;
};
