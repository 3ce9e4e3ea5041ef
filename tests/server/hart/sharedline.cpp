// A modem's line on which others talk, and on which frames get lost.
#include "platform/com/recentanswers.h"
#include "tests/server/hart/loopgate.h"
#include <gmock/gmock.h>
#include <thread>

using testing::ElementsAre;

namespace {
// Both have the top bit clear and pass as success, so the tests compare the exact value.
constexpr HRESULT kGood = 0x00048000, kNothing = 0x40048000;

struct SharedLine : LoopgateTest {
    SharedLine() : LoopgateTest({.moving = false}) {
        // Up to five writes, ending with the first that succeeds.
        for (int i = 0; i < 5 && Write({L"Control.SC257_DevicePolling.strPollAddress_Str15"}, {L"0"}) != S_OK;) ++i;
    }
};
}  // namespace

TEST_F(SharedLine, AReplyHasItsTimeHoweverLongTheTurnWasWaitedFor) {
    transmitter.Tell("burst on");
    transmitter.Tell("master 1");
    // 300 + 500 = 800 exceeds 700, so the read succeeds only if the time spent waiting for the
    // turn isn't counted.
    CLoopgateSerialIO::replyTime = 700;  // the turn takes 300 ms at least, request and reply 500
    Read({L"Universal.C003_ReadDynVarsAndPVCurrent.sfpPVDataValue"});
    EXPECT_EQ(states.at(0).wQuality, OPC_QUALITY_GOOD);
}

TEST_F(SharedLine, WhatGetsLostIsSentAgainIfThatChangesNothing) {
    const wchar_t* const kBatch = L"Specific_KavikC.C224_BatcherControl.byBatcherControlCode";
    enum { Start, Stop };
    // lost is the number of answers that get damaged, sent the number of requests expected for
    // them: 4 lost make 5 sent. Start could act twice if repeated, so it goes out once and its
    // outcome stays open.
    const struct {
        const wchar_t* item;
        int value, lost;
        unsigned sent;
        HRESULT result;
    } cases[] = {{L"Common.C033T1_ReadTransmitterVars.byVarCode0", 1, 4, 5, kGood},
                 {kBatch, Stop, 1, 2, kGood},
                 {L"Specific_KavikC.C184_StopZeroing.byNoParms", 0, 1, 2, kGood},
                 {kBatch, Start, 1, 1, kNothing}};
    for (const auto& c : cases) {
        // Leaves only the requests of this case to be counted.
        transmitter.ForgetRequests();
        transmitter.Misbehave({.kind = Misbehaviour::ChangedByte, .times = c.lost});
        Write({c.item}, {c.value});
        EXPECT_THAT(errors, ElementsAre(c.result)) << ToUtf8(c.item) << c.value;
        EXPECT_EQ(transmitter.requests().size(), c.sent) << ToUtf8(c.item) << c.value;
    }
}

TEST_F(SharedLine, WhatAnotherMasterWritesIsReadAnew) {
    const auto damping = [&] { return ValueOf(L"Universal.C015_ReadPVOutputInfo.sfpPVDampingValue").fltVal; };
    const AnswersSince begun;
    EXPECT_NE(damping(), 2);
    // The bytes 64 0 0 0 are 0x40000000, the float 2. The loop below allows at least three seconds
    // for it to show.
    transmitter.Tell("masterwrites 34 64 0 0 0");
    for (int i = 0; i < 300 && damping() != 2; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(damping(), 2);
}

TEST(LoopgateDevice, KeepsNoReplyFromBeforeAWrite) {
    CLoopgateDevice device;
    const CLoopgateDevice::Question question;
    // Its time has to be taken before DropReplies: the reply is thereby older than the write,
    // which is why KeepReply must not store it.
    const CLoopgateDevice::KeptReply reply{nullptr, std::chrono::steady_clock::now()};
    device.DropReplies();  // another master's write was heard, and whoever asked hasn't taken his reply yet
    device.KeepReply(question, reply, false);
    EXPECT_FALSE(device.FindReply(question, {}));
}

/// Or the subscriptions of two screens would keep the line to themselves.
TEST_F(SharedLine, AScanDoesNotAskAgainAtOnce) {
    const std::stop_source givesWay;
    CLoopgateSerialIO::replyTime = 1000;
    for (const unsigned lost : {0u, 4u}) {
        const auto scan = scanner.CreateReadOperation();
        ASSERT_EQ(scan->SetUp(Items({L"Universal.C015_ReadPVOutputInfo.sfpPVDampingValue"})), S_OK);
        // Has to come before ForgetRequests, or its own request would be counted.
        ValueOf(L"Universal.C000_ReadUniqueID.dwDeviceID");  // it has answered lately
        transmitter.ForgetRequests();
        if (lost) transmitter.Misbehave({.kind = Misbehaviour::ChangedByte, .times = int(lost)});
        for (int i = 0; i < 2; ++i) scan->Read(states, errors, {}, givesWay.get_token());
        // Without losses the second read needs no request. With 4 damaged answers there are 6:
        // those 4, the one that succeeds, and one more because the value is no longer fresh.
        EXPECT_EQ(transmitter.requests().size(), lost ? lost + 2 : 1) << "what took long is old by now";
        EXPECT_EQ(states.at(0).wQuality, OPC_QUALITY_GOOD);
    }
}
