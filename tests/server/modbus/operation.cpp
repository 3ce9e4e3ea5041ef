/*
 * Runs reads and writes of OPC items against a test slave and checks both ends: the quality, value
 * and result code of the items, and the requests that went over the line. Load() declares the
 * items, slave.Next() queues what becomes of the coming requests, and states, errors and Queries()
 * show the outcome. Queries() keeps growing during a test, so later checks compare with a count
 * taken before. Requests carry the register number less one, so register 10 travels as 0, 9. A
 * register that nobody wrote answers with its own number, which is why an item at 10 reads as 10.
 */
#include "platform/base/time.h"
#include "tests/server/modbus/busgate.h"
#include <latch>

TEST_F(BusgateTest, NeighboursTravelInOneRequest) {
    Load({{L"a", 4, 10, 7},
          {L"b", 4, 11, 3},
          {L"c", 4, 13, 7},
          {L"bit", 0, 3, 1},
          {L"far", 4, 50, 7},
          {L"none", 4, 15, 5}});
    // The items are asked for out of order, yet the requests go by register class and then by
    // number. Registers 10 to 13 become one request of four, and 12, which belongs to no item, is
    // read along. The item none fails alone, which makes the whole read S_FALSE.
    EXPECT_EQ(Read({L"Meter.far", L"Meter.c", L"Meter.bit", L"Meter.b", L"Meter.a", L"Meter.none"}), S_FALSE);
    EXPECT_EQ(Queries(), (std::vector<Bytes>{{1, 1, 0, 2, 0, 1}, {1, 3, 0, 9, 0, 4}, {1, 3, 0, 49, 0, 1}}));
    EXPECT_EQ(states[0].vDataValue, VARIANT(LONG(50)));
    EXPECT_EQ(states[1].vDataValue, VARIANT(LONG(13)));
    EXPECT_EQ(states[2].vDataValue, VARIANT(true));
    EXPECT_EQ(states[3].vDataValue, VARIANT(std::int16_t(11)));
    EXPECT_EQ(states[0].wQuality, OPC_QUALITY_GOOD);
    EXPECT_EQ(states[5].wQuality, OPC_QUALITY_BAD) << "a type that no register has";
    EXPECT_EQ(errors, (std::vector<HRESULT>{0x00048000, 0x00048000, 0x00048000, 0x00048000, 0x00048000, E_FAIL}));
}

TEST_F(BusgateTest, AValueMayComeInTwoAnswers) {
    Load({{L"first", 4, 10, 7},
          {.name = L"array", .registerClass = 4, .number = 10, .dataType = 8, .elements = 3, .lowerBound = 1}});
    const std::initializer_list<const wchar_t*> items{L"Meter.first", L"Meter.array"};
    EXPECT_EQ(Read(items), S_OK);  // four registers fit into an answer
    // Three elements of two registers each lie in 10 to 15. They come as 10 to 13 and 14 to 15,
    // and the first of these answers serves the item first as well.
    EXPECT_EQ(Queries(), (std::vector<Bytes>{{1, 3, 0, 9, 0, 4}, {1, 3, 0, 13, 0, 2}}));
    // The lower register is the high word: 10 and 11 make 10 << 16 | 11.
    VARIANT array = VARIANT::Array(VT_UI4, {10 << 16 | 11u, 12 << 16 | 13u, 14 << 16 | 15u});
    array.lowerBound = 1;
    EXPECT_EQ(states[1].vDataValue, array);

    // There are enough faults for the repetitions too; with a single one, a repeated second
    // request would succeed.
    std::vector<Slave::Fault> faults(99, Slave::Changed(4));
    faults[0] = Slave::Answer;
    slave.Next(faults);  // the second is spoilt, however often it comes
    Read(items);
    EXPECT_EQ(states[0].vDataValue, VARIANT(LONG(10)));
    EXPECT_EQ(states[1].vDataValue, VARIANT());
    EXPECT_EQ(states[1].wQuality, OPC_QUALITY_BAD);
    EXPECT_EQ(errors[1], 0x00048000) << "the answer to its first register was good";
}

TEST_F(BusgateTest, ARefusalReachesTheItems) {
    Load({{L"missing", 4, 9500, 7}});
    // A refusal is an answer, so Read() stays S_OK. Exception 2 shows in the last digit of the
    // item's code and in its quality.
    EXPECT_EQ(Read({L"Meter.missing"}), S_OK);
    EXPECT_EQ(errors[0], 0x40048002);
    EXPECT_EQ(states[0].wQuality, OPC_QUALITY_BAD);
}

