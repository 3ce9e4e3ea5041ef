// The Data Access server object: one for each client.
#pragma once
#include "platform/opc/browser.h"
#include "platform/opc/grouplist.h"
#include "platform/opc/serverbase.h"

// Gives one client its groups, browsing and status on top of the shared server base. The component
// pointer starts out empty, and GetComponent dereferences it unchecked, so FinalConstruct has to
// succeed before anything uses the component.
class COPCServer : public COPCServerBase, public COPCBrowser, public IOPCServer {
public:
    explicit COPCServer(const CLSID& clsid) : COPCServerBase(clsid, OPCClient::DataAccess) {}
    HRESULT FinalConstruct();

    HRESULT AddGroup(const CString& name, BOOL active, DWORD requestedRate, OPCHANDLE hClientGroup,
                     const LONG* timeBias, const float* percentDeadband, LCID lcid, OPCHANDLE* hServerGroup,
                     DWORD* revisedRate, OutInterface group) override;
    using COPCServerBase::GetErrorString;
    // Declaring this overload would hide the base's two-argument one; the using-declaration keeps
    // both callable.
    HRESULT GetErrorString(HRESULT error, LCID lcid, CString& text) override;
    HRESULT GetGroupByName(const CString& name, OutInterface group) override;
    HRESULT GetStatus(OPCSERVERSTATUS&) override;
    HRESULT RemoveGroup(OPCHANDLE hServerGroup, BOOL force) override;
    HRESULT CreateGroupEnumerator(OPCENUMSCOPE, OutInterface enumerator) override;

protected:
    // Drops only this object's reference; the list itself goes when its last shared owner does.
    void EndGroups() { m_groups = nullptr; }  ///< when the client has gone: what they have on the line ends

private:
    COPCComponent& GetComponent() const override { return *m_component; }
    std::shared_ptr<COPCGroupList> m_groups;
};
