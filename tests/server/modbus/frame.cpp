/*
 * Checks how Modbus frames are built, cut out of a stream and read back, in RTU and ASCII mode.
 * Fixed bytes test EncodeFrame and DecodeFrame first. In the stream tests characters gather in a
 * buffer; TakeFrame removes one frame per call, or returns nothing while a frame may still grow,
 * and the result goes to DecodeFrame or, if the sender used the other mode, to DecodeForeignFrame.
 * At the end CheckReplyAgainstQuery gets decoded queries with replies that fit or don't.
 */
#include "server/modbus/frame.h"
#include <bit>
#include <gtest/gtest.h>
#include <string>

namespace {
Bytes Text(std::string_view t) { return Bytes(t.begin(), t.end()); }
const Bytes kQuery{0x11, 3, 0x00, 0x6B, 0x00, 0x03};  // the published standard's example of function 3
}  // namespace

TEST(Frame, MatchesTheStandardsExamples) {
    EXPECT_EQ(EncodeFrame(kQuery, ModbusMode::Rtu), (Bytes{0x11, 3, 0, 0x6B, 0, 3, 0x76, 0x87}));
    // The ASCII check sum is the two's complement of the byte sum: 0x11 + 3 + 0x6B + 3 = 0x82,
    // which gives 7E.
    EXPECT_EQ(EncodeFrame(kQuery, ModbusMode::Ascii), Text(":1103006B00037E\r\n"));
    EXPECT_EQ(EncodeFrame(Bytes{1, 3, 0, 0, 0, 2}, ModbusMode::Ascii), Text(":010300000002FA\r\n"));
}

TEST(Frame, DecodesOnlyWhatIsWhole) {
    const struct {
        const char* fault;
        ModbusMode mode;
        Bytes frame;
        // Rows that leave this out are frames that must be refused.
        bool isSound = false;
    } cases[] = {
        {"good", ModbusMode::Rtu, {0x11, 3, 0, 0x6B, 0, 3, 0x76, 0x87}, true},
        {"good", ModbusMode::Ascii, Text(":1103006B00037E\r\n"), true},
        {"nothing came", ModbusMode::Rtu, {}},
        {"nothing came", ModbusMode::Ascii, {}},
        {"one bit changed", ModbusMode::Rtu, {0x11, 3, 0, 0x6A, 0, 3, 0x76, 0x87}},
        {"one digit changed", ModbusMode::Ascii, Text(":1103006A00037E\r\n")},
        {"no colon", ModbusMode::Ascii, Text("11103006B00037E\r\n")},
        {"lower case", ModbusMode::Ascii, Text(":1103006b00037E\r\n")},
        {"cut", ModbusMode::Ascii, Text(":1103006B00")},
        {"no line end", ModbusMode::Ascii, Text(":1103006B00037E??")},
        {"a character too many", ModbusMode::Ascii, Text(":1103006B00037E\r\n ")},
    };
    for (const auto& c : cases) {
        Bytes pdu;
        EXPECT_EQ(DecodeFrame(c.frame, c.mode, pdu), c.isSound) << c.fault;
        if (c.isSound) {
            EXPECT_EQ(pdu, kQuery) << c.fault;
        }
    }
}

TEST(Frame, IsTakenWholeWhoeverSentIt) {
    const Bytes read{1, 3, 0, 0xF6, 0, 2}, write{1, 16, 0, 4, 0, 1, 2, 0, 7}, answer{1, 3, 4, 1, 2, 3, 4};
    for (const ModbusMode ours : {ModbusMode::Rtu, ModbusMode::Ascii}) {
        for (const ModbusMode theirs : {ModbusMode::Rtu, ModbusMode::Ascii}) {
            Bytes arrived;
            for (const Bytes& pdu : {read, write, answer})
                for (const BYTE b : EncodeFrame(pdu, theirs)) arrived.push_back(b);
            for (const Bytes& expected : {read, write, answer}) {
                // Nothing was sent, so the borders must be found from the bytes alone. One border
                // set wrongly would spoil the frames behind it too.
                const Bytes frame = TakeFrame(arrived, ours, {});
                Bytes pdu;
                EXPECT_EQ(DecodeFrame(frame, ours, pdu), ours == theirs);
                if (ours != theirs) pdu = DecodeForeignFrame(frame, ours);
                EXPECT_EQ(pdu, expected);
                // In the answer the third byte, 4, announces exactly the 4 bytes that follow; the
                // other two have the shape of requests.
                EXPECT_EQ(IsRequest(pdu), pdu != answer);
            }
        }
    }
}

