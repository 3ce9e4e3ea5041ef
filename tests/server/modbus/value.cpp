/*
 * Checks the conversion between Modbus register words and VARIANT values in both directions. Most
 * tests run table rows of a RegisterFormat and a value through ValueFromRegisters or
 * ValueToRegisters, so a new case is usually just a new row. Values that don't fit, bit fields and
 * register counts are covered apart from the plain round trip.
 */
#include "server/modbus/value.h"
#include <gtest/gtest.h>

namespace {
using enum ModbusType;
using Words = std::vector<WORD>;
}  // namespace

// The high word comes first, so -2 gives 0xFFFF, 0xFFFE; the third format field swaps the words,
// so 65536 (0x00010000) gives 0, 1. Text puts two characters in a register, the first in the high
// byte, and the odd byte left by five characters is a blank.
TEST(Value, TravelsBothWays) {
    const struct {
        RegisterFormat format;
        VARIANT value;
        Words words;
    } cases[] = {
        {{Bool}, true, {1}},
        {{Int16}, std::int16_t(-2), {0xFFFE}},
        {{UInt16}, 65535, {0xFFFF}},
        {{Int32}, -2, {0xFFFF, 0xFFFE}},
        {{UInt32}, 4294967295.0, {0xFFFF, 0xFFFF}},
        {{Float}, 100.0f, {0x42C8, 0}},
        {{Float, 0, true}, 100.0f, {0, 0x42C8}},
        {{UInt32, 0, true}, 65536.0, {0, 1}},
        {{String, 5}, L"FT-1 ", {0x4654, 0x2D31, 0x2020}},
    };
    for (const auto& c : cases) {
        ASSERT_EQ(c.format.RegisterCount(), c.words.size());
        VARIANT value;
        EXPECT_EQ(ValueFromRegisters(c.format, TypeOfValue(c.format.type, false), c.words, value), S_OK);
        EXPECT_EQ(value, c.value) << int(c.format.type);
        Words words(c.words.size());
        EXPECT_EQ(ValueToRegisters(c.format, c.value, words), S_OK);
        EXPECT_EQ(words, c.words) << int(c.format.type);
    }
}

TEST(Value, ThatDoesNotFitIsRefused) {
    const struct {
        RegisterFormat format;
        VARIANT value;
    } cases[] = {{{UInt16}, 65536}, {{UInt16}, -1},    {{Int16}, 40000},
                 {{UInt32}, -1.0},  {{Float}, L"12x"}, {{String, 4}, L"FT-12"}};
    for (const auto& c : cases) {
        Words words(4);
        EXPECT_LT(ValueToRegisters(c.format, c.value, words), 0) << int(c.format.type);
        // A refused value must leave the caller's words as they were, here all zero.
        EXPECT_EQ(words, Words(4));
    }
}

TEST(Value, OfABitFieldIsItsBitsOnly) {
    const auto read = [](ModbusType type, BYTE offset, BYTE count, WORD word) {
        VARIANT v;
        EXPECT_EQ(ValueFromRegisters({type, 0, false, true, offset, count}, TypeOfValue(type, false), Words{word}, v),
                  S_OK);
        return v;
    };
    // Offset 3 and count 2 select the mask 0x18: 0x0010 lies inside it, 0x0004 just below.
    EXPECT_EQ(read(Bool, 3, 2, 0x0010), VARIANT(true));
    EXPECT_EQ(read(Bool, 3, 2, 0x0004), VARIANT(false));
    EXPECT_EQ(read(UInt16, 4, 4, 0x0050), VARIANT(5));
    EXPECT_EQ(read(UInt16, 0, 200, 0x8050), VARIANT(0x8050)) << "more bits than a register has";
    // Bit 16 is past the last bit of a register, so the result is 0 rather than an error.
    EXPECT_EQ(read(UInt16, 16, 1, 0xFFFF), VARIANT(0));
}

TEST(Value, FillsItsRegisters) {
    // Half the length, rounded up, but at least one register: 3 characters need 2, and 0 still
    // need 1.
    for (const auto& [length, count] : {std::pair{0, 1}, {1, 1}, {2, 1}, {3, 2}, {7, 4}})
        EXPECT_EQ((RegisterFormat{String, WORD(length)}.RegisterCount()), count);
    EXPECT_EQ((RegisterFormat{ModbusType(5)}.RegisterCount()), 0);
}
