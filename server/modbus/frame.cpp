#include "server/modbus/frame.h"
#include <algorithm>
#include <array>
#include <numeric>
#include <optional>
#include <string_view>

namespace {
constexpr auto kCrcTable = [] {
    std::array<WORD, 256> table{};
    for (unsigned i = 0; i < 256; ++i) {
        unsigned crc = i;
        for (int bit = 0; bit < 8; ++bit) crc = crc & 1 ? crc >> 1 ^ 0xA001 : crc >> 1;
        table[i] = WORD(crc);
    }
    return table;
}();
constexpr std::size_t kShortestRtu = 5;
constexpr std::string_view kDigits = "0123456789ABCDEF";

void AddHex(Bytes& to, BYTE b) {
    to.push_back(BYTE(kDigits[b >> 4]));
    to.push_back(BYTE(kDigits[b & 15]));
}
bool ReadHex(std::span<const BYTE> from, BYTE& b) {
    const std::size_t high = kDigits.find(char(from[0])), low = kDigits.find(char(from[1]));
    if (high == kDigits.npos || low == kDigits.npos) return false;
    b = BYTE(high << 4 | low);
    return true;
}
FrameError DecodeAscii(std::span<const BYTE> frame, Bytes& pdu) {
    if (frame.size() < 7) return FrameError::TooShort;
    if (frame[0] != ':') return FrameError::NoColon;
    for (std::size_t left = (frame.size() - 3) / 2 - 1, at = 1; left; --left, at += 2) {
        BYTE b;
        if (!ReadHex(frame.subspan(at), b)) return FrameError::NotHexadecimal;
        pdu.push_back(b);
    }
    const auto end = frame.subspan(1 + 2 * pdu.size());
    BYTE lrc;
    if (!ReadHex(end, lrc)) return FrameError::NotHexadecimal;
    if (lrc != ModbusLrc(pdu)) return FrameError::WrongLrc;
    return end.size() == 4 && end[2] == '\r' && end[3] == '\n' ? FrameError::None : FrameError::NoLineEnd;
}

/// What is sent with seven bits has its parity in the eighth here.
Bytes WithoutParity(std::span<const BYTE> arrived) {
    Bytes text(arrived.begin(), arrived.end());
    for (BYTE& b : text) b &= 0x7F;
    return text;
}
/// No RTU frame of ours, nor an answer to one, begins so.
bool IsText(std::span<const BYTE> arrived) {
    return arrived.size() > 1 && (arrived[0] & 0x7F) == ':' && kDigits.find(char(arrived[1] & 0x7F)) != kDigits.npos;
}

/// Bytes of an answer's RTU frame, by its second and third; 0 for an unknown function. Others on the line may use more
/// of them than we do.
std::size_t RtuReplyLength(BYTE function, BYTE third) {
    if (function & kExceptionBit) return 5;
    switch (function) {
        case 1:
        case 2:
        case 3:
        case 4:
        case 12:
        case 17:
        case 20:
        case 21:
            return 5u + third;
        case 5:
        case 6:
        case 8:
        case 9:
        case 11:
        case 15:
        case 16:
            return 8;
        case 7:
            return 5;
        case 22:
            return 10;
        default:
            return 0;
    }
}

/// Of an RTU frame; 0 when it is none, or too short to tell.
std::size_t RequestLength(std::span<const BYTE> frame) {
    using namespace ModbusFunction;
    if (frame.size() < 2) return 0;
    if (frame[1] >= ReadCoils && frame[1] <= ReadInputRegisters) return 8;
    if ((frame[1] != WriteCoils && frame[1] != WriteRegisters) || frame.size() < 7) return 0;
    const unsigned count = frame[4] << 8 | frame[5], bytes = frame[1] == WriteCoils ? (count + 7) / 8 : 2 * count;
    return frame[6] == bytes ? 9 + bytes : 0;
}
/// Of the answer to a read.
unsigned ByteCount(std::span<const BYTE> query) {
    const unsigned count = query[4] << 8 | query[5];
    return query[1] <= ModbusFunction::ReadDiscreteInputs ? (count + 7) / 8 : 2 * count;
}
bool IsSound(std::span<const BYTE> arrived, std::size_t length) {
    return length != 0 && arrived.size() >= length && ModbusCrc16(arrived.first(length)) == 0;
}
/// Of a whole RTU frame, whoever sent it; 0 when there is none.
std::size_t SoundLength(std::span<const BYTE> arrived) {
    if (arrived.size() < kShortestRtu) return 0;
    const std::size_t reply = RtuReplyLength(arrived[1], arrived[2]), request = RequestLength(arrived);
    if (IsSound(arrived, reply)) return reply;
    // A check sum that ends in 00 is right one character too soon.
    return IsSound(arrived, request) && (arrived.size() > request || reply != request + 1) ? request : 0;
}

/// Of the echo of what was sent, or of its answer, if these bytes begin it; else 0.
std::size_t ExpectedLength(std::span<const BYTE> arrived, std::span<const BYTE> sent) {
    const bool isRead = sent[1] <= ModbusFunction::ReadInputRegisters;
    const BYTE answer[] = {sent[0], sent[1], isRead ? BYTE(ByteCount(sent)) : sent[2]},
               refusal[] = {sent[0], BYTE(sent[1] | kExceptionBit)};
    const auto begins = [&](std::span<const BYTE> frame) {
        return std::equal(frame.begin(), frame.begin() + std::ptrdiff_t(std::min(frame.size(), arrived.size())),
                          arrived.begin());
    };
    return begins(sent)      ? sent.size()
           : begins(answer)  ? RtuReplyLength(answer[1], answer[2])
           : begins(refusal) ? kShortestRtu
                             : 0;
}
/// Behind what a driver leaves when it turns round.
struct Expected {
    std::size_t at, length;
};
std::optional<Expected> FindExpected(std::span<const BYTE> arrived, std::span<const BYTE> sent) {
    for (std::size_t at = 0; !sent.empty() && at <= kMostStrays && at < arrived.size(); ++at)
        if (const std::size_t length = ExpectedLength(arrived.subspan(at), sent)) return Expected{at, length};
    return {};
}

/// These give the length of what comes first; 0 while it isn't whole.
std::size_t TextLength(std::span<const BYTE> text, bool endsAtNoise) {
    const auto isEnd = [endsAtNoise](BYTE b) {
        return b == ':' || b == '\n' || (endsAtNoise && b != '\r' && kDigits.find(char(b)) == kDigits.npos);
    };
    const auto end = std::find_if(text.begin() + 1, text.end(), isEnd);
    const auto length = std::size_t(end - text.begin());
    if (end != text.end()) return length + (*end == '\n');
    return length > kLongestAsciiFrame ? length : 0;
}

std::size_t FindAscii(std::span<const BYTE> arrived) {
    if (arrived.empty()) return 0;
    const bool isOurs = arrived[0] == ':';
    const std::size_t others = isOurs ? 0 : SoundLength(arrived);
    return others ? others : TextLength(arrived, isOurs);  // another master's noise may hold a colon, too
}

std::size_t FindRtu(std::span<const BYTE> arrived, std::span<const BYTE> sent) {
    if (IsText(arrived)) return TextLength(WithoutParity(arrived), false);  // the rest of it would pass for RTU
    if (const auto expected = FindExpected(arrived, sent)) {
        if (arrived.size() < expected->at + expected->length) return 0;
        return expected->at ? expected->at : expected->length;
    }
    for (std::size_t at = 0; at < arrived.size(); ++at) {
        if (const std::size_t length = SoundLength(arrived.subspan(at))) return at ? at : length;
        if (at && (arrived[at - 1] & 0x7F) == '\n' && IsText(arrived.subspan(at))) return at;  // it was under way
    }
    return arrived.size() > kLongestAsciiFrame ? arrived.size() : 0;  // noise ends with a pause, if there is one
}
}  // namespace

