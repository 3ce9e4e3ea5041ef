/*
 * Checks the arithmetic on register ranges without a line or a server. Items are joined into runs
 * that one request can carry, a run is split again between items, a query is packed into bytes,
 * and a response hands out the values of its range. The helpers below build these from short
 * lists, so that a case fits on a line. Registers count from 1 here and from 0 in the packed
 * bytes.
 */
#include "server/modbus/range.h"
#include <array>
#include <gtest/gtest.h>

namespace {
using enum RegisterClass;
using Runs = std::vector<std::pair<int, int>>;  // first register, count

Runs RunsOf(const std::vector<CBusgateRangeData>& ranges) {
    Runs runs;
    for (const CBusgateRangeData& r : ranges) runs.push_back({r.start, r.count});
    return runs;
}
// The limits are, in this order, the registers in a request, the unused registers it may bridge,
// the size of a page, and the registers at which a new request has to begin.
Runs Join(const RegisterItems& items, const BlockLimits& limits) {
    return RunsOf(JoinItems(items, HoldingRegister, false, limits));
}
// Takes the reply without checksum, beginning with the slave's address.
CBusgateRangeResponse Answer(const CBusgateRangeQuery& query, const Bytes& pdu) {
    CBusgateRangeResponse r(query, {});
    r.SetReply(pdu);
    return r;
}
CBusgateRangeQuery Read(RegisterClass c, WORD start, WORD count) {
    CBusgateRangeQuery q({false, c, start, count});
    EXPECT_EQ(q.PackRead(1), S_OK);
    return q;
}
CBusgateRangeQuery Write(RegisterClass c, WORD start, WORD count) {
    CBusgateRangeQuery q({true, c, start, count});
    EXPECT_EQ(q.PackWrite(1), S_OK);
    return q;
}
}  // namespace

TEST(Joining, TakesAsManyAsTheLimitsAllow) {
    // Registers 10 to 12 and 12 to 13 make four, not five.
    EXPECT_EQ(Join({{10, 3}, {12, 2}, {20, 1}}, {100, 0, 0}), (Runs{{10, 4}, {20, 1}})) << "overlaps count once";
    EXPECT_EQ(Join({{10, 1}, {13, 1}, {17, 1}}, {100, 2, 0}), (Runs{{10, 4}, {17, 1}})) << "a gap of two, then three";
    EXPECT_EQ(Join({{1, 5}}, {2, 9, 0}), (Runs{{1, 2}, {3, 2}, {5, 1}}));
    EXPECT_EQ(Join({{95, 11}}, {32, 0, 100}), (Runs{{95, 6}, {101, 5}})) << "a page ends after register 100";
    EXPECT_EQ(Join({{7, 2}}, {0, 9, 0}), (Runs{{7, 1}, {8, 1}})) << "no limit set";
    // The end, 65534 + 2, no longer fits into 16 bits.
    EXPECT_EQ(Join({{65534, 2}}, {100, 0, 0}), (Runs{{65534, 2}})) << "the last register";
    // Four registers would end in the middle of the value at 4 and 5, so the first run stops at 3.
    EXPECT_EQ(Join({{1, 3}, {4, 2}, {6, 1}}, {4, 0, 0}), (Runs{{1, 3}, {4, 3}})) << "a value of two registers";
    // The item from 1 to 6 has to be cut anyway, so the cut comes at the limit. The rest, 5 and 6,
    // is joined with the item at 6 and 7.
    EXPECT_EQ(Join({{1, 6}, {2, 1}, {6, 2}}, {4, 0, 0}), (Runs{{1, 4}, {5, 3}})) << "in an item that is too long";
    // Gaps of up to nine would make this a single run from 1 to 7, but none may reach across 3 or
    // 7.
    EXPECT_EQ(Join({{1, 1}, {3, 1}, {5, 2}, {7, 1}}, {9, 9, 0, {3, 7}}), (Runs{{1, 1}, {3, 4}, {7, 1}})) << "borders";
}

TEST(Joining, IsUndoneBetweenItems) {
    const auto halve = [](int start, int count, const RegisterItems& items) {
        return RunsOf(Halve({false, HoldingRegister, WORD(start), WORD(count)}, items));
    };
    // Items 1 and 20 lie outside 10 to 19. Of the three inside, one goes to the first half and two
    // to the second; the unused 11 falls away.
    EXPECT_EQ(halve(10, 10, {{1, 1}, {10, 1}, {12, 2}, {18, 2}, {20, 1}}), (Runs{{10, 1}, {12, 8}}));
    EXPECT_EQ(halve(10, 10, {{10, 1}, {11, 2}, {14, 2}, {18, 2}}), (Runs{{10, 3}, {14, 6}}));
    // No cut leaves both items whole, so there are no halves.
    EXPECT_EQ(halve(10, 4, {{10, 4}, {12, 1}, {14, 1}}), Runs()) << "one lies within the other";
    // Only registers 14 and 15 of the first item belong to this range.
    EXPECT_EQ(halve(14, 4, {{10, 6}, {16, 2}}), (Runs{{14, 2}, {16, 2}})) << "the end of an item, and another";
}

