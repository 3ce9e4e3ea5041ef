/*
 * Checks how CBusgateSerialIO gets one request answered over a line that loses, damages, delays,
 * doubles or echoes frames, or that another master shares. slave.Next lists what the slave does
 * with its next requests, replacing what was left of an earlier list; after that it answers
 * normally. A holding register reads as its own number, so an answer credited to the wrong request
 * shows up as a wrong value. The serial object learns about its line while it runs, such as
 * echoes, the slave's pace and another master, so the order of the exchanges within a test
 * matters.
 */
#include "platform/com/opctypes.h"
#include "server/core/settings.h"
#include "server/modbus/serialio.h"
#include "tests/server/modbus/slave.h"
#include <algorithm>
#include <gtest/gtest.h>

namespace {
// a slave that answers has seconds for it, however busy the machine is; a repetition comes soon
constexpr ExchangeTimes kPatient{.read = 5000, .write = 5000, .attempt = 100, .late = 2000, .pause = 0};
// For reads that are meant to fail: they are given up after 20 ms, not 5000.
constexpr ExchangeTimes kImpatient{.read = 20, .write = 5000, .attempt = 10, .late = 20, .pause = 0};
/// What a single register reads as, or why there is no value.
constexpr int kNoAnswer = -1, kBadAnswer = -2;

class Exchange : public testing::Test {
protected:
    // slave is declared before serial, so it is on the port when Open is called. The baud rate is
    // set between BeginDCB and EndDCB.
    explicit Exchange(ModbusMode mode = ModbusMode::Rtu) : slave(L"COM41", mode) {
        EXPECT_EQ(serial.Open(L"COM41"), S_OK);
        EXPECT_EQ(serial.SetProtocolMode(DWORD(mode)), S_OK);
        serial.BeginDCB();
        serial.SetBaudRate(38400);
        serial.EndDCB();
    }
    void TearDown() override { slave.Stop(); }
    CBusgateRangeResponse Transact(CBusgateRangeQuery& query, const ExchangeTimes& times = kPatient) {
        CBusgateRangeResponse response(query, {});
        serial.Transact(query, times, response);
        return response;
    }
    // kNoAnswer means that the line itself failed. A slave that stays silent until the time is up,
    // or whose read is ended, gives kBadAnswer like any other quality that isn't good.
    int Read(WORD reg, const ExchangeTimes& times = kPatient) {
        CBusgateRangeQuery query({false, RegisterClass::HoldingRegister, reg, 1});
        query.PackRead(1);
        const CBusgateRangeResponse response = Transact(query, times);
        if (response.GetQuality() == OPC_QUALITY_COMM_FAILURE) return kNoAnswer;
        WORD value = 0;
        EXPECT_EQ(response.GetRegisters(reg, {&value, 1}, false), S_OK);
        return response.GetQuality() == OPC_QUALITY_GOOD ? value : kBadAnswer;
    }
    HRESULT ResultOfWrite(std::vector<WORD> words, const ExchangeTimes& times = kPatient) {
        CBusgateRangeQuery query({true, RegisterClass::HoldingRegister, 5, WORD(words.size())});
        // PackWrite comes before PutRegisters here and in the other writes, so that the values go
        // into a frame already laid out.
        query.PackWrite(1);
        query.PutRegisters(5, words);
        return Transact(query, times).GetResultCode();
    }
    HRESULT Reset() {
        CBusgateRangeQuery reset({true, RegisterClass::HoldingRegister, 5, 1});
        reset.PackWrite(1);
        reset.PutRegisters(5, std::array<WORD, 1>{1});
        // Marks a request that does something each time it arrives, and so must not be repeated
        // when its answer is damaged.
        reset.acts = true;
        return Transact(reset).GetResultCode();
    }
    bool Write(std::vector<WORD> words, const ExchangeTimes& times = kPatient) {
        return ResultOfWrite(std::move(words), times) == kAnswered;
    }
    /// Ends while the slave, which is stuck now, has the request.
    void EndRead(WORD reg, const ExchangeTimes& times = kPatient) {
        std::stop_source stop;
        // The stop is requested only when the slave has the request, so the read can't end before
        // anything was sent. The stuck slave then keeps its answer until Release.
        slave.Next({[&stop, answer = slave.Stuck()](Terminal& line, Bytes frame) {
            stop.request_stop();
            answer(line, frame);
        }});
        // Lasts until this function returns, so the token doesn't end later requests.
        const CSerialPort::Endable read(serial, stop.get_token());
        EXPECT_EQ(Read(reg, times), kBadAnswer);
    }
    Slave slave;
    CBusgateSerialIO serial;
};
void SayBusy(Terminal& line, Bytes frame) {
    // Modbus reports a failure by setting the top bit of the function; exception 6 means busy. The
    // framing is fixed, so this suits RTU tests only.
    line.Send(EncodeFrame(Bytes{1, BYTE(frame[1] | kExceptionBit), 6}, ModbusMode::Rtu));
}
struct AsciiExchange : Exchange {
    AsciiExchange() : Exchange(ModbusMode::Ascii) {}
};
struct EitherMode : testing::WithParamInterface<ModbusMode>, Exchange {
    EitherMode() : Exchange(GetParam()) {}
    /// Refuses the writes, and answers the probes.
    void BeBusy() {
        // frame is the answer the slave would have given, with address and function in front.
        // Functions 1 to 4 read and pass unchanged, anything above is refused. 99 is simply more
        // than a test uses up.
        slave.Next(std::vector<Slave::Fault>(99, [mode = GetParam()](Terminal& line, Bytes frame) {
            Bytes pdu;
            DecodeFrame(frame, mode, pdu);
            line.Send(pdu[1] > 4 ? EncodeFrame(Bytes{pdu[0], BYTE(pdu[1] | kExceptionBit), 6}, mode) : frame);
        }));
    }
};
constexpr ModbusMode kModes[] = {ModbusMode::Rtu, ModbusMode::Ascii};
INSTANTIATE_TEST_SUITE_P(Modbus, EitherMode, testing::ValuesIn(kModes));
/// Another master, in either framing, whatever ours is.
struct BesideAPlc : testing::WithParamInterface<std::tuple<ModbusMode, ModbusMode>>, Exchange {
    BesideAPlc() : Exchange(std::get<0>(GetParam())) {}
    static Bytes Encode(const Bytes& pdu) { return EncodeFrame(pdu, std::get<1>(GetParam())); }
    // Register 98 is asked of the same slave, and 99 is a well-formed answer to any read of a
    // single register. If a test here reads 99, it took what was meant for the other master.
    const Bytes asked = Encode({1, 3, 0, 98, 0, 1}), told = Encode({1, 3, 2, 0, 99});
};
// Two framings for us times two for the other master make four runs.
INSTANTIATE_TEST_SUITE_P(Modbus, BesideAPlc, testing::Combine(testing::ValuesIn(kModes), testing::ValuesIn(kModes)));
}  // namespace