WORD ModbusCrc16(std::span<const BYTE> bytes) {
    WORD crc = 0xFFFF;
    for (BYTE b : bytes) crc = WORD(crc >> 8 ^ kCrcTable[BYTE(crc ^ b)]);
    return crc;
}

BYTE ModbusLrc(std::span<const BYTE> bytes) { return BYTE(-std::accumulate(bytes.begin(), bytes.end(), 0)); }

Bytes EncodeFrame(std::span<const BYTE> pdu, ModbusMode mode) {
    Bytes frame;
    if (mode == ModbusMode::Rtu) {
        const WORD crc = ModbusCrc16(pdu);
        frame.assign(pdu.begin(), pdu.end());
        frame.push_back(BYTE(crc));
        frame.push_back(BYTE(crc >> 8));
        return frame;
    }
    frame.push_back(':');
    for (BYTE b : pdu) AddHex(frame, b);
    AddHex(frame, ModbusLrc(pdu));
    frame.push_back('\r');
    frame.push_back('\n');
    return frame;
}

FrameError DecodeFrame(std::span<const BYTE> frame, ModbusMode mode, Bytes& pdu) {
    pdu.clear();
    if (mode == ModbusMode::Ascii) return DecodeAscii(frame, pdu);
    if (frame.size() < 3) return FrameError::TooShort;
    pdu.assign(frame.begin(), frame.end() - 2);
    return ModbusCrc16(frame) == 0 ? FrameError::None : FrameError::WrongCrc;
}

