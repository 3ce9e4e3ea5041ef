// The group's reads: which items, in how many calls, and what counts when some of them fail.
#include "client/device/access/busy.h"
#include "client/device/access/datacallback.h"
#include "client/device/access/groupconnection.h"
#include "client/device/access/servergroup.h"
#include "client/device/access/transmitterguard.h"
#include "client/device/delivery/answerwatch.h"
#include "client/device/delivery/lineuse.h"
#include "client/device/group/group.h"
#include "client/device/group/hartcommand.h"
#include "client/device/group/selection.h"
#include "platform/base/time.h"
#include "platform/com/recentanswers.h"
#include <algorithm>
#include <cmath>
#include <cwchar>

/// What the device said about one item.
struct QorGroup::Reading {
    std::shared_ptr<ClientSideItem> item;
    OPCITEMSTATE state = {};
    DWORD result = 0;
    bool isLacking = false;  ///< the failure is this item's own: the transmitter is there and not busy

    void Store() {
        WholeNumberFromDouble(state.vDataValue);
        item->StoreRead(item->source.Convert(state.vDataValue), state.wQuality, state.ftTimeStamp);
        if (!IsServerSetting(item->id) && item->IsEverRead()) NoteGoodAnswer();
    }
};

namespace {
/// The item's command, if that has to be sent a request before it can be read.
HartCommand* AskedBy(const ClientSideItem& item) {
    return item.command && item.command->IsRead() && !item.command->CanBeSubscribed() ? item.command : nullptr;
}
bool IsReadable(const ClientSideItem& item) {
    return item.IsOnServer() && !item.IsWriteOnly() &&
           (!item.command || item.command->CanBeSubscribed() || item.command->HasRequestToSend());
}
}  // namespace

/// A slot's value counts only with what its index says at the same time.
QorGroup::Items QorGroup::WithSlotIndexes(const Items& items) const {
    const auto isWanted = [&](ClientSideItem& candidate) {
        return std::ranges::any_of(
            items, [&](auto& item) { return item.get() == &candidate || item->GetSlotIndex().get() == &candidate; });
    };
    const bool hasSlots = std::ranges::any_of(items, [](auto& item) { return item->GetSlotIndex() != nullptr; });
    return hasSlots ? Select(*this, isWanted) : items;
}

void QorGroup::FetchTogether(std::span<Reading> readings) {
    std::vector<OPCHANDLE> handles;
    for (const Reading& r : readings) handles.push_back(r.item->GetServerHandle());
    std::vector<OPCITEMSTATE> states;
    std::vector<HRESULT> errors;
    DWORD result = 0;
    BusyWait wait;
    do result = m_server->Read(handles, states, errors);
    while (!result && std::ranges::any_of(errors, IsNotYetRead) && wait.Pause());
    for (std::size_t i = 0; i < readings.size(); ++i) {
        Reading& r = readings[i];
        r.result = result;
        if (result) continue;
        r.state = states[i];
        const DWORD answer = IsNotYetRead(errors[i]) ? QOR_E_ALREADY_BUSY : MapItemResult(errors[i]);
        const bool isGood = (r.state.wQuality & OPC_QUALITY_MASK) == OPC_QUALITY_GOOD;
        const bool isSilent = IsUnheard(answer) || (!IsRefusal(answer) && r.state.wQuality == OPC_QUALITY_COMM_FAILURE);
        r.result = isGood || answer == QOR_E_ALREADY_BUSY ? answer : QOR_E_SYNC_READ_FAILED;
        r.isLacking = r.result && r.result != QOR_E_ALREADY_BUSY && !isSilent;
    }
}
/// One call for all that need no request; a request and a call for each other command, since the server keeps only one
/// request of a command for all groups.
std::vector<QorGroup::Reading> QorGroup::Fetch(const Items& items) {
    std::vector<Reading> readings;
    for (auto& item : WithSlotIndexes(items)) readings.push_back({item});
    for (auto first = readings.begin(); first != readings.end();) {
        HartCommand* command = AskedBy(*first->item);
        const auto end =
            std::stable_partition(first, readings.end(), [&](Reading& r) { return AskedBy(*r.item) == command; });
        std::optional<DeviceAccess> access;
        if (command) access.emplace();
        if (const DWORD refused = command ? command->SendRemembered() : 0)
            for (auto r = first; r != end; ++r) r->result = refused;
        else
            FetchTogether({first, end});
        first = end;
    }
    return readings;
}

