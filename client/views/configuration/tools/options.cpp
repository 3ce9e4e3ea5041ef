// The tab "Transmitter Options": they are switched one at a time, and the program follows without a new connection.
#include "client/views/configuration/tools/options.h"
#include "client/shell/page/pagerows.h"
#include "client/shell/screen/availability.h"
#include "client/shell/screen/screens.h"
#include "platform/ui/app.h"
#include "platform/ui/frame.h"
#include "shared/qortools/messagebox.h"
#include <algorithm>

namespace {
using namespace OptionsDialog;
const ClientText IDS_CONFIG_OPTIONS(10038, L"Configuration - Transmitter Options");
const ClientText IDS_MODBUS_ONLY(L"Options can be switched over Modbus only.");

// clang-format off
constexpr Line kLines[] = {
    Box(1839, L"Check Box to Enable/Disable Each Option"),
    Row(check(VolumeFlow, L"Volume Flow")),
    Row(check(Fingerprinting, L"Meter Fingerprinting")),
    Row(check(Cryogenic, L"Cryogenic Modulus Compensation")),
    EndBox(),
    Box(1439, L"Special Density Functions"),
    Row(check(Api, L"API2540  Chapter 11.1")),
    Row(check(EnhancedDensity, L"Enhanced Density")),
    EndBox(),
    Box(1438, L"Core Processor Options"),
    Row(check(DrivePower, L"Drive Power Limited By Supply Impedance")),
    Row(check(PulseOutput, L"Core Processor Pulse Ouptut")),
    EndBox(),
    Column(),
    Box(BatcherBox, L"Batcher Functions"), Row(check(Batcher, L"Discrete Batcher")), EndBox(),
    Box(PidBlockBox, L"Function Block Option"), Row(check(PidBlock, L"PID Function Block")), EndBox(),
    Box(NetOilBox, L"Net Oil Computing"), Row(check(NetOil, L"Net Oil Computing")), EndBox(),
    Box(VerificationBox, L"Meter Verification"), Row(check(Verification, L"Meter Verification")), EndBox(),
    Column(),
    Box(PressureBox, L"To modify these option(s) - see the Pressure Tab", Disabled),
    Row(check(PressureCompensation, L"Coriolis Pressure Compensation")),
    EndBox(),
    Box(ViscosityBox, L"To modify these option(s) - see the Viscosity Tab", Disabled),
    Row(check(Viscosity, L"Viscosity")),
    EndBox(),
    Row(edit(FeatureKey, Hidden)),
    kPageButtons,
};
// clang-format on
constexpr DialogTemplate kDialog{184, L"Transmitter Options", kLines};

const ConfigPage::Ids kSwitches = {VolumeFlow, Fingerprinting, Cryogenic, DrivePower, PulseOutput, EnhancedDensity,
                                   Api,        Batcher,        PidBlock,  NetOil,     Verification};

/// An option with a bit in the feature key; the first two have a coil as well.
struct KeyedOption {
    int box;
    Option option;
    std::vector<const wchar_t*> views = {};  // that go with it
};
const KeyedOption kKeyed[] = {
    {EnhancedDensity, Option::EnhancedDensity, {L"EDProcessVars", L"EDTotalizerControl"}},
    {Api, Option::API, {L"ApiProcessVars", L"APITotalizerControl"}},
    {Batcher, Option::DiscreteBatcher, {L"BatcherRun", L"BatcherInventory", L"RunFiller"}},
    {PidBlock, Option::FunctionBlock},
    {NetOil, Option::NOC},
    {Verification, Option::MeterVerification},
};
constexpr DWORD MaskOf(Option option) { return 1u << int(option); }
}  // namespace

class ConfigTransmitterOptions : public PageOf<ConfigTransmitterOptionsGroup> {
public:
    ConfigTransmitterOptions() : PageOf(kDialog, IDS_CONFIG_OPTIONS) {}

protected:
    bool OnPageMessage(MSG& m) override {
        Rules rules = On(m, this);
        for (const int box : kSwitches) rules.Clicked(box, &ConfigTransmitterOptions::CheckOneSelection);
        return bool(rules.Message(WM_API_OPTION_CHANGED, &ConfigTransmitterOptions::SyncPages));
    }
    void UpdateControls() override;
    Applied Apply() override;

private:
    void CheckOneSelection(WPARAM clicked, LPARAM);
    void UpdateOptionAvailability();
    DWORD WriteOptionBit(Option, bool on);
    void Follow(const KeyedOption&, bool on);
    void SyncPages();
};

