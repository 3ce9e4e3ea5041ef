/*
 * Talks to the simulated transmitter through a serial port, as a master would, and checks the
 * frames byte by byte. Master writes a request and reads until IsWhole finds a complete frame or
 * the line falls silent. Hart and Long build requests, and Content takes the payload out of a long
 * answer. Simulated gives a test a device that does not move; the other tests start theirs with
 * settings of their own.
 */
#include "tools/transmitter/transmitter.h"
#include <algorithm>
#include <chrono>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <numeric>
#include <poll.h>
#include <termios.h>
#include <unistd.h>

namespace {
using namespace std::chrono_literals;
using Bytes = std::vector<std::uint8_t>;

/// By the answer's own byte count.
bool IsWhole(const Bytes& answer) {
    if (answer.size() < 5) return false;
    if (answer[0] == ':') return answer.back() == '\n';
    // Functions up to 4 state their byte count in the third byte, with 5 more around the data, so
    // six data bytes make 11. Others are taken to be an echo of 8 bytes.
    if (answer[0] != 0xFF) return answer.size() >= (answer[1] > 4 ? 8u : 5u + answer[2]);
    const auto start = std::find_if(answer.begin(), answer.end(), [](std::uint8_t b) { return b != 0xFF; });
    // Index of the byte count: a long frame has a delimiter, five address bytes and a command
    // before it, a short one only three bytes. left is tested first so that nothing is read past
    // the end when only preambles have come. The identity answer has its count at 3 and 14 bytes
    // to follow, so 3 + 2 + 14 = 19 complete it.
    const std::size_t left = std::size_t(answer.end() - start), count = left && *start & 0x80 ? 7 : 3;
    return left > count && left >= count + 2 + start[std::ptrdiff_t(count)];
}
/// The master's end, as dumb as can be.
class Master {
public:
    explicit Master(const std::string& port) : m_fd(open(port.c_str(), O_RDWR | O_NOCTTY)) {}
    ~Master() { close(m_fd); }
    Bytes Ask(const Bytes& request, std::chrono::milliseconds patience = 10s) {
        EXPECT_EQ(write(m_fd, request.data(), request.size()), ssize_t(request.size()));
        return Listen(patience);
    }
    Bytes Listen(std::chrono::milliseconds patience) {  // between two characters
        Bytes all;
        // The patience starts again with each part that arrives. What came so far is returned even
        // if it is incomplete, which the tests of cut and silent answers rely on.
        for (pollfd p{m_fd, POLLIN, 0}; !IsWhole(all) && poll(&p, 1, int(patience.count())) > 0;) {
            std::uint8_t part[300];
            const ssize_t n = read(m_fd, part, sizeof part);
            if (n <= 0) break;
            all.insert(all.end(), part, part + n);
        }
        return all;
    }
    void SetSpeed(speed_t speed) {
        termios t;
        tcgetattr(m_fd, &t);
        cfsetspeed(&t, speed);
        tcsetattr(m_fd, TCSANOW, &t);
    }

private:
    int m_fd;
};
Bytes Hart(Bytes frame) {
    std::uint8_t check = 0;
    for (const std::uint8_t b : frame) check ^= b;
    frame.push_back(check);
    // Added after the check byte has been formed, since preambles are not part of it.
    frame.insert(frame.begin(), 5, 0xFF);
    return frame;
}
Bytes Long(std::uint8_t command, Bytes data = {}) {
    // 0x82 opens a long frame from a master; 0x80 in the first address byte marks the primary one.
    Bytes frame{0x82, 0x80 | 60, 36, 0x12, 0x34, 0x56, command, std::uint8_t(data.size())};
    frame.insert(frame.end(), data.begin(), data.end());
    return Hart(frame);
}
/// Response code, device status and data of a long answer.
Bytes Content(const Bytes& answer) {
    // 13 bytes up to the byte count, two of status and the check byte make 16 the shortest long
    // answer.
    if (answer.size() < 16) return {};
    EXPECT_EQ(answer[5], 0x86);
    EXPECT_EQ(answer.size(), 14u + answer[12]) << "the byte count";
    return {answer.begin() + 13, answer.end() - 1};
}
std::string TextOf(const Bytes& bytes) { return {bytes.begin(), bytes.end()}; }
Bytes BytesOf(std::string_view text) { return {text.begin(), text.end()}; }

struct Simulated : testing::Test {
    Transmitter transmitter{{.moving = false}};
    Master master{transmitter.port()};
};
}  // namespace

