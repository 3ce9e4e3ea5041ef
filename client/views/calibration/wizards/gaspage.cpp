/*
 * Turns the user's description of a gas into a density, held in kg/m3 so that it does not depend
 * on the transmitter's unit. The number is typed directly or computed from molar mass, temperature
 * and pressure by the ideal gas law. DoDataExchange checks and stores it when the page is left,
 * and only after that do ReadDensity, GetDensityText and GetKgPerM3 give a usable result; before,
 * the stored values are 0. Bad input ends the exchange through dx.Fail at the control concerned.
 */
#include "client/views/calibration/wizards/gaspage.h"
#include "catalogue/units.h"
#include "client/views/calibration/wizards/wizards.h"
#include "platform/base/locale.h"
#include <algorithm>
#include <cwchar>

namespace {
using namespace GasDialog;
const ClientText IDS_UNIT_UNKNOWN(L"The transmitter's unit for this value is not known.");
const ClientText IDS_IMPOSSIBLE(L"No gas can have this value.");
const ClientText IDS_CHOOSE_GAS(L"Choose a gas.");

constexpr Line kLines[] = {
    Paragraph(-1, L"Say which gas flows. Its density at the reference conditions is that of an ideal gas."),
    Row(Ctl<CRadioButton>(ByGas, L"Gas"), codes(Gas, L"StandardGas")),
    Row(Ctl<CRadioButton>(ByMolarMass, L"Molar Mass"), entry(MolarMass), {-1, L"g/mol"}),
    Row(Ctl<CRadioButton>(ByDensity, L"Known Density"), entry(Density), {DensityUnit}),
    Row({-1, L"Reference Temperature"}, entry(Temperature), {TemperatureUnit}),
    Row({-1, L"Reference Pressure"}, entry(Pressure), {PressureUnit}),
};
constexpr DialogTemplate kDialog{1930, L"", kLines};

// Codes of the units in which this page computes. Input is converted to them first, so the formula
// needs no other factors.
constexpr int kKgPerM3 = 92, kKelvin = 35, kPascal = 11;

// Relies on dx.Fail not returning, since the value is dereferenced right after the test. The
// comparison is written as a negation so that NaN fails too. The cast catches numbers such as
// 1e40, which a double can hold but the float sent to the transmitter can't.
double Positive(CDataExchange& dx, int id, std::optional<double> value) {
    if (!value) dx.Fail(id, LoadString(IDS_UNIT_UNKNOWN));
    if (!(*value > 0) || !std::isfinite(float(*value))) dx.Fail(id, LoadString(IDS_IMPOSSIBLE));
    return *value;
}
float Typed(CDataExchange& dx, int id) {
    float value = 0;
    DDX_Number(dx, id, value);
    return value;
}
}  // namespace

CString SignificantText(double value, int digits) {
    // Decimals are the wanted digits less those before the point. With 5 digits, 1234.56 has its
    // first digit at 10^3, so 5 - 1 - 3 = 1 decimal and the text 1234.6. With 4 digits, 0.0843
    // gives 4 - 1 + 2 = 5 and 0.08430. Large numbers keep all their whole digits, and zero is
    // handled apart because it has no logarithm.
    const int decimals = value == 0 ? 0 : std::clamp(digits - 1 - int(std::floor(std::log10(std::abs(value)))), 0, 15);
    // Room for the largest double, which has 309 digits before the point. The string is then cut
    // to the length that swprintf returns.
    CString text(400, L' ');
    text.resize(std::size_t(std::swprintf(text.data(), text.size(), L"%.*f", decimals, value)));
    if (const std::size_t point = text.find(L'.'); point != text.npos)
        text.replace(point, 1, UserLocale().numbers.decimal);
    return text;
}

CGasCfgPageGasProperties::CGasCfgPageGasProperties(DWORD contextId) : PageOf(kDialog, contextId) {}

