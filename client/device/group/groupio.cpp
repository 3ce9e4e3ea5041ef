// The group's reads and writes: which items, and what their results mean.
#include "client/device/delivery/datacallback.h"
#include "client/device/delivery/pause.h"
#include "client/device/group/group.h"
#include "client/device/group/groupconnection.h"
#include "client/device/group/hartcommand.h"
#include "client/device/group/protocolhelper.h"
#include "client/device/group/selection.h"
#include "client/device/group/servergroup.h"
#include "platform/base/sync.h"
#include "platform/base/time.h"
#include "shared/qorfault/qorerror.h"

/// The servers put the transmitter's answer into an item's result: bit 30 says that communication failed, bits 8 to 14
/// are its response code; over Modbus the lowest byte is the transmitter's reason.
static DWORD MapItemResult(HRESULT itemResult) {
    constexpr DWORD kTakenWithRemark = 8;
    // With bit 31 clear, over HART: 0x00000700 gives code 7 and a rejected value, 0x00000800 gives
    // 8 and counts as success, 0x40000200 is a communication error and 0x40000000 no response.
    // Over Modbus, 0x40000002 is a rejected value, since its lowest byte is not zero.
    const DWORD code = DWORD(itemResult) >> 8 & 0x7F;
    const bool failed = DWORD(itemResult) & 1u << 30;
    // A server's own error has bit 31 set and is sorted out first, before the other bits are read
    // as the transmitter's answer.
    if (FAILED(itemResult)) return QorError::SetOpcError(itemResult);
    if (!CurrentConnection().IsIdentified()) return 0;
    if (!CurrentConnection().IsHart())
        return !failed ? 0 : DWORD(itemResult) & 0xFF ? QOR_S_VALUE_REJECTED : QOR_S_NO_RESPONSE;
    if (failed) return code ? QOR_S_COMM_ERROR : QOR_S_NO_RESPONSE;
    return code && code != kTakenWithRemark ? QOR_S_VALUE_REJECTED : 0;
}
static bool IsGood(WORD quality) { return (quality & OPC_QUALITY_MASK) == OPC_QUALITY_GOOD; }

/// A write command's items are left out: reading one may send the command.
static bool IsReadable(const ClientSideItem& item) {
    return item.IsOnServer() && !item.IsWriteOnly() && (!item.command || item.command->IsRead());
}

// All or nothing: values are stored only when every item has passed, so one failure leaves all the
// old values in place. An item that is not on the server ends it before any call.
DWORD QorGroup::Read(const Items& items) {
    std::vector<OPCHANDLE> handles;
    DWORD result = 0;
    for (auto& item : items) {
        // Also clears the mark of an earlier failure for items that are on the server.
        item->SetReadFailed(!item->IsOnServer());
        if (!item->IsOnServer()) result = QOR_E_ITEM_NOT_FOUND;
        handles.push_back(item->GetServerHandle());
    }
    if (result || items.empty()) return result;

    std::vector<OPCITEMSTATE> states;
    std::vector<HRESULT> errors;
    result = m_server->Read(handles, states, errors);
    if (result) {
        for (auto& item : items) item->SetReadFailed(true);
        return result;
    }
    for (std::size_t i = 0; i < items.size(); ++i)
        if (!IsGood(states[i].wQuality)) {
            items[i]->SetReadFailed(true);
            result = QOR_E_SYNC_READ_FAILED;
        }
    // The item results are looked at only when every quality was good; otherwise
    // QOR_E_SYNC_READ_FAILED stands. Of several failures here the last one is returned, but each
    // item is marked.
    if (!result)
        for (std::size_t i = 0; i < items.size(); ++i)
            if (const DWORD r = MapItemResult(errors[i])) {
                items[i]->SetReadFailed(true);
                result = r;
            }
    if (result) return result;
    for (std::size_t i = 0; i < items.size(); ++i) {
        WholeNumberFromDouble(states[i].vDataValue);
        items[i]->StoreRead(states[i].vDataValue, states[i].wQuality, states[i].ftTimeStamp);
    }
    return 0;
}
DWORD QorGroup::ReadPendingItems(bool clearPending) {
    const Items items = Select(*this, [](ClientSideItem& item) { return item.IsPending(); });
    const DWORD result = Read(items);
    // The flags go even when the read failed, so a repeat has to set them again.
    if (clearPending)
        for (auto& item : items) item->SetPending(false);
    return result;
}
DWORD QorGroup::ReadItems(ItemSpan wanted) {
    const Items items = Select(*this, OneOf(wanted));
    // A shorter selection means that some wanted item was not found in this group; then nothing is
    // read at all.
    return items.size() == wanted.size() ? Read(items) : QOR_E_ITEM_NOT_FOUND;
}
DWORD QorGroup::ReadItemsById(std::span<const CString> ids) {
    std::vector<ClientSideItem*> items;
    for (const CString& id : ids) items.push_back(FindItem(id));
    return ReadItems(items);
}
// `value` is touched only on success. Floats get their byte order put right here on the copy,
// while the item keeps the value as it was stored.
DWORD QorGroup::ReadItemValue(ClientSideItem* item, VARIANT& value) {
    if (const DWORD r = ReadItems({&item, 1})) return r;
    value = item->GetValue();
    if (value.vt == VT_R4) value.fltVal = ClientSideItem::FixFloatByteOrder(value.fltVal);
    return 0;
}
DWORD QorGroup::ReadAllItems(bool boundOnly) {
    return Read(Select(*this, [&](ClientSideItem& i) { return IsReadable(i) && !(boundOnly && i.controls.empty()); }));
}
DWORD QorGroup::ReadActiveItems(bool boundOnly) {
    return Read(Select(
        *this, [&](ClientSideItem& i) { return IsReadable(i) && i.isActive && !(boundOnly && i.controls.empty()); }));
}