TEST_F(Simulated, IdentifiesItselfOverHart) {
    const Bytes byAddress = master.Ask({0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0x02, 0x80, 0x00, 0x00, 0x82});
    ASSERT_EQ(byAddress.size(), 5u + 4 + 2 + 12 + 1);
    EXPECT_EQ(Bytes(byAddress.begin() + 5, byAddress.begin() + 11), (Bytes{0x06, 0x80, 0x00, 14, 0, 0}));
    EXPECT_EQ(Bytes(byAddress.begin() + 11, byAddress.end() - 1),
              (Bytes{254, 60, 36, 5, 5, 1, 50, 8, 0, 0x12, 0x34, 0x56}));
    // "FT-101  " in six-bit characters
    const Bytes byTag = master.Ask(Hart({0x82, 0x80, 0, 0, 0, 0, 11, 6, 0x19, 0x4B, 0x71, 0xC3, 0x18, 0x20}));
    EXPECT_EQ(Content(byTag).size(), 14u);
    EXPECT_TRUE(master.Ask(Hart({0x02, 0x83, 0x00, 0x00}), 50ms).empty()) << "polling address 3 is another's";
}

TEST_F(Simulated, KeepsWhatIsWrittenOverHart) {
    const Bytes tag{0x04, 0x20, 0xE0, 0x82, 0x08, 0x20};
    Bytes written = tag;
    written.resize(6 + 12 + 3);
    EXPECT_EQ(Content(master.Ask(Long(18, written)))[0], 0);
    const Bytes read = Content(master.Ask(Long(13)));
    EXPECT_EQ(Bytes(read.begin() + 2, read.begin() + 8), tag);

    // 3F 80 00 00 is 1.0, and the answer repeats the request after two bytes of status. Type 1
    // must not show it, while the Modbus register of the same cutoff must.
    EXPECT_EQ(Content(master.Ask(Long(196, {2, 24, 0x3F, 0x80, 0, 0}))), (Bytes{0, 0, 2, 24, 0x3F, 0x80, 0, 0}));
    EXPECT_EQ(Content(master.Ask(Long(195, {2}))), (Bytes{0, 0, 2, 24, 0x3F, 0x80, 0, 0}));
    EXPECT_NE(Content(master.Ask(Long(195, {1}))), (Bytes{0, 0, 1, 24, 0x3F, 0x80, 0, 0})) << "another cutoff";
    EXPECT_EQ(transmitter.Number("byCutoffTypeCode=2 sfpLowFlowCutoff"), 1.0);
    EXPECT_EQ(transmitter.Number("sfp40197_VolumeFlowCutoffForDigitalOutputs"), 1.0) << "the same over Modbus";

    EXPECT_EQ(Content(master.Ask(Long(53, {3, 92}))), (Bytes{0, 0, 3, 92}));
    transmitter.Hold(3, 1000);
    EXPECT_EQ(Content(master.Ask(Long(33, {3}))), (Bytes{0, 0, 3, 92, 0x44, 0x7A, 0, 0}));
    EXPECT_EQ(Content(master.Ask(Long(99)))[0], 64) << "no such command";
    EXPECT_EQ(Content(master.Ask(Long(196, {2})))[0], 5) << "too few data bytes";
}

TEST_F(Simulated, SpeaksModbusInBothForms) {
    Transmitter other({.slaveAddress = 17});
    Master rtu(other.port());
    const Bytes answer = rtu.Ask({0x11, 0x03, 0x00, 0x6B, 0x00, 0x03, 0x76, 0x87});
    ASSERT_EQ(answer.size(), 11u);
    EXPECT_EQ(Bytes(answer.begin(), answer.begin() + 3), (Bytes{0x11, 0x03, 6}));
    EXPECT_TRUE(rtu.Ask({0x11, 0x03, 0x00, 0x6B, 0x00, 0x03, 0x76, 0x88}, 100ms).empty()) << "wrong check sum";

    // the tag's first two registers
    EXPECT_EQ(TextOf(master.Ask(BytesOf(":010300430002B7\r\n"))), ":01030446542D3100\r\n");
    EXPECT_EQ(TextOf(master.Ask(BytesOf(":01060043414233\r\n"))), ":01060043414233\r\n");
    EXPECT_EQ(transmitter.Text("str40068_Tag_Str8"), "AB-101");
    EXPECT_EQ(TextOf(master.Ask(BytesOf(":010300000000FC\r\n"))), ":01830379\r\n") << "no register asked for";
}

