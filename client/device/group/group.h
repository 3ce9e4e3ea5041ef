// A group: the items that one screen shows, their counterpart on the server, and the roads between them.
#pragma once
#include "catalogue/modbuscatalogue.h"
#include "client/device/group/item.h"
#include "client/device/group/opcrow.h"
#include "platform/base/message.h"
#include <atomic>
#include <mutex>
#include <optional>
#include <span>

class OPCDataCallback;
class ProtocolHelper;
class ServerGroup;
struct ServerData;

/// What all groups of a screen kind have in common; see groupkinds.cpp.
struct GroupKind {
    const wchar_t* name;  ///< of the server group: groups of one name share one
    bool isActive;        ///< gets values by subscription from the start
    int updateRate = -1;  ///< milliseconds; -1 follows the line's speed
};

/// One value of a request: a code, any other value, or what an item of the group holds.
struct Argument {
    VARIANT value;
    ItemRef from;
    Argument(int code) : value(BYTE(code)) {}
    Argument(float number) : value(number) {}
    Argument(double) = delete;  // it would become a code
    Argument(VARIANT v) : value(std::move(v)) {}
    Argument(ItemRef r) : from(std::move(r)) {}
};
using Arguments = std::vector<Argument>;

/// Operations answer 0 or a result code. All calls to the server are made one at a time for the whole client.
class QorGroup {
public:
    using Items = std::vector<std::shared_ptr<ClientSideItem>>;
    using ItemSpan = std::span<ClientSideItem* const>;

    explicit QorGroup(GroupKind);
    QorGroup(const QorGroup&) = delete;
    virtual ~QorGroup();

    /// Makes the server group, or joins the one of the same name. `message` goes to the window when values arrived.
    /// Again: answers as the first time.
    virtual DWORD Start(HWND window, UINT message, bool readNow);
    void SetInitialActive(bool active) { m_kind.isActive = active; }
    int GetNumber() const { return m_number; }
    HWND GetWindow() const { return m_window; }
    UINT GetWindowMessage() const { return m_message; }
    int GetUpdateRate() const { return m_kind.updateRate; }  ///< milliseconds, as asked for
    bool IsHart() const;
    CString GetShortName(const CString& itemId) const;  ///< key of table "DataItems"
    static CString GetOpcItemId(Opc row);               ///< empty when the model has none

    // ---- Items
    Items GetItems() const;  ///< as they are now; they stay valid while the answer is held
    const std::vector<int>& GetDisabledControls() const { return m_disabled; }  ///< of items that don't exist here
    const std::vector<int>& GetHiddenControls() const { return m_hidden; }
    /// Why controls are disabled whose open register has no number yet; empty when there are none.
    CString GetNumberAdvice() const;
    ClientSideItem* FindItem(const CString& itemId) const;
    ClientSideItem* FindItem(const ItemRef& item) const { return FindItem(item.id); }
    ClientSideItem* FindItem(Register item) const { return FindItem(IdOf(item)); }
    ClientSideItem* FindItemByControl(int control) const;
    template <class D>
    ClientSideItem* FindItemShownBy(const std::vector<int>& controls) const {
        for (auto& item : GetItems())
            if (item->ShownBy<D>() && item->controls == controls) return item.get();
        return nullptr;
    }
    /// Null when the connected model doesn't have it. It isn't the group's yet.
    std::unique_ptr<ClientSideItem> CreateItem(const CString& itemId, std::vector<int> controls = {},
                                               DisplayPtr display = {});
    /// To a running group. Each item counts by its own result; a failure when the server took none.
    DWORD AddItems(std::vector<std::unique_ptr<ClientSideItem>>);
    DWORD RemoveItems(ItemSpan);

    // ---- Subscription
    DWORD SetActive(bool);
    void RestoreActiveState();  ///< as before the last SetActive
    bool IsMeantToBeActive() const;
    DWORD SetItemsActive(ItemSpan, bool);
    DWORD SetUpdateRate(DWORD ms);
    DWORD Refresh(OPCDATASOURCE);  ///< nothing for an inactive group
    DWORD RefreshItemByControl(int control, OPCDATASOURCE);
    void CopyToItems(const ServerData&);  ///< by the worker that holds the token

    // ---- Reads from the device. All or nothing: with one bad value no item changes.
    DWORD ReadPendingItems(bool clearPending);
    DWORD ReadItems(ItemSpan);
    DWORD ReadItemsById(std::span<const CString>);
    DWORD ReadItemById(const CString& itemId) { return ReadItemsById({&itemId, 1}); }
    DWORD ReadItemValue(ClientSideItem*, VARIANT& value);
    /// But for the items of write commands: reading one may send it. `boundOnly`: those that a control shows.
    DWORD ReadAllItems(bool boundOnly = false);
    DWORD ReadActiveItems(bool boundOnly = false);
    /// All, or each by itself if that fails: what the transmitter lacks doesn't keep the rest. The first has to be
    /// there.
    DWORD ReadEachItem();
    // Without waiting: the values arrive like those of the subscription.
    DWORD RequestPendingRead(bool clearPending);
    DWORD RequestItemRead(ClientSideItem*);
    DWORD RequestReadAllItems(bool boundOnly = false);
    /// What the subscription can't bring: commands that need a request. Runs on the helper thread.
    virtual DWORD ReadSpecialData();
    bool NeedsRefresh() const { return m_needsRefresh; }  ///< the screen has to ask for it, again and again
    /// By a page that writes, or isn't shown: the reads above stop with QOR_S_READ_SUSPENDED.
    void SuspendReads(bool on) { m_readsSuspended = on; }
    bool IsReadSuspended() const { return m_readsSuspended; }

