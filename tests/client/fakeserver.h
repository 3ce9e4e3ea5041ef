// Stands in for the OPC server: the client's groups talk to it in this process. Its device is a table of values that
// tests fill and look at.
#pragma once
#include "platform/com/opc.h"
#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <vector>

class FakeGroup;

class FakeServer : public ComObject, public IOPCServer {
public:
    struct Value {
        VARIANT value = VARIANT(0);
        WORD quality = OPC_QUALITY_GOOD;
        HRESULT readResult = S_OK, writeResult = S_OK;
        std::optional<HRESULT> nextWriteResult = {};  ///< from the second write on
    };
    using Written = std::map<CString, VARIANT>;
    FakeServer();

    // ---- For tests, from any thread
    /// What the device holds from now on; groups hear of it at the next Publish.
    void Set(const CString& itemId, VARIANT value, WORD quality = OPC_QUALITY_GOOD);
    void SetResults(const CString& itemId, HRESULT read, HRESULT write, std::optional<HRESULT> nextWrite = {});
    void Refuse(const CString& itemId);  ///< adding it fails
    VARIANT Get(const CString& itemId);
    /// Reports all active items of active groups, as an update does. Comes back when the sinks have been called.
    void Publish();
    std::vector<Written> TakeWrites();              ///< one map for each call
    std::vector<std::vector<CString>> TakeReads();  ///< from the device
    std::vector<CString> GetActiveItems(const CString& group);
    std::vector<CString> GetGroups();
    std::atomic<int> refreshes = 0;
    std::function<void()> beforeWrite;  ///< what another master does just then
    std::function<void()> duringRead;   ///< what the user does
    HRESULT callResult = S_OK;          ///< of every read and write

    HRESULT AddGroup(const CString& name, BOOL active, DWORD rate, OPCHANDLE hClient, const LONG*, const float*, LCID,
                     OPCHANDLE* hServer, DWORD* revisedRate, OutInterface group) override;
    HRESULT GetGroupByName(const CString& name, OutInterface group) override;
    HRESULT RemoveGroup(OPCHANDLE, BOOL force) override;
    HRESULT GetErrorString(HRESULT, LCID, CString& text) override;

private:
    ~FakeServer() override;
    friend class FakeGroup;
    std::mutex m_lock;
    std::map<CString, Value> m_device;
    std::vector<CString> m_refused;
    std::vector<Written> m_writes;
    std::vector<std::vector<CString>> m_reads;
    std::vector<CComPtr<FakeGroup>> m_groups;
    OPCHANDLE m_nextHandle = 1;
    std::uint64_t m_clock = 1;
};
