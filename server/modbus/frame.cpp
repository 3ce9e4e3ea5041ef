#include "server/modbus/frame.h"
#include <algorithm>
#include <array>
#include <numeric>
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

/// Both drop what stands before the first frame and give its length; 0 while it isn't whole.
std::size_t FindAscii(Bytes& arrived) {
    arrived.erase(arrived.begin(), std::ranges::find(arrived, ':'));
    const auto end = std::ranges::find(arrived, '\n');
    const auto colon = std::find(std::make_reverse_iterator(end), arrived.rend(), ':');  // each begins anew
    if (colon == arrived.rend()) return 0;
    const std::size_t length = std::size_t(end - colon.base()) + 1;
    const bool whole = end != arrived.end();
    arrived.erase(arrived.begin(), colon.base() - 1);
    return whole ? length + 1 : length > kLongestAsciiFrame ? length : 0;
}
std::size_t FindRtu(Bytes& arrived, std::span<const BYTE> sent, bool echoDue) {
    const auto isAddress = [](BYTE b) { return b != 0x00 && b != 0xFF; };  // those are a driver turning round
    arrived.erase(arrived.begin(), std::ranges::find_if(arrived, isAddress));
    if (arrived.size() < 3) return 0;
    const std::size_t length = RtuReplyLength(arrived[1], arrived[2]);
    const bool whole = length != 0 && arrived.size() >= length;
    const auto [ours, theirs] = std::ranges::mismatch(sent, arrived);
    if (!sent.empty() && ours == sent.end()) return sent.size();
    if (theirs == arrived.end() && (echoDue || !whole || ModbusCrc16(std::span(arrived).first(length)) != 0)) return 0;
    return whole ? length : length == 0 ? arrived.size() : 0;  // a function never asked for: refused as a whole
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

Mismatch CheckReplyAgainstQuery(std::span<const BYTE> query, std::span<const BYTE> reply) {
    using namespace ModbusFunction;
    if (query.size() < 6 || reply.size() < 3) return Mismatch::Length;
    if (reply[0] != query[0]) return Mismatch::Address;
    if ((reply[1] & ~kExceptionBit) != query[1]) return Mismatch::Function;
    if (reply[1] & kExceptionBit) return reply.size() == 3 ? Mismatch::None : Mismatch::Length;
    const unsigned count = query[4] << 8 | query[5];
    switch (reply[1]) {
        case ReadCoils:
        case ReadDiscreteInputs:
        case ReadHoldingRegisters:
        case ReadInputRegisters:
            if (reply[2] != (reply[1] <= ReadDiscreteInputs ? (count + 7) / 8 : 2 * count)) return Mismatch::ByteCount;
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

Bytes TakeFrame(Bytes& arrived, ModbusMode mode, std::span<const BYTE> sent, bool echoDue) {
    const auto length = std::ptrdiff_t(mode == ModbusMode::Rtu ? FindRtu(arrived, sent, echoDue) : FindAscii(arrived));
    Bytes frame(arrived.begin(), arrived.begin() + length);
    arrived.erase(arrived.begin(), arrived.begin() + length);
    return frame;
}
