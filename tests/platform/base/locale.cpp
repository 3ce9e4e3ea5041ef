/*
 * Compares formatted numbers, dates and times with what a user of a given locale expects, and
 * converts between the time types. Number tests mostly pass the locale's signs in directly. The
 * date test changes the user's locale for the whole process, which ChosenLocale undoes at the end
 * of its scope.
 */
#include "platform/base/locale.h"
#include "platform/base/time.h"
#include <cmath>
#include <gtest/gtest.h>

namespace {
struct ChosenLocale {
    // The destructor sets English, not the locale found here, so tests count on English as the
    // starting state.
    explicit ChosenLocale(Locale l) { SetUserLocale(std::move(l)); }
    ~ChosenLocale() { SetUserLocale(Locale::English()); }
};
}  // namespace

TEST(NumberFormat, RoundsAndGroupsLikeTheUser) {
    // Rounding works on the decimal text and may carry through every digit: 999.995 with two
    // decimals becomes 1,000.00. A negative number that rounds to zero loses its sign, as -0.004
    // shows.
    struct {
        const wchar_t* in;
        int decimals;
        const wchar_t *english, *german;
    } cases[] = {
        {L"1234.5", 2, L"1,234.50", L"1.234,50"},
        {L"-1234567", 0, L"-1,234,567", L"-1.234.567"},
        {L"999.995", 2, L"1,000.00", L"1.000,00"},
        {L"0.4", 0, L"0", L"0"},
        {L"-0.004", 2, L"0.00", L"0,00"},
        {L".5", 1, L"0.5", L"0,5"},
        {L"007", 1, L"7.0", L"7,0"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(GetNumberFormat(c.in, c.decimals, Locale::English().numbers), c.english);
        EXPECT_EQ(GetNumberFormat(c.in, c.decimals, Locale::German().numbers), c.german);
    }
    // Input has one fixed form whatever the locale: digits, at most one point and a leading minus.
    // Anything else gives no value.
    for (const wchar_t* bad : {L"1e5", L"", L"-", L".", L"1.2.3", L"nan", L"1,5", L"+1"})
        EXPECT_FALSE(GetNumberFormat(bad, 2)) << bad;
    Locale::Numbers accountant = Locale::English().numbers;
    accountant.negative = Locale::Numbers::Brackets;
    accountant.leadingZero = false;
    EXPECT_EQ(GetNumberFormat(L"-0.25", 2, accountant), L"(.25)");
}

TEST(DateFormat, IsTheUsers) {
    // The third field is the weekday, left at 0 for Sunday. The expected Monday must therefore
    // come from the date itself.
    const SYSTEMTIME t{2007, 3, 0, 5, 14, 5, 9, 0};
    EXPECT_EQ(GetDateFormat(DATE_LONGDATE, t), L"Monday, March 05, 2007");
    EXPECT_EQ(GetDateFormat(DATE_SHORTDATE, t), L"3/5/2007");
    EXPECT_EQ(GetTimeFormat(t), L"14:05:09");
    const ChosenLocale german(Locale::German());
    EXPECT_EQ(GetDateFormat(DATE_LONGDATE, t), L"Montag, 5. März 2007");
    EXPECT_EQ(FormatTime(L"%m-%d %b 100%%", t), L"03-05 Mär 100%");
}

TEST(SystemLocale, IsTakenAsFarAsItHoldsForNumbersAndDates) {
    // Portugal has no thousands sign, so the one for money steps in; Saudi Arabia has neither, and
    // its digits stay ungrouped. Signs that cannot be used, as Afghanistan's, give way to English
    // ones. A date pattern with month names or another calendar becomes year-month-day, while
    // Spain's two-digit year grows to four.
    const struct {
        const char* country;
        const wchar_t *decimal, *thousands, *money, *date;  // as the system has them
        const wchar_t *number, *day;
    } cases[] = {
        {"Germany", L",", L".", L".", L"%d.%m.%Y", L"1.234,5", L"07.12.2026"},
        {"Portugal", L",", L"", L".", L"%d/%m/%Y", L"1.234,5", L"07/12/2026"},
        {"Serbia", L",", L"", L".", L"%d.%m.%Y.", L"1.234,5", L"07.12.2026."},
        {"France", L",", L"\x202F", L"\x202F", L"%d/%m/%Y",
         L"1\x202F"
         L"234,5",
         L"07/12/2026"},
        {"Switzerland", L".", L"\x2019", L"\x2019", L"%d.%m.%Y",
         L"1\x2019"
         L"234.5",
         L"07.12.2026"},
        {"Spain", L",", L".", L".", L"%d/%m/%y", L"1.234,5", L"07/12/2026"},
        {"Turkey", L",", L".", L".", L"%d-%m-%Y", L"1.234,5", L"07-12-2026"},
        {"Norway", L",", L"\x202F", L"\x202F", L"%d. %b %Y",
         L"1\x202F"
         L"234,5",
         L"2026-12-07"},
        {"Iran", L".", L",", L"\x66C", L"%Oy/%Om/%Od", L"1,234.5", L"2026-12-07"},
        {"Afghanistan", L"\x66B", L"\x66C", L"\x66C", L"%Y %B %e", L"1,234.5", L"2026-12-07"},
        {"Thailand", L".", L",", L",", L"%d/%m/%Ey", L"1,234.5", L"2026-12-07"},
        {"Egypt", L".", L",", L",", L"%d %b, %Y", L"1,234.5", L"2026-12-07"},
        {"Saudi Arabia", L".", L"", L"", L"%A %e %B %Y", L"1234.5", L"2026-12-07"},
        {"Bulgaria", L",", L"", L"\xA0", L"%e.%m.%Y",
         L"1\xA0"
         L"234,5",
         L"7.12.2026"},
    };
    for (const auto& c : cases) {
        const auto numbers = Locale::Numbers::FromSystem(c.decimal, c.thousands, c.money);
        EXPECT_EQ(GetNumberFormat(L"1234.5", 1, numbers), c.number) << c.country;
        EXPECT_EQ(FormatTime(Locale::Dates::ShortDateFromSystem(c.date), {2026, 12, 0, 7, 0, 0, 0, 0}), c.day)
            << c.country;
    }
}

TEST(Time, FormsAgree) {
    // A FILETIME counts steps of 100 ns from 1601, so the Unix zero of 1970 is this large number.
    EXPECT_EQ(CTime(std::int64_t(0)).GetAsFileTime().Value(), 116444736000000000u);
    const CTime t(2024, 2, 29, 23, 59, 59);
    EXPECT_EQ(CTime(t.GetAsFileTime()), t);
    EXPECT_EQ(COleDateTime(t).GetAsSystemTime(), t.GetAsSystemTime());
    // The clock may pass into the next second between the two readings.
    EXPECT_NEAR(double(CTime(CoFileTimeNow()).GetTime()), double(CTime::GetCurrentTime().GetTime()), 1);
}

TEST(OleDateTime, CountsDaysAndKnowsWhatIsNoDate) {
    // Day 0 is 30 December 1899: 1 January 1900 is day 2, and noon adds a half.
    EXPECT_EQ(COleDateTime(1900, 1, 1, 12, 0, 0).GetDate(), 2.5);
    // Before day 0 the fraction still counts forward from midnight: -1.25 is day -1 plus a quarter
    // of a day, 6:00.
    EXPECT_EQ(COleDateTime(1899, 12, 29, 6, 0, 0).GetDate(), -1.25);
    EXPECT_EQ(COleDateTime(-1.25).GetAsSystemTime().wHour, 6);
    // This lies about 0.009 seconds before midnight of 1 January.
    EXPECT_EQ(COleDateTime(2.9999999).GetAsSystemTime().wDay, 2) << "rounds up into the next day";
    for (const COleDateTime& bad : {COleDateTime(2023, 2, 29, 0, 0, 0), COleDateTime(std::nan("")), COleDateTime(1e9)})
        EXPECT_EQ(bad.Format(DATE_LONGDATE), L"Invalid DateTime");
}
