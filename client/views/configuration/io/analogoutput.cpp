// The tab "Analog Output": the variable, range and fault behaviour of the milliamp outputs.
#include "client/views/configuration/io/analogoutput.h"
#include "catalogue/variables.h"
#include "client/shell/page/pagerows.h"
#include "client/views/configuration/io/codes.h"
#include "platform/ui/readout.h"
#include "shared/qortools/texts.h"

namespace {
using namespace AnalogOutputDialog;
const ClientText IDS_CONFIG_ANALOG_OUTPUT(10023, L"Configuration - Analog Output");

// Builds one editable row from a field's three numbers: label, value and unit. The text of the
// unit is "Units" unless the caller names a fixed one such as mA or Sec.
constexpr Line Setting(const Output::Field& f, const wchar_t* name, const wchar_t* unit = L"Units") {
    return Row({f.label, name}, edit(f.value), {f.unit, unit});
}
// Limits use Measured instead of an edit row, unlike the settings above.
constexpr Line Limit(const Output::Field& f, const wchar_t* name) { return Measured({f.label, name}, f.value, f.unit); }
constexpr Line VariableRow(const Output& o, const wchar_t* name, const wchar_t* table) {
    return Row({o.variableLabel, name}, codes(o.variable, table));
}
// Takes the output as a template argument, so the same rows are made once for each output with
// that output's own control numbers.
template <const Output& o>
constexpr Line kFault[] = {
    Row({o.faultActionLabel, L"AO Fault Action"}, codes(o.faultAction, L"FaultCode")),
    Setting(o.faultLevel, L"AO Fault Level", L"mA"),
};
// Short captions for the templates that place two outputs side by side; kOnlyOutput below spells
// most of them out.
template <const Output& o>
constexpr Line kOneOfTwo[] = {
    Setting(o.lower, L"LRV"),        Setting(o.upper, L"URV"),
    Setting(o.cutoff, L"AO Cutoff"), Setting(o.damping, L"AO added damp", L"Sec"),
    Limit(o.lowerLimit, L"LSL"),     Limit(o.upperLimit, L"USL"),
    Limit(o.minSpan, L"Min Span"),
};
constexpr Line kPrimaryOfTwo[] = {VariableRow(kPrimary, L"PV is", L"ProcVar_PV"), Use(kOneOfTwo<kPrimary>)};
constexpr Line kSecondaryOfTwo[] = {VariableRow(kSecondary, L"SV is", L"ProcVar_SV"), Use(kOneOfTwo<kSecondary>)};
constexpr Line kTimeout = Row({1162, L"Last Measured Value Timeout"}, edit(FaultTimeout), {2200, L"Sec"});
constexpr Line kNote = Row({FaultNote,
                            L"Note: When selecting None for AO Fault Action, the Digital Comm. Fault Setting should "
                            L"usually be set to None as well.",
                            Note});
// Everything for a single output, including the fault rows and the timeout. It brings no box of
// its own, so that kOne and kBrent can each put it in a different one.
constexpr Line kOnlyOutput[] = {
    VariableRow(kPrimary, L"Primary Variable is", L"ProcVar_PV"),
    Setting(kPrimary.lower, L"Lower Range Value"),
    Setting(kPrimary.upper, L"Upper Range Value"),
    Setting(kPrimary.cutoff, L"AO Cutoff"),
    Setting(kPrimary.damping, L"AO added damp", L"Sec"),
    Limit(kPrimary.lowerLimit, L"Lower Sensor Limit"),
    Limit(kPrimary.upperLimit, L"Upper Sensor Limit"),
    Limit(kPrimary.minSpan, L"Min Span"),
    Use(kFault<kPrimary>),
    kTimeout,
};
// Range, cutoff and limits only, without damping or fault rows. The Sorn page uses it as it is,
// the Wend page puts a variable row above it.
constexpr Line kRange[] = {
    Setting(kPrimary.lower, L"Lower Range Value:"),
    Setting(kPrimary.upper, L"Upper Range Value:"),
    Setting(kPrimary.cutoff, L"AO Cutoff:"),
    Limit(kPrimary.lowerLimit, L"Lower Sensor Limit:"),
    Limit(kPrimary.upperLimit, L"Upper Sensor Limit:"),
    Limit(kPrimary.minSpan, L"Min Span:"),
};
// clang-format off
constexpr Line kOne[] = {Box(kPrimary.box, L"Primary Output"), Use(kOnlyOutput), EndBox(), kNote, kPageButtons};
constexpr Line kSorn[] = {Use(kRange), kPageButtons};
constexpr Line kWend[] = {VariableRow(kPrimary, L"Primary Variable is:", L"ProcVar_PV"), Use(kRange), kPageButtons};
constexpr Line kTarn[] = {
    Box(kPrimary.box, L"Primary Output"), Use(kPrimaryOfTwo), EndBox(),
    Column(),
    Box(kSecondary.box, L"Secondary Output"), Use(kSecondaryOfTwo), EndBox(),
    kPageButtons,
};
// Timeout and note stand once below both columns and serve both outputs, so the page has to
// combine the state of the two before it shows the note.
constexpr Line kTwo[] = {
    Box(kPrimary.box, L"Primary Output"), Use(kPrimaryOfTwo), Use(kFault<kPrimary>), EndBox(),
    Column(),
    Box(kSecondary.box, L"Secondary Output"), Use(kSecondaryOfTwo), Use(kFault<kSecondary>), EndBox(),
    Below(), kTimeout, kNote,
    kPageButtons,
};
// The analog valve box lies inside the valve control box, hence the two EndBox calls in a row.
constexpr Line kBrent[] = {
    Box(MeasurementBox, L"Process Variable Measurement"), Use(kOnlyOutput), EndBox(),
    Column(),
    Box(ValveBox, L"Valve Control Options"),
    Row(check(ThreePositions, L"Enable 3 Position Valve")),
    Box(AnalogValveBox, L"Analog Valve"),
    Row({1130, L"Setpoint"}, edit(ValveSetpoint), {2281, L"mA"}),
    Row({1138, L" Closed Value"}, edit(ValveClosed), {2298, L"mA"}),
    EndBox(), EndBox(),
    Below(), kNote,
    kPageButtons,
};
// clang-format on
constexpr const wchar_t* kCaption = L"Analog Output";
constexpr DialogTemplate kOneDialog{251, kCaption, kOne}, kSornDialog{166, kCaption, kSorn},
    kWendDialog{260, kCaption, kWend}, kTarnDialog{181, kCaption, kTarn}, kTwoDialog{191, kCaption, kTwo},
    kBrentDialog{309, kCaption, kBrent};
}  // namespace