TEST(ExchangeTimes, FollowTheSpeedOfTheLine) {
    EXPECT_EQ(ExchangeTimes::Of(1200, 1000, 1000).attempt, 1600u);
    // RTU frames are set apart by 3.5 characters of 11 bits: 4.01 ms at 9600 baud become 5, and
    // 2.005 ms at 19200 become 3.
    EXPECT_EQ(ExchangeTimes::Of(9600, 1000, 1000).pause, 5u);
    EXPECT_EQ(ExchangeTimes::Of(19200, 1000, 1000).pause, 3u);
    SetMinimumRTUFrameTimeout(0.05f);
    EXPECT_EQ(ExchangeTimes::Of(19200, 1000, 1000).pause, 51u);
    // The setting is global and would slow the tests that follow.
    SetMinimumRTUFrameTimeout(0);
}

TEST_F(Exchange, AFaultCostsNoValue) {
    const struct {
        const char* name;
        Slave::Fault fault;
    } cases[] = {
        {"none", Slave::Answer},
        {"a silence", Slave::Silence},
        {"a changed value", Slave::Changed(4)},
        {"a changed byte count", Slave::Changed(2)},
        {"another slave's answer", Slave::Changed(0)},
        {"a cut answer", Slave::Cut},
        {"noise before the answer", Slave::Noise},
    };
    // Each fault meets one request, which has to be repeated. The two reads behind it would show
    // an answer left over from the repetition.
    for (const auto& c : cases) {
        slave.Next({c.fault});
        EXPECT_EQ(Read(7), 7) << c.name;
        EXPECT_EQ(Read(8), 8) << "after " << c.name;
        EXPECT_EQ(Read(9), 9) << "after " << c.name;
    }
}

