// A group: the items that one screen shows, their counterpart on the server, and the roads between them.
#pragma once
#include "catalogue/modbuscatalogue.h"
#include "client/device/access/opcrow.h"
#include "client/device/group/item.h"
#include "platform/base/message.h"
#include <atomic>
#include <mutex>
#include <optional>
#include <span>

class OPCDataCallback;
class ProtocolHelper;
class ServerGroup;
struct ServerData;

/// What a group is to the server.
struct GroupKind {
    const wchar_t* name;    ///< groups of one name share one server group
    bool isActive = false;  ///< gets values by subscription from the start
    int updateRate = -1;    ///< milliseconds; -1 follows the line's speed
};

/// One value of a request: a code, any other value, what an item of the group holds, or an index that the screen moves.
struct Argument {
    VARIANT value;
    ItemRef from;
    const std::atomic<int>* index = nullptr;  ///< as it is whenever the request is sent
    Argument(int code) : value(code == BYTE(code) ? VARIANT(BYTE(code)) : VARIANT(code)) {}
    Argument(float number) : value(number) {}
    Argument(double) = delete;  // it would become a code
    Argument(VARIANT v) : value(std::move(v)) {}
    Argument(ItemRef r) : from(std::move(r)) {}
    Argument(const std::atomic<int>& present) : index(&present) {}
};
using Arguments = std::vector<Argument>;

/// What a write relies on: a unit or the selected entry, which another master may change at any moment.
struct Expected {
    ClientSideItem* item;  ///< null: nothing
    int code;
};
using Expectations = std::vector<Expected>;

/// Operations answer 0 or a result code. All calls to the server are made one at a time for the whole client.
class QorGroup {
public:
    using Items = std::vector<std::shared_ptr<ClientSideItem>>;
    using ItemSpan = std::span<ClientSideItem* const>;

    explicit QorGroup(GroupKind);
    QorGroup(const QorGroup&) = delete;
    virtual ~QorGroup();