/// The rules of one output; a variant says which of them hold.
class AnalogOutputPage : public ConfigPage {
protected:
    AnalogOutputPage(const DialogTemplate& t, ScreenGroup<> group)
        : ConfigPage(t, IDS_CONFIG_ANALOG_OUTPUT, std::move(group)) {}

    /// Another variable makes the range meaningless: the two never go in one write.
    void Interlock(const Output& o) {
        // A changed variable closes the three range fields, and a change in one of those closes
        // the variable, until the pending change is written or dropped.
        Lock({o.variable}, {o.lower.value, o.upper.value, o.cutoff.value});
        // Whether a cutoff applies is decided in two ways. On a Wend it goes with mass flow alone.
        // Elsewhere a field showing the text for "not a number" has none, but a field the user has
        // changed counts as having one whatever it shows.
        const bool hasCutoff = Connected().Is("Wend")
                                   ? CodeOf(o.variable) == Variable::MassFlow
                                   : IsHot({o.cutoff.value}) || GetDlgItemText(o.cutoff.value) != QorUtility::NanText();
        EnableIf(hasCutoff, {o.cutoff.value});
    }
    /// Answers whether the output takes no action on a fault.
    bool UpdateFaultLevel(const Output& o) {
        const int action = CodeOf(o.faultAction);
        // Two actions have no level of their own. With InternalZero the level row is hidden and
        // the answer is false; with None it is hidden and the answer is true; with another action
        // it is shown and the answer is false.
        const bool hasLevel = action != FaultAction::InternalZero && action != FaultAction::None;
        ShowIf(hasLevel, RowsOf({o.faultLevel.value}));
        EnableIf(hasLevel, {o.faultLevel.value});
        return action == FaultAction::None;
    }
    void WithholdFixedBaume(const Output& o) {
        // Applies only if the core device type, the enhanced density option and a chosen variable
        // all come together; a negative code means that the box has no choice yet.
        if (Connected().GetAttachedCoreDeviceType() == DeviceType::Nickel && Connected().Has(Option::EnhancedDensity) &&
            CodeOf(o.variable) >= 0)
            Combo(o.variable).Withhold(Variable::EdDensityBaume);
    }
    // The variable itself is left out on purpose: callers that disable these rows can still leave
    // the user a way to choose another variable.
    Ids RowsBelowVariable(const Output& o) const {
        return RowsOf({o.lower.value, o.upper.value, o.cutoff.value, o.damping.value, o.lowerLimit.value,
                       o.upperLimit.value, o.minSpan.value, o.faultAction, o.faultLevel.value});
    }
};

// The page for one output. The note on the fault setting is shown only while the fault action is
// None.
struct ConfigAnalogOutput : PageOf<ConfigAnalogOutputGroup, AnalogOutputPage> {
    ConfigAnalogOutput() : PageOf(kOneDialog) {}
    void UpdateControls() override {
        Interlock(kPrimary);
        WithholdFixedBaume(kPrimary);
        ShowIf(UpdateFaultLevel(kPrimary), {FaultNote});
    }
};

