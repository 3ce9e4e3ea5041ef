/*
 * Binds the API page and answers the view's questions about table type, units and reference
 * temperature. The getters go through the controls bound in the constructor, so rebinding a
 * control changes what its getter returns.
 */
#include "client/device/displays/displays.h"
#include "client/views/configuration/curves/api.h"

using namespace ApiDialog;

class QorGroupConfigAPI : public ConfigAPIGroup {
public:
    QorGroupConfigAPI() {
        // The same unit code supplies the text beside the expansion coefficient and the control
        // that GetApiReferenceTemperatureUnit looks up.
        bind("wnc40041_TemperatureUnitCode", {ExpansionUnit, TemperatureUnitCode}, ShowUnitCode{L"TemperatureUnit"});
        bind("wnc40040_DensityUnitCode", {DensityUnitCode});
        bind("wnc40351_API2540CTLTableType", {TableCode});
        bind("sfp40319_APIReferenceTemp", {Reference, ReferenceValue});
        bind("sfp40323_APIThermalExpansionCoeff", {Expansion});
    }
    int GetApiTableType() override { return ValueOf(FindItemByControl(TableCode)); }
    int GetApiReferenceTemperatureUnit() override { return ValueOf(FindItemByControl(TemperatureUnitCode)); }
    int GetDensityUnit() override { return ValueOf(FindItemByControl(DensityUnitCode)); }
    // Returns 0 when no item is bound to Reference, the same value as a genuine reading of zero.
    // The status from GetFloatValue is not passed on.
    float GetApiReferenceTemperature() override {
        float value = 0;
        if (const ClientSideItem* item = FindItemByControl(Reference)) item->GetFloatValue(value);
        return value;
    }
};

static const OfferGroups<QorGroupConfigAPI> offered;