TEST_F(BusgateTest, AMissingRegisterCostsItsOwnValueOnly) {
    Load({{L"a", 0, 10, 1},
          {L"b", 0, 11, 1},
          {L"c", 0, 12, 1},
          {L"d", 0, 13, 1},
          {L"e", 0, 17, 1},
          Setting(L"name", 0, 16, 256, 4)});
    // Returns the letters of the items that came out good, and how many requests with function 1
    // the read took.
    const auto read = [&] {
        const auto coilReads = [&] {
            return std::size_t(std::ranges::count(Queries(), 1, [](auto& q) { return q[1]; }));
        };
        const std::size_t before = coilReads();
        Read({L"Meter.a", L"Meter.b", L"Meter.c", L"Meter.d", L"Meter.e"});
        std::string good;
        for (std::size_t i = 0; i < 5; ++i)
            if (states[i].wQuality == OPC_QUALITY_GOOD && errors[i] == 0x00048000) good += char('a' + i);
        return std::pair(good, coilReads() - before);
    };
    EXPECT_EQ(read(), std::pair(std::string("abcde"), std::size_t(1)));
    slave.Lacks({12});
    // This read has to find the missing coil, and the number of requests that takes isn't checked.
    // The next one shows what was remembered: 10 to 11, 12 alone, and 13 to 17.
    EXPECT_EQ(read().first, "abde");
    EXPECT_EQ(errors[2], 0x40048002);
    EXPECT_EQ(read(), std::pair(std::string("abde"), std::size_t(3))) << "before, the one, and behind";

    Write({L"Port.name"}, {L"COM41"});  // perhaps another transmitter
    // Replaces the earlier list, so coil 12 exists again and c has to come out good. What was
    // learnt under the old port name would have kept it apart.
    slave.Lacks({15});
    EXPECT_EQ(read(), std::pair(std::string("abcde"), std::size_t(5))) << "it lies in the gap";
    // Coil 15 belongs to no item. Once it is known to be refused, the read goes round it with 10
    // to 13 and 17.
    EXPECT_EQ(read(), std::pair(std::string("abcde"), std::size_t(2)));
}

TEST_F(BusgateTest, WhoRefusedOneGapIsAskedForNoOther) {
    Load({{L"a", 0, 10, 1},
          {L"b", 0, 12, 1},
          {L"c", 0, 110, 1},
          {L"d", 0, 111, 1},
          {L"e", 0, 112, 1},
          {L"f", 0, 114, 1}});
    slave.Lacks({11, 113});
    // Coil 11 between the two is refused, and this is how the server learns that the slave objects
    // to gaps.
    Read({L"Meter.a", L"Meter.b"});
    const std::size_t before = Queries().size();
    EXPECT_EQ(Read({L"Meter.c", L"Meter.e", L"Meter.f"}), S_OK);
    std::vector<Bytes> asked = Queries();
    asked.erase(asked.begin(), asked.begin() + std::ptrdiff_t(before));
    std::erase_if(asked, [](const Bytes& query) { return query[1] != 1; });  // probes
    // Coil 111 isn't asked for, but item d lies there, so it is no gap and 110 to 112 travel
    // together. Coil 113 belongs to no item, so f at 114 gets a request of its own and 113 isn't
    // tried.
    EXPECT_EQ(asked, (std::vector<Bytes>{{1, 1, 0, 109, 0, 3}, {1, 1, 0, 113, 0, 1}}));
}

