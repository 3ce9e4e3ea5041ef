// What displays do with a screen's controls beyond setting texts.
#include "client/device/connection/transmitter.h"
#include "client/shell/screen/telllater.h"
#include "client/shell/screen/texts.h"
#include "client/shell/screen/windowupdater.h"
#include "shared/qorstore/clientdatabase.h"
#include "shared/qorwidgets/qorcombo.h"
#include "shared/qorwidgets/qordatetimectrl.h"

// The day is remembered even if the control is missing or being edited, so that a later month or
// year can use it. If 31 arrives while the control stands in April, 30 is shown; when May arrives,
// the remembered 31 is tried again and fits. The loop stops at 28, which every month has.
void QorWindowUpdater::SetDatePart(int id, DatePart part, int value) {
    auto* control = m_window.Item<QorDateTimeCtrl>(id);
    COleDateTime date;
    if (part == DatePart::Day) m_days[id] = WORD(value);
    if (!control || control->IsHot() || !control->GetTime(date)) return;
    SYSTEMTIME t = date.GetAsSystemTime();
    if (part == DatePart::Month) t.wMonth = WORD(value);
    if (part == DatePart::Year) t.wYear = WORD(value);
    // Day, month and year arrive one by one: a day that the former month lacks waits for the new one.
    if (const auto day = m_days.find(id); day != m_days.end()) t.wDay = day->second;
    while (t.wDay > 28 && COleDateTime(t).GetStatus() != COleDateTime::valid) --t.wDay;
    control->SetTime(COleDateTime(t));
    control->ResetCoolStateValue();
}
// An empty table name leaves the list as it is.
void QorWindowUpdater::SetCodeTable(int id, const CString& table) {
    auto* combo = m_window.Item<QorCodeCombo>(id);
    if (!combo || table.empty()) return;
    combo->SetTableName(table);
    combo->Refill(Session().GetClientDatabase());
}
void QorWindowUpdater::AddCode(int id, const CString& text, int code) {
    if (auto* combo = m_window.Item<QorCodeCombo>(id)) combo->AddLastingEntry(text, code);
}
// Without a transmitter the list is filled without totalizer labels. The notice about a lost
// selection is posted, not shown from here, because the caller may be in no position to open a
// box.
void QorWindowUpdater::RefillCodes(int id) {
    auto* combo = m_window.Item<QorCodeCombo>(id);
    if (!combo) return;
    const auto transmitter = Session().GetTransmitter();
    if (!combo->Refill(Session().GetClientDatabase(), transmitter ? &transmitter->GetTotalizerLabels() : nullptr))
        TellLater(m_window, IDS_SELECTION_GONE);
}
