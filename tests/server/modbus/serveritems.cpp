/*
 * Checks the items by which a client governs the server itself: those of the port, of the polling,
 * and of a single transaction with any register. Written settings take effect on the requests that
 * follow, so the tests look at the slave's queries as well as at the items. The last test goes
 * through the module and CBusgateServer instead, and changes the polled address from another
 * thread while a loan is being given back or checked.
 */
#include "tests/registry.h"
#include "tests/server/modbus/busgate.h"
#include <future>

TEST_F(BusgateTest, TheClientSetsUpTheLine) {
    Load({Setting(L"name", 0, 16, 256, 4),
          Setting(L"baud", 4, 8, 256),
          Setting(L"mode", 10, 7, 256),
          Setting(L"size", 8, 7, 256),
          Setting(L"address", 15, 7, 257),
          Setting(L"poll", 0, 16, 257, 15),
          {L"a", 4, 10, 7}});
    EXPECT_EQ(Items({L"Port.baud"})[0].tag->GetCache().quality, OPC_QUALITY_BAD) << "not read yet";
    EXPECT_EQ(Write({L"Port.name", L"Port.baud", L"Port.size", L"Port.mode"}, {L"COM41", 9600, 8, 1}), S_OK);
    // The item was loaded with a length of 4 and shows no more of the name, although the port in
    // use is COM41.
    EXPECT_EQ(ValueOf(L"Port.name"), VARIANT(L"COM4"));
    EXPECT_EQ(ValueOf(L"Port.baud"), VARIANT(9600.0));
    EXPECT_EQ(states[0].wQuality, 0xDB);
    // Each of these is refused with E_FAIL. 248 is one more than the highest address of a Modbus
    // slave.
    for (const auto& [item, value] : {std::pair{L"Port.baud", 57600}, {L"Port.mode", 2}, {L"Polling.address", 248}}) {
        EXPECT_EQ(Write({item}, {value}), S_FALSE) << ToUtf8(item);
        EXPECT_EQ(errors[0], E_FAIL) << ToUtf8(item);
    }
    EXPECT_EQ(Write({L"Polling.poll"}, {L"7"}), S_OK);
    EXPECT_EQ(ValueOf(L"Polling.poll"), VARIANT(L"007:        ,120"));
    EXPECT_EQ(Write({L"Polling.poll"}, {L"FT-101"}), S_FALSE) << "a tag is no address";

    EXPECT_EQ(Write({L"Polling.address"}, {7}), S_OK);
    EXPECT_EQ(ValueOf(L"Meter.a"), VARIANT(LONG(10)));
    EXPECT_EQ(slave.Queries().back()[0], 7) << "the device's own address was 1";

    EXPECT_EQ(Write({L"Port.name"}, {L""}), S_OK);
    // A second port object tries to open the same name, which shows whether the server has let go
    // of it.
    CSerialPort other;
    EXPECT_EQ(other.Open(L"COM41"), S_OK) << "the port is free";
}

TEST_F(BusgateTest, OneTransactionReachesAnyRegister) {
    Load({Setting(L"table", 1, 7, 258), Setting(L"type", 2, 7, 258), Setting(L"start", 3, 7, 258),
          Setting(L"length", 4, 7, 258), Setting(L"write", 5, 7, 258), Setting(L"go", 6, 7, 258),
          Setting(L"result", 7, 4, 258), Setting(L"value", 8, 16, 258, 40)});
    // Sets the parameters one by one and then starts the transaction with IO.go. That write is
    // S_OK even if the transaction fails; only IO.result tells, with 0 for success.
    const auto run = [&](int table, int type, int start, int write) {
        EXPECT_EQ(Write({L"IO.table"}, {table}), S_OK);
        EXPECT_EQ(Write({L"IO.type"}, {type}), S_OK);
        EXPECT_EQ(Write({L"IO.start"}, {start}), S_OK);
        EXPECT_EQ(Write({L"IO.write"}, {write}), S_OK);
        EXPECT_EQ(Write({L"IO.go"}, {1}), S_OK);
        return ValueOf(L"IO.result").lVal;
    };
    EXPECT_EQ(run(4, 7, 300, 0), 0);
    EXPECT_EQ(ValueOf(L"IO.value"), VARIANT(L"300"));
    EXPECT_EQ(run(0, 1, 1, 0), 0);
    EXPECT_EQ(ValueOf(L"IO.value"), VARIANT(L"1"));
    EXPECT_EQ(run(3, 8, 1, 0), 0);
    // Registers 1 and 2 hold 1 and 2, and 2 << 16 | 1 is 131073.
    EXPECT_EQ(ValueOf(L"IO.value"), VARIANT(L"131073")) << "low word first";

    EXPECT_EQ(run(4, 7, 9500, 0), 0x40048002);
    // A failed read empties the value, so that the 131073 from before can't be taken for the
    // content of register 9500.
    EXPECT_EQ(ValueOf(L"IO.value"), VARIANT(L"")) << "another register's value";

    Write({L"IO.value"}, {L"12x"});
    const std::size_t before = slave.Queries().size();
    // "12x" is no number. The transaction fails on it before anything is sent, as the count of
    // queries shows.
    EXPECT_NE(run(4, 7, 5, 1), 0);
    EXPECT_EQ(slave.Queries().size(), before);
    Write({L"IO.value"}, {L"258"});
    EXPECT_EQ(run(4, 7, 5, 1), 0);
    // 258 is 0x0102, sent high byte first to register 5.
    EXPECT_EQ(slave.Queries().back(), (Bytes{1, 6, 0, 4, 1, 2}));
    EXPECT_NE(run(3, 7, 5, 1), 0) << "input registers can't be written";

    // Each value lies outside what its item accepts. Registers count from 1, and IO.value was
    // loaded with a length of 40.
    for (const auto& [item, value] : {std::pair{L"IO.table", 2}, {L"IO.type", 5}, {L"IO.start", 0}, {L"IO.length", 41}})
        EXPECT_EQ(Write({item}, {value}), S_FALSE) << ToUtf8(item);
}

