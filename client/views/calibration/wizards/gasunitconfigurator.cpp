// "Gas Unit Configurator": a special mass unit that counts a gas in standard volume.
#include "catalogue/units.h"
#include "client/shell/app/commands.h"
#include "client/views/calibration/wizards/gaspage.h"
#include "client/views/calibration/wizards/wizards.h"
#include "shared/qortools/messagebox.h"

namespace {
using namespace GasDialog;
const ClientText IDS_GAS_UNIT_CONFIGURATOR(L"Gas Unit Configurator");
const ClientText IDS_UNIT_SUMMARY(L"Standard density: %s\nBase units: %s and %s\nFlow label: %s\nTotal label: %s");
const ClientText IDS_FILL_IN(L"Fill in every field.");
const ClientText IDS_CHOOSE_FACTOR(L"Choose one of the two factors.");
const ClientText IDS_HALF_A_UNIT(
    L"The special mass unit may be half old and half new. Finish again, or correct it on the Special Units page.");

constexpr Line kStart[] = {
    Paragraph(1000,
              L"This sets up a special mass unit that counts a gas in standard volume. Choose its units and names."),
    Row({-1, L"Time Unit"}, codes(TimeUnit, L"SpecialBaseTimeUnit")),
    Row({1002, L"Base Mass Unit"}, codes(MassUnit, L"SpecialBaseMassUnit")),
    Row({-1, L"Standard Volume Unit"}, codes(VolumeUnit, L"SpecialBaseGasVolumeUnit")),
    Row({-1, L"Flow Label"}, entry(FlowLabel)),
    Row({-1, L"Total Label"}, entry(TotalLabel)),
};
// The two buttons have no text here, since it depends on the gas and the units; OnSetActive
// supplies it.
constexpr Line kSummary[] = {
    Paragraph(Summary),
    Paragraph(1000,
              L"Look up in the transmitter's manual which way its conversion factor points, and choose that one."),
    Row(Ctl<CRadioButton>(MassPerVolume)),
    Row(Ctl<CRadioButton>(VolumePerMass)),
    Paragraph(-1, L"Finish writes the unit. To use it, choose Special as the mass flow unit on the Flow page."),
};
constexpr DialogTemplate kStartDialog{1932, L"", kStart}, kSummaryDialog{1933, L"", kSummary};

// Common units through which the chosen mass and volume units are compared.
constexpr int kKilogram = 61, kNm3 = 166;

// Holds the choices of units and labels for the whole wizard. CodeOf is made public so that the
// summary page can read them from here instead of keeping copies.
class CGasPageStart : public PageOf<GasStartGroup, SetupPage> {
public:
    CGasPageStart() : PageOf(kStartDialog, IDS_GAS_UNIT_CONFIGURATOR) {}
    using PageOf::CodeOf;
    // An unknown unit yields 0, which DoDataExchange refuses. Without that check MassOfOneVolume
    // would divide by zero.
    double KilogramsPerMassUnit() const { return ConvertUnit(1, CodeOf(MassUnit), kKilogram).value_or(0); }
    double CubicMetresPerVolumeUnit() const { return ConvertUnit(1, CodeOf(VolumeUnit), kNm3).value_or(0); }

protected:
    void DoDataExchange(CDataExchange& dx) override {
        if (!dx.m_bSaveAndValidate) return;
        // The first empty field, in the order of the page, is the one reported.
        for (const int id : {TimeUnit, MassUnit, VolumeUnit, FlowLabel, TotalLabel})
            if (GetDlgItemText(id).empty()) dx.Fail(id, LoadString(IDS_FILL_IN));
        if (!KilogramsPerMassUnit() || !CubicMetresPerVolumeUnit()) dx.Fail(MassUnit, LoadString(IDS_FILL_IN));
        // Both labels may have 4 characters on an Ostra transmitter and 8 on any other.
        for (const int id : {FlowLabel, TotalLabel})
            DDV_MaxChars(dx, id, GetDlgItemText(id), Connected().IsOstra() ? 4 : 8);
    }
};

// Brings the units of the first page and the density of the second together into one conversion
// factor, shows it in both directions and writes the one that the user picks.
class CGasPageSummary : public PageOf<GasSummaryGroup, SetupPage> {
public:
    CGasPageSummary(const CGasPageStart& units, const CGasCfgPageGasProperties& gas)
        : PageOf(kSummaryDialog, IDS_GAS_UNIT_CONFIGURATOR), m_units(units), m_gas(gas) {}

protected:
    bool OnSetActive() override {
        const CString mass = Text(MassUnit), volume = Text(VolumeUnit);
        // The values must stand in the order of the placeholders in IDS_UNIT_SUMMARY: density,
        // mass, time, flow label, total label.
        SetDlgItemText(Summary, FillText(LoadString(IDS_UNIT_SUMMARY), {m_gas.GetDensityText(), mass, Text(TimeUnit),
                                                                        Text(FlowLabel), Text(TotalLabel)}));
        // Shows the same relation both ways. For 1.2 kg/m3 with cubic metres and pounds, one
        // volume weighs 1.2 / 0.45359237 = 2.646 pounds, and one pound fills 0.3780 cubic metres.
        SetDlgItemText(MassPerVolume, Format(L"1 %s = %s %s", volume, SignificantText(MassOfOneVolume(), 4), mass));
        SetDlgItemText(VolumePerMass, Format(L"1 %s = %s %s", mass, SignificantText(1 / MassOfOneVolume(), 4), volume));
        return PageOf::OnSetActive();
    }
    void DoDataExchange(CDataExchange& dx) override {
        // This class checks neither button itself, so the user has to decide. The wizard can't
        // finish without a choice, and OnWizardFinish may take an unchecked MassPerVolume to mean
        // the other one.
        if (dx.m_bSaveAndValidate && !IsChecked(MassPerVolume) && !IsChecked(VolumePerMass))
            dx.Fail(Summary, LoadString(IDS_CHOOSE_FACTOR));
    }
    bool OnWizardFinish() override {
        const double factor = IsChecked(MassPerVolume) ? MassOfOneVolume() : 1 / MassOfOneVolume();
        // Kept outside the lambda because Write returns only whether it worked, while the message
        // below depends on the exact code.
        DWORD result = 0;
        const bool isWritten = Write([&] {
            // The total label goes before the flow label, the reverse of their order on the page.
            // Both are strings, so the compiler would not notice a swap.
            return result = group().WriteSpecialMassUnits(m_units.CodeOf(MassUnit), factor, m_units.CodeOf(TimeUnit),
                                                          Text(TotalLabel), Text(FlowLabel));
        });
        // This code means that only part of the unit may have arrived, so the user is told to
        // finish again or to correct it elsewhere.
        if (result == QOR_E_SYNC_WRITE_FAILED) QorUtility::QorMessageBox({}, IDS_HALF_A_UNIT, {}, MB_ICONEXCLAMATION);
        return isWritten;
    }

private:
    // Reads the controls of the first page. That works from here because a property sheet keeps
    // the window of a visited page until it closes.
    CString Text(int id) const { return m_units.GetDlgItemText(id); }
    // kg per m3, times m3 per volume unit, divided by kg per mass unit, leaves mass units per
    // volume unit. It is computed anew at each call, so it follows changes on the earlier pages.
    double MassOfOneVolume() const {
        return m_gas.GetKgPerM3() * m_units.CubicMetresPerVolumeUnit() / m_units.KilogramsPerMassUnit();
    }
    const CGasPageStart& m_units;
    const CGasCfgPageGasProperties& m_gas;
};

class CGasPropertySheet : public CPropertySheet {
public:
    CGasPropertySheet() : CPropertySheet(LoadString(IDS_GAS_UNIT_CONFIGURATOR)) {
        SetWizardMode();
        // The summary has to come last, since it uses what the other two pages check and store
        // when the user leaves them.
        AddPage(m_start);
        AddPage(m_gas);
        AddPage(m_summary);
    }

private:
    CGasPageStart m_start;
    CGasCfgPageGasProperties m_gas{IDS_GAS_UNIT_CONFIGURATOR};
    // Declared after the two pages that it refers to, so it is destroyed before them.
    CGasPageSummary m_summary{m_start, m_gas};
};

const OfferCommand kOffer(ID_GAS_UNIT_CONFIGURATOR, [] { CGasPropertySheet().DoModal(); });
}  // namespace
