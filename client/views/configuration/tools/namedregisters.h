#pragma once
#include "client/device/kinds/groupbase.h"

namespace NamedRegistersDialog {
enum Id : int {
    RegisterBox = 1460,
    RegisterAddress = 1127,
    NewValue = 1125,
    RegisterName = 1126,
    RegisterValue = 1124,
    RegisterReadOnly = 1455,
    RegisterWriteOnly = 1456,
    RegisterReadWrite = 1462,
    RegisterType = 1459,
    ReadRegister = 1564,
    WriteRegister = 1562,
    CoilBox = 1461,
    CoilAddress = 1130,
    CoilName = 1128,
    CoilState = 1742,
    CoilReadOnly = 1457,
    CoilWriteOnly = 1458,
    CoilReadWrite = 1463,
    ReadCoil = 1566,
    SetCoil = 1563,
    ClearCoil = 1132,
    PortWarning = 1424,
};
}  // namespace NamedRegistersDialog

inline constexpr KindFacts kConfigModbusKind{L"MODBUS", Modbus};
using ConfigModbusGroup = GroupOf<kConfigModbusKind, INothing, NoGroup>;  ///< its page brings the items
