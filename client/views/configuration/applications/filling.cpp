// The tab "Filling": the batcher as a filling machine, with its valves, overshoot compensation and purge.
#include "client/views/configuration/applications/filling.h"
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/applications/batchunits.h"

namespace {
using namespace FillingDialog;
const ClientText IDS_CONFIG_FILLING(10089, L"Configuration - Filling");

// A control that code must address has its own number, while a label with -1 is never touched
// again. Each valve setting has two unit labels for one place: the second, added by Same, is a
// percent sign that starts hidden until UpdateControls picks one.
constexpr Line kLines[] = {
    Box(2003, L"Filling Control Options"),
    Row({-1, L"Flow Source"}, codes(FlowSource, L"ProcVar_DBFlowSource")),
    Row(check(EnableFilling, L"Enable Filling Option"), check(CountUp, L"Count Up")),
    Row(check(EnableAoc, L"Enable AOC"), check(EnablePurge, L"Enable Purge")),
    Row({-1, L"Fill Type"}, codes(FillType, L"ValveCfgType")),
    Row({-1, L"Configure By"}, codes(ConfigureBy, L"DBConfigurePresetsByCode")),
    Row({-1, L"Fill Target"}, edit(Target), {TargetUnit, L"Units"}),
    Row({-1, L"Max Fill Time"}, edit(MaxFillTime), {-1, L"Sec"}),
    Row({-1, L"Purge Mode"}, codes(PurgeMode, L"PurgeMode")),
    Row({-1, L"Purge Delay"}, edit(PurgeDelay), {2292, L"Sec"}),
    Row({-1, L"Purge Time"}, edit(PurgeTime), {2293, L"Sec"}),
    Row({-1, L"AOC Algorithm"}, codes(AocAlgorithm, L"AOCAlgorithm")),
    Row({-1, L"AOC Window Length"}, edit(AocWindow)),
    Row({-1, L"Fixed Overshoot Comp"}, edit(FixedOvershoot), {FixedOvershootUnit, L"Units"}),
    EndBox(),
    Column(),
    Box(-1, L"Discrete Valves for 2 Stage Filling"),
    Row({2014, L"Open Primary"}, edit(OpenPrimary), {OpenPrimaryUnit, L"Units"}),
    Same({}, {}, {OpenPrimaryPercent, L"%", Hidden}),
    Row({2016, L"Open Secondary"}, edit(OpenSecondary), {OpenSecondaryUnit, L"Units"}),
    Same({}, {}, {OpenSecondaryPercent, L"%", Hidden}),
    Row({2018, L"Close Primary"}, edit(ClosePrimary), {ClosePrimaryUnit, L"Units"}),
    Same({}, {}, {ClosePrimaryPercent, L"%", Hidden}),
    Row({2279, L"Close Secondary"}, edit(CloseSecondary), {CloseSecondaryUnit, L"Units"}),
    Same({}, {}, {CloseSecondaryPercent, L"%", Hidden}),
    EndBox(),
    Box(-1, L"3 - Position Analog Valve"),
    Row({1134, L"Open Full"}, edit(OpenFull), {OpenFullUnit, L"Units"}),
    Same({}, {}, {OpenFullPercent, L"%", Hidden}),
    Row({1136, L"Close Partial"}, edit(ClosePartial), {ClosePartialUnit, L"Units"}),
    Same({}, {}, {ClosePartialPercent, L"%", Hidden}),
    EndBox(),
    kPageButtons,
};
constexpr DialogTemplate kDialog{310, L"Filling", kLines};
// These belong to two different code tables: kFixedCompensation is compared with AocAlgorithm,
// kAutomaticPurge with PurgeMode.
enum : int { kFixedCompensation = 2, kAutomaticPurge = 0 };
}  // namespace

class ConfigFilling : public PageOf<ConfigFillingGroup> {
public:
    ConfigFilling() : PageOf(kDialog, IDS_CONFIG_FILLING) {}

protected:
    // Derives the state of the controls from what the boxes hold now, so a choice not yet applied
    // already shapes the page.
    void UpdateControls() override {
        EnableIf(CodeOf(FillType) == kTwoStages, RowsOf({OpenPrimary, OpenSecondary, ClosePrimary, CloseSecondary}));
        EnableIf(CodeOf(AocAlgorithm) == kFixedCompensation, {FixedOvershoot});
        EnableIf(IsChecked(EnablePurge), {PurgeMode, PurgeDelay, PurgeTime});
        // PurgeDelay and PurgeTime stand under two conditions, the purge check box above and mode
        // 0 here. PurgeMode depends on the check box alone, or the user could not leave the other
        // mode.
        EnableIf(CodeOf(PurgeMode) == kAutomaticPurge, {PurgeDelay, PurgeTime});
        // No control of this page holds this setting, so it is read from the group by the item's
        // name. Just the value 1 counts as enabled.
        EnableIf(group().ValueOf("b00112_Enable3PositionAnalogValve") == 1, {OpenFull, ClosePartial});

        // Flow source and Configure By decide together. The same flag goes into both ShowIf calls,
        // once negated, so each of the six valve settings shows exactly one label. Target and
        // FixedOvershoot have no percent label and stay out of this.
        const bool isPercent = IsByPercent(CodeOf(FlowSource), CodeOf(ConfigureBy));
        ShowIf(isPercent, {OpenPrimaryPercent, OpenSecondaryPercent, ClosePrimaryPercent, CloseSecondaryPercent,
                           OpenFullPercent, ClosePartialPercent});
        ShowIf(!isPercent, {OpenPrimaryUnit, OpenSecondaryUnit, ClosePrimaryUnit, CloseSecondaryUnit, OpenFullUnit,
                            ClosePartialUnit});
        // A number typed as percent would mean something else in units of flow, so the six values
        // are tied to the choice that decides how they are read.
        Lock({ConfigureBy}, {OpenPrimary, OpenSecondary, ClosePrimary, CloseSecondary, OpenFull, ClosePartial});
    }
};

// Offers the class by name when the program starts. The configuration window creates its pages by
// such names, so the text must stay in step with the names used there.
static const OfferScreen<ConfigFilling> kOffer("ConfigFilling");
