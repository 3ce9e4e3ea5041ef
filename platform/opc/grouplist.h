// The groups of one server object. Their names belong to it alone.
#pragma once
#include "platform/opc/group.h"

class COPCGroupList : public std::enable_shared_from_this<COPCGroupList> {
public:
    explicit COPCGroupList(std::shared_ptr<COPCComponent> component) : m_component(std::move(component)) {}
    COPCGroupList(const COPCGroupList&) = delete;
    ~COPCGroupList();

    struct Entry {
        CString name;
        CComPtr<COPCGroup> group;
    };
    /// An empty name takes a free one. The state gets its server handle here.
    HRESULT Add(CString name, COPCGroupState&, CComPtr<COPCGroup>& group);
    HRESULT Rename(OPCHANDLE, const CString& name);
    HRESULT Remove(OPCHANDLE);
    CComPtr<COPCGroup> Find(const CString& name) const;
    CString GetName(OPCHANDLE) const;
    std::vector<Entry> GetAll() const;

private:
    bool IsTaken(const CString& name) const;
    const std::shared_ptr<COPCComponent> m_component;
    mutable std::mutex m_lock;
    std::map<OPCHANDLE, Entry> m_groups;
    OPCHANDLE m_last = 0;
};
