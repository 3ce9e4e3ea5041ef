#include "server/modbus/ledger.h"
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {
using enum RegisterClass;
using Owner = CModbusLedger::Owner;
using Doubt = CModbusLedger::Doubt;
constexpr auto kLate = 400ms, kAnswerTime = 50ms;

CBusgateRangeQuery Read(RegisterClass table, WORD start = 1, WORD count = 1, BYTE slave = 1) {
    CBusgateRangeQuery query({false, table, start, count});
    query.PackRead(slave);
    return query;
}
CBusgateRangeQuery Write(WORD start, WORD count) {
    CBusgateRangeQuery query({true, HoldingRegister, start, count});
    query.PackWrite(1);
    return query;
}
/// Of a single register.
Bytes Value(BYTE value, BYTE function = 3) { return {1, function, 2, 0, value}; }
const Bytes kCoil{1, 1, 1, 0}, kConfirmation{1, 16, 0, 4, 0, 2};

struct ModbusLedger : testing::Test {
    void Ask(const CBusgateRangeQuery& query) {
        ledger.Begin(query);
        ledger.Enter(now);
    }
    HeardFrame Frame(Bytes pdu) { return {.bytes = pdu, .pdu = pdu, .isSound = true, .began = now}; }
    Owner Hear(Bytes pdu, CModbusLedger::Duration after = kAnswerTime) {
        now += after;
        return ledger.Take(Frame(std::move(pdu)), now);
    }
    /// A whole exchange, which no answer ends if there is none.
    void Exchange(const CBusgateRangeQuery& query, const Bytes& answer = {}) {
        Ask(query);
        if (!answer.empty()) {
            EXPECT_EQ(Hear(answer), Owner::Latest);
        }
        ledger.End(kLate, false);
    }
    /// What the answer to a request is worth.
    Doubt Judge(const CBusgateRangeQuery& query, const Bytes& answer) {
        ledger.BeginRound(query, 5, now);
        Exchange(query, answer);
        return ledger.FindDoubt();
    }
    BYTE Probe(const CBusgateRangeQuery& query, const Bytes& answer = {}) {
        const CBusgateRangeQuery probe = ledger.BeginProbe(query);
        Exchange(probe, answer);
        ledger.EndProbe();
        return probe.Pdu()[1];
    }
    CModbusLedger::Time now{1h};
    CModbusLedger ledger;
};
}  // namespace

TEST_F(ModbusLedger, SaysWhoseAFrameIs) {
    for (int i = 0; i < 16; ++i) Exchange(Read(HoldingRegister), Value(BYTE(i)));  // now it knows the wire
    const struct {
        const char* what;
        Bytes pdu;
        bool isSound;
        CModbusLedger::Duration after;
        Owner owner;
    } cases[] = {
        {"the answer", Value(7), true, 50ms, Owner::Latest},
        {"a refusal", {1, 0x83, 2}, true, 50ms, Owner::Latest},
        {"a damaged answer", Value(7), false, 50ms, Owner::Damaged},
        {"another slave's", {2, 3, 2, 0, 7}, true, 50ms, Owner::Earlier},
        {"another function's", Value(7, 4), true, 50ms, Owner::Earlier},
        {"that of two registers", {1, 3, 4, 0, 7, 0, 8}, true, 50ms, Owner::Earlier},
        {"an answer before the request has left", Value(7), true, -1ms, Owner::Unclear},
    };
    for (const auto& c : cases) {
        Ask(Read(HoldingRegister));
        now += c.after;
        HeardFrame frame = Frame(c.pdu);
        frame.isSound = c.isSound;
        EXPECT_EQ(ledger.Take(frame, now), c.owner) << c.what;
        ledger.End(kLate, false);
    }
}

TEST_F(ModbusLedger, AnotherMasterMayBeHeardBeforeTheFirstRequest) {
    const Bytes request{1, 3, 0, 0xF6, 0, 1};
    for (const Bytes& pdu : {request, Value(7)}) ledger.TakeLate(Frame(pdu), now, false);
    EXPECT_TRUE(ledger.IsShared(now));
    EXPECT_LT(ledger.GetSurelySharedUntil(), now) << "noise may look like a request, though not twice";
    ledger.TakeLate(Frame(request), now, false);
    EXPECT_GT(ledger.GetSurelySharedUntil(), now);
}

TEST_F(ModbusLedger, WhatLooksLikeOneRequestHidesNoLateAnswer) {
    const CBusgateRangeQuery query = Read(HoldingRegister);
    for (const bool isRepeated : {false, true}) {
        for (int i = 0; i <= isRepeated; ++i) ledger.TakeLate(Frame({1, 3, 4, 0, 0, 9}), now, false);
        Exchange(query);
        Probe(query, Value(0, 4));
        EXPECT_EQ(Judge(query, Value(7)), isRepeated ? Doubt::None : Doubt::AskAgain);
        ledger = {};
    }
}

