/*
 * Checks the conversion between the bytes of a HART field and the VARIANT an OPC client sees. One
 * table is run through ValueFromField and back through ValueToField; the other two tests take one
 * direction each, with input that doesn't fit neatly.
 */
#include "platform/com/opctypes.h"
#include "server/hart/value.h"
#include "tests/server/hart/bytes.h"
#include <gtest/gtest.h>
#include <limits>

using Item = CLoopgateDataItem;

TEST(HartValue, EachTypeBothWays) {
    const struct {
        LONG type;
        const char* field;
        VARIANT value;
    } cases[] = {
        {Item::Byte, "FF", LONG(255)},
        {Item::Word, "01 02", LONG(258)},
        {Item::Triple, "FE DC BA", LONG(0xFEDCBA)},
        {Item::Float, "42 C8 00 00", 100.0f},
        {Item::Text, "46 54 2D 31", L"FT-1"},
        {Item::PackedText, "04 28 20 82 08 20", L"AB      "},
    };
    // The high byte comes first: 01 02 is 1 x 256 + 2 = 258.
    for (const auto& c : cases) {
        const Bytes bytes = Hex(c.field);
        VARIANT value;
        EXPECT_EQ(ValueFromField(c.type, bytes, false, value), S_OK) << c.type;
        EXPECT_EQ(value, c.value) << c.type;
        // The caller's buffer sets the width of the field, so it is sized before the call.
        Bytes field(bytes.size());
        EXPECT_EQ(ValueToField(c.type, c.value, field), S_OK) << c.type;
        EXPECT_EQ(field, bytes) << c.type;
    }
}

TEST(HartValue, WhatALineCanSend) {
    VARIANT value;
    EXPECT_EQ(ValueFromField(Item::Float, Hex("00 00 42 C8"), true, value), S_OK);
    EXPECT_EQ(value, VARIANT(100.0f));
    EXPECT_EQ(ValueFromField(Item::Word, Hex("01 02"), true, value), S_OK);  // only floats have words to swap
    EXPECT_EQ(value, VARIANT(LONG(258)));
    // Text ends at the first zero byte.
    EXPECT_EQ(ValueFromField(Item::Text, Hex("41 00 42"), false, value), S_OK);
    EXPECT_EQ(value, VARIANT(L"A"));
    // Two bytes are too few for a float, and 7 is no known type; both fail.
    EXPECT_EQ(ValueFromField(Item::Float, Hex("42 C8"), false, value), E_FAIL);
    EXPECT_EQ(ValueFromField(7, Hex("42 C8"), false, value), E_FAIL);
}

TEST(HartValue, WhatAClientCanWrite) {
    Bytes one(1), four(4), six(6);
    // 256 and -129 lie just outside what a byte holds unsigned or signed, while -1 is accepted as
    // FF.
    EXPECT_EQ(ValueToField(Item::Byte, LONG(256), one), OPC_E_RANGE);  // not 0
    EXPECT_EQ(ValueToField(Item::Byte, LONG(-129), one), OPC_E_RANGE);
    EXPECT_EQ(ValueToField(Item::Byte, LONG(-1), one), S_OK);
    EXPECT_EQ(one, Hex("FF"));
    EXPECT_EQ(ValueToField(Item::Float, std::numeric_limits<float>::quiet_NaN(), four), S_OK);
    EXPECT_EQ(four, Hex("7F A0 00 00"));
    EXPECT_EQ(ValueToField(Item::PackedText, L"ab", six), S_OK);
    // Six bytes hold eight characters of six bits. A, B and two blanks are 000001 000010 100000
    // 100000, which gives 04 28 20.
    EXPECT_EQ(six, Hex("04 28 20 82 08 20"));
    EXPECT_EQ(ValueToField(Item::PackedText, L"\u00E4", six), S_OK);
    // Cutting U+00E4 to six bits would give 24, the dollar sign, so it must be replaced before
    // packing.
    EXPECT_EQ(six, Hex("FE 08 20 82 08 20"));  // '?', not '$'
    EXPECT_EQ(ValueToField(Item::Text, L"\u20AC", four), S_OK);
    EXPECT_EQ(four, Hex("3F 20 20 20"));
}