void ConfigTransmitterOptions::UpdateControls() {
    static constexpr Bit kBits[] = {{Batcher, MaskOf(Option::DiscreteBatcher)},
                                    {PidBlock, MaskOf(Option::FunctionBlock)},
                                    {NetOil, MaskOf(Option::NOC)},
                                    {Verification, MaskOf(Option::MeterVerification)}};
    Bits(FeatureKey, kBits);
    UpdateOptionAvailability();
}
void ConfigTransmitterOptions::UpdateOptionAvailability() {
    const QorTransmitter& t = Connected();
    const int revision = t.GetSoftwareRevision();
    const bool hasLaterCore = t.GetAttachedCoreDeviceType() == DeviceType::Nickel;
    EnableIf(!t.Has(Option::FrequencyInputOnly), {VolumeFlow, Fingerprinting, Cryogenic, Api, EnhancedDensity});
    EnableIf(!hasLaterCore, {VolumeFlow, Fingerprinting});
    EnableIf(!t.HasEnhancedCore(), {Fingerprinting});
    EnableIf(!t.Is("Larki Larka"), {Api, EnhancedDensity});
    EnableIf(t.Is("Pike FjordFilling") || (t.Is("Brent") && (revision == 43 || revision == 44)), {Batcher, BatcherBox});
    EnableIf(t.Is("Kavikf") && revision > 30, {PidBlock, PidBlockBox});
    EnableIf(t.HasEnhancedCore() || hasLaterCore || (t.Is("Brent") && revision >= 44), {Verification, VerificationBox});
    EnableIf(false, {NetOil, NetOilBox, PressureCompensation, Viscosity});
    ShowIf(group().FindItemByControl(PressureCompensation), {PressureCompensation, PressureBox});
    if (GetScreenClassName(L"ConfigViscosity").empty()) SetDlgItemText(ViscosityBox, GetDlgItemText(Viscosity));
}
void ConfigTransmitterOptions::CheckOneSelection(WPARAM clicked, LPARAM) {
    if (std::ranges::count_if(kSwitches, [this](int box) { return IsHot({box}); }) < 2) return;
    DropEdits({int(clicked & 0xFFFF)});
    Report(QOR_S_ONE_SELECTION_AT_A_TIME);
}

Applied ConfigTransmitterOptions::Apply() {
    const auto keyed = std::ranges::find_if(kKeyed, [this](const KeyedOption& o) { return IsHot({o.box}); });
    if (keyed == std::end(kKeyed)) return ApplyChanges();
    if (GetGroup()->IsHart()) {
        DropEdits({keyed->box});
        QorUtility::QorMessageBox(GetSafeHwnd(), IDS_MODBUS_ONLY, {}, MB_ICONEXCLAMATION);
        return Applied::Failed;
    }
    const bool on = IsChecked(keyed->box);
    if (!Confirm()) return Applied::Declined;
    if (const DWORD result = WriteOptionBit(keyed->option, on)) return Report(result), Applied::Failed;
    DropEdits({keyed->box});  // it is the transmitter's value now
    Follow(*keyed, on);
    return Applied::Written;
}
DWORD ConfigTransmitterOptions::WriteOptionBit(Option option, bool on) {
    const CWaitCursor wait;
    const ProcessingToken token = TakeToken(this);
    const DWORD result = group().WriteFeatureKeyBit(int(MaskOf(option)), on);
    // A status from before the last write would switch it for a moment.
    if (const auto t = Session().GetTransmitter()) t->RefreshMonitorGroup();
    return result;
}
void ConfigTransmitterOptions::Follow(const KeyedOption& keyed, bool on) {
    for (const wchar_t* view : keyed.views)
        if (const QorMultiDocTemplate* views = FindTemplateByViewName(view); views && !on) CloseViewsOfTemplate(*views);
    Session().Enable(keyed.option, on);
    SyncPages();
}
void ConfigTransmitterOptions::SyncPages() {
    if (const CFormView* view = GetParentFrame() ? GetParentFrame()->GetActiveView() : nullptr)
        SendMessage(view->GetSafeHwnd(), WM_SYNC_CONFIG_PAGES);
}

static const OfferScreen<ConfigTransmitterOptions> kOffer("ConfigTransmitterOptions");