TEST_F(Exchange, WhatActsIsNotRepeatedForADamagedAnswer) {
    // A first exchange, so that whatever is sent to get to know the line isn't counted below.
    Read(7);
    const std::size_t before = slave.Queries().size();
    slave.Next({Slave::Changed(5)});
    EXPECT_EQ(Reset(), kNotAnswered);
    // Unlike a plain write, which goes out again after the same damage.
    EXPECT_EQ(slave.Queries().size() - before, 1u);
}

TEST_F(Exchange, AnAnswerThatComesTwiceDoesNotConfirmTheNextReset) {
    Read(7);
    // The second copy is exactly what would confirm the next Reset. That one gets no answer of its
    // own, so kAnswered would mean that the copy was taken.
    slave.Next({[](Terminal& line, Bytes frame) {
                    line.Send(frame);
                    std::this_thread::sleep_for(std::chrono::milliseconds(50));
                    line.Send(frame);
                },
                Slave::Silence});
    EXPECT_EQ(Reset(), kAnswered);
    EXPECT_EQ(Reset(), kNotAnswered);
}

TEST_F(Exchange, ALateAnswerIsNobodyElses) {
    slave.Next({Slave::WhenRepeated});
    EXPECT_EQ(Read(7), 7);
    EXPECT_EQ(Read(8), 8) << "the second answer to the request before";
    slave.Next({slave.Stuck()});
    EXPECT_EQ(Read(9, kImpatient), kBadAnswer);
    slave.Release();  // now it answers all that it was asked
    // One answer too many would shift all that follow, and 10 would read as 9.
    for (WORD reg = 10; reg < 20; ++reg) EXPECT_EQ(Read(reg), reg);
}

TEST_F(Exchange, ASlaveMayAlwaysBeSlowerThanTheRepetition) {
    // Longer than the 100 ms of an attempt, so at first the answer comes when the request has
    // already been repeated.
    slave.delay = 130;
    for (WORD reg = 7; reg < 10; ++reg) EXPECT_EQ(Read(reg), reg);
}

TEST_F(Exchange, ASlowSlaveIsSoonAskedOnlyOnce) {
    // With 100 ms per attempt a read would be sent at 0, 100 and 200 ms, three times for one
    // value. After three reads the pace must be known.
    slave.delay = 250;
    for (WORD reg = 7; reg < 10; ++reg) EXPECT_EQ(Read(reg), reg);
    const std::size_t settled = slave.Queries().size();
    for (WORD reg = 10; reg < 13; ++reg) EXPECT_EQ(Read(reg), reg);
    EXPECT_LT(slave.Queries().size() - settled, 6u) << "by the clock alone, nine";
    slave.Next({Slave::Silence});
    EXPECT_EQ(Read(13), 13) << "repeated all the same";
}

TEST_F(Exchange, WhatASlaveIsSlowToStoreIsSoonWrittenOnlyOnce) {
    // Only writes are slow, so their pace has to be learnt apart from that of the reads.
    slave.Next(std::vector<Slave::Fault>(99, [](Terminal& line, Bytes frame) {
        if (frame[1] == ModbusFunction::WriteRegisters) std::this_thread::sleep_for(std::chrono::milliseconds(250));
        line.Send(frame);
    }));
    const auto writes = [this] { return std::ranges::count(slave.Queries(), 16, [](auto& q) { return q[1]; }); };
    std::ptrdiff_t before = 0;
    for (int round = 0; round < 4; ++round) {
        before = writes();
        EXPECT_TRUE(Write({1, 2}));
        // Ten quick reads in between must not make it forget how long a write takes.
        for (WORD reg = 7; reg < 17; ++reg) EXPECT_EQ(Read(reg), reg);
    }
    // before is from the last round, so only the last write is counted.
    EXPECT_EQ(writes() - before, 1);
}

