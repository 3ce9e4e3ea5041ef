// What a client has of a server: a group, and a sink for its callbacks.
#pragma once
#include "platform/base/sync.h"
#include "platform/com/opc.h"
#include <atomic>
#include <functional>

struct Sink : ComObject, IOPCDataCallback {
    HRESULT OnDataChange(DWORD transaction, OPCHANDLE, HRESULT, HRESULT, std::span<const OPCHANDLE>,
                         std::span<const VARIANT> values, std::span<const WORD>, std::span<const FILETIME>,
                         std::span<const HRESULT>) override {
        if (during) during();
        last = transaction;
        items += int(values.size());
        if (transaction == awaited) arrived.SetEvent();
        return S_OK;
    }
    /// Until a subscription has brought that many values; `ms` for each callback.
    bool Wait(std::size_t count, DWORD ms = INFINITE) {
        while (items < int(count))
            if (!arrived.Lock(ms)) return false;
        return true;
    }
    std::function<void()> during;
    std::atomic<int> items = 0;
    std::atomic<DWORD> last = 0, awaited = 0;  ///< transactions; a subscription's is 0
    CEvent arrived;
};

/// A group with one item of each given id, as a client gets it.
struct ClientGroup {
    CComPtr<IOPCItemMgt> items;
    CComPtr<IOPCSyncIO> io;
    CComPtr<IConnectionPoint> point;
    std::vector<OPCHANDLE> handles;
    std::vector<OPCITEMSTATE> values;
    std::vector<HRESULT> errors;

    ClientGroup(IOPCServer* server, const std::vector<CString>& ids) {
        server->AddGroup(L"", 1, 0, 0, nullptr, nullptr, 0, nullptr, nullptr, &items);
        items->QueryInterface(&io);
        CComPtr<IConnectionPointContainer> container;
        items->QueryInterface(&container);
        container->FindConnectionPoint(IOPCDataCallback::iid, &point);
        std::vector<OPCITEMDEF> definitions;
        for (const CString& id : ids) definitions.push_back({L"", id});
        std::vector<OPCITEMRESULT> results;
        items->AddItems(definitions, results, errors);
        for (auto& r : results) handles.push_back(r.hServer);
    }
    HRESULT Read(std::size_t which) { return io->Read(OPC_DS_DEVICE, {&handles[which], 1}, values, errors); }
};
