// A group of items, as one client works with them: subscription, reads and writes.
#pragma once
#include "platform/com/endofreads.h"
#include "platform/com/opc.h"
#include "platform/com/recentanswers.h"
#include "platform/opc/component.h"
#include "platform/opc/connectionpoint.h"
#include <chrono>
#include <condition_variable>
#include <deque>

class COPCGroupList;

struct COPCGroupState {
    bool active = false;
    DWORD updateRate = 0;  ///< ms
    OPCHANDLE hClient = 0, hServer = 0;
    LONG timeBias = 0;
    float percentDeadband = 0;
    LCID lcid = 0;
};
constexpr bool IsDeadband(float percent) { return percent >= 0 && percent <= 100; }

/// Items are known by their handle alone; several may have the same ID.
struct COPCGroupItem {
    std::shared_ptr<COPCTag> tag;
    OPCITEMDEF definition;
    bool isTold = false;  ///< the subscribers know the value; what follows is what they know
    WORD quality = 0;
    VARIANT value;
    std::chrono::steady_clock::time_point refreshed;  ///< a scan that began before has an older value
    COPCItem Get(OPCSource) const;
    void SetTold(const OPCITEMSTATE&);
};

class COPCGroup : public ComObject,
                  public IOPCGroupStateMgt,
                  public IOPCItemMgt,
                  public IOPCSyncIO,
                  public IEndOfReads,
                  public IRecentAnswers,
                  public IOPCAsyncIO2,
                  public IConnectionPointContainer {
public:
    COPCGroup(std::shared_ptr<COPCComponent>, std::shared_ptr<COPCGroupList>, const COPCGroupState&);
    HRESULT FinalConstruct();
    /// Ends its work, a client's read under way too. Must come before the last reference goes; every call fails
    /// afterwards.
    void Close();
    FILETIME GetLastUpdate() const;  ///< when the client was told values last

    HRESULT GetState(DWORD* rate, BOOL* active, CString* name, LONG* timeBias, float* percentDeadband, LCID* lcid,
                     OPCHANDLE* hClientGroup, OPCHANDLE* hServerGroup) override;
    HRESULT SetState(const DWORD* requestedRate, DWORD* revisedRate, const BOOL* active, const LONG* timeBias,
                     const float* percentDeadband, const LCID* lcid, const OPCHANDLE* hClientGroup) override;
    HRESULT SetName(const CString& name) override;
    HRESULT CloneGroup(const CString& name, OutInterface group) override;

    HRESULT AddItems(std::span<const OPCITEMDEF>, std::vector<OPCITEMRESULT>&, std::vector<HRESULT>& errors) override;
    HRESULT ValidateItems(std::span<const OPCITEMDEF>, std::vector<OPCITEMRESULT>&,
                          std::vector<HRESULT>& errors) override;
    HRESULT RemoveItems(std::span<const OPCHANDLE>, std::vector<HRESULT>& errors) override;
    HRESULT SetActiveState(std::span<const OPCHANDLE>, BOOL active, std::vector<HRESULT>& errors) override;
    HRESULT SetClientHandles(std::span<const OPCHANDLE>, std::span<const OPCHANDLE> clientHandles,
                             std::vector<HRESULT>& errors) override;
    HRESULT SetDatatypes(std::span<const OPCHANDLE>, std::span<const VARTYPE>, std::vector<HRESULT>& errors) override;
    HRESULT CreateEnumerator(OutInterface enumerator) override;

    HRESULT Read(OPCDATASOURCE, std::span<const OPCHANDLE>, std::vector<OPCITEMSTATE>&,
                 std::vector<HRESULT>& errors) override;
    HRESULT Write(std::span<const OPCHANDLE>, std::span<const VARIANT>, std::vector<HRESULT>& errors) override;

    HRESULT EndReads() override;
    HRESULT AcceptAnswers(std::int64_t since) override;

    HRESULT Read(std::span<const OPCHANDLE>, DWORD transactionId, DWORD& cancelId,
                 std::vector<HRESULT>& errors) override;
    HRESULT Write(std::span<const OPCHANDLE>, std::span<const VARIANT>, DWORD transactionId, DWORD& cancelId,
                  std::vector<HRESULT>& errors) override;
    HRESULT Refresh2(OPCDATASOURCE, DWORD transactionId, DWORD& cancelId) override;
    HRESULT Cancel2(DWORD cancelId) override;
    HRESULT SetEnable(BOOL enable) override;
    HRESULT GetEnable(BOOL& enable) override;

    HRESULT FindConnectionPoint(const IID&, OutInterface point) override;

private:
    using Clock = std::chrono::steady_clock;
    using Held = std::unique_lock<std::mutex>;
    using Items = std::map<OPCHANDLE, COPCGroupItem>;
    struct Request {
        enum Kind { Read, Write, Refresh, Cancelled } kind;
        DWORD transaction, id;
        OPCDATASOURCE source;
        std::vector<OPCHANDLE> handles;
        std::vector<COPCItem> items;
        std::vector<VARIANT> values;
    };
    struct Answer {
        std::vector<OPCITEMSTATE> states;
        std::vector<HRESULT> errors;
        void Fail(HRESULT, std::size_t items);  ///< for a read that failed as a whole
    };

    std::stop_token GetEnd() const;
    Clock::time_point TakeAccepted();
    HRESULT MakeItem(const OPCITEMDEF&, COPCGroupItem&, OPCITEMRESULT&) const;
    /// Under the group's lock; `f` gets the item's place and its number in the call.
    template <class F>
    HRESULT ForEach(std::span<const OPCHANDLE>, std::vector<HRESULT>& errors, F f);
    std::vector<COPCItem> GetActiveItems(OPCSource, std::vector<OPCHANDLE>& handles) const;

    // The group's two threads, each from its first need to the group's end: a slow port holds up its own groups only,
    // and no request waits for a scan.
    bool WakeUp(bool& isRunning, void (COPCGroup::*work)());
    void Subscribe();
    void ForgetTold();  ///< all values are told once more
    void ForgetToldWhereOtherwise(std::span<const OPCHANDLE>, const std::vector<OPCITEMSTATE>& read);
    void TellNewSubscriber();
    void ScanNow();
    void Scan(Held&);
    void TellChanges();  ///< between the latest scan and what the subscribers know
    void SetTold(const Request& refresh, const Answer&);
    void AnswerRequests();
    HRESULT Enqueue(Request, DWORD& cancelId);
    void Serve(const Request&);
    void ServeRead(const Request&);
    void ServeWrite(const Request&);
    template <class F>
    void Notify(F f);  ///< gets each sink and the client's handle of the group

    const std::shared_ptr<COPCComponent> m_component;
    const std::weak_ptr<COPCGroupList> m_list;
    CComPtr<COPCConnectionPoint<IOPCDataCallback>> m_point;

    mutable std::mutex m_lock;
    std::condition_variable m_changed;
    std::mutex m_telling;  ///< taken before the other one: what is told last is what the items remember
    bool m_isClosed = false, m_isScanning = false, m_isAnswering = false, m_isEnabled = true;
    COPCGroupState m_state;
    Items m_items;
    OPCHANDLE m_lastHandle = 0;
    std::deque<Request> m_requests;
    DWORD m_lastRequest = 0;
    FILETIME m_lastUpdate;
    Clock::time_point m_due;
    bool m_scanIsOld = true;  ///< what follows doesn't fit the items any more
    COPCDeviceRead m_scan;
    std::vector<OPCHANDLE> m_scanned;
    Answer m_latest;  ///< of that scan
    Clock::time_point m_scanStart;
    std::stop_source m_scanEnd;                     ///< a group that was deactivated leaves the line to the others
    std::stop_source m_givesWay;                    ///< of a scan for values that are known
    std::stop_source m_end;                         ///< of the client's reads and questions under way
    Clock::time_point m_accepted, m_acceptedUntil;  ///< what comes next, but not long after
    bool m_hasNewSubscriber = false;
    bool m_isPaceChosen = false;  ///< by a client, after the start: scans let nobody pass
};

template <class F>
HRESULT COPCGroup::ForEach(std::span<const OPCHANDLE> handles, std::vector<HRESULT>& errors, F f) {
    HRESULT all = S_OK;
    errors.assign(handles.size(), OPC_E_INVALIDHANDLE);
    std::lock_guard held(m_lock);
    if (m_isClosed) return E_FAIL;
    for (std::size_t i = 0; i < handles.size(); ++i) {
        const auto at = m_items.find(handles[i]);
        if (at != m_items.end()) errors[i] = f(at, i);
        if (FAILED(errors[i])) all = S_FALSE;
    }
    return all;
}
