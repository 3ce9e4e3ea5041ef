// The tab "Flow": direction, damping, calibration, units and cutoffs.
#include "client/views/configuration/measurement/flow.h"
#include "catalogue/variables.h"
#include "client/shell/app/commands.h"
#include "client/shell/page/pagerows.h"
#include <algorithm>

namespace {
using namespace FlowDialog;
const ClientText IDS_CONFIG_FLOW(10012, L"Configuration - Flow Dialog");

// All three dialogs include these rows, so the base pages may refer to Damping and CalFactor
// whichever layout is open. Rows with the label id -1 have labels that no code addresses.
constexpr Line kCommon[] = {
    Row({-1, L"Flow Direction"}, codes(Direction, L"FlowDirection")),
    Row({-1, L"Flow Damp"}, edit(Damping), {-1, L"Sec"}),
    Row({-1, L"Flow Cal"}, edit(CalFactor)),
};
constexpr Line kMass[] = {
    Row({-1, L"Mass Flow Cutoff"}, edit(MassCutoff), {MassCutoffUnit, L"Units"}),
    Row({-1, L"Mass Flow Units"}, codes(MassUnits, L"MassFlowUnit")),
};
constexpr Line kVolume[] = {
    Row({-1, L"Vol Flow Cutoff"}, edit(VolumeCutoff), {VolumeCutoffUnit, L"Units"}),
    Row({-1, L"Vol Flow Units"}, codes(VolumeUnits, L"VolFlowUnit")),
};
constexpr Line kFull[] = {
    Use(kCommon),
    Use(kMass),
    Row({-1, L"Mass Factor"}, edit(MassFactor)),
    Row({-1, L"Dens Factor"}, edit(DensityFactor)),
    Row({-1, L"Vol Factor"}, edit(VolumeFactor)),
    Column(),
    Row({-1, L"Vol Flow Type"}, codes(VolumeType, L"VolumeFlowType")),
    Use(kVolume),
    Row({-1, L"Std Gas Vol Flow Cutoff"}, edit(GasCutoff), {GasCutoffUnit, L"Units"}),
    Row({-1, L"Std Gas Vol Flow Units"}, codes(GasUnits, L"GasStdVolFlowUnit")),
    Row({-1, L"Std Gas Density"}, edit(GasDensity), {GasDensityUnit, L"g/cm3"}),
    Row({}, button(GasWizard, L"Gas Wizard")),
    Row({GasWizardNote, L"Helps to calculate the density of the gas @ reference conditions into the user setup units.",
         Note}),
    Row({-1, L"Flow Switch Variable"}, codes(SwitchVariable, L"ProcVar_FlowSitchVar")),
    Row({-1, L"Flow Switch Setpoint"}, edit(SwitchSetpoint), {SwitchUnit, L"Hz"}),
    Below(),
    Row(check(EntrainedGas, L"Enable Entrained Gas Handling")),
    Row({EntrainedGasNote,
         L"NOTE:  If checked, fault action for analog, frequency and digital outputs will be set to NONE.", Note}),
    Row(edit(PrimaryFaultAction, Hidden), edit(SecondaryFaultAction, Hidden), edit(FrequencyFaultAction, Hidden),
        edit(DigitalFaultAction, Hidden), edit(UpdateRate, Hidden), edit(FastVariable, Hidden)),
    kPageButtons,
};
constexpr Line kEarlyTarn[] = {Use(kCommon), Use(kMass), Use(kVolume), kPageButtons};
constexpr Line kOneFlow[] = {
    Use(kCommon),
    Row({-1, L"Flow Cutoff"}, edit(Cutoff), {CutoffUnit, L"Units"}),
    Row({-1, L"Flow Units"}, codes(FlowUnits, L"MassFlowUnit,VolFlowUnit")),
    kPageButtons,
};
// The full layout serves ConfigFlow, the second one the early Tarn page and the third the models
// that measure one flow.
constexpr DialogTemplate kFullDialog{206, L"Flow", kFull}, kEarlyTarnDialog{205, L"Flow", kEarlyTarn},
    kOneFlowDialog{254, L"Flow", kOneFlow};

// The hidden edits that stand for the one visible box. They are tested, counted and dropped as a
// set, so an edit added to OnEntrainedGasClicked has to be added here too.
const ConfigPage::Ids kEntrainedGasEdits = {PrimaryFaultAction, SecondaryFaultAction, FrequencyFaultAction,
                                            DigitalFaultAction, UpdateRate,           FastVariable};
constexpr int kGas = 1;  // of "VolumeFlowType"

// Each condition can rule the feature out by itself. Software revision 20 fails and 21 passes; a
// Brent passes without the discrete batcher and fails with it.
bool HandlesEntrainedGas(const QorTransmitter& t) {
    return t.IsLarkKavik() && !IsHartProtocol() && t.GetSoftwareRevision() > 20 &&
           t.GetAttachedCoreDeviceType() != DeviceType::Nickel && !(t.Is("Brent") && t.Has(Option::DiscreteBatcher));
}
}  // namespace