TEST_F(Exchange, AReadUnderWayCanBeEnded) {
    const auto start = std::chrono::steady_clock::now();
    EndRead(7);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
    // An ended read isn't repeated, although its time would have allowed for it.
    EXPECT_EQ(slave.Queries().size(), 1u);
    slave.Release();
    EXPECT_EQ(Read(8), 8) << "the answer comes all the same";
}

TEST_F(Exchange, ASlowSlaveIsAskedAgainWhenItIsThroughWithAnEndedRead) {
    slave.delay = 400;
    // Teaches it that this slave needs some 400 ms.
    for (WORD reg = 1; reg < 4; ++reg) Read(reg);
    std::stop_source stop;
    // The answer below times itself: the stop comes at once, the frame 300 ms later, and from then
    // on the slave takes 300 ms again.
    slave.delay = 0;
    slave.Next({[&](Terminal& line, Bytes frame) {
        stop.request_stop();
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        slave.delay = 300;
        line.Send(frame);
    }});
    {
        const CSerialPort::Endable read(serial, stop.get_token());
        EXPECT_EQ(Read(7), kBadAnswer);
    }
    const std::size_t before = slave.Queries().size();
    CBusgateRangeQuery other({false, RegisterClass::InputRegister, 8, 1});  // its answer can't be mistaken
    other.PackRead(1);
    EXPECT_EQ(Transact(other).GetResultCode(), kAnswered);
    EXPECT_EQ(Read(9), 9);
    // One request for each of the two exchanges: neither was sent into the slave's busy time and
    // lost, nor repeated too early.
    EXPECT_EQ(slave.Queries().size() - before, 2u);
}

TEST_F(Exchange, NobodyWaitsForALateAnswerThatHasCome) {
    EndRead(7);
    slave.Release();
    const auto start = std::chrono::steady_clock::now();
    EXPECT_TRUE(Write({1, 2}));
    EXPECT_EQ(Read(8), 8);
    // The owed answer has arrived after Release, so neither exchange may wait out the time kept
    // for it.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
}

TEST_F(Exchange, ASlaveIsSilentWhenItOwesAnAnswerForLongerThanAnyTakes) {
    // Looks four seconds ahead instead of waiting for them.
    const auto isSilentSoon = [&] {
        return serial.IsSilent(std::chrono::steady_clock::now() + std::chrono::seconds(4));
    };
    EXPECT_FALSE(isSilentSoon()) << "nobody has asked";
    Read(7);
    EXPECT_FALSE(isSilentSoon());
    EndRead(8);
    EXPECT_FALSE(isSilentSoon()) << "nobody waits for that answer";
    slave.Release();
    slave.Next(std::vector<Slave::Fault>(5, Slave::Silence));
    Read(9, kImpatient);
    EXPECT_TRUE(isSilentSoon());
    // The same debt, but it hasn't lasted long enough yet.
    EXPECT_FALSE(serial.IsSilent());
    // A refusal carries no value, but it proves that somebody is there.
    slave.Next({SayBusy});
    Read(10);
    EXPECT_FALSE(isSilentSoon()) << "busy";
    // The debt of register 11 is settled by Release before the read of 12 is ended, so it must not
    // be counted on from there.
    slave.Next({slave.Stuck()});
    Read(11, kImpatient);
    slave.Release();
    EndRead(12);
    EXPECT_FALSE(isSilentSoon()) << "the late answer came in between";
    slave.Release();
}

