// The group's writes: which items, and what their results mean.
#include "client/device/access/busy.h"
#include "client/device/access/itemanswer.h"
#include "client/device/access/servergroup.h"
#include "client/device/delivery/pause.h"
#include "client/device/group/fieldlimits.h"
#include "client/device/group/group.h"
#include "client/device/group/protocolhelper.h"
#include "client/device/group/rehearsal.h"
#include "client/device/group/selection.h"
#include "shared/qorfault/qorerror.h"

/// HART's warnings, such as "set to nearest possible value" and "span too small": the transmitter has done it.
static bool IsRemark(int code) {
    // So 8, 24 and 96 are remarks, while 7, 9, 28 and 95 are not.
    return code == 8 || code == 14 || (code >= 24 && code <= 27) || code == 30 || code == 31 || code >= 96;
}
// The order of the tests decides. Busy comes before silence, because a busy item may be sent again
// while a silent one may have been changed. Over HART, without the failure mark, code 7 gives
// QOR_E_WRITE_PROTECTED, 8 gives 0 as a remark and 9 gives QOR_S_VALUE_REJECTED.
DWORD QorGroup::MapItemResult(HRESULT itemResult) {
    if (FAILED(itemResult)) return QorError::SetOpcError(itemResult);
    if (!CurrentConnection().IsIdentified()) return 0;
    const auto [hasFailed, code] = ItemAnswer(itemResult);
    if (IsBusy(itemResult)) return QOR_E_ALREADY_BUSY;
    if ((hasFailed && !code) || IsAnsweredLater(itemResult)) return QOR_S_NO_RESPONSE;  // it may have taken the value
    if (!CurrentConnection().IsHart()) return hasFailed ? QOR_S_VALUE_REJECTED : 0;
    if (hasFailed) return QOR_S_COMM_ERROR;
    if (constexpr int kWriteProtected = 7; code == kWriteProtected) return QOR_E_WRITE_PROTECTED;
    return code && !IsRemark(code) ? QOR_S_VALUE_REJECTED : 0;
}

/// "Busy" means that nothing was done: it goes again, whatever it does. After "later" what `acts` may have acted.
static DWORD WriteWhileBusy(ServerGroup& server, std::span<const OPCHANDLE> handles, std::span<const VARIANT> values,
                            bool acts, std::vector<HRESULT>& errors) {
    const auto isDue = [acts](HRESULT h) { return IsBusy(h) || (IsAnsweredLater(h) && !acts); };
    BusyWait wait;
    // Every item starts as busy, so the first round sends them all and later rounds only those
    // still due.
    errors.assign(handles.size(), BusyAnswer());
    do {
        std::vector<OPCHANDLE> due;
        std::vector<VARIANT> theirs;
        std::vector<HRESULT> answers;
        for (std::size_t i = 0; i < errors.size(); ++i)
            if (isDue(errors[i])) {
                due.push_back(handles[i]);
                theirs.push_back(values[i]);
            }
        if (const DWORD result = server.Write(due, theirs, answers)) return result;
        // Some item was settled in this round, so the wait is extended as long as there is
        // progress.
        if (!std::ranges::all_of(answers, isDue)) wait.Extend();
        // `answers` holds one entry for each due item, in the order of `errors`. Each `former` is
        // tested before it is overwritten, so the same items are picked as when `due` was filled.
        for (auto answer = answers.begin(); HRESULT & former : errors) {
            if (!isDue(former)) continue;
            const HRESULT next = *answer++;
            // An item answered "later" and then "busy" stays at "later". If the wait ends there,
            // MapItemResult reports no response, which admits that the first write may have
            // arrived, instead of busy, which would deny it.
            if (!IsAnsweredLater(former) || !IsBusy(next)) former = next;  // else it is busy with the first
        }
    } while (std::ranges::any_of(errors, isDue) && wait.Pause());
    // Zero means only that the calls went through; items may still be busy or unanswered, and the
    // caller must look at `errors`.
    return 0;
}

