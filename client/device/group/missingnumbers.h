// Registers that exist only once the owner has entered their numbers, and what a screen says meanwhile.
#pragma once
#include "platform/base/text.h"
#include <span>

bool LacksNumber(const CString& registerName);  ///< false for any other name
/// "Over Modbus this needs a register number in the settings.", and that HART offers it. Empty for no names.
CString GetNumberAdvice(std::span<const CString> registerNames);
