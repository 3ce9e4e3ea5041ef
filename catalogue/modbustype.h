#pragma once

/// What a register holds, or several together. The codes are those of the Modbus server's database and items.
enum class ModbusType : unsigned { Bool = 1, Int16 = 3, Int32 = 4, UInt16 = 7, UInt32 = 8, Float = 10, String = 16 };
