#include "catalogue/variables.h"
#include "client/modbus/monitoring/batch/batchgroup.h"
#include <algorithm>

class QorGroupBatcherRun : public BatchGroup<BatcherRunGroup> {
public:
    QorGroupBatcherRun() : BatchGroup({BatchDialog::TotalUnit, BatchDialog::TargetUnit}) {
        using namespace BatcherDialog;
        bind("w41252_DiscreteBatchCurrentPresetNumber", {Preset});
        bind("b00218", {InhibitBatch});
        bind("b00219", {InhibitTotalizer});
        bind("b00232", {InhibitFlow});
        bind("b10221", {Timeout});
        bind(kBatching, {Batching});
        bind("b10223", {EndWarning});
        bind("b10224", {Overrun});
        bind("b10225", {Pump});
        bind(kPrimaryValve, {PrimaryValve});
        bind(kSecondaryValve, {SecondaryValve});
        bind("b10228", {CannotStart});
        bind("b10230", {BatchDialog::AocCalibrationActive});
        bind(kReadyToStart, {ReadyToStart});
        bind("wbf30422_5", {StartWithoutReset});
        bind(kEnd, {BatchEnded});
        bind(kResetOnStart);
        bind("w41254_DiscreteBatchNumberOfDecimalsForDisplay");
        for (const Register output : kOutputs) bind(output);
    }
    DWORD EndBatch() override { return Switch(kEnd); }
    DWORD IsEndBatchSet(bool* out) override { return IsOn(kEnd, out); }
    DWORD IsResetOnStartEnabled(bool* out) override { return IsOn(kResetOnStart, out); }
    DWORD AreStageOutputsAssigned(bool* out) override {
        constexpr int kPump = 109;
        int stages = 0;
        const DWORD result = GetCode(kBatchStages, &stages);
        const bool hasValve = HasOutput(Variable::BatchPrimaryValve);
        *out = stages == 2 ? hasValve && HasOutput(Variable::BatchSecondaryValve) : hasValve || HasOutput(kPump);
        return result;
    }

private:
    bool HasOutput(int function) const {
        return std::ranges::any_of(kOutputs, [&](Register output) { return ValueOf(output) == function; });
    }
    static constexpr Register kEnd = "b00198", kResetOnStart = "b00202_EnableDiscreteBatchResetOnStart",
                              kOutputs[] = {"wnc41151_DiscreteOutput1Assignment", "wnc41153_DiscreteOutput2Assignment",
                                            "wnc41155_DiscreteOutput3Assignment"};
};

class QorGroupBatcherInventory : public MonitoringGroup<BatcherInventoryGroup> {
public:
    QorGroupBatcherInventory() {
        using namespace InventoryDialog;
        const Controls units = {UnitOf(0), UnitOf(1), UnitOf(2), UnitOf(3), UnitOf(4), UnitOf(5)};
        bind(kBatchFlowSource, units, ShowBatchUnit{units});
        for (int preset = 0; preset < kPresets; ++preset) {
            bind(kInventories[preset], {InventoryOf(preset)});
            BindForWriting(kResets[preset], {ResetButtonOf(preset)});
        }
    }
    DWORD ResetPresetInventory(int preset) override {
        return preset >= 1 && preset <= InventoryDialog::kPresets ? Switch(kResets[preset - 1]) : DWORD(E_FAIL);
    }

private:
    static constexpr Register kInventories[] = {"sfp31293", "sfp31295", "sfp31297", "sfp31299", "sfp31301", "sfp31303"},
                              kResets[] = {"b00212", "b00213", "b00214", "b00215", "b00216", "b00217"};
};

static const OfferGroups<QorGroupBatcherRun, QorGroupBatcherInventory> offered;
