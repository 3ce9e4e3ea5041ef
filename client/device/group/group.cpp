/*
 * Keeps the items of one screen in step with a group on the OPC server. Start creates or joins
 * that server group, settles which items need a variable slot, connects the callback and sees that
 * the items have their handles; from then on CopyToItems spreads what arrives. Items that wait for
 * a slot stay off the server until RenewSlots finds them one. Worker threads share the item list,
 * the active states and the display hold, so these are touched under m_lock, while calls to the
 * server are made on copies and without it.
 */
#include "client/device/group/group.h"
#include "catalogue/servers.h"
#include "catalogue/settingunits.h"
#include "client/device/access/datacallback.h"
#include "client/device/access/groupconnection.h"
#include "client/device/access/servergroup.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/delivery/answerwatch.h"
#include "client/device/delivery/messages.h"
#include "client/device/group/groupinuse.h"
#include "client/device/group/hartcommand.h"
#include "client/device/group/itemsource.h"
#include "client/device/group/protocolhelper.h"
#include "client/device/group/selection.h"
#include "client/device/group/variableslots.h"
#include "platform/base/time.h"
#include "shared/qorfault/qorerror.h"
#include <algorithm>

static int DefaultRate() {
    if (!CurrentConnection().IsIdentified()) return 1000;
    const int baud = CurrentConnection().GetBaudRate();
    if (baud < 4800) return 5000;  // or the scans alone would fill the line
    // 9600 baud, like any rate from 4800 up that isn't named here, gives 3000 ms.
    return baud == 19200 ? 2000 : baud == 38400 ? 1000 : 3000;
}
static bool NeedsSlot(const ClientSideItem& item) {
    return item.source.NeedsSlot() && !item.AwaitsSlot() &&
           CurrentConnection().HasVariable(item.source.standIn->operand);
}
// Items that aren't on the server are left out, so the positions may not match those of the
// argument. Callers skip the server call when nothing is left.
std::vector<OPCHANDLE> QorGroup::HandlesOnServer(const Items& items) {
    std::vector<OPCHANDLE> handles;
    for (auto& item : items)
        if (item->IsOnServer()) handles.push_back(item->GetServerHandle());
    return handles;
}

QorGroup::QorGroup(GroupKind kind)
    : m_kind(kind),
      m_number(RegisterGroup(*this)),
      m_protocol(ProtocolHelper::Get(CurrentConnection().IsHart())),
      m_server(new ServerGroup) {
    if (m_kind.updateRate < 0) m_kind.updateRate = DefaultRate();
}
QorGroup::~QorGroup() {
    if (m_sink) m_sink->Detach();
    UnregisterGroup(m_number);
    // Asked before the clear, which would leave no item to ask.
    const bool hadSlots = std::ranges::any_of(m_items, [](auto& item) { return item->GetSlotIndex() != nullptr; });
    m_items.clear();
    ServerGroup::Retire(std::move(m_server));
    if (hadSlots) PostMessage(CurrentConnection().mainFrame, WM_DEVICE_STATUS_CHANGED);  // that read gives them back
}
void QorGroup::End() {
    SetShown(false);
    m_server->End();
}
bool QorGroup::IsHart() const { return m_protocol.IsHart(); }
CString QorGroup::GetShortName(const CString& itemId) const { return m_protocol.GetShortName(itemId); }
CString QorGroup::GetOpcItemId(Opc row) { return CurrentConnection().GetOpcItemId(row); }
CString QorGroup::IdOf(Register r) {
    const std::string_view name = r.name;
    return kRegisterBranch + CString(name.begin(), name.end());
}

