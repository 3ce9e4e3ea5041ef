// A small server, to be called in this process or in one of its own. What an item does lies in its id.
#pragma once
#include "platform/base/sync.h"
#include "platform/base/time.h"
#include "platform/com/localserver.h"
#include "platform/com/opc.h"
#include "tests/platform/com/client.h"
#include <chrono>
#include <map>
#include <mutex>
#include <thread>
#include <unistd.h>

inline constexpr CLSID CLSID_Fake{"C0A7C0DE-0001-4000-8000-00000000FA4E"},  // in the other program,
    CLSID_Here{"C0A7C0DE-0002-4000-8000-00000000FA4E"};                     // in the test's own process

// Holds the subscribers by cookie. Advise and Unadvise come from callers while threads started by
// FakeGroup ask for the list, so m_sinks and m_last are touched under m_lock.
class FakePoint : public ComObject, public IConnectionPoint {
public:
    HRESULT Advise(IUnknown* sink, DWORD& cookie) override {
        CComPtr<IOPCDataCallback> callback;
        if (!sink || FAILED(sink->QueryInterface(&callback))) return CONNECT_E_CANNOTCONNECT;
        std::lock_guard lock(m_lock);
        // Cookies count up from 1 and are not given out again after Unadvise, so a second Unadvise
        // with the same cookie finds nothing and returns CONNECT_E_NOCONNECTION.
        m_sinks[cookie = ++m_last] = callback;
        return S_OK;
    }
    HRESULT Unadvise(DWORD cookie) override {
        std::lock_guard lock(m_lock);
        return m_sinks.erase(cookie) ? S_OK : CONNECT_E_NOCONNECTION;
    }
    // Hands out a copy, whose pointers keep the sinks alive. Change can thus call them without
    // m_lock, and a sink may call Advise or Unadvise from within its callback without waiting for
    // a lock that its own caller holds.
    auto Sinks() {
        std::lock_guard lock(m_lock);
        return m_sinks;
    }

private:
    std::mutex m_lock;
    std::map<DWORD, CComPtr<IOPCDataCallback>> m_sinks;
    DWORD m_last = 0;
};

class FakeGroup : public ComObject,
                  public IOPCItemMgt,
                  public IOPCSyncIO,
                  public IOPCAsyncIO2,
                  public IConnectionPointContainer {
public:
    using IOPCAsyncIO2::Read, IOPCAsyncIO2::Write;  // as they are
    HRESULT FinalConstruct() { return CreateObject(&m_point); }
    HRESULT FindConnectionPoint(const IID& iid, OutInterface out) override {
        return iid == IOPCDataCallback::iid ? out = m_point.get() : CONNECT_E_NOCONNECTION;
    }
    HRESULT AddItems(std::span<const OPCITEMDEF> items, std::vector<OPCITEMRESULT>& results,
                     std::vector<HRESULT>& errors) override {
        for (const OPCITEMDEF& item : items) {
            m_ids.push_back(item.szItemID);
            // A handle is the item's place in m_ids plus one: the first item gets 1. An unknown id
            // takes a place as well, so handles follow the order of the request even when an item
            // fails.
            results.push_back({OPCHANDLE(m_ids.size()), VT_R4, OPC_READABLE});
            errors.push_back(item.szItemID == L"unknown" ? OPC_E_UNKNOWNITEMID : S_OK);
        }
        return S_OK;
    }
    HRESULT Read(OPCDATASOURCE, std::span<const OPCHANDLE> items, std::vector<OPCITEMSTATE>& values,
                 std::vector<HRESULT>& errors) override {
        for (const OPCHANDLE h : items) {
            const CString& id = m_ids.at(h - 1);  // throws for a bad handle
            if (id == L"slow") std::this_thread::sleep_for(std::chrono::milliseconds(300));
            // The callback comes from another thread and is waited for, so the client has to take
            // OnDataChange with transaction 77 while its own Read is still unanswered.
            if (id == L"callback" || id == L"hang") std::thread([&] { Change(77, 1); }).join();
            // Nobody else knows this event, so nothing sets it and the Read stays unanswered until
            // the process ends.
            if (id == L"hang") CEvent().Lock();
            values.push_back({h, {1, 2}, OPC_QUALITY_GOOD, VARIANT(float(h))});
            if (id == L"text") values.back().vDataValue = L"Grüße €";
            if (id == L"array") (values.back().vDataValue = VARIANT::Array(VT_BSTR, {L"a", L"", L"c"})).lowerBound = 1;
            // The top bit is clear, so this counts as a success although it is not S_OK.
            errors.push_back(id == L"refused" ? 0x40001000 : S_OK);
        }
        return S_OK;
    }
    HRESULT Write(std::span<const OPCHANDLE> items, std::span<const VARIANT>, std::vector<HRESULT>& errors) override {
        errors.assign(items.size(), S_OK);
        return S_OK;
    }
    HRESULT Refresh2(OPCDATASOURCE, DWORD count, DWORD&) override {  // that many callbacks of ten items
        // The thread outlives this call, so it holds a reference of its own to the group. It stops
        // at the first callback that fails.
        std::thread([self = CComPtr<FakeGroup>(this), count] {
            for (DWORD i = 1; i <= count && SUCCEEDED(self->Change(i, 10)); ++i) {
            }
        }).detach();
        return S_OK;
    }

private:
    // Calls the sinks one after the other with n equal values of 1.5 and returns what the last of
    // them said, or S_OK when there is none.
    HRESULT Change(DWORD transaction, std::size_t n) {
        const std::vector<OPCHANDLE> handles(n);
        const std::vector<VARIANT> values(n, VARIANT(1.5f));
        const std::vector<WORD> qualities(n, OPC_QUALITY_GOOD);
        const std::vector<FILETIME> stamps(n);
        const std::vector<HRESULT> errors(n);
        HRESULT h = S_OK;
        for (auto& [cookie, sink] : m_point->Sinks())
            h = sink->OnDataChange(transaction, 0, S_OK, S_OK, handles, values, qualities, stamps, errors);
        return h;
    }
    CComPtr<FakePoint> m_point;
    std::vector<CString> m_ids;
};

class FakeServer : public ComObject, public IOPCServer {
public:
    HRESULT AddGroup(const CString&, BOOL, DWORD, OPCHANDLE, const LONG*, const float*, LCID, OPCHANDLE*,
                     DWORD* revisedRate, OutInterface out) override {
        if (revisedRate) *revisedRate = 1000;
        // One group for each server object: a second AddGroup gets the same one, with the items it
        // already has.
        if (!m_group) CreateObject(&m_group);
        return out = m_group.get();
    }
    /// The process, how many objects it has, and its time.
    HRESULT GetStatus(OPCSERVERSTATUS& status) override {
        // Counts the objects of the whole process, not groups, so a test can see those of a client
        // go.
        status.dwGroupCount = DWORD(_Module.GetLockCount());
        status.szVendorInfo = std::to_wstring(getpid());
        status.ftCurrentTime = CoFileTimeNow();
        return S_OK;
    }

private:
    CComPtr<FakeGroup> m_group;
};

inline const LocalServer kFakeServer{GUID("C0A7C0DE-0000-4000-8000-00000000FA4E"),
                                     L"Fake Local Server",
                                     L"FakeLocalServer.EXE",
                                     {{ClassOf<FakeServer>(CLSID_Fake), L"Test.Fake", L"Fake Server", L"", {}}},
                                     200,
                                     0};
