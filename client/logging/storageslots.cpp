/*
 * Goes through a trigger's slots one at a time and either collects what they hold or makes them
 * hold what is wanted. DeviceAccess is taken anew for each slot, so other users of the transmitter
 * wait for one slot at most. The position is kept in next, which lets a suspended run go on with
 * the slot it had not begun.
 */
#include "client/logging/storageslots.h"
#include "catalogue/variables.h"
#include <array>

/// Another master may select another trigger or slot at any moment.
static DWORD ReadSlot(DeviceDataLoggerGroup& group, int slot, int& variable) {
    ClientSideItem *index = group.FindItem(Register("w42831_TriggerStorageTypeIndex")),
                   *value = group.FindItem(Register("w42832_TriggerStorageTypeValue"));
    if (const DWORD r = group.SelectStorageType(slot)) return r;
    // The index is read back together with the value, to prove below that the value belongs to
    // this slot.
    if (const DWORD r = group.ReadItems(std::array{index, value})) return r;
    variable = QorGroup::ValueOf(value);
    return QorGroup::ValueOf(index) == slot ? 0 : QOR_E_ALREADY_BUSY;
}
static DWORD WriteSlot(DeviceDataLoggerGroup& group, int trigger, int variable) {
    if (const DWORD r = group.Check({{group.FindItem(Register("w42800_TriggerIndex")), trigger}})) return r;
    return group.WriteStorageTypeValue(variable);
}

DWORD SlotSeries::Run(DeviceDataLoggerGroup& group, const std::function<bool()>& mayGoOn) {
    while (!IsOver()) {
        if (!mayGoOn()) return QOR_S_READ_SUSPENDED;
        const DeviceAccess access;  // another series would move the index
        const int slot = next;
        int held = Variable::None;
        result = ReadSlot(group, slot, held);
        if (!result && wanted) {
            // With wanted = {5, 9}, slot 0 gets 5, slot 1 gets 9 and slots 2 to 31 get None.
            const int variable = slot < std::ssize(*wanted) ? wanted->at(std::size_t(slot)) : Variable::None;
            // A slot that already holds the right variable costs no write.
            if (variable != held) result = WriteSlot(group, trigger, variable);
        } else if (!result && held != Variable::None) {
            found.push_back({slot, held});
        }
        // A failure moves next to 32, so a later call returns the same result without asking the
        // transmitter.
        next = result ? kStorageSlots : slot + 1;
    }
    return result;
}