DWORD QorGroup::Start(HWND window, bool readNow) {
    // The optional tells "not started" from the result 0. A failure is kept too: a second call
    // answers the same code and doesn't try again.
    if (m_startResult) return *m_startResult;
    CompleteCommands();
    m_startResult = 0;  // also for a call that comes while this one waits for the server
    m_window = window;
    // The lowest entry of the stack. RestoreActiveState never takes it away.
    m_activeStates.push_back(m_kind.isActive);
    DWORD result = StartServerGroup();
    // An active group gets its first values by subscription, so only an inactive one has to read
    // here.
    if (!result && readNow && !m_kind.isActive) result = ReadActiveItems();
    m_startResult = result;
    return result;
}
/// No value may arrive before the items have their handles.
DWORD QorGroup::StartServerGroup() {
    bool joined = false;
    if (const DWORD r = CreateServerGroup(joined)) return r;
    if (MayAwaitSlots())
        for (auto& item : Select(*this, NeedsSlot)) item->AwaitSlot();
    else
        TakeSlots(GetItems());
    // A joined group may deliver as soon as the callback is connected, and under the client
    // handles that the server already knows, so these are adopted first. A new group has no items
    // on the server yet and can be connected before they are added.
    if (joined)
        if (const DWORD r = AdoptServerItems()) return r;
    if (const DWORD r = AdviseDataCallback()) return r;
    if (!joined) return AddServerItems(GetItems());
    const bool expectsValues = std::ranges::any_of(GetItems(), [](auto& item) { return item->isActive; });
    // The subscription tells only changes, and the adopted items may have had theirs before this
    // screen joined. The refresh has their present values sent.
    return expectsValues ? Refresh() : 0;
}
DWORD QorGroup::CreateServerGroup(bool& joined) {
    return m_server->Create(m_kind.name, m_kind.isActive, DWORD(m_kind.updateRate), OPCHANDLE(m_number), joined);
}
DWORD QorGroup::AdviseDataCallback() {
    // The sink is given the group's number and window, not a pointer to the group.
    CreateObject(&m_sink, m_number, m_window);
    return m_server->Advise(m_sink);
}

// ---- Items

QorGroup::Items QorGroup::GetItems() const {
    std::lock_guard lock(m_lock);
    return m_items;
}
// The pointer doesn't keep the item alive: it is good only as long as the item stays in the group,
// or while the caller holds a list from GetItems.
ClientSideItem* QorGroup::FindItem(const CString& itemId) const {
    std::lock_guard lock(m_lock);
    const auto found = std::find_if(m_items.begin(), m_items.end(), [&](auto& item) { return item->id == itemId; });
    return found == m_items.end() ? nullptr : found->get();
}
ClientSideItem* QorGroup::FindItemByControl(int control) const {
    std::lock_guard lock(m_lock);
    const auto found = std::find_if(m_items.begin(), m_items.end(), [&](auto& item) {
        return std::count(item->controls.begin(), item->controls.end(), control) != 0;
    });
    return found == m_items.end() ? nullptr : found->get();
}
std::unique_ptr<ClientSideItem> QorGroup::CreateItem(const CString& itemId, std::vector<int> controls,
                                                     DisplayPtr display) {
    return CreateItem(ItemRef{nullptr, itemId}, std::move(controls), std::move(display));
}
std::unique_ptr<ClientSideItem> QorGroup::CreateItem(const ItemRef& ref, std::vector<int> controls,
                                                     DisplayPtr display) {
    const CString name = GetShortName(ref.id);
    if (!CurrentConnection().HasDataItem(name)) return nullptr;
    // Only an item with controls is worth a note for the user. One without is left out silently,
    // and in both cases the caller gets null.
    if (LacksNumber(name)) {
        if (!controls.empty()) NoteMissingNumber(name);
        return nullptr;
    }
    auto item = std::make_unique<ClientSideItem>(this, ref.id, display, controls);
    item->isValueRequired = !item->controls.empty();
    if (item->source.isAssumed && item->isValueRequired) NoteMissingNumber(name);
    return item;
}
void QorGroup::NoteMissingNumber(const CString& name) {
    std::lock_guard lock(m_lock);
    if (!std::count(m_unnumbered.begin(), m_unnumbered.end(), name)) m_unnumbered.push_back(name);
}
CString QorGroup::GetNumberAdvice() const {
    std::lock_guard lock(m_lock);
    return ::GetNumberAdvice(m_unnumbered);
}
void QorGroup::Append(const Items& items) {
    std::lock_guard lock(m_lock);
    m_items.insert(m_items.end(), items.begin(), items.end());
}
void QorGroup::Remove(const Items& items) {
    std::lock_guard lock(m_lock);
    // Compares the pointers, not the IDs, so another item with the same ID stays.
    std::erase_if(m_items, [&](auto& item) { return std::find(items.begin(), items.end(), item) != items.end(); });
}
DWORD QorGroup::AddItems(std::vector<std::unique_ptr<ClientSideItem>> created) {
    Items items(std::make_move_iterator(created.begin()), std::make_move_iterator(created.end()));
    Append(items);  // first: their values may come before the server's answer does
    const Items indexes = TakeSlots(items);
    items.insert(items.end(), indexes.begin(), indexes.end());
    const DWORD result = AddServerItems(items);
    // By now the list also holds the slot indexes that TakeSlots has put into the group, so a
    // refusal takes out both.
    if (result) Remove(items);
    return result;
}

// ---- Slots

