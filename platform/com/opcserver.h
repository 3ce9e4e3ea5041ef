// The interfaces of an OPC server object.
#pragma once
#include "platform/com/opctypes.h"
#include <span>

struct IOPCServer : virtual IUnknown {
    static constexpr IID iid{"39C13A4D-011E-11D0-9675-0020AFD8ADB3"};
    /// An empty name asks the server for one; null pointers take the defaults or leave a result out.
    virtual HRESULT AddGroup(const CString& name, BOOL active, DWORD requestedRate, OPCHANDLE hClientGroup,
                             const LONG* timeBias, const float* percentDeadband, LCID lcid, OPCHANDLE* hServerGroup,
                             DWORD* revisedRate, OutInterface group) {
        // Three kinds of pointer meet here: timeBias and percentDeadband are optional inputs sent
        // behind a flag, hServerGroup and revisedRate are optional results, and group carries the
        // wanted interface out and the object back.
        return Call<&IOPCServer::AddGroup>(name, active, requestedRate, hClientGroup, timeBias, percentDeadband, lcid,
                                           hServerGroup, revisedRate, group);
    }
    // The language comes with the call; the method of the same name in IOPCCommon has no lcid and
    // by OPC convention goes by the locale set there.
    virtual HRESULT GetErrorString(HRESULT error, LCID lcid, CString& text) {
        return Call<&IOPCServer::GetErrorString>(error, lcid, text);
    }
    // A group that exists but lacks the interface asked for ends in E_NOINTERFACE, so that code
    // says nothing about the name.
    virtual HRESULT GetGroupByName(const CString& name, OutInterface group) {
        return Call<&IOPCServer::GetGroupByName>(name, group);
    }
    // In a remote call the caller's struct is first reset to its defaults, and the default of
    // dwServerState is OPC_STATUS_RUNNING. Check the returned HRESULT before believing the state.
    virtual HRESULT GetStatus(OPCSERVERSTATUS& status) { return Call<&IOPCServer::GetStatus>(status); }
    // Takes the server's handle as AddGroup gave it, not the client's hClientGroup; both are
    // OPCHANDLE, so a mix-up compiles.
    virtual HRESULT RemoveGroup(OPCHANDLE hServerGroup, BOOL force) {
        return Call<&IOPCServer::RemoveGroup>(hServerGroup, force);
    }
    /// The enumerator gives the names: IEnumString.
    virtual HRESULT CreateGroupEnumerator(OPCENUMSCOPE scope, OutInterface enumerator) {
        return Call<&IOPCServer::CreateGroupEnumerator>(scope, enumerator);
    }
};

// By OPC convention the locale and the client name are kept per client, so an implementation
// stores them in the server object and not globally.
struct IOPCCommon : virtual IUnknown {
    static constexpr IID iid{"F31DFDE2-07B6-11D2-B2D8-0060083BA1FB"};
    virtual HRESULT SetLocaleID(LCID lcid) { return Call<&IOPCCommon::SetLocaleID>(lcid); }
    virtual HRESULT GetLocaleID(LCID& lcid) { return Call<&IOPCCommon::GetLocaleID>(lcid); }
    virtual HRESULT QueryAvailableLocaleIDs(std::vector<LCID>& ids) {
        return Call<&IOPCCommon::QueryAvailableLocaleIDs>(ids);
    }
    virtual HRESULT GetErrorString(HRESULT error, CString& text) {
        return Call<&IOPCCommon::GetErrorString>(error, text);
    }
    virtual HRESULT SetClientName(const CString& name) { return Call<&IOPCCommon::SetClientName>(name); }
};

