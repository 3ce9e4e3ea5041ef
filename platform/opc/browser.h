// The address space as clients browse it, and the properties of its items.
#pragma once
#include "platform/com/opcserver.h"
#include "platform/opc/component.h"

/// A part of the server object, which has one browse position.
class COPCBrowser : public IOPCBrowseServerAddressSpace, public IOPCItemProperties {
public:
    HRESULT QueryOrganization(OPCNAMESPACETYPE&) override;
    HRESULT ChangeBrowsePosition(OPCBROWSEDIRECTION, const CString& name) override;
    /// S_FALSE when nothing fits. The filter is a pattern: "*", "?", "#" for a digit, "[a-z]", "[!a-z]".
    HRESULT BrowseOPCItemIDs(OPCBROWSETYPE, const CString& filter, VARTYPE, DWORD accessRights,
                             std::vector<CString>& names) override;
    HRESULT GetItemID(const CString& name, CString& itemID) override;
    HRESULT BrowseAccessPaths(const CString& itemID, std::vector<CString>& paths) override;

    HRESULT QueryAvailableProperties(const CString& itemID, std::vector<DWORD>& ids, std::vector<CString>& descriptions,
                                     std::vector<VARTYPE>& dataTypes) override;
    /// Value, quality and time stamp come from the device.
    HRESULT GetItemProperties(const CString& itemID, std::span<const DWORD> ids, std::vector<VARIANT>& data,
                              std::vector<HRESULT>& errors) override;
    HRESULT LookupItemIDs(const CString& itemID, std::span<const DWORD> ids, std::vector<CString>& itemIDs,
                          std::vector<HRESULT>& errors) override;

protected:
    virtual COPCComponent& GetComponent() const = 0;

private:
    const COPCMemoryBranch& GetPosition() const;
    mutable std::mutex m_positionLock;
    const COPCMemoryBranch* m_position = nullptr;  // null: the root
};