/// Nobody should wait for a silent transmitter while a screen opens. The values of its other items lead to RenewSlots.
bool QorGroup::MayAwaitSlots() const {
    // Without an active item that needs no slot, no value would come to lead to RenewSlots, so the
    // slots are then taken during the start.
    return m_window && m_kind.isActive &&
           std::ranges::any_of(GetItems(), [](auto& item) { return item->isActive && !item->source.NeedsSlot(); });
}
// Both lists grow together, so the claim at position i belongs to takers[i]. The new indexes join
// the group here, but the caller must still add them to the server.
QorGroup::Items QorGroup::TakeSlots(const Items& items) {
    Items takers, indexes;
    std::vector<const StandIn*> wanted;
    for (auto& item : items)
        if (NeedsSlot(*item)) {
            takers.push_back(item);
            wanted.push_back(item->source.standIn);
        }
    const auto slots = VariableSlots::Take(wanted, m_fillsSlots);
    for (std::size_t i = 0; i < takers.size(); ++i) {
        // No answer about any slot: the takers wait, which keeps them off the server and lets
        // RenewSlots try again. After a loss on the line they also show a communication failure
        // meanwhile.
        if (!slots) {
            if (CurrentGuard()->HasLoss()) takers[i]->StoreRead({}, OPC_QUALITY_COMM_FAILURE, CoFileTimeNow());
            takers[i]->AwaitSlot();
        } else if (const SlotClaim& slot = slots->at(i)) {
            // The slot's index becomes an item of its own, so that CopyToItems can mark the owner
            // as changed when the index changes.
            indexes.push_back(std::make_shared<ClientSideItem>(this, VariableSlots::IndexId(slot->number)));
            indexes.back()->isValueRequired = false;
            indexes.back()->Await();
            takers[i]->SetSlot(slot, indexes.back());
        } else if (takers[i]->isValueRequired) {
            const CString name = GetShortName(takers[i]->id);
            NoteMissingNumber(name);
            const std::vector<int>& controls = takers[i]->controls;
            // No slot for this variable. Its controls are disabled only if the register has no
            // number either.
            if (!registerFacts(ToUtf8(name)).number)
                m_disabled.insert(m_disabled.end(), controls.begin(), controls.end());
        }
    }
    Append(indexes);
    return indexes;
}
bool QorGroup::RenewSlots() {
    const bool isSilent = CurrentGuard()->HasLoss();
    // A lost slot is dealt with even on a silent line, because its value may belong to another
    // variable. Items that merely wait are left alone until the transmitter answers.
    Items items =
        Select(*this, [&](ClientSideItem& item) { return item.HasLostSlot() || (!isSilent && item.AwaitsSlot()); });
    if (items.empty()) return false;
    Items former = WithSlotIndexes(items);
    std::vector<HRESULT> errors;
    const std::vector<OPCHANDLE> there = HandlesOnServer(former);
    // If the server keeps the old items, nothing has been changed on this side yet, and a later
    // call can start afresh.
    if (!there.empty() && m_server->RemoveItems(there, errors)) return false;
    // Leaves only the former indexes in the list. These go from the group for good, while the
    // items themselves stay and get new slots below.
    std::erase_if(former, [&](auto& item) { return std::ranges::count(items, item) != 0; });
    Remove(former);
    for (auto& item : items) {
        item->DropSlot();
        item->StoreRead({}, OPC_QUALITY_BAD, CoFileTimeNow());
    }
    const Items indexes = TakeSlots(items);
    items.insert(items.end(), indexes.begin(), indexes.end());
    AddServerItems(items);
    return true;
}