TEST_F(BusgateTest, AWriteIsSentWholeOrNotAtAll) {
    Load({{L"a", 4, 10, 7}, {L"b", 4, 11, 7}, {L"lone", 4, 20, 7}, {L"on", 0, 1, 1}, {L"measured", 3, 1, 7}});
    const auto operation = scanner.CreateWriteOperation();
    operation->SetUp(Items({L"Meter.a", L"Meter.b", L"Meter.lone", L"Meter.on"}));
    EXPECT_EQ(operation->Write(std::vector<VARIANT>{1, 2, 3, true}, errors), S_OK);
    EXPECT_EQ(errors, std::vector<HRESULT>(4, 0x00048000));
    // The coil goes out by function 5, the neighbours 10 and 11 together by 16, and the single
    // register 20 by 6.
    EXPECT_EQ(Queries(),
              (std::vector<Bytes>{{1, 5, 0, 0, 0xFF, 0}, {1, 16, 0, 9, 0, 2, 4, 0, 1, 0, 2}, {1, 6, 0, 19, 0, 3}}));

    // 70000 doesn't fit into 16 bits. Item b shares the request with a, so it isn't sent either
    // and gets 0x40048000. The other two go out, which makes five requests after the three before.
    EXPECT_EQ(operation->Write(std::vector<VARIANT>{70000, 5, 6, false}, errors), S_FALSE);
    EXPECT_EQ(errors, (std::vector<HRESULT>{DISP_E_OVERFLOW, 0x40048000, 0x00048000, 0x00048000}));
    EXPECT_EQ(Queries().size(), 5u) << "the request with the impossible value was sent, or an old one in its place";

    // Class 3 can only be read; the write fails before anything reaches the line.
    EXPECT_EQ(Write({L"Meter.measured"}, {1}), S_FALSE);
    EXPECT_EQ(Queries().size(), 5u);
}

TEST_F(BusgateTest, AWriteInTwoRequestsCountsWhenBothAreConfirmed) {
    Load({{L"text", 4, 10, 16, 10}, {L"other", 4, 20, 16, 10}});  // four registers fit into a request
    EXPECT_EQ(Write({L"Meter.text"}, {L"FT-1234567"}), S_OK);
    EXPECT_EQ(errors[0], 0x00048000);
    // Ten characters at two to a register take five registers, one more than a request holds.
    EXPECT_EQ(Queries().size(), 2u);
    std::vector<Slave::Fault> faults(99, Slave::Changed(5));
    // The first request is confirmed and the second is not, however often it is repeated. Half a
    // text doesn't count as written.
    faults[0] = Slave::Answer;
    slave.Next(faults);
    Write({L"Meter.other"}, {L"FT-1234567"});
    EXPECT_EQ(errors[0], 0x40048000);
}

TEST_F(BusgateTest, AWriteThatWaitedBehindASilenceGoesToNobody) {
    Load({{L"a", 4, 10, 7},
          {L"b", 4, 20, 7},
          Setting(L"baud", 4, 8, 256),
          Setting(L"write", 5, 7, 258),
          Setting(L"go", 6, 7, 258),
          Setting(L"value", 8, 16, 258, 40)});
    Write({L"Port.baud", L"IO.write", L"IO.value"}, {LONG(1200), 0, L"5"});  // a request is repeated after 1.6 s
    ValueOf(L"Meter.a");
    // Lets another thread run into a silence and writes the item meanwhile. The write has to wait
    // for the line and then has to be given up unsent.
    const auto writeDuring = [&](auto ask, const wchar_t* item) {
        std::latch silent(1);
        // The first fault sends nothing and only reports that the request has arrived, so the
        // write below surely comes second. The next fault loses the repetition as well.
        slave.Next({[&](Terminal&, Bytes) { silent.count_down(); }, Slave::Silence});
        // Joins at the end of the lambda, before the latch goes, so ask is finished when
        // writeDuring() returns.
        std::jthread other(ask);
        silent.wait();
        const auto write = scanner.CreateWriteOperation();
        write->SetUp(Items({item}));
        // Has its own results, because the other thread may be filling errors and states at the
        // same time.
        std::vector<HRESULT> results;
        write->Write(std::vector{VARIANT(1)}, results);
        EXPECT_EQ(results, std::vector<HRESULT>{kNotAnswered});
    };
    // Function 6 writes a single register, so this counts the writes that have reached the slave.
    const auto count = [&] { return std::ranges::count(Queries(), 6, [](auto& q) { return q[1]; }); };
    // IO.write is still 0, so this transaction is a read and adds nothing to the count.
    writeDuring([&] { EXPECT_EQ(Write({L"IO.go"}, {1}), S_OK); }, L"Meter.b");
    Write({L"IO.write"}, {1});
    const auto readBoth = [&] {
        Read({L"Meter.a", L"Meter.b"});
        EXPECT_EQ(states[0].vDataValue, VARIANT(LONG(10))) << "another one may say that";
        EXPECT_EQ(states[1].vDataValue, VARIANT(LONG(20))) << "two answers were lost, and then there was one";
    };
    // Now IO.go would write, and it is the one that waits behind a silent read.
    writeDuring(readBoth, L"IO.go");
    EXPECT_EQ(count(), 0);
    EXPECT_EQ(Write({L"Meter.b"}, {LONG(5)}), S_OK) << "asked for after the silence";
    EXPECT_EQ(Write({L"IO.go"}, {1}), S_OK);
    EXPECT_EQ(count(), 2);
}

