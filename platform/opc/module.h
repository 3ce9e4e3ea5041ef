// The process's one component, alive while server objects use it.
#pragma once
#include "platform/opc/component.h"
#include <condition_variable>

class COPCModule {
public:
    COPCModule();  ///< the newest one is the process's
    COPCModule(const COPCModule&) = delete;
    virtual ~COPCModule();
    static COPCModule* Get();

    /// For a server object and its groups: the component runs as long as somebody holds what they get here. The first
    /// to attach starts it, and gets its failure; with the last one gone it stops and is dropped.
    HRESULT Attach(OPCClient, std::shared_ptr<COPCComponent>& component);

protected:
    /// E_FAIL for any key but 0.
    virtual HRESULT CreateComponent(DWORD key, std::shared_ptr<COPCComponent>& component) = 0;

private:
    void Drop(std::shared_ptr<COPCComponent>);
    std::mutex m_lock;
    std::condition_variable m_gone;
    bool m_exists = false;
    std::weak_ptr<COPCComponent> m_component;
};