class ConfigFlowBase : public PageOf<ConfigFlowGroup> {
protected:
    explicit ConfigFlowBase(const DialogTemplate& t) : PageOf(t, IDS_CONFIG_FLOW) {}
    // The limit is 10 here, whereas the pages for one flow allow 14.
    void DoDataExchange(CDataExchange& dx) override { CheckFactor(dx, CalFactor, 10); }
    // Each cutoff is expressed in the unit of its own flow, so mass and volume are tied separately
    // and a change of one unit leaves the other cutoff alone.
    void UpdateControls() override {
        Lock({MassUnits}, {MassCutoff});
        Lock({VolumeUnits}, {VolumeCutoff});
    }
    // Both units are put to the user before the changes go out, since the confirmation has no use
    // once they are written.
    Applied Apply() override {
        ConfirmFieldbusUnitChange({VolumeUnits, MassUnits});
        return ApplyChanges();
    }
};

struct ConfigFlowTarn_Rev_LT_30 : ConfigFlowBase {
    ConfigFlowTarn_Rev_LT_30() : ConfigFlowBase(kEarlyTarnDialog) {}
};

// The page adds a box for entrained gas, which has no item of its own. A click turns into
// proposals for several hidden edits, the normal Apply writes them, and OnValuesShown works the
// state of the box out again from what the group reports. In between, m_isHalfWritten remembers a
// write that got through in part.
class ConfigFlow : public ConfigFlowBase {
public:
    ConfigFlow() : ConfigFlowBase(kFullDialog) {
        // Lists the four edits that are proposed for any model. The secondary and the frequency
        // fault action are missing because OnEntrainedGasClicked proposes them under conditions.
        Own({EntrainedGas}, {PrimaryFaultAction, DigitalFaultAction, UpdateRate, FastVariable});
    }

protected:
    bool OnPageMessage(MSG& m) override {
        return bool(On(m, this)
                        .Clicked(EntrainedGas, &ConfigFlow::OnEntrainedGasClicked)
                        .Clicked(GasWizard, &ConfigFlow::OnGasWizard));
    }
    void UpdateControls() override;
    void OnValuesShown() override;
    Applied Apply() override;

private:
    void OnEntrainedGasClicked();
    void OnGasWizard() { RunCommand(ID_GAS_WIZARD); }
    // Gives a number and not a yes or no, because Apply has to tell a partial write from one that
    // changed nothing.
    auto CountEntrainedGasEdits() const {
        return std::ranges::count_if(kEntrainedGasEdits, [this](int id) { return IsHot({id}); });
    }

    bool m_isHalfWritten = false;  // the box for entrained gas: some of its edits have arrived, others not
};

