#include "platform/opc/server.h"
#include "platform/opc/enumerator.h"

/// In minutes: what local standard time lacks to UTC.
static LONG GetTimeBias() {
    tzset();
    return LONG(timezone / 60);
}

HRESULT COPCServer::FinalConstruct() {
    const HRESULT h = COPCServerBase::FinalConstruct();
    if (SUCCEEDED(h)) m_groups = std::make_shared<COPCGroupList>(m_component);
    return h;
}

HRESULT COPCServer::AddGroup(const CString& name, BOOL active, DWORD requestedRate, OPCHANDLE hClientGroup,
                             const LONG* timeBias, const float* percentDeadband, LCID lcid, OPCHANDLE* hServerGroup,
                             DWORD* revisedRate, OutInterface out) {
    if (percentDeadband && !IsDeadband(*percentDeadband)) return E_INVALIDARG;
    COPCGroupState state;
    state.active = active;
    state.updateRate = m_component->GetSettings().Revise(requestedRate);
    state.hClient = hClientGroup;
    state.timeBias = timeBias ? *timeBias : GetTimeBias();
    if (percentDeadband) state.percentDeadband = *percentDeadband;
    state.lcid = lcid;
    CComPtr<COPCGroup> group;
    HRESULT h = m_groups->Add(name, state, group);
    if (FAILED(h)) return h;
    if (hServerGroup) *hServerGroup = state.hServer;
    if (revisedRate) *revisedRate = state.updateRate;
    h = out = static_cast<IOPCGroupStateMgt*>(group.get());
    if (FAILED(h)) {
        m_groups->Remove(state.hServer);
        return h;
    }
    return state.updateRate == requestedRate ? S_OK : OPC_S_UNSUPPORTEDRATE;
}
HRESULT COPCServer::GetErrorString(HRESULT error, LCID, CString& text) { return GetErrorString(error, text); }
HRESULT COPCServer::GetGroupByName(const CString& name, OutInterface out) {
    const CComPtr<COPCGroup> group = m_groups->Find(name);
    return group ? out = static_cast<IOPCGroupStateMgt*>(group.get()) : E_INVALIDARG;
}
HRESULT COPCServer::GetStatus(OPCSERVERSTATUS& status) {
    FillStatus(status);
    const auto groups = m_groups->GetAll();
    status.dwGroupCount = DWORD(groups.size());
    for (const auto& g : groups)
        if (const FILETIME last = g.group->GetLastUpdate(); last.Value() > status.ftLastUpdateTime.Value())
            status.ftLastUpdateTime = last;
    return S_OK;
}
/// Also while the client still holds the group: its calls fail from now on.
HRESULT COPCServer::RemoveGroup(OPCHANDLE hServerGroup, BOOL) { return m_groups->Remove(hServerGroup); }

HRESULT COPCServer::CreateGroupEnumerator(OPCENUMSCOPE scope, OutInterface out) {
    std::vector<CString> names;
    if (scope != OPC_ENUM_PUBLIC && scope != OPC_ENUM_PUBLIC_CONNECTIONS)  // there are no public groups
        for (const auto& g : m_groups->GetAll()) names.push_back(g.name);
    CComPtr<COPCEnumerator<IEnumString, CString>> enumerator;
    CreateObject(&enumerator, std::move(names));
    return out = enumerator.get();
}
