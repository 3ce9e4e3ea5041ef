#include "server/hart/master.h"
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {
CTimer::Clock::time_point g_now;

HartFrameRecord Frame(HartFrameRecord::Type type, BYTE address) {
    HartFrameRecord frame;
    frame.delimiter = type;
    frame.address[0] = address;
    return frame;
}

struct HartMaster : testing::Test, IHartLink {
    CTimer timer{[] { return g_now; }};
    CHartMasterStateMachine master{*this, timer};
    HartFrameRecord request = Frame(HartFrameRecord::Request, kPrimaryMaster);
    bool pending = false, inputWaiting = false, longReply = false;
    int sent = 0, matched = 0;

    const HartFrameRecord* GetPendingRequest() const override { return pending ? &request : nullptr; }
    bool Transmit() override {
        pending = false;
        ++sent;
        return true;
    }
    bool IsInputWaiting() override { return inputWaiting; }
    bool IsLongReplyExpected() const override { return longReply; }
    bool MatchResponse(const HartFrameRecord&) override { return ++matched; }

    void Request(BYTE address) {
        request.address[0] = address;
        pending = true;
        master.Start();
    }
    void Pass(std::chrono::milliseconds time) {
        for (; time > 0ms; time -= 1ms) {
            g_now += 1ms;
            if (!timer.IsExpired()) continue;
            timer.Restart();
            master.OnTimeout();
        }
    }
};
}  // namespace

TEST_F(HartMaster, WaitsForItsTurnThenForTheReply) {
    const std::pair<BYTE, std::chrono::milliseconds> masters[] = {{kPrimaryMaster, 305ms}, {0, 380ms}};
    for (auto [address, turn] : masters) {
        sent = matched = 0;
        Request(address);
        Pass(turn - 1ms);
        EXPECT_EQ(sent, 0);
        Pass(1ms);
        EXPECT_EQ(sent, 1);
        EXPECT_EQ(master.GetState(), StateIndex::Using);
        Pass(304ms);
        master.OnPreambleDetected();
        Pass(900ms);
        master.DispatchFrame(Frame(HartFrameRecord::Reply, address));
        EXPECT_EQ(matched, 1);
        EXPECT_TRUE(master.IsIdle());
        Pass(1s);
    }
}

TEST_F(HartMaster, AfterItsOwnExchangeItLeavesTheOtherItsTurn) {
    const auto waitsFor = [&](std::chrono::milliseconds turn) {
        Request(kPrimaryMaster);
        Pass(turn - 1ms);
        const int before = std::exchange(sent, 0);
        Pass(1ms);
        EXPECT_TRUE(before == 0 && sent == 1) << turn.count();
        sent = 0;
    };
    const auto hear = [&](BYTE master_) {
        master.OnPreambleDetected();
        master.DispatchFrame(Frame(HartFrameRecord::Reply, master_));
    };
    waitsFor(305ms);
    hear(kPrimaryMaster);
    waitsFor(110ms);
    hear(kPrimaryMaster);
    Pass(60ms);
    waitsFor(50ms);
    pending = true;  // the one before was given up
    hear(kPrimaryMaster);
    Pass(110ms);
    EXPECT_EQ(std::exchange(sent, 0), 1);
    Pass(305ms);
    waitsFor(305ms);  // nobody has answered

    hear(kPrimaryMaster);
    hear(0);  // with nothing to send
    waitsFor(305ms);
    hear(kPrimaryMaster);
    waitsFor(305ms);  // the other may still be there
    hear(kPrimaryMaster);
    Request(kPrimaryMaster);
    hear(0);
    EXPECT_EQ(sent, 1) << "its turn is over";

    hear(kPrimaryMaster);
    sent = 0;
    master.ForgetOtherMaster();
    waitsFor(305ms);
    hear(kPrimaryMaster);
    waitsFor(110ms);
}

TEST_F(HartMaster, GivesUpWithoutAReply) {
    Request(kPrimaryMaster);
    Pass(305ms + 305ms);
    EXPECT_TRUE(master.IsIdle());
    longReply = true;
    Request(kPrimaryMaster);
    Pass(305ms + 305ms + 900ms);
    EXPECT_EQ(master.GetState(), StateIndex::Using);
    longReply = false;
    Pass(20ms);
    EXPECT_TRUE(master.IsIdle());
}

TEST_F(HartMaster, LetsOthersFinish) {
    Request(kPrimaryMaster);
    Pass(300ms);
    master.OnPreambleDetected();  // somebody begins
    Pass(900ms);
    EXPECT_EQ(sent, 0);
    master.DispatchFrame(Frame(HartFrameRecord::Request, 0));
    Pass(304ms);
    EXPECT_EQ(sent, 0);
    master.DispatchFrame(Frame(HartFrameRecord::Reply, 0));  // the other master's reply
    EXPECT_EQ(sent, 0);
    Pass(10ms);
    master.DispatchFrame(Frame(HartFrameRecord::Reply, 0));  // and one more: now it is our turn
    EXPECT_EQ(sent, 1);
}

TEST_F(HartMaster, TakesTurnsWithABurstingDevice) {
    Request(kPrimaryMaster);
    master.DispatchFrame(Frame(HartFrameRecord::Burst, kPrimaryMaster | kBurstMode));
    Pass(4 * 305ms - 1ms);
    EXPECT_EQ(sent, 0);
    Pass(1ms);
    EXPECT_EQ(sent, 1);
    master.DispatchFrame(Frame(HartFrameRecord::Reply, kPrimaryMaster));

    Request(kPrimaryMaster);
    master.DispatchFrame(Frame(HartFrameRecord::Burst, kBurstMode));  // addressed to the other master
    EXPECT_EQ(sent, 2);
}

TEST_F(HartMaster, DoesNotTalkIntoWhatArrives) {
    Request(kPrimaryMaster);
    inputWaiting = true;
    Pass(305ms);
    EXPECT_EQ(sent, 0);
    inputWaiting = false;
    Pass(915ms);
    EXPECT_EQ(sent, 1);
}
