// The tab "Frequency": the variable, scaling and fault behaviour of the frequency output.
#include "catalogue/variables.h"
#include "client/views/configuration/io/codes.h"
#include "client/views/configuration/io/scaling.h"

namespace {
using namespace FrequencyDialog;
const ClientText IDS_CONFIG_FREQUENCY(10037, L"Configuration - Frequency");
const ClientText IDS_FREQUENCY_FACTOR(10319, L"Freq Factor");
const ClientText IDS_RATE_FACTOR(10320, L"Rate Factor");
const ClientText IDS_PULSE_SECONDS(10411, L"Sec");
const ClientText IDS_PULSES(10422, L"Pulses");
const ClientText IDS_NUMBER_OF_PULSES(10423, L"Number");
const ClientText IDS_EQUALS(10424, L"Equals");
const ClientText IDS_HERTZ(10425, L"Hz");
const ClientText IDS_PULSE_MILLISECONDS(L"mSec");

constexpr Line kPlain[] = {
    Row({1085, L"TV is"}, codes(Tertiary, L"ProcVar_TV")),
    Use(kFactors<RateFactor, RateUnit>),
    Row({1095, L"Freq Pulse Width"}, edit(PulseWidth), {PulseWidthUnit, L"Sec"}),
};
constexpr Line kScaled[] = {
    Row({1085, L"Tertiary Variable"}, codes(Tertiary, L"ProcVar_TV")),
    Use(kScaling<RateFactor, RateUnit>),
    Row({1095, L"Freq Pulse Width"}, edit(PulseWidth), {PulseWidthUnit, L"mSec"}),
    Row({1623, L"Freq Output Polarity"}, codes(Polarity, L"FrequencyOutputPolarity")),
    Row({1153, L"Freq Fault Action"}, codes(Fault, L"FaultCode")),
    Row({1283, L"Freq Fault Level"}, edit(FaultLevel), {1316, L"Hz"}),
    Row({1162, L"Last Measured Value Timeout"}, edit(FaultTimeout), {1469, L"Sec"}),
};
constexpr Line kEnd[] = {
    Row({FaultNote,
         L"Note: When selecting None for Frequency Fault Action, the Digital Comm. Fault Setting should usually be set "
         L"to None as well.",
         Note}),
    kPageButtons,
};
// clang-format off
constexpr Line kSorn[] = {Use(kFactors<RateFactor, RateUnit>), kPageButtons};
constexpr Line kTarn[] = {Use(kPlain), kPageButtons};
constexpr Line kCobalt[] = {
    Use(kPlain), Row({-1, L"Fixed Frequency Level"}, edit(FixedFrequency), {-1, L"Hz"}), kPageButtons};
constexpr Line kLark[] = {Use(kScaled), Use(kEnd)};
constexpr Line kConfigIO[] = {
    Use(kScaled), Row({1088, L"Freq Output Mode"}, codes(Mode, L"FrequencyOutputModeCode")), Use(kEnd)};
constexpr Line kPike[] = {Use(kScaled), Row({-1, L"Freq Output Power"}, codes(Power, L"PowerSourceCode")), Use(kEnd)};
constexpr Line kBrent[] = {
    Use(kScaled), Row({1576, L"Power Type"}, codes(ChannelCPower, L"ChCPowerSourceCode")), Use(kEnd)};
constexpr Line kKavik[] = {
    Box(FrequencyBox, L"Frequency"), Use(kScaled), EndBox(),
    Column(),
    Box<QorGroupBox>(ChannelUse, L"Channel B"),
    Row(Ctl<QorGroupButton>(UseForFrequency, L"Frequency")),
    Row(Ctl<QorGroupButton>(UseForDiscrete, L"Discrete Output")),
    EndBox(),
    Box(DiscreteBox, L"Discrete Output"),
    Row({1088, L"DO Assignment"}, codes(DiscreteAssignment, L"DiscreteOutput1AssignmentCode")),
    Row({1593, L"DO Polarity"}, codes(DiscretePolarity, L"DOPolarityType")),
    Row({2420, L"DO Fault Action"}, codes(DiscreteFault, L"DOFaultCode")),
    EndBox(),
    Below(), Use(kEnd),
};
// clang-format on
constexpr const wchar_t* kCaption = L"Frequency";
constexpr DialogTemplate kSornDialog{250, kCaption, kSorn}, kTarnDialog{185, kCaption, kTarn},
    kCobaltDialog{223, kCaption, kCobalt}, kLarkDialog{224, kCaption, kLark}, kConfigIODialog{201, kCaption, kConfigIO},
    kPikeDialog{278, kCaption, kPike}, kBrentDialog{354, kCaption, kBrent}, kKavikDialog{225, kCaption, kKavik};
}  // namespace

