// The tab "Temperature": unit, damping, and the calibration factor with its converter.
#include "client/views/configuration/measurement/temperature.h"
#include "client/shell/page/pagerows.h"
#include "client/shell/screen/telllater.h"
#include "client/views/configuration/measurement/rtdconverter.h"
#include "shared/qortools/numbers.h"

namespace {
using namespace TemperatureDialog;
const ClientText IDS_CONFIG_TEMPERATURE(10021, L"Configuration - Temperature Dialog");
const ClientText IDS_CAL_FACTOR_CHANGED(
    10458,
    L"Warning: Transmitter just changed the Temperature Cal Factor.  Calculator values will also be re-initialized.");
const ClientText IDS_NO_CAL_FACTOR(L"These resistances give no Temperature Cal Factor.");
const ClientText IDS_GARBLED_CAL_FACTOR(
    L"Please enter the Temperature Cal Factor like 1.00000T0.0000: 7 characters of slope, a T, and 6 of offset.");

constexpr Line kUnits = Row({1098, L"Temp Units"}, codes(TemperatureUnits, L"TemperatureUnit"));
constexpr Line kFull[] = {
    kUnits,
    Row({1099, L"Temp Cal Factor"}, edit(CalFactor)),
    Row({1101, L"Temp Damping"}, edit(Damping), {1117, L"Sec"}),
    Row({1754, L"External Temperature"}, edit(External), {ExternalUnit, L"Units"}),
    Box(-1, L"External RTD - Tag Cal to Temp Cal Converter"),
    Row({-1, L"Resistance @ 0°C"}, edit(ResistanceAt0), {-1, L"Ohms"}),
    Row({-1, L"Resistance @ 100°C"}, edit(ResistanceAt100), {-1, L"Ohms"}),
    Row({-1, L"Warning: Only use this conversion with type PD or PE platinum RTD resistance elements.", Note}),
    EndBox(),
    kPageButtons,
};
constexpr Line kShort[] = {kUnits, kPageButtons};
constexpr DialogTemplate kFullDialog{172, L"Temperature", kFull}, kShortDialog{253, L"Temperature", kShort};

const ConfigPage::Ids kResistances = {ResistanceAt0, ResistanceAt100};
constexpr COLORREF kMagenta = 0xFF00FF;  // they aren't written themselves
}  // namespace

/// The resistances follow the factor, unless the user edits them: then the factor follows.
class ConfigTemperature : public PageOf<ConfigTemperatureGroup> {
public:
    ConfigTemperature() : PageOf(kFullDialog, IDS_CONFIG_TEMPERATURE) { Own(kResistances, {CalFactor}); }

protected:
    bool OnInitDialog() override {
        for (const int id : kResistances) Edit(id).SetHotColor(kMagenta);
        return ConfigPage::OnInitDialog();
    }
    void DoDataExchange(CDataExchange&) override;
    void UpdateControls() override;
    void OnValuesShown() override;
    Applied Apply() override;

private:
    std::optional<CString> ComputedFactor() const;
    void ShowResistances();
    bool m_isComputed = false;  // the factor's edit holds what the resistances give
    CString m_factor;           // as last shown without an edit
};

std::optional<CString> ConfigTemperature::ComputedFactor() const {
    const auto ohms = [this](int id) {
        const CString text = GetDlgItemText(id);
        return QorUtility::IsAmbiguousNumber(text) ? std::nullopt : NumberIn(QorUtility::GetWriteFormatString(text));
    };
    const auto at0 = ohms(ResistanceAt0), at100 = ohms(ResistanceAt100);
    return at0 && at100 ? CalFactorOf({*at0, *at100}) : std::nullopt;
}
void ConfigTemperature::ShowResistances() {
    const CString factor = GetDlgItemText(CalFactor);
    if (IsHot({CalFactor}) && factor.size() < kCalFactorLength) return;  // still being typed
    const auto r = ResistancesOf(factor);
    for (const int id : kResistances) {
        Edit(id).Display(r ? QorUtility::FormatDouble(id == ResistanceAt0 ? r->at0 : r->at100, 6, true) : L"");
        Edit(id).ResetCoolStateValue();
    }
}
void ConfigTemperature::UpdateControls() {
    EnableIf(group().IsExternalTemperatureEnabled(), RowsOf({External}));
    Lock({TemperatureUnits}, {External});
    if (m_isComputed && !IsHot({CalFactor}))  // it has been written
        for (const int id : kResistances) Edit(id).ClearHot(true);
    const bool converts = IsHot(kResistances);
    const std::optional<CString> factor = converts ? ComputedFactor() : std::nullopt;
    if (converts) Edit(CalFactor).EnableWindow(false);  // at once: a rule would drop what it is about to hold
    if (factor)
        Propose(CalFactor, *factor);
    else if (m_isComputed)
        DropEdits({CalFactor});
    m_isComputed = factor.has_value();
    if (!converts) ShowResistances();
    EnableIf(!converts, {CalFactor});
    EnableIf(HasItem(CalFactor) && (converts || !IsHot({CalFactor})), kResistances);
}
void ConfigTemperature::OnValuesShown() {
    if (IsHot({CalFactor})) return;
    const CString factor = GetDlgItemText(CalFactor);
    if (factor.empty()) return;
    const CString before = std::exchange(m_factor, factor);
    if (!before.empty() && before != factor) TellLater(*this, IDS_CAL_FACTOR_CHANGED);
}
void ConfigTemperature::DoDataExchange(CDataExchange& dx) {
    CheckLength(dx, CalFactor, 16);
    if (!dx.m_bSaveAndValidate) return;
    if (IsHot(kResistances) && !m_isComputed) dx.Fail(ResistanceAt0, LoadString(IDS_NO_CAL_FACTOR));
    if (IsHot({CalFactor}) && !ResistancesOf(GetDlgItemText(CalFactor)))
        dx.Fail(CalFactor, LoadString(IDS_GARBLED_CAL_FACTOR));
}
Applied ConfigTemperature::Apply() {
    if (!UpdateData(true)) return Applied::Failed;
    ConfirmFieldbusUnitChange({TemperatureUnits});
    if (IsHot({CalFactor})) m_factor.clear();  // the user's own change needs no warning
    return ApplyChanges();
}

struct ConfigTemperatureSorn : PageOf<ConfigTemperatureSornGroup> {
    ConfigTemperatureSorn() : PageOf(kShortDialog, IDS_CONFIG_TEMPERATURE) {}
    void UpdateControls() override { EnableIf(false, RowsOf({TemperatureUnits})); }
};
struct ConfigTemperatureWend : PageOf<ConfigTemperatureWendGroup> {
    ConfigTemperatureWend() : PageOf(kShortDialog, IDS_CONFIG_TEMPERATURE) {}
};

static const OfferScreen<ConfigTemperature> kOfferFull("ConfigTemperature");
static const OfferScreen<ConfigTemperatureSorn> kOfferSorn("ConfigTemperatureSorn");
static const OfferScreen<ConfigTemperatureWend> kOfferWend("ConfigTemperatureWend");
