/*
 * Routes the server's own items by command: DevicePolling leads to the search for a transmitter,
 * PortSettings to the generic port items and the HART selectors beside them. Reading offers a
 * selector to ReadPortItem first and fills in what that doesn't take; writing picks out its two
 * HART selectors first and passes on the others.
 */
#include "server/hart/serveritems.h"
#include "server/core/portitems.h"

namespace {
/// E_FAIL for a text that isn't a polling address, a tag for example.
HRESULT IdentifyByAddress(CLoopgateSerialIO& serial, const CString& text) {
    // With three digits at most std::stoi can't overflow: "015" gives 15, "16" fails the range
    // check below, and "FT-101" becomes -1.
    const bool number = !text.empty() && text.size() <= 3 && text.find_first_not_of(L"0123456789") == text.npos;
    const int address = number ? std::stoi(text) : -1;
    return address >= 0 && address <= 15 ? serial.IdentifyByPollingAddress(BYTE(address)) : E_FAIL;
}

HRESULT WriteIdentifyItem(CLoopgateSerialIO& serial, WORD selector, const VARIANT& value) {
    if (selector == PollAddress) return IdentifyByAddress(serial, value.bstrVal);
    if (selector == PollTag) return serial.IdentifyByTag(value.bstrVal);
    // The range is checked on the LONG, before the cast: 256 cut to a BYTE would pass for address
    // 0.
    const bool address = selector == ShortAddress && value.lVal >= 0 && value.lVal <= 15;
    return address ? serial.SetPollingAddress(BYTE(value.lVal)) : E_FAIL;
}

VARIANT ReadIdentifyItem(const CLoopgateSerialIO& serial, WORD selector) {
    if (selector == PollAddress || selector == PollTag) return serial.GetIdentifyResult();
    return LONG(selector == ShortAddress ? serial.GetPollingAddress() : 0);
}
}  // namespace

VARIANT ReadServerItem(const CLoopgateSerialIO& serial, WORD command, WORD selector) {
    if (command == DevicePolling) return ReadIdentifyItem(serial, selector);
    VARIANT value = LONG(0);
    // IsSilent isn't filled in here, as CLoopgateTag::ReadServerItem answers it before it comes
    // this far.
    if (command == PortSettings && !ReadPortItem(serial, selector, value)) {
        if (selector == MasterMode) value = LONG(serial.IsPrimary());
        if (selector == ConverterTogglesRTS) value = LONG(serial.GetConverterTogglesRTS());
    }
    return value;
}

HRESULT WriteServerItem(CLoopgateSerialIO& serial, CLoopgatePort& port, WORD command, WORD selector,
                        const VARIANT& value) {
    if (command == DevicePolling) return WriteIdentifyItem(serial, selector, value);
    if (command != PortSettings) return E_FAIL;
    if (selector != MasterMode && selector != ConverterTogglesRTS) return WritePortItem(serial, port, selector, value);
    if (value.lVal != 0 && value.lVal != 1) return E_FAIL;
    // The mode goes to the port's node, where IsPrimary looks it up.
    if (selector == MasterMode)
        port.SetMasterMode(DWORD(value.lVal));
    else
        serial.SetConverterTogglesRTS(value.lVal != 0);
    return S_OK;
}