// ---- Scaled by two factors

struct ConfigFrequencySorn : PageOf<ConfigFrequencySornGroup> {
    ConfigFrequencySorn() : PageOf(kSornDialog, IDS_CONFIG_FREQUENCY) {}
};

class PlainFrequencyPage : public ConfigPage {
protected:
    PlainFrequencyPage(const DialogTemplate& t, ScreenGroup<> group)
        : ConfigPage(t, IDS_CONFIG_FREQUENCY, std::move(group)) {}
    void UpdateControls() override {
        const bool counts = CodeOf(Tertiary) == Variable::MassTotal || CodeOf(Tertiary) == Variable::VolumeTotal;
        SetDlgItemText(FrequencyFactorLabel, LoadString(counts ? IDS_NUMBER_OF_PULSES : IDS_FREQUENCY_FACTOR));
        SetDlgItemText(RateFactorLabel, LoadString(counts ? IDS_EQUALS : IDS_RATE_FACTOR));
        SetDlgItemText(FrequencyUnit, LoadString(counts ? IDS_PULSES : IDS_HERTZ));
        if (Connected().Is("Ulme") && !IsHartProtocol())  // unlike Tarn's register
            SetDlgItemText(PulseWidthUnit, LoadString(IDS_PULSE_MILLISECONDS));
    }
};
struct ConfigFrequencyTarn : PageOf<ConfigFrequencyTarnGroup, PlainFrequencyPage> {
    ConfigFrequencyTarn() : PageOf(kTarnDialog) {}
};
struct ConfigFrequencyCobalt : PageOf<ConfigFrequencyCobaltGroup, PlainFrequencyPage> {
    ConfigFrequencyCobalt() : PageOf(kCobaltDialog) {}
};

// ---- With a choice of scaling, polarity and fault action

class ScaledFrequencyPage : public ScalingPage {
protected:
    ScaledFrequencyPage(const DialogTemplate& t, ScreenGroup<> group)
        : ScalingPage(t, IDS_CONFIG_FREQUENCY, std::move(group)) {}
    /// `alone`: boxes that over HART are written neither with the scaling method nor with its values.
    void UpdateFrequencyControls(bool isFrequencyOutput, const Ids& alone = {}) {
        const Ids values = {FrequencyFactor, RateFactor, PulsesPerUnit, UnitsPerPulse};
        const bool hasLevel = CodeOf(Fault) == FaultAction::Upscale;
        UpdateScaling(RateFactor);
        EnableIf(isFrequencyOutput, RowsOf(values));
        EnableIf(isFrequencyOutput, RowsOf({Scaling, PulseWidth, Polarity, Fault, FaultLevel, FaultTimeout}));
        ShowIf(HasItem(Polarity), RowsOf({Polarity}));
        ShowIf(hasLevel, RowsOf({FaultLevel}));
        EnableIf(hasLevel, {FaultLevel});
        ShowIf(CodeOf(Fault) == FaultAction::None, {FaultNote});
        if (!IsHartProtocol()) return;
        SetDlgItemText(PulseWidthUnit, LoadString(IDS_PULSE_SECONDS));
        Lock({Scaling}, alone);
        EnableIf(!IsHot({Scaling}) && !IsHot(alone), values);
    }
};