TEST_F(BusgateTest, WhatIsGivenBackGoesToTheTransmitterThatWasAsked) {
    Load({{L"serial", 4, 10, 7}, {L"output", 4, 20, 7}, Setting(L"address", 15, 7, 257)});
    TestRegistry registry;
    CRegKey(L"HKEY_LOCAL_MACHINE\\SOFTWARE\\QOR\\Modbus OPC-DA & OPC-AE Server\\Configuration")
        .Set({{L"FileName", FromUtf8(database.file.string())}});
    CBusgateModule module;
    std::shared_ptr<COPCComponent> component;
    ASSERT_EQ(module.Attach(OPCClient::DataAccess, component), S_OK);
    // Writes the address of the transmitter to be polled, through the module's own scanner.
    const auto turnTo = [&](int address) {
        std::vector<COPCItem> items(1);
        component->GetAddressSpace().GetTag(L"Line.Polling.address", items[0].tag);
        return WriteDevice(component->GetScanner(), items, std::vector{VARIANT(address)}, errors);
    };
    EXPECT_EQ(turnTo(1), S_OK);
    std::promise<std::future<HRESULT>> second, third;
    // Makes a fault that answers properly, but first has another thread turn to transmitter 2
    // while the exchange is still open.
    const auto turnsMeanwhile = [&](std::promise<std::future<HRESULT>>& turned) -> Slave::Fault {
        return [&](Terminal& line, Bytes frame) {
            auto turning = std::async(std::launch::async, turnTo, 2);
            // The wait is bounded because the turn may itself be waiting for this exchange, which
            // can't end before the answer below is sent.
            turning.wait_for(std::chrono::milliseconds(100));
            // The future is moved out, since one from std::async waits in its destructor. Here
            // that could hold up the answer on which the turn depends.
            turned.set_value(std::move(turning));
            line.Send(frame);
        };
    };
    // Three requests are answered plainly, and the turn falls into the fourth.
    slave.Next({Slave::Answer, Slave::Answer, Slave::Answer, turnsMeanwhile(second)});
    CBusgateServer keeper;
    ASSERT_EQ(keeper.FinalConstruct(), S_OK);
    const Loan loan{.owner = {{L"Line.Meter.serial", LONG(10)}},
                    .taken = {{L"Line.Meter.output", LONG(20)}},
                    .former = {{L"Line.Meter.output", LONG(7)}}};
    keeper.GiveBack(loan);
    // The first get() yields the inner future, the last one the result of the turn.
    EXPECT_EQ(second.get_future().get().get(), S_OK);
    const auto queries = Queries();
    // Function 6 is the write that gives the output back. It has to go to address 1, although
    // somebody has asked for 2 in the meantime.
    const auto written = std::ranges::find(queries, 6, [](auto& q) { return q[1]; });
    ASSERT_NE(written, queries.end());
    EXPECT_EQ((*written)[0], 1);

    EXPECT_EQ(turnTo(1), S_OK);
    // The same while IsTaken() only looks: its last query still has to go to 1.
    slave.Next({turnsMeanwhile(third)});
    EXPECT_EQ(keeper.IsTaken(loan), S_OK);
    EXPECT_EQ(Queries().back()[0], 1) << "another one's output";
    EXPECT_EQ(third.get_future().get().get(), S_OK);
}