TEST(Query, PacksAsTheStandardSays) {
    EXPECT_EQ(Read(Coil, 1, 10).Pdu(), (Bytes{1, 1, 0, 0, 0, 10}));
    EXPECT_EQ(Read(DiscreteInput, 1, 1).Pdu()[1], 2);
    EXPECT_EQ(Read(InputRegister, 257, 2).Pdu(), (Bytes{1, 4, 1, 0, 0, 2}));

    auto coils = Write(Coil, 5, 10);
    // Any value but 0 switches a coil on. Coils 5 and 13 are bits 0 and 8, which gives the two
    // data bytes 1 and 1.
    EXPECT_EQ(coils.PutCoils(5, std::array<WORD, 9>{1, 0, 0, 0, 0, 0, 0, 0, 7}), S_OK);
    EXPECT_FALSE(coils.IsComplete()) << "the last coil has no value yet";
    EXPECT_EQ(coils.PutCoils(14, std::array<WORD, 1>{0}), S_OK);
    EXPECT_TRUE(coils.IsComplete());
    EXPECT_EQ(coils.Pdu(), (Bytes{1, 15, 0, 4, 0, 10, 2, 1, 1}));

    auto coil = Write(Coil, 5, 1);
    coil.PutCoils(5, std::array<WORD, 1>{2});
    EXPECT_EQ(coil.Pdu(), (Bytes{1, 5, 0, 4, 0xFF, 0}));

    auto words = Write(HoldingRegister, 2, 2);
    EXPECT_EQ(words.PutRegisters(3, std::array<WORD, 2>{}), E_FAIL) << "the second word lies behind the range";
    EXPECT_FALSE(words.IsComplete());
    words.PutRegisters(2, std::array<WORD, 2>{0x0A0B, 0x0102});
    EXPECT_EQ(words.Pdu(), (Bytes{1, 16, 0, 1, 0, 2, 4, 0x0A, 0x0B, 1, 2}));

    // Input registers can't be written, and the next two ask for one register more than the
    // protocol allows: 123 for a write, 125 for a read.
    EXPECT_EQ(CBusgateRangeQuery({true, InputRegister, 1, 1}).PackWrite(1), E_INVALIDARG);
    EXPECT_EQ(CBusgateRangeQuery({true, HoldingRegister, 1, 124}).PackWrite(1), E_INVALIDARG);
    EXPECT_EQ(CBusgateRangeQuery({false, HoldingRegister, 1, 126}).PackRead(1), E_INVALIDARG);
}

TEST(Response, GivesValuesOfItsRangeOnly) {
    const auto words = Answer(Read(HoldingRegister, 10, 3), {1, 3, 6, 0, 1, 0, 2, 0, 3});
    std::array<WORD, 2> two{};
    EXPECT_EQ(words.GetRegisters(11, two, false), S_OK);
    EXPECT_EQ(two, (std::array<WORD, 2>{2, 3}));
    // With true the bits of each word come in reverse order: 1 becomes 0x8000 and 2 becomes
    // 0x4000.
    EXPECT_EQ(words.GetRegisters(10, two, true), S_OK);
    EXPECT_EQ(two, (std::array<WORD, 2>{0x8000, 0x4000}));
    // Register 12 is in the answer but 13 is not, and a request that is only partly covered fails.
    EXPECT_EQ(words.GetRegisters(12, two, false), E_FAIL);
    EXPECT_EQ(words.GetRegisters(9, two, false), E_FAIL);

    const auto bits = Answer(Read(Coil, 1, 10), {1, 1, 2, 0x80, 0x02});
    // Coil 8 is the top bit of the first byte and coil 9 the lowest of the second. The 0x02
    // belongs to coil 10.
    EXPECT_EQ(bits.GetBits(8, two), S_OK);
    EXPECT_EQ(two, (std::array<WORD, 2>{1, 0}));
}

TEST(Response, TellsWhyThereIsNoValue) {
    const auto query = Write(HoldingRegister, 1, 1);
    const auto check = [](const char* fault, const CBusgateRangeResponse& r, WORD quality, HRESULT code) {
        EXPECT_EQ(r.GetQuality(), quality) << fault;
        EXPECT_EQ(r.GetResultCode(), code) << fault;
    };
    check("good", Answer(query, query.Pdu()), 0xC0, 0x00048000);
    check("exception 2", Answer(query, {1, 0x86, 2}), 0, 0x40048002);
    // An empty reply means that the slave was asked and said nothing. Without SetReply() nothing
    // was asked; the code is the same and only the quality tells them apart.
    CBusgateRangeResponse silent(query, {}), unsent(query, {});
    silent.SetReply({});
    check("silence", silent, 0, 0x40048000);
    check("suspended, or a port error", unsent, 0x18, 0x40048000);
}
