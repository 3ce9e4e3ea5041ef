// A raw register's value between the user's text and the server's. The server takes the first of two registers for
// the low word; a transmitter does that with floats of byte order 1 only, and never with whole numbers.
#pragma once
#include "catalogue/modbustype.h"
#include "platform/base/text.h"
#include "platform/base/types.h"
#include <optional>

inline constexpr int kServersByteOrder = 1;

struct RawFormat {
    ModbusType type;
    bool isHex = false;
    int byteOrder = kServersByteOrder;  ///< the transmitter's code
};

int CountBytes(ModbusType, int textLength);

std::optional<CString> ToServerText(const CString& typed, RawFormat);  ///< nothing for a text that is no such value
CString ToShownText(const CString& servers, RawFormat);

bool IsHexText(const CString&);
// Both leave a text alone that they can't read.
CString ValueHexToDecimal(const CString&);
CString ValueDecimalToHex(const CString&, ModbusType);

std::optional<std::int64_t> ParseWholeNumber(CString, int base = 10);
