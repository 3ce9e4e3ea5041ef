// The tab "Viscosity": its unit and its calibration factor.
#include "client/views/configuration/measurement/viscosity.h"
#include "client/shell/page/pagerows.h"

namespace {
using namespace ViscosityDialog;
const ClientText IDS_CONFIG_VISCOSITY(10033, L"Configuration - Viscosity");

constexpr Line kLines[] = {
    Row({1777, L"Viscosity Units:"}, codes(ViscosityUnits, L"ViscosityUnit")),
    Row({1778, L"Calibration Factor:"}, edit(CalFactor)),
    kPageButtons,
};
constexpr DialogTemplate kDialog{222, L"Viscosity", kLines};
}  // namespace

struct ConfigViscosityTarn : PageOf<ConfigViscosityTarnGroup> {
    ConfigViscosityTarn() : PageOf(kDialog, IDS_CONFIG_VISCOSITY) {}
    void DoDataExchange(CDataExchange& dx) override { CheckFactor(dx, CalFactor, 14); }
};

static const OfferScreen<ConfigViscosityTarn> kOffer("ConfigViscosityTarn");
