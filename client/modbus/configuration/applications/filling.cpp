/*
 * Binds the filling page, largely to the same discrete batch registers that QorGroupConfigBatcher
 * uses, but under filling controls of its own. Purge, overshoot and analog valve settings are
 * added to these. A change to a shared register's meaning therefore has to be checked against both
 * groups.
 */
#include "client/device/displays/variabledisplays.h"
#include "client/views/configuration/applications/filling.h"

class QorGroupConfigFilling : public ConfigFillingGroup {
public:
    QorGroupConfigFilling() {
        using namespace FillingDialog;
        // One flow source sets the unit text of eight labels, including the two for the analog
        // valve.
        bind("wnc41251_DiscreteBatchFlowSource", {FlowSource},
             ShowVariableTotalUnits{{TargetUnit, FixedOvershootUnit, OpenPrimaryUnit, OpenSecondaryUnit,
                                     ClosePrimaryUnit, CloseSecondaryUnit, OpenFullUnit, ClosePartialUnit}});
        bind("b00201_EnableDiscreteBatcher", {EnableFilling});
        bind("b00203_EnableDiscreteBatchCountUp", {CountUp});
        bind("b00205_EnableDiscreteBatchAOC", {EnableAoc});
        bind("b00111_EnableBlowout", {EnablePurge});
        // The batcher page binds this register to Stages; here the same number is presented as the
        // fill type.
        bind("w41253_DiscreteBatchNumberOfStages", {FillType});
        bind("wnc41255_DiscreteBatchConfigurePresetsBy", {ConfigureBy});
        // The target is the current one at 41289, not the preset target at 41285 that the batcher
        // page edits.
        bind("sfp41289_DiscreteBatchCurrentTarget", {Target});
        bind("sfp41305_ExpectedValveClosureTime", {MaxFillTime});
        bind("b00200_ClearCycleMode", {PurgeMode});
        bind("sfp41311_ClearCycleAutoStartDelay", {PurgeDelay});
        bind("sfp41313_ClearCycleLength", {PurgeTime});
        bind("wnc41309_AOCMethodCode", {AocAlgorithm});
        bind("wnc41310_AOCLearningCycles", {AocWindow});
        bind("sfp42515_FixedAOCValve", {FixedOvershoot});
        // These PresetX registers are bound without the preset index 41263, so this constructor
        // provides no item for changing the preset.
        bind("sfp41277_DiscreteBatchPresetXOpenPrimary", {OpenPrimary});
        bind("sfp41279_DiscreteBatchPresetXOpenSecondary", {OpenSecondary});
        bind("sfp41281_DiscreteBatchPresetXClosePrimary", {ClosePrimary});
        bind("sfp42517_DiscreteBatchCloseSecondary", {CloseSecondary});
        bind("sfp42511_AnalogValveOpenFull", {OpenFull});
        bind("sfp42513_AnalogValveClosePartial", {ClosePartial});
        // No control is named, so the item belongs to the group without a box of its own.
        // QorGroupConfigAnalogOutputBrent binds the same register to ThreePositions.
        bind("b00112_Enable3PositionAnalogValve");
    }
};

static const OfferGroups<QorGroupConfigFilling> offered;
