#include "client/logging/storageslots.h"
#include "catalogue/variables.h"
#include "client/device/access/busy.h"

static DWORD ReadSlot(DeviceDataLoggerGroup& group, int slot, std::vector<StorageSlot>& found) {
    const int variable = group.ReadStorageTypeValue();
    if (variable != Variable::None) found.push_back({slot, variable});
    const ClientSideItem* item = group.FindItem(Register("w42832_TriggerStorageTypeValue"));
    return !item || item->IsReadFailed() ? QOR_E_SYNC_READ_FAILED : 0;
}

DWORD SlotSeries::Run(DeviceDataLoggerGroup& group, const std::function<bool()>& mayGoOn) {
    for (; next < kStorageSlots; ++next) {
        if (!mayGoOn()) return QOR_S_READ_SUSPENDED;
        const DeviceAccess access;  // another series would move the index
        DWORD now = group.SelectStorageType(next);
        if (!now && wanted)
            now = group.WriteStorageTypeValue(next < std::ssize(*wanted) ? wanted->at(std::size_t(next))
                                                                         : Variable::None);
        else if (!now)
            now = ReadSlot(group, next, found);
        if (!result) result = now;
        if (now && !IsRefusal(now)) next = kStorageSlots;  // the next request would meet the same, after the same wait
    }
    isOver = true;
    return result;
}
