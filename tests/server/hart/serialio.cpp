#include "tests/server/hart/peer.h"
#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {
const Bytes kRequest = BuildRequest(5, std::array<BYTE, 5>{0xA6, 0x2A, 0, 0, 1}, 3, {});

struct HartLine : testing::Test {
    Peer peer{L"COM1", [](const HartFrameRecord& request) { return Reply(request, {1, 2, 3}); }};
    std::optional<PortNode> node;
    CLoopgateSerialIO serial;
    HartFrameRecord reply;
    void Connect(DWORD baudRate) {
        serial.replyTime = 10000;
        ASSERT_EQ(serial.Connect(node.emplace(baudRate), L"COM1"), S_OK);
    }
    HRESULT Exchange() { return serial.Exchange(kRequest, 3, reply); }
};
}  // namespace

TEST_F(HartLine, ExchangesAtEveryRate) {
    for (DWORD baudRate : {38400, 1200}) {
        Connect(baudRate);
        for (int i = 0; i < 2; ++i) {
            for (int again = 0; again < 9 && Exchange() != S_OK;) ++again;  // a busy machine may miss a modem's times
            EXPECT_THAT(reply.Data(), ElementsAre(1, 2, 3)) << baudRate;
            reply = {};
        }
    }
    Bytes noFrame = kRequest;
    noFrame.back() ^= 1;
    EXPECT_EQ(serial.Exchange(noFrame, 3, reply), E_FAIL);
    EXPECT_GE(peer.requests, 4);
}

TEST_F(HartLine, TakesOnlyTheReplyToItsOwnRequest) {
    Connect(38400);
    peer.SetAnswer([](const HartFrameRecord& request) {
        Bytes all(kRequest);  // the converter's echo
        HartFrameRecord other = request;
        other.address[4] = 2;
        for (const Bytes& more : {Reply(other, {9, 9, 9}), Reply(request, {1, 2, 3})})
            all.insert(all.end(), more.begin(), more.end());
        return all;
    });
    ASSERT_EQ(Exchange(), S_OK);
    EXPECT_THAT(reply.Data(), ElementsAre(1, 2, 3));
}

TEST_F(HartLine, ALateReplyDoesNotAnswerTheNextRequest) {
    Connect(38400);
    peer.SetAnswer([](const HartFrameRecord&) { return Bytes(); });
    serial.replyTime = 1000;
    EXPECT_EQ(Exchange(), S_FALSE);
    serial.replyTime = 10000;
    peer.SetAnswer([](const HartFrameRecord& request) { return Reply(request, {1, 2, 3}); });
    peer.line.Send(Reply(*ParseFrame(kRequest), {9, 9, 9}));
    ASSERT_EQ(Exchange(), S_OK);
    EXPECT_THAT(reply.Data(), ElementsAre(1, 2, 3));
}

TEST_F(HartLine, AModemsLineIsFreeAgainAfterASilence) {
    constexpr WORD kLongReply = 94;  // for which the master waits on and on
    Connect(1200);
    peer.SetAnswer([](const HartFrameRecord&) { return Bytes(); });
    serial.replyTime = 700;
    EXPECT_EQ(serial.Exchange(kRequest, kLongReply, reply), S_FALSE);
    peer.SetAnswer([](const HartFrameRecord& request) { return Reply(request, Bytes(kLongReply, 1)); });
    serial.replyTime = 10000;
    EXPECT_EQ(serial.Exchange(kRequest, kLongReply, reply), S_OK);
}

TEST_F(HartLine, ALostAdapterEndsTheExchangeAtOnceAndComesBack) {
    Connect(38400);
    peer.SetAnswer([this](const HartFrameRecord&) {
        peer.line.PullOut();
        return Bytes();
    });
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(Exchange(), E_FAIL);
    EXPECT_EQ(Exchange(), E_FAIL);
    EXPECT_NE(serial.GetLastError(), 0u);
    EXPECT_LT(std::chrono::steady_clock::now() - start, 5s);
    Peer again(L"COM1", [](const HartFrameRecord& request) { return Reply(request, {1, 2, 3}); });
    EXPECT_EQ(Exchange(), S_OK);
}

TEST_F(HartLine, IdentifiesByAddressAndByTag) {
    Connect(38400);
    std::atomic<BYTE> status = 0;
    peer.SetAnswer([&](const HartFrameRecord& request) {
        if (request.command == 11) {
            const bool known = UnpackAscii(request.Data()) == "FT-101  ";
            return known ? Reply(request, {254, 0x26, 0x2A, 5, 5, 1, 1, 8, 0, 0, 0, 1}, status) : Bytes();
        }
        return AnswerIdentification(request, 1, 3);
    });
    EXPECT_EQ(serial.GetIdentifyResult(), L"000:NODEVICE,00");
    EXPECT_EQ(serial.IdentifyByPollingAddress(3), S_OK);
    EXPECT_EQ(serial.GetIdentifyResult(), L"003:FT-101  ,42");
    EXPECT_EQ(serial.IdentifyByPollingAddress(16), E_FAIL);
    EXPECT_EQ(serial.GetIdentifyResult(), L"003:FT-101  ,42");
    EXPECT_EQ(serial.IdentifyByTag(L"ft-101"), S_OK);
    EXPECT_EQ(serial.GetIdentifyResult(), L"000:FT-101  ,42");
    status = 0x82;  // it misheard
    EXPECT_EQ(serial.IdentifyByTag(L"ft-101"), E_FAIL);
    EXPECT_EQ(serial.GetIdentifyResult(), L"000:NODEVICE,00");
}
