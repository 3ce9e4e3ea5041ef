/*
 * Runs CLoopgateSerialIO against a Peer at the other end of COM1 and checks which bytes it takes
 * as the answer to a request. A test gives SetAnswer a function that gets the parsed request and
 * returns the bytes to send back; peer.line puts further bytes on the line. Exchange and Write
 * then ask, and the outcome is their result and the shared reply. Connect has to come first;
 * EitherRate calls it in its constructor. Several tests shorten replyTime to lose an answer and
 * lengthen it again before the next request.
 */
#include "tests/server/hart/peer.h"
#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {
// Command 3 without data, to the device whose last address byte is 1. Tests change single bytes of
// it to get a damaged frame, another device or another master.
const Bytes kRequest = BuildRequest(5, std::array<BYTE, 5>{0xA6, 0x2A, 0, 0, 1}, 3, {});

// Members are destroyed in reverse order, so serial goes while the node it was connected with and
// the peer still exist.
struct HartLine : testing::Test {
    Peer peer{L"COM1", [](const HartFrameRecord& request) { return Reply(request, {1, 2, 3}); }};
    std::optional<PortNode> node;
    CLoopgateSerialIO serial;
    HartFrameRecord reply;
    // replyTime is static and would keep what an earlier test left, so it is reset here. emplace
    // replaces the node, which lets a test connect again at another rate. A failed ASSERT_EQ
    // leaves only this function, not the test that called it.
    void Connect(DWORD baudRate) {
        serial.replyTime = 10000;
        ASSERT_EQ(serial.Connect(node.emplace(baudRate), L"COM1"), S_OK);
    }
    HRESULT Exchange() { return serial.Exchange(kRequest, 3, reply); }
    /// The response code with which the write of a byte was answered; -1: with none.
    int Write(BYTE value, BYTE command = 44) {
        const Bytes request = BuildRequest(5, std::array<BYTE, 5>{0xA6, 0x2A, 0, 0, 1}, command, {&value, 1});
        return serial.Exchange(request, 1, reply, {{{0, 0, 1, false}}, true}) == S_OK ? reply.status[0] : -1;
    }
};
struct EitherRate : testing::WithParamInterface<DWORD>, HartLine {
    // HartLine is complete before this body runs, so the peer is already there when the port is
    // opened.
    EitherRate() { Connect(GetParam()); }
};
INSTANTIATE_TEST_SUITE_P(Hart, EitherRate, testing::Values(38400, 1200));

Bytes operator+(Bytes a, const Bytes& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}
// Returns the data of the request, as a device confirms a write: the reply to Write(9) holds 9,
// which tells it from the reply to Write(5).
Bytes Confirm(const HartFrameRecord& request) { return Reply(request, {request.Data().begin(), request.Data().end()}); }
}  // namespace

TEST_F(HartLine, ExchangesAtEveryRate) {
    for (DWORD baudRate : {38400, 1200}) {
        Connect(baudRate);
        for (int i = 0; i < 2; ++i) {
            EXPECT_EQ(Exchange(), S_OK) << baudRate;
            EXPECT_THAT(reply.Data(), ElementsAre(1, 2, 3)) << baudRate;
            // Otherwise the second round could pass on the data of the first.
            reply = {};
        }
    }
    // A HART frame ends with its check byte, so one flipped bit there spoils the request. Exchange
    // refuses it, and the peer still counts 2 rates x 2 exchanges = 4 requests.
    Bytes noFrame = kRequest;
    noFrame.back() ^= 1;
    EXPECT_EQ(serial.Exchange(noFrame, 3, reply), E_FAIL);
    EXPECT_EQ(peer.requests, 4);
}

