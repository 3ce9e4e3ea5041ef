#pragma once
#include "platform/com/com.h"
#include <map>
#include <mutex>
#include <vector>

/// Keeps the callers' sinks of one interface.
template <class Sink>
class COPCConnectionPoint : public ComObject, public IConnectionPoint {
public:
    HRESULT GetConnectionInterface(IID& sinkInterface) override {
        sinkInterface = Sink::iid;
        return S_OK;
    }
    HRESULT Advise(IUnknown* object, DWORD& cookie) override {
        CComPtr<Sink> sink;
        if (!object || FAILED(object->QueryInterface(&sink))) return CONNECT_E_CANNOTCONNECT;
        std::lock_guard held(m_lock);
        m_sinks[cookie = ++m_lastCookie] = sink;
        return S_OK;
    }
    HRESULT Unadvise(DWORD cookie) override {
        CComPtr<Sink> gone;  // released without the lock
        std::lock_guard held(m_lock);
        const auto found = m_sinks.find(cookie);
        if (found == m_sinks.end()) return CONNECT_E_NOCONNECTION;
        gone = std::move(found->second);
        m_sinks.erase(found);
        return S_OK;
    }
    std::vector<CComPtr<Sink>> GetSinks() const {
        std::lock_guard held(m_lock);
        std::vector<CComPtr<Sink>> sinks;
        for (const auto& [cookie, sink] : m_sinks) sinks.push_back(sink);
        return sinks;
    }

private:
    mutable std::mutex m_lock;
    std::map<DWORD, CComPtr<Sink>> m_sinks;
    DWORD m_lastCookie = 0;
};
