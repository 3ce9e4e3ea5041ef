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
bool DecodeAscii(std::span<const BYTE> frame, Bytes& pdu) {
    if (frame.size() < 7 || frame[0] != ':') return false;
    for (std::size_t left = (frame.size() - 3) / 2 - 1, at = 1; left; --left, at += 2) {
        BYTE b;
        if (!ReadHex(frame.subspan(at), b)) return false;
        pdu.push_back(b);
    }
    const auto end = frame.subspan(1 + 2 * pdu.size());
    BYTE lrc;
    return ReadHex(end, lrc) && lrc == ModbusLrc(pdu) && end.size() == 4 && end[2] == '\r' && end[3] == '\n';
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

/// Of an answer's RTU frame, by its second and third character.
std::size_t ReplyLength(BYTE function, BYTE third) {
    if (function & kExceptionBit) return kShortestRtu;
    return function <= ModbusFunction::ReadInputRegisters ? 5u + third : 8;
}
/// Of a request's; 0 when it is too short to tell.
std::size_t RequestLength(std::span<const BYTE> frame) {
    if (frame[1] != ModbusFunction::WriteCoils && frame[1] != ModbusFunction::WriteRegisters) return 8;
    return frame.size() > 6 ? 9u + frame[6] : 0;
}
bool IsSound(std::span<const BYTE> arrived, std::size_t length) {
    return length != 0 && arrived.size() >= length && ModbusCrc16(arrived.first(length)) == 0;
}
/// Of a whole RTU frame, whoever sent it; 0 when there is none.
std::size_t SoundLength(std::span<const BYTE> arrived) {
    if (arrived.size() < kShortestRtu) return 0;
    const std::size_t reply = ReplyLength(arrived[1], arrived[2]), request = RequestLength(arrived);
    if (IsSound(arrived, reply)) return reply;
    // A check sum that ends in 00 is right one character too soon.
    return IsSound(arrived, request) && (arrived.size() > request || reply != request + 1) ? request : 0;
}

/// Of the echo of what was sent, or of its answer, if these bytes begin it; else 0.
std::size_t ExpectedLength(std::span<const BYTE> arrived, std::span<const BYTE> sent) {
    const auto [here, there] = std::ranges::mismatch(arrived, sent);
    if (here == arrived.end() || there == sent.end()) return sent.size() + 2;
    if (CheckReplyAgainstQuery(sent, arrived) == Mismatch::Content) return 0;
    return arrived.size() < 3 ? kShortestRtu : ReplyLength(arrived[1], arrived[2]);
}
/// Where it begins, behind what a driver leaves when it turns round, and its length.
std::optional<std::pair<std::size_t, std::size_t>> FindExpected(std::span<const BYTE> arrived,
                                                                std::span<const BYTE> sent) {
    for (std::size_t at = 0; !sent.empty() && at <= kMostStrays && at < arrived.size(); ++at)
        if (const std::size_t length = ExpectedLength(arrived.subspan(at), sent)) return {{at, length}};
    return {};
}

/// These give the length of what comes first; 0 while it isn't whole.
std::size_t TextLength(std::span<const BYTE> text) {
    const auto isEnd = [isFrame = text[0] == ':'](BYTE b) {
        return b == ':' || b == '\n' || (isFrame && b != '\r' && kDigits.find(char(b)) == kDigits.npos);
    };
    const auto end = std::find_if(text.begin() + 1, text.end(), isEnd);
    const auto length = std::size_t(end - text.begin());
    if (end != text.end()) return length + (*end == '\n');
    return length > kLongestAsciiFrame ? length : 0;
}
std::size_t FindAscii(std::span<const BYTE> arrived) {
    if (arrived.empty()) return 0;
    const std::size_t others = arrived[0] == ':' ? 0 : SoundLength(arrived);
    return others ? others : TextLength(arrived);
}
std::size_t FindRtu(std::span<const BYTE> arrived, std::span<const BYTE> sent) {
    if (IsText(arrived)) return TextLength(WithoutParity(arrived));  // the rest of it would pass for RTU
    if (const auto expected = FindExpected(arrived, sent)) {
        const auto [at, length] = *expected;
        return arrived.size() < at + length ? 0 : at ? at : length;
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

bool DecodeFrame(std::span<const BYTE> frame, ModbusMode mode, Bytes& pdu) {
    pdu.clear();
    if (mode == ModbusMode::Ascii) return DecodeAscii(frame, pdu);
    if (frame.size() < 3) return false;
    pdu.assign(frame.begin(), frame.end() - 2);
    return ModbusCrc16(frame) == 0;
}

Bytes DecodeForeignFrame(std::span<const BYTE> frame, ModbusMode ours) {
    Bytes pdu;
    const bool isText = ours == ModbusMode::Rtu;
    const bool isSound = isText ? DecodeAscii(WithoutParity(frame), pdu) : DecodeFrame(frame, ModbusMode::Rtu, pdu);
    return isSound ? pdu : Bytes();
}

Mismatch CheckReplyAgainstQuery(std::span<const BYTE> query, std::span<const BYTE> reply) {
    if ((!reply.empty() && reply[0] != query[0]) || (reply.size() > 1 && (reply[1] & ~kExceptionBit) != query[1]))
        return Mismatch::Content;
    if (reply.size() < 3) return Mismatch::Length;
    if (reply[1] & kExceptionBit) return reply.size() == 3 ? Mismatch::None : Mismatch::Length;
    if (IsWrite(query)) {
        if (reply.size() != 6) return Mismatch::Length;
        return std::ranges::equal(reply, query.first(6)) ? Mismatch::None : Mismatch::Content;
    }
    const unsigned count = query[4] << 8 | query[5];
    if (reply[2] != (query[1] <= ModbusFunction::ReadDiscreteInputs ? (count + 7) / 8 : 2 * count))
        return Mismatch::Content;
    return reply.size() == reply[2] + 3u ? Mismatch::None : Mismatch::Length;
}

bool IsException(std::span<const BYTE> pdu, std::initializer_list<BYTE> codes) {
    return pdu.size() == 3 && pdu[1] & kExceptionBit && std::ranges::find(codes, pdu[2]) != codes.end();
}

bool IsGatewaysWord(std::span<const BYTE> pdu) { return IsException(pdu, {GatewayFindsNoPath, GatewayHearsNoAnswer}); }

bool IsRequest(std::span<const BYTE> pdu) {
    if (pdu.size() < 6 || RequestLength(pdu) != pdu.size() + 2) return false;
    // One register's write is its own answer, and up to 24 bits are as long as the request for them.
    return IsWrite(pdu) ? pdu[1] >= ModbusFunction::WriteCoils
                        : pdu[1] > ModbusFunction::ReadDiscreteInputs || pdu[2] != 3;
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
