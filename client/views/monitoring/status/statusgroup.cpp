/*
 * Builds the group behind a status page by pairing each alarm of a severity with a light and
 * binding that light to the alarm's bit. The constructor does all the work, and the page later
 * walks the resulting list.
 */
#include "client/views/monitoring/status/statusgroup.h"
#include "client/device/displays/displays.h"
#include "client/device/group/itemsource.h"
#include "client/views/monitoring/status/status.h"

/// By severity.
static constexpr GroupKind kKinds[] = {
    {L"STATUS_CRITICAL_DEFAULT", true},
    {L"STATUS_OPERATIONAL_DEFAULT", true},
    {L"STATUS_INFORMATIONAL_DEFAULT", true},
};

StatusGroup::StatusGroup(Severity severity) : QorGroup(kKinds[int(severity)]) {
    const StatusColumns columns = GetStatusColumns(severity);
    for (const std::vector<Alarm>* column : {&columns.left, &columns.right}) {
        // kLights alternates left and right, so the left column takes places 0, 2, 4 and the right
        // one 1, 3, 5. A column can hold 15 alarms at most, as place 30 is past the table's end.
        int place = column == &columns.right;
        for (const Alarm alarm : *column) {
            const auto light = StatusDialog::Id(StatusDialog::kLights[place]);
            const AlarmBit bit = m_bits[alarm];
            if (bit.item && (bind(bit.item, {light}, bit.GetDisplay()) || LacksNumber(GetShortName(bit.item.id))))
                m_lights.push_back({light, alarm});
            // Moves on even when the alarm got no light, which leaves a gap and keeps the others
            // in their places.
            place += 2;
        }
    }
}
