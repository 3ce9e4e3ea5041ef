// A group's items: adding, changing, listing them.
#include "platform/opc/addressspace.h"
#include "platform/opc/enumerator.h"
#include "platform/opc/group.h"

COPCItem COPCGroupItem::Get(OPCSource source) const {
    return {tag, definition.hClient, definition.vtRequestedDataType, source};
}

// Leaves refreshed alone, for scans and cached refreshes come through here too; COPCGroup::SetTold
// sets it after a device refresh.
void COPCGroupItem::SetTold(const OPCITEMSTATE& state) {
    isTold = true;
    quality = state.wQuality;
    value = state.vDataValue;
}

/// Whether values of one type can be had in the other at all.
static bool AreConvertible(VARTYPE from, VARTYPE to) {
    // Tries it out on a sample: for an array of VT_I4 it makes a VT_I4 zero, wraps it in an array
    // of one and converts that. Text to number passes, as the sample is a written zero, though a
    // later text may still fail.
    const VARTYPE element = VARTYPE(from & ~VT_ARRAY);
    VARIANT value;
    if (FAILED(VariantChangeType(value, VARIANT(0), element))) return false;
    if (from & VT_ARRAY) value = VARIANT::Array(element, {value});
    return SUCCEEDED(VariantChangeType(value, value, to));
}

// Needs no lock, as it reads nothing but the component. The canonical type and the access rights
// are filled in before the type check, so the result holds them with OPC_E_BADTYPE too; if GetTag
// fails, they stay empty.
HRESULT COPCGroup::MakeItem(const OPCITEMDEF& definition, COPCGroupItem& item, OPCITEMRESULT& result) const {
    if (const HRESULT h = m_component->GetAddressSpace().GetTag(definition.szItemID, item.tag); FAILED(h)) return h;
    item.definition = definition;
    result.vtCanonicalDataType = item.tag->GetCanonicalDataType();
    result.dwAccessRights = item.tag->GetAccessRights();
    const VARTYPE wanted = definition.vtRequestedDataType;
    return wanted == VT_EMPTY || AreConvertible(result.vtCanonicalDataType, wanted) ? S_OK : OPC_E_BADTYPE;
}
HRESULT COPCGroup::ValidateItems(std::span<const OPCITEMDEF> definitions, std::vector<OPCITEMRESULT>& results,
                                 std::vector<HRESULT>& errors) {
    HRESULT all = S_OK;
    results.assign(definitions.size(), {});
    errors.assign(definitions.size(), S_OK);
    for (std::size_t i = 0; i < definitions.size(); ++i) {
        // The item is thrown away, and hServer stays 0 in the result.
        COPCGroupItem item;
        errors[i] = MakeItem(definitions[i], item, results[i]);
        if (FAILED(errors[i])) all = S_FALSE;
    }
    return all;
}
HRESULT COPCGroup::AddItems(std::span<const OPCITEMDEF> definitions, std::vector<OPCITEMRESULT>& results,
                            std::vector<HRESULT>& errors) {
    HRESULT all = S_OK;
    results.assign(definitions.size(), {});
    errors.assign(definitions.size(), S_OK);
    std::lock_guard held(m_lock);
    if (m_isClosed) return E_FAIL;
    for (std::size_t i = 0; i < definitions.size(); ++i) {
        COPCGroupItem item;
        errors[i] = MakeItem(definitions[i], item, results[i]);
        // Handles count up for accepted items alone and aren't used again: after 4, three
        // definitions with a bad second one get 5 and 6.
        if (SUCCEEDED(errors[i]))
            m_items[results[i].hServer = ++m_lastHandle] = std::move(item);
        else
            all = S_FALSE;
    }
    // The prepared device read lacks the new items; Scan must set it up again.
    m_scanIsOld = true;
    ScanNow();
    return all;
}

HRESULT COPCGroup::RemoveItems(std::span<const OPCHANDLE> handles, std::vector<HRESULT>& errors) {
    return ForEach(handles, errors, [&](Items::iterator at, std::size_t) {
        // A handle given twice fails the second time with OPC_E_INVALIDHANDLE. Should a scan under
        // way still bring a value, TellChanges finds no item and skips it.
        m_items.erase(at);
        m_scanIsOld = true;
        return S_OK;
    });
}
HRESULT COPCGroup::SetActiveState(std::span<const OPCHANDLE> handles, BOOL active, std::vector<HRESULT>& errors) {
    return ForEach(handles, errors, [&](Items::iterator at, std::size_t) {
        COPCGroupItem& item = at->second;
        m_scanIsOld = true;
        // An item that is active already keeps isTold, so its value isn't told again. The thread
        // that ScanNow wakes needs this lock, so it sees bActive as set below.
        if (active && !item.definition.bActive) {
            item.isTold = false;
            ScanNow();
        }
        item.definition.bActive = active;
        return S_OK;
    });
}
HRESULT COPCGroup::SetClientHandles(std::span<const OPCHANDLE> handles, std::span<const OPCHANDLE> clientHandles,
                                    std::vector<HRESULT>& errors) {
    return ForEach(handles, errors, [&](Items::iterator at, std::size_t i) {
        at->second.definition.hClient = clientHandles[i];
        m_scanIsOld = true;
        return S_OK;
    });
}
HRESULT COPCGroup::SetDatatypes(std::span<const OPCHANDLE> handles, std::span<const VARTYPE> types,
                                std::vector<HRESULT>& errors) {
    return ForEach(handles, errors, [&](Items::iterator at, std::size_t i) {
        COPCGroupItem& item = at->second;
        // VT_EMPTY asks for no particular type and needs no check. A refused type leaves the item
        // as it was, and ForEach makes the whole call S_FALSE.
        if (types[i] != VT_EMPTY && !AreConvertible(item.tag->GetCanonicalDataType(), types[i])) return OPC_E_BADTYPE;
        item.definition.vtRequestedDataType = types[i];
        m_scanIsOld = true;
        return S_OK;
    });
}

HRESULT COPCGroup::CreateEnumerator(OutInterface out) {
    // A snapshot, in order of the handles; later changes to the group don't show in it.
    std::vector<OPCITEMATTRIBUTES> all;
    {
        std::lock_guard held(m_lock);
        if (m_isClosed) return E_FAIL;
        for (auto& [handle, item] : m_items) {
            const OPCITEMDEF& d = item.definition;
            all.push_back({d.szAccessPath, d.szItemID, d.bActive, d.hClient, handle, item.tag->GetAccessRights(),
                           d.vtRequestedDataType, item.tag->GetCanonicalDataType()});
        }
    }
    CComPtr<COPCEnumerator<IEnumOPCItemAttributes, OPCITEMATTRIBUTES>> enumerator;
    CreateObject(&enumerator, std::move(all));
    return out = enumerator.get();
}
