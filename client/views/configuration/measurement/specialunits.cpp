// The tab "Special Units": units of the user's own, each a base unit, a factor and its names.
#include "client/views/configuration/measurement/specialunits.h"
#include "client/shell/app/commands.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace SpecialUnitsDialog;
const ClientText IDS_CONFIG_SPECIAL_UNITS(10015, L"Configuration - Special Units Dialog");

constexpr Line kMassUnit[] = {
    Row({1200, L"Mass Flow Conv Fact"}, edit(MassFactor)),
    Row({1201, L"Mass Flow Text"}, edit(MassFlowText)),
    Row({1202, L"Mass Total Text"}, edit(MassTotalText)),
};
constexpr Line kFull[] = {
    Row({1198, L"Base Mass Unit"}, codes(MassBase, L"SpecialBaseMassUnit")),
    Row({1199, L"Base Mass Time"}, codes(MassTime, L"SpecialBaseTimeUnit")),
    Use(kMassUnit),
    Column(),
    Row({1206, L"Base Vol Unit"}, codes(VolumeBase, L"SpecialBaseVolumeUnit")),
    Row({1207, L"Base Vol Time"}, codes(VolumeTime, L"SpecialBaseTimeUnit")),
    Row({1208, L"Vol Flow Conv Fact"}, edit(VolumeFactor)),
    Row({1209, L"Vol Flow Text"}, edit(VolumeFlowText)),
    Row({1210, L"Vol Total Text"}, edit(VolumeTotalText)),
    Row({1215, L"Base Gas Vol Unit"}, codes(GasBase, L"SpecialBaseGasVolumeUnit")),
    Row({1216, L"Base Gas Vol Time"}, codes(GasTime, L"SpecialBaseTimeUnit")),
    Row({1217, L"Gas Vol Flow Conv Fact"}, edit(GasFactor)),
    Row({1219, L"Gas Vol Flow Text"}, edit(GasFlowText)),
    Row({1221, L"Gas Vol Total Text"}, edit(GasTotalText)),
    Below(),
    Row({GasHelp, L"For help in configuring gas application special units:", Note}),
    Row(button(GasConfigurator, L"Gas Unit Configurator")),
    kPageButtons,
};
constexpr Line kWend[] = {
    Row({1198, L"Base Unit"}, codes(MassBase, L"SpecialBaseMassUnit,SpecialBaseVolumeUnit")),
    Row({1199, L"Base Time"}, codes(MassTime, L"SpecialBaseTimeUnit")),
    Use(kMassUnit),
    kPageButtons,
};
constexpr DialogTemplate kFullDialog{174, L"Special Units", kFull}, kWendDialog{261, L"Special Units", kWend};
}  // namespace

class SpecialUnitsPage : public ConfigPage {
protected:
    SpecialUnitsPage(const DialogTemplate& t, ScreenGroup<> group)
        : ConfigPage(t, IDS_CONFIG_SPECIAL_UNITS, std::move(group)) {}
    void DoDataExchange(CDataExchange& dx) override {
        for (const int id : {MassFlowText, MassTotalText, VolumeFlowText, VolumeTotalText, GasFlowText, GasTotalText})
            CheckLength(dx, id, Connected().IsOstra() ? 4 : 8);
    }
};

class ConfigSpecialUnits : public PageOf<ConfigSpecialUnitsGroup, SpecialUnitsPage> {
public:
    ConfigSpecialUnits() : PageOf(kFullDialog) { m_areSettingsUnrelated = true; }

protected:
    bool OnPageMessage(MSG& m) override {
        return bool(On(m, this).Clicked(GasConfigurator, &ConfigSpecialUnits::OnGasConfigurator));
    }
    void UpdateControls() override {
        const QorTransmitter& t = Connected();
        const bool gas =
            t.IsLaterGeneration() && t.Has(Option::GSV) && !t.Has(Option::API) && !t.Has(Option::EnhancedDensity);
        ShowIf(!gas, RowsOf({VolumeBase, VolumeTime, VolumeFactor, VolumeFlowText, VolumeTotalText}));
        ShowIf(gas, RowsOf({GasBase, GasTime, GasFactor, GasFlowText, GasTotalText}));
        ShowIf(!t.IsLaterGeneration(), {GasHelp, GasConfigurator});
    }

private:
    void OnGasConfigurator() { RunCommand(ID_GAS_UNIT_CONFIGURATOR); }
};

struct ConfigSpecialUnitsWend : PageOf<ConfigSpecialUnitsWendGroup, SpecialUnitsPage> {
    ConfigSpecialUnitsWend() : PageOf(kWendDialog) {}
};

static const OfferScreen<ConfigSpecialUnits> kOffer("ConfigSpecialUnits");
static const OfferScreen<ConfigSpecialUnitsWend> kOfferWend("ConfigSpecialUnitsWend");