/// The browse position belongs to the server object.
struct IOPCBrowseServerAddressSpace : virtual IUnknown {
    static constexpr IID iid{"39C13A4F-011E-11D0-9675-0020AFD8ADB3"};
    virtual HRESULT QueryOrganization(OPCNAMESPACETYPE& type) {
        return Call<&IOPCBrowseServerAddressSpace::QueryOrganization>(type);
    }
    // Moves the position that BrowseOPCItemIDs starts from, so the order of the calls matters, and
    // two users of one server object move each other's position.
    virtual HRESULT ChangeBrowsePosition(OPCBROWSEDIRECTION direction, const CString& name) {
        return Call<&IOPCBrowseServerAddressSpace::ChangeBrowsePosition>(direction, name);
    }
    // By OPC convention a branch or leaf name holds for the current position; pass it to GetItemID
    // before moving on to get the id that AddItems takes.
    virtual HRESULT BrowseOPCItemIDs(OPCBROWSETYPE type, const CString& filter, VARTYPE dataType, DWORD accessRights,
                                     std::vector<CString>& names) {
        return Call<&IOPCBrowseServerAddressSpace::BrowseOPCItemIDs>(type, filter, dataType, accessRights, names);
    }
    virtual HRESULT GetItemID(const CString& name, CString& itemId) {
        return Call<&IOPCBrowseServerAddressSpace::GetItemID>(name, itemId);
    }
    virtual HRESULT BrowseAccessPaths(const CString& itemId, std::vector<CString>& paths) {
        return Call<&IOPCBrowseServerAddressSpace::BrowseAccessPaths>(itemId, paths);
    }
};

struct IOPCItemProperties : virtual IUnknown {
    static constexpr IID iid{"39C13A72-011E-11D0-9675-0020AFD8ADB3"};
    // Three parallel results: place i of each describes one property. None is a span, so the
    // implementation itself has to keep them equally long.
    virtual HRESULT QueryAvailableProperties(const CString& itemId, std::vector<DWORD>& ids,
                                             std::vector<CString>& descriptions, std::vector<VARTYPE>& dataTypes) {
        return Call<&IOPCItemProperties::QueryAvailableProperties>(itemId, ids, descriptions, dataTypes);
    }
    // data[i] and errors[i] answer ids[i], so one unknown property needn't spoil the rest.
    virtual HRESULT GetItemProperties(const CString& itemId, std::span<const DWORD> ids, std::vector<VARIANT>& data,
                                      std::vector<HRESULT>& errors) {
        return Call<&IOPCItemProperties::GetItemProperties>(itemId, ids, data, errors);
    }
    virtual HRESULT LookupItemIDs(const CString& itemId, std::span<const DWORD> ids, std::vector<CString>& itemIds,
                                  std::vector<HRESULT>& errors) {
        return Call<&IOPCItemProperties::LookupItemIDs>(itemId, ids, itemIds, errors);
    }
};

struct IPersist : virtual IUnknown {
    static constexpr IID iid{"0000010C-0000-0000-C000-000000000046"};
    virtual HRESULT GetClassID(CLSID& clsid) { return Call<&IPersist::GetClassID>(clsid); }
};

struct OPCEVENTSERVERSTATUS {
    FILETIME ftStartTime, ftCurrentTime, ftLastUpdateTime;
    OPCSERVERSTATE dwServerState = OPC_STATUS_RUNNING;
    WORD wMajorVersion = 0, wMinorVersion = 0, wBuildNumber = 0;
    CString szVendorInfo;
    auto fields() {
        return std::tie(ftStartTime, ftCurrentTime, ftLastUpdateTime, dwServerState, wMajorVersion, wMinorVersion,
                        wBuildNumber, szVendorInfo);
    }
};
struct IOPCEventServer : virtual IUnknown {
    static constexpr IID iid{"65168851-5783-11D1-84A0-00608CB8A7E9"};
    virtual HRESULT GetStatus(OPCEVENTSERVERSTATUS& status) { return Call<&IOPCEventServer::GetStatus>(status); }
};

/// The client's side: the server is about to end.
struct IOPCShutdown : virtual IUnknown {
    static constexpr IID iid{"F31DFDE1-07B6-11D2-B2D8-0060083BA1FB"};
    // The server calls and the client serves, as with IOPCDataCallback.
    virtual HRESULT ShutdownRequest(const CString& reason) { return Call<&IOPCShutdown::ShutdownRequest>(reason); }
};
