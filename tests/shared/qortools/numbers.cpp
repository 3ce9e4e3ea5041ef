/*
 * Checks how numbers become text and text becomes numbers, in the plain form that is written and
 * in the form of the user's locale. The locale is a global setting: the tests run in English
 * unless they use the German fixture, which sets it and puts it back. The last test covers
 * formatting an integer into a caller's buffer.
 */
#include "platform/base/locale.h"
#include "shared/qortools/numbers.h"
#include <gtest/gtest.h>

using namespace QorUtility;

namespace {
// The destructor restores English even if a check fails, so tests that run later don't see German
// separators.
struct German : testing::Test {
    German() { SetUserLocale(Locale::German()); }
    ~German() override { SetUserLocale(Locale::English()); }
};
}  // namespace

TEST(Numbers, FormatDouble) {
    // A precision of -1 gives 5 decimals and 11 gives 8. The plain form shortens large numbers, as
    // 1500000000. shows, while the localized one keeps its decimals. Very small values turn to
    // exponents in both.
    struct {
        double value;
        int precision;
        const wchar_t *plain, *localized;
    } cases[] = {
        {0.0, 5, L"0.0000", L"0.00000"},
        {-12.5, 5, L"-12.50000", L"-12.50000"},
        {-12345.67, 2, L"-12345.67", L"-12345.67"},
        {-4.32e-5, 8, L"-0.00004320", L"-0.00004320"},
        {12.5, -1, L"12.50000", L"12.50000"},
        {12.5, 11, L"12.50000000", L"12.50000000"},
        {12345.678, 2, L"12345.68", L"12345.68"},
        {5000, 0, L"5000.", L"5000"},
        {1.5e9, 5, L"1500000000.", L"1500000000.00000"},
        {1.5e-9, 5, L"1.500000000e-09", L"1.500000000e-09"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(FormatDouble(c.value, c.precision, false), c.plain);
        EXPECT_EQ(FormatDouble(c.value, c.precision, true), c.localized);
    }
}

TEST(Numbers, WithoutADecimalSeparatorGroupsStay) {
    // With no decimal point behind it the comma stays, as it can't be told whether it groups
    // thousands; "1,234,567.8" leaves no doubt and loses its commas.
    EXPECT_EQ(GetWriteFormatString(L"1,234"), L"1,234");
    EXPECT_EQ(GetWriteFormatString(L"1,234,567.8"), L"1234567.8");
    EXPECT_EQ(GetLocaleFormatedString(L"1234", 0), L"1,234");
    EXPECT_EQ(GetLocaleFormatedString(L"", 2), L"");
}

TEST(Numbers, ASeparatorThatPartsNoThousandsIsAmbiguous) {
    for (const wchar_t* text : {L"1,234", L"1,2.3", L"0,5.25", L"1.2,3"}) EXPECT_TRUE(IsAmbiguousNumber(text)) << text;
    for (const wchar_t* text : {L"1234", L"0.5", L"1,234.5", L"1,234,567."})
        EXPECT_FALSE(IsAmbiguousNumber(text)) << text;
}

TEST_F(German, NumbersGoThereAndBack) {
    EXPECT_EQ(GetLocaleFormatedString(L"1234.5", 2), L"1234,50");
    EXPECT_EQ(GetWriteFormatString(L"1.234,5"), L"1234.5");
    // Goes through both directions: the localized text has a decimal comma, which must come back
    // as a point.
    EXPECT_EQ(GetWriteFormatString(FormatDouble(-1234.5, 5, true)), L"-1234.50000");
    EXPECT_EQ(FormatDouble(-1.5e-9, 5, true), L"-1,500000000e-09");
}

TEST(Numbers, FormatStringIntNeedsRoom) {
    wchar_t buffer[12] = L"old";
    EXPECT_TRUE(FormatStringInt({buffer, 12}, L"%d", -2147483647));
    EXPECT_STREQ(buffer, L"-2147483647");
    // The longest text above has 11 characters and needs 12 with its terminator. A smaller buffer
    // is refused even for "1", and its old content is cleared.
    EXPECT_FALSE(FormatStringInt({buffer, 11}, L"%d", 1));
    EXPECT_STREQ(buffer, L"");
    EXPECT_FALSE(FormatStringInt({}, L"%d", 1));
}
