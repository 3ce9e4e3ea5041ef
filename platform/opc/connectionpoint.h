// Where clients leave their sinks.
#pragma once
#include "platform/com/connectionpoint.h"
#include "platform/com/object.h"
#include <functional>
#include <map>
#include <mutex>

template <class Sink>
class COPCConnectionPoint : public ComObject, public IConnectionPoint {
public:
    HRESULT GetConnectionInterface(IID& iid) override {
        iid = Sink::iid;
        return S_OK;
    }
    HRESULT Advise(IUnknown* sink, DWORD& cookie) override {
        CComPtr<Sink> wanted;
        if (!sink) return E_POINTER;
        if (FAILED(sink->QueryInterface(&wanted))) return CONNECT_E_CANNOTCONNECT;
        std::lock_guard held(m_lock);
        m_sinks[cookie = ++m_last] = wanted;
        if (m_onAdvise) m_onAdvise();
        return S_OK;
    }
    HRESULT Unadvise(DWORD cookie) override {
        CComPtr<Sink> gone;  // released outside the lock
        std::lock_guard held(m_lock);
        const auto at = m_sinks.find(cookie);
        if (at == m_sinks.end()) return CONNECT_E_NOCONNECTION;
        gone = std::move(at->second);
        m_sinks.erase(at);
        return S_OK;
    }
    /// Called for each new sink, until it is replaced. It must not use the point.
    void SetOnAdvise(std::function<void()> f) {
        std::lock_guard held(m_lock);
        m_onAdvise = std::move(f);
    }
    bool HasSinks() const {
        std::lock_guard held(m_lock);
        return !m_sinks.empty();
    }
    /// Calls every sink. One whose client has gone is dropped.
    template <class F>
    void Notify(F f) {
        std::map<DWORD, CComPtr<Sink>> sinks;
        {
            std::lock_guard held(m_lock);
            sinks = m_sinks;
        }
        for (auto& [cookie, sink] : sinks)
            if (const HRESULT h = f(*sink.get()); h == RPC_E_DISCONNECTED || h == RPC_E_TIMEOUT) Unadvise(cookie);
    }

private:
    mutable std::mutex m_lock;
    std::map<DWORD, CComPtr<Sink>> m_sinks;
    DWORD m_last = 0;
    std::function<void()> m_onAdvise;
};
