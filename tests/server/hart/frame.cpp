#include "server/hart/hartdll.h"
#include "tests/server/hart/bytes.h"
#include <gmock/gmock.h>

namespace {
constexpr HartIdentity kIdentity{254, 0x26, 0x2A, 7, 5, 1, 2, 8, 0, 0x01, 0x23, 0x45, 0};

struct Seen {
    int preambles = 0, errors = 0;
    std::vector<Bytes> frames;
};
Seen Receive(const Bytes& bytes) {
    CHartDLL receiver;
    Seen seen;
    for (BYTE b : bytes) switch (receiver.ReceiveFrameMachine(b)) {
            case CHartDLL::Event::PreambleDetected:
                ++seen.preambles;
                break;
            case CHartDLL::Event::FrameError:
                ++seen.errors;
                break;
            case CHartDLL::Event::FrameComplete:
                seen.frames.push_back(WireBytes(receiver.Frame()));
                break;
            default:
                break;
        }
    return seen;
}
}  // namespace

TEST(HartFrame, IdentificationRequests) {
    EXPECT_EQ(BuildShortFrameCommand0(3, true), Hex("FF*5 02 83 00 00 81"));
    EXPECT_EQ(BuildShortFrameCommand0(19, false), Hex("FF*5 02 03 00 00 01"));
    // AB and six blanks: 000001 000010 100000 100000, 100000 100000 100000 100000
    EXPECT_EQ(BuildCommand11("ab", true), Hex("FF*5 82 80 00 00 00 00 0B 06 04 28 20 82 08 20 ck"));
    EXPECT_EQ(BuildCommand11("0123456789", true), BuildCommand11("01234567", true));
    EXPECT_EQ(BuildLongFrameCommand13(kIdentity, false), Hex("FF*7 82 26 2A 01 23 45 0D 00 ck"));
    HartIdentity greedy = kIdentity;
    greedy[IdentityPreambles] = 255;
    EXPECT_EQ(BuildLongFrameCommand13(greedy, true).size(), 20u + 9);
}

TEST(HartFrame, PackedTextComesBack) {
    EXPECT_EQ(UnpackAscii(PackAscii("ab      ")), "AB      ");
    EXPECT_EQ(UnpackAscii(PackAscii("FT-101/?")), "FT-101/?");
    EXPECT_EQ(UnpackAscii(PackAscii("_@[]^ 9_")), "_@[]^ 9_");
}

TEST(HartFrame, OnlyWholeRequestsAreSent) {
    const auto frame = ParseFrame(Hex("FF FF 82 A6 2A 01 23 45 23 02 07 08 ck"));
    ASSERT_TRUE(frame);
    EXPECT_EQ(frame->command, 0x23);
    EXPECT_THAT(frame->Data(), testing::ElementsAre(7, 8));

    const std::pair<const char*, const char*> wrong[] = {
        {"nothing", ""},
        {"one preamble", "FF 02 80 00 00 82"},
        {"a reply", "FF FF 06 80 00 02 00 00 ck"},
        {"wrong check byte", "FF FF 02 80 00 00 83"},
        {"cut", "FF FF 02 80 00 00"},
        {"a byte behind it", "FF FF 02 80 00 00 82 00"},
        {"a byte before it", "00 FF FF 02 80 00 00 82"},
        {"two", "FF FF 02 80 00 00 82 FF FF 02 80 00 00 82"},
    };
    for (auto [name, bytes] : wrong) EXPECT_FALSE(ParseFrame(Hex(bytes))) << name;
}

TEST(HartFrame, AddressesMatchWhoeverIsMaster) {
    HartFrameRecord request, reply;
    request.address = {0xA6, 0x2A, 1, 2, 3};
    reply.address = {0x66, 0x2A, 1, 2, 3};  // secondary master, bursting
    EXPECT_TRUE(CompareFrameAddress(request, reply));
    reply.address[4] = 4;
    EXPECT_FALSE(CompareFrameAddress(request, reply));
}

TEST(HartReceiver, FindsFramesInWhateverComes) {
    const std::string reply = "06 80 00 03 00 40 55 ck", burst = "81 A6 2A 01 23 45 03 02 00 00 ck";
    std::string longest = "02 80 00 FE";
    for (int i = 0; i < 254; ++i) longest += " 11";
    longest += " ck";
    const struct {
        const char* name;
        std::string bytes;
        int preambles, errors;
        std::vector<std::string> frames;
    } cases[] = {
        {"a reply", "FF*5 " + reply, 1, 0, {reply}},
        {"a burst", "FF FF " + burst, 1, 0, {burst}},
        {"noise first", "00 FF 06 80 12 FF FF " + reply, 1, 0, {reply}},
        {"without data", "FF FF 06 80 23 02 07 00 ck", 1, 0, {"06 80 23 02 07 00 ck"}},
        {"wrong check byte, then a whole one", "FF FF 06 80 00 03 00 40 55 00 FF FF " + reply, 2, 0, {reply}},
        {"the check byte was the next preamble", "FF FF 06 80 00 03 00 40 55 FF FF " + reply, 2, 0, {reply}},
        {"no frame type", "FF FF 04", 1, 1, {}},
        {"a reply without room for its status", "FF FF 06 80 00 01 00 ck FF FF " + reply, 2, 1, {reply}},
        {"longest", "FF FF " + longest, 1, 0, {longest}},
    };
    for (const auto& c : cases) {
        const Seen seen = Receive(Hex(c.bytes));
        EXPECT_EQ(seen.preambles, c.preambles) << c.name;
        EXPECT_EQ(seen.errors, c.errors) << c.name;
        std::vector<Bytes> frames;
        for (const auto& f : c.frames) frames.push_back(Hex(f));
        EXPECT_EQ(seen.frames, frames) << c.name;
    }
}
