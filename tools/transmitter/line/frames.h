// Requests as they come out of the line, in any of the three protocols, and answers as they go into it.
#pragma once
#include "tools/transmitter/line/wire.h"
#include <chrono>
#include <optional>

enum class Protocol { Hart, Rtu, Ascii };

/// HART commands that ask who is there, by polling address or by tag.
inline constexpr int kIdentify = 0, kIdentifyByTag = 11;

struct Request {
    Protocol protocol = Protocol::Hart;
    Bytes address;    ///< 1 byte, or 5 of a long HART frame
    int command = 0;  ///< HART command or Modbus function
    Bytes data;       ///< of HART: behind the byte count; of Modbus: from the function code on
    int speed = 0;    ///< baud
    std::chrono::steady_clock::time_point begun{};
};

/// Takes the first whole request out of what was received, with all that comes before it. `silence`: nothing has come
/// for a while, so that what is no request by now never will be one.
std::optional<Request> TakeRequest(Bytes& received, bool silence);

struct HartHead {
    enum { Burst = 1, Request = 2, Reply = 6 };
    int type;
    std::uint8_t address;  ///< its first byte
};
std::optional<HartHead> HeadOf(ByteView frame);  ///< nothing for a garbled one
Bytes HartRequest(ByteView address, int command, ByteView data = {});
Bytes HartBurst(Bytes answer);  ///< as it is sent unasked; empty for an empty one
Bytes HartAnswer(const Request&, int preambles, std::uint8_t responseCode, ByteView data);
Bytes ModbusAnswer(const Request&, ByteView reply);
