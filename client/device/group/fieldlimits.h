// What a field of a command or a register can hold. The servers would cut, wrap or replace the rest without a word.
#pragma once
#include "platform/base/variant.h"

/// 0, or why the item can't hold the value. Small letters of a packed text become capitals.
DWORD FitToField(std::wstring_view itemId, VARIANT& value);
