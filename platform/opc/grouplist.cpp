/*
 * Keeps one server's groups by handle and sees to it that no two share a name. Handles count up
 * and aren't given out twice, not even after a failed Add. The list's lock guards the map and is
 * held while Remove closes a group, so it comes before a group's own lock.
 */
#include "platform/opc/grouplist.h"
#include <algorithm>

COPCGroupList::~COPCGroupList() {
    // Clients and the groups' own threads may still hold references; Close is what ends those
    // threads.
    for (auto& [handle, entry] : m_groups) entry.group->Close();
}

// The caller holds the lock.
bool COPCGroupList::IsTaken(const CString& name) const {
    return std::any_of(m_groups.begin(), m_groups.end(), [&](auto& g) { return g.second.name == name; });
}

HRESULT COPCGroupList::Add(CString name, COPCGroupState& state, CComPtr<COPCGroup>& group) {
    std::lock_guard held(m_lock);
    if (!name.empty() && IsTaken(name)) return OPC_E_DUPLICATENAME;
    state.hServer = ++m_last;
    // A new handle 3 tries Group3 first and takes Group4 if that name is in use.
    for (OPCHANDLE number = state.hServer; name.empty() || IsTaken(name); ++number) name = Format(L"Group%d", number);
    const HRESULT h = CreateObject(&group, m_component, shared_from_this(), state);
    if (SUCCEEDED(h)) m_groups[state.hServer] = {std::move(name), group};
    return h;
}
HRESULT COPCGroupList::Rename(OPCHANDLE handle, const CString& name) {
    std::lock_guard held(m_lock);
    const auto at = m_groups.find(handle);
    if (name.empty() || at == m_groups.end()) return E_INVALIDARG;
    if (at->second.name != name && IsTaken(name)) return OPC_E_DUPLICATENAME;
    at->second.name = name;
    return S_OK;
}
HRESULT COPCGroupList::Remove(OPCHANDLE handle) {
    // Declared before the lock, so it's released after it: a last reference doesn't destroy the
    // group while the list is locked.
    CComPtr<COPCGroup> gone;
    std::lock_guard held(m_lock);
    const auto at = m_groups.find(handle);
    if (at == m_groups.end()) return E_INVALIDARG;
    gone = std::move(at->second.group);
    m_groups.erase(at);
    gone->Close();
    return S_OK;
}

CComPtr<COPCGroup> COPCGroupList::Find(const CString& name) const {
    std::lock_guard held(m_lock);
    for (auto& [handle, entry] : m_groups)
        if (entry.name == name) return entry.group;
    return {};
}
CString COPCGroupList::GetName(OPCHANDLE handle) const {
    std::lock_guard held(m_lock);
    const auto at = m_groups.find(handle);
    return at == m_groups.end() ? CString() : at->second.name;
}
std::vector<COPCGroupList::Entry> COPCGroupList::GetAll() const {
    std::vector<Entry> all;
    std::lock_guard held(m_lock);
    for (auto& [handle, entry] : m_groups) all.push_back(entry);
    return all;
}
