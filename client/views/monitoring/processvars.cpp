// The process variables: the first screen of a connected transmitter. One class for each line of models.
#include "client/views/monitoring/processvars.h"
#include "catalogue/variables.h"
#include "client/device/alarms/powerreset.h"
#include "client/device/connection/transmitter.h"
#include "client/shell/screen/screens.h"
#include "client/shell/screen/winformview.h"
#include "client/views/monitoring/texts.h"
#include "client/views/monitoring/totals.h"
#include "platform/ui/readout.h"

namespace {
using namespace ProcessVarsDialog;

// Shared by the two layouts that show mass and volume.
constexpr Line kMass[] = {
    Box(1011, L"Mass"),
    Measured({1023, L"Flow"}, MassFlow, MassFlowUnit),
    Measured({MassTotalLabel, L"Total"}, MassTotal, MassTotalUnit),
    Measured({MassInventoryLabel, L"Inv"}, MassInventory, MassInventoryUnit),
    EndBox(),
};
// The gas controls lie on the same rows as the liquid's and start hidden; ApplyVolumeMode decides
// which of the two is seen.
constexpr Line kVeyraLines[] = {
    Use(kMass),
    Box(VolumeBox, L"Volume"),
    Measured({1013, L"Flow"}, VolumeFlow, VolumeFlowUnit),
    Same({}, Value(GasFlow, Hidden), {GasFlowUnit, L"", Hidden}),
    Measured({VolumeTotalLabel, L"Total"}, VolumeTotal, VolumeTotalUnit),
    Same({}, Value(GasTotal, Hidden), {GasTotalUnit, L"", Hidden}),
    Measured({VolumeInventoryLabel, L"Inv"}, VolumeInventory, VolumeInventoryUnit),
    Same({}, Value(GasInventory, Hidden), {GasInventoryUnit, L"", Hidden}),
    EndBox(),
    Box(1022, L"Other"),
    Measured({1005, L"Density"}, Density, DensityUnit),
    Measured({-1, L"Temp."}, Temperature, TemperatureUnit),
    Measured({PressureLabel, L"External Pressure"}, Pressure, PressureUnit),
    Measured({ExternalTemperatureLabel, L"External Temperature"}, ExternalTemperature, ExternalTemperatureUnit),
    EndBox(),
};
// Has no gas rows, so the volume box needs no switching. Viscosity is laid out for all and taken
// away at opening where it isn't measured.
constexpr Line kTarnLines[] = {
    Use(kMass),
    Box(VolumeBox, L"Volume"),
    Measured({1013, L"Flow"}, VolumeFlow, VolumeFlowUnit),
    Measured({VolumeTotalLabel, L"Total"}, VolumeTotal, VolumeTotalUnit),
    Measured({VolumeInventoryLabel, L"Inv"}, VolumeInventory, VolumeInventoryUnit),
    EndBox(),
    Box(1022, L"Other"),
    Measured({1005, L"Density"}, Density, DensityUnit),
    Measured({-1, L"Temp."}, Temperature, TemperatureUnit),
    Measured({PressureLabel, L"Pressure"}, Pressure, PressureUnit),
    Measured({ViscosityLabel, L"Viscosity"}, Viscosity, ViscosityUnit),
    EndBox(),
};
// Used by two classes whose groups differ but whose screens look the same.
constexpr Line kFlowOnlyLines[] = {
    Box(1475, L"Flow"),
    Measured({-1, L"Flow"}, FlowOnlyDialog::Flow, FlowOnlyDialog::FlowUnit),
    Measured({-1, L"Total"}, FlowOnlyDialog::Total, FlowOnlyDialog::TotalUnit),
    EndBox(),
    Box(1022, L"Other"),
    Measured({1005, L"Density"}, FlowOnlyDialog::Density, FlowOnlyDialog::DensityUnit),
    Measured({-1, L"Temp."}, FlowOnlyDialog::Temperature, FlowOnlyDialog::TemperatureUnit),
    EndBox(),
};
// The units of total and inventory are filled in by ProcessVarsMoss from the flow's unit.
constexpr Line kFrequencyLines[] = {
    Box(1028, L"Frequency"),
    Measured({-1, L"FlowRate"}, FrequencyInputDialog::Flow, FrequencyInputDialog::FlowUnit),
    Measured({FrequencyInputDialog::TotalLabel, L"Total"}, FrequencyInputDialog::Total,
             FrequencyInputDialog::TotalUnit),
    Measured({FrequencyInputDialog::InventoryLabel, L"Inventory"}, FrequencyInputDialog::Inventory,
             FrequencyInputDialog::InventoryUnit),
    EndBox(),
};
constexpr DialogTemplate kVeyra{179, L"Process Variables", kVeyraLines}, kTarn{188, L"Process Variables", kTarnLines},
    kFlowOnly{244, L"Process Variables", kFlowOnlyLines}, kFrequency{307, L"Process Variables", kFrequencyLines};

// Holds what the process-variable views have in common: texts, transmitter and the order of
// opening. A derived class passes its dialog to the constructor and overrides OnValuesShown if
// something depends on the current values.
class ProcessVarsBase : public WinFormView {
protected:
    ProcessVarsBase(const DialogTemplate& t, ScreenGroup<> group)
        : WinFormView(t, IDS_PROCESS_VARS, IDS_PROCESS_VARS_TITLE, true, std::move(group)) {}
    void OnInitialUpdate() override {
        // Comes before the first OnValuesShown, which already puts the labels of the totals on the
        // screen in some of the derived views.
        m_transmitter->LoadTotalizerLabels();
        WinFormView::OnInitialUpdate();
        // Reaches the override of the derived class, so its labels and modes are set at opening
        // too.
        OnValuesShown();
    }
    const std::shared_ptr<QorTransmitter> m_transmitter = Session().GetTransmitter();
};
}  // namespace

