/*
 * Moves an index back and makes sure by reading it.
 */
#include "client/device/group/putback.h"
#include "client/device/delivery/pause.h"
#include "client/device/group/group.h"

// The reading decides, not the write's answer: a write reported as failed may have arrived. If
// another index is read, the write's error is returned, or QOR_E_SYNC_WRITE_FAILED if it had none.
DWORD PutIndexBack(QorGroup& group, const CString& itemId, int index, int pauseMs) {
    constexpr int kTries = 3;
    DWORD result = 0;
    for (int tries = 0; tries < kTries; ++tries) {
        const DWORD refused = group.WriteItemValue(itemId, VARIANT(index));
        PauseForDevice(pauseMs);
        result = group.ReadItemById(itemId);
        if (!result && QorGroup::ValueOf(group.FindItem(itemId)) == index) return 0;
        if (!result) result = refused ? refused : QOR_E_SYNC_WRITE_FAILED;
    }
    return result;
}
