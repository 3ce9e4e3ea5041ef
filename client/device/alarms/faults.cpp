#include "client/device/alarms/faults.h"
#include "client/device/alarms/statuslists.h"
#include "client/device/connection/transmitter.h"
#include "client/device/kinds/statuscode.h"
#include <algorithm>

std::vector<AlarmBit> GetFaultBits(const AlarmBits& bits) {
    std::vector<AlarmBit> all;
    for (const Severity severity : {Severity::Critical, Severity::Operational}) {
        const StatusColumns columns = GetStatusColumns(severity);
        for (const std::vector<Alarm>& column : {columns.left, columns.right})
            for (const Alarm alarm : column) {
                const AlarmBit bit = bits[alarm];
                const auto same = std::ranges::find(all, bit.item.id, [](const AlarmBit& b) { return b.item.id; });
                if (same != all.end())
                    same->mask |= bit.mask;
                else if (bit.item)
                    all.push_back(bit);
            }
    }
    return all;
}
int FaultStatusOf(const QorGroup& group, std::span<const AlarmBit> bits) {
    bool isWhole = !bits.empty();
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
        if (!same || !same->isValueRequired || same->GetTimeStamp().Value() >= item->GetTimeStamp().Value()) continue;
        same->Deliver(item->GetValue(), item->GetQuality(), item->GetTimeStamp(), true);
        same->SetReadFailed(false);
        isNews = true;
    }
    if (isNews) PostMessage(Session().mainFrame, WM_FAULTS_SHARED);
}
void FaultLight::Switch(bool on) {
    if (std::exchange(m_isOn, on) == on) return;
    s_lit += on ? 1 : -1;
    PostMessage(Session().mainFrame, WM_FAULTS_SHARED);
}