// Tries everything in one call and splits up only if that fails. Items A and B of one command, C
// without a command and D of another are then read as {A, B}, {C}, {D}, so that a failing part
// does not keep the others from being stored.
DWORD QorGroup::ReadEachItem() {
    Items items = Select(*this, IsReadable);
    if (items.empty() || !Read(items)) return 0;
    // A copy of the pointer, since the element itself is erased after the first round.
    const auto first = items[0];
    while (!items.empty()) {
        // `lead` is captured by value because the partition moves the elements about while it
        // compares with them.
        const auto rest = std::stable_partition(items.begin(), items.end(), [lead = items[0]](auto& item) {
            return item == lead ||
                   (lead->command && item->command == lead->command);  // a command brings all its fields
        });
        Read({items.begin(), rest});
        // `first` is read in the first round only, so this ends the loop there or not at all.
        // Failures in later rounds show in the items' marks, not in the result, which is 0.
        if (first->IsReadFailed()) return QOR_E_SYNC_READ_FAILED;  // nobody answers
        items.erase(items.begin(), rest);
    }
    return 0;
}

DWORD QorGroup::Request(const Items& items) {
    const std::vector<OPCHANDLE> handles = HandlesOnServer(items);
    // Having nothing to ask for counts as success.
    return handles.empty() ? 0 : m_server->RequestRead(handles);
}
DWORD QorGroup::RequestPendingRead(bool clearPending) {
    const Items items = Select(*this, [](ClientSideItem& item) { return item.IsPending(); });
    const DWORD result = Request(items);
    // Cleared once the request is out, not when the values arrive.
    if (clearPending)
        for (auto& item : items) item->SetPending(false);
    return result;
}
DWORD QorGroup::RequestItemRead(ClientSideItem* item) {
    // Null or an item of another group matches nothing and gives QOR_E_ITEM_NOT_FOUND.
    const Items items = Select(*this, [&](ClientSideItem& i) { return &i == item; });
    return items.empty() ? QOR_E_ITEM_NOT_FOUND : Request(items);
}
DWORD QorGroup::RequestReadAllItems(bool boundOnly) {
    return Request(
        Select(*this, [&](ClientSideItem& i) { return IsReadable(i) && !(boundOnly && i.controls.empty()); }));
}