/// Each register would wait as long again, and a write may meet another transmitter.
TEST_F(BusgateTest, BehindASilenceTheRestOfAnOperationIsNotSent) {
    constexpr int kPatient = 5;  // is suspended after three failures
    database.Add(L"Devices", Format(L"%d,1,'Patient',0,0,1,0,1,100,100,3,60000,8,2", kPatient));
    Load({{.name = L"a", .registerClass = 4, .number = 10, .dataType = 7, .device = kPatient},
          {.name = L"b", .registerClass = 4, .number = 20, .dataType = 7, .device = kPatient}});
    ValueOf(L"Patient.a");
    const std::vector<Slave::Fault> silence(5, Slave::Silence);
    slave.Next(silence);
    Write({L"Patient.a", L"Patient.b"}, {LONG(1), LONG(2)});
    EXPECT_EQ(errors, std::vector<HRESULT>(2, kNotAnswered));
    slave.Next(silence);
    Read({L"Patient.a", L"Patient.b"});
    EXPECT_EQ(errors, std::vector<HRESULT>(2, kNotAnswered));
    // Register 20 travels as 19 in the low byte of the address. Neither the write nor the read of
    // b was sent once a had gone unanswered.
    EXPECT_EQ(std::ranges::count(Queries(), 19, [](auto& q) { return q[3]; }), 0);
}

TEST_F(BusgateTest, AReadThatWaitedForTheLostAnswerToAStartIsSent) {
    constexpr int kPatient = 5;
    database.Add(L"Devices", Format(L"%d,1,'Patient',0,0,1,0,1,1000,1000,3,60000,8,2", kPatient));
    Load({{.name = L"b00100", .registerClass = 0, .number = 5, .dataType = 1, .device = kPatient},
          {.name = L"a", .registerClass = 4, .number = 10, .dataType = 7, .device = kPatient}});
    ValueOf(L"Patient.a");
    std::latch started(1);
    // Only one answer is lost, so a repeated request would have been answered. The kNotAnswered
    // below therefore shows that this coil isn't written a second time.
    slave.Next({[&](Terminal&, Bytes) { started.count_down(); }});
    std::jthread start([&] {
        const auto write = scanner.CreateWriteOperation();
        write->SetUp(Items({L"Patient.b00100"}));
        std::vector<HRESULT> results;
        write->Write(std::vector{VARIANT(1)}, results);
        EXPECT_EQ(results, std::vector<HRESULT>{kNotAnswered});
    });
    started.wait();
    // Unlike a write, a read that had to wait behind the silence is still wanted, and it gets its
    // value.
    EXPECT_EQ(ValueOf(L"Patient.a"), VARIANT(LONG(10)));
}

TEST_F(BusgateTest, NothingIsAskedOnALineThatTheSlaveHasLeft) {
    Load({{L"wnc41133_RS485BaudRateSetting", 4, 1133, 7},
          {L"wnc41134_RS485ParitySetting", 4, 1134, 7},
          {L"a", 4, 10, 7}});
    const auto change = [&](int rate) {
        // The two settings are neighbours and travel in one request.
        return Write({L"Meter.wnc41133_RS485BaudRateSetting", L"Meter.wnc41134_RS485ParitySetting"}, {rate, 1});
    };
    slave.delay = 50;
    EXPECT_EQ(change(4), S_OK);
    Read({L"Meter.a"});
    const std::size_t before = Queries().size();
    slave.delay = 0;  // the confirmation comes so soon that it could be the first one again
    // The confirmation is the last thing to be heard. Any request after it would meet a silence,
    // so the write has to succeed on the confirmation alone, with one request more than before.
    slave.Next({Slave::Answer, Slave::Silence, Slave::Silence, Slave::Silence});
    EXPECT_EQ(change(5), S_OK);
    EXPECT_EQ(Queries().size(), before + 1);
}

