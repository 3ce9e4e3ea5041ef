/*
 * Gathers the faults that the status pages show, folds them into one mask for each item, and
 * judges from the values read whether one is active. Screens feed the same judgement: younger
 * values are handed to the monitor group, and lit faults are counted in a shared number. Both post
 * a message to the main frame.
 */
#include "client/device/alarms/faults.h"
#include "client/device/alarms/statuslists.h"
#include "client/device/connection/transmitter.h"
#include "client/device/kinds/statuscode.h"
#include <algorithm>

/// Of a Veyra that measures flow, whether or not a status page has them: a screen shows both.
static constexpr Alarm kOfPetroleum[] = {Alarm::A116, Alarm::A117};

static std::vector<Alarm> GetFaults() {
    std::vector<Alarm> all;
    for (const Severity severity : {Severity::Critical, Severity::Operational, Severity::Informational}) {
        const StatusColumns columns = GetStatusColumns(severity);
        for (const auto& column : {columns.left, columns.right})
            for (const Alarm alarm : column)
                if (IsFault(alarm, severity)) all.push_back(alarm);
    }
    const auto t = Session().GetTransmitter();
    // A116 and A117 may be in the columns already; the second time only repeats a bit in
    // GetFaultBits.
    if (t->IsVeyra() && !t->Has(Option::FrequencyInputOnly))
        all.insert(all.end(), std::begin(kOfPetroleum), std::end(kOfPetroleum));
    return all;
}
std::vector<AlarmBit> GetFaultBits(const AlarmBits& bits) {
    std::vector<AlarmBit> all;
    for (const Alarm alarm : GetFaults()) {
        const AlarmBit bit = bits[alarm];
        // One entry for each item: alarms with masks 0x1 and 0x4 in the same item become one entry
        // with 0x5. An alarm without an item is dropped.
        const auto same = std::ranges::find(all, bit.item.id, [](const AlarmBit& b) { return b.item.id; });
        if (same != all.end())
            same->mask |= bit.mask;
        else if (bit.item)
            all.push_back(bit);
    }
    return all;
}
int FaultStatusOf(const QorGroup& group, std::span<const AlarmBit> bits) {
    bool isWhole = !bits.empty();
    // One active bit settles it, even if other items are unreadable. NoAlarm needs a good value
    // from every item, and at least one item.
    for (const AlarmBit& bit : bits) {
        const ClientSideItem* item = group.FindItem(bit.item);
        if (!item || !item->HasGoodValue() || item->IsReadFailed())
            isWhole = false;
        else if (DWORD(QorGroup::ValueOf(item, 0)) & bit.mask)
            return StatusCode::Alarm;
    }
    return isWhole ? StatusCode::NoAlarm : StatusCode::FaultUnknown;
}
void ShareFaults(const QorGroup& shown) {
    const auto t = Session().GetTransmitter();
    const QorGroup* bar = t ? t->GetMonitorGroup() : nullptr;
    bool isNews = false;
    for (const auto& item : bar ? shown.GetItems() : QorGroup::Items()) {
        ClientSideItem* same = item->HasGoodValue() && !item->IsAwaited() ? bar->FindItem(item->id) : nullptr;
        // Only a strictly younger value goes over, so an equal time stamp changes nothing and
        // posts no message.
        if (!same || !same->isValueRequired || same->GetTimeStamp().Value() >= item->GetTimeStamp().Value()) continue;
        same->Deliver(item->GetValue(), item->GetQuality(), item->GetTimeStamp(), true);
        // Otherwise FaultStatusOf would still count the item as unknown, despite its new value.
        same->SetReadFailed(false);
        isNews = true;
    }
    if (isNews) PostMessage(Session().mainFrame, WM_FAULTS_SHARED);
}
void FaultLight::Switch(bool on) {
    // A repeated Switch doesn't count twice, so the destructor takes back exactly what this light
    // added.
    if (std::exchange(m_isOn, on) == on) return;
    s_lit += on ? 1 : -1;
    PostMessage(Session().mainFrame, WM_FAULTS_SHARED);
}
