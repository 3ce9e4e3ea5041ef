/*
 * Handles a group's life and settings: setting it up, closing, copying and renaming it, and
 * changing its state. The group's own lock guards that state, while its name lives in the list,
 * which is reached through a weak pointer and may be gone. The list holds its lock while it closes
 * a group, so code here must let go of the group's lock before it calls the list. Changes that
 * concern the subscription end by waking the scan.
 */
#include "platform/opc/group.h"
#include "platform/opc/grouplist.h"

COPCGroup::COPCGroup(std::shared_ptr<COPCComponent> component, std::shared_ptr<COPCGroupList> list,
                     const COPCGroupState& state)
    : m_component(std::move(component)), m_list(list), m_state(state) {}

HRESULT COPCGroup::FinalConstruct() {
    const HRESULT h = CreateObject(&m_point);
    if (FAILED(h)) return h;
    // The callback holds a bare pointer to the group; Close takes it back.
    m_point->SetOnAdvise([this] { TellNewSubscriber(); });
    return S_OK;
}
void COPCGroup::Close() {
    m_point->SetOnAdvise({});
    {
        std::lock_guard held(m_lock);
        m_isClosed = true;
        m_scanEnd.request_stop();
        m_givesWay.request_stop();
        m_changed.notify_all();
    }
    // EndReads takes the lock itself, so it must stay outside the block. As m_isClosed is set by
    // now, it leaves the stopped source in place, and a read that has yet to fetch its token gets
    // a stopped one.
    EndReads();
}

HRESULT COPCGroup::GetState(DWORD* rate, BOOL* active, CString* name, LONG* timeBias, float* percentDeadband,
                            LCID* lcid, OPCHANDLE* hClientGroup, OPCHANDLE* hServerGroup) {
    COPCGroupState s;
    {
        std::lock_guard held(m_lock);
        if (m_isClosed) return E_FAIL;
        s = m_state;
    }
    const auto list = m_list.lock();
    if (name) *name = list ? list->GetName(s.hServer) : CString();
    if (rate) *rate = s.updateRate;
    if (active) *active = s.active;
    if (timeBias) *timeBias = s.timeBias;
    if (percentDeadband) *percentDeadband = s.percentDeadband;
    if (lcid) *lcid = s.lcid;
    if (hClientGroup) *hClientGroup = s.hClient;
    if (hServerGroup) *hServerGroup = s.hServer;
    return S_OK;
}
HRESULT COPCGroup::SetState(const DWORD* requestedRate, DWORD* revisedRate, const BOOL* active, const LONG* timeBias,
                            const float* percentDeadband, const LCID* lcid, const OPCHANDLE* hClientGroup) {
    // Checked before anything is stored, so a refused call changes nothing.
    if (percentDeadband && !IsDeadband(*percentDeadband)) return E_INVALIDARG;
    std::lock_guard held(m_lock);
    if (m_isClosed) return E_FAIL;
    const bool wasActive = m_state.active;
    if (requestedRate) m_state.updateRate = m_component->GetSettings().Revise(*requestedRate);
    m_isPaceChosen |= requestedRate != nullptr;
    if (revisedRate) *revisedRate = m_state.updateRate;
    if (active) m_state.active = *active;
    if (timeBias) m_state.timeBias = *timeBias;
    if (percentDeadband) m_state.percentDeadband = *percentDeadband;
    if (lcid) m_state.lcid = *lcid;
    if (hClientGroup) m_state.hClient = *hClientGroup;
    if (m_state.active && !wasActive) ForgetTold();
    if (!m_state.active) m_scanEnd.request_stop();
    if (requestedRate || m_state.active != wasActive) ScanNow();
    return requestedRate && m_state.updateRate != *requestedRate ? OPC_S_UNSUPPORTEDRATE : S_OK;
}
HRESULT COPCGroup::SetName(const CString& name) {
    const auto list = m_list.lock();
    return list ? list->Rename(m_state.hServer, name) : E_FAIL;  // the handle never changes
}
HRESULT COPCGroup::CloneGroup(const CString& name, OutInterface out) {
    const auto list = m_list.lock();
    COPCGroupState state;
    Items items;
    OPCHANDLE last;
    {
        std::lock_guard held(m_lock);
        if (m_isClosed || !list) return E_FAIL;
        state = m_state;
        items = m_items;
        last = m_lastHandle;
    }
    state.active = false;
    for (auto& [handle, item] : items) item.isTold = false;
    CComPtr<COPCGroup> copy;
    if (const HRESULT h = list->Add(name, state, copy); FAILED(h)) return h;
    {
        // Add has put the copy in the list, where others can already find it, so its lock is
        // needed.
        std::lock_guard held(copy->m_lock);
        copy->m_items = std::move(items);
        // With items 1 and 3 copied and a last handle of 3, the copy's next item gets 4 and can't
        // overwrite one.
        copy->m_lastHandle = last;
    }
    const HRESULT h = out = static_cast<IOPCGroupStateMgt*>(copy.get());
    // Add wrote the copy's own handle into state; without this line a group that nobody received
    // would stay listed.
    if (FAILED(h)) list->Remove(state.hServer);
    return h;
}
HRESULT COPCGroup::FindConnectionPoint(const IID& iid, OutInterface out) {
    return iid == IOPCDataCallback::iid ? out = m_point.get() : CONNECT_E_NOCONNECTION;
}