DWORD QorGroup::AddServerItems(const Items& all) {
    Items items;
    // An item without a slot has no place to be read from yet. RenewSlots adds it later.
    std::ranges::copy_if(all, std::back_inserter(items), [](auto& item) { return !item->AwaitsSlot(); });
    if (items.empty()) return 0;
    std::vector<OPCITEMDEF> definitions;
    for (auto& item : items) definitions.push_back({L"", item->GetServerId(), item->isActive, item->clientHandle});
    std::vector<OPCITEMRESULT> results;
    std::vector<HRESULT> errors;
    if (const DWORD r = m_server->AddItems(definitions, results, errors)) return r;
    bool anyAccepted = false;
    for (std::size_t i = 0; i < items.size(); ++i) {
        // Results are matched by position. With five items and only three results, the last two
        // count as refused instead of being read past the end.
        const bool accepted = i < std::min(results.size(), errors.size()) && SUCCEEDED(errors[i]);
        items[i]->SetServerSide(accepted ? results[i] : OPCITEMRESULT{}, accepted);
        anyAccepted = anyAccepted || accepted;
    }
    // One accepted item is enough for success. If all were refused, the first one's error stands
    // for them.
    return anyAccepted ? 0 : QorError::SetOpcError(errors.empty() ? E_UNEXPECTED : errors[0]);
}
/// Of a server group that another screen made: the same items keep their handles, what it lacks is added.
DWORD QorGroup::AdoptServerItems() {
    std::vector<OPCITEMATTRIBUTES> there;
    if (const DWORD r = m_server->GetItems(there)) return r;
    Items missing;
    for (auto& item : GetItems()) {
        const auto same =
            std::find_if(there.begin(), there.end(), [&](auto& a) { return a.szItemID == item->GetServerId(); });
        if (same == there.end()) {
            missing.push_back(item);
            continue;
        }
        // The server sends values under the handle that it was given first, and CopyToItems looks
        // for that one, so the item takes it over in place of its own.
        item->clientHandle = same->hClient;
        item->SetServerSide({same->hServer, same->vtCanonicalDataType, same->dwAccessRights}, true);
        there.erase(same);  // an ID may stand for two items
    }
    return AddServerItems(missing);
}
DWORD QorGroup::RemoveItems(ItemSpan wanted) {
    // Counted before the slot indexes are added. With two items wanted, one of them unknown and
    // the other with a slot, the list below has two entries, but only one was found.
    const std::size_t found = Select(*this, OneOf(wanted)).size();
    const Items items = WithSlotIndexes(Select(*this, OneOf(wanted)));
    std::vector<HRESULT> errors;
    const std::vector<OPCHANDLE> there = HandlesOnServer(items);
    if (!there.empty())
        if (const DWORD r = m_server->RemoveItems(there, errors)) return r;
    Remove(items);
    for (auto& item : items) {
        item->DropSlot();  // the next ones may need it
        // Another item with the same ID may remain, and then the note and the disabled controls
        // are still right.
        if (!item->source.NeedsSlot() || FindItem(item->id)) continue;
        std::lock_guard lock(m_lock);
        std::erase(m_unnumbered, GetShortName(item->id));  // it may have been refused one
        std::erase_if(m_disabled, [&](int id) { return std::ranges::count(item->controls, id) != 0; });
    }
    return found == wanted.size() ? 0 : QOR_E_ITEM_NOT_FOUND;
}

// ---- Subscription