// Unlike Read, this goes on without the items that are not on the server. With A missing, B taken
// and C rejected, A and C are marked and the result is C's, which replaces QOR_E_ITEM_NOT_FOUND.
DWORD QorGroup::Write(const Items& items) {
    std::vector<OPCHANDLE> handles;
    std::vector<VARIANT> values;
    Items there;
    DWORD result = 0;
    for (auto& item : items) {
        item->SetWriteFailed(!item->IsOnServer());
        if (!item->IsOnServer()) {
            result = QOR_E_ITEM_NOT_FOUND;
            continue;
        }
        // `there`, `handles` and `values` grow together, so that one index fits all three and also
        // `errors`; an index into `items` would be off after a missing item.
        there.push_back(item);
        handles.push_back(item->GetServerHandle());
        values.push_back(item->GetRequestedValue());
    }
    if (there.empty()) return result;
    std::vector<HRESULT> errors;
    if (const DWORD r = m_server->Write(handles, values, errors)) {
        for (auto& item : there) item->SetWriteFailed(true);
        return r;
    }
    for (std::size_t i = 0; i < there.size(); ++i)
        if (const DWORD r = MapItemResult(errors[i])) {
            there[i]->SetWriteFailed(true);
            result = r;
        }
    return result;
}
DWORD QorGroup::WritePendingItems(bool clearPending, int delayMs) {
    const Items items = Select(*this, [](ClientSideItem& item) { return item.IsPending() && !item.isLinked; });
    DWORD result = 0;
    // Without a delay all items go in one call; with one, each goes alone and is followed by a
    // pause.
    if (delayMs <= 0)
        result = Write(items);
    else {
        QorGroupLock lock;  // nothing else reaches the transmitter between two items
        for (auto& item : items) {
            // Once the call itself has failed, the rest are marked as failed without being sent
            // and without pauses.
            if (result == QOR_E_OPC_CALL_FAILED) {
                item->SetWriteFailed(true);
                continue;
            }
            // A later success does not hide an earlier failure; a later failure replaces it.
            if (const DWORD r = Write({item})) result = r;
            PauseForDevice(delayMs);
        }
    }
    // Covers all items of the group, so linked ones, which were not written, lose their flag as
    // well.
    if (clearPending)
        for (auto& item : GetItems()) item->SetPending(false);
    return result;
}
// Goes by way of the pending flags, so any other unlinked item that is already pending is written
// too, and afterwards no item is pending.
DWORD QorGroup::WriteItem(ClientSideItem* item, const VARIANT& value) {
    if (!item) return QOR_E_ITEM_NOT_FOUND;
    item->FlagPending();
    item->SetRequestedValue(value);
    return WritePendingItems(true);
}
DWORD QorGroup::WriteItemByMethod(ClientSideItem* item, const VARIANT& value) {
    if (!item) return QOR_E_ITEM_NOT_FOUND;
    // Held until the return, since a road may take several exchanges with the device.
    const DeviceAccess access;
    switch (item->road.method) {
        case WriteRoad::Command:
            return m_protocol.WriteThroughCommand(*item, value);
        case WriteRoad::IndexedCode:
            return m_protocol.WriteIndexedCode(*item, value);
        case WriteRoad::FaultOutput:
            return m_protocol.WriteFaultOutput(*item, value);
        case WriteRoad::ByGroup:
            return WriteItemMethod3(*item, value);
        // A plain item has no special road: nothing is sent and the caller gets
        // QOR_E_NOT_SUPPORTED.
        case WriteRoad::Plain:
            break;
    }
    return QOR_E_NOT_SUPPORTED;
}

// ---- Values for the interfaces' operations

int QorGroup::ValueOf(const ClientSideItem* item, int otherwise) {
    int value = 0;
    // GetLongValue answers nonzero on failure, so `otherwise` stands for both a null item and a
    // value that cannot be had as a number.
    return item && !item->GetLongValue(value) ? value : otherwise;
}
// `*out` is set in every case. A null item gives result 0 and value 0, which looks the same as an
// item that holds zero.
DWORD QorGroup::GetValue(const ClientSideItem* item, int* out) {
    DWORD value = 0;
    const DWORD result = item ? item->GetULongValue(value) : 0;
    *out = result ? 0 : int(value);
    return result;
}