// Shows liquid or gas volume in the same place, depending on the transmitter.
class ProcessVarsVeyra : public PageOf<ProcessVarsVeyraGroup, ProcessVarsBase> {
public:
    ProcessVarsVeyra() : PageOf(kVeyra) {}

protected:
    void OnInitialUpdate() override {
        ProcessVarsBase::OnInitialUpdate();
        // Once at opening is enough: ApplyVolumeMode shows and hides other controls and doesn't
        // bring these back.
        if (!m_transmitter->MeasuresExternalTemperature())
            ShowItems({ExternalTemperatureLabel, ExternalTemperature, ExternalTemperatureUnit}, false);
    }
    // Repeated on each pass, not just at opening, so a view that is already open follows a change
    // of the volume mode.
    void OnValuesShown() override {
        ApplyVolumeMode();
        ShowTotalLabels();
    }

private:
    void ApplyVolumeMode();
    void ShowTotalLabels();
};
/// Gas takes the place of the liquid's volume while the transmitter computes that.
void ProcessVarsVeyra::ApplyVolumeMode() {
    // Both calls of ShowItems below depend on this one flag with opposite signs, so a row shows
    // either the gas or the liquid and not one over the other.
    const bool isGas = ShowsGasVolume(*m_transmitter);
    SetDlgItemText(VolumeBox, LoadString(isGas ? IDS_GAS_VOLUME : IDS_VOLUME));
    ShowItems({GasFlow, GasFlowUnit, GasTotal, GasTotalUnit, GasInventory, GasInventoryUnit}, isGas);
    ShowItems({VolumeFlow, VolumeFlowUnit, VolumeTotal, VolumeTotalUnit, VolumeInventory, VolumeInventoryUnit}, !isGas);
}
// The mass labels belong to fixed variables. The volume labels are shared by liquid and gas, so
// the variable behind them has to be chosen first.
void ProcessVarsVeyra::ShowTotalLabels() {
    ShowTotalLabel(*this, MassTotalLabel, Variable::MassTotal);
    ShowTotalLabel(*this, MassInventoryLabel, Variable::MassInventory);
    const bool hasGas = HasGasVolume(*m_transmitter);
    ShowTotalLabel(*this, VolumeTotalLabel, hasGas ? Variable::GasVolumeTotal : Variable::VolumeTotal);
    ShowTotalLabel(*this, VolumeInventoryLabel, hasGas ? Variable::GasVolumeInventory : Variable::VolumeInventory);
}

// Adjusts its dialog at opening and needs nothing per update, so it leaves OnValuesShown alone.
class ProcessVarsTarn : public PageOf<ProcessVarsTarnGroup, ProcessVarsBase> {
public:
    ProcessVarsTarn() : PageOf(kTarn) {}

protected:
    void OnInitialUpdate() override {
        ProcessVarsBase::OnInitialUpdate();
        // Runs after the base class has set up the dialog, as the controls must exist before they
        // can be hidden.
        if (!m_transmitter->MeasuresViscosity()) ShowItems({ViscosityLabel, Viscosity, ViscosityUnit}, false);
        ClearPowerReset();
    }
};

// Adds nothing but its group and dialog; the base class does the rest.
class ProcessVarsSorn : public PageOf<ProcessVarsSornGroup, ProcessVarsBase> {
public:
    ProcessVarsSorn() : PageOf(kFlowOnly) {}
};
// Kept apart from ProcessVarsSorn because the group type differs, although the dialog is the same.
class ProcessVarsWend : public PageOf<ProcessVarsWendGroup, ProcessVarsBase> {
public:
    ProcessVarsWend() : PageOf(kFlowOnly) {}
};

// For the frequency input, where flow, total and inventory are the whole screen.
class ProcessVarsMoss : public PageOf<ProcessVarsMossGroup, ProcessVarsBase> {
public:
    ProcessVarsMoss() : PageOf(kFrequency) {}

protected:
    void OnValuesShown() override {
        using namespace FrequencyInputDialog;
        // Reads the flow's unit back from the screen, so this must run after the values have been
        // written. If the flow unit changes, the next pass carries the change over to both totals.
        const CString ofTotal = TotalUnitOf(GetDlgItemText(FlowUnit));
        SetDlgItemText(TotalUnit, ofTotal);
        // Total and inventory add up the same flow, so one unit serves both.
        SetDlgItemText(InventoryUnit, ofTotal);
        ShowTotalLabel(*this, TotalLabel, Variable::FrequencyInputTotal);
        ShowTotalLabel(*this, InventoryLabel, Variable::FrequencyInputInventory);
    }
};

// These objects have static storage, so the screens are offered without a call from elsewhere in
// this code. A new view class needs its own entry here.
static const OfferScreen<ProcessVarsVeyra> kVeyraScreen("ProcessVarsVeyra");
static const OfferScreen<ProcessVarsTarn> kTarnScreen("ProcessVarsTarn");
static const OfferScreen<ProcessVarsSorn> kSornScreen("ProcessVarsSorn");
static const OfferScreen<ProcessVarsWend> kWendScreen("ProcessVarsWend");
static const OfferScreen<ProcessVarsMoss> kMossScreen("ProcessVarsMoss");