DWORD QorGroup::SetActive(bool active) {
    {
        std::lock_guard lock(m_lock);
        // The wish is stacked before the server is asked, and stays if the call fails, so each
        // SetActive needs its own RestoreActiveState. From [true], SetActive(false) makes [true,
        // false], and restoring goes back to true.
        m_activeStates.push_back(active);
    }
    return m_server->SetActive(active);
}
void QorGroup::RestoreActiveState() {
    bool before = false;
    {
        std::lock_guard lock(m_lock);
        if (m_activeStates.size() < 2) return;
        m_activeStates.pop_back();
        before = m_activeStates.back();
    }
    // Called without the lock, so that a worker that needs the items doesn't wait for the server.
    m_server->SetActive(before);
}
bool QorGroup::IsMeantToBeActive() const {
    std::lock_guard lock(m_lock);
    return !m_activeStates.empty() && m_activeStates.back();
}
DWORD QorGroup::SetItemsActive(ItemSpan wanted, bool active) {
    const Items items = Select(*this, OneOf(wanted));
    // All are tested before one is changed, so a command that can't be subscribed leaves the
    // others as they were.
    for (auto& item : items)
        if (active && item->command && !item->command->CanBeSubscribed()) return QOR_E_NOT_SUPPORTED;
    // Set also for items that aren't on the server: AddServerItems passes it on when they get
    // there.
    for (auto& item : items) item->isActive = active;
    const DWORD result = Activate(items, active);
    return result || items.size() == wanted.size() ? result : QOR_E_ITEM_NOT_FOUND;
}
DWORD QorGroup::Activate(const Items& items, bool active) {
    const std::vector<OPCHANDLE> there = HandlesOnServer(items);
    std::vector<HRESULT> errors;
    if (there.empty()) return 0;
    if (const DWORD r = m_server->SetItemsActive(there, active, errors)) return r;
    const auto failed = std::find_if(errors.begin(), errors.end(), [](HRESULT h) { return FAILED(h); });
    // Answers the first failure, although the other items may have been switched.
    return failed == errors.end() ? 0 : QorError::SetOpcError(*failed);
}
DWORD QorGroup::SetUpdateRate(DWORD ms) { return m_server->SetUpdateRate(ms); }
DWORD QorGroup::Refresh() { return IsMeantToBeActive() ? m_server->Refresh() : 0; }
void QorGroup::RenewTimeStamps(ItemSpan wanted) {
    std::vector<OPCHANDLE> handles;
    for (const ClientSideItem* item : wanted) handles.push_back(item->GetServerHandle());
    std::vector<OPCITEMSTATE> states = m_server->ReadCache(handles);
    // The cache may give fewer states than were asked for, and the rest keep their stamps.
    for (std::size_t i = 0; i < std::min(states.size(), wanted.size()); ++i) {
        // The mask drops the substatus, so 0xD8, good by local override, still counts as good.
        if ((states[i].wQuality & OPC_QUALITY_MASK) != OPC_QUALITY_GOOD) continue;
        WholeNumberFromDouble(states[i].vDataValue);
        wanted[i]->Confirm(wanted[i]->source.Convert(states[i].vDataValue), states[i].ftTimeStamp);
    }
}
/// What the screen's index moves, and what a PLC may tell all the time, changes without a new unit.
static bool IsSettingWithUnit(const ClientSideItem& item) {
    const SettingWithUnit* setting = FindSettingWithUnit(ToUtf8(item.group->GetShortName(item.id)));
    return setting && setting->count == 1 && !setting->isInput;
}
void QorGroup::CopyToItems(const ServerData& data) {
    if (!data.items.empty() && data.items[0].quality == OPC_QUALITY_GOOD) NoteGoodAnswer();
    const Items items = GetItems();
    bool mayHaveNewUnit = false;
    // Cleared for all first, so that the marks afterwards tell of this delivery alone.
    for (auto& item : items) item->SetChanged(false);
    for (const ServerData::Item& news : data.items)
        for (auto& item : items)
            if (item->clientHandle == news.clientHandle || (item->isActive && news.clientHandle == kAllSubscribed)) {
                const int unit = TellsUnit(*item) ? ValueOf(item.get()) : -1;
                // Must be taken before Deliver replaces it. For a read, or an awaited value, it
                // stays empty: otherwise the numbers of the read requested below could call for
                // yet another one.
                const VARIANT before = data.isRead || item->IsAwaited() ? VARIANT() : item->GetValue();
                item->Deliver(item->source.Convert(news.value), news.quality, news.timeStamp, data.isRead);
                // A change from unit 6 to 7 counts. If the new value can't be told, ValueOf
                // answers the old 6, and a unit that was unknown before gives -1: neither counts
                // as new.
                mayHaveNewUnit |= unit >= 0 && unit != ValueOf(item.get(), unit);
                if (const VARIANT now = item->GetValue(); before.vt == VT_R4 && now.vt == VT_R4 && !(now == before))
                    mayHaveNewUnit |= IsSettingWithUnit(*item);
            }
    // A scan reads numbers and units one after the other: either may be a former one still.
    if (mayHaveNewUnit && !IsHart()) {
        // Every float with controls is awaited again, since its number and unit may not belong
        // together until the requested read has brought both.
        for (auto& item : items)
            if (item->GetValue().vt == VT_R4 && !item->controls.empty()) {
                item->Await();
                item->SetChanged(true);
            }
        RequestReadAllItems();
    }
    for (auto& item : items)
        if (item->GetSlotIndex() && item->GetSlotIndex()->IsChanged()) item->SetChanged(true);
}

void QorGroup::SetDisplayHold(FILETIME until) {
    std::lock_guard lock(m_lock);
    m_holdUntil = until;
}
bool QorGroup::IsValueHeld(FILETIME stamp) {
    // A value without a stamp counts as one of this moment.
    if (!stamp.Value()) stamp = CoFileTimeNow();
    std::lock_guard lock(m_lock);
    if (stamp.Value() < m_holdUntil.Value()) return true;
    // Once the hold has ended it is zero, and no stamp is below that, so even an older one passes
    // from then on.
    m_holdUntil = {};
    return false;
}
DWORD QorGroup::GetDisplayHoldLeft() const {
    constexpr std::uint64_t kTicksPerMs = 10'000;
    const std::uint64_t now = CoFileTimeNow().Value();
    std::lock_guard lock(m_lock);
    // FILETIME counts steps of 100 ns. The added 1 keeps a timer from ending early: 25,000 steps
    // left give 2 + 1 = 3 ms. The comparison comes first because the unsigned difference would
    // wrap once the hold has passed.
    return now < m_holdUntil.Value() ? DWORD((m_holdUntil.Value() - now) / kTicksPerMs) + 1 : 0;
}
