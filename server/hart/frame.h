// HART frames as pure functions over bytes.
#pragma once
#include "platform/base/types.h"
#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<BYTE>;

/// The data with which a transmitter answers commands 0 and 11.
using HartIdentity = std::array<BYTE, 13>;
enum : std::size_t { IdentityManufacturer = 1, IdentityDeviceType = 2, IdentityPreambles = 3, IdentityDeviceID = 9 };

constexpr BYTE kPreamble = 0xFF, kLongFrame = 0x80;       // a bit of the delimiter
constexpr BYTE kPrimaryMaster = 0x80, kBurstMode = 0x40;  // bits of the first address byte
constexpr std::size_t kStatusBytes = 2;
constexpr BYTE kMisheard = 0x80;  ///< of the response code: it describes what was wrong with the request
constexpr BYTE kBusy = 32;        ///< as the response code: nothing was done

struct HartFrameRecord {
    enum Type : BYTE { Burst = 1, Request = 2, Reply = 6 };

    BYTE delimiter = 0;
    std::array<BYTE, 5> address{};  ///< a short frame uses the first byte only
    BYTE command = 0, byteCount = 0;
    std::array<BYTE, kStatusBytes> status{};  ///< of a reply: response code and device status
    std::array<BYTE, 255> data{};
    BYTE check = 0;

    Type GetType() const { return Type(delimiter & 7); }
    std::size_t AddressLength() const { return delimiter & kLongFrame ? 5 : 1; }
    std::size_t StatusLength() const { return GetType() == Reply ? kStatusBytes : 0; }
    std::span<const BYTE> Data() const { return {data.data(), byteCount - StatusLength()}; }
    std::size_t Length() const { return 1 + AddressLength() + 2 + byteCount + 1; }  ///< on the wire, without preambles
    bool FromPrimary() const { return address[0] & kPrimaryMaster; }
};

BYTE XorCheckByte(std::span<const BYTE>);
/// The same device: which master the frame belongs to and whether the device bursts don't count.
bool CompareFrameAddress(const HartFrameRecord&, const HartFrameRecord&);

/// A request as it goes out, preambles and check byte included.
Bytes BuildRequest(std::size_t preambles, std::span<const BYTE> address, BYTE command, std::span<const BYTE> data);
Bytes BuildShortFrameCommand0(BYTE pollingAddress, bool primary);
Bytes BuildCommand11(std::string_view tag, bool primary);
Bytes BuildLongFrameCommand13(const HartIdentity&, bool primary);

std::array<BYTE, 5> LongAddress(const HartIdentity&, bool primary);
/// As many as the transmitter asks for, within what the standard allows.
std::size_t PreambleCount(const HartIdentity&);

/// Exactly one whole request behind two preambles or more; else nothing.
std::optional<HartFrameRecord> ParseFrame(std::span<const BYTE>);
/// HART's packed text: four characters in three bytes, capitals only. Both round up to whole groups.
Bytes PackAscii(std::string_view);
std::string UnpackAscii(std::span<const BYTE>);