TEST_F(ModbusLedger, AfterAnotherMastersRequestNoValueCounts) {
    const Bytes others{1, 3, 0, 0xF6, 0, 1};
    Ask(Read(HoldingRegister));
    EXPECT_EQ(Hear(others), Owner::Unclear);
    EXPECT_EQ(Hear(Value(7)), Owner::Unclear);
    ledger.Enter(now);
    EXPECT_EQ(Hear(Value(8)), Owner::Latest) << "asked again";
    ledger.End(kLate, false);

    Ask(Write(5, 2));
    EXPECT_EQ(Hear(others), Owner::Earlier);
    EXPECT_EQ(Hear(kConfirmation), Owner::Latest) << "no read is answered so";
    EXPECT_TRUE(ledger.IsShared(now));
    EXPECT_FALSE(ledger.IsShared(now + 1min)) << "it has stopped";
}

TEST_F(ModbusLedger, OnlyAnAnswerThatCouldBeMistakenIsWaitedFor) {
    Exchange(Read(HoldingRegister));
    const auto until = now + kLate;
    Exchange(Read(Coil));
    EXPECT_EQ(ledger.FindRival(Read(HoldingRegister, 9, 5)), until);
    EXPECT_FALSE(ledger.FindRival(Read(InputRegister)));
    EXPECT_FALSE(ledger.FindRival(Read(HoldingRegister, 1, 1, 2))) << "another slave";
    ledger.TakeLate(Frame(Value(7)), now, true);
    EXPECT_FALSE(ledger.FindRival(Read(HoldingRegister)));
    EXPECT_TRUE(ledger.FindRival(Read(Coil)));
}

TEST_F(ModbusLedger, AProbeIsWhatCanBeMistakenLeast) {
    const CBusgateRangeQuery query = Read(HoldingRegister);
    Exchange(query);
    std::vector<BYTE> probes;
    for (int i = 0; i < 4; ++i) {
        now += 1s;
        EXPECT_TRUE(ledger.NeedsProbe(query));
        probes.push_back(Probe(query));
    }
    EXPECT_EQ(probes, (std::vector<BYTE>{4, 1, 2, 2})) << "the last one again: with its answer the others are over";
    Probe(query, {1, 2, 1, 0});
    EXPECT_FALSE(ledger.NeedsProbe(query));
    EXPECT_TRUE(ledger.NeedsProbe(Read(DiscreteInput)));
}

TEST_F(ModbusLedger, AGatewayMayHandAnAnswerOnAfterLaterOnes) {
    const CBusgateRangeQuery query = Read(HoldingRegister);
    for (const bool hasCome : {false, true}) {
        Exchange(query);
        Probe(query, Value(0, 4));
        EXPECT_FALSE(ledger.NeedsProbe(query));
        EXPECT_EQ(Judge(query, Value(7)), Doubt::AskAgain);
        Exchange(query, Value(8));
        EXPECT_EQ(ledger.FindDoubt(), Doubt::AskAgain) << "it moves";
        Exchange(query, Value(8));
        EXPECT_EQ(ledger.FindDoubt(), Doubt::Probe);
        const CBusgateRangeQuery probe = ledger.BeginProbe(query);
        Ask(probe);
        if (hasCome) {
            EXPECT_EQ(Hear(Value(9)), Owner::Earlier);
        }
        Hear(Value(0, probe.Pdu()[1]));
        ledger.End(kLate, false);
        ledger.EndProbe();
        EXPECT_EQ(ledger.HasRivalCome(), hasCome);
        now += 5 * kLate;
        EXPECT_EQ(Judge(query, Value(8)), Doubt::None) << "it won't come any more";
    }
}

TEST_F(ModbusLedger, OnALineThatDoublesALateAnswerLeavesADoubt) {
    const CBusgateRangeQuery query = Read(HoldingRegister);
    for (const bool doubles : {false, true}) {
        ledger = {};
        if (doubles) ledger.TakeLate(Frame(Value(1)), now, false);
        Exchange(query);
        Probe(query, Value(0, 4));
        ledger.TakeLate(Frame(Value(7)), now, false);
        EXPECT_EQ(Judge(query, Value(8)), doubles ? Doubt::AskAgain : Doubt::None) << "it may have come twice";
    }
}

TEST_F(ModbusLedger, OnALineThatDoublesTwoAnswersThatAreAlikeProveNothing) {
    const CBusgateRangeQuery query = Read(HoldingRegister);
    ledger.TakeLate(Frame(Value(1)), now, false);
    Exchange(query);
    Probe(query, Value(0, 4));
    EXPECT_EQ(Judge(query, Value(7)), Doubt::AskAgain);
    Exchange(query, Value(7));
    EXPECT_EQ(ledger.FindDoubt(), Doubt::AskAgain) << "the overdue one, twice";
}

TEST_F(ModbusLedger, WhileNothingComesWhatIsMissingStaysSo) {
    const CBusgateRangeQuery query = Read(HoldingRegister);
    Exchange(query);
    Probe(query, Value(0, 4));
    now += 4 * kLate;
    Exchange(Read(Coil));
    now += 4 * kLate;
    EXPECT_EQ(Judge(query, Value(8)), Doubt::AskAgain);
}