bool CGasCfgPageGasProperties::OnInitDialog() {
    // One source must be chosen from the start, as UpdateControls and DoDataExchange both go by
    // the checked button.
    Item<CButton>(ByGas)->SetCheck(1);
    return PageOf::OnInitDialog();
}
bool CGasCfgPageGasProperties::OnPageMessage(MSG& m) {
    return bool(On(m, this).Clicked({ByGas, ByMolarMass, ByDensity}, &CGasCfgPageGasProperties::OnControlChanged));
}
void CGasCfgPageGasProperties::UpdateControls() {
    EnableIf(IsChecked(ByGas), {Gas});
    EnableIf(IsChecked(ByMolarMass), {MolarMass});
    EnableIf(IsChecked(ByDensity), {Density});
    // A known density is taken as it is, so the reference conditions count only for the other two
    // sources.
    EnableIf(!IsChecked(ByDensity), {Temperature, Pressure});
}
void CGasCfgPageGasProperties::DoDataExchange(CDataExchange& dx) {
    if (!dx.m_bSaveAndValidate) return;
    const int unit = UnitBeside(DensityUnit);
    // Both ways end in the same check, so a computed density that is zero or too large for a float
    // is refused like a typed one.
    m_kgPerM3 = Positive(dx, Density,
                         IsChecked(ByDensity) ? ConvertUnit(Typed(dx, Density), unit, kKgPerM3) : IdealDensity(dx));
    // Back into the unit on the page, for display only. What is written later starts again from
    // m_kgPerM3, which has the digits of a double.
    const auto density = ConvertUnit(m_kgPerM3, kKgPerM3, unit);
    if (!density) dx.Fail(Density, LoadString(IDS_UNIT_UNKNOWN));
    m_density = float(*density);
}
// Density = pressure * molar mass / (R * temperature). As R is per kmol, g/mol can go in
// unchanged, being the same number as kg/kmol. For 28.96 g/mol at 101325 Pa and 288.15 K this
// gives about 1.225 kg/m3.
double CGasCfgPageGasProperties::IdealDensity(CDataExchange& dx) const {
    constexpr double kGasConstant = 8314.462618;  // J/(kmol K)
    CString listed;
    if (IsChecked(ByGas) && !Session().Find(L"StandardGas", L"MolarMass", CodeOf(Gas), listed))
        dx.Fail(Gas, LoadString(IDS_CHOOSE_GAS));
    // An empty string here means that the molar mass is typed; otherwise it is the one listed for
    // the chosen gas.
    const double molarMass =
        Positive(dx, MolarMass, listed.empty() ? Typed(dx, MolarMass) : ParseNumber(dx, Gas, listed));
    const double kelvin =
        Positive(dx, Temperature, ConvertUnit(Typed(dx, Temperature), UnitBeside(TemperatureUnit), kKelvin));
    const double pascal = Positive(dx, Pressure, ConvertUnit(Typed(dx, Pressure), UnitBeside(PressureUnit), kPascal));
    return pascal * molarMass / (kGasConstant * kelvin);
}
int CGasCfgPageGasProperties::UnitBeside(int control) const {
    return QorGroup::ValueOf(GetGroup()->FindItemByControl(control));
}
DWORD CGasCfgPageGasProperties::ReadDensity(float& density) const {
    ClientSideItem* unit = GetGroup()->FindItemByControl(DensityUnit);
    // Reads the unit again from the transmitter, because it may have changed since the page was
    // filled. A density in the old unit would be a wrong number in the new one.
    if (const DWORD result = GetGroup()->ReadItems({&unit, 1})) return result;
    const auto value = ConvertUnit(m_kgPerM3, kKgPerM3, QorGroup::ValueOf(unit));
    // Without a conversion the output is 0, and the returned error tells the caller not to write
    // it.
    density = float(value.value_or(0));
    return value ? 0 : QOR_E_UNIT_UNUSABLE;
}
CString CGasCfgPageGasProperties::GetDensityText() const {
    return SignificantText(m_density, 5) + L" " + GetDlgItemText(DensityUnit);
}
