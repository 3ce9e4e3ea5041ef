#include "tools/transmitter/line/frames.h"
#include <algorithm>
#include <cctype>
#include <numeric>

namespace {
constexpr std::uint8_t kPreamble = 0xFF, kAnswered = 0x04;  // added to the delimiter of a request

std::uint8_t HartCheck(ByteView bytes) {
    return std::accumulate(bytes.begin(), bytes.end(), std::uint8_t(0), std::bit_xor<std::uint8_t>());
}
std::uint16_t Crc(ByteView bytes) {
    std::uint32_t crc = 0xFFFF;
    for (const std::uint8_t b : bytes) {
        crc ^= b;
        for (int bit = 0; bit < 8; ++bit) crc = crc & 1 ? crc >> 1 ^ 0xA001 : crc >> 1;
    }
    return std::uint16_t(crc);
}
std::uint8_t Lrc(ByteView bytes) { return std::uint8_t(-std::accumulate(bytes.begin(), bytes.end(), 0)); }

/// How many bytes the request at the start of `r` has, 0 while too few are there to tell.
std::size_t RtuLength(ByteView r) {
    if (r.size() < 2) return 0;
    if (r[1] != 15 && r[1] != 16) return 8;
    return r.size() < 7 ? 0 : 9u + r[6];
}
std::optional<Request> TakeHart(Bytes& received) {
    const auto begin = std::find_if(received.begin(), received.end(), [](std::uint8_t b) { return b != kPreamble; });
    const std::size_t start = std::size_t(begin - received.begin()), left = received.size() - start;
    if (left < 4) return {};
    const std::size_t address = *begin & 0x80 ? 5 : 1;
    if (left < address + 3) return {};
    const std::size_t count = received[start + address + 2], length = address + 4 + count;
    if (left < length) return {};
    const ByteView frame = ByteView(received).subspan(start, length);
    std::optional<Request> request;
    if ((frame[0] & 7) == 2 && start >= 2 && HartCheck(frame) == 0)
        request = {Protocol::Hart,
                   {frame.begin() + 1, frame.begin() + 1 + std::ptrdiff_t(address)},
                   frame[address + 1],
                   {frame.end() - 1 - std::ptrdiff_t(count), frame.end() - 1}};
    received.erase(received.begin(), begin + std::ptrdiff_t(length));
    return request;
}
std::optional<Request> ModbusRequest(Protocol protocol, ByteView bytes) {
    return Request{protocol, {bytes[0]}, bytes[1], {bytes.begin() + 1, bytes.end()}};
}
std::optional<Request> TakeAscii(Bytes& received) {
    const auto end = std::find(received.begin(), received.end(), '\n');
    if (end == received.end()) return {};
    const std::string text(received.begin() + 1, end);
    received.erase(received.begin(), end + 1);
    Bytes bytes;
    for (std::size_t i = 0; i + 1 < text.size() && text[i] != '\r'; i += 2)
        bytes.push_back(std::uint8_t(std::stoul("0" + text.substr(i, 2), nullptr, 16)));
    if (bytes.size() < 3 || Lrc(bytes) != 0) return {};
    return ModbusRequest(Protocol::Ascii, ByteView(bytes).first(bytes.size() - 1));
}
std::optional<Request> TakeRtu(Bytes& received, bool silence) {
    std::size_t length = RtuLength(received);
    if (silence && Crc(received) == 0) length = received.size();  // a function with a length of its own
    if (length < 4 || received.size() < length) return {};
    const ByteView frame = ByteView(received).first(length);
    std::optional<Request> request;
    if (Crc(frame) == 0) request = ModbusRequest(Protocol::Rtu, frame.first(length - 2));
    if (request || silence) received.erase(received.begin(), received.begin() + std::ptrdiff_t(length));
    return request;
}
}  // namespace

std::optional<Request> TakeRequest(Bytes& received, bool silence) {
    if (received.empty()) return {};
    std::optional<Request> request;
    if (received[0] == kPreamble)
        request = TakeHart(received);
    else if (received[0] == ':' && received.size() > 1 && std::isxdigit(received[1]))
        request = TakeAscii(received);
    else
        request = TakeRtu(received, silence);
    if (!request && silence) received.clear();
    return request;
}

std::optional<HartHead> HeadOf(ByteView bytes) {
    const auto begin = std::ranges::find_if(bytes, [](std::uint8_t b) { return b != kPreamble; });
    const ByteView frame(begin, bytes.end());
    if (frame.size() < 4 || HartCheck(frame) != 0) return {};
    return HartHead{frame[0] & 7, frame[1]};
}
Bytes HartRequest(ByteView address, int command, ByteView data) {
    constexpr std::size_t kPreambles = 5;
    Bytes frame{std::uint8_t(address.size() > 1 ? 0x82 : 0x02)};
    Append(frame, address);
    Append(frame, Bytes{std::uint8_t(command), std::uint8_t(data.size())});
    Append(frame, data);
    frame.push_back(HartCheck(frame));
    frame.insert(frame.begin(), kPreambles, kPreamble);
    return frame;
}
Bytes HartAnswer(const Request& request, int preambles, std::uint8_t code, ByteView data) {
    Bytes frame{std::uint8_t((request.address.size() > 1 ? 0x82 : 0x02) | kAnswered)};
    Append(frame, request.address);
    Append(frame, Bytes{std::uint8_t(request.command), std::uint8_t(data.size() + 2), code, 0});
    Append(frame, data);
    frame.push_back(HartCheck(frame));
    Bytes answer(std::size_t(preambles), kPreamble);
    Append(answer, frame);
    return answer;
}
Bytes HartBurst(Bytes answer) {
    constexpr std::uint8_t kBurst = 1;
    const auto delimiter = std::ranges::find_if(answer, [](std::uint8_t b) { return b != kPreamble; });
    if (delimiter == answer.end()) return {};
    const std::uint8_t change = *delimiter ^ ((*delimiter & 0x80) | kBurst);
    *delimiter ^= change;
    answer.back() ^= change;
    return answer;
}
Bytes ModbusAnswer(const Request& request, ByteView reply) {
    Bytes bytes{request.address[0]};
    Append(bytes, reply);
    if (request.protocol == Protocol::Rtu) {
        const std::uint16_t crc = Crc(bytes);
        Append(bytes, Bytes{std::uint8_t(crc), std::uint8_t(crc >> 8)});
        return bytes;
    }
    bytes.push_back(Lrc(bytes));
    Bytes text{':'};
    for (const std::uint8_t b : bytes)
        for (const int digit : {b >> 4, b & 15}) text.push_back(std::uint8_t("0123456789ABCDEF"[digit]));
    Append(text, Bytes{'\r', '\n'});
    return text;
}
