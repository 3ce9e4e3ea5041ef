// The registers that the batcher and the filler share.
#pragma once
#include "client/device/displays/variabledisplays.h"
#include "client/modbus/monitoring/monitoringgroup.h"
#include "client/views/monitoring/batch/batcher.h"

inline constexpr Register kBatchFlowSource = "wnc41251_DiscreteBatchFlowSource",
                          kBatchStages = "w41253_DiscreteBatchNumberOfStages", kReadyToStart = "b10231",
                          kBatching = "b10222", kPrimaryValve = "b10226", kSecondaryValve = "b10227";

/// The unit of what the batch counts comes into the item's controls as a companion.
struct ShowBatchUnit : ShowVariableTotalUnits {
    using ShowVariableTotalUnits::ShowVariableTotalUnits;
    DWORD Show(Shown& s) const override {
        const DWORD result = ShowVariableTotalUnits::Show(s);
        return result ? result : QOR_S_ALREADY_DISPLAYED;
    }
};

template <class Kind>
class BatchGroup : public MonitoringGroup<Kind> {
public:
    DWORD StartBatch() override { return this->Switch(kRun, true); }
    DWORD StopBatch() override { return this->Switch(kRun, false); }
    DWORD ResumeBatch() override { return this->Switch(kResume); }
    DWORD ResetBatchTotal() override { return this->Switch(kResetTotal); }
    DWORD GetBatchState(int* out) override { return GetCode(kBatchState, out); }
    DWORD GetBatchFlowSource(int* out) override { return GetCode(kBatchFlowSource, out); }
    DWORD IsReadyToStart(bool* out) override { return IsOn(kReadyToStart, out); }

protected:
    explicit BatchGroup(Controls units) {
        this->bind(kBatchFlowSource, units, ShowBatchUnit{units});
        this->bind("sfp31291_DiscreteBatchCurrentTotal", {BatchDialog::Total});
        this->bind("sfp41289_DiscreteBatchCurrentTarget", {BatchDialog::Target});
        for (const Register state : {kBatchState, kBatchStages}) this->bind(state);
        for (const Register coil : {kRun, kResume, kResetTotal}) this->BindForWriting(coil);
    }
    /// -1 for a register that the model lacks.
    DWORD GetCode(Register r, int* out) const {
        *out = this->ValueOf(r);
        return *out < 0 && this->FindItem(r) ? QOR_E_ITEM_HAS_NO_DATA : 0;
    }
    DWORD IsOn(Register r, bool* out) const {
        int code = 0;
        const DWORD result = GetCode(r, &code);
        *out = code > 0;
        return result;
    }

private:
    static constexpr Register kRun = "b00100", kResume = "b00101", kResetTotal = "b00211";
};
