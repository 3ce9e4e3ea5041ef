#include "catalogue/variables.h"
#include "client/modbus/monitoring/batch/batchgroup.h"
#include "client/views/monitoring/batch/filler.h"

class QorGroupRunFiller : public BatchGroup<RunFillerGroup> {
public:
    QorGroupRunFiller() : BatchGroup({BatchDialog::TotalUnit, BatchDialog::TargetUnit, FillerDialog::AverageUnit}) {
        using namespace FillerDialog;
        bind(Open("sfp4xxxx_AOCCoefficient"), {AocCoefficient});
        bind(Open("sfp3xxxx_FillTotalAverage"), {Average});
        bind(Open("sfp3xxxx_FillTotalVariance"), {Variance});
        bind(Open("sfp3xxxx_FillTime"), {FillTime});
        bind(Open("w3xxxx_FillCount"), {FillCount});
        bind(Open("b1xxxx_MaxFillTimeExceeded"), {MaxTimeExceeded});
        bind(Open("b1xxxx_CleaningInProgress"), {Cleaning});
        bind(Open("b1xxxx_PurgeInProgress"), {Purging});
        bind(Open("b1xxxx_PurgeDelayPhase"), {PurgeDelay});
        bind(Open("b1xxxx_FillStartNotOkay"), {StartNotOkay});
        bind(Open("b1xxxx_AOCFlowRateTooHigh"), {AocFlowTooHigh});
        bind(kBatching, {Filling});
        bind(kPrimaryValve, {PrimaryValve});
        bind(kSecondaryValve, {SecondaryValve});
        bind(kAocTraining, {BatchDialog::AocCalibrationActive});
        bind("wnc40012_PrimaryMAOVariableCode");
        for (const Register state : {kReadyToStart, kBlowout, kSecondOutput, kClearCycleMode, kAoc, kAocMethod})
            bind(state);
        for (const Register coil : {kPause, kClearCycle, kResetCounter, kOverride, kClean, kResetStatistics,
                                    kResetAocFlowRate, kStartAoc, kSaveAoc})
            BindForWriting(coil);
    }
    DWORD PauseBatch() override { return Switch(kPause); }
    DWORD StartClearCycle() override { return Switch(kClearCycle, true); }
    DWORD StopClearCycle() override { return Switch(kClearCycle, false); }
    DWORD ResetBatchCounter() override { return Switch(kResetCounter); }
    DWORD OverrideBlockedStart() override { return Switch(kOverride); }
    DWORD StartCleaning() override { return Switch(kClean, true); }
    DWORD StopCleaning() override { return Switch(kClean, false); }
    DWORD ResetBatchStatistics() override { return Switch(kResetStatistics); }
    DWORD ResetAocFlowRate() override { return Switch(kResetAocFlowRate); }
    DWORD StartAocCalibration() override { return Switch(kStartAoc); }
    DWORD SaveAocCalibration() override { return Switch(kSaveAoc); }

    DWORD IsBlowoutEnabled(bool* out) override { return IsOn(kBlowout, out); }
    DWORD IsClearCycleMode(bool* out) override { return IsOn(kClearCycleMode, out); }
    DWORD IsAocEnabled(bool* out) override { return IsOn(kAoc, out); }
    DWORD IsAocTraining(bool* out) override { return IsOn(kAocTraining, out); }
    DWORD GetAocMethod(int* out) override { return GetCode(kAocMethod, out); }
    DWORD GetNumberOfStages(int* out) override { return GetCode(kBatchStages, out); }
    DWORD IsTwoStageValveAssigned(bool* out) override {
        int function = 0;
        const DWORD result = GetCode(kSecondOutput, &function);
        *out = function == Variable::BatchSecondaryValve;
        return result;
    }

private:
    static constexpr Register kPause = "b00107", kClearCycle = "b00199", kResetCounter = "b00220", kOverride = "b00110",
                              kClean = "b00109", kResetStatistics = "b00108", kResetAocFlowRate = "b00106",
                              kStartAoc = "b00209", kSaveAoc = "b00210", kBlowout = "b00111_EnableBlowout",
                              kSecondOutput = "wnc41153_DiscreteOutput2Assignment",
                              kClearCycleMode = "b00200_ClearCycleMode", kAoc = "b00205_EnableDiscreteBatchAOC",
                              kAocTraining = "wbf32526_8", kAocMethod = "wnc41309_AOCMethodCode";
};

static const OfferGroups<QorGroupRunFiller> offered;
