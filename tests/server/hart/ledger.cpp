#include "server/hart/ledger.h"
#include <bit>
#include <gtest/gtest.h>

namespace {
using Owner = CRequestLedger::Owner;
const ReplyMarks kRead{{{0, 0, 1, false}}, false}, kWrite{{{0, 0, 1, false}, {1, 1, 4, true}}, true};

/// A variable's code and a value, asked or answered.
HartFrameRecord Frame(HartFrameRecord::Type type, BYTE code, float value, BYTE command = 55) {
    HartFrameRecord frame;
    frame.delimiter = type;
    frame.command = command;
    frame.byteCount = BYTE(5 + frame.StatusLength());
    frame.data[0] = code;
    for (int i = 0; i < 4; ++i) frame.data[1 + i] = BYTE(std::bit_cast<DWORD>(value) >> (24 - 8 * i));
    return frame;
}

struct Ledger : testing::Test {
    void Ask(BYTE code, float value, const ReplyMarks& marks = kWrite, BYTE command = 55) {
        ledger.Enter(Frame(HartFrameRecord::Request, code, value, command), marks, {});
    }
    Owner Hear(BYTE code, float value, BYTE command = 55) {
        return ledger.Take(Frame(HartFrameRecord::Reply, code, value, command));
    }
    void OtherExchange() {
        Ask(0, 0, {}, 1);
        Hear(0, 0, 1);
    }
    bool MustWait(BYTE code, const ReplyMarks& marks) {
        return ledger.FindRival(Frame(HartFrameRecord::Request, code, 0), marks).has_value();
    }
    CRequestLedger ledger;
};
}  // namespace

TEST_F(Ledger, ALateReplyGoesToTheVariableThatItNames) {
    Ask(1, 0, kRead);
    EXPECT_TRUE(MustWait(1, kRead));
    EXPECT_FALSE(MustWait(2, kRead));
    Ask(2, 0, kRead);
    EXPECT_EQ(Hear(1, 20), Owner::Earlier);
    EXPECT_EQ(Hear(1, 21), Owner::Earlier) << "once more";
    EXPECT_EQ(Hear(2, 30), Owner::Latest);
    Ask(3, 0, kRead);
    Ask(4, 0, kRead);
    EXPECT_EQ(Hear(4, 50), Owner::Latest) << "the one before was lost";
    EXPECT_FALSE(MustWait(3, kRead));
}

TEST_F(Ledger, AnUnansweredRequestIsRememberedHoweverManyFollow) {
    Ask(1, 0, kRead);
    for (int i = 0; i < 200; ++i) OtherExchange();
    Ask(2, 0, kRead);
    EXPECT_EQ(Hear(1, 20), Owner::Earlier);
    EXPECT_EQ(Hear(2, 30), Owner::Latest);
}

TEST_F(Ledger, AfterALateReplyTheNextMayBeAsLate) {
    constexpr CRequestLedger::Time kGivenUp{std::chrono::seconds(1)}, kLater{std::chrono::seconds(2)};
    Ask(1, 0, kRead);
    Ask(1, 0, kRead);
    Ask(1, 5, kWrite, 56);
    EXPECT_EQ(Hear(1, 5, 56), Owner::Latest);
    const auto mayBeOld = [&] {
        return ledger.HasOverdueRival(Frame(HartFrameRecord::Request, 1, 0), kRead, kGivenUp);
    };
    EXPECT_FALSE(mayBeOld());
    EXPECT_EQ(ledger.Take(Frame(HartFrameRecord::Reply, 1, 4), kLater), Owner::Earlier);
    EXPECT_TRUE(mayBeOld());
}

TEST_F(Ledger, AnOvertakenConfirmationMayComeForTheNextWrite) {
    Ask(1, 5);
    OtherExchange();
    const auto mayBeOld = [&](const ReplyMarks& marks) {
        return ledger.HasOverdueRival(Frame(HartFrameRecord::Request, 1, 6), marks, CRequestLedger::Time::min());
    };
    EXPECT_TRUE(mayBeOld(kWrite));
    EXPECT_FALSE(mayBeOld(kRead)) << "nothing was written since";
}

TEST_F(Ledger, ARoundedValueCountsButNotForAnotherWrite) {
    Ask(1, 0.9f);
    EXPECT_EQ(Hear(1, 0.8f), Owner::Latest);
    Ask(1, 1.0f);
    EXPECT_EQ(Hear(1, 0.8f), Owner::Earlier) << "may be doubled";
    EXPECT_FALSE(ledger.TakeRounded());
    OtherExchange();
    Ask(1, 1.0f);
    EXPECT_EQ(Hear(1, 0.8f), Owner::Earlier);
    EXPECT_TRUE(ledger.TakeRounded()) << "nothing better came, and the first write is long over";

    Ask(1, 7);  // unanswered
    OtherExchange();
    Ask(1, 50);
    EXPECT_EQ(Hear(1, 6.4f), Owner::Earlier) << "late and rounded";
    EXPECT_FALSE(ledger.TakeRounded());
    EXPECT_EQ(Hear(1, 51.2f), Owner::Latest);
}

TEST_F(Ledger, AnOldProbesReplyProvesNothing) {
    Ask(0, 0, {}, 0);
    Ask(1, 5);
    EXPECT_EQ(ledger.ChooseProbe(Frame(HartFrameRecord::Request, 1, 6)), 1);
    Ask(0, 0, {}, 0);
    Hear(0, 0, 0);
    EXPECT_TRUE(MustWait(1, kWrite));
    Hear(0, 0, 0);
    EXPECT_FALSE(MustWait(1, kWrite));
}
