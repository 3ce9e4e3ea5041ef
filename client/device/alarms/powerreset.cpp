/*
 * Reads whether a power reset is reported and, if so, writes zero to the register that clears it.
 */
#include "client/device/alarms/powerreset.h"
#include "catalogue/openregisters.h"
#include "client/device/group/group.h"
#include <tuple>

namespace {
struct PowerResetGroup : QorGroup {
    PowerResetGroup() : QorGroup(GroupKind{L"POWER_RESET_ALARM"}) {}
    ClientSideItem* occurred = bind("wbf30001_15_PowerResetOccurred");
    ClientSideItem* clear = bind(Open("w4xxxx_ClearPowerReset"));
};
}  // namespace

void ClearPowerReset() {
    PowerResetGroup group;
    if (!group.occurred || !group.clear || group.Start({}, false)) return;
    // ReadItems gives zero on success, so nothing is written after a failed read or when no reset
    // is reported.
    if (!group.ReadItems({&group.occurred, 1}) && QorGroup::ValueOf(group.occurred, 0))
        std::ignore = group.WriteItem(group.clear, VARIANT(std::int16_t(0)));  // the alarm stays, and says so itself
}
