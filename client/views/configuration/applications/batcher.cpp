// The tab "Discrete Batch": how the batcher works, and its six presets. HART reaches only some of it.
#include "client/views/configuration/applications/batcher.h"
#include "client/shell/page/indexpage.h"
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/applications/batchunits.h"
#include <algorithm>

namespace {
using namespace BatcherDialog;
const ClientText IDS_CONFIG_BATCHER(10066, L"Configuration - Discrete Batch");

constexpr Line kSource = Row({-1, L"Flow Source"}, codes(FlowSource, L"ProcVar_DBFlowSource"));
constexpr Line kTimeouts[] = {
    Row({-1, L"No-Flow Timeout"}, edit(NoFlowTimeout), {-1, L"Sec"}),
    Row({2027, L"Alarm Timeout"}, edit(AlarmTimeout), {2029, L"Min"}),
};
constexpr Line kPreset[] = {
    Row({-1, L"Preset Number"}, codes(Preset, L"DBCurrentPresetNumberCode")),
    Row({}, check(EnablePreset, L"Enable Preset")),
};
constexpr Line kTarget[] = {
    Row({2025, L"Density Curve"}, codes(DensityCurve, L"DBEnhancedDensityCurveCode")),
    Row({-1, L"Preset Target"}, edit(Target), {TargetUnit, L"Units"}),
};
constexpr Control kResetOnStart = check(ResetOnStart, L"Reset on Start"), kCountUp = check(CountUp, L"Count Up"),
                  kIgnoreAlarms = check(IgnoreSourceAlarms, L"Ignore Source Alarms");

constexpr Line kFull[] = {
    Box(2003, L"Control Options"),
    kSource,
    Row(check(EnableBatch, L"Enable Batch"), check(EnableEndWarning, L"Enable End Warning")),
    Row(kResetOnStart, check(EnableOverrun, L"Enable Overrun")),
    Row(kCountUp, check(LockoutTarget, L"Lockout Target")),
    Row(check(EnableAoc, L"Enable AOC"), kIgnoreAlarms),
    Row(check(AutoPrint, L"Auto Print at Batch End ")),
    Row({-1, L"Number of Stages"}, codes(Stages, L"DBNumberOfStagesCode")),
    Row({-1, L"Number of Decimals"}, edit(Decimals)),
    Row({2030, L"Maximum Target"}, edit(MaximumTarget), {MaximumTargetUnit, L"Units"}),
    Use(kTimeouts),
    Row({-1, L"Configure Presets By"}, codes(ConfigureBy, L"DBConfigurePresetsByCode")),
    EndBox(),
    Column(),
    Box(2004, L"Configure Presets"),
    Use(kPreset),
    Row({-1, L"Preset Name"}, edit(PresetName)),
    Use(kTarget),
    Row({2014, L"Open Primary"}, edit(OpenPrimary), {OpenPrimaryUnit, L"Units"}),
    Same({}, {}, {OpenPrimaryPercent, L"%", Hidden}),
    Row({2016, L"Open Secondary"}, edit(OpenSecondary), {OpenSecondaryUnit, L"Units"}),
    Same({}, {}, {OpenSecondaryPercent, L"%", Hidden}),
    Row({2018, L"Close Primary"}, edit(ClosePrimary), {ClosePrimaryUnit, L"Units"}),
    Same({}, {}, {ClosePrimaryPercent, L"%", Hidden}),
    Row({2020, L"End Warning"}, edit(EndWarning), {EndWarningUnit, L"Units"}),
    Same({}, {}, {EndWarningPercent, L"%", Hidden}),
    Row({2022, L"Overrun"}, edit(Overrun), {OverrunUnit, L"Units"}),
    EndBox(),
    kPageButtons,
};
constexpr Line kHart[] = {
    Box(2003, L"Control Options"),
    kSource,
    Row(kResetOnStart),
    Row(kCountUp),
    Row(kIgnoreAlarms),
    Use(kTimeouts),
    EndBox(),
    Column(),
    Box(2004, L"Configure Presets"),
    Use(kPreset),
    Use(kTarget),
    EndBox(),
    kPageButtons,
};
constexpr DialogTemplate kFullDialog{287, L"Discrete Batch", kFull}, kHartDialog{289, L"Discrete Batch", kHart};

const ConfigPage::Ids kOfPreset = {EnablePreset, PresetName, Target,  OpenPrimary, OpenSecondary,
                                   ClosePrimary, EndWarning, Overrun, DensityCurve};
constexpr int kFirstPreset = 0;  // can't be switched off

bool NeedsCurve(int source) {
    return source == Variable::EdStandardVolumeFlow || source == Variable::EdNetMassFlow ||
           source == Variable::EdNetVolumeFlow;
}
}  // namespace

class ConfigBatcherHart : public PageOf<ConfigBatcherGroup, IndexPage> {
public:
    explicit ConfigBatcherHart(const DialogTemplate& t = kHartDialog)
        : PageOf(t, IDS_CONFIG_BATCHER, Preset, kOfPreset) {}

protected:
    DWORD Select(int index) override { return group().SelectPresetConfigIndex(index); }
    void UpdateControls() override {
        IndexPage::UpdateControls();
        EnableIf(IsChecked(IgnoreSourceAlarms), RowsOf({AlarmTimeout}));
        EnableIf(CodeOf(Preset) != kFirstPreset, {EnablePreset});
        EnableIf(Connected().Has(Option::EnhancedDensity) && NeedsCurve(CodeOf(FlowSource)), RowsOf({DensityCurve}));
    }
};

class ConfigBatcher : public ConfigBatcherHart {
public:
    ConfigBatcher() : ConfigBatcherHart(kFullDialog) {}

protected:
    void UpdateControls() override;
    void OnValuesShown() override;
};

void ConfigBatcher::UpdateControls() {
    ConfigBatcherHart::UpdateControls();
    EnableIf(!IsChecked(LockoutTarget), RowsOf({MaximumTarget}));
    EnableIf(CodeOf(Stages) == kTwoStages, RowsOf({OpenPrimary, OpenSecondary, ClosePrimary}));
    EnableIf(IsChecked(EnableEndWarning), RowsOf({EndWarning}));
    EnableIf(IsChecked(EnableOverrun), RowsOf({Overrun}));
    const bool isPercent = IsByPercent(CodeOf(FlowSource), CodeOf(ConfigureBy));
    ShowIf(isPercent, {OpenPrimaryPercent, OpenSecondaryPercent, ClosePrimaryPercent, EndWarningPercent});
    ShowIf(!isPercent, {OpenPrimaryUnit, OpenSecondaryUnit, ClosePrimaryUnit, EndWarningUnit});
    Lock({ConfigureBy}, {OpenPrimary, OpenSecondary, ClosePrimary, EndWarning});
}
void ConfigBatcher::OnValuesShown() {
    constexpr int kUsual = 5, kMost = 8;
    IndexPage::OnValuesShown();
    const int decimals = std::min(QorGroup::ValueOf(group().FindItemByControl(Decimals), kUsual), kMost);
    for (const int id : {Target, Overrun})
        if (ClientSideItem* item = group().FindItemByControl(id); item && item->GetPrecision() != decimals) {
            item->SetPrecision(decimals);
            item->SetChanged(true);
            ShowValues(group(), true);
        }
}

static const OfferScreen<ConfigBatcher> kOffer("ConfigBatcher");
static const OfferScreen<ConfigBatcherHart> kOfferHart("ConfigBatcherHart");
