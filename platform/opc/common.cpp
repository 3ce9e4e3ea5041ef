#include "platform/opc/common.h"
#include "platform/base/resource.h"
#include <algorithm>

namespace {
constexpr ResourceText kTexts[] = {
    {DWORD(OPC_E_INVALIDHANDLE), L"The handle is invalid."},
    {DWORD(OPC_E_BADTYPE), L"The value can't be converted between the requested data type and the item's own."},
    {DWORD(OPC_E_PUBLIC), L"The operation can't be done on a public group."},
    {DWORD(OPC_E_BADRIGHTS), L"The item's access rights do not allow the operation."},
    {DWORD(OPC_E_UNKNOWNITEMID), L"The server has no item of this name."},
    {DWORD(OPC_E_INVALIDITEMID), L"The item ID doesn't have the form that the server expects."},
    {DWORD(OPC_E_INVALIDFILTER), L"The filter text is not valid."},
    {DWORD(OPC_E_UNKNOWNPATH), L"The server doesn't know the item's access path."},
    {DWORD(OPC_E_RANGE), L"The value is out of range."},
    {DWORD(OPC_E_DUPLICATENAME), L"The name is already in use."},
    {DWORD(OPC_S_UNSUPPORTEDRATE), L"The server uses the closest rate that it supports."},
    {DWORD(OPC_S_CLAMP), L"The value was accepted, but the output was clamped."},
    {DWORD(OPC_S_INUSE), L"The object is still in use."},
    {DWORD(OPC_E_INVALIDCONFIGFILE), L"The server's configuration file is not valid."},
    {DWORD(OPC_E_NOTFOUND), L"The object was not found."},
    {DWORD(OPC_E_INVALID_PID), L"The item doesn't have this property."},
    {DWORD(S_OK), L"The operation succeeded."},
    {DWORD(S_FALSE), L"The operation succeeded in part."},
};
const Module kOPC(L"opc", kTexts);
constexpr LCID kLocales[] = {0x0409, 0x0400, 0x0800};  // English, and what user and system prefer
}  // namespace

HRESULT COPCCommon::SetLocaleID(LCID locale) {
    if (std::find(std::begin(kLocales), std::end(kLocales), locale) == std::end(kLocales)) return E_INVALIDARG;
    m_locale = locale;
    return S_OK;
}
HRESULT COPCCommon::GetLocaleID(LCID& locale) {
    locale = m_locale;
    return S_OK;
}
HRESULT COPCCommon::QueryAvailableLocaleIDs(std::vector<LCID>& locales) {
    locales.assign(std::begin(kLocales), std::end(kLocales));
    return S_OK;
}
HRESULT COPCCommon::GetErrorString(HRESULT error, CString& text) {
    text = error == S_OK || error == S_FALSE ? kOPC.Find(DWORD(error)) : SystemMessage(DWORD(error));
    return text.empty() ? E_INVALIDARG : S_OK;
}