void ConfigFlow::UpdateControls() {
    ConfigFlowBase::UpdateControls();
    Lock({VolumeType}, {SwitchVariable});
    Lock({GasUnits}, {GasCutoff});
    // The setpoint's unit depends on the switch variable and on the unit of the flow it names, so
    // a change of any of the four affects it.
    Lock({MassUnits, VolumeUnits, GasUnits, SwitchVariable}, {SwitchSetpoint});
    const bool gas = CodeOf(VolumeType) == kGas;
    const bool hasGasCutoff = Connected().GetAttachedCoreDeviceType() != DeviceType::Cobalt;
    // Tested one by one, as a transmitter may have some of these items and lack others.
    for (const int id : {VolumeType, SwitchVariable, SwitchSetpoint}) ShowIf(HasItem(id), RowsOf({id}));
    // The volume type selects one of two sets of rows, liquid or gas, and the wizard goes with the
    // gas rows because it works out the gas density.
    ShowIf(!gas, RowsOf({VolumeCutoff, VolumeUnits}));
    ShowIf(gas, RowsOf({GasCutoff, GasUnits, GasDensity, GasWizard, GasWizardNote}));
    ShowIf(hasGasCutoff, RowsOf({GasCutoff}));
    EnableIf(hasGasCutoff, {GasCutoff});
    ShowIf(HandlesEntrainedGas(Connected()), {EntrainedGas, EntrainedGasNote});
}
void ConfigFlow::OnValuesShown() {
    // While proposals are still waiting, the box shows the user's choice; working it out from the
    // transmitter's values now would undo the click on screen.
    if (IsHot(kEntrainedGasEdits)) return;
    // No hidden edit is waiting at this point, so nothing can be half written any more.
    m_isHalfWritten = false;
    CheckBox(EntrainedGas).ClearHot(false);
    CheckBox(EntrainedGas).SetCheck(group().IsEntrainedGasHandlingConfigured());
    // Comes after SetCheck, so that the state just worked out becomes the one that later clicks
    // are compared with.
    CheckBox(EntrainedGas).ResetCoolStateValue();
}
void ConfigFlow::OnEntrainedGasClicked() {
    // Example: the user ticks the box, two of five edits arrive and the user clears it again. The
    // box is back at its former state and would count as unchanged, so the next line would drop
    // the rest and leave the transmitter with a mixture. Marking it hot makes the code go on and
    // propose the values for "off".
    if (m_isHalfWritten) CheckBox(EntrainedGas).SetHot(true);  // taking it back has to be written too
    // The box is back where it started and nothing was written, so the waiting proposals are
    // withdrawn.
    if (!IsHot({EntrainedGas})) return DropEdits(kEntrainedGasEdits);
    const bool on = IsChecked(EntrainedGas);
    // The edits hold codes as text: 4, no fault action, when ticked and 1, downscale, when
    // cleared.
    const CString action = std::to_wstring(on ? kNoFaultAction : kDownscale);
    Propose(PrimaryFaultAction, action);
    if (Connected().Is("Kavikc Kaviki")) Propose(SecondaryFaultAction, action);
    // Without a frequency output there is nothing to set, and a proposal would have no place to
    // go.
    if (group().HasFrequencyOutput()) Propose(FrequencyFaultAction, action);
    // The digital fault action and the fast variable get the same value for on and off; the analog
    // and frequency actions and the rate differ, the rate being 100 when on and 20 when off.
    Propose(DigitalFaultAction, std::to_wstring(kNoDigitalFaultAction));
    Propose(UpdateRate, std::to_wstring(on ? kSpecialRate : kNormalRate));
    Propose(FastVariable, std::to_wstring(Variable::MassFlow));
}
Applied ConfigFlow::Apply() {
    // This and the count are taken before the base writes, since a successful write clears the
    // marks that they read.
    const bool changesType = IsHot({VolumeType});
    const auto edits = CountEntrainedGasEdits();
    const Applied applied = ConfigFlowBase::Apply();
    // With five edits before and two left, the write was partial and the flag is set. Five left
    // means nothing arrived and zero means all did, so neither sets it. The flag is cleared in
    // OnValuesShown, not here.
    if (const auto left = CountEntrainedGasEdits(); left && left < edits) m_isHalfWritten = true;
    // Hot before and no longer hot means that the new type was written; after a failed write the
    // session keeps its former option.
    if (changesType && !IsHot({VolumeType})) {  // the lists of variables follow it
        // The status bar's value may be older: it would switch the option back.
        const ClientSideItem& type = *GetGroup()->FindItemByControl(VolumeType);
        QorGroup* monitor = Connected().GetMonitorGroup();
        // There may be no monitor group, or it may lack this item; then there is no older copy to
        // correct.
        if (ClientSideItem* seen = monitor ? monitor->FindItem(type.id) : nullptr)
            seen->Deliver(type.GetValue(), type.GetQuality(), type.GetTimeStamp(), true);
        // Has to precede RefreshCodeCombos, because the refreshed lists depend on this option.
        Session().Enable(Option::GSV, CodeOf(VolumeType) == kGas);
        RefreshCodeCombos();
    }
    return applied;
}

template <class Group>
class OneFlowPage : public PageOf<Group> {
public:
    OneFlowPage() : PageOf<Group>(kOneFlowDialog, IDS_CONFIG_FLOW) {}

protected:
    void DoDataExchange(CDataExchange& dx) override { this->CheckFactor(dx, CalFactor, 14); }
    void UpdateControls() override {
        this->Lock({FlowUnits}, {Cutoff});
        // Damping can be edited here just when the group says that the flow is the primary
        // variable.
        this->EnableIf(this->group().IsFlowPrimary(), {Damping});
    }
    /// The transmitter may tell last whose damping it is.
    void OnValuesShown() override {
        ClientSideItem& damping = *this->group().FindItemByControl(Damping);
        const bool isShown = !this->GetDlgItemText(Damping).empty();
        // Goes on only if the edit is still empty, the item holds a good value and the flow turned
        // out to be primary. A later call ends here once the edit is filled.
        if (isShown || !damping.HasGoodValue() || !this->group().IsFlowPrimary()) return;
        // The value came in before it was known to belong to the flow, so it is marked as changed
        // first to have ShowValues put it on screen.
        damping.SetChanged(true);
        this->ShowValues(this->group(), true);
    }
};
using ConfigFlowSorn = OneFlowPage<ConfigFlowSornGroup>;
using ConfigFlowWend = OneFlowPage<ConfigFlowWendGroup>;

static const OfferScreen<ConfigFlow> kOfferFull("ConfigFlow");
static const OfferScreen<ConfigFlowTarn_Rev_LT_30> kOfferEarlyTarn("ConfigFlowTarn_Rev_LT_30");
static const OfferScreen<ConfigFlowSorn> kOfferSorn("ConfigFlowSorn");
static const OfferScreen<ConfigFlowWend> kOfferWend("ConfigFlowWend");
