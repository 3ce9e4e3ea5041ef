// How the user writes numbers and dates.
#pragma once
#include "platform/base/text.h"
#include <array>
#include <optional>

struct Locale {
    struct Numbers {
        CString decimal = L".", thousands = L",";
        int grouping = 3;  ///< digits a group, 0 for none
        bool leadingZero = true;
        enum Negative { Brackets, Leading, LeadingSpace, Trailing, TrailingSpace } negative = Leading;
        /// As the system names them for a country. Some name what parts thousands for money only.
        static Numbers FromSystem(CString decimal, CString thousands, CString moneyThousands);
    } numbers;
    struct Dates {
        CString shortDate = L"%-m/%-d/%Y", longDate = L"%A, %B %d, %Y";  ///< strftime's notation
        std::array<CString, 7> days = {L"Sunday",   L"Monday", L"Tuesday", L"Wednesday",
                                       L"Thursday", L"Friday", L"Saturday"};
        std::array<CString, 12> months = {L"January", L"February", L"March",     L"April",   L"May",      L"June",
                                          L"July",    L"August",   L"September", L"October", L"November", L"December"};
        /// The system's short date, or ISO's in place of one with names or another calendar's years.
        static CString ShortDateFromSystem(CString);
    } dates;
    static Locale English() { return {}; }
    static Locale German();
};
const Locale& UserLocale();  ///< from the environment, unless a test chose another
void SetUserLocale(Locale);  ///< for tests, while nothing else runs

/// A number in "C" form ("-1234.5") in the user's; nothing when the text isn't one (an exponent isn't either).
std::optional<CString> GetNumberFormat(std::wstring_view number, int decimals,
                                       const Locale::Numbers& = UserLocale().numbers);
