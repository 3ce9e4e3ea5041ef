// Modbus frames as pure functions over bytes. A "PDU" here begins with the slave address.
#pragma once
#include "platform/base/types.h"
#include <span>
#include <vector>

using Bytes = std::vector<BYTE>;

enum class ModbusMode : DWORD { Ascii = 0, Rtu = 1 };
constexpr bool IsModbusMode(DWORD v) { return v <= 1; }

/// The table of a register, also the first digit of its name.
enum class RegisterClass : DWORD { Coil = 0, DiscreteInput = 1, InputRegister = 3, HoldingRegister = 4 };
constexpr bool HoldsBits(RegisterClass c) { return c == RegisterClass::Coil || c == RegisterClass::DiscreteInput; }

enum class Mismatch {
    None,
    Length,  ///< slave and function are right, as far as they have come
    Content
};

constexpr WORD kMostBitsRead = 2000, kMostWordsRead = 125, kMostBitsWritten = 1968, kMostWordsWritten = 123;
constexpr std::size_t kLongestAsciiFrame = 513;
constexpr std::size_t kMostStrays = 4;  ///< characters that a driver leaves when it turns round
constexpr BYTE kExceptionBit = 0x80;    // of an answer's function code
enum ModbusException : BYTE { NoSuchRegister = 2, SlaveBusy = 6, GatewayFindsNoPath = 10, GatewayHearsNoAnswer };
/// The functions that we ask for.
namespace ModbusFunction {
enum : BYTE {
    ReadCoils = 1,
    ReadDiscreteInputs,
    ReadHoldingRegisters,
    ReadInputRegisters,
    WriteCoil,
    WriteRegister,
    WriteCoils = 15,
    WriteRegisters
};
}

WORD ModbusCrc16(std::span<const BYTE>);
BYTE ModbusLrc(std::span<const BYTE>);

Bytes EncodeFrame(std::span<const BYTE> pdu, ModbusMode);
/// True when it is whole and its check sum is right. `pdu` gets what could be decoded in any case.
bool DecodeFrame(std::span<const BYTE> frame, ModbusMode, Bytes& pdu);

/// What a frame says in the other framing, which another master may speak on the same line; empty unless it is sound.
Bytes DecodeForeignFrame(std::span<const BYTE> frame, ModbusMode ours);

Mismatch CheckReplyAgainstQuery(std::span<const BYTE> query, std::span<const BYTE> reply);

/// A request, or its answer.
inline bool IsWrite(std::span<const BYTE> pdu) {
    return (pdu[1] & ~kExceptionBit) > ModbusFunction::ReadInputRegisters;
}
bool IsException(std::span<const BYTE> pdu, std::initializer_list<BYTE> codes);
/// A gateway says it in the slave's place. That one may have heard the request, and answer yet.
bool IsGatewaysWord(std::span<const BYTE> pdu);
/// A request to a slave that can't be an answer.
bool IsRequest(std::span<const BYTE> pdu);
/// The echo or the answer to what was `sent` may begin with these bytes, behind those of a driver: the rest is waited
/// for.
bool IsExpected(std::span<const BYTE> arrived, ModbusMode, std::span<const BYTE> sent);

/// Takes the first frame off what has arrived, in either framing, or the noise before it. Empty while neither is whole.
/// The echo of the request last `sent` is a frame, too.
Bytes TakeFrame(Bytes& arrived, ModbusMode, std::span<const BYTE> sent);