/// In a row of writes, as of a file, it is asked for now and then.
static DWORD RenewByteOrder(const QorGroup::Items& items) {
    constexpr int kTrustMs = 10000;
    const bool hasFloat = std::ranges::any_of(items, [](auto& item) { return item->GetRequestedValue().vt == VT_R4; });
    // Rows without a float skip the question and its possible failure.
    return hasFloat ? CurrentConnection().RenewFloatByteOrder(kTrustMs) : 0;
}
DWORD QorGroup::Write(const Items& items) {
    // Comes before any value is collected; if the byte order cannot be had, nothing is sent and
    // all items are marked.
    if (const DWORD r = RenewByteOrder(items)) {
        for (auto& unsent : items) unsent->SetWriteFailed(true);
        return r;
    }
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
        there.push_back(item);
        handles.push_back(item->GetServerHandle());
        values.push_back(item->GetRequestedValue());
        // Checked before the server is called, so one value that does not fit keeps the whole row
        // from being sent.
        if (const DWORD r = FitToField(item->id, values.back())) {  // the others might be the rest of its command
            for (auto& unsent : items) unsent->SetWriteFailed(true);
            return r;
        }
    }
    if (there.empty()) return result;
    std::vector<HRESULT> errors;
    // One such item sets the flag for the whole call, so after "later" none of the items is sent
    // again.
    const bool acts = std::ranges::any_of(there, [&](auto& item) { return m_protocol.ActsOnEachWrite(*item); });
    if (const DWORD r = WriteWhileBusy(*m_server, handles, values, acts, errors)) {
        for (auto& item : there) item->SetWriteFailed(true);
        return r;
    }
    for (std::size_t i = 0; i < there.size(); ++i)
        if (const DWORD r = MapItemResult(errors[i])) {
            there[i]->SetWriteFailed(true);
            // The first refusal stays until a result that is no refusal comes, and of those the
            // last one wins: refusal A, refusal B, silence gives silence; A and B alone give A.
            if (!result || !IsRefusal(r)) result = r;  // one that may have arrived counts more
        }
    return result;
}
DWORD QorGroup::WritePendingItems(bool clearPending, int delayMs) {
    const Items items = Select(*this, [](ClientSideItem& item) { return item.IsPending(); });
    // Drops the note of an earlier write. WriteItemByMethod sets it only after its own write has
    // returned, so a write that passes through here does not wipe the new note.
    m_readBack = nullptr;
    DWORD result = 0;
    // In a rehearsal the items are only noted: nothing is sent, the result is 0, and the pending
    // flags are still cleared if asked.
    if (auto* rehearsal = Rehearsal::UnderWay())
        rehearsal->NoteWrite(items);
    else if (delayMs <= 0)
        result = Write(items);
    else {
        QorGroupLock lock;  // nothing else reaches the transmitter between two items
        for (auto& item : items) {
            if (result == QOR_E_OPC_CALL_FAILED) {
                item->SetWriteFailed(true);
                continue;
            }
            // The same ranking as in Write, now across single calls; a success after a failure
            // changes nothing.
            if (const DWORD r = Write({item}); !result || (r && !IsRefusal(r))) result = r;
            PauseForDevice(delayMs);
        }
    }
    if (clearPending)
        for (auto& item : GetItems()) item->ClearPending();
    return result;
}
DWORD QorGroup::WriteItem(ClientSideItem* item, const VARIANT& value) {
    if (!item) return QOR_E_ITEM_NOT_FOUND;
    // Other items already pending go out in the same row.
    item->FlagPending();
    item->SetRequestedValue(value);
    return WritePendingItems(true);
}
// For a float, takes the unit codes the group holds now as the expectation, without reading them
// anew; units with a negative code are left out. Other types go with an empty list.
DWORD QorGroup::WriteItemByMethod(ClientSideItem* item, const VARIANT& value) {
    Expectations units;
    if (value.vt == VT_R4)
        for (auto& unit : Select(*this, TellsUnit))
            if (const int code = ValueOf(unit.get()); code >= 0) units.push_back({unit.get(), code});
    return WriteItemByMethod(item, value, units);
}
DWORD QorGroup::WriteItemByMethod(ClientSideItem* item, const VARIANT& value, const Expectations& expected) {
    if (!item) return QOR_E_ITEM_NOT_FOUND;
    const DeviceAccess access;
    // On success the command is noted in m_readBack, and ReadAfterWrite then leaves its items out
    // of the next read. After a failure nothing is noted, so they are read again.
    const auto readBack = [&](DWORD result) {
        if (!result) m_readBack = item->command;
        return result;
    };
    switch (item->road.method) {
        case WriteRoad::Command:
            // Of all the roads only this one is given `expected`; the others write without regard
            // to it.
            return readBack(m_protocol.WriteThroughCommand(*item, value, expected));
        case WriteRoad::IndexedCode:
            return readBack(m_protocol.WriteIndexedCode(*item, value));
        case WriteRoad::FaultOutput:
            return readBack(m_protocol.WriteFaultOutput(*item, value));
        // This road and AsShown bypass readBack, so no command is noted here for them.
        case WriteRoad::ByGroup:
            return WriteByGroup(*item, value);
        case WriteRoad::AsShown:
            return m_protocol.WriteAsShown(*item, value);
        case WriteRoad::Plain:
            break;
    }
    return QOR_E_NOT_SUPPORTED;
}
