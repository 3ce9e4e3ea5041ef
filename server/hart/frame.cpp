#include "server/hart/frame.h"
#include "server/hart/hartdll.h"
#include <algorithm>

BYTE XorCheckByte(std::span<const BYTE> bytes) {
    BYTE check = 0;
    for (BYTE b : bytes) check ^= b;
    return check;
}

bool CompareFrameAddress(const HartFrameRecord& a, const HartFrameRecord& b) {
    return (a.address[0] & 0x3F) == (b.address[0] & 0x3F) &&
           std::equal(a.address.begin() + 1, a.address.end(), b.address.begin() + 1);
}

Bytes BuildRequest(std::size_t preambles, std::span<const BYTE> address, BYTE command, std::span<const BYTE> data) {
    Bytes frame(preambles, kPreamble);
    frame.push_back(BYTE(HartFrameRecord::Request | (address.size() == 5 ? kLongFrame : 0)));
    frame.insert(frame.end(), address.begin(), address.end());
    frame.push_back(command);
    frame.push_back(BYTE(data.size()));
    frame.insert(frame.end(), data.begin(), data.end());
    frame.push_back(XorCheckByte(std::span(frame).subspan(preambles)));
    return frame;
}

Bytes BuildShortFrameCommand0(BYTE pollingAddress, bool primary) {
    const BYTE address = BYTE((pollingAddress & 0x0F) | (primary ? kPrimaryMaster : 0));
    return BuildRequest(5, {&address, 1}, 0, {});
}

Bytes BuildCommand11(std::string_view tag, bool primary) {
    std::string eight(tag.substr(0, 8));
    eight.resize(8, ' ');
    const BYTE broadcast[5] = {BYTE(primary ? kPrimaryMaster : 0)};
    return BuildRequest(5, broadcast, 11, PackAscii(eight));
}

Bytes BuildLongFrameCommand13(const HartIdentity& identity, bool primary) {
    return BuildRequest(PreambleCount(identity), LongAddress(identity, primary), 13, {});
}

std::array<BYTE, 5> LongAddress(const HartIdentity& identity, bool primary) {
    return {BYTE((identity[IdentityManufacturer] & 0x3F) | (primary ? kPrimaryMaster : 0)),
            identity[IdentityDeviceType], identity[IdentityDeviceID], identity[IdentityDeviceID + 1],
            identity[IdentityDeviceID + 2]};
}

std::size_t PreambleCount(const HartIdentity& identity) {
    return std::clamp<std::size_t>(identity[IdentityPreambles], 2, 20);
}

std::optional<HartFrameRecord> ParseFrame(std::span<const BYTE> bytes) {
    const auto preambles =
        std::size_t(std::ranges::find_if(bytes, [](BYTE b) { return b != kPreamble; }) - bytes.begin());
    CHartDLL receiver;
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        if (receiver.ReceiveFrameMachine(bytes[i]) != CHartDLL::Event::FrameComplete) continue;
        const HartFrameRecord& frame = receiver.Frame();
        const bool alone = i + 1 == bytes.size() && preambles + frame.Length() == bytes.size();
        if (alone && frame.GetType() == HartFrameRecord::Request) return frame;
        break;
    }
    return {};
}

Bytes PackAscii(std::string_view text) {
    Bytes packed;
    for (std::size_t group = 0; group < text.size(); group += 4) {
        DWORD bits = 0;
        for (std::size_t i = group; i < group + 4; ++i) {
            char c = i < text.size() ? text[i] : ' ';
            if (c >= 'a' && c <= 'z') c -= 32;
            if (c < ' ' || c > '_') c = '?';  // has no code
            bits = bits << 6 | (BYTE(c) & 0x3F);
        }
        packed.insert(packed.end(), {BYTE(bits >> 16), BYTE(bits >> 8), BYTE(bits)});
    }
    return packed;
}

std::string UnpackAscii(std::span<const BYTE> packed) {
    std::string text;
    for (std::size_t group = 0; group < packed.size(); group += 3) {
        DWORD bits = 0;
        for (std::size_t i = group; i < group + 3; ++i) bits = bits << 8 | (i < packed.size() ? packed[i] : 0);
        for (int shift = 18; shift >= 0; shift -= 6) {
            const char code = char(bits >> shift & 0x3F);
            text.push_back(code & 0x20 ? code : char(code | 0x40));
        }
    }
    return text;
}