TEST_P(EitherMode, AnEchoIsNoAnswer) {
    slave.echoes = true;
    // Modbus confirms the write of a single register by repeating the request, which an echo does
    // as well. As the slave refuses, success could only come from the echo.
    BeBusy();
    EXPECT_FALSE(Write({77})) << "the first request on the port";
    EXPECT_FALSE(Write({78}));
    slave.Next({});
    EXPECT_EQ(Read(7), 7);
    EXPECT_TRUE(Write({79}));
    EXPECT_TRUE(Write({80, 81}));
    EXPECT_EQ(Read(8), 8);
    slave.Next(std::vector<Slave::Fault>(99, Slave::Silence));
    ExchangeTimes times = kImpatient;
    times.attempt = 100;  // a busy machine may be late with the echo
    EXPECT_FALSE(Write({82}, times)) << "five echoes";
    EXPECT_TRUE(serial.IsSilent(std::chrono::steady_clock::now() + std::chrono::seconds(6)));
    std::vector<Slave::Fault> faults(99, Slave::Silence);
    // The one answer goes to the first request and the write itself stays unanswered, so it
    // mustn't count as confirmed.
    faults[0] = Slave::Answer;
    slave.Next(faults);
    EXPECT_FALSE(Write({83}, times)) << "the question whether the one before is over was answered";
    EXPECT_TRUE(serial.IsSilent(std::chrono::steady_clock::now() + std::chrono::seconds(6)));
}

TEST_P(BesideAPlc, WhatItIsToldIsNotOurs) {
    // The other master's request first comes just ahead of our answer; the next time its whole
    // talk comes in place of it, and our request has to be repeated.
    slave.Next({Slave::Between(asked, {}), [&](Terminal& line, Bytes) {
                    line.Send(asked);
                    line.Send(told);  // and ours is lost
                }});
    EXPECT_EQ(Read(7), 7);
    EXPECT_TRUE(serial.HearsOtherMaster());
    EXPECT_EQ(Read(8), 8);

    // Set where the slave answers and read by the test, hence atomic.
    std::atomic<bool> isInterrupted = true;
    slave.Next({[&](Terminal& line, Bytes frame) {
        frame.insert(frame.end(), asked.begin(), asked.end());
        line.Send(frame);
        // The other master's request is still open here; WaitForMore tells whether anything of
        // ours arrives within 200 ms.
        isInterrupted = line.WaitForMore(200);
        line.Send(told);
    }});
    EXPECT_EQ(Read(9), 9);
    EXPECT_EQ(Read(10), 10);
    EXPECT_FALSE(isInterrupted) << "a request went out before the other master had its answer";
}

TEST_P(BesideAPlc, ItMayBeHeardBeforeTheFirstRequest) {
    slave.Say(asked);
    slave.Say(told);
    EXPECT_EQ(Read(7), 7);
    // One request heard isn't enough; the second one, below, settles it.
    EXPECT_FALSE(serial.HearsOtherMaster()) << "noise may look like a request, though not twice";
    slave.Say(asked);
    EXPECT_EQ(Read(8), 8);
    EXPECT_TRUE(serial.HearsOtherMaster());
}

TEST_P(BesideAPlc, WhatActsGoesOutBehindItsNextRequest) {
    std::atomic<bool> isInterrupted = true;
    Read(6);  // it finds out that nothing echoes
    slave.Next({Slave::Between(asked, {}), [&](Terminal& line, Bytes frame) {
                    line.Send(frame);
                    // Tells whether anything more is sent in the 200 ms after this answer, before
                    // the other master talks again.
                    isInterrupted = line.WaitForMore(200);
                    line.Send(asked);
                    line.Send(told);
                }});
    EXPECT_EQ(Read(7), 7);
    EXPECT_EQ(Reset(), kAnswered);
    EXPECT_FALSE(isInterrupted);
}

