// The tab "Alarm": how severe each alarm is.
#include "client/views/configuration/tools/alarm.h"
#include "client/shell/app/app.h"
#include "client/shell/page/indexpage.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace AlarmDialog;
const ClientText IDS_CONFIG_ALARM(10087, L"Configuration - Alarm");

constexpr Line kLines[] = {
    Box(1966, L"Alarm Severity"),
    Row({1946, L"Alarm"}, codes(AlarmCode, L"AlarmCode")),
    Row({1948, L"Severity"}, codes(Severity, L"AlarmSeverityCode")),
    EndBox(),
    Row({LogNote, L"Note:Close Alarm Log screen to configure Alarms!!!", Hidden}),
    kPageButtons,
};
constexpr DialogTemplate kDialog{286, L"Alarm", kLines};

constexpr Alarm kSecondMilliampAlarms[] = {Alarm::A113, Alarm::A114};
void ListByNumber(QorCodeCombo& alarms) {
    std::map<int, CString> byNumber;
    for (int i = 0; i < alarms.GetCount(); ++i) byNumber[int(alarms.GetCode(i))] = alarms.GetText(i);
    alarms.ResetContent();
    for (const auto& [number, text] : byNumber) alarms.AddMyEntry(text, number);
    alarms.KeepEntries();
}
bool IsLogOpen() { return App().alarmLogOpenedFromMenu; }  // it moves the same index
}  // namespace

class ConfigAlarm : public PageOf<ConfigAlarmGroup, IndexPage> {
public:
    ConfigAlarm() : PageOf(kDialog, IDS_CONFIG_ALARM, AlarmCode, Ids{Severity}) {}

protected:
    DWORD Select(int code) override { return group().SelectAlarmIndex(code); }
    bool OnPageMessage(MSG& m) override {
        LockBeforeNews();
        return On(m, this).Message(WM_INDEX_FREE, &ConfigAlarm::OnLogClosed) || PageOf::OnPageMessage(m);
    }
    bool OnInitDialog() override {
        App().alarmTab = GetSafeHwnd();
        GetDlgItem(LogNote)->SetFont(CreateHeadingFont());
        ListByNumber(Combo(AlarmCode));
        return PageOf::OnInitDialog();
    }
    bool OnSetActive() override {
        SuspendUpdates(IsLogOpen());
        const bool result = PageOf::OnSetActive();
        if (!IsHartProtocol() && !IsLogOpen()) BeginWith(FirstAlarm(Connected().Has(Option::FrequencyInputOnly)));
        return result;
    }
    void UpdateControls() override {
        IndexPage::UpdateControls();
        const bool isLocked = Combo(AlarmCode).IsUpdatesSuspended();
        ShowIf(isLocked, {LogNote});
        EnableIf(!isLocked, {AlarmCode, Severity});
        if (Connected().Is("Fjorda") && Connected().GetOutputOptionBoard() == OutputBoard::OneMilliamp)
            for (const Alarm alarm : kSecondMilliampAlarms) Combo(AlarmCode).Withhold(int(alarm));
    }

private:
    void OnLogClosed() {
        if (!IsActive()) return;
        const int own = CodeOf(AlarmCode);
        SuspendUpdates(false);
        ReadValues();
        if (own >= 0) BeginWith(own);
    }
    /// Those are of the log's alarm.
    void LockBeforeNews() {
        if (IsLogOpen()) SuspendUpdates(true);
    }
    void SuspendUpdates(bool on) {
        for (const int id : {AlarmCode, Severity}) Combo(id).SuspendUpdates(on);
    }
};

static const OfferScreen<ConfigAlarm> kOffer("ConfigAlarm");
