// The group's other half on the server. Calls are made under QorGroupLock; a failed one is kept for the error's text
// and answers QOR_E_OPC_CALL_FAILED.
#pragma once
#include "platform/com/endofreads.h"
#include "platform/com/opc.h"
#include <atomic>
#include <map>
#include <memory>

class TransmitterGuard;

/// Held by whoever calls the server: one call of the client at a time. A thread that is asked something while it waits
/// for the server may call again.
class QorGroupLock {
public:
    QorGroupLock();
    ~QorGroupLock();
    QorGroupLock(const QorGroupLock&) = delete;
    static bool IsInUse();  ///< by any thread
};

/// The port's settings and the address: the server keeps them itself, and no transmitter is asked.
bool IsServerSetting(std::wstring_view itemId);

/// The servers call a value that got no answer merely bad, until they give up on the device. It is a loss at once.
WORD QualityOfRead(WORD quality, HRESULT itemResult);

class ServerGroup {
public:
    /// Reads and writes of the transmitter's items ask the connection's TransmitterGuard first, but for its own.
    enum Guarding { Guarded, Unguarded };
    explicit ServerGroup(Guarding = Guarded);
    ~ServerGroup();
    /// Deletes it without waiting for the lock: whoever has that does it in the end.
    static void Retire(std::unique_ptr<ServerGroup>);
    static void RefreshAll();
    static void PauseAll(bool);  ///< for LineUse. Nests; false: those go on that were active
    /// Its screen has gone. What it has on the line ends, without the lock too, unless a group of another screen shares
    /// the server's. Later calls fail.
    void End();
    /// `joined`: a group of that name existed; its update rate stays.
    DWORD Create(const CString& name, bool active, DWORD updateRate, OPCHANDLE number, bool& joined);
    DWORD Advise(IOPCDataCallback*);

    using Handles = std::span<const OPCHANDLE>;
    using Results = std::vector<HRESULT>;
    DWORD AddItems(std::span<const OPCITEMDEF>, std::vector<OPCITEMRESULT>&, Results&);
    DWORD GetItems(std::vector<OPCITEMATTRIBUTES>&);
    DWORD RemoveItems(Handles, Results&);
    DWORD SetItemsActive(Handles, bool, Results&);
    DWORD SetActive(bool);  ///< false: without the lock
    DWORD SetUpdateRate(DWORD ms);
    DWORD Refresh();                                                          ///< from the device
    [[nodiscard]] DWORD Read(Handles, std::vector<OPCITEMSTATE>&, Results&);  ///< from the device
    std::vector<OPCITEMSTATE> ReadCache(Handles);  ///< without the lock; empty when that fails
    DWORD RequestRead(Handles);
    [[nodiscard]] DWORD Write(Handles, std::span<const VARIANT>, Results&);

private:
    template <class I, class Method>
    DWORD Call(Method);
    bool ReachesTransmitter(Handles) const;
    bool OnlySelects(Handles) const;
    void RemoveFromServer();
    void AcceptAnswers();
    CComPtr<IEndOfReads> FindEnd() const;
    bool IsActive();
    bool Rests() const;
    struct Item {
        CString id;
        bool isActive;
    };
    std::map<OPCHANDLE, Item> m_items;  ///< by the server's handle; under the lock
    const std::shared_ptr<TransmitterGuard> m_guard;
    CString m_name;
    CComPtr<IOPCServer> m_server;  ///< the client may have another one when this group goes
    OPCHANDLE m_handle = 0;        ///< the server's; none when it was joined
    OPCHANDLE m_number = 0;        ///< of our group
    CComPtr<IOPCGroupStateMgt> m_state;
    CComPtr<IConnectionPoint> m_point;
    DWORD m_cookie = 0;
    std::atomic<bool> m_isPaused = false;
};
