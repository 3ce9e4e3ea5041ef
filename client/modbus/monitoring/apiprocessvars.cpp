#include "catalogue/openregisters.h"
#include "client/device/displays/displays.h"
#include "client/views/monitoring/apiprocessvars.h"

class QorGroupApiProcessVars : public ApiProcessVarsGroup {
public:
    QorGroupApiProcessVars() {
        using namespace ApiProcessVarsDialog;
        bind("sfp40319_APIReferenceTemp", {ReferenceTemperature, ReferenceTemperature2});
        bind("wnc40041_TemperatureUnitCode",
             {ReferenceTemperatureUnit, ReferenceTemperature2Unit, AverageTemperatureUnit},
             ShowUnitCode{L"TemperatureUnit"});
        bind(Open("sfp30331_APIVolumeFlowRate"), {VolumeFlow});
        bind("wnc40042_StdOrSpclVolumeFlowRateUnitCode", {VolumeFlowUnit}, ShowUnitCode{L"VolFlowUnit"});
        bind(Open("sfp30333_APIVolumeTotal"), {VolumeTotal});
        bind(Open("sfp30335_APIVolumeInventory"), {VolumeInventory});
        bind("wnc30046_StdOrSpclVolumeTotalOrInventUnitCode", {VolumeTotalUnit, VolumeInventoryUnit},
             ShowUnitCode{L"VolTotInvUnit"});
        bind("wbf30422", {TemperatureOutside}, ShowStatusBit{1});
        bind("wbf30422", {DensityOutside}, ShowStatusBit{2});
        bind(Open("sfp30337_APIAverageDensity"), {AverageDensity});
        bind("wnc40040_DensityUnitCode", {AverageDensityUnit, ReferenceDensityUnit}, ShowUnitCode{L"DensityUnit"});
        bind(Open("sfp30339_APIAverageTemperature"), {AverageTemperature});
        bind(Open("sfp30325_APIDensityAtRefTemp"), {ReferenceDensity});
        bind(Open("sfp30329_APICTL"), {CtlFactor});
    }
};

static const OfferGroups<QorGroupApiProcessVars> offered;
