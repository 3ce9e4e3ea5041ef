/*
 * Two date controls that adjust the Qt editor once it is attached: one refuses days before the day
 * of attaching, the other shows just a time.
 */
#include "platform/ui/pickers.h"
#include <QDateTimeEdit>
#include <QSignalBlocker>
#include "platform/ui/peer.h"

void CFutureDateCtrl::OnAttach(const CString&) {
    As<QDateTimeEdit>(*this, [](auto& e) {
        // A new minimum may change the value shown, which must not look like the user's input.
        const QSignalBlocker quiet(e);
        e.setMinimumDate(QDate::currentDate());
    });
}
bool CFutureDateCtrl::SetTime(const COleDateTime& time) {
    const SYSTEMTIME t = time.GetAsSystemTime();
    // Today passes; an earlier day, or no native editor, gives false and changes nothing.
    const bool isOffered =
        As<QDateTimeEdit>(*this, false, [&](auto& e) { return QDate(t.wYear, t.wMonth, t.wDay) >= e.minimumDate(); });
    return isOffered && CDateTimeCtrl::SetTime(time);
}

void CTimeOfDayCtrl::OnAttach(const CString&) {
    As<QDateTimeEdit>(*this, [](auto& e) {
        const QSignalBlocker quiet(e);
        e.setCalendarPopup(false);
        e.setDisplayFormat("HH:mm:ss");
        e.clearMinimumDate();  // a format without a date pins it
        e.clearMaximumDate();
    });
}