TEST_F(BusgateTest, ALocalItemOfASlaveIsHeldButWritten) {
    Load({{L"held", 4, 10, 7, 0, 0, 0, 0, 0, 1}});
    // The slave would have answered 10; the 0 is the server's own value. The write below goes to
    // register 10 nevertheless.
    EXPECT_EQ(ValueOf(L"Meter.held"), VARIANT(LONG(0)));
    EXPECT_EQ(Write({L"Meter.held"}, {5}), S_OK);
    EXPECT_EQ(Queries().back(), (Bytes{1, 6, 0, 9, 0, 5}));
}

TEST_F(BusgateTest, ALaterValueIsYoungerWhateverBecomesOfTheClock) {
    Load({{L"a", 4, 10, 7}});
    std::uint64_t last = 0;
    // The clock falls back by half an hour, leaps ahead by an hour and falls back again. The time
    // stamp has to grow at each step, even where the clock shows less than the last one.
    for (const int secondsAhead : {0, -1800, 1800, 0}) {
        SetComputerClock(secondsAhead);
        Read({L"Meter.a"});
        EXPECT_GT(states[0].ftTimeStamp.Value(), last) << secondsAhead;
        last = states[0].ftTimeStamp.Value();
    }
}

TEST_F(BusgateTest, ASilentSlaveIsLeftAlone) {
    Load({{L"a", 4, 10, 7}, Setting(L"name", 0, 16, 256, 4)});
    slave.Next(std::vector<Slave::Fault>(99, Slave::Silence));
    Read({L"Meter.a"});
    EXPECT_EQ(states[0].wQuality, OPC_QUALITY_BAD);
    EXPECT_EQ(errors[0], 0x40048000);
    const std::size_t asked = slave.Queries().size();
    // The slave is suspended by now: the quality changes from bad to a communication failure, and
    // no further request is sent.
    Read({L"Meter.a"});
    EXPECT_EQ(states[0].wQuality, OPC_QUALITY_COMM_FAILURE);
    EXPECT_EQ(slave.Queries().size(), asked);

    // Takes back the remaining silences. Naming the port then ends the suspension, and the next
    // read asks at once.
    slave.Next({});
    Write({L"Port.name"}, {L"COM41"});
    EXPECT_EQ(ValueOf(L"Meter.a"), VARIANT(LONG(10))) << "connected anew";
}

TEST_F(BusgateTest, AnotherSlavesAnswersAreASilenceOfThisOne) {
    Load({{L"a", 4, 10, 7}});
    EXPECT_EQ(ValueOf(L"Meter.a"), VARIANT(LONG(10)));
    slave.Next(std::vector<Slave::Fault>(99, Slave::Changed(4)));
    // Two reads, because a suspension would only show in the second one.
    for (int i = 0; i < 2; ++i) Read({L"Meter.a"});
    EXPECT_EQ(states[0].wQuality, OPC_QUALITY_BAD) << "damaged, but its own";
    slave.Next(std::vector<Slave::Fault>(99, [](Terminal& line, Bytes frame) {
        // Cuts off the two bytes of the checksum, and EncodeFrame() adds one that fits the new
        // address. The frame is thus intact but comes from slave 9, which counts as a silence and
        // leads to the suspension.
        frame.resize(frame.size() - 2);
        frame[0] = 9;
        line.Send(EncodeFrame(frame, ModbusMode::Rtu));
    }));
    for (int i = 0; i < 2; ++i) Read({L"Meter.a"});
    EXPECT_EQ(states[0].wQuality, OPC_QUALITY_COMM_FAILURE) << "it is left alone";
}

TEST_F(BusgateTest, ALostAdapterDoesNotSuspendTheSlave) {
    Load({{L"a", 4, 10, 7}, Setting(L"name", 0, 16, 256, 4)});
    EXPECT_EQ(Write({L"Port.name"}, {L"COM42"}), S_FALSE);  // not there yet
    for (int round = 0; round < 2; ++round) {
        Read({L"Meter.a"});
        EXPECT_EQ(states[0].wQuality, OPC_QUALITY_COMM_FAILURE);
        // The port exists only until the end of the round, so the second round finds it lost again
        // after a good read. The value comes at once in both, which a suspended slave wouldn't
        // give.
        const Slave plugged(L"COM42");
        EXPECT_EQ(ValueOf(L"Meter.a"), VARIANT(LONG(10)));
    }
}