TEST(Frame, AColonInNoiseBeginsNothingThatIsWaitedFor) {
    Bytes arrived = Text(":0u3");
    // No hexadecimal digit is "u", so the text can't go on and ":0" is given up at once. An empty
    // result would mean waiting for more.
    EXPECT_EQ(TakeFrame(arrived, ModbusMode::Ascii, {}), Text(":0"));
}

TEST(Frame, TextIsFoundBehindTheEndOfAnother) {
    const Bytes end = Text("F6000204\r\n"), text = Text(":010300F6000204\r\n");
    Bytes arrived = end;
    arrived.insert(arrived.end(), text.begin(), text.end());
    EXPECT_EQ(TakeFrame(arrived, ModbusMode::Rtu, {}), end);
    EXPECT_EQ(TakeFrame(arrived, ModbusMode::Rtu, {}), text);
}

TEST(Frame, SevenBitsArriveWithTheirParity) {
    const Bytes read{1, 3, 0, 0xF6, 0, 2};
    for (const bool odd : {false, true}) {
        Bytes arrived = EncodeFrame(read, ModbusMode::Ascii);
        // Bit 7 makes the number of ones even, or odd if asked for: "1" is 0x31 with three ones
        // and becomes 0xB1 for even parity, while it stays 0x31 for odd.
        for (BYTE& b : arrived) b |= (std::popcount(b) + odd) % 2 << 7;
        EXPECT_EQ(DecodeForeignFrame(TakeFrame(arrived, ModbusMode::Rtu, {}), ModbusMode::Rtu), read);
        EXPECT_EQ(arrived, Bytes());
    }
}

/// A PLC that leaves no pause, heard from any character on.
TEST(Frame, TextThatWasUnderWayAlreadyEndsWithItsLine) {
    const Bytes read{1, 3, 0, 0xF6, 0, 2}, frame = EncodeFrame(read, ModbusMode::Ascii);
    // Starts behind the colon and goes on until just the line feed is left of the first text.
    for (std::size_t missed = 1; missed < frame.size(); ++missed) {
        Bytes arrived(frame.begin() + std::ptrdiff_t(missed), frame.end());
        arrived.insert(arrived.end(), frame.begin(), frame.end());
        // Takes away the rest of the first text. Had it run on into the second one, the next call
        // couldn't return that whole.
        TakeFrame(arrived, ModbusMode::Rtu, {});
        EXPECT_EQ(DecodeForeignFrame(TakeFrame(arrived, ModbusMode::Rtu, {}), ModbusMode::Rtu), read) << missed;
    }
}