TEST_F(Simulated, IndexRegisterChoosesWhatOthersShow) {
    constexpr const char* kTarget = "sfp41285_DiscreteBatchPresetXTarget";
    const auto select = [&](char digit) {  // holding register 1263
        // Register 1263 goes out as 1262, 04EE. The bytes add up to FA for 1 and FB for 2, hence
        // 06 and 05.
        std::string ask = ":010604EE000", check = digit == '1' ? "06" : "05";
        EXPECT_EQ(TextOf(master.Ask(BytesOf(ask + digit + check + "\r\n"))), ask + digit + check + "\r\n");
    };
    select('1');
    transmitter.Set(kTarget, 12.5);
    select('2');
    EXPECT_NE(transmitter.Number(kTarget), 12.5);
    select('1');
    EXPECT_EQ(transmitter.Number(kTarget), 12.5);
}

TEST_F(Simulated, SendsFloatsInTheOrderThatItIsToldTo) {
    transmitter.Set("sfp40199_HighDensityLimit", 1.1);  // 3F8CCCCD
    // Skips the colon and the three bytes 01 03 04, which are 7 characters, and keeps the 8 of the
    // float.
    const auto read = [&] { return TextOf(master.Ask(BytesOf(":010300C6000234\r\n"))).substr(7, 8); };
    EXPECT_EQ(read(), "CCCD3F8C");
    const char* const orders[] = {"3F8CCCCD", "CCCD3F8C", "8C3FCDCC", "CDCC8C3F"};
    for (int code = 0; code <= 3; ++code) {
        // The sum is 11 plus the code in hex, so the check runs from EF down to EC.
        const std::string ask = ":01060208000" + std::to_string(code) + "E" + "FEDC"[code] + "\r\n";
        EXPECT_EQ(TextOf(master.Ask(BytesOf(ask))), ask);
        EXPECT_EQ(read(), orders[code]);
        EXPECT_FLOAT_EQ(float(transmitter.Number("sfp40199_HighDensityLimit")), 1.1f);
    }
}

TEST_F(Simulated, MisbehavesAsTold) {
    const Bytes ask = Long(13), good = master.Ask(ask);
    const auto with = [&](const char* how, std::chrono::milliseconds patience = 10s) {
        transmitter.Misbehave(*ParseMisbehaviour(how));
        return master.Ask(ask, patience);
    };
    EXPECT_TRUE(with("silence", 50ms).empty());
    EXPECT_TRUE(with("late 500", 50ms).empty());
    // The late answer has to be taken off the line here, or the next request would receive it.
    EXPECT_EQ(master.Listen(10s), good);
    EXPECT_EQ(with("cut", 500ms).size(), good.size() / 2);
    EXPECT_NE(with("changed", 500ms), good);
    EXPECT_NE(with("other"), good);
    EXPECT_EQ(Content(with("busy")), (Bytes{32, 0}));
    EXPECT_EQ(Content(with("code 7 times 1")), (Bytes{7, 0}));
    // The order above was for one time only, so this request is answered as usual.
    EXPECT_EQ(master.Ask(ask), good);
    EXPECT_EQ(with("silence command 3"), good);
    EXPECT_EQ(with("stray 127 strays 2", 500ms).size(), good.size() + 2);
    EXPECT_TRUE(with("slow 300", 50ms).empty());
    EXPECT_EQ(master.Ask(ask, 500ms), good);
    EXPECT_TRUE(master.Listen(500ms).empty()) << "it was deaf to the second";
    for (const char* nonsense : {"", "late", "code x", "cut now", "times 1"}) EXPECT_FALSE(ParseMisbehaviour(nonsense));
}

TEST(Transmitter, TakesTheTimeOfALine) {
    Transmitter transmitter({.paced = true});
    Master master(transmitter.port());
    master.SetSpeed(B4800);
    const auto start = std::chrono::steady_clock::now();
    const std::size_t characters = 10 + master.Ask(Hart({0x02, 0x80, 0x00, 0x00})).size();
    const double ms = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    // A character takes 11 bits and 4800 baud is 4.8 bits per ms. 10 characters out and 24 back
    // come to at least 77.9 ms.
    EXPECT_GE(ms, double(characters) * 11 / 4.8);
    EXPECT_EQ(transmitter.traffic().sent, int(characters) - 10);
}

