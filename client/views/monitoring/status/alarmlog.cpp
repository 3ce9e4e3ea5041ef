// The transmitter's alarm log: the alarms that are active or not yet acknowledged, on a tab for each priority.
#include "client/device/access/transmitterguard.h"
#include "client/device/alarms/alarmtable.h"
#include "client/shell/app/app.h"
#include "client/shell/page/pagerows.h"
#include "client/shell/screen/act.h"
#include "client/shell/screen/reasons.h"
#include "client/views/monitoring/status/sheetview.h"
#include "client/views/monitoring/status/status.h"
#include "platform/ui/clickrest.h"
#include "platform/ui/readout.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qoronoffpic.h"
#include <algorithm>
#include <utility>

namespace {
using namespace AlarmLogDialog;
using StatusDialog::CloseButton, StatusDialog::kRowsOfColumn;
const ClientText IDS_ALARM_LOG(10073, L"Transmitter Alarm Log Dialog");
const ClientText IDS_ALARM_LOG_TITLE(10758, L"Transmitter Alarm Log - ");
const ClientText IDS_HIGH_PRIORITY(10759, L"High Priority");
const ClientText IDS_LOW_PRIORITY(10760, L"Low Priority");
// OnAcknowledge shows this for QOR_E_UNIT_CHANGED alone; other results go to Report.
const ClientText IDS_NOT_ACKNOWLEDGED(
    L"The alarm is not acknowledged.  Another master may have selected another alarm meanwhile, which is acknowledged "
    L"in its place: please look at the log.");

// The headings run from 1002 to 1005, between NeedsModbus at 1001 and NoAlarms at 1006. One more
// heading at the end would take the id of NoAlarms.
enum { kRows = 2 * kRowsOfColumn, StatusHeading = 1002, AlarmHeading, RightStatusHeading, RightAlarmHeading };
// Puts a row of the left column beside the one 15 further on. Pair(2) holds rows 2 and 17: lights
// 1625 and 1711, boxes 1892 and 1907. Everything starts hidden, and RebuildRows shows what the log
// fills.
constexpr Line Pair(int left) {
    constexpr int kUsual = 6;  // a log of so many alarms moves no button while it fills
    const int right = left + kRowsOfColumn;
    const unsigned style = left < kUsual ? Hidden | KeepsRoom : Hidden;
    return Row(Ctl<QorOnOffPic>(LightOf(left), L"", style), Ctl<CCheckBox>(BoxOf(left), L"", style),
               Ctl<QorOnOffPic>(LightOf(right), L"", Hidden), Ctl<CCheckBox>(BoxOf(right), L"", Hidden));
}
// clang-format off
constexpr Line kLines[] = {
    Row(Ctl<CNotice>(NeedsModbus, L"The alarm log needs a Modbus connection.", Hidden)),
    Row({Reading, L"Reading the alarm log...", Hidden | KeepsRoom}),
    Same({NoAlarms, L"No alarms", Hidden}),
    Row({StatusHeading, L"Status", Hidden}, {AlarmHeading, L"Ack  Alarm", Hidden},
        {RightStatusHeading, L"Status", Hidden}, {RightAlarmHeading, L"Ack  Alarm", Hidden}),
    Pair(0), Pair(1), Pair(2), Pair(3), Pair(4), Pair(5), Pair(6), Pair(7),
    Pair(8), Pair(9), Pair(10), Pair(11), Pair(12), Pair(13), Pair(14),
    Buttons(button(CloseButton, L"Close", Closing), button(ConfigPage::ApplyButton, L"Apply", Default)),
};
// clang-format on
constexpr DialogTemplate kDialog{298, L"Alarm Log", kLines};

// One priority's tab, the same for high and low but for its title and group. Data flows one way:
// the group keeps the log, RebuildRows copies it to m_shown, and the controls, the tab colour and
// the clicks work from that copy.
class AlarmLogPage : public ConfigPage {
protected:
    AlarmLogPage(DWORD captionId, ScreenGroup<> group) : ConfigPage(kDialog, IDS_ALARM_LOG, std::move(group)) {
        SetTitle(LoadString(captionId));
    }
    bool OnPageMessage(MSG& m) override {
        // The message isn't consumed here, so the click handlers below still get their look at it.
        if (m.message == WM_DATA_ARRIVED && m.wParam == kAfterRefresh) TakeTurns();
        for (int row = 0; row < kRows; ++row)
            if (On(m, this).Clicked(BoxOf(row), &AlarmLogPage::OnAcknowledge)) return true;
        return bool(On(m, this).Clicked(CloseButton, &AlarmLogPage::OnClose));
    }
    void OnValuesShown() override { RebuildRows(); }
    // Judges by m_shown, so RebuildRows has to run first for the colour to be current. An alarm
    // that is inactive but not acknowledged leaves the tab uncoloured.
    void UpdateTabColor() override {
        SheetView::ColorTabOf(*this, std::ranges::any_of(m_shown, &LoggedAlarm::isActive));
    }
    bool OnSetActive() override {
        PostRefreshRequest();  // no more than that: the log takes ten seconds
        // Shows what the group already knows, as the refresh just requested brings its news later.
        RebuildRows();
        OnControlChanged();
        return CPropertyPage::OnSetActive();
    }
    void Cleanup() override {
        App().alarmLogOpenedFromMenu = false;
        PostMessage(App().alarmTab, WM_INDEX_FREE);
    }

private:
    // The cast is to a reference, so a group without IAlarmLog throws std::bad_cast instead of
    // giving null.
    IAlarmLog& Log() const { return dynamic_cast<IAlarmLog&>(*GetGroup()); }
    void TakeTurns();
    void RebuildRows();
    void OnAcknowledge(WPARAM box, LPARAM);
    void OnClose() { SheetView::CloseViewOf(*this); }
    std::vector<LoggedAlarm> m_shown;  // by row
};

/// The page behind is read after the one in front: its tab tells of alarms.
void AlarmLogPage::TakeTurns() {
    // The page behind gets one pass for each request of the page in front. When that pass ends it
    // lands here, is not active, and stops.
    if (!IsActive()) return StopRefresh();
    for (int i = 0; i < GetSheet()->GetPageCount(); ++i)
        if (auto* page = dynamic_cast<AlarmLogPage*>(GetSheet()->GetPage(i)); page != this) page->PostRefreshRequest();
}
// Brings the whole page in line with the group's present log. It can be called at any time, as it
// works out each control's state afresh instead of building on the last one.
void AlarmLogPage::RebuildRows() {
    const LoggedAlarms log = Log().GetListedAlarms();
    const std::vector<LoggedAlarm> former = std::exchange(m_shown, log.rows);
    // The dialog has 30 rows, so alarms beyond the thirtieth are left out until others leave the
    // log.
    m_shown.resize(std::min<std::size_t>(m_shown.size(), kRows));
    // Compares the codes in order and nothing else. If 3, 7 becomes 3, 5, 7, the second row
    // changes from 7 to 5 and clicks rest; if alarm 7 merely turns inactive, they don't.
    if (!std::ranges::equal(former, m_shown, {}, &LoggedAlarm::code, &LoggedAlarm::code))
        LetClicksRest(*this);  // they would acknowledge another alarm, for good
    ShowItems({NeedsModbus}, GetGroup()->IsHart());
    // A loss concerns the whole connection, a failure some alarm of the last pass. Either one
    // brings up the advice, and the loss decides its text when both hold.
    const bool isLost = !GetGroup()->IsHart() && CurrentGuard()->HasLoss(), isDoubtful = isLost || log.hasFailed;
    ShowItems({Reading}, !GetGroup()->IsHart() && !log.isRead && !isLost);
    // An empty list proves nothing until the log has been read to its end without doubt, so the
    // notice waits for that.
    ShowItems({NoAlarms}, log.isRead && !isDoubtful && m_shown.empty());
    if (isDoubtful)
        SetDlgItemText(::TemplateWithAdvice::Advice, AdviceOn(isLost ? QOR_S_NO_RESPONSE : QOR_S_VALUE_REJECTED));
    ShowItems({::TemplateWithAdvice::Advice}, isDoubtful);
    ShowItems({StatusHeading, AlarmHeading}, !m_shown.empty());
    // With 15 alarms the left column is just full; the sixteenth, row 15, is the first on the
    // right.
    ShowItems({RightStatusHeading, RightAlarmHeading}, m_shown.size() > kRowsOfColumn);
    // Goes through all 30 rows and not just the listed ones, so that rows left over from a longer
    // log disappear.
    for (int row = 0; row < kRows; ++row) {
        const bool isListed = row < int(m_shown.size());
        ShowItems({LightOf(row), BoxOf(row)}, isListed);
        if (!isListed) continue;
        const LoggedAlarm& alarm = m_shown[std::size_t(row)];
        auto& light = *Item<QorOnOffPic>(LightOf(row));
        auto& box = *Item<CCheckBox>(BoxOf(row));
        light.Display(alarm.isActive ? L"1" : L"0");
        // After a loss every listed light is marked stale; otherwise just those whose alarm could
        // not be read again.
        MarkStale(light, isLost || alarm.isOld);
        box.SetWindowText(GetAlarmText(Alarm(alarm.code)));
        // The tick follows the log and not the click, so a refused acknowledgement doesn't leave
        // its tick behind. An acknowledged alarm's box is disabled, as there is no way back.
        box.SetCheck(alarm.isAcknowledged);
        box.EnableWindow(!alarm.isAcknowledged);
    }
}
void AlarmLogPage::OnAcknowledge(WPARAM box, LPARAM) {
    // RebuildRows replaces the vector this loop walks, so both ways out after it must return and
    // not go on to the next row.
    for (std::size_t row = 0; row < m_shown.size(); ++row)
        if (BoxOf(int(row)) == int(box & 0xFFFF)) {
            const int code = m_shown[row].code;  // before the wait for a read under way, which may move the rows
            const DWORD result = Act(*this, [&] { return Log().Acknowledge(code); });
            // Runs whatever the result was, and before any message, so the user reads the message
            // beside the current log.
            RebuildRows();
            if (result != QOR_E_UNIT_CHANGED) return Report(result);
            QorUtility::QorMessageBox(GetSafeHwnd(), IDS_NOT_ACKNOWLEDGED, {}, MB_ICONEXCLAMATION);
            return;
        }
}

struct AlarmLogHigh : PageOf<AlarmLogHighGroup, AlarmLogPage> {
    AlarmLogHigh() : PageOf(IDS_HIGH_PRIORITY) {}
};
struct AlarmLogLow : PageOf<AlarmLogLowGroup, AlarmLogPage> {
    AlarmLogLow() : PageOf(IDS_LOW_PRIORITY) {}
};
// Holds the two priorities as tabs, high at 0 and low at 1. It doesn't wait for first data, since
// the pages themselves say that the log is being read.
struct AlarmLogView : SheetView {
    AlarmLogView() : SheetView(IDS_ALARM_LOG, IDS_ALARM_LOG_TITLE, false) {
        AddPage<AlarmLogPage>(L"AlarmLogHigh");
        AddPage<AlarmLogPage>(L"AlarmLogLow");
    }

protected:
    void OnInitialUpdate() override {
        SheetView::OnInitialUpdate();
        // Tab 0 comes last so that the high priority is in front when the view opens.
        for (const int tab : {1, 0}) GetSheet().SetActivePage(tab);  // a page starts its group with its window
    }
};

// The names of the two pages are those AlarmLogView gives to AddPage; they must stay the same in
// both places.
const OfferScreen<AlarmLogHigh> kHigh("AlarmLogHigh");
const OfferScreen<AlarmLogLow> kLow("AlarmLogLow");
const OfferScreen<AlarmLogView> kView("AlarmLogView");
}  // namespace
