// "Gas Configurator": finds the density from which the transmitter computes a gas's standard volume.
#include "client/shell/app/commands.h"
#include "client/views/calibration/wizards/gaspage.h"
#include "client/views/calibration/wizards/wizards.h"

namespace {
const ClientText IDS_GAS_CONFIGURATOR(L"Gas Configurator");
const ClientText IDS_DENSITY_SUMMARY(L"The standard density of the gas is %s. Finish writes it to the transmitter.");

constexpr Line kLines[] = {Paragraph(GasDialog::Summary)};
constexpr DialogTemplate kDialog{1931, L"", kLines};

// Shows and writes the result of the gas page, which it knows only by reference. It has no copy of
// the density, so a correction made after going back is picked up by itself.
class CGasCfgPageSummary : public PageOf<GasCfgSummaryGroup, SetupPage> {
public:
    explicit CGasCfgPageSummary(const CGasCfgPageGasProperties& gas)
        : PageOf(kDialog, IDS_GAS_CONFIGURATOR), m_gas(gas) {}

protected:
    // Done at each activation and not once at the start, since the density may differ after every
    // visit to the gas page.
    bool OnSetActive() override {
        SetDlgItemText(GasDialog::Summary, FillText(LoadString(IDS_DENSITY_SUMMARY), {m_gas.GetDensityText()}));
        return PageOf::OnSetActive();
    }
    bool OnWizardFinish() override {
        return Write([this] {
            float density = 0;
            // Asks for the density in the unit that the transmitter has at this moment, which may
            // no longer be the one shown. If that fails nothing is written.
            const DWORD result = m_gas.ReadDensity(density);
            return result ? result : group().WriteGasDensity(density);
        });
    }

private:
    const CGasCfgPageGasProperties& m_gas;
};

class CGasCfgPropertySheet : public CPropertySheet {
public:
    CGasCfgPropertySheet() : CPropertySheet(LoadString(IDS_GAS_CONFIGURATOR)) {
        SetWizardMode();
        AddPage(m_gas);
        AddPage(m_summary);
    }

private:
    // Must stay before m_summary, which keeps a reference to it: members are built in this order
    // and destroyed in reverse.
    CGasCfgPageGasProperties m_gas{IDS_GAS_CONFIGURATOR};
    CGasCfgPageSummary m_summary{m_gas};
};

const OfferCommand kOffer(ID_GAS_WIZARD, [] { CGasCfgPropertySheet().DoModal(); });
}  // namespace