TEST(Transmitter, SharesAModemsLine) {
    Transmitter transmitter({.orders = {"master 0.5", "burst on"}});
    Master master(transmitter.port());
    master.SetSpeed(B1200);
    // In the first address byte 0x80 tells the primary master from the other, and 0x40 marks burst
    // mode. So asked comes from the other master, and bursts are expected for both.
    const Bytes asked{0xFF, 0x82, 60}, answered{0xFF, 0x86, 0x40 | 60}, burstToOther{0xFF, 0x81, 0x40 | 60},
        burstToUs{0xFF, 0x81, 0xC0 | 60};
    Bytes heard;
    const auto has = [&](const Bytes& frame) { return !std::ranges::search(heard, frame).empty(); };
    const auto end = std::chrono::steady_clock::now() + 20s;
    while (!(has(asked) && has(answered) && has(burstToOther) && has(burstToUs))) {
        ASSERT_LT(std::chrono::steady_clock::now(), end);
        // Gathered in one buffer, because a frame may be split between two calls of Listen.
        for (const std::uint8_t b : master.Listen(1s)) heard.push_back(b);
    }
}

TEST(Transmitter, IsPolledByAPlcThatTalksIntoOurRequests) {
    const auto has = [](const Bytes& all, const Bytes& frame) { return !std::ranges::search(all, frame).empty(); };
    // The ASCII case has even parity in the top bit: 1 is 31 with three bits set and becomes B1,
    // while 0 is 30 with two and stays.
    const struct {
        const char* order;
        Bytes asked, answered;
    } cases[] = {
        {"plc 0.03", {1, 4, 0, 246, 0, 2}, {1, 4, 4}},
        {"plc 0.03 ascii", {':', '0', 0xB1, '0', 0xB4, '0', '0', 0xC6, '6'}, {':', '0', 0xB1, '0', 0xB4, '0', 0xB4}},
        {"plc 0.03 19200", {0, 0x80, 0, 0x80, 0, 0x80, 0, 0xFF}, {0, 0x80, 0, 0x80, 0, 0x80, 0, 0x80}}};
    for (const auto& c : cases) {
        Transmitter transmitter({.orders = {c.order}});
        Master master(transmitter.port());
        const auto end = std::chrono::steady_clock::now() + 20s;
        for (Bytes heard; !(has(heard, c.asked) && has(heard, c.answered));) {
            ASSERT_LT(std::chrono::steady_clock::now(), end) << c.order;
            for (const std::uint8_t b : master.Listen(1s)) heard.push_back(b);
        }
        // Goes on while the transmitter has noted at least as many requests as were sent; falling
        // behind means that one was lost. The deadline ends the loop if that does not happen.
        for (std::size_t asked = 0; transmitter.requests().size() >= asked; ++asked) {  // until one is garbled
            ASSERT_LT(std::chrono::steady_clock::now(), end) << c.order;
            master.Ask({1, 3, 0, 0, 0, 1, 0x84, 0x0A}, 100ms);
        }
    }
}

TEST(Transmitter, GarblesAFrameNowAndThen) {
    Transmitter transmitter({.moving = false, .orders = {"garbled 2"}});
    Master master(transmitter.port());
    const auto isGood = [&] {
        const Bytes answer = master.Ask(Long(13), 200ms);
        // The XOR of a Hart frame with its check byte is 0, and five preambles of FF leave FF.
        return !answer.empty() && std::accumulate(answer.begin(), answer.end(), 0, std::bit_xor()) == 0xFF;
    };
    int good = 0;
    for (int i = 0; i < 20; ++i) good += isGood();
    EXPECT_GT(good, 0);
    EXPECT_LT(good, 15);
}

TEST(Transmitter, CanBePulledOutAndPluggedIn) {
    const std::string link = "/tmp/transmitter-test-" + std::to_string(getpid());
    Transmitter transmitter({.link = link});
    {
        Master master(link);
        transmitter.Unplug();
        EXPECT_TRUE(master.Listen(10ms).empty());
    }
    EXPECT_NE(access(link.c_str(), F_OK), 0);
    transmitter.Plug();
    EXPECT_FALSE(Master(link).Ask(Long(13)).empty());
}

TEST(Transmitter, ReplacesAndRemovesOnlyALinkOfItsOwn) {
    namespace fs = std::filesystem;
    const fs::path file = "/tmp/transmitter-test-" + std::to_string(getpid());
    std::ofstream(file) << "somebody's";
    EXPECT_THROW(Transmitter({.link = file}), std::system_error);
    // The refusal must leave the file as it was; its text has 10 characters.
    EXPECT_TRUE(fs::is_regular_file(file) && fs::file_size(file) == 10);
    fs::remove(file);
    fs::create_symlink("nowhere", file);
    auto earlier = std::make_unique<Transmitter>(TransmitterSettings{.link = file});
    const Transmitter later({.link = file});
    const fs::path port = fs::read_symlink(file);
    // The link belongs to later by now, so the end of earlier must leave it in place. The
    // unique_ptr lets earlier go before the scope ends.
    earlier.reset();
    EXPECT_EQ(fs::read_symlink(file), port);
}
