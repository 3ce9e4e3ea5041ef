/*
 * Shows the alarms of one severity as lights and acts on what they say. OnInitDialog labels the
 * lights and starts the group; from then on OnNews reads the lights, colours the tab, switches the
 * fault light and writes the log. A timer, running while the tab is in front, clears a power
 * reset. At program start the pages are offered under the names in the status lists.
 */
#include "client/views/monitoring/status/statuspage.h"
#include "client/device/alarms/alarmtable.h"
#include "client/device/alarms/powerreset.h"
#include "client/device/connection/transmitter.h"
#include "client/shell/app/app.h"
#include "client/shell/screen/texts.h"
#include "client/texts/clienttexts.h"
#include "client/views/monitoring/status/sheetview.h"
#include "client/views/monitoring/status/status.h"
#include "client/views/monitoring/status/statuslog.h"
#include "shared/qortools/messagebox.h"
#include "shared/qorwidgets/qoronoffpic.h"

namespace {
using namespace StatusDialog;
// Indexed by Severity, so the order must be that of the enum.
const ClientText kTitles[] = {{10707, L"Critical"}, {10708, L"Operational"}, {10709, L"Informational"}};
const ClientText IDS_LOG_NOT_WRITTEN(
    L"%1 can't be written. The error log is off until you switch it on in the options.");

// Takes neighbours from kLights, unlike the alarm log, which fills one column first. Row 3 has
// lights 1641 and 1643, with their texts at 1642 and 1644.
constexpr Line Pair(int row) {
    const int left = kLights[2 * row], right = kLights[2 * row + 1];
    return Row(Ctl<QorOnOffPic>(left, L"", Hidden), {left + 1, L"", Hidden}, Ctl<QorOnOffPic>(right, L"", Hidden),
               {right + 1, L"", Hidden});
}
// clang-format off
constexpr Line kLines[] = {
    Pair(0), Pair(1), Pair(2), Pair(3), Pair(4), Pair(5), Pair(6), Pair(7),
    Pair(8), Pair(9), Pair(10), Pair(11), Pair(12), Pair(13), Pair(14),
    Buttons(Ctl<CButton>(CloseButton, L"Close", Closing)),
};
// clang-format on
constexpr DialogTemplate kDialog{204, L"Status Page", kLines};
constexpr UINT kPowerResetMs = 2000;
}  // namespace

StatusPage::StatusPage(Severity severity)
    : TemplateWithAdvice(kDialog),
      CPropertyPage(whole),
      DeviceScreen(*this, IDS_STATUS_DIALOG, std::make_unique<StatusGroup>(severity)),
      m_severity(severity) {
    SetTitle(LoadString(kTitles[int(severity)]));
}

bool StatusPage::OnMessage(MSG& m) {
    return On(m, this)
               .Clicked(CloseButton, &StatusPage::OnClose)
               .Timer(PowerResetTimer, &StatusPage::OnPowerResetTimer)
               .Message(WM_DESTROY, &StatusPage::OnDestroy) ||
           OnDeviceMessage(m) || CPropertyPage::OnMessage(m);
}
void StatusPage::OnClose() { SheetView::CloseViewOf(*this); }

bool StatusPage::OnInitDialog() {
    CPropertyPage::OnInitDialog();
    // Without lights the group is never started, and StatusView removes the tab.
    m_isClosed = m_group.GetLights().empty();
    if (m_isClosed) return true;
    // The text is set once; OnNews decides when it shows.
    SetDlgItemText(Advice, LoadString(IDS_NO_RESPONSE));
    for (const auto& light : m_group.GetLights()) {
        SetDlgItemText(light.control + 1, GetAlarmText(light.alarm));
        // An alarm that is a mere state gets its light switched out of alarm mode.
        Item<QorOnOffPic>(light.control)->SetAlarm(!IsState(light.alarm));
        ShowItems({light.control, light.control + 1}, true);
    }
    m_updater.ApplyUnsupportedControls(m_group);
    const DWORD result = GetGroup()->Start(GetSafeHwnd(), true);
    // A group that fails to start closes the page as well, after its error has been reported.
    m_isClosed = result != 0;
    Report(result);
    if (!result) PostRefreshRequest();
    return true;
}

// ---- News

bool StatusPage::IsRed(const StatusGroup::Light& light) const {
    // State 0 alone counts as red, so a light in another state adds nothing to the tab colour, the
    // fault or the log.
    return Item<QorOnOffPic>(light.control)->GetState() == 0;
}
void StatusPage::OnNews() {
    // A page without a sheet has neither a tab to colour nor a view to tell.
    if (!GetSheet()) return;
    PostMessage(GetSheet()->GetParent()->GetSafeHwnd(), WM_DATA_ARRIVED);  // the view waits for the first
    ShowItems({Advice}, m_updater.HasAdvice());
    std::vector<CString> active;
    bool isFault = false;
    for (const auto& light : m_group.GetLights())
        if (IsRed(light)) {
            active.push_back(GetAlarmText(light.alarm));
            // One fault among the red lights is enough; red lights that are no faults colour the
            // tab but leave the fault light off.
            isFault |= IsFault(light.alarm, m_severity);
        }
    SheetView::ColorTabOf(*this, !active.empty());
    m_fault.Switch(isFault);
    // The order matters: the file is touched only when there is an active alarm and the log is on.
    // A successful write ends here too.
    if (active.empty() || !App().errorLogOn || AppendToStatusLog(active)) return;
    // Switched off before the box opens, so that news arriving meanwhile doesn't try the file
    // again and open another box.
    App().errorLogOn = false;
    QorUtility::QorMessageBox({}, FillText(LoadString(IDS_LOG_NOT_WRITTEN), {FromUtf8(StatusLogFile().string())}));
}

// ---- A power reset is cleared once the user has had it before him

bool StatusPage::OnSetActive() {
    // The timer starts afresh whenever the tab comes to the front, and not at all for a
    // transmitter without this item.
    if (m_group.FindItem("wbf30001_15_PowerResetOccurred")) SetTimer(PowerResetTimer, kPowerResetMs);
    return CPropertyPage::OnSetActive();
}
bool StatusPage::OnKillActive() {
    // Leaving the tab within the two seconds means the reset has not been seen long enough, and it
    // stays.
    KillTimer(PowerResetTimer);
    return CPropertyPage::OnKillActive();
}
// The timer goes on ticking every two seconds, so a reset that turns red later, while the tab is
// still in front, is cleared too.
void StatusPage::OnPowerResetTimer() {
    for (const auto& light : m_group.GetLights())
        if (light.alarm == Alarm::PowerReset && IsRed(light)) ClearPowerReset();
}

// Makes one plain function per severity, as the table of makers can hold no arguments.
template <Severity Of>
static std::unique_ptr<CDialog> MakePage() {
    return std::unique_ptr<CDialog>(new StatusPage(Of));
}
static const bool kOffered = [] {
    using enum Severity;
    // Indexed by Severity like kTitles. Several page names may lead to the same maker.
    constexpr ScreenMaker kMakers[] = {{MakePage<Critical>}, {MakePage<Operational>}, {MakePage<Informational>}};
    for (const StatusList& list : AllStatusLists()) Offer(list.page, kMakers[int(list.severity)]);
    return true;
}();
