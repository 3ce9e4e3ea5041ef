/*
 * Turns a result code into an English sentence. GetErrorText looks for the exact code in a fixed
 * table; when it isn't there, GetDeviceText checks whether the code has the bit pattern of a
 * device's answer and words it from the status inside. The table comes first, so a listed code
 * keeps its own text. The functions share no changing state, so calls from several threads don't
 * disturb each other.
 */
#include "platform/com/errortext.h"
#include "platform/com/opctypes.h"

// S_OK and S_FALSE need their rows as well: they don't match the device pattern and would
// otherwise give E_INVALIDARG. The search stops at the first match, so a second row for a code
// would have no effect.
static constexpr struct {
    HRESULT code;
    const wchar_t* text;
} kTexts[] = {
    {S_OK, L"The operation succeeded."},
    {S_FALSE, L"The operation succeeded in part."},
    {E_NOTIMPL, L"The server doesn't offer this operation."},
    {E_NOINTERFACE, L"The object doesn't offer this interface."},
    {E_POINTER, L"A result was asked for without a place for it."},
    {E_ABORT, L"The operation was cancelled."},
    {E_FAIL, L"The operation failed."},
    {E_UNEXPECTED, L"The server met an unexpected state."},
    {E_ACCESSDENIED, L"Access is denied."},
    {E_OUTOFMEMORY, L"The server has no memory left for the operation."},
    {E_INVALIDARG, L"An argument of the operation isn't valid."},
    {DISP_E_TYPEMISMATCH, L"The value can't be converted to the item's data type."},
    {DISP_E_OVERFLOW, L"The value is out of the range of the item's data type."},
    {CLASS_E_NOAGGREGATION, L"The class can't be part of another object."},
    {REGDB_E_CLASSNOTREG, L"The server isn't registered."},
    {CO_E_CLASSSTRING, L"The server's name isn't registered."},
    {CO_E_SERVER_EXEC_FAILURE, L"The server couldn't be started."},
    {CO_E_SERVER_STOPPING, L"The server is ending."},
    {RPC_E_DISCONNECTED, L"The server has gone."},
    {RPC_E_FAULT, L"The server failed inside the operation."},
    {RPC_E_INVALID_DATA, L"The server and its client don't understand each other."},
    {RPC_E_TIMEOUT, L"The server didn't answer in time."},
    {CONNECT_E_NOCONNECTION, L"The client has no connection for notifications."},
    {CONNECT_E_CANNOTCONNECT, L"The client can't take these notifications."},
    {OPC_E_INVALIDHANDLE, L"The handle isn't valid."},
    {OPC_E_BADTYPE, L"The server can't convert between the item's data type and the one asked for."},
    {OPC_E_PUBLIC, L"The operation isn't possible on a public group."},
    {OPC_E_BADRIGHTS, L"The item's access rights don't allow the operation."},
    {OPC_E_UNKNOWNITEMID, L"The server doesn't know the item."},
    {OPC_E_INVALIDITEMID, L"The item ID isn't valid."},
    {OPC_E_INVALIDFILTER, L"The filter isn't valid."},
    {OPC_E_UNKNOWNPATH, L"The server doesn't know the item's access path."},
    {OPC_E_RANGE, L"The value is out of range."},
    {OPC_E_DUPLICATENAME, L"The group name is in use."},
    {OPC_S_UNSUPPORTEDRATE, L"The server took the nearest update rate that it supports."},
    {OPC_S_CLAMP, L"The value was accepted and clamped."},
    {OPC_S_INUSE, L"The object is still in use."},
    {OPC_E_INVALIDCONFIGFILE, L"The server's configuration file isn't valid."},
    {OPC_E_NOTFOUND, L"The object wasn't found."},
    {OPC_E_INVALID_PID, L"The item doesn't have the property."},
};

/// The codes with which items of a device are answered carry its status in their low bits; bit 30 set: no good answer.
static bool GetDeviceText(HRESULT error, CString& text) {
    const DWORD status = DWORD(error) & 0x7FFF;
    const bool isGood = !(DWORD(error) & 0x40000000);
    // Bit 30 and the low 15 bits are left out of the comparison. 0x00048012 and 0x40048012 both
    // pass with the status 0x0012; 0x80048012 fails, since bit 31 has to be clear.
    if ((DWORD(error) & 0xBFFF8000) != 0x00048000) return false;
    // A status other than 0 is shown even when bit 30 is set. Only for status 0 does that bit
    // choose the sentence: 0x00048000 has answered, 0x40048000 gave no valid answer.
    text = status ? Format(L"The device answered with the status %04X.", status)
                  : CString(isGood ? L"The device answered." : L"The device gave no valid answer.");
    return true;
}

HRESULT GetErrorText(HRESULT error, CString& text) {
    for (const auto& t : kTexts)
        if (t.code == error) {
            text = t.text;
            return S_OK;
        }
    // With E_INVALIDARG, text is left as it was.
    return GetDeviceText(error, text) ? S_OK : E_INVALIDARG;
}
