/*
 * Ties the controls of the batcher page to the Modbus registers behind them. The constructor makes
 * the bindings, and SelectPresetConfigIndex later relies on the one for Preset to find the item it
 * writes. The static object at the end names the class to OfferGroups during static
 * initialization, so nothing here creates a group directly.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/views/configuration/applications/batcher.h"

using namespace BatcherDialog;

class QorGroupConfigBatcher : public ConfigBatcherGroup {
public:
    QorGroupConfigBatcher() {
        // The chosen flow source decides the unit text beside seven quantities, so a new total on
        // this page needs its unit label added to this list.
        bind("wnc41251_DiscreteBatchFlowSource", {FlowSource},
             ShowVariableTotalUnits{{TargetUnit, MaximumTargetUnit, OverrunUnit, OpenPrimaryUnit, OpenSecondaryUnit,
                                     ClosePrimaryUnit, EndWarningUnit}});
        bind("b00201_EnableDiscreteBatcher", {EnableBatch});
        bind("b00202_EnableDiscreteBatchResetOnStart", {ResetOnStart});
        bind("b00203_EnableDiscreteBatchCountUp", {CountUp});
        bind("b00204_EnableDiscreteBatchEndWarning", {EnableEndWarning});
        bind("b00205_EnableDiscreteBatchAOC", {EnableAoc});
        bind("b00206_EnableDiscreteBatchOverrun", {EnableOverrun});
        bind("b00207_EnableDiscreteBatchLockoutTarget", {LockoutTarget});
        bind("b00208_EnableDiscreteBatchIgnoreSourceAlarms", {IgnoreSourceAlarms});
        bind("b00090_EnableAutoPrintAtBatchEnd", {AutoPrint});
        bind("sfp41257_DiscreteBatchNoFlowTimeout", {NoFlowTimeout});
        bind("w41253_DiscreteBatchNumberOfStages", {Stages});
        bind("w41254_DiscreteBatchNumberOfDecimalsForDisplay", {Decimals});
        bind("sfp41261_DiscreteBatchMaximumTarget", {MaximumTarget});
        bind("sfp41259_DiscreteBatchAlarmTimeout", {AlarmTimeout});
        bind("wnc41255_DiscreteBatchConfigurePresetsBy", {ConfigureBy});
        bind("w41263_DiscreteBatchPresetConfigIndex", {Preset});
        bind("w41264_DiscreteBatchPresetXEnable", {EnablePreset});
        // Str22 takes eleven 16-bit registers at two characters each, 41265 to 41275, and the next
        // binding starts at 41276.
        bind("str41265_DiscreteBatchPresetXName_Str22", {PresetName});
        bind("w41276_DiscreteBatchPresetXDensityCurve", {DensityCurve});
        bind("sfp41277_DiscreteBatchPresetXOpenPrimary", {OpenPrimary});
        bind("sfp41279_DiscreteBatchPresetXOpenSecondary", {OpenSecondary});
        bind("sfp41281_DiscreteBatchPresetXClosePrimary", {ClosePrimary});
        bind("sfp41283_DiscreteBatchPresetXEndWarning", {EndWarning});
        bind("sfp41285_DiscreteBatchPresetXTarget", {Target});
        bind("sfp41287_DiscreteBatchPresetXOverrun", {Overrun});
    }
    // Writes through the item bound to Preset above, so that binding must stay. The PresetX
    // registers carry no preset number in their names; the index is the one binding here that
    // tells presets apart.
    DWORD SelectPresetConfigIndex(int code) override { return WriteItem(FindItemByControl(Preset), VARIANT(code)); }
};

static const OfferGroups<QorGroupConfigBatcher> offered;
