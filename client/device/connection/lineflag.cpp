/*
 * Adds a single item to a group of its own and reads it on demand; when a step of the constructor
 * fails, m_io stays null and IsOn answers false.
 */
#include "client/device/connection/lineflag.h"

LineFlag::LineFlag(CComPtr<IOPCServer> server, const CString& itemId) {
    CComPtr<IOPCItemMgt> items;
    std::vector<OPCITEMRESULT> added;
    std::vector<HRESULT> errors;
    if (FAILED(server->AddGroup({}, false, 1000, 0, nullptr, nullptr, 0, nullptr, nullptr, &items))) return;
    const OPCITEMDEF item{L"", itemId, false};
    // AddItems can succeed as a call while its item is refused, so the item's own error is checked
    // too.
    if (FAILED(items->AddItems({&item, 1}, added, errors)) || errors.size() != 1 || FAILED(errors[0])) return;
    m_item = added.at(0).hServer;
    items->QueryInterface(&m_io);
}
bool LineFlag::IsOn() const {
    std::vector<OPCITEMSTATE> states;
    std::vector<HRESULT> errors;
    VARIANT on;
    return m_io && SUCCEEDED(m_io->Read(OPC_DS_DEVICE, {&m_item, 1}, states, errors)) && states.size() == 1 &&
           SUCCEEDED(VariantChangeType(on, states[0].vDataValue, VT_I4)) && on.lVal != 0;
}