    /// Makes the server group, or joins the one of the same name. The window gets WM_DATA_ARRIVED. Again: answers as
    /// the first time.
    virtual DWORD Start(HWND window, bool readNow);
    void SetInitialActive(bool active) { m_kind.isActive = active; }
    int GetNumber() const { return m_number; }
    HWND GetWindow() const { return m_window; }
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
    ClientSideItem* FindItemWithCallback(const std::vector<int>& controls) const {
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
    /// Another master, or a restart, may have changed what the slots show. A screen's group gets its first ones here,
    /// as soon as the transmitter has answered. True: something has changed.
    bool RenewSlots();

    // ---- Subscription
    DWORD SetActive(bool);
    void RestoreActiveState();  ///< as before the last SetActive
    bool IsMeantToBeActive() const;
    DWORD SetItemsActive(ItemSpan, bool);  ///< QOR_E_NOT_SUPPORTED for a command that writes or has a request
    DWORD SetUpdateRate(DWORD ms);
    DWORD Refresh();                      ///< nothing for an inactive group
    void CopyToItems(const ServerData&);  ///< by the worker that holds the token
    /// The server tells only what has changed, but knows when it has read the others last.
    void RenewTimeStamps(ItemSpan);

    // ---- Reads from the device. All or nothing: with one bad value no item changes. A read command is sent with the
    // request that it remembers; a command that writes or acts is never sent, and gives its last confirmed reply.
    [[nodiscard]] DWORD ReadPendingItems();  ///< back, after they were written
    [[nodiscard]] DWORD ReadItems(ItemSpan);
    [[nodiscard]] DWORD ReadItemsById(std::span<const CString>);
    [[nodiscard]] DWORD ReadItemById(const CString& itemId) { return ReadItemsById({&itemId, 1}); }
    [[nodiscard]] DWORD ReadItemValue(ClientSideItem*, VARIANT& value);
    [[nodiscard]] DWORD Check(const Expectations&);  ///< reads them; QOR_E_UNIT_CHANGED: one has another code by now
    static bool AreMet(const Expectations&);         ///< by what was read last
    [[nodiscard]] DWORD ReadAllItems();              ///< but for write commands, and those that have had no request yet
    // For screens: what the transmitter lacks doesn't keep the rest.
    [[nodiscard]] DWORD ReadActiveItems();  ///< fails when it is silent or busy, or has none of them
    enum class Missing { Fails, IsMarked };
    /// Of ReadAllItems; fails when silent. `Fails`: also when busy for any, or without the first; `IsMarked`: only when
    /// none can be read.
    [[nodiscard]] DWORD ReadEachItem(Missing = Missing::Fails);
    /// What a write may have changed besides, also of ReadSpecialData; but not the command that it read back last.
    void ReadAfterWrite();
    // Without waiting: the values arrive like those of the subscription. Not for commands with a request.
    DWORD RequestItemRead(ClientSideItem*);
    DWORD RequestReadAllItems();  ///< but for those that are only written
    /// What the subscription can't bring: commands that need a request. Runs on the helper thread, and answers the
    /// first failure.
    virtual DWORD ReadSpecialData();
    virtual bool NeedsRefresh() const { return m_needsRefresh; }  ///< the screen asks for it, again and again
    void SetShown(bool on) { m_isShown = on; }                    ///< false: nobody looks at its values
    /// Then, and for a greater need of the line, ReadSpecialData stops with QOR_S_READ_SUSPENDED after its step.
    bool IsReadSuspended() const;
    void End();  ///< its screen has gone: a read that a worker makes for it ends

    // ---- Writes. Items that failed are marked; what the transmitter refused has a code of its own (QOR_S_...).
    /// With a delay they go one by one, with a pause after each.
    [[nodiscard]] DWORD WritePendingItems(bool clearPending, int delayMs = 0);
    [[nodiscard]] DWORD WriteItem(ClientSideItem*, const VARIANT& value);  ///< and whatever else is pending
    DWORD WriteItemValue(const CString& itemId, const VARIANT& value) { return WriteItem(FindItem(itemId), value); }
    /// For items with a road of their own. QOR_E_UNIT_CHANGED: the command's fresh read has brought another code.
    DWORD WriteItemByMethod(ClientSideItem*, const VARIANT& value, const Expectations&);
    /// A number relies on all units that the group shows.
    DWORD WriteItemByMethod(ClientSideItem*, const VARIANT& value);

    // ---- After a write, older values aren't shown
    void SetDisplayHold(FILETIME until);
    bool IsValueHeld(FILETIME stamp);  ///< the first newer stamp ends the hold
    DWORD GetDisplayHoldLeft() const;  ///< milliseconds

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
    static WriteRoad asShown(HartCommand& write) { return {&write, WriteRoad::AsShown}; }
    void whole(HartCommand&);     ///< every field gets an item, not only the bound ones
    void onDemand(HartCommand&);  ///< the same; ReadSpecialData reads them, not the subscription
    /// Sent and read at each refresh, in this order. The only way for commands with a request: a subscription would
    /// read what another group asked for last. With a std::atomic<int> member in it, the request follows that index.
    void refresh(HartCommand&, Arguments request);
    void leaveSlots() { m_fillsSlots = false; }             ///< only those count that show the variable anyway
    void showEachStep() { m_showEachStep = true; }          ///< without waiting for the last of them
    DWORD execute(HartCommand&, const Arguments& request);  ///< one that writes or acts
    DWORD ask(HartCommand&, const Arguments& request);      ///< HartCommand::Ask as a step of ReadSpecialData
    virtual DWORD WriteByGroup(ClientSideItem&, const VARIANT&) { return QOR_E_NOT_SUPPORTED; }
    /// A request that was copied from a read: sets the fields that follow from others.
    virtual void CompleteRequest(HartCommand&) {}

private:
    friend class HartCommand;
    struct Step {
        HartCommand* command;
        Arguments request;
    };
    struct Reading;
    DWORD StartServerGroup();
    DWORD CreateServerGroup(bool& joined);
    DWORD AdviseDataCallback();
    std::unique_ptr<ClientSideItem> CreateItem(const ItemRef&, std::vector<int> controls, DisplayPtr);
    DWORD AddServerItems(const Items&);
    Items TakeSlots(const Items&);  ///< answers their indexes, which are the group's from now on
    bool MayAwaitSlots() const;
    Items WithSlotIndexes(const Items&) const;
    void NoteMissingNumber(const CString& registerName);
    DWORD AdoptServerItems();
    DWORD Activate(const Items&, bool);
    static std::vector<OPCHANDLE> HandlesOnServer(const Items&);
    std::vector<Reading> Fetch(const Items&);
    void FetchTogether(std::span<Reading>);
    DWORD Read(const Items&);
    DWORD ReadAvailable(const Items&);
    DWORD Request(const Items&);
    DWORD Write(const Items&);
    static DWORD MapItemResult(HRESULT);
    void Append(const Items&);
    void Remove(const Items&);
    void CompleteCommands();
    void Forget(HartCommand&);

    GroupKind m_kind;
    const int m_number;
    const ProtocolHelper& m_protocol;
    HWND m_window;
    std::optional<DWORD> m_startResult;
    std::unique_ptr<ServerGroup> m_server;
    CComPtr<OPCDataCallback> m_sink;

    mutable std::mutex m_lock;  // worker threads use these three
    Items m_items;
    std::vector<bool> m_activeStates;
    FILETIME m_holdUntil;

    std::vector<int> m_disabled, m_hidden;
    std::vector<CString> m_unnumbered;
    std::atomic<bool> m_isShown = true;
    std::vector<HartCommand*> m_commands;
    std::vector<std::unique_ptr<HartCommand>> m_created;  // for rows of "OpcItemId"
    std::vector<Step> m_refresh;
    std::atomic<const HartCommand*> m_readBack = nullptr;  // nothing was written since
    std::atomic<const HartCommand*> m_skipped = nullptr;   // during ReadAfterWrite
    bool m_needsRefresh = false, m_showEachStep = false, m_fillsSlots = true;
};
