/*
 * Reads and writes the settings of a serial port as items, chosen by selector. A write is checked
 * in full first; then a name goes to Connect or Close, and a number through one BeginDCB and
 * EndDCB pair.
 */
#include "server/core/portitems.h"

bool ReadPortItem(const CSerialPort& port, WORD selector, VARIANT& value) {
    switch (selector) {
        case PortFileName:
            value = port.GetPortName().substr(0, 4);
            return true;
        case PortBaudRate:
            value = LONG(port.GetBaudRate());
            return true;
        case PortParity:
            value = LONG(port.GetParity());
            return true;
        case PortByteSize:
            value = LONG(port.GetByteSize());
            return true;
        case PortStopBits:
            value = LONG(port.GetStopBits());
            return true;
    }
    return false;
}

HRESULT WritePortItem(CSerialPort& port, const COPCSerialPort& node, WORD selector, const VARIANT& value) {
    // Comes first, because Connect refuses an empty name.
    if (IsNoPort(selector, value)) return port.Close();
    if (selector == PortFileName) {
        const CString& name = value.bstrVal;
        // COM3 becomes COM3:, while a name of fewer than 4 characters goes on as it is and Connect
        // refuses it.
        return port.Connect(node, name.size() < 4 || name.ends_with(L':') ? name : name + L':');
    }
    const LONG v = value.lVal;
    const bool valid =
        selector == PortBaudRate   ? v == 1200 || v == 2400 || v == 4800 || v == 9600 || v == 19200 || v == 38400
        : selector == PortByteSize ? v == 7 || v == 8
                                   : (selector == PortParity || selector == PortStopBits) && v >= 0 && v <= 2;
    if (!valid) return E_FAIL;
    // From here on no path may return before EndDCB, or the nesting level would stay raised and
    // later changes would never be applied.
    port.BeginDCB();
    if (selector == PortBaudRate) port.SetBaudRate(DWORD(v));
    if (selector == PortByteSize) port.SetByteSize(BYTE(v));
    if (selector == PortStopBits) port.SetStopBits(BYTE(v));
    if (selector == PortParity) {
        port.SetParity(BYTE(v));
        port.SetParityCheck(v != NOPARITY);
    }
    return port.EndDCB();
}