TEST_F(ModbusLedger, AValueThatMovesIsNoneOfARepetitions) {
    const CBusgateRangeQuery query = Read(HoldingRegister);
    Exchange(query);
    Probe(query, Value(0, 4));
    ledger.BeginRound(query, 5, now);
    Ask(query);
    ledger.Enter(now);  // again
    Hear(Value(1));
    ledger.End(kLate, false);
    EXPECT_EQ(ledger.FindDoubt(), Doubt::AskAgain);
    Exchange(query, Value(2));
    EXPECT_EQ(ledger.FindDoubt(), Doubt::AskAgain);
    Exchange(query, Value(3));
    EXPECT_EQ(ledger.FindDoubt(), Doubt::Probe);
    ledger.TakeLate(Frame(Value(4)), now, false);
    EXPECT_TRUE(ledger.HasRivalCome()) << "3 may be an earlier answer, and this the right one";
}

TEST_F(ModbusLedger, AValueThatMovesAfterACopyNeedsAProbe) {
    Judge(Read(HoldingRegister, 1), Value(7));
    EXPECT_EQ(Judge(Read(HoldingRegister, 2), Value(7)), Doubt::AskAgain) << "the same frame once more";
    Exchange(Read(HoldingRegister, 2), Value(8));
    EXPECT_EQ(ledger.FindDoubt(), Doubt::AskAgain);
    Exchange(Read(HoldingRegister, 2), Value(9));
    EXPECT_EQ(ledger.FindDoubt(), Doubt::Probe) << "it may still be one answer behind";
}

TEST_F(ModbusLedger, WhereAnswersComeTwiceTheNextRequestWaitsForTheCopy) {
    Judge(Read(HoldingRegister, 1), Value(7));
    EXPECT_EQ(Judge(Read(HoldingRegister, 2), Value(7)), Doubt::AskAgain);
    for (const Doubt doubt : {Doubt::AskAgain, Doubt::None}) {
        Exchange(Read(HoldingRegister, 2), Value(8));
        EXPECT_EQ(ledger.FindDoubt(), doubt);
    }
    EXPECT_TRUE(ledger.NeedsSilence());
    EXPECT_GT(ledger.GetRightAnswerTime(), now + kAnswerTime);
    now += 6s;
    Exchange(Read(Coil), kCoil);
    EXPECT_FALSE(ledger.NeedsSilence()) << "none has come since";
}

TEST_F(ModbusLedger, AfterASurplusTheAnswersThatAreMissingAreAwaited) {
    for (int i = 0; i < 16; ++i) Exchange(Read(HoldingRegister), Value(BYTE(i)));  // now it knows the wire
    Ask(Read(HoldingRegister));
    EXPECT_EQ(Hear(Value(7), -1ms), Owner::Unclear);
    ledger.Enter(now);
    EXPECT_EQ(Hear(Value(8)), Owner::Latest);
    ledger.End(kLate, false);
    EXPECT_GT(ledger.FindRival(Read(HoldingRegister)), now);
}

TEST_F(ModbusLedger, OnANoisyLineWhatIsMissingIsLostUnlessOneHasComeLate) {
    const CBusgateRangeQuery query = Read(HoldingRegister);
    const struct {
        bool isLate;
        int lost;
        Doubt doubt;
    } cases[] = {{false, 1, Doubt::None}, {true, 1, Doubt::AskAgain}, {false, 2, Doubt::AskAgain}};
    for (const auto& [isLate, lost, doubt] : cases) {
        ledger = {};
        Ask(query);
        HeardFrame damaged = Frame(Value(7));
        damaged.isSound = false;
        ledger.Take(damaged, now);
        ledger.End(kLate, false);
        Exchange(query);
        EXPECT_GT(ledger.FindRival(query), now) << "nobody knows yet";
        if (isLate) ledger.TakeLate(Frame(Value(7)), now, true);
        now += 6 * kLate;
        Ask(query);
        for (int i = 1; i < lost; ++i) ledger.Enter(now);
        ledger.End(kLate, false);
        Probe(query, Value(0, 4));
        EXPECT_EQ(Judge(query, Value(8)), doubt) << isLate << ", " << lost << " in a row";
    }
}

TEST_F(ModbusLedger, AnAnswerMayComeOnceMoreForHalfAMinute) {
    const CBusgateRangeQuery write = Write(5, 2);
    const struct {
        const char* what;
        CModbusLedger::Duration pause, answerTime;
        Doubt doubt;
    } cases[] = {
        {"sooner than ever", 25s, 10ms, Doubt::ReadBack},
        {"at the slave's pace", 25s, kAnswerTime, Doubt::None},
        {"long after", 31s, 10ms, Doubt::None},
    };
    for (const auto& c : cases) {
        ledger = {};
        EXPECT_EQ(Judge(write, kConfirmation), Doubt::None);
        Exchange(Read(Coil), kCoil);
        now += c.pause;
        ledger.BeginRound(write, 5, now);
        Ask(write);
        Hear(kConfirmation, c.answerTime);
        ledger.End(kLate, false);
        EXPECT_EQ(ledger.FindDoubt(), c.doubt) << c.what;
    }
}