TEST_P(BesideAPlc, ItsTalkIsNoLateAnswerToWaitFor) {
    slave.delay = 200;
    for (WORD reg = 7; reg < 10; ++reg) Read(reg);
    slave.Next({Slave::Silence});
    // Leaves an answer owed, for which the next read may have to wait.
    EXPECT_EQ(Read(10, kImpatient), kBadAnswer);
    slave.delay = 0;
    // Talks about every 100 ms for at least five seconds, longer than the limit below, so the read
    // must not wait for the line to fall quiet. Leaving the test stops and joins the thread before
    // the fixture goes.
    const std::jthread plc([this](std::stop_token stop) {
        for (int i = 0; i < 50 && !stop.stop_requested(); ++i) {
            slave.Say(asked);
            slave.Say(told);
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
    });
    const auto start = std::chrono::steady_clock::now();
    Read(11, kImpatient);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
}

TEST_P(BesideAPlc, AnAttemptThatItHasSpoiltDoesNotCount) {
    // Seven requests in a row are met with nothing but the other master's request, and still an
    // eighth has to follow.
    slave.Next(std::vector<Slave::Fault>(7, [this](Terminal& line, Bytes) { line.Send(asked); }));
    EXPECT_EQ(Read(7), 7);
}

TEST_P(EitherMode, ASlaveThatAnswersInTheOtherFramingIsNoMaster) {
    const ModbusMode other = GetParam() == ModbusMode::Rtu ? ModbusMode::Ascii : ModbusMode::Rtu;
    // An answer without a request before it doesn't point to another master, and its 99 must not
    // be taken for the value.
    slave.Next(std::vector<Slave::Fault>(4, [other](Terminal& line, Bytes) {
        line.Send(EncodeFrame(Bytes{1, 3, 2, 0, 99}, other));
    }));
    EXPECT_EQ(Read(7), 7);
    EXPECT_FALSE(serial.HearsOtherMaster());
}

TEST_F(Exchange, ABusySlaveMayHaveCarriedOutAnEarlierRequest) {
    Write({1, 2});
    slave.Next({SayBusy});
    // Refused at the first attempt, so the write surely wasn't carried out and SlaveBusy can be
    // reported.
    EXPECT_EQ(ResultOfWrite({1, 2}), kNotAnswered | SlaveBusy);
    slave.Next({Slave::Silence, SayBusy});
    // Here the first attempt got no answer and may have been carried out, so the later busy isn't
    // passed on.
    EXPECT_EQ(ResultOfWrite({1, 2}), kNotAnswered);
}

TEST_P(EitherMode, FindsTheAnswerAmongTheDriversBytes) {
    for (const bool echoes : {false, true}) {
        slave.echoes = echoes;
        // The echo setting has just changed, and finding that out may cost requests that mustn't
        // be counted.
        for (const WORD reg : {5, 6}) Read(reg);  // it finds out
        slave.Next({Slave::Between({0x00}, {}), Slave::Between({0xFF}, {0xFF}), Slave::Between({0xFF, 0x00}, {0x00}),
                    Slave::Between({0x7F}, {}), Slave::Between({0x7F, 0x01, 0x55, 0x3F}, {0x7F})});
        const std::size_t before = slave.Queries().size();
        for (WORD reg = 7; reg < 12; ++reg) EXPECT_EQ(Read(reg), reg) << echoes;
        // Five reads and five requests: no stray byte has cost a repetition. The six reads of bits
        // below bring it to 11.
        EXPECT_EQ(slave.Queries().size() - before, 5u);
        for (const auto table : {RegisterClass::Coil, RegisterClass::DiscreteInput})
            for (const WORD count : {1, 9, 17}) {
                slave.Next({Slave::Between({0x7F}, {})});
                // 1, 9 and 17 bits make answers of one, two and three data bytes.
                CBusgateRangeQuery query({false, table, 1, count});
                query.PackRead(1);
                EXPECT_EQ(Transact(query).GetResultCode(), kAnswered) << int(table) << ' ' << count;
            }
        EXPECT_EQ(slave.Queries().size() - before, 11u);
    }
}

TEST_P(EitherMode, ThePauseHoldsAlsoAfterADoubt) {
    SetMinimumRTUFrameTimeout(0.04f);
    ExchangeTimes times = kPatient;
    // Has to follow SetMinimumRTUFrameTimeout. At 38400 baud 3.5 characters take about 1 ms, so it
    // is the minimum that counts here.
    times.pause = ExchangeTimes::Of(38400, 0, 0).pause;
    // Good, damaged, cut and missing answers, because after each the next request goes out on a
    // different path.
    slave.Next({Slave::Answer, Slave::Changed(4), Slave::Answer, Slave::Cut, Slave::Silence});
    for (WORD reg = 7; reg < 12; ++reg) EXPECT_EQ(Read(reg, times), reg);
    SetMinimumRTUFrameTimeout(0);
    EXPECT_GE(slave.shortestPause, 39);
}

TEST_P(EitherMode, ASlaveThatIsDeafAfterEachAnswerIsLeftAloneForSoLong) {
    slave.deaf = 50;
    slave.delay = 30;  // what rests for that is heard, and tells nothing
    // A request sent within 50 ms after an answer is lost. These ten reads give it the chance to
    // find that out.
    for (WORD reg = 7; reg < 17; ++reg) EXPECT_EQ(Read(reg), reg);
    const std::size_t settled = slave.Queries().size();
    ExchangeTimes times = kPatient;
    // A repetition now means a lost request and not a late answer.
    times.attempt = 2000;  // a busy machine may take longer than usual
    for (WORD reg = 17; reg < 27; ++reg) EXPECT_EQ(Read(reg, times), reg);
    EXPECT_EQ(slave.Queries().size() - settled, 10u);
}

TEST_P(EitherMode, WhatAGatewayMissesIsNoRefusal) {
    for (const BYTE exception : {GatewayFindsNoPath, GatewayHearsNoAnswer}) {
        // 0x83 is function 3 with the exception bit: the gateway speaks for a slave that it
        // couldn't reach.
        const auto gateway = [=](Terminal& line, Bytes) {
            line.Send(EncodeFrame(Bytes{1, 0x83, exception}, GetParam()));
        };
        // First the exception alone, then the exception with the true answer behind it; both reads
        // must still bring their value.
        slave.Next({gateway, [=](Terminal& line, Bytes frame) {
                        gateway(line, {});
                        line.Send(frame);
                    }});
        EXPECT_EQ(Read(7), 7);
        EXPECT_EQ(Read(8), 8);
    }
    slave.Next(std::vector<Slave::Fault>(99, [](Terminal& line, Bytes) {
        // 0x90 is function 16 with the exception bit.
        line.Send(EncodeFrame(Bytes{1, 0x90, GatewayHearsNoAnswer}, GetParam()));
    }));
    CBusgateRangeQuery query({true, RegisterClass::HoldingRegister, 5, 2});
    query.PackWrite(1);
    query.PutRegisters(5, std::array<WORD, 2>{1, 2});
    CBusgateRangeResponse response(query, {});
    EXPECT_EQ(serial.Transact(query, kImpatient, response), S_FALSE) << "so the slave is soon left alone";
    EXPECT_EQ(response.GetResultCode(), kNotAnswered);
}

TEST_F(Exchange, ADriversByteIsNotWaitedFor) {
    constexpr std::chrono::milliseconds kSilence(20);  // after anything else that belongs to no request
    auto fastest = std::chrono::steady_clock::duration::max();
    slave.Next(std::vector<Slave::Fault>(50, Slave::Between({}, {0x00})));
    // A single fast read proves the point, so the loop ends with it; a busy machine gets up to 43
    // tries.
    for (WORD reg = 7; reg < 50 && fastest >= kSilence; ++reg) {
        const auto begun = std::chrono::steady_clock::now();
        EXPECT_EQ(Read(reg), reg);
        // The first read is left out, as it may include getting to know the line.
        if (reg > 7) fastest = std::min(fastest, std::chrono::steady_clock::now() - begun);
    }
    EXPECT_LT(fastest, kSilence);
}

TEST_F(Exchange, AWriteIsRepeatedUntilItIsConfirmed) {
    CBusgateRangeQuery query({true, RegisterClass::HoldingRegister, 5, 1});
    query.PackWrite(1);
    query.PutRegisters(5, std::array<WORD, 1>{77});
    Read(7);
    // The same damage that ends a Reset: writing 77 twice does no harm, so this one is sent again.
    slave.Next({Slave::Changed(5)});
    EXPECT_EQ(Transact(query).GetResultCode(), kAnswered);
    slave.Next({Slave::Answer, Slave::Silence, Slave::Silence});  // the first goes to the question whether all is over
    EXPECT_EQ(Transact(query).GetResultCode(), kAnswered);
    EXPECT_GE(slave.Queries().size(), 5u);
    slave.Next(std::vector<Slave::Fault>(99, Slave::Silence));
    EXPECT_EQ(Transact(query, kImpatient).GetResultCode(), kNotAnswered);
}

TEST_F(Exchange, ARequestIsNotRepeatedWhileItIsStillOnTheLine) {
    serial.BeginDCB();
    serial.SetBaudRate(1200);
    serial.EndDCB();
    // 209 bytes of 11 bits take 1.92 s at 1200 baud. An attempt lasts 100 ms, so counting from the
    // start of sending would repeat the request long before its end.
    CBusgateRangeQuery query({true, RegisterClass::HoldingRegister, 5, 100});  // nearly two seconds
    query.PackWrite(1);
    std::atomic<bool> repeated = false;
    slave.Next({[&](Terminal& line, Bytes frame) {
        repeated = line.WaitForMore(200);
        line.Send(frame);
    }});
    EXPECT_EQ(Transact(query).GetResultCode(), kAnswered);
    EXPECT_FALSE(repeated);
}

TEST_F(AsciiExchange, EndsWithItsLine) {
    EXPECT_EQ(Read(7), 7);
    slave.Next({[](Terminal& line, Bytes frame) {
        // What comes before the colon that opens an ASCII frame belongs to no frame.
        line.Send(Bytes(20, 'x'));  // dropped
        line.Send(frame);
    }});
    EXPECT_EQ(Read(8), 8);
    // Each colon may open a frame, but no line end follows, and there are more bytes than the
    // longest frame has.
    slave.Next({[](Terminal& line, Bytes) { line.Send(Bytes(2 * kLongestAsciiFrame, ':')); }});
    EXPECT_EQ(Read(9), 9) << "asked again";
    // Three false starts ahead of the true answer. The last is a whole line whose check is right,
    // 01 + FF being 0 in a byte, but it has no function.
    slave.Next({Slave::Between({':'}, {}), Slave::Between({':', '0', 0xFF}, {}),
                Slave::Between({':', '0', '1', 'F', 'F', '\r', '\n'}, {})});  // an address alone
    for (WORD reg = 10; reg < 13; ++reg) EXPECT_EQ(Read(reg), reg);
    slave.Next(std::vector<Slave::Fault>(99, Slave::Changed(9)));
    // Damage in each attempt ends as a bad answer, not as a failed line.
    EXPECT_EQ(Read(13), kBadAnswer);
}

TEST_F(Exchange, ALostLineFailsAtOnce) {
    serial.Close();
    // A closed port is reported as a communication failure, and the slave hears nothing.
    EXPECT_EQ(Read(7), kNoAnswer);
    EXPECT_TRUE(slave.Queries().empty());
}

TEST_F(Exchange, AScanSaysWhoAnswers) {
    EXPECT_EQ(serial.GetScanResult(), L"000:NODEVICE,00");
    EXPECT_EQ(serial.ScanSlave(3), S_OK);
    EXPECT_EQ(serial.GetScanResult(), L"003:        ,120");
    slave.Next(std::vector<Slave::Fault>(9, Slave::Silence));
    EXPECT_EQ(serial.ScanSlave(4), E_FAIL);
    EXPECT_EQ(serial.GetScanResult(), L"004:NODEVICE,00");
    // Modbus slaves have the addresses 1 to 247.
    EXPECT_EQ(serial.ScanSlave(248), E_FAIL);

    // Drops the silences that the scan of 4 may have left.
    slave.Next({});
    ASSERT_EQ(serial.SetSlaveAddress(3), S_OK);
    slave.delay = 450;
    const std::size_t before = slave.Queries().size();
    EXPECT_EQ(serial.ScanSlave(3), S_OK);
    EXPECT_EQ(slave.Queries().size(), before + 2) << "the chosen one may be late, and is asked once";
}

TEST_F(Exchange, AScanFindsWhoAnswersWithDamageAtFirst) {
    ASSERT_EQ(serial.SetSlaveAddress(3), S_OK);
    // Two damaged answers, a good one and two more damaged ones: the scan must neither give up at
    // the first nor be put off by those after the good one.
    slave.Next({Slave::Changed(4), Slave::Cut, Slave::Answer, Slave::Changed(4), Slave::Changed(2)});
    EXPECT_EQ(serial.ScanSlave(3), S_OK);
}
