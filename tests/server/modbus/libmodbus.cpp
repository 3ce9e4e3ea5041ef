/*
 * Sends the requests of CBusgateSerialIO to a slave run by libmodbus, so that an independent
 * implementation judges them. Each round fills the slave's input tables directly, writes the other
 * two over the line and reads all four back. Where the library's header is missing, a test of the
 * same name reports itself as skipped.
 */
#include "server/modbus/serialio.h"
#include <gtest/gtest.h>
#if __has_include(<modbus/modbus.h>)
#include "tests/server/modbus/libmodbus.h"

TEST(Libmodbus, UnderstandsEveryRequest) {
    LibmodbusSlave slave(L"COM42");
    CBusgateSerialIO serial;
    ASSERT_EQ(serial.Open(L"COM42"), S_OK);
    const auto transact = [&](CBusgateRangeQuery& query) {
        CBusgateRangeResponse response(query, {});
        serial.Transact(query, ExchangeTimes::Of(38400, 1000, 1000), response);
        return response;
    };
    using enum RegisterClass;
    // 9 bits need a second byte, and 123 registers are the most that one Modbus write can carry.
    for (const WORD count : {1, 9, 123}) {
        std::vector<WORD> words(count), bits(count), back(count);
        for (WORD i = 0; i < count; ++i) {
            words[i] = WORD(1000 + 7 * i);
            bits[i] = i % 3 == 0;
            // Register numbers count from 1 and the tables from 0, so 41 is at index 40. Masters
            // can't write input tables, hence the direct access.
            slave.registers->tab_input_registers[40 + i] = words[i];
            slave.registers->tab_input_bits[40 + i] = std::uint8_t(bits[i]);
        }
        CBusgateRangeQuery writeWords({true, HoldingRegister, 41, count}), writeCoils({true, Coil, 41, count});
        writeWords.PackWrite(1);
        writeWords.PutRegisters(41, words);
        writeCoils.PackWrite(1);
        writeCoils.PutCoils(41, bits);
        EXPECT_EQ(transact(writeWords).GetResultCode(), kAnswered);
        EXPECT_EQ(transact(writeCoils).GetResultCode(), kAnswered);
        for (const RegisterClass c : {Coil, DiscreteInput, InputRegister, HoldingRegister}) {
            CBusgateRangeQuery read({false, c, 41, count});
            read.PackRead(1);
            const CBusgateRangeResponse response = transact(read);
            EXPECT_EQ(HoldsBits(c) ? response.GetBits(41, back) : response.GetRegisters(41, back, false), S_OK);
            EXPECT_EQ(back, HoldsBits(c) ? bits : words) << "table " << int(c) << ", " << count << " registers";
        }
    }
    // Begins at the last register, so only the second one lies beyond the table.
    CBusgateRangeQuery beyond({false, HoldingRegister, LibmodbusSlave::kRegisters, 2});
    beyond.PackRead(1);
    EXPECT_EQ(transact(beyond).GetResultCode(), kNoSuchRegister);
}
#else
TEST(Libmodbus, UnderstandsEveryRequest) { GTEST_SKIP() << "libmodbus-dev isn't installed"; }
#endif