DWORD QorGroup::Read(const Items& items) {
    DWORD result = 0;
    for (auto& item : items) {
        item->SetReadFailed(!item->IsOnServer());
        if (!item->IsOnServer()) result = QOR_E_ITEM_NOT_FOUND;
    }
    if (result) return result;
    std::vector<Reading> readings = Fetch(items);
    for (Reading& r : readings) {
        r.item->SetReadFailed(r.result != 0);
        if (!result) result = r.result;
    }
    if (!result)
        for (Reading& r : readings) r.Store();
    return result;
}
/// Fails when the transmitter is silent or busy.
DWORD QorGroup::ReadAvailable(const Items& items) {
    std::vector<Reading> readings = Fetch(items);
    if (std::ranges::count(readings, QOR_S_READ_SUSPENDED, &Reading::result)) return QOR_S_READ_SUSPENDED;
    DWORD result = 0;
    for (Reading& r : readings) {
        // Registers travel in blocks, which fail as a whole.
        if (r.isLacking && !IsHart() && !result && items.size() > 1) FetchTogether({&r, 1});
        r.item->SetReadFailed(r.result != 0);
        if (!r.result) r.Store();
        if (!result && !r.isLacking) result = r.result;
    }
    return result;
}

DWORD QorGroup::ReadPendingItems() {
    return AsReadBack(Read(Select(*this, [](ClientSideItem& item) { return item.IsPending(); })));
}
DWORD QorGroup::ReadItems(ItemSpan wanted) {
    const Items items = Select(*this, OneOf(wanted));
    return items.size() == wanted.size() ? Read(items) : QOR_E_ITEM_NOT_FOUND;
}
DWORD QorGroup::Check(const Expectations& expected) {
    const DWORD result = Read(
        Select(*this, [&](ClientSideItem& item) { return std::ranges::count(expected, &item, &Expected::item) != 0; }));
    return result || AreMet(expected) ? result : QOR_E_UNIT_CHANGED;
}
bool QorGroup::AreMet(const Expectations& expected) {
    return std::ranges::all_of(expected, [](const Expected& e) { return !e.item || ValueOf(e.item) == e.code; });
}
DWORD QorGroup::ReadItemsById(std::span<const CString> ids) {
    std::vector<ClientSideItem*> items;
    for (const CString& id : ids) items.push_back(FindItem(id));
    return ReadItems(items);
}
DWORD QorGroup::ReadItemValue(ClientSideItem* item, VARIANT& value) {
    if (const DWORD r = ReadItems({&item, 1})) return r;
    value = item->GetValue();
    if (value.vt == VT_R4) value.fltVal = ClientSideItem::FixFloatByteOrder(value.fltVal);
    return 0;
}
DWORD QorGroup::ReadAllItems() { return Read(Select(*this, IsReadable)); }
DWORD QorGroup::ReadActiveItems() {
    const Items items = Select(*this, [](ClientSideItem& i) { return IsReadable(i) && i.isActive; });
    if (const DWORD result = ReadAvailable(items)) return result;
    return !items.empty() && std::ranges::all_of(items, &ClientSideItem::IsReadFailed) ? QOR_E_SYNC_READ_FAILED : 0;
}
void QorGroup::ReadAfterWrite() {
    const HartCommand* const fresh = m_readBack.exchange(nullptr);
    const Items items = Select(*this, [&](ClientSideItem& i) {
        return IsReadable(i) && i.isActive && !i.controls.empty() && !(fresh && i.command == fresh);
    });
    const DeviceAccess access;
    ReadAvailable(items);
    if (std::ranges::count(m_refresh, fresh, &Step::command) == 1) m_skipped = fresh;
    if (NeedsRefresh()) ReadSpecialData();
    m_skipped = nullptr;
}
static int NumberOf(const ClientSideItem& reg) {
    const std::size_t number = reg.id.find_first_of(L"0123456789", reg.id.rfind(L'.') + 1);
    return number == reg.id.npos ? 0 : int(std::wcstol(reg.id.c_str() + number, nullptr, 10));
}
/// One request brings both: fields of a command, or neighbouring registers.
static bool TravelTogether(const ClientSideItem& a, const ClientSideItem& b) {
    constexpr int kNear = 5;
    if (!a.command || !b.command) return a.command == b.command && std::abs(NumberOf(a) - NumberOf(b)) <= kNear;
    return a.command->GetCommandName() == b.command->GetCommandName();
}
/// What no screen shows is a setting. Our own writes end what is known of it; another master's may be noticed later.
constexpr std::chrono::seconds kSettingsTrust{120};
/// HART's server knows better: it forgets answers that a write may have outdated.
static bool IsKnownOverModbus(const ClientSideItem& item) {
    constexpr std::uint64_t kTicksPerUs = 10;
    const auto age =
        std::chrono::duration_cast<std::chrono::microseconds>(AnswersSince::Clock::now() - AnswersSince::Get());
    return !CurrentConnection().IsHart() && !item.IsReadFailed() && item.HasGoodValue() &&
           item.GetTimeStamp().Value() >= CoFileTimeNow().Value() - std::uint64_t(age.count()) * kTicksPerUs;
}
/// A step at a time, so that others get the line in between. One that gives way is taken up again by AnswersSince.
DWORD QorGroup::ReadEachItem(Missing missing) {
    Items items = Select(*this, IsReadable);
    bool hasAnswered = false, isBusy = false;
    for (auto first = items.begin(); first != items.end();) {
        // First, since it may take a request of its own: somebody may want the line after it.
        if (LineUse::GivesWay()) CurrentGuard()->Check();
        if (LineUse::MustGiveWay()) return QOR_S_READ_SUSPENDED;
        const auto end = std::stable_partition(first, items.end(),
                                               [next = *first](auto& item) { return TravelTogether(*next, *item); });
        if (std::all_of(first, end, [](auto& item) { return IsKnownOverModbus(*item); })) {
            hasAnswered = true;
            first = end;
            continue;
        }
        std::optional<AnswersSince> known;
        if (LineUse::GivesWay() && CurrentConnection().GetBaudRate() < 4800 &&
            std::none_of(first, end, [](auto& item) { return item->isValueRequired; }))
            known.emplace(AnswersSince::Clock::now() - kSettingsTrust);
        const DeviceAccess access;
        DWORD result = ReadAvailable({first, end});
        if (result == QOR_S_READ_SUSPENDED) return result;
        hasAnswered |= !std::all_of(first, end, [](auto& i) { return i->IsReadFailed(); });
        if (result && hasAnswered) result = ReadAvailable({first, end});  // it was there a moment ago
        if (result && result != QOR_E_ALREADY_BUSY) return QOR_E_SYNC_READ_FAILED;
        isBusy |= result != 0;
        if (missing == Missing::Fails && isBusy) return QOR_E_ALREADY_BUSY;
        if (missing == Missing::Fails && items[0]->IsReadFailed()) return QOR_E_SYNC_READ_FAILED;
        if (LineUse::GivesWay()) CurrentGuard()->CheckAhead();
        first = end;
    }
    return hasAnswered || items.empty() ? 0 : isBusy ? QOR_E_ALREADY_BUSY : QOR_E_SYNC_READ_FAILED;
}

