#pragma once

/// What the transmitter's RS-485 port speaks.
namespace PortProtocol {
enum : int { Hart = 1, Rtu, Ascii, Printer };
constexpr bool IsModbus(int protocol) { return protocol == Rtu || protocol == Ascii; }
}  // namespace PortProtocol
/// What prints there.
namespace PrinterKind {
enum : int { Generic = 3, Terminal };
}