template <const DialogTemplate& dialog>
struct FixedChannelPage : PageOf<ConfigFrequencyLarkXXGroup, ScaledFrequencyPage> {
    FixedChannelPage() : PageOf(dialog) {}
    void UpdateControls() override {
        const bool hasChannelB = Connected().Is("Fjorda FjordFilling");
        UpdateFrequencyControls(!hasChannelB || group().GetChannelBAssignment() == ChannelType::FrequencyOutput);
        EnableIf(hasChannelB && group().GetChannelBAssignment() == ChannelType::FrequencyOutput, RowsOf({Tertiary}));
        ShowIf(HasItem(ChannelCPower) && !Connected().Has(Option::DiscreteBatcher), RowsOf({ChannelCPower}));
    }
};
using ConfigFrequencyLarkXX = FixedChannelPage<kLarkDialog>;
using ConfigFrequencyBrent = FixedChannelPage<kBrentDialog>;

struct ConfigFrequencyPike : PageOf<ConfigFrequencyPikeGroup, ScaledFrequencyPage> {
    ConfigFrequencyPike() : PageOf(kPikeDialog) {}
    void UpdateControls() override { UpdateFrequencyControls(true, {Power}); }
};

struct ConfigFrequencyConfigIO : PageOf<ConfigFrequencyConfigIOGroup, ScaledFrequencyPage> {
    ConfigFrequencyConfigIO() : PageOf(kConfigIODialog) {}
    void UpdateControls() override {
        constexpr int kSingle = 0;
        const bool onB = group().GetChannelBAssignment() == ChannelType::FrequencyOutput,
                   onC = group().GetChannelCAssignment() == ChannelType::FrequencyOutput,
                   onAny = onB || onC || group().GetChannelAAssignment() == ChannelType::FrequencyOutput;
        UpdateFrequencyControls(onAny, {Mode});
        EnableIf(onAny, RowsOf({Tertiary}));
        EnableIf(onB && onC, RowsOf({Mode}));
        if (onB && onC && CodeOf(Mode) >= 0)
            Combo(Mode).Withhold(kSingle);
        else if (Combo(Mode).FindCode(kSingle) < 0)
            Combo(Mode).Refill(Session().GetClientDatabase());
    }
};

struct ConfigFrequencyKavikXX : PageOf<ConfigFrequencyKavikXXGroup, ScaledFrequencyPage> {
    ConfigFrequencyKavikXX() : PageOf(kKavikDialog) {}
    bool OnInitDialog() override {
        QorGroupBox& use = *Item<QorGroupBox>(ChannelUse);
        use.AddGroupButton(Item<QorGroupButton>(UseForFrequency), ChannelType::FrequencyOutput);
        use.AddGroupButton(Item<QorGroupButton>(UseForDiscrete), ChannelType::DiscreteOutput);
        return PageOf::OnInitDialog();
    }
    void UpdateControls() override {
        UpdateFrequencyControls(IsChecked(UseForFrequency));
        EnableIf(IsChecked(UseForFrequency), {FrequencyBox});
        EnableIf(IsChecked(UseForFrequency), RowsOf({Tertiary}));
        EnableIf(IsChecked(UseForDiscrete), {DiscreteBox});
        EnableIf(IsChecked(UseForDiscrete), RowsOf({DiscreteAssignment, DiscretePolarity, DiscreteFault}));
        ShowIf(HasItem(DiscretePolarity), RowsOf({DiscretePolarity}));
        ShowIf(HasItem(DiscreteFault), RowsOf({DiscreteFault}));
    }
};

static const OfferScreen<ConfigFrequencySorn> kOfferSorn("ConfigFrequencySorn");
static const OfferScreen<ConfigFrequencyTarn> kOfferTarn("ConfigFrequencyTarn");
static const OfferScreen<ConfigFrequencyCobalt> kOfferCobalt("ConfigFrequencyCobalt");
static const OfferScreen<ConfigFrequencyLarkXX> kOfferLark("ConfigFrequencyLarkXX");
static const OfferScreen<ConfigFrequencyBrent> kOfferBrent("ConfigFrequencyBrent");
static const OfferScreen<ConfigFrequencyPike> kOfferPike("ConfigFrequencyPike");
static const OfferScreen<ConfigFrequencyConfigIO> kOfferConfigIO("ConfigFrequencyConfigIO");
static const OfferScreen<ConfigFrequencyKavikXX> kOfferKavik("ConfigFrequencyKavikXX");