    // ---- Writes. Items that failed are marked; what the transmitter refused has a code of its own (QOR_S_...).
    DWORD WritePendingItems(bool clearPending, int delayMs = 0);  ///< a delay: one by one, with a pause after each
    DWORD WriteItem(ClientSideItem*, const VARIANT& value);       ///< and whatever else is pending
    DWORD WriteItemValue(const CString& itemId, const VARIANT& value) { return WriteItem(FindItem(itemId), value); }
    DWORD WriteItemByMethod(ClientSideItem*, const VARIANT& value);  ///< for items with a road of their own

    // ---- After a write, older values aren't shown
    void SetDisplayHold(FILETIME until);
    bool IsValueHeld(FILETIME stamp);  ///< the first newer stamp ends the hold

    // ---- Values for the interfaces' operations. The device isn't asked.
    static int ValueOf(const ClientSideItem*, int otherwise = -1);
    int ValueOf(const ItemRef& item, int otherwise = -1) const { return ValueOf(FindItem(item), otherwise); }
    int ValueOf(Register item, int otherwise = -1) const { return ValueOf(FindItem(item), otherwise); }
    /// A missing item gives 0 and succeeds.
    static DWORD GetValue(const ClientSideItem*, int* out);
    DWORD GetValue(const ItemRef& item, int* out) const { return GetValue(FindItem(item), out); }
    DWORD GetValue(Register item, int* out) const { return GetValue(FindItem(item), out); }

    static CString IdOf(Register);

protected:
    // ---- What constructors say
    /// Null when the model lacks the item; its controls are disabled then.
    ClientSideItem* bind(ItemRef item, Controls = {}, DisplayPtr = {}, WriteRoad = {});
    ClientSideItem* bind(ItemRef item, Controls controls, WriteRoad road) { return bind(item, controls, {}, road); }
    ClientSideItem* bind(Register item, Controls controls = {}, DisplayPtr display = {}) {
        return bind({nullptr, IdOf(item)}, controls, std::move(display));
    }
    void disable(Controls);
    void hide(Controls);
    ItemRef item(Opc row);  ///< with its command, made once for the group
    static WriteRoad through(HartCommand& write) { return {&write, WriteRoad::Command}; }
    WriteRoad through(Opc row);
    static WriteRoad indexed(HartCommand& write, int index) { return {&write, WriteRoad::IndexedCode, index}; }
    static WriteRoad withFaultLevel(HartCommand& write) { return {&write, WriteRoad::FaultOutput}; }
    static WriteRoad byGroup(HartCommand& write) { return {&write, WriteRoad::ByGroup}; }
    void whole(HartCommand&);     ///< every field gets an item, not only the bound ones
    void onDemand(HartCommand&);  ///< the same; ReadSpecialData reads them, not the subscription
    /// Sent and read at each refresh, in this order. The only way for commands with a request: a subscription would
    /// read what another group asked for last.
    void refresh(HartCommand&, Arguments request);
    void showEachStep() { m_showEachStep = true; }  ///< WM_DATA_STEP after each of them
    DWORD execute(HartCommand&, const Arguments& request);
    DWORD ask(HartCommand&, const Arguments& request);  ///< executes and reads it
    virtual DWORD WriteItemMethod3(ClientSideItem&, const VARIANT&) { return QOR_E_NOT_SUPPORTED; }

private:
    friend class HartCommand;
    struct Step {
        HartCommand* command;
        Arguments request;
    };
    DWORD StartServerGroup();
    DWORD AddServerItems(const Items&);
    DWORD AdoptServerItems();
    DWORD Activate(const Items&, bool);
    static std::vector<OPCHANDLE> HandlesOnServer(const Items&);
    DWORD Read(const Items&);
    DWORD Request(const Items&);
    DWORD Write(const Items&);
    void Append(const Items&);
    void Remove(const Items&);
    void CompleteCommands();
    void Forget(HartCommand&);

    GroupKind m_kind;
    const int m_number;
    const ProtocolHelper& m_protocol;
    HWND m_window;
    UINT m_message = 0;
    std::optional<DWORD> m_startResult;
    std::unique_ptr<ServerGroup> m_server;
    CComPtr<OPCDataCallback> m_sink;

    mutable std::mutex m_lock;  // worker threads use these three
    Items m_items;
    std::vector<bool> m_activeStates;
    FILETIME m_holdUntil;

    std::vector<int> m_disabled, m_hidden;
    std::vector<CString> m_unnumbered;
    std::atomic<bool> m_readsSuspended = false;
    std::vector<HartCommand*> m_commands;
    std::vector<std::unique_ptr<HartCommand>> m_created;  // for rows of "OpcItemId"
    std::vector<Step> m_refresh;
    bool m_needsRefresh = false, m_showEachStep = false;
};
