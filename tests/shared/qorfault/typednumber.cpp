/*
 * Checks which reason WhyRefused gives for a typed text under four sets of number signs. The
 * reason depends on the user's locale, which is set for the whole process, so each check sets it
 * first and the test ends by returning to English.
 */
#include "platform/base/locale.h"
#include "shared/qorfault/messages.h"
#include "shared/qorfault/typednumber.h"
#include <gtest/gtest.h>

TEST(TypedNumber, SaysWhyItIsRefused) {
    // The out-of-range code stands for text that is a proper number: with nothing wrong in the
    // writing, only its size can be at fault. That includes 1e999, which is more than a double
    // holds.
    constexpr DWORD kFine = QOR_E_VALUE_OUT_OF_RANGE, kNone = QOR_E_NOT_A_NUMBER, kSign = QOR_E_WRONG_DECIMAL_SIGN,
                    kEither = QOR_E_AMBIGUOUS_NUMBER;
    const Locale::Numbers swiss{L".", L"\x2019"}, french{L",", L"\x202F"};
    // "4,012" shows all the outcomes for a comma: ambiguous in English, where it may separate
    // thousands, fine in German and French, where it is the decimal sign, and a wrong sign in the
    // Swiss set, which uses it for neither.
    const struct {
        const wchar_t* typed;
        DWORD english, german, inSwitzerland, french;
    } cases[] = {
        {L"12", kFine, kFine, kFine, kFine},         {L" -1e99 ", kFine, kFine, kFine, kFine},
        {L"1e999", kFine, kFine, kFine, kFine},      {L"", kNone, kNone, kNone, kNone},
        {L"abc", kNone, kNone, kNone, kNone},        {L"NAN", kNone, kNone, kNone, kNone},
        {L"1'500.25", kNone, kEither, kNone, kNone}, {L"0,5", kSign, kFine, kSign, kFine},
        {L"0.5", kFine, kSign, kFine, kFine},        {L"4,012", kEither, kFine, kSign, kFine},
        {L"4.012", kFine, kEither, kFine, kFine},    {L"+0.5", kFine, kSign, kFine, kFine},
    };
    for (const auto& c : cases) {
        const std::pair<Locale::Numbers, DWORD> countries[] = {{Locale::English().numbers, c.english},
                                                               {Locale::German().numbers, c.german},
                                                               {swiss, c.inSwitzerland},
                                                               {french, c.french}};
        for (const auto& [numbers, why] : countries) {
            SetUserLocale({numbers, {}});
            EXPECT_EQ(WhyRefused(c.typed), why) << ToUtf8(c.typed) << " where it is " << ToUtf8(numbers.decimal);
        }
    }
    SetUserLocale(Locale::German());
    EXPECT_EQ(MessageOf(QOR_E_WRONG_DECIMAL_SIGN), L"Corvane: The decimal sign here is ','.");
    SetUserLocale(Locale::English());
}
