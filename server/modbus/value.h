// Between registers and values. Only bytes and numbers: no item, no line.
#pragma once
#include "catalogue/modbustype.h"
#include "platform/base/variant.h"
#include <span>
#include <vector>

struct RegisterFormat {
    ModbusType type = ModbusType::UInt16;
    WORD stringLength = 0;
    bool wordSwap = false;  ///< the first register of a 32-bit value holds the low word
    bool bitField = false;  ///< the value is some bits of one register
    BYTE bitOffset = 0, bitCount = 0;

    /// Registers that one value fills; 0 for an unknown type.
    WORD RegisterCount() const;
};

/// As the item offers it: VT_EMPTY for an unknown type.
VARTYPE TypeOfValue(ModbusType, bool inArray);

/// One value out of RegisterCount() registers (or one bit).
HRESULT ValueFromRegisters(const RegisterFormat&, VARTYPE type, std::span<const WORD> words, VARIANT& value);
/// What doesn't fit into the registers is refused, not cut.
HRESULT ValueToRegisters(const RegisterFormat&, const VARIANT& value, std::span<WORD> words);
