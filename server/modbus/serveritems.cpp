/*
 * Serves the items that belong to the server instead of a slave's registers. The item set picks
 * the handler: the direct transaction, the search for slaves, or the port's settings, where the
 * transmission mode is added to the common port items. The selector is the item's register number.
 */
#include "server/modbus/serveritems.h"
#include "server/core/portitems.h"

namespace {
enum : WORD { PollAddress = 0, TransmissionMode = 10, SlaveAddress = 15 };  // selectors besides PortItem's

/// Of the line; without one, of the first device.
BYTE SlaveOn(const CBusgatePort& port, const CBusgateSerialIO& serial) {
    if (serial.GetSlaveAddress()) return serial.GetSlaveAddress();
    const auto slaves = port.GetSlaves();
    // Address 1 stands in when the port has no devices, so a direct transaction still has a slave
    // to go to.
    return slaves.empty() ? BYTE(1) : slaves.front()->GetAddress();
}

HRESULT WritePortSetting(CBusgateSerialIO& serial, CBusgatePort& port, WORD selector, const VARIANT& value) {
    if (selector != TransmissionMode) return WritePortItem(serial, port, selector, value);
    const HRESULT h = serial.SetProtocolMode(DWORD(value.lVal));
    // Stored only after the mode was accepted: Connect passes the cookie to SetProtocolMode and
    // gives up if it is refused.
    if (SUCCEEDED(h)) port.SetCookie(DWORD(value.lVal));  // outlives a change of the port
    return h;
}

HRESULT WritePolling(CBusgateSerialIO& serial, WORD selector, const VARIANT& value) {
    VARIANT address;
    if (FAILED(VariantChangeType(address, value, VT_I4))) return E_FAIL;  // a tag, for example
    // The scan runs within this write and uses the line; its result is then read under the same
    // selector.
    if (selector == PollAddress) return serial.ScanSlave(address.lVal);
    return selector == SlaveAddress ? serial.SetSlaveAddress(address.lVal) : E_FAIL;
}
}  // namespace

VARIANT ReadServerItem(CBusgateSerialIO& serial, ServerItemSet set, WORD selector) {
    if (set == ModbusIOItems) return serial.GetModbusIO().Get(selector);
    // Stays 0 if no branch below knows the selector.
    VARIANT value = LONG(0);
    if (set == DevicePollingItems) {
        if (selector == PollAddress) value = serial.GetScanResult();
        if (selector == SlaveAddress) value = LONG(serial.GetSlaveAddress());
    } else if (!ReadPortItem(serial, selector, value) && selector == TransmissionMode) {
        value = LONG(serial.GetProtocolMode());
    }
    return value;
}

HRESULT WriteServerItem(CBusgateSerialIO& serial, CBusgatePort& port, ServerItemSet set, WORD selector,
                        const VARIANT& value) {
    if (set == ModbusIOItems) return serial.GetModbusIO().Set(selector, value, serial, SlaveOn(port, serial));
    if (set == DevicePollingItems) return WritePolling(serial, selector, value);
    VARIANT plain = value;
    // The port's name stays text. All else becomes VT_I4 here, since the setting is taken from
    // lVal.
    if (selector != PortFileName && FAILED(VariantChangeType(plain, value, VT_I4))) return E_FAIL;
    return WritePortSetting(serial, port, selector, plain);
}
