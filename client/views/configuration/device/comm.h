#pragma once
#include "client/device/kinds/groupbase.h"

namespace CommDialog {
enum Id : int {
    ProtocolBox = 1439,
    AsciiButton = 1419,
    RtuButton = 1262,
    HartButton = 1263,
    PrinterButton = 1264,
    BaudRateBox = 1440,
    Baud1200 = 1270,
    Baud2400,
    Baud4800,
    Baud9600,
    Baud19200,
    Baud38400,
    ParityBox = 1441,
    NoParity = 1266,
    OddParity,
    EvenParity,
    StopBitsBox = 1063,
    OneStopBit = 1065,
    TwoStopBits,
    TypicalHart = 1397,
};
}  // namespace CommDialog

inline constexpr KindFacts kConfigCommKind{L"485COMM"};
using ConfigCommGroup = GroupOf<kConfigCommKind, INothing, class QorGroupConfigComm, class HartQorGroupConfigComm>;