DWORD QorGroup::Request(const Items& items) {
    for (auto& item : items)
        if (AskedBy(*item)) return QOR_E_NOT_SUPPORTED;
    const std::vector<OPCHANDLE> handles = HandlesOnServer(WithSlotIndexes(items));
    return handles.empty() ? 0 : m_server->RequestRead(handles);
}
DWORD QorGroup::RequestItemRead(ClientSideItem* item) {
    const Items items = Select(*this, [&](ClientSideItem& i) { return &i == item; });
    return items.empty() ? QOR_E_ITEM_NOT_FOUND : Request(items);
}
DWORD QorGroup::RequestReadAllItems() {
    return Request(Select(
        *this, [](ClientSideItem& i) { return IsReadable(i) && !AskedBy(i) && (i.isActive || i.isValueRequired); }));
}

// ---- Values for the interfaces' operations

int QorGroup::ValueOf(const ClientSideItem* item, int otherwise) {
    if (bool isOn = false; item && item->GetValue().vt == VT_BOOL && !item->GetBoolValue(isOn)) return isOn;
    int value = 0;
    return item && !item->GetLongValue(value) ? value : otherwise;
}
DWORD QorGroup::GetValue(const ClientSideItem* item, int* out) {
    DWORD value = 0;
    const DWORD result = item ? item->GetULongValue(value) : 0;
    *out = result ? 0 : int(value);
    return result;
}
