// The batcher over HART, which doesn't tell the batch's state. The filler has no HART commands.
#include "client/device/displays/variabledisplays.h"
#include "client/device/group/hartcommand.h"
#include "client/views/monitoring/batch/batcher.h"
#include <deque>

namespace {
// Both batch screens show their totals in one unit. Its code comes with the batch data, but the
// flow source in the setup data decides how that code is read.
template <class Kind>
class BatchGroup : public Kind {
protected:
    explicit BatchGroup(Controls units) {
        this->bind(m_data["byBatchTotalAndTargetUnitsCode"], units,
                   ShowTotalUnitTextForCode{m_setup["byFlowSourceCode"]});
    }
    C231_ReadBatchSetupData m_setup{*this};
    C225_ReadBatchData m_data{*this};
    // Bound to no control, just to keep the item for GetBatchFlowSource, which allows for null.
    // The initialiser uses m_setup, so this must stay declared below it.
    ClientSideItem* const m_flowSource = this->bind(m_setup["byFlowSourceCode"]);
};
}  // namespace

class HartQorGroupBatcherRun : public BatchGroup<BatcherRunGroup> {
public:
    HartQorGroupBatcherRun() : BatchGroup({BatchDialog::TotalUnit, BatchDialog::TargetUnit}) {
        using namespace BatcherDialog;
        bind(m_selected["byBatchPresetNumber"], {Preset}, through(m_select));
        bind(m_data["sfpActualBatchTotal"], {BatchDialog::Total});
        bind(m_data["sfpCurrentBatchTarget"], {BatchDialog::Target});
        // The mask is shifted before each use, so 0x01 is skipped: Timeout gets 0x02, Batching
        // 0x04, and so on to SecondaryValve with 0x80. The order of the lights is the order of the
        // bits.
        DWORD mask = 0x01;
        for (const Id light : {Timeout, Batching, EndWarning, Overrun, Pump, PrimaryValve, SecondaryValve})
            bind(m_status["byStatus17"], {light}, ShowStatusBit{mask <<= 1});
        disable(
            {InhibitBatch, InhibitTotalizer, InhibitFlow, BatchDialog::AocCalibrationActive, ReadyToStart, BatchEnded});
        hide({StartWithoutReset, StartWithoutResetLabel, CannotStart, CannotStartLabel});
        whole(m_control);
        whole(m_preset);
    }
    // The preset's data are asked for only if the base start succeeds. The group becomes active
    // either way, and the caller still gets the failure.
    DWORD Start(HWND window, bool readNow) override {
        DWORD result = QorGroup::Start(window, readNow);
        if (!result) result = AskForPreset();
        SetActive(true);
        return result;
    }
    DWORD StartBatch() override { return Send(ControlCode::Start); }
    DWORD StopBatch() override { return Send(ControlCode::Stop); }
    DWORD EndBatch() override { return Send(ControlCode::End); }
    DWORD ResumeBatch() override { return Send(ControlCode::Resume); }
    DWORD ResetBatchTotal() override { return Send(ControlCode::ResetTotal); }
    // Reads the number again first, because AskForPreset takes its argument from m_selected and
    // would otherwise go by the number read before.
    DWORD ConfirmSelectedPreset() override {
        const DWORD result = m_selected.Read();
        return result ? result : AskForPreset();
    }

    DWORD GetBatchFlowSource(int* out) override { return m_flowSource ? m_flowSource->GetLongValue(*out) : kUntold; }
    DWORD AreStageOutputsAssigned(bool* out) override { return *out = true, 0; }
    DWORD GetBatchState(int*) override { return kUntold; }
    DWORD IsEndBatchSet(bool*) override { return kUntold; }
    DWORD IsResetOnStartEnabled(bool*) override { return kUntold; }
    DWORD IsReadyToStart(bool*) override { return kUntold; }

private:
    static constexpr DWORD kUntold = QOR_E_FEATURE_NOT_IMPLEMENTED;
    // The numbers go out as the command's argument, so they must not be renumbered; the sequence
    // has no 3.
    enum class ControlCode { Start = 0, Stop = 1, End = 2, Resume = 4, ResetTotal = 5 };
    DWORD Send(ControlCode code) { return execute(m_control, {int(code)}); }
    DWORD AskForPreset() { return execute(m_preset, {m_selected["byBatchPresetNumber"]}); }
    C226_ReadSelectedBatchPresetNumber m_selected{*this};
    C227_SelectBatchPresetNumber m_select{*this};
    C048_ReadAddlTransmitterStatus m_status{*this};
    C224_BatcherControl m_control{*this};
    C228_ReadBatchPresetData m_preset{*this};
};

class HartQorGroupBatcherInventory : public BatchGroup<BatcherInventoryGroup> {
public:
    // The unit controls are listed by hand for presets 0 to 5, while the loop below runs to
    // kPresets, so a change of kPresets must be matched here.
    HartQorGroupBatcherInventory()
        : BatchGroup({InventoryDialog::UnitOf(0), InventoryDialog::UnitOf(1), InventoryDialog::UnitOf(2),
                      InventoryDialog::UnitOf(3), InventoryDialog::UnitOf(4), InventoryDialog::UnitOf(5)}) {
        using namespace InventoryDialog;
        for (int preset = 0; preset < kPresets; ++preset) {
            auto& data = m_presets.emplace_back(*this);
            bind(data["sfpBatchInventoryTotal"], {InventoryOf(preset)});
            refresh(data, {preset});
            disable({ResetButtonOf(preset)});
        }
        refresh(m_setup, {});
        refresh(m_data, {});
    }

private:
    // A deque, because emplace_back leaves references to its earlier elements valid. A growing
    // vector would move commands that have already been bound and refreshed.
    std::deque<C228_ReadBatchPresetData> m_presets;
};

static const OfferGroups<HartQorGroupBatcherRun, HartQorGroupBatcherInventory> offered;
