// The server's own items for the settings of a serial port, by their selector in the configuration database.
#pragma once
#include "platform/base/variant.h"
#include "server/core/serialport.h"

enum PortItem : WORD { PortFileName = 0, PortBaudRate = 4, PortParity = 7, PortByteSize = 8, PortStopBits = 9 };

/// Written to PortFileName, an empty name gives the port up: when the call comes back, others can open it.
inline bool IsNoPort(WORD selector, const VARIANT& value) {
    return selector == PortFileName && value.vt == VT_BSTR && value.bstrVal.empty();
}
/// False for a selector that isn't one of these.
bool ReadPortItem(const CSerialPort&, WORD selector, VARIANT& value);
/// E_FAIL for a value out of range or an unknown selector, before the port is touched. The caller holds the port's
/// lock.
HRESULT WritePortItem(CSerialPort&, const COPCSerialPort& node, WORD selector, const VARIANT& value);