TEST_F(HartLine, TakesOnlyTheReplyToItsOwnRequest) {
    Connect(38400);
    peer.SetAnswer([](const HartFrameRecord& request) {
        Bytes all(kRequest);  // the converter's echo
        // Differs from the right reply in the last address byte alone; 9, 9, 9 in the result would
        // show that it was taken.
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
    // Has the same address and command as the next request, so its content can't give it away,
    // only that it came before that request went out.
    peer.line.Send(Reply(*ParseFrame(kRequest), {9, 9, 9}));
    ASSERT_EQ(Exchange(), S_OK);
    EXPECT_THAT(reply.Data(), ElementsAre(1, 2, 3));
}

TEST_P(EitherRate, WhoOwesAReplyForLongerThanAnyTakesIsSilent) {
    // Asks what IsSilent would say five seconds from now, so that the test needn't wait for it.
    const auto isSilentSoon = [&] { return serial.IsSilent(std::chrono::steady_clock::now() + 5s); };
    EXPECT_FALSE(isSilentSoon()) << "nobody has asked";
    ASSERT_EQ(Exchange(), S_OK);
    EXPECT_FALSE(isSilentSoon());
    serial.replyTime = 100;
    std::stop_source end;
    // Runs while Exchange waits for its answer, so the stop meets a request that has already gone
    // out.
    peer.SetAnswer([&](const HartFrameRecord&) { return end.request_stop(), Bytes(); });
    {
        // The token stays stopped for good, so it may apply to this block only; the exchanges
        // below must run to their end.
        const CSerialPort::Endable read(serial, end.get_token());
        EXPECT_NE(Exchange(), S_OK);
    }
    EXPECT_FALSE(isSilentSoon()) << "nobody waits for that answer";
    EXPECT_EQ(serial.IdentifyByPollingAddress(3), E_FAIL);
    EXPECT_FALSE(isSilentSoon()) << "a search asks where nobody may be";
    EXPECT_EQ(Exchange(), S_FALSE);
    EXPECT_TRUE(isSilentSoon());
    EXPECT_FALSE(serial.IsSilent());
    serial.replyTime = 1000;
    peer.SetAnswer([](const HartFrameRecord& request) { return Reply(request, {}, 32); });
    EXPECT_EQ(Exchange(), S_OK);
    EXPECT_FALSE(isSilentSoon()) << "busy";
}

TEST_P(EitherRate, NoOtherReplyConfirmsAWrite) {
    peer.SetAnswer(Confirm);
    EXPECT_EQ(Write(1), 0);
    // Captured by value now, while reply still holds the answer to Write(1): a confirmation of 1,
    // which must not pass for one of 2.
    peer.SetAnswer([doubled = Confirm(reply)](const HartFrameRecord& request) {
        HartFrameRecord otherMasters = request;
        // The data would fit here, but the flipped master bit makes it a reply to somebody else.
        otherMasters.address[0] ^= kPrimaryMaster;
        return doubled + Confirm(otherMasters) + Reply(request, {}, kBusy);
    });
    EXPECT_EQ(Write(2), kBusy);
}

TEST_P(EitherRate, AReplyMayBeLaterThanAllPatience) {
    Bytes late;
    peer.SetAnswer([&](const HartFrameRecord& request) {
        late = Reply(request, {});  // says nothing of its request
        return Bytes();
    });
    serial.replyTime = GetParam() == 1200 ? 700 : 200;
    EXPECT_EQ(Write(1), -1);
    serial.replyTime = 10000;
    // exchange empties late, so the old reply goes out once, ahead of the busy one. Taken for an
    // answer it would make the result 0.
    peer.SetAnswer([&](const HartFrameRecord& request) { return std::exchange(late, {}) + Reply(request, {}, kBusy); });
    EXPECT_EQ(Write(2), kBusy);
    // The answer above refers to the local variable late, and the peer outlives this body.
    peer.SetAnswer(Confirm);
}

TEST_P(EitherRate, AnEarlierBusyDoesNotAnswerTheNextWrite) {
    const auto busy = [](const HartFrameRecord& request) { return Reply(request, {}, kBusy); };
    Bytes late;
    peer.SetAnswer([&](const HartFrameRecord& request) { return late = busy(request); });
    EXPECT_EQ(Write(1), kBusy);
    // The old busy comes first and the true confirmation behind it; the write has to get as far as
    // the second.
    peer.SetAnswer([&](const HartFrameRecord& request) { return std::exchange(late, {}) + Confirm(request); });
    EXPECT_EQ(Write(1), 0) << "it came twice";

    // The reply is stored but not sent: the comma makes the empty Bytes the result.
    peer.SetAnswer([&](const HartFrameRecord& request) { return late = busy(request), Bytes(); });
    serial.replyTime = GetParam() == 1200 ? 700 : 200;
    EXPECT_EQ(Write(2), -1);
    serial.replyTime = 10000;
    // A write now gets the busy reply made for the lost one. It could belong to either request, so
    // neither kBusy nor success may be reported.
    peer.SetAnswer([&](const HartFrameRecord& request) { return request.command == 44 ? late : Confirm(request); });
    EXPECT_EQ(Write(2), -1) << "nobody knows";
    peer.SetAnswer(Confirm);
}
TEST_P(EitherRate, AStopThatMetABusyTransmitterIsToldAsSuchAlsoAfterALostAnswer) {
    constexpr BYTE kBatch = 224, kStop = 2;
    peer.SetAnswer([](const HartFrameRecord&) { return Bytes(); });
    serial.replyTime = GetParam() == 1200 ? 700 : 200;
    EXPECT_EQ(Write(kStop, kBatch), -1);
    serial.replyTime = 10000;
    // The same doubt as in the test before, but for this command and value kBusy is reported and
    // not -1.
    peer.SetAnswer([](const HartFrameRecord& request) {
        return request.command == kBatch ? Reply(request, {}, kBusy) : Confirm(request);
    });
    EXPECT_EQ(Write(kStop, kBatch), kBusy) << "it may go out again";
}

TEST_F(HartLine, AReplyThatAWriteHasOvertakenAnswersNothing) {
    Connect(38400);
    // Asks and loses the answer, has Write(9) confirmed in between, then asks the same again,
    // where the lost answer arrives just ahead of the new one. Returns what the second asking made
    // of it.
    const auto overtake = [&](auto ask, const Peer::Answer& before, const Peer::Answer& after) {
        Bytes late;
        peer.SetAnswer([&](const HartFrameRecord& request) { return late = before(request), Bytes(); });
        serial.replyTime = 200;
        ask();
        serial.replyTime = 10000;
        peer.SetAnswer(Confirm);
        EXPECT_EQ(Write(9), 0);
        peer.SetAnswer([&](const HartFrameRecord& request) { return std::exchange(late, {}) + after(request); });
        const int result = ask();
        // late, before and after end with this call, so the peer must not keep an answer that
        // refers to them.
        peer.SetAnswer(Confirm);
        return result;
    };
    const auto holds = [](BYTE value) { return [=](const HartFrameRecord& r) { return Reply(r, {value}); }; };
    const auto busy = [](const HartFrameRecord& request) { return Reply(request, {}, kBusy); };
    // 8 was true before the write and 9 is after it.
    EXPECT_EQ(overtake([&] { return Exchange() == S_OK ? reply.data[0] : -1; }, holds(8), holds(9)), 9);
    // The late frame confirms 5 perfectly well, but 9 has been written since.
    EXPECT_NE(overtake([&] { return Write(5); }, Confirm, busy), 0) << "it holds 9";
}

TEST_P(EitherRate, SkipsItsEchoAndKeepsWhatFollows) {
    peer.SetAnswer([&](const HartFrameRecord& request) {
        const Bytes answer = Reply(request, {1, 2, 3});
        // Sends the echo and six bytes of the reply in one go; the rest is what the function
        // returns 80 ms later. Neither the echo nor the gap may cost the first piece.
        peer.line.Send(kRequest + Bytes(answer.begin(), answer.begin() + 6));
        std::this_thread::sleep_for(80ms);  // comes in two pieces
        return Bytes(answer.begin() + 6, answer.end());
    });
    ASSERT_EQ(Exchange(), S_OK);
    EXPECT_THAT(reply.Data(), ElementsAre(1, 2, 3));
}

TEST_F(HartLine, TheSelectedAddressCountsAfterASearchByTag) {
    Connect(38400);
    peer.SetAnswer([](const HartFrameRecord& request) {  // 3 at address 3; 1 answers to every tag
        const BYTE number = request.command == 0 ? 3 : request.command == 11 ? 1 : request.address[4];
        return AnswerIdentification(request, number, 3);
    });
    const auto selected = [&](BYTE address) {
        CLoopgateDevice device;
        serial.SetPollingAddress(address);
        // 0 stands for a failure, as neither device has that number.
        return serial.IdentifyDevice(device) == S_OK ? (*device.GetIdentity())[IdentityDeviceID + 2] : 0;
    };
    EXPECT_EQ(serial.IdentifyByPollingAddress(3), S_OK);
    EXPECT_EQ(serial.IdentifyByTag(L"FT-101"), S_OK);
    EXPECT_EQ(selected(3), 3);
    // Address 0 now leads to the device found by its tag, while address 3 still leads to the one
    // that was found there.
    EXPECT_EQ(selected(0), 1);
    EXPECT_EQ(serial.IdentifyByTag(L"FT-109"), E_FAIL) << "who answered has another tag";
    EXPECT_EQ(selected(0), 1);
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

TEST_F(HartLine, ASearchOverAModemAsksEachAddressOnce) {
    Connect(1200);
    peer.SetAnswer([](const HartFrameRecord&) { return Bytes(); });
    // The counts are running totals: the first three searches add one request each, the second one
    // at address 3 adds three.
    const std::pair<BYTE, int> asked[] = {{1, 1}, {2, 2}, {3, 3}, {3, 6}};  // somebody is expected there
    for (const auto& [address, requests] : asked) {
        EXPECT_EQ(serial.IdentifyByPollingAddress(address), E_FAIL);
        EXPECT_EQ(peer.requests, requests);
    }
}

TEST_F(HartLine, NobodyTalksIntoTheLongFrameOfAnotherMaster) {
    Connect(1200);
    HartFrameRecord other = *ParseFrame(kRequest);
    other.address[0] ^= kPrimaryMaster;
    std::thread others([&] {
        std::chrono::steady_clock::duration longest{};
        // Some 1.1 s of frame, byte by byte at about the speed of the line. Exchange runs
        // meanwhile on the test's own thread and has to hold its request back.
        for (const BYTE b : Reply(other, Bytes(120, 1))) {
            const auto begun = std::chrono::steady_clock::now();
            peer.line.Send({&b, 1});
            std::this_thread::sleep_for(9ms);
            longest = std::max(longest, std::chrono::steady_clock::now() - begun);
        }
        if (longest < 40ms) {  // a busy machine may break the frame off
            EXPECT_EQ(peer.requests, 0);
        }
    });
    EXPECT_EQ(Exchange(), S_OK);
    // A thread that is still joinable when destroyed ends the program, and this one refers to
    // other.
    others.join();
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
    // replyTime is ten seconds, so an exchange that waited for its reply in vain would break this
    // limit.
    EXPECT_LT(std::chrono::steady_clock::now() - start, 5s);
    // Nobody calls Connect again: Exchange has to open the port anew by itself.
    Peer again(L"COM1", [](const HartFrameRecord& request) { return Reply(request, {1, 2, 3}); });
    EXPECT_EQ(Exchange(), S_OK);
}

TEST_F(HartLine, IdentifiesByAddressAndByTag) {
    Connect(38400);
    // Written by the test and read where the peer answers, hence atomic.
    std::atomic<BYTE> status = 0;
    peer.SetAnswer([&](const HartFrameRecord& request) {
        if (request.command == 11) {
            // The tag arrives in capitals and padded to eight characters, so a search for ft-101
            // finds it too.
            const bool known = UnpackAscii(request.Data()) == "FT-101  ";
            return known ? Reply(request, {254, 0x26, 0x2A, 5, 5, 1, 1, 8, 0, 0, 0, 1}, status) : Bytes();
        }
        return AnswerIdentification(request, 1, 3);
    });
    EXPECT_EQ(serial.GetIdentifyResult(), L"000:NODEVICE,00");
    EXPECT_EQ(serial.IdentifyByPollingAddress(3), S_OK);
    // Address, tag and 42, which is the 0x2A of the identity.
    EXPECT_EQ(serial.GetIdentifyResult(), L"003:FT-101  ,42");
    // The peer answers any request but command 11, so this failure is due to the address itself,
    // and it leaves the last result alone.
    EXPECT_EQ(serial.IdentifyByPollingAddress(16), E_FAIL);
    EXPECT_EQ(serial.GetIdentifyResult(), L"003:FT-101  ,42");
    EXPECT_EQ(serial.IdentifyByTag(L"ft-101"), S_OK);
    EXPECT_EQ(serial.GetIdentifyResult(), L"000:FT-101  ,42");
    // With its top bit set, the first status byte of a HART reply reports a communication error
    // and no response code. The search fails and, unlike the one for address 16, clears the
    // result.
    status = 0x82;  // it misheard
    EXPECT_EQ(serial.IdentifyByTag(L"ft-101"), E_FAIL);
    EXPECT_EQ(serial.GetIdentifyResult(), L"000:NODEVICE,00");
}
