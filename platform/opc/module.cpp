#include "platform/opc/module.h"

namespace {
COPCModule* theModule = nullptr;
}

COPCModule::COPCModule() { theModule = this; }
COPCModule::~COPCModule() {
    if (theModule == this) theModule = nullptr;
}
COPCModule* COPCModule::Get() { return theModule; }

HRESULT COPCModule::Attach(OPCClient client, std::shared_ptr<COPCComponent>& component) {
    std::unique_lock held(m_lock);
    m_gone.wait(held, [&] {  // the last one may still be closing its ports, and another client may have come first
        component = m_component.lock();
        return component || !m_exists;
    });
    if (!component) {
        std::shared_ptr<COPCComponent> made;
        HRESULT h = CreateComponent(0, made);
        if (SUCCEEDED(h)) h = made->Start();
        if (FAILED(h)) return h;
        m_exists = true;
        component = {made.get(), [this, made](COPCComponent*) mutable { Drop(std::move(made)); }};
        m_component = component;
    }
    held.unlock();
    return client == OPCClient::AlarmsAndEvents ? component->GetScanner().Start() : S_OK;
}

void COPCModule::Drop(std::shared_ptr<COPCComponent> component) {
    component->GetScanner().Stop();
    component = nullptr;
    std::lock_guard held(m_lock);
    m_exists = false;
    m_gone.notify_all();
}
