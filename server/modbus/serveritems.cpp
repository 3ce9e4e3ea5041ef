#include "server/modbus/serveritems.h"
#include "server/core/portitems.h"

namespace {
/// Of the line; without one, of the first device.
BYTE SlaveOn(const CBusgatePort& port, const CBusgateSerialIO& serial) {
    if (serial.GetSlaveAddress()) return serial.GetSlaveAddress();
    const auto slaves = port.GetSlaves();
    return slaves.empty() ? BYTE(1) : slaves.front()->GetAddress();
}

HRESULT WritePortSetting(CBusgateSerialIO& serial, CBusgatePort& port, WORD selector, const VARIANT& value) {
    if (selector != TransmissionMode) return WritePortItem(serial, port, selector, value);
    const HRESULT h = serial.SetProtocolMode(DWORD(value.lVal));
    if (SUCCEEDED(h)) port.SetCookie(DWORD(value.lVal));  // outlives a change of the port
    return h;
}

HRESULT WritePolling(CBusgateSerialIO& serial, WORD selector, const VARIANT& value) {
    VARIANT address;
    if (FAILED(VariantChangeType(address, value, VT_I4))) return E_FAIL;  // a tag, for example
    if (selector == PollAddress) return serial.ScanSlave(address.lVal);
    return selector == SlaveAddress ? serial.SetSlaveAddress(address.lVal) : E_FAIL;
}
}  // namespace

HRESULT ReadServerItem(CBusgateSerialIO& serial, ServerItemSet set, WORD selector, VARIANT& value) {
    value = LONG(0);
    if (set == ModbusIOItems)
        value = serial.GetModbusIO().Get(selector);
    else if (set == DevicePollingItems && selector == PollAddress)
        value = serial.GetScanResult();
    else if (set == DevicePollingItems && selector == SlaveAddress)
        value = LONG(serial.GetSlaveAddress());
    else if (set == SerialPortItems && selector == TransmissionMode)
        value = LONG(serial.GetProtocolMode());
    else if (set == SerialPortItems)
        ReadPortItem(serial, selector, value);
    return S_OK;
}

HRESULT WriteServerItem(CBusgateSerialIO& serial, CBusgatePort& port, ServerItemSet set, WORD selector,
                        const VARIANT& value) {
    if (set == ModbusIOItems) return serial.GetModbusIO().Set(selector, value, serial, SlaveOn(port, serial));
    if (set == DevicePollingItems) return WritePolling(serial, selector, value);
    VARIANT plain = value;
    if (selector != PortFileName && FAILED(VariantChangeType(plain, value, VT_I4))) return E_FAIL;
    return WritePortSetting(serial, port, selector, plain);
}
