// Between the bytes of a field and a value.
#pragma once
#include "platform/base/variant.h"
#include "server/hart/nodes.h"
#include <span>
#include <string>

/// One byte a character, as texts travel on the line; '?' for what has none.
std::string ToCharacters(std::wstring_view);

/// E_FAIL for an unknown type or too few bytes. `swapWords` exchanges the halves of a float.
HRESULT ValueFromField(LONG dataType, std::span<const BYTE> field, bool swapWords, VARIANT& value);
/// What stands for a value when the transmitter answered without one.
VARIANT Placeholder(LONG dataType);

/// The value in the item's raw type; it fills the field. OPC_E_RANGE for a number that the field can't hold.
HRESULT ValueToField(LONG dataType, const VARIANT& value, std::span<BYTE> field);