// The page for two outputs: the same rules run for each of them, and the secondary one may be
// absent.
struct ConfigAnalogOutputIS : PageOf<ConfigAnalogOutputISGroup, AnalogOutputPage> {
    ConfigAnalogOutputIS() : PageOf(kTwoDialog) {}
    void UpdateControls() override {
        bool lacksAction = false;
        for (const Output& o : {kPrimary, kSecondary}) {
            Interlock(o);
            WithholdFixedBaume(o);
            // The |= always calls the method, so the level row of the secondary output is updated
            // even if the primary has already set the flag. With || it would be skipped.
            lacksAction |= UpdateFaultLevel(o);
        }
        ShowIf(lacksAction, {FaultNote});
        // A device that has only a frequency input doesn't get the timeout row.
        ShowIf(!Connected().Has(Option::FrequencyInputOnly), RowsOf({FaultTimeout}));
        // The variable is named here separately because RowsBelowVariable doesn't contain it;
        // together the two calls cover the whole secondary box.
        EnableIf(IsSecondaryOutputPresent(), {kSecondary.box, kSecondary.variableLabel, kSecondary.variable});
        EnableIf(IsSecondaryOutputPresent(), RowsBelowVariable(kSecondary));
    }
    bool IsSecondaryOutputPresent() const {
        // Models other than the one named always have the second output. On that one channel B can
        // be set to different uses, and the output exists only while its item says MilliampOutput.
        return !Connected().Is("Kavikc Fjorda") ||
               QorGroup::ValueOf(group().FindItemByControl(ChannelB)) == ChannelType::MilliampOutput;
    }
};

// On this model the output can drive a batch valve instead of reporting a measurement, and the
// page enables one side or the other accordingly.
struct ConfigAnalogOutputBrent : PageOf<ConfigAnalogOutputBrentGroup, AnalogOutputPage> {
    ConfigAnalogOutputBrent() : PageOf(kBrentDialog) {}
    void UpdateControls() override {
        const int variable = CodeOf(kPrimary.variable);
        const bool drivesValve = variable == Variable::BatchPrimaryValve || variable == Variable::BatchSecondaryValve;
        // Driving a valve isn't enough, the batcher option is needed too. With BatchPrimaryValve
        // chosen and the option present, the range rows are disabled and the valve boxes enabled;
        // without the option both sides are disabled.
        const bool hasValveOptions = drivesValve && Connected().Has(Option::DiscreteBatcher);
        Interlock(kPrimary);
        ShowIf(UpdateFaultLevel(kPrimary), {FaultNote});
        // Also disabled if the transmitter has no item for the variable.
        EnableIf(!drivesValve && HasItem(kPrimary.variable), RowsBelowVariable(kPrimary));
        EnableIf(!drivesValve && HasItem(FaultTimeout), RowsOf({FaultTimeout}));
        EnableIf(hasValveOptions, {ValveBox, AnalogValveBox});
        EnableIf(hasValveOptions, RowsOf({ThreePositions, ValveSetpoint, ValveClosed}));
        // The setpoint has a further condition of its own: it belongs to the 3 position valve, so
        // that box must be ticked.
        EnableIf(IsChecked(ThreePositions), {ValveSetpoint});
    }
};

// The template has no fault rows, so the interlock is the only rule, applied to each output by
// itself.
struct ConfigAnalogOutputTarn : PageOf<ConfigAnalogOutputTarnGroup, AnalogOutputPage> {
    ConfigAnalogOutputTarn() : PageOf(kTarnDialog) {}
    void UpdateControls() override {
        Interlock(kPrimary);
        Interlock(kSecondary);
    }
};
// Here Interlock takes its Wend branch, so the cutoff can be edited only while mass flow is the
// chosen variable.
struct ConfigAnalogOutputWend : PageOf<ConfigAnalogOutputWendGroup, AnalogOutputPage> {
    ConfigAnalogOutputWend() : PageOf(kWendDialog) {}
    void UpdateControls() override { Interlock(kPrimary); }
};
// Without a variable row there is nothing to interlock, so UpdateControls isn't overridden.
struct ConfigAnalogOutputSorn : PageOf<ConfigAnalogOutputSornGroup, AnalogOutputPage> {
    ConfigAnalogOutputSorn() : PageOf(kSornDialog) {}
};

// Built at program start, each offers its page under the quoted name; the page for two outputs
// goes by the ending IS.
static const OfferScreen<ConfigAnalogOutput> kOffer("ConfigAnalogOutput");
static const OfferScreen<ConfigAnalogOutputIS> kOfferTwo("ConfigAnalogOutputIS");
static const OfferScreen<ConfigAnalogOutputBrent> kOfferBrent("ConfigAnalogOutputBrent");
static const OfferScreen<ConfigAnalogOutputTarn> kOfferTarn("ConfigAnalogOutputTarn");
static const OfferScreen<ConfigAnalogOutputWend> kOfferWend("ConfigAnalogOutputWend");
static const OfferScreen<ConfigAnalogOutputSorn> kOfferSorn("ConfigAnalogOutputSorn");
