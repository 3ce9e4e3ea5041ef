/*
 * Checks text formatting with printf's rules, filling in of translated patterns, and conversion
 * from and to UTF-8.
 */
#include "platform/base/text.h"
#include <gtest/gtest.h>

TEST(Format, FollowsPrintf) {
    // The precision pads the number 7 to 007 but cuts the text after eight characters.
    EXPECT_EQ(Format(L"%3.3d:%8.8s,%2.2d", 7, L"FT-101 too long", 5), L"007:FT-101 t,05");
    EXPECT_EQ(Format(L"%-6s|%6s|100%%", L"ab", CString(L"cd")), L"ab    |    cd|100%");
    EXPECT_EQ(Format(L"0x%08X %u %c %.3f", int(0xE1000209), 4000000000u, L'é', 1.5), L"0xE1000209 4000000000 é 1.500");
}

TEST(FillText, PutsValuesInByPosition) {
    EXPECT_EQ(FillText(L"%s: 50%% of %d", {L"%s", L"7"}), L"%s: 50% of 7") << "a value is never a format";
    // Numbered places let a translation change the word order.
    EXPECT_EQ(FillText(L"%2 before %1", {L"a", L"b"}), L"b before a");
    EXPECT_EQ(FillText(L"%s %s %n", {L"one"}), L"one %s %n") << "a pack that asks for more than there is";
}

TEST(Utf8, SurvivesTheRoundTripAndNonsense) {
    const CString text = L"Grüße € \x1F600";
    EXPECT_EQ(FromUtf8(ToUtf8(text)), text);
    // The lone first byte of a pair becomes one replacement character.
    EXPECT_EQ(FromUtf8("a\xC3"), L"a\xFFFD");
    EXPECT_EQ(FromUtf8("\xC0\x80z"), L"\xFFFD\xFFFDz") << "overlong";
}