Bytes DecodeForeignFrame(std::span<const BYTE> frame, ModbusMode ours) {
    Bytes pdu;
    const bool isText = ours == ModbusMode::Rtu;
    const FrameError error = isText ? DecodeAscii(WithoutParity(frame), pdu) : DecodeFrame(frame, ModbusMode::Rtu, pdu);
    return error == FrameError::None ? pdu : Bytes();
}

Mismatch CheckReplyAgainstQuery(std::span<const BYTE> query, std::span<const BYTE> reply) {
    using namespace ModbusFunction;
    if (query.size() < 6 || reply.size() < 3) return Mismatch::Length;
    if (reply[0] != query[0]) return Mismatch::Address;
    if ((reply[1] & ~kExceptionBit) != query[1]) return Mismatch::Function;
    if (reply[1] & kExceptionBit) return reply.size() == 3 ? Mismatch::None : Mismatch::Length;
    switch (reply[1]) {
        case ReadCoils:
        case ReadDiscreteInputs:
        case ReadHoldingRegisters:
        case ReadInputRegisters:
            if (reply[2] != ByteCount(query)) return Mismatch::ByteCount;
            return reply.size() == reply[2] + 3u ? Mismatch::None : Mismatch::Length;
        case WriteCoil:
        case WriteRegister:
        case WriteCoils:
        case WriteRegisters:
            if (reply.size() != 6) return Mismatch::Length;
            return std::equal(reply.begin() + 2, reply.end(), query.begin() + 2) ? Mismatch::None : Mismatch::Echo;
        default:
            return Mismatch::None;
    }
}

bool IsException(std::span<const BYTE> pdu, std::initializer_list<BYTE> codes) {
    return pdu.size() == 3 && pdu[1] & kExceptionBit && std::ranges::find(codes, pdu[2]) != codes.end();
}

bool IsGatewaysWord(std::span<const BYTE> pdu) { return IsException(pdu, {GatewayFindsNoPath, GatewayHearsNoAnswer}); }

bool IsRequest(std::span<const BYTE> pdu) {
    if (pdu.size() < 6 || RequestLength(pdu) != pdu.size() + 2) return false;
    return pdu[1] > ModbusFunction::ReadDiscreteInputs || pdu[2] != 3;  // up to 24 bits are as long
}

bool IsExpected(std::span<const BYTE> arrived, ModbusMode mode, std::span<const BYTE> sent) {
    if (mode == ModbusMode::Ascii) return !arrived.empty() && arrived[0] == ':';
    return !IsText(arrived) && FindExpected(arrived, sent);
}

Bytes TakeFrame(Bytes& arrived, ModbusMode mode, std::span<const BYTE> sent) {
    const auto isAddress = [](BYTE b) { return b != 0x00 && b != 0xFF; };  // those are a driver turning round
    arrived.erase(arrived.begin(), std::ranges::find_if(arrived, isAddress));
    const auto length = std::ptrdiff_t(mode == ModbusMode::Rtu ? FindRtu(arrived, sent) : FindAscii(arrived));
    Bytes frame(arrived.begin(), arrived.begin() + length);
    arrived.erase(arrived.begin(), arrived.begin() + length);
    return frame;
}