TEST(Frame, AnAnswerWhoseBeginningLooksWholeIsNoRequest) {
    // These 8 bytes are a complete read request with its check sum. Filled up to 39 they become an
    // answer's 3 leading bytes and 36 of data, which is 18 registers.
    Bytes longer = EncodeFrame(Bytes{1, 3, 36, 1, 2, 3}, ModbusMode::Rtu);
    longer.resize(39);
    // In the first two rows the first 8 bytes pass as a request too: a CRC over a frame and the
    // first byte of its check sum yields the second byte and then 00. So AA F9 ends the shorter
    // frame and F9 00 the whole one.
    const struct {
        const char* what;
        Bytes frame;
        BYTE count;  ///< of the registers that were asked for
    } cases[] = {
        {"its check sum ends in 00", {1, 3, 4, 0xEF, 0x28, 0x49, 0xAA, 0xF9, 0}, 2},
        {"so does another's", {1, 3, 4, 0xEF, 0x28, 0x49, 0xAA, 0xF9, 0}, 1},
        {"by chance", EncodeFrame(longer, ModbusMode::Rtu), 18},
    };
    for (const auto& c : cases) {
        const Bytes sent{1, 3, 0, 162, 0, c.count};
        Bytes arrived, taken;
        for (const BYTE b : c.frame) {
            // Looks at the result for the byte before, so a frame that is taken too early fails
            // here.
            EXPECT_EQ(taken, Bytes()) << c.what;
            arrived.push_back(b);
            taken = TakeFrame(arrived, ModbusMode::Rtu, sent);
        }
        EXPECT_EQ(taken, c.frame) << c.what;
    }
}

TEST(Frame, AnAnswerIsFoundBehindWhatADriverLeaves) {
    for (const Bytes& strays : {Bytes{0x7F}, Bytes{0x7F, 0x7F}, Bytes{0x7F, 0x01, 0x55, 0x3F}})
        for (BYTE slave = 1; slave <= 247; ++slave) {
            const Bytes sent{slave, 3, 0, 162, 0, 2};
            const Bytes answer = EncodeFrame(Bytes{slave, 3, 4, 1, 2, 3, 4}, ModbusMode::Rtu);
            Bytes line = strays, arrived, taken;
            line.insert(line.end(), answer.begin(), answer.end());
            for (const BYTE b : line) {
                arrived.push_back(b);
                // One byte may release several frames, first the strays and then the answer, so
                // frames are taken until the answer or nothing comes.
                while (taken != answer) {
                    const Bytes frame = TakeFrame(arrived, ModbusMode::Rtu, sent);
                    if (frame.empty()) break;
                    taken = frame;
                }
            }
            EXPECT_EQ(taken, answer) << "slave " << int(slave) << ", " << strays.size() << " characters";
        }
}

TEST(Reply, BelongsToItsQuery) {
    const Bytes write{0x11, 16, 0, 1, 0, 2, 4, 0, 10, 1, 2};
    // Length means that a reply is shorter than its own form demands, Content that it is whole but
    // doesn't fit the query. In the last row 130 registers need 260 bytes, which is 4 in a single
    // byte, so a comparison of the low byte alone would accept the reply.
    const struct {
        const char* fault;
        Bytes query, reply;
        Mismatch mismatch;
    } cases[] = {
        {"good read", kQuery, {0x11, 3, 6, 1, 2, 3, 4, 5, 6}, Mismatch::None},
        {"good write", write, {0x11, 16, 0, 1, 0, 2}, Mismatch::None},
        {"exception", kQuery, {0x11, 0x83, 2}, Mismatch::None},
        {"cut exception", kQuery, {0x11, 0x83}, Mismatch::Length},
        {"another slave", kQuery, {0x12, 3, 6, 1, 2, 3, 4, 5, 6}, Mismatch::Content},
        {"another function", kQuery, {0x11, 4, 6, 1, 2, 3, 4, 5, 6}, Mismatch::Content},
        {"fewer registers than asked for", kQuery, {0x11, 3, 4, 1, 2, 3, 4}, Mismatch::Content},
        {"fewer bytes than announced", kQuery, {0x11, 3, 6, 1, 2, 3, 4}, Mismatch::Length},
        {"wrote elsewhere", write, {0x11, 16, 0, 2, 0, 2}, Mismatch::Content},
        {"130 registers wrap to 4 bytes", {1, 3, 0, 0, 0, 130}, {1, 3, 4, 0, 0, 0, 0}, Mismatch::Content},
    };
    for (const auto& c : cases) EXPECT_EQ(CheckReplyAgainstQuery(c.query, c.reply), c.mismatch) << c.fault;
}
