#include "platform/com/opc_types.h"
#include "server/modbus/serialio.h"
#include "tests/server/modbus/slave.h"
#include <gtest/gtest.h>

namespace {
using State = CBusgateRangeResponse::State;
constexpr ExchangeTimes kQuick{.read = 250, .write = 100, .attempt = 100, .pause = 0};
/// What a single register reads as, or why there is no value.
constexpr int kNoAnswer = -1, kBadAnswer = -2;

class Exchange : public testing::Test {
protected:
    explicit Exchange(ModbusMode mode = ModbusMode::Rtu) : slave(L"COM41", mode) {
        EXPECT_EQ(serial.Open(L"COM41"), S_OK);
        EXPECT_EQ(serial.SetProtocolMode(DWORD(mode)), S_OK);
        serial.BeginDCB();
        serial.SetBaudRate(38400);
        serial.EndDCB();
    }
    CBusgateRangeResponse Transact(CBusgateRangeQuery& query) {
        query.EncodeQuery(serial.GetProtocolMode());
        CBusgateRangeResponse response(query, {});
        serial.Transact(query, kQuick, response);
        return response;
    }
    int Read(WORD reg) {
        CBusgateRangeQuery query({false, RegisterClass::HoldingRegister, reg, 1});
        query.PackRead(1);
        const CBusgateRangeResponse response = Transact(query);
        if (response.GetQuality() == OPC_QUALITY_COMM_FAILURE) return kNoAnswer;
        WORD value = 0;
        EXPECT_EQ(response.GetRegisters(reg, {&value, 1}, false), S_OK);
        return response.GetQuality() == OPC_QUALITY_GOOD ? value : kBadAnswer;
    }
    Slave slave;
    CBusgateSerialIO serial;
};
struct AsciiExchange : Exchange {
    AsciiExchange() : Exchange(ModbusMode::Ascii) {}
};
}  // namespace

TEST_F(Exchange, AFaultSpoilsItsOwnAnswerOnly) {
    const struct {
        const char* name;
        Slave::Fault fault;
        int value;
    } cases[] = {
        {"none", Slave::Answer, 7},
        {"a silence", Slave::Silence, 7},  // the request is repeated
        {"a changed value", Slave::Changed(4), kBadAnswer},
        {"a changed byte count", Slave::Changed(2), kBadAnswer},
        {"another slave's answer", Slave::Changed(0), kBadAnswer},
        {"a cut answer", Slave::Cut, 7},
        {"noise before the answer", Slave::Noise, kBadAnswer},
    };
    for (const auto& c : cases) {
        slave.Next({c.fault});
        EXPECT_EQ(Read(7), c.value) << c.name;
        EXPECT_EQ(Read(8), 8) << "after " << c.name;
        EXPECT_EQ(Read(9), 9) << "after " << c.name;
    }
}

TEST_F(Exchange, ALateAnswerIsNobodyElses) {
    slave.Next({Slave::Later(130)});  // later than the first attempt: the slave gets the request twice
    EXPECT_EQ(Read(7), 7);
    EXPECT_EQ(Read(8), 8) << "the second answer to the request before";
    slave.Next({Slave::Later(900)});  // later than anybody waits, and then all at once
    EXPECT_EQ(Read(9), kBadAnswer);
    for (WORD reg = 10; reg < 20; ++reg) EXPECT_EQ(Read(reg), reg);
}

TEST_F(Exchange, AWriteIsRepeatedUntilItIsConfirmed) {
    CBusgateRangeQuery query({true, RegisterClass::HoldingRegister, 5, 1});
    query.PackWrite(1);
    query.PutRegisters(5, std::array<WORD, 1>{77});
    slave.Next({Slave::Silence, Slave::Silence});
    EXPECT_EQ(Transact(query).GetResultCode(), kAnswered);
    EXPECT_EQ(slave.Queries().size(), 3u);

    slave.Next(std::vector<Slave::Fault>(5, Slave::Silence));
    EXPECT_EQ(Transact(query).GetResultCode(), kNotAnswered);
    EXPECT_EQ(slave.Queries().size(), 8u);
    slave.Next({Slave::Answer, Slave::Changed(5)});  // the first goes to the question whether all is over
    EXPECT_EQ(Transact(query).GetResultCode(), kNotAnswered) << "confirmed another value";
}

TEST_F(AsciiExchange, EndsWithItsLine) {
    EXPECT_EQ(Read(7), 7);
    slave.Next({[](Terminal& line, Bytes frame) {
        line.Send(Bytes(20, 'x'));  // dropped
        line.Send(frame);
    }});
    EXPECT_EQ(Read(8), 8);
    slave.Next({[](Terminal& line, Bytes) { line.Send(Bytes(3000, ':')); }});
    EXPECT_EQ(Read(9), kBadAnswer);
    EXPECT_EQ(Read(10), 10);
    slave.Next({Slave::Changed(9)});
    EXPECT_EQ(Read(11), kBadAnswer);
}

TEST_F(Exchange, ALostLineFailsAtOnce) {
    serial.Close();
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
    EXPECT_EQ(serial.ScanSlave(248), E_FAIL);
}
